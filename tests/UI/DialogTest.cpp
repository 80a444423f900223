/*
 * Operates the dialogs of a gallery program with xdotool and judges them by the lines the program
 * writes, such as "closed 1" for a dialog's end. A GalleryProgram opens the page it is given,
 * Point and Click find controls by name, and End gives the exit code. The dialogs live in another
 * process, so the tests wait for a line or a window before they send input that depends on it.
 * Home and screen are made before the program and thus outlive it.
 */
#include "GalleryProgram.h"
#include "tests/TemporaryHome.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

// GoogleTest builds a new fixture for each test, so each one has its own home and screen. Nothing
// here derives from Desktop, because the windows belong to the gallery and not to this process.
class Dialogs : public testing::Test
{
protected:
    TemporaryHome m_home;
    TestScreen m_screen;
};

// One program for each way, all on one screen.
TEST_F(Dialogs, EndWithTheCodeOfWhatTheUserDid)
{
    const struct
    {
        const char* m_pInput;
        const char* m_pResult;
    } cases[] = {
        {"key Return", "closed 1"},   // the OK button has the focus
        {"key Escape", "closed 2"},
        {"key Tab key Return", "closed 2"},   // on to Cancel
        {"key alt+F4", "closed 2"},           // the window manager's request
    };
    for (const auto& test : cases)
    {
        GalleryProgram gallery("sliders");
        TestScreen::Run("xdotool " + std::string(test.m_pInput));
        EXPECT_TRUE(gallery.WaitForLine(test.m_pResult)) << test.m_pInput << '\n' << gallery.GetOutput();
        // The exit code also catches a program that wrote the expected line and failed afterwards.
        EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
    }
}

// The Escape key has to be used up by the drag. If it reached the dialog too, the dialog would
// close and the click that follows would get no answer.
TEST_F(Dialogs, StayWhenEscapeEndsADrag)
{
    const struct
    {
        const char* m_pPage;
        const char* m_pDragged;
        // xdotool commands that run once the pointer is on the control, with moves relative to
        // that point. The "--" keeps a negative number from being read as an option, and "sleep
        // 0.6" keeps a click and the next press from becoming a double click.
        const char* m_pWay;
        // Tells that the drag is under way. An Escape sent earlier would go to the dialog.
        const char* m_pBegun;
        const char* m_pEnded;
        const char* m_pNext;   // the control that is clicked then,
        const char* m_pLine;   // and what is told
    } cases[] = {
        {"lists", "Songs", "click 1 sleep 0.6 mousedown 1 mousemove_relative 0 40", "dragging", "dragged", "Find",
         "Find 70"},
        // A column by its caption, its edge, the thumb of the scroll bar.
        {"lists", "Songs", "mousemove_relative -- -100 -80 mousedown 1 mousemove_relative 200 0", "dragging", "dragged",
         "Find", "Find 70"},
        {"lists", "Songs", "mousemove_relative -- -9 -80 mousedown 1 mousemove_relative 40 0", "dragging", "dragged",
         "Find", "Find 70"},
        {"lists", "Songs", "mousemove_relative -- 193 -44 mousedown 1 mousemove_relative 0 40", "dragging", "dragged",
         "Find", "Find 70"},
        // The first entry moves down, and back with all below it.
        {"manager", "Manager", "mousemove_relative -- -100 -140 click 1 sleep 0.6 mousedown 1 mousemove_relative 0 140",
         "entries Equalizer Rack", "entries Rack -Echo -Reverb Equalizer", "Narrow", "selected"},
        {"sliders", "Slider", "mousedown 1 mousemove_relative 40 0", "Slider 50", "Slider 50", "Bar", "Bar 90"},
        {"sliders", "Bar", "mousedown 1 mousemove_relative 40 0", "Bar 90", "Bar 90", "Slider", "Slider 51"},
    };
    for (const auto& test : cases)
    {
        GalleryProgram gallery(test.m_pPage);
        gallery.Point(test.m_pDragged, test.m_pWay);
        EXPECT_TRUE(gallery.WaitForLine(test.m_pBegun)) << test.m_pDragged << '\n' << gallery.GetOutput();
        TestScreen::Run("xdotool key Escape");
        EXPECT_TRUE(gallery.WaitForLine(test.m_pEnded)) << test.m_pDragged << '\n' << gallery.GetOutput();
        // Escape ended the drag with the button still down. Its release must do no harm, and the
        // next click needs the button up.
        TestScreen::Run("xdotool mouseup 1");
        gallery.Click(test.m_pNext);
        // An answer from another control shows that the dialog is still open and that the mouse is
        // no longer held by the drag.
        EXPECT_TRUE(gallery.WaitForLine(test.m_pLine)) << test.m_pDragged << '\n' << gallery.GetOutput();
        EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
    }
}

