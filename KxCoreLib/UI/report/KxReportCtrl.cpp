/*
 * Connects the report control to its window: scroll bars, wheel, commands, and notifications to
 * the parent. Scrolling goes both ways, as UpdateScrollbars hands range and position to the bars,
 * while a moved bar calls back and sets the scroll position. RefreshContents saves the view state,
 * deletes the rows, fills the control anew and restores the state. The bars exist only once
 * OnInitialize has created them, so code that can run earlier tests them for null. Hooks may
 * delete the control, which is why m_bDeleted is tested between steps.
 */
#include "KxCoreLib/UI/report/KxReportCtrl.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxCursors.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>
#include <string_view>

static constexpr int HORIZONTAL_LINE = 10;   // at scale 1
static constexpr int LINES_PER_VIEW = 16;

// What OnReportCommand does; the negative number asks whether the control knows it.
enum ReportCommand : int
{
    COMMAND_SELECT_ALL = 21002,
    COMMAND_INVERT_SELECTION = 21003,
    COMMAND_CLEAR_SELECTION = 21015,
    COMMAND_APPLY_SKIN = 34000,
};

KxReportCtrl::KxReportCtrl() : m_scrollbars(KxTools::GetSkin())
{
    m_drawInfo.m_pCtrl = this;
}

KxReportCtrl::~KxReportCtrl()
{
    // The rows go while the control can still be told of it.
    KxReportCtrlDraw::DeleteAllItems();
}

// A destroying delete gets the object before its destructor has run, so m_bDeleted is set while
// the control is whole and methods still on the stack can stop. The destructor does not run by
// itself here; that is left to the base operator.
void KxReportCtrl::operator delete(KxReportCtrl* pCtrl, std::destroying_delete_t tag)
{
    pCtrl->m_bDeleted = true;
    KxReportCtrlDraw::operator delete(pCtrl, tag);
}

bool KxReportCtrl::IsKindOf(const char* pClassName)
{
    // The string_view makes this compare characters and not addresses. The name must not be null.
    return pClassName == std::string_view("KxReportCtrl") || KxReportCtrlDraw::IsKindOf(pClassName);
}

bool KxReportCtrl::Create(const KxWndPtr& parent, const KxRect& rect)
{
    if (!KxControlWnd::Create(parent))
        return false;
    SetTabStop(true);
    if (!rect.IsEmpty())
        SetWindowPos(rect, 0, {});
    return true;
}

void KxReportCtrl::OnInitialize()
{
    KxReportCtrlDraw::OnInitialize();
    if (!m_scrollbars.Create(this))
        return;
    m_scrollbars.m_vertical->AddNotifyCallback(this, NOTIFY_SCROLLED, &KxReportCtrl::OnVScrollbarChanged);
    m_scrollbars.m_horizontal->AddNotifyCallback(this, NOTIFY_SCROLLED, &KxReportCtrl::OnHScrollbarChanged);
    // Read once per control, so a changed setting reaches only controls initialized later. Without
    // the value the bars do not enlarge.
    const bool bEnlarge = KxRegistryKey(L"Properties").GetInt(L"List Enlarge Scrollbars", 0) != 0;
    m_scrollbars.m_vertical->m_bEnlargeOnHover = m_scrollbars.m_horizontal->m_bEnlargeOnHover = bEnlarge;
}

void KxReportCtrl::OnUninitialize()
{
    DeleteAllItems();
    KxReportCtrlDraw::OnUninitialize();
}

int64_t KxReportCtrl::OnShowWindow(bool bShown, int nStatus)
{
    // A click begun before must not be completed on a window that is no longer shown.
    if (!bShown)
        OnClickCancel();
    return KxReportCtrlDraw::OnShowWindow(bShown, nStatus);
}

int64_t KxReportCtrl::OnTimer(uint32_t nId)
{
    if (nId == TIMER_CONTEXT_MENU)
        RunContextMenu();
    else if (nId == TIMER_TYPE_AHEAD)
        AgeTypeAhead();
    else
        return KxReportCtrlDraw::OnTimer(nId);
    return 0;
}

void KxReportCtrl::OnSize(CLayoutHelper* pLayout)
{
    KxReportCtrlDraw::OnSize(pLayout);
    SetDataFlags(KXRD_CHANGED);
    SetDataFlags(KXRD_SIZE);
}

IKxFont* KxReportCtrl::OnEvent65()
{
    return GetItemFont();
}

