/*
 * Arithmetic on rectangles whose right and bottom edges lie just outside, done in 64 bits where a
 * sum or difference could overflow.
 */
#pragma once

#include "interfaces/KxGeometry.h"

#include <algorithm>
#include <climits>
#include <cstdint>

inline bool IsEmpty(const KxRect& rect)
{
    return rect.left >= rect.right || rect.top >= rect.bottom;
}

// Rectangles that do not meet give one with left >= right or top >= bottom, which IsEmpty
// recognises.
inline KxRect Intersect(const KxRect& a, const KxRect& b)
{
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
}

// Coordinates come from outside and may be as large as they can be.
inline int AddWithinLimits(int a, int b)
{
    return int(std::clamp<int64_t>(int64_t(a) + b, INT_MIN, INT_MAX));
}

// An inverted rectangle has size 0, not a negative one.
inline KxSize GetSize(const KxRect& rect)
{
    return {int(std::clamp<int64_t>(int64_t(rect.right) - rect.left, 0, INT_MAX)),
            int(std::clamp<int64_t>(int64_t(rect.bottom) - rect.top, 0, INT_MAX))};
}

inline KxRect Move(const KxRect& rect, KxPoint by)
{
    return {AddWithinLimits(rect.left, by.x), AddWithinLimits(rect.top, by.y), AddWithinLimits(rect.right, by.x),
            AddWithinLimits(rect.bottom, by.y)};
}
