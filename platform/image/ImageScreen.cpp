#include "platform/image/Desktop.h"
#include "platform/image/Image.h"
#include "platform/image/Rects.h"

#include <cairo-xlib.h>

// Windows of the toolkit, like the root window, have the screen's own visual.
static cairo_surface_t* CreateWindowSurface(const KxDrawTarget& target, int nWidth, int nHeight)
{
    Visual* visual = DefaultVisual(target.m_pDisplay, DefaultScreen(target.m_pDisplay));
    return cairo_xlib_surface_create(target.m_pDisplay, target.m_nWindow, visual, nWidth, nHeight);
}

bool Image::PaintTo(KxDrawTarget target, KxRect destination, KxRect source, int)
{
    const KxRect part = Intersect(source, GetBounds());
    if (!m_pSurface || !target.m_pDisplay || !target.m_nWindow || IsEmpty(part) || IsEmpty(destination))
        return false;
    const KxSize size = ::GetSize(source);
    const KxSize newSize = ::GetSize(destination);

    cairo_surface_t* window = CreateWindowSurface(target, destination.right, destination.bottom);
    cairo_t* cairo = cairo_create(window);
    cairo_rectangle(cairo, destination.left, destination.top, newSize.cx, newSize.cy);
    cairo_clip(cairo);
    cairo_translate(cairo, destination.left, destination.top);
    cairo_scale(cairo, double(newSize.cx) / size.cx, double(newSize.cy) / size.cy);
    cairo_set_source_surface(cairo, m_pSurface, -source.left, -source.top);
    cairo_set_operator(cairo, CAIRO_OPERATOR_SOURCE);
    cairo_paint(cairo);
    const bool painted = cairo_status(cairo) == CAIRO_STATUS_SUCCESS;
    cairo_destroy(cairo);
    cairo_surface_destroy(window);
    XFlush(target.m_pDisplay);
    return painted;
}

bool Image::PaintDragImage(KxDrawTarget target, KxPoint position)
{
    if (!m_pSurface || !target.m_pDisplay || !target.m_nWindow)
        return false;
    cairo_surface_t* window =
        CreateWindowSurface(target, AddWithinLimits(position.x, m_size.cx), AddWithinLimits(position.y, m_size.cy));
    cairo_t* cairo = cairo_create(window);
    cairo_set_source_surface(cairo, m_pSurface, position.x, position.y);
    cairo_paint(cairo);
    const bool painted = cairo_status(cairo) == CAIRO_STATUS_SUCCESS;
    cairo_destroy(cairo);
    cairo_surface_destroy(window);
    XFlush(target.m_pDisplay);
    return painted;
}

bool Image::GrabScreen(KxRect rect, int, int, int nOpacity, int, int, int)
{
    _XDisplay* display = Desktop::GetDisplay();
    if (!display || IsEmpty(rect) || !Create(::GetSize(rect).cx, ::GetSize(rect).cy, {}, 0))
        return false;
    const int screen = DefaultScreen(display);
    const KxDrawTarget root{display, RootWindow(display, screen), nullptr};
    cairo_surface_t* surface = CreateWindowSurface(root, DisplayWidth(display, screen), DisplayHeight(display, screen));
    cairo_set_source_surface(m_pCairo, surface, -rect.left, -rect.top);
    cairo_paint_with_alpha(m_pCairo, nOpacity / 255.0);
    const bool grabbed = cairo_status(m_pCairo) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(surface);
    return grabbed;
}
