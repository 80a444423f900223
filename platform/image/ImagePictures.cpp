/*
 * Reads and writes PNG pictures, and draws one picture onto another with scaling and opacity. Draw
 * and DrawItem work out which rectangles belong together, and like DrawPart they end in
 * DrawPixels, which paints with the target's Cairo context. Source rectangles are pixels of this
 * picture, while destinations are moved by the target's origin and cut to its clip.
 */
#include "platform/image/Image.h"
#include "interfaces/IKxDllBuffer.h"
#include "platform/image/Rects.h"
#include "platform/text/Utf8.h"

#include <cmath>
#include <string>

namespace
{

// Cairo delivers the file in pieces, one call for each.
cairo_status_t Append(void* pBytes, const unsigned char* pData, unsigned int nBytes)
{
    static_cast<std::string*>(pBytes)->append(reinterpret_cast<const char*>(pData), nBytes);
    return CAIRO_STATUS_SUCCESS;
}

// Where a part of the source ends up when the whole source is stretched to the destination.
KxRect GetDestinationOf(const KxRect& part, const KxRect& source, const KxRect& destination)
{
    // Multiplies before it divides, in 64 bits because the product may not fit into an int. With a
    // source of 0 to 10 and a destination of 100 to 120, 5 becomes 110. The source must not be
    // empty, or this would divide by zero.
    const auto map = [](int nValue, int nFrom, int nTo, int nNewFrom, int nNewTo)
    { return nNewFrom + int(int64_t(nValue - nFrom) * (nNewTo - nNewFrom) / (nTo - nFrom)); };
    const auto mapX = [&](int x) { return map(x, source.left, source.right, destination.left, destination.right); };
    const auto mapY = [&](int y) { return map(y, source.top, source.bottom, destination.top, destination.bottom); };
    return {mapX(part.left), mapY(part.top), mapX(part.right), mapY(part.bottom)};
}

}   // namespace

bool Image::Load(const wchar_t* pFileName, void*, int, int, int, void*, int, bool, bool)
{
    if (!pFileName)
        return false;
    cairo_surface_t* pPicture = cairo_image_surface_create_from_png(ToPath(pFileName).c_str());
    const int nWidth = cairo_image_surface_get_width(pPicture);
    const int nHeight = cairo_image_surface_get_height(pPicture);
    // Cairo returns a surface even on failure, so the status decides, and the surface is destroyed
    // either way. Create runs only for a readable file, so a bad one leaves the old picture alone.
    const bool bLoaded = cairo_surface_status(pPicture) == CAIRO_STATUS_SUCCESS && Create(nWidth, nHeight, {}, 0);
    if (bLoaded)
    {
        // A picture without transparency comes in another format.
        cairo_set_source_surface(m_pCairo, pPicture, 0, 0);
        cairo_paint(m_pCairo);
    }
    cairo_surface_destroy(pPicture);
    return bLoaded;
}

bool Image::Save(IKxDllBuffer* pBuffer, uint32_t nFormat)
{
    std::string bytes;
    if (!m_pSurface || !pBuffer || nFormat != 0 ||
        cairo_surface_write_to_png_stream(m_pSurface, Append, &bytes) != CAIRO_STATUS_SUCCESS)
        return false;
    // The size must be known before the buffer can be prepared, which is why the bytes were
    // collected first. A null pointer afterwards is taken as failure.
    pBuffer->SetSize(int64_t(bytes.size()));
    if (!pBuffer->GetData())
        return false;
    bytes.copy(reinterpret_cast<char*>(pBuffer->GetData()), bytes.size());
    return true;
}

