/*
 * Lets the user edit a cell in place by laying an edit control over it. A slow second click, F2, a
 * key in the editor or a program's call leads to BeginEdit, which ends an earlier edit, makes the
 * editor and shows it. Notifications from the editor lead to EndEdit, which takes the value,
 * removes the editor and then writes to the rows. Handlers on the way can remove rows or the
 * control, so rows are validated and m_bDeleted is tested repeatedly. m_bOpening keeps the list's
 * own scrolling from ending the edit, and m_bEnding keeps an end from running twice.
 */
#include "KxCoreLib/UI/report/KxInPlaceEditReportCtrl.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/CUniversalEditCtrl.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"

#include <algorithm>

// A second click on a cell edits it when it comes so much later, so near, and when no third one follows.
static constexpr double SLOW_CLICK_MIN = 750;   // ms
static constexpr double SLOW_CLICK_MAX = 3500;
static constexpr int64_t SLOW_CLICK_DISTANCE = 20;   // pixels
static constexpr uint32_t EDIT_DELAY = 250;          // ms

static constexpr int SPACE_AROUND_EDITOR = 12;

KxInPlaceEditReportCtrl::KxInPlaceEditReportCtrl() = default;

KxInPlaceEditReportCtrl::~KxInPlaceEditReportCtrl() = default;

void KxInPlaceEditReportCtrl::OnUninitialize()
{
    // The editor goes without EndEdit, so an open value is dropped.
    RemoveEditor();
    m_bOpening = m_bEnding = false;
    KxInPlaceFindReportCtrl::OnUninitialize();
}

// What begins an edit

// On another row the press ends an open edit before it begins a click, which the end of an edit would cancel.
int64_t KxInPlaceEditReportCtrl::OnLButtonDown(const KxPoint& point)
{
    if (!ControlFromPoint(point, 0, false) && ItemFromPoint(point) != m_pEditItem)
        EndEditIfActive();
    return IsWindow() ? KxInPlaceFindReportCtrl::OnLButtonDown(point) : 0;
}

void KxInPlaceEditReportCtrl::OnClick(const KxPoint& point, int nButton, int nCount)
{
    KxInPlaceFindReportCtrl::OnClick(point, nButton, nCount);
    if (m_bDeleted)
        return;
    // Noted after the base has handled the click, so that a test during that handling still
    // compares with the click before.
    m_lastClick = point;
    m_sinceLastClick.Start();
}

bool KxInPlaceEditReportCtrl::IsSlowSecondClick(const KxPoint& point)
{
    const int64_t dx = point.x - m_lastClick.x;
    const int64_t dy = point.y - m_lastClick.y;
    const double dElapsed = m_sinceLastClick.GetElapsedMs();
    // All limits are strict. An offset of 12 and 15 gives 369 and is near enough, one of 12 and 16
    // gives 400 and is not.
    return dx * dx + dy * dy < SLOW_CLICK_DISTANCE * SLOW_CLICK_DISTANCE && dElapsed > SLOW_CLICK_MIN &&
           dElapsed < SLOW_CLICK_MAX;
}

bool KxInPlaceEditReportCtrl::ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point)
{
    // A further click cancels an edit that is still waiting. The earlier row and column are then
    // read before RememberClick overwrites them.
    KillTimer(TIMER_EDIT);
    const KxReportCtrlItem* pLastItem = m_pEditItem;
    const int nLastColumn = m_nClickColumn;
    RememberClick(point, true);
    if (!pItem)
        return true;
    if (m_bClickTogglesCheck)
    {
        SetItemCheck(pItem, pItem->GetCheckBits() == 0 ? 1 : 0);
        return true;
    }
    if (pItem == pLastItem && m_pEditItem == pItem && m_nClickColumn == nLastColumn && IsSlowSecondClick(point))
        SetTimer(TIMER_EDIT, EDIT_DELAY);
    return KxInPlaceFindReportCtrl::ProcessClick(pItem, point);
}

int64_t KxInPlaceEditReportCtrl::OnTimer(uint32_t nId)
{
    if (nId != TIMER_EDIT)
        return KxInPlaceFindReportCtrl::OnTimer(nId);
    // The timer would fire again, and one edit is wanted. Its column is that of the last click, as
    // BeginUserEdit passes -1.
    KillTimer(TIMER_EDIT);
    BeginUserEdit(GetPressItem());
    return 0;
}

