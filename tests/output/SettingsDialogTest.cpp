/*
 * Operates the ALSA settings dialog on a test screen through xdotool and checks what is stored for
 * zone 0. Some tests start it in the kxplay program, others call DoCommand on a plug-in in this
 * process. That call lasts as long as the dialog, so the listener's clicks and keys come from a
 * second thread. They wait for WaitForDialog first, since keys go to whichever window has the
 * keyboard. Other tests let writing fail, or destroy the output, play music or end the process
 * while the dialog is open.
 */
#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "interfaces/KxOutputPlugin.h"
#include "output/CALSASettings.h"
#include "tests/UI/Screen.h"
#include "tests/output/AlsaFixture.h"

#include <atomic>
#include <csignal>
#include <cstring>
#include <dlfcn.h>
#include <future>
#include <sys/resource.h>
#include <thread>

class SettingsDialogTest : public AlsaTest
{
protected:
    // Empty while no window is active, as can happen between two windows. Waits for another window
    // must therefore rule out the empty answer too.
    static std::string GetActiveWindow() { return TestScreen::Run("xdotool getactivewindow 2>/dev/null"); }
    static std::string GetPlayer()
    {
        return "'" + (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "kxplay").string() + "'";
    }
    // Answers with the exit code once the dialog is closed.
    static std::future<std::string> ShowSettings()
    {
        // Runs in the background so that the test can send keys meanwhile. The exit code is
        // printed last, which is why callers look at the end of the text; a player stopped by
        // timeout gives 124 and so fails that check.
        return std::async(std::launch::async, [command = "timeout 60 " + GetPlayer() + " --settings; echo $?"]
                          { return TestScreen::Run(command); });
    }
    // Until it has the keyboard.
    static std::string WaitForDialog()
    {
        // With --sync the search waits until such a window exists, and timeout puts an end to that
        // wait.
        const std::string dialog =
            TestScreen::Run("timeout 60 xdotool search --sync --onlyvisible --classname 'Velmora Popup Class'");
        EXPECT_TRUE(WaitFor([&] { return GetActiveWindow() == dialog; }, std::chrono::seconds(60)));
        return dialog;
    }

    // Native DSD. The keyboard is in a field then, since a check box takes Return for itself.
    static void Check(const std::string& dialog)
    {
        // Places count from the corner of the dialog, so it does not matter where on the screen it
        // opens.
        const std::string at = "xdotool mousemove --window " + dialog + ' ';
        TestScreen::Run(at + "30 86 click 1");
        TestScreen::Run(at + "190 120 click 1");
    }

    TestScreen m_screen;
};

// Choosing a format with the keyboard; the dialog then ends with OK.
TEST_F(SettingsDialogTest, TakesTheFormatFromItsListUnlessThatIsLeftWithEscape)
{
    const struct
    {
        const char* m_pKeys;
        // The cases build on each other: the 5 expected after Escape is the one that the first
        // case stored, so their order matters.
        int m_nFormat;
    } cases[] = {{"f Return", 5}, {"s Escape", 5}, {"Home Return", 0}};
    for (const auto& test : cases)
    {
        // Errors go into the same pipe, to be shown if the program fails. The e keeps the pipe
        // from being inherited by the xdotool runs that follow.
        FILE* pProgram = popen((GetPlayer() + " --settings 2>&1").c_str(), "re");
        const std::string dialog = WaitForDialog();
        // Tells whether a list appeared within two seconds. A click that came too early is thus
        // repeated by the wait below.
        const auto click = [&]   // lists open no sooner than half a second after they closed, or were made
        {
            TestScreen::Run("xdotool mousemove --window " + dialog + " 300 50 click 1");
            return WaitFor([] { return !TestScreen::GetMenus().empty(); }, std::chrono::seconds(2));
        };
        ASSERT_TRUE(WaitFor(click, std::chrono::seconds(20)));
        TestScreen::Run("xdotool key " + std::string(test.m_pKeys));
        // The list has taken the keys before; this Return is for the dialog itself.
        TestScreen::Run("xdotool key Return");
        std::string output;
        // Reads until the program closes its output, so pclose does not wait for one that is still
        // blocked on a full pipe.
        for (int c = 0; (c = getc(pProgram)) != EOF;)
            output += char(c);
        EXPECT_EQ(pclose(pProgram), 0) << output;
        EXPECT_EQ(KxRegistryKey(L"Zones\\0\\ALSA").GetInt(L"ALSA Output Format", -1), test.m_nFormat) << test.m_pKeys;
    }
}

