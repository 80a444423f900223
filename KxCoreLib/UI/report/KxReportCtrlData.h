#pragma once

#include "KxCoreLib/UI/report/KxReportCtrlItem.h"
#include "KxCoreLib/system/KxHandlerScope.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxPointerSet.h"
#include "KxCoreLib/text/KxQSort.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "interfaces/KxGeometry.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <vector>

class IKxFont;
class KxReportCtrlInternalRootItem;
class KxWnd;

// What changed since the last paint.
enum KxReportDataFlags : uint32_t
{
    KXRD_SCROLLX = 0x1,
    KXRD_SCROLLY = 0x2,
    KXRD_ADDED = 0x4,
    KXRD_REMOVED = 0x8,
    KXRD_ORDER = 0x10,
    KXRD_EXPANSION = 0x20,
    KXRD_SELECTION = 0x40,   // or the focus item
    KXRD_CHECK = 0x80,
    KXRD_EDITED = 0x100,
    KXRD_HASCHILDREN = 0x200,
    KXRD_COLUMNS = 0x400,
    KXRD_SIZE = 0x800,
    KXRD_CHANGED = 0x1000,   // anything; set before each change
};

// Where an item is inserted. Any other value is the sibling to insert after, as After gives it.
enum KxReportPosition : intptr_t
{
    KXRP_END = 0,
    KXRP_SORTED = -1,   // by its text
    KXRP_FIRST = -2,
    KXRP_LAST = -3,   // the same as the end
};

enum KxReportSelectMode : int
{
    KXRS_TOGGLE = -1,
    KXRS_DESELECT = 0,
    KXRS_SELECT = 1,
};

// How the texts of items are held. All but the first know column 0 only.
enum class KxReportTextStorage
{
    Columns,
    Single,
    Shared,   // one array for all items, which keeps replaced texts until everything is deleted
};

// A mark between two rows that shows where dragged rows would go.
struct KxReportInsertMark
{
    int m_nRow = -1;   // the row below the mark; -1 for none
    int m_nOffset = 0;
    uint32_t m_nColor = 0;
};

// The rows of a report control: a tree below an invisible root, with its selection, checks and expansion. The layers of
// the control override the hooks to follow every change; they stand in the order of their table. Hooks may change the
// rows again, so whoever calls one looks its items up anew. Belongs to the control's thread.
class KxReportCtrlData : public IKxQSortCompare<KxReportCtrlItem*>
{
public:
    KxReportCtrlData();
    KxReportCtrlData(const KxReportCtrlData&) = delete;
    KxReportCtrlData& operator=(const KxReportCtrlData&) = delete;

    int Compare(KxReportCtrlItem* const* a, KxReportCtrlItem* const* b) override;   // (KxReportCtrlDataSort.cpp)

    // Rows, and hooks of the layers (KxReportCtrlData.cpp)
    virtual ~KxReportCtrlData();
    virtual void GetColumnClipLeft(int nColumn, int& nLeft);
    virtual void SetDataFlags(uint32_t nFlags);
    virtual bool DeleteItem(KxReportCtrlItem* pItem);   // false when it is no longer here
    virtual bool DeleteChildren(KxReportCtrlItem* pItem);
    virtual bool DeleteAllItems();
    virtual bool SetSelection(const KxPointerArray<KxReportCtrlItem>& items, bool bAdd, int nMode, bool bEnsureVisible,
                              uint32_t nFlags);   // (KxReportCtrlDataSelection.cpp)
    virtual bool Relayout(bool bForce);
    virtual bool GetVisibleRowStats(int* pCount, int* pFirstRow, int* pLastRow);
    virtual KxSize GetIdealSize(bool bWithFrame);
    virtual bool EnsureVisible(KxReportCtrlItem* pItem, bool bWithChildren, int nMode, bool bFlag);
    virtual KxReportCtrlItem* GetItemAt(int nIndex);
    virtual int GetItemIndex(KxReportCtrlItem* pItem);

