#include "KxCoreLib/UI/report/KxReportCtrlData.h"

int KxReportCtrlData::Compare(KxReportCtrlItem* const* /*a*/, KxReportCtrlItem* const* /*b*/)
{
    return 0;
}

bool KxReportCtrlData::Sort(KxReportCtrlItem* /*pItem*/, bool /*bRecursive*/, int /*nColumn*/, int /*nMode*/,
                            bool /*bAscending*/)
{
    return false;
}

bool KxReportCtrlData::SortChildren(KxReportCtrlItem* /*pItem*/, bool /*bRecursive*/, int /*nColumn*/, int /*nMode*/,
                                    bool /*bAscending*/)
{
    return false;
}

void KxReportCtrlData::SetSortColumn(int /*nColumn*/, bool /*bAscending*/) {}
