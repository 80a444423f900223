#include "KxCoreLib/UI/popups/KxTooltipWnd.h"

#include "KxCoreLib/UI/popups/CTooltipGetInfoThread.h"

KxTooltipWnd::KxTooltipWnd(bool bCheckSetting) : m_bCheckSetting(bCheckSetting)   // whether the user can switch it off
{
}

KxTooltipWnd::~KxTooltipWnd() = default;

bool KxTooltipWnd::SetOwnerWindow(const KxWndPtr& /*owner*/)
{
    return false;
}

void KxTooltipWnd::DestroyTooltip() {}

IKxFont* KxTooltipWnd::GetTooltipFont() const
{
    return nullptr;
}

void KxTooltipWnd::TrackPoint(ITooltipGetInfo* /*pInfo*/) {}

void KxTooltipWnd::SetTooltipText(const KxString& /*text*/) {}

void KxTooltipWnd::TrackCursor() {}

void KxTooltipWnd::UpdateTracking(bool /*bForce*/) {}

void KxTooltipWnd::ShowNow() {}

bool KxTooltipWnd::PrepareImage(KxOwnedPtr<IKxImage>& /*image*/)
{
    return false;
}

void KxTooltipWnd::ShowPrepared(bool /*bOk*/, KxOwnedPtr<IKxImage>& /*image*/) {}

bool KxTooltipWnd::IsTooltipAllowed()
{
    return false;
}

void KxTooltipWnd::HideTooltip() {}

void KxTooltipWnd::HideAndReset() {}

bool KxTooltipWnd::CreateTooltipWindow()
{
    return false;
}

bool KxTooltipWnd::PreTranslateMessage(KxNativeEvent* pEvent)
{
    return KxCompositeWnd::PreTranslateMessage(pEvent);
}

int64_t KxTooltipWnd::OnTimer(uint32_t nId)
{
    return KxDrawWnd::OnTimer(nId);
}

bool KxTooltipWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxWndEvents::OnDraw(pBuffer, rect, pointer);
}

void KxTooltipWnd::OnMouseOver(const KxPoint& point)
{
    KxCoreWnd::OnMouseOver(point);
}

const char* KxTooltipWnd::GetClassName()
{
    return KxDrawWnd::GetClassName();
}

bool KxTooltipWnd::IsKindOf(const char* pClassName)
{
    return KxDrawWnd::IsKindOf(pClassName);
}

void KxTooltipWnd::OnUninitialize()
{
    KxDrawWnd::OnUninitialize();
}

bool KxTooltipWnd::CanFocus()
{
    return KxWnd::CanFocus();
}
