/*
 * Keeps the selection, its anchor and the focus, and answers questions about them. Changes go
 * through SetSelection, which shuts out nested changes, deselects and selects through
 * ApplySelectionToItem and calls OnSelectionChanged once at the end. The KXRI_SELECTED flag of an
 * item and its place in m_selected change together in SetSelectedFlag. Handlers may delete items
 * in the middle of a change, so the item being worked on is held in m_pCurrentItem, and a null
 * there means that it is gone. Items that a selection expanded are remembered by path, so that a
 * later selection can collapse them.
 */
#include "KxCoreLib/UI/report/KxReportCtrlData.h"

#include <algorithm>

KxPointerArray<KxReportCtrlItem> KxReportCtrlData::MakeItemList(KxReportCtrlItem* pItem)
{
    KxPointerArray<KxReportCtrlItem> items;
    if (pItem)
        items.Add(pItem);
    return items;
}

// Changes

bool KxReportCtrlData::SetSelection(const KxPointerArray<KxReportCtrlItem>& items, bool bAdd, int nMode,
                                    bool bEnsureVisible, uint32_t nFlags)
{
    if (m_bInSelectionChange)
        return false;   // a handler of the change that is going on
    m_bInSelectionChange = true;
    SetDataFlags(KXRD_CHANGED);
    const bool bChanged = (nMode == KXRS_DESELECT || CanSetSelection(items, bAdd)) &&
                          ApplySelection(items, bAdd, nMode, bEnsureVisible, nFlags);
    m_pCurrentItem = nullptr;
    // Cleared before OnSelectionChanged, so that its handler may change the selection again, while
    // handlers called during the change are refused.
    m_bInSelectionChange = false;
    if (bChanged && !m_bDeleted)
        OnSelectionChanged();
    return bChanged;
}

bool KxReportCtrlData::ApplySelection(const KxPointerArray<KxReportCtrlItem>& items, bool bAdd, int nMode,
                                      bool bEnsureVisible, uint32_t nFlags)
{
    // Toggling leaves the other items alone even without bAdd.
    bool bChanged = nMode != KXRS_TOGGLE && !bAdd && DeselectOthers(items, bEnsureVisible);
    // The others are deselected already. ClearSelection relies on this: its empty list makes all
    // selected items others.
    if (nMode == KXRS_DESELECT && !bAdd)
        return bChanged;
    for (KxReportCtrlItem* pItem : items)
    {
        if (!pItem)
            continue;
        m_pCurrentItem = pItem;
        if (!ValidateItem(m_pCurrentItem))
            continue;   // deleted by a handler of one before it
        // An item with KXRI_NOSELECT ends up deselected in each mode.
        const bool bSelect = !pItem->HasFlag(KXRI_NOSELECT) &&
                             (nMode == KXRS_TOGGLE ? !pItem->HasFlag(KXRI_SELECTED) : nMode != KXRS_DESELECT);
        // Only a list of one moves the anchor, scrolls and expands.
        bChanged |= ApplySelectionToItem(bSelect, items.GetCount() == 1, bEnsureVisible, nFlags);
        if (!m_pCurrentItem)
            break;
    }
    return bChanged;
}

bool KxReportCtrlData::DeselectOthers(const KxPointerArray<KxReportCtrlItem>& items, bool bEnsureVisible)
{
    KxPointerSet given;
    for (KxReportCtrlItem* pItem : items)
        if (pItem)
            given.Add(pItem);
    // A copy is needed, since deselecting removes items from m_selected while this loop runs.
    KxPointerArray<KxReportCtrlItem> selected;
    GetSelectedItems(selected);
    bool bChanged = false;
    for (KxReportCtrlItem* pItem : selected)
    {
        m_pCurrentItem = pItem;
        if (!given.Contains(pItem) && ValidateItem(m_pCurrentItem))
            bChanged |= ApplySelectionToItem(false, false, bEnsureVisible, 0);
    }
    return bChanged;
}

