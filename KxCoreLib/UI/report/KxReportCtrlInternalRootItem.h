#pragma once

#include "KxCoreLib/UI/report/KxReportCtrlItem.h"

#include <map>

// The invisible parent of all top-level rows. Rows that are all alike, as those of a virtual list, may be a mere
// number: each is made when somebody first asks for it, and all of them once a single one is inserted, moved or
// deleted.
class KxReportCtrlInternalRootItem : public KxReportCtrlItem
{
public:
    explicit KxReportCtrlInternalRootItem(KxReportCtrlData* pData) : KxReportCtrlItem(pData)
    {
        m_nFlags |= KXRI_EXPANDED;
    }
    ~KxReportCtrlInternalRootItem() override { KeepMadeRows(); }

    KxPointerArray<KxReportCtrlItem>* GetChildArray(bool bCreate, int nCapacity) override;
    KxReportCtrlItem* GetChild(int nIndex) override;
    int GetChildCount() override;
    bool RemoveChild(int nIndex) override;
    bool DeleteChildren() override;

    bool HasRowsOnDemand() const { return m_nRowsOnDemand > 0; }
    void SetRowsOnDemand(int nCount) { m_nRowsOnDemand = nCount; }   // none is made beyond that, and no other child
    const std::map<int, KxReportCtrlItem*>& GetMadeRows() const { return m_madeRows; }

private:
    KxReportCtrlItem* MakeRow(int nIndex);
    void KeepMadeRows();

    int m_nRowsOnDemand = 0;
    std::map<int, KxReportCtrlItem*> m_madeRows;   // of them, by number
};
