#include "KxCoreLib/UI/report/KxRootReportCtrlItem.h"

int KxRootReportCtrlItem::GetHeight()
{
    return KxTreeReportCtrlItem::GetHeight();
}

int KxRootReportCtrlItem::GetImageGap()
{
    return KxTreeReportCtrlItem::GetImageGap();
}

bool KxRootReportCtrlItem::DrawSelection(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, const KxRect& rect,
                                         const KxItemState& state)
{
    return KxTreeReportCtrlItem::DrawSelection(pCtrl, pBuffer, rect, state);
}
