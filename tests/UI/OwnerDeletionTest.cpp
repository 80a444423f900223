/*
 * Checks that a control survives the deletion of itself or of its dialog during any call it makes
 * to its owner. A trap stands in every callback: when a call comes from a call stack not seen
 * before, it deletes the control or the dialog on the spot and notes whatever is still called
 * afterwards. The fixture builds the control, performs one user action and repeats both until no
 * new stack turns up, first deleting controls and then dialogs. A run passes when nothing was
 * called after the deletion; memory errors need a tool that detects them or a crash to show.
 */
#include "KxCoreLib/UI/KxCmdTarget.h"
#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/CClipboardHelper.h"
#include "KxCoreLib/UI/report/IListManageOwner.h"
#include "KxCoreLib/UI/report/KxListManageList.h"
#include "KxCoreLib/UI/report/KxListManageWnd.h"
#include "KxCoreLib/UI/report/listedit/KxListEditList.h"
#include "KxCoreLib/UI/report/listedit/KxListEditWnd.h"
#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"
#include "tests/UI/Desktop.h"

#include <execinfo.h>

#include <set>
#include <type_traits>
#include <vector>

namespace
{
// Hears what a control asks and tells, and deletes the control or the dialog around it the first time that such a call
// comes from a new place in the program.
struct Trap
{
    // The callbacks belong to windows that may be gone when they return, so they reach the trap
    // through this pointer and not through a member of their own.
    static inline Trap* s_pTrap = nullptr;

    // False when nothing is left to go on with.
    static bool GoOn(const char* pCall) { return s_pTrap->Hear(pCall); }
    bool Hear(const char* pCall)
    {
        // Once something is deleted, further calls are recorded as late and answered with false,
        // whether or not the trap is armed.
        if (m_bSprung)
            m_late.insert(pCall);
        if (!m_bArmed || m_bSprung)
            return !m_bSprung;
        std::vector<void*> place(size_t(m_nCallers), nullptr);
        // backtrace tells how many callers it found. Cutting the vector to that number keeps short
        // stacks free of empty entries, and two calls are from the same place when all the
        // addresses agree.
        place.resize(size_t(backtrace(place.data(), m_nCallers)));
        if (!m_tried.insert(place).second)
            return true;
        // This is set before the deletion, so that calls made by the destructors count as late
        // too.
        m_bSprung = true;
        m_deadly = pCall;
        m_heard.insert(pCall);
        if (m_bDialog)
            delete m_dialog.Get();
        else
            static_cast<KxControlsWnd*>(m_dialog.Get())->RemoveControl(m_control, true);
        return false;
    }

