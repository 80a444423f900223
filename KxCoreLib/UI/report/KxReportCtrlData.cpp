/*
 * Holds the row tree of a report control and does its building, moving, hiding and deleting, with
 * default answers for the hooks that control layers override. Insertion puts an item into its
 * parent's child array, then links it to its siblings, then counts it in m_items; deletion takes
 * the subtree out of m_items first and then lets the items go. Changes to the tree raise
 * KXRD_CHANGED beforehand and a more specific flag afterwards through the virtual SetDataFlags,
 * which is how layers follow them. An item that a running handler may still hold is parked in
 * m_pGone instead of being freed at once. Hooks may change the tree, so item pointers are checked
 * again after they ran.
 */
#include "KxCoreLib/UI/report/KxReportCtrlData.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/report/KxReportCtrlInternalRootItem.h"
#include "KxCoreLib/UI/report/KxTreeReportCtrlItem.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxTextService.h"

#include <algorithm>
#include <climits>

// The root exists from the start and is replaced, never left out, so GetRootItem gives a usable
// parent even for an empty tree.
KxReportCtrlData::KxReportCtrlData() : m_pRoot(std::make_unique<KxReportCtrlInternalRootItem>(this)) {}

KxReportCtrlData::~KxReportCtrlData()
{
    // The qualified name says which version runs: overrides of derived layers are already out of
    // reach in a destructor.
    KxReportCtrlData::DeleteAllItems();
    // Destructors of freed rows may park more rows, so the map is asked for its first entry anew
    // each time instead of being iterated.
    while (!m_pGone->empty())
        Free(m_pGone->extract(m_pGone->begin()).mapped());
    // DeleteAllItems has reset the flag, or returned before setting it. m_pRoot is declared before
    // m_items and m_selected and so is destroyed after them; with the flag set, OnItemDeleted
    // returns before it touches them.
    m_bDeletingAll = true;   // the root goes too
}

void KxReportCtrlData::Free(std::vector<KxReportCtrlItem*>& rows)
{
    // Derived items may do anything in their destructors.
    while (!rows.empty())
        for (KxReportCtrlItem* pItem : std::exchange(rows, {}))
            pItem->Release();
}

// Ends an item in one of two ways. If no handler may be using it, it is released at once.
// Otherwise its children, text and bookkeeping go now, while the object itself stays in memory
// until its handler scope frees it.
void KxReportCtrlData::ReleaseItem(KxReportCtrlItem* pItem)
{
    m_nGone++;
    if (!KxHandlerScope::MayBeInUse(pItem->m_nBirth))
        return pItem->Release();
    pItem->DeleteChildren();
    FreeItemText(pItem->m_pText);
    OnItemDeleted(pItem);
    // During a deletion of everything OnItemDeleted returns before it unlinks, so the links are
    // cleared here too; otherwise the parked item could lead a handler to siblings that are
    // already freed.
    pItem->m_pNext = pItem->m_pPrev = nullptr;
    pItem->m_nFlags = (pItem->m_nFlags & ~uint32_t(KXRI_ONDEMAND)) | KXRI_GONE;
    const int64_t nScope = KxHandlerScope::GetLast(pItem->m_nBirth);
    std::vector<KxReportCtrlItem*>& rows = (*m_pGone)[nScope];
    // Only the first row parked for a scope registers the callback; later rows just join the list.
    // The callback holds m_pGone by shared pointer and not this object, which may be destroyed
    // before the scope ends.
    if (rows.empty())
        KxHandlerScope::FreeLater(pItem->m_nBirth,
                                  [pGone = m_pGone, nScope]
                                  {
                                      // The destructor may have emptied the map already, in which
                                      // case extract gives an empty node and nothing is freed
                                      // twice. Taking the list out first also lets rows parked
                                      // meanwhile start a new entry with its own callback.
                                      if (auto gone = pGone->extract(nScope))
                                          Free(gone.mapped());
                                  });
    rows.push_back(pItem);
}

// Hooks

void KxReportCtrlData::GetColumnClipLeft(int /*nColumn*/, int& /*nLeft*/) {}

// Flags only accumulate here; a call cannot take one back.
void KxReportCtrlData::SetDataFlags(uint32_t nFlags)
{
    m_nDataFlags |= nFlags;
}

bool KxReportCtrlData::Relayout(bool /*bForce*/)
{
    return true;
}

// All three pointers are written unchecked, so none may be null.
bool KxReportCtrlData::GetVisibleRowStats(int* pCount, int* pFirstRow, int* pLastRow)
{
    *pCount = *pFirstRow = *pLastRow = 0;
    return true;
}

