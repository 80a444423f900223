#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/popups/menu/IKxMenuChildWindow.h"
#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"

#include <algorithm>

namespace
{
constexpr int CLOSE_DELAY = 1000;   // milliseconds, as the others
constexpr int OPEN_DELAY = 500;
constexpr int SCROLL_PERIOD = 75;
constexpr int RIGHT_KEY_PAUSE = 500;   // so that a held key, which opened submenus, chooses nothing
constexpr int PAGE = 10;               // items

}   // namespace

// Handlers that the focus calls may end the menu, or delete the manager: false then.
bool KxMenuManager::FocusMenuOf(const KxMenuItem* pItem)
{
    KxMenu* pMenu = pItem->m_pMenu;
    const bool bLeaveFocus = pMenu->m_bKeepOpen && GetFocusWindow().IsValid();
    if (!pMenu->m_pWnd || bLeaveFocus || pMenu->m_pWnd->HasFocusInside())
        return true;
    const KxDeleteProbe probe(this);
    pMenu->m_pWnd->SetFocus();
    return !probe.IsDeleted() && !m_bEnding;
}

void KxMenuManager::SetCurrentItem(KxMenuItem* pItem, int nMode, bool bStartSubMenuTimer, int nLookAhead)
{
    if (m_bEnding || IsChildWindowBusy())
        return;
    if (pItem != m_pCurrentItem)
    {
        KillTimers();
        SetTimer(TIMER_CLOSE, CLOSE_DELAY);
        if (pItem && pItem->m_pSubMenu)
        {
            m_pPendingItem = pItem;
            if (bStartSubMenuTimer)
                SetTimer(TIMER_OPEN, OPEN_DELAY);
        }
        if (pItem && pItem->HasFlag(KXMI_SCROLL_SPACER))
        {
            m_pScrollItem = pItem;
            SetTimer(TIMER_SCROLL, SCROLL_PERIOD);
        }
        if (pItem && !FocusMenuOf(pItem))
            return;
        if (pItem && pItem->m_pMenu->m_pWnd)
            pItem->m_pMenu->m_pWnd->EnsureItemVisible(pItem, nLookAhead);
        m_pCurrentItem = pItem;
        for (const KxMenu* pMenu : m_aryMenus)
            if (pMenu->m_pWnd && pMenu->m_pWnd->IsVisible())
                pMenu->m_pWnd->Redraw();
    }
    if (nMode == CURRENT_SELECT || !pItem)
        return;
    if (pItem->m_pSubMenu && !(nMode == CURRENT_ENTER && pItem->HasFlag(KXMI_COMMAND)))
        OpenSubMenu(pItem, nMode == CURRENT_ENTER);
    else if (IsSelectable(pItem->m_nFlags))   // Home and End also go to items that cannot be chosen
        ExecuteItem(pItem);
}

void KxMenuManager::OpenSubMenu(KxMenuItem* pItem, bool bEnter)
{
    KxMenuWnd* pWnd = pItem->m_pMenu->m_pWnd.get();
    if (!pWnd)
        return;
    const KxRect anchor = pWnd->GetItemScreenRect(pItem).GetDeflated(2, 0);
    const KxDeleteProbe probe(this);
    pItem->m_pSubMenu->Show(anchor.GetTopLeft(), {anchor.right, anchor.bottom});
    if (probe.IsDeleted() || m_bEnding)
        return;
    HideClosedMenus(pItem->m_pSubMenu);
    if (!probe.IsDeleted() && !m_bEnding && bEnter && !pItem->m_pSubMenu->m_aryItems.IsEmpty())
        SetCurrentItem(pItem->m_pSubMenu->m_aryItems[0], CURRENT_SELECT, false, 0);
}

void KxMenuManager::OnTimer(uint32_t nId)
{
    if (m_bEnding)
        return;
    if (nId == TIMER_SCROLL)
    {
        if (m_pCurrentItem && m_pCurrentItem == m_pScrollItem && m_pScrollItem->m_pMenu->m_pWnd)
            m_pScrollItem->m_pMenu->m_pWnd->Scroll(m_pScrollItem->m_nID);
        return;
    }
    KillTimer(nId);
    if (nId == TIMER_CLOSE)
        HideClosedMenus(nullptr);
    else if (nId == TIMER_OPEN && m_pCurrentItem && m_pCurrentItem == m_pPendingItem)
        SetCurrentItem(m_pCurrentItem, CURRENT_OPEN, true, 0);
}

// Keys

static KxRect GetMenuRect(const KxMenu* pMenu)
{
    return pMenu && pMenu->m_pWnd ? pMenu->m_pWnd->GetWindowRect() : KxRect();
}

// Whether the submenu of an item lies, or could still open, to the left of it.
static bool OpensToTheLeft(const KxMenuItem* pItem)
{
    const KxRect subMenu = GetMenuRect(pItem->m_pSubMenu);
    return pItem->m_pSubMenu && (subMenu.IsEmpty() || GetMenuRect(pItem->m_pMenu).left > subMenu.left);
}

static bool LiesLeftOfItsParent(const KxMenuItem* pItem)
{
    const KxRect parent = pItem->m_pParentItem ? GetMenuRect(pItem->m_pParentItem->m_pMenu) : KxRect();
    return !parent.IsEmpty() && GetMenuRect(pItem->m_pMenu).left < parent.left;
}

