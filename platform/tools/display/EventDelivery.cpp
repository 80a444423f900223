/*
 * Turns X events into calls on the window objects. Deliver is the entry: the text input and
 * m_takeFirst may use an event up, then the registry finds the window and DeliverToWindow picks
 * the handler. Exposes take another path and gather in m_damage until PaintOne paints a window.
 * While an event is handled, m_modifiers and m_nTime describe it, and the values from before come
 * back afterwards. Handlers may destroy their window, which is what the KxWndDeleteProbe objects
 * watch for.
 */
#include "platform/tools/display/EventDelivery.h"

#include "interfaces/KxDrawTarget.h"
#include "interfaces/KxKeyTranslation.h"
#include "interfaces/KxNativeEvent.h"
#include "interfaces/KxWndPtr.h"
#include "interfaces/XdndState.h"
#include "platform/tools/display/Clipboard.h"
#include "platform/tools/display/Connection.h"
#include "platform/tools/display/FocusManager.h"
#include "platform/tools/display/TextInput.h"
#include "platform/tools/display/WindowRegistry.h"

#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/keysym.h>
#include <algorithm>
#include <string>
#include <utility>

using Clock = std::chrono::steady_clock;

namespace
{

constexpr int NOTCH = 120;

// Events that come one after the other must not keep the user from seeing what they do.
constexpr auto LONGEST_GATHERING = std::chrono::milliseconds(15);

struct ButtonActions
{
    using Handler = int64_t (KxWndEvents::*)(const KxPoint&);

    uint32_t m_nDown;   // the message of the release follows it
    Handler m_onDown;
    Handler m_onUp;
};

// Indexed by button.button - Button1, so the order must be that of X: 1 left, 2 middle, 3 right.
constexpr ButtonActions BUTTONS[] = {{KX_MESSAGE_LEFT_DOWN, &KxWndEvents::OnLButtonDown, &KxWndEvents::OnLButtonUp},
                                     {KX_MESSAGE_MIDDLE_DOWN, &KxWndEvents::OnMButtonDown, &KxWndEvents::OnMButtonUp},
                                     {KX_MESSAGE_RIGHT_DOWN, &KxWndEvents::OnRButtonDown, &KxWndEvents::OnRButtonUp}};

uint64_t PackPoint(KxPoint point)
{
    // The casts keep a negative coordinate out of the other half: {-1, 2} gives 0x2FFFF.
    return uint16_t(point.x) | uint64_t(uint16_t(point.y)) << 16;
}

// An event reaches its handler unless a callback of the message used it up or took the window away.
template <typename T>
void Send(KxWnd* pWindow, uint32_t nMessage, uint64_t wParam, uint64_t lParam, T callHandler)
{
    // The handler may delete the window as well, so a caller that uses pWindow after Send needs a
    // probe of its own.
    const KxWndDeleteProbe probe(pWindow);
    if (pWindow->OnMessage(nMessage, wParam, lParam) == 0 && probe.IsWindow())
        callHandler();
}

// Commands type nothing, and keys that do more than type have their own numbers.
bool IsTyped(char32_t character, unsigned nModifiers)
{
    return character >= ' ' && character != 127 && !(nModifiers & (ControlMask | Mod1Mask));
}

unsigned long GetEventTime(const XEvent& event)
{
    switch (event.type)
    {
    case KeyPress:
    case KeyRelease:
        return event.xkey.time;
    case ButtonPress:
    case ButtonRelease:
        return event.xbutton.time;
    case MotionNotify:
        return event.xmotion.time;
    case PropertyNotify:
        return event.xproperty.time;
    default:
        return 0;
    }
}

unsigned GetModifierMask(KeySym nKeysym)
{
    switch (nKeysym)
    {
    case XK_Shift_L:
    case XK_Shift_R:
        return ShiftMask;
    case XK_Control_L:
    case XK_Control_R:
        return ControlMask;
    case XK_Alt_L:
    case XK_Alt_R:
        return Mod1Mask;
    default:
        return 0;
    }
}

// With the change that the event itself brings.
std::optional<unsigned> GetModifiersAfter(XEvent& event)
{
    // X gives the state from before the event. Pressing Shift alone comes with state 0 and gives
    // ShiftMask; letting it go comes with ShiftMask and gives 0. No value, unlike 0, means that
    // the event says nothing about modifiers.
    switch (event.type)
    {
    case KeyPress:
        return event.xkey.state | GetModifierMask(XLookupKeysym(&event.xkey, 0));
    case KeyRelease:
        return event.xkey.state & ~GetModifierMask(XLookupKeysym(&event.xkey, 0));
    case ButtonPress:
    case ButtonRelease:
        return event.xbutton.state;
    case MotionNotify:
        return event.xmotion.state;
    default:
        return std::nullopt;
    }
}

// Another program drags something over the window, or hands over what was dropped.
void OfferToDrag(XEvent& event, KxWnd* pWindow)
{
    XdndState* pDrag = pWindow->GetDropCallbacks();
    if (pDrag && pDrag->m_pHandleEvent)
        pDrag->m_pHandleEvent(pDrag, &event);
}

}   // namespace

