/*
 * Computes, moves, trims, clips and measures rectangles without keeping any state. FitRectInRect
 * turns an anchor into one side per axis and either places a scaled content or cuts it through
 * TrimRectToAspect. The distance functions build on each other: corners make edges, an edge yields
 * the closest point to a given one, four edges give the distance of a point, and the corners of
 * both rectangles give the distance between them. Clipping treats right and bottom as exclusive,
 * while distances use the geometric edges.
 */
#include "KxCoreLib/UI/KxRectGeometry.h"

#include "KxCoreLib/text/KxFormat.h"
#include "KxCoreLib/text/KxStringArray.h"

#include <cmath>
#include <limits>
#include <numbers>

// Stands for no limit only as a pair; a size with a single -1 is applied as a real limit on both
// axes.
static constexpr KxSize NO_LIMIT{-1, -1};

// Half away from zero; what no int can hold becomes the nearest one.
static int Round(double fValue)
{
    // Must come before the clamp, which lets NaN through, and converting NaN to int is undefined.
    if (std::isnan(fValue))
        return 0;
    // Clamped while still a double, because an int cast out of range is undefined: 3e9 becomes
    // 2147483647.
    return int(std::clamp(std::round(fValue), double(std::numeric_limits<int>::min()),
                          double(std::numeric_limits<int>::max())));
}

void ExtendRectToPoint(KxRect& rect, KxPoint point)
{
    if (point.x < rect.left)
        rect.left = point.x;
    else if (point.x > rect.right)
        rect.right = point.x;
    if (point.y < rect.top)
        rect.top = point.y;
    else if (point.y > rect.bottom)
        rect.bottom = point.y;
}

void DeflateRectByFraction(KxRect& rect, double fFraction)
{
    // Half the fraction goes to each side: a width of 100 with 0.2 loses 10 on the left and 10 on
    // the right, leaving 80.
    const double fHalf = std::clamp(fFraction, 0.0, 1.0) * 0.5;
    rect = rect.GetDeflated(Round(rect.GetWidth() * fHalf), Round(rect.GetHeight() * fHalf));
}

bool ClampRectSize(KxRect& rect, KxSize minimum, KxSize maximum)
{
    const KxRect before = rect;
    // The maximum is applied first, so the minimum wins when they conflict: width 80 with maximum
    // 50 and minimum 60 ends at 60.
    if (maximum != NO_LIMIT)
    {
        rect.right = std::min(rect.right, rect.left + maximum.cx);
        rect.bottom = std::min(rect.bottom, rect.top + maximum.cy);
    }
    if (minimum != NO_LIMIT)
    {
        rect.right = std::max(rect.right, rect.left + minimum.cx);
        rect.bottom = std::max(rect.bottom, rect.top + minimum.cy);
    }
    return rect != before;
}

// How far to move the span from nLow to nHigh on one axis.
static int GetMoveInside(int nLow, int nHigh, int nBoundLow, int nBoundHigh, bool bKeepInside)
{
    if (!bKeepInside)
    {
        // Only a span wholly outside moves, until the ends meet: 0..10 with the bound 20..50 moves
        // by 10 to 10..20.
        if (nHigh < nBoundLow)
            return nBoundLow - nHigh;
        return nLow > nBoundHigh ? nBoundHigh - nLow : 0;
    }
    // The low side is tested first, so a span too long for the bound that sticks out there lines
    // up with the low end: 5..65 in 10..50 moves by 5 to 10..70.
    if (nLow < nBoundLow)
        return nBoundLow - nLow;
    return nHigh > nBoundHigh ? nBoundHigh - nHigh : 0;
}

bool MoveRectInsideRect(KxRect& rect, const KxRect& bound, bool bKeepInside)
{
    const KxPoint offset{GetMoveInside(rect.left, rect.right, bound.left, bound.right, bKeepInside),
                         GetMoveInside(rect.top, rect.bottom, bound.top, bound.bottom, bKeepInside)};
    rect = rect.GetMoved(offset);
    return offset != KxPoint{};
}

