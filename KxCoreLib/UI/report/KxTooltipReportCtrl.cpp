#include "KxCoreLib/UI/report/KxTooltipReportCtrl.h"

KxTooltipReportCtrl::KxTooltipReportCtrl() = default;

KxTooltipReportCtrl::~KxTooltipReportCtrl() = default;

void KxTooltipReportCtrl::OnMouseOver(const KxPoint& point)
{
    KxReportCtrl::OnMouseOver(point);
}

int64_t KxTooltipReportCtrl::OnLButtonDown(const KxPoint& point)
{
    return KxReportCtrl::OnLButtonDown(point);
}

void KxTooltipReportCtrl::OnInitialize()
{
    KxReportCtrl::OnInitialize();
}

void KxTooltipReportCtrl::OnUninitialize()
{
    KxReportCtrl::OnUninitialize();
}

void KxTooltipReportCtrl::HideTooltip()
{
    KxReportCtrl::HideTooltip();
}

void KxTooltipReportCtrl::SetDataFlags(uint32_t nFlags)
{
    KxReportCtrl::SetDataFlags(nFlags);
}

bool KxTooltipReportCtrl::GetCellTextRect(KxReportCtrlItem* /*pItem*/, int /*nColumn*/, bool* /*pMultiLine*/,
                                          KxRect* /*pTextRect*/)
{
    return false;
}

bool KxTooltipReportCtrl::GetCellTooltip(const KxTooltipItem& /*key*/, KxString& /*text*/,
                                         KxOwnedPtr<IKxImage>& /*custom*/, bool& /*bUseThread*/)
{
    return false;
}

bool KxTooltipReportCtrl::GetCellTooltipLate(const KxTooltipItem& /*key*/, KxString& /*text*/,
                                             KxOwnedPtr<IKxImage>& /*custom*/)
{
    return false;
}

int KxTooltipReportCtrl::GetCellTooltipDelay(const KxTooltipItem& /*key*/)
{
    return -1;
}

void KxTooltipReportCtrl::EnableMainTooltip(bool /*bEnable*/) {}

KxReportCtrlItem* KxTooltipReportCtrl::GetKeyItem(const KxTooltipItem& /*key*/, int* /*pColumn*/)
{
    return nullptr;
}