bool KxInPlaceEditReportCtrl::BeginUserEdit(KxReportCtrlItem* pItem)
{
    // The row is validated before anything is asked of it, as it may be null or gone when the
    // timer fires. Rows with children are not opened this way, though BeginEditItem has no such
    // rule.
    const bool bCanEdit = m_bEditingEnabled && m_bEditOnSecondClick && ValidateItem(pItem) && IsOnlySelectedItem(pItem);
    return bCanEdit && pItem->GetChildCount() == 0 && !pItem->HasFlag(KXRI_HASCHILDREN) &&
           BeginEditItem(pItem, -1, false);
}

void KxInPlaceEditReportCtrl::OnLDoubleClick(const KxPoint& point)
{
    KillTimer(TIMER_EDIT);
    // Forgotten, so that the next single click does not count as a second one on this row.
    m_pEditItem = nullptr;
    KxInPlaceFindReportCtrl::OnLDoubleClick(point);
}

void KxInPlaceEditReportCtrl::OnFocusLeft()
{
    m_pEditItem = nullptr;
    KxInPlaceFindReportCtrl::OnFocusLeft();
}

void KxInPlaceEditReportCtrl::RememberClick(KxPoint point, bool bClientCoordinates)
{
    if (!bClientCoordinates)
        ScreenToClient(point);
    int nColumn = -1;
    KxReportCtrlItem* pItem = ItemFromPoint(point, &nColumn);
    // A miss forgets the row but keeps the column, which stays the default for an edit begun with
    // -1.
    m_pEditItem = nColumn >= 0 ? pItem : nullptr;
    if (m_pEditItem)
        m_nClickColumn = nColumn;
}

// A click with the right button while the left one is held.
bool KxInPlaceEditReportCtrl::OnContextMenuRequest()
{
    if (!IsKeyDown(KEY_LEFT_BUTTON))
        return false;
    int nColumn = -1;
    KxReportCtrlItem* pItem = ItemFromPoint(GetCursorClientPos(this), &nColumn);
    if (!pItem || nColumn < 0)
        return false;
    // Cancelled first, so that releasing the left button does not act as a click once the editor
    // is open. On a selected row the whole selection is edited, which null stands for.
    OnClickCancel();
    BeginEditItem(pItem->HasFlag(KXRI_SELECTED) ? nullptr : pItem, nColumn, false);
    return true;
}

// Editing

bool KxInPlaceEditReportCtrl::HasActiveEditor(bool bIncludeEnding)
{
    return m_editor.IsValid() || (bIncludeEnding && m_bEnding);
}

bool KxInPlaceEditReportCtrl::CanEditAt(KxReportCtrlItem* pItem, int nColumn)
{
    return nColumn >= 0 && CanEditCell(MakeItemList(pItem), nColumn);
}

bool KxInPlaceEditReportCtrl::BeginEditItem(KxReportCtrlItem* pItem, int nColumn, bool bTestOnly)
{
    KxPointerArray<KxReportCtrlItem> items;
    if (!pItem)
        GetSelectedItems(items);
    else
    {
        // A test must change nothing, so it neither scrolls nor moves the focus. Both can lead to
        // code that removes the row or the control, hence the checks after each.
        if (!bTestOnly)
            ScrollToItem(pItem);   // which ends an open edit if it scrolls
        if (!m_bDeleted && !bTestOnly && ValidateItem(pItem))
            SetFocusItem(pItem);
        if (m_bDeleted || !ValidateItem(pItem))
            return false;
        items.Add(pItem);
    }
    return BeginEdit(items, nColumn, bTestOnly);
}

bool KxInPlaceEditReportCtrl::BeginEdit(const KxPointerArray<KxReportCtrlItem>& items, int nColumn, bool bTestOnly)
{
    const KxHandlerScope scope;   // programs call this between two events too, and a choice ends the editor
    // A copy, because MoveEditToCell passes m_editItems itself, and ending the open edit empties
    // that.
    KxPointerArray<KxReportCtrlItem> edited = items;
    if (!bTestOnly)
        EndEditIfActive();
    if (m_bDeleted)
        return false;
    RemoveInvalidItems(edited);
    if (nColumn == -1)
        nColumn = m_nClickColumn;
    if (!CanEditCell(edited, nColumn))
        return false;
    if (bTestOnly)
        return true;

    // While this is set, SetDataFlags does not end the edit and OnEndLayout leaves the editor
    // alone, so PlaceEditor may scroll the cell into view.
    m_bOpening = true;
    const bool bOpened = OpenEditor(edited, nColumn);
    const KxRect place = bOpened ? PlaceEditor(true) : KxRect{};
    m_bOpening = false;   // a list that drops down runs events, in which rows come and go
    if (!bOpened)
        return false;
    HideTooltip();
    if (m_editor)
        m_editor->ShowEditor(place, false, true);
    if (m_bDeleted)
        return false;
    Redraw();
    return true;
}

