/*
 * Checks the translation of key codes without a screen, then the behaviour of real windows on one:
 * monitors, popups, focus, pointer, clicks and modal loops. The window tests send input with
 * xdotool from outside the program and poll with RunUntil, which keeps messages flowing until the
 * result has arrived. Input meant for a window is sent only after that window has come to the
 * foreground or become active. Pointer and keys belong to the shared screen, so what one test
 * leaves pressed would reach the next.
 */
#include "tests/UI/Desktop.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxSystemWnd.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/desktop/KxMonitor.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/KxKeyTranslation.h"
#include "tests/text/PrintKxString.h"

#include <gtest/gtest.h>

TEST(Keys, HaveOneNumberWhateverTheyType)
{
    static const struct
    {
        // The keysym that goes in, then the key number and the character that must come out.
        // Characters lead to the key that types them on a US keyboard: '*' gives 56, which is '8',
        // just as 'a' gives 65, which is 'A'.
        uint32_t nKeysym, nKey, nCharacter;
    } CASES[] = {
        {'a', 65, 'a'},
        {'*', 56, '*'},
        {'~', 192, '~'},
        {'"', 222, '"'},
        {' ', 32, ' '},
        {0xFFB7, 0xFFB7, '7'},                             // keypad 7
        {0xFF8D, 0xFF0D, KxTranslatedKey::NONE},           // keypad enter: return
        {0xFF55, 0xFF9A, KxTranslatedKey::NONE},           // page up: that of the keypad
        {0xFFC8, 0xFFC8, KxTranslatedKey::NONE},           // F11
        {0xFFD6, KxTranslatedKey::NONE, 5},                // F25 is no key, but may type
        {0xFFE4, 0xFFE3, KxTranslatedKey::NONE},           // right control: left control
        {0x1008FF31, 0x1008FF14, KxTranslatedKey::NONE},   // pause: play
        {0xE9, KxTranslatedKey::NONE, 5},
        {0xFF7F, KxTranslatedKey::NONE, KxTranslatedKey::NONE},   // the locks mean nothing to a window
    };
    for (const auto& testCase : CASES)
    {
        // The 5 is the character offered along with the keysym. It comes back where the keysym has
        // none of its own: 0xE9 is no key but types 5, while 'a' stays 'a' and 0xFF7F drops the 5
        // as well.
        const KxTranslatedKey key = TranslateKeysym(testCase.nKeysym, 5);
        EXPECT_EQ(key.m_nKey, testCase.nKey) << std::hex << testCase.nKeysym;
        EXPECT_EQ(key.m_nCharacter, testCase.nCharacter) << std::hex << testCase.nKeysym;
    }
    // The flag is the shift key: '2' with it types '@', 'A' without it types 'a'. A key that types
    // no character, such as 13, gives 0.
    EXPECT_EQ(GetCharFromKey('2', true), '@');
    EXPECT_EQ(GetCharFromKey('A', false), 'a');
    EXPECT_EQ(GetCharFromKey(13, false), 0);
    // The way back names a key by its unshifted character, so '~' gives '`' here and not the 192
    // that the table above expects. A character without an answer gives -1.
    EXPECT_EQ(GetKeyForChar('~'), '`');
    EXPECT_EQ(GetKeyForChar(' '), -1);
}

namespace
{
// The unnamed namespace keeps this class apart from the other Window in DragAndDropTest.cpp, which
// has a different base. Without it the two definitions would clash in one program.
class Window : public KxSystemWnd
{
public:
    bool Create(const KxString& className, const KxRect& rect)
    {
        // The window is shown only if it could be created, so false can mean that either step
        // failed.
        return CreateEx(0, className, L"Title", 0x00C00000, rect, {}) && ShowWindow(SHOW_NORMAL);
    }
};
}   // namespace