KxSize KxReportCtrlData::GetIdealSize(bool /*bWithFrame*/)
{
    return {};
}

bool KxReportCtrlData::EnsureVisible(KxReportCtrlItem* /*pItem*/, bool /*bWithChildren*/, int /*nMode*/, bool /*bFlag*/)
{
    return true;
}

KxReportCtrlItem* KxReportCtrlData::GetItemAt(int /*nIndex*/)
{
    return nullptr;
}

int KxReportCtrlData::GetItemIndex(KxReportCtrlItem* /*pItem*/)
{
    return -1;
}

// Asks the virtual metric, so a layer that overrides only the line height gets a fitting row
// height as well. With the default of 16 and an unscaled 3 it is 19.
int KxReportCtrlData::GetItemHeight()
{
    return GetItemFontMetric1() + ScaleForDPI(3);
}

IKxFont* KxReportCtrlData::GetItemFont()
{
    return nullptr;
}

int KxReportCtrlData::GetItemFontMetric1()
{
    return 16;
}

int KxReportCtrlData::GetItemFontMetric2()
{
    return 10;
}

void KxReportCtrlData::OnCheckChanged(KxReportCtrlItem* /*pItem*/) {}

KxWnd* KxReportCtrlData::GetWindow()
{
    return nullptr;
}

// The new item belongs to no parent yet; AddItem fills it and hands it to InsertItem.
KxReportCtrlItem* KxReportCtrlData::CreateItem(KxReportCtrlItem* /*pParent*/)
{
    return new KxTreeReportCtrlItem(this);
}

bool KxReportCtrlData::OnItemExpanding(KxReportCtrlItem* /*pItem*/, bool /*bExpand*/)
{
    return true;
}

bool KxReportCtrlData::CanExpandItem(KxReportCtrlItem* /*pItem*/, bool /*bExpand*/)
{
    return true;
}

bool KxReportCtrlData::OnItemExpanded(KxReportCtrlItem* /*pItem*/, bool /*bExpand*/)
{
    return true;
}

bool KxReportCtrlData::CanSelectItem(KxReportCtrlItem* /*pItem*/, bool /*bSelect*/, uint32_t /*nFlags*/)
{
    return true;
}

bool KxReportCtrlData::ShowItemMenu(const KxPointerArray<KxReportCtrlItem>& /*items*/, const KxPoint& /*screen*/)
{
    return true;
}

bool KxReportCtrlData::OnFocusItemGone()
{
    return true;
}

bool KxReportCtrlData::OnDeletingAll()
{
    return true;
}

// False for null, for headings with KXRI_NOSELECT and for rows inside something collapsed. This
// default ignores nExtra.
bool KxReportCtrlData::IsItemShown(KxReportCtrlItem* pItem, int /*nExtra*/)
{
    return pItem && !pItem->HasFlag(KXRI_NOSELECT) && IsReachable(pItem, false);
}

bool KxReportCtrlData::CanAutoExpand(KxReportCtrlItem* /*pItem*/)
{
    return true;
}

bool KxReportCtrlData::OnContentChanged()
{
    return true;
}

bool KxReportCtrlData::UpdateNow()
{
    return true;
}

bool KxReportCtrlData::OnSelectionChanged()
{
    return true;
}

// Compares column 0 only, and nothing matches while there is no text service.
bool KxReportCtrlData::ItemMatchesText(const KxString& text, KxReportCtrlItem* pItem)
{
    IKxTextService* pTexts = KxTools::GetTextService();
    return pTexts && pTexts->Matches(GetItemText(pItem, 0), text) != 0;
}

bool KxReportCtrlData::OnUpdate()
{
    return true;
}

// Options

bool KxReportCtrlData::IsSingleSelection()
{
    return m_bSingleSelection;
}

// Stores the option only; a selection of several items stays as it is.
void KxReportCtrlData::SetSingleSelection(bool bOn)
{
    m_bSingleSelection = bOn;
}

bool KxReportCtrlData::IsAutoCollapse()
{
    return m_bAutoCollapse;
}

void KxReportCtrlData::SetAutoCollapse(bool bOn)
{
    m_bAutoCollapse = bOn;
}

bool KxReportCtrlData::IsAutoExpand()
{
    return m_bAutoExpand;
}

void KxReportCtrlData::SetAutoExpand(bool bOn)
{
    m_bAutoExpand = bOn;
}

