/*
 * Opens popups on the test's X display, works them with xdotool as a user would, and checks what
 * becomes of their windows, focus and results. Many tests share Popup, whose button hands CODE to
 * EndPopup, so that DoModal returns it. DoModal holds its thread until the popup ends, which is
 * why the modal tests act from a second thread or a timer. Windows opened with CreatePopup leave
 * the test running, and RunUntil waits wherever the X server or the window manager has to answer
 * first.
 */
#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/UI/popups/CTransparentWindowHostWnd.h"
#include "KxCoreLib/UI/popups/KxPopupWnd.h"
#include "KxCoreLib/UI/popups/KxTooltipWnd.h"
#include "tests/UI/Desktop.h"

#include <gtest/gtest.h>

#include <thread>

namespace
{
// A popup with one button that ends it.
class Popup : public KxPopupWnd
{
public:
    static constexpr int CODE = 7;

    void OnInitialize() override
    {
        KxPopupWnd::OnInitialize();
        m_button = CreateButton(L"End");
        m_button->AddNotifyCallback(this, NOTIFY_CLICKED, &Popup::OnButton);
    }
    void OnSize(CLayoutHelper* pLayout) override
    {
        KxPopupWnd::OnSize(pLayout);
        // The numbers are left, top, right and bottom, so the middle is (70, 35), which is where
        // the first test clicks. Move the button and that click has to move too.
        SetControlRect(m_button, {20, 20, 120, 50}, false);
    }
    KxString GetTitle() override { return L"Kx popup"; }

private:
    void OnButton() { EndPopup(CODE); }

    KxTypedWndPtr<KxButton> m_button;
};
}   // namespace

TEST_F(Desktop, PopupsEndWhenTheirButtonIsClicked)
{
    Popup popup;
    // DoModal blocks this thread, so the click comes from another. With --sync xdotool waits for a
    // visible window of that class, so it does no harm if the thread runs before the popup exists.
    std::thread user(
        []
        {
            TestScreen::Run("xdotool search --sync --onlyvisible --classname 'Velmora Popup Class' mousemove --window "
                            "%1 70 35 click 1");
        });
    EXPECT_EQ(popup.DoModal({}), Popup::CODE);   // has room for its button, though nobody named a size
    // A std::thread that is destroyed while still joinable ends the whole process.
    user.join();
    EXPECT_FALSE(popup.IsWindow());
}

TEST_F(Desktop, PopupsMayDeleteAndGoOnWhenTheFocusComes)
{
    // Runs other events, as a question does, in which a control goes.
    struct CAsking : Popup
    {
        // Stays inside the focus handler in a nested loop until OnTimer has removed the control
        // added here. The lines after the loop then run in a popup that has changed under them.
        void OnSetFocus(const KxWndPtr& previous) override
        {
            Popup::OnSetFocus(previous);
            KxControlWnd* pNote = AddNew<KxControlWnd>().Get();
            m_note = pNote;
            SetTimer(1, 1);
            KxWndTools::RunModalLoop(&m_bAnswered, {}, -1);
            // OnTimer has removed this control by now, and the plain pointer doesn't know it. The
            // object has to outlast the handler, even though m_note must be invalid once the popup
            // has ended.
            pNote->SetTooltipText(L"late");
            ClosePopup(CODE, true);
        }
        int64_t OnTimer(uint32_t nId) override
        {
            if (nId != 1)
                return Popup::OnTimer(nId);
            // The timer would go on ticking and remove the note a second time. The flag is set
            // last, since it lets the nested loop in OnSetFocus return.
            KillTimer(1);
            RemoveControl(m_note, true);
            m_bAnswered = true;
            return 0;
        }
        KxWndPtr m_note;
        bool m_bAnswered = false;
    } popup;
    EXPECT_EQ(popup.DoModal({}), Popup::CODE);
    EXPECT_FALSE(popup.m_note.IsValid());
}

TEST_F(Desktop, PopupsOpenWholeOverASmallOwner)
{
    Popup owner;
    ASSERT_TRUE(owner.CreatePopup({}, {80, 25}));
    Popup dialog;
    // The owner is only 80 by 25, and the dialog must keep its 400 by 300 instead of being cut
    // down to fit.
    ASSERT_TRUE(dialog.CreatePopup(&owner, {400, 300}));
    EXPECT_EQ(dialog.GetWindowRect().GetSize(), (KxSize{400, 300}));
}

TEST_F(Desktop, AFadeThatIsStoppedDoesNotStayOnTheScreen)
{
    struct RecordingPopup : Popup
    {
        void InvalidateRect(bool bUpdate, const KxRect* pRect, bool bNow) override
        {
            // A null pRect asks for the whole window. It is kept as a default rectangle, so it
            // can't pass for the area of the fade.
            m_last = pRect ? *pRect : KxRect{};
            Popup::InvalidateRect(bUpdate, pRect, bNow);
        }
        KxRect m_last{};
    } popup;
    ASSERT_TRUE(popup.CreatePopup({}, {200, 100}, false, true));
    const KxRect area{3, 4, 20, 30};
    ASSERT_TRUE(popup.AddFadeAnimation(60000, area));
    // Stopping has to ask for a redraw of just the faded area, or its last step would remain
    // visible.
    popup.StopFadeAnimations();
    EXPECT_EQ(popup.m_last, area);
}

