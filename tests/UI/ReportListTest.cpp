/*
 * Checks the rows of KxListReportCtrl with no window created: how they are numbered, selected,
 * edited and searched, above all virtual rows, whose texts are asked for by row and column. The
 * main check plays the same random steps on two Sheets, builds the missing rows of one after each
 * step, and wants both to show the same. Sheet also counts its CreateItem calls, so that scrolling
 * and searching a million rows can be held to a few dozen.
 */
#include "KxCoreLib/UI/report/KxListReportCtrl.h"

#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/system/KxTools.h"
#include "tests/TemporaryHome.h"
#include "tests/text/PrintKxString.h"

#include <gmock/gmock.h>
#include <random>
#include <utility>
#include <vector>

using testing::ElementsAre;

namespace
{

// A text tells its own place, "7/1" for row 7 and column 1, so a test can work out what to expect.
class VirtualList : public KxListReportCtrl
{
public:
    void GetVirtualItemText(int nRow, int nColumn, KxString& text, KxReportCtrlItem* /*pItem*/) override
    {
        text.Format(L"%d/%d", nRow, nColumn);
    }
};

// Shows some rows without a window.
class Sheet : public VirtualList
{
public:
    // Stands in for the client area of a window; it gives a view 200 high for rows to be visible
    // in.
    Sheet() { m_rcClient = {0, 0, 300, 200}; }
    KxWnd* GetWindow() override { return nullptr; }
    KxReportCtrlItem* CreateItem(KxReportCtrlItem* pParent) override
    {
        m_nMade++;
        return VirtualList::CreateItem(pParent);
    }
    // Asking the root for its children builds those still missing; the array itself is not needed.
    void MakeAllRows() { GetRootItem()->GetChildArray(false, 0); }

    // The rows in view and where they lie, the selected ones, and the last.
    std::vector<std::pair<int, int>> Look()
    {
        // Pairs of three kinds: row and top, selected row and -1, last row and total height. The
        // last pair is there even for an empty list.
        std::vector<std::pair<int, int>> found;
        for (KxReportCtrlItem* p = nullptr; (p = GetNextVisibleItem(p));)
            found.emplace_back(GetItemIndex(p), GetShownRect(p).top);
        for (KxReportCtrlItem* p = nullptr; (p = GetNextSelectedItem(p, true));)
            found.emplace_back(GetItemIndex(p), -1);
        found.emplace_back(GetItemIndex(GetLastItem(true)), GetIdealSize(true).cy);
        return found;
    }

    int m_nMade = 0;
};

KxStringArray GetTexts(KxListReportCtrl& list)
{
    KxStringArray texts;
    for (int n = 0; n < list.GetRowCount(); n++)
        texts.Add(list.GetItemTextAt(n, 0));
    return texts;
}

}   // namespace

TEST(ReportList, RowsAreInsertedAndFoundByNumber)
{
    KxListReportCtrl list;
    list.InsertItem(0, L"b");
    list.InsertItem(0, L"a");
    // A number past the end appends: "a b" becomes "a b d", and then "c" goes in at 2.
    list.InsertItem(100, L"d");
    list.InsertItem(2, L"c");
    EXPECT_THAT(GetTexts(list), ElementsAre(KxString(L"a"), KxString(L"b"), KxString(L"c"), KxString(L"d")));
    list.SetItemData(2, 5);
    list.DeleteItem(1);
    EXPECT_EQ(list.GetItemData(1), 5u);
    EXPECT_EQ(list.GetItemData(7), 0u);

    // Row -1 means all rows. The third argument is the mask, so 0 with KXRI_SELECTED takes row 0
    // out again.
    list.SetItemState(-1, KXRI_SELECTED, KXRI_SELECTED);
    list.SetItemState(0, 0, KXRI_SELECTED);
    // The position runs one row ahead, so it is null as soon as the last selected row is returned.
    KxReportCtrlItem* pPosition = list.GetFirstSelectedItem();
    EXPECT_EQ(list.GetNextSelectedRow(pPosition), 1);
    EXPECT_EQ(list.GetNextSelectedRow(pPosition), 2);
    EXPECT_EQ(pPosition, nullptr);
}