bool KxReportCtrlData::HasHorizontalNavigation()
{
    return m_bHorizontalNavigation;
}

void KxReportCtrlData::SetHorizontalNavigation(bool bOn)
{
    m_bHorizontalNavigation = bOn;
}

bool KxReportCtrlData::HasCheckBoxes()
{
    return m_bCheckBoxes;
}

void KxReportCtrlData::SetCheckBoxes(bool bOn)
{
    m_bCheckBoxes = bOn;
    // Raised after the value is stored, so an override of SetDataFlags that asks HasCheckBoxes
    // gets the new answer.
    SetDataFlags(KXRD_CHANGED);
}

bool KxReportCtrlData::ChecksApplyToChildren()
{
    return m_bChecksApplyToChildren;
}

void KxReportCtrlData::SetChecksApplyToChildren(bool bOn)
{
    m_bChecksApplyToChildren = bOn;
}

bool KxReportCtrlData::SelectsNeighbourOnDelete()
{
    return m_bSelectNeighbourOnDelete;
}

void KxReportCtrlData::SetSelectNeighbourOnDelete(bool bOn)
{
    m_bSelectNeighbourOnDelete = bOn;
}

bool KxReportCtrlData::HasSeparateFocus()
{
    return m_bSeparateFocus;
}

void KxReportCtrlData::SetSeparateFocus(bool bOn)
{
    m_bSeparateFocus = bOn;
}

bool KxReportCtrlData::SearchesCollapsed()
{
    return m_bSearchCollapsed;
}

void KxReportCtrlData::SetSearchCollapsed(bool bOn)
{
    m_bSearchCollapsed = bOn;
}

bool KxReportCtrlData::ChecksSelect()
{
    return m_bChecksSelect;
}

void KxReportCtrlData::SetChecksSelect(bool bOn)
{
    m_bChecksSelect = bOn;
}

KxReportCtrlInternalRootItem* KxReportCtrlData::GetInternalRoot() const
{
    // The cast holds because the constructor and DeleteAllItems put nothing but a
    // KxReportCtrlInternalRootItem into m_pRoot.
    return static_cast<KxReportCtrlInternalRootItem*>(m_pRoot.get());
}

// Inserting

KxReportCtrlItem* KxReportCtrlData::InsertItem(KxReportCtrlItem* pItem, KxReportCtrlItem* pParent, intptr_t nPosition,
                                               bool /*bDeleteOnFail*/)
{
    if (!pItem)
        return nullptr;
    if (!pParent)
        pParent = GetRootItem();
    SetDataFlags(KXRD_CHANGED);
    pItem->m_pParent = pParent;
    // The array is requested with true before the index is sought, because FindSortedIndex
    // dereferences what GetChildArray gives it with false.
    KxPointerArray<KxReportCtrlItem>* pSiblings = pParent->GetChildArray(true, 0);
    const int nIndex = FindInsertIndex(pItem, pParent, nPosition);
    pSiblings->InsertAt(nIndex, pItem);
    LinkSiblings(pParent, nIndex);
    // Counting looks at the neighbours in display order, so the item must have its place in the
    // array and its links by now.
    OnItemInserted(pItem);
    SetDataFlags(KXRD_ADDED);
    return pItem;
}

int KxReportCtrlData::FindInsertIndex(KxReportCtrlItem* pItem, KxReportCtrlItem* pParent, intptr_t nPosition)
{
    const int nCount = pParent->GetChildCount();
    switch (nPosition)
    {
    case KXRP_END:
    case KXRP_LAST:
        return nCount;
    case KXRP_FIRST:
        return 0;
    case KXRP_SORTED:
        return FindSortedIndex(pItem, pParent);
    default:
        break;
    }
    // The set is searched by address before the sibling is dereferenced, so a stale pointer does
    // no harm. With siblings A and B, After(A) gives 0 + 1 = 1; a sibling that is gone or has
    // another parent gives 2, the end. After(nullptr) is 0, which is KXRP_END.
    KxReportCtrlItem* pSibling = reinterpret_cast<KxReportCtrlItem*>(nPosition);
    return m_items.Contains(pSibling) && pSibling->m_pParent == pParent ? FindChildIndex(pSibling) + 1 : nCount;
}

