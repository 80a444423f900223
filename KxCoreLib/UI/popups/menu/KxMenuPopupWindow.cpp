#include "KxCoreLib/UI/popups/menu/KxMenuPopupWindow.h"

#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"

#include <utility>

KxMenuPopupWindow::KxMenuPopupWindow() = default;

KxMenuPopupWindow::~KxMenuPopupWindow()
{
    m_wndChild.Release();   // what made the window is gone, so the menu must not ask it to end the window
}

KxSize KxMenuPopupWindow::GetSize()
{
    return GetPreferredSize({});
}

KxWndPtr KxMenuPopupWindow::Create(const KxWndPtr& parent)
{
    m_wndChild = CreateChildWindow(parent);
    if (!m_wndChild.IsWindow())
        return {};
    m_wndChild->SetParent(parent);
    return m_wndChild;
}

bool KxMenuPopupWindow::SetRect(const KxRect& rect)
{
    if (!m_wndChild.IsWindow())
        return false;
    if (rect == m_rcWindow)
        return true;
    const bool bFirst = std::exchange(m_rcWindow, rect).IsEmpty();
    if (!bFirst)
    {
        m_wndChild->SetWindowPos(rect, 0, {});
        m_wndChild->Show(true);
        return true;
    }
    m_wndChild->Show(true);
    m_wndChild->SetFocus();
    if (m_wndChild.IsWindow())
        m_wndChild->SetWindowPos(rect, 0, {});
    if (m_wndChild.IsWindow())
        OnFirstPlaced();
    return true;
}

bool KxMenuPopupWindow::Destroy()
{
    if (!m_wndChild.IsValid())
        return true;
    if (m_bApplyOnClose)
        ApplySelection();
    DestroyChildWindow();
    m_wndChild.Release();
    return true;
}

bool KxMenuPopupWindow::TrackPopup(const KxWndPtr& owner, int nStartKey, const KxRect& anchor, int nClickThroughMs,
                                   bool* pCancelled, bool bHoverKeepsOpen)
{
    m_nStartKey = nStartKey;
    m_bApplyOnClose = true;
    m_rcWindow = {};
    m_pOwnManager.reset();
    m_pOwnManager = std::make_unique<KxMenuManager>();
    m_pOwnManager->m_bNoMargins = true;
    m_pOwnManager->m_bNoScroll = true;
    m_pOwnManager->m_nClickThroughMs = nClickThroughMs;
    m_pOwnManager->CreateRootMenu(owner, nullptr)->AppendChildWindow(this, false);

    const KxWndPtr watched = owner;
    bool bCancelled = false;
    m_pOwnManager->TrackPopupMenu(anchor.GetTopLeft(), {anchor.right, anchor.bottom}, &bCancelled, bHoverKeepsOpen);
    // This object may have gone with its owner.
    bCancelled = bCancelled || !watched.IsWindow();
    if (pCancelled)
        *pCancelled = bCancelled;
    if (bCancelled)
        return false;
    DestroyChildWindow();
    m_pMenuManager = nullptr;
    m_pOwnManager.reset();
    return true;
}

bool KxMenuPopupWindow::ClosePopup()
{
    if (!m_pMenuManager)
        return false;
    m_pMenuManager->EndMenu(false);
    return true;
}
