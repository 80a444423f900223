#include "KxCoreLib/UI/report/options/KxOptionsReportCtrlItem.h"

int KxOptionsReportCtrlItem::GetHeight()
{
    return KxTreeReportCtrlItem::GetHeight();
}