// Equal texts stay before the new one.
int KxReportCtrlData::FindSortedIndex(KxReportCtrlItem* pItem, KxReportCtrlItem* pParent)
{
    const int nCount = pParent->GetChildCount();
    IKxTextService* pTexts = KxTools::GetTextService();
    if (!pTexts)
        return nCount;
    const KxString text = GetItemText(pItem, 0);
    const KxPointerArray<KxReportCtrlItem>& siblings = *pParent->GetChildArray(false, 0);
    const auto isUpTo = [&](KxReportCtrlItem* p)
    { return pTexts->CompareForSort(GetItemText(p, 0), text, 1, 1, -1) <= 0; };
    // A binary search, so the siblings must already be in this order. Among a, c, c a new b lands
    // at 1 and a new c at 3.
    return int(std::partition_point(siblings.begin(), siblings.end(), isUpTo) - siblings.begin());
}

// Relies on GetChild giving null for an index out of range: the first child asks for -1 and the
// last for the child count.
void KxReportCtrlData::LinkSiblings(KxReportCtrlItem* pParent, int nIndex)
{
    KxReportCtrlItem* pItem = pParent->GetChild(nIndex);
    pItem->m_pPrev = pParent->GetChild(nIndex - 1);
    pItem->m_pNext = pParent->GetChild(nIndex + 1);
    if (pItem->m_pPrev)
        pItem->m_pPrev->m_pNext = pItem;
    if (pItem->m_pNext)
        pItem->m_pNext->m_pPrev = pItem;
}

// Joins the two neighbours and leaves the parent's array alone, which the caller must see to. A
// second call changes nothing, since both links are null by then.
void KxReportCtrlData::UnlinkSiblings(KxReportCtrlItem* pItem)
{
    if (pItem->m_pNext)
        pItem->m_pNext->m_pPrev = pItem->m_pPrev;
    if (pItem->m_pPrev)
        pItem->m_pPrev->m_pNext = pItem->m_pNext;
    pItem->m_pPrev = pItem->m_pNext = nullptr;
}

// Counts an item that was linked, with whatever it brought along.
void KxReportCtrlData::OnItemInserted(KxReportCtrlItem* pItem)
{
    m_items.Add(pItem);
    m_nItemCount++;
    if (pItem->HasFlag(KXRI_NOSELECT))
        m_nNoSelectCount++;
    // After the last item the numbers go on; anywhere else they are wrong from here on.
    const KxReportCtrlItem* pBefore = m_bOrderKnown && !GetNextItem(pItem) ? GetPrevItem(pItem) : nullptr;
    // If the last row has number 7, a row added behind it gets 8 and the order stays known. A row
    // with something after it, the very first row, or a predecessor at INT_MAX makes it unknown.
    // So does an item that brings children, because its first child follows it.
    m_bOrderKnown = pBefore && pBefore->m_nOrder < INT_MAX;
    if (m_bOrderKnown)
        pItem->m_nOrder = pBefore->m_nOrder + 1;
    for (int n = 0; n < pItem->GetChildCount(); n++)
        OnItemInserted(pItem->GetChild(n));
}

KxReportCtrlItem* KxReportCtrlData::AddItem(KxReportCtrlItem* pParent, const KxString& text, int nImage, uint64_t nData,
                                            intptr_t nPosition)
{
    KxReportCtrlItem* pItem = CreateItem(pParent);
    // The text has to be in place before InsertItem, which compares it for KXRP_SORTED.
    if (!text.IsEmpty())
        pItem->SetText(text, 0);
    pItem->m_nImage = nImage;
    pItem->m_nData = nData;
    return InsertItem(pItem, pParent, nPosition, true);
}

bool KxReportCtrlData::AppendItems(const KxPointerArray<KxReportCtrlItem>& items, KxReportCtrlItem* pParent)
{
    if (items.IsEmpty())
        return false;
    if (!pParent)
        pParent = GetRootItem();
    SetDataFlags(KXRD_CHANGED);
    KxPointerArray<KxReportCtrlItem>* pSiblings = pParent->GetChildArray(true, items.GetCount());
    for (KxReportCtrlItem* pItem : items)
    {
        if (!pItem)
            continue;
        pItem->m_pParent = pParent;
        // Each item is linked and counted before the next is added, so appending childless items
        // at the very end keeps the numbering going.
        LinkSiblings(pParent, pSiblings->Add(pItem));
        OnItemInserted(pItem);
    }
    // Raised once for the whole batch, and even if every entry was null and skipped.
    SetDataFlags(KXRD_ADDED);
    return true;
}

