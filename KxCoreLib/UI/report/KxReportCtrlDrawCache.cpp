/*
 * Keeps a draw item for each row in view and reuses it when rows scroll. m_drawItems maps rows to
 * draw items; those whose row has gone wait in m_freeDrawItems until UpdateDrawItemCache gives
 * them to newcomers, and the factory creates one when that list is empty. The map is filled once
 * the cache is enabled and a factory is set, in either order. AnimateDrawItems reaches the items
 * in the map, not the free ones.
 */
#include "KxCoreLib/UI/report/KxReportCtrlDraw.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"

#include <algorithm>
#include <utility>

static constexpr uint32_t ANIMATION_INTERVAL = 50;   // ms
// Caps one animation step: after a stall of 5000 ms the draw items advance by 1000 ms.
static constexpr double MAX_STEP = 1000;             // ms

void KxReportCtrlDraw::EnableDrawItemCache(bool bEnable)
{
    m_bDrawItemCache = bEnable;
    if (bEnable)
    {
        SetTimer(TIMER_DRAW_ITEMS, ANIMATION_INTERVAL);
        return;
    }
    KillTimer(TIMER_DRAW_ITEMS);
    ClearDrawItemCache();
}

bool KxReportCtrlDraw::SetDrawItemFactory(KxReportCtrlDrawItemFactory* pFactory, bool bOwned)
{
    // Draw items of the previous factory go first, so that none of them is handed to a row under
    // the new one.
    ClearDrawItemCache();
    m_pDrawItemFactory.Set(pFactory, bOwned ? KxOwnedPtr<KxReportCtrlDrawItemFactory>::OWNED : 0);
    return pFactory != nullptr;
}

void KxReportCtrlDraw::ClearDrawItemCache()
{
    m_drawItems.RemoveAll();
    m_freeDrawItems.clear();
    if (m_bDrawItemCache)
        m_ptLastScroll = {-1, -1};
}

void KxReportCtrlDraw::ResetDrawItems()
{
    for (auto& node : m_drawItems)
        node.m_value->Reset(true);
}

KxReportCtrlDrawItem* KxReportCtrlDraw::GetCachedDrawItem(KxReportCtrlItem* pItem)
{
    const auto* pNode = m_bDrawItemCache && pItem ? m_drawItems.Lookup(pItem) : nullptr;
    return pNode ? pNode->m_value : nullptr;
}

KxReportCtrlDrawItem* KxReportCtrlDraw::GetDrawItemAt(const KxPoint& point)
{
    return m_bDrawItemCache ? GetCachedDrawItem(ItemFromPoint(point)) : nullptr;
}

// Hands the draw items of rows that left the view to those that came.
void KxReportCtrlDraw::UpdateDrawItemCache()
{
    if (!m_bDrawItemCache || !m_pDrawItemFactory)
        return;
    m_pDrawItemFactory->BeginUpdate();
    int nColumns = 0;
    int nRows = 0;
    int nFirst = 0;
    int nLast = 0;
    if (!GetVisibleRange(&nColumns, &nRows, &nFirst, &nLast))
        return;
    KxPointerArray<KxReportCtrlItem> gone;
    for (auto& node : m_drawItems)
    {
        KxReportCtrlItem* pItem = node.m_key;
        if (ValidateItem(pItem) && pItem->m_nIndex >= nFirst && pItem->m_nIndex <= nLast)
            continue;
        // The map owns its values, so the pointer is taken out of the node; RemoveKey would
        // otherwise delete a draw item that is to be reused. The keys are removed after the loop,
        // so the map does not change while it is iterated.
        m_freeDrawItems.emplace_back(std::exchange(node.m_value, nullptr));
        gone.Add(node.m_key);
    }
    for (KxReportCtrlItem* pItem : gone)
        m_drawItems.RemoveKey(pItem);
    for (int n = std::max(nFirst, 0); n <= nLast; n++)
    {
        KxReportCtrlItem* pItem = GetItemAt(n);
        if (!pItem || m_drawItems.Contains(pItem))
            continue;
        if (m_freeDrawItems.empty())
            m_freeDrawItems.emplace_back(m_pDrawItemFactory->CreateDrawItem());
        m_drawItems.SetAt(pItem, m_freeDrawItems.front().release());
        m_freeDrawItems.erase(m_freeDrawItems.begin());
    }
}

void KxReportCtrlDraw::AnimateDrawItems()
{
    const double dElapsed = std::min(m_timerDrawItems.GetElapsedMs(true), MAX_STEP);
    const KxPoint pointer = GetCursorClientPos(this);
    const bool bOver = GetClientRect().Contains(pointer);
    for (auto& node : m_drawItems)
        node.m_value->Animate(dElapsed, pointer, bOver);
}
