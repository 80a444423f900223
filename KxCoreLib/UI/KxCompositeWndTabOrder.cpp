#include "KxCoreLib/UI/KxCompositeWnd.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/text/KxQSort.h"

namespace
{

struct CPlaceOnScreen : IKxQSortCompare<KxCompositeWnd::CControl*>
{
    int Compare(KxCompositeWnd::CControl* const* a, KxCompositeWnd::CControl* const* b) override
    {
        const KxRect first = GetRect(**a);
        const KxRect second = GetRect(**b);
        const int nDifference = first.top != second.top ? first.top - second.top : first.left - second.left;
        return (nDifference > 0) - (nDifference < 0);
    }

    static KxRect GetRect(const KxCompositeWnd::CControl& control)
    {
        return control.m_window ? control.m_window->GetRectInParent() : KxRect{};
    }
};

struct CTabIndex : IKxQSortCompare<KxCompositeWnd::CControl*>
{
    int Compare(KxCompositeWnd::CControl* const* a, KxCompositeWnd::CControl* const* b) override
    {
        return ((*a)->m_nTabIndex > (*b)->m_nTabIndex) - ((*a)->m_nTabIndex < (*b)->m_nTabIndex);
    }
};
}   // namespace

template <class COMPARE>
static void SortControls(KxPointerArray<KxCompositeWnd::CControl>& controls)
{
    COMPARE compare;
    KxQSort<KxCompositeWnd::CControl*>(&compare).Sort(controls.GetData(), controls.GetCount());
}

static void NumberTabOrder(const KxPointerArray<KxCompositeWnd::CControl>& order)
{
    for (int n = 0; n < order.GetCount(); n++)
        order[n]->m_nTabIndex = n;
}

static int FindFocusedStop(const KxTypedWndPtrArray<KxWnd>& stops, const KxWndPtr& focus)
{
    for (int n = 0; n < stops.GetCount(); n++)
        if (*stops[n] == focus)
            return n;
    for (int n = 0; n < stops.GetCount(); n++)
        if (stops[n]->IsValid() && (*stops[n])->HasFocusInside())
            return n;
    return -1;
}

void KxCompositeWnd::GetTabOrder(KxPointerArray<CControl>& order) const
{
    order.RemoveAll();
    for (CControl* pControl : m_controls)
        order.Add(pControl);
    SortControls<CTabIndex>(order);
}

void KxCompositeWnd::SetTabOrderFromScreenPosition()
{
    KxPointerArray<CControl> order;
    GetTabOrder(order);
    SortControls<CPlaceOnScreen>(order);
    NumberTabOrder(order);
    for (const CControl* pControl : m_controls)
        if (pControl->m_window && pControl->m_window->IsKindOf("KxCompositeWnd"))
            static_cast<KxCompositeWnd*>(pControl->m_window.Get())->SetTabOrderFromScreenPosition();
}

void KxCompositeWnd::MoveInTabOrder(const KxWndPtr& control, const KxWndPtr& after)
{
    const int nControl = FindControl(control);
    if (nControl < 0)
        return;
    KxPointerArray<CControl> order;
    GetTabOrder(order);
    NumberTabOrder(order);   // those that were removed have left gaps
    CControl* pMoved = m_controls[nControl];
    const int nFrom = pMoved->m_nTabIndex;
    const int nAfter = FindControl(after);
    const int nTo = nAfter < 0 ? 0 : m_controls[nAfter]->m_nTabIndex + 1;
    order.RemoveAt(nFrom);
    order.InsertAt(nTo > nFrom ? nTo - 1 : nTo, pMoved);
    NumberTabOrder(order);
}

static void AddTabStops(KxWnd* pWindow, KxTypedWndPtrArray<KxWnd>& stops)
{
    if (!pWindow)
        return;
    // Nobody can see or click what lies in a hidden or disabled window.
    const bool bOpen = pWindow->IsEnabledAndVisible(HIT_ANY, false);
    // Tab also goes on from where the keyboard is when that was disabled meanwhile, as a button may be by its click.
    if (pWindow->IsTabStop() || pWindow->IsFocused() || (!bOpen && pWindow->HasFocusInside()))
        stops.Add(new KxTypedWndPtr<KxWnd>(pWindow));
    if (bOpen && pWindow->IsKindOf("KxCompositeWnd"))
        static_cast<KxCompositeWnd*>(pWindow)->GetTabStops(stops);
}

void KxCompositeWnd::GetTabStops(KxTypedWndPtrArray<KxWnd>& stops)
{
    KxPointerArray<CControl> order;
    GetTabOrder(order);
    for (const CControl* pControl : order)
        AddTabStops(pControl->m_window.Get(), stops);
}

// The first of the controls that a layout has brought back gets the keyboard. When none of them takes it, nobody does:
// whoever types on would press another button with the first space.
void KxCompositeWnd::FocusWhatAppeared()
{
    KxPointerArray<CControl> order;
    GetTabOrder(order);
    KxTypedWndPtrArray<KxWnd> stops;
    bool bAppeared = false;
    for (const CControl* pControl : order)
    {
        if (!pControl->m_bWasHidden || !pControl->m_window || !pControl->m_window->IsVisible())
            continue;
        bAppeared = true;
        AddTabStops(pControl->m_window.Get(), stops);
    }
    if (!stops.IsEmpty())
        (*stops[0])->SetFocus();
    else if (bAppeared)
        SetFocus();
}

void KxCompositeWnd::LeaveFocus()
{
    const KxWndPtr native = GetNativeParent(false);
    KxTypedWndPtrArray<KxWnd> stops;
    if (native && native->IsKindOf("KxCompositeWnd"))
        static_cast<KxCompositeWnd*>(native.Get())->GetTabStops(stops);
    const int nCurrent = FindFocusedStop(stops, ::GetFocusWindow(true));
    const int nAhead = stops.GetCount() - nCurrent;
    for (int n = 0; nCurrent >= 0 && n < stops.GetCount(); n++)   // what was taken out has no neighbours
    {
        // Behind the last one comes the nearest before it that is no button: whoever still holds a key down would press
        // OK.
        const KxTypedWndPtr<KxWnd>& stop = *stops[n < nAhead ? nCurrent + n : stops.GetCount() - 1 - n];
        if (stop->IsTabStop() && (n < nAhead || !stop->IsKindOf("KxButton")))
            return stop->SetFocus();
    }
    if (const KxWndPtr parent = GetParent())
        parent->SetFocus();
}

bool KxCompositeWnd::NavigateTabOrder(uint32_t nKey, bool bShift)
{
    // The key came through the parent, which has moved the focus already.
    const KxWndPtr parent = GetParent();
    if ((GetStyle() & STYLE_CHILD) != 0 && parent && parent->IsKindOf("KxCompositeWnd") &&
        static_cast<KxCompositeWnd*>(parent.Get())->m_bTabNavigation)
        return false;
    const KxWndPtr focus = ::GetFocusWindow(true);
    if (!focus.IsWindow() || focus->GetWantsSpecialKey(nKey))
        return false;

    KxTypedWndPtrArray<KxWnd> stops;
    GetTabStops(stops);
    const int nCount = stops.GetCount();
    if (nCount == 0)
        return false;
    const int nCurrent = FindFocusedStop(stops, focus);
    const bool bBack = nKey == KEY_LEFT || (nKey == KEY_TAB && bShift);
    const int nNext = (nCurrent + (bBack ? 2 * nCount - 1 : 1)) % nCount;
    if (nNext == nCurrent || !stops[nNext]->IsValid())
        return false;
    (*stops[nNext])->SetFocus();
    return true;
}
