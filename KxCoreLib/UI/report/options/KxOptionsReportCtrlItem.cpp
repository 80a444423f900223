#include "KxCoreLib/UI/report/options/KxOptionsReportCtrlItem.h"

#include <cmath>

int KxOptionsReportCtrlItem::GetHeight()
{
    return int(std::lround(KxTreeReportCtrlItem::GetHeight() * 1.1));
}
