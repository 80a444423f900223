#pragma once

#include "interfaces/IKxDisplayService.h"
#include "platform/tools/display/Clipboard.h"
#include "platform/tools/display/Connection.h"
#include "platform/tools/display/DpiScaler.h"
#include "platform/tools/display/EventDelivery.h"
#include "platform/tools/display/EventQueue.h"
#include "platform/tools/display/FocusManager.h"
#include "platform/tools/display/TextInput.h"
#include "platform/tools/display/TimerService.h"
#include "platform/tools/display/WindowRegistry.h"

#include <atomic>
#include <chrono>
#include <mutex>

// Owns the connection to the X server with all that hangs on it, and decides who may have windows: one thread at a
// time, while the connection holds and nobody ends them. A connection that broke stays, and does nothing, until the
// windows on it are gone; whoever asks then gets a new one.
class DisplayService final : public IKxDisplayService
{
public:
    DisplayService(MainThreadMessages& messages, EventTaker takeFirst);

    DisplayService* Open();   // null without a display
    // Ends the modal runs of other threads and waits until their windows are gone; false when that takes too long. No
    // new ones are made until AllowWindows.
    bool EndWindows();
    void AllowWindows() { m_bEnding = false; }
    void Reset();
    void OnCopying() { m_clipboard.OnCopying(); }

    IKxEventQueue* GetEventQueue(bool) override { return MayHaveWindows() ? &m_queue : nullptr; }
    IKxFocusManager* GetFocusManager(bool) override { return &m_focus; }
    IKxWindowRegistry* GetWindowRegistry(bool) override { return &m_registry; }
    IKxTimerService* GetTimerService(bool) override { return &m_timers; }
    IKxDpiScaler* GetDpiScaler(bool) override { return &m_scaler; }
    _XDisplay* GetDisplay(int) override { return m_connection.Get(); }
    bool GetEventModifiers(uint32_t* pModifiers) override { return m_delivery.GetModifiers(pModifiers); }
    bool GetEventTime(uint32_t* pTime) override { return m_delivery.GetTime(pTime); }
    unsigned long GetFirstWindow() override { return m_registry.GetFirstWindow(); }
    void SetFirstWindow(unsigned long nWindow) override { m_registry.SetFirstWindow(nWindow); }
    unsigned long GetTransferProperty() override { return m_connection.GetAtom("VELMORA_TRANSFER"); }
    const unsigned long* GetTargetAtoms() override { return m_targets; }
    int GetTargetAtomCount() override { return int(std::size(m_targets)); }
    // This library brings no icon.
    bool GetApplicationIcon(_XDisplay*, unsigned long, unsigned long*, unsigned long*, KxIconData*) override
    {
        return false;
    }

private:
    bool MayHaveWindows() const { return !m_bEnding && m_connection.IsAlive() && WindowRegistry::IsOpenToCaller(); }
    bool IsUsable() { return m_bOpen && (m_connection.IsAlive() || !m_registry.IsEmpty()); }
    void Connect();
    void Disconnect();

    std::mutex m_lock;   // while the connection is opened or closed
    std::atomic<bool> m_bOpen = false;
    std::atomic<bool> m_bEnding = false;
    std::chrono::steady_clock::time_point m_nextTry;   // m_lock
    unsigned long m_nOwnWindow = 0;                    // never shown
    unsigned long m_targets[2] = {};

    Connection m_connection;
    Clipboard m_clipboard{m_connection};
    TextInput m_textInput;
    WindowRegistry m_registry{m_connection};
    TimerService m_timers;
    DpiScaler m_scaler;
    FocusManager m_focus{m_connection, m_registry, m_textInput};
    EventDelivery m_delivery;
    EventQueue m_queue;
};
