#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"

#include "KxCoreLib/UI/KxToolkitState.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/popups/menu/IKxMenuCallback.h"
#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTimer.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxTextService.h"
#include "interfaces/KxNativeEvent.h"

#include <algorithm>
#include <utility>

static constexpr int EVENT_BUTTON_PRESS = 4;

// One level

void KxMenu::Show(const KxPoint& topLeft, const KxPoint& bottomRight)
{
    if (!m_pWnd)
    {
        m_pWnd = std::make_unique<KxMenuWnd>(this, m_pManager->m_bHoverKeepsOpen);
        m_pWnd->Create();
    }
    const KxDeleteProbe probe(m_pManager);
    RequestFill();
    if (probe.IsDeleted())
        return;
    TrimSeparators();
    AssignMnemonics();
    m_nDirection = m_pParentItem ? m_pParentItem->m_pMenu->m_nDirection : 1;
    m_pWnd->ShowAt(topLeft, bottomRight, m_nDirection);
}

void KxMenu::RequestFill()
{
    if (m_bFilled || !m_pManager->m_pCallback)
        return;
    m_bFilled = true;
    KxMenuInfoEx info;
    GetItemInfo(info, m_pParentItem);
    info.m_pMenu = this;
    const KxDeleteProbe probe(m_pManager);
    const bool bWasInCallback = std::exchange(m_pManager->m_bInCallback, true);
    m_pManager->m_pCallback->OnMenuOpening(info);
    if (!probe.IsDeleted())
        m_pManager->m_bInCallback = bWasInCallback;
}

void KxMenu::GetItemInfo(KxMenuInfoEx& info, KxMenuItem* pItem)
{
    info.Reset();
    info.m_pMenu = this;
    if (!pItem)
        return;
    for (const KxMenuItem* pParent = pItem->m_pParentItem; pParent; pParent = pParent->m_pParentItem)
    {
        info.m_aryPathTexts.InsertAt(0, pParent->m_strText);
        info.m_aryPathData.InsertAt(0, pParent->m_nData);
        info.m_strPath = pParent->m_strText + L"\\" + info.m_strPath;
    }
    info.m_nID = pItem->m_nID;
    info.m_strText = pItem->m_strText;
    const int nLength = std::min(info.m_strText.GetLength(), KxMenuInfo::TEXT_SIZE - 1);
    std::copy_n(info.m_strText.GetText(), nLength, info.m_szText);
    info.m_szText[nLength] = 0;
    info.m_strData = pItem->m_strData;
    info.m_aryPathTexts.Add(pItem->m_strText);
    info.m_aryPathData.Add(pItem->m_nData);
    info.m_nGroup = pItem->m_nGroup;
}

// The manager

KxMenuManager::KxMenuManager()
{
    m_nLevel = ++KxToolkitState::GetInstance().m_nMenuManagers;
    LoadSkin();
}

KxMenuManager::~KxMenuManager()
{
    if (m_pLoopFlag)
        *m_pLoopFlag = true;
    m_bEnding = true;
    KillTimers();
    DeleteMenus();
    KxToolkitState::GetInstance().m_nMenuManagers--;
}

IKxMenu* KxMenuManager::CreateRootMenu(const KxWndPtr& owner, IKxMenuCallback* pCallback)
{
    m_pCurrentItem = m_pPendingItem = m_pScrollItem = nullptr;
    m_control = owner;
    m_wndOwner = owner.IsValid() ? owner->GetNativeParent(true) : KxWndPtr();
    m_pCallback = pCallback;
    return CreateMenu(nullptr);
}

KxMenu* KxMenuManager::CreateMenu(KxMenuItem* pParentItem)
{
    auto* pMenu = new KxMenu(this, pParentItem);
    m_aryMenus.Add(pMenu);
    return pMenu;
}

void KxMenuManager::SortMenu(KxMenu* pMenu, bool bRecursive)
{
    if (bRecursive)
        for (const KxMenuItem* pItem : pMenu->m_aryItems)
            if (pItem->m_pSubMenu)
                SortMenu(pItem->m_pSubMenu, true);
    IKxTextService* pTexts = KxTools::GetTextService();
    if (!pTexts)
        return;
    std::stable_sort(pMenu->m_aryItems.begin(), pMenu->m_aryItems.end(),
                     [pTexts](const KxMenuItem* pFirst, const KxMenuItem* pSecond)
                     { return pTexts->Compare(pFirst->m_strDisplay, pSecond->m_strDisplay, -1, 1) < 0; });
}

bool KxMenuManager::IsMenuWindow(const KxWndPtr& window)
{
    return std::any_of(m_aryMenus.begin(), m_aryMenus.end(),
                       [&window](const KxMenu* pMenu)
                       {
                           return pMenu->m_pWnd && pMenu->m_pWnd->IsWindow() &&
                                  KxWndTools::IsChildWindow(window, pMenu->m_pWnd.get(), false);
                       });
}

// The menu loop

