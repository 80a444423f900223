#include "KxCoreLib/UI/desktop/KxWndAutoHideMouseCursorHelper.h"

KxWndAutoHideMouseCursorHelper::KxWndAutoHideMouseCursorHelper(KxWnd* pWindow) : m_pWindow(pWindow) {}

KxWndAutoHideMouseCursorHelper::~KxWndAutoHideMouseCursorHelper() = default;

KxWndAutoHideMouseCursorHelper::Result KxWndAutoHideMouseCursorHelper::Update(int /*nIdleMilliseconds*/, bool /*bHide*/)
{
    return UNCHANGED;
}

bool KxWndAutoHideMouseCursorHelper::SetVisible(bool /*bVisible*/)
{
    return true;
}

void KxWndAutoHideMouseCursorHelper::Show(KxPoint position)
{
    m_lastPosition = position;
}
