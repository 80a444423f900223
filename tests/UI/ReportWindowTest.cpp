/*
 * Works a list control in a shown window with presses, keys, edit fields and a look at the screen.
 * ReportWindow puts a DeletingList of 40 rows into the window; the tests call the handlers of the
 * window directly, or let xdotool move the real pointer and hold real keys, and wait with RunUntil
 * for what comes through the event queue. A test arms a hook of the list by its name in m_hook;
 * when that hook is called, the name is cleared and rows or the list itself go. The other list
 * classes serve editors that drop down a choice.
 */
#include "KxCoreLib/UI/report/KxListReportCtrl.h"

#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/CUniversalEditCtrl.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/report/KxTreeReportCtrlItem.h"
#include "KxCoreLib/UI/report/listedit/KxListEditList.h"
#include "KxCoreLib/UI/report/listedit/KxListEditWnd.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "interfaces/IKxImage.h"
#include "tests/UI/Desktop.h"
#include "tests/text/PrintKxString.h"

#include <thread>

namespace
{
// What goes when the armed hook is called. The number shows in the trace of a failed case, 0 for
// ROW.
enum Victim
{
    ROW,   // the first one
    ALL_ROWS,
    LIST
};

// Does away with rows or itself the first time that one of its hooks is called.
class DeletingList : public KxListReportCtrl
{
public:
    // Answers whether this was the armed hook, and if so does the deed. The hooks below go on to
    // Base when the answer is false, so Base does not work on with rows that have just gone.
    bool Is(const char* pHook)
    {
        if (m_hook != pHook)
            return false;
        // Cleared before anything is deleted, so that a hook called by the deletion does not
        // delete again. Tests read the empty name as the sign that the hook was called.
        m_hook.clear();
        if (m_victim == LIST)
            static_cast<KxCompositeWnd*>(GetParent().Get())->RemoveControl(this, true);
        else if (m_victim == ROW)
            DeleteItem(0);
        else
            DeleteAllItems();
        // After LIST the list may be gone, so no member is touched from here on.
        return true;
    }

    using Base = KxListReportCtrl;
    using Item = KxReportCtrlItem;
    using Items = KxPointerArray<KxReportCtrlItem>;
    bool OnItemHover(Item* p, int n, const KxPoint& q) override { return !Is("hover") && Base::OnItemHover(p, n, q); }
    // Without its hook armed it lets every row be selected, and does not ask Base.
    bool CanSelectItem(Item* /*p*/, bool /*b*/, uint32_t /*n*/) override { return !Is("can select"); }
    bool OnSelectionChanged() override { return Is("selected") || Base::OnSelectionChanged(); }
    void OnCheckChanged(Item* p) override { Is("checked") ? void() : Base::OnCheckChanged(p); }
    bool ProcessClick(Item* p, const KxPoint& q) override { return Is("click") || Base::ProcessClick(p, q); }
    bool OnItemActivate(Item* p, const KxPoint& q, bool b) override
    {
        // Runs at every activation, whatever hook is armed, and before that hook can do away with
        // the list.
        if (m_onActivate)
            m_onActivate();
        return Is("activate") || Base::OnItemActivate(p, q, b);
    }
    // False when not armed, so that the request goes on to ShowItemMenu and the hook "menu" can be
    // reached.
    bool OnContextMenuRequest() override { return Is("menu request"); }
    bool ShowItemMenu(const Items& /*items*/, const KxPoint& /*p*/) override { return Is("menu"); }
    void OnColumnClick(int n) override { Is("header") ? void() : Base::OnColumnClick(n); }
    bool GetFindWords(const KxString& s, KxStringArray& a) override { return Is("words") || Base::GetFindWords(s, a); }
    bool ItemMatchesFindText(Item* p, const KxString& s) override
    {
        return Is("match") || Base::ItemMatchesFindText(p, s);
    }
    bool OnFindDone() override { return Is("found"); }
    bool GetCellTooltip(const KxTooltipItem& /*k*/, KxString& /*s*/, KxOwnedPtr<IKxImage>& /*p*/, bool& /*b*/) override
    {
        return Is("tooltip");
    }

    void OnFocusLeft() override { Is("focus left") ? void() : Base::OnFocusLeft(); }
    KxString GetEditValue(Item* p, int n) override { return Is("edit value") ? KxString() : Base::GetEditValue(p, n); }
    bool ApplyEditValue(const Items& items, int n, const KxString& s) override
    {
        return Is("apply") || Base::ApplyEditValue(items, n, s);
    }