KxMenuInfoEx KxMenuManager::TrackPopupMenu(const KxPoint& topLeft, const KxPoint& bottomRight, bool* pCancelled,
                                           bool bHoverKeepsOpen)
{
    if (pCancelled)
        *pCancelled = false;
    m_result.Reset();
    if (m_aryMenus.IsEmpty() || m_aryMenus[0]->m_aryItems.IsEmpty())
        return m_result;
    const KxHandlerScope scope;   // who fills the menu, or gets the focus here, has handlers too
    bool bDestroyed = false;
    m_pLoopFlag = &bDestroyed;
    m_bEnding = m_bLeftProgram = false;
    m_pCurrentItem = nullptr;
    m_bHoverKeepsOpen = bHoverKeepsOpen;
    m_timer.Start();
    KxWndPtr focus = GetFocusWindow(false);
    const bool bForControl = m_control.IsWindow();   // whoever fills the menu, or hears of the focus, may delete it
    m_aryMenus[0]->Show(topLeft, bottomRight);

    bool bEnded = !bDestroyed && RunLoop(bDestroyed, bForControl);
    if (bEnded && !m_bLeftProgram && focus.IsWindow())
        focus->SetFocus();   // its handlers may delete whom the menu belongs to
    bEnded = bEnded && !bDestroyed;
    if (!bDestroyed)
        m_pLoopFlag = nullptr;
    if (pCancelled)
        *pCancelled = !bEnded;
    return bEnded ? m_result : KxMenuInfoEx();
}

// False when the manager is gone, or the event queue ended before the menu.
bool KxMenuManager::RunLoop(const bool& bDestroyed, bool bForControl)
{
    const KxHandlerScope loop(KxHandlerScope::LOOP);
    KxTimer shown;
    KxNativeEvent event;
    while (!bDestroyed && !m_bEnding)
    {
        const KxHandlerScope turn;   // also for what a press ends
        if (!m_aryMenus[0]->m_pWnd->IsWindow() || (bForControl && !m_control.IsWindow()))
        {
            Finish();   // nothing else would
            continue;
        }
        m_bAllowFocusEnd = shown.GetElapsedMs() > m_nClickThroughMs;
        if (!KxWndTools::ProcessEvent(event) || bDestroyed || GetHangupFlag())
            return false;
        if (!m_bEnding && event.GetType() == EVENT_BUTTON_PRESS)
            OnButtonPress(event.GetWindow(), int(shown.GetElapsedMs()));
    }
    return !bDestroyed;
}

// After the pressed window has seen it.
void KxMenuManager::OnButtonPress(unsigned long nWindow, int nElapsedMs)
{
    KxWndPtr window;
    window.AttachHandle(nWindow, true);
    if (IsMenuWindow(window) || (window.IsValid() && window->IsKindOfInTree("KxTooltipWnd", false)))
        return;
    if (nElapsedMs < m_nClickThroughMs && KxWndTools::IsChildWindow(window, m_wndOwner, false))
        m_aryMenus[0]->m_pWnd->SetFocus();
    else
        EndMenu(false);
}

void KxMenuManager::EndMenu(bool bFromFocusCheck)
{
    if (m_bInCallback || (bFromFocusCheck && !m_bAllowFocusEnd))
        return;
    m_bLeftProgram = bFromFocusCheck && !GetFocusWindow().IsValid();
    Finish();
}

void KxMenuManager::ExecuteItem(KxMenuItem* pItem)
{
    if (pItem->HasFlag(KXMI_KEEP_OPEN))
    {
        const KxDeleteProbe probe(this);
        if (m_pCallback)
            m_pCallback->OnKeepOpenItem(pItem);
        if (!probe.IsDeleted() && !m_bEnding && pItem->m_pMenu->m_pWnd)
            pItem->m_pMenu->m_pWnd->InvalidateRect(true, nullptr, false);
        return;
    }
    if (m_bEnding)
        return;
    pItem->m_pMenu->GetItemInfo(m_result, pItem);
    m_result.m_pMenu = nullptr;   // which is gone before anybody reads this
    Finish();
}

void KxMenuManager::Finish()
{
    KillTimers();
    if (!std::exchange(m_bEnding, true))
        DeleteMenus();
}

// Deeper levels first. A window that was embedded may delete the manager when it goes.
void KxMenuManager::DeleteMenus()
{
    m_bDeletingMenus = true;
    m_pCurrentItem = m_pPendingItem = m_pScrollItem = nullptr;
    const KxDeleteProbe probe(this);
    while (!probe.IsDeleted() && !m_aryMenus.IsEmpty())
    {
        const int nLast = m_aryMenus.GetCount() - 1;
        const std::unique_ptr<KxMenu> menu(std::exchange(m_aryMenus[nLast], nullptr));
        m_aryMenus.RemoveAt(nLast);
    }
    if (!probe.IsDeleted())
        m_bDeletingMenus = false;
}

void KxMenuManager::KillTimers()
{
    KillTimer(TIMER_CLOSE);
    KillTimer(TIMER_OPEN);
    KillTimer(TIMER_SCROLL);
}