// Works on m_pCurrentItem, which a handler may delete at any time.
bool KxReportCtrlData::ApplySelectionToItem(bool bSelect, bool bSetAnchor, bool bEnsureVisible, uint32_t nFlags)
{
    if (m_pCurrentItem->HasFlag(KXRI_SELECTED) == bSelect)
    {
        // Selecting a single item that is selected already is no change, but later ranges start
        // from it.
        if (bSelect && bSetAnchor)
            m_pAnchorItem = m_pRangeEndItem = m_pCurrentItem;
        return false;
    }
    // CanSelectItem can refuse, and its handler can delete the item, so both are tested before the
    // flag is touched.
    if (!CanSelectItem(m_pCurrentItem, bSelect, nFlags) || !m_pCurrentItem)
        return false;
    // Has to come before CollapseAutoExpanded, which keeps open what holds a selected item and
    // must see the new one.
    SetSelectedFlag(m_pCurrentItem, bSelect);
    SetDataFlags(KXRD_SELECTION);

    if (bSelect && bSetAnchor)   // several at once open nothing
    {
        CollapseAutoExpanded();
        if (m_pCurrentItem && IsAutoExpand())
            AutoExpandTo(m_pCurrentItem);
    }
    if (m_pCurrentItem && m_pCurrentItem->SharesRow())
        CollapseRowNeighbours(m_pCurrentItem, nullptr);
    // The selection did change, so the answer is true even if the item has been deleted since.
    if (!m_pCurrentItem || !bSelect || !bSetAnchor)
        return true;
    if (bEnsureVisible)
        ScrollToItem(m_pCurrentItem, true);
    m_pAnchorItem = m_pRangeEndItem = m_pCurrentItem;
    return true;
}

void KxReportCtrlData::SetSelectedFlag(KxReportCtrlItem* pItem, bool bSelect)
{
    if (pItem->HasFlag(KXRI_SELECTED) == bSelect)
        return;
    if (bSelect)
    {
        // A single one has no order to keep.
        if (!m_selected.empty())
            EnsureOrder();
        pItem->m_nFlags |= KXRI_SELECTED;
        m_selected.insert(m_selected.end(), pItem);
    }
    else
    {
        pItem->m_nFlags &= ~uint32_t(KXRI_SELECTED);
        m_selected.erase(pItem);
    }
}

// Forgets what selections expanded, and collapses it, except what holds something selected.
void KxReportCtrlData::CollapseAutoExpanded()
{
    // Runs backwards, so RemoveAt does not shift entries still to be visited. It stops once the
    // item being selected is gone.
    for (int n = m_aryAutoExpanded.GetCount() - 1; n >= 0 && m_pCurrentItem; n--)
    {
        if (n >= m_aryAutoExpanded.GetCount())
            continue;   // a handler changed the selection
        // May be null if the item no longer exists; HasSelectionInside then says no and the entry
        // is dropped.
        KxReportCtrlItem* pItem = FindItemByPath(*m_aryAutoExpanded[n]);
        if (HasSelectionInside(pItem, true))
            continue;
        m_aryAutoExpanded.RemoveAt(n);
        if (pItem && IsAutoCollapse())
            CollapseItem(pItem);
    }
}

void KxReportCtrlData::AutoExpandTo(KxReportCtrlItem* pItem)
{
    while (pItem && !IsRootItem(pItem))
    {
        // ExpandItem answers true only if it changed something, so items that were open before are
        // not recorded and not collapsed later.
        if (CanAutoExpand(pItem) && ValidateItem(pItem) && ExpandItem(pItem) && ValidateItem(pItem))
        {
            m_aryAutoExpanded.Add(new KxStringArray);
            // Stored as a path and not as a pointer, because the item may be deleted before the
            // entry is used.
            GetItemPath(pItem, *m_aryAutoExpanded[m_aryAutoExpanded.GetCount() - 1], false);
        }
        // The parent can be read only while the item still exists.
        if (!ValidateItem(pItem))
            return;
        pItem = pItem->m_pParent;
    }
}

bool KxReportCtrlData::CanSetSelection(const KxPointerArray<KxReportCtrlItem>& items, bool bAdd)
{
    if (!IsSingleSelection())
        return true;
    // Counts different items, so repeats and nulls do no harm. With X selected and bAdd set,
    // adding X gives 1 and is allowed, adding Y gives 2 and is refused.
    KxPointerSet distinct;
    for (KxReportCtrlItem* pItem : items)
        if (pItem)
            distinct.Add(pItem);
    if (bAdd)
        for (KxReportCtrlItem* pItem : m_selected)
            distinct.Add(pItem);
    return distinct.GetCount() <= 1;
}