EventDelivery::EventDelivery(Connection& connection, WindowRegistry& registry, FocusManager& focus,
                             TextInput& textInput, Clipboard& clipboard, EventTaker takeFirst)
    : m_connection(connection),
      m_registry(registry),
      m_focus(focus),
      m_textInput(textInput),
      m_clipboard(clipboard),
      m_takeFirst(takeFirst)
{
}

void EventDelivery::Deliver(KxNativeEvent& event)
{
    if (m_textInput.Filter(event.m_pEvent))
        return;
    if (event.GetType() == MappingNotify)
    {
        // Xlib translates keys with its own copy of the keyboard map, which would stay outdated
        // without this.
        XRefreshKeyboardMapping(&event.m_pEvent->xmapping);
        return;
    }
    if (m_takeFirst(*event.m_pEvent, &m_textInput))
        return;
    if (event.GetType() == Expose)
        return OnExpose(*event.m_pEvent);
    // A handler may run an event loop that comes back here, so the outer values wait in locals
    // until this event is done.
    const std::optional<unsigned> outerModifiers = std::exchange(m_modifiers, GetModifiersAfter(*event.m_pEvent));
    const unsigned long nOuterTime = std::exchange(m_nTime, GetEventTime(*event.m_pEvent));
    if (KxWnd* pWindow = m_registry.Find(event.GetWindow(), true))
        DeliverToWindow(event, pWindow);
    m_modifiers = outerModifiers;
    m_nTime = nOuterTime;
    if (event.GetType() == DestroyNotify)
        m_focus.Forget(event.GetWindow());
    // These events outdate what IsOnScreen remembered, so it has to ask the server again. The
    // number of a destroyed window may also go to a new one.
    if (event.GetType() == DestroyNotify || event.GetType() == UnmapNotify || event.GetType() == MapNotify)
        m_shown.erase(event.GetWindow());
}

void EventDelivery::Reset()
{
    m_damage.clear();
    m_shown.clear();
}

// Writes 0 also when it returns false, as it does between events, during painting and for events
// without modifiers.
bool EventDelivery::GetModifiers(uint32_t* pModifiers) const
{
    *pModifiers = m_modifiers.value_or(0);
    return m_modifiers.has_value();
}

bool EventDelivery::GetTime(uint32_t* pTime) const
{
    *pTime = uint32_t(m_nTime);
    return m_nTime != 0;
}

void EventDelivery::DeliverToWindow(KxNativeEvent& event, KxWnd* pWindow)
{
    KxWnd* pTarget = pWindow->GetEventTarget();
    // An event without a time must not replace the last known one with 0.
    if (m_nTime)
        m_focus.SetTime(m_nTime);
    switch (event.GetType())
    {
    case KeyPress:
    case KeyRelease:
        OnKey(event, pWindow);
        break;
    case ButtonPress:
    case ButtonRelease:
        if (!m_focus.OnButton(*event.m_pEvent))
            OnButton(*event.m_pEvent, pTarget);
        break;
    case MotionNotify:
        OnMotion(*event.m_pEvent, pTarget);
        break;
    case FocusIn:
    case FocusOut:
        m_focus.OnFocusMoved();
        break;
    case PropertyNotify:
        m_focus.OnPropertyChanged(event.GetWindow(), event.m_pEvent->xproperty.atom);
        break;
    case MapNotify:
        m_focus.OnMapped(event.GetWindow());
        break;
    case ConfigureNotify:
        OnConfigure(*event.m_pEvent, pTarget);
        break;
    case DestroyNotify:
        OnDestroy(event.GetWindow(), pTarget);
        break;
    case ClientMessage:
        OnClientMessage(*event.m_pEvent, pTarget);
        break;
    case SelectionNotify:
        OfferToDrag(*event.m_pEvent, pTarget);
        break;
    case SelectionRequest:
        if (event.m_pEvent->xselectionrequest.selection == m_connection.GetAtom("CLIPBOARD"))
            m_clipboard.Forward(*event.m_pEvent);
        break;
    default:
        break;
    }
}

