#pragma once

#include <atomic>
#include <string>

struct _XDisplay;

// A connection to the X server. One that broke stays usable, also after it was closed, but does nothing any more: it
// must never take the program with it. Xlib's error handlers belong to the whole process, and those that others set
// never hear of errors here.
class Connection
{
public:
    Connection() = default;
    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;

    bool Open();
    void Close();

    _XDisplay* Get() const { return m_pDisplay; }
    bool IsAlive() const { return m_pDisplay && !m_bBroken; }
    void OnBroken();

    unsigned long GetAtom(const char* pName) const;

private:
    std::atomic<_XDisplay*> m_pDisplay = nullptr;
    std::atomic<bool> m_bBroken = false;
};

void LogDisplay(const std::string& line);
