/*
 * Checks that a report list copes when a row, the list itself or its whole dialog is deleted from
 * inside one of its hooks. Run first performs an action with no hook armed, which records the
 * hooks that the action reaches, and then once more for a recorded hook with the trap set on it.
 * The hooks arrive at the fixture's one Trap through HookHandler::s_pGoOn, and the trap does the
 * deletion in the middle of the call. What it hears afterwards about the deleted object is kept in
 * m_late, where an event or a drawing call fails the test.
 */
#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "tests/UI/Desktop.h"
#include "tests/UI/HookedList.h"

#include <set>
#include <type_traits>

namespace
{
enum Victim
{
    ROW,   // the one that the hook is about, else the second
    LIST,
    DIALOG
};

using Item = KxReportCtrlItem;

// One hook, and what it deletes the next time that it is called.
struct Trap
{
    // Returns false from the one call that sprang the trap and true from the others, also from
    // those that come after it.
    bool GoOn(const char* pHook, Item* pItem)
    {
        // After a ROW deletion the list lives on, so just the hooks that pass that same row are
        // late; after the others every hook is. The pointer is compared but not followed, as its
        // row is gone.
        if (m_bSprung && (m_victim != ROW || (pItem && pItem == m_pGoneRow)))
            m_late.insert(pHook);
        else
            m_called.insert(pHook);
        if (m_hook != pHook)
            return true;
        // Disarmed before the deletion, since deleting may call hooks itself and would come back
        // here under the same name. m_bSprung is set after it for a similar reason: what the
        // deletion calls counts as called, not as late.
        m_hook.clear();
        if (m_victim == DIALOG)
            delete m_dialog.Get();
        else if (m_victim == LIST)
            delete m_list.Get();
        else
        {
            m_pGoneRow = pItem ? pItem : m_list->GetItemAt(1);
            // The qualified name runs the base class's DeleteItem, whatever a derived class
            // overrides.
            if (!m_list->KxReportCtrlData::DeleteItem(m_pGoneRow))
                m_pGoneRow = nullptr;   // it was going already
        }
        m_bSprung = true;
        return false;
    }

    std::string m_hook;
    Victim m_victim = ROW;
    // Has to turn null when the dialog dies: Send, MakeList, Run and the fixture's destructor all
    // go by it.
    KxWndPtr m_dialog;
    KxTypedWndPtr<HookedList> m_list;
    bool m_bSprung = false;
    // Not reset by Run, because it is read only while m_bSprung is set, and a ROW deletion assigns
    // it before that.
    Item* m_pGoneRow = nullptr;
    std::set<std::string> m_called;
    std::set<std::string> m_late;   // hooks about what was deleted
};

class HookedDialog : public KxControlsWnd
{
public:
    // The code is part of the type, so each registered callback has a hook name of its own. No
    // item is passed, so a ROW trap takes the second row here.
    template <uint32_t CODE>
    void OnNotified()
    {
        HookHandler::GoOn(("notification " + std::to_string(CODE)).c_str());
    }
};

class ReportDeletion : public Desktop, public testing::WithParamInterface<Victim>
{
protected:
    ReportDeletion()
    {
        // Assigned separately, as an initializer would run for the first fixture only and leave
        // later ones with a pointer to a dead trap. Being static, it needs no capture in the
        // lambda.
        static Trap* s_pTrap;
        s_pTrap = &m_trap;
        HookHandler::s_pGoOn = [](const char* pHook, Item* pItem) { return s_pTrap->GoOn(pHook, pItem); };
    }
    // One dialog serves many runs and is deleted here; if a trap took the last one, this deletes
    // null, which does nothing.
    ~ReportDeletion() override { delete m_trap.m_dialog.Get(); }

    HookedDialog* GetDialog() { return static_cast<HookedDialog*>(m_trap.m_dialog.Get()); }
    HookedList* GetList() { return m_trap.m_list.Get(); }

