/*
 * Works on entries that the owner keeps as one flat sequence with a level for each, in which the
 * deeper entries that follow an entry are its descendants. ExecuteCommand offers a command to the
 * owner first, falls back to RunCommand, and rebuilds the list through Refresh if either
 * succeeded. The list holds only a copy of the entries' texts, checks and icons. Since the owner
 * may delete the window when asked, IsWindow is tested between steps.
 */
#include "KxCoreLib/UI/report/KxListManageWnd.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/UI/report/IListManageOwner.h"
#include "KxCoreLib/UI/report/KxListManageList.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>
#include <utility>

static constexpr int MENU_ID = 1000;   // of all commands: the text tells them apart

// Entries

int KxListManageWnd::GetDescendantCount(int nIndex)
{
    // Counts the entries that follow directly and lie deeper. With levels 0, 1, 2, 1, 0 and index
    // 0, nEnd stops at 4, which gives 4 - 0 - 1 = 3.
    const int nCount = m_pOwner->GetCount(this);
    const int nLevel = m_pOwner->GetItemLevel(this, nIndex);
    int nEnd = nIndex + 1;
    while (nEnd < nCount && m_pOwner->GetItemLevel(this, nEnd) > nLevel)
        nEnd++;
    return nEnd - nIndex - 1;
}

int KxListManageWnd::GetParentIndex(int nIndex)
{
    // Also catches the -1 that UnnestItem passes on when an entry has no parent.
    if (nIndex < 1)
        return -1;
    const int nLevel = m_pOwner->GetItemLevel(this, nIndex);
    int nParent = nIndex - 1;
    // Goes back to the nearest entry with a smaller level; for an entry at level 0 it runs out at
    // -1, which means no parent.
    while (nParent >= 0 && m_pOwner->GetItemLevel(this, nParent) >= nLevel)
        nParent--;
    return nParent;
}

// Finds the next sibling in the given direction and the index the entry has after moving past it.
// Returns -1, with nNewIndex also -1, if there is no such sibling.
int KxListManageWnd::GetMoveTarget(int nIndex, int nDirection, int& nNewIndex)
{
    nNewIndex = -1;
    const int nCount = m_pOwner->GetCount(this);
    const int nLevel = m_pOwner->GetItemLevel(this, nIndex);
    int nTarget = nIndex + nDirection;
    // Skips deeper entries, which belong to this entry on the way down and to the previous sibling
    // on the way up. Ending at a smaller level means that the parent's range is left.
    while (nTarget >= 0 && nTarget < nCount && m_pOwner->GetItemLevel(this, nTarget) > nLevel)
        nTarget += nDirection;
    if (nTarget < 0 || nTarget >= nCount || m_pOwner->GetItemLevel(this, nTarget) < nLevel)
        return -1;
    // Upwards the entry takes the sibling's place. Downwards both subtrees count: with levels 0,
    // 1, 0, 1, 1, entry 0 finds target 2 and lands at 2 + 2 - 1 = 3, behind the sibling and its
    // two descendants.
    nNewIndex = nDirection < 0 ? nTarget : nTarget + GetDescendantCount(nTarget) - GetDescendantCount(nIndex);
    return nTarget;
}

void KxListManageWnd::UpdateRow(int nIndex)
{
    KxString text = m_pOwner->GetItemText(this, nIndex);
    // One indent for each level, so an entry at level 2 gets m_indent twice.
    for (int nLevel = m_pOwner->GetItemLevel(this, nIndex); nLevel > 0; nLevel--)
        text.Prepend(m_indent);
    const int nCheck = m_pOwner->GetItemCheck(this, nIndex);
    KxNumberArray<int> icons;
    m_pOwner->GetItemIcons(this, nIndex, icons);
    // Fetched only after the last question to the owner, whose answers may have changed the list
    // or removed it.
    KxReportCtrlItem* pRow = m_wndList ? m_wndList->GetItemAt(nIndex) : nullptr;
    if (!pRow)
        return;
    m_wndList->KxReportCtrlData::SetItemText(pRow, 0, text);
    pRow->SetCheckBits(nCheck);
    pRow->m_aImages = icons;
}