void KxReportCtrlData::SetMayHaveChildren(KxReportCtrlItem* pItem, bool bMay)
{
    if (!pItem)
        return;
    SetDataFlags(KXRD_CHANGED);
    pItem->m_nFlags = bMay ? pItem->m_nFlags | KXRI_HASCHILDREN : pItem->m_nFlags & ~uint32_t(KXRI_HASCHILDREN);
    SetDataFlags(KXRD_HASCHILDREN);
}

void KxReportCtrlData::HideItem(KxReportCtrlItem* pItem, bool bHide)
{
    if (!pItem || pItem->HasFlag(KXRI_HIDDEN) == bHide)
        return;
    // Flipping the bit is enough, since the return above has ruled out that it already has the
    // wanted value.
    pItem->m_nFlags ^= KXRI_HIDDEN;
    SetDataFlags(KXRD_CHANGED | KXRD_SIZE);
    // Asking for the next selected row numbers all rows anew once some have come: too slow for each of thousands.
    if (!bHide || m_selected.empty() || (!pItem->HasFlag(KXRI_SELECTED) && pItem->GetChildCount() == 0))
        return;
    KxPointerArray<KxReportCtrlItem> hidden;
    if (pItem->HasFlag(KXRI_SELECTED))
        hidden.Add(pItem);
    // Descendants follow their ancestor without a gap in display order, so the walk can stop at
    // the first selected row outside. If P is hidden, its child C is selected and the next
    // selected row is Q below P's sibling, only C is collected. Deselecting waits until the list
    // is complete because it changes the selection being walked.
    for (KxReportCtrlItem* p = pItem; (p = GetNextSelectedItem(p, true)) && IsDescendantOf(p, pItem, true);)
        hidden.Add(p);
    SetSelection(hidden, true, KXRS_DESELECT, false, 0);
}

// Deleting

bool KxReportCtrlData::DeleteItem(KxReportCtrlItem* pItem)
{
    if (!ValidateItem(pItem))
        return false;
    // The selection moves on while the item still has its siblings and parent, from which the
    // successor is chosen.
    if (pItem->HasFlag(KXRI_SELECTED) && SelectsNeighbourOnDelete())
        SelectNeighbour(pItem);
    if (!ValidateItem(pItem))
        return true;   // a handler was faster
    SetDataFlags(KXRD_CHANGED);
    ForgetSubtree(pItem);
    pItem->m_pParent->RemoveChild(FindChildIndex(pItem));
    SetDataFlags(KXRD_REMOVED);
    return true;
}

// Bringing it into view waits for the next layout: there may be many more deletions before that.
bool KxReportCtrlData::SelectNeighbour(KxReportCtrlItem* pItem)
{
    m_bShowSelection = true;
    KxReportCtrlItem* pSibling = pItem->GetNext();
    while (pSibling && !IsItemShown(pSibling))
        pSibling = pSibling->GetNext();
    if (!pSibling)
        pSibling = pItem->GetPrev();
    while (pSibling && !IsItemShown(pSibling))
        pSibling = pSibling->GetPrev();
    // Nearest shown sibling after the item, else nearest before it, else the parent. For A, B, C
    // with B going, C is taken, or A if C is hidden. A top-level item has only the invisible root
    // above it, so the selection is cleared instead.
    if (pSibling)
        return SelectItem(pSibling, false, KXRS_SELECT, false);
    return IsTopLevelItem(pItem) ? ClearSelection() : SelectItem(pItem->m_pParent, false, KXRS_SELECT, false);
}

// Handlers that run while items go must not take them for living ones.
void KxReportCtrlData::ForgetSubtree(KxReportCtrlItem* pItem)
{
    m_items.Remove(pItem);
    m_nItemCount--;
    // Mirrors OnItemInserted, subtracting 1 for a heading and 0 otherwise. Whoever changes
    // KXRI_NOSELECT in between must adjust the count, or GetRowCount is off.
    m_nNoSelectCount -= pItem->HasFlag(KXRI_NOSELECT);
    for (int n = 0; n < pItem->GetChildCount(); n++)
        ForgetSubtree(pItem->GetChild(n));
}

bool KxReportCtrlData::DeleteChildren(KxReportCtrlItem* pItem)
{
    if (!pItem)
        return false;
    SetDataFlags(KXRD_CHANGED);
    if (pItem->GetChildCount() == 0)
        return true;
    for (int n = 0; n < pItem->GetChildCount(); n++)
        ForgetSubtree(pItem->GetChild(n));
    pItem->DeleteChildren();
    SetDataFlags(KXRD_REMOVED);
    return true;
}

