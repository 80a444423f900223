/*
 * Drives the display service against a running X display: windows are made with plain Xlib calls,
 * xdotool or a second connection plays the user, and the results come back through the event
 * queue. ListeningWindow turns callbacks into lines of text and a few fields, and the fixture
 * pumps the queue until a condition on them holds. Create registers a window before it is mapped,
 * and Destroy unregisters it while the object is still alive. The later tests take the display,
 * the focus or the window away and check that the service carries on.
 */
#include "interfaces/IKxCmdTargetEvents.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxMainThreadMessageManager.h"
#include "interfaces/KxDrawTarget.h"
#include "interfaces/KxNativeEvent.h"
#include "interfaces/XdndState.h"
#include "tests/UI/Screen.h"
#include "tests/platform/display/PlainWindow.h"
#include "tests/platform/tools/ToolsTest.h"

#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/extensions/Xrandr.h>
#include <X11/extensions/shape.h>
#include <X11/keysym.h>
#include <functional>
#include <future>
#include <thread>

// No reference here ever means a foreign window.
void KxWndPtr::AttachHandle(unsigned long, bool)
{
    // Both arguments are ignored, so the reference is released whatever handle comes in.
    Release();
}

namespace
{

using namespace std::chrono_literals;

// Writes down what it is told, keys and characters as numbers.
class ListeningWindow : public PlainWindow, public IKxCmdTargetEvents, public IKxMainThreadCallback
{
public:
    // Add returns 0, so the 1 added here makes the result nonzero for the chosen message alone.
    // That nonzero result is what keeps the event from going on to OnKeyDown.
    int64_t OnMessage(uint32_t nMessage, uint64_t wParam, uint64_t) override
    {
        if (nMessage == m_nUsedUp)
            return Add("used " + std::to_string(wParam)) + 1;
        return 0;
    }
    int64_t OnClose() override { return Add("close"); }
    int64_t OnDestroy() override { return Add("destroy"); }
    // The comparison adds 1 or 0, so a paint counts only when the target names this window. The
    // rectangle is kept either way.
    void OnPaint(const KxDrawTarget* pTarget, KxRect rect) override
    {
        m_painted = rect;
        m_nPaints += pTarget->m_nWindow == m_nWindow;
    }
    void OnSizeMessage(uint32_t, int nWidth, int nHeight) override { m_size = {nWidth, nHeight}; }
    // The position goes into a field and not into m_lines, because the number of motion events
    // varies and would upset the tests that compare the whole list.
    int64_t OnMouseMove(const KxPoint& point) override
    {
        m_pointer = point;
        return 0;
    }
    int64_t OnLButtonDown(const KxPoint& point) override { return Add("left down", point); }
    int64_t OnLButtonUp(const KxPoint& point) override { return Add("left up", point); }
    int64_t OnRButtonDown(const KxPoint& point) override { return Add("right down", point); }
    int64_t OnRButtonUp(const KxPoint& point) override { return Add("right up", point); }
    int64_t OnXButtonDown(const KxPoint&, int nButton) override { return Add("extra " + std::to_string(nButton)); }
    int64_t OnMouseWheel(int16_t nDelta, const KxPoint&) override { return Add("wheel " + std::to_string(nDelta)); }
    int64_t OnMouseHWheel(int16_t nDelta, const KxPoint&) override { return Add("hwheel " + std::to_string(nDelta)); }
    // An x of -1 marks a menu that was asked for with the keyboard and so has no pointer position.
    bool OnContextMenu(const KxWndPtr& source, const KxPoint& screen) override
    {
        EXPECT_EQ(source.Get(), this);
        Add(screen.x == -1 ? "menu by key" : "menu");
        return true;
    }
    int64_t OnKeyDown(uint32_t nKey, uint32_t, uint32_t) override { return Add("key " + std::to_string(nKey)); }
    int64_t OnKeyUp(uint32_t, uint32_t, uint32_t) override { return Add("key up"); }
    // A wchar_t holds a whole code point on Linux, so an emoji adds one character to m_text and
    // not two.
    int64_t OnChar(uint32_t nCharacter, uint32_t, uint32_t) override
    {
        m_text += wchar_t(nCharacter);
        return 0;
    }
    // The ending "from" or "to" appears only when the other window is known, which lets a test
    // tell a move between its own windows from focus that came from outside.
    void OnSetFocus(const KxWndPtr& other) override { Add(other.IsValid() ? "focus from" : "focus"); }
    void OnKillFocus(const KxWndPtr& other) override { Add(other.IsValid() ? "no focus to" : "no focus"); }
    int64_t OnUserMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam) override
    {
        m_parameters = {wParam, lParam};
        return Add("user " + std::to_string(nMessage));
    }
    void OnCmdTargetTimer(uint32_t nId) override { Add("timer " + std::to_string(nId)); }
    // The thread is noted before Add, so it is already set when a test sees the line.
    int OnMainThreadMessage(uint32_t nMessage, int64_t) override
    {
        m_thread = std::this_thread::get_id();
        return int(Add("message " + std::to_string(nMessage)));
    }

