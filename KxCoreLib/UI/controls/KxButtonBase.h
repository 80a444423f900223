#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "interfaces/IKxImage.h"

// What everything clickable shares: the caption, the look that follows pointer, focus and enabled state, presses with
// auto-repeat, activation by key, and the notifications. It draws nothing by itself.
class KxButtonBase : public KxControlWnd
{
public:
    // The frames of a skin part stand in this order.
    enum VisualState : int
    {
        NORMAL,
        HOT,
        PRESSED,
        DISABLED,
    };

    // The image library expects the first with every text of a control.
    static constexpr uint32_t TEXT_FORMAT = 0x10000 | KX_TEXT_PLAIN;

    KxButtonBase();
    ~KxButtonBase() override;

    using KxControlWnd::Create;
    bool Create(const KxWndPtr& parent, const KxString& text);

    // A look that stays whatever the pointer does.
    void SetPushed(bool bPushed);
    void SetHot(bool bHot);
    // Milliseconds from the press to the first step and between further ones; below 1 there is none.
    void SetAutoRepeat(int nDelay, int nInterval);
    void CancelPress();
    // As in a menu bar: the control reacts to the pointer alone once one of its kind is open.
    void SetHoverActivateHandler(KxCallbackWnd* pOwner, const KxCallbackHandler& handler);

    int64_t OnTimer(uint32_t nId) override;
    void UpdateHoverFromPoint(const KxPoint& point) override;
    void OnMouseOver(const KxPoint& point) override;
    void OnMouseEnter() override;
    void OnMouseLeave() override;
    int64_t OnLButtonDown(const KxPoint& point) override;
    int64_t OnLButtonUp(const KxPoint& point) override;
    int64_t OnMButtonUp(const KxPoint& point) override;
    int64_t OnRButtonUp(const KxPoint& point) override;
    void OnLClick(const KxPoint& point) override;
    void OnLDoubleClick(const KxPoint& point) override;
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    int64_t OnKeyUp(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    void OnSetFocus(const KxWndPtr& previous) override;
    void OnKillFocus(const KxWndPtr& next) override;
    int OnGetCursor(const KxPoint& point) override;
    const char* GetClassName() override { return "KxButtonBase"; }
    bool IsKindOf(const char* pClassName) override;
    KxString GetWindowText() override;
    void SetWindowText(const KxString& text) override;
    bool GetWantsSpecialKey(uint32_t nKeysym) override;
    bool IsTabStop() override;
    int64_t GetHoverItem(const KxPoint& point) override;
    void OnHover(int64_t nItem) override;
    bool IsDoubleClick(const KxPoint& point, int nButton, bool bCheckTime) override;

    virtual bool HasLinkCursor() { return false; }
    virtual bool IsClickable() { return true; }
    virtual bool IsSpaceClickable() { return true; }
    virtual void Click();
    virtual void OnAutoRepeat() {}
    virtual uint32_t GetTextColor(int nState, const KxString& section);

protected:
    // The rectangle becomes the bounds of the drawn text.
    void DrawButtonText(CGDIBuffer* pBuffer, KxRect& rect, const KxString& text, const KxString& section,
                        bool bCentered);
    void DrawFocusRing(CGDIBuffer* pBuffer, const KxRect& rect);   // only while the control has the focus

    KxString m_text;
    int m_nState = NORMAL;

private:
    int GetVisualState(const KxPoint& point);
    void InvalidateIfClickable();
    int64_t GetHoverId() const { return reinterpret_cast<int64_t>(this); }

    bool m_bMouseDown = false;   // and the control holds the capture
    uint32_t m_nHeldKey = 0;     // repeats while it is down, and clicks once
    bool m_bPushed = false;
    bool m_bHot = false;
    int m_nRepeatDelay = -1;
    int m_nRepeatInterval = -1;
    int m_nRepeatCount = 0;   // steps of the current press
    bool m_bHoverActivate = false;
};
