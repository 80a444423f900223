/*
 * Brings pictures to X11 windows and copies the screen into a picture. PaintTo sends the pixels as
 * they are through PutPixels if the screen has the same layout, and otherwise lets Cairo convert
 * them in PaintSurface. PaintDragImage goes through Cairo as well, because it blends with what the
 * window shows. Before Cairo touches a display, IsAlive asks the server for an answer.
 */
#include "platform/image/Image.h"
#include "platform/image/Desktop.h"
#include "platform/image/Rects.h"
#include "platform/image/SharedPixels.h"

#include <X11/Xutil.h>
#include <bit>
#include <cairo-xlib.h>

namespace
{

// Windows of the toolkit, like the root window, have the screen's own visual.
Visual* GetVisual(_XDisplay* pDisplay)
{
    return DefaultVisual(pDisplay, DefaultScreen(pDisplay));
}

cairo_surface_t* CreateWindowSurface(const KxDrawTarget& target, int nWidth, int nHeight)
{
    return cairo_xlib_surface_create(target.m_pDisplay, target.m_nWindow, GetVisual(target.m_pDisplay), nWidth,
                                     nHeight);
}

// Whether the screen takes pixels as they lie in memory, as nearly all do.
bool TakesPixels(_XDisplay* pDisplay)
{
    // The masks and the depth have to match the order of the channels in the picture's 32 bit
    // pixels, since PutPixels converts nothing.
    const Visual* pVisual = GetVisual(pDisplay);
    return pVisual->red_mask == 0xFF0000 && pVisual->green_mask == 0xFF00 && pVisual->blue_mask == 0xFF &&
           DefaultDepth(pDisplay, DefaultScreen(pDisplay)) == 24;
}

// Cairo may use a display only while it answers: libXext frees memory twice when it is asked for the extensions of a
// broken connection.
bool IsAlive(_XDisplay* pDisplay)
{
    Window nRoot = 0;
    int x, y;
    unsigned nWidth, nHeight, nBorder, nDepth;
    // This request waits for a reply, so it notices a connection that is gone, at the cost of a
    // round trip to the server.
    return XGetGeometry(pDisplay, DefaultRootWindow(pDisplay), &nRoot, &x, &y, &nWidth, &nHeight, &nBorder, &nDepth) !=
           0;
}

bool PaintSurface(const KxDrawTarget& target, KxPoint position, uint32_t* pPixels, cairo_format_t format, KxSize size,
                  int nStride)
{
    if (!IsAlive(target.m_pDisplay))
        return false;
    cairo_surface_t* pSurface = cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pPixels), format,
                                                                    size.cx, size.cy, nStride);
    // Cairo cuts drawing to the size it is told, so the surface reaches just to the picture's far
    // corner: at 30 with a width of 100 it is 130 wide.
    cairo_surface_t* pWindow =
        CreateWindowSurface(target, AddWithinLimits(position.x, size.cx), AddWithinLimits(position.y, size.cy));
    cairo_t* pCairo = cairo_create(pWindow);
    cairo_set_source_surface(pCairo, pSurface, position.x, position.y);
    cairo_paint(pCairo);
    cairo_destroy(pCairo);
    cairo_surface_destroy(pWindow);
    cairo_surface_destroy(pSurface);
    return true;
}

}   // namespace

void Image::PutPixels(const KxDrawTarget& target, KxPoint position, const KxRect& part)
{
    // Only describes the picture's own pixels, without copying them. XDestroyImage must not be
    // called on it, as it would free them.
    XImage image{};
    image.width = m_nStride;
    image.height = m_size.cy;
    image.format = ZPixmap;
    image.data = reinterpret_cast<char*>(m_pPixels);
    image.byte_order = std::endian::native == std::endian::little ? LSBFirst : MSBFirst;
    image.bitmap_unit = image.bitmap_pad = image.bits_per_pixel = 32;
    image.depth = 24;
    // Lines are found by the stride and not by the width of the part, so any part can be sent from
    // the same description.
    image.bytes_per_line = m_nStride * int(sizeof(uint32_t));
    // Checks the fields and fills in the functions that Xlib calls, so it has to come after they
    // are set.
    XInitImage(&image);
    if (m_pShared)
        m_pShared->Put(target, image, position, part);
    else
        XPutImage(target.m_pDisplay, target.m_nWindow, target.m_pContext, &image, part.left, part.top, position.x,
                  position.y, unsigned(part.right - part.left), unsigned(part.bottom - part.top));
}

