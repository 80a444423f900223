/*
 * Deletes windows and controls from inside their own event handlers and checks that the library
 * copes and frees them in time. Deleting overrides the handlers, and the one whose name was set
 * with DeleteAt removes the victim. Deletion::Try builds a window with a control, brings both to
 * rest under real focus and pointer, performs an action and reports whether the victim went.
 * Leaving and Tidy cover the lifetime of the object itself, which must last until its handler is
 * done and yet be freed while a message box or another loop is waiting.
 */
#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/system/KxMessageBox.h"
#include "KxCoreLib/system/KxTimer.h"
#include "tests/UI/Desktop.h"

#include <gtest/gtest.h>

namespace
{
// Deletes a window, perhaps itself, when one of its handlers is called for the first time.
template <class BASE>
class Deleting : public BASE
{
public:
    void DeleteAt(const char* pMoment, KxWnd* pVictim)
    {
        m_moment = pMoment;
        m_victim = pVictim;
    }

    // Each handler asks Is first and goes on to BASE only if nothing was deleted, since this
    // object may be the victim.
    bool OnDraw(CGDIBuffer* p, KxRect r, const KxPoint& q) override { return !Is("draw") && BASE::OnDraw(p, r, q); }
    void UpdateHoverFromPoint(const KxPoint& p) override { Is("look") ? void() : BASE::UpdateHoverFromPoint(p); }
    int64_t OnTimer(uint32_t n) override { return Is("timer") ? 0 : BASE::OnTimer(n); }
    void OnSize(CLayoutHelper* p) override { Is("layout") ? void() : BASE::OnSize(p); }
    int64_t OnMouseMove(const KxPoint& p) override { return Is("move") ? 0 : BASE::OnMouseMove(p); }
    void OnMouseEnter() override
    {
        // The flag is a member, so it is written only while the object still exists.
        if (!Is("enter"))
            m_bEntered = true;
    }
    void OnMouseLeave() override { Is("leave") ? void() : BASE::OnMouseLeave(); }
    int64_t OnLButtonDown(const KxPoint& p) override { return Is("press") ? 0 : BASE::OnLButtonDown(p); }
    void OnLClick(const KxPoint& /*p*/) override { Is("click"); }
    void OnLDoubleClick(const KxPoint& /*p*/) override { Is("double click"); }
    void OnRClick(const KxPoint& /*p*/) override { Is("right click"); }
    int64_t OnMouseWheel(int16_t n, const KxPoint& p) override { return Is("wheel") ? 0 : BASE::OnMouseWheel(n, p); }
    bool OnContextMenu(const KxWndPtr& w, const KxPoint& p) override { return Is("menu") || BASE::OnContextMenu(w, p); }
    // Gives item 1 in the hover case and 0 in the others.
    int64_t GetHoverItem(const KxPoint& /*p*/) override { return m_moment == "hover"; }
    void OnHover(int64_t /*n*/) override { Is("hover"); }

    bool m_bEntered = false;

private:
    bool Is(const char* pMoment)
    {
        // Once the victim is gone this is false, so only the first call deletes.
        if (m_moment != pMoment || !m_victim.IsValid())
            return false;
        delete m_victim.Get();
        // A constant, as the members may have gone with the victim.
        return true;
    }

    std::string m_moment;
    KxWndPtr m_victim;
};

enum Who
{
    WINDOW,             // deletes itself
    CONTROL,            // deletes itself
    WINDOW_BY_CONTROL   // a control deletes the window around it
};

class Deletion : public Desktop, public testing::WithParamInterface<Who>
{
protected:
    static bool IsActive(const KxWndPtr& window)
    {
        return TestScreen::Run("xdotool getactivewindow") == std::to_string(window.GetHandle());
    }