    virtual bool IsSingleSelection();
    virtual void SetSingleSelection(bool bOn);
    virtual bool IsAutoCollapse();   // what a selection expanded is collapsed when it leaves
    virtual void SetAutoCollapse(bool bOn);
    virtual bool IsAutoExpand();   // selecting an item expands it and what holds it
    virtual void SetAutoExpand(bool bOn);
    virtual bool HasHorizontalNavigation();   // Left and Right go to the neighbour in the row
    virtual void SetHorizontalNavigation(bool bOn);
    virtual bool HasCheckBoxes();
    virtual void SetCheckBoxes(bool bOn);
    virtual bool ChecksApplyToChildren();
    virtual void SetChecksApplyToChildren(bool bOn);
    virtual bool SelectsNeighbourOnDelete();
    virtual void SetSelectNeighbourOnDelete(bool bOn);
    virtual bool HasSeparateFocus();   // the focus item moves without changing the selection
    virtual void SetSeparateFocus(bool bOn);
    virtual bool SearchesCollapsed();
    virtual void SetSearchCollapsed(bool bOn);
    virtual bool ChecksSelect();   // checking an item selects it
    virtual void SetChecksSelect(bool bOn);

    virtual int GetItemHeight();
    virtual IKxFont* GetItemFont();
    virtual int GetItemFontMetric1();   // the line height
    virtual int GetItemFontMetric2();   // the average width of a character
    virtual void OnCheckChanged(KxReportCtrlItem* pItem);
    virtual KxWnd* GetWindow();
    virtual KxReportCtrlItem* CreateItem(KxReportCtrlItem* pParent);
    virtual bool OnItemExpanding(KxReportCtrlItem* pItem, bool bExpand);   // the time to make children on demand
    virtual bool CanExpandItem(KxReportCtrlItem* pItem, bool bExpand);
    virtual bool OnItemExpanded(KxReportCtrlItem* pItem, bool bExpand);
    virtual bool OnItemDeleted(KxReportCtrlItem* pItem);   // from its destructor, children first
    virtual bool CanSelectItem(KxReportCtrlItem* pItem, bool bSelect, uint32_t nFlags);
    virtual bool SetItemCheckState(KxReportCtrlItem* pItem, int nState);                // (KxReportCtrlDataChecks.cpp)
    virtual int GetItemCheckState(KxReportCtrlItem* pItem, bool* pAppliesToChildren);   // (KxReportCtrlDataChecks.cpp)
    virtual bool ShowItemMenu(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& screen);
    virtual bool OnFocusItemGone();
    virtual bool OnDeletingAll();
    virtual bool IsItemShown(KxReportCtrlItem* pItem, int nExtra = 0);   // wherever the view is; headings do not count
    virtual bool CanSetSelection(const KxPointerArray<KxReportCtrlItem>& items,
                                 bool bAdd);   // (KxReportCtrlDataSelection.cpp)
    virtual bool CanAutoExpand(KxReportCtrlItem* pItem);
    virtual bool OnContentChanged();
    virtual bool UpdateNow();
    virtual bool OnSelectionChanged();
    virtual bool ItemMatchesText(const KxString& text, KxReportCtrlItem* pItem);
    virtual bool OnUpdate();   // before the change flags are cleared

    // Building the tree (KxReportCtrlData.cpp). A null parent is the root.
    static intptr_t After(KxReportCtrlItem* pSibling) { return reinterpret_cast<intptr_t>(pSibling); }
    KxReportCtrlItem* InsertItem(KxReportCtrlItem* pItem, KxReportCtrlItem* pParent, intptr_t nPosition,
                                 bool bDeleteOnFail);
    KxReportCtrlItem* AddItem(KxReportCtrlItem* pParent, const KxString& text, int nImage, uint64_t nData,
                              intptr_t nPosition);
    bool AppendItems(const KxPointerArray<KxReportCtrlItem>& items, KxReportCtrlItem* pParent);
    void MoveItem(KxReportCtrlItem* pItem, int nNewIndex, bool bEnsureVisible);   // among its siblings
    void MoveItemBy(KxReportCtrlItem* pItem, int nDelta, bool bEnsureVisible);
    // Moves items that share a parent one place up or down, if dragging rows is allowed and none is at the end.
    bool MoveItems(const KxPointerArray<KxReportCtrlItem>& items, bool bUp);
    void ReleaseItem(KxReportCtrlItem* pItem);   // for items: ends one that left the tree
    void SetMayHaveChildren(KxReportCtrlItem* pItem, bool bMay);
    // With all below it, as a filter does. What is hidden is no longer selected.
    void HideItem(KxReportCtrlItem* pItem, bool bHide);
    void SetTextStorage(KxReportTextStorage storage);   // deletes all items
    int GetItemCount() const { return m_nItemCount; }
    int GetRowCount() const { return m_nItemCount - m_nNoSelectCount; }
    uint32_t GetDataFlags() const { return m_nDataFlags; }

