#pragma once

#include "KxCoreLib/UI/controls/KxScrollbarHelper.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

#include <memory>
#include <optional>

class KxIMECompositionWnd;

// A field for text, of one line or many. The window half: parts, frame, sizes and input; the text itself is the other
// half, KxEditCtrlData.
class KxEditCtrl : public KxControlWnd, public KxEditCtrlData
{
public:
    enum ColorScheme : int
    {
        SKIN_FRAME,
        SEARCH_FIELD,
        DRAWN_FRAME,   // as a combo box
    };

    KxEditCtrl();
    ~KxEditCtrl() override;

    void UpdateColors();
    void RefreshColors();   // unless somebody set them
    bool IsSuggestionShown(bool bRowSelected);
    bool SuggestionContainsFocus();

    // The window
    const char* GetClassName() override { return "KxEditCtrl"; }
    bool IsKindOf(const char* pClassName) override;
    void OnInitialize() override;
    KxString GetWindowText() override;
    void SetWindowText(const KxString& text) override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    bool GetWantsSpecialKey(uint32_t nKeysym) override;
    int64_t OnKeyUp(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    int64_t OnLButtonUp(const KxPoint& point) override;
    int64_t OnMouseWheel(int16_t nDelta, const KxPoint& point) override;
    void OnMouseEnter() override;
    void SetTooltipText(const KxString& text) override;
    bool IsScrollable() override;
    void OnEvent80(int nDelta) override;

    // Layout and painting (KxEditCtrlPainting.cpp)
    void OnSize(CLayoutHelper* pLayout) override;
    void OnTextLayoutNeeded();   // the text changed, and nothing else
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    void OnMouseOver(const KxPoint& point) override;
    void OnMouseLeave() override;
    void SetFont(IKxFont* pFont, bool bRedraw = false, bool bOwned = false) override;

    // Caret, keys, focus (KxEditCtrlInput.cpp)
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    int64_t OnChar(uint32_t nCharacter, uint32_t nRepeat, uint32_t nFlags) override;
    int64_t OnLButtonDown(const KxPoint& point) override;
    void OnLDoubleClick(const KxPoint& point) override;
    void OnLTripleClick(const KxPoint& point) override;
    void OnSetFocus(const KxWndPtr& previous) override;
    void OnKillFocus(const KxWndPtr& next) override;
    int64_t OnTimer(uint32_t nId) override;
    int OnGetCursor(const KxPoint& point) override;
    KxString GetTooltipText(const KxPoint& point) override;
    bool IsTabStop() override;
    void EnableWindow(bool bEnable) override;
    void OnUninitialize() override;
    bool OnContextMenu(const KxWndPtr& source, const KxPoint& screen) override;

    virtual void OnVScroll();
    void OnTextChanged() override;
    void OnTextChangedDelayed() override;
    void OnFocusLost() override;
    bool CreateScrollbars(CLayoutHelper* pLayout) override;
    bool LayoutScrollbars() override;
    KxSuggestion* CreateSuggestion() override;
    void ReleaseMouseCapture() override;
    virtual bool DrawFrame(CGDIBuffer* pBuffer, const KxRect& rect, KxPoint mouse);
    virtual bool DrawCueText(CGDIBuffer* pBuffer);
    virtual bool OnClickAtPosition(KxPoint point, const KxEditCtrlPosition& position);
    virtual void ShowMenuButtonMenu();
    virtual void ClearAndFocus();
    virtual void OnSearchGoButton();
    virtual void OnDropDownButtonClick();
    KxEditCtrl* GetWnd() override { return this; }
    IKxFont* GetFont() override { return KxControlWnd::GetFont(); }

    void InvalidateLineAt(KxPoint point);      // in client coordinates
    bool ShowAccentMenu(wchar_t& character);   // which becomes the one chosen

    int m_nPreferredLines = 4;
    int m_nColorScheme = SKIN_FRAME;
    int m_nPreferredWidth = 24;     // in average characters
    bool m_bDropDownOpen = false;   // losing the focus to it does not end editing

private:
    void LayoutText(bool bHadScrollbar);
    bool ReadTagsAtPiece(int nPiece, KxEditCtrlTagStack& tags);
    bool IsLinkAt(int nPiece) const;

protected:
    KxScrollbarHelper m_scrollbars;
    KxRect m_frameIndent{};
    KxString m_tooltipText;
    KxPoint m_hoverPoint{};                       // of the pointer
    std::optional<KxPoint> m_pressThatSelected;   // all of the text, as it gave the focus; a drag selects from there
    bool m_bFocusLeftWindow = false;              // for another window: who comes back goes on where the caret was
    KxMenuManager* m_pAccentMenu = nullptr;       // while it is open
    int m_nLastCharacter = 0;                     // until the key is released
    bool m_bSelectionPainted = false;
    std::unique_ptr<KxIMECompositionWnd> m_pComposition;
};