bool Image::PaintTo(KxDrawTarget target, KxRect destination, KxRect source, int)
{
    const KxRect part = Intersect(source, GetBounds());
    if (!m_pSurface || !target.m_pDisplay || !target.m_nWindow || !target.m_pContext || IsEmpty(part) ||
        IsEmpty(destination))
        return false;
    const KxSize size = ::GetSize(part);
    const KxSize newSize = ::GetSize(destination);
    // The uncut source is compared, so a source that reaches beyond the picture is not stretched
    // just because its part is smaller.
    if (::GetSize(source).cx != newSize.cx || ::GetSize(source).cy != newSize.cy)
    {
        Image scaled;
        // The sizes are equal in the inner call, so it goes no deeper. Places that the source does
        // not cover stay empty in the scaled picture.
        return scaled.Create(newSize.cx, newSize.cy, {}, 0) && DrawPixels(source, &scaled, scaled.GetBounds(), 1.0) &&
               scaled.PaintTo(target, destination, scaled.GetBounds(), 0);
    }

    // Shifts by what was cut off: a source from -5 drawn at 100 starts with pixel 0 at 105.
    const KxPoint position{destination.left + part.left - source.left, destination.top + part.top - source.top};
    if (TakesPixels(target.m_pDisplay))
        PutPixels(target, position, part);
    else if (!PaintSurface(target, position, GetLine(part.top) + part.left, CAIRO_FORMAT_RGB24, size,
                           m_nStride * int(sizeof(uint32_t))))
        return false;
    // Xlib collects requests, and without this the picture might appear only with a later one.
    XFlush(target.m_pDisplay);
    return true;
}

bool Image::PaintDragImage(KxDrawTarget target, KxPoint position)
{
    const int nStride = m_nStride * int(sizeof(uint32_t));
    if (!m_pSurface || !target.m_pDisplay || !target.m_nWindow ||
        !PaintSurface(target, position, m_pPixels, CAIRO_FORMAT_ARGB32, m_size, nStride))
        return false;
    XFlush(target.m_pDisplay);
    return true;
}

bool Image::GrabScreen(KxRect rect, int, int, int nOpacity, int, int, int)
{
    _XDisplay* pDisplay = Desktop::GetDisplay();
    // Create comes last, so the old picture is lost only when there is a living display and
    // something to grab.
    if (!pDisplay || !IsAlive(pDisplay) || IsEmpty(rect) || !Create(::GetSize(rect).cx, ::GetSize(rect).cy, {}, 0))
        return false;
    const int nScreen = DefaultScreen(pDisplay);
    const KxDrawTarget root{pDisplay, RootWindow(pDisplay, nScreen), nullptr};
    cairo_surface_t* pSurface =
        CreateWindowSurface(root, DisplayWidth(pDisplay, nScreen), DisplayHeight(pDisplay, nScreen));
    // Moves the screen so that the corner of the rectangle falls on 0, 0: with a left side of 200,
    // column 200 becomes column 0. What lies beyond the screen stays empty.
    cairo_set_source_surface(m_pCairo, pSurface, -rect.left, -rect.top);
    cairo_paint_with_alpha(m_pCairo, nOpacity / 255.0);
    // A Cairo context keeps its first error, so one look at the end covers the steps before.
    const bool bGrabbed = cairo_status(m_pCairo) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(pSurface);
    return bGrabbed;
}