// -1 for the anchors at the left, 0 for those in the middle, 1 for those at the right.
static int GetHorizontalSide(int nAnchor)
{
    // A trimming anchor has the same side as its plain counterpart. The default takes the centre,
    // top and bottom anchors as well as unknown values.
    switch (nAnchor)
    {
    case ANCHOR_TOP_LEFT:
    case ANCHOR_LEFT:
    case ANCHOR_BOTTOM_LEFT:
    case ANCHOR_TRIM_TOP_LEFT:
    case ANCHOR_TRIM_LEFT:
    case ANCHOR_TRIM_BOTTOM_LEFT:
        return -1;
    case ANCHOR_TOP_RIGHT:
    case ANCHOR_RIGHT:
    case ANCHOR_BOTTOM_RIGHT:
    case ANCHOR_TRIM_TOP_RIGHT:
    case ANCHOR_TRIM_RIGHT:
    case ANCHOR_TRIM_BOTTOM_RIGHT:
        return 1;
    default:
        return 0;
    }
}

// -1 for the anchors at the top, 0 for those in the middle, 1 for those at the bottom.
static int GetVerticalSide(int nAnchor)
{
    switch (nAnchor)
    {
    case ANCHOR_TOP_LEFT:
    case ANCHOR_TOP:
    case ANCHOR_TOP_RIGHT:
    case ANCHOR_TRIM_TOP_LEFT:
    case ANCHOR_TRIM_TOP:
    case ANCHOR_TRIM_TOP_RIGHT:
        return -1;
    case ANCHOR_BOTTOM_LEFT:
    case ANCHOR_BOTTOM:
    case ANCHOR_BOTTOM_RIGHT:
    case ANCHOR_TRIM_BOTTOM_LEFT:
    case ANCHOR_TRIM_BOTTOM:
    case ANCHOR_TRIM_BOTTOM_RIGHT:
        return 1;
    default:
        return 0;
    }
}

// Takes so much off a span on the side away from the anchor. Both halves round alike, so that an odd excess in the
// middle takes one pixel more.
static void TrimSpan(int& nLow, int& nHigh, int nSide, int nExcess)
{
    if (nSide == 0)
    {
        const int nHalf = Round(nExcess * 0.5);
        nLow += nHalf;
        nHigh -= nHalf;
    }
    else if (nSide < 0)
        nHigh -= nExcess;
    else
        nLow += nExcess;
}

void TrimRectToAspect(KxRect& rect, int nAnchor, double fAspect)
{
    const double fWidth = rect.GetWidth();
    const double fHeight = rect.GetHeight();
    // Too wide an aspect is met by cutting the height, too narrow a one by cutting the width:
    // 100x100 becomes 100x50 for aspect 2 and 50x100 for 0.5. The lower limit of 1 avoids dividing
    // by a height of 0.
    if (fAspect >= fWidth / std::max(fHeight, 1.0))
        TrimSpan(rect.top, rect.bottom, GetVerticalSide(nAnchor), Round(fHeight - fWidth / fAspect));
    else
        TrimSpan(rect.left, rect.right, GetHorizontalSide(nAnchor), Round(fWidth - fHeight * fAspect));
}

// Where a piece begins whose free room is nRoom; an odd pixel in the middle stands before it.
static int GetAnchorOffset(int nRoom, int nSide)
{
    if (nSide == 0)
        return (nRoom + 1) / 2;
    return nSide < 0 ? 0 : nRoom;
}

