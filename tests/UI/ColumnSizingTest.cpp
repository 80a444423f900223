/*
 * Checks how a report list divides its width among columns and how dragging a header reorders
 * them. MeasuredList replaces text measurement with widths packed into each row's data, so the
 * results do not depend on fonts. Fill rebuilds columns and rows from a table of widths, and Size
 * runs one sizing mode and returns the widths that came out.
 */
#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/report/KxListReportCtrl.h"
#include "tests/UI/Desktop.h"

#include <array>
#include <gmock/gmock.h>

using testing::ElementsAre;

namespace
{
// Its cells are as wide as their row says, in 16 bits for each column.
class MeasuredList : public KxListReportCtrl
{
public:
    int MeasureCell(int nColumn, KxReportCtrlItem* pItem, IKxFont* /*pFont*/) override
    {
        // A row of {100, 200, 60} is stored as 100 | 200 << 16 | 60 << 32, and column 1 gets 200
        // back. 64 bits have room for four columns of up to 65535.
        return int(pItem->m_nData >> 16 * nColumn & 0xFFFF);
    }
    bool IsColumnWidthLocked(int nColumn) override { return nColumn == m_nLocked; }

    int GetAutoSizeMode() override { return m_nAutoSize; }

    // No column has the number -1, so none is locked until a test names one.
    int m_nLocked = -1;
    int m_nAutoSize = -1;
};

class ColumnSizing : public Desktop
{
protected:
    void SetUp() override
    {
        m_window.CreateEx(0, L"ColumnSizingTest", L"Columns", STYLE_POPUP, {100, 100, 700, 400}, {});
        m_list = new MeasuredList;
        m_list->Create(&m_window, {0, 0, 600, 300});
        m_window.AddControl(m_list, true);
    }

    void Fill(std::initializer_list<std::initializer_list<uint64_t>> rows)
    {
        m_list->DeleteAllItems();
        m_list->DeleteAllColumns();
        // The first row sets the number of columns, so there must be at least one row.
        for (size_t n = 0; n < rows.begin()->size(); n++)
            m_list->AddColumn(L"", KxReportCtrlHeader::ALIGN_LEFT, -1);
        for (const auto& row : rows)
        {
            uint64_t nData = 0;
            for (size_t n = 0; n < row.size(); n++)
                nData |= row.begin()[n] << 16 * n;
            m_list->AddItem(L"row", nullptr, -1, nData, KXRP_END);
        }
    }
    std::vector<int> Size(int nMode, int nWidth)
    {
        EXPECT_TRUE(m_list->SizeColumns(0, -1, nMode, nWidth));
        std::vector<int> widths;
        for (int n = 0; n < m_list->GetColumnCount(); n++)
            widths.push_back(m_list->GetColumnWidth(n));
        return widths;
    }

    KxControlsWnd m_window;
    KxTypedWndPtr<MeasuredList> m_list;
};
}   // namespace

TEST_F(ColumnSizing, AFewLongTextsDoNotWidenAColumn)
{
    // Eight cells of 100 outvote the single one of 500.
    Fill({{100}, {100}, {100}, {100}, {100}, {100}, {100}, {100}, {500}});
    EXPECT_THAT(Size(KXCS_CONTENT, -1), ElementsAre(100));
    Fill({{100}, {100}, {100}, {100}, {100}, {100}, {100}, {100}, {115}});   // not much longer
    EXPECT_THAT(Size(KXCS_CONTENT, -1), ElementsAre(115));
    Fill({{70}, {20}, {20}, {20}, {20}, {20}, {20}, {20}, {20}});   // not wide at all
    EXPECT_THAT(Size(KXCS_CONTENT, -1), ElementsAre(70));
}

TEST_F(ColumnSizing, ColumnsFitAWidth)
{
    Fill({{100, 200, 60}});
    // The columns add up to 400, one less than asked. The 40 beyond their 360 give 13 to each and
    // 14 to the last.
    EXPECT_THAT(Size(KXCS_FILL, 401), ElementsAre(113, 213, 74));   // the last takes what the division leaves
    EXPECT_THAT(Size(KXCS_SHRINK, 401), ElementsAre(100, 200, 60));
    // 180 is half of 360, so each column is halved.
    EXPECT_THAT(Size(KXCS_SHRINK, 181), ElementsAre(50, 100, 30));
    EXPECT_THAT(Size(KXCS_EQUAL, 200), ElementsAre(66, 66, 68));
    m_list->m_nLocked = 1;
    // The locked column keeps its 200, and the other two share the 40, 20 each.
    EXPECT_THAT(Size(KXCS_FILL, 401), ElementsAre(120, 200, 80));
    // 280 less the locked 200 leaves 80 for 160, so the other two are halved.
    EXPECT_THAT(Size(KXCS_SHRINK, 281), ElementsAre(50, 200, 30));
}

TEST_F(ColumnSizing, AColumnLandsWhereItIsDropped)
{
    static const struct
    {
        int nFrom;
        int nTo;
        // Read with columns 100 wide: a drop at 120 lies before the middle of column 1 and changes
        // nothing, at 180 it lies beyond and column 0 moves behind it. 220 is still before the
        // middle of column 2, which gives the same order.
        std::array<int, 4> order;
    } DROPS[] = {
        {50, 80, {0, 1, 2, 3}},   // on itself
        {350, 310, {0, 1, 2, 3}}, {50, 120, {0, 1, 2, 3}},  {50, 180, {1, 0, 2, 3}},  {50, 220, {1, 0, 2, 3}},
        {50, 580, {1, 2, 3, 0}},  {350, 280, {0, 1, 2, 3}}, {350, 220, {0, 1, 3, 2}}, {350, 20, {3, 0, 1, 2}},
    };
    for (const auto& drop : DROPS)
    {
        Fill({{100, 100, 100, 100}});
        // The events go to the window, which has to pass them on to the list. The list sits at its
        // origin, so the coordinates are the same for both.
        m_window.OnLButtonDown({drop.nFrom, 10});
        m_window.OnMouseMove({drop.nFrom + 30, 10});
        m_window.OnMouseMove({drop.nTo, 10});
        m_window.OnLButtonUp({drop.nTo, 10});
        KxNumberArray<int> order;
        m_list->GetColumnOrder(order);
        EXPECT_THAT(std::vector<int>(order.begin(), order.end()), testing::ElementsAreArray(drop.order))
            << drop.nFrom << " to " << drop.nTo;
    }
}

TEST_F(ColumnSizing, ColumnsFollowTheSizeOfTheList)
{
    Fill({{100, 200}});
    m_list->m_nAutoSize = KXCS_FILL;
    for (const int nWidth : {500, 300})
    {
        m_list->SetWindowPos({0, 0, nWidth, 300}, 0, {});
        // The last column must end one short of the usable width, both after 500 and after 300.
        EXPECT_EQ(m_list->GetColumnRect(1).right, m_list->GetUsableWidth(true) - 1);
    }
    m_list->m_nAutoSize = -1;
    m_list->m_bHeaderVisible = false;
    Fill({{100}});
    const int nWidth = m_list->GetColumnWidth(0);
    m_list->SetWindowPos({0, 0, 500, 300}, 0, {});
    // With the header hidden, a single column follows the list even without a sizing mode: from
    // 300 to 500 it gains 200.
    EXPECT_EQ(m_list->GetColumnWidth(0), nWidth + 200);
}
