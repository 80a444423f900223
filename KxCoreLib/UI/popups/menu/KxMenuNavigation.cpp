#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"

void KxMenuManager::SetCurrentItem(KxMenuItem* /*pItem*/, int /*nMode*/, bool /*bStartSubMenuTimer*/,
                                   int /*nLookAhead*/)
{
}

void KxMenuManager::OnTimer(uint32_t nId)
{
    KxCmdTarget::OnTimer(nId);
}

void KxMenuManager::OnKeyDown(uint32_t /*nKeysym*/) {}

void KxMenuManager::HideClosedMenus(KxMenu* /*pSkip*/) {}

bool KxMenuManager::IsMenuOnOpenPath(KxMenu* /*pMenu*/)
{
    return false;
}

bool KxMenuManager::IsItemOnCurrentPath(KxMenuItem* /*pItem*/)
{
    return false;
}

bool KxMenuManager::IsChildWindowBusy()
{
    return false;
}

void KxMenuManager::DeleteMenus() {}

void KxMenuManager::KillTimers() {}

void KxMenuManager::MoveCurrentItem(KxMenu* /*pMenu*/, int /*nStep*/) {}

void KxMenuManager::EnterSubMenu(KxMenuItem* /*pItem*/) {}

void KxMenuManager::LeaveSubMenu() {}
