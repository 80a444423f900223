#include "platform/tools/display/FocusManager.h"

#include "platform/tools/display/Connection.h"
#include "platform/tools/display/TextInput.h"
#include "platform/tools/display/WindowRegistry.h"
#include "platform/tools/display/Xwayland.h"

#include <X11/Xatom.h>
#include <X11/Xlib.h>

using Clock = std::chrono::steady_clock;

namespace
{

// How often, and for how long, a window asks for a focus that nobody has.
constexpr int TRIES = 5;
constexpr auto LONGEST_TRY = std::chrono::seconds(5);

const char* const TIME_PROPERTY = "Velmora Time";

// Whether a control or embedded window lies in another one. Owned popups have a parent too, but lie in nothing.
bool IsBelow(KxWndPtr window, const KxWndPtr& ancestor)
{
    while (window.IsValid() && !window->IsTopLevel())
    {
        window = window->GetParent();
        if (window == ancestor)
            return true;
    }
    return false;
}

// The menu that a window or control lies in.
KxWndPtr FindMenu(const KxWndPtr& window)
{
    const KxWndPtr top = window.IsWindow() ? window->GetTopLevelWindow() : KxWndPtr();
    return top.IsValid() && top->IsMenu() ? top : KxWndPtr();
}

// Whether the keys reach no window that a user could see. Window managers keep one off the screen for such times.
bool IsNobody(_XDisplay* pDisplay, unsigned long nWindow)
{
    XWindowAttributes attributes;
    if (nWindow <= PointerRoot || !XGetWindowAttributes(pDisplay, nWindow, &attributes) || nWindow == attributes.root)
        return true;
    return attributes.override_redirect &&
           (attributes.x + attributes.width <= 0 || attributes.y + attributes.height <= 0);
}

bool IsVisible(_XDisplay* pDisplay, unsigned long nWindow)
{
    XWindowAttributes attributes;
    return XGetWindowAttributes(pDisplay, nWindow, &attributes) && attributes.map_state == IsViewable;
}

}   // namespace

FocusManager::FocusManager(Connection& connection, WindowRegistry& registry, TextInput& textInput)
    : m_connection(connection), m_registry(registry), m_textInput(textInput), m_pointer(connection)
{
}

// When the control that had the focus is gone, its window has it.
KxWnd* FocusManager::Find()
{
    if (m_focus.IsWindow())
        return m_focus.Get();
    return m_nFocusWindow ? m_registry.Find(m_nFocusWindow, true) : nullptr;
}

KxWndPtr FocusManager::GetFocus(bool)
{
    return Find();
}

bool FocusManager::HasFocus(const KxWndPtr& window, bool bIncludeChildren, bool)
{
    const KxWndPtr focus = Find();
    return focus.IsValid() && (focus == window || (bIncludeChildren && IsBelow(focus, window)));
}

KxWnd* FocusManager::GetFocusBelow(const KxWndPtr& window, bool)
{
    const KxWndPtr focus = Find();
    return IsBelow(focus, window) ? focus.Get() : nullptr;
}

unsigned long FocusManager::GetNativeWindow(KxWndPtr window)
{
    unsigned long nFound = 0;
    for (; window.IsValid(); window = window->GetParent())
    {
        const unsigned long nWindow = window.GetHandle();
        if (nWindow && !m_registry.Find(nWindow, true))
            return nFound ? nFound : nWindow;   // somebody else's
        if (nWindow)
            nFound = nWindow;
        if (window->IsTopLevel() && !window->IsMenu())
            break;
    }
    return nFound;
}

KxWnd* FocusManager::FindKeyWindow(KxWnd* pWindow)
{
    const unsigned long nWindow = GetNativeWindow(pWindow);
    const KxWndPtr menu = FindMenu(Find());
    if (menu.IsValid() && GetNativeWindow(menu) == nWindow)
        return menu.Get();
    KxWnd* pOutermost = m_registry.Find(nWindow, true);
    return pOutermost ? pOutermost : pWindow;
}

