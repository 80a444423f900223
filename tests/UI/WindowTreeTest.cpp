/*
 * Tests the window classes inside the test process, by calling their handlers directly. Control
 * notes the events that it gets and Owner the callbacks, and the tests compare these notes with
 * the expected order. Much of it concerns lifetime: windows that are deleted by their own handlers
 * or in the middle of a notification, references that become empty, and memory that stays until
 * the surrounding KxHandlerScope ends. The last test posts commands from several threads to a
 * Target, which checks their order and the thread they run on.
 */
#include "KxCoreLib/UI/KxCmdTarget.h"
#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/report/KxReportCtrlData.h"
#include "tests/InterfaceSlot.h"

#include <gmock/gmock.h>

#include <functional>
#include <thread>

using testing::ElementsAre;

namespace
{
// Writes down what it is told, and may delete itself at one of these moments.
class Control : public KxControlWnd
{
public:
    explicit Control(const char* pDeleteAt = "") : m_deleteAt(pDeleteAt) {}

    void OnLClick(const KxPoint& /*point*/) override { Note("single"); }
    void OnLDoubleClick(const KxPoint& /*point*/) override { Note("double"); }
    void OnLTripleClick(const KxPoint& /*point*/) override { Note("triple"); }
    void OnRClick(const KxPoint& /*point*/) override { Note("right"); }
    // The base class has its turn first, because Note may delete the object and nothing of it may
    // be used afterwards. OnInitialize and OnUninitialize keep the same order.
    void OnClickCancel() override
    {
        KxControlWnd::OnClickCancel();
        Note("cancel");
    }
    void OnMouseEnter() override { Note("enter"); }
    int64_t OnShowWindow(bool bShown, int /*nStatus*/) override
    {
        // The object may be gone after this call, so the return value is a constant and not a
        // member.
        Note(bShown ? "show" : "hide");
        return 0;
    }
    void OnInitialize() override
    {
        KxControlWnd::OnInitialize();
        Note("initialize");
    }
    void OnUninitialize() override
    {
        KxControlWnd::OnUninitialize();
        Note("uninitialize");
    }

    // The press alone may delete the control. The probe lives on the stack and can still be asked
    // then, and the release is sent only to a control that exists.
    void Click(KxPoint down, KxPoint up)
    {
        KxWndDeleteProbe probe(this);
        OnLButtonDown(down);
        if (!probe.IsDeleted())
            OnLButtonUp(up);
    }

    std::vector<std::string> m_notes;

private:
    // Deleting comes last, and callers must not touch a member after this call. A control that is
    // given a moment to delete itself at has to be made with new. Those on the stack are made
    // without one.
    void Note(const char* pWhat)
    {
        m_notes.push_back(pWhat);
        if (m_deleteAt == pWhat)
            delete this;
    }

    std::string m_deleteAt;
};

class Owner : public Control
{
public:
    void OnFirst() { m_heard.push_back(1); }
    // Records the parameter of the notification, where OnFirst records a fixed 1, so m_heard shows
    // both who was called and in which order.
    void OnSecond(KxCallbackParams& params) { m_heard.push_back(int(params.m_nParameter)); }
    int64_t OnMessage1(uint64_t wParam, uint64_t lParam) { return int64_t(wParam + lParam); }
    // The pointer is emptied before the window is deleted, so a further call deletes null, which
    // does nothing.
    void OnDelete() { delete std::exchange(m_pVictim, nullptr); }

    std::vector<int> m_heard;
    KxWnd* m_pVictim = nullptr;
};
}   // namespace

// Other libraries call windows by these numbers.
TEST(WindowTree, OperationsStandInTheirPlaces)
{
    // A virtual function that is added, removed or moved ahead of one of these shifts the numbers
    // behind it, and this test then fails.
    EXPECT_EQ(GetSlot(&KxLayoutWnd::GetControlHeight), 210);
    EXPECT_EQ(GetSlot(&KxLayoutWnd::CanLayout), 215);
    EXPECT_EQ(GetSlot(&KxCompositeWnd::ForwardMouseWheel), 217);
    EXPECT_EQ(GetSlot(&KxCallbackWnd::InvokeCallbacks), 220);
    EXPECT_EQ(GetSlot(&KxBasicWnd::SetHandle), 221);
    EXPECT_EQ(GetSlot(&KxBasicWnd::OnCmdTargetTimer), 227);
    EXPECT_EQ(GetSlot(&KxBasicWnd::SetWindowPosInternal), 228);
    EXPECT_EQ(GetSlot(&KxMessageWnd::WindowProc), 234);
    EXPECT_EQ(GetSlot(&KxSystemWnd::OnAfterDestroy), 237);
    EXPECT_EQ(GetSlot(&KxDrawWnd::DrawSkinPart), 241);
    // The same number as KxBasicWnd::SetHandle above. This is no clash, since a KxControlWnd is
    // not a KxBasicWnd, as the next test checks.
    EXPECT_EQ(GetSlot(&KxControlWnd::Create), 221);
    EXPECT_EQ(GetSlot(&KxControlWnd::GetTooltipFlag), 232);
    EXPECT_EQ(GetSlot(&KxCmdTarget::OnCmdTargetTimer), 12);
}

