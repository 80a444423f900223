#pragma once

#include "interfaces/KxGeometry.h"

#include <chrono>
#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

union _XEvent;
class Clipboard;
class Connection;
class FocusManager;
class KxNativeEvent;
class KxWnd;
class KxWndDeleteProbe;
class TextInput;
class WindowRegistry;

// Takes the events of windows that are not registered; true when one was for them. Called on the event queue's thread.
using EventTaker = bool (*)(const _XEvent& event, TextInput* pTextInput);

// Turns an X event into the calls of the window that it is for. Any of them may delete the window.
class EventDelivery
{
public:
    EventDelivery(Connection& connection, WindowRegistry& registry, FocusManager& focus, TextInput& textInput,
                  Clipboard& clipboard, EventTaker takeFirst);

    void Deliver(KxNativeEvent& event);
    // What has to be painted is gathered, and painted once: when nothing else is left to do, or when it waits too long.
    bool PaintOne();
    bool IsPaintOverdue() const;
    void Reset();   // the connection is closed
    // See IKxDisplayService.
    bool GetModifiers(uint32_t* pModifiers) const;
    bool GetTime(uint32_t* pTime) const;

private:
    void DeliverToWindow(KxNativeEvent& event, KxWnd* pWindow);
    bool OfferToEmbedded(KxNativeEvent& event);
    void OnKey(KxNativeEvent& event, KxWnd* pWindow);
    void OnButton(const _XEvent& event, KxWnd* pWindow);
    void OnMotion(const _XEvent& event, KxWnd* pWindow);
    void OnExpose(const _XEvent& event);
    bool IsOnScreen(unsigned long nWindow);
    void OnConfigure(_XEvent event, KxWnd* pWindow);
    void OnDestroy(unsigned long nWindow, KxWnd* pWindow);
    void OnClientMessage(_XEvent& event, KxWnd* pWindow);

    struct CDamage
    {
        unsigned long m_nWindow;
        KxRect m_rect;
        std::chrono::steady_clock::time_point m_since;
    };

    Connection& m_connection;
    WindowRegistry& m_registry;
    FocusManager& m_focus;
    TextInput& m_textInput;
    Clipboard& m_clipboard;
    const EventTaker m_takeFirst;
    // Of the innermost event that is being delivered.
    std::optional<unsigned> m_modifiers;
    unsigned long m_nTime = 0;                         // 0: none
    std::vector<CDamage> m_damage;                     // the oldest first
    std::unordered_map<unsigned long, bool> m_shown;   // whether a window is on the screen, since it was last asked
};