    void MakeList()
    {
        // Only a run that lost its dialog needs a new one; the list is new every time.
        if (!m_trap.m_dialog)
        {
            m_trap.m_dialog = new HookedDialog;
            GetDialog()->CreateEx(0, L"ReportDeletionTest", L"Deletion", STYLE_POPUP, {100, 100, 500, 400}, {});
            GetDialog()->SetWindowPos({100, 100, 500, 400}, POS_SHOW, {});
        }
        auto* pList = new HookedList;
        m_trap.m_list = pList;
        pList->Create(m_trap.m_dialog, {0, 0, 400, 300});
        GetDialog()->AddControl(pList, true);
        pList->SetCheckBoxes(true);
        pList->m_bEditingEnabled = pList->m_bLeftButtonLasso = true;
        pList->AddColumn(L"Name", KxReportCtrlHeader::ALIGN_LEFT, 150);
        pList->AddColumn(L"Length", KxReportCtrlHeader::ALIGN_RIGHT, 150);
        for (int n = 0; n < 30; n++)
        {
            Item* pItem = pList->AddItem(KxString(L"Song"), nullptr, -1, 0, KXRP_END);
            pItem->SetText(L"3:33", 1);
            for (int nPart = 0; n == 2 && nPart < 3; nPart++)
                pList->AddItem(KxString(L"Part"), pItem, -1, 0, KXRP_END);
        }
        pList->AddNotifyCallback(GetDialog(), NOTIFY_SELECTION_CHANGED,
                                 &HookedDialog::OnNotified<NOTIFY_SELECTION_CHANGED>);
        pList->AddNotifyCallback(GetDialog(), NOTIFY_ITEM_ACTIVATED, &HookedDialog::OnNotified<NOTIFY_ITEM_ACTIVATED>);
        pList->AddNotifyCallback(GetDialog(), NOTIFY_CHECK_CHANGED, &HookedDialog::OnNotified<NOTIFY_CHECK_CHANGED>);
        pList->AddNotifyCallback(GetDialog(), NOTIFY_FOCUS_LOST, &HookedDialog::OnNotified<NOTIFY_FOCUS_LOST>);
        pList->SetFocus();
        Paint();
        // The same row that the trap takes when a hook names none. The third row, just below, got
        // the three children.
        m_pRow = pList->GetItemAt(1);
        const KxRect row = pList->GetShownRect(m_pRow);
        m_point = {row.left + 60, (row.top + row.bottom) / 2};
        m_parentPoint = {m_point.x, m_point.y + row.GetHeight()};
    }

    // What the user does, for as long as there is a window to do it to. These are the functions that X events call.
    template <class WINDOW, class T, class... ARGS>
    void Send(T (WINDOW::*pEvent)(ARGS...), const std::type_identity_t<ARGS>&... arguments)
    {
        // Asked before each event, so the rest of a click is dropped once its first part has
        // deleted the dialog.
        if (m_trap.m_dialog)
            (GetDialog()->*pEvent)(arguments...);
    }
    void Click(const KxPoint& point)
    {
        Send(&KxControlsWnd::OnMouseMove, point);
        Send(&KxControlsWnd::OnLButtonDown, point);
        Send(&KxControlsWnd::OnLButtonUp, point);
    }
    void Key(uint32_t nKey) { Send(&KxControlsWnd::OnKeyDown, nKey, 1, 0); }
    // With the real pointer, which the window hears of later.
    void Point(const KxPoint& point, const char* pMore = "")
    {
        // xdotool wants screen coordinates, and the dialog stands at 100, 100: a point at x 290
        // becomes 390. More commands can follow in the same call, such as a button press.
        TestScreen::Run("xdotool mousemove " + std::to_string(100 + point.x) + ' ' + std::to_string(100 + point.y) +
                        ' ' + pMore);
    }
    void RunUntilHook(const char* pHook)
    {
        // Forgets earlier calls, so that only a new one ends the wait. A sprung trap ends it too,
        // since the awaited hook may then never come.
        m_trap.m_called.erase(pHook);
        RunUntil([&] { return m_trap.m_bSprung || m_trap.m_called.contains(pHook); }, std::chrono::seconds(1));
    }
    void Paint() { Send(&KxControlsWnd::InvalidateRect, false, nullptr, true); }
    void Edit()
    {
        // This may already delete the list or the dialog, so the field is looked for by focus and
        // kind.
        GetList()->BeginEditItem(m_pRow, 0, false);
        if (const KxWndPtr field = GetFocusWindow(); field && field->IsKindOf("KxEditCtrl"))
            field.SetWindowText(L"new");
    }