void FitRectInRect(KxRect& area, KxRect& content, int nAnchor, bool bAllowEnlarge)
{
    // Both rectangles stay as they are when either is empty; the ratios below would otherwise
    // divide by zero.
    if (area.IsEmpty() || content.IsEmpty())
        return;
    // Relies on the trimming anchors being consecutive in KxAnchor; a new one must be added
    // between these two.
    if (nAnchor >= ANCHOR_TRIM_CENTER && nAnchor <= ANCHOR_TRIM_BOTTOM_RIGHT)
    {
        TrimRectToAspect(content, nAnchor, double(area.GetWidth()) / area.GetHeight());
        return;
    }
    // The smaller ratio makes both sides fit: content 200x100 in an area of 100x100 gets scale 0.5
    // and size 100x50. Centred, the free height of 50 puts it 25 below the top.
    double fScale =
        std::min(double(area.GetWidth()) / content.GetWidth(), double(area.GetHeight()) / content.GetHeight());
    if (!bAllowEnlarge)
        fScale = std::min(fScale, 1.0);
    const KxSize size{Round(content.GetWidth() * fScale), Round(content.GetHeight() * fScale)};
    const KxPoint offset{GetAnchorOffset(area.GetWidth() - size.cx, GetHorizontalSide(nAnchor)),
                         GetAnchorOffset(area.GetHeight() - size.cy, GetVerticalSide(nAnchor))};
    area = KxRect::At(area.GetTopLeft() + offset, size);
}

KxString RectToString(const KxRect& rect, const KxString& separator)
{
    return FormatString20(L"%d%s%d%s%d%s%d", rect.left, separator, rect.top, separator, rect.right, separator,
                          rect.bottom);
}

bool RectFromString(KxRect& rect, const KxString& text, bool bNormalize, bool bResetOnFailure,
                    const KxString& separator)
{
    KxStringArray pieces;
    pieces.Split(text, separator);
    // Runs backwards so that a removal does not shift the pieces still to be visited. Empty pieces
    // do not count, so a doubled separator does no harm.
    for (int n = pieces.GetCount() - 1; n >= 0; n--)
        if (pieces[n].IsEmpty())
            pieces.RemoveAt(n);
    if (pieces.GetCount() != 4)
    {
        if (bResetOnFailure)
            rect = {};
        return false;
    }
    rect = {KxString::TextToInt(pieces[0]), KxString::TextToInt(pieces[1]), KxString::TextToInt(pieces[2]),
            KxString::TextToInt(pieces[3])};
    // Each axis is put in order by itself: 10, 0, 5, 20 becomes 5, 0, 10, 20.
    if (bNormalize && rect.left > rect.right)
        std::swap(rect.left, rect.right);
    if (bNormalize && rect.top > rect.bottom)
        std::swap(rect.top, rect.bottom);
    return true;
}

// Whether both ends lie on the same side of the span.
static bool AreBothOutside(int n1, int n2, int nLow, int nHigh)
{
    // The high end is exclusive: for the span 0..10, two ends at 10 are outside, while 9 is the
    // last pixel within.
    return std::max(n1, n2) < nLow || std::min(n1, n2) >= nHigh;
}

void ClipLineToRect(const KxRect& rect, int& x1, int& y1, int& x2, int& y2, bool* pOutside)
{
    const bool bVertical = x1 == x2;
    const float fSlope = bVertical ? 0 : float(y1 - y2) / float(x1 - x2);   // not used for a vertical line
    const float fIntercept = float(y1) - fSlope * float(x1);
    // Has to be judged before the ends are clamped, since clamped ends always look as if they were
    // inside. Later steps only add to it.
    bool bOutside = AreBothOutside(x1, x2, rect.left, rect.right) || AreBothOutside(y1, y2, rect.top, rect.bottom);
    const auto ClipVertically = [&](int& x, int& y)
    {
        // The upper limit is the last pixel; the max keeps it from falling below the lower one for
        // an empty rectangle, which std::clamp does not allow.
        const int nClipped = std::clamp(y, rect.top, std::max(rect.top, rect.bottom - 1));
        if (nClipped != y && !bVertical)
            x = Round((float(nClipped) - fIntercept) / fSlope);
        y = nClipped;
    };
    const auto ClipHorizontally = [&](int& x, int& y)
    {
        const int nClipped = std::clamp(x, rect.left, std::max(rect.left, rect.right - 1));
        if (nClipped != x)
            y = Round(fIntercept + fSlope * float(nClipped));
        x = nClipped;
    };
    // A level line has slope 0, by which ClipVertically would divide. It needs no vertical
    // clipping: it is within the height or already known to be outside.
    if (y1 != y2)
    {
        ClipVertically(x1, y1);
        ClipVertically(x2, y2);
    }
    // Finds lines that pass a corner: with the rectangle 0, 0, 10, 10, the line from (8, -10) to
    // (30, 12) passes the first test, but clipping its height moves x to 18 and 27, both beyond
    // the right side.
    bOutside |= AreBothOutside(x1, x2, rect.left, rect.right);
    if (!bVertical)
    {
        ClipHorizontally(x1, y1);
        ClipHorizontally(x2, y2);
        bOutside |= AreBothOutside(y1, y2, rect.top, rect.bottom);
    }
    if (pOutside)
        *pOutside = bOutside;
}

