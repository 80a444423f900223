/*
 * Sets the pointer's shape over a window by a cursor number. A table maps numbers to shapes of the
 * X cursor font; a cursor is made when its number is first used and kept in the table until
 * FreeWindowCursors. Numbers that the table lacks remove the window's own cursor, so that the
 * parent's shows. The last number set is remembered, and the same number again does nothing.
 */
#include "KxCoreLib/UI/desktop/KxCursors.h"

#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "interfaces/KxWnd.h"

namespace
{
struct CCursor
{
    int m_nId;
    unsigned m_nShape;      // in the cursor font
    Cursor m_nCursor = 0;   // made on first use
};
}   // namespace

static constexpr unsigned BLANK = unsigned(-1);

static CCursor s_cursors[] = {
    {CURSOR_ARROW, XC_arrow},
    {CURSOR_WAIT, XC_watch},
    {CURSOR_MOVE, XC_fleur},
    {CURSOR_SIZE_FALLING, XC_sizing},
    {CURSOR_SIZE_RISING, XC_sizing},
    {CURSOR_SIZE_HORIZONTAL, XC_sb_h_double_arrow},
    {CURSOR_SIZE_VERTICAL, XC_sb_v_double_arrow},
    {CURSOR_HIDDEN, BLANK},
    {CURSOR_HAND, XC_hand1},
    {CURSOR_TOP, XC_top_side},
    {CURSOR_BOTTOM, XC_bottom_side},
    {CURSOR_RIGHT, XC_right_side},
    {CURSOR_LEFT, XC_left_side},
    {CURSOR_TOP_LEFT, XC_top_left_corner},
    {CURSOR_BOTTOM_LEFT, XC_bottom_left_corner},
    {CURSOR_TOP_RIGHT, XC_top_right_corner},
    {CURSOR_BOTTOM_RIGHT, XC_bottom_right_corner},
};
static constexpr int NOT_SET = -1;
static int s_nLastId = NOT_SET;

static Cursor MakeBlankCursor(Display* pDisplay)
{
    // All mask bits are 0, so no pixel is drawn and the colour does not matter.
    static constexpr char BITS[8] = {};
    const Pixmap nBitmap = XCreateBitmapFromData(pDisplay, DefaultRootWindow(pDisplay), BITS, 8, 8);
    XColor black{};
    const Cursor nCursor = XCreatePixmapCursor(pDisplay, nBitmap, nBitmap, &black, &black, 0, 0);
    XFreePixmap(pDisplay, nBitmap);
    return nCursor;
}

// 0 for numbers without a cursor of their own.
static Cursor GetCursor(Display* pDisplay, int nId)
{
    for (CCursor& cursor : s_cursors)
    {
        if (cursor.m_nId != nId)
            continue;
        if (!cursor.m_nCursor)
            cursor.m_nCursor =
                cursor.m_nShape == BLANK ? MakeBlankCursor(pDisplay) : XCreateFontCursor(pDisplay, cursor.m_nShape);
        return cursor.m_nCursor;
    }
    return 0;
}

void SetWindowCursor(int nCursor, KxWnd* pWindow)
{
    Display* pDisplay = pWindow && nCursor != s_nLastId ? XConnection::GetDisplay() : nullptr;
    const Window nWindow = pDisplay ? pWindow->GetHandle() : 0;
    if (!nWindow)
        return;
    // Set after a window handle was found, so a call that found none can be repeated with the same
    // number.
    s_nLastId = nCursor;
    if (const Cursor nXCursor = GetCursor(pDisplay, nCursor))
        XDefineCursor(pDisplay, nWindow, nXCursor);
    else
        XUndefineCursor(pDisplay, nWindow);
}

int GetCurrentCursorId()
{
    return s_nLastId;
}

bool ShowWindowCursor(bool bShow, KxWnd* pWindow)
{
    // CURSOR_PARENT is not in the table, so showing means falling back to the parent's cursor.
    SetWindowCursor(bShow ? CURSOR_PARENT : CURSOR_HIDDEN, pWindow);
    return true;
}

void FreeWindowCursors()
{
    Display* pDisplay = XConnection::GetDisplay();
    for (CCursor& cursor : s_cursors)
    {
        // Without a display nothing can be freed, but the cursors are forgotten all the same, so
        // that GetCursor makes new ones.
        if (pDisplay && cursor.m_nCursor)
            XFreeCursor(pDisplay, cursor.m_nCursor);
        cursor.m_nCursor = 0;
    }
    // Otherwise the next call with the last number would be skipped.
    s_nLastId = NOT_SET;
}