    // The line is stored first and m_onLine runs last, because that callback may delete this
    // window. Neither this method nor the overrides that call it may touch a member after the
    // callback.
    int64_t Add(std::string line)
    {
        m_lines.push_back(std::move(line));
        if (m_onLine)
            m_onLine();
        return 0;
    }
    int64_t Add(const std::string& name, KxPoint point)
    {
        return Add(name + " " + std::to_string(point.x) + "," + std::to_string(point.y));
    }
    bool Has(const std::string& line) const { return std::find(m_lines.begin(), m_lines.end(), line) != m_lines.end(); }

    std::vector<std::string> m_lines;
    std::function<void()> m_onLine;
    std::wstring m_text;
    KxRect m_painted{};
    int m_nPaints = 0;
    KxSize m_size{};
    KxPoint m_pointer{};
    std::pair<uint64_t, uint64_t> m_parameters;
    std::thread::id m_thread;
    uint32_t m_nUsedUp = 0;
};

class DisplayTest : public ToolsTest
{
protected:
    // The assertion leaves SetUp before a null service is used, and GoogleTest then doesn't run
    // the test body.
    void SetUp() override
    {
        ToolsTest::SetUp();
        m_pService = m_pTools->GetDisplayService(true);
        ASSERT_NE(m_pService, nullptr);
        m_pDisplay = m_pService->GetDisplay(0);
    }

    // As a toolkit makes its windows: no focus events asked for, motion as hints.
    void Create(ListeningWindow& window, int nWidth = 200, int nHeight = 100)
    {
        // The window is made but not mapped, which is left to Show or to the test. Registering it
        // at once ties the X id to the object before any of its events are pumped.
        window.m_nWindow = XCreateSimpleWindow(m_pDisplay, DefaultRootWindow(m_pDisplay), 50, 60, unsigned(nWidth),
                                               unsigned(nHeight), 0, 0, 0xFFFFFF);
        m_pService->GetWindowRegistry(true)->Register(window.m_nWindow, &window);
        XSizeHints hints{};
        hints.flags = PPosition;
        XSetWMNormalHints(m_pDisplay, window.m_nWindow, &hints);
        // With motion hints the server may send one motion event and then hold back the rest until
        // the pointer is queried or a button or key changes. Whoever handles the event has to ask
        // for the position.
        XSelectInput(m_pDisplay, window.m_nWindow,
                     KeyPressMask | KeyReleaseMask | ButtonPressMask | ButtonReleaseMask | PointerMotionMask |
                         PointerMotionHintMask | ExposureMask | StructureNotifyMask | PropertyChangeMask);
        // A window manager sends a message to a window that lists this protocol. Without it,
        // closing would typically cut the whole connection and OnClose would have nothing to
        // report.
        Atom close = XInternAtom(m_pDisplay, "WM_DELETE_WINDOW", False);
        XSetWMProtocols(m_pDisplay, window.m_nWindow, &close, 1);
    }
    void Show(ListeningWindow& window)
    {
        XMapWindow(m_pDisplay, window.m_nWindow);
        // Both conditions matter: xdotool's keys go to the focused window, and a first paint shows
        // that the window is mapped. The lines are cleared afterwards, so that a test starts with
        // an empty list.
        ASSERT_TRUE(RunUntil([&] { return window.m_nPaints > 0 && GetFocus() == &window; }));
        window.m_lines.clear();
    }
    void Destroy(ListeningWindow& window)
    {
        // The X window goes first, then the registry entry, then the flag that IsWindow and
        // IsDestroyed answer from. The object itself stays and belongs to the caller.
        XDestroyWindow(m_pDisplay, window.m_nWindow);
        m_pService->GetWindowRegistry(true)->Unregister(window.m_nWindow);
        window.m_bExists = false;
    }
    // Asks the service and not the X server, so the answer can be a control that has no X window
    // of its own. Null means that none of the registered windows has the focus.
    KxWnd* GetFocus() { return m_pService->GetFocusManager(true)->GetFocus(true).Get(); }

