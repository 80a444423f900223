#pragma once

#include "KxCoreLib/text/KxString.h"
#include "interfaces/KxGeometry.h"

// What windows, layouts and popups do with rectangles beyond the members of KxRect. Fractions round half away from
// zero.

// Where a smaller rectangle stands in a larger one; any other value is the centre.
enum KxAnchor : int
{
    ANCHOR_CENTER = 0,
    ANCHOR_TOP_LEFT,
    ANCHOR_TOP,
    ANCHOR_TOP_RIGHT,
    ANCHOR_LEFT,
    ANCHOR_RIGHT,
    ANCHOR_BOTTOM_LEFT,
    ANCHOR_BOTTOM,
    ANCHOR_BOTTOM_RIGHT,
    // The same for a content that is cut to the shape of the area instead of being scaled into it.
    ANCHOR_TRIM_CENTER,
    ANCHOR_TRIM_TOP_LEFT,
    ANCHOR_TRIM_TOP,
    ANCHOR_TRIM_TOP_RIGHT,
    ANCHOR_TRIM_LEFT,
    ANCHOR_TRIM_RIGHT,
    ANCHOR_TRIM_BOTTOM_LEFT,
    ANCHOR_TRIM_BOTTOM,
    ANCHOR_TRIM_BOTTOM_RIGHT,
};

struct KxRectEdge
{
    KxPoint first;
    KxPoint second;
};

template <class T>
struct KxRealPoint
{
    T x;
    T y;
};

void ExtendRectToPoint(KxRect& rect, KxPoint point);                // the point ends up on the edge, not inside
void DeflateRectByFraction(KxRect& rect, double fFraction);         // 1 leaves the centre
bool ClampRectSize(KxRect& rect, KxSize minimum, KxSize maximum);   // true when it changed; left and top stay
// Moves a rectangle into the bound, or, without bKeepInside, only as far as needed to touch it. True when it moved.
bool MoveRectInsideRect(KxRect& rect, const KxRect& bound, bool bKeepInside);

// The area becomes the place of the content in it, scaled down or, when allowed, up. With a trimming anchor the area
// stays, and the content is cut to its shape.
void FitRectInRect(KxRect& area, KxRect& content, int nAnchor, bool bAllowEnlarge);
void TrimRectToAspect(KxRect& rect, int nAnchor, double fAspect);   // width / height

KxString RectToString(const KxRect& rect, const KxString& separator);
// Without four numbers the result is false and the rectangle stays as it was, or is emptied when asked for.
bool RectFromString(KxRect& rect, const KxString& text, bool bNormalize, bool bResetOnFailure,
                    const KxString& separator);

// Cuts a line to the pixels of a rectangle. *pOutside tells that nothing of it lies inside.
void ClipLineToRect(const KxRect& rect, int& x1, int& y1, int& x2, int& y2, bool* pOutside);
void ClipLineToRect(const KxRect& rect, KxPoint& first, KxPoint& second, bool* pOutside);

// 0 top, 1 right, 2 bottom, 3 left, clockwise; 0 is also the top left corner.
KxRectEdge GetRectEdge(const KxRect& rect, int nIndex);
KxPoint GetRectCorner(const KxRect& rect, int nIndex);

KxRealPoint<float> ClosestPointOnSegment(KxRealPoint<float> point, KxRealPoint<float> a, KxRealPoint<float> b);
KxRealPoint<double> ClosestPointOnSegment(KxRealPoint<double> point, KxRealPoint<double> a, KxRealPoint<double> b);
// The distance to the nearest edge; *pNearest is not written when an inner point counts as 0.
float GetPointToRectDistance(const KxRect& rect, KxPoint point, KxPoint* pNearest, bool bInsideIsZero);
// *pCorner is a corner of one of them, *pNearest the point of the other nearest to it.
float GetRectToRectDistance(const KxRect& a, const KxRect& b, KxPoint* pCorner, KxPoint* pNearest);
// How far b lies off a direction seen from a: 0 straight ahead, 1 at a right angle or more, -1 behind.
float GetRectDirectionDeviation(const KxRect& a, const KxRect& b, KxPoint direction);
