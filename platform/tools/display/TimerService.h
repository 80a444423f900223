#pragma once

#include "interfaces/IKxDisplayService.h"

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

// Timers, which the event queue fires. Once a timer was killed, its receiver is not called for it any more, also when
// it was about to be.
class TimerService final : public IKxTimerService
{
public:
    using Clock = std::chrono::steady_clock;

    bool SetTimer(IKxCmdTargetEvents* pReceiver, uint32_t nId, uint32_t nMilliseconds, bool bRepeat) override;
    bool KillTimer(IKxCmdTargetEvents* pReceiver, uint32_t nId) override;
    void KillAllTimers(IKxCmdTargetEvents* pReceiver) override;
    void OnPainted() override {}   // timers and paints take turns anyway

    bool FireOne();   // false when none is due
    Clock::time_point GetNextDue(Clock::time_point latest);
    void Reset();

private:
    struct CTimer
    {
        IKxCmdTargetEvents* m_pReceiver;
        uint32_t m_nId;
        Clock::time_point m_due;
        Clock::duration m_interval;   // zero: fires once
    };

    template <typename T>
    bool Remove(IKxCmdTargetEvents* pReceiver, T isMeant);

    std::mutex m_lock;
    std::condition_variable m_called;
    std::vector<CTimer> m_timers;                   // m_lock
    std::thread::id m_thread;                       // m_lock; that called a receiver last
    std::vector<IKxCmdTargetEvents*> m_apRunning;   // m_lock; several when a receiver runs a loop of its own
};