    // Structure (KxReportCtrlDataWalk.cpp). A null item gives null, 0 or false.
    KxReportCtrlItem* GetRootItem() const { return m_pRoot.get(); }
    KxReportCtrlItem* GetFirstItem() const;
    KxReportCtrlItem* GetLastTopLevelItem() const;
    KxReportCtrlItem* GetChild(KxReportCtrlItem* pItem, int nIndex) const;
    KxReportCtrlItem* GetLastChild(KxReportCtrlItem* pItem) const;
    int GetChildCount(KxReportCtrlItem* pItem) const;
    KxReportCtrlItem* GetNextSibling(KxReportCtrlItem* pItem) const;
    KxReportCtrlItem* GetPrevSibling(KxReportCtrlItem* pItem) const;
    KxReportCtrlItem* GetNextInRow(KxReportCtrlItem* pItem) const;
    KxReportCtrlItem* GetAncestor(KxReportCtrlItem* pItem, int nLevels) const;
    int GetDepth(KxReportCtrlItem* pItem) const;   // 0 for a top-level item
    int GetSiblingIndex(KxReportCtrlItem* pItem) const;
    bool IsTopLevelItem(KxReportCtrlItem* pItem) const;
    bool IsRootItem(KxReportCtrlItem* pItem) const;
    bool IsDescendantOf(KxReportCtrlItem* pItem, KxReportCtrlItem* pAncestor, bool bRecursive) const;
    bool IsExpanded(KxReportCtrlItem* pItem, bool bWithAncestors) const;
    bool ValidateItem(KxReportCtrlItem*& pItem) const;   // makes a pointer null that is no item of the tree
    bool RemoveInvalidItems(KxPointerArray<KxReportCtrlItem>& items) const;

    // Walks in display order (KxReportCtrlDataWalk.cpp). Without bAll only items that are shown count; nExtra goes to
    // IsItemShown. A null item is the place before the first, or after the last. Whatever the user does begins and ends
    // at items that are shown.
    KxReportCtrlItem* GetNextItem(KxReportCtrlItem* pItem, bool bIncludeCollapsed = true, bool bAll = true,
                                  int nExtra = 0);
    KxReportCtrlItem* GetPrevItem(KxReportCtrlItem* pItem, bool bIncludeCollapsed = true, bool bAll = true,
                                  int nExtra = 0);
    KxReportCtrlItem* GetNextShownItem(KxReportCtrlItem* pItem) { return GetNextItem(pItem, false, false); }
    KxReportCtrlItem* GetPrevShownItem(KxReportCtrlItem* pItem) { return GetPrevItem(pItem, false, false); }
    KxReportCtrlItem* OffsetItem(KxReportCtrlItem* pItem, int nOffset, bool bIncludeCollapsed, bool bAll, bool bClamp,
                                 int nExtra = 0);
    KxReportCtrlItem* OffsetItemByRows(KxReportCtrlItem* pItem, int nOffset, bool bAll, int nExtra = 0);
    KxReportCtrlItem* GetFirstShownItem(KxReportCtrlItem* pItem, bool bInclusive);
    KxReportCtrlItem* GetLastShownItem() { return GetPrevShownItem(nullptr); }
    KxReportCtrlItem* GetNearestShownItem(KxReportCtrlItem* pItem);   // the item itself if it is shown
    KxReportCtrlItem* GetLastItem(bool bIncludeCollapsed);
    bool IsBefore(KxReportCtrlItem* pItem, KxReportCtrlItem* pOther);   // in display order

