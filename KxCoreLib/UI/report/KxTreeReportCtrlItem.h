#pragma once

#include "KxCoreLib/UI/report/KxReportCtrlItem.h"

// The usual row of a tree: as wide as its text.
class KxTreeReportCtrlItem : public KxReportCtrlItem
{
public:
    using KxReportCtrlItem::KxReportCtrlItem;

    int GetPreferredWidth(bool bExact, bool bBare) override;
    virtual int GetTextWidth(bool bExact);
};
