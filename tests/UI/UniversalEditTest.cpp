/*
 * Drives the gallery program the way a user does, with xdotool on a test screen, and judges it by
 * the lines that it prints. A case clicks an editor by its name, waits for the editor or its list
 * to be there, sends the actions and then waits for the expected line. The first two tests run
 * their cases in order in one program, so a case starts with the value that the one before it
 * left. The last test starts a program for each case, because its final click opens something
 * else.
 */
#include "GalleryProgram.h"
#include "tests/TemporaryHome.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

// The page prints what an editor tells: its code, a key, how it ended (1 cancelled, 2 accepted) and the value.
TEST(UniversalEdit, TellsItsOwnerWhatTheUserDoes)
{
    // The order of these three matters: the gallery is declared last and so is destroyed first,
    // while its home and its screen still exist.
    const TemporaryHome home;
    const TestScreen screen;
    GalleryProgram gallery("editors");
    // The rows build on each other. Ctrl+a and 7 make the value of Edit 7, and the next three rows
    // still expect 7 behind Down, Return and Escape. Moving a row or leaving one out changes what
    // the later ones have to expect. In the second row 65364 is the key that the editor reports
    // for Down.
    const struct
    {
        const char* pEditor;
        const char* pActions;
        const char* pLine;
        bool bDropsDown = false;
    } CASES[] = {
        {"Edit", "key ctrl+a type 7", "Edit 3 0 0 7"},
        {"Edit", "key Down", "Edit 0 65364 0 7"},
        {"Edit", "key Return", "Edit 1 0 2 7"},
        {"Edit", "key Escape", "Edit 1 0 1 7"},
        {"Lines", "key ctrl+a type 8", "Lines 3 0 0 8"},
        {"Lines", "key Tab", "Lines 0 65289 0 8"},
        {"Combo", "key ctrl+a type x", "Combo 3 0 0 x"},
        {"Combo", "key Page_Up", "Combo 0 65434 0 x"},
        {"DropDownList", "key Up Return", "DropDownList 1 0 2 One", true},
        {"CheckList", "key Down Right Return", "CheckList 1 0 2 One;Two", true},
        {"ChoiceList", "key Down Return", "ChoiceList 1 0 2 Three", true},
        {"CheckBox", "mousemove_relative -- -170 0 click 1", "CheckBox 3 0 0 0"},
    };
    for (const auto& testCase : CASES)
    {
        gallery.Click(testCase.pEditor);
        // Only editors that open a list at once are waited for. Keys sent before the list is there
        // could go elsewhere.
        EXPECT_TRUE(!testCase.bDropsDown || TestScreen::WaitForMenu());
        TestScreen::Run(std::string("xdotool ") + testCase.pActions);
        EXPECT_TRUE(gallery.WaitForLine(std::string("editor ") + testCase.pLine)) << gallery.GetOutput();
    }
    // The last row clicked CheckBox, so shift+Tab leads back to ChoiceList, and the typed letters
    // have to find Four.
    TestScreen::Run("xdotool key shift+Tab type --delay 1 fo");   // the second letter comes before the list is there
    EXPECT_TRUE(TestScreen::WaitForMenu());
    TestScreen::Run("xdotool key Return");
    EXPECT_TRUE(gallery.WaitForLine("editor ChoiceList 1 0 2 Four")) << gallery.GetOutput();
    // Return now opens the list again. Up followed by Escape must end as cancelled and still tell
    // the old value, Four.
    TestScreen::Run("xdotool key Return");
    EXPECT_TRUE(TestScreen::WaitForMenu());
    TestScreen::Run("xdotool key Up Escape");   // chooses nothing
    EXPECT_TRUE(gallery.WaitForLine("editor ChoiceList 1 0 1 Four")) << gallery.GetOutput();
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}