    // Searching, and paths of texts (KxReportCtrlDataFind.cpp)
    KxReportCtrlItem* FindNextMatch(const KxString& typed, KxReportCtrlItem* pStart);
    // Goes round all rows on demand, backwards with a step of -1. Those that nobody has seen are not made for it.
    KxReportCtrlItem* FindRowOnDemand(int nFirst, int nStep, const std::function<bool(KxReportCtrlItem*)>& matches);
    KxReportCtrlItem* FindChildByText(const KxString& text, KxReportCtrlItem* pParent, bool bCaseSensitive = true,
                                      bool bRecursive = false);
    KxReportCtrlItem* FindChildByData(uint64_t nData, KxReportCtrlItem* pParent);
    KxReportCtrlItem* FindItemByPath(const KxStringArray& path, bool bPopulate = false, bool bCaseSensitive = true);
    KxReportCtrlItem* FindItemByPathText(const KxString& text, const KxString& separator, bool bPopulate = false,
                                         bool bCaseSensitive = true);
    KxString MakeUniqueChildText(KxReportCtrlItem* pParent, const KxString& text);
    void GetItemPath(KxReportCtrlItem* pItem, KxStringArray& path, bool bItemFirst);
    KxString GetItemPathText(KxReportCtrlItem* pItem);   // with '\\' between the texts
    void GetExpandedPaths(KxStringArray& paths, bool bExpanded = true, bool bClear = true, bool bOnlyReachable = false);
    void RestoreExpandedPaths(const KxStringArray& paths, bool bExpand, int nFirst);

    // Texts and values (KxReportCtrlDataTexts.cpp)
    KxString GetItemText(KxReportCtrlItem* pItem, int nColumn);
    KxString GetItemTextAt(int nIndex, int nColumn);
    void SetItemText(KxReportCtrlItem* pItem, int nColumn, const KxString& text);
    void SetItemTextAt(int nIndex, int nColumn, const KxString& text);
    KxString GetSelectedItemText(int nColumn);
    uint64_t GetItemData(KxReportCtrlItem* pItem) const;
    void SetItemData(KxReportCtrlItem* pItem, uint64_t nData);
    int GetItemImage(KxReportCtrlItem* pItem) const;
    void SetItemImage(KxReportCtrlItem* pItem, int nImage);
    // What items keep in their text pointer.
    void LookupItemText(const void* pHolder, KxString& text, int nColumn) const;
    void StoreItemText(void*& pHolder, const KxString& text, int nColumn);
    void FreeItemText(void*& pHolder);

    // As little as it takes; what encloses the item is expanded.
    bool ScrollToItem(KxReportCtrlItem* pItem, bool bWithChildren = false)
    {
        return EnsureVisible(pItem, bWithChildren, 0, true);
    }

    // Selection and focus (KxReportCtrlDataSelection.cpp). Modes are KxReportSelectMode; without bAdd the selection is
    // replaced. The results say whether something changed.
    static KxPointerArray<KxReportCtrlItem> MakeItemList(KxReportCtrlItem* pItem);   // of one, or none for null
    bool SelectItem(KxReportCtrlItem* pItem, bool bAdd = false, int nMode = KXRS_SELECT, bool bEnsureVisible = true,
                    uint32_t nFlags = 0);
    bool DeselectItem(KxReportCtrlItem* pItem);
    bool ToggleItemSelection(KxReportCtrlItem* pItem, bool bAdd);
    bool SelectRange(KxReportCtrlItem* pItem, bool bAdd);   // from the anchor, of what is shown
    bool SetAllSelected(int nMode);                         // all that is shown
    bool InvertSelection();
    bool ClearSelection();
    bool SetCurSel(int nIndex, bool bSelect);
    bool SelectFirstItem(int nMode);
    bool MoveSelection(int nOffset);
    bool SelectItemByPath(const KxStringArray& path, bool bAdd, int nMode, bool bEnsureVisible,
                          bool bCaseSensitive = true);
    bool SelectItemByPathText(const KxString& text, bool bAdd, int nMode, bool bEnsureVisible,
                              bool bCaseSensitive = true);
    KxReportCtrlItem* GetNextSelectedItem(KxReportCtrlItem* pItem, bool bIncludeCollapsed);
    KxReportCtrlItem* GetSelectedItem(bool bOnlyIfSingle);   // of those that are shown
    int GetSelectedIndex(bool bOnlyIfSingle);
    void GetSelectedItems(KxPointerArray<KxReportCtrlItem>& items);
    int GetSelectedCount(bool bAllWhenNone);
    bool IsOnlySelectedItem(KxReportCtrlItem* pItem);
    bool HasSelectionInside(KxReportCtrlItem* pItem, bool bRecursive);
    bool SetFocusItem(KxReportCtrlItem* pItem, bool bAdd = false, bool bEnsureVisible = false);
    KxReportCtrlItem* GetFocusItem() const { return m_pFocusItem; }

