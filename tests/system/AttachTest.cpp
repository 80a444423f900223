/*
 * Tests how KxDllApp sets up and shuts down the tools library as a host attaches and detaches,
 * also after failures and from several threads at once. The library in use here records its
 * events, and most checks compare that record with the expected sequence. The calls go to one app
 * object shared by all tests, so each test has to balance its attaches with detaches, or the next
 * one would start with the library still in use.
 */
#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxLibraryLoader.h"
#include "tests/system/RecordingTools.h"

#include <atomic>
#include <cstring>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

namespace
{
// Attaches and detaches as a host does.
class AttachTest : public RecordingTools
{
protected:
    void SetUp() override
    {
        RecordingTools::SetUp();
        // Drops what the set-up recorded, so that a test sees only its own events.
        TakeTrace();
    }

    static KxDllApp& GetApp()
    {
        // Never deleted, so no destructor runs at exit.
        static KxDllApp& app = *new KxDllApp;   // there is one for the life of the process
        return app;
    }
    static int Attach() { return GetApp().DllMain(nullptr, KxApp::ATTACH, nullptr); }
    static int Detach() { return GetApp().DllMain(nullptr, KxApp::DETACH, nullptr); }

    // Load counts differ from test to test.
    std::string TakeTrace()
    {
        // Taking the record also empties it, so each call returns only what happened since the
        // last one.
        std::string trace = Find<const char*()>("TakeTrace")();
        const size_t nCount = trace.find("Attach ");
        if (nCount != std::string::npos)
            trace.erase(nCount + 6, trace.find('\n', nCount) - nCount - 6);
        return trace;
    }

    // Stops before "started", because a failing product load ends the sequence here. Tests of a
    // successful attach add that line themselves.
    static constexpr char LOADED[] = "Attach\nGetKxToolsDLL 200048\ninitialize\nload product\n";
    static constexpr char UNLOADED[] = "all libraries go\nuninitialize\nDetach\n";
};

TEST_F(AttachTest, SetsUpOnceAndShutsDownWithTheLastDetach)
{
    // A detach without an attach and a call with reason 2 both succeed and must leave no trace.
    EXPECT_EQ(Detach(), 1);
    EXPECT_EQ(GetApp().DllMain(nullptr, 2, nullptr), 1);
    EXPECT_EQ(TakeTrace(), "");
    EXPECT_EQ(Attach(), 1);
    EXPECT_EQ(TakeTrace(), std::string(LOADED) + "started\n");
    // The second attach must not set up anything again, and the first detach must not shut down,
    // since one user is left.
    EXPECT_EQ(Attach(), 1);
    EXPECT_EQ(Detach(), 1);
    EXPECT_EQ(TakeTrace(), "");
    EXPECT_EQ(Detach(), 1);
    EXPECT_EQ(TakeTrace(), UNLOADED);
}

TEST_F(AttachTest, TriesAgainAfterAFailure)
{
    // The library itself loads here but the product does not, so all that was set up must be
    // undone within the same attach.
    Find<void(bool)>("SetProductLoads")(false);
    testing::internal::CaptureStderr();
    EXPECT_EQ(Attach(), 0);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("Unknown error loading product information"),
              std::string::npos);
    EXPECT_EQ(TakeTrace(), std::string(LOADED) + UNLOADED);
    Find<void(bool)>("SetProductLoads")(true);

    // The process id keeps test runs at the same time out of each other's folder.
    const std::filesystem::path empty =
        std::filesystem::temp_directory_path() / ("velmora without libraries " + std::to_string(getpid()));
    std::filesystem::create_directories(empty);
    UseFolder(empty);
    testing::internal::CaptureStderr();
    testing::internal::CaptureStdout();
    EXPECT_EQ(Attach(), 0);
    const std::string report = testing::internal::GetCapturedStdout();
    EXPECT_EQ(report.find("\n\nERROR in KxLoadLibrary: error="), 0u) << report;
    // The first "ERROR" follows two line breaks, at position 2. Searching from the end and
    // arriving at 2 as well proves that there is just one.
    EXPECT_EQ(report.rfind("ERROR"), 2u) << "reported more than once";
    EXPECT_NE(report.find("file=" + (empty / "libKxTools.so").string() + "\n\n"), std::string::npos) << report;
    EXPECT_NE(testing::internal::GetCapturedStderr().find("Failed to load KxTools"), std::string::npos);

