#include "KxCoreLib/UI/KxControlWnd.h"

#include <string_view>

KxControlWnd::~KxControlWnd() {}

bool KxControlWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxCallbackWnd::OnDraw(pBuffer, rect, pointer);
}

void KxControlWnd::OnMouseOver(const KxPoint& point)
{
    KxCallbackWnd::OnMouseOver(point);
}

void KxControlWnd::OnMouseLeave()
{
    KxCallbackWnd::OnMouseLeave();
}

bool KxControlWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxControlWnd") || KxCallbackWnd::IsKindOf(pClassName);
}

int KxControlWnd::GetProcessId()
{
    return 0;
}

bool KxControlWnd::DestroyWindow()
{
    return KxCallbackWnd::DestroyWindow();
}

void KxControlWnd::EnableWindow(bool /*bEnable*/) {}

bool KxControlWnd::IsWindowEnabled(bool /*bCheckParents*/)
{
    return false;
}

bool KxControlWnd::ShowWindow(int /*nCommand*/)
{
    return false;
}

bool KxControlWnd::SetWindowPos(KxRect /*rect*/, uint32_t /*nFlags*/, const KxWndPtr& /*insertAfter*/)
{
    return false;
}

bool KxControlWnd::ModifyStyle(uint32_t nRemove, uint32_t nAdd, uint32_t nFlags)
{
    return KxCallbackWnd::ModifyStyle(nRemove, nAdd, nFlags);
}

KxRect KxControlWnd::GetWindowRect()
{
    return {};
}

KxRect KxControlWnd::GetClientRect()
{
    return {};
}

void KxControlWnd::InvalidateRect(bool /*bUpdate*/, const KxRect* /*pRect*/, bool /*bNow*/) {}

void KxControlWnd::UpdateWindow()
{
    KxCallbackWnd::UpdateWindow();
}

void KxControlWnd::SetParent(const KxWndPtr& parent)
{
    KxCallbackWnd::SetParent(parent);
}

bool KxControlWnd::HasCapture()
{
    return false;
}

void KxControlWnd::SetCapture() {}

void KxControlWnd::ReleaseCapture() {}

bool KxControlWnd::SetTimer(uint32_t /*nId*/, uint32_t /*nMilliseconds*/)
{
    return false;
}

bool KxControlWnd::KillTimer(uint32_t /*nId*/)
{
    return false;
}

bool KxControlWnd::IsTabStop()
{
    return false;
}

bool KxControlWnd::AddFadeAnimation(uint32_t nMilliseconds, KxRect rect)
{
    return KxCallbackWnd::AddFadeAnimation(nMilliseconds, rect);
}

void KxControlWnd::StopFadeAnimations()
{
    KxCallbackWnd::StopFadeAnimations();
}

bool KxControlWnd::Create(const KxWndPtr& /*parent*/)
{
    return false;
}

void KxControlWnd::SetFont(IKxFont* /*pFont*/, bool /*bRedraw*/, bool /*bOwned*/) {}

void KxControlWnd::SetFontSize(int /*nPercent*/, int /*nWeightPercent*/, bool /*bItalic*/) {}

void KxControlWnd::SetTooltipText(const KxString& /*text*/) {}

void KxControlWnd::SetTooltipDelay(int /*nMilliseconds*/) {}

void KxControlWnd::SetTooltipPoint(KxPoint /*point*/) {}

void KxControlWnd::HideTooltip() {}

KxString KxControlWnd::GetTooltipText(const KxPoint& /*point*/)
{
    return {};
}

void KxControlWnd::ShowNativeChildren(bool /*bShow*/) {}
