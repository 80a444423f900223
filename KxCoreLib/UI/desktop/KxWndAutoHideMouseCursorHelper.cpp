#include "KxCoreLib/UI/desktop/KxWndAutoHideMouseCursorHelper.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/KxCursors.h"
#include "KxCoreLib/system/KxPlatform.h"

KxWndAutoHideMouseCursorHelper::KxWndAutoHideMouseCursorHelper(KxWnd* pWindow) : m_pWindow(pWindow) {}

KxWndAutoHideMouseCursorHelper::~KxWndAutoHideMouseCursorHelper()
{
    SetWindowCursor(CURSOR_PARENT, m_pWindow);
}

KxWndAutoHideMouseCursorHelper::Result KxWndAutoHideMouseCursorHelper::Update(int nIdleMilliseconds, bool bHide)
{
    if (!KxWndTools::IsForegroundWindow(m_pWindow))
        return UNCHANGED;
    const KxPoint position = GetCursorScreenPos();
    const KxRect window = GetWndRect(m_pWindow);
    if (!window.Contains(position) && !window.Contains(m_lastPosition))
    {
        Show(position);
        return OUTSIDE;
    }
    if (!(position == m_lastPosition))
    {
        Show(position);
        return MOVED;
    }
    if (GetTickCount() - m_nLastMove < nIdleMilliseconds)
        return UNCHANGED;
    if (bHide)
        SetWindowCursor(CURSOR_HIDDEN, m_pWindow);
    return RESTED;
}

void KxWndAutoHideMouseCursorHelper::Show(KxPoint position)
{
    m_lastPosition = position;
    m_nLastMove = GetTickCount();
    SetWindowCursor(CURSOR_PARENT, m_pWindow);
}

bool KxWndAutoHideMouseCursorHelper::SetVisible(bool bVisible)
{
    if (bVisible)
    {
        Show({-1, -1});
        return true;
    }
    m_lastPosition = GetCursorScreenPos();
    m_nLastMove = 0;
    Update(0, true);
    return true;
}
