#pragma once

// The one place that includes Xlib. Its macros would break enumerations and GoogleTest, so they end here: write 0 for
// None and Success, true and false, int for Bool and Status.
#include <X11/Xlib.h>

#include <X11/Xatom.h>
#include <X11/Xutil.h>
#include <X11/cursorfont.h>
#include <X11/extensions/Xrandr.h>
#include <X11/extensions/shape.h>
#include <X11/keysym.h>

#undef None
#undef Bool
#undef Status
#undef Success
#undef True
#undef False
#undef Always
#undef Complex
#undef Unsorted