    // Whether the window or control was deleted by the handler that the action calls.
    static bool Try(Who who, const char* pMoment, const char* pAction)
    {
        auto* pWindow = new Deleting<KxControlsWnd>;
        auto* pControl = new Deleting<KxControlWnd>;
        // These two notice a deletion; the plain pointers beside them may be used only while the
        // matching one is valid.
        const KxWndPtr window(pWindow);
        const KxWndPtr control(pControl);
        const KxRect place{300, 300, 500, 400};
        pWindow->CreateEx(0, L"DeletionTest", L"Deletion", STYLE_POPUP, place, {});
        pControl->Create(pWindow);
        pWindow->AddControl(pControl, false);
        const KxWndPtr& victim = who == CONTROL ? control : window;
        if (who == WINDOW)
            pWindow->DeleteAt(pMoment, pWindow);
        else
            pControl->DeleteAt(pMoment, victim.Get());
        pControl->SetWindowPos({20, 20, 100, 80}, 0, {});
        // Placing the control may already have called the handler that deletes, so each step from
        // here on checks what is left.
        if (window.IsValid())
            pWindow->SetWindowPos(place, POS_SHOW, {});
        if (control.IsValid() && window.IsValid())
        {
            pControl->SetFocus();
            pControl->SetTimer(1, 1);
        }
        // The window manager may still be busy with the window before this one, and leave the focus with nobody.
        const auto isReady = [&] { return !victim.IsValid() || (IsActive(window) && control->IsFocused()); };
        // Two seconds for the window manager to do it by itself, then the window is activated
        // explicitly.
        if (!RunUntil(isReady, std::chrono::seconds(2)))
        {
            TestScreen::Run("xdotool windowactivate " + std::to_string(window.GetHandle()));
            RunUntil(isReady);
        }

        // On the control or beside it, and never where the pointer rested before.
        const int x = who == WINDOW ? 450 : 350 + who;
        // Goes far away first, so that the pointer enters the window anew.
        TestScreen::Run("xdotool mousemove 900 900 mousemove " + std::to_string(x) + " 350");
        const auto hasArrived = [&]
        {
            return (who == WINDOW ? pWindow->m_bEntered : pControl->m_bEntered) &&
                   KxWndTools::IsMouseOverWindow(window, {-1, -1}, false);
        };
        // The victim is checked first, because hasArrived reads through the plain pointers.
        RunUntil([&] { return !victim.IsValid() || hasArrived(); });
        if (*pAction)
            TestScreen::Run(std::string("xdotool ") + pAction);
        const bool bGone = RunUntil([&] { return !victim.IsValid(); });
        // Takes the control out without deleting it, as both are deleted one by one below.
        if (control.IsValid() && window.IsValid())
            pWindow->RemoveControl(control, false);
        delete control.Get();
        delete window.Get();
        return bGone;
    }
};

// Waits until the box is visible, activates it and presses Return. The limit of 10 seconds keeps a
// box that never appears from blocking the handler for good.
static constexpr const char* ANSWER =
    "timeout 10 xdotool search --sync --onlyvisible --name Question windowactivate --sync key Return";

// Goes on with itself after it deleted itself, as any handler may, and answers the message box.
class Leaving : public KxControlsWnd
{
public:
    int64_t OnTimer(uint32_t /*nId*/) override
    {
        delete KxWndPtr(this).Get();
        // Writes to a member after the delete, which needs the object to last until the handler
        // returns.
        m_answer = ANSWER;
        TestScreen::Run(m_answer);
        return 0;
    }

private:
    std::string m_answer;
};

// Makes a control and deletes it, and answers the message box once its memory is free.
class Tidy : public KxControlsWnd
{
public:
    int64_t OnTimer(uint32_t /*nId*/) override
    {
        struct CHolder : KxControlWnd
        {
            // Its only owner is the control, so the weak pointer in Tidy expires just when the
            // control is really destroyed.
            std::shared_ptr<int> m_pHeld = std::make_shared<int>();
        };
        // The first tick makes the control and drops it at the end of the block; later ticks look
        // whether it is gone.
        if (!std::exchange(m_bMade, true))
        {
            const auto pHolder = std::make_unique<CHolder>();
            m_memory = pHolder->m_pHeld;
        }
        else if (m_memory.expired() || m_timer.GetElapsedMs() > 10'000)
        {
            // Reached when the memory is free or after 10 seconds; in the second case it stays
            // false and the test fails rather than hangs.
            m_bFreed = m_memory.expired();
            KillTimer(1);
            if (m_bAnswers)
                TestScreen::Run(ANSWER);
        }
        return 0;
    }

    // Turned off where no message box is open to be answered.
    bool m_bAnswers = true;
    bool m_bFreed = false;

private:
    bool m_bMade = false;
    std::weak_ptr<int> m_memory;
    KxTimer m_timer;
};
}   // namespace

INSTANTIATE_TEST_SUITE_P(, Deletion, testing::Values(WINDOW, CONTROL, WINDOW_BY_CONTROL));

// Runs the 14 moments for each kind of victim, 42 deletions in all. An empty action means that
// building, showing and pointing at the window is enough to call the handler.
TEST_P(Deletion, MayHappenInAnyHandler)
{
    static const struct
    {
        const char* pMoment;
        const char* pAction;
    } CASES[] = {
        {"draw", ""},
        {"look", ""},
        {"timer", ""},
        {"layout", ""},
        {"move", ""},
        {"enter", ""},
        {"leave", "mousemove 900 900"},
        {"hover", "mousemove_relative 1 0"},
        {"press", "click 1"},
        {"click", "click 1"},
        {"double click", "click 1 click 1"},
        {"right click", "click 3"},
        {"menu", "click 3"},
        {"wheel", "click 4"},
    };
    for (const auto& testCase : CASES)
        EXPECT_TRUE(Try(GetParam(), testCase.pMoment, testCase.pAction)) << testCase.pMoment;
}

TEST_F(Desktop, MayHappenWhileAMessageBoxAsks)
{
    const KxWndPtr window(new Leaving);
    static_cast<Leaving*>(window.Get())
        ->CreateEx(0, L"DeletionTest", L"Leaving", STYLE_POPUP, {300, 300, 500, 400}, {});
    // Started before the box opens, because KxMessageBox returns only when it is answered, and
    // that is done by the timer.
    window->SetTimer(1, 1);
    KxMessageBox(L"Are you there?", L"Question");
    EXPECT_FALSE(window.IsValid());
}

TEST_F(Desktop, MemoryIsFreeBeforeAMessageBoxIsAnswered)
{
    Tidy window;
    window.CreateEx(0, L"DeletionTest", L"Tidy", STYLE_POPUP, {300, 300, 500, 400}, {});
    window.SetTimer(1, 10);
    KxMessageBox(L"Are you there?", L"Question");
    EXPECT_TRUE(window.m_bFreed);
}

TEST_F(Desktop, MemoryIsFreeWhileAHandlerWaits)
{
    Tidy window;
    window.m_bAnswers = false;
    window.CreateEx(0, L"DeletionTest", L"Tidy", STYLE_POPUP, {300, 300, 500, 400}, {});
    window.SetTimer(1, 10);
    // Stands for an outer handler that is still running; what is deleted in events below it must
    // be freed all the same.
    const KxHandlerScope scope;   // as around each event
    EXPECT_TRUE(RunUntil([&] { return window.m_bFreed; }));
}

TEST_F(Desktop, TheKeyboardStaysWithWhomTheOwnerGaveIt)
{
    KxControlsWnd window;
    window.CreateEx(0, L"DeletionTest", L"Focus", STYLE_POPUP, {300, 300, 500, 400}, {}, true);
    KxTypedWndPtr<KxControlWnd> control = window.AddNew<KxControlWnd>();
    const KxTypedWndPtr<KxControlWnd> next = window.AddNew<KxControlWnd>();
    const KxHandlerScope scope;   // as around each event
    // Taken before the removal, as a handler holds its own this, to call the control after it was
    // deleted.
    KxControlWnd* pControl = control.Get();
    window.RemoveControl(control, true);   // the owner, told by the control
    next->SetFocus();
    pControl->SetFocus();   // which goes on
    // The late SetFocus of the removed control must not take the focus back from next.
    EXPECT_TRUE(next->IsFocused());
}
