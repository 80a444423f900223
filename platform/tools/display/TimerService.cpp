/*
 * Keeps the timers in one list under a lock and calls a receiver whenever FireOne finds a timer
 * due. SetTimer wakes the event queue, so that a wait measured with GetNextDue can be measured
 * anew. The kills take timers off the list first and then wait for a call to that receiver to end,
 * unless they run on the thread that fires.
 */
#include "platform/tools/display/TimerService.h"

#include "interfaces/IKxCmdTargetEvents.h"
#include "platform/tools/display/WakeUp.h"

#include <algorithm>

bool TimerService::SetTimer(IKxCmdTargetEvents* pReceiver, uint32_t nId, uint32_t nMilliseconds, bool bRepeat)
{
    if (!pReceiver)
        return false;
    const std::chrono::milliseconds delay(nMilliseconds);
    // A zero interval marks a timer that fires once, so a repeating one set to 0 ms gets 1 ms.
    const Clock::duration interval = bRepeat ? std::max(delay, std::chrono::milliseconds(1)) : Clock::duration::zero();
    const CTimer timer{pReceiver, nId, Clock::now() + delay, interval};
    {
        std::lock_guard lock(m_lock);
        // The same receiver and id set again replace the old timer, whose time starts over.
        const auto known =
            std::find_if(m_timers.begin(), m_timers.end(),
                         [&](const CTimer& other) { return other.m_pReceiver == pReceiver && other.m_nId == nId; });
        if (known != m_timers.end())
            *known = timer;
        else
            m_timers.push_back(timer);
    }
    WakeEventQueue();
    return true;
}

template <typename T>
bool TimerService::Remove(IKxCmdTargetEvents* pReceiver, T isMeant)
{
    std::unique_lock lock(m_lock);
    // Erased before the wait, which gives up the lock: FireOne could otherwise pick the timer
    // again meanwhile.
    const bool bFound = std::erase_if(m_timers, isMeant) > 0;
    // A receiver that kills its own timer is still running, on this very thread.
    if (m_thread != std::this_thread::get_id())
        m_called.wait(lock, [&]
                      { return std::find(m_apRunning.begin(), m_apRunning.end(), pReceiver) == m_apRunning.end(); });
    return bFound;
}

bool TimerService::KillTimer(IKxCmdTargetEvents* pReceiver, uint32_t nId)
{
    return Remove(pReceiver, [&](const CTimer& timer) { return timer.m_pReceiver == pReceiver && timer.m_nId == nId; });
}

void TimerService::KillAllTimers(IKxCmdTargetEvents* pReceiver)
{
    Remove(pReceiver, [&](const CTimer& timer) { return timer.m_pReceiver == pReceiver; });
}

bool TimerService::FireOne()
{
    std::unique_lock lock(m_lock);
    const auto isEarlier = [](const CTimer& a, const CTimer& b) { return a.m_due < b.m_due; };
    const auto next = std::min_element(m_timers.begin(), m_timers.end(), isEarlier);
    const Clock::time_point now = Clock::now();
    if (next == m_timers.end() || next->m_due > now)
        return false;
    // A copy, since the list may change once the lock is released.
    const CTimer timer = *next;
    // A timer of 100 ms due at 1000 and fired at 1030 is next due at 1100; fired only at 1250, it
    // is due again at 1250.
    if (timer.m_interval == Clock::duration::zero())
        m_timers.erase(next);
    else
        next->m_due = std::max(timer.m_due + timer.m_interval, now);   // what was missed is not made up for
    m_apRunning.push_back(timer.m_pReceiver);
    m_thread = std::this_thread::get_id();
    // The receiver may set or kill timers itself, and this lock cannot be taken twice by one
    // thread.
    lock.unlock();
    timer.m_pReceiver->OnCmdTargetTimer(timer.m_nId);
    lock.lock();
    m_apRunning.pop_back();
    m_called.notify_all();
    return true;
}

TimerService::Clock::time_point TimerService::GetNextDue(Clock::time_point latest)
{
    std::lock_guard lock(m_lock);
    for (const CTimer& timer : m_timers)
        latest = std::min(latest, timer.m_due);
    return latest;
}

void TimerService::Reset()
{
    std::lock_guard lock(m_lock);
    m_timers.clear();
}