    // Both pointers become empty when their window is deleted. The fixture relies on that to find
    // out what is left.
    KxWndPtr m_dialog;
    KxWndPtr m_control;
    bool m_bArmed = false;
    bool m_bDialog = false;   // is deleted, else the control
    // With more callers, more places are told apart, and each new place costs another run with a
    // new control.
    int m_nCallers = 20;      // that tell two places apart
    // This is kept from action to action within a pass, so a place that was deadly once lets later
    // calls through.
    std::set<std::vector<void*>> m_tried;
    bool m_bSprung = false;
    std::string m_deadly;
    std::set<std::string> m_heard;   // each deadly one
    std::set<std::string> m_late;    // what came for somebody who was gone
};

// Owns four entries, two of them below the first, and agrees to everything.
class Dialog : public KxControlsWnd, public IListManageOwner
{
public:
    // The trap comes first and may delete this dialog, so what follows the comma is a constant or
    // uses the arguments alone. No member may be touched after GoOn in any of these functions.
    int GetCount(KxListManageWnd*) override { return Trap::GoOn("GetCount"), 4; }
    KxString GetItemText(KxListManageWnd*, int) override { return Trap::GoOn("GetItemText"), L"Entry"; }
    void GetItemIcons(KxListManageWnd*, int, KxNumberArray<int>& icons) override
    {
        Trap::GoOn("GetItemIcons");
        icons.Add(1);
    }
    void OnItemIconClick(int, int) override { Trap::GoOn("OnItemIconClick"); }
    int GetItemLevel(KxListManageWnd*, int nIndex) override
    {
        // Rows 1 and 2 are nested below row 0, and row 3 is at the top level again. The buttons to
        // nest, unnest and move need such rows.
        return Trap::GoOn("GetItemLevel"), nIndex == 1 || nIndex == 2;
    }
    int GetItemCheck(KxListManageWnd*, int) override { return Trap::GoOn("GetItemCheck"), 1; }
    void OnItemCheckChanged(KxListManageWnd*, int, int) override { Trap::GoOn("OnItemCheckChanged"); }
    // The functions that change entries agree but change nothing, so there are the same four
    // entries before each action.
    bool AddItem(KxListManageWnd*, int, const KxRect&, int&) override { return Trap::GoOn("AddItem"), true; }
    bool EditItem(KxListManageWnd*, int, const KxRect&) override { return Trap::GoOn("EditItem"), true; }
    bool RemoveItem(KxListManageWnd*, int, const KxRect&) override { return Trap::GoOn("RemoveItem"), true; }
    bool MoveItem(KxListManageWnd*, int, int) override { return Trap::GoOn("MoveItem"), true; }
    bool NestItem(KxListManageWnd*, bool, int, int, int&) override { return Trap::GoOn("NestItem"), true; }
    bool ExecuteCommand(KxListManageWnd*, int, const KxString&, const KxRect&) override
    {
        return Trap::GoOn("ExecuteCommand"), false;
    }
    int IsCommandEnabled(KxListManageWnd*, int, const KxString&) override { return Trap::GoOn("IsCommandEnabled"), -1; }
    void OnSelectionChanged(KxListManageWnd*, int) override { Trap::GoOn("OnSelectionChanged"); }
    bool OnItemsMoved(KxListManageWnd*) override { return Trap::GoOn("OnItemsMoved"), true; }
    bool GetItemTooltip(KxListManageWnd*, int, KxString&, const KxTooltipItem&) override
    {
        return Trap::GoOn("GetItemTooltip"), false;
    }

    int64_t OnChildNotify(int nCode, const KxString& /*text*/) override
    {
        // The code becomes part of the name, so that each kind of message can be expected on its
        // own, as in "child 4".
        return Trap::GoOn(("child " + std::to_string(nCode)).c_str()), 0;
    }
    void OnNotify(KxCallbackParams& params) { Trap::GoOn(("notification " + std::to_string(params.m_nCode)).c_str()); }
};

class Options : public KxOptionsReportCtrl
{
public:
    bool OnMenuOpening(KxMenuInfoEx& info) override
    {
        // After a deletion GoOn answers false, and the short circuit keeps the base class from
        // working on an object that no longer exists.
        return Trap::GoOn("OnMenuOpening") && KxOptionsReportCtrl::OnMenuOpening(info);
    }
    bool OnKeepOpenItem(KxMenuItem* pItem) override
    {
        return Trap::GoOn("OnKeepOpenItem") && KxOptionsReportCtrl::OnKeepOpenItem(pItem);
    }
};

class Editor : public KxListEditWnd
{
public:
    void OnComboCommit() override
    {
        // The object itself may be gone after GoOn, so the base class is called only when the trap
        // did not spring.
        if (Trap::GoOn("OnComboCommit"))
            KxListEditWnd::OnComboCommit();
    }
    void OnComboCancel() override
    {
        if (Trap::GoOn("OnComboCancel"))
            KxListEditWnd::OnComboCancel();
    }
    void OnFocusLeft() override
    {
        if (Trap::GoOn("OnFocusLeft"))
            KxListEditWnd::OnFocusLeft();
    }
    void OnListCheckChanged() override
    {
        if (Trap::GoOn("OnListCheckChanged"))
            KxListEditWnd::OnListCheckChanged();
    }
};

// Presses keys in a menu as soon as there is one.
class MenuKeys : public KxCmdTarget
{
public:
    // A menu keeps the caller waiting until it closes, so the keys cannot simply follow the call
    // that opens it. A timer presses them meanwhile, one for each tick.
    explicit MenuKeys(std::vector<uint32_t> keys) : m_keys(std::move(keys)) { SetTimer(1, 1); }
    ~MenuKeys() override { KillTimer(1); }

    bool AreDone() const { return m_nKey == m_keys.size(); }

private:
    void OnTimer(uint32_t /*nId*/) override
    {
        const KxWndPtr focus = GetFocusWindow();
        // The index moves on before the key is handled. Should the key keep the menu busy and
        // another tick come meanwhile, that tick goes on with the next key instead of repeating
        // this one.
        if (focus && focus->IsKindOf("KxMenuWnd") && !AreDone())
            focus->OnKeyDown(m_keys[m_nKey++], 1, 0);
    }

