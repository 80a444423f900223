/*
 * Spreads the indices of a range over several threads, the caller being one of them. Process hands
 * the range to KxIndexRange, starts or wakes the helpers and joins in; each thread takes the next
 * free index until none is left, then signs off, and the caller waits until the count of working
 * threads is zero. CThreadParallelizer makes threads for each call, while CThreadParallelizer2
 * keeps its own until it is destroyed. Begin must come before any helper can reach the range.
 */
#include "KxCoreLib/system/CThreadParallelizer.h"

#include "KxCoreLib/system/KxLog.h"

#include <algorithm>
#include <memory>
#include <sys/resource.h>
#include <unistd.h>

void KxIndexRange::Begin(IThreadParallelizerWorker* pWorker, int nFirst, int nLast, int nThreads)
{
    m_pWorker = pWorker;
    m_nNext = nFirst;
    m_nLast = nLast;
    std::lock_guard lock(m_mutex);
    m_nWorking = nThreads;
}

// Each thread draws one number too many: indices 0 to 9 and four threads leave the counter at 14.
// It has 64 bits so that a last index of INT_MAX cannot make it wrap.
bool KxIndexRange::GetNextIndex(int& nIndex)
{
    const int64_t nNext = m_nNext.fetch_add(1, std::memory_order_relaxed);
    nIndex = int(nNext);
    return nNext <= m_nLast;
}

// An index that fails stops no other: other threads may be at work on what the caller owns.
static void ProcessIndex(IThreadParallelizerWorker* pWorker, int nIndex, int nThread)
{
    CatchExceptions(L"CThreadParallelizer::Process", [&] { pWorker->Process(nIndex, nThread); });
}

void KxIndexRange::WorkerLoop(int nThread)
{
    for (int nIndex; GetNextIndex(nIndex);)
        ProcessIndex(m_pWorker, nIndex, nThread);
    Leave();
}

void KxIndexRange::Leave()
{
    // Decided under the lock: whoever waits may destroy this object as soon as the last one lets go of it.
    std::lock_guard lock(m_mutex);
    if (--m_nWorking == 0)
        m_done.notify_all();
}

void KxIndexRange::WaitUntilDone()
{
    std::unique_lock lock(m_mutex);
    m_done.wait(lock, [this] { return m_nWorking == 0; });
}

// Idle and time-critical threads have a scheduling policy in place of a nice value.
static void SetThreadNice(int nPriority)
{
    if (nPriority == -15 || nPriority == 15)
        return;
    static constexpr int NICE[] = {19, 10, 0, -10, -19};
    // Priority -2 gives 19, 0 gives 0 and 2 gives -19; a value outside the table gives 10.
    const int nNice = nPriority >= -2 && nPriority <= 2 ? NICE[nPriority + 2] : 10;
    setpriority(PRIO_PROCESS, id_t(gettid()), nNice);
}

CThreadParallelizer::CThreadParallelizer(int nThreads, bool /*bFlag*/) : m_nThreads(std::max(nThreads, 1)) {}

void CThreadParallelizer::ProcessOnCallingThread(IThreadParallelizerWorker* pWorker, int nFirst, int nLast)
{
    for (int64_t nIndex = nFirst; nIndex <= nLast; nIndex++)
        ProcessIndex(pWorker, int(nIndex), 0);
}

void* CThreadParallelizer::ThreadProc(void* pThread)
{
    const CThread thread = *static_cast<const CThread*>(pThread);
    SetThreadNice(thread.m_pOwner->m_nPriority);
    thread.m_pOwner->m_range.WorkerLoop(thread.m_nThread);
    return nullptr;
}

void CThreadParallelizer::Process(IThreadParallelizerWorker* pWorker, int nFirst, int nLast, int nPriority)
{
    // Indices 3 to 5 with eight threads allowed give three: two helpers and the caller. An empty
    // range gives zero or less and ends in the plain loop below, which then does nothing.
    const int nThreads = int(std::min<int64_t>(int64_t(nLast) - nFirst + 1, m_nThreads));
    if (nThreads <= 1)
    {
        ProcessOnCallingThread(pWorker, nFirst, nLast);
        return;
    }
    m_nPriority = nPriority;
    m_range.Begin(pWorker, nFirst, nLast, nThreads);
    const auto pThreads = std::make_unique<CThread[]>(size_t(nThreads) - 1);
    for (int i = 0; i < nThreads - 1; i++)
    {
        CThread& thread = pThreads[size_t(i)];
        thread = {this, i};
        pthread_t handle;
        if (CreateDetachedThread(&handle, nPriority, ThreadProc, &thread))
            continue;
        LogFormat(1, L"CThreadParallelizer::Process", L"Error creating thread!");
        // A thread that never started cannot sign off, so the caller does it; otherwise
        // WaitUntilDone would not return. Its share falls to the others.
        m_range.Leave();
    }
    m_range.WorkerLoop(nThreads - 1);
    m_range.WaitUntilDone();
}

CThreadParallelizer2::CThreadParallelizer2(int nThreads, bool /*bFlag*/) : m_nThreads(std::max(nThreads, 1)) {}

CThreadParallelizer2::~CThreadParallelizer2()
{
    for (CThread* pThread : m_threads)
    {
        // Set before the signal, so that the thread finds it as soon as it wakes.
        pThread->m_bExit = true;
        pThread->m_go.Signal();
        pthread_join(pThread->m_hThread, nullptr);
    }
}

void* CThreadParallelizer2::ThreadProc(void* pArgument)
{
    auto* pThread = static_cast<CThread*>(pArgument);
    while (pThread->m_go.Wait(KxThread::FOREVER) && !pThread->m_bExit)
        pThread->m_pOwner->m_range.WorkerLoop(pThread->m_nThread);
    return nullptr;
}

// Threads that the system refuses are done without, from then on.
void CThreadParallelizer2::StartThreads()
{
    const int nWanted = m_nThreads - 1;
    for (int i = 0; i < nWanted; i++)
    {
        // Numbered by what is in the list, so a refused thread leaves no gap: of four threads,
        // with one helper refused, the helpers are 0 and 1 and the caller is 2.
        auto pThread = std::make_unique<CThread>(this, m_threads.GetCount());
        if (pthread_create(&pThread->m_hThread, nullptr, ThreadProc, pThread.get()) == 0)
        {
            m_threads.Add(pThread.release());
            continue;
        }
        LogFormat(1, L"CThreadParallelizer::Process", L"Error creating thread!");
        m_nThreads--;
    }
}

void CThreadParallelizer2::Process(IThreadParallelizerWorker* pWorker, int nFirst, int nLast)
{
    if (nFirst < nLast && m_threads.IsEmpty())
        StartThreads();
    if (nFirst >= nLast || m_nThreads == 1)
    {
        CThreadParallelizer::ProcessOnCallingThread(pWorker, nFirst, nLast);
        return;
    }
    // All helpers are counted and woken even for a shorter range; those that find no index just
    // leave.
    m_range.Begin(pWorker, nFirst, nLast, m_nThreads);
    for (CThread* pThread : m_threads)
        pThread->m_go.Signal();
    m_range.WorkerLoop(m_nThreads - 1);
    m_range.WaitUntilDone();
}
