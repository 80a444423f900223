#include "KxCoreLib/UI/report/KxReportCtrlColors.h"

void KxReportCtrlColors::Load(bool /*bTree*/) {}

uint32_t KxReportCtrlColors::GetTextColor(const KxReportCellFormat* /*pCell*/, const KxItemState& /*state*/) const
{
    return 0;
}

uint32_t KxReportCtrlColors::GetRowBackgroundColor(int /*nIndex*/) const
{
    return 0;
}

uint32_t KxReportCtrlColors::GetItemBackgroundColor(const KxReportCellFormat* /*pCell*/,
                                                    const KxItemState& /*state*/) const
{
    return 0;
}