    std::vector<uint32_t> m_keys;
    size_t m_nKey = 0;
};

class OwnerDeletion : public Desktop
{
protected:
    struct Action
    {
        const char* m_pName;
        std::function<void()> m_run;
    };

    OwnerDeletion() { Trap::s_pTrap = &m_trap; }
    // The last run leaves its dialog behind unless that was deleted. The trap is still alive here,
    // for the calls that the dialog may make while it goes.
    ~OwnerDeletion() override { delete m_trap.m_dialog.Get(); }

    Dialog* GetDialog() { return static_cast<Dialog*>(m_trap.m_dialog.Get()); }
    template <class T>
    T* GetControl()
    {
        return static_cast<T*>(m_trap.m_control.Get());
    }

    template <class T>
    T* Add(T* pControl)
    {
        // The trap has to know the control before it is added, since adding it may already lead to
        // a call that deletes it. The returned pointer is then no longer valid, so a caller with
        // the trap armed asks m_control first.
        m_trap.m_control = pControl;
        GetDialog()->AddControl(pControl, true);
        return pControl;
    }
    void Hear(KxCallbackWnd* pControl)
    {
        // One handler listens to all these codes, and the expected sets name those that the
        // actions bring about.
        for (const uint32_t nCode : {NOTIFY_SELECTION_CHANGED, NOTIFY_ITEM_ACTIVATED, NOTIFY_ACCEPTED, NOTIFY_CANCELLED,
                                     NOTIFY_FOCUS_LOST, NOTIFY_LIST_CHANGED, NOTIFY_CHECK_CHANGED})
            pControl->AddNotifyCallback(GetDialog(), nCode, &Dialog::OnNotify);
    }