    // The queue is asked for anew on each call, since it can be null, for example on a second
    // thread while this one has windows. That counts as no event handled.
    bool ProcessEvent()
    {
        IKxEventQueue* pQueue = m_pService->GetEventQueue(true);
        return pQueue && pQueue->ProcessEvent(&m_event);
    }
    template <typename T>
    bool RunUntil(T condition)
    {
        // The condition is tested before an event is taken, so a goal already met costs no
        // waiting, and again right after it, so the pumping stops at the event that met it.
        return WaitFor([&] { return condition() || (ProcessEvent() && condition()); });
    }
    bool RunUntilLine(ListeningWindow& window, const std::string& line)
    {
        return RunUntil([&] { return window.Has(line); });
    }
    static std::string GetTarget(const ListeningWindow& window)
    {
        return " --window " + std::to_string(window.m_nWindow);
    }

    // Is constructed together with the fixture object, and so before SetUp asks for the display
    // service.
    TestScreen m_screen;
    IKxDisplayService* m_pService = nullptr;
    _XDisplay* m_pDisplay = nullptr;
    KxNativeEvent m_event;
};

using Lines = std::vector<std::string>;

}   // namespace

TEST_F(DisplayTest, PointerEventsArriveInOrder)
{
    ListeningWindow window;
    Create(window);
    Show(window);
    TestScreen::Run("xdotool mousemove" + GetTarget(window) +
                    " 20 30 click 1 click 3 click 4 click 5 click 6 click 7 click 9");
    ASSERT_TRUE(RunUntilLine(window, "extra 2"));
    // Buttons 4 and 5 become wheel steps of 120 and -120, 6 and 7 horizontal steps of -120 and
    // 120, and button 9 becomes extra button 2. As button 9 is clicked last, its line shows that
    // the others have come, and comparing the whole list catches additional or swapped calls.
    EXPECT_EQ(window.m_lines, (Lines{"left down 20,30", "left up 20,30", "right down 20,30", "right up 20,30", "menu",
                                     "wheel 120", "wheel -120", "hwheel -120", "hwheel 120", "extra 2"}));
    // Each motion brings the next hint.
    for (int x = 40; x < 45; x++)
    {
        TestScreen::Run("xdotool mousemove" + GetTarget(window) + " " + std::to_string(x) + " 50");
        // Each position is awaited before the next move, since moves sent without a pause could be
        // merged and an x value skipped.
        EXPECT_TRUE(RunUntil([&] { return window.m_pointer.x == x; })) << window.m_pointer.x;
    }
    Destroy(window);
}

TEST_F(DisplayTest, TypesEveryCharacter)
{
    // Else xdotool changes the layout around each key, quicker than any program can follow. Not keys 201 and 202:
    // since xkb-data 2.48 it holds Shift or Ctrl with them, whatever they mean.
    KeySym keys[] = {XK_adiaeresis, XK_dead_acute, 0x101F600};
    // One keysym is set for each keycode from 208 on: 208 types ä, 209 is the dead accent and 210
    // types U+1F600. X writes such a character as its code point plus 0x1000000, hence 0x101F600.
    XChangeKeyboardMapping(m_pDisplay, 208, 1, keys, int(std::size(keys)));
    for (int n = 0; n < 2; n++)   // the second window opens when the first one is gone
    {
        ListeningWindow window;
        Create(window);
        Show(window);
        TestScreen::Run("xdotool type 'a ä😀'");
        ASSERT_TRUE(RunUntil([&] { return window.m_text.size() >= 4; }));
        TestScreen::Run("xdotool key dead_acute e ctrl+c alt+x BackSpace Menu");
        ASSERT_TRUE(RunUntilLine(window, "menu by key"));
        // The dead accent and the e join into a single é. Ctrl+C, Alt+X and BackSpace must add no
        // text and show up only as keys 67, 88 and 65288.
        EXPECT_EQ(window.m_text, L"a ä😀é");
        EXPECT_TRUE(window.Has("key 67") && window.Has("key 88") && window.Has("key 65288"));
        Destroy(window);
    }
}

TEST_F(DisplayTest, AHeldKeyIsReleasedOnce)
{
    ListeningWindow window;
    Create(window);
    Show(window);
    TestScreen::Run("xdotool keydown b");
    // X normally reports a held key as pairs of release and press. Three characters mean that the
    // key has repeated at least twice, and none of those releases may have come through as a key
    // up.
    ASSERT_TRUE(RunUntil([&] { return window.m_text.size() >= 3; }));
    EXPECT_FALSE(window.Has("key up"));
    TestScreen::Run("xdotool keyup b");
    EXPECT_TRUE(RunUntilLine(window, "key up"));
    Destroy(window);
}

