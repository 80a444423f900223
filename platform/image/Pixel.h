#pragma once

#include <algorithm>
#include <cstdint>

// Pixels are premultiplied 0xAARRGGBB inside the library; callers see them straight, and colours as 0x00BBGGRR.

// Each channel times nAlpha / 255, rounded; two channels at a time.
inline uint32_t ScalePixel(uint32_t pixel, uint32_t nAlpha)
{
    const auto scale = [nAlpha](uint32_t channels)
    {
        channels = channels * nAlpha + 0x800080;
        return (channels + ((channels >> 8) & 0xFF00FF)) >> 8 & 0xFF00FF;
    };
    return scale(pixel & 0xFF00FF) | scale(pixel >> 8 & 0xFF00FF) << 8;
}

inline uint32_t BlendPixel(uint32_t below, uint32_t above)
{
    return above + ScalePixel(below, 255 - (above >> 24));
}

inline uint32_t PremultiplyPixel(uint32_t straight)
{
    const uint32_t alpha = straight >> 24;
    return ScalePixel(straight | 0xFF000000, alpha);
}

inline uint32_t GetStraightPixel(uint32_t pixel)
{
    const uint32_t alpha = pixel >> 24;
    if (alpha == 0 || alpha == 255)
        return pixel;
    const auto channel = [&](int shift)
    { return std::min(((pixel >> shift & 0xFF) * 255 + alpha / 2) / alpha, 255U) << shift; };
    return alpha << 24 | channel(16) | channel(8) | channel(0);
}

inline uint32_t GetColorPixel(uint32_t nColor, int nAlpha)
{
    const uint32_t rgb = (nColor & 0xFF) << 16 | (nColor & 0xFF00) | (nColor >> 16 & 0xFF);
    return PremultiplyPixel(uint32_t(std::clamp(nAlpha, 0, 255)) << 24 | rgb);
}