// As a listener meets it. Places are those of the dialog at scale 1.
TEST_F(SettingsDialogTest, StoresWhatWasChosenWithOK)
{
    std::future<std::string> player = ShowSettings();
    const std::string at = "xdotool mousemove --window " + WaitForDialog() + ' ';
    // Button 5 is the wheel turned down, which moves the format from the first entry to the next,
    // 1.
    TestScreen::Run(at + "250 52 click 5");
    TestScreen::Run(at + "30 86 click 1");
    // The point and the apostrophe must be skipped, giving 1300000. Likewise the 250 below must
    // survive the letters after it.
    TestScreen::Run(at + "190 120 click 1 type \"1.300'000\"");
    TestScreen::Run("xdotool key Tab type '250 abc'");
    TestScreen::Run("xdotool key Return");
    EXPECT_TRUE(player.get().ends_with("0"));
    const CALSASettings stored = CALSASettings::Load(0);
    EXPECT_EQ(stored.m_nOutputFormat, 1);
    EXPECT_TRUE(stored.m_bOutputDSD);
    EXPECT_EQ(stored.m_nBufferTime, 1300000);
    EXPECT_EQ(stored.m_nPeriodTime, 250);

    player = ShowSettings();
    // Clears the box and leaves with Escape: the exit code is still 0, but the stored setting must
    // stay on.
    TestScreen::Run("xdotool mousemove --window " + WaitForDialog() + " 30 86 click 1 key Escape");
    EXPECT_TRUE(player.get().ends_with("0"));
    EXPECT_TRUE(CALSASettings::Load(0).m_bOutputDSD);
}

TEST_F(SettingsDialogTest, StaysOpenWhenNothingCanBeStored)
{
    const KxApp app;
    // Writing past the file size limit raises this signal, which would end the process. Ignored,
    // it lets the write fail with an error instead.
    signal(SIGXFSZ, SIG_IGN);
    std::thread listener(
        []
        {
            const std::string dialog = WaitForDialog();
            rlimit limit;
            getrlimit(RLIMIT_FSIZE, &limit);
            // Only the soft limit drops to 0. The hard limit stays, so the process may raise the
            // soft one again.
            const rlimit fullDisk{0, limit.rlim_max};
            // The limit holds for the whole process, and so also for the thread that shows the
            // dialog.
            setrlimit(RLIMIT_FSIZE, &fullDisk);
            Check(dialog);
            TestScreen::Run("xdotool key Return");
            EXPECT_TRUE(WaitFor([&] { return !GetActiveWindow().empty() && GetActiveWindow() != dialog; }));
            setrlimit(RLIMIT_FSIZE, &limit);
            EXPECT_FALSE(CALSASettings::Load(0).m_bOutputDSD);
            TestScreen::Run("xdotool key Return");   // closes the message
            EXPECT_TRUE(WaitFor([&] { return GetActiveWindow() == dialog; }));
            // With the limit lifted, the same dialog must now store the box that was ticked before
            // the failure.
            TestScreen::Run("xdotool key Return");
        });
    EXPECT_EQ(CALSAPlugin().DoCommand(KX_AUDIO_OUTPUT_COMMAND_CONFIGURE, 0), 0);
    listener.join();
    EXPECT_TRUE(CALSASettings::Load(0).m_bOutputDSD);
}

