#pragma once

#include "KxCoreLib/UI/report/KxTreeReportCtrlItem.h"

// A row of the options tree that heads a group.
class KxOptionsLabelReportCtrlItem : public KxTreeReportCtrlItem
{
public:
    using KxTreeReportCtrlItem::KxTreeReportCtrlItem;

    int GetHeight() override;
    int GetSpaceBelow() override;
    bool AdjustFont(KxReportCtrl* pCtrl, KxFontDescriptor& font) override;
};
