#include "KxCoreLib/UI/popups/CTransparentPopupWnd.h"

CTransparentPopupWnd::CTransparentPopupWnd() = default;

CTransparentPopupWnd::~CTransparentPopupWnd() = default;

bool CTransparentPopupWnd::Create(const KxWndPtr& /*owner*/, const KxString& /*windowClass*/, bool /*bDisabled*/)
{
    return false;
}

bool CTransparentPopupWnd::Show(const KxRect& /*rect*/, bool /*bShow*/)
{
    return false;
}

int64_t CTransparentPopupWnd::OnTimer(uint32_t nId)
{
    return KxDrawWnd::OnTimer(nId);
}

void CTransparentPopupWnd::OnPaint(const KxDrawTarget* pTarget, KxRect rect)
{
    KxDrawWnd::OnPaint(pTarget, rect);
}

void CTransparentPopupWnd::OnUninitialize()
{
    KxDrawWnd::OnUninitialize();
}

KxRect CTransparentPopupWnd::GetWindowRect()
{
    return KxBasicWnd::GetWindowRect();
}

KxRect CTransparentPopupWnd::GetClientRect()
{
    return KxBasicWnd::GetClientRect();
}

void CTransparentPopupWnd::InvalidateRect(bool bUpdate, const KxRect* pRect, bool bNow)
{
    KxBasicWnd::InvalidateRect(bUpdate, pRect, bNow);
}
