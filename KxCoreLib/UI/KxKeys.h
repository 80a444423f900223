#pragma once

#include <cstdint>

// Keys as key messages and IsKeyDown name them: X keysyms, a modifier by its left key.
enum KxKey : uint16_t
{
    KEY_LEFT_BUTTON = 1,   // of the pointer, for IsKeyDown
    KEY_MIDDLE_BUTTON = 2,
    KEY_SPACE = ' ',
    KEY_BACKSPACE = 0xFF08,
    KEY_TAB = 0xFF09,
    KEY_RETURN = 0xFF0D,
    KEY_ESCAPE = 0xFF1B,
    KEY_HOME = 0xFF50,
    KEY_LEFT = 0xFF51,
    KEY_UP = 0xFF52,
    KEY_RIGHT = 0xFF53,
    KEY_DOWN = 0xFF54,
    KEY_PAGE_UP = 0xFF55,
    KEY_PAGE_DOWN = 0xFF56,
    KEY_END = 0xFF57,
    KEY_INSERT = 0xFF63,
    KEY_F2 = 0xFFBF,
    KEY_F3 = 0xFFC0,
    KEY_F4 = 0xFFC1,
    KEY_MENU = 0xFF67,          // also Alt
    KEY_PAD_PAGE_UP = 0xFF9A,   // in key messages the plain one too
    KEY_PAD_PAGE_DOWN = 0xFF9B,
    KEY_SHIFT = 0xFFE1,
    KEY_CONTROL = 0xFFE3,
    KEY_DELETE = 0xFFFF
};