// A dialog that opens below the pointer hears of no move, and the pointer may leave in one jump.
TEST_F(SettingsDialogTest, ShowsNoFieldAsPointedAtOnceThePointerHasGone)
{
    const auto getPicture = [](const std::string& dialog)
    { return TestScreen::Run("import -window " + dialog + " rgb:- 2>/dev/null | md5sum"); };
    std::string untouched;
    for (const bool bBelowPointer : {false, true})
    {
        std::future<std::string> player = ShowSettings();
        const std::string dialog = WaitForDialog();
        // The first round finds the reference picture: exchange returns the previous picture while
        // untouched already holds the new one, so the wait ends when two in a row are equal.
        if (!bBelowPointer)   // once it stays the same
            EXPECT_TRUE(WaitFor([&] { return std::exchange(untouched, getPicture(dialog)) == untouched; }));
        else
        {
            // Here the field must first show that it is pointed at; otherwise the return to the
            // untouched picture would prove nothing.
            EXPECT_TRUE(WaitFor([&] { return getPicture(dialog) != untouched; }));
            TestScreen::Run("xdotool mousemove 1 1");
            EXPECT_TRUE(WaitFor([&] { return getPicture(dialog) == untouched; }));
        }
        // Leaves the pointer over a field, so that the dialog of the next round opens below it.
        TestScreen::Run("xdotool mousemove --window " + dialog + " 190 120 key Escape");
        EXPECT_TRUE(player.get().ends_with("0"));
    }
}

TEST_F(SettingsDialogTest, WarnsOfAFormatThatTheDeviceDoesNotTake)
{
    const KxApp app;
    SetDevice(L"only24");
    for (const auto& [pAnswer, nStored] : {std::pair("Escape", 4), std::pair("Return", 0)})
    {
        // Set anew in each round, so that neither answer builds on what the other stored.
        Set(L"ALSA Output Format", 4);
        std::thread listener(
            [pAnswer = pAnswer]
            {
                const std::string dialog = WaitForDialog();
                TestScreen::Run("xdotool key Return");
                // The window that takes the keyboard from the dialog is the warning; the answer
                // must not be sent before it is there.
                EXPECT_TRUE(WaitFor([&] { return !GetActiveWindow().empty() && GetActiveWindow() != dialog; }));
                TestScreen::Run(std::string("xdotool key ") + pAnswer);
            });
        std::thread player([] { CALSAPlugin().DoCommand(KX_AUDIO_OUTPUT_COMMAND_CONFIGURE, 0); });
        player.join();
        listener.join();
        EXPECT_EQ(CALSASettings::Load(0).m_nOutputFormat, nStored) << pAnswer;
    }
}

// The album ends while its listener still looks at the settings.
TEST_F(SettingsDialogTest, OutlivesItsOutput)
{
    const KxApp app;
    auto pOutput = std::make_unique<CALSAPlugin>();
    // pthread_self is evaluated here, in the thread that is about to call DoCommand, and not in
    // the new one.
    std::thread player(
        [&, thread = pthread_self()]
        {
            const std::string dialog = WaitForDialog();
            // By default this signal ends the process, so the test only goes on if the open dialog
            // has provided for it.
            pthread_kill(thread, SIGPIPE);   // as when the X server dies while something is sent to it
            // DoCommand is still running on this object. From here on the dialog must store its
            // settings without it.
            pOutput.reset();
            Check(dialog);
            TestScreen::Run("xdotool key Return");
        });
    EXPECT_EQ(pOutput->DoCommand(KX_AUDIO_OUTPUT_COMMAND_CONFIGURE, 0), 0);
    player.join();
    EXPECT_TRUE(CALSASettings::Load(0).m_bOutputDSD);
}

