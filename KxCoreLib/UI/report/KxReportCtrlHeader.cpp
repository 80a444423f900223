/*
 * Holds the columns of a report control and works out where each one stands. A column has an
 * index, its place in m_arrColumns, and an order, its place on screen; moving a column changes
 * only the order. Changes to columns end in RelayoutColumns, which renumbers both without gaps and
 * sets the rectangles, so that the other methods can rely on them. Hit tests use these rectangles,
 * and the owner supplies the scroll position and is told of changes.
 */
#include "KxCoreLib/UI/report/KxReportCtrlHeader.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/report/KxColumnReportCtrl.h"

#include <algorithm>
#include <climits>

static constexpr int MIN_WIDTH = 16;   // at scale 1
static constexpr int MAX_WIDTH = 2000;
static constexpr int DIVIDER_REACH = 6;    // pixels to either side
static constexpr int TOOLTIP_DELAY = 50;   // ms

KxReportCtrlHeader::KxReportCtrlHeader(KxColumnReportCtrl* pOwner) : m_pOwner(pOwner)
{
    KxReportCtrlHeader::Create(pOwner);
}

void KxReportCtrlHeader::OnInitialize()
{
    KxControlWnd::OnInitialize();
    SetTooltipDelay(TOOLTIP_DELAY);
}

void KxReportCtrlHeader::OnSize(CLayoutHelper* pLayout)
{
    KxControlWnd::OnSize(pLayout);
    RelayoutColumns(false);
}

KxReportCtrlHeader::CColumn* KxReportCtrlHeader::GetColumn(int nIndex) const
{
    return nIndex >= 0 && nIndex < m_arrColumns.GetCount() ? m_arrColumns[nIndex] : nullptr;
}

void KxReportCtrlHeader::GetColumns(KxPointerArray<CColumn>& columns, bool bSorted) const
{
    columns.RemoveAll();
    for (CColumn* pColumn : m_arrColumns)
        columns.Add(pColumn);
    // Stable, so columns of equal order stay in the order of their indexes.
    if (bSorted)
        std::stable_sort(columns.begin(), columns.end(),
                         [](const CColumn* a, const CColumn* b) { return a->m_nOrder < b->m_nOrder; });
}

int KxReportCtrlHeader::GetColumnOrder(int nIndex) const
{
    const CColumn* pColumn = GetColumn(nIndex);
    return pColumn ? pColumn->m_nOrder : -1;
}

int KxReportCtrlHeader::FindColumnByOrder(int nOrder) const
{
    for (const CColumn* pColumn : m_arrColumns)
        if (pColumn->m_nOrder == nOrder)
            return pColumn->m_nIndex;
    return -1;
}

KxRect KxReportCtrlHeader::GetColumnRect(int nIndex, bool bScrolled, bool bInView)
{
    const CColumn* pColumn = GetColumn(nIndex);
    if (!pColumn)
        return {};
    // Fixed columns ignore the scroll position. With a view starting at 10 and a scroll position
    // of 40, a column at 100 is found at 70, a fixed one at 110.
    const int nScroll = bScrolled && !pColumn->m_bFixed ? m_pOwner->GetScrollPosX() : 0;
    return pColumn->m_rcColumn.GetMoved({(bInView ? m_pOwner->GetViewRect(false).left : 0) - nScroll, 0});
}

int KxReportCtrlHeader::HitTestColumn(const KxPoint& point, int nMode)
{
    const KxRect client = GetClientRect();
    for (int n = 0; n < GetCount(); n++)
    {
        const KxRect rect = GetColumnRect(n);
        const bool bBelowX = point.x >= rect.left && point.x < rect.right;
        if (nMode == HIT_DIVIDER)
        {
            // The zone reaches past the column's right edge, so with an edge at 100 the point 103
            // still sizes this column and not the next one.
            const KxRect divider{rect.right - DIVIDER_REACH, rect.top, rect.right + DIVIDER_REACH, rect.bottom};
            if (divider.Contains(point) && m_pOwner->CanSizeColumn(n))
                return n;
        }
        else if (nMode == HIT_TARGET && bBelowX)
            return FindDropPlace(n, point.x > (rect.left + rect.right) / 2);
        else if (nMode != HIT_TARGET && bBelowX && (nMode == HIT_X || rect.Contains(point)))
            return n;
    }
    // Beside all columns a drop goes to the last place, or to the first when the point is left of
    // the client area.
    return nMode == HIT_TARGET ? FindColumnByOrder(point.x >= client.left ? GetCount() - 1 : 0) : -1;
}

