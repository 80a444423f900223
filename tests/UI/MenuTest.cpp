#include "GalleryProgram.h"
#include "tests/TemporaryHome.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

class Menus : public testing::Test
{
protected:
    // Until the menu has the keyboard, as the window manager sees it.
    void Open(GalleryProgram& gallery, const char* pButton)
    {
        gallery.Click(pButton);
        const auto hasKeyboard = [&gallery]
        {
            const std::string active = TestScreen::Run("xdotool getactivewindow 2>/dev/null");
            return !active.empty() && active != gallery.GetWindow();
        };
        ASSERT_TRUE(WaitFor(hasKeyboard)) << gallery.GetOutput();
    }

    // One line more with the text than there were.
    static bool WaitForOneMore(GalleryProgram& gallery, const std::string& text, int nBefore)
    {
        return WaitFor([&] { return gallery.CountLines(text, 50ms) > nBefore; });
    }

    TemporaryHome m_home;
    TestScreen m_screen;
};

TEST_F(Menus, TellWhatWasChosenAndGiveTheFocusBack)
{
    const struct
    {
        const char* m_pButton;
        const char* m_pInput;
        const char* m_pResult;
    } cases[] = {
        {"Levels", "key Down Down Right Down Return", "chosen 22 \"Second\\\" 20 22"},
        {"Levels", "key l mousemove_relative 300 20 click 1",
         "chosen -1"},                                        // the letter only goes there, a press elsewhere ends it
        {"Levels", "key Up Up Return", "chosen 3 \"\" 30"},   // a command that opens a submenu too
        {"Levels", "key Escape", "chosen -1"},
        {"Many", "key End Up Return", "chosen 199 \"\" 199"},
    };
    GalleryProgram gallery("menus");
    for (const auto& test : cases)
    {
        const int nResults = gallery.CountLines(test.m_pResult, 0ms);
        const int nFocus = gallery.CountLines("focus 1", 0ms);
        Open(gallery, test.m_pButton);
        TestScreen::Run("xdotool " + std::string(test.m_pInput));
        EXPECT_TRUE(WaitForOneMore(gallery, test.m_pResult, nResults)) << test.m_pInput << '\n' << gallery.GetOutput();
        EXPECT_TRUE(WaitForOneMore(gallery, "focus 1", nFocus)) << test.m_pInput << '\n' << gallery.GetOutput();
    }
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}
