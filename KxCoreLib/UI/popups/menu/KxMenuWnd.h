#pragma once

#include "KxCoreLib/UI/KxDrawWnd.h"
#include "KxCoreLib/UI/popups/ITooltipGetInfo.h"
#include "KxCoreLib/UI/popups/KxTooltipWnd.h"
#include "KxCoreLib/UI/popups/menu/KxMenuItem.h"

#include <memory>

class KxMenu;
class KxMenuManager;

// The window of one menu level, which owns it. Any click, key or loss of the focus may end the menu and delete it.
class KxMenuWnd : public KxDrawWnd, public ITooltipGetInfo
{
public:
    // Window (KxMenuWnd.cpp)
    KxMenuWnd(KxMenu* pMenu, bool bHoverKeepsOpen);
    ~KxMenuWnd() override;
    const char* GetClassName() override { return "KxMenuWnd"; }
    bool IsKindOf(const char* pClassName) override;
    void OnInitialize() override;
    void OnUninitialize() override;

    bool Create();
    // Beside an anchor on the screen; nDirection says to which side, and learns it.
    void ShowAt(KxPoint topLeft, KxPoint bottomRight, int& nDirection);
    void Hide() override;          // the focus goes back to the level above
    bool HideUnlessOnOpenPath();   // whether it was visible and is hidden now

    // Measuring (KxMenuWndLayout.cpp)
    KxSize CalcSize(bool bTopArrow, int nMaxWidth, int nMinWidth);   // -1: no limit
    KxSize MeasureText();
    void LayoutItems(const KxSize& text, int nWidth, bool bTopArrow);
    void GetItemTexts(int nIndex, KxString& text, KxString& shortcut, bool bForceStrip);
    static void StripMnemonics(KxString& text);
    void CreateItemControl(KxMenuItem* pItem);
    KxRect GetItemScreenRect(const KxMenuItem* pItem);

    // Input (KxMenuWndInput.cpp)
    int64_t OnTimer(uint32_t nId) override;
    void OnMouseOver(const KxPoint& point) override;
    void OnLClick(const KxPoint& point) override;
    void OnLDoubleClick(const KxPoint& point) override;
    void OnRClick(const KxPoint& point) override;
    int64_t OnMouseWheel(int16_t nDelta, const KxPoint& point) override;
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    int64_t OnChar(uint32_t nCharacter, uint32_t nRepeat, uint32_t nFlags) override;
    void OnKillFocus(const KxWndPtr& next) override;
    int64_t OnClose() override;
    int64_t OnEvent62(int nState, const KxWndPtr& window) override;   // activated, or not
    int OnGetCursor(const KxPoint& point) override;
    int64_t WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam) override;
    KxMenuItem* ItemFromPoint(KxPoint screen);   // in the bands with arrows, the one that scrolls
    void OnItemClick(const KxPoint& point);
    void UpdateHover(bool bForce);
    void Scroll(int nDelta);
    void EnsureItemVisible(KxMenuItem* pItem, int nLookAhead);
    void CheckFocus(KxWndPtr window);   // ends the menu when the focus went elsewhere; empty: asks where it is

    // Painting (KxMenuWndDraw.cpp)
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    void DrawCheckMark(CGDIBuffer* pBuffer, const KxRect& box, uint32_t nColor);

    // Tooltips of items (KxMenuWndInput.cpp)
    KxTooltipItem GetTooltipItem(const KxPoint& point) override;
    bool GetTooltipText(const KxTooltipItem& item, KxString& text, KxOwnedPtr<IKxImage>& custom,
                        bool& bUseThread) override;
    KxRect GetTooltipExcludeRect(const KxTooltipItem& item, const KxPoint& point) override;

private:
    enum TimerId : uint32_t
    {
        TIMER_FOCUS = 1
    };

    KxMenuManager& GetManager() const;
    static uint32_t GetTextFormat(const KxMenuItem* pItem);
    KxSize MeasureItem(KxMenuItem* pItem, int nWidthSoFar, bool bTitled);
    int GetItemHeight(const KxMenuItem* pItem, int nRowHeight, int nTextWidth);
    void GrabArea(const KxRect& rect);

    KxMenuWnd* GetFocusedMenu();
    void LeaveChildWindow(const KxWndPtr& focus, uint32_t nKey);
    bool SearchItem(wchar_t ch);
    bool IsFocusKept(const KxWndPtr& focus);

    struct CItemPaint;   // an item while it is painted
    bool IsTransparent() const;
    void DrawMenuBackground(IKxImage* pImage, const KxRect& rect);
    void DrawItem(const CItemPaint& paint, int nIndex);
    void DrawTitle(const CItemPaint& paint, int nIndex);
    void DrawTexts(const CItemPaint& paint, int nIndex);
    void DrawSubMenuArrow(const CItemPaint& paint);
    void DrawItemCheck(const CItemPaint& paint);
    void DrawScrollArrows(CGDIBuffer* pBuffer, const KxRect& rect);
    void PlaceChildWindows(const KxRect& client);

    KxMenu* m_pMenu;
    int m_nBorder = 0;   // widths in pixels
    int m_nLeftColumn = 0;
    int m_nRightColumn = 0;
    int m_nVertMargin = 0;
    int m_nArrowBand = 0;   // at the top and the bottom while the menu scrolls
    int m_nRowHeight = 0;   // without padding
    int m_nScrollPos = 0;
    int m_nScrollRange = 0;
    bool m_bScrolling = false;
    KxMenuItem m_scrollItem;    // current while the pointer is on an arrow; its id is the step
    int m_nShortcutX = 0;       // from the left edge of the text
    bool m_bPlacing = false;    // the focus is on its way
    int64_t m_tLastTyped = 0;   // tick count, in milliseconds
    KxString m_strTyped;
    std::unique_ptr<IKxImage> m_pAreaImage;   // what was on the screen below the window
    KxTooltipWnd m_wndTooltip{true};
    bool m_bHoverKeepsOpen;
};
