/*
 * Posts messages from several threads and checks which of them arrive, on which thread and in
 * which round. Receiver adds up the parameters and notes the calling thread, and its optional
 * action lets a test post, remove or wait in the middle of a call. Flush delivers on the thread
 * that calls it and returns the number of messages delivered.
 */
#include "interfaces/IKxMainThreadMessageManager.h"
#include "interfaces/KxProcessRecord.h"
#include "tests/platform/tools/ToolsTest.h"

#include <atomic>
#include <fcntl.h>
#include <functional>
#include <sys/mman.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace
{

struct Receiver final : IKxMainThreadCallback
{
    int OnMainThreadMessage(uint32_t, int64_t nParameter) override
    {
        m_nSum += nParameter;
        m_thread = std::this_thread::get_id();
        if (m_action)
            m_action();
        return 0;
    }

    int64_t m_nSum = 0;
    std::thread::id m_thread;
    std::function<void()> m_action;
};

class MainThreadMessagesThreads : public ToolsTest
{
protected:
    void SetUp() override
    {
        ToolsTest::SetUp();
        m_pMessages = m_pTools->GetMainThreadMessageManager(true);
    }

    IKxMainThreadMessageManager* m_pMessages = nullptr;
};

}   // namespace

TEST_F(MainThreadMessagesThreads, ReachTheMainThreadFromEverywhere)
{
    Receiver receiver, other;
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; i++)
        threads.emplace_back(
            [&]
            {
                for (int64_t n = 1; n <= 100; n++)
                    m_pMessages->Post(&receiver, 1, n);
                // A flush on a worker thread delivers nothing, so the messages are left for the
                // main thread.
                EXPECT_EQ(m_pMessages->Flush(nullptr), 0);   // not here
            });
    // Destroying a jthread joins it, so all 400 messages are posted before the flush below.
    threads.clear();
    m_pMessages->Post(&other, 1, 5);

    // What is posted meanwhile waits for the next round.
    receiver.m_action = [&] { m_pMessages->Post(&receiver, 1, 0); };
    // Each of the 400 calls posts one more message, which must not be counted here. The sum is 4
    // times 1 + 2 + ... + 100 = 5050.
    EXPECT_EQ(m_pMessages->Flush(&receiver), 400);
    EXPECT_EQ(receiver.m_nSum, 4 * 5050);
    EXPECT_EQ(receiver.m_thread, std::this_thread::get_id());
    EXPECT_EQ(other.m_nSum, 0);
    // Drops the 400 messages that the action posted, so the next flush finds only the one for the
    // other receiver.
    m_pMessages->Remove(&receiver);
    EXPECT_EQ(m_pMessages->Flush(nullptr), 1);
    EXPECT_EQ(other.m_nSum, 5);
}

// A process that was killed leaves its record, and its id may come again.
TEST_F(MainThreadMessagesThreads, AreNotMisledByAnOldRecord)
{
    const std::string name = "/Velmora Process v32 (" + std::to_string(getpid()) + ")";
    const int file = shm_open(name.c_str(), O_RDWR | O_CREAT, 0600);
    KxProcessRecord record{};
    record.m_nVersion = 1;
    // This record bears the id of the running process but names another main thread. The message
    // must still be delivered here.
    record.m_nMainThreadId = 1;
    ASSERT_EQ(write(file, &record, sizeof(record)), ssize_t(sizeof(record)));
    close(file);
    Receiver receiver;
    m_pMessages->Post(&receiver, 1, 1);
    EXPECT_EQ(m_pMessages->Flush(nullptr), 1);
    shm_unlink(name.c_str());
}

TEST_F(MainThreadMessagesThreads, NeverReachARemovedReceiver)
{
    // A receiver may remove itself in its own call, and another thread waits for a call that is under way.
    Receiver self;
    self.m_action = [&] { m_pMessages->Remove(&self); };
    m_pMessages->Post(&self, 1, 1);
    m_pMessages->Post(&self, 1, 1);
    // The first call removes the receiver, so the second message is dropped and the sum stays at
    // 1.
    EXPECT_EQ(m_pMessages->Flush(nullptr), 1);
    EXPECT_EQ(self.m_nSum, 1);

    Receiver called;
    std::atomic<bool> isCalled{false}, isRemoved{false};
    called.m_action = [&]
    {
        EXPECT_FALSE(isRemoved);
        isCalled = true;
        isCalled.notify_all();
        // Leaves the remover time to return too early, which the check after the pause would
        // notice.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        EXPECT_FALSE(isRemoved);
    };
    std::jthread remover(
        [&]
        {
            // Blocks until the value is no longer false, so the removal starts while a call is
            // under way.
            isCalled.wait(false);
            m_pMessages->Remove(&called);
            isRemoved = true;
        });
    for (int i = 0; i < 100; i++)
        m_pMessages->Post(&called, 1, 1);
    // How many of the 100 arrive depends on when the removal gets in, but the first one must.
    EXPECT_GE(m_pMessages->Flush(nullptr), 1);
    remover.join();
    // After the join the removal is complete, and nothing may be left in the queue.
    EXPECT_EQ(m_pMessages->Flush(nullptr), 0);
}
