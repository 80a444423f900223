#pragma once

#include <algorithm>
#include <type_traits>

// Plain geometry in pixels. By value a point or a size travels as one 64-bit word, a rectangle as two. What takes more
// than a line stands in KxCoreLib/UI/KxRectGeometry.h.
struct KxPoint
{
    int x = 0;
    int y = 0;

    constexpr bool operator==(const KxPoint&) const = default;
    constexpr KxPoint operator+(KxPoint other) const { return {x + other.x, y + other.y}; }
    constexpr KxPoint operator-(KxPoint other) const { return {x - other.x, y - other.y}; }
};

// As a limit, (-1, -1) means none.
struct KxSize
{
    int cx = 0;
    int cy = 0;

    constexpr bool operator==(const KxSize&) const = default;
};

struct KxRect
{
    int left = 0;
    int top = 0;
    int right = 0;    // exclusive
    int bottom = 0;   // exclusive

    static constexpr KxRect At(KxPoint topLeft, KxSize size)
    {
        return {topLeft.x, topLeft.y, topLeft.x + size.cx, topLeft.y + size.cy};
    }

    constexpr bool operator==(const KxRect&) const = default;
    constexpr int GetWidth() const { return right - left; }
    constexpr int GetHeight() const { return bottom - top; }
    constexpr KxSize GetSize() const { return {GetWidth(), GetHeight()}; }
    constexpr KxPoint GetTopLeft() const { return {left, top}; }
    constexpr bool IsEmpty() const { return left >= right || top >= bottom; }
    constexpr bool Contains(KxPoint point) const
    {
        return point.x >= left && point.x < right && point.y >= top && point.y < bottom;
    }

    constexpr KxRect GetMoved(KxPoint offset) const
    {
        return {left + offset.x, top + offset.y, right + offset.x, bottom + offset.y};
    }
    // Smaller by so much on each side, larger with negative amounts.
    constexpr KxRect GetDeflated(int nHorizontal, int nVertical) const
    {
        return {left + nHorizontal, top + nVertical, right - nHorizontal, bottom - nVertical};
    }
    // Empty, if not always (0, 0, 0, 0), when the two have no pixel in common.
    constexpr KxRect GetIntersection(const KxRect& other) const
    {
        return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
                std::min(bottom, other.bottom)};
    }
    constexpr bool Intersects(const KxRect& other) const { return !GetIntersection(other).IsEmpty(); }
    // The smallest rectangle around both; an empty one adds nothing.
    constexpr KxRect GetUnion(const KxRect& other) const
    {
        if (IsEmpty())
            return other;
        if (other.IsEmpty())
            return *this;
        return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
                std::max(bottom, other.bottom)};
    }
};
static_assert(sizeof(KxPoint) == 8 && sizeof(KxSize) == 8 && sizeof(KxRect) == 16);
static_assert(std::is_trivially_copyable_v<KxPoint> && std::is_trivially_copyable_v<KxSize> &&
              std::is_trivially_copyable_v<KxRect>);