int64_t KxReportCtrl::OnAppMessage(uint64_t wParam, uint64_t lParam)
{
    // The casts bring back the sign, without which the negative command numbers that only ask
    // would be lost.
    return OnReportCommand(int(wParam), int64_t(lParam));
}

int KxReportCtrl::OnGetCursor(const KxPoint& point)
{
    KxReportCtrlItem* pItem = ItemFromPoint(point);
    // 0 means that the row has no cursor of its own, and the base class chooses.
    const int nCursor = pItem ? pItem->GetItemCursor() : 0;
    return nCursor != 0 ? nCursor : KxReportCtrlDraw::OnGetCursor(point);
}

KxSize KxReportCtrl::GetPreferredSize(const KxSizeQuery& /*query*/)
{
    KxSize size = GetIdealSize(false);
    // Only the height is enlarged, by the margins and by one scaled pixel each for the upper and
    // lower border. The width stays as GetIdealSize gives it.
    size.cy += m_rcMargins.top + m_rcMargins.bottom + (m_bBorder ? ScaleForDPI(2) : 0);
    return size;
}

bool KxReportCtrl::GetWantsSpecialKey(uint32_t nKeysym)
{
    switch (nKeysym)
    {
    case KEY_HOME:
    case KEY_LEFT:
    case KEY_UP:
    case KEY_RIGHT:
    case KEY_DOWN:
    case KEY_END:
    case KEY_PAD_PAGE_UP:
    case KEY_PAD_PAGE_DOWN:
    case KEY_RETURN:
        return true;
    case KEY_SPACE:
        return WantsSpaceKey();
    default:
        return false;
    }
}

bool KxReportCtrl::WantsSpaceKey()
{
    // Space is claimed only where it has a use: with check boxes, as a letter of a search being
    // typed, or together with Ctrl. Otherwise GetWantsSpecialKey turns it down.
    return HasCheckBoxes() || IsTyping() || IsKeyDown(KEY_CONTROL);
}

KxWnd* KxReportCtrl::GetWindow()
{
    return this;
}

// Scrolling

bool KxReportCtrl::IsVScrollbarNeeded(const KxRect& view)
{
    // The mode decides by itself when it is KXRB_ALWAYS, even before there is a bar to ask.
    return m_colors.m_nVScrollbarMode == KXRB_ALWAYS ||
           (m_scrollbars.m_vertical && m_scrollbars.m_vertical->IsNeeded(&view, false));
}

bool KxReportCtrl::IsHScrollbarNeeded(const KxRect& view)
{
    return m_colors.m_nHScrollbarMode == KXRB_ALWAYS ||
           (m_scrollbars.m_horizontal && m_scrollbars.m_horizontal->IsNeeded(&view, false));
}

// Both results are written in every case, with 0 for a bar that does not exist yet, so neither
// pointer may be null.
bool KxReportCtrl::GetScrollbarThickness(int* pVertWidth, int* pHorzHeight)
{
    *pVertWidth = m_scrollbars.m_vertical ? m_scrollbars.m_vertical->GetThickness() : 0;
    *pHorzHeight = m_scrollbars.m_horizontal ? m_scrollbars.m_horizontal->GetThickness() : 0;
    return true;
}

bool KxReportCtrl::UpdateScrollbars()
{
    const KxSize view = GetViewRect(true).GetSize();
    // A vertical line is a sixteenth of the view, so that 800 pixels give steps of 50. A view
    // lower than 16 pixels would give 0 and never move, hence the minimum of 1. The horizontal
    // line is a fixed length that follows the scale.
    m_scrollbars.Update(
        this, {m_colors.m_nHScrollbarMode, GetMaxScrollX(), GetTargetScrollX(), view.cx, ScaleForDPI(HORIZONTAL_LINE)},
        {m_colors.m_nVScrollbarMode, GetMaxScrollY(), GetTargetScrollY(), view.cy,
         std::max(view.cy / LINES_PER_VIEW, 1)},
        m_bPaged);
    return true;
}

bool KxReportCtrl::PlaceScrollbars(const KxRect& vert, const KxRect& horz, const KxRect& stump)
{
    // There are none before the window is created.
    if (m_scrollbars.m_vertical)
        KxScrollbarHelper::PlaceWindow(m_scrollbars.m_vertical.Get(), vert);
    if (m_scrollbars.m_horizontal)
        KxScrollbarHelper::PlaceWindow(m_scrollbars.m_horizontal.Get(), horz);
    if (m_scrollbars.m_stump)
        KxScrollbarHelper::PlaceWindow(m_scrollbars.m_stump.Get(), stump);
    return true;
}