TEST_F(Desktop, ListsTheMonitorsAndKeepsPopupsOnThem)
{
    KxMonitor monitor;
    // The numbers below hold only for a single monitor of 1280 by 1000, so the test stops here on
    // another screen.
    ASSERT_EQ(monitor.GetCount(), 1);
    EXPECT_EQ(monitor.GetMonitorRect(), (KxRect{0, 0, 1280, 1000}));
    // A point past the right edge at 1280 selects nothing, but a rectangle from 1200 to 1300
    // overlaps the monitor, and that is enough.
    EXPECT_FALSE(monitor.SelectMonitorFromPoint({2000, 10}));
    EXPECT_TRUE(monitor.SelectMonitorFromRect({1200, 10, 1300, 20}));

    // Below, above, to the left, and no higher than allowed.
    EXPECT_EQ(monitor.GetPopupRect({100, 100, 200, 120}, 300, 200, 0), (KxRect{100, 120, 400, 320}));
    // Below the anchor the popup would end at 920 + 200 = 1120, past 1000. It therefore ends at
    // the anchor's top and starts at 900 - 200 = 700.
    EXPECT_EQ(monitor.GetPopupRect({100, 900, 200, 920}, 300, 200, 0), (KxRect{100, 700, 400, 900}));
    // From 1200 it would reach 1500, past 1280, so its right edge is aligned with the anchor's:
    // 1270 - 300 = 970.
    EXPECT_EQ(monitor.GetPopupRect({1200, 100, 1270, 120}, 300, 200, 0), (KxRect{970, 120, 1270, 320}));
    // With 50 as the last argument the height of 900 is cut to 500, half of the screen's 1000. The
    // 0 in the calls above leaves the height as it is.
    EXPECT_EQ(monitor.GetPopupRect({100, 100, 200, 120}, 300, 900, 50), (KxRect{100, 120, 400, 620}));
}

TEST_F(Desktop, FindsWindowsAndKnowsItsOwn)
{
    Window window;
    ASSERT_TRUE(window.Create(L"ToolsTestWindow", {100, 100, 400, 300}));
    EXPECT_EQ(KxWndTools::FindWindowByClass(L"ToolsTestWindow"), window.GetHandle());
    EXPECT_EQ(KxWndTools::FindWindowByClass(L"NoSuchWindow"), 0);
    // The resource class is that of the program, not the class name that was given to Create.
    EXPECT_EQ(KxWndTools::GetWindowResClass(window.GetHandle()), KxWndTools::GetProgramWindowName());
    EXPECT_EQ(KxWndTools::StringFromWindowText(window.GetHandle()), L"Title");

    EXPECT_TRUE(RunUntil([&] { return KxWndTools::IsForegroundWindow(&window); }));
    // Read only now, because the window manager may have moved the window away from the place it
    // asked for.
    const KxRect rect = window.GetWindowRect();
    TestScreen::Run("xdotool mousemove " + std::to_string(rect.left + 20) + " " + std::to_string(rect.top + 20));
    EXPECT_TRUE(RunUntil([&] { return KxWndTools::WindowFromPoint(KxWndTools::GetCursorPos()).Get() == &window; }));
    EXPECT_TRUE(RunUntil([&] { return KxWndTools::IsMouseOverWindow(&window); }));
    KxWndTools::SetCursorPos(900, 900);
    // Read back without waiting, so SetCursorPos must have taken effect by the time it returns.
    EXPECT_EQ(KxWndTools::GetCursorPos(), (KxPoint{900, 900}));
    EXPECT_FALSE(KxWndTools::IsMouseOverWindow(&window));

    // Either shift key counts; letters are never asked about.
    TestScreen::Run("xdotool keydown Shift_R keydown a");
    EXPECT_TRUE(IsKeyDown(KEY_SHIFT));
    EXPECT_FALSE(IsKeyDown(KEY_CONTROL));
    EXPECT_FALSE(IsKeyDown('a'));
    // The keys must go up again: the screen outlives this test, and a held shift key would change
    // the input of later ones.
    TestScreen::Run("xdotool keyup a keyup Shift_R");
    EXPECT_FALSE(IsKeyDown(KEY_SHIFT));
}

