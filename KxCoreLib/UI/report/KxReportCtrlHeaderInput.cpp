/*
 * Turns the pointer on the header into a click for the owner, a new width or a new place for a
 * column. OnLButtonDown records what the press may become, OnMouseOver sizes or starts a drag, and
 * OnLButtonUp or Escape ends it. An index of -1 means that the action is not going on. Calls to
 * the owner may close the window, so IsWindow is asked before the header goes on with its own
 * state.
 */
#include "KxCoreLib/UI/report/KxReportCtrlHeader.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxCursors.h"
#include "KxCoreLib/UI/report/KxColumnReportCtrl.h"

#include <cmath>

// So far the pointer may wander before a click becomes a drag.
static constexpr int DRAG_DISTANCE = 16;   // at scale 1

int64_t KxReportCtrlHeader::OnLButtonDown(const KxPoint& point)
{
    const int64_t nResult = KxControlWnd::OnLButtonDown(point);
    m_ptPress = point;
    m_nPressColumn = HitTestColumn(point, HIT_COLUMN);
    // A press near an edge can set both indexes; the other handlers test this one first, so sizing
    // wins over moving.
    m_nResizeColumn = HitTestColumn(point, HIT_DIVIDER);
    if (m_nResizeColumn != -1)
    {
        // Keeps the edge from jumping to the pointer when it is grabbed a little beside it.
        m_nGrabOffset = GetColumnRect(m_nResizeColumn).right - point.x;
        // Escape goes back to this width.
        m_nOldWidth = GetColumnRect(m_nResizeColumn).GetWidth();
        // Columns that the user sizes may become wider than the view.
        if (m_pOwner->m_colors.m_nHScrollbarMode == KXRB_NEVER)
            m_pOwner->m_colors.m_nHScrollbarMode = KXRB_AS_NEEDED;
    }
    SetCapture();
    Redraw();
    return nResult;
}

void KxReportCtrlHeader::OnMouseOver(const KxPoint& point)
{
    KxControlWnd::OnMouseOver(point);
    // The distance is a straight line: at scale 1, 12 across and 12 down make about 17 and start a
    // drag, 11 and 11 make under 16 and do not. Coming back to the start does not end a drag.
    if (m_nResizeColumn != -1)
        TrackDivider(point);
    else if (m_nPressColumn != -1 && !IsTracking() &&
             std::hypot(point.x - m_ptPress.x, point.y - m_ptPress.y) > ScaleForDPI(DRAG_DISTANCE))
        m_nDragColumn = m_nPressColumn;
    Redraw();
}

void KxReportCtrlHeader::TrackDivider(const KxPoint& point)
{
    const KxRect rect = GetColumnRect(m_nResizeColumn);
    // Measured against the present edge, not the one at the press. With the edge at 200 and a
    // press at 197 the offset is 3; a pointer at 207 then gives 207 + 3 - 200, so 10 wider.
    const int nChange = point.x + m_nGrabOffset - rect.right;
    if (nChange != 0 && SetColumnWidth(m_nResizeColumn, rect.GetWidth() + nChange))
        m_bResized = true;
}

int64_t KxReportCtrlHeader::OnLButtonUp(const KxPoint& point)
{
    ReleaseCapture();
    // The indexes must still be set here, as OnLClick reads m_nPressColumn and asks IsTracking.
    const int64_t nResult = KxControlWnd::OnLButtonUp(point);   // with the click, which a drag is not
    if (!IsWindow())
        return nResult;
    bool bChanged = false;
    if (m_nResizeColumn != -1)
    {
        // The release may lie further on than the last move.
        TrackDivider(point);
        bChanged = m_bResized;
    }
    else if (m_nDragColumn != -1)
    {
        // MoveColumn wants a place on the screen, so the index that was hit is turned into its
        // order first.
        const int nTarget = HitTestColumn(point, HIT_TARGET);
        bChanged = nTarget != -1 && MoveColumn(m_nDragColumn, GetColumnOrder(nTarget), true);
    }
    m_bResized = false;
    m_nPressColumn = m_nResizeColumn = m_nDragColumn = -1;
    m_nGrabOffset = 0;
    Redraw();
    // Told last, when the header is at rest again and the owner may change the columns.
    if (bChanged)
        m_pOwner->OnColumnsSized();
    return nResult;
}

