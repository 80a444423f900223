/*
 * Leaves the rows alone: OnUpdate goes straight to the base class, and UpdateRows returns false.
 */
#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"

bool KxOptionsReportCtrl::OnUpdate()
{
    return KxReportCtrlEx::OnUpdate();
}

bool KxOptionsReportCtrl::UpdateRows()
{
    return false;
}

KxRect KxOptionsReportCtrl::GetRowScreenRect(KxReportCtrlItem* /*pRow*/)
{
    return {};
}