    // Name of the armed hook, empty when there is none or when it has been called.
    std::string m_hook;
    Victim m_victim = ROW;
    std::function<void()> m_onActivate;
};

// Its cells offer a choice.
class ChoiceList : public KxListReportCtrl
{
public:
    // Makes a new drop-down editor each time, with "One" chosen and "Two" below it.
    CUniversalEditCtrl* CreateEditor(const KxPointerArray<KxReportCtrlItem>& /*items*/, int /*nColumn*/) override
    {
        m_choice = new CUniversalEditCtrl;
        m_choice->CreateEditor(CUniversalEditCtrl::DROP_DOWN_LIST, this);
        KxStringArray choices;
        choices.Split(L"One|Two", L"|");
        m_choice->SetValue(L"One", &choices);
        return m_choice.Get();
    }

protected:
    // Goes empty when the editor's window is gone, which BusyChoiceList relies on.
    KxTypedWndPtr<CUniversalEditCtrl> m_choice;
};

// While the choice is open a row comes in above, and then the edited one goes.
class BusyChoiceList : public ChoiceList
{
public:
    CUniversalEditCtrl* CreateEditor(const KxPointerArray<KxReportCtrlItem>& items, int nColumn) override
    {
        // Started before the choice opens: BeginEditItem returns when the choice is closed, so
        // what happens in between has to come from a timer.
        SetTimer(1, 1);
        return ChoiceList::CreateEditor(items, nColumn);
    }
    int64_t OnTimer(uint32_t nId) override
    {
        if (nId != 1)
            return ChoiceList::OnTimer(nId);
        // The timer ticks on until the choice is seen on the screen, and then does its work once.
        if (!TestScreen::GetMenus().empty())
        {
            KillTimer(1);
            const KxRect before = m_choice->GetRectInParent();
            // Pushes the edited row from 0 to 1, which is why DeleteItem(1) below takes the edited
            // one.
            InsertItem(0, L"new");
            Relayout(false);   // as the next painting does
            // Above 0 when the editor has moved down together with its row.
            m_nMoved = m_choice->GetRectInParent().top - before.top;
            DeleteItem(1);
            m_bClosed = !m_choice;
            EndEditIfActive();
        }
        return 0;
    }

    int m_nMoved = 0;
    bool m_bClosed = false;
};

// A row that is hit at any x, even left of its own rectangle, as long as the height is right.
class WholeLineRow : public KxTreeReportCtrlItem
{
public:
    using KxTreeReportCtrlItem::KxTreeReportCtrlItem;

    void Release() override { delete this; }   // lives in no pool
    bool HitTest(const KxPoint& point) override
    {
        const KxRect rect = static_cast<KxReportCtrl*>(m_pData)->GetShownRect(this);
        return point.y >= rect.top && point.y < rect.bottom;
    }
};

// The window stands at 100, 100 on the screen and the list in its top left corner. So a point is
// the same in the window and in the list, and 100 more in each direction on the screen.
class ReportWindow : public Desktop
{
protected:
    void SetUp() override
    {
        m_window.CreateEx(0, L"ReportWindowTest", L"Report", STYLE_POPUP, {100, 100, 500, 400}, {});
        MakeList();
        m_window.SetWindowPos({100, 100, 500, 400}, POS_SHOW, {});
        m_list->SetFocus();
        ASSERT_TRUE(RunUntil([this] { return m_window.IsForegroundWindow(); }));   // then presses reach it
        // A press in the first moments of a list counts as the one that closed a menu.
        RunUntil([] { return false; }, std::chrono::milliseconds(15));
    }

    // Called again after a test has done away with the list, so it sets up all that the tests
    // expect of a new one.
    void MakeList()
    {
        m_list = new DeletingList;
        m_list->Create(&m_window, {0, 0, 400, 300});
        m_window.AddControl(m_list, true);
        m_list->SetCheckBoxes(true);
        m_list->m_bEditingEnabled = true;
        m_list->AddColumn(L"Name", KxReportCtrlHeader::ALIGN_LEFT, 200);
        for (int n = 0; n < 40; n++)
        {
            KxString text;
            // Rows 5, 15, 25 and 35 are "Waltz 5" and so on, the other 36 "Song n". The searches
            // below count on these numbers.
            text.Format(n % 10 == 5 ? L"Waltz %d" : L"Song %d", n);
            m_list->InsertItem(n, text);
        }
    }

    // The middle of a row's text, in the window and in the list.
    KxPoint GetPoint(int nRow)
    {
        const KxRect row = m_list->GetShownRect(m_list->GetItemAt(nRow));
        // 60 to the right is past the check box, which a press at x 12 hits.
        return {row.left + 60, (row.top + row.bottom) / 2};
    }
    void Press(const KxPoint& point)
    {
        // The pointer comes first, as it does for a real press, so the row is hovered before it is
        // pressed. Two calls in a row count as a double click.
        m_window.OnMouseMove(point);
        m_window.OnLButtonDown(point);
        m_window.OnLButtonUp(point);
    }

    // Into the field that has the focus.
    void TypeAndPress(const wchar_t* pText, uint32_t nKey)
    {
        const KxHandlerScope scope;   // as around each event
        // When the field has gone or none was opened, the key is sent all the same.
        if (const KxWndPtr field = GetFocusWindow(); field && field->IsKindOf("KxEditCtrl"))
            field.SetWindowText(pText);
        m_window.OnKeyDown(nKey, 1, 0);
    }

    KxControlsWnd m_window;
    KxTypedWndPtr<DeletingList> m_list;
};
}   // namespace