TEST_F(DisplayTest, AMessageCallbackUsesAnEventUp)
{
    ListeningWindow window;
    Create(window);
    Show(window);
    // The key press reaches OnMessage as message 256 with the key 65293 in wParam. Since that call
    // returns 1, the line "used 65293" appears and OnKeyDown stays out of it.
    window.m_nUsedUp = 256;
    TestScreen::Run("xdotool key Return");
    ASSERT_TRUE(RunUntilLine(window, "used 65293"));
    EXPECT_FALSE(window.Has("key 65293"));
    Destroy(window);
}

TEST_F(DisplayTest, MessagesTimersAndTheCloseButtonEndAWait)
{
    ListeningWindow window;
    Create(window);
    Show(window);
    IKxTimerService* timers = m_pService->GetTimerService(true);
    std::thread other(
        [&]
        {
            // Both calls come from a second thread while this one waits for events. Which line
            // arrives first isn't fixed, so the test counts the lines and then looks for each.
            m_pTools->GetMainThreadMessageManager(true)->Post(&window, 5, 0);
            timers->SetTimer(&window, 1, 0, false);
        });
    ASSERT_TRUE(RunUntil([&] { return window.m_lines.size() >= 2; }));
    other.join();
    // The message was posted by the other thread, yet its callback must run on the thread that
    // pumps the events.
    EXPECT_EQ(window.m_thread, std::this_thread::get_id());
    EXPECT_TRUE(window.Has("timer 1") && window.Has("message 5"));

    window.m_lines.clear();
    // With true as the last argument the timer repeats, so one call brings all three lines.
    // KillTimer then returns true once, and false when the timer is already gone.
    timers->SetTimer(&window, 2, 5, true);
    ASSERT_TRUE(RunUntil([&] { return window.m_lines.size() >= 3; }));
    EXPECT_EQ(window.m_lines, (Lines{"timer 2", "timer 2", "timer 2"}));
    EXPECT_TRUE(timers->KillTimer(&window, 2));
    EXPECT_FALSE(timers->KillTimer(&window, 2));

    // The window manager closes the window that it knows to be active.
    const std::string shown = std::to_string(window.m_nWindow);
    ASSERT_TRUE(RunUntil([&] { return TestScreen::Run("xdotool getactivewindow") == shown; }));
    TestScreen::Run("xdotool key alt+F4");
    EXPECT_TRUE(RunUntilLine(window, "close"));
    Destroy(window);
}

TEST_F(DisplayTest, UserMessagesCarryTwoWholeNumbers)
{
    ListeningWindow window;
    Create(window);
    XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.window = window.m_nWindow;
    event.xclient.message_type = XInternAtom(m_pDisplay, "Velmora User Message", False);
    event.xclient.format = 32;
    // The first item is the message number, and each parameter follows as its low half and then
    // its high half: 0x89ABCDEF and 0x1234567 join to 0x123456789ABCDEF.
    const long items[] = {34971, long(0x89ABCDEF), 0x1234567, long(0xFFFFFFFE), 0};
    std::copy(std::begin(items), std::end(items), event.xclient.data.l);
    // An event mask of 0 sends the event to the client that created the window. It arrives
    // although this window is never mapped.
    XSendEvent(m_pDisplay, window.m_nWindow, False, 0, &event);
    ASSERT_TRUE(RunUntilLine(window, "user 34971"));
    // Xlib hands over the items as signed longs, so 0x89ABCDEF and 0xFFFFFFFE arrive as negative
    // numbers. They must be cut to 32 bits before they are joined, or their sign would fill the
    // high half.
    EXPECT_EQ(window.m_parameters, std::pair(uint64_t(0x123456789ABCDEF), uint64_t(0xFFFFFFFE)));
    Destroy(window);
}

TEST_F(DisplayTest, DragsReachTheEngineOfTheWindow)
{
    struct CDropWindow : ListeningWindow
    {
        XdndState* GetDropCallbacks() override { return &m_drag; }
        XdndState m_drag;
    };
    // Is static because the handler below captures nothing. It starts as 0, which is no atom, so
    // the wait can end only after the handler has seen the event.
    static Atom s_message;
    CDropWindow window;
    Create(window);
    window.m_drag.m_pHandleEvent = [](XdndState*, XEvent* pEvent)
    {
        s_message = pEvent->xclient.message_type;
        return true;
    };
    XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.window = window.m_nWindow;
    event.xclient.message_type = XInternAtom(m_pDisplay, "XdndEnter", False);
    event.xclient.format = 32;
    XSendEvent(m_pDisplay, window.m_nWindow, False, 0, &event);
    EXPECT_TRUE(RunUntil([&] { return s_message == event.xclient.message_type; }));
    Destroy(window);
}

