/*
 * Times two kinds of lock, first contended by four threads and then taken by one, and a log call
 * made with VELMORA_LOG set to 0. One Worker is also run by a plain loop, by a parallelizer built
 * anew in each pass and by one kept for the whole run, so that the three can be compared.
 */
#include "KxCoreLib/system/CThreadParallelizer.h"
#include "KxCoreLib/system/KxCriticalSection.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxTools.h"

#include <benchmark/benchmark.h>
#include <cmath>
#include <cstdlib>
#include <mutex>

namespace
{
// One object for each lock type, shared by the threads of a run, so that they contend for it.
template <class LOCK>
LOCK g_lock;

// With threads first: until one was started, the C library takes every mutex by a shortcut.

void TakeRecursiveMutex(benchmark::State& state)
{
    for (auto _ : state)
    {
        std::lock_guard lock(g_lock<std::recursive_mutex>);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(TakeRecursiveMutex)->Threads(4)->Threads(1)->UseRealTime();

void TakeCriticalSection(benchmark::State& state)
{
    for (auto _ : state)
    {
        KxCriticalSectionLock lock(&g_lock<KxCriticalSection>);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(TakeCriticalSection)->Threads(4)->Threads(1)->UseRealTime();

// Some 10 microseconds an index, as for the painting of an item.
class Worker : public IThreadParallelizerWorker
{
public:
    static constexpr int INDICES = 1000;

    void Process(int nIndex, int /*nThread*/) override
    {
        double fSum = nIndex;
        // Each root needs the one before it, so the steps cannot run side by side.
        for (int i = 0; i < 1000; ++i)
            fSum = std::sqrt(fSum + i);
        // Without a use of the sum the compiler could drop the whole loop.
        benchmark::DoNotOptimize(fSum);
    }
};

void PlainLoop(benchmark::State& state)
{
    Worker worker;
    for (auto _ : state)
        for (int i = 0; i < Worker::INDICES; ++i)
            worker.Process(i, 0);
}
BENCHMARK(PlainLoop)->UseRealTime()->Unit(benchmark::kMicrosecond);

void Parallelizer(benchmark::State& state)
{
    Worker worker;
    for (auto _ : state)
        CThreadParallelizer(int(state.range(0))).Process(&worker, 0, Worker::INDICES - 1);
}
BENCHMARK(Parallelizer)->Arg(1)->Arg(4)->Arg(8)->UseRealTime()->Unit(benchmark::kMicrosecond);

void ParallelizerWithKeptThreads(benchmark::State& state)
{
    Worker worker;
    CThreadParallelizer2 parallelizer(int(state.range(0)));
    for (auto _ : state)
        parallelizer.Process(&worker, 0, Worker::INDICES - 1);
}
BENCHMARK(ParallelizerWithKeptThreads)->Arg(1)->Arg(4)->Arg(8)->UseRealTime()->Unit(benchmark::kMicrosecond);

void LogWithoutOutput(benchmark::State& state)
{
    // Set before the tools are fetched; the 1 replaces a value that the environment already has.
    setenv("VELMORA_LOG", "0", 1);
    // After SkipWithError the loop below makes no pass, so no return is needed here.
    if (!KxTools::GetTools(true))
        state.SkipWithError("no tools library beside this program");
    const KxString name(L"hw:CARD=Device,DEV=0");
    for (auto _ : state)
        LogFormat(64, L"Bench::Log", L"Opened %s with %d Hz", name, 192000);
}
BENCHMARK(LogWithoutOutput);
}   // namespace