    // Lets an action happen to a new list.
    void Run(const std::function<void()>& action, const std::string& hook, Victim victim)
    {
        const KxHandlerScope scope;   // as around each event
        m_trap.m_bSprung = false;
        MakeList();
        m_trap.m_victim = victim;
        m_trap.m_hook = hook;
        // Drops what building the list has called, so that m_called holds the hooks of the action,
        // the painting and the removal.
        m_trap.m_called.clear();
        action();
        Paint();
        // Removing the list must not spring the trap, but the hooks that it calls are still
        // recorded.
        m_trap.m_hook.clear();
        if (m_trap.m_dialog)
            GetDialog()->RemoveControl(m_trap.m_list, true);
    }

    Trap m_trap;
    // May dangle once the trap has sprung; the actions use it in their first step, before that can
    // happen.
    Item* m_pRow = nullptr;
    KxPoint m_point;         // on its text
    KxPoint m_parentPoint;   // on the row below it, which has children
};
}   // namespace

// Each victim is a test of its own, with its own fixture and its own set of tried hooks.
INSTANTIATE_TEST_SUITE_P(, ReportDeletion, testing::Values(ROW, LIST, DIALOG));

// Each hook deletes in the first action that calls it; with KX_SOAK_SECONDS in all of them, which takes minutes.
TEST_P(ReportDeletion, MayHappenInEachHook)
{
    // The first action is empty because Run paints after each action anyway.
    const struct
    {
        const char* pName;
        std::function<void()> run;
    } ACTIONS[] = {
        {"paint", [] {}},
        {"click", [&] { Click(m_point); }},
        {"double click", [&] { Click(m_point), Click(m_point); }},
        {"check",
         [&] {
             // Far left of m_point, which lies 60 into the row.
             Click({12, m_point.y});
         }},
        {"middle click",
         [&]
         {
             Send(&KxControlsWnd::OnMButtonDown, m_point);
             Send(&KxControlsWnd::OnMButtonUp, m_point);
         }},
        {"menu",
         [&]
         {
             Send(&KxControlsWnd::OnRButtonDown, m_point);
             Send(&KxControlsWnd::OnRButtonUp, m_point);
             Send(&KxControlsWnd::OnContextMenu, m_trap.m_dialog, {100 + m_point.x, 100 + m_point.y});
             RunUntilHook("ShowItemMenu");
         }},
        {"cursor", [&] { Send(&KxControlsWnd::OnGetCursor, m_point); }},
        {"lose the focus", [&] { Send(&KxControlsWnd::SetFocus); }},
        {"command", [&] { GetList()->OnAppMessage(21002, 0); }},
        {"right click on a caption",
         [&]
         {
             Send(&KxControlsWnd::OnRButtonDown, {50, 10});
             Send(&KxControlsWnd::OnRButtonUp, {50, 10});
         }},
        {"point at a divider",
         [&] {
             // The first column is 150 wide, so its right edge is here.
             Send(&KxControlsWnd::OnMouseMove, {150, 10});
         }},
        {"move a column", [&] { GetList()->MoveColumn(0, 1, true); }},
        {"expand by program", [&] { GetList()->ExpandItem(m_pRow->m_pNext, 1, false); }},
        {"header",
         [&] {
             Click({50, 10});
         }},
        {"wheel", [&] { Send(&KxControlsWnd::OnMouseWheel, -120, m_point); }},
        {"down", [&] { Key(KEY_DOWN); }},
        {"end", [&] { Key(KEY_END); }},
        {"page down", [&] { Key(KEY_PAD_PAGE_DOWN); }},
        {"return", [&] { Key(KEY_RETURN); }},
        {"space", [&] { Key(' '); }},
        {"letter", [&] { Send(&KxControlsWnd::OnChar, 's', 1, 0); }},
        {"expand", [&] { Click(m_parentPoint), Key(KEY_RIGHT); }},
        {"find", [&] { GetList()->SetFindText(L"part"), GetList()->Find(KxFindDirection::All); }},
        {"find bar", [&] { GetList()->ShowFindBar(true); }},
        {"edit and confirm", [&] { Edit(), Key(KEY_RETURN); }},
        {"edit and go on",
         [&]
         {
             Edit();
             // The list may have gone during Edit, alone or with the dialog, so it is fetched
             // again.
             if (GetList())
                 GetList()->MoveEdit(KEY_TAB);
         }},
        {"edit nothing",
         [&]
         {
             GetList()->BeginEditItem(m_pRow, 0, false);
             if (GetList())
                 GetList()->EndEdit(0);
         }},
        {"edit and scroll",
         [&]
         {
             Edit();
             if (GetList())
                 GetList()->SetScrollPos(0, 100);
         }},
        {"resize",
         [&] {
             GetList()->SetWindowPos({0, 0, 300, 200}, 0, {});
         }},
        {"size columns", [&] { GetList()->SizeColumns(0, -1, KXCS_FILL, -1); }},
        {"refresh", [&] { GetList()->RefreshContents(); }},
        {"virtual rows", [&] { GetList()->SetItemCount(1000); }},
        {"delete", [&] { GetList()->DeleteItem(1); }},
        {"delete all", [&] { GetList()->DeleteAllItems(); }},
        {"tooltip",
         [&]
         {
             Point(m_point);
             RunUntilHook("GetCellTooltip");
         }},
        {"lasso",
         [&]
         {
             // Real pointer events arrive through the queue, so each step waits for a hook before
             // the next is sent.
             Point({290, m_point.y}, "mousedown 1");
             RunUntilHook("OnSelectionChanged");
             Point({280, m_point.y + 60});
             RunUntilHook("SetSelection");
             // Sent even if the window is gone, as Point does not check: the real button would
             // otherwise stay down for the actions that follow.
             Point({280, m_point.y + 60}, "mouseup 1");
             RunUntilHook("UpdateCurrentCellFromCursor");
         }},
        {"drag",
         [&]
         {
             // Selected beforehand, so that the press lands on a selected row, which the lasso
             // does not arrange.
             GetList()->SetCurSel(1, true);
             Point({m_point.x - 30, m_point.y}, "mousedown 1");
             RunUntilHook("OnItemHover");
             Point({m_point.x, m_point.y + 60});
             RunUntilHook("BeginDrag");
             Point({m_point.x, m_point.y + 60}, "mouseup 1");
             RunUntilHook("SetSelection");
         }},
    };
    // Its presence is enough; the value is not read here.
    const bool bEverywhere = getenv("KX_SOAK_SECONDS") != nullptr;
    std::set<std::string> tried;
    for (const auto& action : ACTIONS)
    {
        // The recording run: no hook has an empty name, so nothing is deleted and the victim does
        // not matter.
        Run(action.run, "", ROW);
        // A copy, because each Run in the loop clears and refills m_called.
        for (const std::string& hook : std::set<std::string>(m_trap.m_called))
        {
            if (!bEverywhere && tried.contains(hook))
                continue;
            SCOPED_TRACE(std::string(action.pName) + ", " + hook);
            m_trap.m_late.clear();
            Run(action.run, hook, GetParam());
            // A hook recorded while the list was being removed is not armed at that moment, so it
            // may not spring; it then stays open for a later action.
            if (m_trap.m_bSprung)
                tried.insert(hook);
            // Questions may still come from what was going on, and what belongs to the deletion.
            m_trap.m_late.erase("OnItemDeleted");
            m_trap.m_late.erase("OnDeletingAll");
            // A late "GetCellTooltip" would pass as a question, while a late "OnItemHover" fails.
            for (const std::string& late : m_trap.m_late)
                EXPECT_FALSE(late.starts_with("On") || late.starts_with("Draw")) << late;
        }
    }
    EXPECT_GE(tried.size(), 120u);   // else an action does not do what it says
}
