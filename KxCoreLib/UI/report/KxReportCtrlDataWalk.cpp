/*
 * Answers questions about the tree of items and walks it in display order, a parent before its
 * children. All items hang below one root, which isn't counted as a level. GetNextItem and
 * GetPrevItem make single steps, from which the functions for offsets and rows are built.
 * EnsureOrder numbers the items by the same walk, and IsBefore and FindChildIndex use these
 * numbers for as long as m_bOrderKnown holds.
 */
#include "KxCoreLib/UI/report/KxReportCtrlData.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

// Structure

KxReportCtrlItem* KxReportCtrlData::GetFirstItem() const
{
    return m_pRoot->GetChild(0);
}

KxReportCtrlItem* KxReportCtrlData::GetLastTopLevelItem() const
{
    return GetLastChild(GetRootItem());
}

KxReportCtrlItem* KxReportCtrlData::GetChild(KxReportCtrlItem* pItem, int nIndex) const
{
    return pItem ? pItem->GetChild(nIndex) : nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetLastChild(KxReportCtrlItem* pItem) const
{
    return pItem ? pItem->GetChild(pItem->GetChildCount() - 1) : nullptr;
}

int KxReportCtrlData::GetChildCount(KxReportCtrlItem* pItem) const
{
    return pItem ? pItem->GetChildCount() : 0;
}

KxReportCtrlItem* KxReportCtrlData::GetNextSibling(KxReportCtrlItem* pItem) const
{
    return pItem ? pItem->GetNext() : nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetPrevSibling(KxReportCtrlItem* pItem) const
{
    return pItem ? pItem->GetPrev() : nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetNextInRow(KxReportCtrlItem* pItem) const
{
    KxReportCtrlItem* pNext = GetNextSibling(pItem);
    return pNext && pNext->m_nRow == pItem->m_nRow ? pNext : nullptr;
}

KxReportCtrlItem* KxReportCtrlData::GetAncestor(KxReportCtrlItem* pItem, int nLevels) const
{
    for (; pItem && nLevels > 0; nLevels--)
        pItem = pItem->m_pParent;
    return pItem;
}

int KxReportCtrlData::GetDepth(KxReportCtrlItem* pItem) const
{
    int nDepth = 0;
    // Top-level items have depth 0 and their children 1; the root and null give 0 too.
    for (; pItem && pItem->m_pParent && !IsRootItem(pItem->m_pParent); pItem = pItem->m_pParent)
        nDepth++;
    return nDepth;
}

int KxReportCtrlData::GetSiblingIndex(KxReportCtrlItem* pItem) const
{
    // On-demand items carry their index. For others the siblings before are counted, which takes
    // longer the further down the item is; null gives -1.
    if (pItem && pItem->HasFlag(KXRI_ONDEMAND))
        return pItem->m_nIndex;
    int nIndex = -1;
    for (; pItem; pItem = pItem->GetPrev())
        nIndex++;
    return nIndex;
}

bool KxReportCtrlData::IsTopLevelItem(KxReportCtrlItem* pItem) const
{
    return pItem && IsRootItem(pItem->m_pParent);
}

bool KxReportCtrlData::IsRootItem(KxReportCtrlItem* pItem) const
{
    return pItem && pItem == GetRootItem();
}

bool KxReportCtrlData::IsDescendantOf(KxReportCtrlItem* pItem, KxReportCtrlItem* pAncestor, bool bRecursive) const
{
    if (!pItem || !pAncestor)
        return false;
    // The root doesn't count as an ancestor here, not even for top-level items. Without bRecursive
    // only the direct parent is compared.
    KxReportCtrlItem* pParent = pItem->m_pParent;
    while (bRecursive && pParent && pParent != pAncestor)
        pParent = pParent->m_pParent;
    return pParent == pAncestor && !IsRootItem(pParent);
}

bool KxReportCtrlData::IsExpanded(KxReportCtrlItem* pItem, bool bWithAncestors) const
{
    if (!pItem)
        return false;
    // With bWithAncestors the climb has to run past the root, so the root needs KXRI_EXPANDED as
    // well for a true result.
    while (pItem && pItem->HasFlag(KXRI_EXPANDED))
    {
        if (!bWithAncestors)
            return true;
        pItem = pItem->m_pParent;
    }
    return !pItem;
}

bool KxReportCtrlData::IsReachable(const KxReportCtrlItem* pItem, bool bIncludeCollapsed) const
{
    const KxReportCtrlItem* pParent = pItem->m_pParent;
    if (!pParent || pItem->HasFlag(KXRI_HIDDEN | KXRI_GONE))
        return false;
    // The climb ends at a top-level item, whose parent has no parent, so the root's own expanded
    // flag isn't asked.
    return !pParent->m_pParent ||
           ((bIncludeCollapsed || pParent->HasFlag(KXRI_EXPANDED)) && IsReachable(pParent, bIncludeCollapsed));
}

bool KxReportCtrlData::ValidateItem(KxReportCtrlItem*& pItem) const
{
    // Nothing here reads through the pointer; it is only looked up, and the caller's own pointer
    // becomes null if it isn't found.
    if (!pItem || !m_items.Contains(pItem))
        pItem = nullptr;
    return pItem != nullptr;
}

bool KxReportCtrlData::RemoveInvalidItems(KxPointerArray<KxReportCtrlItem>& items) const
{
    const auto pEnd =
        std::remove_if(items.begin(), items.end(), [this](KxReportCtrlItem* pItem) { return !ValidateItem(pItem); });
    items.SetSize(int(pEnd - items.begin()));
    return true;
}

// Display order

int KxReportCtrlData::FindChildIndex(KxReportCtrlItem* pItem)
{
    // The cheap answers come first: a stored index, then the last place for an item without a next
    // sibling. Known numbers allow a binary search, otherwise the siblings are looked through one
    // by one. The item must have a parent.
    if (pItem->HasFlag(KXRI_ONDEMAND))
        return pItem->m_nIndex;
    const KxPointerArray<KxReportCtrlItem>& siblings = *pItem->m_pParent->GetChildArray(false, 0);
    if (!pItem->GetNext())
        return siblings.GetCount() - 1;
    if (m_bOrderKnown)
        return int(std::lower_bound(siblings.begin(), siblings.end(), pItem, CDisplayOrder()) - siblings.begin());
    return int(std::find(siblings.begin(), siblings.end(), pItem) - siblings.begin());
}

// Numbers all items, after which their places can be compared at once.
void KxReportCtrlData::EnsureOrder()
{
    if (m_bOrderKnown)
        return;
    // The selection is emptied first and filled again after the numbering, so no item changes its
    // number while it is in there.
    const std::vector<KxReportCtrlItem*> selected(m_selected.begin(), m_selected.end());
    m_selected.clear();
    int nOrder = 0;
    for (KxReportCtrlItem* pItem = GetFirstItem(); pItem; pItem = GetNextItem(pItem))
        pItem->m_nOrder = ++nOrder;
    for (KxReportCtrlItem* pItem : selected)
        m_selected.insert(m_selected.end(), pItem);
    m_bOrderKnown = true;
}

bool KxReportCtrlData::IsBefore(KxReportCtrlItem* pItem, KxReportCtrlItem* pOther)
{
    // Sorting clears m_bOrderKnown, so the first comparison after it walks the items once, and
    // later ones just compare two numbers.
    EnsureOrder();
    return pItem->m_nOrder < pOther->m_nOrder;
}

// Walks

void KxReportCtrlData::VisitBelow(KxReportCtrlItem* pItem, bool bRecursive,
                                  const std::function<void(KxReportCtrlItem*)>& visit)
{
    // A stack of pointers instead of the sibling links lets visit remove items: each is checked
    // when its turn comes, and again before its children are read. Children are pushed last to
    // first, so A with its child A1, followed by B, is visited as A, A1, B. The starting item
    // itself isn't visited.
    std::vector<KxReportCtrlItem*> pending;
    const auto addChildren = [&pending](KxReportCtrlItem* pParent)
    {
        for (int n = pParent->GetChildCount() - 1; n >= 0; n--)
            pending.push_back(pParent->GetChild(n));
    };
    if (pItem)
        addChildren(pItem);
    while (!pending.empty())
    {
        pItem = pending.back();
        pending.pop_back();
        if (!ValidateItem(pItem))
            continue;
        visit(pItem);
        if (bRecursive && ValidateItem(pItem))
            addChildren(pItem);
    }
}

KxReportCtrlItem* KxReportCtrlData::GetNextItem(KxReportCtrlItem* pItem, bool bIncludeCollapsed, bool bAll, int nExtra)
{
    do
    {
        if (!pItem)
            pItem = GetFirstItem();
        else if (KxReportCtrlItem* pChild =
                     bIncludeCollapsed || pItem->HasFlag(KXRI_EXPANDED) ? pItem->GetChild(0) : nullptr)
            pItem = pChild;
        else
        {
            // Without a child to enter, climbs to the nearest ancestor with a next sibling: after
            // A2, the last child of A, comes B. Behind the last item the climb runs out of parents
            // and gives null.
            while (pItem && !pItem->GetNext())
                pItem = pItem->m_pParent;
            pItem = pItem ? pItem->GetNext() : nullptr;
        }
    } while (pItem && !bAll && !IsItemShown(pItem, nExtra));
    return pItem;
}

KxReportCtrlItem* KxReportCtrlData::GetPrevItem(KxReportCtrlItem* pItem, bool bIncludeCollapsed, bool bAll, int nExtra)
{
    do
    {
        // A first child leads to its parent, and the first top-level item to the root. That is why
        // OffsetItem and DrawItems check for the root.
        if (pItem && !pItem->GetPrev())
            pItem = pItem->m_pParent;
        else
        {
            // From B this goes to the last open descendant of A before it, or to A itself when
            // that is closed.
            pItem = pItem ? pItem->GetPrev() : GetLastTopLevelItem();
            while (pItem && (bIncludeCollapsed || pItem->HasFlag(KXRI_EXPANDED)) && pItem->GetChildCount() > 0)
                pItem = GetLastChild(pItem);
        }
    } while (pItem && !bAll && !IsItemShown(pItem, nExtra));
    return pItem;
}

KxReportCtrlItem* KxReportCtrlData::OffsetItem(KxReportCtrlItem* pItem, int nOffset, bool bIncludeCollapsed, bool bAll,
                                               bool bClamp, int nExtra)
{
    // An offset of 0 gives null, not the item.
    if (!pItem || nOffset == 0)
        return nullptr;
    for (int nSteps = std::abs(nOffset); nSteps > 0; nSteps--)
    {
        KxReportCtrlItem* pNext = nOffset > 0 ? GetNextItem(pItem, bIncludeCollapsed, bAll, nExtra)
                                              : GetPrevItem(pItem, bIncludeCollapsed, bAll, nExtra);
        // With three items and an offset of 5 from the second, clamping gives the third; otherwise
        // the result is null.
        if (bClamp && (!pNext || IsRootItem(pNext)))
            return pItem;
        if (!pNext)
            return nullptr;
        pItem = pNext;
    }
    return pItem;
}

KxReportCtrlItem* KxReportCtrlData::OffsetItemByRows(KxReportCtrlItem* pItem, int nOffset, bool bAll, int nExtra)
{
    KxReportCtrlItem* pCounted = pItem;
    int nRows = std::abs(nOffset);
    while (pItem && nRows > 0)
    {
        KxReportCtrlItem* pNext = OffsetItem(pItem, nOffset > 0 ? 1 : -1, false, bAll, true, nExtra);
        if (pNext == pItem)
            break;
        pItem = pNext;
        // A row counts only once an item in the starting column is reached. From row 0, column 1,
        // the step to row 1, column 0 isn't counted, but the one to row 1, column 1 is. If no such
        // item follows, the last counted one is returned.
        if (pItem->m_nRow != pCounted->m_nRow && pItem->m_nColumn == pCounted->m_nColumn)
        {
            pCounted = pItem;
            nRows--;
        }
    }
    return pCounted;
}

KxReportCtrlItem* KxReportCtrlData::GetFirstShownItem(KxReportCtrlItem* pItem, bool bInclusive)
{
    if (!pItem)
        pItem = GetFirstItem();
    return bInclusive && IsItemShown(pItem) ? pItem : GetNextShownItem(pItem);
}

// The one before, which is what holds it when that is closed.
KxReportCtrlItem* KxReportCtrlData::GetNearestShownItem(KxReportCtrlItem* pItem)
{
    if (!pItem || IsItemShown(pItem))
        return pItem;
    KxReportCtrlItem* pBefore = GetPrevShownItem(pItem);
    return pBefore ? pBefore : GetNextShownItem(pItem);
}

KxReportCtrlItem* KxReportCtrlData::GetLastItem(bool bIncludeCollapsed)
{
    KxReportCtrlItem* pLast = GetLastTopLevelItem();
    while (pLast && (bIncludeCollapsed || pLast->HasFlag(KXRI_EXPANDED)) && pLast->GetChildCount() > 0)
        pLast = GetLastChild(pLast);
    return pLast;
}