TEST_F(Dialogs, StayWhenEscapeEndsScrolling)
{
    // A window of this class stands for the scrolling mode. The search prints its id, or nothing
    // when there is none.
    const auto isScrolling = []
    { return !TestScreen::Run("xdotool search --classname '^Velmora Middle' 2>/dev/null").empty(); };
    GalleryProgram gallery("lists");
    gallery.Point("Virtual", "click 2");
    EXPECT_TRUE(WaitFor(isScrolling));
    TestScreen::Run("xdotool key Escape");
    // The mode has to be over before the click, which then tests the dialog and not the end of the
    // scrolling.
    EXPECT_TRUE(WaitFor([&] { return !isScrolling(); }));
    gallery.Click("Find");
    EXPECT_TRUE(gallery.WaitForLine("Find 70")) << gallery.GetOutput();
}

TEST(DialogsOnALowScreen, ScrollBetweenTheirTitleAndTheirButtons)
{
    // Made here and not in a fixture, because each of these tests needs a screen of a different
    // height.
    const TemporaryHome home;
    const TestScreen screen(192);
    GalleryProgram gallery("edit");
    const std::string window = gallery.GetWindow();
    // The pointer goes to the window's own origin and its place on the screen is read back. An
    // answer with " y:0 " means that the contents start at the very top; the spaces keep y:10 from
    // matching.
    const std::string corner = TestScreen::Run("xdotool mousemove --window " + window + " 0 0 getmouselocation");
    EXPECT_EQ(corner.find(" y:0 "), std::string::npos) << "no room for the title bar";

    TestScreen::Run("xdotool key shift+Tab");   // to the last field
    // The gallery writes a "place" line when a control gets its position, so a second one for the
    // same control means that the dialog has scrolled to the field with the focus.
    EXPECT_TRUE(WaitFor([&] { return gallery.CountLines("place Markup ", 20ms) > 1; })) << gallery.GetOutput();
    gallery.Click("Markup");
    TestScreen::Run("xdotool key a");
    EXPECT_TRUE(gallery.WaitForLine("Markup 20")) << gallery.GetOutput();

    // The geometry comes as shell assignments, which eval turns into WIDTH and HEIGHT. The button
    // is found from the lower right corner, where scrolling does not move it: in a window of 400
    // by 180 the click goes to 340, 144.
    TestScreen::Run("eval $(xdotool getwindowgeometry --shell " + window + ") && xdotool mousemove --window " + window +
                    " $((WIDTH - 60)) $((HEIGHT - 36)) click 1");
    EXPECT_TRUE(gallery.WaitForLine("closed 2")) << gallery.GetOutput();   // Cancel
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}

TEST(DialogsOnALowScreen, ScrollPastASliderWithoutMovingIt)
{
    const TemporaryHome home;
    const TestScreen screen(384);
    GalleryProgram gallery("sliders");
    // Button 5 is the wheel turned down, here with the pointer right on the slider.
    gallery.Point("Slider", "click 5");
    EXPECT_TRUE(WaitFor([&] { return gallery.CountLines("place Slider ", 20ms) > 1; })) << gallery.GetOutput();
    // The new place has been reported by now, so a look without waiting is enough.
    EXPECT_EQ(gallery.CountLines("Slider 50", 0ms), 0);
}

TEST(DialogsOnALowScreen, ScrollAsFarAsTheEditorOfACellNeeds)
{
    const TemporaryHome home;
    const TestScreen screen(240);
    GalleryProgram gallery("celleditors");
    gallery.Click("Edit");
    ASSERT_TRUE(gallery.WaitForLine("opened 1")) << gallery.GetOutput();
    // Cuts out the first "place Cells" line up to its end, which is the position before any
    // scrolling.
    const size_t nPlace = gallery.GetOutput().find("place Cells ");
    const std::string start = gallery.GetOutput().substr(nPlace, gallery.GetOutput().find('\n', nPlace) - nPlace);
    // The wheel beside the editor scrolls it out of sight.
    int nPlaces = 1;
    // Two turns of the wheel move the cells away, then a typed key brings the editor back into
    // view. Each step must produce a new "place" line before the next one starts, so the count
    // goes from 1 to 4.
    for (const char* pInput : {"mousemove_relative 0 300 click 5", "click 5", "key a"})
    {
        TestScreen::Run(std::string("xdotool ") + pInput);
        EXPECT_TRUE(WaitFor([&] { return gallery.CountLines("place Cells ", 20ms) > nPlaces; })) << gallery.GetOutput();
        nPlaces++;
    }
    // The starting line may occur only once. A second one would mean that the key scrolled all the
    // way back and not just as far as the editor needs.
    EXPECT_EQ(gallery.CountLines(start, 0ms), 1) << "back to the top";
    // Compares the size of the editor's window with the extents of its shape: 200 wide and 30 high
    // needs "200x30+0+0". A part cut off by the dialog's edge would make the shape smaller, and
    // awk would print nothing.
    const auto isWhole = []
    {
        const std::string size =
            "xwininfo -shape -id $(xdotool search --onlyvisible --classname 'Velmora Universal') | "
            "awk '/Width:/{w=$2} /Height:/{h=$2} /shape extents:/{print $4 == w \"x\" h \"+0+0\"}'";
        return TestScreen::Run(size) == "1";
    };
    EXPECT_TRUE(WaitFor(isWhole));
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}