// Whose place a dragged column takes when it is dropped on one half of another.
int KxReportCtrlHeader::FindDropPlace(int nIndex, bool bRightHalf)
{
    const int nOrder = GetColumnOrder(nIndex);
    const int nDragged = GetColumnOrder(m_nDragColumn);
    if (nDragged == nOrder)
        return nIndex;
    // A column that leaves its place for one further right makes the others move up.
    if (bRightHalf)
        return nDragged >= 0 && nDragged < nOrder ? nIndex : FindColumnByOrder(std::min(nOrder + 1, GetCount() - 1));
    return nDragged > nOrder ? nIndex : FindColumnByOrder(std::max(nOrder - 1, 0));
}

void KxReportCtrlHeader::RelayoutColumns(bool bNotify)
{
    for (int n = 0; n < GetCount(); n++)
        m_arrColumns[n]->m_nIndex = n;
    KxPointerArray<CColumn> columns;
    GetColumns(columns, true);
    const KxRect client = GetClientRect();
    int x = 0;
    for (int n = 0; n < columns.GetCount(); n++)
    {
        // Orders become 0, 1, 2 again, so a gap left by a deleted column closes here.
        columns[n]->m_nOrder = n;
        columns[n]->m_rcColumn = {x, client.top, x + columns[n]->m_nWidth, client.bottom};
        x += columns[n]->m_nWidth;
    }
    Redraw();
    // While m_bSizing is set, the columns are laid out but the owner's data flags are left alone.
    if (!bNotify || m_pOwner->m_bSizing)
        return;
    m_pOwner->SetDataFlags(KXRD_CHANGED);
    m_pOwner->SetDataFlags(KXRD_COLUMNS);
}

int KxReportCtrlHeader::InsertColumn(CColumn* pColumn, int nPosition)
{
    // The highest order puts a new column last on screen, whatever its index; RelayoutColumns then
    // turns it into a real place.
    pColumn->m_nOrder = INT_MAX;
    nPosition = std::clamp(nPosition, 0, GetCount());
    m_arrColumns.InsertAt(nPosition, pColumn);
    RelayoutColumns(true);
    return nPosition;
}

bool KxReportCtrlHeader::DeleteColumn(int nIndex)
{
    if (!GetColumn(nIndex))
        return false;
    m_arrColumns.RemoveAt(nIndex);
    RelayoutColumns(true);
    return true;
}

bool KxReportCtrlHeader::DeleteAllColumns()
{
    if (GetCount() == 0)
        return false;
    m_arrColumns.RemoveAll();
    RelayoutColumns(true);
    return true;
}

bool KxReportCtrlHeader::SetColumnText(int nIndex, const KxString& text)
{
    CColumn* pColumn = GetColumn(nIndex);
    if (pColumn && !TextEquals(pColumn->m_strText, text))
    {
        pColumn->m_strText = text;
        RelayoutColumns(false);
    }
    return true;
}

int KxReportCtrlHeader::ClampWidth(int nWidth)
{
    return std::clamp(nWidth, ScaleForDPI(MIN_WIDTH), ScaleForDPI(MAX_WIDTH));
}

bool KxReportCtrlHeader::SetColumnWidth(int nIndex, int nWidth)
{
    CColumn* pColumn = GetColumn(nIndex);
    nWidth = ClampWidth(nWidth);
    // Compared after clamping, so a request beyond a limit that is already reached causes no new
    // layout.
    if (!pColumn || pColumn->m_nWidth == nWidth)
        return false;
    pColumn->m_nWidth = nWidth;
    RelayoutColumns(true);
    return true;
}

bool KxReportCtrlHeader::MoveColumn(int nIndex, int nOrder, bool bNotify)
{
    CColumn* pColumn = GetColumn(nIndex);
    nOrder = std::clamp(nOrder, 0, std::max(GetCount() - 1, 0));
    if (!pColumn || pColumn->m_nOrder == nOrder)
        return false;
    KxPointerArray<CColumn> columns;
    GetColumns(columns, true);
    // The order serves as a position in the sorted array, which holds because RelayoutColumns
    // numbers the orders from 0 without gaps.
    columns.RemoveAt(pColumn->m_nOrder);
    columns.InsertAt(nOrder, pColumn);
    for (int n = 0; n < columns.GetCount(); n++)
        columns[n]->m_nOrder = n;
    // The owner hears of this when the orders are new but the rectangles are still the old ones.
    for (int n = nIndex; bNotify && m_pOwner->IsWindow() && n < GetCount(); n++)
        m_pOwner->OnColumnMoved(n, GetCount());
    RelayoutColumns(true);
    return true;
}

bool KxReportCtrlHeader::IsTracking() const
{
    return m_nResizeColumn != -1 || m_nDragColumn != -1 || m_pOwner->m_bInHeaderCallback;
}
