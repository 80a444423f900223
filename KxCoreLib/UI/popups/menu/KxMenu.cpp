#include "KxCoreLib/UI/popups/menu/KxMenu.h"

#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"

KxMenu::KxMenu(KxMenuManager* pManager, KxMenuItem* pParentItem) : m_pParentItem(pParentItem), m_pManager(pManager) {}

KxMenu::~KxMenu() = default;

void KxMenu::AppendItem(int /*nId*/, const wchar_t* /*pText*/, uint32_t /*nFlags*/, int64_t /*nData*/,
                        const wchar_t* /*pData*/)
{
}

void KxMenu::AppendItemByPath(int /*nId*/, const wchar_t* /*pPath*/, uint32_t /*nFlags*/, int64_t /*nData*/,
                              const wchar_t* /*pData*/, bool /*bCommandSubMenus*/)
{
}

void KxMenu::AppendSeparator() {}

void KxMenu::AppendTitle(const wchar_t* /*pText*/) {}

IKxMenu* KxMenu::AppendSubMenu(const wchar_t* /*pText*/, int /*nId*/, bool /*bCommand*/, int64_t /*nData*/,
                               const wchar_t* /*pData*/)
{
    return nullptr;
}

void KxMenu::Sort(bool /*bRecursive*/) {}

bool KxMenu::IsPointInWindow(const KxPoint& /*screen*/)
{
    return false;
}

void KxMenu::AppendChildWindow(IKxMenuChildWindow* /*pChild*/, bool /*bOwned*/) {}

void KxMenu::InsertItem(int /*nIndex*/, int /*nId*/, const wchar_t* /*pText*/, uint32_t /*nFlags*/, int64_t /*nData*/,
                        const wchar_t* /*pData*/, const wchar_t* /*pTooltip*/)
{
}

void KxMenu::TrimSeparators() {}

int KxMenu::FindMnemonic(const KxString& /*text*/)
{
    return 0;
}

void KxMenu::AssignMnemonics() {}
