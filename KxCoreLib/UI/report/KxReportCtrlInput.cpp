/*
 * Turns buttons, pointer and keys into selection, folding, activation and menus for a list of
 * rows. OnClickBegin records the pressed row, the button handlers mark it or act on its parts, and
 * ProcessClick selects when the click is complete. Keys run through ProcessKey, which leads to
 * GoTo, FoldByKey or TypeAhead; these share the anchor and range end with the mouse. Many of the
 * calls run handlers that can remove rows or close the control, which is why ValidateItem and
 * IsWindow are asked between the steps. A menu is only requested here and opened later by a timer.
 */
#include "KxCoreLib/UI/report/KxReportCtrl.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/popups/CMiddleScrollHelper.h"

#include <algorithm>
#include <climits>
#include <cwctype>

static constexpr uint32_t TYPE_AHEAD_TICK = 50;   // ms
static constexpr int TYPE_AHEAD_TIME = 1250;

// The press that closes a menu arrives after the menu; it must do nothing else.
static constexpr double MENU_CLOSING_TIME = 10;   // ms

static constexpr int MIDDLE_SCROLL_DIVISOR = 5;
static constexpr int MIDDLE_SCROLL_INTERVAL = 30;   // ms

// Buttons

void KxReportCtrl::OnClickBegin(const KxPoint& point, int nButton)
{
    KxReportCtrlDraw::OnClickBegin(point, nButton);
    m_ptPress = point;
    // A layout in the hit test ends the click, so these are set after it.
    int nCode = -1;
    KxReportCtrlItem* pItem = ItemFromPoint(point, &nCode);
    m_pPressItem = pItem;
    // Kept because the row may move before the second click; IsDoubleClick compares against this
    // old place.
    m_rcPress = GetShownRect(pItem);
    m_nPressCode = nCode;
    m_bPressItemWasSelected = pItem && pItem->HasFlag(KXRI_SELECTED);
}

void KxReportCtrl::OnClickCancel()
{
    // Forgets the pressed row, so that code running later in the same press finds none to act on.
    KxReportCtrlDraw::OnClickCancel();
    m_pPressItem = nullptr;
    m_bPressItemWasSelected = false;
    m_nPressCode = -1;
}

void KxReportCtrl::OnClick(const KxPoint& point, int nButton, int nCount)
{
    // The capture is let go while the click is handled, so that a window opened by a handler can
    // get the pointer. It is taken back only if it was held before and the control still exists.
    const bool bCapture = HasCapture();
    if (bCapture)
        ReleaseCapture();
    KxReportCtrlDraw::OnClick(point, nButton, nCount);
    if (bCapture && IsWindow())
        SetCapture();
}

// The first click may have closed a row further up, which moves the others.
bool KxReportCtrl::IsDoubleClick(const KxPoint& point, int nButton, bool bCheckTime)
{
    // The second press counts if it falls where the row was at the first or on the same row at its
    // new place. Two presses on empty space count as well, since both rows are null.
    return KxReportCtrlDraw::IsDoubleClick(point, nButton, bCheckTime) &&
           ((m_pPressItem && m_rcPress.Contains(point)) || ItemFromPoint(point) == m_pPressItem);
}

// What every button does when it goes down.
void KxReportCtrl::OnPress()
{
    // Set before the focus is taken, because OnSetFocus would otherwise select the first row
    // although the press is about to choose one.
    m_bMouseDown = true;
    if (IsWindowVisible(true, false))
        SetFocus();
    // Read again, as the handlers that run with the focus may have changed the selection.
    m_bPressItemWasSelected = m_pPressItem && m_pPressItem->HasFlag(KXRI_SELECTED);
}

int64_t KxReportCtrl::OnLButtonDown(const KxPoint& point)
{
    const int64_t nResult = KxReportCtrlDraw::OnLButtonDown(point);
    // A press on a control inside the list is left to that control.
    if (!IsWindow() || ControlFromPoint(point, 0, false))
        return nResult;
    OnPress();
    if (!IsWindow() || !ValidateItem(m_pPressItem))
        return nResult;
    // PressPart acts as well as answers, so it must run before the keys are looked at. Only a
    // plain press that it leaves alone marks the row, until the button comes up.
    if (m_timerMenuClosed.GetElapsedMs() < MENU_CLOSING_TIME)
        OnClickCancel();
    else if (!PressPart(point) && !IsKeyDown(KEY_CONTROL) && !IsKeyDown(KEY_SHIFT) && IsItemShown(m_pPressItem))
        SetFocusItem(m_pPressItem);
    return nResult;
}