TEST(WindowTree, ClassesAreKnownByName)
{
    KxControlsWnd window;
    for (const char* pName : {"KxControlsWnd", "KxDrawWnd", "KxSystemWnd", "KxMessageWnd", "KxBasicWnd",
                              "KxCompositeWnd", "KxLayoutWnd", "KxCoreWnd", "KxWnd"})
        EXPECT_TRUE(window.IsKindOf(pName)) << pName;
    // KxControlsWnd and KxControlWnd differ by one letter but are separate branches, so neither
    // the callback class nor the similar name may match here.
    EXPECT_FALSE(window.IsKindOf("KxCallbackWnd"));
    EXPECT_FALSE(window.IsKindOf("KxControlWnd"));
    KxControlWnd control;
    EXPECT_TRUE(control.IsKindOf("KxControlWnd"));
    EXPECT_FALSE(control.IsKindOf("KxBasicWnd"));
}

TEST(WindowTree, ClicksAreCountedByTimeAndPlace)
{
    Control control;
    control.Create({});
    // The second click is 3 and 4 away from the first and still counts as a double click, and the
    // third makes it triple. The one at 50, 50 is too far off and starts again as single. The
    // press at 90, 90 that is let go 20 further left gives only "cancel".
    control.Click({10, 10}, {10, 10});
    control.Click({13, 14}, {13, 14});
    control.Click({10, 10}, {10, 10});
    control.Click({10, 10}, {10, 10});   // the fourth is nothing
    control.Click({50, 50}, {50, 50});
    control.Click({90, 90}, {70, 90});   // let go elsewhere
    control.OnRButtonDown({90, 90});
    control.OnRButtonUp({90, 90});
    EXPECT_THAT(control.m_notes, ElementsAre("initialize", "single", "double", "triple", "single", "cancel", "right"));
}

TEST(WindowTree, ControlsMayBeCreatedAgain)
{
    Control control;
    EXPECT_EQ(control.GetState(), KxWndState::New);
    control.Create({});
    // Creating a control that exists already ends its first life: "uninitialize" comes before the
    // second "initialize". ShowWindow with SHOW_MAXIMIZED leaves no note, and only the hiding and
    // the showing after it do.
    control.Create({});
    EXPECT_TRUE(control.IsCreated(true));
    control.ShowWindow(SHOW_MAXIMIZED);
    control.ShowWindow(SHOW_HIDDEN);
    control.ShowWindow(SHOW_NORMAL);
    control.DestroyWindow();
    EXPECT_TRUE(control.IsDestroyed(false));
    EXPECT_THAT(control.m_notes,
                ElementsAre("initialize", "uninitialize", "initialize", "hide", "show", "uninitialize"));
}