bool KxReportCtrlData::SelectItem(KxReportCtrlItem* pItem, bool bAdd, int nMode, bool bEnsureVisible, uint32_t nFlags)
{
    // A null item makes an empty list, so KXRS_SELECT without bAdd clears the selection.
    return SetSelection(MakeItemList(pItem), bAdd, nMode, bEnsureVisible, nFlags);
}

bool KxReportCtrlData::DeselectItem(KxReportCtrlItem* pItem)
{
    // Needs bAdd: without it ApplySelection would deselect the other items and never get to this
    // one.
    return SelectItem(pItem, true, KXRS_DESELECT);
}

bool KxReportCtrlData::ToggleItemSelection(KxReportCtrlItem* pItem, bool bAdd)
{
    return SelectItem(pItem, bAdd, KXRS_TOGGLE);
}

bool KxReportCtrlData::SelectRange(KxReportCtrlItem* pItem, bool bAdd)
{
    pItem = GetNearestShownItem(pItem);
    // The anchor may have been deleted or hidden since. Without one, the item is selected alone
    // and becomes the anchor itself.
    KxReportCtrlItem* pAnchor = ValidateItem(m_pAnchorItem) ? GetNearestShownItem(m_pAnchorItem) : nullptr;
    if (!pItem || !pAnchor || IsSingleSelection())
        return SelectItem(pItem);
    SetDataFlags(KXRD_CHANGED);
    m_pRangeEndItem = pItem;
    const bool bBackwards = IsBefore(pItem, pAnchor);
    KxReportCtrlItem* pEnd = bBackwards ? pAnchor : pItem;
    KxPointerArray<KxReportCtrlItem> range;
    // Walks from the earlier item to the later, both included. With the anchor at 5, item 2 gives
    // 2 to 5 and item 8 then gives 5 to 8, as a list of several leaves the anchor where it was.
    for (KxReportCtrlItem* p = bBackwards ? pItem : pAnchor; p && !IsBefore(pEnd, p); p = GetNextShownItem(p))
        range.Add(p);
    SetSelection(range, bAdd, KXRS_SELECT, true, 0);
    // Handlers of the selection may have deleted the end of the range.
    if (ValidateItem(m_pRangeEndItem))
        ScrollToItem(m_pRangeEndItem, true);
    return true;
}

bool KxReportCtrlData::SetAllSelected(int nMode)
{
    KxPointerArray<KxReportCtrlItem> items;
    if (nMode == KXRS_DESELECT)
        return SetSelection(items, false, nMode, true, 0);
    // For KXRS_TOGGLE only unselected items are listed, and SetSelection drops the rest as others:
    // of A, B, C with B selected, A and C remain. Selected items that are not shown are dropped as
    // well.
    for (KxReportCtrlItem* pItem = nullptr; (pItem = GetNextShownItem(pItem));)
        if (nMode != KXRS_TOGGLE || !pItem->HasFlag(KXRI_SELECTED))
            items.Add(pItem);
    return SetSelection(items, false, KXRS_SELECT, true, 0);
}

bool KxReportCtrlData::InvertSelection()
{
    return SetAllSelected(KXRS_TOGGLE);
}

bool KxReportCtrlData::ClearSelection()
{
    return SetAllSelected(KXRS_DESELECT);
}

bool KxReportCtrlData::SetCurSel(int nIndex, bool bSelect)
{
    return SelectItem(GetItemAt(nIndex), false, bSelect ? KXRS_SELECT : KXRS_DESELECT);
}

bool KxReportCtrlData::SelectFirstItem(int nMode)
{
    return SelectItem(GetFirstShownItem(nullptr, true), false, nMode);
}

bool KxReportCtrlData::MoveSelection(int nOffset)
{
    // Starts from the first selected item, or from the nearest shown one if that is hidden.
    KxReportCtrlItem* pItem = GetNearestShownItem(GetNextSelectedItem(nullptr, true));
    pItem = pItem ? OffsetItem(pItem, nOffset, false, false, true) : GetFirstShownItem(nullptr, true);
    SelectItem(pItem);
    return true;
}