TEST_F(DisplayTest, ExposedAreasBecomeOnePaint)
{
    ListeningWindow window;
    Create(window);
    Show(window);
    // Each round clears the count and pumps once more. The loop ends with a round that brings no
    // paint, so late exposures don't mix with the two made below.
    while (window.m_nPaints > 0)   // until the window manager is done
    {
        window.m_nPaints = 0;
        ProcessEvent();
    }
    XClearArea(m_pDisplay, window.m_nWindow, 10, 10, 5, 5, True);
    XClearArea(m_pDisplay, window.m_nWindow, 50, 40, 5, 10, True);
    // The True above asks for Expose events, and XSync returns only when the server has handled
    // both requests. Both areas are therefore waiting before the first one is processed.
    XSync(m_pDisplay, False);
    ASSERT_TRUE(RunUntil([&] { return window.m_nPaints > 0; }));
    EXPECT_EQ(window.m_nPaints, 1);
    // The areas run from 10,10 to 15,15 and from 50,40 to 55,50. The smallest rectangle around
    // both is 10,10 to 55,50.
    EXPECT_EQ(
        std::to_array({window.m_painted.left, window.m_painted.top, window.m_painted.right, window.m_painted.bottom}),
        std::to_array({10, 10, 55, 50}));
    XResizeWindow(m_pDisplay, window.m_nWindow, 300, 250);
    EXPECT_TRUE(RunUntil([&] { return window.m_size.cx == 300 && window.m_size.cy == 250; }));
    Destroy(window);
}

TEST_F(DisplayTest, FocusFollowsWindowsAndControls)
{
    ListeningWindow first, second, control;
    // The control never gets an X window: its m_nWindow stays 0, and its parent is the only link
    // to one.
    control.m_pParent = &second;
    IKxFocusManager* focus = m_pService->GetFocusManager(true);
    Create(first);
    Show(first);
    EXPECT_EQ(m_pService->GetFirstWindow(), 0u);
    m_pService->SetFirstWindow(first.m_nWindow);

    // The focus is asked for before the window can be seen.
    Create(second);
    focus->SetFocus(&control);
    // No event is pumped between SetFocus and these checks, so both windows must have been told
    // within the call.
    EXPECT_EQ(first.m_lines, Lines{"no focus to"});
    EXPECT_EQ(control.m_lines, Lines{"focus from"});
    XMapWindow(m_pDisplay, second.m_nWindow);
    const std::string shown = std::to_string(second.m_nWindow);
    ASSERT_TRUE(RunUntil([&] { return TestScreen::Run("xdotool getactivewindow") == shown; }));
    EXPECT_EQ(GetFocus(), &control);
    // The search covers only what lies below the given window, so the control is found under its
    // parent but not under itself. In the same way HasFocus counts a focused child only when its
    // second argument is true.
    EXPECT_EQ(focus->GetFocusBelow(&second, true), &control);
    EXPECT_EQ(focus->GetFocusBelow(&control, true), nullptr);
    EXPECT_TRUE(focus->HasFocus(&second, true, false));
    EXPECT_FALSE(focus->HasFocus(&second, false, false));

    // The user changes windows, and comes back to where the keyboard was.
    TestScreen::Run("xdotool windowactivate " + std::to_string(first.m_nWindow));
    ASSERT_TRUE(RunUntil([&] { return GetFocus() == &first; }));
    TestScreen::Run("xdotool windowactivate " + std::to_string(second.m_nWindow));
    EXPECT_TRUE(RunUntil([&] { return GetFocus() == &control; }));

    Destroy(first);
    // When the first window goes, the role passes to the one that remains, and to 0 when none is
    // left.
    EXPECT_EQ(m_pService->GetFirstWindow(), second.m_nWindow);
    Destroy(second);
    EXPECT_EQ(m_pService->GetFirstWindow(), 0u);
}

