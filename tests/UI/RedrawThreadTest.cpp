/*
 * Checks how a redraw thread reaches its window: it leaves requests with the main thread's message
 * manager, and InvalidateRect runs when the test calls Flush. Window only records the calls, so
 * the test can tell their thread, extent and number.
 */
#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/UI/drawing/KxRedrawThread.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxMainThreadMessageManager.h"
#include "tests/UI/Screen.h"

#include <gtest/gtest.h>

namespace
{
class Window : public KxControlWnd
{
public:
    void InvalidateRect(bool /*bUpdate*/, const KxRect* pRect, bool /*bNow*/) override
    {
        m_nThread = std::this_thread::get_id();
        m_bAll = !pRect;
        m_nCount++;
    }

    std::thread::id m_nThread;
    bool m_bAll = false;
    int m_nCount = 0;
};
}   // namespace

TEST(RedrawThreads, AskTheMainThreadAndNeverADeletedWindow)
{
    ASSERT_TRUE(KxTools::LoadToolsLibrary());
    IKxMainThreadMessageManager* pMessages = KxTools::GetMainThreadMessageManager(true);
    const auto WaitForCount = [&](const Window& window, int nCount)
    {
        return WaitFor(
            [&]
            {
                pMessages->Flush(nullptr);
                return window.m_nCount >= nCount;
            });
    };

    auto pWindow = std::make_unique<Window>();
    KxRedrawThread thread;
    thread.Start(pWindow.get(), false, {1, 2, 3, 4}, 500);
    EXPECT_TRUE(WaitForCount(*pWindow, 5));
    EXPECT_EQ(pWindow->m_nThread, std::this_thread::get_id());
    EXPECT_FALSE(pWindow->m_bAll);

    // While the main thread is busy, one request waits and no more.
    const int nBefore = pWindow->m_nCount;
    // In 50 ms a rate of 500 a second makes 25 frames, yet one Flush may deliver at most two more
    // calls.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    pMessages->Flush(nullptr);
    EXPECT_LE(pWindow->m_nCount, nBefore + 2);

    thread.Start(pWindow.get(), true, {}, 500);
    EXPECT_TRUE(WaitForCount(*pWindow, pWindow->m_nCount + 1));
    EXPECT_TRUE(pWindow->m_bAll);
    thread.Signal(0);
    EXPECT_TRUE(WaitForCount(*pWindow, pWindow->m_nCount + 1));
    // The rate is 500 already, so this reports no change, while 100 does.
    EXPECT_FALSE(thread.SetFrameRate(500));
    EXPECT_TRUE(thread.SetFrameRate(100));
    EXPECT_TRUE(thread.IsRunning());

    // The thread still runs when its window is deleted. The signal and the Flush that follow must
    // not lead to a call into the freed object.
    pWindow.reset();
    thread.Signal(0);
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    pMessages->Flush(nullptr);
    thread.Stop();
    EXPECT_FALSE(thread.IsRunning());
}
