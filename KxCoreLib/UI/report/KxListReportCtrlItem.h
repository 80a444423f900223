#pragma once

#include "KxCoreLib/UI/report/KxReportCtrlItem.h"

class KxListReportCtrl;

// A row of a list. Lives in its control's pool, so Release is the only way to end it.
class KxListReportCtrlItem : public KxReportCtrlItem
{
public:
    using KxReportCtrlItem::KxReportCtrlItem;

    void Release() override;
    void GetText(KxString& text, int nColumn) override;   // a cell without a text asks the control
    int GetHeight() override;
    bool Draw(const KxReportCtrlDrawInfo& info, CGDIBuffer* pBuffer) override;
    // In the first column, wherever that is
    KxRect GetCheckRect(KxReportCtrl* pCtrl, CLayoutHelper& layout) override;
    KxRect GetImagesRect(CLayoutHelper& layout) override;

private:
    void DrawInsertMark(KxListReportCtrl* pCtrl, CGDIBuffer* pBuffer, const KxRect& row);
};
