/*
 * Checks top-level windows against a real X server and window manager: their properties,
 * placement, states, focus and end. Each test opens one or more windows, changes them through the
 * library or from outside, and compares what the library reports with what tools such as xprop and
 * xdotool see. The window manager answers in its own time, so most checks are repeated by RunUntil
 * until they hold. One test puts a window into a host window made with plain Xlib on a second
 * connection.
 */
#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "tests/UI/Desktop.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::Not;

namespace
{
constexpr uint32_t CAPTIONED = STYLE_POPUP | STYLE_CAPTION | STYLE_MINIMIZE_BOX | STYLE_MAXIMIZE_BOX;

class TopWindow : public KxControlsWnd
{
public:
    bool Open(const KxRect& rect, uint32_t nStyle = CAPTIONED)
    {
        return CreateEx(0, L"TopLevelTest", L"Grüße 😀", nStyle, rect, {}) && ShowWindow(SHOW_NORMAL);
    }
    // Decimal, as xdotool prints window ids, so that the two can be compared as texts.
    std::string GetId() { return std::to_string(GetHandle()); }
    int64_t OnChar(uint32_t nCharacter, uint32_t /*nRepeat*/, uint32_t /*nFlags*/) override
    {
        // Keeps the low byte alone, which is enough for the plain letters that the tests type.
        m_typed += char(nCharacter);
        return 0;
    }

    std::string m_typed;
};

class TopLevel : public Desktop
{
protected:
    static std::string GetProperties(TopWindow& window)
    {
        // The locale makes xprop print the letters of a title themselves and not as escapes.
        return TestScreen::Run("LC_ALL=C.UTF-8 xprop -id " + window.GetId());
    }
};
}   // namespace

TEST_F(TopLevel, TellsTheWindowManagerWhatItIs)
{
    TopWindow window;
    ASSERT_TRUE(window.Open({200, 150, 500, 350}));
    // The window manager sets WM_STATE when it takes charge of a window, so the properties are
    // read only after that.
    EXPECT_TRUE(RunUntil([&] { return GetProperties(window).find("WM_STATE") != std::string::npos; }));
    const std::string properties = GetProperties(window);
    EXPECT_THAT(properties, HasSubstr("WM_CLASS(STRING) = \"TopLevelTest\", \""));
    EXPECT_THAT(properties, HasSubstr("_NET_WM_NAME(UTF8_STRING) = \"Grüße 😀\""));
    // The line break before the name keeps _NET_WM_NAME from matching.
    EXPECT_THAT(properties, HasSubstr("\nWM_NAME("));   // for window managers that know no other
    EXPECT_THAT(properties, HasSubstr("\nWM_ICON_NAME("));
    EXPECT_THAT(properties, HasSubstr("WM_DELETE_WINDOW"));
    EXPECT_THAT(properties, Not(HasSubstr("resize increment")));

    // Half of a surrogate pair is no character and cannot be written as UTF-8, so U+FFFD must take
    // its place and the rest of the title must survive.
    window.SetWindowText(L"Cut within \xD83D and more");
    EXPECT_TRUE(RunUntil(
        [&]
        {
            return GetProperties(window).find("\n_NET_WM_NAME(UTF8_STRING) = \"Cut within \uFFFD and more\"") !=
                   std::string::npos;
        }));
}

// The taskbar is the only way back to a dialog that belongs to no other window.
TEST_F(TopLevel, OnlyDialogsWithAnOwnerStayOffTheTaskbar)
{
    TopWindow owner;
    ASSERT_TRUE(owner.Open({200, 150, 500, 350}, STYLE_POPUP | STYLE_CAPTION));
    TopWindow owned;
    ASSERT_TRUE(
        owned.CreateEx(0, L"TopLevelTest", L"Owned", STYLE_POPUP | STYLE_CAPTION, {300, 200, 500, 350}, &owner));
    owned.ShowWindow(SHOW_NORMAL);
    EXPECT_TRUE(RunUntil([&] { return GetProperties(owned).find("SKIP_TASKBAR") != std::string::npos; }));
    EXPECT_THAT(GetProperties(owner), Not(HasSubstr("SKIP_TASKBAR")));
}