// In a list a click opens each kind over its cell, the pointer or the keys change the value, and the cell gets it.
TEST(UniversalEdit, ChangesACellByPointerAndByKeys)
{
    const TemporaryHome home;
    const TestScreen screen;
    GalleryProgram gallery("celleditors");
    const struct
    {
        const char* pEditor;
        const char* pToDropDown;   // null: there is none, or it comes with the editor
        const char* pActions;
        const char* pValue;
        bool bDropsDown = false;   // at once
    } CASES[] = {
        {"Edit", nullptr, "mousemove_relative -- -97 0 mousedown 1 mousemove_relative 90 0 mouseup 1 key 7 Return",
         "7"},
        {"Edit", nullptr, "key 8 Return", "8"},
        {"Lines", nullptr, "key 7 mousemove_relative -- -180 0 click 1", "7"},   // beside the editor
        {"Lines", nullptr, "key 8 Tab mousemove_relative 0 230 click 1",
         "8"},   // Tab edits the next cell, until the click
        {"Combo", "mousemove_relative 90 0 click 1", "mousemove_relative -- -90 25 click 1 key Return", "One"},
        {"Combo", "key shift+Down", "key Down Return Return", "Two"},
        {"List", nullptr, "click 1 key Return",
         "(4:KXLD)(1:1)(1:1)(4:Four)(1:1)(3:One)(1:0)(5:Three)(1:0)(3:Two)(1:0)"},
        {"List", nullptr, "key a Return Return",
         "(4:KXLD)(1:1)(1:1)(1:a)(1:1)(4:Four)(1:1)(3:One)(1:0)(5:Three)(1:0)(3:Two)(1:0)"},
        {"DropDownList", nullptr, "mousemove_relative 0 25 click 1", "One", true},
        {"DropDownList", nullptr, "key Down Return", "Two", true},
        {"CheckList", "key Return", "mousemove_relative 0 25 click 1 key Return", "One;Two"},
        {"CheckList", "key Return", "key Down Right Return", "Two"},
        {"ChoiceList", "key Return", "mousemove_relative 0 25 click 1", "One"},
        {"ChoiceList", "key Return", "key Down Return", "Two"},
        {"CheckBox", nullptr, "mousemove_relative -- -90 0 click 1 key Return", "1"},
        {"CheckBox", nullptr, "key space Return", "0"},
    };
    // Both cases of a pair work on the same cell. The first DropDownList case leaves One there, so
    // Down in the second one gives Two. The CheckList cases first add One to Two and then take it
    // away again.
    for (const auto& testCase : CASES)
    {
        const std::string changed = std::string("editor ") + testCase.pEditor + " 3 ";
        const int nBefore = gallery.CountLines(changed, 0ms);
        // The output only grows, and "opened 1" reads the same for each editor. Waiting for the
        // count to rise above this one tells the new editor from those before it.
        const int nOpened = gallery.CountLines("opened 1", 0ms);
        gallery.Click(testCase.pEditor);
        if (testCase.bDropsDown)
            EXPECT_TRUE(TestScreen::WaitForMenu());
        else
            EXPECT_TRUE(WaitFor([&] { return gallery.CountLines("opened 1", 10ms) > nOpened; }));
        // These editors are open by now but show their list only after a further step, so the list
        // is waited for separately.
        if (testCase.pToDropDown)
        {
            TestScreen::Run(std::string("xdotool ") + testCase.pToDropDown);
            EXPECT_TRUE(TestScreen::WaitForMenu());
        }
        TestScreen::Run(std::string("xdotool ") + testCase.pActions);
        EXPECT_TRUE(gallery.WaitForLine(std::string("cell ") + testCase.pEditor + ' ' + testCase.pValue + '.'))
            << testCase.pActions << '\n'
            << gallery.GetOutput();
        // Exactly one change may be told for each case, however many keys or clicks it took. The
        // 100ms leave time for a surplus line to appear.
        EXPECT_EQ(gallery.CountLines(changed, 100ms) - nBefore, 1) << testCase.pEditor << ' ' << testCase.pActions;
    }
    // With no editor open, Escape closes the dialog. The single "closed" line shows that no Return
    // or click in the cases above had closed it.
    TestScreen::Run("xdotool key Escape");   // which ended no dialog before
    EXPECT_TRUE(gallery.WaitForLine("closed 2"));
    EXPECT_EQ(gallery.CountLines("closed", 0ms), 1);
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}

// In an open list the last choice counts, also when the press that ends the edit goes to another row.
TEST(UniversalEdit, AClickOnAnotherRowKeepsWhatIsChosen)
{
    const TemporaryHome home;
    const TestScreen screen;
    const struct
    {
        const char* pEditor;
        const char* pToDropDown;   // null: it comes with the editor
        const char* pChoose;
        const char* pValue;
    } CASES[] = {
        {"Combo", "key shift+Down", "key Down", "Three"},
        {"DropDownList", nullptr, "key Up", "One"},
        {"CheckList", "key Return", "mousemove_relative 0 25 click 1", "One;Two"},
        {"ChoiceList", "key Return", "key Down", "Three"},
    };
    for (const auto& testCase : CASES)
    {
        // A new program puts Two back into the cells. From there Down gives Three, Up gives One,
        // and the click in CheckList adds One to Two.
        GalleryProgram gallery("celleditors");
        gallery.Click(testCase.pEditor);
        if (testCase.pToDropDown)
        {
            EXPECT_TRUE(gallery.WaitForLine("opened 1"));
            TestScreen::Run(std::string("xdotool ") + testCase.pToDropDown);
        }
        EXPECT_TRUE(TestScreen::WaitForMenu());
        TestScreen::Run(std::string("xdotool ") + testCase.pChoose);
        // No Return is sent. This click on another row, made while the list is open, has to bring
        // the choice into the cell by itself.
        gallery.Click("Edit");
        EXPECT_TRUE(gallery.WaitForLine(std::string("cell ") + testCase.pEditor + ' ' + testCase.pValue + '.'))
            << gallery.GetOutput();
        EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
    }
}
