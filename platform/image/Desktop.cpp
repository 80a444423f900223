/*
 * Asks the tools library anew on each call, and falls back to a null display, a scale of 1.0 or
 * cairo's default font options when a step on the way yields nothing.
 */
#include "platform/image/Desktop.h"

#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxTools.h"
#include "platform/LoadedTools.h"

#include <cairo-xlib.h>

static IKxDisplayService* GetDisplayService()
{
    IKxTools* pTools = GetLoadedTools();
    return pTools ? pTools->GetDisplayService(true) : nullptr;
}

_XDisplay* Desktop::GetDisplay()
{
    IKxDisplayService* pService = GetDisplayService();
    return pService ? pService->GetDisplay(0) : nullptr;
}

double Desktop::GetScale()
{
    IKxDisplayService* pService = GetDisplayService();
    IKxDpiScaler* pScaler = pService ? pService->GetDpiScaler(true) : nullptr;
    const double fScale = pScaler ? pScaler->GetScale(0) : 1.0;
    // The comparison is false for a NaN too, which thus becomes 1.0.
    return fScale > 0 ? fScale : 1.0;
}

cairo_font_options_t* Desktop::CreateFontOptions()
{
    cairo_font_options_t* pOptions = cairo_font_options_create();
    _XDisplay* pDisplay = GetDisplay();
    if (!pDisplay)
        return pOptions;
    const int nScreen = DefaultScreen(pDisplay);
    // Nothing is drawn: a 1 x 1 surface on the root window is enough for cairo to look up the
    // screen's font settings, and destroying it leaves the window alone.
    cairo_surface_t* pRoot =
        cairo_xlib_surface_create(pDisplay, RootWindow(pDisplay, nScreen), DefaultVisual(pDisplay, nScreen), 1, 1);
    cairo_surface_get_font_options(pRoot, pOptions);
    cairo_surface_destroy(pRoot);
    return pOptions;
}
