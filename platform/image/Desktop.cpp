#include "platform/image/Desktop.h"

#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxTools.h"
#include "platform/LoadedTools.h"

#include <cairo-xlib.h>

static IKxDisplayService* GetDisplayService()
{
    IKxTools* tools = GetLoadedTools();
    return tools ? tools->GetDisplayService(true) : nullptr;
}

_XDisplay* Desktop::GetDisplay()
{
    IKxDisplayService* service = GetDisplayService();
    return service ? service->GetDisplay(0) : nullptr;
}

double Desktop::GetScale()
{
    IKxDisplayService* service = GetDisplayService();
    IKxDpiScaler* scaler = service ? service->GetDpiScaler(true) : nullptr;
    const double scale = scaler ? scaler->GetScale(0) : 1.0;
    return scale > 0 ? scale : 1.0;
}

cairo_font_options_t* Desktop::CreateFontOptions()
{
    cairo_font_options_t* options = cairo_font_options_create();
    _XDisplay* display = GetDisplay();
    if (!display)
        return options;
    const int screen = DefaultScreen(display);
    cairo_surface_t* root =
        cairo_xlib_surface_create(display, RootWindow(display, screen), DefaultVisual(display, screen), 1, 1);
    cairo_surface_get_font_options(root, options);
    cairo_surface_destroy(root);
    return options;
}