// Expand buttons and check boxes act at once. False when the press was on neither.
bool KxReportCtrl::PressPart(const KxPoint& point)
{
    // Copied because OnClickCancel below sets the member to null.
    KxReportCtrlItem* pItem = m_pPressItem;
    KxReportCtrlPartRects parts;
    // A row without rectangles also counts as dealt with, so the caller does not mark it.
    if (!pItem->GetPartRects(this, parts))
        return true;
    const bool bExpand = parts.button.Contains(point) || IsExpandPress(pItem);
    if (!bExpand && !parts.check.Contains(point))
        return false;
    // Without this the release would go on to select the row whose button or box was pressed.
    OnClickCancel();
    if (bExpand)
    {
        Fold(pItem, -1);
        return true;
    }
    ToggleItemCheck(pItem);
    // The handlers of a check box may have moved the focus elsewhere or closed the window.
    if (IsWindow())
        SetFocus();
    return true;
}

void KxReportCtrl::EndPress()
{
    ReleaseCapture();
    m_bMouseDown = false;
}

int64_t KxReportCtrl::OnLButtonUp(const KxPoint& point)
{
    const int64_t nResult = KxReportCtrlDraw::OnLButtonUp(point);
    if (!IsWindow())
        return nResult;
    EndPress();
    // Takes away the mark that the press put on the row.
    SetFocusItem(nullptr);
    return nResult;
}

int64_t KxReportCtrl::OnRButtonDown(const KxPoint& point)
{
    const int64_t nResult = KxReportCtrlDraw::OnRButtonDown(point);
    if (!IsWindow())
        return nResult;
    OnPress();
    // Unlike the left button this one marks the row whatever keys are held; Shift is only passed
    // on.
    if (IsWindow() && ValidateItem(m_pPressItem))
        SetFocusItem(m_pPressItem, IsKeyDown(KEY_SHIFT));
    return nResult;
}

int64_t KxReportCtrl::OnRButtonUp(const KxPoint& point)
{
    const int64_t nResult = KxReportCtrlDraw::OnRButtonUp(point);
    if (!IsWindow())
        return nResult;
    EndPress();
    SetFocusItem(nullptr);
    return nResult;
}

int64_t KxReportCtrl::OnMButtonDown(const KxPoint& point)
{
    const int64_t nResult = KxReportCtrlDraw::OnMButtonDown(point);
    if (!IsWindow())
        return nResult;
    OnPress();
    if (!IsWindow() || m_nMiddleClickMode != 0 || m_bPaged)
        return nResult;
    // A direction without a bar in use adds 0, so a list that scrolls only downwards hands over
    // VERTICAL alone.
    const unsigned nVertical = IsBarInUse(m_scrollbars.m_vertical) ? CMiddleScrollHelper::VERTICAL : 0u;
    const unsigned nHorizontal = IsBarInUse(m_scrollbars.m_horizontal) ? CMiddleScrollHelper::HORIZONTAL : 0u;
    EndPress();   // the helper hears of the release
    CMiddleScrollHelper::Start(this, this, GetCursorScreenPos(), MIDDLE_SCROLL_DIVISOR, MIDDLE_SCROLL_INTERVAL,
                               nVertical | nHorizontal);
    return nResult;
}

int64_t KxReportCtrl::OnMButtonUp(const KxPoint& point)
{
    const int64_t nResult = KxReportCtrlDraw::OnMButtonUp(point);
    if (!IsWindow())
        return nResult;
    EndPress();
    return nResult;
}

// Clicks

void KxReportCtrl::OnLClick(const KxPoint& point)
{
    // The row of the press counts, not the one under the release. If it is not shown, the click is
    // taken as one on empty space and may clear the selection.
    KxReportCtrlItem* pItem = m_pPressItem;
    KxReportCtrlPartRects parts;
    if (!IsItemShown(pItem))
    {
        if (m_bClickEmptyClears)
            ClearSelection();
    }
    else if (pItem->GetPartRects(this, parts) && !parts.button.Contains(point))
        ProcessClick(pItem, point);
}

