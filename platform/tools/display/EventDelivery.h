#pragma once

#include <cstdint>
#include <optional>

union _XEvent;
class Clipboard;
class Connection;
class FocusManager;
class KxNativeEvent;
class KxWnd;
class KxWndDeleteProbe;
class TextInput;
class WindowRegistry;
struct KxPoint;

// Takes the events of windows that are not registered; true when one was for them. Called on the event queue's thread.
using EventTaker = bool (*)(const _XEvent& event);

// Turns an X event into the calls of the window that it is for. Any of them may delete the window.
class EventDelivery
{
public:
    EventDelivery(Connection& connection, WindowRegistry& registry, FocusManager& focus, TextInput& textInput,
                  Clipboard& clipboard, EventTaker takeFirst);

    void Deliver(KxNativeEvent& event);
    // See IKxDisplayService.
    bool GetModifiers(uint32_t* pModifiers) const;
    bool GetTime(uint32_t* pTime) const;

private:
    void DeliverToWindow(KxNativeEvent& event, KxWnd* pWindow);
    bool OfferToEmbedded(KxNativeEvent& event);
    void OnKey(KxNativeEvent& event, KxWnd* pWindow);
    void OnButton(const _XEvent& event, KxWnd* pWindow);
    void OnMotion(const _XEvent& event, KxWnd* pWindow);
    void OnExpose(const _XEvent& event, KxWnd* pWindow);
    void OnConfigure(_XEvent event, KxWnd* pWindow);
    void OnDestroy(unsigned long nWindow, KxWnd* pWindow);
    void OnClientMessage(_XEvent& event, KxWnd* pWindow);

    Connection& m_connection;
    WindowRegistry& m_registry;
    FocusManager& m_focus;
    TextInput& m_textInput;
    Clipboard& m_clipboard;
    const EventTaker m_takeFirst;
    // Of the innermost event that is being delivered.
    std::optional<unsigned> m_modifiers;
    unsigned long m_nTime = 0;   // 0: none
};
