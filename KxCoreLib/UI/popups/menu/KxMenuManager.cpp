#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/UI/popups/menu/KxMenu.h"

void KxMenu::Show(const KxPoint& /*topLeft*/, const KxPoint& /*bottomRight*/) {}

void KxMenu::RequestFill() {}

void KxMenu::GetItemInfo(KxMenuInfoEx& /*info*/, KxMenuItem* /*pItem*/) {}

KxMenuManager::KxMenuManager() {}

KxMenuManager::~KxMenuManager() = default;

IKxMenu* KxMenuManager::CreateRootMenu(const KxWndPtr& /*owner*/, IKxMenuCallback* /*pCallback*/)
{
    return nullptr;
}

KxMenu* KxMenuManager::CreateMenu(KxMenuItem* /*pParentItem*/)
{
    return nullptr;
}

KxMenuInfoEx KxMenuManager::TrackPopupMenu(const KxPoint& /*topLeft*/, const KxPoint& /*bottomRight*/,
                                           bool* /*pCancelled*/, bool /*bHoverKeepsOpen*/)
{
    return {};
}

void KxMenuManager::EndMenu(bool /*bFromFocusCheck*/) {}

void KxMenuManager::ExecuteItem(KxMenuItem* /*pItem*/) {}

bool KxMenuManager::IsMenuWindow(const KxWndPtr& /*window*/)
{
    return false;
}

void KxMenuManager::SortMenu(KxMenu* /*pMenu*/, bool /*bRecursive*/) {}
