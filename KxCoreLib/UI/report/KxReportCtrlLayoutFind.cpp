#include "KxCoreLib/UI/report/KxReportCtrlLayout.h"

#include "KxCoreLib/UI/report/KxReportCtrlInternalRootItem.h"
#include "interfaces/KxWnd.h"

#include <algorithm>
#include <climits>
#include <vector>

// Coordinates

void KxReportCtrlLayout::ContentToView(KxRect& rect, bool bSubtractScroll, bool bAddViewOrigin)
{
    if (rect.IsEmpty())
        return;
    if (bSubtractScroll)
        rect = rect.GetMoved(KxPoint{} - GetScrollPos());
    if (bAddViewOrigin)
        rect = rect.GetMoved(GetViewRect(true).GetTopLeft());
}

void KxReportCtrlLayout::ViewToContent(KxRect& rect, bool bAddScroll, bool bSubtractViewOrigin)
{
    if (rect == KxRect{})
        return;
    if (bAddScroll)
        rect = rect.GetMoved(GetScrollPos());
    if (bSubtractViewOrigin)
        rect = rect.GetMoved(KxPoint{} - GetViewRect(true).GetTopLeft());
}

KxRect KxReportCtrlLayout::ContentToWindow(KxRect rect, bool bSubtractScroll)
{
    ContentToView(rect, bSubtractScroll, true);
    return rect;
}

KxRect KxReportCtrlLayout::ContentToScreen(KxRect rect, bool bSubtractScroll)
{
    KxWnd* pWindow = GetWindow();
    if (!pWindow)
        return {};
    ContentToView(rect, bSubtractScroll, true);
    pWindow->ClientToScreen(rect);
    return rect;
}

int KxReportCtrlLayout::ContentToViewY(int y, bool bSubtractScroll, bool bAddViewOrigin)
{
    return y - (bSubtractScroll ? GetScrollPosY() : 0) + (bAddViewOrigin ? GetViewRect(true).top : 0);
}

KxRect KxReportCtrlLayout::GetItemRect(KxReportCtrlItem* pItem, bool bSubtractScroll, bool bAddViewOrigin,
                                       bool bWithChildren)
{
    if (!pItem)
        return {};
    Relayout(false);
    KxRect rect = pItem->m_rcItem;
    if (bWithChildren && !rect.IsEmpty())
    {
        KxReportCtrlItem* pNext = GetNextVisibleItem(pItem);
        rect.bottom = std::max(rect.bottom, pNext ? pNext->m_rcItem.top : GetScrollPosY() + m_rcView.GetHeight());
    }
    if (m_bFullWidthRows && m_nContentWidth >= 1)
        rect.right = std::max(rect.right, rect.left + m_nContentWidth);
    else if (!rect.IsEmpty() && rect.right >= m_rcView.GetWidth() && CanScrollX())
        rect.right = std::max(rect.right, m_nContentWidth);   // wherever the view is
    ContentToView(rect, bSubtractScroll, bAddViewOrigin);
    return rect;
}

// What the view shows

KxReportRectClass KxReportCtrlLayout::ClassifyRect(const KxRect& rect)
{
    Relayout(false);
    const int nTop = GetScrollPosY();
    if (rect.IsEmpty())
        return KxReportRectClass::Empty;
    if (rect.bottom <= nTop)
        return KxReportRectClass::Above;
    return rect.top >= nTop + m_rcView.GetHeight() ? KxReportRectClass::Below : KxReportRectClass::Visible;
}

bool KxReportCtrlLayout::IsRectVisible(const KxRect& rect, bool bNotAbove, bool bNotBelow)
{
    switch (ClassifyRect(rect))
    {
    case KxReportRectClass::Empty:
        return false;
    case KxReportRectClass::Above:
        return !bNotAbove;
    case KxReportRectClass::Below:
        return !bNotBelow;
    default:
        return true;
    }
}

bool KxReportCtrlLayout::IsItemVisible(KxReportCtrlItem* pItem, bool bNotAbove, bool bNotBelow)
{
    return pItem && IsRectVisible(pItem->m_rcItem, bNotAbove, bNotBelow);
}

