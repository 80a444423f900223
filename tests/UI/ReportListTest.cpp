#include "KxCoreLib/UI/report/KxListReportCtrl.h"

#include "tests/text/PrintKxString.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace
{

class VirtualList : public KxListReportCtrl
{
public:
    void GetVirtualItemText(int nRow, int nColumn, KxString& text, KxReportCtrlItem* /*pItem*/) override
    {
        text.Format(L"%d/%d", nRow, nColumn);
    }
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
    list.InsertItem(0, L"b", -1);
    list.InsertItem(0, L"a", -1);
    list.InsertItem(100, L"d", -1);
    list.InsertItem(2, L"c", -1);
    EXPECT_THAT(GetTexts(list), ElementsAre(KxString(L"a"), KxString(L"b"), KxString(L"c"), KxString(L"d")));
    list.SetItemData(2, 5);
    list.DeleteItem(1);
    EXPECT_EQ(list.GetItemData(1), 5u);
    EXPECT_EQ(list.GetItemData(7), 0u);

    list.SetItemState(-1, KXRI_SELECTED, KXRI_SELECTED);
    list.SetItemState(0, 0, KXRI_SELECTED);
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
        names.InsertItem(0, L"name", -1);
        if (n % 3 == 0)
            names.DeleteItem(names.GetRowCount() - 1);
    }
    EXPECT_EQ(names.GetRowCount(), 666);
}