// As in a player whose window has an alpha channel.
TEST_F(TopLevel, LivesInAWindowOfAnotherToolkit)
{
    Display* pHost = XOpenDisplay(nullptr);
    XVisualInfo deep{};
    ASSERT_NE(XMatchVisualInfo(pHost, DefaultScreen(pHost), 32, TrueColor, &deep), 0);
    XSetWindowAttributes attributes{};
    // A window whose depth differs from its parent's needs a colormap for its visual and a border
    // pixel of its own; otherwise the X server refuses it with BadMatch. The pixels stay 0 from
    // the initialisation above.
    attributes.colormap = XCreateColormap(pHost, DefaultRootWindow(pHost), deep.visual, AllocNone);
    const unsigned long nHost = XCreateWindow(pHost, DefaultRootWindow(pHost), 100, 100, 300, 200, 0, 32, InputOutput,
                                              deep.visual, CWColormap | CWBorderPixel | CWBackPixel, &attributes);
    XMapWindow(pHost, nHost);
    // The library uses another connection, so the host has to exist on the server before its id is
    // passed on.
    XSync(pHost, 0);
    {
        KxWndPtr host;
        host.AttachHandle(nHost, true);
        TopWindow window;
        ASSERT_TRUE(window.CreateChild(host, L"TopLevelTest"));
        window.SetWindowPos({0, 0, 200, 100}, 0, {});
        XWindowAttributes inside{};
        XGetWindowAttributes(XConnection::GetDisplay(), window.GetHandle(), &inside);
        EXPECT_EQ(inside.depth, DefaultDepth(pHost, DefaultScreen(pHost)));   // that of our pictures
        // The host stays the active window while the keyboard goes to the child in it. The option
        // -f below asks for the window that really has the focus, even if it is not a top-level
        // one.
        EXPECT_TRUE(RunUntil([&] { return TestScreen::Run("xdotool getactivewindow") == std::to_string(nHost); }));
        window.SetFocus();
        EXPECT_TRUE(RunUntil([&] { return TestScreen::Run("xdotool getwindowfocus -f") == window.GetId(); }));
        TestScreen::Run("xdotool type ab");
        EXPECT_TRUE(RunUntil([&] { return window.m_typed == "ab"; })) << window.m_typed;
    }
    // Closing the connection destroys the host window, so the block above ends first and takes the
    // child with it.
    XCloseDisplay(pHost);
}

TEST_F(TopLevel, StaysWhereItIsPut)
{
    for (const uint32_t nStyle : {CAPTIONED, uint32_t(STYLE_POPUP)})
    {
        TopWindow window;
        ASSERT_TRUE(window.Open({200, 150, 500, 350}, nStyle));
        // The result is not checked; this only gives the window manager time to announce its frame
        // before the window is moved.
        RunUntil([&] { return GetProperties(window).find("_NET_FRAME_EXTENTS") != std::string::npos; });
        // The last place is given twice: a window that shifted by the size of its frame with each
        // call would be found elsewhere the second time.
        for (const KxRect rect : {KxRect{300, 250, 620, 460}, KxRect{100, 90, 203, 201}, KxRect{100, 90, 203, 201}})
        {
            window.SetWindowPos(rect, 0, {});
            EXPECT_TRUE(RunUntil([&] { return window.GetWindowRect() == rect; }))
                << testing::PrintToString(window.GetWindowRect().left) << " " << window.GetWindowRect().top << " "
                << window.GetWindowRect().right << " " << window.GetWindowRect().bottom;
        }
        // As when a dialog is opened again where it was.
        const KxRect rect = window.GetWindowRect();
        window.ShowWindow(SHOW_HIDDEN);
        window.DestroyWindow();
        ASSERT_TRUE(window.CreateEx(0, L"TopLevelTest", L"Again", nStyle, {0, 0, 100, 100}, {}));
        // Places and shows the new window in one call, although it was created with another
        // position and size.
        window.SetWindowPos(rect, POS_SHOW, {});
        EXPECT_TRUE(RunUntil([&] { return window.GetWindowRect() == rect; }))
            << window.GetWindowRect().left << " " << window.GetWindowRect().top;
    }
}