TEST(WindowTree, TabGoesToAControlAfterTheOneThatItWasMovedBehind)
{
    Owner owner;
    // This one is added first and taken out again, so the order is also tested after it has lost
    // its first entry.
    Control gone, controls[4];
    owner.AddControl(&gone, false);
    for (Control& control : controls)
        owner.AddControl(&control, false);
    owner.RemoveControl(&gone, false);
    // Moves one control behind another, or to the front for a negative nAfter, and answers with
    // the whole order as indices into controls.
    const auto move = [&](int nControl, int nAfter)
    {
        owner.MoveInTabOrder(&controls[nControl], nAfter < 0 ? nullptr : &controls[nAfter]);
        KxPointerArray<KxCompositeWnd::CControl> order;
        owner.GetTabOrder(order);
        std::vector<int> numbers;
        // The index is the distance from the start of the array. That works only because each
        // window left in the order is an element of controls.
        for (const KxCompositeWnd::CControl* pControl : order)
            numbers.push_back(int(static_cast<Control*>(pControl->m_window.Get()) - controls));
        return numbers;
    };
    // Each line goes on from the order of the one before. It starts as 0, 1, 2, 3. Control 3 goes
    // to the front and then behind 1, and 2 goes behind 0. Moving 2 behind itself changes nothing,
    // and at last 0 goes behind 3 to the end.
    EXPECT_THAT(move(3, -1), ElementsAre(3, 0, 1, 2));
    EXPECT_THAT(move(3, 1), ElementsAre(0, 1, 3, 2));
    EXPECT_THAT(move(2, 0), ElementsAre(0, 2, 1, 3));
    EXPECT_THAT(move(2, 2), ElementsAre(0, 2, 1, 3));
    EXPECT_THAT(move(0, 3), ElementsAre(2, 1, 3, 0));
}

TEST(WindowTree, WhatAControlCoveredIsPaintedOnceItHasGone)
{
    class Ground : public Control
    {
    public:
        // Gathers the areas to be painted into one rectangle. A call without a rectangle adds
        // nothing, so it cannot make the test pass.
        void InvalidateRect(bool /*bUpdate*/, const KxRect* pRect, bool /*bNow*/) override
        {
            if (pRect)
                m_invalid = m_invalid.GetUnion(*pRect);
        }
        KxRect m_invalid{};
    };
    constexpr KxRect PLACE{10, 10, 60, 30};
    const std::pair<const char*, void (*)(Ground&, Control*)> ways[] = {
        {"removed", [](Ground& ground, Control* pControl) { ground.RemoveControl(pControl, true); }},
        {"taken out", [](Ground& ground, Control* pControl) { ground.RemoveControl(pControl, false); }},
        {"deleted", [](Ground&, Control* pControl) { delete pControl; }},
        {"hidden", [](Ground&, Control* pControl) { pControl->Hide(); }},
        {"moved",
         [](Ground&, Control* pControl) {
             // The new place lies inside the old one, so the union of both is still PLACE.
             pControl->SetWindowPos({10, 10, 20, 20}, 0, {});
         }},
    };
    for (const auto& [pWay, leave] : ways)
    {
        Ground ground;
        ground.Create({});
        const KxTypedWndPtr<Control> control = ground.AddNew<Control>();
        control->SetWindowPos(PLACE, 0, {});
        // Placing the control has asked for painting too. Only what comes from its leaving may
        // count.
        ground.m_invalid = {};
        const KxHandlerScope scope;   // as around each event
        leave(ground, control.Get());
        EXPECT_TRUE(ground.m_invalid == PLACE) << pWay;
        // Some of the ways leave the control alive, and then it is deleted here. After the others
        // the reference is empty and delete gets null. A plain pointer would be deleted twice.
        delete control.Get();
    }
}

TEST(WindowTree, ThePointerIsFreeOnceTheControlThatHeldItIsGone)
{
    Control outer;
    Control inner;
    auto* pButton = new Control;
    outer.Create({});
    // The button is made with new, is added with true and is not deleted by the test itself. The
    // windows on the stack are added with false.
    inner.Create(&outer);
    outer.AddControl(&inner, false);
    pButton->Create(&inner);
    inner.AddControl(pButton, true);
    pButton->SetCapture();
    // No window was given a place here, so only the capture can make this point lead to the
    // button. After the removal the same question must find nothing, not a pointer to the deleted
    // button.
    EXPECT_EQ(outer.ControlFromPoint({500, 500}, 3, true, true), pButton);
    inner.RemoveAllControls();
    EXPECT_EQ(outer.ControlFromPoint({500, 500}, 3, true, true), nullptr);
}

