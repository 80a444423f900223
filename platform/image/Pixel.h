/*
 * Converts and blends pixels in plain integer arithmetic; BlendPixel expects both of its pixels
 * premultiplied, as PremultiplyPixel and GetColorPixel return them.
 */
#pragma once

#include <algorithm>
#include <cstdint>

// Pixels are premultiplied 0xAARRGGBB inside the library; callers see them straight, and colours as 0x00BBGGRR.

// Each channel times nAlpha / 255, rounded; two channels at a time.
inline uint32_t ScalePixel(uint32_t nPixel, uint32_t nAlpha)
{
    const auto scale = [nAlpha](uint32_t nChannels)
    {
        // At most 255 * 255 + 128 = 65153, so neither channel carries into the other.
        nChannels = nChannels * nAlpha + 0x800080;
        return (nChannels + ((nChannels >> 8) & 0xFF00FF)) >> 8 & 0xFF00FF;
    };
    return scale(nPixel & 0xFF00FF) | scale(nPixel >> 8 & 0xFF00FF) << 8;
}

inline uint32_t BlendPixel(uint32_t nBelow, uint32_t nAbove)
{
    return nAbove + ScalePixel(nBelow, 255 - (nAbove >> 24));
}

inline uint32_t PremultiplyPixel(uint32_t nStraight)
{
    const uint32_t nAlpha = nStraight >> 24;
    // With alpha set to 255 first, scaling leaves alpha itself: 0x80FF0000 becomes 0x80800000.
    return ScalePixel(nStraight | 0xFF000000, nAlpha);
}

inline uint32_t GetStraightPixel(uint32_t nPixel)
{
    const uint32_t nAlpha = nPixel >> 24;
    if (nAlpha == 0 || nAlpha == 255)
        return nPixel;
    // 64 at alpha 128 gives (16320 + 64) / 128 = 128; the limit catches channels above their
    // alpha.
    const auto channel = [&](int nShift)
    { return std::min(((nPixel >> nShift & 0xFF) * 255 + nAlpha / 2) / nAlpha, 255U) << nShift; };
    return nAlpha << 24 | channel(16) | channel(8) | channel(0);
}

inline uint32_t GetColorPixel(uint32_t nColor, int nAlpha)
{
    const uint32_t nRGB = (nColor & 0xFF) << 16 | (nColor & 0xFF00) | (nColor >> 16 & 0xFF);
    return PremultiplyPixel(uint32_t(std::clamp(nAlpha, 0, 255)) << 24 | nRGB);
}
