#include "KxCoreLib/UI/report/KxReportCtrlTooltip.h"

#include "KxCoreLib/UI/report/KxTooltipReportCtrl.h"

KxReportCtrlTooltip::KxReportCtrlTooltip(KxTooltipReportCtrl* pCtrl) : m_pCtrl(pCtrl)
{
    m_wndTooltip.SetOwnerWindow(pCtrl);
    m_wndTooltip.m_bHideOnItemChange = true;
}

KxReportCtrlTooltip::~KxReportCtrlTooltip() = default;

KxTooltipItem KxReportCtrlTooltip::GetTooltipItem(const KxPoint& point)
{
    KxPoint client = point;
    m_pCtrl->ScreenToClient(client);
    int nCode = 0;
    const KxReportCtrlItem* pItem = m_pCtrl->ItemFromPoint(client, &nCode);
    return {reinterpret_cast<intptr_t>(pItem), nCode, 0};
}

int KxReportCtrlTooltip::GetTooltipDelay(const KxTooltipItem& item)
{
    return m_pCtrl->GetCellTooltipDelay(item);
}

// The row, unless it is so wide that nothing would be left beside it.
KxRect KxReportCtrlTooltip::GetTooltipExcludeRect(const KxTooltipItem& item, const KxPoint& point)
{
    KxRect row = m_pCtrl->GetShownRect(m_pCtrl->GetKeyItem(item, nullptr));
    if (row.IsEmpty() || row.GetWidth() >= m_pCtrl->GetViewRect(true).GetWidth())
        return ITooltipGetInfo::GetTooltipExcludeRect(item, point);
    m_pCtrl->ClientToScreen(row);
    return row.GetIntersection(m_pCtrl->GetWindowRect());
}

void KxReportCtrlTooltip::Track()
{
    m_wndTooltip.TrackPoint(this);
}

void KxReportCtrlTooltip::Hide()
{
    m_wndTooltip.HideTooltip();
}

void KxReportCtrlTooltip::HideAndReset()
{
    m_wndTooltip.HideAndReset();
}

void KxReportCtrlTooltip::Destroy()
{
    m_wndTooltip.DestroyTooltip();
}
