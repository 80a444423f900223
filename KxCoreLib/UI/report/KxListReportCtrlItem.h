#pragma once

#include "KxCoreLib/UI/report/KxReportCtrlItem.h"

// A row of a list. Lives in its control's pool, so Release is the only way to end it.
class KxListReportCtrlItem : public KxReportCtrlItem
{
public:
    using KxReportCtrlItem::KxReportCtrlItem;

    void Release() override;
    void GetText(KxString& text, int nColumn) override;   // a row without texts asks the control
    int GetHeight() override;
    bool Draw(const KxReportCtrlDrawInfo& info, CGDIBuffer* pBuffer) override;
};