// Makes the editor, which is not shown yet.
bool KxInPlaceEditReportCtrl::OpenEditor(KxPointerArray<KxReportCtrlItem>& items, int nColumn)
{
    SetFocus();
    if (!IsWindow())
        return false;
    RemoveEditor();
    RemoveInvalidItems(items);
    m_bEnding = false;
    m_editItems = items;
    m_nEditColumn = m_nClickColumn = nColumn;
    m_pEditItem = items.IsEmpty() ? nullptr : items[0];
    m_editor = m_pEditItem ? CreateEditor(items, nColumn) : nullptr;
    // An editor without a window has not been added to the list yet, so it is deleted right here.
    // A null pointer passes through this harmlessly.
    if (!m_editor.IsWindow())
    {
        delete m_editor.Get();
        return false;
    }
    AddControl(m_editor, true);
    RemoveInvalidItems(m_editItems);
    if (m_editItems.IsEmpty())
    {
        RemoveEditor();
        return false;
    }
    m_editor->SetNotification(this);
    // Read from the editor and not from the row, so that a value which the editor writes
    // differently does not look like a change in EndEdit.
    m_startValue = m_editor->GetValue();
    m_bWheelDisabled = true;
    return true;
}

// Over the cell, and larger than that where the editor wants it and the view has the room.
KxRect KxInPlaceEditReportCtrl::PlaceEditor(bool bScroll)
{
    RemoveInvalidItems(m_editItems);
    const KxRect cell = GetEditRect(m_editItems, m_nEditColumn);
    if (!m_editor)
        return {};
    const KxSize preferred = m_editor->GetPreferredSize({});
    const KxSize view = GetViewRect(true).GetSize();
    // The editor is at least as large as the cell and otherwise limited to 75% of the view's width
    // and 65% of its height. A cell of 100x20 with a wish for 400x200 in a view of 400x200 gives
    // 300x130.
    const int nWidth =
        std::min(std::max(cell.GetWidth(), preferred.cx), std::max(cell.GetWidth(), int(0.75 * view.cx)));
    const int nHeight =
        std::min(std::max(int(0.65 * view.cy), cell.GetHeight()), std::max(cell.GetHeight(), preferred.cy));
    // A slightly higher editor is centred on the cell: 26 over 20 starts 3 above it. From twice
    // the cell's height on, it begins at the cell's top.
    const int nTop = nHeight < 2 * cell.GetHeight() ? cell.top - (nHeight - cell.GetHeight()) / 2 : cell.top;
    const KxRect place = KxRect::At({cell.left, nTop}, {nWidth, nHeight});
    if (bScroll)
        ScrollRectIntoView(place, KXRM_LEADING_EDGE, SPACE_AROUND_EDITOR, true);
    const KxRect client = ContentToWindow(place, true);
    const KxRect area = GetViewRect(true);
    // An editor that hangs out 30 pixels below moves up by 30, but not past the top of the window.
    // What still sticks out is cut off.
    const int nOverflow = std::clamp(client.bottom - area.bottom, 0, std::max(client.top, 0));
    return client.GetMoved({0, -nOverflow}).GetIntersection(area);
}

bool KxInPlaceEditReportCtrl::OnEndLayout()
{
    KxInPlaceFindReportCtrl::OnEndLayout();
    if (!m_editor || m_bOpening)
        return true;
    m_bOpening = true;   // scrolling does not end it now
    ValidateItem(m_pEditItem);
    ScrollToItem(m_pEditItem);
    const KxRect place = PlaceEditor(false);
    if (m_editor)
        m_editor->SetWindowPos(place, 0, {});
    m_bOpening = false;
    // Nothing of the editor is left in view. The flag is clear again by now, so the edit can end
    // normally.
    if (place.IsEmpty())
        EndEditIfActive();
    return true;
}

void KxInPlaceEditReportCtrl::RemoveEditor()
{
    m_bWheelDisabled = false;
    RemoveControl(m_editor, true);
}

