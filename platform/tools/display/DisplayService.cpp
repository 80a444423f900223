#include "platform/tools/display/DisplayService.h"

#include "platform/tools/display/WakeUp.h"

#include <X11/XKBlib.h>
#include <X11/Xlib.h>

using Clock = std::chrono::steady_clock;

// Between two tries to reach a display that is missing: one that is far away keeps each of them waiting.
static constexpr auto PAUSE = std::chrono::seconds(1);

// A window thread that takes longer to end its windows is stuck.
static constexpr auto LONGEST_END = std::chrono::seconds(5);

DisplayService::DisplayService(MainThreadMessages& messages, EventTaker takeFirst)
    : m_delivery(m_connection, m_registry, m_focus, m_textInput, m_clipboard, takeFirst),
      m_queue(m_connection, m_delivery, m_timers, messages, m_clipboard, m_textInput)
{
}

DisplayService* DisplayService::Open()
{
    if (!IsUsable())
    {
        std::lock_guard lock(m_lock);
        if (!IsUsable())
        {
            Disconnect();
            Connect();
        }
    }
    return m_bOpen ? this : nullptr;
}

void DisplayService::Connect()
{
    if (Clock::now() < m_nextTry)
        return;
    if (!m_connection.Open())
    {
        m_nextTry = Clock::now() + PAUSE;
        return;
    }
    _XDisplay* pDisplay = m_connection.Get();
    m_nOwnWindow = XCreateSimpleWindow(pDisplay, DefaultRootWindow(pDisplay), 0, 0, 1, 1, 0, 0, 0);
    // Without it, a key that is held seems to be released each time it repeats.
    XkbSetDetectableAutoRepeat(pDisplay, True, nullptr);
    m_scaler.Read(pDisplay);
    m_textInput.Open(pDisplay, m_nOwnWindow);
    m_targets[0] = m_connection.GetAtom("UTF8_STRING");
    m_targets[1] = m_connection.GetAtom("image/bmp");
    m_bOpen = true;
}

void DisplayService::Disconnect()
{
    if (!m_bOpen)
        return;
    m_timers.Reset();   // without a display, windows that go cannot end theirs
    m_focus.Reset();
    m_delivery.Reset();
    m_clipboard.Stop();
    m_textInput.Close();
    m_connection.Close();
    m_bOpen = false;
}

bool DisplayService::EndWindows()
{
    m_bEnding = true;
    WakeEventQueue();
    return m_registry.WaitForOtherThread(LONGEST_END);
}

void DisplayService::Reset()
{
    if (!EndWindows())
        return;   // a thread that is stuck may still use all of this
    std::lock_guard lock(m_lock);
    m_registry.Reset();
    Disconnect();
    m_nextTry = {};
    AllowWindows();
}
