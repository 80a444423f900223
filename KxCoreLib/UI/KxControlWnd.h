#pragma once

#include "KxCoreLib/UI/KxCallbackWnd.h"
#include "KxCoreLib/UI/popups/KxControlTooltip.h"

#include <atomic>

// The base of every control: a rectangle in its parent's client area that is drawn into the parent's buffer. What needs
// an X window it borrows from the parent: painting, the pointer capture, timers, fades.
class KxControlWnd : public KxCallbackWnd
{
public:
    static constexpr uint32_t DEFAULT_STYLE = STYLE_CHILD | STYLE_VISIBLE;

    KxControlWnd() = default;
    ~KxControlWnd() override;

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    void OnMouseOver(const KxPoint& point) override;
    void OnMouseLeave() override;

    const char* GetClassName() override { return "KxControlWnd"; }
    bool IsKindOf(const char* pClassName) override;
    bool IsWindow() override { return m_state == KxWndState::Creating || m_state == KxWndState::Created; }
    uint64_t GetThreadId() override { return m_nThreadId; }
    int GetProcessId() override;
    bool DestroyWindow() override;
    void EnableWindow(bool bEnable) override;
    bool IsWindowEnabled(bool bCheckParents) override;
    bool ShowWindow(int nCommand) override;
    bool SetWindowPos(KxRect rect, uint32_t nFlags, const KxWndPtr& insertAfter) override;
    uint32_t GetStyle() override { return m_nStyle; }
    bool ModifyStyle(uint32_t nRemove, uint32_t nAdd, uint32_t nFlags) override;
    KxRect GetWindowRect() override;
    KxRect GetClientRect() override;
    KxRect GetRectInParent() override { return m_rect; }
    void InvalidateRect(bool bUpdate, const KxRect* pRect, bool bNow) override;
    void UpdateWindow() override;
    void SetParent(const KxWndPtr& parent) override;
    bool HasCapture() override;
    void SetCapture() override;
    void ReleaseCapture() override;
    bool SetTimer(uint32_t nId, uint32_t nMilliseconds) override;
    bool KillTimer(uint32_t nId) override;
    bool IsTabStop() override;
    bool AddFadeAnimation(uint32_t nMilliseconds, KxRect rect) override;
    void StopFadeAnimations() override;

    // 221
    virtual bool Create(const KxWndPtr& parent);   // ends an earlier life of the control
    virtual void AdjustInvalidateRect(KxRect& /*rect*/) {}
    virtual IKxFont* GetFont() { return m_pFont; }   // which stays the control's; null for the default font
    virtual void SetFont(IKxFont* pFont, bool bRedraw = false, bool bOwned = false);
    virtual void SetFontSize(int nPercent, int nWeightPercent, bool bItalic);
    virtual void SetTooltipText(const KxString& text);
    virtual void SetTooltipDelay(int nMilliseconds);
    virtual void SetTooltipPoint(KxPoint point);
    virtual void HideTooltip();
    virtual KxString GetTooltipText(const KxPoint& point);
    virtual IKxImage* GetTooltipInfo(const KxPoint& /*point*/) { return nullptr; }
    virtual bool GetTooltipFlag(const KxPoint& /*point*/) { return true; }

    void SetTabStop(bool bTabStop) { m_bTabStop = bTabStop; }

protected:
    KxRect m_rect{};   // in the parent's client coordinates
    uint32_t m_nStyle = DEFAULT_STYLE;
    bool m_bTabStop = false;
    KxControlTooltip m_tooltip;

private:
    void ShowNativeChildren(bool bShow);

    IKxFont* m_pFont = nullptr;
    bool m_bOwnsFont = false;
    std::atomic<bool> m_bEnabled{true};
    uint64_t m_nThreadId = 0;   // that created the control
};