void KxMenuManager::OnKeyDown(uint32_t nKeysym)
{
    KillTimer(TIMER_OPEN);
    if (m_aryMenus.IsEmpty())
        return;
    KxMenuItem* pItem = m_pCurrentItem;
    KxMenu* pMenu = pItem ? pItem->m_pMenu : m_aryMenus[0];
    switch (nKeysym)
    {
    case KEY_UP:
        MoveCurrentItem(pMenu, -1);
        break;
    case KEY_DOWN:
        MoveCurrentItem(pMenu, 1);
        break;
    case KEY_PAD_PAGE_UP:
        MoveCurrentItem(pMenu, -PAGE);
        break;
    case KEY_PAD_PAGE_DOWN:
        MoveCurrentItem(pMenu, PAGE);
        break;
    case KEY_HOME:
    case KEY_END:
        if (!pMenu->m_aryItems.IsEmpty())
            SetCurrentItem(pMenu->m_aryItems[nKeysym == KEY_HOME ? 0 : pMenu->m_aryItems.GetCount() - 1],
                           CURRENT_SELECT, false, 0);
        break;
    case KEY_RETURN:
        if (pItem)
            SetCurrentItem(pItem, CURRENT_ENTER, false, 0);
        else
            EndMenu(false);
        break;
    case KEY_LEFT:
        if (pItem && OpensToTheLeft(pItem))
            OpenSubMenu(pItem, true);
        else
            LeaveSubMenu();
        break;
    case KEY_ESCAPE:
        LeaveSubMenu();
        break;
    case KEY_RIGHT:
        if (pItem)
            OnRightKey(pItem);
        break;
    default:
        break;
    }
}

void KxMenuManager::OnRightKey(KxMenuItem* pItem)
{
    if (pItem->m_pSubMenu)
        OpenSubMenu(pItem, true);
    else if (LiesLeftOfItsParent(pItem))
        LeaveSubMenu();
    else if (m_timer.GetElapsedMs() > RIGHT_KEY_PAUSE)
        SetCurrentItem(pItem, CURRENT_ENTER, false, 0);
    else
        m_timer.Start();
}

// Steps of one go round, larger ones stop at the ends.
void KxMenuManager::MoveCurrentItem(KxMenu* pMenu, int nStep)
{
    KxPointerArray<KxMenuItem> items;
    int nPosition = nStep > 0 ? -1 : 0;
    for (KxMenuItem* pItem : pMenu->m_aryItems)
        if (IsSelectable(pItem->m_nFlags))
        {
            if (pItem == m_pCurrentItem)
                nPosition = items.GetCount();
            items.Add(pItem);
        }
        else if (pItem == m_pCurrentItem && pItem->HasFlag(KXMI_CHILD_WINDOW))   // the keys go on from there
            nPosition = items.GetCount() - (nStep > 0 ? 1 : 0);
    if (items.IsEmpty())
        return;
    const int nLast = items.GetCount() - 1;
    nPosition += nStep;
    if (nStep == 1 || nStep == -1)
        nPosition = nPosition < 0 ? nLast : nPosition > nLast ? 0 : nPosition;
    SetCurrentItem(items[std::clamp(nPosition, 0, nLast)], CURRENT_SELECT, true, 0);
}

// From the first level the menu ends.
void KxMenuManager::LeaveSubMenu()
{
    KxMenuItem* pParent = m_pCurrentItem ? m_pCurrentItem->m_pParentItem : nullptr;
    if (!pParent)
    {
        EndMenu(false);
        return;
    }
    KxMenu* pMenu = m_pCurrentItem->m_pMenu;
    const KxDeleteProbe probe(this);
    SetCurrentItem(pParent, CURRENT_SELECT, false, 0);
    if (probe.IsDeleted() || m_bEnding || m_pCurrentItem != pParent)
        return;
    if (pMenu->m_pWnd)
        pMenu->m_pWnd->Hide();
    HideClosedMenus(nullptr);
}

// Which levels and items are open

// Deeper levels first: each gives the focus to the one above it.
void KxMenuManager::HideClosedMenus(KxMenu* pSkip)
{
    const KxDeleteProbe probe(this);
    for (int n = m_aryMenus.GetCount() - 1; n >= 0 && !probe.IsDeleted() && !m_bEnding; n--)
        if (KxMenu* pMenu = m_aryMenus[n]; pMenu != pSkip && pMenu->m_pWnd && pMenu->m_pWnd->HideUnlessOnOpenPath() &&
                                           !probe.IsDeleted() && !m_bEnding)
            pMenu->m_nDirection = 1;
}

bool KxMenuManager::IsMenuOnOpenPath(KxMenu* pMenu)
{
    if (!pMenu->m_pParentItem)
        return true;
    if (!m_pCurrentItem)
        return false;
    for (const KxMenuItem* pItem = m_pCurrentItem; pItem; pItem = pItem->m_pParentItem)
        if (pItem->m_pMenu == pMenu)
            return true;
    return m_pCurrentItem->m_pSubMenu == pMenu;
}

bool KxMenuManager::IsItemOnCurrentPath(KxMenuItem* pItem)
{
    if (!IsSelectable(pItem->m_nFlags))
        return false;
    const KxMenuItem* pOnPath = m_pCurrentItem;
    while (pOnPath && pOnPath != pItem)
        pOnPath = pOnPath->m_pParentItem;
    return pOnPath != nullptr;
}

bool KxMenuManager::IsChildWindowBusy()
{
    for (const KxMenu* pMenu : m_aryMenus)
        for (const KxMenuItem* pItem : pMenu->m_aryItems)
            if (pItem->m_pChildWindow && pItem->m_pChildWindow->IsBusy())
                return true;
    return false;
}
