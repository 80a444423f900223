/*
 * Lends a window to a popup: HostWindow creates the popup and moves the window into it, OnSize
 * lets it fill the popup, and UnhostWindow hands it to a new parent and destroys the popup.
 */
#include "KxCoreLib/UI/popups/CTransparentWindowHostWnd.h"

#include "KxCoreLib/UI/CLayoutHelper.h"

#include <utility>

CTransparentWindowHostWnd::CTransparentWindowHostWnd() = default;

CTransparentWindowHostWnd::~CTransparentWindowHostWnd() = default;

bool CTransparentWindowHostWnd::HostWindow(const KxWndPtr& window, const KxWndPtr& owner, const KxString& windowClass)
{
    if (!window.IsWindow() || !owner.IsWindow() || !Create(owner, windowClass, false))
        return false;
    m_wndHosted = window;
    return owner->ReparentControl(window, this);
}

bool CTransparentWindowHostWnd::UnhostWindow(const KxWndPtr& newParent)
{
    const KxWndPtr hosted = IsWindow() ? std::exchange(m_wndHosted, {}) : KxWndPtr();
    if (!hosted.IsWindow())
        return false;
    // The window has to leave first, or it would be destroyed as a child of the popup.
    ReparentControl(hosted, newParent.Get());
    DestroyWindow();
    return true;
}

void CTransparentWindowHostWnd::OnSize(CLayoutHelper* pLayout)
{
    if (m_wndHosted.IsWindow())
        PlaceControlFill(m_wndHosted, *pLayout);
}