// Scrolls nothing, as there may be a second click.
bool KxReportCtrl::ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point)
{
    // A press may have selected the row just now, which is no reason to fold it.
    if (pItem->HasFlag(KXRI_SELECTED) && m_bPressItemWasSelected)
        ToggleExpand(pItem, false);
    // Folding runs handlers that may remove the row.
    if (!ValidateItem(pItem))
        return true;
    // Shift goes before Control: both together select a range, with Control passed on. Control
    // alone toggles, except on the only selected row, which falls through to the cases below and
    // so is not deselected by that branch.
    const bool bControl = IsKeyDown(KEY_CONTROL);
    if (IsKeyDown(KEY_SHIFT))
        SelectRange(pItem, bControl);
    else if (bControl && !IsOnlySelectedItem(pItem) && CanSetSelection(MakeItemList(pItem), true))
        SelectItem(pItem, true, KXRS_TOGGLE, false);
    else if (OpensMenuOnClick(pItem))
    {
        // A copy, because ClientToScreen changes the point it is given.
        KxPoint screen = point;
        ClientToScreen(screen);
        PostContextMenu(screen);
    }
    else if (IsItemShown(pItem))
        SelectItem(pItem, false, KXRS_SELECT, false);
    return true;
}

void KxReportCtrl::OnLDoubleClick(const KxPoint& point)
{
    // The first click of the pair may have removed the row, so it is checked before it is handed
    // on.
    ValidateItem(m_pPressItem);
    OnItemActivate(m_pPressItem, point, false);
}

void KxReportCtrl::OnMClick(const KxPoint& point)
{
    if (KxReportCtrlItem* pItem = ItemFromPoint(point))
        OnItemMiddleClick(pItem, point);
}

// The pointer

void KxReportCtrl::OnMouseOver(const KxPoint& point)
{
    // The capture starts with the first move, not with the press. m_bMouseDown alone would not do,
    // since the other buttons set it too.
    if (m_bMouseDown && IsKeyDown(KEY_LEFT_BUTTON))
        SetCapture();
    int nCode = -1;
    KxReportCtrlItem* pPainted = ItemFromPoint(m_ptLastPaintCursor);   // as hot
    KxReportCtrlItem* pItem = ItemFromPoint(point, &nCode);
    // The list may scroll under a resting pointer, so the row last painted as hot and the last
    // hover row can differ; both need a repaint.
    const bool bChanged = pItem != m_pHoverItem || pItem != pPainted;
    if (bChanged && ValidateItem(m_pHoverItem))
        InvalidateItem(m_pHoverItem, false);
    else if (bChanged)
        Redraw();   // the pointer has come in, which changes more than a row
    if (bChanged && ValidateItem(pPainted))
        InvalidateItem(pPainted, false);
    const bool bHot = ValidateItem(pItem) && OnItemHover(pItem, nCode, point);
    // The hover handler may have ended the control; then nothing more is repainted or stored.
    if (m_bDeleted)
        return;
    ValidateItem(pItem);
    // m_bHoverHot still holds the answer of the last move, so the row is painted once more after
    // it stops being hot and loses that look.
    if (bChanged || bHot || m_bHoverHot)
        InvalidateItem(pItem, false);
    m_bHoverHot = bHot;
    m_pHoverItem = pItem;
    KxReportCtrlDraw::OnMouseOver(point);
}

void KxReportCtrl::OnMouseLeave()
{
    m_pHoverItem = nullptr;
    m_ptLastPaintCursor.x = INT_MIN;   // the next paint looks where it is
    // While a menu is open its row stays marked, although the pointer has moved away to the menu.
    if (!m_bMenuOpen)
        SetFocusItem(nullptr);
    Redraw();
    KxReportCtrlDraw::OnMouseLeave();
}

// Keys

int64_t KxReportCtrl::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    HideTooltip();   // it may cover the row that the key leads to
    // An open editor keeps its keys; they go on to the base class.
    if (!HasActiveEditor(true) && ProcessKey(nKey, false))
        return 0;
    return KxReportCtrlDraw::OnKeyDown(nKey, nRepeat, nFlags);
}

int64_t KxReportCtrl::OnChar(uint32_t nCharacter, uint32_t nRepeat, uint32_t nFlags)
{
    // OnKeyDown has already dealt with the space and return keys, so their characters must not
    // count a second time.
    const bool bText = nCharacter != ' ' && nCharacter != '\r' && nCharacter != '\n';
    if (bText && !HasActiveEditor(true) && ProcessKey(nCharacter, true))
        return 0;
    return KxReportCtrlDraw::OnChar(nCharacter, nRepeat, nFlags);
}

