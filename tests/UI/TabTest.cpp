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
    gallery.Click("Second");
    EXPECT_TRUE(gallery.WaitForLine("Plain 80 1")) << gallery.GetOutput();
    gallery.Click("SecondCross");
    EXPECT_TRUE(gallery.WaitForLine("Plain 81 1")) << gallery.GetOutput();
    gallery.Point("Second", "click 2");
    EXPECT_TRUE(gallery.WaitForLine("Plain 84 1")) << gallery.GetOutput();
    EXPECT_EQ(gallery.CountLines("Plain 80", 0ms), 1);
}
