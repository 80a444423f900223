#pragma once

#include "interfaces/IKxDisplayService.h"

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <pthread.h>
#include <vector>

class Connection;

// The window objects by X id, oldest first. While there is one, the thread that registered the first of them is the
// process's main thread: it runs the event queue, and no other thread can register any.
class WindowRegistry final : public IKxWindowRegistry
{
public:
    explicit WindowRegistry(Connection& connection) : m_connection(connection) {}

    void Register(unsigned long nWindow, KxWnd* pWindow) override;
    void Unregister(unsigned long nWindow) override;
    KxWnd* Find(unsigned long nWindow, bool bFlag) override;

    static bool IsOpenToCaller();   // whether no other thread has windows
    // Waits until that is so; false when the time is up.
    bool WaitForOtherThread(std::chrono::milliseconds limit);
    bool IsEmpty();
    void Reset();

    unsigned long GetFirstWindow();
    void SetFirstWindow(unsigned long nWindow);

private:
    struct CEntry
    {
        unsigned long m_nWindow;
        KxWnd* m_pWindow;
    };

    std::vector<CEntry>::iterator FindEntry(unsigned long nWindow);
    void OnEmptied();

    Connection& m_connection;
    std::recursive_mutex m_lock;   // windows are asked while it is held
    std::condition_variable_any m_emptied;
    std::vector<CEntry> m_windows;      // m_lock
    unsigned long m_nFirstWindow = 0;   // m_lock
};