// Whatever handler deletes the window, nobody touches it afterwards.
TEST(WindowTree, WindowsMayBeDeletedByTheirOwnHandlers)
{
    // The steps below are ordered to reach each of these moments once: creation, the pointer
    // entering, three clicks at one place, a release 40 further on for "cancel", then hiding and
    // destroying. A new moment needs a step that causes it.
    for (const char* pMoment : {"single", "double", "triple", "cancel", "enter", "hide", "initialize", "uninitialize"})
    {
        auto* pControl = new Control(pMoment);
        const KxWndPtr reference(pControl);
        const std::function<void()> steps[] = {
            [&] { pControl->Create({}); },
            [&] {
                pControl->SetWindowPos({10, 10, 60, 60}, POS_SHOW, {});
            },
            [&] {
                pControl->OnMouseMove({5, 5});
            },
            [&] {
                pControl->Click({5, 5}, {5, 5});
            },
            [&] {
                pControl->Click({5, 5}, {5, 5});
            },
            [&] {
                pControl->Click({5, 5}, {5, 5});
            },
            [&] {
                pControl->Click({5, 5}, {45, 5});
            },
            [&] { pControl->ShowWindow(SHOW_HIDDEN); },
            [&] { pControl->DestroyWindow(); },
        };
        for (const auto& step : steps)
        {
            const KxHandlerScope scope;   // as around each event
            // Steps after the deletion are skipped. The reference is asked because pControl itself
            // still holds the old address.
            if (reference.IsValid())
                step();
        }
        EXPECT_FALSE(reference.IsValid()) << pMoment;
    }
}

using MakeObject = std::function<std::weak_ptr<int>()>;   // answers with what the object holds

// The object is made in one event and deleted in another one.
static void ExpectMemoryForHandlersAlone(const MakeObject& make, const std::function<void()>& end)
{
    // A weak pointer does not keep the value alive, so it expires once the object has let go of
    // what it holds. It follows the latest object only, and so the last check is about the third
    // one.
    std::weak_ptr<int> memory;
    const auto makeInEvent = [&]
    {
        const KxHandlerScope event;
        memory = make();
    };
    const auto endInEvent = [&]
    {
        const KxHandlerScope event;
        end();
        EXPECT_FALSE(memory.expired());
    };
    {
        // The first object is made and ended in inner events, but this outer one was already
        // running when it was made, so its memory has to stay.
        const KxHandlerScope event;
        makeInEvent();
        endInEvent();
        EXPECT_FALSE(memory.expired()) << "who had it made may be at work with it";
        {
            // The second object is made and ended within the dialog and goes before the dialog
            // does. The third is made here but ended in the next dialog, so it has to stay until
            // the outermost scope ends.
            const KxHandlerScope dialog(KxHandlerScope::LOOP);
            makeInEvent();
            endInEvent();
            EXPECT_TRUE(memory.expired()) << "who waits for the dialog knows nothing of it";
            makeInEvent();
        }
        {
            const KxHandlerScope dialog(KxHandlerScope::LOOP);
            endInEvent();
        }
        EXPECT_FALSE(memory.expired()) << "it outlived its dialog and may be known by now";
    }
    EXPECT_TRUE(memory.expired());
}

TEST(WindowTree, MemoryStaysWhileHandlersMayBeAtWorkWithIt)
{
    struct CWindow : KxControlWnd
    {
        std::shared_ptr<int> m_pHeld = std::make_shared<int>();
    };
    // Captured by reference, because the helper makes three windows in turn and each end has to
    // delete the latest.
    CWindow* pWindow = nullptr;
    ExpectMemoryForHandlersAlone(
        [&]
        {
            pWindow = new CWindow;
            return pWindow->m_pHeld;
        },
        [&] { delete pWindow; });

    struct CRow : KxReportCtrlItem
    {
        using KxReportCtrlItem::KxReportCtrlItem;
        std::shared_ptr<int> m_pHeld = std::make_shared<int>();
    };
    KxReportCtrlData data;
    ExpectMemoryForHandlersAlone(
        [&]
        {
            auto* pRow = new CRow(&data);
            data.InsertItem(pRow, nullptr, KXRP_END, true);
            return pRow->m_pHeld;
        },
        [&] { data.DeleteItem(data.GetFirstItem()); });
}

TEST(WindowTree, ReferencesAreEmptyOnceTheWindowIsGone)
{
    auto* pControl = new Control;
    KxWndPtr first(pControl);
    KxWndPtr second = first;
    {
        // A third reference comes and goes without disturbing the other two. Both of those become
        // empty with the window and stay equal.
        const KxWndPtr third = second;
        EXPECT_EQ(third, first);
    }
    delete pControl;
    EXPECT_FALSE(first.IsValid());
    EXPECT_EQ(first, second);
    EXPECT_EQ(first.GetHandle(), 0u);
}