void ClipLineToRect(const KxRect& rect, KxPoint& first, KxPoint& second, bool* pOutside)
{
    ClipLineToRect(rect, first.x, first.y, second.x, second.y, pOutside);
}

KxRectEdge GetRectEdge(const KxRect& rect, int nIndex)
{
    if (nIndex == 3)   // ends one pixel above the corner
        return {{rect.left, rect.bottom - 1}, {rect.left, rect.top}};
    // Without the test, index -1 would pair a zero point with corner 0. Any index out of range
    // thus gives two zero points.
    return {GetRectCorner(rect, nIndex), nIndex < 0 ? KxPoint{} : GetRectCorner(rect, nIndex + 1)};
}

KxPoint GetRectCorner(const KxRect& rect, int nIndex)
{
    switch (nIndex)
    {
    case 0:
        return {rect.left, rect.top};
    case 1:
        return {rect.right, rect.top};
    case 2:
        return {rect.right, rect.bottom};
    case 3:
        return {rect.left, rect.bottom};
    default:
        return {};
    }
}

template <class T>
static KxRealPoint<T> FindClosestPoint(KxRealPoint<T> point, KxRealPoint<T> a, KxRealPoint<T> b)
{
    const double dx = double(b.x) - a.x;
    const double dy = double(b.y) - a.y;
    // Divided by the squared length, this is the fraction of the way from a to b: for the point
    // (3, 4) and the segment (0, 0) to (10, 0) it is 30 / 100, so the result is (3, 0).
    const double fAlong = (double(point.x) - a.x) * dx + (double(point.y) - a.y) * dy;
    const double fLength = dx * dx + dy * dy;
    // Also catches a segment without length, where the product is 0, and so keeps the division
    // below from dividing by zero.
    if (fAlong <= 0)
        return a;
    if (fAlong >= fLength)
        return b;
    return {a.x + T(fAlong / fLength * dx), a.y + T(fAlong / fLength * dy)};
}

KxRealPoint<float> ClosestPointOnSegment(KxRealPoint<float> point, KxRealPoint<float> a, KxRealPoint<float> b)
{
    return FindClosestPoint(point, a, b);
}

KxRealPoint<double> ClosestPointOnSegment(KxRealPoint<double> point, KxRealPoint<double> a, KxRealPoint<double> b)
{
    return FindClosestPoint(point, a, b);
}

static KxRealPoint<float> ToReal(KxPoint point)
{
    return {float(point.x), float(point.y)};
}

float GetPointToRectDistance(const KxRect& rect, KxPoint point, KxPoint* pNearest, bool bInsideIsZero)
{
    if (bInsideIsZero && rect.Contains(point))
        return 0;
    const KxRealPoint<float> from = ToReal(point);
    // Holds a squared distance; the root is taken once, at the end.
    float fBest = std::numeric_limits<float>::max();
    KxPoint nearest;
    for (int n = 0; n < 4; n++)
    {
        const KxRectEdge edge = GetRectEdge(rect, n);
        const KxRealPoint<float> closest = ClosestPointOnSegment(from, ToReal(edge.first), ToReal(edge.second));
        const float dx = closest.x - from.x;
        const float dy = closest.y - from.y;
        const float fSquare = dx * dx + dy * dy;
        // A tie keeps the earlier edge, in the order top, right, bottom, left.
        if (fSquare >= fBest)
            continue;
        fBest = fSquare;
        nearest = {Round(closest.x), Round(closest.y)};
    }
    if (pNearest)
        *pNearest = nearest;
    return std::sqrt(fBest);
}

