/*
 * Tests tab controls in two ways. The gallery program is clicked from outside and its printed
 * lines show which tab was chosen or is to close. A dialog with two pages runs in this process:
 * choosing a tab starts a new layout, the layout places only the controls of the current page, and
 * the tests check that the keyboard goes to a field that can be seen and used. The last test calls
 * the mouse handlers directly to check the crosses of crowded tabs.
 */
#include "GalleryProgram.h"
#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/controls/KxFilenameWnd.h"
#include "KxCoreLib/UI/controls/KxTabCtrl.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/popups/KxOkCancelPopupWnd.h"
#include "tests/TemporaryHome.h"
#include "tests/UI/Desktop.h"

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
    // In xdotool, button 2 is the middle one. Neither it nor the cross may report the tab as
    // chosen again, so "Plain 80" is still counted once at the end.
    gallery.Point("Second", "click 2");
    EXPECT_TRUE(gallery.WaitForLine("Plain 84 1")) << gallery.GetOutput();
    EXPECT_EQ(gallery.CountLines("Plain 80", 0ms), 1);
}

namespace
{
// Two pages with a field and a file name each.
class PagesDialog : public KxOkCancelPopupWnd
{
public:
    struct CPage
    {
        KxTypedWndPtr<KxEditCtrl> m_field;
        KxTypedWndPtr<KxFilenameWnd> m_file;
    };

    void OnInitialize() override
    {
        KxOkCancelPopupWnd::OnInitialize();
        // OnSize places the controls of the current page alone; this setting lets the others
        // disappear without hiding them one by one.
        m_bHideUnplaced = true;
        m_tabs = CreateTabCtrl(KxTabCtrl::PLAIN_TABS);
        m_tabs->AddNotifyCallback(this, NOTIFY_TAB_SELECTED, &PagesDialog::OnTab);
        m_tabs->AddNotifyCallback(this, NOTIFY_TAB_CLOSE, &PagesDialog::OnTabClose);
        for (CPage& page : m_pages)
        {
            m_tabs->InsertTab(new KxTabCtrlTab(L"Page"), m_tabs->GetTabCount());
            page.m_field = CreateEditCtrl({});
            page.m_file = CreateFilenameWnd({}, KxFilenameWnd::CHOOSE_FILE, {});
        }
    }
    void OnSize(CLayoutHelper* pLayout) override
    {
        KxOkCancelPopupWnd::OnSize(pLayout);
        SetControlRect(m_tabs, pLayout->TakeFromTop(30), false);
        const CPage& page = m_pages[m_tabs->GetCurSel()];
        PlaceControlTop(page.m_field, *pLayout, -1, PLACE_FILL);
        PlaceControlTop(page.m_file, *pLayout, -1, PLACE_FILL);
    }

    // What stands in the fields and file names, page by page.
    std::vector<KxString> GetTexts() const
    {
        std::vector<KxString> texts;
        for (const CPage& page : m_pages)
            texts.insert(texts.end(), {page.m_field->GetWindowText(), page.m_file->GetWindowText()});
        return texts;
    }
    std::string GetClickOn(int nTab)
    {
        // The rectangle of the title is relative to the tab control, but the mouse is moved
        // relative to the dialog. Five pixels further in, the click lands on the title and not on
        // its edge.
        const KxPoint point = m_tabs->PointToParent(m_tabs->GetTabTextRect(nTab).GetTopLeft()) + KxPoint{5, 5};
        // Ends with a space so that further xdotool commands can follow in the same call.
        return "mousemove --window " + std::to_string(GetHandle()) + ' ' + std::to_string(point.x) + ' ' +
               std::to_string(point.y) + " click 1 ";
    }

    KxTypedWndPtr<KxTabCtrl> m_tabs;
    CPage m_pages[2];
    int m_nClosed = -1;

private:
    void OnTab() { RecalcLayout(false); }
    void OnTabClose(KxCallbackParams& params) { m_nClosed = int(params.m_nParameter); }
};
}   // namespace

