#pragma once

class Connection;
union _XEvent;

// Keeps the pointer while a menu is open: window managers leave the menu alone, so nobody else would tell it of a press
// beside the windows of this program. Belongs to the thread of the event queue.
class PointerGrab
{
public:
    explicit PointerGrab(Connection& connection) : m_connection(connection) {}

    void SetMenu(unsigned long nWindow);   // the one that has the focus; 0 for none
    // Sees the buttons before the windows do; true for a press beside them all.
    bool OnButton(const _XEvent& event);
    void Forget(unsigned long nWindow);
    void Reset();

private:
    void Update();
    bool Grab(unsigned long nWindow, bool bForAllWindows);

    Connection& m_connection;
    unsigned long m_nMenu = 0;
    bool m_bGrabbed = false;
};
