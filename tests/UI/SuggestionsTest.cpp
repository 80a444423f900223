/*
 * Drives suggestion popups as a user would, with real key presses and clicks on a test screen.
 * Most tests start the gallery program, send input with xdotool, and then check the lines that the
 * program prints, the text copied from the field and whether the popup is visible; each ends the
 * program and expects the exit code 0. The last two tests create an edit control in this process
 * instead, so that they can look into its search and decide when messages are handled.
 */
#include "GalleryProgram.h"
#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "tests/TemporaryHome.h"
#include "tests/UI/Desktop.h"
#include "tests/text/PrintKxString.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

class Suggestions : public testing::Test
{
protected:
    // Tests choose after one letter: after more the popup may still show what was found for the first.

    // The popup has the class of all popups, but no name.
    static bool IsPopupShown()
    {
        const std::string windows = TestScreen::Run("xwininfo -root -children");
        const size_t nPopup = windows.find("(has no name): (\"Velmora Popup Class\"");
        if (nPopup == std::string::npos)
            return false;
        // The list has one window on a line, its id in front of its name, as in "0x1a00005 (has no
        // name): (". So the nearest "0x" before the match begins the id and the next space ends
        // it. The popup may exist while hidden, hence the second question about IsViewable.
        const size_t nId = windows.rfind("0x", nPopup);
        return TestScreen::Run("xwininfo -id " + windows.substr(nId, windows.find(' ', nId) - nId))
                   .find("IsViewable") != std::string::npos;
    }
    static bool WaitForPopup(bool bShown)
    {
        return WaitFor([=] { return IsPopupShown() == bShown; });
    }
    static std::string CopyText()
    {
        // Works on the field that has the keyboard and leaves all its text selected. The timeout
        // keeps the test from hanging if the owner of the clipboard does not answer.
        TestScreen::Run("xdotool key ctrl+a ctrl+c");
        return TestScreen::Run("timeout 5 xclip -selection clipboard -o");
    }

    TemporaryHome m_home;
    TestScreen m_screen;
};

TEST_F(Suggestions, FollowTheTypingAndAreTakenByKeyOrClick)
{
    GalleryProgram gallery("suggestions");
    gallery.Click("Composer");
    TestScreen::Run("xdotool type m");
    EXPECT_TRUE(WaitForPopup(true));
    TestScreen::Run("xdotool key Down Down Return");
    EXPECT_TRUE(gallery.WaitForLine("Composer 24"));
    EXPECT_TRUE(WaitForPopup(false));
    // The semicolon begins a second entry. Taking a suggestion replaces this entry alone, with the
    // space before it, so the field ends as "Mozart;Chopin".
    TestScreen::Run("xdotool type '; c'");
    EXPECT_TRUE(WaitForPopup(true));
    gallery.Point("Slow", "click 1");   // the popup covers the next field
    EXPECT_TRUE(WaitForPopup(false));
    EXPECT_EQ(CopyText(), "Mozart;Chopin");
    EXPECT_EQ(gallery.CountLines("Composer 24", 100ms), 2);
    EXPECT_EQ(gallery.CountLines("1002", 0ms), 0) << "the field kept the keyboard";
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}

// The second list is ready half a second after the first, in which somebody is choosing.
TEST_F(Suggestions, LeaveTheChoiceAloneWhenMoreArrive)
{
    GalleryProgram gallery("suggestions");
    gallery.Click("Slow");
    TestScreen::Run("xdotool type m");
    EXPECT_TRUE(WaitForPopup(true));   // empty at first
    // A second finish means that the list has been filled again since the empty popup appeared, so
    // there is something to choose from.
    EXPECT_TRUE(WaitFor([&] { return gallery.CountLines("FillAndPositionWindow: Finish", 50ms) > 1; }));
    // The pause of 1.5 seconds outlasts the half second until the second list arrives; Return must
    // still take what was selected before it.
    TestScreen::Run("xdotool key Down Down sleep 1.5 key Return");
    EXPECT_TRUE(gallery.WaitForLine("Slow 24")) << gallery.GetOutput();
    EXPECT_EQ(CopyText(), "Mozart");
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}

TEST_F(Suggestions, GoWithEscapeAndWithTheFocus)
{
    GalleryProgram gallery("suggestions");
    gallery.Click("Composer");
    TestScreen::Run("xdotool type be");
    EXPECT_TRUE(WaitForPopup(true));
    TestScreen::Run("xdotool key Escape");
    EXPECT_TRUE(WaitForPopup(false));
    TestScreen::Run("xdotool type r");
    EXPECT_TRUE(WaitForPopup(true));
    TestScreen::Run("xdotool key Tab");   // nothing is selected, so it moves on
    EXPECT_TRUE(gallery.WaitForLine("Composer 1002"));
    gallery.Click("Next");
    EXPECT_TRUE(WaitForPopup(false));
    // The Escape above closed the popup alone and not the dialog around it.
    EXPECT_EQ(gallery.CountLines("closed", 0ms), 0);
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}

