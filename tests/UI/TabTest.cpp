#include "GalleryProgram.h"
#include "tests/TemporaryHome.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

class Tabs : public testing::Test
{
protected:
    TemporaryHome m_home;
    TestScreen m_screen;
};

TEST_F(Tabs, TellWhichOneWasChosenOrIsToClose)
{
    GalleryProgram gallery("tabs");
    gallery.Point("Plain", "mousemove_relative -- -60 0 click 1");   // the second one
    EXPECT_TRUE(gallery.WaitForLine("Plain 80 1")) << gallery.GetOutput();
    gallery.Point("Plain", "mousemove_relative -- 2 0 click 1");   // its close button
    EXPECT_TRUE(gallery.WaitForLine("Plain 81 1")) << gallery.GetOutput();
    gallery.Point("Plain", "mousemove_relative -- -60 0 click 2");
    EXPECT_TRUE(gallery.WaitForLine("Plain 84 1")) << gallery.GetOutput();
    EXPECT_EQ(gallery.CountLines("Plain 80", 0ms), 1);
}