TEST_F(Dialogs, HoldTheirOwnerUntilTheyAreClosed)
{
    GalleryProgram gallery("");
    // Kept now, because GetWindow gives the dialog once that is open.
    const std::string owner = gallery.GetWindow();
    gallery.Click("texts");
    ASSERT_TRUE(gallery.WaitForWindow(1)) << gallery.GetOutput();

    // Beside the dialog the owner can be clicked, and answers nothing.
    TestScreen::Run("xdotool windowmove " + gallery.GetWindow() + " 700 500");
    TestScreen::Run("xdotool mousemove --window " + owner + " 20 20 click 1");
    TestScreen::Run("xdotool key Return");   // which goes to the dialog all the same
    EXPECT_TRUE(gallery.WaitForLine("closed 1")) << gallery.GetOutput();
    // The click was sent before the Return key that closed the dialog, so an answer to it is
    // looked for without further waiting.
    EXPECT_EQ(gallery.CountLines("buttons 70", 0ms), 0) << gallery.GetOutput();

    ASSERT_TRUE(gallery.WaitForWindow(0)) << "the owner did not get the focus back";
    gallery.Click("buttons");
    // The windows are numbered on: 0 is the owner, 1 was the first dialog, and the second is 2
    // although the first is gone.
    EXPECT_TRUE(gallery.WaitForWindow(2)) << gallery.GetOutput();
}

// Every kind of control, removed by the handler of its first notification.
TEST_F(Dialogs, ControlsMayGoInTheirOwnHandlers)
{
    const struct
    {
        const char* m_pPage;
        // All actions of a page run in one program, in this order, so the dialog must also bear
        // the loss of several controls. Where a button is held for a while, the control goes
        // during the press and the release comes after it.
        std::vector<std::pair<const char*, const char*>> m_actions;
    } cases[] = {
        {"buttons remove",
         {{"Plain", "click 1"}, {"Long", "click 3"}, {"Repeating", "mousedown 1 sleep 0.5 mouseup 1"}}},
        {"checks remove",
         {{"Off", "click 1"},
          {"On", "click 2"},
          {"Radio0", "click 1"},
          {"Radio1", "click 1"},
          {"Up", "mousedown 1 sleep 0.5 mouseup 1"}}},
        {"own remove", {{"Rating", "click 1"}}},
        {"sliders remove",
         {{"Slider", "click 1"},
          {"Vertical", "click 4"},
          {"Bar", "mousedown 1 sleep 0.7 mouseup 1"},
          {"VerticalBar", "click 5"}}},
        {"texts remove", {{"Clickable", "click 1"}, {"Menu", "click 3"}}},
    };
    for (const auto& test : cases)
    {
        GalleryProgram gallery(test.m_pPage);
        for (const auto& [control, action] : test.m_actions)
        {
            gallery.Point(control, action);
            // The spaces around the name keep a line about "VerticalBar" from passing for one
            // about "Bar".
            EXPECT_TRUE(gallery.WaitForLine(' ' + std::string(control) + ' ')) << control << '\n'
                                                                               << gallery.GetOutput();
        }
        // The dialog must still react to keys and close properly without the controls it has lost.
        TestScreen::Run("xdotool key Escape");
        EXPECT_TRUE(gallery.WaitForLine("closed 2")) << gallery.GetOutput();
        EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
    }
}

TEST_F(Dialogs, MayCloseInTheHandlersOfTheirControls)
{
    const std::pair<const char*, const char*> cases[] = {
        {"buttons", "Repeating"}, {"checks", "Radio0"}, {"sliders", "Slider"}};
    for (const auto& [page, control] : cases)
    {
        GalleryProgram gallery(page + std::string(" close"));
        // The button is held beyond the handler's call, so its release comes when the dialog may
        // already be gone.
        gallery.Point(control, "mousedown 1 sleep 0.5 mouseup 1");
        // 43 differs from the 1 and 2 of the Return and Escape keys, so the close came from the
        // handler.
        EXPECT_TRUE(gallery.WaitForLine("closed 43")) << control << '\n' << gallery.GetOutput();
        EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
    }
}
