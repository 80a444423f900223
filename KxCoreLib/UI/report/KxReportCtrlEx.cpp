/*
 * Turns a press that leaves its row into a lasso or a drag. OnMouseOver makes that choice once;
 * afterwards the lasso follows the pointer through UpdateLasso, while a drag calls BeginDrag again
 * for further moves. Two timers repeat these steps when the pointer rests, so that scrolling goes
 * on. Releasing a button ends the lasso, and Escape also takes a moved row back to m_nDragStart.
 * Selecting, dragging and ending an edit can destroy the window, which is why IsWindow or
 * m_bDeleted is tested after such calls.
 */
#include "KxCoreLib/UI/report/KxReportCtrlEx.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/popups/CMiddleScrollHelper.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/IKxTextService.h"

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <utility>

static constexpr uint32_t LASSO_INTERVAL = 40;   // ms between two steps of scrolling
static constexpr uint32_t DRAG_INTERVAL = 100;   // the same where rows are dragged
static constexpr int LASSO_SCROLL_MARGIN = 36;   // pixels from the edge where it begins
static constexpr int LASSO_OUTSIDE = 16;         // how far the lasso is drawn outside what is painted

KxReportCtrlEx::KxReportCtrlEx() = default;

KxReportCtrlEx::~KxReportCtrlEx() = default;

bool KxReportCtrlEx::ItemMatchesText(const KxString& text, KxReportCtrlItem* pItem)
{
    IKxTextService* pTexts = KxTools::GetTextService();
    return pTexts && pTexts->Matches(GetItemText(pItem, m_nClickColumn), text) != 0;
}

void KxReportCtrlEx::UpdateCurrentCellFromCursor()
{
    RememberClick(GetCursorClientPos(this), true);
}

// Starting a lasso or a drag

void KxReportCtrlEx::OnMouseOver(const KxPoint& point)
{
    KxInPlaceEditReportCtrl::OnMouseOver(point);
    if (!IsWindow())
        return;
    if (m_bLassoActive)
        return UpdateLasso(point);
    if (!m_bMouseDown || !(IsKeyDown(KEY_LEFT_BUTTON) || IsKeyDown(KEY_MIDDLE_BUTTON)))
        return;
    int nCode = -1;
    const KxReportCtrlItem* pItem = ItemFromPoint(point, &nCode);
    // Still on the pressed row and the same part of it, this is a click and not yet a drag.
    if (pItem && pItem == m_pPressItem && nCode == m_nPressCode)
        return;
    if (CanStartLasso(m_ptPress))
        return StartLasso();
    if (!ValidateItem(m_pPressItem))
        return;
    CollectDragItems();
    if (m_arrDragItems.IsEmpty())
        return;
    // A drag that goes on keeps its first start; otherwise the index of the first dragged row is
    // taken before BeginDrag can move it.
    const int nStart = m_nDragStart >= 0 ? m_nDragStart : GetItemIndex(m_arrDragItems[0]);
    const bool bCapture = HasCapture();
    // The flag is cleared so that it can serve as an answer: if it is set again after BeginDrag,
    // the drag goes on inside the list, and the start index and the timer are kept for it.
    m_bMouseDown = false;
    ReleaseCapture();   // a drag out of the list takes the button's release
    const bool bDragged = BeginDrag(m_arrDragItems, point);
    if (!IsWindow())
        return;
    m_nDragStart = m_bMouseDown ? nStart : -1;
    if (m_bMouseDown)   // a drag inside the list, which goes on
        SetTimer(TIMER_DRAG, DRAG_INTERVAL);
    if (!m_bMouseDown && bDragged)
        OnClickCancel();
    else if (bCapture)
        SetCapture();
}

void KxReportCtrlEx::CollectDragItems()
{
    GetSelectedItems(m_arrDragItems);
}

bool KxReportCtrlEx::BeginDrag(const KxPointerArray<KxReportCtrlItem>& /*items*/, const KxPoint& /*point*/)
{
    return false;
}

// Ends what the pointer is doing: scrolling, a lasso, or moving a row, which goes back. False when it does nothing.
bool KxReportCtrlEx::CancelDrag()
{
    // Middle-button scrolling is ended alone; a second Escape is needed for whatever else is going
    // on.
    if (CMiddleScrollHelper::IsActive())
    {
        CMiddleScrollHelper::Stop();
        return true;
    }
    if (!m_bMouseDown)
        return false;
    // The row goes back while m_bMouseDown is still set, and the window may be gone afterwards.
    if (m_nDragStart >= 0)
        MoveBack();
    if (!IsWindow())
        return true;
    m_bMouseDown = false;
    ReleaseCapture();
    CancelLasso();
    OnClickCancel();
    return true;
}