// The embedded windows around the focus see a key before the window that they are in, the inner ones first.
bool EventDelivery::OfferToEmbedded(KxNativeEvent& event)
{
    // Climbs from the parent of the focus and stops at the top-level window without asking it. The
    // next parent is fetched before the call, since PreTranslateMessage may destroy the window.
    const KxWndPtr focus = m_focus.GetFocus(false);
    KxWndPtr window = focus.IsValid() ? focus->GetNativeParent(true) : KxWndPtr();
    while (window.IsValid() && !window->IsTopLevel())
    {
        const KxWndPtr parent = window->GetNativeParent(false);
        if (window->PreTranslateMessage(&event))
            return true;
        window = parent;
    }
    return false;
}

// A key passes through stages: pre-translation, the key message, the characters, and the context
// menu for the menu key. Pre-translation that uses the key up ends all of it, but a key message
// that OnMessage used up still lets the characters through. Events with keycode 0 skip
// pre-translation.
void EventDelivery::OnKey(KxNativeEvent& event, KxWnd* pWindow)
{
    XKeyEvent& key = event.m_pEvent->xkey;
    const bool bDown = key.type == KeyPress;
    const unsigned nModifiers = key.state;
    const std::u32string text = bDown ? m_textInput.GetText(event.m_pEvent) : std::u32string();
    KeySym nKeysym = NoSymbol;
    if (key.keycode != 0)   // else an input method made the text
        XLookupString(&key, nullptr, 0, &nKeysym, nullptr);
    const uint32_t nTranslated = TranslateKeysym(uint32_t(nKeysym), KxTranslatedKey::NONE).m_nKey;

    // X names an embedded window when the pointer is over it; its parents know where the keyboard is.
    pWindow = m_focus.FindKeyWindow(pWindow)->GetEventTarget();
    const KxWndDeleteProbe probe(pWindow);
    if (key.keycode != 0 && (OfferToEmbedded(event) || !probe.IsWindow() || pWindow->PreTranslateMessage(&event)))
        return;
    if (nTranslated != KxTranslatedKey::NONE && probe.IsWindow())
    {
        // The state is from before the event, so pressing Alt itself is a plain key down, while a
        // key pressed with Alt held is an Alt key down.
        const uint32_t nMessage = !bDown                  ? KX_MESSAGE_KEY_UP
                                  : nModifiers & Mod1Mask ? KX_MESSAGE_ALT_KEY_DOWN
                                                          : KX_MESSAGE_KEY_DOWN;
        Send(pWindow, nMessage, nTranslated, 0,
             [&]
             {
                 if (bDown)
                     pWindow->OnKeyDown(nTranslated, 1, nModifiers);
                 else
                     pWindow->OnKeyUp(nTranslated, 1, nModifiers);
             });
    }
    // One event can bring several characters, and each OnChar may destroy the window, so the probe
    // is asked every time.
    for (const char32_t character : text)
        if (IsTyped(character, nModifiers) && probe.IsWindow())
            pWindow->OnChar(character, 1, nModifiers);
    // Alt has the same key number as the menu key.
    if (bDown && nKeysym == XK_Menu && probe.IsWindow())
        pWindow->OnContextMenu(pWindow, {-1, -1});
}