float GetRectToRectDistance(const KxRect& a, const KxRect& b, KxPoint* pCorner, KxPoint* pNearest)
{
    float fBest = std::numeric_limits<float>::max();
    KxPoint bestCorner;
    KxPoint bestNearest;
    // Corners are enough for rectangles that lie apart, since a shortest connection between them
    // can be found that starts at a corner of one.
    const auto TryCorners = [&](const KxRect& corners, const KxRect& other)
    {
        for (int n = 0; n < 4; n++)
        {
            const KxPoint corner = GetRectCorner(corners, n);
            KxPoint nearest = corner;   // stays when the corner lies inside
            const float fDistance = GetPointToRectDistance(other, corner, &nearest, true);
            if (fDistance >= fBest)
                continue;
            fBest = fDistance;
            bestCorner = corner;
            bestNearest = nearest;
        }
    };
    // The corners of b go first and a tie keeps the earlier find, so at equal distances *pCorner
    // belongs to b.
    TryCorners(b, a);
    TryCorners(a, b);
    if (pCorner)
        *pCorner = bestCorner;
    if (pNearest)
        *pNearest = bestNearest;
    return fBest;
}

// The angle between two directions in right angles, at most 1; -1 when they point apart or one has no length.
static double GetDeviation(KxPoint offset, KxPoint direction)
{
    const auto PointApart = [](int n1, int n2) { return (n1 < 0 && n2 > 0) || (n1 > 0 && n2 < 0); };
    // Opposite signs on one axis are enough to count as apart, whatever the other axis says; a
    // zero is never opposite.
    if (PointApart(offset.x, direction.x) || PointApart(offset.y, direction.y))
        return -1;
    const double fLengths = std::hypot(offset.x, offset.y) * std::hypot(direction.x, direction.y);
    if (fLengths == 0)
        return -1;
    const double fCosine = (double(offset.x) * direction.x + double(offset.y) * direction.y) / fLengths;
    // Rounding can lift the cosine just above 1, where acos would give NaN. Offset (10, 10)
    // against direction (1, 0) is 45 degrees, so 0.5.
    return std::min(std::acos(std::min(fCosine, 1.0)) / (std::numbers::pi / 2), 1.0);
}

float GetRectDirectionDeviation(const KxRect& a, const KxRect& b, KxPoint direction)
{
    // Picks the edge by its GetRectEdge index. A horizontal part decides before a vertical one, so
    // a diagonal direction uses the right or left edge.
    int nFacing = direction.x > 0 ? 1 : 3;
    if (direction.x == 0)
        nFacing = direction.y > 0 ? 2 : 0;
    const KxRectEdge from = GetRectEdge(a, nFacing);
    const KxRectEdge to = GetRectEdge(b, nFacing);
    const auto GetMiddle = [](const KxRectEdge& edge) {
        return KxPoint{(edge.first.x + edge.second.x) / 2, (edge.first.y + edge.second.y) / 2};
    };
    double fBest = -1;
    // The same edge is taken of both rectangles, so matching ends and middles are compared, and
    // the smallest deviation counts. From 0, 0, 10, 10 to 20, 10, 30, 30 in direction (1, 0) the
    // offsets are (20, 10), (20, 20) and (20, 15); the first wins with about 0.295. If all three
    // fail, -1 remains.
    for (const KxPoint offset : {to.first - from.first, to.second - from.second, GetMiddle(to) - GetMiddle(from)})
    {
        const double fDeviation = GetDeviation(offset, direction);
        if (fDeviation >= 0 && (fBest < 0 || fDeviation < fBest))
            fBest = fDeviation;
    }
    return float(fBest);
}