bool KxReportCtrl::ProcessKey(uint32_t nKey, bool bFromChar)
{
    // Control characters such as backspace, which is 8, are no text. Above 127 iswprint is not
    // asked, as its answer depends on the locale.
    if (bFromChar)
        return (nKey > 127 || std::iswprint(wint_t(nKey))) && TypeAhead(wchar_t(nKey));
    switch (nKey)
    {
    case KEY_SPACE:
        // Within a typed word the space is part of the text, and it is added here because OnChar
        // leaves it out. Otherwise it works a check box, or with Control the anchor row that GoTo
        // has moved.
        if (IsTyping())
            return TypeAhead(L' ');
        if (HasCheckBoxes())
            ToggleItemCheck(ShowSelectedItem());
        else if (IsKeyDown(KEY_CONTROL))
            ToggleItemSelection(m_pAnchorItem, true);
        else
            return false;
        return true;
    case KEY_HOME:
        GoTo(GetFirstShownItem(nullptr, true));
        SetScrollPos(-1, 0);   // there may be a heading above it
        return true;
    case KEY_END:
        GoTo(GetLastShownItem());
        return true;
    case KEY_RETURN:
        if (KxReportCtrlItem* pItem = ShowSelectedItem())
        {
            // Activation wants a point in client coordinates, as a double click gives it; the
            // row's own point takes the place of the pointer.
            KxPoint point = GetItemScreenPoint(pItem);
            ScreenToClient(point);
            OnItemActivate(pItem, point, true);
            if (IsWindow() && !HasFocusInside())   // an editor or the find bar may have been opened
                SetFocus();
        }
        return true;
    case KEY_UP:
    case KEY_DOWN:
    case KEY_LEFT:
    case KEY_RIGHT:
    case KEY_PAD_PAGE_UP:
    case KEY_PAD_PAGE_DOWN:
        return MoveByKey(nKey);
    default:
        // Control and A select everything, if more than one row may be selected. Other keys are
        // refused here and reach the base class.
        if (IsSingleSelection() || !IsKeyDown(KEY_CONTROL) || GetCharFromKey(nKey, true) != 'A')
            return false;
        SetAllSelected(KXRS_SELECT);
        return true;
    }
}

// The row on which a key works: the user shall see it, wherever the wheel went.
KxReportCtrlItem* KxReportCtrl::ShowSelectedItem()
{
    KxReportCtrlItem* pItem = GetNextSelectedItem(nullptr, false);
    ScrollToItem(pItem);
    // Scrolling may run other code, so the row is checked again before callers work on it.
    ValidateItem(pItem);
    return pItem;
}

bool KxReportCtrl::MoveByKey(uint32_t nKey)
{
    // The moving end of a range comes before the selection, so that Shift with an arrow goes on
    // from where the last step ended and not from the anchor. A start that is hidden is replaced
    // by the nearest shown row.
    KxReportCtrlItem* pStart =
        GetNearestShownItem(ValidateItem(m_pRangeEndItem) ? m_pRangeEndItem : GetNextSelectedItem(nullptr, true));
    // With no row to start from, any of the keys leads to the first shown one.
    if (!pStart)
        GoTo(GetFirstShownItem(nullptr, true));
    else if (!HasHorizontalNavigation() && (nKey == KEY_LEFT || nKey == KEY_RIGHT))
        FoldByKey(pStart, nKey);
    else
        GoTo(GetKeyTarget(pStart, nKey));
    // Paints now, so that a held key shows its steps instead of leaving the paint behind the
    // repeated keys.
    UpdateNow();
    return true;
}

