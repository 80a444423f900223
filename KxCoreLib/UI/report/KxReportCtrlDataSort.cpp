#include "KxCoreLib/UI/report/KxReportCtrlData.h"

#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxTextService.h"

#include <algorithm>
#include <utility>

// Room for the texts to begin with, in letters for each: growing copies all of them.
static constexpr size_t USUAL_TEXT_LENGTH = 32;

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
    // Rows that come or go while their texts are fetched stay in their order.
    const KxHandlerScope scope;
    KxPointerArray<KxReportCtrlItem> sorted = *pChildren;
    const uint64_t nGone = m_nGone;
    SortItems(sorted);
    pChildren = pItem->GetChildArray(false, 0);
    if (m_nGone != nGone || !pChildren || pChildren->GetCount() != sorted.GetCount())
        return false;
    *pChildren = sorted;
    KxReportCtrlItem* pPrev = nullptr;
    for (KxReportCtrlItem* pChild : sorted)
    {
        pChild->m_pPrev = pPrev;
        pChild->m_pNext = nullptr;
        if (pPrev)
            pPrev->m_pNext = pChild;
        pPrev = pChild;
    }
    m_bOrderKnown = false;
    for (KxReportCtrlItem* pChild : sorted)
        if (bRecursive && !pChild->HasFlag(KXRI_GONE))
            SortChildren(pChild, true, nColumn, nMode, bAscending);
    return true;
}

// Fetches each text once, and sorts rows that lie side by side: items are all over the memory.
void KxReportCtrlData::SortItems(KxPointerArray<KxReportCtrlItem>& items)
{
    if (items.GetCount() < 2)
        return;
    struct CSortRow
    {
        KxReportCtrlItem* m_pItem;
        size_t m_nText;   // its place in the texts
    };
    std::vector<CSortRow> rows;
    rows.reserve(size_t(items.GetCount()));
    std::vector<wchar_t> texts;   // with their ends
    texts.reserve(size_t(items.GetCount()) * USUAL_TEXT_LENGTH);
    KxString text;
    for (KxReportCtrlItem* pItem : items)
    {
        text.Empty();
        pItem->GetText(text, m_nSortColumn);
        rows.push_back({pItem, texts.size()});
        texts.insert(texts.end(), text.GetText(), text.GetText() + text.GetLength() + 1);
    }
    std::stable_sort(rows.begin(), rows.end(),
                     [&](const CSortRow& a, const CSortRow& b)
                     {
                         m_aSortTexts[0] = {a.m_pItem, &texts[a.m_nText]};
                         m_aSortTexts[1] = {b.m_pItem, &texts[b.m_nText]};
                         return Compare(&a.m_pItem, &b.m_pItem) < 0;
                     });
    m_aSortTexts[0] = m_aSortTexts[1] = {};
    for (int n = 0; n < items.GetCount(); n++)
        items[n] = rows[size_t(n)].m_pItem;
}

int KxReportCtrlData::Compare(KxReportCtrlItem* const* a, KxReportCtrlItem* const* b)
{
    IKxTextService* pTexts = KxTools::GetTextService();
    const auto getText = [this](KxReportCtrlItem* pItem, KxString& fetched)
    {
        for (const CSortText& known : m_aSortTexts)
            if (known.m_pItem == pItem)
                return known.m_pText;
        fetched = GetItemText(pItem, m_nSortColumn);
        return fetched.GetText();
    };
    KxString first;
    KxString second;
    const int nOrder =
        pTexts ? pTexts->CompareForSort(getText(*a, first), getText(*b, second), uint32_t(m_nSortMode), 1, -1) : 0;
    if (nOrder != 0)
        return m_bSortAscending ? nOrder : -nOrder;
    return (*a)->m_nIndex - (*b)->m_nIndex;
}

void KxReportCtrlData::SetSortColumn(int nColumn, bool bAscending)
{
    m_nSortColumn = nColumn;
    m_bSortAscending = bAscending;
    SetDataFlags(KXRD_CHANGED);   // a header shows it
}
