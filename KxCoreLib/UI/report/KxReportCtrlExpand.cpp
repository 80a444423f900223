/*
 * Answers for a list without a hierarchy: expanding and collapsing change nothing, and the methods
 * that return a value report false.
 */
#include "KxCoreLib/UI/report/KxReportCtrlData.h"

bool KxReportCtrlData::ExpandItem(KxReportCtrlItem* /*pItem*/, int /*nMode*/, bool /*bEnsureVisible*/)
{
    return false;
}

bool KxReportCtrlData::CollapseItem(KxReportCtrlItem* /*pItem*/)
{
    return false;
}

bool KxReportCtrlData::ToggleExpand(KxReportCtrlItem* /*pItem*/, bool /*bEnsureVisible*/)
{
    return false;
}

bool KxReportCtrlData::SetAllExpanded(bool /*bExpand*/)
{
    return false;
}

bool KxReportCtrlData::CollapseAll()
{
    return false;
}

bool KxReportCtrlData::ExpandChildren(KxReportCtrlItem* /*pItem*/, bool /*bExpand*/, bool /*bRecursive*/)
{
    return false;
}

// The flag behind pHadSelection is not written, so a caller that passes one must initialise it.
void KxReportCtrlData::CollapseRowNeighbours(KxReportCtrlItem* /*pItem*/, bool* /*pHadSelection*/) {}
