#pragma once

#include "KxCoreLib/system/KxCriticalSection.h"
#include "interfaces/IKxMainThreadMessageManager.h"

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <mutex>
#include <pthread.h>
#include <vector>

// Something that threads wait for. It stays signalled until it is cleared, or, with auto-reset, until one wait has seen
// it.
class KxThreadEvent
{
public:
    explicit KxThreadEvent(bool bAutoReset = false) : m_bAutoReset(bAutoReset) {}

    void Signal();
    void Clear();
    bool IsSignalled() const { return m_bSignalled; }
    // Whether it was signalled in time; 0xFFFFFFFF waits without limit. The wait also ends when isOver answers true,
    // which is asked again at each Recheck.
    bool Wait(uint32_t nMilliseconds, const std::function<bool()>& isOver = nullptr);
    void Recheck();

private:
    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::atomic<bool> m_bSignalled{false};   // changed under m_mutex
    const bool m_bAutoReset;
};

// The base of every worker thread: a derived class brings the body. The thread is asked to stop and ends by itself; its
// own sleeps end with the request. One object has one thread at a time and stands in one of these states:
//
//   idle       No thread uses the object: before a start and after the body's end. Start, Stop (takes the result of the
//              last run) and the destructor may be called.
//   running    The body is at work. Start leaves it alone, or ends it and makes a new one when forced. After a request
//              to stop it is still running, and IsStopRequested tells the body.
//   given up   Stop did not wait longer. The body still uses the object, so that Start answers false and the destructor
//              waits; Delete does not.
//   abandoned  Delete has taken the object from its owner, who must not touch it again. It goes with its thread.
//
// Any thread may call these, except that Stop, a forced Start and the destructor would wait for ever on the thread
// itself. A derived class calls Stop(-1) first in its own destructor, since the members that its body uses are gone
// when this one runs. An owner that will not wait without limit calls Delete.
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
    virtual bool IsRunning() { return m_state == State::RUNNING; }
    virtual void WaitUntilFinished();
    // Until a request to stop, the end of the thread, pAbort or the time, whichever is first.
    virtual void WaitForEvent(uint32_t nMilliseconds, KxThreadEvent* pAbort = nullptr);
    virtual void SleepWithAbort(uint32_t nMilliseconds, KxThreadEvent* pAbort) { WaitForEvent(nMilliseconds, pAbort); }
    virtual void Sleep(uint32_t nMilliseconds) { WaitForEvent(nMilliseconds, nullptr); }
    virtual bool GetResult() { return m_bResult; }
    virtual uint64_t GetHandle() { return IsRunning() ? m_nHandle.load() : 0; }
    virtual uint64_t GetThreadId() { return GetHandle(); }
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
    enum class State : uint8_t
    {
        IDLE,
        RUNNING,
        GIVEN_UP,
        ABANDONED,
    };
    static void* ThreadProc(void* pThread);
    bool WaitForEnd(int nRun, int nMilliseconds);
    void SetState(State state);   // m_lock is held
    void GiveUp(int nTimeout);

    std::atomic<State> m_state{State::IDLE};   // changed under m_lock; once it is idle, the thread touches nothing more
    std::atomic<bool> m_bStopRequested{false};
    std::atomic<uint64_t> m_nHandle{0};   // of the last run
    KxCriticalSection m_startLock;        // held by Start: two at once make one thread
    std::mutex m_lock;
    std::condition_variable m_stateChanged;
    std::vector<KxThreadEvent*> m_awaited;   // m_lock; what WaitForEvent waits for now
    int m_nStopTimeout = -1;
    int m_nStopPollInterval = 20;
    std::atomic<int> m_nStartCount{0};
    std::atomic<bool> m_bResult{false};
    bool m_bReserved1 = false;
    bool m_bFlushMessagesOnStop = true;
    bool m_bReserved2 = false;
    std::atomic<int> m_nPriority{0};
};

// Calls what must not end the host's process. An exception of any type is logged under the function's name.
void CatchExceptions(const wchar_t* pFunction, const std::function<void()>& body);
// Starts a detached thread at that level, or at the ordinary one where the system refuses it.
bool CreateDetachedThread(pthread_t* pHandle, int nPriority, void* (*pFunction)(void*), void* pArgument);
void SetThreadSchedulingAttributes(pthread_attr_t* pAttributes, int nLevel);
