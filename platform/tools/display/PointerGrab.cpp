/*
 * Holds an X pointer grab while a menu is set and picks out presses beside the program's windows.
 * SetMenu grabs or ungrabs at once unless a button is held; then OnButton does it at the release.
 * During a press the grab moves to the pressed window, and the last release returns it to the menu
 * or ends it.
 */
#include "platform/tools/display/PointerGrab.h"

#include "platform/tools/display/Connection.h"

#include <X11/Xlib.h>

static constexpr unsigned BUTTONS = Button1Mask | Button2Mask | Button3Mask;

static bool IsBesideWindow(const XButtonEvent& button)
{
    // A press beside this client's windows is reported relative to the grabbing window, so it
    // falls outside 0 to width - 1 or height - 1. A failed query counts as beside.
    Window nRoot;
    int x, y;
    unsigned nWidth, nHeight, nBorder, nDepth;
    return !XGetGeometry(button.display, button.window, &nRoot, &x, &y, &nWidth, &nHeight, &nBorder, &nDepth) ||
           button.x < 0 || button.y < 0 || button.x >= int(nWidth) || button.y >= int(nHeight);
}

// A pressed window keeps the pointer until the button is released.
void PointerGrab::SetMenu(unsigned long nWindow)
{
    if (nWindow == m_nMenu)
        return;
    m_nMenu = nWindow;
    Window nRoot, nChild;
    int x, y;
    unsigned nButtons = 0;
    XQueryPointer(m_connection.Get(), DefaultRootWindow(m_connection.Get()), &nRoot, &nChild, &x, &y, &x, &y,
                  &nButtons);
    if (!(nButtons & BUTTONS))
        Update();
}

void PointerGrab::Update()
{
    if (m_nMenu)
        m_bGrabbed = Grab(m_nMenu, true);
    else if (m_bGrabbed)
    {
        XUngrabPointer(m_connection.Get(), CurrentTime);
        m_bGrabbed = false;
    }
}

bool PointerGrab::Grab(unsigned long nWindow, bool bForAllWindows)
{
    return XGrabPointer(m_connection.Get(), nWindow, bForAllWindows,
                        ButtonPressMask | ButtonReleaseMask | PointerMotionMask | PointerMotionHintMask, GrabModeAsync,
                        GrabModeAsync, None, None, CurrentTime) == GrabSuccess;
}

// A window that is pressed gets all that follows until the button is released. The X server sees to that only while
// nobody has the pointer.
bool PointerGrab::OnButton(const XEvent& event)
{
    const XButtonEvent& button = event.xbutton;
    if (button.button > Button3 || (!m_nMenu && !m_bGrabbed))
        return false;
    // The state is from before the event: releasing Button3 alone still has Button3Mask set, which
    // Button1Mask << 2 removes, leaving 0.
    const unsigned nOthers = button.state & BUTTONS & ~(unsigned(Button1Mask) << (button.button - Button1));
    if (nOthers)
        return false;
    if (button.type == ButtonRelease)
        Update();
    else if (m_bGrabbed && IsBesideWindow(button))
        return true;
    else if (m_bGrabbed)
        Grab(button.window, false);
    return false;
}

void PointerGrab::Forget(unsigned long nWindow)
{
    // m_bGrabbed stays, so the next release can still ungrab.
    if (m_nMenu == nWindow)
        m_nMenu = 0;
}

void PointerGrab::Reset()
{
    m_nMenu = 0;
    m_bGrabbed = false;
}