    // Check states (KxReportCtrlDataChecks.cpp)
    bool SetItemCheck(KxReportCtrlItem* pItem, int nState);
    bool ToggleItemCheck(KxReportCtrlItem* pItem);
    bool CheckAllItems(int nState);
    bool CheckChildren(KxReportCtrlItem* pItem, int nState, bool bRecursive);
    void UpdateParentCheckStates();

    // Expansion (KxReportCtrlDataExpand.cpp). Mode 1 expands, 0 collapses, -1 toggles.
    bool ExpandItem(KxReportCtrlItem* pItem, int nMode = 1, bool bEnsureVisible = false);
    bool CollapseItem(KxReportCtrlItem* pItem);
    bool ToggleExpand(KxReportCtrlItem* pItem, bool bEnsureVisible);
    bool SetAllExpanded(bool bExpand);
    bool CollapseAll();
    bool ExpandChildren(KxReportCtrlItem* pItem, bool bExpand = true, bool bRecursive = true);
    bool ExpandAncestors(KxReportCtrlItem* pItem);   // false when the item went meanwhile
    void CollapseRowNeighbours(KxReportCtrlItem* pItem, bool* pHadSelection);

    // Sorting (KxReportCtrlDataSort.cpp). The mode goes to the comparison of texts.
    bool Sort(KxReportCtrlItem* pItem, bool bRecursive, int nColumn, int nMode, bool bAscending);
    bool SortChildren(KxReportCtrlItem* pItem, bool bRecursive, int nColumn, int nMode, bool bAscending);
    void SetSortColumn(int nColumn, bool bAscending);   // sorts nothing
    int GetSortColumn() const { return m_nSortColumn; }
    bool IsSortAscending() const { return m_bSortAscending; }

    bool m_bDragReorder = false;   // rows may be dragged to another place
    KxReportInsertMark m_insertMark;

protected:
    KxReportCtrlInternalRootItem* GetInternalRoot() const;   // (KxReportCtrlData.cpp)
    void AddLivingItem(KxReportCtrlItem* pItem) { m_items.Add(pItem); }
    // Whether it is shown, or would be once what holds it is opened (KxReportCtrlDataWalk.cpp).
    bool IsReachable(const KxReportCtrlItem* pItem, bool bIncludeCollapsed) const;

    bool m_bDeleted = false;   // the control, and in memory only for handlers

    int m_nItemCount = 0;       // all levels
    int m_nNoSelectCount = 0;   // of them with KXRI_NOSELECT
    uint32_t m_nDataFlags = 0;
    bool m_bShowSelection = false;   // the next layout brings it into view
    KxReportCtrlItem* m_pFocusItem = nullptr;
    KxReportCtrlItem* m_pCurrentItem = nullptr;   // the one that a selection change is working on
    KxReportCtrlItem* m_pAnchorItem = nullptr;
    KxReportCtrlItem* m_pRangeEndItem = nullptr;

private:
    struct CDisplayOrder
    {
        bool operator()(const KxReportCtrlItem* a, const KxReportCtrlItem* b) const
        {
            return a->m_nOrder < b->m_nOrder;
        }
    };

