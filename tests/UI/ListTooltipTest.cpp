/*
 * Rests the pointer on a song whose name contains markup and measures the tooltip: one line of
 * plain text is more than ten times as wide as high, which hugely enlarged letters would not be.
 */
#include "GalleryProgram.h"
#include "tests/TemporaryHome.h"

#include <gtest/gtest.h>

// Its letters would be a thousand times as large as usual.
TEST(ListTooltip, MarkupInANameIsShownAsItStands)
{
    const TemporaryHome home;
    const TestScreen screen;
    GalleryProgram gallery("lists");
    gallery.Point("Songs", "mousemove_relative -- -150 -37 mousemove_relative 2 1");   // the second row
    int nWidth = 0;
    int nHeight = 0;
    const auto isShown = [&]
    {
        const std::string windows = TestScreen::Run("xwininfo -root -tree | grep 'Velmora Tooltip Class'");
        const size_t nSize = windows.find(")  ");
        // While the tooltip is missing or still 1 wide, the polling goes on.
        return nSize != std::string::npos && sscanf(&windows[nSize], ") %dx%d", &nWidth, &nHeight) == 2 && nWidth > 1;
    };
    EXPECT_TRUE(WaitFor(isShown)) << gallery.GetOutput();
    EXPECT_GT(nWidth, 10 * nHeight);
}
