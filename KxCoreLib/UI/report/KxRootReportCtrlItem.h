#pragma once

#include "KxCoreLib/UI/report/KxTreeReportCtrlItem.h"

// The head of a group: taller, on a background of its own.
class KxRootReportCtrlItem : public KxTreeReportCtrlItem
{
public:
    using KxTreeReportCtrlItem::KxTreeReportCtrlItem;

    int GetHeight() override;
    int GetImageGap() override;
    bool DrawSelection(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, const KxRect& rect, const KxItemState& state) override;
};
