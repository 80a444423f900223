#pragma once

#include "KxCoreLib/UI/report/KxTreeReportCtrlItem.h"

// A row of the options tree that shows an option.
class KxOptionsReportCtrlItem : public KxTreeReportCtrlItem
{
public:
    using KxTreeReportCtrlItem::KxTreeReportCtrlItem;

    int GetHeight() override;
};
