#include "KxCoreLib/UI/report/KxMediaRootReportCtrlItem.h"

bool KxMediaRootReportCtrlItem::SharesRow()
{
    return KxTreeReportCtrlItem::SharesRow();
}

int KxMediaRootReportCtrlItem::GetHeight()
{
    return KxTreeReportCtrlItem::GetHeight();
}
