#pragma once

#include "KxCoreLib/UI/report/KxReportCtrlTooltip.h"

// Shows the whole text of a cell that cuts it off, right over the cell, whether tooltips are wanted or not.
class KxReportCtrlTruncationTooltip : public KxReportCtrlTooltip
{
public:
    explicit KxReportCtrlTruncationTooltip(KxTooltipReportCtrl* pCtrl);

    bool GetTooltipText(const KxTooltipItem& item, KxString& text, KxOwnedPtr<IKxImage>& custom,
                        bool& bUseThread) override;
    int GetTooltipDelay(const KxTooltipItem& item) override;
    void AdjustTooltipRect(const KxTooltipItem& item, KxRect& rect) override;
    bool HasTooltipShadow() override;
};
