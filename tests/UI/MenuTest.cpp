/*
 * Tests menus, drop-down lists and the letters of menu items. The first tests send input to the
 * gallery program and count the lines it prints; those on the Desktop fixture create popups or
 * menus in the test process itself and look at their state. They are mostly about timing and
 * focus: menus that close in different orders, a dialog that ends while its list is open, and keys
 * that arrive before a list has opened.
 */
#include "Desktop.h"
#include "GalleryProgram.h"
#include "KxCoreLib/UI/controls/KxComboBox.h"
#include "KxCoreLib/UI/popups/KxPopupWnd.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "tests/TemporaryHome.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

class Menus : public testing::Test
{
protected:
    static void Open(GalleryProgram& gallery, const char* pButton)
    {
        gallery.Click(pButton);
        ASSERT_TRUE(TestScreen::WaitForMenu()) << gallery.GetOutput();
        // The menu must not become the active window, so the gallery has to be active still.
        EXPECT_EQ(TestScreen::Run("xdotool getactivewindow"), gallery.GetWindow()) << "the title bar looks left";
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
        {"Levels", "mousemove 1 1 click 1", "chosen -1"},     // on the desktop
        {"Levels", "key Up Up Return", "chosen 3 \"\" 30"},   // a command that opens a submenu too
        {"Levels", "key Escape", "chosen -1"},
        {"Many", "key End Up Return", "chosen 199 \"\" 199"},
        {"Embedded", "key Tab Return", "chosen 2"},   // out of the field between the two items
        {"Embedded", "key Up Return", "chosen 1"},
        {"Embedded", "key Return", "chosen -1"},
        {"Embedded", "key Escape", "chosen -1"},
    };
    GalleryProgram gallery("menus");
    for (const auto& test : cases)
    {
        // Several cases end with the same line, such as "chosen -1". The counts are taken before
        // the menu opens, so that a line left by an earlier case is not taken for the new one.
        const int nResults = gallery.CountLines(test.m_pResult, 0ms);
        const int nFocus = gallery.CountLines("focus 1", 0ms);
        Open(gallery, test.m_pButton);
        TestScreen::Run("xdotool " + std::string(test.m_pInput));
        EXPECT_TRUE(WaitForOneMore(gallery, test.m_pResult, nResults)) << test.m_pInput << '\n' << gallery.GetOutput();
        EXPECT_TRUE(WaitForOneMore(gallery, "focus 1", nFocus)) << test.m_pInput << '\n' << gallery.GetOutput();
    }
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}

// What is open when the window below it goes: a menu, a field in it, a menu of that field.
TEST_F(Menus, CloseInEveryOrder)
{
    const char* const cases[] = {
        "key Escape",                              // the field's menu, then the other one
        "mousemove_relative 300 0 click 1",        // a press outside of both
        "key alt+F4",                              // the window manager's request
        "key Down Return",                         // something chosen
        "mousemove_relative -- -20 -40 click 1",   // a press in the outer menu
    };
    GalleryProgram gallery("menus");
    for (const char* pInput : cases)
    {
        const int nResults = gallery.CountLines("chosen", 0ms);
        Open(gallery, "Embedded");
        // With one menu open this names that menu alone. Once the field's own menu is open too,
        // the result differs, and that is what the wait below goes by.
        const std::string outer = TestScreen::GetMenus();
        // The field lies below the first item.
        TestScreen::Run("xdotool mousemove --window " + outer + " 60 45 click 3");
        ASSERT_TRUE(WaitFor([&] { return TestScreen::GetMenus() != outer; })) << gallery.GetOutput();
        TestScreen::Run("xdotool " + std::string(pInput));
        // Some inputs close both menus and others leave the outer one. While the outer menu alone
        // is left, each poll presses in the gallery window beside it, until the program reports a
        // result.
        const auto isClosed = [&]
        {
            if (gallery.CountLines("chosen", 50ms) > nResults)
                return true;
            if (TestScreen::GetMenus() == outer)
                TestScreen::Run("xdotool mousemove --window " + gallery.GetWindow() + " 350 20 click 1");
            return false;
        };
        EXPECT_TRUE(WaitFor(isClosed)) << pInput << '\n' << gallery.GetOutput();
    }
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}