// In a process of its own, whose display is taken away for good.
TEST(PopupDeathTest, PopupsEndWithTheDisplayAndTheProcessGoesOn)
{
    // This style starts the test program afresh for the child, so no threads of earlier tests are
    // carried into it by a fork.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto RunPopup = []
    {
        signal(SIGPIPE, SIG_IGN);   // the popup may just be painting
        TestScreen screen;
        KxApp app;
        KxTools::LoadToolsLibrary();
        Popup popup;
        // Waits until the popup is visible and then kills the screen under the running DoModal.
        // The timeout bounds the wait if no window ever appears.
        std::thread crash(
            [&]
            {
                TestScreen::Run("timeout 10 xdotool search --sync --onlyvisible --classname 'Velmora Popup Class'");
                screen.Kill();
            });
        const int nResult = popup.DoModal({}, {200, 100});
        crash.join();
        screen.NameNobody();
        // A popup opened when there is no display left must return as well, not wait for events
        // that can't come.
        const bool bAgain = popup.DoModal({}, {200, 100}) == KxPopupWnd::RESULT_NONE;
        // Leaves without running destructors, and the exit code carries both results to
        // EXPECT_EXIT: 0 only if both calls gave RESULT_NONE.
        _exit(nResult == KxPopupWnd::RESULT_NONE && bAgain ? 0 : 1);
    };
    EXPECT_EXIT(RunPopup(), testing::ExitedWithCode(0), "");
}

TEST_F(Desktop, AControlMovesIntoAPopupAndBack)
{
    Popup owner;
    ASSERT_TRUE(owner.CreatePopup({}, {200, 100}));
    ASSERT_TRUE(RunUntil([&] { return owner.HasFocusInside(); }));
    KxWndPtr button = owner.GetControl(0);
    const KxRect place = button->GetRectInParent();

    CTransparentWindowHostWnd popup;
    // Hosting nothing must fail and leave no window behind, so that the same object can be used
    // for the real control next.
    EXPECT_FALSE(popup.HostWindow({}, &owner, L"Velmora Host Class"));
    EXPECT_FALSE(popup.IsWindow());
    ASSERT_TRUE(popup.HostWindow(button, &owner, L"Velmora Host Class"));
    popup.Show({300, 200, 450, 260}, true);
    EXPECT_EQ(popup.GetWindowRect(), (KxRect{300, 200, 450, 260}));
    EXPECT_EQ(button->GetWindowRect(), popup.GetWindowRect());
    EXPECT_TRUE(RunUntil([&] { return KxWndTools::WindowFromPoint({310, 210}) == button; }));
    EXPECT_TRUE(owner.HasFocusInside());

    EXPECT_TRUE(popup.UnhostWindow(&owner));
    EXPECT_FALSE(popup.IsWindow());
    // The button's place in the owner was noted before the move, and is compared after a fresh
    // layout.
    owner.RecalcLayout(false);
    EXPECT_EQ(button->GetRectInParent(), place);
}

// Some window managers give the keyboard to whatever is clicked.
TEST_F(Desktop, TheDialogTakesTheKeyboardBackFromADisabledWindow)
{
    Popup owner;
    ASSERT_TRUE(owner.CreatePopup({}, {200, 100}));
    Popup dialog;
    ASSERT_TRUE(dialog.CreatePopup(&owner, {200, 100}));
    owner.EnableWindow(false);
    // Asks the X server who has the keyboard, not the library, whose own idea of the focus could
    // differ.
    const auto hasKeyboard = [](KxWnd& window)
    { return TestScreen::Run("xdotool getwindowfocus") == std::to_string(window.GetHandle()); };
    ASSERT_TRUE(RunUntil([&] { return hasKeyboard(dialog); }));

    TestScreen::Run("xdotool windowfocus " + std::to_string(owner.GetHandle()));
    // Asked at once and not through RunUntil, because the dialog takes the keyboard back when
    // events are handled.
    ASSERT_TRUE(hasKeyboard(owner));
    EXPECT_TRUE(RunUntil([&] { return hasKeyboard(dialog); }));
    EXPECT_TRUE(dialog.HasFocusInside());
}

