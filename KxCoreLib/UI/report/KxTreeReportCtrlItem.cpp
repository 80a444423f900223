#include "KxCoreLib/UI/report/KxTreeReportCtrlItem.h"

int KxTreeReportCtrlItem::GetPreferredWidth(bool bExact, bool bBare)
{
    return KxReportCtrlItem::GetPreferredWidth(bExact, bBare);
}

int KxTreeReportCtrlItem::GetTextWidth(bool /*bExact*/)
{
    return 0;
}
