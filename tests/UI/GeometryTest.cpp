/*
 * Checks the rectangle, line and layout helpers against fixed integer results. The table-driven
 * tests copy each case into fresh locals, because the helpers write their results back through the
 * arguments. The layout tests keep one CLayoutHelper through several calls, and what one call
 * takes is missing for the next, so their lines depend on their order. Right and bottom edges lie
 * one past the area.
 */
#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxRectGeometry.h"

#include <gtest/gtest.h>

// GoogleTest finds this overload by argument lookup, so a failed comparison shows the four edges
// in the order used by the tables here.
static void PrintTo(const KxRect& rect, std::ostream* pStream)
{
    *pStream << rect.left << ',' << rect.top << ',' << rect.right << ',' << rect.bottom;
}

TEST(Geometry, FitsContentIntoAnArea)
{
    // Content of 200x100 shrinks by half to 100x50 and is centred at y = 25. Without bEnlarge
    // 20x10 keeps its size, and the half in (101 - 20) / 2 = 40.5 goes up to 41. The trim anchors
    // fill the area and cut the content instead: 301 rows lose 101 at each end, which leaves 101
    // to 200.
    static const struct
    {
        KxSize area, content;
        int nAnchor;
        bool bEnlarge;
        KxRect place, contentAfter;
    } CASES[] = {
        {{100, 100}, {200, 100}, ANCHOR_CENTER, false, {0, 25, 100, 75}, {0, 0, 200, 100}},
        {{100, 100}, {200, 100}, ANCHOR_BOTTOM, false, {0, 50, 100, 100}, {0, 0, 200, 100}},
        {{100, 100}, {20, 10}, ANCHOR_CENTER, false, {40, 45, 60, 55}, {0, 0, 20, 10}},
        {{100, 100}, {20, 10}, ANCHOR_BOTTOM_RIGHT, true, {0, 50, 100, 100}, {0, 0, 20, 10}},
        {{101, 100}, {20, 10}, ANCHOR_TOP, false, {41, 0, 61, 10}, {0, 0, 20, 10}},
        {{100, 100}, {0, 10}, ANCHOR_TRIM_LEFT, true, {0, 0, 100, 100}, {0, 0, 0, 10}},
        {{100, 100}, {200, 100}, ANCHOR_TRIM_RIGHT, true, {0, 0, 100, 100}, {100, 0, 200, 100}},
        {{100, 100}, {100, 300}, ANCHOR_TRIM_TOP, true, {0, 0, 100, 100}, {0, 0, 100, 100}},
        {{100, 100}, {100, 301}, ANCHOR_TRIM_CENTER, true, {0, 0, 100, 100}, {0, 101, 100, 200}},
    };
    for (const auto& testCase : CASES)
    {
        KxRect area = KxRect::At({}, testCase.area);
        KxRect content = KxRect::At({}, testCase.content);
        FitRectInRect(area, content, testCase.nAnchor, testCase.bEnlarge);
        EXPECT_EQ(area, testCase.place) << testCase.nAnchor;
        EXPECT_EQ(content, testCase.contentAfter) << testCase.nAnchor;
    }
}

