/*
 * Works the list editor and the list manager of the gallery program with real pointer and key
 * input, and judges by the lines that the program prints. A test starts the program on one page,
 * sends input relative to the middle of a control, waits for the expected line and ends the
 * program, whose exit code must be 0. The steps of a test build on each other, so their order
 * matters.
 */
#include "GalleryProgram.h"
#include "tests/TemporaryHome.h"

#include <gtest/gtest.h>

#include <memory>

namespace
{
class ListProgram : public testing::Test
{
protected:
    // The pointer starts in the middle of the control.
    void Expect(const std::string& control, const std::string& input, const std::string& line)
    {
        m_gallery->Point(control, input);
        EXPECT_TRUE(m_gallery->WaitForLine(line)) << input << '\n' << m_gallery->GetOutput();
    }
    void Start(const char* pPage) { m_gallery = std::make_unique<GalleryProgram>(pPage); }
    void End() { EXPECT_EQ(m_gallery->End(), 0) << m_gallery->GetOutput(); }

    // Until a dialog of that name has the keyboard.
    static bool WaitForName(const std::string& name)
    {
        return WaitFor([&] { return TestScreen::Run("xdotool getactivewindow getwindowname 2>/dev/null") == name; });
    }
    // The last entry is chosen by 1.
    void ChooseFromEnd(int nEntry)
    {
        // The first Up in a menu just opened goes to its last entry, so five of them reach the
        // fifth from the end.
        m_gallery->Point("Editor", "mousemove_relative -- 0 -118 click 3");
        ASSERT_TRUE(TestScreen::WaitForMenu());
        std::string keys;
        for (; nEntry > 0; nEntry--)
            keys += " Up";
        TestScreen::Run("xdotool key" + keys + " Return");
    }

    // Members are destroyed in reverse order: the program goes before its screen, and the screen
    // before the home folder.
    TemporaryHome m_home;
    TestScreen m_screen;
    std::unique_ptr<GalleryProgram> m_gallery;
};
}   // namespace

TEST_F(ListProgram, TextsAreTypedCheckedAndEditedTogether)
{
    Start("listeditor");
    Expect("Editor", "mousemove_relative 0 115 click 1 type --args 1 'b; rock\n'", "list Rock;Live at Home;b");
    Expect("Editor", "mousemove_relative -- -189 -118 click 1", "list Live at Home;b");
    ChooseFromEnd(5);   // Check All
    EXPECT_TRUE(m_gallery->WaitForLine("list Rock;Live at Home;Blues;Classical;Jazz;b")) << m_gallery->GetOutput();
    ChooseFromEnd(1);   // Edit All With Text Editor...
    ASSERT_TRUE(WaitForName("Text"));
    TestScreen::Run("xdotool type --args 1 'x;' key Tab space");
    ASSERT_TRUE(WaitForName("List editor"));
    // The edit has put x into the first row, so this click takes x away again and the list is as
    // it was before the edit.
    Expect("Editor", "mousemove_relative -- -189 -118 click 1", "list Rock;Live at Home;Blues;Classical;Jazz;b");
    End();
}

TEST_F(ListProgram, EntriesOfAnOwnerAreManaged)
{
    Start("manager");
    Expect("Manager", "mousemove_relative -- -154 -116 click 1", "icon 1 of row 1");   // beside the check box
    Expect("Manager", "click 1 key Home Down Delete", "entries Rack -Reverb Equalizer Limiter");
    // New arrives behind the nested Reverb but at the top level, which the next step changes.
    Expect("Manager", "mousemove_relative -- 152 -137 click 1", "entries Rack -Reverb New Equalizer Limiter");
    Expect("Manager", "mousemove_relative 152 106 click 1", "entries Rack -Reverb -New Equalizer Limiter");   // Nest
    Expect("Manager", "click 1 key Down", "selected Equalizer");
    // Move Up goes past an entry with all that is nested in it.
    Expect("Manager", "mousemove_relative 152 46 click 1", "entries Equalizer Rack -Reverb -New Limiter");
    Expect("Manager", "mousemove_relative -- 152 -47 click 1", "entries Limiter");   // Remove All
    End();
}
