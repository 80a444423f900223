/*
 * Answers for report data without check boxes: changes are refused with false, the state reads as
 * 0, and updating parents does nothing.
 */
#include "KxCoreLib/UI/report/KxReportCtrlData.h"

bool KxReportCtrlData::SetItemCheckState(KxReportCtrlItem* /*pItem*/, int /*nState*/)
{
    return false;
}

int KxReportCtrlData::GetItemCheckState(KxReportCtrlItem* /*pItem*/, bool* /*pAppliesToChildren*/)
{
    // The flag behind the pointer is not written, so a caller must set it beforehand.
    return 0;
}

bool KxReportCtrlData::SetItemCheck(KxReportCtrlItem* /*pItem*/, int /*nState*/)
{
    return false;
}

bool KxReportCtrlData::ToggleItemCheck(KxReportCtrlItem* /*pItem*/)
{
    return false;
}

bool KxReportCtrlData::CheckAllItems(int /*nState*/)
{
    return false;
}

bool KxReportCtrlData::CheckChildren(KxReportCtrlItem* /*pItem*/, int /*nState*/, bool /*bRecursive*/)
{
    return false;
}

void KxReportCtrlData::UpdateParentCheckStates() {}