void FocusManager::SetFocus(const KxWndPtr& window)
{
    const unsigned long nWindow = GetNativeWindow(window);
    m_nFocusWindow = nWindow;
    if (KxWnd* pWindow = m_registry.Find(nWindow, true); pWindow && pWindow->IsWindowEnabled(false))
        m_nLastEnabled = nWindow;
    if (nWindow && !FindMenu(window).IsValid())
        m_last[nWindow] = window;
    Change(window);
    if (nWindow && m_nFocusWindow == nWindow)
        MoveToWindow(nWindow);
}

void FocusManager::Change(KxWndPtr window)
{
    const KxWndPtr previous = m_focus;
    if (previous == window)
        return;
    m_focus = window;
    m_pointer.SetMenu(FindMenu(window).GetHandle());
    if (previous.IsWindow())
        previous->GetEventTarget()->OnKillFocus(window);
    // The handler may have moved the focus on, or deleted the window.
    if (window.IsWindow() && m_focus == window)
        window->GetEventTarget()->OnSetFocus(previous);
}

// X refuses the focus to a window that cannot be seen yet.
void FocusManager::MoveToWindow(unsigned long nWindow)
{
    _XDisplay* pDisplay = m_connection.Get();
    XWindowAttributes attributes;
    m_nWaiting = 0;
    m_nTries = 0;
    if (!XGetWindowAttributes(pDisplay, nWindow, &attributes))
        return;
    if (attributes.map_state != IsViewable)
    {
        m_nWaiting = nWindow;
        return;
    }
    // Also when the window has the focus already: openbox may be about to take it away.
    m_nTries = TRIES;
    m_tryUntil = Clock::now() + LONGEST_TRY;
    if (GetXFocus() != nWindow)
    {
        TakeXFocus(nWindow);
        TryAgain(GetXFocus());
    }
    if (m_registry.Find(nWindow, true))
        m_textInput.SetFocus(nWindow);
}

unsigned long FocusManager::GetXFocus()
{
    Window nCurrent = 0;
    int nRevert;
    XGetInputFocus(m_connection.Get(), &nCurrent, &nRevert);
    return nCurrent;
}

void FocusManager::TakeXFocus(unsigned long nWindow)
{
    // With the present time instead, openbox could not move the focus on until it has seen a newer event. It does not
    // care for a window that lies in a foreign one, which may have got the focus after our last event.
    KxWnd* pWindow = m_registry.Find(nWindow, true);
    const bool bEmbedded = pWindow && !pWindow->IsTopLevel();
    XSetInputFocus(m_connection.Get(), nWindow, RevertToParent, bEmbedded ? CurrentTime : m_nTime);
}

// When a window opens right after another one closed, a busy openbox gives the focus to nobody once our window has
// taken it, or with a newer time than ours, which X prefers. Then the window asks the X server for the time, which
// comes with an event, and takes the focus again. Answers whether there is hope. Other programs keep the focus.
bool FocusManager::TryAgain(unsigned long nCurrent)
{
    _XDisplay* pDisplay = m_connection.Get();
    if (!m_nFocusWindow || nCurrent == m_nFocusWindow || !IsNobody(pDisplay, nCurrent))
        return false;
    if (m_nAskedForTime == m_nFocusWindow)
        return true;
    if (m_nTries == 0 || Clock::now() > m_tryUntil || !IsVisible(pDisplay, m_nFocusWindow))
        return false;
    if (IsXwayland(pDisplay))   // a native program has it
        return false;
    m_nTries--;
    m_nAskedForTime = m_nFocusWindow;
    XChangeProperty(pDisplay, m_nFocusWindow, m_connection.GetAtom(TIME_PROPERTY), XA_CARDINAL, 32, PropModeReplace,
                    nullptr, 0);
    return true;
}

void FocusManager::OnPropertyChanged(unsigned long nWindow, unsigned long nProperty)
{
    if (nWindow != m_nAskedForTime || nProperty != m_connection.GetAtom(TIME_PROPERTY))
        return;
    m_nAskedForTime = 0;
    if (nWindow == m_nFocusWindow && IsNobody(m_connection.Get(), GetXFocus()))
        TakeXFocus(nWindow);
    OnFocusMoved();
}

