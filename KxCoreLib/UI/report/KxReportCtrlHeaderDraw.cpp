#include "KxCoreLib/UI/report/KxReportCtrlHeader.h"

bool KxReportCtrlHeader::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

void KxReportCtrlHeader::DrawColumn(CGDIBuffer* /*pBuffer*/, int /*nIndex*/, const KxRect& /*rect*/, int /*nState*/,
                                    IKxFont* /*pFont*/, bool /*bLive*/)
{
}
