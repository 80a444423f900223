/*
 * Stands in for top-level rows with a count until somebody asks for one, then has the data make it
 * and remembers it by number in a map. Lookup and counting work from that count while it is above
 * zero, and from the ordinary child array otherwise. Asking for the array, or removing a row other
 * than the last, turns the rows into ordinary children, and the count drops to zero.
 */
#include "KxCoreLib/UI/report/KxReportCtrlInternalRootItem.h"

#include "KxCoreLib/UI/report/KxReportCtrlLayout.h"

#include <utility>

// Whoever wants the array may change it, so it is complete.
KxPointerArray<KxReportCtrlItem>* KxReportCtrlInternalRootItem::GetChildArray(bool bCreate, int nCapacity)
{
    for (int n = 0; n < m_nRowsOnDemand; n++)
        GetChild(n);
    KeepMadeRows();
    return KxReportCtrlItem::GetChildArray(bCreate, nCapacity);
}

KxReportCtrlItem* KxReportCtrlInternalRootItem::GetChild(int nIndex)
{
    if (!HasRowsOnDemand())
        return KxReportCtrlItem::GetChild(nIndex);
    if (nIndex < 0 || nIndex >= m_nRowsOnDemand)
        return nullptr;
    const auto it = m_madeRows.find(nIndex);
    return it == m_madeRows.end() ? MakeRow(nIndex) : it->second;
}

int KxReportCtrlInternalRootItem::GetChildCount()
{
    return HasRowsOnDemand() ? m_nRowsOnDemand : KxReportCtrlItem::GetChildCount();
}

KxReportCtrlItem* KxReportCtrlInternalRootItem::MakeRow(int nIndex)
{
    KxReportCtrlItem* pRow = m_pData->CreateItem(nullptr);
    pRow->m_pParent = this;
    pRow->m_nIndex = nIndex;
    pRow->m_nOrder = nIndex + 1;
    pRow->m_nFlags |= KXRI_ONDEMAND;
    // Stored before the layout hears of it, so that a lookup of the same number from there finds
    // this row instead of making a second one.
    m_madeRows[nIndex] = pRow;
    static_cast<KxReportCtrlLayout*>(m_pData)->OnRowMade(pRow);
    return pRow;
}

// Makes the rows that there are ordinary children, and forgets the others.
void KxReportCtrlInternalRootItem::KeepMadeRows()
{
    m_nRowsOnDemand = 0;
    KxReportCtrlItem* pPrev = nullptr;
    // The map runs by ascending number, so array positions and sibling links come out in display
    // order.
    for (const auto& [nIndex, pRow] : std::exchange(m_madeRows, {}))
    {
        KxReportCtrlItem::GetChildArray(true, 0)->Add(pRow);
        pRow->m_nFlags &= ~uint32_t(KXRI_ONDEMAND);
        pRow->m_pPrev = pPrev;
        if (pPrev)
            pPrev->m_pNext = pRow;
        pPrev = pRow;
    }
}

bool KxReportCtrlInternalRootItem::RemoveChild(int nIndex)
{
    // Of ten rows, removing number 9 just lowers the count; removing number 4 first makes all ten.
    if (nIndex < 0 || nIndex + 1 != m_nRowsOnDemand)
    {
        GetChildArray(false, 0);
        return KxReportCtrlItem::RemoveChild(nIndex);
    }
    m_nRowsOnDemand--;
    // Empty if the row was never made; then there is nothing to release.
    const auto made = m_madeRows.extract(nIndex);
    if (made)
        m_pData->ReleaseItem(made.mapped());
    return true;
}

bool KxReportCtrlInternalRootItem::DeleteChildren()
{
    KeepMadeRows();
    return KxReportCtrlItem::DeleteChildren();
}
