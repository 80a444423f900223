/*
 * Timer calls go unchanged to KxLayoutWnd and hand back its results; a change of a control's
 * parent has no effect here.
 */
#include "KxCoreLib/UI/KxCompositeWnd.h"

int64_t KxCompositeWnd::OnTimer(uint32_t nId)
{
    return KxLayoutWnd::OnTimer(nId);
}

bool KxCompositeWnd::SetControlTimer(KxWnd* pControl, uint32_t nId, uint32_t nMilliseconds)
{
    return KxLayoutWnd::SetControlTimer(pControl, nId, nMilliseconds);
}

bool KxCompositeWnd::KillControlTimer(KxWnd* pControl, uint32_t nId)
{
    return KxLayoutWnd::KillControlTimer(pControl, nId);
}

void KxCompositeWnd::OnControlParentChanged(KxWnd* /*pControl*/, const KxWndPtr& /*newParent*/) {}
