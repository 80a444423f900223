/*
 * Gives the rows their rectangles in content coordinates and divides the client area among frame,
 * margins, scrollbars and view. Changes only set dirty flags; the work is done by the next
 * Relayout, which the rectangle getters call first. A layout starts with the bars that may be
 * needed, places the rows, and repeats with fewer bars if some turn out to be needless. Rows on
 * demand are placed by multiplication, others by a walk through the tree. Hooks with plain
 * defaults let derived layouts add headers, bars and minimum widths, and may delete the data, so
 * m_bDeleted is tested after them.
 */
#include "KxCoreLib/UI/report/KxReportCtrlLayout.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/report/KxReportCtrlInternalRootItem.h"
#include "interfaces/KxWnd.h"

#include <algorithm>

// A client area smaller than this has no room for a bar across it. At scale 1.
static constexpr int MIN_SIZE_FOR_BAR = 40;

// What a layout goes through until it knows which bars it needs.
static constexpr int MAX_PASSES = 3;

void KxReportCtrlLayout::SetDataFlags(uint32_t nFlags)
{
    // Changes to rows or sizes need a full layout. Scrolling merely moves what is placed, so it
    // updates the bars and, if sideways, what AdjustReportRect arranges.
    if (nFlags & (KXRD_ADDED | KXRD_REMOVED | KXRD_ORDER | KXRD_EXPANSION | KXRD_COLUMNS | KXRD_SIZE))
        m_bLayoutDirty = true;
    if (nFlags & KXRD_SCROLLX)
        m_bHorizontalDirty = true;
    if (nFlags & (KXRD_SCROLLX | KXRD_SCROLLY))
        m_bScrollbarsDirty = true;
    KxReportCtrlData::SetDataFlags(nFlags);
}

bool KxReportCtrlLayout::Relayout(bool bForce)
{
    // Hooks may call getters that end up here again. During a layout they get the rectangles as
    // they are so far.
    if (m_bInLayout || m_bDeleted)
        return true;
    if (m_bLayoutDirty || bForce)
    {
        LayOut();
        // Waits for the layout, because scrolling to an item needs its place.
        if (std::exchange(m_bShowSelection, false))
            ScrollToItem(GetNextSelectedItem(nullptr, true), true);
    }
    if (std::exchange(m_bHorizontalDirty, false))
    {
        CLayoutHelper layout(m_rcInner);
        layout.Indent(m_rcMargins.left, m_rcMargins.top, m_rcMargins.right, m_rcMargins.bottom);
        AdjustReportRect(layout);   // a header follows
    }
    // Cleared before the update, so that a request made during it stays for the next time.
    if (m_bScrollbarsDirty.exchange(false))
        UpdateScrollbars();
    return true;
}

void KxReportCtrlLayout::LayOut()
{
    m_bLayoutDirty = m_bHorizontalDirty = m_bScrollbarsDirty = false;
    m_bInLayout = true;
    OnBeginLayout();
    if (KxWnd* pWindow = GetWindow())
        m_rcClient = KxRect::At({}, pWindow->GetClientRect().GetSize());

    KxSize bars;
    GetScrollbarThickness(&bars.cx, &bars.cy);
    if (!CanScrollX() || m_rcClient.GetHeight() < ScaleForDPI(MIN_SIZE_FOR_BAR))
        bars.cy = 0;
    if (!CanScrollY() || m_rcClient.GetWidth() < ScaleForDPI(MIN_SIZE_FOR_BAR))
        bars.cx = 0;
    // No width has been placed yet, so the first pass places the rows in any case.
    m_nPlacedWidth = -1;
    CBarRects rects;
    for (int nPass = 0; nPass < MAX_PASSES; nPass++)
    {
        rects = DivideClient(bars);
        if (!m_bDeleted)
            LayOutItems();
        SetScrollPos(m_nScrollX, m_nScrollY);
        if (!m_bDeleted)
            UpdateScrollbars();
        // Two bars can go one after the other, which makes three passes at most. The last one is
        // not tested again, as its result would not be used.
        if (m_bDeleted || nPass == MAX_PASSES - 1 || !DropNeedlessBar(bars))
            break;
    }
    // m_bInLayout stays set here; Relayout refuses to work for deleted data anyway.
    if (m_bDeleted)
        return;
    PlaceScrollbars(rects.m_vertical, rects.m_horizontal, rects.m_stump);
    SetScrollPos(-1, -1);
    if (m_bDeleted)
        return;
    OnEndLayout();
    m_bInLayout = false;
    m_nLayoutPasses++;
}