void KxReportCtrl::FoldByKey(KxReportCtrlItem* pStart, uint32_t nKey)
{
    if (nKey == KEY_RIGHT)
    {
        // The next shown row may be a sibling when an open row has nothing below it, hence the
        // test for a descendant. With A closed above its child B, the first Right opens A and the
        // second selects B; Left on B, if B is not open, selects A again.
        KxReportCtrlItem* pNext = pStart->HasFlag(KXRI_EXPANDED) ? GetNextShownItem(pStart) : nullptr;
        if (IsDescendantOf(pNext, pStart, true) && !IsKeyDown(KEY_SHIFT))
            return SelectWithoutOpening(pNext, false);
        ExpandItem(pStart);
        // Opening the row may have removed it. With Shift its children are opened as well.
        if (IsKeyDown(KEY_SHIFT) && ValidateItem(pStart))
            ExpandChildren(pStart);
    }
    else if (pStart->HasFlag(KXRI_EXPANDED))
        Fold(pStart, 0);
    else if (!IsTopLevelItem(pStart))
        SelectItem(GetAncestor(pStart, 1));
}

// What the user closes takes over the selection from what it hides.
void KxReportCtrl::Fold(KxReportCtrlItem* pItem, int nMode)
{
    ExpandItem(pItem, nMode, true);
    // Asked after the change, since ExpandItem may just as well have opened the row or led to its
    // removal.
    if (ValidateItem(pItem) && !pItem->HasFlag(KXRI_EXPANDED | KXRI_SELECTED) && HasSelectionInside(pItem, true))
        SelectWithoutOpening(pItem, false);
}

KxReportCtrlItem* KxReportCtrl::GetKeyTarget(KxReportCtrlItem* pStart, uint32_t nKey)
{
    KxReportCtrlItem* pBeside = pStart;
    switch (nKey)
    {
    case KEY_UP:
        return OffsetItemByRows(pStart, -1, false);
    case KEY_DOWN:
        return OffsetItemByRows(pStart, 1, false);
    case KEY_PAD_PAGE_UP:
        return OffsetItemByRows(pStart, -GetPageRowCount(), false);
    case KEY_PAD_PAGE_DOWN:
        return OffsetItemByRows(pStart, GetPageRowCount(), false);
    case KEY_LEFT:
        // Goes back over siblings that are not shown. Without one before it the way leads to an
        // ancestor, and a row at the top level stays where it is.
        while ((pBeside = pBeside->GetPrev()))
            if (IsItemShown(pBeside))
                return pBeside;
        return IsTopLevelItem(pStart) ? pStart : GetAncestor(pStart, 1);
    // Only KEY_RIGHT gets here, as MoveByKey is called for six keys and the others have their
    // cases. After the last shown sibling the row itself is the answer.
    default:
        while ((pBeside = pBeside->GetNext()))
            if (IsItemShown(pBeside))
                return pBeside;
        return pStart;
    }
}

void KxReportCtrl::GoTo(KxReportCtrlItem* pTarget)
{
    const bool bRange = IsKeyDown(KEY_SHIFT);
    // Control without Shift moves only the anchor and the range end and leaves the selection
    // alone, so that the space key can then toggle single rows. A list with single selection has
    // no such state and always selects.
    if (bRange || IsSingleSelection() || !IsKeyDown(KEY_CONTROL))
        SelectWithoutOpening(pTarget, bRange);
    else
    {
        SetDataFlags(KXRD_CHANGED);
        m_pAnchorItem = m_pRangeEndItem = pTarget;
        ScrollToItem(pTarget);
    }
}

// As one who goes through a tree with keys expects it.
void KxReportCtrl::SelectWithoutOpening(KxReportCtrlItem* pItem, bool bRange)
{
    // The former setting is remembered and put back, since the list may have had it off already.
    const bool bAutoExpand = IsAutoExpand();
    SetAutoExpand(false);
    if (bRange)
        SelectRange(pItem, false);
    else
        SelectItem(pItem);
    SetAutoExpand(bAutoExpand);
    if (!bRange && ValidateItem(pItem))
        ScrollToItem(pItem, true);   // it may have been selected before
}

bool KxReportCtrl::TypeAhead(wchar_t ch)
{
    // With Control held the key is a command and no text.
    if (IsKeyDown(KEY_CONTROL))
        return false;
    // After a pause the old text is dropped and a new word begins.
    if (!IsTyping())
        m_strTypeAhead.Empty();
    m_strTypeAhead.AppendChar(ch);
    // A letter that finds nothing stays in the text and leaves the selection as it is; the next
    // letter searches for the longer text.
    if (KxReportCtrlItem* pMatch = FindNextMatch(m_strTypeAhead, GetNextSelectedItem(nullptr, true)))
        SelectWithoutOpening(pMatch, false);
    m_nTypeAheadAge = 0;
    SetTimer(TIMER_TYPE_AHEAD, TYPE_AHEAD_TICK);
    return true;
}

