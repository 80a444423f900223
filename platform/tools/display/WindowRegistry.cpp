/*
 * Maps X ids to window objects and ties them to one thread of the process. Register claims that
 * place for its caller; when the last window goes, or on Reset, OnEmptied gives it up and wakes
 * whoever is in WaitForOtherThread. The list keeps the order of registration, which decides the
 * window that follows a lost first one.
 */
#include "platform/tools/display/WindowRegistry.h"

#include "interfaces/KxWndPtr.h"
#include "platform/tools/ProcessRecord.h"
#include "platform/tools/display/Connection.h"

#include <X11/Xlib.h>
#include <algorithm>

void WindowRegistry::Register(unsigned long nWindow, KxWnd* pWindow)
{
    if (nWindow == 0 || !pWindow)
        return;
    std::lock_guard lock(m_lock);
    if (!IsOpenToCaller())
        return;
    SetWindowThread(pthread_self());
    const auto known = FindEntry(nWindow);
    // A known id gets the new object but keeps its place in the order.
    if (known != m_windows.end())
        known->m_pWindow = pWindow;
    else
        m_windows.push_back({nWindow, pWindow});
}

void WindowRegistry::Unregister(unsigned long nWindow)
{
    std::lock_guard lock(m_lock);
    const auto known = FindEntry(nWindow);
    if (known == m_windows.end())
        return;
    m_windows.erase(known);
    // After the last window nobody may run the event queue, and it would stay on the screen.
    XFlush(m_connection.Get());
    if (m_nFirstWindow == nWindow)
    {
        // The oldest top-level window left takes over. With 5, 7 and 9 registered and 7 not
        // top-level, losing 5 makes 9 the first; with none left it is 0.
        const auto next = std::find_if(m_windows.begin(), m_windows.end(),
                                       [](const CEntry& entry) { return entry.m_pWindow->IsTopLevel(); });
        m_nFirstWindow = next == m_windows.end() ? 0 : next->m_nWindow;
    }
    if (m_windows.empty())
        OnEmptied();
}

KxWnd* WindowRegistry::Find(unsigned long nWindow, bool)
{
    std::lock_guard lock(m_lock);
    const auto known = FindEntry(nWindow);
    return known == m_windows.end() ? nullptr : known->m_pWindow;
}

void WindowRegistry::OnEmptied()
{
    // Zero stands for no thread in IsOpenToCaller. It is set before the notification, as the
    // waiting threads test it when they wake.
    SetWindowThread(0);
    m_emptied.notify_all();
}

bool WindowRegistry::IsOpenToCaller()
{
    const pthread_t nThread = GetWindowThread();
    return nThread == 0 || nThread == pthread_self();
}

bool WindowRegistry::WaitForOtherThread(std::chrono::milliseconds limit)
{
    std::unique_lock lock(m_lock);
    // Returns at once when no other thread has windows. The wait releases the lock only once, so
    // the caller must not hold it already, or Unregister could not get in.
    return m_emptied.wait_for(lock, limit, IsOpenToCaller);
}

bool WindowRegistry::IsEmpty()
{
    std::lock_guard lock(m_lock);
    return m_windows.empty();
}

void WindowRegistry::Reset()
{
    std::lock_guard lock(m_lock);
    m_windows.clear();
    m_nFirstWindow = 0;
    OnEmptied();
}

unsigned long WindowRegistry::GetFirstWindow()
{
    std::lock_guard lock(m_lock);
    return m_nFirstWindow;
}

void WindowRegistry::SetFirstWindow(unsigned long nWindow)
{
    std::lock_guard lock(m_lock);
    m_nFirstWindow = nWindow;
}

std::vector<WindowRegistry::CEntry>::iterator WindowRegistry::FindEntry(unsigned long nWindow)
{
    return std::find_if(m_windows.begin(), m_windows.end(),
                        [&](const CEntry& entry) { return entry.m_nWindow == nWindow; });
}
