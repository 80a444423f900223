#pragma once

#include "KxCoreLib/UI/popups/ITooltipGetInfo.h"
#include "KxCoreLib/UI/popups/KxTooltipWnd.h"

class KxTooltipReportCtrl;

// One source of tooltips for the cells of a report control, with its own tooltip window. The item of a key is the row,
// its index the column.
class KxReportCtrlTooltip : public ITooltipGetInfo
{
public:
    explicit KxReportCtrlTooltip(KxTooltipReportCtrl* pCtrl);
    ~KxReportCtrlTooltip() override;

    KxTooltipItem GetTooltipItem(const KxPoint& point) override;
    int GetTooltipDelay(const KxTooltipItem& item) override;
    KxRect GetTooltipExcludeRect(const KxTooltipItem& item, const KxPoint& point) override;

    void Track();   // the pointer
    void Hide();
    void HideAndReset();   // forgets where the pointer was, too
    void Destroy();        // its window; the next row makes a new one

protected:
    KxTooltipReportCtrl* m_pCtrl;      // which owns this
    KxTooltipWnd m_wndTooltip{true};   // the user's setting may keep it from showing
};