bool KxReportCtrlData::DeleteAllItems()
{
    // An empty tree returns here without calling hooks or raising flags.
    if (GetRootItem()->GetChildCount() == 0)
        return true;
    SetFocusItem(nullptr);
    OnFocusItemGone();
    OnDeletingAll();
    // From here OnItemDeleted returns at once for each item, so the sets, pointers and counts it
    // would maintain are reset in bulk below.
    m_bDeletingAll = true;
    m_items.RemoveAll();
    m_selected.clear();
    m_pFocusItem = m_pCurrentItem = m_pAnchorItem = m_pRangeEndItem = nullptr;
    m_nItemCount = m_nNoSelectCount = 0;
    // The fresh root is in place before the old one is released, so code run by dying items finds
    // an empty tree and not a null root.
    KxReportCtrlItem* pRoot = m_pRoot.release();
    m_pRoot = std::make_unique<KxReportCtrlInternalRootItem>(this);
    ReleaseItem(pRoot);
    m_bOrderKnown = true;
    // Emptied only after the items are released, since in shared storage their texts live in this
    // array.
    m_arySharedTexts.RemoveAll();
    m_bDeletingAll = false;
    SetDataFlags(KXRD_REMOVED);
    return true;
}

bool KxReportCtrlData::OnItemDeleted(KxReportCtrlItem* pItem)
{
    if (m_bDeletingAll)
        return true;
    m_items.Remove(pItem);
    SetSelectedFlag(pItem, false);
    if (pItem == m_pFocusItem)
    {
        // The hook runs before the pointer is cleared, so GetFocusItem still gives the departing
        // item during the call.
        OnFocusItemGone();
        m_pFocusItem = nullptr;
    }
    for (KxReportCtrlItem** ppItem : {&m_pCurrentItem, &m_pAnchorItem, &m_pRangeEndItem})
        if (*ppItem == pItem)
            *ppItem = nullptr;
    UnlinkSiblings(pItem);
    return true;
}

// Moving

void KxReportCtrlData::MoveItem(KxReportCtrlItem* pItem, int nNewIndex, bool bEnsureVisible)
{
    KxReportCtrlItem* pParent = pItem ? pItem->m_pParent : nullptr;
    const int nCount = pParent ? pParent->GetChildCount() : 0;
    if (nCount < 2)
        return;
    const int nIndex = FindChildIndex(pItem);
    // The index is the final place, counted without the item itself: moving A in A, B, C, D to 2
    // gives B, C, A, D. With four siblings 9 becomes 3, which is still a valid insert position
    // once one is removed.
    nNewIndex = std::clamp(nNewIndex, 0, nCount - 1);
    if (nNewIndex == nIndex)
        return;
    SetDataFlags(KXRD_CHANGED);
    KxPointerArray<KxReportCtrlItem>* pSiblings = pParent->GetChildArray(false, 0);
    pSiblings->RemoveAt(nIndex);
    // LinkSiblings only sets the links at the new place, so the gap at the old one must be closed
    // first.
    UnlinkSiblings(pItem);
    pSiblings->InsertAt(nNewIndex, pItem);
    LinkSiblings(pParent, nNewIndex);
    m_bOrderKnown = false;
    SetDataFlags(KXRD_ORDER);
    if (bEnsureVisible)
        ScrollToItem(pItem);
}

void KxReportCtrlData::MoveItemBy(KxReportCtrlItem* pItem, int nDelta, bool bEnsureVisible)
{
    if (pItem && pItem->m_pParent)
        MoveItem(pItem, FindChildIndex(pItem) + nDelta, bEnsureVisible);
}

bool KxReportCtrlData::MoveItems(const KxPointerArray<KxReportCtrlItem>& items, bool bUp)
{
    const int nCount = items.GetCount();
    if (!m_bDragReorder || nCount == 0)
        return false;
    // The one in front goes first, so that they do not change places among themselves.
    KxReportCtrlItem* pFront = items[bUp ? 0 : nCount - 1];
    // Only the front item is tested: if it has no room, nothing moves and the block keeps its
    // shape.
    if (!(bUp ? GetPrevSibling(pFront) : GetNextSibling(pFront)))
        return false;
    for (int n = 0; n < nCount; n++)
        MoveItemBy(items[bUp ? n : nCount - 1 - n], bUp ? -1 : 1, false);
    return true;
}

void KxReportCtrlData::SetTextStorage(KxReportTextStorage storage)
{
    // What an item keeps in its text pointer depends on the storage kind, so the items go while
    // the old kind is still set.
    DeleteAllItems();
    m_textStorage = storage;
}