void KxInPlaceEditReportCtrl::EndEdit(int nReason)
{
    // Closing the drop-down or removing the editor can bring another notification that leads here;
    // that second call stops at once.
    if (std::exchange(m_bEnding, true))
        return;
    RemoveInvalidItems(m_editItems);
    KxPointerArray<KxReportCtrlItem> items = m_editItems;
    const int nColumn = m_nEditColumn;
    KxString value;
    bool bCommit = false;
    if (!items.IsEmpty() && nReason != END_CANCELLED && m_editor)
    {
        m_editor->CloseDropDown();
        value = m_editor->GetValue();
        // An unchanged value is written only if the user confirmed it or AcceptUnchangedValue
        // wants it.
        bCommit = !TextEquals(value, m_startValue) || m_editor->GetEndReason() == END_CONFIRMED ||
                  AcceptUnchangedValue(value);
    }
    RemoveEditor();
    if (m_bDeleted)
        return;
    SetFocusItem(nullptr);
    // The members are cleared before the value is written, so code called from ApplyEditValue
    // finds no edit open; the local copies carry on. Rows are checked again, since removing the
    // editor may have run handlers.
    m_editItems.RemoveAll();
    m_pEditItem = nullptr;
    m_nEditColumn = -1;
    OnClickCancel();
    RemoveInvalidItems(items);
    if (bCommit && !items.IsEmpty() && ApplyEditValue(items, nColumn, value) && !m_bDeleted)
        SetDataFlags(KXRD_EDITED);
    if (m_bDeleted)
        return;
    m_bEnding = false;
    // A window around this one has the focus when its owner went. Whoever clicked elsewhere keeps it there.
    const KxWndPtr focus = IsWindow() ? ::GetFocusWindow() : KxWndPtr();
    if (!focus || HasFocusInside())
        return;
    if (focus->IsParentOf(this))
        return SetFocus();
    Redraw();        // the selection looks different
    OnFocusLeft();   // which only the editor heard of
}

bool KxInPlaceEditReportCtrl::OnDeletingAll()
{
    // END_NONE is not a cancellation, so a changed value is still written to the rows before they
    // go.
    if (HasActiveEditor(false))
        EndEdit(END_NONE);
    return true;
}

void KxInPlaceEditReportCtrl::SetDataFlags(uint32_t nFlags)
{
    const bool bScrolled = (nFlags & (KXRD_SCROLLX | KXRD_SCROLLY)) != 0;
    const bool bMayHide = (nFlags & (KXRD_REMOVED | KXRD_EXPANSION | KXRD_SIZE)) != 0;
    // Scrolling ends the edit at once, while removed rows, expansion and a new size do so when the
    // edited row is no longer shown. This comes before the base hears of the change.
    if (m_editor && !m_bOpening && (bScrolled || (bMayHide && !IsEditedRowShown())))
        EndEditIfActive();
    KxInPlaceFindReportCtrl::SetDataFlags(nFlags);
}

bool KxInPlaceEditReportCtrl::IsEditedRowShown()
{
    return ValidateItem(m_pEditItem) && IsItemShown(m_pEditItem);
}

bool KxInPlaceEditReportCtrl::ProcessKey(uint32_t nKey, bool bFromChar)
{
    if (HasActiveEditor(false))
        return false;
    // With bFromChar the number is a character and not a key. F2 falls under the same conditions
    // as the slow click, so it needs a single selected row and m_bEditOnSecondClick.
    if (nKey == KEY_F2 && !bFromChar)
        return BeginUserEdit(GetNextSelectedItem(nullptr, false));
    return KxInPlaceFindReportCtrl::ProcessKey(nKey, bFromChar);
}

bool KxInPlaceEditReportCtrl::OnEditNotification(CUniversalEditCtrl* /*pEditor*/, int nCode, int nParameter)
{
    if (!m_editor)
        return false;
    if (nCode == NAVIGATION_KEY)
        return MoveEdit(uint32_t(nParameter));
    // An editor without a window cannot be asked for a reason, and the edit then counts as
    // cancelled.
    if (nCode == EDITING_ENDED || nCode == FOCUS_LEFT)
        EndEdit(m_editor.IsWindow() ? m_editor->GetEndReason() : int(END_CANCELLED));
    return true;
}

// Keys that move the editor

bool KxInPlaceEditReportCtrl::MoveEdit(uint32_t nKey)
{
    if (!m_bKeyNavigation)
        return false;
    KxReportCtrlItem* pRow = m_pEditItem;
    if (!ValidateItem(pRow))
        return true;
    // A move goes through BeginEdit, which first ends the open edit and so commits a changed
    // value. Where no row is found, the present edit stays open.
    switch (nKey)
    {
    case KEY_DOWN:
    case KEY_RETURN:
        MoveEditToRow(OffsetItem(pRow, 1, false, false, true));
        break;
    case KEY_UP:
        MoveEditToRow(GetPrevShownItem(pRow));
        break;
    case KEY_HOME:
        MoveEditToRow(GetFirstShownItem(nullptr, true));
        break;
    case KEY_END:
        MoveEditToRow(GetLastShownItem());
        break;
    case KEY_PAD_PAGE_UP:
        MoveEditToRow(OffsetItem(pRow, -GetPageRowCount(), false, false, true));
        break;
    case KEY_PAD_PAGE_DOWN:
        MoveEditToRow(OffsetItem(pRow, GetPageRowCount(), false, false, true));
        break;
    case KEY_TAB:
        MoveEditToCell(IsKeyDown(KEY_SHIFT) ? -1 : 1);
        break;
    case KEY_LEFT:
        MoveEditToCell(-1);
        break;
    case KEY_RIGHT:
        MoveEditToCell(1);
        break;
    default:
        break;
    }
    return true;
}

