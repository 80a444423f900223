/*
 * Tests the layout and scrolling of a report without creating a window. Sheet supplies the client
 * area, a header 20 high and the bars, while Row derives its height and its place among tiles from
 * m_nData, so a test picks a row's shape by a number. GetViewRect(true) brings the layout up to
 * date, and Sheet keeps the bar positions it was given last for the tests to compare. Random trees
 * are checked against a plain scan of all rows, and the other tests use small sheets whose
 * coordinates can be worked out by hand.
 */
#include "KxCoreLib/UI/report/KxReportCtrlLayout.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/report/KxTreeReportCtrlItem.h"

#include <gtest/gtest.h>
#include <random>
#include <vector>

namespace
{

// With 13 as data a row is plain: 13 % 11 is 2 and 13 % 7 is 6, so both answers are false, and 13
// % 13 makes it 10 high. With 0 it is also 10 high but has its own row.
class Row : public KxTreeReportCtrlItem
{
public:
    using KxTreeReportCtrlItem::KxTreeReportCtrlItem;

    bool SharesRow() override { return m_nData % 11 == 3; }
    bool HasOwnRow() override { return m_nData % 7 == 0; }
    int GetHeight() override { return HasFlag(KXRI_HIDDEN) ? 0 : 10 + int(m_nData % 13); }
};

// A layout of a given size, with a header and two bars that behave as bars do.
class Sheet : public KxReportCtrlLayout
{
public:
    explicit Sheet(KxSize size, int nBarWidth = 16) : m_nBarWidth(nBarWidth)
    {
        m_rcClient = KxRect::At({}, size);
        SetAutoExpand(false);
    }

    KxReportCtrlItem* CreateItem(KxReportCtrlItem*) override { return new Row(this); }
    bool AdjustReportRect(CLayoutHelper& layout) override
    {
        layout.TakeFromTop(20, -1, 0);
        return true;
    }
    bool GetScrollbarThickness(int* pWidth, int* pHeight) override
    {
        *pWidth = *pHeight = m_nBarWidth;
        return true;
    }
    // Content that fits exactly needs no bar. The view is passed in, as one bar takes room from it
    // and can make the other necessary.
    bool IsVScrollbarNeeded(const KxRect& view) override { return m_nContentHeight > view.GetHeight(); }
    bool IsHScrollbarNeeded(const KxRect& view) override { return m_nContentWidth > view.GetWidth(); }
    bool PlaceScrollbars(const KxRect& vertical, const KxRect& horizontal, const KxRect& stump) override
    {
        m_vertical = vertical;
        m_horizontal = horizontal;
        m_stump = stump;
        return true;
    }

