/*
 * Lends timers of this window to its controls. An entry of m_timers translates between a control
 * with its own timer id and an id of this window from 6000 to 6999, so two controls may use the
 * same id. SetControlTimer makes the entry, OnTimer passes the tick on under the control's id, and
 * a control that changes its parent takes its timers along.
 */
#include "KxCoreLib/UI/KxCompositeWnd.h"

#include <memory>

namespace
{
// The timers of this window that belong to its controls.
constexpr uint32_t FIRST_CONTROL_TIMER = 6000;
constexpr uint32_t LAST_CONTROL_TIMER = 6999;
}   // namespace

int KxCompositeWnd::FindTimer(const KxWnd* pControl, uint32_t nControlId) const
{
    for (int n = 0; n < m_timers.GetCount(); n++)
        if (m_timers[n]->m_control.Get() == pControl && m_timers[n]->m_nControlId == nControlId)
            return n;
    return -1;
}

int KxCompositeWnd::FindTimer(uint32_t nTimerId) const
{
    for (int n = 0; n < m_timers.GetCount(); n++)
        if (m_timers[n]->m_nTimerId == nTimerId)
            return n;
    return -1;
}

int64_t KxCompositeWnd::OnTimer(uint32_t nId)
{
    // Ids outside the range are not lent out and belong to the base class.
    if (nId < FIRST_CONTROL_TIMER || nId > LAST_CONTROL_TIMER)
        return KxLayoutWnd::OnTimer(nId);
    const int nIndex = FindTimer(nId);
    const KxWndPtr control = nIndex >= 0 ? m_timers[nIndex]->m_control : KxWndPtr();
    if (control)
        return control->OnTimer(m_timers[nIndex]->m_nControlId);
    KillTimer(nId);   // its control is gone
    m_timers.RemoveAt(nIndex);
    return 0;
}

bool KxCompositeWnd::SetControlTimer(KxWnd* pControl, uint32_t nId, uint32_t nMilliseconds)
{
    // A timer that is already running keeps its window id and is set again with the new interval.
    const int nIndex = FindTimer(pControl, nId);
    if (nIndex >= 0)
        return SetTimer(m_timers[nIndex]->m_nTimerId, nMilliseconds);

    uint32_t nTimerId = FIRST_CONTROL_TIMER;
    // Takes the lowest free id: with 6000 and 6002 in use it is 6001. When all 1000 are taken, no
    // entry is made.
    while (nTimerId <= LAST_CONTROL_TIMER && FindTimer(nTimerId) >= 0)
        nTimerId++;
    if (nTimerId > LAST_CONTROL_TIMER)
        return false;
    auto* pTimer = new CControlTimer;
    pTimer->m_control = pControl;
    pTimer->m_nTimerId = nTimerId;
    pTimer->m_nControlId = nId;
    pTimer->m_nElapse = nMilliseconds;
    m_timers.Add(pTimer);
    return SetTimer(nTimerId, nMilliseconds);
}

bool KxCompositeWnd::KillControlTimer(KxWnd* pControl, uint32_t nId)
{
    const int nIndex = FindTimer(pControl, nId);
    if (nIndex < 0)
        return false;
    KillTimer(m_timers[nIndex]->m_nTimerId);
    m_timers.RemoveAt(nIndex);
    return true;
}

void KxCompositeWnd::KillControlTimers(const KxWnd* pControl)
{
    for (int n = m_timers.GetCount() - 1; n >= 0; n--)
        if (m_timers[n]->m_control.Get() == pControl)
        {
            KillTimer(m_timers[n]->m_nTimerId);
            m_timers.RemoveAt(n);
        }
}

void KxCompositeWnd::OnControlParentChanged(KxWnd* pControl, const KxWndPtr& newParent)
{
    if (!newParent || newParent == this)
        return;
    // Starts them at the new parent first, since KillControlTimers removes the entries this loop
    // reads.
    for (const CControlTimer* pTimer : m_timers)
        if (pTimer->m_control.Get() == pControl)
            newParent->SetControlTimer(pControl, pTimer->m_nControlId, pTimer->m_nElapse);
    KillControlTimers(pControl);
}