// A search that takes half a second, whatever happens, and a dialog that closes meanwhile.
TEST_F(Suggestions, MayBeSearchedWhileTheWindowCloses)
{
    GalleryProgram gallery("suggestions");
    gallery.Click("Slow");
    TestScreen::Run("xdotool type --delay 1 'bebebebebebebebebebebebebebe symphony be'");
    // If the typing waited, this would take 20 seconds.
    EXPECT_TRUE(WaitFor([&] { return gallery.CountLines("Slow 20", 50ms) == 40; })) << gallery.GetOutput();
    TestScreen::Run("xdotool type --delay 1 'be'");
    // An open popup uses up an Escape, as in the test before, so several are sent to reach the
    // dialog as well.
    TestScreen::Run("xdotool key Escape Escape Escape");
    EXPECT_TRUE(gallery.WaitForLine("closed 2")) << gallery.GetOutput();
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}

TEST_F(Suggestions, MayDeleteTheFieldThatTakesOne)
{
    for (const char* pReaction : {"remove", "close"})
    {
        GalleryProgram gallery("suggestions " + std::string(pReaction));
        // Nothing is typed here: reaching the field with the keyboard is enough to open its popup.
        TestScreen::Run("xdotool key Tab Tab");
        EXPECT_TRUE(WaitForPopup(true));
        TestScreen::Run("xdotool key Down Return");
        EXPECT_TRUE(gallery.WaitForLine("Filled 20"));
        EXPECT_TRUE(WaitForPopup(false));
        EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
    }
}

TEST_F(Suggestions, NameTheFoldersBesideATypedPath)
{
    GalleryProgram gallery("filenames");
    gallery.Click("Folder");
    TestScreen::Run("xdotool key End type i");
    EXPECT_TRUE(WaitForPopup(true));
    TestScreen::Run("xdotool key Down Return");
    EXPECT_TRUE(gallery.WaitForLine("FolderText 24"));
    // Compared with the real folders of the machine, so /usr/include has to exist and be the first
    // suggestion for the letter.
    EXPECT_EQ(CopyText(), "/usr/include/");
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}

namespace
{
class ComposerEdit : public KxEditCtrl
{
public:
    ComposerEdit() { m_bSuggestions = true; }
    bool GetAutoCompleteList(KxStringArray& candidates) override
    {
        // Offers all three names whatever was typed; choosing those that fit is left to the
        // suggestion code.
        candidates.Split(L"Bach|Beethoven|Berlioz", L"|");
        return true;
    }
};

class SuggestionPopup : public Desktop
{
protected:
    SuggestionPopup()
    {
        m_window.CreateEx(0, L"SuggestionPopupTest", L"", STYLE_POPUP, {100, 100, 400, 200}, {});
        m_pEdit = new ComposerEdit;
        m_pEdit->Create(&m_window);
        m_window.AddControl(m_pEdit, true);
        m_pEdit->SetWindowPos({0, 0, 200, 30}, 0, {});
        m_window.SetWindowPos({100, 100, 400, 200}, POS_SHOW, {});
        m_pEdit->Focus(0);
        m_pEdit->InsertText(L"b", false, 0, 0);
    }
    ~SuggestionPopup() override { m_window.DestroyWindow(); }

    KxControlsWnd m_window;
    ComposerEdit* m_pEdit;
};
}   // namespace

// Nobody waits until the list on the screen has caught up.
TEST_F(SuggestionPopup, OffersWhatFitsTheTextWhenAKeyChooses)
{
    ASSERT_TRUE(RunUntil([this] { return m_pEdit->IsSuggestionShown(false); }));
    m_pEdit->InsertText(L"e", false, 0, 0);
    // Asks the category directly, without handling messages, so the popup may still show the list
    // for "b". Down must nevertheless choose from the results for "be": Beethoven, where the old
    // list would also offer Bach.
    const auto isFound = [this]
    {
        bool bSearching = true;
        KxSuggestionCategory* pCategory = m_pEdit->m_pSuggestion->m_categories[0];
        pCategory->LockResults(bSearching);
        pCategory->UnlockResults();
        return !bSearching;
    };
    ASSERT_TRUE(WaitFor(isFound));
    m_pEdit->ProcessKey(KEY_DOWN);
    m_pEdit->ProcessKey(KEY_RETURN);
    EXPECT_EQ(m_pEdit->GetWindowText(), L"Beethoven");
}

TEST_F(SuggestionPopup, FollowsAWindowThatIsMoved)
{
    ASSERT_TRUE(RunUntil([this] { return m_pEdit->IsSuggestionShown(false); }));
    const auto isAt = [](const char* pPlace)
    {
        const std::string popup = TestScreen::Run("xdotool search --onlyvisible --classname '^Velmora Popup'");
        return TestScreen::Run("xdotool getwindowgeometry " + popup).find(pPlace) != std::string::npos;
    };
    // The window stands at (100, 100) and the field in it is 30 high, so the popup belongs at
    // (100, 130), just below. After the move to (250, 300) that becomes (250, 330).
    EXPECT_TRUE(RunUntil([&] { return isAt("Position: 100,130"); }));
    m_window.SetWindowPos({250, 300, 550, 400}, 0, {});
    EXPECT_TRUE(RunUntil([&] { return isAt("Position: 250,330"); }));
}