// As a busy window manager leaves the focus when one window opens right after another one closed.
TEST_F(DisplayTest, TakesTheFocusThatNobodyHas)
{
    XSetWindowAttributes attributes{};
    // The window manager leaves windows with this attribute alone, so it doesn't move the focus
    // while the test does.
    attributes.override_redirect = True;
    const auto create = [&](int x)
    {
        const Window window = XCreateWindow(m_pDisplay, DefaultRootWindow(m_pDisplay), x, 300, 10, 10, 0, 0, InputOnly,
                                            nullptr, CWOverrideRedirect, &attributes);
        XMapWindow(m_pDisplay, window);
        return window;
    };
    // At x -100 and 10 wide, this window lies wholly off the screen, while the next one can be
    // seen. The service takes the focus back from the first kind and leaves it with the second.
    const Window nobody = create(-100);
    const Window other = create(300);
    const auto getXFocus = [&]
    {
        Window current = 0;
        int revert;
        XGetInputFocus(m_pDisplay, &current, &revert);
        return current;
    };

    ListeningWindow window;
    Create(window);
    XChangeWindowAttributes(m_pDisplay, window.m_nWindow, CWOverrideRedirect, &attributes);
    XSetInputFocus(m_pDisplay, nobody, RevertToPointerRoot, CurrentTime);
    XMapWindow(m_pDisplay, window.m_nWindow);
    m_pService->GetFocusManager(true)->SetFocus(&window);
    ASSERT_TRUE(RunUntil([&] { return getXFocus() == window.m_nWindow; }));
    XSetInputFocus(m_pDisplay, nobody, RevertToPointerRoot, CurrentTime);
    EXPECT_TRUE(RunUntil([&] { return getXFocus() == window.m_nWindow; }));
    // The X focus was lost and taken back in between, but the window hears of it only once.
    EXPECT_EQ(window.m_lines, Lines{"focus"});

    // What the user could type into keeps it.
    XSetInputFocus(m_pDisplay, other, RevertToPointerRoot, CurrentTime);
    EXPECT_TRUE(RunUntil([&] { return !GetFocus(); }));
    EXPECT_EQ(getXFocus(), other);

    // Under Xwayland nobody has it while a native program does.
    XSetInputFocus(m_pDisplay, nobody, RevertToPointerRoot, CurrentTime);
    m_pService->GetFocusManager(true)->SetFocus(&window);
    ASSERT_TRUE(RunUntil([&] { return getXFocus() == window.m_nWindow; }));
    XRRMonitorInfo monitor{};
    // A monitor of this name makes the server look like Xwayland. From then on focus on the window
    // off the screen must be left there, where it was taken back before.
    monitor.name = XInternAtom(m_pDisplay, "XWAYLAND0", False);
    monitor.width = monitor.height = 100;
    XRRSetMonitor(m_pDisplay, DefaultRootWindow(m_pDisplay), &monitor);
    XSetInputFocus(m_pDisplay, nobody, RevertToPointerRoot, CurrentTime);
    EXPECT_TRUE(RunUntil([&] { return !GetFocus(); }));
    EXPECT_EQ(getXFocus(), nobody);
    Destroy(window);
}

TEST_F(DisplayTest, CopiedTextOutlivesItsWindow)
{
    for (const size_t size : {size_t(11), size_t(2'500'000)})   // the second is too long for one request
    {
        ListeningWindow window;
        Create(window);
        XStoreName(m_pDisplay, window.m_nWindow, "Copied text");
        std::string text(size, 'x');
        // The emoji is four bytes long in UTF-8 and replaces four others, so the length stays the
        // same. In the short text 5 letters stand before it and 2 after it.
        text.replace(5, 4, "😀");
        const Atom clipboard = XInternAtom(m_pDisplay, "CLIPBOARD", False);
        const Atom type = XInternAtom(m_pDisplay, "UTF8_STRING", False);
        m_pTools->SetClipboardTargets({L"TARGETS\nUTF8_STRING\n"});
        XSetSelectionOwner(m_pDisplay, clipboard, window.m_nWindow, CurrentTime);
        XDeleteProperty(m_pDisplay, window.m_nWindow, clipboard);
        // The property was deleted first, so appending starts from nothing. The long text goes in
        // as pieces of 1,000,000, 1,000,000 and 500,000 bytes.
        for (size_t n = 0; n < size; n += 1'000'000)
            XChangeProperty(m_pDisplay, window.m_nWindow, clipboard, type, 8, PropModeAppend,
                            reinterpret_cast<const unsigned char*>(text.data() + n),
                            int(std::min(size - n, size_t(1'000'000))));
        // The text is still a property of the window and would vanish with it, so this call is
        // where the service gets to take it over.
        ProcessEvent();
        Destroy(window);
        // Nobody runs the event queue now.
        EXPECT_TRUE(WaitFor([] { return TestScreen::Run("xdotool search --name 'Copied text'").empty(); }));
        // Comparing inside EXPECT_TRUE keeps millions of characters out of a failure message,
        // which names the size instead.
        EXPECT_TRUE(TestScreen::Run("timeout 60 xclip -o -selection clipboard") == text) << size;
        EXPECT_EQ(TestScreen::Run("timeout 60 xclip -o -selection clipboard -t TARGETS"), "TARGETS\nUTF8_STRING");
    }
    // xclip stays in the background to serve the selection. With its output redirected, it doesn't
    // hold open the pipe that the command's output is read from.
    TestScreen::Run("printf other | xclip -i -selection clipboard > /dev/null");
    EXPECT_EQ(TestScreen::Run("xclip -o -selection clipboard"), "other");
}

