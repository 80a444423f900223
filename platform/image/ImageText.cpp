#include "platform/image/Image.h"
#include "platform/image/FontManager.h"
#include "platform/image/Pixel.h"
#include "platform/image/Rects.h"

#include <cstring>
#include <cwchar>

namespace
{

std::wstring_view GetText(const wchar_t* pText, int nLength)
{
    if (!pText)
        return {};
    return {pText, nLength < 0 ? std::wcslen(pText) : wcsnlen(pText, size_t(nLength))};
}

// Where the text begins, so that it stands in the rectangle as the format says. A text of several lines that is too
// high shows its first ones.
KxPoint GetPlace(const KxRect& rect, const TextLayout& layout, uint32_t nFormat)
{
    const int nFree = GetSize(rect).cx - layout.GetWidth();
    const int nBelow = GetSize(rect).cy - layout.GetHeight();
    KxPoint place{rect.left, rect.top};
    if (nFormat & KX_TEXT_CENTER)
        place.x += nFree / 2;
    else if (nFormat & KX_TEXT_RIGHT)
        place.x += nFree;
    if (nBelow < 0 && !layout.IsOneLine())
        return place;
    if (nFormat & KX_TEXT_MIDDLE)
        place.y += nBelow >> 1;   // half a pixel goes up, also where the rectangle is too low
    else if (nFormat & KX_TEXT_BOTTOM)
        place.y += nBelow;
    return place;
}

// The four channels of two pixels, with room for a product. GCC takes them all at once.
using Channels [[gnu::vector_size(16)]] = uint16_t;
using ChannelBytes [[gnu::vector_size(8)]] = uint8_t;

Channels Scale(Channels channels, Channels parts)
{
    channels = channels * parts + 128;
    return (channels + (channels >> 8)) >> 8;
}

// Lays a colour over nCount pixels, as much of it as the coverage says. Most pixels around letters have none.
void BlendMask(uint32_t* pPixels, const uint8_t* pCoverage, int nCount, uint32_t nPixel)
{
    const auto load = [](const uint32_t* pTwo)
    {
        ChannelBytes bytes;
        std::memcpy(&bytes, pTwo, sizeof(bytes));
        return __builtin_convertvector(bytes, Channels);
    };
    const uint32_t two[] = {nPixel, nPixel};
    const Channels color = load(two);
    const Channels alpha = Channels{} + uint16_t(nPixel >> 24);
    for (int x = 0; x + 1 < nCount; x += 2)
    {
        const uint16_t a = pCoverage[x];
        const uint16_t b = pCoverage[x + 1];
        if (!(a | b))
            continue;
        const Channels covered{a, a, a, a, b, b, b, b};
        const Channels sum = Scale(color, covered) + Scale(load(pPixels + x), 255 - Scale(alpha, covered));
        const ChannelBytes bytes = __builtin_convertvector(sum, ChannelBytes);
        std::memcpy(pPixels + x, &bytes, sizeof(bytes));
    }
    if (nCount % 2)
        pPixels[nCount - 1] = BlendPixel(pPixels[nCount - 1], ScalePixel(nPixel, pCoverage[nCount - 1]));
}

}   // namespace

void Image::DrawMask(const TextMask& mask, KxPoint place, uint32_t nPixel)
{
    const KxRect area = Move(mask.m_area, place);
    const KxRect pixels = Intersect(area, m_clip);
    if (IsEmpty(pixels))
        return;   // a text beside the clip can share its lines all the same
    const int nWidth = area.right - area.left;
    for (int y = pixels.top; y < pixels.bottom; y++)
        BlendMask(GetLine(y) + pixels.left, &mask.m_coverage[size_t((y - area.top) * nWidth + pixels.left - area.left)],
                  pixels.right - pixels.left, nPixel);
}

void Image::DrawLayout(TextLayout& layout, KxPoint place, uint32_t nColor, int nAlpha)
{
    if (const TextMask* pMask = layout.GetMask())
        return DrawMask(*pMask, place, GetColorPixel(nColor, nAlpha));
    cairo_t* pCairo = GetClippedCairo();
    const auto channel = [&](int nShift) { return (nColor >> nShift & 0xFF) / 255.0; };
    cairo_set_source_rgba(pCairo, channel(0), channel(8), channel(16), nAlpha / 255.0);
    layout.Draw(pCairo, place.x, place.y);
}

KxRect Image::DrawTextIn(const wchar_t* pText, KxRect rect, uint32_t nColor, IKxFont* pFont, uint32_t nFormat,
                         int nAlpha, int nLength)
{
    const int nWidth = ::GetSize(rect).cx;
    if (!m_pSurface || nWidth == 0)
        return {rect.left, rect.top, rect.left, rect.top};

    FontManager& manager = FontManager::Get();
    const std::lock_guard lock(manager.GetLock());
    TextLayout& layout = manager.GetLayout(GetText(pText, nLength), pFont, nFormat, nWidth);
    const KxPoint place = GetPlace(rect, layout, nFormat);
    const KxRect covered = Move({0, 0, layout.GetWidth(), layout.GetHeight()}, place);
    if (!IsEmpty(GetPixelRect(covered)))
        DrawLayout(layout, {AddWithinLimits(place.x, m_origin.x), AddWithinLimits(place.y, m_origin.y)}, nColor,
                   nAlpha);
    return covered;
}

void Image::DrawFadedText(const wchar_t* pText, KxRect rect, uint32_t nColor, IKxFont* pFont, uint32_t nFormat,
                          int nAlpha, int nLength)
{
    DrawTextIn(pText, rect, nColor, pFont, nFormat, nAlpha, nLength);
}

void Image::DrawText(const wchar_t* pText, KxRect* pRect, uint32_t nColor, IKxFont* pFont, uint32_t nFormat,
                     int nLength)
{
    if (pRect)
        *pRect = DrawTextIn(pText, *pRect, nColor, pFont, nFormat, 255, nLength);
}