bool Image::DrawPixels(KxRect source, IKxImage* pTarget, KxRect destination, double fOpacity)
{
    auto* pImage = static_cast<Image*>(pTarget);
    const KxRect part = Intersect(source, GetBounds());
    if (!m_pSurface || !pImage || !pImage->m_pSurface || IsEmpty(part) || IsEmpty(destination))
        return false;
    if (pImage == this)
    {
        // Cairo would read pixels that it is just writing, so a copy becomes the source. It brings
        // the draw mode along, and the opacity is passed on. If copying fails, the copy has no
        // surface and the inner call returns false.
        Image copy;
        copy.CopyFrom(this);
        return copy.DrawPixels(source, pTarget, destination, fOpacity);
    }
    // What the source loses at the picture's edges, the destination loses in proportion: a source
    // of -10 to 10 drawn to 0 to 40 shrinks to 20 to 40.
    destination = Move(GetDestinationOf(part, source, destination), pImage->m_origin);
    // Nothing to see counts as success. This also stops a destination that shrank to no width or
    // height, whose scale of zero would leave the target's context in a lasting error.
    if (IsEmpty(Intersect(destination, pImage->m_clip)))
        return true;

    // The part has a surface of its own, so that its neighbours do not shine through its edges when it is scaled.
    const KxSize size = ::GetSize(part);
    const KxSize newSize = ::GetSize(destination);
    cairo_surface_t* pPixels =
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(GetLine(part.top) + part.left),
                                            CAIRO_FORMAT_ARGB32, size.cx, size.cy, m_nStride * int(sizeof(uint32_t)));
    cairo_t* pCairo = pImage->GetClippedCairo();
    // Restoring brings back the target's clip and scale, so m_bCairoClipped stays true to the
    // context.
    cairo_save(pCairo);
    // The paint below fills the whole clip and the padded source has no end, so this rectangle is
    // what bounds the drawing.
    cairo_rectangle(pCairo, destination.left, destination.top, newSize.cx, newSize.cy);
    cairo_clip(pCairo);
    cairo_translate(pCairo, destination.left, destination.top);
    cairo_scale(pCairo, double(newSize.cx) / size.cx, double(newSize.cy) / size.cy);
    cairo_set_source_surface(pCairo, pPixels, 0, 0);
    // Repeats the border pixels outwards; otherwise scaling would mix transparency into the edges.
    cairo_pattern_set_extend(cairo_get_source(pCairo), CAIRO_EXTEND_PAD);
    cairo_set_operator(pCairo, m_nDrawMode & KX_DRAW_REPLACE ? CAIRO_OPERATOR_SOURCE : CAIRO_OPERATOR_OVER);
    cairo_paint_with_alpha(pCairo, fOpacity);
    cairo_restore(pCairo);
    cairo_surface_destroy(pPixels);
    return true;
}

bool Image::DrawPart(KxRect source, IKxImage* pTarget, KxRect destination)
{
    return DrawPixels(source, pTarget, destination, m_nOpacity / 255.0);
}

bool Image::Draw(IKxImage* pTarget, KxRect destination, int nFit)
{
    if (nFit && m_pSurface && !IsEmpty(destination))
    {
        const KxSize room = ::GetSize(destination);
        double x = double(room.cx) / m_size.cx;
        double y = double(room.cy) / m_size.cy;
        // A picture of 100 by 50 in a room of 300 by 300 has factors 3 and 6; the smaller gives
        // 300 by 150, placed 75 below the top. If it may not be enlarged either, it stays 100 by
        // 50.
        if (nFit & KX_FIT_PROPORTIONS)
            x = y = std::min(x, y);
        if (nFit & KX_FIT_NO_ENLARGING)
        {
            x = std::min(x, 1.0);
            y = std::min(y, 1.0);
        }
        // A very flat picture could round to nothing, hence at least one pixel.
        const KxSize size{std::max(1, int(std::lround(m_size.cx * x))), std::max(1, int(std::lround(m_size.cy * y)))};
        destination.left += (room.cx - size.cx) / 2;
        destination.top += (room.cy - size.cy) / 2;
        destination.right = destination.left + size.cx;
        destination.bottom = destination.top + size.cy;
    }
    return DrawPart(GetBounds(), pTarget, destination);
}

bool Image::DrawItem(int nItem, IKxImage* pTarget, KxRect destination, int, int, double fOpacity)
{
    // Without a size of their own the items are square.
    const KxSize size = m_itemSize.cx > 0 && m_itemSize.cy > 0 ? m_itemSize : KxSize{m_size.cy, m_size.cy};
    // Only whole items count: a width of 100 with items of 16 holds the numbers 0 to 5. The width
    // is checked first because it divides.
    if (nItem < 0 || size.cx < 1 || nItem >= m_size.cx / size.cx)
        return false;
    return DrawPixels({nItem * size.cx, 0, (nItem + 1) * size.cx, size.cy}, pTarget, destination,
                      fOpacity * m_nOpacity / 255.0);
}
