#include "KxCoreLib/UI/report/KxListReportCtrlItem.h"

void KxListReportCtrlItem::Release()
{
    KxReportCtrlItem::Release();
}

void KxListReportCtrlItem::GetText(KxString& text, int nColumn)
{
    KxReportCtrlItem::GetText(text, nColumn);
}

int KxListReportCtrlItem::GetHeight()
{
    return KxReportCtrlItem::GetHeight();
}

bool KxListReportCtrlItem::Draw(const KxReportCtrlDrawInfo& info, CGDIBuffer* pBuffer)
{
    return KxReportCtrlItem::Draw(info, pBuffer);
}