// Memory of rows that go is used again: the sanitizer watches.
TEST(ReportList, VirtualRowsFollowTheirCount)
{
    VirtualList list;
    for (const int nCount : {1000, 990, 10, 2000, 0, 3})
    {
        list.SetItemCount(nCount);
        ASSERT_EQ(list.GetRowCount(), nCount);
        if (nCount == 1000)
            list.SetItemState(3, KXRI_SELECTED, KXRI_SELECTED);
        // Row 3 stays selected through 990, 10 and 2000, and loses it when the count falls to 0.
        EXPECT_EQ(list.GetSelectedIndex(true), nCount > 3 ? 3 : -1) << nCount;   // 3 is the last, after all were gone
        EXPECT_EQ(list.GetItemTextAt(nCount, 1), L"");
        if (nCount == 0)
            continue;
        KxString last;
        last.Format(L"%d/1", nCount - 1);
        EXPECT_EQ(list.GetItemTextAt(nCount - 1, 1), last);
    }
    KxListReportCtrl names;
    for (int n = 0; n < 1000; n++)
    {
        names.InsertItem(0, L"name");
        // True for 334 of the 1000 values of n, which leaves 666 rows.
        if (n % 3 == 0)
            names.DeleteItem(names.GetRowCount() - 1);
    }
    EXPECT_EQ(names.GetRowCount(), 666);
}

// Rows that nobody looked at are not there; nobody can tell.
TEST(ReportList, VirtualRowsAreMadeWhenTheyAreNeeded)
{
    // A fixed seed, so a step that fails comes again in the next run.
    std::mt19937 random(1);
    Sheet sheet;
    Sheet complete;
    for (int nStep = 0; nStep < 1000; nStep++)
    {
        const int nRow = int(random() % 3000);
        const int nAction = int(random() % 100);
        for (Sheet* pSheet : {&sheet, &complete})
        {
            if (nAction < 10)
                pSheet->SetItemCount(nRow);
            else if (nAction < 60)
                pSheet->SetScrollPos(0, nRow * 20);
            else if (nAction < 90)
                pSheet->SetItemState(nRow, nAction % 3 == 0 ? 0 : int(KXRI_SELECTED), KXRI_SELECTED);
            else if (nAction < 92)
                pSheet->SetItemCount(0);
            else if (nAction == 92)
                pSheet->DeleteItem(nRow);
            else if (nAction == 93 && pSheet->GetRowCount() > 0)
                pSheet->InsertItem(nRow, L"");
        }
        complete.MakeAllRows();
        ASSERT_EQ(sheet.Look(), complete.Look()) << "step " << nStep;
        // The sheets have different items, so what can be compared is whether there is one.
        ASSERT_EQ(sheet.ItemFromPoint({50, 100}) == nullptr, complete.ItemFromPoint({50, 100}) == nullptr);
    }
    sheet.SetItemCount(0);
    sheet.m_nMade = 0;
    sheet.SetItemCount(1000000);
    EXPECT_EQ(sheet.GetItemTextAt(999999, 0), L"999999/0");
    sheet.SetScrollPos(0, 5000000);
    sheet.Look();
    EXPECT_LT(sheet.m_nMade, 30);
}

// Typing, the find bar and a lasso ask for texts and places, not for rows.
TEST(ReportList, SearchingMakesNoVirtualRows)
{
    const TemporaryHome home;
    ASSERT_TRUE(KxTools::GetTools(true));
    {
        // The block ends the sheet before UnloadAll is called.
        Sheet sheet;
        sheet.SetItemCount(1000000);
        EXPECT_EQ(sheet.FindNextMatch(L"no such row", nullptr), nullptr);
        EXPECT_EQ(sheet.GetItemIndex(sheet.FindNextMatch(L"77777/", sheet.GetItemAt(5))), 77777);
        // The match has to begin the text, or 77786 would come first; so the search goes round the
        // end to row 6.
        EXPECT_EQ(sheet.GetItemIndex(sheet.FindNextMatch(L"6/", sheet.GetItemAt(77777))), 6);
        sheet.SetFindText(L"9999/");
        sheet.Find(KxFindDirection::Previous);
        // Find matches inside a text too: "999999/0" contains "9999/".
        EXPECT_EQ(sheet.GetSelectedIndex(true), 999999);
        sheet.SelectItemsInRect({10, 5000000}, {200, 5000100}, false, KXRS_SELECT);
        EXPECT_GE(sheet.GetSelectedCount(false), 5);
        EXPECT_LT(sheet.m_nMade, 60);
    }
    KxLibraryLoader::GetInstance().UnloadAll(true);
}

TEST(ReportList, AnEditedCellOfAVirtualRowLeavesTheOthersAlone)
{
    VirtualList list;
    list.SetItemCount(3);
    list.ApplyEditValue(KxReportCtrlData::MakeItemList(list.GetItemAt(1)), 0, L"new");
    EXPECT_EQ(list.GetItemTextAt(1, 0), L"new");
    EXPECT_EQ(list.GetItemTextAt(1, 1), L"1/1");
}
