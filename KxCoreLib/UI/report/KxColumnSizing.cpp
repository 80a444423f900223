#include "KxCoreLib/UI/report/KxColumnReportCtrl.h"

int KxColumnReportCtrl::GetUsableWidth(bool /*bReserveScrollBar*/)
{
    return 0;
}

bool KxColumnReportCtrl::SizeColumns(int /*nFirst*/, int /*nLast*/, int /*nMode*/, int /*nWidth*/)
{
    return false;
}

bool KxColumnReportCtrl::MeasureColumns(KxNumberArray<int>& /*widths*/, KxNumberArray<int>& /*columns*/, int /*nFirst*/,
                                        int /*nLast*/, int* /*pWidth*/, int /*nMode*/)
{
    return false;
}

void KxColumnReportCtrl::UpdateContentWidth(int /*nLeft*/, int /*nRight*/, bool /*bFillSingleColumn*/) {}
