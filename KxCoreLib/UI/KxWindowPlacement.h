#pragma once

#include "interfaces/KxGeometry.h"

// Where a popup stood, as the settings store keeps it.
struct KxWindowPlacement
{
    static constexpr int UNSCALED = 0x100;   // the coordinates were divided by the display's scale

    int m_nLength = 44;
    int m_nFlags = 0;
    int m_nShowState = 0;   // 0 normal, 2 minimized, 3 maximized
    KxPoint m_minimized{};
    KxPoint m_maximized{};
    KxRect m_normal{};   // on the screen
};
static_assert(sizeof(KxWindowPlacement) == 44);