void EventDelivery::OnButton(const XEvent& event, KxWnd* pWindow)
{
    const XButtonEvent& button = event.xbutton;
    const bool bDown = button.type == ButtonPress;
    const KxPoint point{button.x, button.y};
    const KxPoint screen{button.x_root, button.y_root};
    const uint64_t nPacked = PackPoint(point);
    if (button.button >= Button1 && button.button <= Button3)
    {
        // The handler of the release may destroy the window before the context menu is asked for.
        // That call gets screen coordinates, whereas the button handlers get those of the window.
        const KxWndDeleteProbe probe(pWindow);
        const ButtonActions& actions = BUTTONS[button.button - Button1];
        Send(pWindow, actions.m_nDown + (bDown ? 0 : 1), 0, nPacked,
             [&] { (pWindow->*(bDown ? actions.m_onDown : actions.m_onUp))(point); });
        if (button.button == Button3 && !bDown && probe.IsWindow())
            pWindow->OnContextMenu(pWindow, screen);
        return;
    }
    if (button.button > 7)
    {
        // Button 8 becomes 1 and button 9 becomes 2, sent as 0x10000 and 0x20000.
        const int nButton = int(button.button) - 7;
        Send(pWindow, bDown ? KX_MESSAGE_X_DOWN : KX_MESSAGE_X_DOWN + 1, uint64_t(nButton) << 16, nPacked,
             [&]
             {
                 if (bDown)
                     pWindow->OnXButtonDown(point, nButton);
                 else
                     pWindow->OnXButtonUp(point, nButton);
             });
        return;
    }
    // The others are the wheel: up, down, left, right. Each notch is a press with its release.
    if (!bDown)
        return;
    // Up and right count as positive, down and left as negative.
    const int16_t nDelta = button.button == Button4 || button.button == 7 ? NOTCH : -NOTCH;
    // Through uint16_t, -120 becomes 0xFF880000; its sign would otherwise fill all the bits above.
    const uint64_t nPackedDelta = uint64_t(uint16_t(nDelta)) << 16;
    if (button.button <= Button5)
        Send(pWindow, KX_MESSAGE_WHEEL, nPackedDelta, nPacked, [&] { pWindow->OnMouseWheel(nDelta, point); });
    else
        Send(pWindow, KX_MESSAGE_H_WHEEL, nPackedDelta, nPacked, [&] { pWindow->OnMouseHWheel(nDelta, point); });
}

void EventDelivery::OnMotion(const XEvent& event, KxWnd* pWindow)
{
    // Windows ask for hints: where the pointer is now stands in no event, and asking brings the next hint.
    KxPoint point{event.xmotion.x, event.xmotion.y};
    if (event.xmotion.is_hint == NotifyHint)
    {
        Window nRoot, nChild;
        KxPoint screen, now;
        unsigned nState;
        // Fails when the pointer has gone to another screen; the position in the event then
        // stands.
        if (XQueryPointer(m_connection.Get(), event.xmotion.window, &nRoot, &nChild, &screen.x, &screen.y, &now.x,
                          &now.y, &nState))
            point = now;
    }
    Send(pWindow, KX_MESSAGE_MOUSE_MOVE, 0, PackPoint(point), [&] { pWindow->OnMouseMove(point); });
}

void EventDelivery::OnExpose(const XEvent& event)
{
    const XExposeEvent& expose = event.xexpose;
    const KxRect rect = KxRect::At({expose.x, expose.y}, {expose.width, expose.height});
    if (!expose.send_event)   // the X server asks for what it shows
        m_shown[expose.window] = true;
    // A window has one entry, whose rectangle grows with each expose. The entry keeps its place
    // and its first time, so a window that asks again and again cannot put off its painting, and
    // the front entry is the oldest.
    const auto known = std::find_if(m_damage.begin(), m_damage.end(),
                                    [&](const CDamage& damage) { return damage.m_nWindow == expose.window; });
    if (known == m_damage.end())
        m_damage.push_back({expose.window, rect, Clock::now()});
    else
        known->m_rect = known->m_rect.GetUnion(rect);
}

// A window asks to be painted also before it is shown. The X server asks for all of it when it is.
bool EventDelivery::IsOnScreen(unsigned long nWindow)
{
    // try_emplace adds an entry just for an unknown window, so the round trip to the server is
    // made once until Deliver drops the entry. IsViewable needs the parents to be mapped too; a
    // failed question counts as not shown.
    const auto [shown, bUnknown] = m_shown.try_emplace(nWindow, false);
    XWindowAttributes attributes;
    if (bUnknown)
        shown->second =
            XGetWindowAttributes(m_connection.Get(), nWindow, &attributes) != 0 && attributes.map_state == IsViewable;
    return shown->second;
}

