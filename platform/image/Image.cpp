/*
 * Owns the pixels of a picture and fills, tints, fades and lines them with plain loops, while
 * Cairo can draw on the same memory. Create gets the memory through Take and then resets the
 * origin and the clip. Most drawing passes its rectangle through GetPixelRect, which turns
 * coordinates into places inside the clip, and then changes these places directly. Changes to the
 * whole picture, such as Erase, Blend and AdjustColors, pay no heed to the clip. Code that wants
 * the bare pixels brackets its work with BeginPixels and EndPixels.
 */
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
    // The context goes before the surface, and the shared memory last, because a surface made over
    // it does not own it. The pointers keep their old values, so Take has to set them right
    // afterwards.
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
    // Cairo counts the stride in bytes, but lines are reached by adding to a pointer to 32 bit
    // pixels.
    m_nStride = cairo_image_surface_get_stride(pSurface) / int(sizeof(uint32_t));
    m_size = {cairo_image_surface_get_width(pSurface), cairo_image_surface_get_height(pSurface)};
}

bool Image::Create(int nWidth, int nHeight, KxDrawTarget target, int)
{
    if (nWidth < 1 || nHeight < 1 || nWidth > LARGEST_SIDE || nHeight > LARGEST_SIDE)
        return false;
    // Only a buffer of unchanged size keeps its block and what is painted on it. Other pictures
    // get a new block even if the size is the same.
    const bool bKeep = m_bForBuffer && m_pSurface && m_size.cx == nWidth && m_size.cy == nHeight;
    std::unique_ptr<SharedPixels> shared;
    if (m_bForBuffer && !(bKeep && m_pShared))   // also when a window was drawn before there was a target
        shared = SharedPixels::Create(target.m_pDisplay, {nWidth, nHeight});
    if (!bKeep || shared)
    {
        cairo_surface_t* pSurface =
            shared ? cairo_image_surface_create_for_data(shared->Get(), CAIRO_FORMAT_ARGB32, nWidth, nHeight,
                                                         nWidth * int(sizeof(uint32_t)))
                   : cairo_image_surface_create(CAIRO_FORMAT_ARGB32, nWidth, nHeight);
        // Nothing of the old picture was touched so far, so it survives a failure.
        if (cairo_surface_status(pSurface) != CAIRO_STATUS_SUCCESS)
            return false;
        // A kept picture comes here only when it moves into a new shared block. Its lines have no
        // padding in this format, so one copy does for both. It has to happen before Take, which
        // frees the old pixels.
        if (bKeep)
            std::copy_n(m_pPixels, size_t(m_nStride) * size_t(nHeight), reinterpret_cast<uint32_t*>(shared->Get()));
        Take(pSurface);
        // Take resets this pointer while it frees the old block, so the new one can be stored only
        // now.
        m_pShared = std::move(shared);
    }
    else if (m_pShared)
        m_pShared->WaitForServer();
    m_target = target;
    m_origin = {};
    // An empty rectangle stands for the whole picture. This also marks Cairo's clip as out of
    // date, which a new context needs.
    SetClip({}, 1);
    return true;
}

bool Image::CopyFrom(IKxImage* pSource)
{
    auto* pImage = static_cast<Image*>(pSource);
    if (pImage == this)
        return m_pSurface != nullptr;
    if (!pImage || !pImage->m_pSurface || !Create(pImage->m_size.cx, pImage->m_size.cy, {}, 0))
        return false;
    // Create made the sizes equal, and with them the strides, so the block is copied in one go.
    std::copy_n(pImage->m_pPixels, size_t(m_nStride) * size_t(m_size.cy), m_pPixels);
    m_itemSize = pImage->m_itemSize;
    m_nDrawMode = pImage->m_nDrawMode;
    return true;
}

void Image::SetClip(KxRect rect, int)
{
    // The clip is fixed in pixels with the origin of this moment; a later SetOrigin does not move
    // it. A rectangle that lies outside the picture gives an empty clip, and then nothing is
    // drawn.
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
        // cairo_clip can only narrow the clip, so the old one must go before a wider one can take
        // its place.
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
    // The places must lie inside the block, as nothing is checked here. An empty rectangle runs no
    // loop.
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
    // The first line is written without a loop condition below, so an empty rectangle has to leave
    // here.
    if (IsEmpty(pixels))
        return;
    const uint32_t* pFirst = GetLine(pixels.top) + pixels.left;
    std::fill(GetLine(pixels.top) + pixels.left, GetLine(pixels.top) + pixels.right, GetColorPixel(nColor, nAlpha));
    // The C library copies a line several times as fast as a loop fills it.
    for (int y = pixels.top + 1; y < pixels.bottom; y++)
        std::copy_n(pFirst, pixels.right - pixels.left, GetLine(y) + pixels.left);
}