// An item that stands in front of all that the view shows, or is the first of that; found without looking at the rows
// above one by one.
KxReportCtrlItem* KxReportCtrlLayout::FindStartOfView()
{
    const int nTop = GetScrollPosY();
    if (GetInternalRoot()->HasRowsOnDemand() && m_nRowHeight > 0)
        return GetRootItem()->GetChild(std::min(nTop / m_nRowHeight, m_nItemCount - 1));
    KxReportCtrlItem* pFound = nullptr;
    for (KxReportCtrlItem* pParent = GetRootItem(); pParent->HasFlag(KXRI_EXPANDED) && pParent->GetChildCount() > 0;
         pParent = pFound)
    {
        const KxPointerArray<KxReportCtrlItem>& children = *pParent->GetChildArray(false, 0);
        const auto pBelow = std::partition_point(children.begin(), children.end(),
                                                 [nTop](KxReportCtrlItem* p) { return p->m_rcItem.top <= nTop; });
        pFound = pBelow == children.begin() ? *pBelow : pBelow[-1];
        while (pFound->GetPrev() && pFound->GetPrev()->m_nRow == pFound->m_nRow)
            pFound = pFound->GetPrev();
        if (ClassifyRect(pFound->m_rcItem) == KxReportRectClass::Visible || pFound->HasFlag(KXRI_HIDDEN))
            break;
    }
    return pFound;
}

KxReportCtrlItem* KxReportCtrlLayout::GetFirstVisibleItem()
{
    return GetNextVisibleItem(nullptr);
}

KxReportCtrlItem* KxReportCtrlLayout::GetNextVisibleItem(KxReportCtrlItem* pItem)
{
    Relayout(false);
    pItem = pItem ? GetNextItem(pItem, false) : FindStartOfView();
    while (pItem)
    {
        const KxReportRectClass place = ClassifyRect(pItem->m_rcItem);
        if (place == KxReportRectClass::Visible)
            return pItem;
        // Below a tile that was expanded come the tiles beside it.
        pItem = place == KxReportRectClass::Below ? GetTileBeside(pItem) : GetNextItem(pItem, false);
    }
    return nullptr;
}

// The next neighbour of an item's ancestors that is not below the view.
KxReportCtrlItem* KxReportCtrlLayout::GetTileBeside(KxReportCtrlItem* pItem)
{
    for (pItem = pItem->m_pParent; pItem; pItem = pItem->m_pParent)
    {
        KxReportCtrlItem* pNext = GetNextInRow(pItem);
        if (pNext && ClassifyRect(pNext->m_rcItem) != KxReportRectClass::Below)
            return pNext;
    }
    return nullptr;
}

int KxReportCtrlLayout::GetFirstVisibleIndex()
{
    return GetItemIndex(GetFirstVisibleItem());
}

int KxReportCtrlLayout::GetPageRowCount()
{
    int nCount = 0;
    int nFirst = 0;
    int nLast = 0;
    GetVisibleRowStats(&nCount, &nFirst, &nLast);
    return std::max(nLast - nFirst, 1);
}

bool KxReportCtrlLayout::GetVisibleRowStats(int* pCount, int* pFirstRow, int* pLastRow)
{
    *pCount = *pLastRow = 0;
    *pFirstRow = INT_MAX;
    for (KxReportCtrlItem* pItem = GetFirstVisibleItem(); pItem; pItem = GetNextVisibleItem(pItem))
    {
        ++*pCount;
        if (pItem->GetChildCount() > 0 && pItem->EnclosesChildren())
            continue;
        *pFirstRow = std::min(*pFirstRow, pItem->m_nRow);
        *pLastRow = std::max(*pLastRow, pItem->m_nRow);
    }
    return true;
}

