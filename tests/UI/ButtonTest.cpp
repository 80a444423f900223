/*
 * Works the buttons page of the gallery program with real pointer and key input and reads the
 * lines it prints, each a button's name and a code, such as Plain 70. Tests wait for a line first
 * and then count for a while longer, so that surplus notifications show up too. Counts run from
 * the start of the program.
 */
#include "GalleryProgram.h"
#include "tests/TemporaryHome.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

class Buttons : public testing::Test
{
protected:
    // Declared before the screen, so the environment variable is set before anything else starts
    // and is removed last.
    TemporaryHome m_home;
    TestScreen m_screen;
};

TEST_F(Buttons, AClickClosesThePopup)
{
    GalleryProgram gallery("buttons");
    gallery.Click("Closing");
    EXPECT_TRUE(gallery.WaitForLine("closed 42")) << gallery.GetOutput();
}

TEST_F(Buttons, TellTheirOwnerOnceForEachClick)
{
    GalleryProgram gallery("buttons");
    gallery.Click("Plain");
    gallery.Click("Plain");   // quick clicks count singly
    gallery.Click("Disabled");
    EXPECT_TRUE(gallery.WaitForLine("Plain 70"));
    EXPECT_EQ(gallery.CountLines("Plain 70", 300ms), 2);
    // The key is held for a second and repeats, yet the count may rise only from 2 to 3.
    TestScreen::Run("xdotool keydown Return sleep 1 keyup Return");   // which repeats
    EXPECT_EQ(gallery.CountLines("Plain 70", 300ms), 3);
    EXPECT_EQ(gallery.CountLines("Disabled 70", 0ms), 0);
    EXPECT_EQ(gallery.CountLines(" 73 ", 0ms), 0);
}

TEST_F(Buttons, RepeatWhileTheyAreHeld)
{
    GalleryProgram gallery("buttons");
    gallery.Point("Repeating", "mousedown 1");
    EXPECT_TRUE(gallery.WaitForLine("Repeating 71"));
    TestScreen::Run("xdotool mouseup 1");
    const int nSteps = gallery.CountLines("Repeating 71", 300ms);
    EXPECT_GE(nSteps, 2);   // one more for the release
    EXPECT_EQ(gallery.CountLines("Repeating 70", 0ms), 0);
    // The count must not grow once the button is released.
    EXPECT_EQ(gallery.CountLines("Repeating 71", 300ms), nSteps);

    gallery.Click("Repeating");
    EXPECT_TRUE(gallery.WaitForLine("Repeating 70"));
}

TEST_F(Buttons, ShowTheirTooltipWhileThePointerRests)
{
    GalleryProgram gallery("buttons");
    const auto isShown = []
    { return TestScreen::Run("xwininfo -root -tree").find("Velmora Tooltip Class") != std::string::npos; };
    gallery.Point("Plain", "mousemove_relative 2 1");
    EXPECT_TRUE(WaitFor(isShown));
    // The tooltip must not take the activation from the gallery window.
    EXPECT_EQ(TestScreen::Run("xdotool getactivewindow"), gallery.GetWindow());
    TestScreen::Run("xdotool key Tab");   // it would cover what one types into
    EXPECT_TRUE(WaitFor([&] { return !isShown(); }));
    gallery.Point("Plain");
    EXPECT_TRUE(WaitFor(isShown));
    gallery.Point("Closing");
    EXPECT_TRUE(WaitFor([&] { return !isShown(); }));
}
