#include "KxCoreLib/UI/controls/KxButtonBase.h"

KxButtonBase::KxButtonBase() = default;

KxButtonBase::~KxButtonBase() = default;

bool KxButtonBase::Create(const KxWndPtr& /*parent*/, const KxString& /*text*/)
{
    return false;
}

void KxButtonBase::SetPushed(bool /*bPushed*/) {}

void KxButtonBase::SetHot(bool /*bHot*/) {}

void KxButtonBase::SetAutoRepeat(int /*nDelay*/, int /*nInterval*/) {}

void KxButtonBase::CancelPress() {}

void KxButtonBase::SetHoverActivateHandler(KxCallbackWnd* /*pOwner*/, const KxCallbackHandler& /*handler*/) {}

int64_t KxButtonBase::OnTimer(uint32_t nId)
{
    return KxCompositeWnd::OnTimer(nId);
}

void KxButtonBase::UpdateHoverFromPoint(const KxPoint& point)
{
    KxCompositeWnd::UpdateHoverFromPoint(point);
}

void KxButtonBase::OnMouseOver(const KxPoint& point)
{
    KxControlWnd::OnMouseOver(point);
}

void KxButtonBase::OnMouseEnter()
{
    KxWndEvents::OnMouseEnter();
}

void KxButtonBase::OnMouseLeave()
{
    KxControlWnd::OnMouseLeave();
}

int64_t KxButtonBase::OnLButtonDown(const KxPoint& point)
{
    return KxCompositeWnd::OnLButtonDown(point);
}

int64_t KxButtonBase::OnLButtonUp(const KxPoint& point)
{
    return KxCompositeWnd::OnLButtonUp(point);
}

int64_t KxButtonBase::OnMButtonUp(const KxPoint& point)
{
    return KxCompositeWnd::OnMButtonUp(point);
}

int64_t KxButtonBase::OnRButtonUp(const KxPoint& point)
{
    return KxCompositeWnd::OnRButtonUp(point);
}

void KxButtonBase::OnLClick(const KxPoint& point)
{
    KxWndEvents::OnLClick(point);
}

void KxButtonBase::OnLDoubleClick(const KxPoint& point)
{
    KxWndEvents::OnLDoubleClick(point);
}

int64_t KxButtonBase::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    return KxCompositeWnd::OnKeyDown(nKey, nRepeat, nFlags);
}

void KxButtonBase::OnSetFocus(const KxWndPtr& previous)
{
    KxWndEvents::OnSetFocus(previous);
}

void KxButtonBase::OnKillFocus(const KxWndPtr& next)
{
    KxWndEvents::OnKillFocus(next);
}

int KxButtonBase::OnGetCursor(const KxPoint& point)
{
    return KxCompositeWnd::OnGetCursor(point);
}

bool KxButtonBase::IsKindOf(const char* pClassName)
{
    return KxControlWnd::IsKindOf(pClassName);
}

KxString KxButtonBase::GetWindowText()
{
    return KxCoreWnd::GetWindowText();
}

void KxButtonBase::SetWindowText(const KxString& text)
{
    KxWnd::SetWindowText(text);
}

bool KxButtonBase::GetWantsSpecialKey(uint32_t nKeysym)
{
    return KxWnd::GetWantsSpecialKey(nKeysym);
}

bool KxButtonBase::IsTabStop()
{
    return KxControlWnd::IsTabStop();
}

int64_t KxButtonBase::GetHoverItem(const KxPoint& point)
{
    return KxWnd::GetHoverItem(point);
}

void KxButtonBase::OnHover(int64_t nItem)
{
    KxWnd::OnHover(nItem);
}

bool KxButtonBase::IsDoubleClick(const KxPoint& point, int nButton, bool bCheckTime)
{
    return KxCoreWnd::IsDoubleClick(point, nButton, bCheckTime);
}

void KxButtonBase::Click() {}

uint32_t KxButtonBase::GetTextColor(int /*nState*/, const KxString& /*section*/)
{
    return 0;
}

void KxButtonBase::DrawButtonText(CGDIBuffer* /*pBuffer*/, KxRect& /*rect*/, const KxString& /*text*/,
                                  const KxString& /*section*/, bool /*bCentered*/)
{
}

int KxButtonBase::GetVisualState(const KxPoint& /*point*/)
{
    return 0;
}

void KxButtonBase::InvalidateIfClickable() {}
