#pragma once

#include "KxCoreLib/system/KxThread.h"
#include "KxCoreLib/text/KxOwnedPtr.h"

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <mutex>

// Works on one index at a time; called from several threads at once for different indices. Threads are numbered from 0.
// An exception ends its index only, however many threads there are.
class IThreadParallelizerWorker
{
public:
    virtual void Process(int nIndex, int nThread) = 0;

protected:
    ~IThreadParallelizerWorker() = default;
};

// Hands out the indices of one range to several threads and tells when all of them are through.
class KxIndexRange
{
public:
    void Begin(IThreadParallelizerWorker* pWorker, int nFirst, int nLast, int nThreads);
    bool GetNextIndex(int& nIndex);   // false when all are taken
    void WorkerLoop(int nThread);     // one thread's part, from its first index until it leaves
    void Leave();                     // this object may be gone afterwards
    void WaitUntilDone();

private:
    IThreadParallelizerWorker* m_pWorker = nullptr;
    std::atomic<int64_t> m_nNext{0};
    int m_nLast = -1;
    std::mutex m_mutex;
    std::condition_variable m_done;
    int m_nWorking = 0;   // m_mutex; threads that may still find an index
};

// Calls a worker once for each index of a range, spread over threads that live for one call. The caller works too. One
// call at a time for each object.
class CThreadParallelizer
{
public:
    explicit CThreadParallelizer(int nThreads, bool bFlag = false);

    // Indices from nFirst to nLast; returns when all are done. The priority is that of KxThread, for the other threads.
    void Process(IThreadParallelizerWorker* pWorker, int nFirst, int nLast, int nPriority = 0);
    static void ProcessOnCallingThread(IThreadParallelizerWorker* pWorker, int nFirst, int nLast);

private:
    struct CThread
    {
        CThreadParallelizer* m_pOwner;
        int m_nThread;
    };
    static void* ThreadProc(void* pThread);

    const int m_nThreads;   // the caller's included
    KxIndexRange m_range;
    int m_nPriority = 0;
};

// The same with threads that wait for the next call until the object goes.
class CThreadParallelizer2
{
public:
    explicit CThreadParallelizer2(int nThreads, bool bFlag = false);
    ~CThreadParallelizer2();
    CThreadParallelizer2(const CThreadParallelizer2&) = delete;
    CThreadParallelizer2& operator=(const CThreadParallelizer2&) = delete;

    void Process(IThreadParallelizerWorker* pWorker, int nFirst, int nLast);

private:
    struct CThread
    {
        CThread(CThreadParallelizer2* pOwner, int nThread) : m_pOwner(pOwner), m_nThread(nThread) {}

        pthread_t m_hThread = 0;
        CThreadParallelizer2* m_pOwner;
        int m_nThread;
        KxThreadEvent m_go{true};
        std::atomic<bool> m_bExit{false};
    };
    static void* ThreadProc(void* pThread);
    void StartThreads();

    int m_nThreads;   // the caller's included
    KxIndexRange m_range;
    KxOwnedPtrArray<CThread> m_threads;
};
