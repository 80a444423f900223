#include "platform/image/Image.h"

#include "platform/image/Pixel.h"
#include "platform/image/Rects.h"
#include "platform/image/SharedPixels.h"

#include <cmath>

namespace
{

constexpr int LARGEST_SIDE = 32767;   // cairo's limit

}   // namespace

Image::Image() = default;

Image::~Image()
{
    Release();
}

void Image::Release()
{
    cairo_destroy(m_pCairo);
    cairo_surface_destroy(m_pSurface);
    m_pShared.reset();
}

void Image::Take(cairo_surface_t* pSurface)
{
    Release();
    m_pSurface = pSurface;
    cairo_surface_mark_dirty(pSurface);   // cairo takes it for empty otherwise, whatever is written into its pixels
    m_pCairo = cairo_create(pSurface);
    m_pPixels = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(pSurface));
    m_nStride = cairo_image_surface_get_stride(pSurface) / int(sizeof(uint32_t));
    m_size = {cairo_image_surface_get_width(pSurface), cairo_image_surface_get_height(pSurface)};
}

bool Image::Create(int nWidth, int nHeight, KxDrawTarget target, int)
{
    if (nWidth < 1 || nHeight < 1 || nWidth > LARGEST_SIDE || nHeight > LARGEST_SIDE)
        return false;
    const bool keep = m_bForBuffer && m_pSurface && m_size.cx == nWidth && m_size.cy == nHeight;
    if (!keep)
    {
        std::unique_ptr<SharedPixels> shared =
            m_bForBuffer ? SharedPixels::Create(target.m_pDisplay, {nWidth, nHeight}) : nullptr;
        cairo_surface_t* surface = shared
                                       ? cairo_image_surface_create_for_data(shared->Get(), CAIRO_FORMAT_ARGB32, nWidth,
                                                                             nHeight, nWidth * int(sizeof(uint32_t)))
                                       : cairo_image_surface_create(CAIRO_FORMAT_ARGB32, nWidth, nHeight);
        if (cairo_surface_status(surface) != CAIRO_STATUS_SUCCESS)
            return false;
        Take(surface);
        m_pShared = std::move(shared);
    }
    else if (m_pShared)
        m_pShared->WaitForServer();
    m_target = target;
    m_origin = {};
    SetClip({}, 1);
    return true;
}

bool Image::CopyFrom(IKxImage* pSource)
{
    auto* source = static_cast<Image*>(pSource);
    if (source == this)
        return m_pSurface != nullptr;
    if (!source || !source->m_pSurface || !Create(source->m_size.cx, source->m_size.cy, {}, 0))
        return false;
    std::copy_n(source->m_pPixels, size_t(m_nStride) * size_t(m_size.cy), m_pPixels);
    m_itemSize = source->m_itemSize;
    m_nDrawMode = source->m_nDrawMode;
    return true;
}

void Image::SetClip(KxRect rect, int)
{
    m_clip = IsEmpty(rect) ? GetBounds() : Intersect(Move(rect, m_origin), GetBounds());
    m_bCairoClipped = false;
}

KxRect Image::GetClip(int, int)
{
    return Move(m_clip, {-m_origin.x, -m_origin.y});
}

cairo_t* Image::GetClippedCairo()
{
    if (!m_bCairoClipped)
    {
        cairo_reset_clip(m_pCairo);
        cairo_rectangle(m_pCairo, m_clip.left, m_clip.top, m_clip.right - m_clip.left, m_clip.bottom - m_clip.top);
        cairo_clip(m_pCairo);
        m_bCairoClipped = true;
    }
    return m_pCairo;
}

KxRect Image::GetPixelRect(KxRect rect) const
{
    return Intersect(Move(rect, m_origin), m_clip);
}

template <typename Change>
void Image::ChangePixels(KxRect pixels, Change change)
{
    for (int y = pixels.top; y < pixels.bottom; y++)
        for (int x = pixels.left; x < pixels.right; x++)
            GetLine(y)[x] = change(GetLine(y)[x]);
}