// Cuts the client area into frame, margins, what the layers above take, bars and view.
KxReportCtrlLayout::CBarRects KxReportCtrlLayout::DivideClient(KxSize bars)
{
    m_rcInner = m_bBorder ? m_rcClient.GetDeflated(1, 1) : m_rcClient;
    CLayoutHelper layout(m_rcInner);
    layout.Indent(m_rcMargins.left, m_rcMargins.top, m_rcMargins.right, m_rcMargins.bottom);
    AdjustReportRect(layout);
    m_rcReport = m_rcView = layout.GetRemainingRect();

    // The report includes the bars, the view does not. A report of 300 by 200 with bars of 17
    // leaves a view of 283 by 183, and the stump is the 17 by 17 corner where the bars meet.
    m_rcView.right -= bars.cx;
    m_rcView.bottom -= bars.cy;
    CBarRects rects;
    if (bars.cx > 0)
        rects.m_vertical = {m_rcView.right, m_rcReport.top, m_rcReport.right, m_rcView.bottom};
    if (bars.cy > 0)
        rects.m_horizontal = {m_rcReport.left, m_rcView.bottom, m_rcView.right, m_rcReport.bottom};
    if (bars.cx > 0 && bars.cy > 0)
        rects.m_stump = {m_rcView.right, m_rcView.bottom, m_rcReport.right, m_rcReport.bottom};
    return rects;
}

bool KxReportCtrlLayout::DropNeedlessBar(KxSize& bars)
{
    // The horizontal bar goes first, because the height it frees may make the vertical one
    // needless: if a view grows from 183 to 200, rows 190 high fit.
    if (bars.cy > 0 && !IsHScrollbarNeeded(m_rcView))
    {
        m_rcView.bottom += std::exchange(bars.cy, 0);
        UpdateScrollbars();
        if (!IsVScrollbarNeeded(m_rcView))
            bars.cx = 0;
        return true;
    }
    if (bars.cx > 0 && !IsVScrollbarNeeded(m_rcView))
    {
        bars.cx = 0;
        return true;
    }
    return false;
}

void KxReportCtrlLayout::LayOutItems()
{
    // The height of the view matters to pages only.
    if (m_rcView.GetWidth() == m_nPlacedWidth && !m_bPaged)
        return;
    m_nPlacedWidth = m_rcView.GetWidth();
    m_nContentWidth = m_nContentHeight = -1;
    m_nMaxColumn = 0;
    OnBeginItemLayout();
    m_indexedItems.RemoveAll(false);
    if (LayOutRowsOnDemand())
        return;
    ResetItems(GetRootItem());
    m_nMinItemWidth = GetMinItemWidth();
    CPlace place;
    LayOutChildren(GetRootItem(), place);
}

// They are as high as the first one. If that turns out to be wrong, they are all made, as other rows are.
bool KxReportCtrlLayout::LayOutRowsOnDemand()
{
    KxReportCtrlInternalRootItem* pRoot = GetInternalRoot();
    if (!pRoot->HasRowsOnDemand())
        return false;
    m_nMinItemWidth = GetMinItemWidth();
    KxReportCtrlItem* pFirst = pRoot->GetChild(0);
    // Zero also keeps OnRowMade from placing rows while the height is still unknown.
    m_nRowHeight = 0;
    PlaceRowOnDemand(pFirst);
    m_nRowHeight = pFirst->m_rcItem.GetHeight();
    m_nContentHeight = m_nRowHeight * m_nItemCount;
    // Multiplying works only for one row below the other, with no further items beneath them. Rows
    // 20 high put number 7 at 140, and a thousand of them make 20000.
    bool bAlike = m_nRowHeight > 0 && m_nItemsPerRow == 1 && m_nItemCount == pRoot->GetChildCount();
    for (const auto& [nIndex, pRow] : std::map(pRoot->GetMadeRows()))   // hooks may make and delete some
    {
        PlaceRowOnDemand(pRow);
        bAlike &= pRow->m_rcItem.GetHeight() == m_nRowHeight && !pRow->SharesRow();
    }
    // Turns them into ordinary children; the false returned lets LayOutItems place them one by
    // one.
    if (!bAlike)
        pRoot->GetChildArray(false, 0);
    return bAlike;
}

void KxReportCtrlLayout::PlaceRowOnDemand(KxReportCtrlItem* pRow)
{
    PlaceItem(pRow, {0, pRow->m_nIndex * m_nRowHeight, pRow->m_nIndex}, 0, 1);
}

