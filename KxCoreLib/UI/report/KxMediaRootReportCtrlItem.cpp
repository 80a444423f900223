/*
 * Lets siblings share a row and makes each 2.5 times as high as a tree row, rounded: 17 becomes
 * 43.
 */
#include "KxCoreLib/UI/report/KxMediaRootReportCtrlItem.h"

#include <cmath>

bool KxMediaRootReportCtrlItem::SharesRow()
{
    return true;
}

int KxMediaRootReportCtrlItem::GetHeight()
{
    return int(std::lround(KxTreeReportCtrlItem::GetHeight() * 2.5));
}
