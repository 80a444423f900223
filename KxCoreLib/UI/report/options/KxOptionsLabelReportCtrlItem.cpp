#include "KxCoreLib/UI/report/options/KxOptionsLabelReportCtrlItem.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"

#include <cmath>

int KxOptionsLabelReportCtrlItem::GetHeight()
{
    return int(std::lround(KxTreeReportCtrlItem::GetHeight() * 1.2));
}

int KxOptionsLabelReportCtrlItem::GetSpaceBelow()
{
    return HasFlag(KXRI_HIDDEN) ? 0 : ScaleForDPI(4);
}

bool KxOptionsLabelReportCtrlItem::AdjustFont(KxReportCtrl* /*pCtrl*/, KxFontDescriptor& font)
{
    font.m_nWeight = 600;
    return true;
}
