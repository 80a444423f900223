/*
 * Finds items by typed text, by data or by path, and saves and restores which items are expanded
 * as a list of paths. A path is the column 0 texts from the top level down to the item, and
 * GetItemPath and FindItemByPath are the two directions of it. Children may be made only on
 * demand, so several searches call OnItemExpanding on a collapsed item before they look inside,
 * without expanding it. Roots with rows on demand take a way of their own, through
 * FindRowOnDemand.
 */
#include "KxCoreLib/UI/report/KxReportCtrlData.h"

#include "KxCoreLib/UI/report/KxReportCtrlInternalRootItem.h"
#include "KxCoreLib/text/KxStringMap.h"

#include <algorithm>
#include <utility>

// Goes once round all items. A match beside the start wins over one below it, and that over one above.
KxReportCtrlItem* KxReportCtrlData::FindNextMatch(const KxString& typed, KxReportCtrlItem* pStart)
{
    pStart = GetNearestShownItem(pStart);
    // A single letter starts one row further on, longer text at the row itself, as below for
    // ordinary items.
    if (GetInternalRoot()->HasRowsOnDemand())
        return FindRowOnDemand(pStart ? pStart->m_nIndex + (typed.GetLength() == 1) : 0, 1,
                               [&](KxReportCtrlItem* pRow) { return ItemMatchesText(typed, pRow); });
    const int nDepth = GetDepth(pStart);
    KxReportCtrlItem* pDeeper = nullptr;
    KxReportCtrlItem* pShallower = nullptr;
    // The same letter again goes on to the next item.
    KxReportCtrlItem* pFirst = typed.GetLength() > 1 ? pStart : nullptr;
    // Longer text tests the start itself first, so a match stays put while more letters are typed.
    // After a single letter the start comes last, and is found again if nothing else at its depth
    // matches.
    if (pStart && !pFirst)
        pFirst = GetNextItem(pStart, m_bSearchCollapsed);
    if (!pFirst)
        pFirst = GetFirstItem();

    bool bWrapped = false;
    for (KxReportCtrlItem* pItem = pFirst; pItem;)
    {
        if (!pItem->HasFlag(KXRI_NOSELECT) && IsReachable(pItem, m_bSearchCollapsed) && ItemMatchesText(typed, pItem))
        {
            const int nItemDepth = GetDepth(pItem);
            if (nItemDepth == nDepth)
                return pItem;
            // Only the first match of each kind is kept, and the search goes on for one at the
            // start's own depth.
            KxReportCtrlItem*& pMatch = nItemDepth > nDepth ? pDeeper : pShallower;
            if (!pMatch)
                pMatch = pItem;
        }
        // Gives the handler a chance to make the children before GetNextItem looks for them; the
        // item stays collapsed.
        if (m_bSearchCollapsed && !pItem->HasFlag(KXRI_EXPANDED))
            OnItemExpanding(pItem, true);
        pItem = GetNextItem(pItem, m_bSearchCollapsed);
        // A start inside a collapsed item is never met again, so the second end ends the search too.
        if (!pItem && !std::exchange(bWrapped, true))
            pItem = GetFirstItem();
        // With five items and the start at the fourth, the order is 4, 5, 1, 2, 3, and meeting 4
        // again ends it.
        if (bWrapped && pItem == pFirst)
            break;
    }
    return pDeeper ? pDeeper : pShallower;
}

KxReportCtrlItem* KxReportCtrlData::FindRowOnDemand(int nFirst, int nStep,
                                                    const std::function<bool(KxReportCtrlItem*)>& matches)
{
    // Stands in for each row that was not made: what it shows goes by its number.
    KxReportCtrlItem* pStandIn = CreateItem(nullptr);
    pStandIn->m_pParent = GetRootItem();
    pStandIn->m_nFlags |= KXRI_ONDEMAND;
    const int nCount = GetChildCount(GetRootItem());
    KxReportCtrlItem* pFound = nullptr;
    // HasRowsOnDemand is asked each time round, so the search ends if a call of matches changes
    // the mode. With no rows the body is not entered, which also keeps the division by nCount away
    // from zero.
    for (int n = 0; n < nCount && !pFound && GetInternalRoot()->HasRowsOnDemand(); n++)
    {
        // Adding nCount twice keeps the sum positive for steps of 1 or -1, even if nFirst is
        // negative. With 5 rows, nFirst 3 and nStep -1, the rows are 3, 2, 1, 0, 4.
        const int nRow = (nFirst % nCount + n * nStep + 2 * nCount) % nCount;
        const auto& rows = GetInternalRoot()->GetMadeRows();
        const auto it = rows.find(nRow);
        pStandIn->m_nIndex = nRow;
        // A row that was made is tested as itself, since it may differ from what its number alone
        // would show.
        if (matches(it == rows.end() ? pStandIn : it->second))
            pFound = GetRootItem()->GetChild(nRow);
    }
    ReleaseItem(pStandIn);
    return pFound;
}