TEST_F(DisplayTest, HandlersMayDeleteTheirWindow)
{
    for (const char* action : {"click 1", "click 3", "key a", "click 4"})
    {
        auto window = std::make_unique<ListeningWindow>();
        Create(*window);
        Show(*window);
        KxWndPtr reference(window.get());
        // The callback runs inside Add, so the window is deleted while the service is still in the
        // middle of calling its handler. A click also has a release to come, which then finds no
        // window.
        window->m_onLine = [&]
        {
            Destroy(*window);
            window.reset();
        };
        TestScreen::Run("xdotool mousemove" + GetTarget(*window) + " 20 30 " + action);
        EXPECT_TRUE(RunUntil([&] { return !window; })) << action;
        EXPECT_FALSE(reference.IsValid());
    }
}

TEST_F(DisplayTest, HearsOfWindowsThatOthersDestroy)
{
    ListeningWindow window;
    Create(window);
    Show(window);
    _XDisplay* other = XOpenDisplay(nullptr);
    // A second connection destroys the window, so the service can learn of it only from the event.
    // XCloseDisplay sends the request that Xlib may still have buffered.
    XDestroyWindow(other, window.m_nWindow);
    XCloseDisplay(other);
    EXPECT_TRUE(RunUntilLine(window, "destroy"));
    // The registry must have dropped the id by itself, which is why Destroy isn't called here.
    EXPECT_EQ(m_pService->GetWindowRegistry(true)->Find(window.m_nWindow, true), nullptr);
}

TEST_F(DisplayTest, SleepsWhileNothingHappens)
{
    ListeningWindow window;
    Create(window);
    Show(window);
    const auto end = std::chrono::steady_clock::now() + 2s;
    int rounds = 0;
    for (; std::chrono::steady_clock::now() < end; rounds++)
        ProcessEvent();
    // Fewer than 40 rounds in two seconds means that a call waits more than 50 ms on average. A
    // queue that returned at once would go round thousands of times.
    EXPECT_LT(rounds, 40);
    Destroy(window);
}

// Players set the handler of the whole process, and end in it.
TEST_F(DisplayTest, KeepsItsErrorsToItself)
{
    static int s_nErrors;
    s_nErrors = 0;
    const XErrorHandler previous = XSetErrorHandler([](Display*, XErrorEvent*) { return ++s_nErrors; });
    XDestroyWindow(m_pDisplay, 12345);
    XSync(m_pDisplay, False);
    // The server reports an error for an id that names no window, and XSync waits for it. On the
    // service's own connection it must not reach the handler of the process, while the same error
    // on another connection below must.
    EXPECT_EQ(s_nErrors, 0);

    Display* pPlayer = XOpenDisplay(nullptr);
    XDestroyWindow(pPlayer, 12345);
    XSync(pPlayer, False);
    EXPECT_EQ(s_nErrors, 1);
    XCloseDisplay(pPlayer);
    XSetErrorHandler(previous);
}