// As if the pointer had gone back to where it took the row.
void KxReportCtrlEx::MoveBack()
{
    // The start is cleared at once, so the return trip is not itself taken for a drag to be
    // undone.
    const int nStart = std::exchange(m_nDragStart, -1);
    for (int nWay = INT_MAX; IsWindow();)
    {
        CollectDragItems();
        KxReportCtrlItem* pStart = GetItemAt(nStart);
        const int nLeft = pStart && !m_arrDragItems.IsEmpty() ? std::abs(GetItemIndex(m_arrDragItems[0]) - nStart) : 0;
        // Each round must bring the row nearer, or the loop ends. A row moved from 3 to 7 has 4
        // left; if BeginDrag brings it to 5, 2 are left and another round follows, but if it stays
        // at 7, 4 >= 4 stops the loop.
        if (nLeft == 0 || nLeft >= std::exchange(nWay, nLeft))
            return;
        const KxRect target = GetShownRect(pStart);
        BeginDrag(m_arrDragItems, {m_ptPress.x, (target.top + target.bottom) / 2});
    }
}

int64_t KxReportCtrlEx::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    return nKey == KEY_ESCAPE && CancelDrag() ? 0 : KxInPlaceEditReportCtrl::OnKeyDown(nKey, nRepeat, nFlags);
}

bool KxReportCtrlEx::GetWantsSpecialKey(uint32_t nKeysym)
{
    // Escape is claimed during middle-button scrolling, so that it can reach CancelDrag.
    return (nKeysym == KEY_ESCAPE && CMiddleScrollHelper::IsActive()) ||
           KxInPlaceEditReportCtrl::GetWantsSpecialKey(nKeysym);
}

// The left button drags a row that was selected when it went down.
bool KxReportCtrlEx::CanStartLasso(const KxPoint& /*point*/)
{
    return m_bLassoEnabled && (!IsKeyDown(KEY_LEFT_BUTTON) || (m_bLeftButtonLasso && !m_bPressItemWasSelected));
}

// The lasso

KxPoint KxReportCtrlEx::ToContent(const KxPoint& client)
{
    // Content coordinates stay with the rows when the view scrolls. With the view's top at 20 and
    // a scroll position of 300, a client y of 50 becomes 330.
    return client - GetViewRect(true).GetTopLeft() + KxReportCtrlLayout::GetScrollPos();
}

void KxReportCtrlEx::StartLasso()
{
    m_ptLassoStart = m_ptLassoEnd = ToContent(m_ptPress);
    m_bLassoToggle = IsKeyDown(KEY_SHIFT);
    m_bLassoActive = true;
    HideTooltip();
    SetTimer(TIMER_LASSO, LASSO_INTERVAL);
}

void KxReportCtrlEx::UpdateLasso(const KxPoint& point)
{
    // Taken before the scrolling below. If the pointer rests near the edge, the content moves
    // beneath it, so the next timer step finds a new end and the lasso grows.
    const KxPoint end = ToContent(point);
    const bool bMoved = end != m_ptLassoEnd;
    // Toggling the old rectangle a second time undoes it, so this must happen while m_ptLassoEnd
    // still holds the old corner.
    if (bMoved && m_bLassoToggle)
        SelectLasso();   // back to what it was
    if (m_bDeleted)
        return;
    ScrollRectIntoView({end.x, end.y, end.x, end.y}, KXRM_MINIMAL, LASSO_SCROLL_MARGIN, true);
    if (bMoved)
    {
        m_ptLassoEnd = end;
        SelectLasso();
        if (m_bDeleted)
            return;
        Redraw();
    }
    UpdateWindow();
}

void KxReportCtrlEx::SelectLasso()
{
    SelectItemsInRect(m_ptLassoStart, m_ptLassoEnd, m_bLassoToggle, m_bLassoToggle ? KXRS_TOGGLE : KXRS_SELECT);
}