KxReportCtrlItem* KxReportCtrlData::FindChildByText(const KxString& text, KxReportCtrlItem* pParent,
                                                    bool bCaseSensitive, bool bRecursive)
{
    if (!pParent)
        pParent = GetRootItem();
    KxString childText;
    for (KxReportCtrlItem* pChild = pParent->GetChild(0); pChild; pChild = pChild->GetNext())
    {
        // The buffer is shared by all rounds and must not carry the text of the child before.
        childText.Empty();
        pChild->GetText(childText, 0);
        if (bCaseSensitive ? TextEquals(childText, text) : TextEqualsNoCase(childText, text))
            return pChild;
        // Goes through the whole subtree of this child before its next sibling, so a deep match
        // here wins over a later one further up.
        if (KxReportCtrlItem* pFound = bRecursive ? FindChildByText(text, pChild, bCaseSensitive, true) : nullptr)
            return pFound;
    }
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::FindChildByData(uint64_t nData, KxReportCtrlItem* pParent)
{
    KxReportCtrlItem* pChild = (pParent ? pParent : GetRootItem())->GetChild(0);
    // Looks at direct children only, and of several with the same data takes the first.
    while (pChild && pChild->m_nData != nData)
        pChild = pChild->GetNext();
    return pChild;
}

KxReportCtrlItem* KxReportCtrlData::FindItemByPath(const KxStringArray& path, bool bPopulate, bool bCaseSensitive)
{
    KxReportCtrlItem* pItem = nullptr;
    // Each text is looked up below the item found for the one before; the first starts from null,
    // which FindChildByText takes as the root. An empty path gives null.
    for (const KxString& text : path)
    {
        if (pItem && bPopulate && !pItem->HasFlag(KXRI_EXPANDED))
            OnItemExpanding(pItem, true);
        pItem = FindChildByText(text, pItem, bCaseSensitive);
        if (!pItem)
            return nullptr;
    }
    return pItem;
}

KxReportCtrlItem* KxReportCtrlData::FindItemByPathText(const KxString& text, const KxString& separator, bool bPopulate,
                                                       bool bCaseSensitive)
{
    KxStringArray path;
    path.Split(text, separator);
    // Separators at the ends or in a row would otherwise ask for items without text.
    path.RemoveEmpty();
    return FindItemByPath(path, bPopulate, bCaseSensitive);
}

KxString KxReportCtrlData::MakeUniqueChildText(KxReportCtrlItem* pParent, const KxString& text)
{
    KxString unique = text;
    // Compares without case, so a text that differs from a sibling's only in case is changed too.
    // Without a parent the text comes back as it is.
    while (pParent && FindChildByText(unique, pParent, false))
        unique.IncrementNumberSuffix(false);
    return unique;
}

void KxReportCtrlData::GetItemPath(KxReportCtrlItem* pItem, KxStringArray& path, bool bItemFirst)
{
    path.RemoveAll();
    for (; pItem && !IsRootItem(pItem); pItem = pItem->m_pParent)
        path.Add(GetItemText(pItem, 0));
    if (!bItemFirst)
        std::reverse(path.begin(), path.end());
}

KxString KxReportCtrlData::GetItemPathText(KxReportCtrlItem* pItem)
{
    KxStringArray path;
    GetItemPath(pItem, path, false);
    return path.Join(L"\\");
}

void KxReportCtrlData::GetExpandedPaths(KxStringArray& paths, bool bExpanded, bool bClear, bool bOnlyReachable)
{
    if (bClear)
        paths.RemoveAll();
    if (GetInternalRoot()->HasRowsOnDemand())
        return;   // they have no children
    const auto isInState = [bExpanded](KxReportCtrlItem* p) { return p->HasFlag(KXRI_EXPANDED) == bExpanded; };
    for (KxReportCtrlItem* pItem = GetFirstItem(); pItem; pItem = GetNextItem(pItem))
    {
        if ((pItem->GetChildCount() == 0 && !pItem->HasFlag(KXRI_HASCHILDREN)) || !isInState(pItem))
            continue;
        KxReportCtrlItem* pAncestor = pItem->m_pParent;
        // An item counts only if its ancestors up to the root are in the same state. With
        // bExpanded set, an expanded item inside a collapsed one is left out.
        while (bOnlyReachable && !IsRootItem(pAncestor) && isInState(pAncestor))
            pAncestor = pAncestor->m_pParent;
        if (!bOnlyReachable || IsRootItem(pAncestor))
            paths.Add(GetItemPathText(pItem));
    }
}

void KxReportCtrlData::RestoreExpandedPaths(const KxStringArray& paths, bool bExpand, int nFirst)
{
    SetDataFlags(KXRD_CHANGED);
    // Puts items in the opposite state first, so that only the listed ones need changing
    // afterwards.
    SetAllExpanded(!bExpand);
    if (GetInternalRoot()->HasRowsOnDemand())
        return;   // they have no children
    KxStringUniqueList<KxString, true> wanted;
    KxStringUniqueList<KxString, true> holders;   // of those, whose children may be made on demand
    for (int n = std::max(nFirst, 0); n < paths.GetCount(); n++)
    {
        wanted.Add(paths[n]);
        // For A\B\C this adds A and then A\B: the separators are found at 1 and 3, and the search
        // from 4 fails and ends the loop.
        for (int nEnd = 0; (nEnd = paths[n].Find(L"\\", nEnd + 1)) > 0;)
            holders.Add(paths[n].Left(nEnd));
    }
    VisitBelow(GetRootItem(), true,
               [&](KxReportCtrlItem* pItem)
               {
                   if (pItem->GetChildCount() == 0 && !pItem->HasFlag(KXRI_HASCHILDREN))
                       return;
                   const KxString path = GetItemPathText(pItem);
                   // Removing the path uses it up, so of several items with the same path only the
                   // first one visited is changed.
                   if (wanted.RemoveKey(path))
                       ExpandItem(pItem, bExpand, false);
                   else if (!pItem->HasFlag(KXRI_EXPANDED) && holders.Contains(path))
                       OnItemExpanding(pItem, true);
               });
}
