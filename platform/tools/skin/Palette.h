#pragma once

#include <cstdint>

// Every colour of our windows, as 0xRRGGBB.
namespace Palette
{

constexpr uint32_t WINDOW = 0xF5F6F8;
constexpr uint32_t SURFACE = 0xFFFFFF;   // what one writes on or presses
constexpr uint32_t LINE = 0xC6CCD4;
constexpr uint32_t STRONG_LINE = 0x8F9AA7;
constexpr uint32_t SOFT_LINE = 0xE2E6EA;
constexpr uint32_t TEXT = 0x1C2229;
constexpr uint32_t SECOND_TEXT = 0x5A6572;
constexpr uint32_t DISABLED = 0x9AA3AD;
constexpr uint32_t ACCENT = 0x2563C4;
constexpr uint32_t ACCENT_PRESSED = 0x5182D0;   // 80 % of it on the surface
constexpr uint32_t RING = 0x9DB6E3;             // round or inside what has the focus
constexpr uint32_t SELECTION = 0xDBE7FA;
constexpr uint32_t HOT = 0xEEF3FB;
constexpr uint32_t PRESSED = 0xD3DFF1;
constexpr uint32_t HEADER = 0xECEFF3;
constexpr uint32_t BAR = 0xB4BCC6;

}   // namespace Palette
