#include "GalleryProgram.h"
#include "tests/TemporaryHome.h"

#include <gtest/gtest.h>

// The page prints what an editor tells: its code, a key, how it ended (1 cancelled, 2 accepted) and the value.
TEST(UniversalEdit, TellsItsOwnerWhatTheUserDoes)
{
    const TemporaryHome home;
    const TestScreen screen;
    GalleryProgram gallery("editors");
    const struct
    {
        const char* pEditor;
        const char* pKeys;
        const char* pLine;
    } CASES[] = {
        {"Edit", "key ctrl+a type 7", "Edit 3 0 0 7"},
        {"Edit", "key Down", "Edit 0 65364 0 7"},
        {"Edit", "key Return", "Edit 1 0 2 7"},
        {"Edit", "key Escape", "Edit 1 0 1 7"},
        {"Lines", "key ctrl+a type 8", "Lines 3 0 0 8"},
        {"Lines", "key Tab", "Lines 0 65289 0 8"},
        {"Combo", "key ctrl+a type x", "Combo 3 0 0 x"},
        {"Combo", "key Page_Up", "Combo 0 65434 0 x"},
    };
    for (const auto& testCase : CASES)
    {
        gallery.Click(testCase.pEditor);
        TestScreen::Run(std::string("xdotool ") + testCase.pKeys);
        EXPECT_TRUE(gallery.WaitForLine(std::string("editor ") + testCase.pLine)) << gallery.GetOutput();
    }
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}