bool KxReportCtrlLayout::GetVisibleRange(int* pColumns, int* pRows, int* pFirst, int* pLast)
{
    *pColumns = *pRows = *pFirst = *pLast = 0;
    if (GetRowCount() < 1)
        return false;
    KxRect cells{INT_MAX, INT_MAX, 0, 0};   // columns and rows
    *pFirst = *pLast = -1;
    for (KxReportCtrlItem* pItem = GetFirstVisibleItem(); pItem; pItem = GetNextVisibleItem(pItem))
    {
        cells = {std::min(cells.left, pItem->m_nColumn), std::min(cells.top, pItem->m_nRow),
                 std::max(cells.right, pItem->m_nColumn), std::max(cells.bottom, pItem->m_nRow)};
        if (pItem->HasFlag(KXRI_NOSELECT))
            continue;
        *pLast = pItem->m_nIndex;
        if (*pFirst == -1)
            *pFirst = *pLast;
    }
    *pColumns = std::max(cells.right - std::max(cells.left, 0), 1);
    *pRows = std::max(cells.bottom - cells.top, 1);
    return true;
}

int KxReportCtrlLayout::GetRowExtentPercentile(int nSamples, double dFraction)
{
    Relayout(false);
    const int nSkip = m_nItemCount / std::max(nSamples, 1);
    std::vector<int> extents;
    int nCount = 0;
    for (KxReportCtrlItem* p = GetNextShownItem(nullptr); p; p = GetNextShownItem(p))
        if (nCount++ % (nSkip + 1) == 0)
            extents.push_back(p->m_rcItem.left + p->GetPreferredWidth(true));
    if (extents.empty())
        return 0;
    std::sort(extents.begin(), extents.end());
    const int nLast = int(extents.size()) - 1;
    return extents[size_t(std::clamp(int(double(extents.size()) * dFraction), 0, nLast))];
}

// Items by number and place

KxReportCtrlItem* KxReportCtrlLayout::GetItemAt(int nIndex)
{
    // A plain list is its own index. Programs fill one row by row, by number: a layout for each would take ages.
    if (m_nNoSelectCount == 0 && GetRootItem()->GetChildCount() == m_nItemCount)
        return GetRootItem()->GetChild(nIndex);
    Relayout(false);
    KxReportCtrlItem* pItem = nIndex >= 0 && nIndex < m_indexedItems.GetCount() ? m_indexedItems[nIndex] : nullptr;
    ValidateItem(pItem);   // a handler may ask while items are being deleted
    return pItem;
}

int KxReportCtrlLayout::GetItemIndex(KxReportCtrlItem* pItem)
{
    Relayout(false);
    return pItem ? pItem->m_nIndex : -1;
}

KxReportCtrlItem* KxReportCtrlLayout::HitTestItem(const KxPoint& point, int* pCode, bool bSearchAll)
{
    if (pCode)
        *pCode = 0;
    const bool bInView = GetViewRect(true).Contains(point);
    if (!bInView && !bSearchAll)
        return nullptr;
    KxReportCtrlItem* pFound = nullptr;
    int nFoundDepth = -1;
    for (KxReportCtrlItem* pItem = nullptr; (pItem = bInView ? GetNextVisibleItem(pItem) : GetNextShownItem(pItem));)
    {
        if (!pItem->HitTest(point) || GetDepth(pItem) <= nFoundDepth)
            continue;
        pFound = pItem;
        nFoundDepth = GetDepth(pItem);
        if (!pItem->EnclosesChildren())
            break;
    }
    return pFound;
}

void KxReportCtrlLayout::SelectItemsInRect(const KxPoint& a, const KxPoint& b, bool bAdd, int nMode)
{
    Relayout(false);
    const KxRect rect{std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
    KxPointerArray<KxReportCtrlItem> items;
    KxReportCtrlItem* pFirst = nullptr;
    int nRows = INT_MAX;
    if (GetInternalRoot()->HasRowsOnDemand() && m_nRowHeight > 0)
    {
        pFirst = GetRootItem()->GetChild(std::clamp(rect.top / m_nRowHeight, 0, m_nItemCount - 1));
        nRows = rect.GetHeight() / m_nRowHeight + 2;
    }
    for (KxReportCtrlItem* p = GetFirstShownItem(pFirst, true); p && nRows > 0; p = GetNextShownItem(p), nRows--)
        if (GetContentRect(p).Intersects(rect))
            items.Add(p);
    SetSelection(items, bAdd, nMode, true, 0);
}