    // (KxReportCtrlData.cpp)
    int FindInsertIndex(KxReportCtrlItem* pItem, KxReportCtrlItem* pParent, intptr_t nPosition);
    int FindSortedIndex(KxReportCtrlItem* pItem, KxReportCtrlItem* pParent);
    void OnItemInserted(KxReportCtrlItem* pItem);
    void LinkSiblings(KxReportCtrlItem* pParent, int nIndex);
    static void UnlinkSiblings(KxReportCtrlItem* pItem);
    bool SelectNeighbour(KxReportCtrlItem* pItem);
    void ForgetSubtree(KxReportCtrlItem* pItem);
    static void Free(std::vector<KxReportCtrlItem*>& rows);

    // Display order (KxReportCtrlDataWalk.cpp)
    int FindChildIndex(KxReportCtrlItem* pItem);   // in its parent's array
    void EnsureOrder();
    // In display order. The visit may change the tree: items that go are left out, children that come are met.
    void VisitBelow(KxReportCtrlItem* pItem, bool bRecursive, const std::function<void(KxReportCtrlItem*)>& visit);

    // One selection change (KxReportCtrlDataSelection.cpp)
    bool ApplySelection(const KxPointerArray<KxReportCtrlItem>& items, bool bAdd, int nMode, bool bEnsureVisible,
                        uint32_t nFlags);
    bool DeselectOthers(const KxPointerArray<KxReportCtrlItem>& items, bool bEnsureVisible);
    bool ApplySelectionToItem(bool bSelect, bool bSetAnchor, bool bEnsureVisible, uint32_t nFlags);
    void SetSelectedFlag(KxReportCtrlItem* pItem, bool bSelect);
    void CollapseAutoExpanded();
    void AutoExpandTo(KxReportCtrlItem* pItem);

    int CombineCheckStates(KxReportCtrlItem* pItem);   // (KxReportCtrlDataChecks.cpp)

    // (KxReportCtrlDataExpand.cpp)
    void SetExpanded(KxReportCtrlItem* pItem, bool bExpand, bool bEnsureVisible);
    bool ExpandBelow(KxReportCtrlItem* pItem, bool bExpand, bool bRecursive);

    struct CSortText
    {
        KxReportCtrlItem* m_pItem = nullptr;
        const wchar_t* m_pText = nullptr;
    };
    void SortItems(KxPointerArray<KxReportCtrlItem>& items);   // (KxReportCtrlDataSort.cpp)

    std::unique_ptr<KxReportCtrlItem> m_pRoot;
    // Deleted ones that handlers may be at work with, by the scope that frees them.
    using CGoneRows = std::map<int64_t, std::vector<KxReportCtrlItem*>>;
    const std::shared_ptr<CGoneRows> m_pGone = std::make_shared<CGoneRows>();
    uint64_t m_nGone = 0;                                    // ever
    KxPointerSet m_items;                                    // every item of the tree: tells stale pointers
    std::set<KxReportCtrlItem*, CDisplayOrder> m_selected;   // the items with KXRI_SELECTED
    bool m_bOrderKnown = true;                               // every item's m_nOrder is right
    KxOwnedPtrArray<KxStringArray> m_aryAutoExpanded;        // paths of items that a selection expanded

    bool m_bSingleSelection = false;
    bool m_bInSelectionChange = false;
    bool m_bDeletingAll = false;
    bool m_bAutoExpand = true;
    bool m_bAutoCollapse = true;
    bool m_bCheckBoxes = false;
    bool m_bChecksApplyToChildren = false;
    bool m_bHorizontalNavigation = false;
    bool m_bSeparateFocus = true;
    bool m_bSelectNeighbourOnDelete = true;
    bool m_bSearchCollapsed = false;
    bool m_bChecksSelect = false;

    KxReportTextStorage m_textStorage = KxReportTextStorage::Columns;
    KxStringArray m_arySharedTexts;

    int m_nSortColumn = -1;
    int m_nSortMode = 1;
    bool m_bSortAscending = true;
    CSortText m_aSortTexts[2];   // while items are sorted: of the two that Compare is asked about
};