namespace
{
class ListPopup : public KxPopupWnd
{
public:
    void OnInitialize() override
    {
        KxPopupWnd::OnInitialize();
        m_list = CreateComboBox(true);
        for (const wchar_t* pText : {L"One", L"Two"})
            m_list->AddChoice(pText, L"");
    }
    void OnSize(CLayoutHelper* pLayout) override
    {
        KxPopupWnd::OnSize(pLayout);
        SetControlRect(m_list, {20, 20, 180, 48}, false);
    }
    KxString GetTitle() override { return L"List"; }

    KxTypedWndPtr<KxComboBox> m_list;
};

// Closes itself as soon as its list has dropped down.
class ClosingPopup : public ListPopup
{
public:
    static constexpr int CODE = 9;

    void OnInitialize() override
    {
        ListPopup::OnInitialize();
        SetTimer(1, 50);
    }
    int64_t OnTimer(uint32_t nId) override
    {
        const KxWndPtr focus = GetFocusWindow();
        if (nId != 1)
            return KxPopupWnd::OnTimer(nId);
        // The flag is set before the list drops down, so that timer ticks arriving while the list
        // is open take the other branch. That branch waits until the focus is within the list's
        // menu, and then ends the dialog underneath it.
        if (!std::exchange(m_bDropped, true))
            m_list->ShowDropDown(true, -1);
        else if (focus.IsValid() && focus->IsKindOfInTree("KxMenuWnd", true))
            EndPopup(CODE);
        return 0;
    }

private:
    bool m_bDropped = false;
};
}   // namespace

TEST_F(Desktop, ADialogCanCloseWhileItsListIsDroppedDown)
{
    ClosingPopup popup;
    EXPECT_EQ(popup.DoModal({}, {200, 100}), ClosingPopup::CODE);
}

// What is typed before a busy program has opened the list is meant for the list.
TEST_F(Desktop, AListThatDropsDownGetsTheKeysThatFollow)
{
    ListPopup popup;
    ASSERT_TRUE(popup.CreatePopup({}, {200, 100}));
    const std::string window = std::to_string(popup.GetHandle());
    ASSERT_TRUE(RunUntil([&] { return TestScreen::Run("xdotool getactivewindow") == window; }));
    popup.m_list->SetCurSel(0);
    popup.m_list->SetFocus();
    // The expected entry alternates between 1, 0 and 1, starting from a selection of 0, so each
    // case has to change the selection and cannot pass on the result of the one before.
    const struct
    {
        const char* m_pKeys;
        int m_nChosen;
    } cases[] = {{"Down End", 1}, {"70 Home", 0}, {"alt+Down End", 1}};   // 70 is F4: xdotool may add Alt to its name
    for (const auto& test : cases)
    {
        // The popup belongs to this process, which handles no events while it waits for xdotool.
        // The key that opens the list and those meant for the list are therefore all queued before
        // the list exists.
        TestScreen::Run(std::string("xdotool key ") + test.m_pKeys + " Return");
        EXPECT_TRUE(RunUntil([&] { return popup.m_list->GetCurSel() == test.m_nChosen; })) << test.m_pKeys;
    }
}

TEST_F(Desktop, MenusGiveEachItemALetterOfItsOwn)
{
    // A letter marked in the text comes first: Select has S, so Save takes its next letter, a. In
    // the second case F is taken and find gets i, which leaves nothing for Fi. An & before a space
    // or at the end marks no letter, and a text that starts with a tab gets none.
    const struct
    {
        std::vector<const wchar_t*> m_texts;
        std::vector<const wchar_t*> m_shown;
    } cases[] = {
        {{L"Save", L"&Select"}, {L"S&ave", L"&Select"}},
        {{L"&File", L"find", L"Fi"}, {L"&File", L"f&ind", L"Fi"}},
        {{L"A & B", L"Quit&", L"\tDel", L"Q"}, {L"&A & B", L"&Quit&", L"\tDel", L"Q"}},
    };
    for (const auto& test : cases)
    {
        KxMenuManager manager;
        auto* pMenu = static_cast<KxMenu*>(manager.CreateRootMenu({}, nullptr));
        for (const wchar_t* pText : test.m_texts)
            pMenu->AppendItem(1, pText, 0, 0, nullptr);
        pMenu->AssignMnemonics();
        for (size_t n = 0; n < test.m_shown.size(); n++)
            EXPECT_STREQ(pMenu->m_aryItems[int(n)]->m_strDisplay, test.m_shown[n]);
    }
}
