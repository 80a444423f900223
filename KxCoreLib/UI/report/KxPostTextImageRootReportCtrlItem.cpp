#include "KxCoreLib/UI/report/KxPostTextImageRootReportCtrlItem.h"

#include "interfaces/IKxImage.h"

KxPostTextImageRootReportCtrlItem::KxPostTextImageRootReportCtrlItem(KxReportCtrlData* pData,
                                                                     const KxString& /*imageFile*/)
    : KxRootReportCtrlItem(pData)
{
}

KxPostTextImageRootReportCtrlItem::~KxPostTextImageRootReportCtrlItem() = default;

bool KxPostTextImageRootReportCtrlItem::DrawText(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, KxRect& text,
                                                 const KxRect& row, IKxFont* pFont, uint32_t nColor)
{
    return KxRootReportCtrlItem::DrawText(pCtrl, pBuffer, text, row, pFont, nColor);
}