TEST_F(DisplayTest, OutlivesStaleWindowsAndTheServer)
{
    ListeningWindow window;
    Create(window);
    Show(window);
    TestScreen::Run("xdotool windowkill 1");
    XWindowAttributes attributes;
    EXPECT_EQ(XGetWindowAttributes(m_pDisplay, 12345, &attributes), 0);
    XSetInputFocus(m_pDisplay, 12345, RevertToParent, CurrentTime);
    XSync(m_pDisplay, False);
    EXPECT_TRUE(ProcessEvent());
    IKxTimerService* timers = m_pService->GetTimerService(true);
    timers->SetTimer(&window, 1, 1, true);

    m_screen.Kill();
    m_screen.NameNobody();
    EXPECT_TRUE(WaitFor([&] { return !ProcessEvent(); }));
    // The connection is dead from here on, and calls on it have to fail or do nothing instead of
    // ending the process.
    EXPECT_EQ(XGetWindowAttributes(m_pDisplay, window.m_nWindow, &attributes), 0);
    m_pService->GetFocusManager(true)->SetFocus(&window);
    for (int i = 0; i < 10000; i++)   // Xlib would keep them all
        XSetInputFocus(m_pDisplay, window.m_nWindow, RevertToParent, CurrentTime);
    int events, errors;
    XShapeQueryExtension(m_pDisplay, &events, &errors);   // the first extension that is asked for
    Destroy(window);
    EXPECT_FALSE(ProcessEvent());

    EXPECT_EQ(m_pTools->GetDisplayService(true), nullptr);
    const TestScreen next;
    ASSERT_TRUE(WaitFor([&] { return m_pTools->GetDisplayService(true) != nullptr; }));
    // m_pService isn't fetched again: the same service object goes on with a new display behind
    // it, and only the display pointer has to be replaced.
    _XDisplay* broken = std::exchange(m_pDisplay, m_pService->GetDisplay(0));
    XSync(broken, False);   // as a thread does that was at work with it
    Create(window);
    Show(window);
    EXPECT_TRUE(XShapeQueryExtension(m_pDisplay, &events, &errors));
    timers->SetTimer(&window, 2, 20, false);
    EXPECT_TRUE(RunUntilLine(window, "timer 2"));
    // Timer 1 repeated at an interval of 1, so it would have fired well before timer 2 with its
    // 20. Its absence shows that it did not carry over.
    EXPECT_FALSE(window.Has("timer 1"));
    Destroy(window);
}

TEST_F(DisplayTest, OutlivesADisplayThatDiesWhileItOpens)
{
    Detach();
    const std::string name = m_screen.GetMissingName();
    // Dropping the colon turns a name such as :5 into the socket path that ends in X5.
    const std::string path = "/tmp/.X11-unix/X" + name.substr(1);
    for (const std::string bytes : {"4", "+40", "+140"})
    {
        // A socket file left by the round before would end the wait below before the new server is
        // there.
        std::filesystem::remove(path);
        std::thread server(
            [&]
            {
                TestScreen::Run("timeout 20 python3 '" KX_TEST_DATA "/display/dying_display.py' " + m_screen.GetName() +
                                " " + path + " " + bytes);
            });
        ASSERT_TRUE(WaitFor([&] { return std::filesystem::exists(path); }));
        setenv("DISPLAY", name.c_str(), 1);
        Attach();
        m_pTools->GetDisplayService(true);
        // The display may die before or after it has been opened, so the result of the call above
        // isn't checked. Either way the queue must come to report that there is nothing to
        // process.
        EXPECT_TRUE(WaitFor([&] { return !ProcessEvent(); })) << bytes;
        Detach();
        server.join();
    }
    std::filesystem::remove(path);
    setenv("DISPLAY", m_screen.GetName().c_str(), 1);
    Attach();
    EXPECT_NE(m_pTools->GetDisplayService(true), nullptr);
}

TEST_F(DisplayTest, OneThreadAtATimeHasWindows)
{
    ListeningWindow window;
    ListeningWindow late;
    Create(window);
    const auto mayHaveWindows = [this]
    { return std::async(std::launch::async, [this] { return m_pService->GetEventQueue(true) != nullptr; }).get(); };
    // This thread has a window, so the other one gets no queue until Destroy has unregistered it.
    EXPECT_FALSE(mayHaveWindows());
    std::thread([&] { Create(late); }).join();   // without asking
    // The X window was made on the other thread, but the registry did not take it in.
    EXPECT_EQ(m_pService->GetWindowRegistry(true)->Find(late.m_nWindow, true), nullptr);
    Destroy(window);
    EXPECT_TRUE(mayHaveWindows());
}

class DisplayScaleTest : public ToolsTest
{
protected:
    TestScreen m_screen{144};
};

TEST_F(DisplayScaleTest, ScaleFollowsTheDesktop)
{
    IKxDpiScaler* scaler = m_pTools->GetDisplayService(true)->GetDpiScaler(true);
    EXPECT_EQ(scaler->GetScreenScale(), 1.5);
    EXPECT_EQ(scaler->GetScale(16), 1.5);
    EXPECT_EQ(scaler->GetScale(1), 1);
    // 75 times 1.5 is 112.5, which is rounded up to 113. With 1 as the second argument the value
    // stays as it is, in line with GetScale(1).
    EXPECT_EQ(scaler->Scale(75, 0), 113);
    EXPECT_EQ(scaler->Scale(75, 1), 75);
}

TEST_F(ToolsTest, WithoutADisplayThereIsNoService)
{
    // This runs on ToolsTest because the SetUp of DisplayTest fails when there is no service.
    unsetenv("DISPLAY");
    EXPECT_EQ(m_pTools->GetDisplayService(true), nullptr);
}