// Goes through each hook with each victim. The actions run one after another until the hook has
// been called, whichever of them it takes, and a new list is made for the next case.
TEST_F(ReportWindow, RowsAndTheListMayGoInEachHook)
{
    // With ROW it is the row above this one that goes. BeginEditItem below takes row 0, the very
    // one that is deleted.
    const KxPoint row = GetPoint(1);
    const KxPoint check{12, row.y};
    const std::function<void()> actions[] = {
        [&] { Press(row); },
        [&] { Press(check); },
        [&] { m_window.OnLButtonDown(row), m_window.OnLButtonUp(row), Press(row); },
        [&] {
            // A context menu is asked for at a point of the screen, hence the 100 more than in the
            // window.
            m_window.OnContextMenu(&m_window, {110, 100 + row.y});
        },
        [&] {
            // On the caption of the first column, for the hook "header".
            Press({50, 10});
        },
        [&] { m_list->Find(KxFindDirection::All); },
        [&] { m_list->OnKeyDown(KEY_END, 1, 0); },
        [&] { m_list->BeginEditItem(m_list->GetItemAt(0), 0, false); },
        [&] { TypeAndPress(L"new", KEY_RETURN); },
        [&] { TestScreen::Run("xdotool mousemove 150 200 sleep 0.1 mousemove 152 202"); },
    };
    for (const char* pHook : {"hover", "can select", "selected", "checked", "click", "activate", "menu request", "menu",
                              "header", "words", "match", "found", "edit value", "apply", "tooltip"})
        for (const Victim victim : {ROW, ALL_ROWS, LIST})
        {
            // Asked in the middle of a change of the selection, or by the tooltip's window.
            if (victim == LIST &&
                (!strcmp(pHook, "can select") || !strcmp(pHook, "edit value") || !strcmp(pHook, "tooltip")))
                continue;
            SCOPED_TRACE(std::string(pHook) + ' ' + std::to_string(victim));
            // Set before the hook is armed, so that nothing is deleted yet. Find needs a text that
            // some rows have to get as far as "match" and "found".
            m_list->SetFindText(L"waltz");
            m_list->m_victim = victim;
            m_list->m_hook = pHook;
            // The pointer is asked first, since with LIST there is no m_hook left to read.
            const auto isDone = [this] { return !m_list || m_list->m_hook.empty(); };
            for (const auto& action : actions)
                if (!isDone())
                {
                    const KxHandlerScope scope;   // as around each event
                    action();
                    // Some hooks are called later from the event queue, so each action gets a
                    // moment before the next one is tried.
                    RunUntil(isDone, std::chrono::milliseconds(5));
                }
            EXPECT_TRUE(RunUntil(isDone));
            // Lets events that were already waiting meet what is left of the list, before it is
            // looked at.
            RunUntil([] { return false; }, std::chrono::milliseconds(5));
            EXPECT_EQ(m_list.IsValid(), victim != LIST);
            m_window.RemoveControl(m_list, true);
            MakeList();
        }
}

TEST_F(ReportWindow, FindsTextsAndGoesRound)
{
    // TextChanged stays on a row that still matches, so 5 comes twice. Next and Previous leave it,
    // and go round: back from 5 to 35, and on from 35 to 5.
    static const struct
    {
        KxFindDirection direction;
        int nRow;
    } STEPS[] = {
        {KxFindDirection::TextChanged, 5}, {KxFindDirection::TextChanged, 5}, {KxFindDirection::Next, 15},
        {KxFindDirection::Previous, 5},    {KxFindDirection::Previous, 35},   {KxFindDirection::Next, 5},
    };
    // Neither the start of the word nor its case, so a match may lie anywhere in the text.
    m_list->SetFindText(L"ALTZ");
    for (const auto& step : STEPS)
    {
        m_list->Find(step.direction);
        EXPECT_EQ(m_list->GetSelectedIndex(true), step.nRow);
        EXPECT_TRUE(m_list->IsItemVisible(m_list->GetItemAt(step.nRow)));
    }
    m_list->Find(KxFindDirection::All);
    EXPECT_EQ(m_list->GetSelectedCount(false), 4);
    // Both words have to be there in any order, which leaves Song 7, 17, 27 and 37.
    m_list->SetFindText(L"7 song");   // each word, as they are marked
    m_list->Find(KxFindDirection::All);
    EXPECT_EQ(m_list->GetSelectedCount(false), 4);
    m_list->SetFindText(L"nobody");
    // A search that finds nothing also takes the old selection away.
    m_list->Find(KxFindDirection::Next);
    EXPECT_EQ(m_list->GetSelectedCount(false), 0);
    EXPECT_TRUE(m_list->ItemMatchesFindText(m_list->GetItemAt(7), L"7 song"));   // whatever was searched for
    EXPECT_FALSE(m_list->ItemMatchesFindText(m_list->GetItemAt(7), L"nobody"));
}