TEST_F(Desktop, ClicksGoThroughWindowsThatThePointerDoesNotSee)
{
    struct Clicked : Window
    {
        int64_t OnLButtonDown(const KxPoint& point) override
        {
            m_point = point;
            return 0;
        }
        // Starts at 0, 0, which differs from the expected 50, 60, so the wait below can't succeed
        // before a click has come.
        KxPoint m_point{};
    } window;
    ASSERT_TRUE(window.Create(L"ClickTestWindow", {100, 100, 400, 300}));
    ASSERT_TRUE(RunUntil([&] { return KxWndTools::IsForegroundWindow(&window); }));
    KxSystemWnd above;
    const KxRect rect = window.GetWindowRect();
    // Covers the window exactly, so the click has to pass through this one to arrive.
    ASSERT_TRUE(above.CreateEx(EX_STYLE_TRANSPARENT, L"Above", L"", STYLE_POPUP, rect, {}, true));
    above.ShowWindow(SHOW_WITHOUT_FOCUS);
    // Until the cover is really visible, a click would reach the window below anyway and prove
    // nothing.
    ASSERT_TRUE(RunUntil([&] { return above.IsWindowVisible(true, true); }));
    TestScreen::Run("xdotool mousemove " + std::to_string(rect.left + 50) + " " + std::to_string(rect.top + 60) +
                    " click 1");
    EXPECT_TRUE(RunUntil([&] { return window.m_point == KxPoint{50, 60}; }));
}

// The second click waits until the handler of the first one is done with its work.
TEST_F(Desktop, TwoSlowClicksOnABusyProgramAreNoDoubleClick)
{
    struct Busy : Window
    {
        void OnLClick(const KxPoint& /*point*/) override
        {
            // Only the first click sends another, else each would cause the next. The second press
            // is made 0.6 seconds later, but is handled as soon as this handler returns. A double
            // click judged by the time of handling would be counted wrongly.
            if (m_nSingle++ == 0)
                TestScreen::Run("sleep 0.6; xdotool click 1");
        }
        void OnLDoubleClick(const KxPoint& /*point*/) override { m_nDouble++; }
        int m_nSingle = 0;
        int m_nDouble = 0;
    } window;
    ASSERT_TRUE(window.Create(L"BusyTestWindow", {100, 100, 400, 300}));
    ASSERT_TRUE(RunUntil([&] { return KxWndTools::IsForegroundWindow(&window); }));
    const KxRect rect = window.GetWindowRect();
    TestScreen::Run("xdotool mousemove " + std::to_string(rect.left + 50) + " " + std::to_string(rect.top + 60) +
                    " click 1");
    // Waits for both clicks however they are counted, so that a wrong double click fails in the
    // next line and not by running out of time.
    EXPECT_TRUE(RunUntil([&] { return window.m_nSingle + window.m_nDouble == 2; }));
    EXPECT_EQ(window.m_nDouble, 0);
}

TEST_F(Desktop, ModalLoopsEndWhenTheyShould)
{
    const bool bStopped = true;
    const bool bRunning = false;
    // A flag that is already set ends the loop with true. So does the limit of 20 with a flag that
    // stays false.
    EXPECT_TRUE(KxWndTools::RunModalLoop(&bStopped, {}));
    EXPECT_TRUE(KxWndTools::RunModalLoop(&bRunning, {}, 20));

    // Closed by its title bar's button, and deleted by a handler.
    auto pWindow = std::make_unique<Window>();
    ASSERT_TRUE(pWindow->Create(L"ModalTestWindow", {100, 100, 400, 300}));
    const std::string id = std::to_string(pWindow->GetHandle());
    // Asks again at each poll, since the window manager may not be ready for the first request.
    // The ids are compared as decimal text.
    const auto activate = [&]
    {
        TestScreen::Run("xdotool windowactivate " + id);
        return TestScreen::Run("xdotool getactivewindow") == id;
    };
    ASSERT_TRUE(RunUntil(activate));
    TestScreen::Run("xdotool key alt+F4");
    // The flag stays false and no limit is given, so it is the closing of the window that ends the
    // loop, and the answer is false.
    EXPECT_FALSE(KxWndTools::RunModalLoop(&bRunning, pWindow.get()));
}