// The capture stays until the button is released, which does nothing then.
int64_t KxReportCtrlHeader::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    if (nKey != KEY_ESCAPE)
        return KxControlWnd::OnKeyDown(nKey, nRepeat, nFlags);
    // When nothing is being sized the index is -1, which SetColumnWidth turns down.
    SetColumnWidth(m_nResizeColumn, m_nOldWidth);
    m_nPressColumn = m_nResizeColumn = m_nDragColumn = -1;
    OnClickCancel();
    Redraw();
    return 0;
}

void KxReportCtrlHeader::OnMouseLeave()
{
    KxControlWnd::OnMouseLeave();
    Redraw();
}

// The owner may do anything with its columns when it hears of a click.
void KxReportCtrlHeader::TellOwner(void (KxColumnReportCtrl::*pHandler)(int), int nColumn)
{
    KxColumnReportCtrl* pOwner = m_pOwner;
    pOwner->SetFocus();
    // Giving the focus away runs other handlers, which may close the owner.
    if (!pOwner->IsWindow())
        return;
    pOwner->m_bInHeaderCallback = true;
    (pOwner->*pHandler)(nColumn);
    pOwner->m_bInHeaderCallback = false;
}

void KxReportCtrlHeader::OnLClick(const KxPoint& /*point*/)
{
    // Reports the column of the press, not the one under the release; -1 is passed on too.
    if (!IsTracking())
        TellOwner(&KxColumnReportCtrl::OnColumnClick, m_nPressColumn);
}

// Quick clicks on a caption are single ones: each sorts.
bool KxReportCtrlHeader::IsDoubleClick(const KxPoint& point, int nButton, bool bCheckTime)
{
    // With bCheckTime set, only a divider lets a double click through.
    return KxControlWnd::IsDoubleClick(point, nButton, bCheckTime) &&
           !(bCheckTime && HitTestColumn(point, HIT_DIVIDER) == -1);
}

int64_t KxReportCtrlHeader::OnRButtonUp(const KxPoint& point)
{
    const int64_t nResult = KxControlWnd::OnRButtonUp(point);
    if (IsWindow())
        TellOwner(&KxColumnReportCtrl::OnColumnRightClick, HitTestColumn(point, HIT_COLUMN));
    return nResult;
}

void KxReportCtrlHeader::OnLDoubleClick(const KxPoint& point)
{
    const int nColumn = HitTestColumn(point, HIT_DIVIDER);
    m_pOwner->SetFocus();
    if (nColumn == -1)
        return;
    // Ends the sizing that a press on the divider starts, or a later TrackDivider would pull the
    // fitted edge back to the pointer.
    m_nResizeColumn = -1;
    m_pOwner->SizeColumns(nColumn, nColumn, KXCS_CONTENT, -1);
}

int KxReportCtrlHeader::OnGetCursor(const KxPoint& point)
{
    // While sizing, the cursor stays even if the edge has reached a limit and the pointer moves
    // on.
    const bool bDivider = m_nResizeColumn != -1 || HitTestColumn(point, HIT_DIVIDER) != -1;
    return bDivider ? CURSOR_SIZE_HORIZONTAL : KxControlWnd::OnGetCursor(point);
}

KxString KxReportCtrlHeader::GetTooltipText(const KxPoint& point)
{
    const CColumn* pColumn = IsTracking() ? nullptr : GetColumn(HitTestColumn(point, HIT_COLUMN));
    if (!pColumn || !pColumn->m_bShowTooltip)
        return {};
    KxPoint corner = pColumn->m_rcText.GetTopLeft();
    ClientToScreen(corner);
    SetTooltipPoint(corner);
    return pColumn->m_strText;
}
