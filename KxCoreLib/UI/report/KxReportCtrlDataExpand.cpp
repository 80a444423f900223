/*
 * Expands and collapses items, one at a time or many at once, and reports when the content's size
 * changes with it. Requests end in ExpandItem, which asks the handlers, lets SetExpanded switch
 * the flag and compares the ideal size before and after. KXRD_CHANGED tells ExpandItem that a
 * caller does this comparison, as ExpandBelow does for a whole subtree. Handlers may delete items
 * on the way, so ValidateItem is asked again before an item is used further.
 */
#include "KxCoreLib/UI/report/KxReportCtrlData.h"

#include "KxCoreLib/UI/report/KxReportCtrlInternalRootItem.h"

bool KxReportCtrlData::ExpandItem(KxReportCtrlItem* pItem, int nMode, bool bEnsureVisible)
{
    if (!pItem || (pItem->GetChildCount() == 0 && !pItem->HasFlag(KXRI_HASCHILDREN)))
        return false;
    // A mode of -1 toggles, 0 collapses, and other values expand.
    const bool bExpand = nMode == -1 ? !pItem->HasFlag(KXRI_EXPANDED) : nMode != 0;
    if (bExpand == pItem->HasFlag(KXRI_EXPANDED))
        return false;
    // Whoever changes more than this looks at the size himself.
    const bool bAlone = !(m_nDataFlags & KXRD_CHANGED);
    // Measured before the flag below changes hands: SetExpanded raises KXRD_CHANGED itself, so
    // bAlone could not be worked out afterwards.
    const KxSize before = bAlone ? GetIdealSize(true) : KxSize{};
    SetDataFlags(m_nDataFlags);
    if (!ValidateItem(pItem))
        return false;
    OnItemExpanding(pItem, bExpand);
    // OnItemExpanding comes first, so children it makes are there when CanExpandItem decides. That
    // call can refuse the change, or delete the item, hence the second check.
    const bool bChanged = ValidateItem(pItem) && CanExpandItem(pItem, bExpand) && ValidateItem(pItem);
    if (bChanged)
        SetExpanded(pItem, bExpand, bEnsureVisible);
    if (bAlone && GetIdealSize(true) != before && !m_bDeleted)
        OnContentChanged();
    return bChanged;
}

void KxReportCtrlData::SetExpanded(KxReportCtrlItem* pItem, bool bExpand, bool bEnsureVisible)
{
    if (bExpand)
    {
        bool bHadSelection = false;
        CollapseRowNeighbours(pItem, &bHadSelection);
        // The neighbours are closed by now and may hide what was selected, so the selection moves
        // to this item.
        if (ValidateItem(pItem) && bHadSelection && !pItem->HasFlag(KXRI_SELECTED))
            SelectItem(pItem);
        if (!ValidateItem(pItem))
            return;
        pItem->m_nFlags |= KXRI_EXPANDED;
    }
    else
        pItem->m_nFlags &= ~uint32_t(KXRI_EXPANDED);
    // Nothing turned up to show. With KXRI_HASCHILDREN gone too, ExpandItem turns the item away
    // until it gets children.
    if (bExpand && pItem->GetChildCount() == 0)
        pItem->m_nFlags &= ~uint32_t(KXRI_EXPANDED | KXRI_HASCHILDREN);
    SetDataFlags(KXRD_CHANGED | KXRD_EXPANSION);
    OnItemExpanded(pItem, bExpand);
    if (bEnsureVisible && bExpand && ValidateItem(pItem))
        ScrollToItem(pItem, true);
}

bool KxReportCtrlData::CollapseItem(KxReportCtrlItem* pItem)
{
    return ExpandItem(pItem, 0);
}

bool KxReportCtrlData::ToggleExpand(KxReportCtrlItem* pItem, bool bEnsureVisible)
{
    return ExpandItem(pItem, -1, bEnsureVisible);
}

bool KxReportCtrlData::SetAllExpanded(bool bExpand)
{
    return ExpandBelow(GetRootItem(), bExpand, true);
}

bool KxReportCtrlData::CollapseAll()
{
    return SetAllExpanded(false);
}

bool KxReportCtrlData::ExpandChildren(KxReportCtrlItem* pItem, bool bExpand, bool bRecursive)
{
    ExpandBelow(pItem, bExpand, bRecursive);
    return true;
}

// Many expansions are one change of the content's size.
bool KxReportCtrlData::ExpandBelow(KxReportCtrlItem* pItem, bool bExpand, bool bRecursive)
{
    if (IsRootItem(pItem) && GetInternalRoot()->HasRowsOnDemand())
        return false;   // they have no children
    // Has to be measured before the first expansion, and the flag set after it keeps each
    // ExpandItem from measuring again.
    const KxSize before = GetIdealSize(true);
    SetDataFlags(KXRD_CHANGED);
    bool bChanged = false;
    VisitBelow(pItem, bRecursive, [&](KxReportCtrlItem* p) { bChanged |= ExpandItem(p, bExpand, false); });
    if (bChanged && GetIdealSize(true) != before)
        OnContentChanged();
    return bChanged;
}

bool KxReportCtrlData::ExpandAncestors(KxReportCtrlItem* pItem)
{
    // Collected first, from the inside out, because a handler run by ExpandItem may delete an item
    // whose parent would still be needed.
    KxPointerArray<KxReportCtrlItem> closed;
    for (KxReportCtrlItem* p = GetAncestor(pItem, 1); p && !IsRootItem(p); p = p->m_pParent)
        if (!p->HasFlag(KXRI_EXPANDED))
            closed.Add(p);
    for (KxReportCtrlItem* p : closed)
        if (ValidateItem(p))
            ExpandItem(p);
    // Tells whether the item still exists, not whether something was expanded.
    return ValidateItem(pItem);
}

void KxReportCtrlData::CollapseRowNeighbours(KxReportCtrlItem* pItem, bool* pHadSelection)
{
    if (pHadSelection)
        *pHadSelection = false;
    if (!pItem || pItem->m_nRow == -1)
        return;
    // Neighbours are the siblings on both sides with the same m_nRow. They are listed before the
    // first one is collapsed, as handlers may change the chain of siblings.
    KxPointerArray<KxReportCtrlItem> neighbours;
    for (KxReportCtrlItem* p = pItem->GetPrev(); p && p->m_nRow == pItem->m_nRow; p = p->GetPrev())
        neighbours.Add(p);
    for (KxReportCtrlItem* p = pItem->GetNext(); p && p->m_nRow == pItem->m_nRow; p = p->GetNext())
        neighbours.Add(p);
    for (KxReportCtrlItem* pNeighbour : neighbours)
    {
        if (!ValidateItem(pNeighbour))
            continue;
        // Asked before collapsing, whose handlers may change the selection. A neighbour that is
        // selected itself counts as well.
        if (pHadSelection && HasSelectionInside(pNeighbour, true))
            *pHadSelection = true;
        CollapseItem(pNeighbour);
    }
}
