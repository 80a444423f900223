/*
 * Runs a worker body on a detached pthread, so its end is learned from m_state and not by joining.
 * Start counts the run and creates the thread; ThreadProc runs the body, stores its result and
 * sets the object idle; Stop raises the request and polls for that state. State changes and stop
 * requests also wake the events in m_awaited, so a sleeping body notices them at once. Locks go in
 * one order, m_lock before an event's mutex, so a condition given to KxThreadEvent::Wait must not
 * take m_lock.
 */
#include "KxCoreLib/system/KxThread.h"

#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTimer.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cxxabi.h>
#include <exception>
#include <sched.h>
#include <sys/resource.h>
#include <unistd.h>

void KxThreadEvent::Signal()
{
    std::lock_guard lock(m_mutex);
    m_bSignalled = true;
    m_changed.notify_all();
}

void KxThreadEvent::Clear()
{
    std::lock_guard lock(m_mutex);
    m_bSignalled = false;
}

void KxThreadEvent::Recheck()
{
    // Taking the mutex keeps the wake-up from falling between a waiter's test of isOver and its
    // going to sleep, where it would be lost.
    std::lock_guard lock(m_mutex);
    m_changed.notify_all();
}

bool KxThreadEvent::Wait(uint32_t nMilliseconds, const std::function<bool()>& isOver)
{
    const auto isDone = [&] { return m_bSignalled || (isOver && isOver()); };
    std::unique_lock lock(m_mutex);
    if (nMilliseconds == KxThread::FOREVER)
        m_changed.wait(lock, isDone);
    else
        m_changed.wait_for(lock, std::chrono::milliseconds(nMilliseconds), isDone);
    // Still under the mutex, so no Signal can slip in between reading and resetting. With
    // auto-reset and two waiters, the first to get the mutex clears the flag, and the second finds
    // it false and waits on.
    const bool bSignalled = m_bSignalled;
    if (m_bAutoReset)
        m_bSignalled = false;
    return bSignalled;
}

KxThread::KxThread(bool bStart)
{
    if (bStart)
        KxThread::Start();
}

KxThread::~KxThread()
{
    // Stop(-1) takes its limit from this member; a limit set earlier would let it give up and
    // leave the body using a destroyed object.
    m_nStopTimeout = -1;
    KxThread::Stop(-1);
    UnregisterMainThreadMessages(false);   // also for messages of an object that never started
}

void KxThread::Delete(KxThread* pThread, int nTimeout)
{
    if (!pThread)
        return;
    pThread->Stop(nTimeout);
    {
        // ThreadProc reads the state under the same lock, so just one side deletes the object:
        // this one if the thread has ended, otherwise the thread. The lock must be released before
        // the delete, since it is a member.
        std::lock_guard lock(pThread->m_lock);
        if (pThread->m_state != State::IDLE)
        {
            pThread->SetState(State::ABANDONED);
            return;
        }
    }
    delete pThread;
}

bool KxThread::Start(int nPriority, bool bForce, bool bFlag)
{
    KxCriticalSectionLock lock(&m_startLock);
    m_nPriority = nPriority;
    if (IsRunning() && !bForce)
        return true;
    if (m_state != State::GIVEN_UP)
        Stop(-1);
    // A thread that was given up, now or before, still uses this object.
    if (m_state != State::IDLE)
        return false;
    // Stop raises the request even when the last run had already ended; left set, it would end the
    // default Run at once.
    SetStopRequested(false);
    if (!OnBeforeStart())
        return false;
    m_nStartCount++;   // first: the thread may already bring about its own Stop
    if (StartThread(nPriority, bFlag))
        return true;
    m_nStartCount--;
    return false;
}

bool CreateDetachedThread(pthread_t* pHandle, int nPriority, void* (*pFunction)(void*), void* pArgument)
{
    pthread_attr_t attributes;
    if (pthread_attr_init(&attributes) != 0)
        return false;
    pthread_attr_setdetachstate(&attributes, PTHREAD_CREATE_DETACHED);
    SetThreadSchedulingAttributes(&attributes, nPriority);
    int nError = pthread_create(pHandle, &attributes, pFunction, pArgument);
    // With inherited scheduling the policy and priority set above are ignored, so a refusal of
    // SCHED_RR for level 15, for example, can still end in a thread.
    if (nError != 0)
    {
        pthread_attr_setinheritsched(&attributes, PTHREAD_INHERIT_SCHED);
        nError = pthread_create(pHandle, &attributes, pFunction, pArgument);
    }
    pthread_attr_destroy(&attributes);
    return nError == 0;
}

