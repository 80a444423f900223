/*
 * Takes messages from any thread and hands them to their callbacks on the main thread, in the
 * order of posting. Post queues a message and wakes the event queue; Flush and DeliverOne go
 * through DeliverNext, which gives up m_lock during the call so that a callback may post or
 * remove. Remove drops what is queued and, from another thread, waits until a running call has
 * ended.
 */
#include "platform/tools/MainThreadMessages.h"

#include "platform/tools/ProcessRecord.h"
#include "platform/tools/display/WakeUp.h"

#include <algorithm>

int MainThreadMessages::Post(IKxMainThreadCallback* pCallback, uint32_t nMessage, int64_t nParameter)
{
    if (!pCallback)
        return 0;
    {
        std::lock_guard lock(m_lock);
        m_aQueue.push_back({pCallback, nMessage, nParameter});
    }
    WakeEventQueue();
    return 1;
}

int MainThreadMessages::Flush(IKxMainThreadCallback* pCallback)
{
    if (!IsMainThread())
        return 0;
    std::unique_lock lock(m_lock);
    // What a callback posts waits for the next call, or a loop could never end.
    const auto nPending =
        std::count_if(m_aQueue.begin(), m_aQueue.end(),
                      [&](const CMessage& message) { return !pCallback || message.m_pCallback == pCallback; });
    int nDelivered = 0;
    // DeliverNext gives false early when a callback has removed messages that were counted.
    while (nDelivered < nPending && DeliverNext(lock, pCallback))
        ++nDelivered;
    return nDelivered;
}

bool MainThreadMessages::DeliverOne()
{
    if (!IsMainThread())
        return false;
    std::unique_lock lock(m_lock);
    return DeliverNext(lock, nullptr);
}

bool MainThreadMessages::DeliverNext(std::unique_lock<std::mutex>& lock, IKxMainThreadCallback* pCallback)
{
    const auto next =
        std::find_if(m_aQueue.begin(), m_aQueue.end(),
                     [&](const CMessage& message) { return !pCallback || message.m_pCallback == pCallback; });
    if (next == m_aQueue.end())
        return false;
    const CMessage message = *next;
    m_aQueue.erase(next);
    // A stack, since a callback may call Flush or DeliverOne itself; the inner call ends first.
    m_apRunning.push_back(message.m_pCallback);
    m_thread = std::this_thread::get_id();
    lock.unlock();
    message.m_pCallback->OnMainThreadMessage(message.m_nMessage, message.m_nParameter);
    lock.lock();
    m_apRunning.pop_back();
    m_called.notify_all();
    return true;
}

void MainThreadMessages::Remove(IKxMainThreadCallback* pCallback)
{
    std::unique_lock lock(m_lock);
    std::erase_if(m_aQueue, [&](const CMessage& message) { return message.m_pCallback == pCallback; });
    // A callback that removes itself is still running, on this very thread.
    if (m_thread == std::this_thread::get_id())
        return;
    // wait releases the lock, which DeliverNext needs to take its entry off m_apRunning.
    m_called.wait(lock,
                  [&] { return std::find(m_apRunning.begin(), m_apRunning.end(), pCallback) == m_apRunning.end(); });
}

// Messages still queued are dropped without a call.
void MainThreadMessages::Reset()
{
    std::lock_guard lock(m_lock);
    m_aQueue.clear();
}