void FocusManager::OnMapped(unsigned long nWindow)
{
    // Windows do not ask for focus events themselves.
    _XDisplay* pDisplay = m_connection.Get();
    XWindowAttributes attributes;
    if (!XGetWindowAttributes(pDisplay, nWindow, &attributes))
        return;
    XSelectInput(pDisplay, nWindow, attributes.your_event_mask | FocusChangeMask | PropertyChangeMask);
    OnVisible(nWindow);
    OnFocusMoved();
}

void FocusManager::OnVisible(unsigned long nWindow)
{
    if (m_nWaiting == nWindow)
        MoveToWindow(nWindow);
}

void FocusManager::OnFocusMoved()
{
    const unsigned long nCurrent = GetXFocus();
    KxWnd* pWindow = m_registry.Find(nCurrent, true);
    if (pWindow && nCurrent == m_nFocusWindow)
        return;
    if (pWindow && ReturnToDialog(nCurrent, *pWindow))
        return;
    if (!pWindow && (m_nWaiting || TryAgain(nCurrent)))
        return;
    m_nFocusWindow = pWindow ? nCurrent : 0;
    if (!pWindow)
    {
        Change({});
        return;
    }
    m_textInput.SetFocus(nCurrent);
    Change(GetLast(nCurrent));
}

// icewm and i3 give the keyboard to whatever is clicked, also to a window that is disabled while a dialog waits for an
// answer. The dialog had it last.
bool FocusManager::ReturnToDialog(unsigned long nCurrent, KxWnd& window)
{
    if (window.IsWindowEnabled(false))
        m_nLastEnabled = nCurrent;
    if (m_nLastEnabled == nCurrent || !m_registry.Find(m_nLastEnabled, true))
        return false;
    XSetInputFocus(m_connection.Get(), m_nLastEnabled, RevertToParent, CurrentTime);
    return true;
}

KxWndPtr FocusManager::GetLast(unsigned long nWindow)
{
    const auto last = m_last.find(nWindow);
    return last != m_last.end() && last->second.IsWindow() ? last->second : KxWndPtr(m_registry.Find(nWindow, true));
}

bool FocusManager::OnButton(const XEvent& event)
{
    // Whoever presses something beside our windows has done with the menu.
    if (m_pointer.OnButton(event))
    {
        Change(GetLast(m_nFocusWindow));
        return true;
    }
    const bool bPressed = event.type == ButtonPress && event.xbutton.button <= Button3;   // the others are the wheel
    return bPressed && !m_nFocusWindow && !ReturnToPressed(event.xbutton.window);
}

// The window manager gives the keyboard to a window before the press arrives, and the control that had it last goes on.
// Around an embedded window it is the foreign one that gets the keyboard. Answers whether the window is still there.
bool FocusManager::ReturnToPressed(unsigned long nWindow)
{
    const unsigned long nOutermost = GetNativeWindow(m_registry.Find(nWindow, true));
    KxWnd* pOutermost = m_registry.Find(nOutermost, true);
    const auto last = m_last.find(nOutermost);
    // A disabled one has a dialog that waits for an answer.
    if (last != m_last.end() && last->second.IsWindow() && pOutermost && pOutermost->IsWindowEnabled(false))
        SetFocus(KxWndPtr(last->second));
    return m_registry.Find(nWindow, true) != nullptr;
}

void FocusManager::Forget(unsigned long nWindow)
{
    m_last.erase(nWindow);
    if (m_nWaiting == nWindow)
        m_nWaiting = 0;
    if (m_nFocusWindow == nWindow)
        m_nFocusWindow = 0;
    if (m_nAskedForTime == nWindow)
        m_nAskedForTime = 0;
    m_pointer.Forget(nWindow);
}

void FocusManager::Reset()
{
    m_pointer.Reset();
    m_focus.Release();
    m_last.clear();
    m_nFocusWindow = 0;
    m_nLastEnabled = 0;
    m_nWaiting = 0;
    m_nAskedForTime = 0;
}
