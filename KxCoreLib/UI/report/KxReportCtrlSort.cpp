#include "KxCoreLib/UI/report/KxReportCtrlData.h"

#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxTextService.h"

#include <utility>

bool KxReportCtrlData::Sort(KxReportCtrlItem* pItem, bool bRecursive, int nColumn, int nMode, bool bAscending)
{
    SetDataFlags(KXRD_CHANGED);
    Relayout(false);   // equal texts stay in the order that the user sees
    // The order counts as changed afterwards: a virtual text asks for its row's number, and with it for the layout.
    const bool bSorted = SortChildren(pItem, bRecursive, nColumn, nMode, bAscending);
    SetDataFlags(KXRD_ORDER);
    return bSorted;
}

bool KxReportCtrlData::SortChildren(KxReportCtrlItem* pItem, bool bRecursive, int nColumn, int nMode, bool bAscending)
{
    if (!pItem)
        pItem = GetRootItem();
    KxPointerArray<KxReportCtrlItem>* pChildren = pItem->GetChildArray(false, 0);
    if (!pChildren)
        return false;
    m_nSortColumn = nColumn;
    m_nSortMode = nMode;
    m_bSortAscending = bAscending;
    SortItems(*pChildren);
    for (int n = 0; n < pChildren->GetCount(); n++)
        LinkSiblings(pItem, n);
    m_bOrderKnown = false;
    for (KxReportCtrlItem* pChild : *pChildren)
        if (bRecursive)
            SortChildren(pChild, true, nColumn, nMode, bAscending);
    return true;
}

// Fetches each text once. While the items are sorted, their rows tell where their texts are.
void KxReportCtrlData::SortItems(KxPointerArray<KxReportCtrlItem>& items)
{
    const int nCount = items.GetCount();
    if (nCount < 2)
        return;
    std::vector<CSortText> texts(size_t(nCount), CSortText{});
    for (int n = 0; n < nCount; n++)
    {
        items[n]->GetText(texts[size_t(n)].m_text, m_nSortColumn);
        texts[size_t(n)].m_nRow = std::exchange(items[n]->m_nRow, n);
    }
    m_pSortTexts = texts.data();
    KxQSort<KxReportCtrlItem*>(this).Sort(items.GetData(), nCount);
    m_pSortTexts = nullptr;
    for (KxReportCtrlItem* pItem : items)
        pItem->m_nRow = texts[size_t(pItem->m_nRow)].m_nRow;
}

int KxReportCtrlData::Compare(KxReportCtrlItem* const* a, KxReportCtrlItem* const* b)
{
    IKxTextService* pTexts = KxTools::GetTextService();
    int nOrder = 0;
    if (pTexts && m_pSortTexts)
        nOrder = pTexts->CompareForSort(m_pSortTexts[(*a)->m_nRow].m_text, m_pSortTexts[(*b)->m_nRow].m_text,
                                        uint32_t(m_nSortMode), 1, -1);
    else if (pTexts)
        nOrder = pTexts->CompareForSort(GetItemText(*a, m_nSortColumn), GetItemText(*b, m_nSortColumn),
                                        uint32_t(m_nSortMode), 1, -1);
    if (nOrder != 0)
        return m_bSortAscending ? nOrder : -nOrder;
    return (*a)->m_nIndex - (*b)->m_nIndex;
}

void KxReportCtrlData::SetSortColumn(int nColumn, bool bAscending)
{
    m_nSortColumn = nColumn;
    m_bSortAscending = bAscending;
}