TEST_F(ReportWindow, DeletingManySelectedRowsLaysThemOutOnce)
{
    // When the selected row goes, the one that takes its place is selected. Five deletions from 30
    // take the rows 30 to 34, and "Waltz 35" ends up as number 30.
    m_list->SetSelectNeighbourOnDelete(true);
    m_list->SetCurSel(30, true);
    // Taken after SetCurSel, so that just the deletions are counted.
    const int nPasses = m_list->GetLayoutPasses();
    for (int n = 0; n < 5; n++)
        m_list->DeleteItem(m_list->GetSelectedItem(true));
    EXPECT_EQ(m_list->GetLayoutPasses(), nPasses);
    EXPECT_EQ(m_list->GetSelectedIndex(true), 30);
    EXPECT_EQ(m_list->GetSelectedItemText(0), L"Waltz 35");
    EXPECT_TRUE(m_list->IsItemVisible(m_list->GetItemAt(30)));
}

TEST_F(ReportWindow, WhatIsTypedIntoACellGoesToAllEditedRows)
{
    m_list->m_bEditingEnabled = true;
    m_list->SetCurSel(1, true);
    m_window.OnKeyDown(KEY_F2, 1, 0);
    // Escape closes the field and drops its text.
    TypeAndPress(L"dropped", KEY_ESCAPE);
    EXPECT_EQ(m_list->GetItemTextAt(1, 0), L"Song 1");
    EXPECT_FALSE(m_list->HasActiveEditor(true));

    m_list->SetItemState(2, KXRI_SELECTED, KXRI_SELECTED);
    // With no item given, the selected rows are edited together, here 1 and 2.
    m_list->BeginEditItem(nullptr, 0, false);
    TypeAndPress(L"both", KEY_RETURN);
    EXPECT_EQ(m_list->GetItemTextAt(1, 0), L"both");
    EXPECT_EQ(m_list->GetItemTextAt(2, 0), L"both");

    // Keys and scrolling take the editor away, and keep the value.
    m_list->BeginEditItem(m_list->GetItemAt(3), 0, false);
    GetFocusWindow().SetWindowText(L"moved on");
    // Stores the text in row 3 and opens the editor again on row 4.
    m_list->MoveEdit(KEY_DOWN);
    EXPECT_TRUE(m_list->HasActiveEditor(false));
    GetFocusWindow().SetWindowText(L"scrolled");
    m_list->SetScrollPos(0, 200);
    EXPECT_FALSE(m_list->HasActiveEditor(false));
    EXPECT_EQ(m_list->GetItemTextAt(3, 0), L"moved on");
    EXPECT_EQ(m_list->GetItemTextAt(4, 0), L"scrolled");

    // So does another field, and the list hears that the focus left it.
    KxEditCtrl* pField = new KxEditCtrl;
    pField->Create(&m_window);
    m_window.AddControl(pField, true);
    m_list->BeginEditItem(m_list->GetItemAt(5), 0, false);
    GetFocusWindow().SetWindowText(L"left");
    // m_victim is still ROW, so row 0 is deleted when the focus leaves. The edited row 5 is number
    // 4 from then on, and "left" is looked for there.
    m_list->m_hook = "focus left";
    pField->SetFocus();
    EXPECT_TRUE(m_list->m_hook.empty());
    EXPECT_TRUE(pField->IsFocused());
    EXPECT_EQ(m_list->GetItemTextAt(4, 0), L"left");   // the first row went
}

// In a list where the selection may stand elsewhere.
TEST_F(ReportWindow, KeysMoveAnEditFromWhereItStands)
{
    // Types without pressing a key, so the editor stays open for MoveEdit.
    const auto type = [](const wchar_t* pText) { GetFocusWindow().SetWindowText(pText); };
    m_list->SetSeparateFocus(true);
    m_list->AddColumn(L"Second", KxReportCtrlHeader::ALIGN_LEFT, 100);
    m_list->SetCurSel(0, true);
    m_window.OnKeyDown(KEY_F2, 1, 0);
    // Hidden while row 0 is edited: Down has to pass it and go to row 2, and Tab then to the
    // second column there.
    m_list->HideItem(m_list->GetItemAt(1), true);
    m_list->MoveEdit(KEY_DOWN);
    m_list->MoveEdit(KEY_TAB);
    TypeAndPress(L"second", KEY_RETURN);
    EXPECT_EQ(m_list->GetItemTextAt(0, 1), L"");
    EXPECT_EQ(m_list->GetItemTextAt(2, 1), L"second");

    m_list->BeginEditItem(m_list->GetItemAt(39), 1, false);
    type(L"down");
    // There is no row below 39. The text is stored, and the editor stays on the same cell, where
    // "tab" is typed next.
    m_list->MoveEdit(KEY_DOWN);
    EXPECT_EQ(m_list->GetItemTextAt(39, 1), L"down");
    type(L"tab");
    m_list->MoveEdit(KEY_TAB);   // round the end
    EXPECT_EQ(m_list->GetItemTextAt(39, 1), L"tab");
    TypeAndPress(L"first", KEY_RETURN);
    EXPECT_EQ(m_list->GetItemTextAt(0, 0), L"first");

    // Row 0 is still selected, so now two rows are edited. Tab takes both to the next column, and
    // "both" replaces the "second" of row 2.
    m_list->SetItemState(2, KXRI_SELECTED, KXRI_SELECTED);
    m_list->BeginEditItem(nullptr, 0, false);
    m_list->MoveEdit(KEY_TAB);
    TypeAndPress(L"both", KEY_RETURN);
    EXPECT_EQ(m_list->GetItemTextAt(0, 1), L"both");
    EXPECT_EQ(m_list->GetItemTextAt(2, 1), L"both");
}

