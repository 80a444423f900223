#include "KxCoreLib/UI/popups/menu/KxMenuPopupWindow.h"

#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"

KxMenuPopupWindow::KxMenuPopupWindow() = default;

KxMenuPopupWindow::~KxMenuPopupWindow() = default;

KxSize KxMenuPopupWindow::GetSize()
{
    return {};
}

KxWndPtr KxMenuPopupWindow::Create(const KxWndPtr& /*parent*/)
{
    return {};
}

bool KxMenuPopupWindow::SetRect(const KxRect& /*rect*/)
{
    return false;
}

bool KxMenuPopupWindow::Destroy()
{
    return false;
}

bool KxMenuPopupWindow::TrackPopup(const KxWndPtr& /*owner*/, int /*nStartKey*/, const KxRect& /*anchor*/,
                                   int /*nClickThroughMs*/, bool* /*pCancelled*/, bool /*bHoverKeepsOpen*/)
{
    return false;
}

bool KxMenuPopupWindow::ClosePopup()
{
    return false;
}