void Image::FillGradient(KxRect rect, uint32_t nTop, uint32_t nBottom, int nAlpha)
{
    const int nLines = std::max(1, AddWithinLimits(rect.bottom, -1 - rect.top));
    const KxRect pixels = GetPixelRect(rect);
    for (int y = pixels.top; y < pixels.bottom; y++)
    {
        // The part is measured from the uncut rectangle, so a clip hides lines but does not change
        // their colours.
        const double fPart = double(y - m_origin.y - rect.top) / nLines;
        const auto mix = [&](int nShift)
        {
            const int nFrom = int(nTop >> nShift & 0xFF);
            const int nTo = int(nBottom >> nShift & 0xFF);
            return uint32_t(std::lround(nFrom + (nTo - nFrom) * fPart)) << nShift;
        };
        FillRect({rect.left, y - m_origin.y, rect.right, y - m_origin.y + 1}, mix(0) | mix(8) | mix(16), nAlpha, 255);
    }
}

void Image::BlendRect(KxRect rect, uint32_t nPixel)
{
    ChangePixels(GetPixelRect(rect), [&](uint32_t nBelow) { return BlendPixel(nBelow, nPixel); });
}

void Image::Draw3dRect(KxRect rect, uint32_t nTopLeft, uint32_t nBottomRight, int nAlpha)
{
    if (IsEmpty(rect))
        return;
    const uint32_t nTopLeftPixel = GetColorPixel(nTopLeft, nAlpha);
    const uint32_t nBottomRightPixel = GetColorPixel(nBottomRight, nAlpha);
    // The edges share no pixel when the rectangle has at least two pixels each way, or a
    // translucent corner would be blended twice. The top right and bottom left corners belong to
    // the second colour.
    BlendRect({rect.left, rect.top, rect.right - 1, rect.top + 1}, nTopLeftPixel);
    BlendRect({rect.left, rect.top + 1, rect.left + 1, rect.bottom - 1}, nTopLeftPixel);
    BlendRect({rect.right - 1, rect.top, rect.right, rect.bottom}, nBottomRightPixel);
    BlendRect({rect.left, rect.bottom - 1, rect.right - 1, rect.bottom}, nBottomRightPixel);
}

void Image::DrawLine(int x1, int y1, int x2, int y2, uint32_t nColor, int nAlpha)
{
    const uint32_t nPixel = GetColorPixel(nColor, nAlpha);
    // The end point is left out in both directions: from 5 to 2 the pixels 5, 4 and 3 are drawn.
    // If both points are the same, nothing is.
    if (y1 == y2)
        return BlendRect(x1 < x2 ? KxRect{x1, y1, x2, y1 + 1} : KxRect{x2 + 1, y1, x1 + 1, y1 + 1}, nPixel);
    if (x1 == x2)
        return BlendRect(y1 < y2 ? KxRect{x1, y1, x1 + 1, y2} : KxRect{x1, y2 + 1, x1 + 1, y1 + 1}, nPixel);

    // One pixel for each step of the longer side, only where the clip is.
    const int64_t nWidth = int64_t(x2) - x1;
    const int64_t nHeight = int64_t(y2) - y1;
    const int64_t nSteps = std::max(std::abs(nWidth), std::abs(nHeight));
    const KxPoint start{AddWithinLimits(x1, m_origin.x), AddWithinLimits(y1, m_origin.y)};
    const bool bFlat = std::abs(nWidth) >= std::abs(nHeight);
    const int64_t nLow = bFlat ? int64_t(m_clip.left) - start.x : int64_t(m_clip.top) - start.y;
    const int64_t nHigh = bFlat ? int64_t(m_clip.right) - start.x : int64_t(m_clip.bottom) - start.y;
    const bool bForward = (bFlat ? nWidth : nHeight) > 0;
    // Forward, step n lies at start + n; backward, at start - n, which turns the limits round.
    // From 100 leftwards with a clip of 0 to 50, the steps run from 51 to 100 and hit the pixels
    // 49 to 0.
    const int64_t nFirst = std::max(bForward ? nLow : 1 - nHigh, int64_t(0));
    const int64_t nEnd = std::min(bForward ? nHigh : 1 - nLow, nSteps);
    const auto getPart = [nSteps](int64_t nLength, int64_t n)
    { return std::lround(double(nLength) * double(n) / double(nSteps)); };
    for (int64_t n = nFirst; n < nEnd; n++)
    {
        const int64_t x = start.x + getPart(nWidth, n);
        const int64_t y = start.y + getPart(nHeight, n);
        // The steps were limited along the longer side only, so the other one is still checked
        // here.
        if (x >= m_clip.left && x < m_clip.right && y >= m_clip.top && y < m_clip.bottom)
            GetLine(int(y))[x] = BlendPixel(GetLine(int(y))[x], nPixel);
    }
}

