#pragma once

#include "interfaces/KxGeometry.h"

#include <cstdint>

class KxWnd;

// Hides the pointer over a window once it has rested there, and shows it when it moves again. The owner calls Update
// from a timer, on the window's thread, and ends it before the window.
class KxWndAutoHideMouseCursorHelper
{
public:
    enum Result
    {
        UNCHANGED = 0,
        MOVED = 1,
        OUTSIDE = 2,
        RESTED = 3
    };

    explicit KxWndAutoHideMouseCursorHelper(KxWnd* pWindow);
    virtual ~KxWndAutoHideMouseCursorHelper();
    KxWndAutoHideMouseCursorHelper(const KxWndAutoHideMouseCursorHelper&) = delete;
    KxWndAutoHideMouseCursorHelper& operator=(const KxWndAutoHideMouseCursorHelper&) = delete;

    Result Update(int nIdleMilliseconds, bool bHide);
    bool SetVisible(bool bVisible);

private:
    void Show(KxPoint position);

    KxWnd* m_pWindow;
    KxPoint m_lastPosition{-1, -1};   // on the screen
    int64_t m_nLastMove = 0;          // tick count, in milliseconds
};
