#include "KxCoreLib/UI/popups/KxTextPopupWnd.h"
#include "tests/UI/Desktop.h"

#include <gtest/gtest.h>

#include <thread>

// Runs the popup while somebody types; answers with the text that it holds afterwards.
static KxString EditText(int nMode, const char* pKeys, int nResult)
{
    KxTextPopupWnd popup;
    std::thread user(
        [pKeys]
        {
            const std::string window =
                TestScreen::Run("timeout 10 xdotool search --sync --onlyvisible --classname 'Velmora Popup Class'");
            WaitFor([&] { return TestScreen::Run("xdotool getactivewindow") == window; });
            TestScreen::Run(std::string("xdotool ") + pKeys);
        });
    EXPECT_EQ(popup.DoModal(L"old", nMode, L"Text", {300, 200}), nResult) << pKeys;
    user.join();
    TestScreen::Run("xdotool keyup shift");   // only now: the popup looks at the keyboard as it is
    return popup.GetText();
}

TEST_F(Desktop, TextPopupsGiveBackWhatWasTyped)
{
    EXPECT_STREQ(EditText(KxTextPopupWnd::EDIT, "type --args 1 'ab\nc' key Tab space", 1), L"ab\r\ncold");
    EXPECT_STREQ(EditText(KxTextPopupWnd::EDIT, "type --args 1 ab keydown shift key Return", 1), L"abold");
    EXPECT_STREQ(EditText(KxTextPopupWnd::EDIT, "type --args 1 ab key Escape", 2), L"old");
    EXPECT_STREQ(EditText(KxTextPopupWnd::READ, "type --args 1 ab key Return", 1), L"old");
}