void Image::Erase(uint32_t nColor, int nAlpha)
{
    std::fill_n(m_pPixels, size_t(m_nStride) * size_t(m_size.cy), GetColorPixel(nColor, nAlpha));
}

void Image::FillRect(KxRect rect, uint32_t nColor, int nAlpha, int)
{
    const KxRect pixels = GetPixelRect(rect);
    if (IsEmpty(pixels))
        return;
    const uint32_t* first = GetLine(pixels.top) + pixels.left;
    std::fill(GetLine(pixels.top) + pixels.left, GetLine(pixels.top) + pixels.right, GetColorPixel(nColor, nAlpha));
    // The C library copies a line several times as fast as a loop fills it.
    for (int y = pixels.top + 1; y < pixels.bottom; y++)
        std::copy_n(first, pixels.right - pixels.left, GetLine(y) + pixels.left);
}

void Image::FillGradient(KxRect rect, uint32_t nTop, uint32_t nBottom, int nAlpha)
{
    const int lines = std::max(1, AddWithinLimits(rect.bottom, -1 - rect.top));
    const KxRect pixels = GetPixelRect(rect);
    for (int y = pixels.top; y < pixels.bottom; y++)
    {
        const double part = double(y - m_origin.y - rect.top) / lines;
        const auto mix = [&](int shift)
        {
            const int from = int(nTop >> shift & 0xFF);
            const int to = int(nBottom >> shift & 0xFF);
            return uint32_t(std::lround(from + (to - from) * part)) << shift;
        };
        FillRect({rect.left, y - m_origin.y, rect.right, y - m_origin.y + 1}, mix(0) | mix(8) | mix(16), nAlpha, 255);
    }
}

void Image::BlendRect(KxRect rect, uint32_t nPixel)
{
    ChangePixels(GetPixelRect(rect), [&](uint32_t below) { return BlendPixel(below, nPixel); });
}

void Image::Draw3dRect(KxRect rect, uint32_t nTopLeft, uint32_t nBottomRight, int nAlpha)
{
    if (IsEmpty(rect))
        return;
    const uint32_t topLeft = GetColorPixel(nTopLeft, nAlpha);
    const uint32_t bottomRight = GetColorPixel(nBottomRight, nAlpha);
    BlendRect({rect.left, rect.top, rect.right - 1, rect.top + 1}, topLeft);
    BlendRect({rect.left, rect.top + 1, rect.left + 1, rect.bottom - 1}, topLeft);
    BlendRect({rect.right - 1, rect.top, rect.right, rect.bottom}, bottomRight);
    BlendRect({rect.left, rect.bottom - 1, rect.right - 1, rect.bottom}, bottomRight);
}

void Image::DrawLine(int x1, int y1, int x2, int y2, uint32_t nColor, int nAlpha)
{
    const uint32_t pixel = GetColorPixel(nColor, nAlpha);
    if (y1 == y2)
        return BlendRect(x1 < x2 ? KxRect{x1, y1, x2, y1 + 1} : KxRect{x2 + 1, y1, x1 + 1, y1 + 1}, pixel);
    if (x1 == x2)
        return BlendRect(y1 < y2 ? KxRect{x1, y1, x1 + 1, y2} : KxRect{x1, y2 + 1, x1 + 1, y1 + 1}, pixel);

    // One pixel for each step of the longer side, only where the clip is.
    const int64_t width = int64_t(x2) - x1;
    const int64_t height = int64_t(y2) - y1;
    const int64_t steps = std::max(std::abs(width), std::abs(height));
    const KxPoint start{AddWithinLimits(x1, m_origin.x), AddWithinLimits(y1, m_origin.y)};
    const bool flat = std::abs(width) >= std::abs(height);
    const int64_t low = flat ? int64_t(m_clip.left) - start.x : int64_t(m_clip.top) - start.y;
    const int64_t high = flat ? int64_t(m_clip.right) - start.x : int64_t(m_clip.bottom) - start.y;
    const bool forward = (flat ? width : height) > 0;
    const int64_t first = std::max(forward ? low : 1 - high, int64_t(0));
    const int64_t end = std::min(forward ? high : 1 - low, steps);
    const auto getPart = [steps](int64_t length, int64_t i)
    { return std::lround(double(length) * double(i) / double(steps)); };
    for (int64_t i = first; i < end; i++)
    {
        const int64_t x = start.x + getPart(width, i);
        const int64_t y = start.y + getPart(height, i);
        if (x >= m_clip.left && x < m_clip.right && y >= m_clip.top && y < m_clip.bottom)
            GetLine(int(y))[x] = BlendPixel(GetLine(int(y))[x], pixel);
    }
}

