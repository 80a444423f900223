#pragma once

#include <string>

struct _XDisplay;

// The process's connection to the X server. One that broke stays usable, but does nothing any more: it must never take
// the program with it. Xlib's error handlers belong to the whole process, so other connections keep theirs.
class Connection
{
public:
    bool Open();
    void Close();

    _XDisplay* Get() const { return m_pDisplay; }
    bool IsAlive() const;

    unsigned long GetAtom(const char* pName) const;

private:
    _XDisplay* m_pDisplay = nullptr;
};

void LogDisplay(const std::string& line);