TEST_F(ReportWindow, AnEditorStaysOverItsCell)
{
    KxReportCtrlItem* pRow = m_list->GetItemAt(3);
    // Looks for the editor through the focus, so it also fails when the field has lost the
    // keyboard.
    const auto isOverCell = [&]
    {
        m_list->Relayout(false);   // as the next painting does
        const KxWndPtr field = GetFocusWindow();
        const KxRect cell = m_list->GetCellRect(pRow, 0);
        // Comes in coordinates of the screen and is turned into those of the list, to be compared
        // with the cell.
        KxRect place = field->GetWindowRect();
        m_list->ScreenToClient(place);
        // The left edge may differ a little, so a point just inside the cell is tested there, but
        // the right edges have to be equal. The cell also has to be in view: the list must scroll
        // along with it.
        return field->IsKindOf("KxEditCtrl") && place.Contains({cell.left + 1, (cell.top + cell.bottom) / 2}) &&
               place.right == cell.right && !cell.GetIntersection(m_list->GetViewRect(true)).IsEmpty();
    };
    m_list->BeginEditItem(pRow, 0, false);
    EXPECT_TRUE(isOverCell());
    m_list->SetColumnWidth(0, 250);
    EXPECT_TRUE(isOverCell());
    for (int n = 0; n < 20; n++)   // more than the view has
    {
        // pRow stays the same item while its number grows from 3 to 23.
        m_list->InsertItem(0, L"new");
        EXPECT_TRUE(isOverCell()) << n;
    }
    m_list->DeleteItem(0);
    EXPECT_TRUE(isOverCell());
    GetFocusWindow().SetWindowText(L"typed");
    // The editor cannot stay over a hidden row, so it closes, and what was typed is kept.
    m_list->HideItem(pRow, true);
    EXPECT_FALSE(m_list->HasActiveEditor(true));
    EXPECT_EQ(m_list->GetItemText(pRow, 0), L"typed");

    // One of the new rows by now. Deleting the edited row has to close its editor as well.
    m_list->BeginEditItem(m_list->GetItemAt(3), 0, false);
    m_list->DeleteItem(3);
    EXPECT_FALSE(m_list->HasActiveEditor(true));

    // Who says how many virtual rows there are may have put other records below them.
    m_list->DeleteAllItems();
    m_list->SetItemCount(10);
    m_list->BeginEditItem(m_list->GetItemAt(3), 0, false);
    // This text must not be stored: after the new count, row 3 may stand for something else.
    GetFocusWindow().SetWindowText(L"typed");
    m_list->SetItemCount(11);
    EXPECT_FALSE(m_list->HasActiveEditor(true));
    EXPECT_EQ(m_list->GetItemTextAt(3, 0), L"");
}

// The editor is opened in the middle of the handling of Return, and must not be closed by the same
// key press.
TEST_F(ReportWindow, ReturnMayOpenAnEditor)
{
    m_list->m_onActivate = [this] { m_list->BeginEditItem(nullptr, 0, false); };
    m_list->SetCurSel(1, true);
    m_window.OnKeyDown(KEY_RETURN, 1, 0);
    EXPECT_TRUE(m_list->HasActiveEditor(false));
}

TEST_F(ReportWindow, TextsMoveWithTheirColumns)
{
    // Row 2 gets "1", "2" and "3" in the columns of these numbers, so a text tells where it came
    // from.
    for (int n = 1; n < 4; n++)
    {
        m_list->AddColumn(L"", KxReportCtrlHeader::ALIGN_LEFT, 50);
        m_list->SetItemText(2, n, FormatString(L"%d", n));
    }
    const auto getTexts = [this]
    {
        KxStringArray texts;
        // Asks for five columns where there are at most four; one that does not exist gives an
        // empty text.
        for (int n = 0; n < 5; n++)
            texts.Add(m_list->GetItemTextAt(2, n));
        return texts.Join(L",");
    };
    // The mark belongs to the column with "2". It goes to 1 when a column before it is deleted,
    // back to 2 when one is inserted, and to -1 when the column itself goes.
    m_list->SetSortColumn(2, true);   // which the header marks
    m_list->DeleteColumn(1);
    EXPECT_EQ(getTexts(), L"Song 2,2,3,,");
    EXPECT_EQ(m_list->GetSortColumn(), 1);
    m_list->InsertColumn(1, L"", KxReportCtrlHeader::ALIGN_LEFT, 50);
    EXPECT_EQ(getTexts(), L"Song 2,,2,3,");
    EXPECT_EQ(m_list->GetSortColumn(), 2);
    m_list->DeleteColumn(2);
    EXPECT_EQ(m_list->GetSortColumn(), -1);
}