bool EventDelivery::IsPaintOverdue() const
{
    return !m_damage.empty() && Clock::now() - m_damage.front().m_since > LONGEST_GATHERING;
}

// Paints at most one window, so that the caller can look at events in between. Damage of windows
// that are gone or not shown is dropped on the way; false means that nothing was left to paint.
bool EventDelivery::PaintOne()
{
    while (!m_damage.empty())
    {
        const unsigned long nWindow = m_damage.front().m_nWindow;
        KxWnd* pWindow = m_registry.Find(nWindow, true);   // it may be destroyed: the X server knows nothing of it then
        if (pWindow && !IsOnScreen(nWindow))
            pWindow = nullptr;
        XEvent more;
        // Exposes of this window that already wait join the front entry, so that one painting
        // covers them. The rectangle must therefore be read after the loop.
        while (pWindow && XCheckTypedWindowEvent(m_connection.Get(), nWindow, Expose, &more))
            OnExpose(more);
        const KxRect rect = m_damage.front().m_rect;
        // Removed before the painting, so that an expose that comes during OnPaint starts a new
        // entry instead of being lost with this one.
        m_damage.erase(m_damage.begin());
        if (!pWindow)
            continue;
        // Painting answers no input, so handlers see neither modifiers nor a time.
        const std::optional<unsigned> outerModifiers = std::exchange(m_modifiers, std::nullopt);
        const unsigned long nOuterTime = std::exchange(m_nTime, 0);
        _XDisplay* pDisplay = m_connection.Get();
        const KxDrawTarget target{pDisplay, nWindow, DefaultGC(pDisplay, DefaultScreen(pDisplay))};
        m_focus.OnVisible(nWindow);
        pWindow = pWindow->GetEventTarget();
        Send(pWindow, KX_MESSAGE_PAINT, 0, 0, [&] { pWindow->OnPaint(&target, rect); });
        m_modifiers = outerModifiers;
        m_nTime = nOuterTime;
        return true;
    }
    return false;
}

// The newest size counts: with widths of 300, 350 and 400 waiting, the window hears of 400 alone.
// The event is a copy, because the loop overwrites it and Deliver still reads the original.
void EventDelivery::OnConfigure(XEvent event, KxWnd* pWindow)
{
    while (XCheckTypedWindowEvent(m_connection.Get(), event.xconfigure.window, ConfigureNotify, &event))
    {
    }
    pWindow->OnSizeMessage(0, event.xconfigure.width, event.xconfigure.height);
}

// The window is still registered while OnDestroy runs. The object may be gone after that, so the
// rest uses the number alone.
void EventDelivery::OnDestroy(unsigned long nWindow, KxWnd* pWindow)
{
    pWindow->OnDestroy();
    m_registry.Unregister(nWindow);
}

void EventDelivery::OnClientMessage(XEvent& event, KxWnd* pWindow)
{
    const XClientMessageEvent& message = event.xclient;
    if (message.format != 32)
        return;
    if (message.message_type == m_connection.GetAtom("WM_PROTOCOLS") &&
        Atom(message.data.l[0]) == m_connection.GetAtom("WM_DELETE_WINDOW"))
    {
        // The request goes to the window that FindKeyWindow names, as keys do, and not straight to
        // the one addressed.
        m_focus.FindKeyWindow(pWindow)->GetEventTarget()->OnClose();
        return;
    }
    if (message.message_type == m_connection.GetAtom("Velmora User Message"))
    {
        // Xlib widens the items of 32 bits with their sign.
        const auto getPair = [&](int nLow, int nHigh)
        { return uint32_t(message.data.l[nLow]) | uint64_t(uint32_t(message.data.l[nHigh])) << 32; };
        // Item 0 is the number of the message, items 1 and 2 make the first value, 3 and 4 the
        // second, low half first. With -1 in item 1 and 1 in item 2 the first value is
        // 0x1FFFFFFFF; without the cast to 32 bits, the -1 would fill the upper half.
        pWindow->OnUserMessage(uint32_t(message.data.l[0]), getPair(1, 2), getPair(3, 4));
        return;
    }
    OfferToDrag(event, pWindow);
}