    int m_nBarWidth;
    KxRect m_vertical;
    KxRect m_horizontal;
    KxRect m_stump;
};

// The slow but obvious answer that FindVisible is measured against. Rows are compared in content
// coordinates, and touching an edge is not enough: with the view at 100 to 280, a row ending at
// 100 or beginning at 280 is out.
std::vector<KxReportCtrlItem*> FindVisibleByLookingAtAll(Sheet& sheet)
{
    std::vector<KxReportCtrlItem*> items;
    const int nTop = sheet.GetScrollPosY();
    const int nBottom = nTop + sheet.GetViewRect(true).GetHeight();
    // Rows that are not shown must have an empty rectangle, or they would be counted here.
    for (KxReportCtrlItem* p = sheet.GetNextItem(nullptr, false); p; p = sheet.GetNextItem(p, false))
        if (!p->m_rcItem.IsEmpty() && p->m_rcItem.bottom > nTop && p->m_rcItem.top < nBottom)
            items.push_back(p);
    return items;
}

std::vector<KxReportCtrlItem*> FindVisible(Sheet& sheet)
{
    std::vector<KxReportCtrlItem*> items;
    for (KxReportCtrlItem* p = nullptr; (p = sheet.GetNextVisibleItem(p));)
        items.push_back(p);
    return items;
}

// Random trees, some rows with several tiles, some hidden, scrolled anywhere.
void CheckRandomSheet(unsigned nSeed)
{
    // The standard fixes the output of mt19937, and plain remainders are used instead of
    // distributions, which differ between libraries; so a seed that fails gives the same numbers
    // everywhere.
    std::mt19937 random(nSeed);
    Sheet sheet({300, 200});
    sheet.SetItemsPerRow(int(nSeed % 4));
    for (uint64_t n = 0; n < 200; n++)
    {
        KxReportCtrlItem* pParent = sheet.GetRootItem();
        // Goes one level deeper with a chance of one in three, so rows end up at all sorts of
        // depths.
        while (pParent->GetChildCount() > 0 && random() % 3 == 0)
            pParent = pParent->GetChild(int(random() % unsigned(pParent->GetChildCount())));
        KxReportCtrlItem* pItem = sheet.AddItem(pParent, L"", -1, n, KXRP_END);
        if (random() % 10 == 0)
            pItem->m_nFlags |= KXRI_HIDDEN;
        if (random() % 2 == 0)
            pItem->m_nFlags |= KXRI_EXPANDED;
    }
    for (int n = 0; n < 30; n++)
    {
        // Often beyond the end, where the position is cut back; the message below therefore prints
        // the one in effect.
        sheet.SetScrollPos(0, int(random() % 4000));
        const auto visible = FindVisible(sheet);
        ASSERT_EQ(visible, FindVisibleByLookingAtAll(sheet)) << "seed " << nSeed << " at " << sheet.GetScrollPosY();
        const KxRect view = sheet.GetViewRect(true);
        for (KxReportCtrlItem* pItem : visible)
        {
            // Only the part in view can be hit. A row shown from 5 to 27 lies partly under the
            // header, which ends at 20, so the point is taken at 23 and not at 16.
            const KxRect rect = sheet.GetShownRect(pItem).GetIntersection(view);
            ASSERT_EQ(sheet.ItemFromPoint({(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2}), pItem);
        }
    }
    for (int n = 0; n < sheet.GetItemCount(); n++)
        ASSERT_EQ(sheet.GetItemIndex(sheet.GetItemAt(n)), n);
}

}   // namespace

TEST(ReportLayout, ShowsAndHitsTheRightRowsWhereverItIsScrolled)
{
    // An ASSERT leaves only the function that it is in, so the loop has to look for the failure
    // itself.
    for (unsigned nSeed = 0; nSeed < 40 && !testing::Test::HasFatalFailure(); nSeed++)
        CheckRandomSheet(nSeed);
}

TEST(ReportLayout, GivesUpBarsThatNobodyNeeds)
{
    Sheet sheet({300, 200});
    sheet.m_bBorder = true;
    sheet.AddItem(nullptr, L"", -1, 0, KXRP_END);
    // The border takes 1 on each side and the header 20 more at the top. The single row, 10 high,
    // fits, so no bar takes its 16.
    EXPECT_EQ(sheet.GetViewRect(true), (KxRect{1, 21, 299, 199}));
    EXPECT_TRUE(sheet.m_vertical.IsEmpty() && sheet.m_horizontal.IsEmpty() && sheet.m_stump.IsEmpty());

    for (int n = 0; n < 50; n++)
        sheet.AddItem(nullptr, L"", -1, 0, KXRP_END);
    // 51 rows of 10 make 510, more than the 178 of the view, so the right edge moves from 299 to
    // 283.
    EXPECT_EQ(sheet.GetViewRect(true), (KxRect{1, 21, 283, 199}));
    EXPECT_EQ(sheet.m_vertical, (KxRect{283, 21, 299, 199}));
    EXPECT_TRUE(sheet.m_horizontal.IsEmpty());

    sheet.SetItemText(sheet.GetFirstItem(), 0, L"a text that is much too long for so small a view, and then some more");
    // The long text adds the lower bar: 199 - 16 is 183, and the stump fills the corner between
    // both bars.
    EXPECT_EQ(sheet.GetViewRect(true), (KxRect{1, 21, 283, 183}));
    EXPECT_EQ(sheet.m_horizontal, (KxRect{1, 183, 283, 199}));
    EXPECT_EQ(sheet.m_stump, (KxRect{283, 183, 299, 199}));
}

TEST(ReportLayout, RowsThatBeginBeyondTheViewAreReachedByScrolling)
{
    Sheet sheet({100, 400});
    KxReportCtrlItem* pRow = nullptr;
    for (int n = 0; n < 20; n++)
    {
        // Each row becomes the child of the one before, so the indent alone outgrows a view 100
        // wide.
        pRow = sheet.AddItem(pRow, L"folder", -1, 0, KXRP_END);
        sheet.ExpandItem(pRow->m_pParent, 1, false);
    }
    // Called for its layout, which places the bars; the result is not needed.
    sheet.GetViewRect(true);
    EXPECT_FALSE(sheet.m_horizontal.IsEmpty());
    EXPECT_TRUE(sheet.EnsureVisible(pRow, false, KXRM_MINIMAL, true));
    const KxRect shown = sheet.GetShownRect(pRow);
    EXPECT_EQ(sheet.ItemFromPoint({shown.left + 1, shown.top + 1}), pRow);
    // All rows go on to the end of the widest, also those whose text is out of view.
    EXPECT_EQ(sheet.GetShownRect(sheet.GetFirstItem()).right, shown.right);
}

TEST(ReportLayout, IsAsHighAsTheLastRowThatIsShown)
{
    Sheet sheet({300, 200});
    sheet.AddItem(nullptr, L"", -1, 13, KXRP_END);
    KxReportCtrlItem* pGroup = sheet.AddItem(nullptr, L"", -1, 13, KXRP_END);
    sheet.AddItem(pGroup, L"", -1, 13, KXRP_END);
    sheet.ExpandItem(pGroup, 1, false);
    // Three rows of 10, without the header. Hiding the group takes its child away as well, which
    // leaves 10.
    EXPECT_EQ(sheet.GetIdealSize(false).cy, 30);
    sheet.HideItem(pGroup, true);
    EXPECT_EQ(sheet.GetIdealSize(false).cy, 10);
}

TEST(ReportLayout, TilesFillTheirRow)
{
    Sheet sheet({300, 200}, 0);
    sheet.SetItemsPerRow(3);
    // Begins at 1, because 0 would make HasOwnRow true. The tiles are 100 wide, three in the first
    // row, and the fifth is second in the next, so it begins at 100.
    for (uint64_t n = 1; n <= 5; n++)
        sheet.AddItem(nullptr, L"", -1, n, KXRP_END);
    EXPECT_EQ(sheet.GetContentRect(sheet.GetItemAt(2)).right, 300);
    EXPECT_EQ(sheet.GetItemAt(2)->m_nRow, 0);
    EXPECT_EQ(sheet.GetItemAt(3)->m_nRow, 1);
    EXPECT_EQ(sheet.GetItemAt(4)->m_rcItem.left, 100);
}

TEST(ReportScroll, StaysInsideTheContentAndBringsRowsIntoView)
{
    Sheet sheet({300, 120}, 0);   // a view 100 high
    for (int n = 0; n < 20; n++)
        sheet.AddItem(nullptr, L"", -1, 13, KXRP_END);   // 10 high each
    EXPECT_TRUE(sheet.SetScrollPos(-1, 5000));
    EXPECT_EQ(sheet.GetScrollPosY(), 120);
    // False means that nothing moved, as the sheet is there already.
    EXPECT_FALSE(sheet.SetScrollPos(-1, 120));

    EXPECT_TRUE(sheet.EnsureVisible(sheet.GetItemAt(2), false, KXRM_MINIMAL, true));
    // The third row begins at 20, and the scrolling stops 12 above it. The view then reaches from
    // 8 to 108, so the sixth row, at 50 to 60, needs no scrolling.
    EXPECT_EQ(sheet.GetScrollPosY(), 8);
    EXPECT_FALSE(sheet.EnsureVisible(sheet.GetItemAt(5), false, KXRM_MINIMAL, true));
    EXPECT_TRUE(sheet.EnsureVisible(sheet.GetItemAt(10), false, KXRM_CENTER, true));
    // The row is at 100 to 110; its middle, 105, less half the view of 100 gives 55.
    EXPECT_EQ(sheet.GetScrollPosY(), 55);

    // Its parent is still closed, so EnsureVisible has to open it before it can scroll there.
    KxReportCtrlItem* pChild = sheet.AddItem(sheet.GetItemAt(19), L"", -1, 13, KXRP_END);
    EXPECT_TRUE(sheet.EnsureVisible(pChild, false, KXRM_MINIMAL, true));
    EXPECT_TRUE(sheet.IsExpanded(pChild->m_pParent, true));
    EXPECT_TRUE(sheet.IsItemVisible(pChild));

    KxStringArray state;
    sheet.GetViewState(state, true);
    const int nPosition = sheet.GetScrollPosY();
    sheet.SetScrollPos(0, 0);
    sheet.SetViewState(state, true, false, true);
    EXPECT_EQ(sheet.GetScrollPosY(), nPosition);
    // An empty state puts the sheet back to the top.
    sheet.SetViewState(KxStringArray(), true, false, true);
    EXPECT_EQ(sheet.GetScrollPosY(), 0);
}

TEST(ReportScroll, PagesSnapToTheirRowAndSelectIt)
{
    Sheet sheet({300, 120}, 0);
    sheet.m_bPaged = true;
    for (int n = 0; n < 4; n++)
        sheet.AddItem(nullptr, L"", -1, 13, KXRP_END);
    sheet.SetScrollPos(-1, 170);
    // Pages are as high as the view, 100, whatever height Row gives. 170 lies between the second
    // and the third page and ends at the third, whose row is selected by the scrolling alone.
    EXPECT_EQ(sheet.GetScrollPosY(), 200);
    EXPECT_TRUE(sheet.IsOnlySelectedItem(sheet.GetItemAt(2)));
}
