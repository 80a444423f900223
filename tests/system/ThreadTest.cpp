/*
 * Drives the thread class and the parallelizers through real threads: starting, stopping, waiting,
 * messages, priorities and sharing out of work. Most thread tests pass a function to BodyThread,
 * which runs it as the body; the others derive a class for the messages or the destructor they
 * need. Stop is the centre of it: it requests the end, waits for the body, and delivers messages
 * meanwhile if called on the main thread. Latches and atomics put the steps in order, so that the
 * results do not hang on timing.
 */
#include "KxCoreLib/system/CThreadParallelizer.h"
#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxThread.h"
#include "KxCoreLib/system/KxTimer.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxMainThreadMessageManager.h"
#include "tests/TemporaryHome.h"

#include <atomic>
#include <functional>
#include <gtest/gtest.h>
#include <latch>
#include <sys/resource.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace
{
class BodyThread : public KxThread
{
public:
    explicit BodyThread(std::function<bool(BodyThread&)> body) : m_body(std::move(body)) {}
    // Has to stop here and not in the base class: by then m_body would be destroyed while the
    // thread might still run it.
    ~BodyThread() override { Stop(-1); }

protected:
    bool Run() override { return m_body(*this); }

private:
    std::function<bool(BodyThread&)> m_body;
};

TEST(KxThreadsTest, StartsAndStopsAgainAndAgain)
{
    std::atomic<int> nRuns{0};
    BodyThread thread(
        [&nRuns](BodyThread& self)
        {
            ++nRuns;
            // Sleep returns early when a stop is requested. Without that, a single round would
            // last a minute.
            while (!self.IsStopRequested())
                self.Sleep(60'000);   // ends with the request
            return true;
        });
    EXPECT_TRUE(thread.Stop(-1)) << "never started";
    constexpr int ROUNDS = 1000;
    for (int i = 0; i < ROUNDS; i++)
    {
        ASSERT_TRUE(thread.Start());
        // Holds directly after Start, even if the body has not begun yet.
        ASSERT_TRUE(thread.IsRunning());
        ASSERT_TRUE(thread.Stop(-1));
        ASSERT_FALSE(thread.IsRunning());
    }
    // No start may be lost, even when the stop follows before the body gets its turn.
    EXPECT_EQ(nRuns, ROUNDS);
    EXPECT_EQ(thread.GetStartCount(), ROUNDS);

    EXPECT_TRUE(thread.Start());
    EXPECT_TRUE(thread.Start()) << "goes on";
    EXPECT_EQ(thread.GetStartCount(), ROUNDS + 1);
    // With true a running thread is stopped and started again, which counts as a new start; the
    // plain Start before it left the thread running.
    EXPECT_TRUE(thread.Start(0, true));
    EXPECT_EQ(thread.GetStartCount(), ROUNDS + 2);
}

TEST(KxThreadsTest, AThreadThatIgnoresItsStopOutlivesItsOwner)
{
    std::latch mayEnd(1);
    std::atomic<bool> bDeleted{false};
    class StubbornThread : public BodyThread
    {
    public:
        StubbornThread(std::latch& mayEnd, std::atomic<bool>& bDeleted)
            : BodyThread(
                  [&mayEnd, this](BodyThread& self)
                  {
                      // This wait knows nothing of stop requests, so the body hangs until the test
                      // lets it go.
                      mayEnd.wait();
                      self.Sleep(60'000);
                      // Reads a member after the owner has given the object up, which is valid
                      // just because the deletion waits for the body.
                      return self.IsStopRequested() && m_owned == "still here";
                  }),
              m_bDeleted(bDeleted)
        {
        }
        ~StubbornThread() override
        {
            // Must come before the members go, since the body reads m_owned. The Stop in
            // BodyThread would run after m_owned is destroyed.
            Stop(-1);
            m_bDeleted = true;
        }

    private:
        std::atomic<bool>& m_bDeleted;
        std::string m_owned = "still here";
    };
    auto* pThread = new StubbornThread(mayEnd, bDeleted);
    ASSERT_TRUE(pThread->Start());
    // Replaces the endless wait for calls that name no timeout, here the restart and the plain
    // Stop.
    pThread->SetStopTimeout(50);
    testing::internal::CaptureStderr();
    EXPECT_FALSE(pThread->Start(0, true));
    EXPECT_FALSE(pThread->Stop());
    EXPECT_EQ(testing::internal::GetCapturedStderr().find("Hard killing thread (handle="), 0u);
    // After the timeout the thread counts as gone, although it still waits in the latch. Start
    // refuses for that reason, as a second body would share the object with the first.
    EXPECT_FALSE(pThread->IsRunning());
    EXPECT_FALSE(pThread->Start()) << "its thread still uses the object";
    // Does not delete while the body still runs; the object goes when the thread ends. The pointer
    // must not be used from here on.
    KxThread::Delete(pThread, 0);
    EXPECT_FALSE(bDeleted);
    mayEnd.count_down();
    // The latch and the flag live on this stack, so the test may not return before the destructor
    // has set the flag.
    while (!bDeleted)
        Sleep(1);
}

TEST(KxThreadsTest, HasOneBodyHoweverManyStartIt)
{
    std::atomic<int> nBodies{0};
    std::atomic<int> nMost{0};
    BodyThread thread(
        [&](BodyThread& self)
        {
            // Counts the bodies that run at the same moment and keeps the highest number.
            nMost = std::max(nMost.load(), ++nBodies);
            self.Sleep(1);
            --nBodies;
            return true;
        });
    std::vector<std::jthread> users;
    for (int nUser = 0; nUser < 6; nUser++)
        users.emplace_back(
            [&thread, nUser]
            {
                // Odd users stop, even ones start and ask for a restart every other time, so the
                // calls meet in many orders.
                for (int n = 0; n < 50; n++)
                    nUser % 2 ? thread.Stop(-1) : thread.Start(0, n % 2 == 0);
            });
    // Joins the users. Otherwise one of them could start the thread again after the last Stop.
    users.clear();
    thread.Stop(-1);
    EXPECT_EQ(nMost, 1);
}

TEST(KxThreadsTest, WaitsEndWithTheirEvent)
{
    KxThreadEvent abort;
    std::latch stopped(1);
    BodyThread thread(
        [&](BodyThread& self)
        {
            self.WaitForEvent(KxThread::FOREVER, &abort);
            stopped.count_down();
            // Without an event, just the stop request ends this wait. The latch before it shows
            // that the first wait was ended by abort and not by the stop.
            self.WaitForEvent(KxThread::FOREVER);
            throw "must not end the process";
            return true;
        });
    ASSERT_TRUE(thread.Start());
    abort.Signal();
    stopped.wait();
    // The exception is caught by the thread class and counts as a failed run, hence false.
    EXPECT_FALSE(thread.Stop(-1));
    thread.WaitForEvent(KxThread::FOREVER);   // nothing runs

    BodyThread brief([](BodyThread&) { return true; });
    ASSERT_TRUE(brief.Start());
    // Called from outside, this waits for the thread to end.
    brief.WaitForEvent(KxThread::FOREVER);
    EXPECT_FALSE(brief.IsRunning());
}

TEST(KxThreadsTest, MessagesAreDeliveredOnTheMainThreadByStop)
{
    const TemporaryHome home;
    ASSERT_NE(KxTools::GetTools(true), nullptr);
    class MessageThread : public KxThread
    {
    public:
        // Stops before this part of the object goes, as the thread and the delivery call its Run
        // and OnMessage.
        ~MessageThread() override { Stop(-1); }
        std::vector<int64_t> m_received;

    protected:
        // The shifted value does not fit into 32 bits and shows that the parameter keeps its full
        // width.
        bool Run() override { return PostMainThreadMessage(1, 10) && PostMainThreadMessage(2, int64_t(1) << 40); }
        int OnMessage(uint32_t nMessage, int64_t nParameter) override
        {
            EXPECT_TRUE(IsMainThread());
            m_received.push_back(nMessage);
            m_received.push_back(nParameter);
            return 0;
        }
    } thread;
    ASSERT_TRUE(thread.Start());
    // The messages are delivered in here, in the order of posting, before Stop returns.
    EXPECT_TRUE(thread.Stop(-1));
    EXPECT_EQ(thread.m_received, (std::vector<int64_t>{1, 10, 2, int64_t(1) << 40}));

    thread.m_received.clear();
    thread.SetFlushMessagesOnStop(false);
    ASSERT_TRUE(thread.Start());
    EXPECT_TRUE(thread.Stop(-1));
    // An answer of 0 means that nothing was left in the queue.
    EXPECT_EQ(KxTools::GetMainThreadMessageManager()->Flush(nullptr), 0) << "dropped, not kept for a dead thread";
    EXPECT_TRUE(thread.m_received.empty());
    KxLibraryLoader::GetInstance().UnloadAll(true);
}

TEST(KxThreadsTest, StopAnswersAThreadThatWaitsForTheMainThread)
{
    const TemporaryHome home;
    ASSERT_NE(KxTools::GetTools(true), nullptr);
    class AskingThread : public KxThread
    {
    public:
        ~AskingThread() override { Stop(-1); }

    protected:
        // The answer comes from OnMessage on the main thread, which is busy in Stop at that time.
        // If Stop just waited, the body would run into its 10 seconds and return false.
        bool Run() override { return PostMainThreadMessage(1, 0) && m_answered.Wait(10'000); }
        int OnMessage(uint32_t /*nMessage*/, int64_t /*nParameter*/) override
        {
            m_answered.Signal();
            return 0;
        }

    private:
        KxThreadEvent m_answered;
    } thread;
    ASSERT_TRUE(thread.Start());
    EXPECT_TRUE(thread.Stop(-1));
    KxLibraryLoader::GetInstance().UnloadAll(true);
}

TEST(KxThreadsTest, TakesItsPriorityFromTheSystem)
{
    // What the levels mean depends on whether this process may raise a thread.
    const int nOld = getpriority(PRIO_PROCESS, id_t(gettid()));
    // Tries a nice value that needs privileges to find out which column of the table applies, and
    // puts the old one back if it worked.
    const bool bPrivileged = setpriority(PRIO_PROCESS, id_t(gettid()), -19) == 0;
    if (bPrivileged)
        setpriority(PRIO_PROCESS, id_t(gettid()), nOld);
    // Lower nice values mean higher priority. Level 7 is outside the known ones and is treated
    // like 0.
    struct
    {
        int m_nLevel;
        int m_nPrivileged;
        int m_nOrdinary;
    } const aCases[] = {{-2, 18, 17}, {-1, 10, 15}, {0, 0, 10}, {1, -10, 5}, {2, -17, 2}, {7, 0, 10}};
    for (const auto& test : aCases)
    {
        // No nice value is that high, so a body that never ran would be noticed.
        std::atomic<int> nNice{99};
        BodyThread thread(
            [&nNice](BodyThread&)
            {
                nNice = getpriority(PRIO_PROCESS, id_t(gettid()));
                return true;
            });
        ASSERT_TRUE(thread.Start(test.m_nLevel));
        EXPECT_TRUE(thread.Stop(-1));
        // Without privileges a thread cannot go below the nice value it started with: from 5,
        // level 2 stays at 5 instead of reaching 2.
        EXPECT_EQ(nNice, bPrivileged ? test.m_nPrivileged : std::max(nOld, test.m_nOrdinary))
            << "level " << test.m_nLevel;
    }
}

// Counts how often each index arrives. It throws for 1 and 2 after counting them, so the remaining
// indices are complete only if an exception does not end the work.
class CountingWorker : public IThreadParallelizerWorker
{
public:
    CountingWorker(int nIndices, int nThreads) : m_aCounts(size_t(nIndices)), m_aThreads(size_t(nThreads)) {}

    void Process(int nIndex, int nThread) override
    {
        ++m_aCounts[size_t(nIndex)];
        ++m_aThreads.at(size_t(nThread));   // unguarded on purpose: no two threads share a number
        if (nIndex == 1 || nIndex == 2)
            throw nIndex;
    }
    // Indices before nFirst were not handed out and are left out of the check. Both a missing and
    // a repeated index fail.
    bool IsComplete(int nFirst) const
    {
        for (size_t n = size_t(nFirst); n < m_aCounts.size(); n++)
            if (m_aCounts[n] != 1)
                return false;
        return true;
    }

private:
    std::vector<int> m_aCounts;
    std::vector<int> m_aThreads;
};

TEST(ParallelizerThreadsTest, ProcessesEachIndexOnce)
{
    for (const int nThreads : {0, 2, 8})
        for (const int nIndices : {2, 3, 1000})
            for (int nRound = 0; nRound < 10; nRound++)
            {
                // Even with 0 threads the work needs one thread number, so there is at least one
                // slot.
                CountingWorker first(nIndices, std::max(nThreads, 1)), second(nIndices, std::max(nThreads, 1));
                // With 0 threads the range starts at 2, so 2 indices give the empty range 2 to 1,
                // which must simply return.
                CThreadParallelizer(nThreads).Process(&first, nThreads ? 0 : 2, nIndices - 1, nRound % 2 ? 20 : 0);
                CThreadParallelizer2 kept(nThreads);
                kept.Process(&second, nThreads ? 0 : 2, nIndices - 1);
                ASSERT_TRUE(first.IsComplete(nThreads ? 0 : 2)) << nThreads << " threads, " << nIndices << " indices";
                ASSERT_TRUE(second.IsComplete(nThreads ? 0 : 2)) << nThreads << " threads, " << nIndices << " indices";
                CountingWorker again(nIndices, std::max(nThreads, 1));
                // The same object is used a second time, to show that its threads are ready for
                // more work after the first range.
                kept.Process(&again, 2, nIndices - 1);
                ASSERT_TRUE(again.IsComplete(2));
            }
}
}   // namespace
