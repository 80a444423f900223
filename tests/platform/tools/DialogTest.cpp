/*
 * Shows the dialogs of the tools library and checks the answers, once without a display and
 * otherwise on a test screen. ShowMessageBox blocks its caller, so a helper thread is started
 * first; it waits until the window has the keyboard, checks that something was painted and then
 * sends keys with xdotool. The requests allocate and free their texts through the shared s_pTools,
 * which SetUp must fill before the first request is built.
 */
#include "interfaces/IKxDialogService.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxMainThreadMessageManager.h"
#include "interfaces/KxMessageBoxRequest.h"
#include "tests/UI/Screen.h"
#include "tests/platform/display/PlainWindow.h"
#include "tests/platform/tools/ToolsTest.h"

#include <X11/Xlib.h>
#include <X11/keysym.h>
#include <algorithm>
#include <array>
#include <atomic>
#include <fstream>
#include <thread>

namespace
{

IKxTools* s_pTools;

wchar_t* CreateText(const std::wstring& text = L"")
{
    // The terminator is allocated and copied too, so an empty text is a buffer of one character
    // and not null.
    auto* result = static_cast<wchar_t*>(s_pTools->Alloc((text.size() + 1) * sizeof(wchar_t)));
    std::copy_n(text.c_str(), text.size() + 1, result);
    return result;
}

void SetText(wchar_t*& pText, const wchar_t* pNew)
{
    // The old text is freed before the new one is copied, so pNew must not point into it.
    s_pTools->Free(pText);
    pText = CreateText(pNew);
}

// Every text of a request but those of the buttons.
auto GetTexts(KxMessageBoxRequest& request)
{
    // The constructor and destructor both walk this list of addresses. A text left out would be
    // neither set nor freed by them.
    return std::array{&request.m_pText,
                      &request.m_pCaption,
                      &request.m_pCheckText,
                      &request.m_pCheckButtonText,
                      &request.m_pCheckExtraText,
                      &request.m_pFirstChoice,
                      &request.m_pSecondChoice,
                      &request.m_pInputDefault,
                      &request.m_pExtraButtonText,
                      &request.m_pPressedButton,
                      &request.m_pInput};
}

class HeadlessDialogTest : public ToolsTest
{
protected:
    void SetUp() override
    {
        // DISPLAY has to go before the base class sets up the tools, or they could still find a
        // screen.
        unsetenv("DISPLAY");
        ToolsTest::SetUp();
        s_pTools = m_pTools;
    }
};

class DialogTest : public ToolsTest
{
protected:
    void SetUp() override
    {
        ToolsTest::SetUp();
        s_pTools = m_pTools;
        m_pDialogs = m_pTools->GetDialogService(true);
    }

    static bool HasKeyboard(const std::string& title)
    {
        return TestScreen::Run("xdotool getwindowfocus getwindowname") == title;
    }
    // Plays the user as soon as a window with this title has the keyboard.
    static std::jthread Answer(const std::string& title, const std::string& command)
    {
        // The captures are copies, since the thread goes on after the arguments of this function
        // are gone.
        return std::jthread(
            [=]
            {
                // xdotool sends its keys to the window with the focus, so pressing them earlier
                // could reach another window.
                EXPECT_TRUE(WaitFor([&] { return HasKeyboard(title); })) << title;
                // %k gives the number of distinct colours; a window that was mapped but not yet
                // drawn would give 1.
                EXPECT_NE(TestScreen::Run("import -window $(xdotool getwindowfocus) -format %k info:"), "1")
                    << title << " is of one colour";
                TestScreen::Run(command);
            });
    }

    const TestScreen m_screen;   // made before the library looks for one
    IKxDialogService* m_pDialogs = nullptr;
};

class Owner final : public PlainWindow
{
public:
    void EnableWindow(bool bEnable) override
    {
        m_bEnabled = bEnable;
        // Counting calls as well as keeping the state shows that a window was disabled in between,
        // even if it ends up enabled.
        m_nChanges++;
    }
    bool IsWindowEnabled(bool) override { return m_bEnabled; }

    bool m_bEnabled = true;
    int m_nChanges = 0;
};

class Counter final : public IKxMainThreadCallback, public IKxWaitMessageCallback
{
public:
    int OnMainThreadMessage(uint32_t, int64_t) override { return ++m_nCalls; }
    void OnCancel() override { ++m_nCalls; }

    // Atomic, so a test can poll the count whichever thread makes the callback.
    std::atomic<int> m_nCalls = 0;
};

}   // namespace