void KxListManageWnd::Refresh(bool bRebuild, int nSelect)
{
    // Selection changes caused below would call this again; the flag makes such a call return at
    // once. It is set only if there is a list, so an early return can't leave it on.
    if (!m_wndList || std::exchange(m_bRefreshing, true))
        return;
    KxListManageList* pList = m_wndList.Get();
    pList->SetDataFlags(KXRD_CHANGED);
    const int nCount = m_pOwner->GetCount(this);
    if (bRebuild && IsWindow())
    {
        // Has to be read before the rows go. With nothing selected, -1 becomes 0 and -2 becomes
        // -1, which selects nothing.
        if (nSelect < 0)
            nSelect = std::max(GetSelectedIndex(), nSelect == -1 ? 0 : -1);
        const int nScroll = pList->GetScrollPosY();
        pList->DeleteAllItems();
        pList->DeleteAllColumns();
        pList->SetCheckBoxes(m_bCheckBoxes);
        pList->InsertColumn(0, Translate(L"Name"), 0, -1);
        // Rows start out blank, because the loop below fills new and old rows alike.
        for (int n = 0; n < nCount; n++)
            pList->InsertItem(n, L"");
        pList->SetScrollPos(-1, nScroll);
    }
    // Without a rebuild the owner's count and the number of rows may differ, so only indexes valid
    // for both are updated.
    for (int n = 0; n < std::min(nCount, pList->GetRowCount()) && IsWindow(); n++)
        UpdateRow(n);
    pList->SetDataFlags(KXRD_CHECK);
    if (nSelect >= 0 && IsWindow())
    {
        pList->SelectItem(pList->GetItemAt(nSelect));
        // The list keeps quiet about its selection during a refresh, so the owner hears of it
        // here, once.
        m_pOwner->OnSelectionChanged(this, GetSelectedIndex());
    }
    UpdateButtons();
    m_bRefreshing = false;
}

// Commands

bool KxListManageWnd::IsCommandEnabled(const KxString& command, int nSelection)
{
    // The owner decides first: 0 disables the command, -1 leaves the decision to the rules below,
    // and other values enable it.
    const int nAnswer = m_pOwner->IsCommandEnabled(this, nSelection, command);
    if (nAnswer != -1)
        return nAnswer != 0;
    const bool bSelected = nSelection >= 0 && nSelection < m_pOwner->GetCount(this);
    int nNewIndex = -1;
    if (command == Translate(L"Remove") || command == Translate(L"Remove All") || command == Translate(L"Edit..."))
        return bSelected;
    if (command == Translate(L"Move Up"))
        return m_bAllowMoving && bSelected && GetMoveTarget(nSelection, -1, nNewIndex) >= 0;
    if (command == Translate(L"Move Down"))
        return m_bAllowMoving && bSelected && GetMoveTarget(nSelection, 1, nNewIndex) >= 0;
    // An entry may lie at most one level below the one above it. With levels 0, 0 the second can
    // be nested; with 0, 1 it is already a child and can't go deeper.
    if (command == Translate(L"Nest"))
        return bSelected && nSelection >= 1 &&
               m_pOwner->GetItemLevel(this, nSelection) <= m_pOwner->GetItemLevel(this, nSelection - 1) &&
               NestItem(true, nSelection, nNewIndex);
    if (command == Translate(L"Unnest"))
        return bSelected && m_pOwner->GetItemLevel(this, nSelection) >= 1 && UnnestItem(true, nSelection, nNewIndex);
    // Add and commands that are not known here are enabled unless the owner objects.
    return true;
}

// Puts the entry under its previous sibling. A query passes the sibling's index as the new one, a
// real change the entry's own. The index is taken by value, so RunCommand can pass its selection
// for both arguments.
bool KxListManageWnd::NestItem(bool bQueryOnly, int nIndex, int& nNewIndex)
{
    int nMovedTo = -1;
    const int nTarget = GetMoveTarget(nIndex, -1, nMovedTo);
    nNewIndex = bQueryOnly ? nMovedTo : nIndex;
    return m_pOwner->NestItem(this, bQueryOnly, nIndex, nTarget, nNewIndex);
}

bool KxListManageWnd::UnnestItem(bool bQueryOnly, int nIndex, int& nNewIndex)
{
    // The new parent is the parent's parent. With levels 0, 1, entry 1 has parent 0, whose parent
    // is -1, so the owner gets -1 for the top level.
    const int nTarget = GetParentIndex(GetParentIndex(nIndex));
    nNewIndex = bQueryOnly ? 0 : nIndex;
    return m_pOwner->NestItem(this, bQueryOnly, nIndex, nTarget, nNewIndex);
}