int64_t KxReportCtrlEx::OnTimer(uint32_t nId)
{
    const KxPoint cursor = GetCursorClientPos(this);
    if (nId == TIMER_LASSO)
        UpdateLasso(cursor);
    else if (nId != TIMER_DRAG)
        return KxInPlaceEditReportCtrl::OnTimer(nId);
    else if (!m_bMouseDown || !IsKeyDown(KEY_LEFT_BUTTON))
        KillTimer(TIMER_DRAG);
    else if (const KxRect view = GetViewRect(true); cursor.y < view.top || cursor.y >= view.bottom)
        OnMouseOver(cursor);
    return 0;
}

bool KxReportCtrlEx::IsLassoActive()
{
    return m_bLassoActive;
}

bool KxReportCtrlEx::EndLasso()
{
    OnClickCancel();
    m_bLassoActive = false;
    KillTimer(TIMER_LASSO);
    UpdateCurrentCellFromCursor();
    Redraw();
    // True in every case, so that CancelLasso can pass it on as "there was one".
    return true;
}

bool KxReportCtrlEx::CancelLasso()
{
    return m_bLassoActive && EndLasso();
}

int64_t KxReportCtrlEx::OnLButtonUp(const KxPoint& point)
{
    // The row stays where it was dropped; a later Escape has no start to return it to.
    m_nDragStart = -1;
    CancelLasso();
    return KxInPlaceEditReportCtrl::OnLButtonUp(point);
}

int64_t KxReportCtrlEx::OnRButtonDown(const KxPoint& point)
{
    if (!ControlFromPoint(point, 0, false))
        EndEditIfActive();   // before the press begins a click, which the end of an edit would cancel
    if (!IsWindow())
        return 0;
    RememberClick(point, true);
    return KxInPlaceEditReportCtrl::OnRButtonDown(point);
}

int64_t KxReportCtrlEx::OnRButtonUp(const KxPoint& point)
{
    CancelLasso();
    return KxInPlaceEditReportCtrl::OnRButtonUp(point);
}

bool KxReportCtrlEx::DrawOverlay(CGDIBuffer* pBuffer, const KxRect& view, const KxRect& clip)
{
    IKxSkinService* pSkin = m_bLassoActive ? KxTools::GetSkin() : nullptr;
    IKxSkinElement* pElement = pSkin ? pSkin->GetElement(L"List", L"Lasso", 1) : nullptr;
    if (!pElement)
        return KxInPlaceEditReportCtrl::DrawOverlay(pBuffer, view, clip);
    // The end corner may lie above or to the left of the start, hence the sorting.
    const KxRect lasso =
        ContentToWindow({std::min(m_ptLassoStart.x, m_ptLassoEnd.x), std::min(m_ptLassoStart.y, m_ptLassoEnd.y),
                         std::max(m_ptLassoStart.x, m_ptLassoEnd.x), std::max(m_ptLassoStart.y, m_ptLassoEnd.y)},
                        true);
    // Cutting the lasso to slightly more than the painted area keeps a cut edge out of sight: with
    // a clip ending at 500, a lasso down to 5000 is drawn to 516.
    pElement->Draw(pBuffer->GetImage(), lasso.GetIntersection(clip.GetDeflated(-LASSO_OUTSIDE, -LASSO_OUTSIDE)), 1);
    return true;
}

// The selected rows where they stand, the rest transparent.
int64_t KxReportCtrlEx::OnEvent76(IKxImage** ppImage)
{
    CollectDragItems();
    const KxSize size = GetClientRect().GetSize();
    CGDIBuffer buffer;
    // With nothing selected or no buffer, *ppImage is left untouched, though the result is 1 here
    // as well.
    if (m_arrDragItems.IsEmpty() || !buffer.Create(size.cx, size.cy, {}))
        return 1;
    KxReportCtrlDrawInfo info;
    info.m_pCtrl = this;
    // One pass is enough for the image, the one in which most rows draw.
    info.m_nPass = 1;
    info.m_pointerOnScreen = GetCursorScreenPos();
    info.m_pointerInControl = GetCursorClientPos(this);
    info.m_bPointerOver = GetClientRect().Contains(info.m_pointerInControl);
    info.m_bDisabled = !IsWindowEnabled(false);
    for (KxReportCtrlItem* pItem : m_arrDragItems)
    {
        buffer.GetImage()->SetClip(GetShownRect(pItem), 1);   // grid lines begin above their row
        DrawItem(info, pItem, &buffer);
    }
    *ppImage = KxImageApp::CreateImage();
    if (*ppImage)
        (*ppImage)->CopyFrom(buffer.GetImage());
    return 1;
}