void Image::Blend(uint32_t nColor)
{
    const auto tint = [&](uint32_t pixel)
    {
        const auto channel = [&](int shift, uint32_t part)
        { return ((pixel >> shift & 0xFF) * (part & 0xFF) + 127) / 255 << shift; };
        return (pixel & 0xFF000000) | channel(16, nColor) | channel(8, nColor >> 8) | channel(0, nColor >> 16);
    };
    ChangePixels(GetBounds(), tint);
}

void Image::AdjustColors(int nRed, int nGreen, int nBlue)
{
    const auto adjust = [&](uint32_t pixel)
    {
        const uint32_t straight = GetStraightPixel(pixel);
        const auto channel = [&](int shift, int change) {
            return uint32_t(std::clamp(int(straight >> shift & 0xFF) + std::clamp(change, -255, 255), 0, 255)) << shift;
        };
        return PremultiplyPixel((straight & 0xFF000000) | channel(16, nRed) | channel(8, nGreen) | channel(0, nBlue));
    };
    ChangePixels(GetBounds(), adjust);
}

// Text leaves the opacity right by itself, so pixels that hold nothing stay as they are: rounded corners would turn
// black.
void Image::SetAlpha(int nAlpha, KxRect rect)
{
    const uint32_t alpha = uint32_t(std::clamp(nAlpha, 0, 255)) << 24;
    const auto change = [&](uint32_t pixel)
    {
        const bool leave = pixel >> 24 == 0 || (pixel & 0xFF000000) == alpha;
        return leave ? pixel : PremultiplyPixel((GetStraightPixel(pixel) & 0xFFFFFF) | alpha);
    };
    ChangePixels(IsEmpty(rect) ? m_clip : GetPixelRect(rect), change);
}

void Image::FadeVertically(double nTop, double nBottom)
{
    for (int y = 0; y < m_size.cy; y++)
    {
        const double opacity = nTop + (nBottom - nTop) * y / std::max(1, m_size.cy - 1);
        const auto alpha = uint32_t(std::lround(std::clamp(opacity, 0.0, 1.0) * 255));
        ChangePixels({0, y, m_size.cx, y + 1}, [&](uint32_t pixel) { return ScalePixel(pixel, alpha); });
    }
}

uint32_t Image::GetPixel(int x, int y)
{
    const KxRect pixel = Intersect(Move({x, y, AddWithinLimits(x, 1), AddWithinLimits(y, 1)}, m_origin), GetBounds());
    return IsEmpty(pixel) ? 0 : GetStraightPixel(GetLine(pixel.top)[pixel.left]);
}

void Image::SetPixel(int x, int y, uint32_t nPixel)
{
    ChangePixels(GetPixelRect({x, y, AddWithinLimits(x, 1), AddWithinLimits(y, 1)}),
                 [&](uint32_t) { return PremultiplyPixel(nPixel); });
}

bool Image::BeginPixels(KxImagePixels* pPixels)
{
    if (!m_pSurface || !pPixels)
        return false;
    cairo_surface_flush(m_pSurface);
    *pPixels = {m_pPixels, m_size.cx, m_size.cy, m_nStride * int(sizeof(uint32_t)), m_origin, m_clip};
    return true;
}

void Image::EndPixels()
{
    if (m_pSurface)
        cairo_surface_mark_dirty(m_pSurface);
}
