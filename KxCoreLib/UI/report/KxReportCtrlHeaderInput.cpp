#include "KxCoreLib/UI/report/KxReportCtrlHeader.h"

void KxReportCtrlHeader::OnMouseOver(const KxPoint& point)
{
    KxControlWnd::OnMouseOver(point);
}

void KxReportCtrlHeader::OnMouseLeave()
{
    KxControlWnd::OnMouseLeave();
}

int64_t KxReportCtrlHeader::OnLButtonDown(const KxPoint& point)
{
    return KxControlWnd::OnLButtonDown(point);
}

int64_t KxReportCtrlHeader::OnLButtonUp(const KxPoint& point)
{
    return KxControlWnd::OnLButtonUp(point);
}

int64_t KxReportCtrlHeader::OnRButtonUp(const KxPoint& point)
{
    return KxControlWnd::OnRButtonUp(point);
}

void KxReportCtrlHeader::OnLClick(const KxPoint& point)
{
    KxControlWnd::OnLClick(point);
}

void KxReportCtrlHeader::OnLDoubleClick(const KxPoint& point)
{
    KxControlWnd::OnLDoubleClick(point);
}

int KxReportCtrlHeader::OnGetCursor(const KxPoint& point)
{
    return KxControlWnd::OnGetCursor(point);
}

KxString KxReportCtrlHeader::GetTooltipText(const KxPoint& point)
{
    return KxControlWnd::GetTooltipText(point);
}