TEST_F(Desktop, KeysGoToThePageThatIsShown)
{
    PagesDialog dialog;
    ASSERT_TRUE(dialog.CreatePopup({}, {400, 250}));
    const std::string window = std::to_string(dialog.GetHandle());
    // Keys sent before the dialog is the active window would go elsewhere.
    ASSERT_TRUE(RunUntil([&] { return TestScreen::Run("xdotool getactivewindow") == window; }));
    // The keys wait in the dialog's queue until RunUntil handles its messages, so the texts are
    // compared repeatedly and not once.
    const auto type = [&](const std::string& keys, const std::vector<KxString>& expected)
    {
        TestScreen::Run("xdotool " + keys);
        EXPECT_TRUE(RunUntil([&] { return dialog.GetTexts() == expected; })) << keys;
    };
    type("key Tab Tab type a", {L"a", L"", L"", L""});   // from OK past Cancel
    type(dialog.GetClickOn(1) + "type b", {L"a", L"", L"b", L""});
    type("key Tab type c", {L"a", L"", L"b", L"c"});
    type(dialog.GetClickOn(0) + "type d", {L"d", L"", L"b", L"c"});   // a field that gets the keyboard selects all
    dialog.m_pages[0].m_field->EnableWindow(false);
    // The disabled field takes no x, yet Tab still leads from it to the file name, which gets the
    // e.
    type("key x Tab e", {L"d", L"e", L"b", L"c"});
    dialog.m_pages[0].m_field->EnableWindow(true);
    dialog.m_pages[0].m_file->Hide();   // the last one: back to the one before it, not to OK
    type("key f", {L"f", L"e", L"b", L"c"});
    const KxTypedWndPtr<KxFilenameWnd> file = dialog.m_pages[0].m_file;
    file->Show(true);
    // The keyboard is inside the file name control, in its own text field, when first the control
    // is disabled and then that field hidden. The g therefore has to arrive in the page's other
    // field.
    const KxWndPtr text = file->GetControl(0);
    text->SetFocus();
    file->EnableWindow(false);
    text->Hide();   // what is disabled around it is no place for the keyboard either
    type("key g", {L"g", L"e", L"b", L"c"});
    dialog.m_pages[0].m_field->Hide();   // no other is left; the next space would press a button
    EXPECT_TRUE(dialog.IsFocused());
}

TEST_F(Desktop, TheCrossesOfTabsStayInSightAndPressed)
{
    PagesDialog dialog;
    ASSERT_TRUE(dialog.CreatePopup({}, {600, 250}));
    constexpr int WIDTH = 500;
    KxTabCtrl& tabs = *dialog.m_tabs.Get();
    tabs.SetMaxStripWidth(WIDTH);
    for (int n = 0; n < 5; n++)
    {
        auto* pTab = new KxTabCtrlTab(L"A title that is much too long for the place that there is");
        pTab->m_bCloseButton = true;
        tabs.InsertTab(pTab, tabs.GetTabCount());
    }
    tabs.RecalcLayout(false);
    // Two tabs came with the dialog and five were added, so this is 6. Their long titles have to
    // be shortened for the last cross to end within the 500 pixels.
    const int nLast = tabs.GetTabCount() - 1;
    const KxRect cross = tabs.GetTab(nLast)->m_closeRect;
    EXPECT_FALSE(cross.IsEmpty());
    EXPECT_LE(cross.right, WIDTH);

    const KxPoint point = cross.GetTopLeft() + KxPoint{2, 2};
    tabs.OnLButtonDown(point);
    // A new layout between press and release must not make the tab forget that its cross was
    // pressed.
    tabs.RecalcLayout(false);
    tabs.OnLButtonUp(point);
    EXPECT_EQ(dialog.m_nClosed, nLast);
}
