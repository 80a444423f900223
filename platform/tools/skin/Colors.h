#pragma once

#include <cstdint>

// 0x00BBGGRR, as the interfaces carry colours, from 0xRRGGBB.
constexpr uint32_t SwapColor(uint32_t nColor)
{
    return (nColor & 0xFF) << 16 | (nColor & 0xFF00) | (nColor >> 16 & 0xFF);
}

// The colours that controls ask for by number, as 0xRRGGBB. Lists and trees name their section.
uint32_t GetNumberedColor(int nIndex, const wchar_t* pSection);
