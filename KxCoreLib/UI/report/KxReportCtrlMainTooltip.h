#pragma once

#include "KxCoreLib/UI/report/KxReportCtrlTooltip.h"

// Shows what the control has to say about a cell.
class KxReportCtrlMainTooltip : public KxReportCtrlTooltip
{
public:
    using KxReportCtrlTooltip::KxReportCtrlTooltip;
    ~KxReportCtrlMainTooltip() override;

    bool GetTooltipText(const KxTooltipItem& item, KxString& text, KxOwnedPtr<IKxImage>& custom,
                        bool& bUseThread) override;
    bool GetTooltipTextInThread(const KxTooltipItem& item, KxString& text, KxOwnedPtr<IKxImage>& custom) override;
};