TEST(Geometry, KeepsRectanglesInsideAndWithinLimits)
{
    // With bInside the rectangle is shifted, never resized: {80, 80, 130, 120} moves by -30 and
    // -20. If it sticks out on both sides, the left edge wins, but one that starts inside at 10
    // and is 190 wide ends at 100 and so starts at -90. Without bInside, touching the bound is
    // enough.
    const KxRect bound{0, 0, 100, 100};
    static const struct
    {
        KxRect rect;
        bool bInside;
        KxRect result;
    } CASES[] = {
        {{10, -10, 60, 40}, true, {10, 0, 60, 50}},      {{80, 80, 130, 120}, true, {50, 60, 100, 100}},
        {{10, 10, 20, 20}, true, {10, 10, 20, 20}},      {{-10, 10, 200, 20}, true, {0, 10, 210, 20}},
        {{10, 10, 200, 20}, true, {-90, 10, 100, 20}},   {{90, 10, 130, 20}, false, {90, 10, 130, 20}},
        {{120, 10, 130, 20}, false, {100, 10, 110, 20}},
    };
    for (const auto& testCase : CASES)
    {
        KxRect rect = testCase.rect;
        EXPECT_EQ(MoveRectInsideRect(rect, bound, testCase.bInside), testCase.rect != testCase.result);
        EXPECT_EQ(rect, testCase.result);
    }

    KxRect rect{5, 5, 5, 5};
    // A maximum of -1 sets no limit, and the missing size is added at the right and bottom.
    EXPECT_TRUE(ClampRectSize(rect, {1, 1}, {-1, -1}));
    EXPECT_EQ(rect, (KxRect{5, 5, 6, 6}));
    EXPECT_FALSE(ClampRectSize(rect, {1, 1}, {10, 10}));
}

TEST(Geometry, ReadsRectanglesBack)
{
    KxRect rect;
    EXPECT_TRUE(RectFromString(rect, RectToString({1, -2, 3, 4}, L", "), false, false, L", "));
    EXPECT_EQ(rect, (KxRect{1, -2, 3, 4}));
    // Empty fields are skipped, so 30, 40, 10 and 20 are read, and opposite edges come back in
    // ascending order.
    EXPECT_TRUE(RectFromString(rect, L",30,,40,10, 20,", true, false, L","));
    EXPECT_EQ(rect, (KxRect{10, 20, 30, 40}));
    // Too few numbers fail. The fourth argument decides whether the old value survives that or is
    // reset.
    EXPECT_FALSE(RectFromString(rect, L"1,2,3", false, false, L","));
    EXPECT_EQ(rect, (KxRect{10, 20, 30, 40}));
    EXPECT_FALSE(RectFromString(rect, L"1,2,3", false, true, L","));
    EXPECT_EQ(rect, KxRect{});
}

TEST(Geometry, ClipsLines)
{
    static const struct
    {
        KxPoint first, second, clippedFirst, clippedSecond;
        bool bOutside;
    } CASES[] = {
        {{-50, -50}, {200, 200}, {0, 0}, {99, 99}, false}, {{20, -5}, {20, 500}, {20, 0}, {20, 99}, false},
        {{-5, 30}, {50, 30}, {0, 30}, {50, 30}, false},    {{10, 10}, {20, 30}, {10, 10}, {20, 30}, false},
        {{-30, 10}, {10, -30}, {-20, 0}, {0, -20}, true},
    };
    for (const auto& testCase : CASES)
    {
        KxPoint first = testCase.first;
        KxPoint second = testCase.second;
        // Starts with the wrong answer, so a call that leaves the flag unwritten fails the test.
        bool bOutside = !testCase.bOutside;
        ClipLineToRect({0, 0, 100, 100}, first, second, &bOutside);
        EXPECT_EQ(bOutside, testCase.bOutside) << testCase.first.x;
        if (!bOutside)
        {
            EXPECT_EQ(first, testCase.clippedFirst) << testCase.first.x;
            EXPECT_EQ(second, testCase.clippedSecond) << testCase.first.x;
        }
    }
}

TEST(Geometry, MeasuresDistancesAndDirections)
{
    const KxRect rect{10, 10, 110, 60};
    KxPoint nearest;
    EXPECT_EQ(GetPointToRectDistance(rect, {7, 30}, &nearest, true), 3);
    EXPECT_EQ(nearest, (KxPoint{10, 30}));
    EXPECT_EQ(GetPointToRectDistance(rect, {12, 30}, nullptr, true), 0);
    EXPECT_EQ(GetPointToRectDistance(rect, {12, 30}, nullptr, false), 2);

    KxPoint corner;
    EXPECT_EQ(GetRectToRectDistance(rect, {113, 64, 200, 200}, &corner, &nearest), 5);
    EXPECT_EQ(corner, (KxPoint{113, 64}));
    EXPECT_EQ(nearest, (KxPoint{110, 60}));

    EXPECT_EQ(GetRectDirectionDeviation(rect, {210, 10, 310, 60}, {7, 0}), 0);
    // The target lies 200 to the right and 200 down, 45 degrees off the direction, which counts as
    // 0.5.
    EXPECT_NEAR(GetRectDirectionDeviation(rect, {210, 210, 310, 260}, {7, 0}), 0.5, 0.001);
    EXPECT_EQ(GetRectDirectionDeviation(rect, {-210, 10, -110, 60}, {7, 0}), -1);
}

