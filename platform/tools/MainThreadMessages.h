#pragma once

#include "interfaces/IKxMainThreadMessageManager.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <vector>

// The queue of the main thread. Whoever runs the main thread's loop calls Flush(nullptr) in it.
class MainThreadMessages final : public IKxMainThreadMessageManager
{
public:
    void Remove(IKxMainThreadCallback* pCallback) override;
    int Post(IKxMainThreadCallback* pCallback, uint32_t nMessage, int64_t nParameter) override;
    int Flush(IKxMainThreadCallback* pCallback) override;

    void Reset();

private:
    struct Message
    {
        IKxMainThreadCallback* m_pCallback;
        uint32_t m_nMessage;
        int64_t m_nParameter;
    };

    std::mutex m_lock;
    std::condition_variable m_called;
    std::deque<Message> m_aQueue;                      // m_lock
    std::vector<IKxMainThreadCallback*> m_apRunning;   // m_lock; several when a callback runs a loop of its own
};
