#include "KxCoreLib/UI/desktop/KxCursors.h"

void SetWindowCursor(int /*nCursor*/, KxWnd* /*pWindow*/) {}

int GetCurrentCursorId()
{
    return CURSOR_ARROW;
}

bool ShowWindowCursor(bool bShow, KxWnd* pWindow)
{
    SetWindowCursor(bShow ? CURSOR_PARENT : CURSOR_HIDDEN, pWindow);
    return true;
}

void FreeWindowCursors() {}