// The window manager gives the keyboard to the outer window first, whose program knows nothing of fields.
TEST_F(Desktop, AFieldInAForeignWindowIsClickedLikeAnyOther)
{
    struct Part : KxControlsWnd
    {
        void OnInitialize() override
        {
            KxControlsWnd::OnInitialize();
            m_field = CreateEditCtrl(L"abc");
            m_field->SetWindowPos({10, 10, 190, 40}, 0, {});
        }
        KxTypedWndPtr<KxEditCtrl> m_field;
    } part;
    // A second connection makes the host window belong to another client, as a window of a foreign
    // program would.
    Display* pForeign = XOpenDisplay(nullptr);
    const Window nHost = XCreateSimpleWindow(pForeign, DefaultRootWindow(pForeign), 0, 0, 300, 100, 0, 0, 0);
    XMapWindow(pForeign, nHost);
    // Requests of two connections have no common order. Without this the part could be created in
    // a host that the server doesn't know yet.
    XSync(pForeign, false);
    KxWndPtr host;
    host.AttachHandle(nHost, false);
    ASSERT_TRUE(part.CreateEx(0, L"Velmora Part Class", L"", STYLE_CHILD, {0, 0, 200, 50}, host));
    part.ShowWindow(SHOW_NORMAL);

    const auto click = [&](int x)   // behind the text
    {
        TestScreen::Run("xdotool mousemove --window " + std::to_string(part.GetHandle()) + ' ' + std::to_string(x) +
                        " 25 click 1");
    };
    const auto isSelected = [&] { return part.m_field->m_selection.HasSelection(); };
    ASSERT_TRUE(RunUntil(
        [&] {
            return KxWndTools::WindowFromPoint(part.m_field->GetWindowPos() + KxPoint{5, 5}) == part.m_field;
        }));
    // The first click selects the text, the second clears the selection and leaves the caret
    // behind "abc", so that the typed letter is appended. Both points lie in the field, which
    // spans 10 to 190 across and 10 to 40 down.
    click(100);
    ASSERT_TRUE(RunUntil(isSelected));
    click(160);
    EXPECT_TRUE(RunUntil([&] { return !isSelected(); }));
    TestScreen::Run("xdotool key d");
    EXPECT_TRUE(RunUntil([&] { return part.m_field->GetWindowText().GetLength() != 3; }));
    EXPECT_EQ(part.m_field->GetWindowText(), L"abcd");
    // Closing the foreign connection destroys its windows with everything inside them, so the part
    // has to go first.
    part.DestroyWindow();
    XCloseDisplay(pForeign);
}

// Ten times a second a tooltip asks whether it may stay. Far from the X server each question takes a tenth of a second.
TEST_F(Desktop, ATooltipStaysAtThePriceOfOneQuestionAndGoesWhenItsOwnerIsCovered)
{
    Popup owner;
    ASSERT_TRUE(owner.CreatePopup({}, {200, 100}));
    ASSERT_TRUE(RunUntil([&] { return owner.HasFocusInside(); }));
    KxWndPtr outer = owner.GetControl(0);
    KxWndPtr button = static_cast<KxCompositeWnd*>(outer.Get())->AddNew<KxButton>();   // a part of it
    button->SetWindowPos(outer->GetClientRect(), 0, {});
    const auto isReached = [&]   // the window manager may still be moving the window
    {
        const KxPoint corner = button->GetWindowPos();
        KxWndTools::SetCursorPos(corner.x + 50, corner.y + 15);
        return KxWndTools::IsMouseOverWindow(button, {-1, -1}, false);
    };
    ASSERT_TRUE(RunUntil(isReached));

    KxTooltipWnd tooltip(false);
    tooltip.SetOwnerWindow(button);
    tooltip.m_nDelayMs = 1;
    tooltip.SetTooltipText(L"Ends the popup");
    ASSERT_TRUE(RunUntil([&] { return tooltip.IsWindow() && tooltip.IsVisible(); }));
    // The first question isn't counted, so only the price of a repeated one is measured.
    // XNextRequest gives the serial number of the next request, and the difference is what was
    // sent in between.
    ASSERT_TRUE(tooltip.IsTooltipAllowed());
    const unsigned long nRequest = XNextRequest(XConnection::GetDisplay());
    EXPECT_TRUE(tooltip.IsTooltipAllowed());
    EXPECT_EQ(XNextRequest(XConnection::GetDisplay()) - nRequest, 1);

    CTransparentPopupWnd cover;
    ASSERT_TRUE(cover.Create(&owner, L"Velmora Cover Class", false));
    cover.Show(owner.GetWindowRect(), true);
    EXPECT_TRUE(RunUntil([&] { return !tooltip.IsWindow(); }));

    cover.DestroyWindow();
    ASSERT_TRUE(RunUntil(isReached));
    tooltip.UpdateTracking(false);
    ASSERT_TRUE(RunUntil([&] { return tooltip.IsWindow() && tooltip.IsVisible(); }));
    // Hides the parent, not the button that owns the tooltip, which must notice that its owner
    // went out of sight with it.
    outer->Hide();
    EXPECT_TRUE(RunUntil([&] { return !tooltip.IsWindow(); }));
}