TEST_F(SettingsDialogTest, LeavesTheMusicAlone)
{
    const KxApp app;   // dialogs belong to a program that has one
    auto pOutput = std::make_unique<CALSAPlugin>();
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    KxAudioFormat format = stream;
    ASSERT_EQ(pOutput->Open(&format, &stream), 0);

    const std::vector<uint8_t> noise = MakeNoise(40000);
    std::atomic<bool> bOpen{true};
    // Needs no atomic: it is read only after the player thread has been joined.
    size_t nPlayed = 0;
    std::thread player(
        [&]
        {
            // The flag is looked at between rounds only, so what was played is a whole number of
            // copies of the noise.
            for (; bOpen; nPlayed++)
            {
                for (PieceSource source(noise, {9999}); !source.IsAtEnd();)
                    pOutput->Write(&source);
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            }
        });
    std::thread listener(
        []
        {
            Check(WaitForDialog());
            TestScreen::Run("xdotool key Return");
        });
    EXPECT_EQ(pOutput->DoCommand(KX_AUDIO_OUTPUT_COMMAND_CONFIGURE, 0), 0);
    bOpen = false;
    listener.join();
    player.join();
    // The output is destroyed before the capture is read, so that no data is still on its way.
    pOutput.reset();

    const std::vector<uint8_t> captured = GetCaptured();
    ASSERT_EQ(captured.size(), nPlayed * noise.size());
    for (size_t n = 0; n < nPlayed; n++)
        ASSERT_EQ(std::memcmp(&captured[n * noise.size()], noise.data(), noise.size()), 0) << n;
}

TEST_F(SettingsDialogTest, OpensOnceAtATime)
{
    const KxApp app;
    CALSAPlugin output;
    std::thread listener(
        [&]
        {
            const std::string dialog = WaitForDialog();
            // Both calls must answer at once, for the same output and for another: the dialog is
            // closed only after them, so a call that waited for it would never return.
            EXPECT_EQ(output.DoCommand(KX_AUDIO_OUTPUT_COMMAND_CONFIGURE, 0), -1);
            EXPECT_EQ(CALSAPlugin().DoCommand(KX_AUDIO_OUTPUT_COMMAND_CONFIGURE, 0), -1);
            TestScreen::Run("xdotool mousemove --window " + dialog + " 30 86 click 1 key Escape");
        });
    EXPECT_EQ(output.DoCommand(KX_AUDIO_OUTPUT_COMMAND_CONFIGURE, 0), 0);
    listener.join();
}

// In a process of its own, which ends as a player does whose settings are open in a thread.
TEST(SettingsDialogDeathTest, PlayersMayEndMeanwhile)
{
    // The child process starts the test program anew instead of going on from a fork, so it has no
    // state from earlier tests.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto runPlayer = [](bool bDetach)
    {
        const TestScreen screen;
        const std::string library = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "libKxOutput.so";
        void* pLibrary = dlopen(library.c_str(), RTLD_NOW);
        reinterpret_cast<decltype(&Attach)>(dlsym(pLibrary, "Attach"))(nullptr);
        IKxAudioOutput* pOutput = nullptr;
        reinterpret_cast<decltype(&GetOutputPlugin)>(dlsym(pLibrary, "GetOutputPlugin"))(KX_ALSA_OUTPUT, &pOutput);
        // Static, because the exit handler can capture nothing and the detached thread may outlast
        // this function's locals.
        static std::atomic<int> s_nAnswer{0};
        std::thread([pOutput] { s_nAnswer = pOutput->DoCommand(KX_AUDIO_OUTPUT_COMMAND_CONFIGURE, 0); }).detach();
        TestScreen::Run("timeout 60 xdotool search --sync --onlyvisible --classname 'Velmora Popup Class'");
        // Libraries that the dialog uses clean up like this: they, too, were first asked when it opened.
        atexit(
            []
            {
                // Exit handlers run in reverse order, so this one precedes those registered before
                // the dialog opened. If DoCommand has not answered -1 in time, _exit gives the
                // code that fails the test and skips the other handlers.
                if (!WaitFor([] { return s_nAnswer == -1; }))
                    _exit(1);
            });
        if (bDetach)
            reinterpret_cast<decltype(&Detach)>(dlsym(pLibrary, "Detach"))();
        exit(0);
    };
    for (const bool bDetach : {false, true})
        EXPECT_EXIT(runPlayer(bDetach), testing::ExitedWithCode(0), "");
}

TEST_F(SettingsDialogTest, NeedsADisplay)
{
    // Takes DISPLAY away from this one program only; the test's own screen stays.
    EXPECT_EQ(TestScreen::Run("env -u DISPLAY " + GetPlayer() + " --settings"),
              "There is no display on which the settings could be shown.");
}
