#include "platform/tools/display/DisplayService.h"

#include <X11/XKBlib.h>
#include <X11/Xlib.h>

DisplayService::DisplayService(MainThreadMessages& messages)
    : m_queue(m_connection, m_delivery, m_timers, messages, m_clipboard)
{
}

DisplayService* DisplayService::Open()
{
    if (m_state == State::Unknown)
    {
        std::lock_guard lock(m_lock);
        if (m_state == State::Unknown)
        {
            const bool bOpen = m_connection.Open();
            if (bOpen)
            {
                _XDisplay* display = m_connection.Get();
                m_nOwnWindow = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0);
                // Without it, a key that is held seems to be released each time it repeats.
                XkbSetDetectableAutoRepeat(display, True, nullptr);
                m_scaler.Read(display);
                m_textInput.Open(display, m_nOwnWindow);
                m_targets[0] = m_connection.GetAtom("UTF8_STRING");
                m_targets[1] = m_connection.GetAtom("image/bmp");
            }
            m_state = bOpen ? State::Open : State::Missing;
        }
    }
    return m_state == State::Open ? this : nullptr;
}

void DisplayService::Reset()
{
    std::lock_guard lock(m_lock);
    m_timers.Reset();
    m_focus.Reset();
    m_registry.Reset();
    if (m_state == State::Open)
    {
        m_clipboard.Stop();
        m_textInput.Close();
        m_connection.Close();
    }
    m_state = State::Unknown;
}