void KxReportCtrlLayout::OnRowMade(KxReportCtrlItem* pRow)
{
    AddLivingItem(pRow);
    // Rows made before the first layout get their place in LayOutRowsOnDemand.
    if (m_nRowHeight > 0)
        PlaceRowOnDemand(pRow);
}

void KxReportCtrlLayout::ResetItems(KxReportCtrlItem* pParent)
{
    // By number, not from one to the next: the processor then fetches several from memory at a time.
    for (int n = 0; n < pParent->GetChildCount(); n++)
    {
        KxReportCtrlItem* pItem = pParent->GetChild(n);
        // A column of -1 tells LayOutChildren that the item is not placed yet. Items under a
        // collapsed parent keep these values and the empty rectangle.
        pItem->m_nRow = pItem->m_nColumn = -1;
        pItem->m_rcItem = {};
        pItem->m_nIndex = pItem->HasFlag(KXRI_NOSELECT) ? -1 : m_indexedItems.Add(pItem);
        ResetItems(pItem);
    }
}

void KxReportCtrlLayout::LayOutChildren(KxReportCtrlItem* pParent, CPlace& place)
{
    for (int n = 0; n < pParent->GetChildCount(); n++)
    {
        KxReportCtrlItem* pItem = pParent->GetChild(n);
        // LayOutRow has placed the siblings beside the first as well, so those are skipped here.
        if (pItem->m_nColumn == -1)
            LayOutRow(pItem, place);
        if (pItem->HasFlag(KXRI_EXPANDED) && !pItem->HasFlag(KXRI_HIDDEN) && pItem->GetChildCount() > 0)
        {
            const int nLeft = place.x;
            place.x += pItem->GetChildIndent();
            place.y += pItem->GetSpaceAboveChildren();
            LayOutChildren(pItem, place);
            place.y += pItem->GetSpaceBelowChildren();
            place.x = nLeft;
        }
        // Only now is it known where the children end.
        if (pItem->EnclosesChildren())
            pItem->m_rcItem.bottom = place.y;
        place.y += pItem->GetSpaceBelow();
        m_nContentHeight = std::max(m_nContentHeight, place.y);
    }
}

// Places an item and the siblings that stand beside it.
void KxReportCtrlLayout::LayOutRow(KxReportCtrlItem* pFirst, CPlace& place)
{
    int nItems = 1;
    int nColumns = 1;
    if (!pFirst->HasOwnRow() && (m_nItemsPerRow > 1 || pFirst->SharesRow()))
    {
        for (KxReportCtrlItem* p = pFirst->m_pNext; p && (nItems < m_nItemsPerRow || p->SharesRow()); p = p->m_pNext)
            nItems++;
        // Six plain siblings at four per row make rows of four and two, but the last two still get
        // a quarter of the width each, so the columns line up.
        nColumns = std::max(nItems, m_nItemsPerRow);
    }
    KxReportCtrlItem* pItem = pFirst;
    int nHeight = 0;   // the first may be hidden
    for (int nColumn = 0; nColumn < nItems; nColumn++, pItem = pItem->m_pNext)
    {
        PlaceItem(pItem, place, nColumn, nColumns);
        nHeight = std::max(nHeight, pItem->m_rcItem.GetHeight());
    }
    place.y += nHeight;
    place.nRow++;
}

void KxReportCtrlLayout::PlaceItem(KxReportCtrlItem* pItem, const CPlace& place, int nColumn, int nColumns)
{
    const int nViewWidth = m_rcView.GetWidth();
    KxRect rect{place.x, place.y, nViewWidth, place.y};
    if (nColumns > 1)
    {
        const int nGap = pItem->GetRowGap();
        // For a view 322 wide, three columns and a gap of 10, each is (322 - 20) / 3 = 100 wide,
        // starting at 0, 110 and 220. The last keeps the view's edge as its right side and so gets
        // the remainder of the division.
        const int nWidth = (nViewWidth - nGap * (nColumns - 1) - place.x) / nColumns;
        rect.left = place.x + (nGap + nWidth) * nColumn;
        if (nColumn < nColumns - 1)
            rect.right = rect.left + nWidth;
    }
    if (m_nMinItemWidth > 0)
        rect.right = std::max(rect.right, rect.left + m_nMinItemWidth);
    // On pages an item fills the whole view, whatever its own height.
    if (m_bPaged && !pItem->HasFlag(KXRI_NOSELECT))
    {
        rect.right = rect.left + nViewWidth;
        rect.bottom += m_rcView.GetHeight();
    }
    else
        rect.bottom += pItem->GetHeight();
    pItem->m_nRow = place.nRow;
    pItem->m_nColumn = nColumn;
    pItem->m_rcItem = rect;
    m_nMaxColumn = std::max(m_nMaxColumn, nColumn);
    int nContent = std::max(pItem->GetPreferredWidth(false), 0);
    // Measuring is left until the estimate alone would make the content too wide. With a view of
    // 300, an estimate of 310 and a measured 295, it still fits. Once something really is wider,
    // estimates will do.
    if (m_nContentWidth <= nViewWidth && rect.left + nContent > nViewWidth)
        nContent = pItem->GetPreferredWidth(true);   // no bar because of a guess
    m_nContentWidth = std::max({m_nContentWidth, rect.left + nContent, m_nMinItemWidth});
    // Where the view can scroll sideways, the item reaches as far as its content.
    if (CanScrollX())
        pItem->m_rcItem.right = std::max(rect.right, rect.left + nContent);
}

