#pragma once

class KxWnd;

// The pointer's shape over a window, by the numbers that OnGetCursor answers. 0 and unknown numbers show the parent's
// cursor. Only the thread of the event loop may call these.
enum KxCursorId
{
    CURSOR_PARENT = 0,
    CURSOR_ARROW = 32512,
    CURSOR_TEXT = 32513,
    CURSOR_WAIT = 32514,
    CURSOR_MOVE = 32515,
    CURSOR_SIZE_FALLING = 32642,
    CURSOR_SIZE_RISING = 32643,
    CURSOR_SIZE_HORIZONTAL = 32644,
    CURSOR_SIZE_VERTICAL = 32645,
    CURSOR_HIDDEN = 32648,
    CURSOR_HAND = 32649,
    CURSOR_TOP = 32700,
    CURSOR_BOTTOM = 32701,
    CURSOR_RIGHT = 32702,
    CURSOR_LEFT = 32703,
    CURSOR_TOP_LEFT = 32704,
    CURSOR_BOTTOM_LEFT = 32705,
    CURSOR_TOP_RIGHT = 32706,
    CURSOR_BOTTOM_RIGHT = 32707
};

// Does nothing when the number is the one set last, whatever window that was for.
void SetWindowCursor(int nCursor, KxWnd* pWindow);
int GetCurrentCursorId();   // -1: none was set since the program's first window went
bool ShowWindowCursor(bool bShow, KxWnd* pWindow);
void FreeWindowCursors();
