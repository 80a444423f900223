#include "KxCoreLib/system/KxThread.h"

#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTimer.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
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

bool KxThreadEvent::Wait(uint32_t nMilliseconds)
{
    const auto isSignalled = [this] { return m_bSignalled.load(); };
    std::unique_lock lock(m_mutex);
    if (nMilliseconds == KxThread::FOREVER)
        m_changed.wait(lock, isSignalled);
    else
        m_changed.wait_for(lock, std::chrono::milliseconds(nMilliseconds), isSignalled);
    const bool bSignalled = m_bSignalled;
    if (m_bAutoReset)
        m_bSignalled = false;
    return bSignalled;
}

KxThread::KxThread(bool bStart)
{
    if (bStart)
        KxThread::Start(0, false, false);
}

KxThread::~KxThread()
{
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
        std::lock_guard lock(pThread->m_endMutex);
        pThread->m_bDeleteAtEnd = !pThread->m_bEnded;
        if (pThread->m_bDeleteAtEnd)
            return;
    }
    delete pThread;
}

bool KxThread::Start(int nPriority, bool bForce, bool bFlag)
{
    KxCriticalSectionLock lock(&m_startLock);
    m_nPriority = nPriority;
    if (IsRunning() && !bForce)
        return true;
    if (!m_bGivenUp)
        Stop(-1);
    // A thread that was given up, now or before, still uses this object.
    if (!WaitForEnd(0))
        return false;
    m_bGivenUp = false;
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
    if (nError != 0)
    {
        pthread_attr_setinheritsched(&attributes, PTHREAD_INHERIT_SCHED);
        nError = pthread_create(pHandle, &attributes, pFunction, pArgument);
    }
    pthread_attr_destroy(&attributes);
    return nError == 0;
}

void KxThread::SetEnded(bool bEnded)
{
    std::lock_guard lock(m_endMutex);
    m_bEnded = bEnded;
}

bool KxThread::StartThread(int nPriority, bool /*bFlag*/)
{
    KxCriticalSectionLock lock(&m_lock);
    SetEnded(false);
    pthread_t handle;
    const bool bStarted = CreateDetachedThread(&handle, nPriority, ThreadProc, this);
    if (bStarted)
        m_nHandle = uint64_t(handle);
    else
    {
        SetEnded(true);
        LogFormat(1, L"KxThread::StartThread", L"Error creating thread!");
    }
    return bStarted;
}

void* KxThread::ThreadProc(void* pArgument)
{
    auto* pThread = static_cast<KxThread*>(pArgument);
    uint64_t nHandle;
    {
        KxCriticalSectionLock lock(&pThread->m_lock);
        nHandle = pThread->m_nHandle;
    }
    const ExitFunction pExit = pThread->GetExitFunction();
    pThread->SetPriority(pThread->m_nPriority);
    pThread->m_bResult = pThread->RunBody();
    pThread->OnThreadEnd(nHandle);
    pThread->m_nHandle = 0;

    bool bDelete;
    {
        std::lock_guard lock(pThread->m_endMutex);
        pThread->m_bEnded = true;
        bDelete = pThread->m_bDeleteAtEnd;
        pThread->m_endReached.notify_all();
    }
    if (bDelete)
        delete pThread;
    pExit();
    return nullptr;
}

// An exception must not end the host's process; the one by which pthread_exit unwinds is none of these.
bool KxThread::RunBody()
{
    try
    {
        return Run();
    }
    catch (const std::exception& exception)
    {
        LogFormat(1, L"KxThread::Run", L"Thread ended by an exception: %s", exception.what());
        return false;
    }
}

KxThread::ExitFunction KxThread::GetExitFunction()
{
    return [] { pthread_exit(nullptr); };
}

bool KxThread::WaitForEnd(int nMilliseconds)
{
    std::unique_lock lock(m_endMutex);
    return m_endReached.wait_for(lock, std::chrono::milliseconds(nMilliseconds), [this] { return m_bEnded; });
}

void KxThread::GiveUp(int nTimeout)
{
    m_bGivenUp = true;
    const uint64_t nHandle = m_nHandle.exchange(0);
    if (!nHandle)
        return;   // given up before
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
    const auto hasEnded = [this]
    {
        SetStopRequested(true);   // each time: a Start on another thread withdraws it
        return WaitForEnd(std::max(m_nStopPollInterval, 1));
    };
    while (!hasEnded())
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
    return m_bResult.exchange(false);
}

bool KxThread::SetStopRequested(bool bStop)
{
    m_bStopRequested = bStop;
    if (bStop)
        m_wakeEvent.Signal();
    else
        m_wakeEvent.Clear();
    return true;
}

void KxThread::WaitUntilFinished()
{
    while (IsRunning())
        ::Sleep(10);
}

void KxThread::WaitForEvent(uint32_t nMilliseconds, KxThreadEvent* pAbort)
{
    if (!IsRunning())
        return;
    if (!pAbort && GetCurrentThreadId() == GetThreadId())
    {
        m_wakeEvent.Wait(nMilliseconds);
        return;
    }
    const bool bLimited = int32_t(nMilliseconds) >= 0;
    KxTimer timer;
    while (IsRunning() && !IsStopRequested() && !(pAbort && pAbort->IsSignalled()) &&
           !(bLimited && timer.GetElapsedMs() >= nMilliseconds))
        ::Sleep(10);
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
    struct Nice
    {
        int m_nLevel;
        int m_nPrivileged;
        int m_nOrdinary;
    };
    static constexpr Nice TABLE[] = {{-2, 18, 17}, {-1, 10, 15}, {0, 0, 10}, {1, -10, 5}, {2, -17, 2}, {15, -19, 0}};
    const Nice* pNice = std::find_if(std::begin(TABLE), std::end(TABLE),
                                     [nLevel](const Nice& nice) { return nice.m_nLevel == nLevel; });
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