void KxReportCtrl::AgeTypeAhead()
{
    // Letters set the age back to 0. After 25 ticks of 50 ms without one it reaches 1250, and the
    // value -1 and the stopped timer end the word.
    m_nTypeAheadAge += int(TYPE_AHEAD_TICK);
    if (m_nTypeAheadAge < TYPE_AHEAD_TIME)
        return;
    m_nTypeAheadAge = -1;
    KillTimer(TIMER_TYPE_AHEAD);
}

// The context menu runs from the event loop, when the press that asked for it is through.

bool KxReportCtrl::OnContextMenu(const KxWndPtr& /*source*/, const KxPoint& screen)
{
    // This handler and OnContextMenuRequest can each answer true, which ends the request without
    // the menu of the list.
    if (OnBeforeContextMenu(&screen))
        return true;
    // Windows sends -1,-1 when the menu is asked for by key.
    const bool bByKey = screen == KxPoint{-1, -1} || screen == KxPoint{1, 1};
    // With the mouse there must be a pressed row that still exists, unless the list has a menu for
    // empty space.
    if (!bByKey && !ValidateItem(m_pPressItem) && !CanShowEmptyContextMenu())
        return false;
    if (OnContextMenuRequest())
        return true;
    PostContextMenu(bByKey ? KxPoint{-1, -1} : screen);
    return true;
}

void KxReportCtrl::PostContextMenu(KxPoint screen)
{
    // By key the menu opens at the selected row, which is scrolled into view first.
    if (screen == KxPoint{-1, -1})
        screen = GetItemScreenPoint(ShowSelectedItem());
    ScreenToClient(screen);
    // Kept in client coordinates, so that the point stays right if the window moves before the
    // timer fires. A second request in that time replaces the first.
    m_ptMenu = screen;
    SetTimer(TIMER_CONTEXT_MENU, 1);
}

void KxReportCtrl::RunContextMenu()
{
    // Stopped first, because a timer goes on firing and would ask for the menu again while it is
    // open.
    KillTimer(TIMER_CONTEXT_MENU);
    // Looked up from the point only now, as the rows may have changed since the request.
    KxReportCtrlItem* pItem = ItemFromPoint(m_ptMenu);
    if (!CanShowContextMenu(pItem) && (pItem || !CanShowEmptyContextMenu()))
        return;
    SetFocus();
    if (!IsWindow())
        return;
    // Handlers that ran with the focus may have removed the row.
    ValidateItem(pItem);
    SetFocusItem(pItem, false, true);
    Redraw();
    KxPointerArray<KxReportCtrlItem> items;
    CollectMenuItems(items, true);
    // Tells OnMouseLeave to leave the mark on the row.
    m_bMenuOpen = true;
    m_nMenuItemIndex = GetItemIndex(pItem);
    KxPoint screen = m_ptMenu;
    ClientToScreen(screen);
    ShowItemMenu(items, screen);
    // The chosen command may have closed the control.
    if (!IsWindow())
        return;
    m_bMenuOpen = false;
    m_nMenuItemIndex = -1;
    // OnLButtonDown measures from here to recognise the press that closed the menu.
    m_timerMenuClosed.Start();
    SetFocusItem(nullptr);
    Redraw();
}

// Focus

void KxReportCtrl::OnSetFocus(const KxWndPtr& previous)
{
    KxReportCtrlDraw::OnSetFocus(previous);
    Redraw();   // the selection looks different
    // A press chooses its own row, so the first one is selected only when the focus came in
    // another way and nothing is selected yet.
    if (CanSelectOnFocus() && !m_bMouseDown && !GetSelectedItem(false))
        if (KxReportCtrlItem* pItem = GetFirstShownItem(nullptr, true))
            SelectItem(pItem, false, KXRS_SELECT, false);
}

void KxReportCtrl::OnKillFocus(const KxWndPtr& next)
{
    KxReportCtrlDraw::OnKillFocus(next);
    Redraw();
    // Focus that moves to a child, such as an editor, or to a tooltip has not left the list. There
    // may be no next window at all, so it is tested before it is used.
    if (!IsParentOf(next) && !(next.IsValid() && next->IsKindOfInTree("KxTooltipWnd", true)))
        OnFocusLeft();
}
