#pragma once

#include <type_traits>

// Plain geometry. By value a point or a size travels as one 64-bit word, a rectangle as two.
struct KxPoint
{
    int x;
    int y;
};

struct KxSize
{
    int cx;
    int cy;
};

struct KxRect
{
    int left;
    int top;
    int right;    // exclusive
    int bottom;   // exclusive
};
static_assert(sizeof(KxPoint) == 8 && sizeof(KxSize) == 8 && sizeof(KxRect) == 16);
static_assert(std::is_trivially_copyable_v<KxRect>);