bool KxReportCtrl::CanScrollX()
{
    return m_colors.m_nHScrollbarMode != KXRB_NEVER;
}

bool KxReportCtrl::CanScrollY()
{
    // Unlike CanScrollX this ignores the mode of the bar, so a control that never shows its
    // vertical bar can still be scrolled.
    return true;
}

void KxReportCtrl::OnVScrollbarChanged()
{
    // -1 stands for the direction that has not moved. Painting at once lets the rows keep up with
    // the bar.
    SetScrollPos(-1, m_scrollbars.m_vertical->GetPos());
    UpdateWindow();
}

void KxReportCtrl::OnHScrollbarChanged()
{
    SetScrollPos(m_scrollbars.m_horizontal->GetPos(), -1);
    UpdateWindow();
}

void KxReportCtrl::Scroll(int nX, int nY)
{
    // Moves the bars and not the rows. A direction without a bar or with a delta of 0 is skipped.
    for (const auto& [bar, nDelta] : {std::pair(m_scrollbars.m_vertical, nY), std::pair(m_scrollbars.m_horizontal, nX)})
        if (bar && nDelta != 0)
            bar->SetPos(bar->GetPos() + nDelta, true);
}

void KxReportCtrl::OnEvent80(int nDelta)
{
    Scroll(0, nDelta);
}

bool KxReportCtrl::IsScrollable()
{
    // The flag wins even when all rows fit and no bar is needed.
    return m_bAlwaysScrollable || IsBarInUse(m_scrollbars.m_vertical);
}

bool KxReportCtrl::IsBarInUse(const KxTypedWndPtr<KxScrollbar>& bar)
{
    const KxRect view = GetViewRect(true);
    return bar && bar->IsNeeded(&view, false);
}

int64_t KxReportCtrl::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    // The message ends here and does not reach the base class either.
    if (m_bWheelDisabled)
        return 0;
    const bool bShift = IsKeyDown(KEY_SHIFT);
    // Tested before scrolling, because Shift alone turns the wheel sideways and would otherwise
    // take this case too.
    if (bShift && IsKeyDown(KEY_CONTROL))
    {
        OnZoomWheel(nDelta);
        return 0;
    }
    if (!ScrollByWheel(nDelta, bShift))
        return KxReportCtrlDraw::OnMouseWheel(nDelta, point);
    // The tooltip belongs to a row that may have moved away from under the pointer.
    HideTooltip();
    return 0;
}

int64_t KxReportCtrl::OnMouseHWheel(int16_t nDelta, const KxPoint& point)
{
    // This wheel counts the other way round from the one in ScrollByWheel, so 120 reaches the bar
    // as -120. The base class gets the message as well, whether or not a bar has moved.
    if (IsBarInUse(m_scrollbars.m_horizontal))
        m_scrollbars.m_horizontal->OnWheel(-nDelta);
    UpdateScrollbars();
    return KxReportCtrlDraw::OnMouseHWheel(nDelta, point);
}

bool KxReportCtrl::ScrollByWheel(int16_t nDelta, bool bHorizontal)
{
    // Without Shift the vertical bar comes first, and the horizontal one takes over when the
    // vertical is not in use. With Shift only the horizontal bar counts. False means that neither
    // could be used, and OnMouseWheel then asks the base class.
    const bool bVertical = !bHorizontal && IsBarInUse(m_scrollbars.m_vertical);
    if (!bVertical && !IsBarInUse(m_scrollbars.m_horizontal))
        return false;
    (bVertical ? m_scrollbars.m_vertical : m_scrollbars.m_horizontal)->OnWheel(nDelta);
    UpdateScrollbars();
    // Another row may be under the pointer now, and the cursor of the previous one would be wrong.
    SetWindowCursor(CURSOR_ARROW, this);
    return true;
}

void KxReportCtrl::OnZoomWheel(int /*nDelta*/) {}

// Filling anew

bool KxReportCtrl::RefreshContents()
{
    // This deletes the rows, so pointers to them are invalid from here on. If a step deletes the
    // control, the steps after it are skipped.
    SaveViewState(true);
    if (!m_bDeleted)
        FillItems();
    if (!m_bDeleted)
        RestoreViewState();
    return true;
}

bool KxReportCtrl::SaveViewState(bool bDeleteItems)
{
    // Stays set until RestoreViewState clears it, so a save needs a restore after it.
    m_bViewStateSaved = true;
    SetDataFlags(KXRD_CHANGED);
    GetViewState(m_arrViewState, true);
    if (bDeleteItems)
        DeleteAllItems();
    return true;
}