TEST(LayoutHelper, TakesPiecesFromEachSide)
{
    CLayoutHelper layout(KxSize{300, 100});
    layout.SetSpacing(8);
    EXPECT_EQ(layout.TakeFromLeft(50), (KxRect{0, 0, 50, 100}));
    EXPECT_EQ(layout.TakeFromLeft(50, -1, 0), (KxRect{58, 0, 108, 100}));
    // The height of 21 is centred in 100, where 39.5 is cut to 39. The gap of 8 then leaves 272 as
    // the right edge.
    EXPECT_EQ(layout.TakeFromRight(20, 21, CLayoutHelper::OWN_SPACING, true), (KxRect{280, 39, 300, 60}));
    EXPECT_EQ(layout.TakeFromTop(30), (KxRect{108, 0, 272, 30}));
    EXPECT_EQ(layout.TakeFromBottom(20, 64, CLayoutHelper::OWN_SPACING, true), (KxRect{158, 80, 222, 100}));
    EXPECT_EQ(layout.GetUsedHeight(true), 66);
    EXPECT_EQ(layout.GetRemainingRect(), (KxRect{108, 38, 272, 72}));
    // The piece is cut to the remaining width and the layout stays as it was, since the next call
    // starts at 108 again. That one may overshoot and uses up the rest.
    EXPECT_EQ(layout.TakeFromLeft(500, -1, 0, false, false), (KxRect{108, 38, 272, 72}));
    EXPECT_EQ(layout.TakeFromLeft(500, -1, 0, false, true, true), (KxRect{108, 38, 608, 72}));
    EXPECT_TRUE(layout.GetRemainingRect().IsEmpty());
}

TEST(LayoutHelper, CentersSplitsAndIndents)
{
    CLayoutHelper layout(KxSize{200, 200});
    EXPECT_EQ(layout.GetCenteredRect(400, 200, 0, false, true), (KxRect{0, 50, 200, 150}));
    EXPECT_EQ(layout.GetCenteredRect(400, 200), (KxRect{0, 0, 200, 200}));
    EXPECT_EQ(layout.GetCenteredRect(400, 200, 0, true), (KxRect{-100, 0, 300, 200}));
    EXPECT_EQ(layout.GetCenteredRect(100, 50, 5), (KxRect{55, 80, 145, 120}));

    CLayoutHelper strip = layout.SplitTop(100, 10);
    EXPECT_EQ(layout.GetRemainingRect().top, 110);
    strip.IndentRight(100);
    // Two gaps of 10 leave 80 for three columns, so each gets 26 and the last takes the remainder,
    // 72 to 100.
    EXPECT_EQ(strip.GetColumnRect(0, 3, -1, 10), (KxRect{0, 0, 26, 100}));
    EXPECT_EQ(strip.GetColumnRect(2, 3, -1, 10), (KxRect{72, 0, 100, 100}));
    EXPECT_EQ(strip.GetColumnRect(3, 3, -1, 10), KxRect{});
    strip.BalanceHorizontalIndent();
    EXPECT_EQ(strip.GetWidthFraction(1, true), 0);

    // Each call cuts its half down: 92.5 becomes 92, then 2.5 becomes 2, which puts the left edge
    // at 94.
    layout.NarrowToWidth(15);
    layout.NarrowToWidth(10);
    EXPECT_EQ(layout.GetRemainingRect(), (KxRect{94, 110, 104, 200}));
}