TEST_F(ReportWindow, AValueWithoutANameGoesFromAListEditor)
{
    KxListEditWnd* pEditor = new KxListEditWnd;
    pEditor->Create(&m_window);
    m_window.AddControl(pEditor, true);
    pEditor->SetWindowPos({0, 0, 400, 300}, 0, {});
    // Each part is its length and its text. Rock and Jazz are each followed by a value of their
    // own, and the value of Rock has to go with it.
    pEditor->SetDataString(L"(4:KXLD)(1:1)(1:1)(4:Rock)(1:1)(4:Jazz)(1:0)", nullptr);
    // The cast is not checked: the list has to be what lies at 50, 50 of the editor.
    KxListEditList* pList = static_cast<KxListEditList*>(pEditor->ControlFromPoint({50, 50}, 0));
    pList->BeginEditItem(pList->GetItemAt(0), 0, false);
    TypeAndPress(L"", KEY_RETURN);
    EXPECT_EQ(pEditor->GetDataString(), L"(4:KXLD)(1:1)(1:1)(4:Jazz)(1:0)");
}

TEST_F(ReportWindow, AnOpenChoiceBelongsToItsCell)
{
    // A list of its own over the one of the fixture, since the editor has to be a choice.
    BusyChoiceList* pList = m_window.AddNew<BusyChoiceList>(KxRect{0, 0, 400, 300}).Get();
    pList->m_bEditingEnabled = true;
    pList->AddColumn(L"Name", KxReportCtrlHeader::ALIGN_LEFT, 200);
    pList->InsertItem(0, L"One");
    pList->BeginEditItem(pList->GetItemAt(0), 0, false);   // returns when the choice is closed
    EXPECT_GT(pList->m_nMoved, 0);
    EXPECT_TRUE(pList->m_bClosed);
}

TEST_F(ReportWindow, AChoiceMayBeOpenedBetweenTwoEvents)
{
    ChoiceList* pList = m_window.AddNew<ChoiceList>(KxRect{0, 0, 400, 300}).Get();
    pList->m_bEditingEnabled = true;
    pList->AddColumn(L"Name", KxReportCtrlHeader::ALIGN_LEFT, 200);
    pList->InsertItem(0, L"One");
    // The keys have to come from another thread, as this one is inside BeginEditItem until the
    // choice is made. That thread talks to the screen and touches no control; it is joined at the
    // end of the test.
    std::jthread user([] { TestScreen::WaitForMenu(), TestScreen::Run("xdotool key Down Return"); });
    pList->BeginEditItem(pList->GetItemAt(0), 0, false);   // returns when the choice is made
    EXPECT_EQ(pList->GetItemTextAt(0, 0), L"Two");
}

TEST_F(ReportWindow, APressEndsAnEditAndSelects)
{
    m_list->BeginEditItem(m_list->GetItemAt(1), 0, false);
    GetFocusWindow().SetWindowText(L"typed");
    // One press does both: the text is stored in row 1, and row 3 is selected.
    Press(GetPoint(3));
    EXPECT_EQ(m_list->GetItemTextAt(1, 0), L"typed");
    EXPECT_EQ(m_list->GetSelectedIndex(true), 3);

    m_list->BeginEditItem(m_list->GetItemAt(1), 0, false);
    GetFocusWindow().SetWindowText(L"typed again");
    const KxPoint point = GetPoint(4);
    // The right button ends an edit too, and the menu must still come after it.
    m_window.OnRButtonDown(point);
    m_window.OnRButtonUp(point);
    EXPECT_EQ(m_list->GetItemTextAt(1, 0), L"typed again");
    m_list->m_hook = "menu";
    EXPECT_TRUE(m_window.OnContextMenu(&m_window, {100 + point.x, 100 + point.y}));
    EXPECT_TRUE(RunUntil([this] { return m_list->m_hook.empty(); }));
}

TEST_F(ReportWindow, AFieldInItThatHidesLeavesItTheKeyboard)
{
    // Another field that could take the focus, so it is not by lack of choice that the list gets
    // it.
    const KxWndPtr before = m_window.CreateEditCtrl(L"");
    before->SetWindowPos({0, 310, 200, 340}, 0, {});
    m_window.MoveInTabOrder(before, {});
    const auto field = m_list->AddNew<KxEditCtrl>();
    field->SetWindowPos({0, 200, 200, 230}, 0, {});
    field->SetFocus();
    field->Hide();
    EXPECT_TRUE(m_list->IsFocused());
}