    // What the user does, for as long as there is a window to do it to. These are the functions that X events call.
    template <class WINDOW, class T, class... ARGS>
    void Send(T (WINDOW::*pEvent)(ARGS...), const std::type_identity_t<ARGS>&... arguments)
    {
        // This is asked for each event, because the one before may have deleted the dialog.
        if (m_trap.m_dialog)
            (GetDialog()->*pEvent)(arguments...);
    }
    void Click(const KxPoint& screen) { Press(screen, screen); }
    void Drag(const KxPoint& from, const KxPoint& to)
    {
        // The real button goes down at 900 900, away from the dialog, while the events of the drag
        // are passed to the dialog directly. It is released afterwards even if the dialog is gone.
        TestScreen::Run("xdotool mousemove 900 900 mousedown 1");   // lists ask for the real button
        Press(from, to);
        TestScreen::Run("xdotool mouseup 1");
    }
    void Press(KxPoint from, KxPoint to)
    {
        if (!m_trap.m_dialog)
            return;
        // Lists take a press in their first 10 ms for one that closed a menu.
        std::this_thread::sleep_until(m_made + std::chrono::milliseconds(10));
        // Both points are converted before the first event, as there may be no dialog to ask after
        // it.
        GetDialog()->ScreenToClient(from);
        GetDialog()->ScreenToClient(to);
        Send(&KxControlsWnd::OnMouseMove, from);
        Send(&KxControlsWnd::OnLButtonDown, from);
        // A click has equal points and goes without this second move, which is what makes a drag.
        if (to != from)
            Send(&KxControlsWnd::OnMouseMove, to);
        Send(&KxControlsWnd::OnLButtonUp, to);
    }
    void UseMenu(const std::function<void()>& open, const std::vector<uint32_t>& menuKeys)
    {
        const MenuKeys keys(menuKeys);
        open();
        // Unused keys mean that the menu never opened or closed too early. That is accepted only
        // when the control was deleted.
        EXPECT_TRUE(!m_trap.m_control || keys.AreDone());
    }
    static void LeaveAll()   // for another program
    {
        KxWndPtr previous;
        KxCoreWnd::SetFocusTo(previous, {});
    }
    void Key(uint32_t nKey) { Send(&KxControlsWnd::OnKeyDown, nKey, 1, 0); }
    void Paint() { Send(&KxControlsWnd::InvalidateRect, false, nullptr, true); }
    static KxPoint GetCenter(const KxRect& rect)
    {
        return {(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2};
    }
    static KxPoint GetPoint(KxReportCtrl* pList, int nRow, int nX)
    {
        // The row is looked up at the time of the action, and nX counts from its left edge: the
        // actions use 12 for the check box and 60 or 100 for the text.
        KxRect row = pList->GetShownRect(pList->GetItemAt(nRow));
        pList->ClientToScreen(row);
        return {row.left + nX, (row.top + row.bottom) / 2};
    }

    // Answers whether something was deleted.
    bool Run(const std::function<void()>& make, const Action& action)
    {
        // After a pass through a deleted dialog a new one is needed. When just the control was
        // deleted, the dialog is used again.
        if (!m_trap.m_dialog)
        {
            m_trap.m_dialog = new Dialog;
            // A window manager would move it between a look at the screen and the click there.
            GetDialog()->CreateEx(0, L"OwnerDeletionTest", L"Deletion", STYLE_POPUP, {100, 100, 500, 500}, {}, true);
            GetDialog()->SetWindowPos({100, 100, 500, 500}, POS_SHOW, {});
        }
        // The trap is reset after the dialog is made, so that calls from its creation are not held
        // against this run.
        m_trap.m_bSprung = false;
        m_trap.m_late.clear();
        const KxHandlerScope scope;        // as around each event
        // For an action without a function the trap is armed while the control is being made.
        // Otherwise making and the first painting go undisturbed, and the trap is armed just
        // before the action.
        m_trap.m_bArmed = !action.m_run;   // making it is the action
        make();
        if (action.m_run)
        {
            m_made = std::chrono::steady_clock::now();
            Paint();
            m_trap.m_bArmed = true;
            action.m_run();
        }
        // The trap is still armed here, so what the painting after the action asks is tested as
        // well.
        Paint();
        m_trap.m_bArmed = false;
        // The next run makes a new control, so a surviving one is removed, with the trap disarmed.
        if (m_trap.m_dialog)
            GetDialog()->RemoveControl(m_trap.m_control, true);
        return m_trap.m_bSprung;
    }

    void RunAll(const std::function<void()>& make, const std::vector<Action>& actions,
                const std::set<std::string>& expected)
    {
        for (const bool bDialog : {false, true})
        {
            m_trap.m_bDialog = bDialog;
            // The second pass deletes the dialog instead, so all the places have to be tried
            // again.
            m_trap.m_tried.clear();
            m_trap.m_heard.clear();
            for (const Action& action : actions)
            {
                // Each turn springs the trap at a place that was not tried before. With three such
                // places in an action there are four runs: three deletions, and one that goes
                // through and ends the loop.
                while (Run(make, action))
                {
                    EXPECT_EQ(m_trap.m_late, std::set<std::string>())
                        << action.m_pName << ", after " << m_trap.m_deadly;
                }
            }
            // Both passes must hear the same names. A callback that an action newly reaches has to
            // be added to the expected set.
            EXPECT_EQ(m_trap.m_heard, expected);   // else an action does not do what it says
        }
    }

    Trap m_trap;
    std::chrono::steady_clock::time_point m_made;   // the control
};
}   // namespace

TEST_F(OwnerDeletion, MayHappenWhateverAListManagerAsks)
{
    m_trap.m_nCallers = 7;   // it asks much, and the same in many events
    const auto make = [this]
    {
        auto* pManager = new KxListManageWnd;
        pManager->SetParent(GetDialog());
        Add(pManager);
        pManager->m_bAllowNesting = pManager->m_bCheckBoxes = true;
        pManager->Create(GetDialog(), GetDialog());
        // Making is one of the actions here, so any of these calls may delete the manager. The
        // local pointer does not notice, and m_control is asked before each further use.
        if (m_trap.m_control)
            pManager->SetButtons(true, true, true, false, true, true, true);
        if (m_trap.m_control)
            pManager->SetWindowPos({0, 0, 400, 400}, 0, {});
        if (m_trap.m_control)
            pManager->Refresh(true, 1);
        if (m_trap.m_control)
            Hear(pManager->GetList());
    };
    // The list is fetched anew for each action, because every run has a manager of its own.
    const auto getList = [this] { return GetControl<KxListManageWnd>()->GetList(); };
    // The default row 1 is nested and has a sibling below it, which suits Unnest and Move Down.
    // Move Up takes row 2, with a sibling above, and Nest takes row 3, which is at the top level.
    const auto press = [this](const wchar_t* pText, int nRow = 1)
    {
        auto* pManager = GetControl<KxListManageWnd>();
        pManager->SelectIndex(nRow);
        // Selecting the row may already have deleted the manager, so the loop asks before it
        // touches pManager.
        for (int n = 0; m_trap.m_control && n < pManager->GetControlCount(); n++)
            if (const KxWndPtr button = pManager->GetControl(n); button.GetWindowText() == pText)
                return Click(GetCenter(button->GetWindowRect()));
        // A missing button counts as a failure only while the manager exists, as otherwise the
        // selection has sprung the trap.
        EXPECT_FALSE(m_trap.m_control) << "no button " << pText;
    };
    RunAll(make,
           {{"make", nullptr},
            {"click", [&] { Click(GetPoint(getList(), 3, 100)); }},
            {"double click",
             [&]
             {
                 // The point is worked out once beforehand, since the first click may delete the
                 // list that it is taken from.
                 const KxPoint point = GetPoint(getList(), 3, 100);
                 Click(point), Click(point);
             }},
            {"check", [&] { Click(GetPoint(getList(), 3, 12)); }},
            {"icon",
             [&]
             {
                 KxRect icons = getList()->GetIconsRect(getList()->GetItemAt(1));
                 getList()->ClientToScreen(icons);
                 Click(GetCenter(icons));
             }},
            {"down", [&] { getList()->SetFocus(), Key(KEY_DOWN); }},
            {"return", [&] { getList()->SetFocus(), Key(KEY_RETURN); }},
            {"delete", [&] { getList()->SetFocus(), Key(KEY_DELETE); }},
            {"add", [&] { press(L"Add..."); }},
            {"edit", [&] { press(L"Edit..."); }},
            {"remove", [&] { press(L"Remove"); }},
            {"remove all", [&] { press(L"Remove All"); }},
            {"move up", [&] { press(L"Move Up", 2); }},
            {"move down", [&] { press(L"Move Down"); }},
            {"nest", [&] { press(L"Nest", 3); }},
            {"unnest", [&] { press(L"Unnest"); }},
            {"tooltip",
             [&]
             {
                 KxString text;
                 KxOwnedPtr<IKxImage> custom;
                 bool bUseThread = false;
                 // The tooltip is asked for directly, without waiting for the pointer to rest. The
                 // cell is named by the address of its row.
                 getList()->GetCellTooltip({reinterpret_cast<intptr_t>(getList()->GetItemAt(1)), 0, 0}, text, custom,
                                           bUseThread);
             }},
            {"menu",
             [&] {
                 // Down goes to the first command, and Return executes it.
                 UseMenu([&] { GetControl<KxListManageWnd>()->OnCommandsButtonClick(); }, {KEY_DOWN, KEY_RETURN});
             }},
            {"drag", [&] { Drag(GetPoint(getList(), 3, 60), GetPoint(getList(), 0, 60)); }}},
           {"AddItem", "EditItem", "ExecuteCommand", "GetCount", "GetItemCheck", "GetItemIcons", "GetItemLevel",
            "GetItemText", "GetItemTooltip", "IsCommandEnabled", "MoveItem", "NestItem", "OnItemCheckChanged",
            "OnItemIconClick", "OnSelectionChanged", "RemoveItem", "notification 1004", "notification 30",
            "notification 31"});
}

TEST_F(OwnerDeletion, MayHappenWhateverAListEditorTells)
{
    const auto make = [this]
    {
        // No action here is the making itself, so the trap is not armed and the pointer stays
        // valid throughout.
        Editor* pEditor = Add(new Editor);
        pEditor->Create(GetDialog());
        Hear(pEditor);
        pEditor->SetWindowPos({0, 0, 400, 300}, 0, {});
        KxStringArray choices;
        choices.Split(L"One|Two|Three", L"|");
        pEditor->SetDataString(L"", &choices);
    };
    const auto getList = [this] { return static_cast<KxListEditList*>(GetControl<Editor>()->GetControl(1).Get()); };
    const auto type = [this](const wchar_t* pText)
    {
        // Focus given to the editor passes on to its text field, which is then the window that
        // gets the text.
        GetControl<Editor>()->SetFocus();
        GetFocusWindow().SetWindowText(pText);
    };
    const auto choose = [&](const std::vector<uint32_t>& menuKeys) {
        UseMenu([&] { getList()->RunContextMenu({0, 0}); }, menuKeys);
    };
    RunAll(make,
           {{"add", [&] { type(L"a; b"), Key(KEY_RETURN); }},
            {"accept", [&] { type(L""), Key(KEY_RETURN); }},
            {"cancel", [&] { type(L""), Key(KEY_ESCAPE); }},
            {"leave", [&] { type(L""), LeaveAll(); }},
            {"leave the list", [&] { getList()->SetFocus(), LeaveAll(); }},
            {"check", [&] { Click(GetPoint(getList(), 1, 12)); }},
            {"accept in the list", [&] { getList()->SetFocus(), Key(KEY_RETURN); }},
            {"cancel in the list", [&] { getList()->SetFocus(), Key(KEY_ESCAPE); }},
            {"check all",
             [&] {
                 // End goes to the last entry and four Ups to the fifth from the end, which is
                 // Check All.
                 choose({KEY_END, KEY_UP, KEY_UP, KEY_UP, KEY_UP, KEY_RETURN});
             }},
            {"paste",
             [&]
             {
                 // The clipboard is filled first, so that the command has something to paste. It
                 // is the second entry from the end.
                 CClipboardHelper::StringToClipboard(L"new");
                 choose({KEY_END, KEY_UP, KEY_RETURN});
             }},
            {"drag", [&] { Drag(GetPoint(getList(), 2, 60), GetPoint(getList(), 0, 60)); }}},
           {"OnComboCancel", "OnComboCommit", "OnFocusLeft", "OnListCheckChanged", "notification 1000",
            "notification 1001", "notification 1002", "notification 1003"});
}

// The control or its dialog may go while its drop-down opens, which then closes.
TEST_F(OwnerDeletion, MayHappenWhateverAnOptionsTreeTells)
{
    const auto make = [this]
    {
        Options* pTree = Add(new Options);
        pTree->Create(GetDialog(), {0, 0, 400, 400});
        Hear(pTree);
        pTree->AddCheckOption(L"Check", true, KXRP_END);
        pTree->AddCommandOption(L"Command", KXRP_END);
        pTree->AddEditOption(L"Edit", L"text", KXRP_END);
        pTree->AddTypedOption(L"Drop-down", L"1", L"x|y", KXRP_END, true);
        pTree->AddTypedOption(L"Commands", L"", L"command list|x|y", KXRP_END, false);
        pTree->AddTypedOption(L"Many", L"p|q", L"multiselect|p|q|r", KXRP_END, false);
        pTree->FinishOptions(nullptr, nullptr, false);
    };
    // All the options are at the top level, so a row has the number of its place in the order of
    // adding: 0 is Check and 5 is Many.
    const auto click = [this](int nRow) { Click(GetPoint(GetControl<KxReportCtrl>(), nRow, 60)); };
    RunAll(make,
           {{"check", [&] { click(0); }},
            {"down", [&] { GetControl<KxReportCtrl>()->SetFocus(), Key(KEY_DOWN); }},
            {"command", [&] { click(1); }},
            {"double click", [&] { GetControl<KxReportCtrl>()->OnLDoubleClick({}); }},
            {"edit",
             [&]
             {
                 click(2);
                 // The click opens a field for the text, unless the trap sprang on the way. Then
                 // the focus may be elsewhere or nowhere, and no text is set.
                 if (const KxWndPtr field = GetFocusWindow(); field && field->IsKindOf("KxEditCtrl"))
                     field.SetWindowText(L"new");
                 Key(KEY_RETURN);
             }},
            {"drop-down",
             [&] {
                 UseMenu([&] { click(3); }, {KEY_DOWN, KEY_RETURN});
             }},
            {"command of a list",
             [&] {
                 UseMenu([&] { click(4); }, {KEY_DOWN, KEY_RETURN});
             }},
            {"several",
             [&] {
                 // Return on one of several choices leaves the menu open, so Escape is needed to
                 // close it. The other drop-downs close with Return.
                 UseMenu([&] { click(5); }, {KEY_DOWN, KEY_RETURN, KEY_ESCAPE});
             }}},
           {"OnKeepOpenItem", "OnMenuOpening", "child 1", "child 3", "child 4", "child 5", "child 6",
            "notification 1002", "notification 30", "notification 31"});
}
