#include "KxCoreLib/UI/report/KxReportCtrlTooltip.h"

KxReportCtrlTooltip::KxReportCtrlTooltip(KxTooltipReportCtrl* pCtrl) : m_pCtrl(pCtrl), m_wndTooltip(true) {}

KxReportCtrlTooltip::~KxReportCtrlTooltip() = default;

KxTooltipItem KxReportCtrlTooltip::GetTooltipItem(const KxPoint& point)
{
    return ITooltipGetInfo::GetTooltipItem(point);
}

int KxReportCtrlTooltip::GetTooltipDelay(const KxTooltipItem& item)
{
    return ITooltipGetInfo::GetTooltipDelay(item);
}

KxRect KxReportCtrlTooltip::GetTooltipExcludeRect(const KxTooltipItem& item, const KxPoint& point)
{
    return ITooltipGetInfo::GetTooltipExcludeRect(item, point);
}

void KxReportCtrlTooltip::Track() {}

void KxReportCtrlTooltip::Hide() {}

void KxReportCtrlTooltip::HideAndReset() {}