TEST_F(ReportWindow, ARowIsClickedWhereverItIsHit)
{
    KxReportCtrlItem* pFolder = m_list->GetItemAt(0);
    // Needs a row made with new, since its Release deletes it.
    KxReportCtrlItem* pRow = m_list->InsertItem(new WholeLineRow(m_list.Get()), pFolder, 0, true);
    m_list->ExpandItem(pFolder);
    m_list->SetSeparateFocus(true);   // else the press alone selects
    const KxRect rect = m_list->GetShownRect(pRow);
    // Two to the left of the row's rectangle, where just its height can count as a hit.
    Press({rect.left - 2, rect.top + 2});   // it is indented
    EXPECT_TRUE(m_list->IsOnlySelectedItem(pRow));
}

TEST_F(ReportWindow, QuickClicksCountOnCaptionsAndFolders)
{
    // Four presses in quick succession. Each turns the order round, so the second of a pair must
    // not be taken for a double click and lost.
    for (const bool bAscending : {true, false, true, false})
    {
        Press({50, 10});
        EXPECT_EQ(m_list->IsSortAscending(), bAscending);
    }

    // A child makes a folder of row 1, which can then be opened.
    m_list->AddItem(L"child", m_list->GetItemAt(1), -1, 0, KXRP_END);
    int nActivated = 0;
    m_list->m_onActivate = [&] { nActivated++; };
    // The pair is one activation, and the folder is open after it, not opened and closed again.
    Press(GetPoint(1)), Press(GetPoint(1));
    EXPECT_EQ(nActivated, 1);
    EXPECT_TRUE(m_list->IsExpanded(m_list->GetItemAt(1), false));

    // The first click selects the last row in view, and opens it; the second still means it.
    int nLast = 0;
    // Takes the three results that are not needed.
    int nIgnored = 0;
    m_list->GetVisibleRange(&nIgnored, &nIgnored, &nIgnored, &nLast);
    KxReportCtrlItem* pLast = m_list->GetItemAt(nLast);
    m_list->AddItem(L"child", pLast, -1, 0, KXRP_END);
    // Worked out once, before the presses: both go to the same place even if the list scrolls in
    // between. Near the top of the row, as its lower part may be out of view.
    const KxPoint point{60, m_list->GetShownRect(pLast).top + 2};
    Press(point), Press(point);
    EXPECT_EQ(nActivated, 2);
    EXPECT_TRUE(m_list->IsOnlySelectedItem(pLast));
}

TEST_F(ReportWindow, KeysGoByWhatIsShown)
{
    const auto press = [this](const char* pModifier, uint32_t nKey)
    {
        // The modifier is really held down on the screen, while the key goes straight to the
        // window.
        TestScreen::Run(std::string("xdotool keydown ") + pModifier);
        m_window.OnKeyDown(nKey, 1, 0);
        TestScreen::Run(std::string("xdotool keyup ") + pModifier);
    };
    // Leaves 37 of the 40 rows, with 38 as the last one shown. Down from 1 therefore goes to 4,
    // and two rows are selected, not four.
    for (const int nRow : {2, 3, 39})
        m_list->HideItem(m_list->GetItemAt(nRow), true);
    m_list->SetCurSel(1, true);
    press("Shift_L", KEY_DOWN);
    EXPECT_EQ(m_list->GetSelectedCount(false), 2);
    EXPECT_TRUE(m_list->GetItemAt(4)->HasFlag(KXRI_SELECTED));
    m_window.OnKeyDown(KEY_END, 1, 0);
    EXPECT_EQ(m_list->GetSelectedIndex(true), 38);
    m_list->SetScrollPos(0, 0);   // as the wheel does
    press("Control_L", 'A');
    EXPECT_EQ(m_list->GetSelectedCount(false), 37);
    // The selection may be at the end already, but the row is out of view after the scrolling and
    // has to come back.
    m_window.OnKeyDown(KEY_END, 1, 0);
    EXPECT_TRUE(m_list->IsItemVisible(m_list->GetItemAt(38)));
    m_list->SetScrollPos(0, 0);
    m_window.OnKeyDown(' ', 1, 0);   // checks it
    EXPECT_TRUE(m_list->IsItemVisible(m_list->GetItemAt(38)));
    m_list->SetScrollPos(0, 0);
    m_list->m_hook = "menu";
    // A menu asked for by the keyboard has no point, which -1, -1 stands for.
    m_list->OnContextMenu(m_list, {-1, -1});
    EXPECT_TRUE(RunUntil([this] { return m_list->m_hook.empty(); }));

    // The menu hook has deleted row 0, so the hidden rows are now 1, 2 and 38, and none of them
    // lies between 4 and 7.
    m_list->SetSingleSelection(true);
    m_list->SetCurSel(4, true);
    // With single selection Shift adds nothing: the one selected row just moves on, from 4 to 7.
    for (int n = 0; n < 3; n++)
        press("Shift_L", KEY_DOWN);
    EXPECT_EQ(m_list->GetSelectedIndex(true), 7);
    // While a text is typed, a space is a letter of it and no click on the check box.
    m_window.OnChar('s', 1, 0);
    m_window.OnKeyDown(' ', 1, 0);
    EXPECT_EQ(m_list->GetItemAt(m_list->GetSelectedIndex(true))->GetCheckBits(), 0);
}