void Image::Blend(uint32_t nColor)
{
    const auto tint = [&](uint32_t nPixel)
    {
        // Multiplies and rounds: 200 with a part of 128 gives 100, and a part of 255 changes
        // nothing. The colour has red in its lowest byte, the pixel in its third, hence the
        // crossed shifts below.
        const auto channel = [&](int nShift, uint32_t nPart)
        { return ((nPixel >> nShift & 0xFF) * (nPart & 0xFF) + 127) / 255 << nShift; };
        return (nPixel & 0xFF000000) | channel(16, nColor) | channel(8, nColor >> 8) | channel(0, nColor >> 16);
    };
    ChangePixels(GetBounds(), tint);
}

void Image::AdjustColors(int nRed, int nGreen, int nBlue)
{
    const auto adjust = [&](uint32_t nPixel)
    {
        // Adding to premultiplied channels could lift them above the opacity, so the sum is made
        // on straight ones. The inner clamp keeps a huge change from overflowing the sum.
        const uint32_t nStraight = GetStraightPixel(nPixel);
        const auto channel = [&](int nShift, int nChange) {
            return uint32_t(std::clamp(int(nStraight >> nShift & 0xFF) + std::clamp(nChange, -255, 255), 0, 255))
                   << nShift;
        };
        return PremultiplyPixel((nStraight & 0xFF000000) | channel(16, nRed) | channel(8, nGreen) | channel(0, nBlue));
    };
    ChangePixels(GetBounds(), adjust);
}

// Text leaves the opacity right by itself, so pixels that hold nothing stay as they are: rounded corners would turn
// black.
void Image::SetAlpha(int nAlpha, KxRect rect)
{
    const uint32_t nAlphaBits = uint32_t(std::clamp(nAlpha, 0, 255)) << 24;
    const auto change = [&](uint32_t nPixel)
    {
        // Pixels that have the wanted opacity already are spared the way through straight colours.
        const bool bLeave = nPixel >> 24 == 0 || (nPixel & 0xFF000000) == nAlphaBits;
        return bLeave ? nPixel : PremultiplyPixel((GetStraightPixel(nPixel) & 0xFFFFFF) | nAlphaBits);
    };
    // An empty rectangle means the clip here, not the whole picture.
    ChangePixels(IsEmpty(rect) ? m_clip : GetPixelRect(rect), change);
}

void Image::FadeVertically(double fTop, double fBottom)
{
    for (int y = 0; y < m_size.cy; y++)
    {
        // Dividing by one less than the height gives the last line exactly fBottom. From 1 to 0
        // over five lines the factors are 255, 191, 128, 64 and 0.
        const double fOpacity = fTop + (fBottom - fTop) * y / std::max(1, m_size.cy - 1);
        const auto nAlpha = uint32_t(std::lround(std::clamp(fOpacity, 0.0, 1.0) * 255));
        ChangePixels({0, y, m_size.cx, y + 1}, [&](uint32_t nPixel) { return ScalePixel(nPixel, nAlpha); });
    }
}

uint32_t Image::GetPixel(int x, int y)
{
    // Reading heeds the origin but not the clip, while SetPixel writes only inside the clip.
    // Outside the picture the answer is 0.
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
    // Cairo may hold back drawing, so it has to finish before others look at the memory. EndPixels
    // then tells it that the memory has changed.
    cairo_surface_flush(m_pSurface);
    *pPixels = {m_pPixels, m_size.cx, m_size.cy, m_nStride * int(sizeof(uint32_t)), m_origin, m_clip};
    return true;
}

void Image::EndPixels()
{
    if (m_pSurface)
        cairo_surface_mark_dirty(m_pSurface);
}
