#include "KxCoreLib/UI/report/options/KxOptionsLabelReportCtrlItem.h"

int KxOptionsLabelReportCtrlItem::GetHeight()
{
    return KxTreeReportCtrlItem::GetHeight();
}

int KxOptionsLabelReportCtrlItem::GetSpaceBelow()
{
    return KxTreeReportCtrlItem::GetSpaceBelow();
}

bool KxOptionsLabelReportCtrlItem::AdjustFont(KxReportCtrl* pCtrl, KxFontDescriptor& font)
{
    return KxTreeReportCtrlItem::AdjustFont(pCtrl, font);
}
