#pragma once

#include "KxCoreLib/UI/KxDrawWnd.h"
#include "KxCoreLib/UI/popups/ITooltipGetInfo.h"

#include <memory>

class CTooltipGetInfoThread;
class IKxFont;

// Follows the pointer over its owner window and shows what an information source has for the item below it, after a
// delay, in a small window that never takes the focus. The X window exists only while the tooltip is shown.
class KxTooltipWnd : public KxDrawWnd
{
public:
    explicit KxTooltipWnd(bool bCheckSetting);
    ~KxTooltipWnd() override;

    bool SetOwnerWindow(const KxWndPtr& owner);
    void DestroyTooltip();
    KxSize GetTextMargin() const { return {6, 6}; }
    IKxFont* GetTooltipFont() const;
    void TrackPoint(ITooltipGetInfo* pInfo);   // which stays the caller's
    void SetTooltipText(const KxString& text);
    void TrackCursor();
    void UpdateTracking(bool bForce);
    void ShowNow();
    bool PrepareImage();
    void ShowPrepared(bool bOk);
    virtual void OnGathered(bool bOk, KxString& text, KxOwnedPtr<IKxImage>& custom);   // by the thread; takes both
    bool IsTooltipAllowed();
    void HideTooltip();
    void HideAndReset();
    static void HideAll();   // until the pointer moves
    bool CreateTooltipWindow();

    bool PreTranslateMessage(KxNativeEvent* pEvent) override;
    int64_t OnTimer(uint32_t nId) override;
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    void OnMouseOver(const KxPoint& point) override;
    const char* GetClassName() override { return "KxTooltipWnd"; }
    bool IsKindOf(const char* pClassName) override;
    void OnUninitialize() override;
    bool CanFocus() override { return false; }

    int m_nBackground = -1;   // -1: the product's colours
    int m_nBorder = -1;
    int m_nText = -1;
    int m_nAutoHideMs = 90000;
    int m_nDelayMs = 750;
    bool m_bHideOnItemChange = false;   // and start a new delay, instead of switching at once
    int m_nMaxWidthChars = 80;
    bool m_bLimitImageToText = true;
    bool m_bTextBelowImage = false;
    IKxFont* m_pFont = nullptr;   // not owned; null: the default font
    ITooltipGetInfo m_info;       // for one plain text
    bool m_bGradient = true;
    bool m_bCheckSetting;

private:
    // What changes when the pointer leaves the owner, when something covers it, and when the keyboard goes elsewhere.
    struct CSituation
    {
        bool operator==(const CSituation&) const = default;

        KxPoint m_cursor;
        unsigned long m_nWindow = 0;   // the outermost X window below the pointer
        KxWnd* m_pFocus = nullptr;     // only compared
    };

    bool IsShown();
    void StopThread();

    // Drawing (KxTooltipWndDrawing.cpp)
    KxSize MeasureText(const KxString& text, int nMonitorWidth) const;
    KxSize GetCustomSize(KxSize text, KxSize monitor) const;
    KxSize GetContentSize(KxSize text, KxSize custom) const;
    void AvoidOtherTooltip(KxRect& rect) const;
    void DrawContent(const KxString& text, KxSize textSize, KxSize customSize);

    KxWndPtr m_wndOwner;
    KxOwnedPtr<IKxImage> m_pImage{nullptr, KxOwnedPtr<IKxImage>::OWNED};
    KxPoint m_ptLastCursor{0, 0};
    CSituation m_allowed;   // in which the tooltip was allowed last
    KxRect m_rcTrack{};     // the pointer may move in it; empty when nothing is tracked
    KxTooltipItem m_itemCurrent;
    ITooltipGetInfo* m_pInfo = &m_info;
    KxString m_strText;
    KxOwnedPtr<IKxImage> m_pCustom;
    KxRect m_rcWindow{};   // on the screen
    std::unique_ptr<CTooltipGetInfoThread> m_pThread;
};
