/*
 * Looks for the extension first and, failing that, for a first monitor whose name begins with
 * XWAYLAND, such as XWAYLAND0.
 */
#include "platform/tools/display/Xwayland.h"

#include <X11/Xlib.h>
#include <X11/extensions/Xrandr.h>
#include <string_view>

// Xwayland has an extension of that name; before version 23.1 only its monitors tell.
bool IsXwayland(_XDisplay* pDisplay)
{
    int nOpcode, nEvents, nErrors;
    if (XQueryExtension(pDisplay, "XWAYLAND", &nOpcode, &nEvents, &nErrors))
        return true;
    // Only active monitors are asked for; without one there is no name to compare and the answer
    // is false.
    int nMonitors = 0;
    XRRMonitorInfo* pMonitors = XRRGetMonitors(pDisplay, DefaultRootWindow(pDisplay), True, &nMonitors);
    char* pName = nMonitors > 0 ? XGetAtomName(pDisplay, pMonitors->name) : nullptr;
    const bool bFound = pName && std::string_view(pName).starts_with("XWAYLAND");
    XFree(pName);
    XRRFreeMonitors(pMonitors);
    return bFound;
}