bool KxReportCtrl::FillItems()
{
    // Adds nothing by itself: on a control that does not override it, RefreshContents removes the
    // rows and leaves none.
    return true;
}

bool KxReportCtrl::RestoreViewState()
{
    // The state is applied in two passes with different flags. The hook between them lets a
    // derived control act after the first and before the second.
    SetViewState(m_arrViewState, true, true, false);
    if (!m_bDeleted)
        OnViewDataRestored();
    SetViewState(m_arrViewState, true, false, true);
    m_arrViewState.RemoveAll();
    m_bViewStateSaved = false;
    return true;
}

bool KxReportCtrl::OnViewDataRestored()
{
    return false;
}

// Commands, and what the parent hears

bool KxReportCtrl::OnReportCommand(int nId, int64_t /*nParameter*/)
{
    // A negative number changes nothing: -21002 returns true and selects no row, even with single
    // selection, where 21002 itself returns false. The skin command has no such form, so asking
    // for it gives false.
    switch (nId)
    {
    case COMMAND_SELECT_ALL:
        if (IsSingleSelection())
            return false;
        SetAllSelected(KXRS_SELECT);
        return true;
    case COMMAND_INVERT_SELECTION:
        InvertSelection();
        return true;
    case COMMAND_CLEAR_SELECTION:
        ClearSelection();
        return true;
    case COMMAND_APPLY_SKIN:
        ApplySkin();
        Redraw();
        return true;
    case -COMMAND_SELECT_ALL:
    case -COMMAND_INVERT_SELECTION:
    case -COMMAND_CLEAR_SELECTION:
        return true;
    default:
        return false;
    }
}

void KxReportCtrl::OnFocusLeft()
{
    Notify(NOTIFY_FOCUS_LOST);
}

bool KxReportCtrl::OnSelectionChanged()
{
    Notify(NOTIFY_SELECTION_CHANGED);
    return true;
}

void KxReportCtrl::OnCheckChanged(KxReportCtrlItem* pItem)
{
    // The row travels as a number. A receiver that casts it back must not keep it beyond the life
    // of the row.
    Notify(NOTIFY_CHECK_CHANGED, false, reinterpret_cast<uintptr_t>(pItem));
}

bool KxReportCtrl::OnItemActivate(KxReportCtrlItem* /*pItem*/, const KxPoint& /*point*/, bool /*bFromKeyboard*/)
{
    Notify(NOTIFY_ITEM_ACTIVATED);
    return true;
}

// With a frame around the row from which keys go on, where the selection does not tell.
bool KxReportCtrl::DrawItem(const KxReportCtrlDrawInfo& info, KxReportCtrlItem* pItem, CGDIBuffer* pBuffer)
{
    const bool bDrawn = KxReportCtrlDraw::DrawItem(info, pItem, pBuffer);
    // The base class has painted by now, so the frame lies on top of the row.
    if (!bDrawn || pItem != m_pRangeEndItem || IsSingleSelection() || IsOnlySelectedItem(pItem) ||
        !HasFocusForDrawing())
        return bDrawn;
    KxReportCtrlPartRects parts;
    // Cut to the view, so that a row wider than the view still shows the sides of its frame.
    if (pItem->GetPartRects(this, parts))
        pBuffer->Draw3dRect(parts.selection.GetIntersection(GetViewRect(false)), m_colors.m_nFrame, m_colors.m_nFrame);
    return true;
}

bool KxReportCtrl::OnUpdate()
{
    // Parents are brought up to date before the base class updates, and only if a check has been
    // flagged as changed.
    if (HasCheckBoxes() && (m_nDataFlags & KXRD_CHECK))
        UpdateParentCheckStates();
    return KxReportCtrlDraw::OnUpdate();
}

bool KxReportCtrl::OnFocusItemGone()
{
    if (m_bMenuOpen)
        SetFocus();
    return true;
}

bool KxReportCtrl::UpdateNow()
{
    UpdateWindow();
    return true;
}

bool KxReportCtrl::ChecksSelect()
{
    // Holding Ctrl switches off the selecting by checks that the base class allows.
    return KxReportCtrlDraw::ChecksSelect() && !IsKeyDown(KEY_CONTROL);
}

bool KxReportCtrl::OnItemDeleted(KxReportCtrlItem* pItem)
{
    // These pointers do not own their rows and would dangle. A new member that remembers a row
    // needs the same treatment here.
    if (pItem == m_pPressItem)
        m_pPressItem = nullptr;
    if (pItem == m_pHoverItem)
        m_pHoverItem = nullptr;
    return KxReportCtrlDraw::OnItemDeleted(pItem);
}