KxSize KxReportCtrlLayout::GetIdealSize(bool bWithFrame)
{
    Relayout(false);
    KxReportCtrlItem* pLast = GetLastItem(false);
    while (pLast && pLast->m_rcItem.GetHeight() == 0)   // hidden, or inside such a one
        pLast = GetPrevItem(pLast, false);
    KxSize size{m_nContentWidth, pLast ? pLast->m_rcItem.bottom : 0};
    if (bWithFrame)
        size.cy += m_rcClient.GetHeight() - m_rcView.GetHeight();
    return size;
}

void KxReportCtrlLayout::SetItemsPerRow(int nItems)
{
    // At least one, and no flag is set: the new number shows with the next layout.
    m_nItemsPerRow = std::max(nItems, 1);
}

void KxReportCtrlLayout::SetLayoutDirty(bool bDirty, bool bRelayoutNow)
{
    m_bLayoutDirty = bDirty;
    if (bRelayoutNow)
        Relayout(false);
}

void KxReportCtrlLayout::SetHorizontalDirty(bool bDirty, bool bRelayoutNow)
{
    m_bHorizontalDirty = bDirty;
    if (bRelayoutNow)
        Relayout(false);
}

KxRect KxReportCtrlLayout::GetOuterRect()
{
    Relayout(false);
    return m_rcClient;
}

KxRect KxReportCtrlLayout::GetInnerRect()
{
    Relayout(false);
    return m_rcInner;
}

KxRect KxReportCtrlLayout::GetReportRect()
{
    Relayout(false);
    return m_rcReport;
}

KxRect KxReportCtrlLayout::GetViewRect(bool bRelayout)
{
    if (bRelayout)
        Relayout(false);
    return m_rcView;
}

// Hooks

bool KxReportCtrlLayout::AdjustReportRect(CLayoutHelper& /*layout*/)
{
    return true;
}

bool KxReportCtrlLayout::OnBeginLayout()
{
    return true;
}

bool KxReportCtrlLayout::OnEndLayout()
{
    return true;
}

bool KxReportCtrlLayout::OnBeginItemLayout()
{
    return true;
}

void KxReportCtrlLayout::StartRedrawThread() {}

void KxReportCtrlLayout::StopRedrawThread() {}

// With no thickness the layout reserves no space for bars and is done after one pass.
bool KxReportCtrlLayout::GetScrollbarThickness(int* pVertWidth, int* pHorzHeight)
{
    *pVertWidth = *pHorzHeight = 0;
    return true;
}

bool KxReportCtrlLayout::IsVScrollbarNeeded(const KxRect& /*view*/)
{
    return false;
}

bool KxReportCtrlLayout::IsHScrollbarNeeded(const KxRect& /*view*/)
{
    return false;
}

bool KxReportCtrlLayout::UpdateScrollbars()
{
    return true;
}

bool KxReportCtrlLayout::PlaceScrollbars(const KxRect& /*vert*/, const KxRect& /*horz*/, const KxRect& /*stump*/)
{
    return true;
}

bool KxReportCtrlLayout::CanScrollX()
{
    return true;
}

bool KxReportCtrlLayout::CanScrollY()
{
    return true;
}

// Values up to 0 mean that there is no minimum.
int KxReportCtrlLayout::GetMinItemWidth()
{
    return -1;
}

int KxReportCtrlLayout::GetItemChildIndent(KxReportCtrlItem* /*pItem*/)
{
    return -1;
}