// The side that asks for a box brings these.
KxMessageBoxRequest::KxMessageBoxRequest()
{
    // Each text starts as an allocated empty string, so SetText can free the old one without a
    // special case.
    for (wchar_t** ppText : GetTexts(*this))
        *ppText = CreateText();
    for (wchar_t*& pText : m_apButtonTexts)
        pText = CreateText();
}

KxMessageBoxRequest::~KxMessageBoxRequest()
{
    for (wchar_t** ppText : GetTexts(*this))
        s_pTools->Free(*ppText);
    for (wchar_t* pText : m_apButtonTexts)
        s_pTools->Free(pText);
}

TEST_F(HeadlessDialogTest, AnswersMessageBoxesAsIfClosed)
{
    IKxDialogService* dialogs = m_pTools->GetDialogService(true);
    const struct
    {
        uint32_t m_nStyle, m_nFirst, m_nSecond;
        // A closed box answers with its only button or with the second of two: style 4 with
        // buttons 6 and 7 gives 7.
        int m_nAnswer;
    } cases[] = {{0, 1, 1, 1}, {4, 6, 7, 7}, {1, 1, 2, 2}};
    for (const auto& box : cases)
    {
        KxMessageBoxRequest request;
        dialogs->SetMessageBoxStyle(&request, box.m_nStyle, box.m_nFirst, box.m_nSecond);
        testing::internal::CaptureStderr();
        dialogs->ShowMessageBox(&request, true);
        EXPECT_EQ(testing::internal::GetCapturedStderr(), ": \n");
        // The cast views the pointer member in place as a KxString, which relies on that type
        // being laid out as a single pointer.
        EXPECT_EQ(dialogs->GetButtonId(reinterpret_cast<const KxString&>(request.m_pPressedButton)), box.m_nAnswer);
    }
}

TEST_F(DialogTest, AsksWhileTheProgramGoesOn)
{
    const struct
    {
        const char* m_pCommand;
        const wchar_t* m_pAnswer;
    } aCases[] = {{"xdotool key Return", L"Yes"},
                  {"xdotool key Tab Return", L"No"},
                  {"xdotool key Tab shift+Tab space", L"Yes"},
                  {"xdotool key Escape", L"No"},
                  {"xdotool key alt+F4", L"No"}};
    for (const auto& test : aCases)
    {
        KxMessageBoxRequest request;
        SetText(request.m_pCaption, L"Question");
        SetText(request.m_pText, L"Stop playing?");
        m_pDialogs->SetMessageBoxStyle(&request, 4, 6, 7);
        Counter counter;
        // Posted before the box opens and expected to have arrived when it returns, this shows
        // that messages are delivered while ShowMessageBox blocks.
        m_pTools->GetMainThreadMessageManager(true)->Post(&counter, 1, 0);
        // As the last object declared in the loop, the thread is joined first, before the counter
        // and the request go away and before the next case opens a box of the same title.
        const std::jthread user = Answer("Question", test.m_pCommand);
        m_pDialogs->ShowMessageBox(&request, true);
        EXPECT_STREQ(request.m_pPressedButton, test.m_pAnswer) << test.m_pCommand;
        EXPECT_EQ(counter.m_nCalls, 1);
    }
}

TEST_F(DialogTest, GivesTheKeyboardBackToTheWindowThatAsked)
{
    IKxDisplayService* display = m_pTools->GetDisplayService(true);
    _XDisplay* x = display->GetDisplay(0);
    Owner owner;
    owner.m_nWindow = XCreateSimpleWindow(x, DefaultRootWindow(x), 0, 0, 300, 200, 0, 0, 0);
    XStoreName(x, owner.m_nWindow, "Owner");
    XMapWindow(x, owner.m_nWindow);
    // Xlib holds requests back in a buffer. Without the flush the window might not appear while
    // the test only polls through xdotool.
    XFlush(x);
    display->GetWindowRegistry(true)->Register(owner.m_nWindow, &owner);
    ASSERT_TRUE(WaitFor([] { return HasKeyboard("Owner"); }));

    // The first round has a window manager that can pass the focus on. In the second it is gone,
    // and the focus must return to the owner without its help.
    for (const bool bManaged : {true, false})
    {
        if (!bManaged)
        {
            TestScreen::Run("openbox --exit");
            // Setting the focus before the manager has let go of it could be undone by its exit.
            ASSERT_TRUE(WaitFor([] { return !HasKeyboard("Owner"); }));
            XSetInputFocus(x, owner.m_nWindow, RevertToParent, CurrentTime);
        }
        KxMessageBoxRequest request;
        SetText(request.m_pCaption, L"Information");
        m_pDialogs->SetMessageBoxStyle(&request, 0, 1, 1);
        const std::jthread user = Answer("Information", "xdotool key Return");
        m_pDialogs->ShowMessageBox(&request, true);
        EXPECT_TRUE(WaitFor([] { return HasKeyboard("Owner"); }));
        EXPECT_TRUE(owner.m_bEnabled);
        // Two calls are one to disable and one to enable the owner; the exchange sets the count
        // back to 0 for the next round.
        EXPECT_EQ(std::exchange(owner.m_nChanges, 0), 2);
    }
    std::unique_ptr<IKxWaitMessage> message(
        m_pDialogs->CreateWaitMessage(L"Loading...", 0, 0, false, 0, 0, nullptr, 0, 0));
    EXPECT_TRUE(WaitFor([] { return HasKeyboard("Loading..."); }));
    // Destroying the wait message closes its window, which must return the focus just as a message
    // box does, still without a window manager.
    message.reset();
    EXPECT_TRUE(WaitFor([] { return HasKeyboard("Owner"); }));
    display->GetWindowRegistry(true)->Unregister(owner.m_nWindow);
}