void CatchExceptions(const wchar_t* pFunction, const std::function<void()>& body)
{
    // The handler for the forced unwinding has to stand before catch (...), which would swallow
    // it; glibc aborts the process when that happens.
    try
    {
        body();
    }
    catch (const abi::__forced_unwind&)
    {
        throw;   // pthread_exit unwinds by it
    }
    catch (const std::exception& exception)
    {
        LogFormat(1, pFunction, L"Ended by an exception: %s", exception.what());
    }
    catch (...)
    {
        LogFormat(1, pFunction, L"Ended by an exception of an unknown type");
    }
}

void KxThread::SetState(State state)
{
    m_state = state;
    m_stateChanged.notify_all();
    for (KxThreadEvent* pEvent : m_awaited)
        pEvent->Recheck();
}

bool KxThread::StartThread(int nPriority, bool /*bFlag*/)
{
    std::unique_lock lock(m_lock);   // the new thread waits for it, so that it finds its state and handle
    pthread_t handle;
    if (CreateDetachedThread(&handle, nPriority, ThreadProc, this))
    {
        m_nHandle = uint64_t(handle);
        SetState(State::RUNNING);
        return true;
    }
    lock.unlock();
    LogFormat(1, L"KxThread::StartThread", L"Error creating thread!");
    return false;
}

void* KxThread::ThreadProc(void* pArgument)
{
    auto* pThread = static_cast<KxThread*>(pArgument);
    std::unique_lock(pThread->m_lock).unlock();
    // Fetched now because the object may be gone by the time it is called.
    const ExitFunction pExit = pThread->GetExitFunction();
    pThread->SetPriority(pThread->m_nPriority);
    bool bResult = false;
    CatchExceptions(L"KxThread::Run", [&] { bResult = pThread->Run(); });
    // Stored before the state turns idle, as Stop reads it right after that. It stays false when
    // the body threw.
    pThread->m_bResult = bResult;
    pThread->OnThreadEnd(uint64_t(pthread_self()));

    bool bDelete;
    {
        std::lock_guard lock(pThread->m_lock);
        // Read before the lock is released, since the owner may destroy the object from then on.
        // An abandoned object turns idle too: the delete below runs the destructor on this very
        // thread, and its Stop would otherwise wait for itself.
        bDelete = pThread->m_state == State::ABANDONED;
        pThread->SetState(State::IDLE);
    }
    if (bDelete)
        delete pThread;
    pExit();
    return nullptr;
}

KxThread::ExitFunction KxThread::GetExitFunction()
{
    return [] { pthread_exit(nullptr); };
}

// Whether that run has ended in time.
bool KxThread::WaitForEnd(int nRun, int nMilliseconds)
{
    std::unique_lock lock(m_lock);
    // A changed count means that another thread has started the next run, so this one is over: a
    // wait for run 3 ends when the count is 4, though the state is running again.
    return m_stateChanged.wait_for(lock, std::chrono::milliseconds(nMilliseconds),
                                   [&] { return m_state == State::IDLE || m_nStartCount != nRun; });
}

void KxThread::GiveUp(int nTimeout)
{
    {
        std::lock_guard lock(m_lock);
        if (m_state != State::RUNNING)
            return;   // given up before, or ended just now
        SetState(State::GIVEN_UP);
    }
    const uint64_t nHandle = m_nHandle;
    LogFormat(1, L"KxThread::Stop", L"Hard killing thread (handle=%x), it exceeded timeout=%d MS", nHandle, nTimeout);
    fprintf(stderr, "Hard killing thread (handle=%lx), it exceeded timeout=%d MS\n", nHandle, nTimeout);
}

bool KxThread::Stop(int nTimeout)
{
    if (m_nStartCount <= 0)
        return true;
    if (nTimeout == -1)
        nTimeout = m_nStopTimeout;
    const int64_t nStart = GetTickCount();
    // Noted before the request: a Start on another thread may withdraw that, but then it is another run.
    const int nRun = m_nStartCount;
    SetStopRequested(true);
    // The limit is looked at only between polls: with a timeout of 50 and the interval of 20, the
    // elapsed times are about 20, 40 and 60, and the third one passes it. From then on
    // OnStopTimeout is asked after each poll until it agrees.
    while (!WaitForEnd(nRun, std::max(m_nStopPollInterval, 1)))
    {
        // The body may wait for an answer that only this thread can give.
        if (m_bFlushMessagesOnStop && IsMainThread())
            FlushMainThreadMessages();
        if (nTimeout < 0 || GetTickCount() - nStart <= nTimeout || !OnStopTimeout())
            continue;
        GiveUp(nTimeout);
        break;
    }
    UnregisterMainThreadMessages(m_bFlushMessagesOnStop);
    // The result is handed out once; a second Stop without a new run answers false.
    return m_bResult.exchange(false);
}