TEST(WindowTree, OwnersHearNotificationsWhileTheyExist)
{
    constexpr uint32_t CODE = 70;
    Owner owner;
    owner.Create({});
    auto* pGone = new Owner;
    pGone->Create({});
    auto* pControl = new Control;
    const KxWndPtr reference(pControl);
    pControl->Create({});
    pControl->AddNotifyCallback(&owner, CODE, &Owner::OnFirst);
    pControl->AddNotifyCallback(pGone, CODE, &Owner::OnFirst);
    pControl->AddNotifyCallback(&owner, CODE, &Owner::OnSecond);
    // Its callback stands between the two of owner. It must drop out while the others still run in
    // the order they were added, which gives 1 and then 5.
    delete pGone;

    pControl->Notify(CODE, false, 5);
    pControl->Notify(CODE + 1);
    EXPECT_THAT(owner.m_heard, ElementsAre(1, 5));
    // Destroying the owner's window is enough to end its callbacks, although the object still
    // exists: the 6 is not heard.
    owner.DestroyWindow();
    pControl->Notify(CODE, false, 6);
    EXPECT_THAT(owner.m_heard, ElementsAre(1, 5));

    // The control goes in the middle of its own notification.
    owner.Create({});
    owner.m_pVictim = pControl;
    pControl->AddNotifyCallback(&owner, CODE + 2, &Owner::OnDelete);
    pControl->AddNotifyCallback(&owner, CODE + 2, &Owner::OnFirst);
    // OnDelete runs first and deletes the control that is sending. OnFirst is next in line but
    // must not be called any more, so m_heard stays at 1, 5.
    pControl->Notify(CODE + 2);
    EXPECT_FALSE(reference.IsValid());
    EXPECT_THAT(owner.m_heard, ElementsAre(1, 5));
}

TEST(WindowTree, MessagesReachTheCallbackFirst)
{
    Owner window;
    window.Create({});
    int64_t nResult = 0;
    // Without a callback for this number the answer is false, and one for 500 does not answer 501
    // either. Then 1 and 2 reach OnMessage1, and their sum comes back through nResult.
    EXPECT_FALSE(window.HandleMessageCallbacks(500, 1, 2, &nResult));
    window.AddMessageCallback(500, &Owner::OnMessage1);
    EXPECT_FALSE(window.HandleMessageCallbacks(501, 1, 2, &nResult));
    EXPECT_TRUE(window.HandleMessageCallbacks(500, 1, 2, &nResult));
    EXPECT_EQ(nResult, 3);
}

namespace
{
class Target : public KxCmdTarget
{
public:
    void OnCmd(const KxCmd& cmd) override
    {
        const std::thread::id thread = std::this_thread::get_id();
        // The type of a command is the number of the thread that posted it, and m_nFirst counts up
        // from 0 for each type. One command out of order or on another thread makes m_bInOrder
        // false for good.
        m_bInOrder &= thread == m_owner && cmd.m_nFirst == m_next[size_t(cmd.m_nType)]++;
        m_nCount++;
    }

    // Taken when the object is made, so a Target has to be made on the thread that runs its
    // commands. The counters need no lock, since only that thread may get to OnCmd.
    const std::thread::id m_owner = std::this_thread::get_id();
    // One counter for each of the eight threads. A command type above 7 would reach past the end.
    std::array<int64_t, 8> m_next{};
    bool m_bInOrder = true;
    int m_nCount = 0;
};
}   // namespace

TEST(CommandThreads, CommandsOfEachThreadRunInTheirOrderOnTheOwnersThread)
{
    constexpr int COMMANDS = 10'000;
    Target target;
    std::vector<std::thread> threads;
    for (int nThread = 0; nThread < 8; nThread++)
        threads.emplace_back(
            [&target, nThread]
            {
                for (int n = 0; n < COMMANDS; n++)
                    target.PostCmd(nThread, n, 0, 0);
                target.ProcessPendingCmds(nullptr);   // runs nothing here
            });
    // Runs commands while the threads may still be posting, until 40,000 of the 80,000 are done,
    // so that posting and running overlap.
    while (target.m_nCount < 4 * COMMANDS)
        target.ProcessPendingCmds(nullptr);
    for (std::thread& thread : threads)
        thread.join();
    // Only after the join is it certain that everything has been posted, so this one call has to
    // run all that is left.
    target.ProcessPendingCmds(nullptr);
    EXPECT_EQ(target.m_nCount, 8 * COMMANDS);
    EXPECT_TRUE(target.m_bInOrder);
}
