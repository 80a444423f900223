#pragma once

#include "interfaces/KxDrawTarget.h"
#include "interfaces/KxGeometry.h"

#include <cstdint>

class IKxImage;

// Asks another window, by SendMessage, to draw a part of itself. Never taken from outside the process.
struct KxDrawRequest
{
    static constexpr uint32_t DRAW_CONTENT = 0x8835;
    static constexpr uint32_t DRAW_BACKGROUND = 0x8899;

    KxRect m_source;         // in the client area of the window that draws
    KxDrawTarget m_target;   // where to, when there is no image
    IKxImage* m_pImage = nullptr;
    int m_x = 0;   // top left corner in the image or target
    int m_y = 0;
};
