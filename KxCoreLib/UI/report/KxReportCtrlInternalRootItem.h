#pragma once

#include "KxCoreLib/UI/report/KxReportCtrlItem.h"

// The invisible parent of all top-level rows.
class KxReportCtrlInternalRootItem : public KxReportCtrlItem
{
public:
    explicit KxReportCtrlInternalRootItem(KxReportCtrlData* pData) : KxReportCtrlItem(pData)
    {
        m_nFlags |= KXRI_EXPANDED;
    }
};
