#include "KxCoreLib/UI/report/KxReportCtrlMainTooltip.h"

bool KxReportCtrlMainTooltip::GetTooltipText(const KxTooltipItem& item, KxString& text, KxOwnedPtr<IKxImage>& custom,
                                             bool& bUseThread)
{
    return KxReportCtrlTooltip::GetTooltipText(item, text, custom, bUseThread);
}

bool KxReportCtrlMainTooltip::GetTooltipTextInThread(const KxTooltipItem& item, KxString& text,
                                                     KxOwnedPtr<IKxImage>& custom)
{
    return KxReportCtrlTooltip::GetTooltipTextInThread(item, text, custom);
}