bool KxThread::SetStopRequested(bool bStop)
{
    // Under the lock, a waiter either stands in m_awaited and is woken, or registers later and
    // finds the flag set in its first test.
    std::lock_guard lock(m_lock);
    m_bStopRequested = bStop;
    for (KxThreadEvent* pEvent : m_awaited)
        pEvent->Recheck();
    return true;
}

void KxThread::WaitUntilFinished()
{
    std::unique_lock lock(m_lock);
    m_stateChanged.wait(lock, [this] { return m_state != State::RUNNING; });
}

void KxThread::WaitForEvent(uint32_t nMilliseconds, KxThreadEvent* pAbort)
{
    KxThreadEvent never;
    KxThreadEvent* const pEvent = pAbort ? pAbort : &never;
    std::unique_lock lock(m_lock);
    m_awaited.push_back(pEvent);
    // If it were kept, the lock would block SetStopRequested, which needs it to wake this wait.
    lock.unlock();
    pEvent->Wait(nMilliseconds, [this] { return m_bStopRequested || m_state != State::RUNNING; });
    lock.lock();
    // Two threads may wait for the same event; each removes one entry, so the other's stays.
    m_awaited.erase(std::find(m_awaited.begin(), m_awaited.end(), pEvent));
}

bool KxThread::Run()
{
    while (!IsStopRequested())
        Sleep(100);
    return true;
}

int KxThread::PostMainThreadMessage(uint32_t nMessage, int64_t nParameter)
{
    IKxMainThreadMessageManager* pManager = KxTools::GetMainThreadMessageManager(false);
    return pManager ? pManager->Post(this, nMessage, nParameter) : 0;
}

int KxThread::FlushMainThreadMessages()
{
    IKxMainThreadMessageManager* pManager = KxTools::GetMainThreadMessageManager(false);
    return pManager ? pManager->Flush(this) : 0;
}

bool KxThread::UnregisterMainThreadMessages(bool bFlush)
{
    if (bFlush)
        FlushMainThreadMessages();
    if (IKxMainThreadMessageManager* pManager = KxTools::GetMainThreadMessageManager(false))
        pManager->Remove(this);
    return true;
}

void SetThreadSchedulingAttributes(pthread_attr_t* pAttributes, int nLevel)
{
    pthread_attr_setinheritsched(pAttributes, PTHREAD_EXPLICIT_SCHED);
    // On Linux SCHED_RR takes a priority of at least 1, the other two only 0. The levels from -2
    // to 2 share SCHED_OTHER and differ by the nice value from SetPriority.
    const int nPolicy = nLevel == -15 ? SCHED_BATCH : nLevel == 15 ? SCHED_RR : SCHED_OTHER;
    pthread_attr_setschedpolicy(pAttributes, nPolicy);
    const sched_param parameters{nLevel == 15 ? 1 : 0};
    pthread_attr_setschedparam(pAttributes, &parameters);
}

bool KxThread::SetPriority(int nLevel)
{
    if (nLevel == -15)
    {
        const sched_param parameters{0};
        pthread_setschedparam(pthread_self(), SCHED_BATCH, &parameters);
        return false;
    }
    struct CNice
    {
        int m_nLevel;
        int m_nPrivileged;
        int m_nOrdinary;
    };
    // A lower nice value gets more processor time. Level 1 becomes -10 where the thread may raise
    // itself and 5 where it may not; an unlisted level such as 7 is treated as 0.
    static constexpr CNice TABLE[] = {{-2, 18, 17}, {-1, 10, 15}, {0, 0, 10}, {1, -10, 5}, {2, -17, 2}, {15, -19, 0}};
    const CNice* pNice = std::find_if(std::begin(TABLE), std::end(TABLE),
                                      [nLevel](const CNice& nice) { return nice.m_nLevel == nLevel; });
    if (pNice == std::end(TABLE))
        pNice = &TABLE[2];

    // Whether a thread may be raised only shows when it is tried.
    const id_t nThread = id_t(gettid());
    const int nOld = getpriority(PRIO_PROCESS, nThread);
    const bool bPrivileged = setpriority(PRIO_PROCESS, nThread, -19) == 0;
    if (bPrivileged)
        setpriority(PRIO_PROCESS, nThread, nOld);
    return setpriority(PRIO_PROCESS, nThread, bPrivileged ? pNice->m_nPrivileged : pNice->m_nOrdinary) == 0;
}