TEST_F(TopLevel, KeepsTheStatesOfTheDesktop)
{
    TopWindow window;
    ASSERT_TRUE(window.Open({200, 150, 500, 350}));
    const KxRect before = window.GetWindowRect();
    window.ShowWindow(SHOW_MAXIMIZED);
    EXPECT_TRUE(RunUntil([&] { return window.IsZoomed() && window.GetClientRect().GetWidth() > 1200; }));
    window.ShowWindow(SHOW_RESTORED);
    // Only the size has to return, not the place.
    EXPECT_TRUE(RunUntil([&] { return !window.IsZoomed() && window.GetWindowRect().GetSize() == before.GetSize(); }));
    window.ShowWindow(SHOW_MINIMIZED);
    EXPECT_TRUE(RunUntil([&] { return window.IsIconic(); }));
    window.ShowWindow(SHOW_NORMAL);
    EXPECT_TRUE(RunUntil([&] { return !window.IsIconic(); }));
    window.SetWindowPos({0, 0, 1280, 1000}, POS_FULL_SCREEN, {});
    EXPECT_TRUE(RunUntil([&] { return window.GetWindowRect() == (KxRect{0, 0, 1280, 1000}); }));
    window.SetWindowPos({200, 150, 500, 350}, 0, {});
    EXPECT_TRUE(RunUntil([&] { return window.GetWindowRect() == (KxRect{200, 150, 500, 350}); }));
    window.Hide();
    EXPECT_FALSE(window.IsVisible());
    // This also matches _NET_WM_STATE, so both properties have to be gone. They go later than
    // IsVisible changes, since the window manager removes them.
    EXPECT_TRUE(RunUntil([&] { return GetProperties(window).find("WM_STATE") == std::string::npos; }));
}

TEST_F(TopLevel, ShowsAWindowWithoutTakingTheKeyboard)
{
    const auto IsActive = [](TopWindow& window)
    { return TestScreen::Run("xdotool getactivewindow") == window.GetId(); };
    TopWindow first;
    ASSERT_TRUE(first.Open({200, 150, 500, 350}));
    EXPECT_TRUE(RunUntil([&] { return IsActive(first); }));
    TopWindow second;
    ASSERT_TRUE(second.CreateEx(0, L"TopLevelTest", L"Second", CAPTIONED, {600, 150, 900, 350}, {}));
    second.ShowWindow(SHOW_WITHOUT_FOCUS);
    // Only when the second window is managed does it mean anything that the first is still active.
    EXPECT_TRUE(RunUntil([&] { return GetProperties(second).find("WM_STATE") != std::string::npos; }));
    EXPECT_TRUE(IsActive(first));
    second.ShowWindow(SHOW_HIDDEN);
    EXPECT_TRUE(RunUntil([&] { return GetProperties(second).find("WM_STATE") == std::string::npos; }));
    second.ShowWindow(SHOW_NORMAL);
    EXPECT_TRUE(RunUntil([&] { return IsActive(second); }));
}

TEST_F(TopLevel, EndsWithItsXWindowHoweverThatGoes)
{
    TopWindow closed;
    ASSERT_TRUE(closed.Open({200, 150, 500, 350}));
    TestScreen::Run("xdotool windowclose " + closed.GetId());   // destroys it
    EXPECT_TRUE(RunUntil([&] { return !closed.IsWindow(); }));
    EXPECT_TRUE(closed.IsDestroyed(false));
    // Nothing is left to destroy, and the call says so.
    EXPECT_FALSE(closed.DestroyWindow());

    for (int n = 0; n < 100; n++)
    {
        auto window = std::make_unique<TopWindow>();
        ASSERT_TRUE(window->Open({200, 150, 500, 350}));
        // Odd rounds destroy the window explicitly, even ones leave it to the destructor. No
        // messages are handled in between, so windows end with their events still waiting, and
        // none may remain on the server.
        if (n % 2)
            window->DestroyWindow();
    }
    EXPECT_TRUE(
        RunUntil([] { return TestScreen::Run("xwininfo -root -tree").find("TopLevelTest") == std::string::npos; }));
}

// Until its own thread has painted it again.
TEST_F(TopLevel, KeepsItsPictureWhileItIsResized)
{
    TopWindow window;
    ASSERT_TRUE(window.Open({200, 150, 500, 350}));
    window.SetControlRect(window.CreateButton(L"Button"), {10, 10, 110, 40}, false);
    const auto isButtonThere = [&]
    {
        const std::string colors =
            TestScreen::Run("import -window " + window.GetId() + " -crop 100x30+10+10 png:- | identify -format %k -");
        // The button covers exactly the cropped 100 by 30 pixels; more than one colour there means
        // that it is painted. If a tool fails and prints nothing, atoi gives 0.
        return std::atoi(colors.c_str()) > 1;
    };
    ASSERT_TRUE(RunUntil(isButtonThere));
    TestScreen::Run("xdotool windowsize --sync " + window.GetId() + " 400 300");
    // Asked once and without RunUntil: this thread has handled no message since the resize, so the
    // button seen here is the picture from before.
    EXPECT_TRUE(isButtonThere());
}
