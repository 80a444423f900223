/*
 * Lets a paint function draw straight on a picture's pixels. Paint holds them between BeginPixels
 * and EndPixels; PaintPixels lays a cairo surface over them, clips it and passes on a canvas that
 * starts at the rectangle's corner. PaintedStrip goes the same way to fill its own picture, one
 * state after another.
 */
#include "platform/tools/skin/Painter.h"

#include "interfaces/IKxImageApp.h"
#include "platform/tools/skin/Canvas.h"
#include "platform/tools/skin/Screen.h"

#include <algorithm>

namespace
{

// Beyond this no picture reaches, and the coordinates of the drawing library end soon after.
constexpr int64_t LIMIT = 1 << 20;

}   // namespace

static int MoveAndLimit(int nValue, int nOrigin)
{
    // Added in 64 bits, as the sum may not fit an int: 2000000000 ends up as 1048576.
    return int(std::clamp(int64_t(nValue) + nOrigin, -LIMIT, LIMIT));
}

static void PaintPixels(const KxImagePixels& pixels, KxRect rect, int nOpacity, PaintFunction pFunction, int nState)
{
    const int x = MoveAndLimit(rect.left, pixels.m_origin.x);
    const int y = MoveAndLimit(rect.top, pixels.m_origin.y);
    // Sizes come from the limited edges, so that x + nWidth below cannot overflow.
    const int nWidth = MoveAndLimit(rect.right, pixels.m_origin.x) - x;
    const int nHeight = MoveAndLimit(rect.bottom, pixels.m_origin.y) - y;
    const KxRect& clip = pixels.m_clip;
    if (nWidth <= 0 || nHeight <= 0 || x >= clip.right || y >= clip.bottom || x + nWidth <= clip.left ||
        y + nHeight <= clip.top)
        return;
    auto* pBytes = reinterpret_cast<unsigned char*>(pixels.m_pPixels);
    cairo_surface_t* pSurface = cairo_image_surface_create_for_data(pBytes, CAIRO_FORMAT_ARGB32, pixels.m_nWidth,
                                                                    pixels.m_nHeight, pixels.m_nStride);
    cairo_t* pCairo = cairo_create(pSurface);
    // Two clips in a row leave what both cover. They are set before the translation, in the
    // picture's coordinates.
    cairo_rectangle(pCairo, clip.left, clip.top, clip.right - clip.left, clip.bottom - clip.top);
    cairo_clip(pCairo);
    cairo_rectangle(pCairo, x, y, nWidth, nHeight);
    cairo_clip(pCairo);
    // Shapes may lie on top of each other, like a disc on its edge. They are drawn opaque into a
    // group and faded together, or the lower ones would show through.
    if (nOpacity < 255)
        cairo_push_group(pCairo);
    cairo_translate(pCairo, x, y);
    Canvas canvas(pCairo, nWidth, nHeight, GetScreenScale());
    pFunction(canvas, nState);
    if (nOpacity < 255)
    {
        cairo_pop_group_to_source(pCairo);
        cairo_paint_with_alpha(pCairo, std::max(nOpacity, 0) / 255.0);
    }
    // The surface only borrows the bytes, so it has to go before Paint calls EndPixels.
    cairo_destroy(pCairo);
    cairo_surface_destroy(pSurface);
}

bool Paint(IKxImage* pImage, KxRect rect, int nOpacity, PaintFunction pFunction, int nState)
{
    KxImagePixels pixels;
    if (!pImage || !pImage->BeginPixels(&pixels))
        return false;
    PaintPixels(pixels, rect, nOpacity, pFunction, nState);
    pImage->EndPixels();
    return true;
}

IKxImage* PaintedStrip::Get(KxSize size, int nStates, PaintFunction pFunction)
{
    if (!m_pImage)
    {
        IKxImageApp* pImageApp = GetImageLibrary();
        m_pImage.reset(pImageApp ? pImageApp->CreateImage() : nullptr);
    }
    // Only the size is compared. One strip must therefore be asked for the same function and
    // number of states each time.
    if (!m_pImage || (m_size.cx == size.cx && m_size.cy == size.cy))
        return m_pImage.get();
    if (!m_pImage->Create(size.cx * nStates, size.cy, {}, 0))
        return nullptr;
    // Noted only once the pixels exist, so a failed size is tried again at the next call.
    m_size = size;
    // State n starts at n widths: with 24 pixels, state 2 covers 48 to 72.
    for (int n = 0; n < nStates; n++)
        Paint(m_pImage.get(), {n * size.cx, 0, (n + 1) * size.cx, size.cy}, 255, pFunction, n);
    m_pImage->SetItemSize(size, 0, 0, 0);
    return m_pImage.get();
}

int PaintedStrip::GetOpacity() const
{
    return m_pImage ? m_pImage->GetOpacity() : 255;
}