bool KxReportCtrlData::SelectItemByPath(const KxStringArray& path, bool bAdd, int nMode, bool bEnsureVisible,
                                        bool bCaseSensitive)
{
    KxReportCtrlItem* pItem = FindItemByPath(path, true, bCaseSensitive);
    // A path that leads nowhere must not reach SelectItem, where null could clear the selection.
    return pItem && SelectItem(pItem, bAdd, nMode, bEnsureVisible);
}

bool KxReportCtrlData::SelectItemByPathText(const KxString& text, bool bAdd, int nMode, bool bEnsureVisible,
                                            bool bCaseSensitive)
{
    KxReportCtrlItem* pItem = FindItemByPathText(text, L"\\", true, bCaseSensitive);
    return pItem && SelectItem(pItem, bAdd, nMode, bEnsureVisible);
}

// Questions

KxReportCtrlItem* KxReportCtrlData::GetNextSelectedItem(KxReportCtrlItem* pItem, bool bIncludeCollapsed)
{
    auto it = m_selected.begin();
    if (pItem)
    {
        EnsureOrder();
        // Finds the next one by order, so the given item need not be selected itself.
        it = m_selected.upper_bound(pItem);
    }
    else if (m_selected.size() > 1)
    {
        EnsureOrder();
        // Fetched again, because putting the set in order may change which item comes first.
        it = m_selected.begin();
    }
    while (it != m_selected.end() && !bIncludeCollapsed && !IsItemShown(*it))
        ++it;
    return it == m_selected.end() ? nullptr : *it;
}

KxReportCtrlItem* KxReportCtrlData::GetSelectedItem(bool bOnlyIfSingle)
{
    KxReportCtrlItem* pItem = GetNextSelectedItem(nullptr, false);
    // Only shown items count here, so one hidden in a collapsed parent does not stop the answer
    // from being single; GetSelectedCount does count it.
    return pItem && bOnlyIfSingle && GetNextSelectedItem(pItem, false) ? nullptr : pItem;
}

int KxReportCtrlData::GetSelectedIndex(bool bOnlyIfSingle)
{
    return GetItemIndex(GetSelectedItem(bOnlyIfSingle));
}

void KxReportCtrlData::GetSelectedItems(KxPointerArray<KxReportCtrlItem>& items)
{
    if (m_selected.size() > 1)
        EnsureOrder();
    items.RemoveAll();
    for (KxReportCtrlItem* pItem : m_selected)
        items.Add(pItem);
}

int KxReportCtrlData::GetSelectedCount(bool bAllWhenNone)
{
    return m_selected.empty() && bAllWhenNone ? GetRowCount() : int(m_selected.size());
}

bool KxReportCtrlData::IsOnlySelectedItem(KxReportCtrlItem* pItem)
{
    return pItem && pItem->HasFlag(KXRI_SELECTED) && m_selected.size() == 1;
}

bool KxReportCtrlData::HasSelectionInside(KxReportCtrlItem* pItem, bool bRecursive)
{
    if (!pItem)
        return false;
    if (pItem->HasFlag(KXRI_SELECTED))
        return true;
    // Searches the selected items for descendants instead of walking the subtree.
    return bRecursive && pItem->GetChildCount() > 0 &&
           std::any_of(m_selected.begin(), m_selected.end(),
                       [&](KxReportCtrlItem* pSelected) { return IsDescendantOf(pSelected, pItem, true); });
}

// Focus

bool KxReportCtrlData::SetFocusItem(KxReportCtrlItem* pItem, bool bAdd, bool bEnsureVisible)
{
    // Without a separate focus the selection stands in for it, and the answer is true even if
    // selecting was refused.
    if (!HasSeparateFocus())
    {
        m_pFocusItem = nullptr;
        if (pItem && !pItem->HasFlag(KXRI_SELECTED))
            SelectItem(pItem, bAdd, KXRS_SELECT, bEnsureVisible);
        return true;
    }
    // Setting the same item again does not scroll to it either.
    if (pItem == m_pFocusItem)
        return true;
    m_pFocusItem = pItem;
    SetDataFlags(KXRD_CHANGED);
    if (bEnsureVisible && pItem)
        ScrollToItem(pItem);
    SetDataFlags(KXRD_SELECTION);
    return true;
}
