#include "KxCoreLib/UI/report/KxReportCtrlItem.h"

bool KxReportCtrlItem::CanDrawInParallel()
{
    return true;
}

uint32_t KxReportCtrlItem::GetTextColor(KxReportCtrl* /*pCtrl*/, const KxItemState& /*state*/)
{
    return 0;
}

void KxReportCtrlItem::UnionRect(KxRect& /*rect*/, const KxRect& /*other*/) {}

bool KxReportCtrlItem::Draw(const KxReportCtrlDrawInfo& /*info*/, CGDIBuffer* /*pBuffer*/)
{
    return false;
}

bool KxReportCtrlItem::DrawSelection(KxReportCtrl* /*pCtrl*/, CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/,
                                     const KxItemState& /*state*/)
{
    return false;
}

bool KxReportCtrlItem::DrawText(KxReportCtrl* /*pCtrl*/, CGDIBuffer* /*pBuffer*/, KxRect& /*text*/,
                                const KxRect& /*row*/, IKxFont* /*pFont*/, uint32_t /*nColor*/)
{
    return false;
}

bool KxReportCtrlItem::DrawCheck(KxReportCtrl* /*pCtrl*/, CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/)
{
    return false;
}

bool KxReportCtrlItem::AdjustFont(KxReportCtrl* /*pCtrl*/, KxFontDescriptor& /*font*/)
{
    return false;
}

bool KxReportCtrlItem::GetPartRects(KxReportCtrl* /*pCtrl*/, KxReportCtrlPartRects& /*parts*/)
{
    return false;
}

KxRect KxReportCtrlItem::GetCheckRect(KxReportCtrl* /*pCtrl*/, CLayoutHelper& /*layout*/)
{
    return {};
}

KxRect KxReportCtrlItem::GetImagesRect(CLayoutHelper& /*layout*/)
{
    return {};
}

int KxReportCtrlItem::GetItemCursor()
{
    return 0;
}

bool KxReportCtrlItem::GetImageAndTextRects(KxReportCtrl* /*pCtrl*/, CLayoutHelper& /*layout*/,
                                            KxReportCtrlPartRects& /*parts*/)
{
    return false;
}