void KxInPlaceEditReportCtrl::MoveEditToRow(KxReportCtrlItem* pRow)
{
    if (pRow)
        BeginEditItem(pRow, m_nEditColumn, false);
}

// To the next cell in reading order that can be edited, round the end of the list if need be.
void KxInPlaceEditReportCtrl::MoveEditToCell(int nStep)
{
    const int nColumns = GetColumnCount();
    KxReportCtrlItem* pRow = m_pEditItem;
    int nPosition = GetColumnPosition(m_nEditColumn);
    // The number of cells bounds the walk, so it also stops in a list where nothing can be edited.
    // Positions are those on the screen, so moved columns are passed in their visible order. With
    // three columns, a step to the right from position 2 gives position 0 of the next row.
    for (int64_t nLeft = int64_t(GetRowCount()) * nColumns; nLeft > 0; nLeft--)
    {
        nPosition += nStep;
        if (nPosition < 0 || nPosition >= nColumns)
        {
            nPosition = nPosition < 0 ? nColumns - 1 : 0;
            pRow = OffsetItem(pRow, nStep, false, false, false);
            if (!pRow)
                pRow = nStep > 0 ? GetFirstShownItem(nullptr, true) : GetLastShownItem();
        }
        if (CanEditAt(pRow, GetColumnAtPosition(nPosition)))
            break;
    }
    const int nColumn = GetColumnAtPosition(nPosition);
    // Moving sideways keeps several rows under one edit, while a change of row narrows it to that
    // row.
    if (pRow == m_pEditItem && m_editItems.GetCount() > 1)
        BeginEdit(m_editItems, nColumn, false);   // all of them
    else if (pRow)
        BeginEditItem(pRow, nColumn, false);
}

// What derived controls change

int KxInPlaceEditReportCtrl::GetColumnPosition(int /*nColumn*/)
{
    // Without columns the whole row is one cell, with index 0 at position 0.
    return 0;
}

int KxInPlaceEditReportCtrl::GetColumnAtPosition(int /*nPosition*/)
{
    return 0;
}

int KxInPlaceEditReportCtrl::GetColumnCount()
{
    return 1;
}

bool KxInPlaceEditReportCtrl::CanEditCell(const KxPointerArray<KxReportCtrlItem>& /*items*/, int /*nColumn*/)
{
    return m_bEditingEnabled;
}

bool KxInPlaceEditReportCtrl::AcceptUnchangedValue(const KxString& /*value*/)
{
    return false;
}

KxString KxInPlaceEditReportCtrl::GetEditValue(KxReportCtrlItem* pItem, int nColumn)
{
    return GetItemText(pItem, nColumn);
}

KxRect KxInPlaceEditReportCtrl::GetEditRect(const KxPointerArray<KxReportCtrlItem>& items, int /*nColumn*/)
{
    KxReportCtrlPartRects parts;
    if (items.IsEmpty() || !items[0]->GetPartRects(this, parts))
        return {};
    // PlaceEditor expects content coordinates, so an override has to answer in these too.
    ViewToContent(parts.row);
    return parts.row;
}

CUniversalEditCtrl* KxInPlaceEditReportCtrl::CreateEditor(const KxPointerArray<KxReportCtrlItem>& items, int nColumn)
{
    if (items.IsEmpty())
        return nullptr;
    CUniversalEditCtrl* pEditor = new CUniversalEditCtrl();
    pEditor->CreateEditCtrl(this);
    // The first row supplies the value shown; ApplyEditValue gives the result to each of the rows.
    pEditor->SetValue(GetEditValue(items[0], nColumn), nullptr);
    return pEditor;
}

bool KxInPlaceEditReportCtrl::ApplyEditValue(const KxPointerArray<KxReportCtrlItem>& items, int nColumn,
                                             const KxString& value)
{
    for (KxReportCtrlItem* pItem : items)
        SetItemText(pItem, nColumn, value);
    // True makes EndEdit report KXRD_EDITED.
    return true;
}
