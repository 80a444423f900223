#pragma once

#include "KxCoreLib/system/KxCriticalSection.h"
#include "interfaces/IKxMainThreadMessageManager.h"

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <pthread.h>

// Something that threads wait for. It stays signalled until it is cleared, or, with auto-reset, until one wait has seen
// it.
class KxThreadEvent
{
public:
    explicit KxThreadEvent(bool bAutoReset = false) : m_bAutoReset(bAutoReset) {}

    void Signal();
    void Clear();
    bool IsSignalled() const { return m_bSignalled; }
    bool Wait(uint32_t nMilliseconds);   // whether it was signalled in time; 0xFFFFFFFF waits without limit

private:
    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::atomic<bool> m_bSignalled{false};   // changed under m_mutex
    const bool m_bAutoReset;
};

// The base of every worker thread: a derived class brings the body. The thread is asked to stop and ends by itself; its
// own sleeps end with the request. Any thread may call these, except Stop and the destructor on the thread itself.
//
// A derived class calls Stop(-1) first in its own destructor, since the members that its body uses are gone when this
// one runs. An owner that will not wait without limit calls Delete.
class KxThread : public IKxMainThreadCallback
{
public:
    static constexpr uint32_t FOREVER = 0xFFFFFFFF;

    explicit KxThread(bool bStart = false);   // starts the default body; derived classes start when they are complete
    ~KxThread() override;
    KxThread(const KxThread&) = delete;
    KxThread& operator=(const KxThread&) = delete;

    int OnMainThreadMessage(uint32_t nMessage, int64_t nParameter) override { return OnMessage(nMessage, nParameter); }

    // Priorities: -15 idle, -2, -1, 0 normal, 1, 2, 15 time-critical. A running thread goes on unless bForce is set.
    virtual bool Start(int nPriority = 0, bool bForce = false, bool bFlag = false);
    // Answers with the body's result. A thread that does not end in time (-1: the stop timeout) is given up: it runs on
    // by itself, the answer is false, and the object cannot start again before that thread has ended.
    virtual bool Stop(int nTimeout = -1);
    virtual bool SetStopRequested(bool bStop);
    virtual int FlushMainThreadMessages();
    virtual bool SetPriority(int nLevel);   // of the calling thread
    virtual bool IsRunning() { return m_nHandle != 0; }
    virtual void WaitUntilFinished();
    // On the thread itself without pAbort: waits for a stop request. Otherwise for that, the end of the thread or
    // pAbort, whichever is first.
    virtual void WaitForEvent(uint32_t nMilliseconds, KxThreadEvent* pAbort = nullptr);
    virtual void SleepWithAbort(uint32_t nMilliseconds, KxThreadEvent* pAbort) { WaitForEvent(nMilliseconds, pAbort); }
    virtual void Sleep(uint32_t nMilliseconds) { WaitForEvent(nMilliseconds, nullptr); }
    virtual bool GetResult() { return m_bResult; }
    virtual uint64_t GetHandle() { return m_nHandle; }
    virtual uint64_t GetThreadId() { return m_nHandle; }
    virtual bool IsStopRequested() { return m_bStopRequested; }
    virtual bool GetReservedState() { return false; }
    virtual bool OnStopTimeout() { return true; }   // false: Stop goes on waiting
    virtual int GetStartCount() { return m_nStartCount; }
    virtual void SetStopTimeout(int nMilliseconds) { m_nStopTimeout = nMilliseconds; }   // negative: no limit
    virtual void SetReservedFlag1(bool bFlag) { m_bReserved1 = bFlag; }
    virtual void SetStopPollInterval(int nMilliseconds) { m_nStopPollInterval = nMilliseconds; }
    virtual void SetFlushMessagesOnStop(bool bFlush) { m_bFlushMessagesOnStop = bFlush; }
    virtual void SetReservedFlag2(bool bFlag) { m_bReserved2 = bFlag; }

    // 0 without a message manager. The message reaches OnMessage on the main thread.
    int PostMainThreadMessage(uint32_t nMessage, int64_t nParameter);
    bool UnregisterMainThreadMessages(bool bFlush);

    // Stops the thread and deletes its object, at the latest when the thread has ended.
    static void Delete(KxThread* pThread, int nTimeout);

protected:
    virtual bool Run();   // the body
    virtual int OnMessage(uint32_t /*nMessage*/, int64_t /*nParameter*/) { return 0; }
    virtual bool OnBeforeStart() { return true; }
    virtual bool StartThread(int nPriority, bool bFlag);
    virtual void OnThreadEnd(uint64_t /*nHandle*/) {}
    using ExitFunction = void (*)();
    virtual ExitFunction GetExitFunction();   // what the thread calls last

private:
    static void* ThreadProc(void* pThread);
    bool RunBody();
    void SetEnded(bool bEnded);
    bool WaitForEnd(int nMilliseconds);
    void GiveUp(int nTimeout);

    std::atomic<uint64_t> m_nHandle{0};   // 0: no thread, or one that was given up
    std::atomic<bool> m_bGivenUp{false};
    std::atomic<bool> m_bStopRequested{false};
    KxCriticalSection m_startLock;   // held by Start: two at once make one thread
    KxCriticalSection m_lock;        // held while the thread is made, so that it finds its handle
    KxThreadEvent m_wakeEvent;
    int m_nStopTimeout = -1;
    int m_nStopPollInterval = 20;
    std::atomic<int> m_nStartCount{0};
    std::atomic<bool> m_bResult{false};
    bool m_bReserved1 = false;
    bool m_bFlushMessagesOnStop = true;
    bool m_bReserved2 = false;
    std::atomic<int> m_nPriority{0};

    std::mutex m_endMutex;
    std::condition_variable m_endReached;
    bool m_bEnded = true;          // m_endMutex; a thread touches its object no more once this is set,
    bool m_bDeleteAtEnd = false;   // m_endMutex; unless it has to delete it
};

// Starts a detached thread at that level, or at the ordinary one where the system refuses it.
bool CreateDetachedThread(pthread_t* pHandle, int nPriority, void* (*pFunction)(void*), void* pArgument);
void SetThreadSchedulingAttributes(pthread_attr_t* pAttributes, int nLevel);