// Rows that commands work on

KxReportCtrlItem* KxReportCtrl::AddItem(const KxString& text, KxReportCtrlItem* pParent, int nImage, uint64_t nData,
                                        intptr_t nPosition)
{
    // Only the order of the arguments differs from the base version, which takes the parent first.
    return KxReportCtrlDraw::AddItem(pParent, text, nImage, nData, nPosition);
}

KxPoint KxReportCtrl::GetItemScreenPoint(KxReportCtrlItem* pItem)
{
    // Null asks for a selected row. If the rectangle found is empty, the position of the pointer
    // is the answer.
    if (!pItem)
        pItem = GetNextSelectedItem(nullptr, true);
    const KxRect rect = GetShownRect(pItem);
    if (rect.IsEmpty())
        return GetCursorScreenPos();
    // A little inside the left edge and at half height: a row from 100 to 120 gives 110.
    KxPoint point{rect.left + ScaleForDPI(4), (rect.top + rect.bottom) / 2};
    ClientToScreen(point);
    return point;
}

KxReportCtrlItem* KxReportCtrl::GetContextItem(bool bUseFocus, bool bSelect)
{
    KxReportCtrlItem* pItem = bUseFocus ? m_pFocusItem : nullptr;
    // bSelect has no effect on this path, as the row found is selected already.
    if (!pItem)
        return GetNextSelectedItem(nullptr, true);
    if (bSelect)
        SelectItem(pItem);
    return pItem;
}

bool KxReportCtrl::CollectMenuItems(KxPointerArray<KxReportCtrlItem>& items, bool bFocusAlone)
{
    items.RemoveAll();
    for (KxReportCtrlItem* p = nullptr; (p = GetNextSelectedItem(p, false));)
        items.Add(p);
    // The focus row replaces the list and does not join it: with three rows selected and the focus
    // on a fourth, only the fourth is returned.
    if (bFocusAlone && m_pFocusItem && !m_pFocusItem->HasFlag(KXRI_SELECTED))
    {
        items.RemoveAll();
        items.Add(m_pFocusItem);
    }
    return !items.IsEmpty();
}

bool KxReportCtrl::ResetItemChildren(KxReportCtrlItem* pItem, bool bSelect)
{
    if (!ValidateItem(pItem))
        return false;
    // Deleting the children would take the selected row along, so the selection first moves up to
    // pItem. A caller that does not allow this gets false, and nothing is deleted.
    if (IsDescendantOf(GetNextSelectedItem(nullptr, true), pItem, true))
    {
        if (!bSelect)
            return false;
        SelectItem(pItem);
    }
    DeleteChildren(pItem);
    // With its children gone, the row must still count as one that can have some, so that it can
    // be opened and filled again.
    SetMayHaveChildren(pItem, true);
    return true;
}

// Hooks of derived controls

bool KxReportCtrl::OnItemMiddleClick(KxReportCtrlItem* pItem, const KxPoint& /*point*/)
{
    if (m_nMiddleClickMode == 1)
        SelectItem(pItem, false, KXRS_SELECT, true, 1);
    return true;
}

bool KxReportCtrl::OnContextMenuRequest()
{
    return false;
}

bool KxReportCtrl::HasFocusForDrawing()
{
    return HasFocusInside() || HasActiveEditor(false);   // whose menu may have the keyboard
}

bool KxReportCtrl::OnBeforeContextMenu(const KxPoint* /*pPoint*/)
{
    return false;
}

bool KxReportCtrl::HasActiveEditor(bool /*bIncludeEnding*/)
{
    return false;
}

bool KxReportCtrl::IsLassoActive()
{
    return false;
}

bool KxReportCtrl::CanShowContextMenu(KxReportCtrlItem* pItem)
{
    // Empty space is decided apart from this, by CanShowEmptyContextMenu, which refuses by
    // default.
    return pItem != nullptr;
}

bool KxReportCtrl::CanShowEmptyContextMenu()
{
    return false;
}

bool KxReportCtrl::OnItemHover(KxReportCtrlItem* /*pItem*/, int /*nCode*/, const KxPoint& /*point*/)
{
    return false;
}

bool KxReportCtrl::IsExpandPress(KxReportCtrlItem* /*pItem*/)
{
    return false;
}

bool KxReportCtrl::OpensMenuOnClick(KxReportCtrlItem* /*pItem*/)
{
    return false;
}

bool KxReportCtrl::CanSelectOnFocus()
{
    // Unlike the hooks just above, this one allows by default.
    return true;
}
