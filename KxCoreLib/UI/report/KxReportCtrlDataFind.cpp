#include "KxCoreLib/UI/report/KxReportCtrlData.h"

#include "KxCoreLib/UI/report/KxReportCtrlInternalRootItem.h"

#include <algorithm>
#include <utility>

// Goes once round all items. A match beside the start wins over one below it, and that over one above.
KxReportCtrlItem* KxReportCtrlData::FindNextMatch(const KxString& typed, KxReportCtrlItem* pStart)
{
    const int nDepth = GetDepth(pStart);
    KxReportCtrlItem* pDeeper = nullptr;
    KxReportCtrlItem* pShallower = nullptr;
    // The same letter again goes on to the next item.
    KxReportCtrlItem* pFirst = typed.GetLength() > 1 ? pStart : nullptr;
    if (pStart && !pFirst)
        pFirst = GetNextItem(pStart, m_bSearchCollapsed, true);
    if (!pFirst)
        pFirst = GetFirstItem();

    bool bWrapped = false;
    for (KxReportCtrlItem* pItem = pFirst; pItem;)
    {
        if (ItemMatchesText(typed, pItem))
        {
            const int nItemDepth = GetDepth(pItem);
            if (nItemDepth == nDepth)
                return pItem;
            KxReportCtrlItem*& pMatch = nItemDepth > nDepth ? pDeeper : pShallower;
            if (!pMatch)
                pMatch = pItem;
        }
        if (m_bSearchCollapsed && !pItem->HasFlag(KXRI_EXPANDED))
            OnItemExpanding(pItem, true);
        pItem = GetNextItem(pItem, m_bSearchCollapsed, true);
        // A start inside a collapsed item is never met again, so the second end ends the search too.
        if (!pItem && !std::exchange(bWrapped, true))
            pItem = GetFirstItem();
        if (bWrapped && pItem == pFirst)
            break;
    }
    return pDeeper ? pDeeper : pShallower;
}

KxReportCtrlItem* KxReportCtrlData::FindChildByText(const KxString& text, KxReportCtrlItem* pParent,
                                                    bool bCaseSensitive, bool bRecursive)
{
    if (!pParent)
        pParent = GetRootItem();
    KxString childText;
    for (KxReportCtrlItem* pChild = pParent->GetChild(0); pChild; pChild = pChild->GetNext())
    {
        childText.Empty();
        pChild->GetText(childText, 0);
        if (bCaseSensitive ? TextEquals(childText, text) : TextEqualsNoCase(childText, text))
            return pChild;
        if (KxReportCtrlItem* pFound = bRecursive ? FindChildByText(text, pChild, bCaseSensitive, true) : nullptr)
            return pFound;
    }
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlData::FindChildByData(uint64_t nData, KxReportCtrlItem* pParent)
{
    KxReportCtrlItem* pChild = (pParent ? pParent : GetRootItem())->GetChild(0);
    while (pChild && pChild->m_nData != nData)
        pChild = pChild->GetNext();
    return pChild;
}

KxReportCtrlItem* KxReportCtrlData::FindItemByPath(const KxStringArray& path, bool bPopulate, bool bCaseSensitive)
{
    KxReportCtrlItem* pItem = nullptr;
    for (const KxString& text : path)
    {
        if (pItem && bPopulate && !pItem->HasFlag(KXRI_EXPANDED))
            OnItemExpanding(pItem, true);
        pItem = FindChildByText(text, pItem, bCaseSensitive, false);
        if (!pItem)
            return nullptr;
    }
    return pItem;
}

KxReportCtrlItem* KxReportCtrlData::FindItemByPathText(const KxString& text, const KxString& separator, bool bPopulate,
                                                       bool bCaseSensitive)
{
    KxStringArray path;
    path.Split(text, separator, false, true);
    path.RemoveMatching(L"", true, true);
    return FindItemByPath(path, bPopulate, bCaseSensitive);
}

KxString KxReportCtrlData::MakeUniqueChildText(KxReportCtrlItem* pParent, const KxString& text)
{
    KxString unique = text;
    while (pParent && FindChildByText(unique, pParent, false, false))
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
    for (KxReportCtrlItem* pItem = GetFirstItem(); pItem; pItem = GetNextItem(pItem, true, true))
    {
        if ((pItem->GetChildCount() == 0 && !pItem->HasFlag(KXRI_HASCHILDREN)) || !isInState(pItem))
            continue;
        KxReportCtrlItem* pAncestor = pItem->m_pParent;
        while (bOnlyReachable && !IsRootItem(pAncestor) && isInState(pAncestor))
            pAncestor = pAncestor->m_pParent;
        if (!bOnlyReachable || IsRootItem(pAncestor))
            paths.Add(GetItemPathText(pItem));
    }
}

void KxReportCtrlData::RestoreExpandedPaths(const KxStringArray& paths, bool bExpand, int nFirst)
{
    SetDataFlags(KXRD_CHANGED);
    SetAllExpanded(!bExpand);
    for (int n = std::max(nFirst, 0); n < paths.GetCount(); n++)
        if (KxReportCtrlItem* pItem = FindItemByPathText(paths[n], L"\\", true, true))
            ExpandItem(pItem, bExpand, false);
}