    // Now the library can be found, and the next attach must succeed in the same process.
    std::filesystem::create_symlink(GetFolder() / "libKxTools.so", empty / "libKxTools.so");
    EXPECT_EQ(Attach(), 1);
    EXPECT_EQ(TakeTrace(), std::string(LOADED) + "started\n");
    // One detach for each of the three attaches, the two failed ones included. The shutdown must
    // still be recorded only once.
    for (int i = 0; i < 3; i++)
        EXPECT_EQ(Detach(), 1);
    EXPECT_EQ(TakeTrace(), UNLOADED);
    std::filesystem::remove_all(empty);
}

TEST_F(AttachTest, TriesAgainAfterAnException)
{
    // Static, because the handler is passed as a plain function pointer and so its lambda cannot
    // capture anything.
    static const char* pFailing;
    static bool bSeenTooEarly = false;
    auto* pSetOnEvent = Find<void(void (*)(const char*))>("SetOnEvent");
    for (const char* pEvent : {"initialize", "load product"})
    {
        pFailing = pEvent;
        pSetOnEvent(
            [](const char* pNow)
            {
                // While "initialize" runs, GetTools must still give null. The |= keeps a hit from
                // either round until the check at the end.
                bSeenTooEarly |= strcmp(pNow, "initialize") == 0 && KxLibraryLoader::GetInstance().GetTools();
                if (strcmp(pNow, pFailing) == 0)
                    throw std::runtime_error("no memory");
            });
        EXPECT_EQ(Attach(), 0) << pEvent;
        EXPECT_EQ(KxLibraryLoader::GetInstance().GetTools(), nullptr);
        // Without this the handler would throw again on the retry.
        pSetOnEvent(nullptr);
        TakeTrace();
        EXPECT_EQ(Attach(), 1) << pEvent;
        EXPECT_EQ(TakeTrace(), std::string(LOADED) + "started\n");
        for (int i = 0; i < 2; i++)
            EXPECT_EQ(Detach(), 1);
    }
    EXPECT_FALSE(bSeenTooEarly) << "other threads would use a library that is not set up";
}

using AttachThreadsTest = AttachTest;

TEST_F(AttachThreadsTest, NoAttachReturnsBeforeTheLibraryIsReady)
{
    std::atomic<int> nFailures{0};
    std::vector<std::jthread> threads;
    for (int i = 0; i < 8; i++)
        threads.emplace_back(
            [&nFailures]
            {
                // As the threads overlap at random, the library goes up and down many times.
                // Between its own attach and detach, a thread must find the tools there.
                for (int n = 0; n < 100; n++)
                {
                    if (!Attach() || !KxLibraryLoader::GetInstance().GetTools())
                        ++nFailures;
                    Detach();
                }
            });
    // Destroying a jthread joins it, so from here on the counter and the record are final.
    threads.clear();
    EXPECT_EQ(nFailures, 0);
    EXPECT_EQ(KxLibraryLoader::GetInstance().GetTools(), nullptr);

    const std::string trace = Find<const char*()>("TakeTrace")();
    const auto count = [&trace](const std::string& event)
    {
        int nFound = 0;
        // Moves one character past each hit, so that the same one is not found again.
        for (size_t n = 0; (n = trace.find(event + "\n", n)) != std::string::npos; n++)
            ++nFound;
        return nFound;
    };
    EXPECT_GT(count("started"), 0);
    // How often the library starts depends on timing, so only the balance is checked: each start
    // needs its own shutdown.
    EXPECT_EQ(count("started"), count("Detach"));
    EXPECT_EQ(count("started"), count("all libraries go"));
}
}   // namespace