TEST_F(DialogTest, TakesATextAndACheckMark)
{
    KxMessageBoxRequest request;
    SetText(request.m_pCaption, L"Name");
    SetText(request.m_pInputDefault, L"Old?");
    SetText(request.m_pCheckText, L"Remember");
    request.m_bShowInput = true;
    m_pDialogs->SetMessageBoxStyle(&request, 1, 1, 2);
    // Else xdotool changes the layout around each key, quicker than any program can follow. Not keys 201 and 202:
    // since xkb-data 2.48 it holds Shift or Ctrl with them, whatever they mean.
    KeySym keys[] = {XK_Cyrillic_ya, XK_Greek_omega, XK_ccaron, XK_dead_acute};
    // Four keycodes from 208 on get one symbol each.
    XChangeKeyboardMapping(m_pTools->GetDisplayService(true)->GetDisplay(0), 208, 1, keys, int(std::size(keys)));
    // The caret starts behind "Old?", so BackSpace removes the question mark and the rest is
    // appended; the dead accent and "e" join into one letter. Then shift+Tab reaches the check
    // box, space marks it and Return presses OK.
    const std::jthread user = Answer("Name", "xdotool key BackSpace space a B Cyrillic_ya Greek_omega ccaron KP_1 "
                                             "dead_acute e shift+Tab space Return");
    m_pDialogs->ShowMessageBox(&request, true);
    EXPECT_STREQ(request.m_pPressedButton, L"OK");
    EXPECT_STREQ(request.m_pInput, L"Old aBяωč1é");
    EXPECT_TRUE(request.m_bChecked);
}

TEST_F(DialogTest, ShowsAWaitMessageOfABusyProgram)
{
    // Declared before the message, the counter outlives it, so no callback can reach a destroyed
    // object.
    Counter counter;
    const std::unique_ptr<IKxWaitMessage> message(
        m_pDialogs->CreateWaitMessage(L"Loading...", 50, 0, true, 0, 0, &counter, 1, 0));
    message->Update(L"", L"https://example.com/list", 40);
    const std::jthread user = Answer("Loading...", "xdotool key Return");
    EXPECT_TRUE(WaitFor([&] { return counter.m_nCalls == 1; }));
}

TEST_F(DialogTest, ChoosesWithTheDesktopsProgram)
{
    const std::filesystem::path folder = m_home.GetFolder() / "bin";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "zenity")
        << "#!/bin/sh\nprintf '%s\\n' \"$@\" > \"${0%/*}/words\"\necho \"/m\303\274sic/\351 b.png\"\n";
    std::filesystem::permissions(folder / "zenity", std::filesystem::perms::owner_all);
    // The value is copied because setenv may invalidate the pointer that getenv returned.
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
    const std::wstring chosen =
        Take(m_pDialogs->BrowseForFile(7, L"/a \"b\"; $(c)", L"--title", L"Pictures|*.png;*.jpg|All|*"));
    setenv("PATH", path.c_str(), 1);
    EXPECT_EQ(chosen, L"/m\u00FCsic/\xDCE9 b.png") << "a name from before UTF-8";
    std::ifstream words(folder / "words");
    EXPECT_EQ(std::string(std::istreambuf_iterator(words), {}),
              "--file-selection\n--title=--title\n--filename=/a \"b\"; $(c)\n--file-filter=Pictures | *.png "
              "*.jpg\n--file-filter=All | *\n--attach=7\n");
}
