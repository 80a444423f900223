#pragma once

#include "interfaces/IKxMainThreadMessageManager.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

// The queue of the main thread. The event queue of the display delivers it; a program without windows calls
// Flush(nullptr) in the main thread's loop.
class MainThreadMessages final : public IKxMainThreadMessageManager
{
public:
    void Remove(IKxMainThreadCallback* pCallback) override;
    int Post(IKxMainThreadCallback* pCallback, uint32_t nMessage, int64_t nParameter) override;
    int Flush(IKxMainThreadCallback* pCallback) override;

    bool DeliverOne();   // false when nothing waits, or on another thread
    void Reset();

private:
    struct CMessage
    {
        IKxMainThreadCallback* m_pCallback;
        uint32_t m_nMessage;
        int64_t m_nParameter;
    };

    // The lock is held before and after, but not during the call. Null is for everybody's.
    bool DeliverNext(std::unique_lock<std::mutex>& lock, IKxMainThreadCallback* pCallback);

    std::mutex m_lock;
    std::condition_variable m_called;
    std::deque<CMessage> m_aQueue;                     // m_lock
    std::thread::id m_thread;                          // m_lock; that called a callback last
    std::vector<IKxMainThreadCallback*> m_apRunning;   // m_lock; several when a callback runs a loop of its own
};
