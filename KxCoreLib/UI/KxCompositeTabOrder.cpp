/*
 * Tab order calls leave their arguments and the window as they are, and NavigateTabOrder reports
 * that no focus moved.
 */
#include "KxCoreLib/UI/KxCompositeWnd.h"

void KxCompositeWnd::GetTabOrder(KxPointerArray<CControl>& /*order*/) const {}

void KxCompositeWnd::SetTabOrderFromScreenPosition() {}

void KxCompositeWnd::MoveInTabOrder(const KxWndPtr& /*control*/, const KxWndPtr& /*after*/) {}

void KxCompositeWnd::GetTabStops(KxTypedWndPtrArray<KxWnd>& /*stops*/) {}

bool KxCompositeWnd::NavigateTabOrder(uint32_t /*nKey*/, bool /*bShift*/)
{
    return false;
}
