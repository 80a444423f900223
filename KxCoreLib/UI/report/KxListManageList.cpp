/*
 * Turns what the user does in the list into calls on the manager and on the owner of the entries.
 * Input that means nothing special here goes on to KxListReportCtrl. Removing runs as a command of
 * the manager, while icon clicks, check changes and moved rows go straight to the owner. Since the
 * owner may delete the window during a call, several methods ask IsWindow before they go on.
 * IsRefreshing tells changes made by the manager's own rebuild from those made by the user.
 */
#include "KxCoreLib/UI/report/KxListManageList.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/report/IListManageOwner.h"
#include "KxCoreLib/UI/report/KxListManageWnd.h"
#include "KxCoreLib/UI/report/KxListReportCtrlCell.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>

void KxListManageList::OnInitialize()
{
    KxListReportCtrl::OnInitialize();
    SetSeparateFocus(false);
}

KxRect KxListManageList::GetRowScreenRect(int nRow)
{
    KxRect rect = GetShownRect(GetItemAt(nRow));
    ClientToScreen(rect);
    return rect;
}

// Delete becomes the Remove command only if the manager allows the key and the command is enabled
// for the selection; otherwise the base class gets the key like any other.
bool KxListManageList::ProcessKey(uint32_t nKey, bool bFromChar)
{
    const KxString remove = Translate(L"Remove");
    const int nSelection = GetSelectedIndex(false);
    if (nKey != KEY_DELETE || !m_pManager->m_bDeleteKeyRemoves || !m_pManager->IsCommandEnabled(remove, nSelection))
        return KxListReportCtrl::ProcessKey(nKey, bFromChar);
    m_pManager->ExecuteCommand(remove, GetRowScreenRect(nSelection));
    return true;
}

bool KxListManageList::ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point)
{
    const KxRect icons = pItem ? GetIconsRect(pItem) : KxRect{};
    // Each icon is a square as high as the rectangle, followed by the gap, which counts as part of
    // the icon to its left. With icons 16 high and a scaled gap of 2, an offset of 20 gives 20 /
    // 18 = 1, the second icon.
    const int nIcon =
        icons.Contains(point) ? (point.x - icons.left) / (icons.GetHeight() + ScaleForDPI(CCell::ICON_GAP)) : -1;
    // The test for a negative number comes first because pItem may be null then.
    if (nIcon < 0 || nIcon >= pItem->m_aImages.GetCount())
        return KxListReportCtrl::ProcessClick(pItem, point);
    m_pManager->GetManageOwner()->OnItemIconClick(GetItemIndex(pItem), nIcon);
    return true;
}

bool KxListManageList::OnSelectionChanged()
{
    const bool bResult = KxListReportCtrl::OnSelectionChanged();
    // A refresh changes the selection itself and reports it to the owner at its end, so passing it
    // on here as well would report it twice.
    if (!IsWindow() || m_pManager->IsRefreshing())
        return bResult;
    // Without a rebuild, -1 leaves the selection alone: only the row contents and the buttons are
    // brought up to date.
    m_pManager->Refresh(false, -1);
    m_pManager->GetManageOwner()->OnSelectionChanged(m_pManager, GetSelectedIndex(false));
    return bResult;
}

bool KxListManageList::SetItemCheckState(KxReportCtrlItem* pItem, int nState)
{
    const bool bResult = KxListReportCtrl::SetItemCheckState(pItem, nState);
    // The row is checked again after the base call, before its index is asked for.
    if (IsWindow() && ValidateItem(pItem))
        m_pManager->GetManageOwner()->OnItemCheckChanged(m_pManager, GetItemIndex(pItem), nState);
    return bResult;
}

bool KxListManageList::GetCellTooltip(const KxTooltipItem& key, KxString& text, KxOwnedPtr<IKxImage>& /*custom*/,
                                      bool& /*bUseThread*/)
{
    int nColumn = -1;
    KxReportCtrlItem* pItem = GetKeyItem(key, &nColumn);
    if (!pItem)
        return false;
    // The owner's text has priority; the hint about dragging is used only where entries can be
    // moved.
    if (m_pManager->GetManageOwner()->GetItemTooltip(m_pManager, GetItemIndex(pItem), text, key))
        return true;
    text = Translate(L"Drag items to reorder list");
    return m_pManager->m_bAllowMoving;
}

bool KxListManageList::ShowItemMenu(const KxPointerArray<KxReportCtrlItem>& /*items*/, const KxPoint& /*screen*/)
{
    m_pManager->ShowCommandsMenu({});
    return true;
}

// Moves the dragged entry towards the pointer, past one sibling with each move.
bool KxListManageList::BeginDrag(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& point)
{
    if (!m_pManager->m_bAllowMoving || !m_bDragReorder || items.IsEmpty())
        return false;
    int nColumn = -1;
    KxReportCtrlItem* pBelow = ItemFromPoint(point, &nColumn);
    // Outside the rows, a pointer above the view means the first row and any other place the last
    // one.
    const int nDrop = pBelow ? GetItemIndex(pBelow) : point.y < GetViewRect(false).top ? 0 : GetRowCount() - 1;
    int nRow = GetItemIndex(items[0]);
    const int nDirection = nDrop > nRow ? 1 : -1;
    int nNewIndex = -1;
    const int nTarget = nDrop == nRow ? -1 : m_pManager->GetMoveTarget(nRow, nDirection, nNewIndex);
    // Waits until the pointer reaches the row where the entry would land. If entry 2 has no
    // descendants and its next sibling 3 has two, the new index is 3 + 2 - 0 = 5, so nothing moves
    // while the pointer is on row 3 or 4. Moving at once would leave the pointer above the entry
    // and pull it back up.
    const bool bReached = nDirection > 0 ? nDrop >= nNewIndex : nDrop <= nNewIndex;
    if (nTarget >= 0 && bReached && m_pManager->GetManageOwner()->MoveItem(m_pManager, nRow, nTarget) && IsWindow())
    {
        nRow = nNewIndex;
        m_pManager->Refresh(true, nRow);
    }
    if (!IsWindow())
        return true;
    OnClickCancel();
    // The rebuild deleted the row that was pressed, so the press is tied to the new row at the
    // entry's index.
    SetPressItem(GetItemAt(nRow));
    m_bMouseDown = true;   // the next move of the pointer goes on with it
    return true;
}

bool KxListManageList::MoveItems(const KxPointerArray<KxReportCtrlItem>& items, bool bUp)
{
    const bool bMoved = KxListReportCtrl::MoveItems(items, bUp);
    if (!bMoved || !IsWindow() || m_pManager->IsRefreshing())
        return bMoved;
    return m_pManager->GetManageOwner()->OnItemsMoved(m_pManager);
}
