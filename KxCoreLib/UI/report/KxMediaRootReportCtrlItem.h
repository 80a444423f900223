#pragma once

#include "KxCoreLib/UI/report/KxTreeReportCtrlItem.h"

// A tile: a large image above a centred text, beside its siblings.
class KxMediaRootReportCtrlItem : public KxTreeReportCtrlItem
{
public:
    explicit KxMediaRootReportCtrlItem(KxReportCtrlData* pData) : KxTreeReportCtrlItem(pData)
    {
        m_nFlags |= KXRI_CENTERTEXT;
    }

    bool SharesRow() override;
    int GetHeight() override;
};
