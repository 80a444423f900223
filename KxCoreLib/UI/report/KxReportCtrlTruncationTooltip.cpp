#include "KxCoreLib/UI/report/KxReportCtrlTruncationTooltip.h"

KxReportCtrlTruncationTooltip::KxReportCtrlTruncationTooltip(KxTooltipReportCtrl* pCtrl) : KxReportCtrlTooltip(pCtrl)
{
    m_wndTooltip.m_bCheckSetting = false;
}

bool KxReportCtrlTruncationTooltip::GetTooltipText(const KxTooltipItem& item, KxString& text,
                                                   KxOwnedPtr<IKxImage>& custom, bool& bUseThread)
{
    return KxReportCtrlTooltip::GetTooltipText(item, text, custom, bUseThread);
}

int KxReportCtrlTruncationTooltip::GetTooltipDelay(const KxTooltipItem& item)
{
    return KxReportCtrlTooltip::GetTooltipDelay(item);
}

void KxReportCtrlTruncationTooltip::AdjustTooltipRect(const KxTooltipItem& item, KxRect& rect)
{
    KxReportCtrlTooltip::AdjustTooltipRect(item, rect);
}

bool KxReportCtrlTruncationTooltip::HasTooltipShadow()
{
    return KxReportCtrlTooltip::HasTooltipShadow();
}