void KxListManageWnd::ExecuteCommand(const KxString& command, const KxRect& anchor)
{
    int nSelection = GetSelectedIndex();
    bool bDone = m_pOwner->ExecuteCommand(this, nSelection, command, anchor);
    if (!bDone && IsWindow())
        bDone = RunCommand(command, anchor, nSelection);
    if (bDone)
        Refresh(true, nSelection);
}

// Whether the owner did it; the selection is then the new one.
bool KxListManageWnd::RunCommand(const KxString& command, const KxRect& anchor, int& nSelection)
{
    if (command == Translate(L"Add..."))
    {
        // A new entry goes behind the selected one, or to the end if none is selected.
        const int nInsertAt = nSelection >= 0 ? nSelection + 1 : m_wndList->GetRowCount();
        return m_pOwner->AddItem(this, nInsertAt, anchor, nSelection);
    }
    if (command == Translate(L"Remove All"))
    {
        // Removes the first entry until none is left or the count stops falling, as when the owner
        // declines. From 3 entries with the second removal declined, the count goes 3, 2, 2 and
        // the loop ends. nBefore starts one higher so that the first round runs.
        for (int nCount = m_pOwner->GetCount(this), nBefore = nCount + 1; nCount > 0 && nCount < nBefore;)
        {
            m_pOwner->RemoveItem(this, 0, anchor);
            nBefore = std::exchange(nCount, m_pOwner->GetCount(this));
        }
        return true;
    }
    // The commands below work on one entry and need a valid index.
    if (nSelection < 0 || nSelection >= m_pOwner->GetCount(this))
        return false;
    if (command == Translate(L"Edit..."))
        return m_pOwner->EditItem(this, nSelection, anchor);
    if (command == Translate(L"Remove"))
    {
        const bool bDone = m_pOwner->RemoveItem(this, nSelection, anchor);
        // Keeps the index, so the following entry becomes selected. After removing index 4 of 5
        // entries it becomes 3, and in an emptied list 0.
        if (bDone)
            nSelection = std::max(std::min(nSelection, m_pOwner->GetCount(this) - 1), 0);
        return bDone;
    }
    if (command == Translate(L"Move Up"))
        return MoveItem(-1, nSelection);
    if (command == Translate(L"Move Down"))
        return MoveItem(1, nSelection);
    if (command == Translate(L"Nest"))
        return NestItem(false, nSelection, nSelection);
    if (command == Translate(L"Unnest"))
        return UnnestItem(false, nSelection, nSelection);
    return false;
}

bool KxListManageWnd::MoveItem(int nDirection, int& nIndex)
{
    int nNewIndex = -1;
    const int nTarget = GetMoveTarget(nIndex, nDirection, nNewIndex);
    if (nTarget < 0 || !m_pOwner->MoveItem(this, nIndex, nTarget))
        return false;
    // Changed only after the owner has moved the entry, so a refused move leaves the selection as
    // it was.
    nIndex = nNewIndex;
    return true;
}

void KxListManageWnd::ShowCommandsMenu(KxRect anchor)
{
    KxMenuManager manager;
    IKxMenu* pMenu = manager.CreateRootMenu(this, nullptr);
    const int nSelection = GetSelectedIndex();
    for (const KxListManageButtonInfo* pCommand : m_commands)
        if (pCommand->m_bInMenu && pCommand->m_text == DIVIDER)
            pMenu->AppendSeparator();
        else if (pCommand->m_bInMenu)
            pMenu->AppendItem(MENU_ID, pCommand->m_text,
                              IsCommandEnabled(pCommand->m_text, nSelection) ? 0u : KXMI_DISABLED);
    if (m_bAllowMoving)
    {
        pMenu->AppendSeparator();
        pMenu->AppendItem(0, Translate(L"Drag items to reorder list"), KXMI_DISABLED);
    }
    // Asking which commands are enabled calls the owner, so the window may be gone by now.
    if (!IsWindow())
        return;
    if (anchor.IsEmpty())
        anchor = m_wndList->GetRowScreenRect(nSelection);
    m_bMenuOpen = true;
    const KxMenuInfoEx chosen = manager.TrackPopupMenu(anchor.GetTopLeft(), {anchor.right, anchor.bottom});
    m_bMenuOpen = false;
    // All commands share one number, so the text of the chosen item says which to run. The
    // disabled hint has the number 0 and can't match.
    if (chosen.m_nID == MENU_ID && IsWindow())
        ExecuteCommand(chosen.m_strText, anchor);
}