TEST_F(ReportWindow, TheFindBarIsWorkedByKeys)
{
    m_list->ShowFindBar(true);
    // The typing alone already finds Waltz 5, and Return goes on to the next match.
    TypeAndPress(L"waltz", KEY_RETURN);
    EXPECT_EQ(m_list->GetSelectedItemText(0), L"Waltz 15");
    m_window.OnKeyDown(KEY_F3, 1, 0);
    EXPECT_EQ(m_list->GetSelectedItemText(0), L"Waltz 25");
    EXPECT_TRUE(GetFocusWindow()->GetWantsSpecialKey(KEY_RETURN));   // else it would close a dialog
    m_window.OnKeyDown(KEY_ESCAPE, 1, 0);
    EXPECT_FALSE(m_list->IsFindBarShown());
    EXPECT_TRUE(m_list->IsFocused());
    // The bar is closed, but its text still counts for F3.
    m_window.OnKeyDown(KEY_F3, 1, 0);
    EXPECT_EQ(m_list->GetSelectedItemText(0), L"Waltz 35");
}

TEST_F(ReportWindow, ATouchOfTheScrollBarsThumbDoesNotScroll)
{
    // On a bar at most 300 high each pixel stands for more than 66 of these rows. A position
    // worked out anew from the pointer would jump, so a press without a move has to leave it
    // alone.
    m_list->SetItemCount(20000);
    for (const int nPosition : {5000, 0, 900})
    {
        m_list->SetScrollPos(0, nPosition);
        Press({392, 50});
        EXPECT_EQ(m_list->KxReportCtrlLayout::GetScrollPos(), (KxPoint{0, nPosition}));
    }
}

TEST_F(ReportWindow, ALassoSelectsTheRowsItTouches)
{
    m_list->m_bLeftButtonLasso = true;
    const auto drag = [this](int nRow, const char* pMore)
    {
        const KxRect row = m_list->GetShownRect(m_list->GetItemAt(nRow));
        // At 190 in the list and 5 below the top of the row. The number of the row is added to x,
        // so that the pointer also moves sideways between two rows.
        TestScreen::Run("xdotool mousemove " + std::to_string(290 + nRow) + ' ' + std::to_string(105 + row.top) +
                        pMore);
    };
    const auto hasSelected = [this](int nCount)
    { return RunUntil([&] { return m_list->GetSelectedCount(false) == nCount; }); };
    // Each step waits for its effect before the next, since the pointer's events come through the
    // queue.
    drag(1, " mousedown 1");
    EXPECT_TRUE(RunUntil([this] { return m_list->GetSelectedIndex(true) == 1; }));
    drag(3, "");
    EXPECT_TRUE(RunUntil([this] { return m_list->IsLassoActive(); }));
    EXPECT_TRUE(hasSelected(3));
    // Going back lets row 3 go again: the selection is what the lasso touches now, not what it has
    // touched.
    drag(2, "");
    EXPECT_TRUE(hasSelected(2));
    TestScreen::Run("xdotool mouseup 1");
    EXPECT_TRUE(RunUntil([this] { return !m_list->IsLassoActive(); }));
    EXPECT_TRUE(hasSelected(2));
}

TEST_F(ReportWindow, OnlyTheRowBelowThePointerIsHot)
{
    // On the screen, where a row that nobody paints again would stay as it was.
    const auto isAloneAt = [this](int nPointer)
    {
        const KxRect list = m_list->GetWindowRect();
        const std::unique_ptr<IKxImage> pScreen(KxImageApp::CreateImage());
        // A strip one pixel wide down the whole list, at the x where the pointer is put below.
        pScreen->GrabScreen(KxRect::At({list.left + 190, list.top}, {1, list.GetHeight()}), 0, 0, 255, 0, 0, 0);
        for (KxReportCtrlItem* p = m_list->GetFirstVisibleItem(); p; p = m_list->GetNextVisibleItem(p))
        {
            const KxRect row = m_list->GetShownRect(p).GetIntersection(m_list->GetViewRect(false));
            // A row that is not hot is white at this place, so any other colour counts as hot.
            const bool bHot = pScreen->GetPixel(0, (row.top + row.bottom) / 2) != 0xFFFFFFFF;
            // Fails both for a hot row away from the pointer and for one below it that is not hot.
            if (bHot != row.Contains({190, nPointer - list.top}))
                return false;
        }
        return true;
    };
    m_list->SetScrollPos(0, 100);   // the first row is selected
    TestScreen::Run("xdotool mousemove 290 250");
    EXPECT_TRUE(RunUntil([&] { return isAloneAt(250); }));
    TestScreen::Run("xdotool mousemove 290 150");
    m_window.InvalidateRect(false, nullptr, true);   // before the list hears of the move, as when it scrolls
    // Not waited for: the painting itself has to find out where the pointer is, as no event has
    // told the list yet.
    EXPECT_TRUE(isAloneAt(150));
    TestScreen::Run("xdotool mousemove 290 300");
    EXPECT_TRUE(RunUntil([&] { return isAloneAt(300); }));
}
