#pragma once

#include <cairo.h>

struct _XDisplay;

// What the desktop says, asked through the display service of the tools library.
namespace Desktop
{
_XDisplay* GetDisplay();                     // null without one
double GetScale();                           // 1.0 without a display
cairo_font_options_t* CreateFontOptions();   // how letters are smoothed and hinted; the caller destroys them
}   // namespace Desktop
