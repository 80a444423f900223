#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxToolkitState.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/desktop/KxCursors.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "interfaces/KxNativeEvent.h"

#include <algorithm>
#include <cwctype>
#include <string_view>

namespace
{
constexpr int64_t TYPING_PAUSE = 2000;   // milliseconds after which a new word begins
constexpr int TO_THE_END = 100;          // steps of a click on an arrow
constexpr int ROWS_BELOW_FOUND = 4;      // that stay visible
constexpr int NOTCH = 120;
constexpr int ROWS_PER_NOTCH = 3;

constexpr uint32_t ALT_DOWN = 8;   // in the flags of a key

// What the manager does with the current item.
constexpr uint32_t MENU_KEYS[] = {KEY_RETURN, KEY_ESCAPE, KEY_HOME, KEY_LEFT,        KEY_UP,
                                  KEY_RIGHT,  KEY_DOWN,   KEY_END,  KEY_PAD_PAGE_UP, KEY_PAD_PAGE_DOWN};

// What a field needs while its menu of accents is open.
constexpr uint32_t OWNER_KEYS[] = {KEY_BACKSPACE, KEY_DELETE, KEY_LEFT, KEY_RIGHT};
}   // namespace

// The pointer

KxMenuItem* KxMenuWnd::ItemFromPoint(KxPoint screen)
{
    if (GetState() != KxWndState::Created || m_pMenu->m_aryItems.IsEmpty())
        return nullptr;
    KxPoint point = screen;
    ScreenToClient(point);
    if (m_bScrolling)
    {
        const int nStep = 2 * m_pMenu->m_aryItems[0]->m_rcItem.GetHeight();
        const KxRect client = GetClientRect();
        if (client.Contains(point) && (point.y < m_nArrowBand || point.y >= client.bottom - m_nArrowBand))
        {
            m_scrollItem.m_nID = point.y < m_nArrowBand ? -nStep : nStep;
            return &m_scrollItem;
        }
    }
    point.y += m_nScrollPos;
    for (KxMenuItem* pItem : m_pMenu->m_aryItems)
        if (pItem->m_rcItem.Contains(point))
            return pItem;
    return nullptr;
}

void KxMenuWnd::UpdateHover(bool bForce)
{
    const KxPoint cursor = GetCursorScreenPos();
    KxPoint& last = KxToolkitState::GetInstance().m_lastHoverPosition;
    if (bForce || !(cursor == last))
    {
        last = cursor;
        GetManager().SetCurrentItem(ItemFromPoint(cursor), KxMenuManager::CURRENT_SELECT, true, 0);
    }
    if (IsWindow())
        m_wndTooltip.TrackPoint(this);
}

void KxMenuWnd::OnMouseOver(const KxPoint& point)
{
    KxDrawWnd::OnMouseOver(point);
    if (IsWindow())
        UpdateHover(false);
}

void KxMenuWnd::OnItemClick(const KxPoint& point)
{
    KxPoint screen = point;
    ClientToScreen(screen);
    KxMenuItem* pItem = ItemFromPoint(screen);
    if (!pItem)
        return;
    if (pItem->HasFlag(KXMI_SCROLL_SPACER))
        Scroll(pItem->m_nID * TO_THE_END);
    else if (KxMenuManager::IsSelectable(pItem->m_nFlags))
        GetManager().SetCurrentItem(pItem, KxMenuManager::CURRENT_OPEN, true, 0);
}

void KxMenuWnd::OnLClick(const KxPoint& point)
{
    OnItemClick(point);
}

void KxMenuWnd::OnRClick(const KxPoint& point)
{
    OnItemClick(point);
}

void KxMenuWnd::OnLDoubleClick(const KxPoint& point)
{
    KxPoint screen = point;
    ClientToScreen(screen);
    KxMenuItem* pItem = ItemFromPoint(screen);
    if (pItem && pItem->m_pSubMenu && pItem->HasFlag(KXMI_COMMAND))
        GetManager().SetCurrentItem(pItem, KxMenuManager::CURRENT_ENTER, true, 0);
}

int64_t KxMenuWnd::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    // A part of a notch counts as one.
    const int nNotches = (nDelta + (nDelta > 0 ? NOTCH - 1 : nDelta < 0 ? 1 - NOTCH : 0)) / NOTCH;
    Scroll(-nNotches * m_nRowHeight * ROWS_PER_NOTCH);
    return IsWindow() ? KxDrawWnd::OnMouseWheel(int16_t(nNotches * NOTCH), point) : 0;
}

int KxMenuWnd::OnGetCursor(const KxPoint& /*point*/)
{
    return CURSOR_ARROW;
}

// Scrolling

void KxMenuWnd::Scroll(int nDelta)
{
    m_nScrollPos = std::clamp(m_nScrollPos + nDelta, 0, m_nScrollRange);
    UpdateHover(true);
    if (IsWindow())
        Redraw();
}

void KxMenuWnd::EnsureItemVisible(KxMenuItem* pItem, int nLookAhead)
{
    if (!m_bScrolling || pItem->m_pMenu != m_pMenu || pItem->HasFlag(KXMI_SCROLL_SPACER))
        return;
    const KxRect& item = pItem->m_rcItem;
    const int nLowest = item.bottom + m_nArrowBand - GetClientRect().GetHeight() + item.GetHeight() * nLookAhead;
    const int nHighest = item.top - m_nArrowBand;
    const int nPosition = std::max(nLowest, std::min(nHighest, m_nScrollPos));
    m_nScrollPos = std::clamp(std::min(nPosition, nHighest), 0, m_nScrollRange);
    Redraw();
}

// Keys

// The level that has the focus. Null while a window inside the menu has it.
KxMenuWnd* KxMenuWnd::GetFocusedMenu()
{
    const KxWndPtr focus = ::GetFocusWindow();
    const bool bOurs = focus.IsValid() && focus->IsMenu() && GetManager().IsMenuWindow(focus);
    return bOurs ? static_cast<KxMenuWnd*>(focus.Get()) : nullptr;
}

template <size_t COUNT>
static bool Contains(const uint32_t (&keys)[COUNT], uint32_t nKey)
{
    return std::find(std::begin(keys), std::end(keys), nKey) != std::end(keys);
}

// Whether a window inside the menu has no use for a key that leads out of it.
static bool LeavesChild(const KxWndPtr& child, uint32_t nKey)
{
    if (nKey == KEY_TAB || nKey == KEY_RETURN || nKey == KEY_ESCAPE)
        return !child->GetWantsSpecialKey(nKey);
    // Fields claim all arrows, also those of one line.
    return (nKey == KEY_UP || nKey == KEY_DOWN) && child->GetClassName() == std::string_view("KxEditCtrl") &&
           !static_cast<KxEditCtrl*>(child.Get())->m_bMultiLine;
}

int64_t KxMenuWnd::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    KxMenuWnd* pMenu = GetFocusedMenu();
    if (pMenu && GetManager().m_chHeld && Contains(OWNER_KEYS, nKey))
    {
        GetManager().m_nOwnerKey = nKey;
        GetManager().EndMenu(false);
        return 0;
    }
    if (pMenu && Contains(MENU_KEYS, nKey))
    {
        GetManager().OnKeyDown(nKey);
        return 0;
    }
    // With Alt a key types no character.
    const bool bAltLetter = pMenu && (nFlags & ALT_DOWN) && nKey > ' ' && nKey < 128;
    if (bAltLetter && pMenu->SearchItem(wchar_t(GetCharFromKey(nKey, false))))
        return 0;
    const KxWndPtr child = pMenu ? KxWndPtr() : ::GetFocusWindow();
    const bool bLeavesChild = child && LeavesChild(child, nKey);
    const int64_t nResult = KxDrawWnd::OnKeyDown(nKey, nRepeat, nFlags);
    if (bLeavesChild && IsWindow() && child.IsWindow() && child->IsFocused())
        LeaveChildWindow(child, nKey);
    return nResult;
}

// After a window inside the menu has seen the key.
void KxMenuWnd::LeaveChildWindow(const KxWndPtr& focus, uint32_t nKey)
{
    KxMenuManager& manager = GetManager();
    KxMenuItem* pChild = nullptr;
    bool bAlone = true;
    for (KxMenuItem* pItem : m_pMenu->m_aryItems)
    {
        bAlone = bAlone && !KxMenuManager::IsSelectable(pItem->m_nFlags);
        if (KxWndTools::IsChildWindow(focus, pItem->m_wndChild, true))
            pChild = pItem;
    }
    if (!pChild || (bAlone && nKey != KEY_RETURN && nKey != KEY_ESCAPE))
        return;
    if (nKey == KEY_RETURN)
        return manager.EndMenu(false);
    SetFocus();
    if (IsWindow())
        manager.SetCurrentItem(pChild, KxMenuManager::CURRENT_SELECT, false, 0);
    if (nKey == KEY_TAB)
        nKey = IsKeyDown(KEY_SHIFT) ? KEY_UP : KEY_DOWN;
    if (IsWindow())
        manager.OnKeyDown(nKey);
}

int64_t KxMenuWnd::OnChar(uint32_t nCharacter, uint32_t nRepeat, uint32_t nFlags)
{
    KxMenuWnd* pMenu = nCharacter > ' ' ? GetFocusedMenu() : nullptr;
    if (pMenu && pMenu->SearchItem(wchar_t(nCharacter)))
        return 0;
    wchar_t& chHeld = GetManager().m_chHeld;
    if (chHeld && nCharacter >= ' ' && wchar_t(nCharacter) != chHeld)
    {
        chHeld = wchar_t(nCharacter);
        GetManager().EndMenu(false);
        return 0;
    }
    return KxDrawWnd::OnChar(nCharacter, nRepeat, nFlags);
}

// Goes to the next item that begins with what was typed, or has the letter underlined.
bool KxMenuWnd::SearchItem(wchar_t ch)
{
    KxMenuManager& manager = GetManager();
    const bool bMnemonics = manager.m_bShowMnemonics;
    const int64_t tNow = GetTickCount();
    if (tNow - m_tLastTyped > TYPING_PAUSE)
        m_strTyped.Empty();
    m_strTyped.AppendChar(ch);
    m_tLastTyped = tNow;
    const KxString search = bMnemonics ? KxString(L"&") + KxString(ch) : m_strTyped;

    const int nCount = m_pMenu->m_aryItems.GetCount();
    int nCurrent = nCount - 1;
    while (nCurrent >= 0 && !manager.IsItemOnCurrentPath(m_pMenu->m_aryItems[nCurrent]))
        nCurrent--;
    KxMenuItem* pFound = nullptr;
    int nMatches = 0;
    for (int n = 0; n < nCount; n++)
    {
        KxMenuItem* pItem = m_pMenu->m_aryItems[(nCurrent + 1 + n) % nCount];
        KxString text = pItem->m_strDisplay;
        if (!bMnemonics)
            StripMnemonics(text);
        const int nPosition = text.FindNoCase(search);
        if (!KxMenuManager::IsSelectable(pItem->m_nFlags) || nPosition < 0 || (!bMnemonics && nPosition > 0))
            continue;
        if (nMatches++ == 0)
            pFound = pItem;
    }
    if (!pFound)
        return false;
    if (pFound->m_pSubMenu)
        manager.OpenSubMenu(pFound, true);
    else
        manager.SetCurrentItem(
            pFound, bMnemonics && nMatches == 1 ? KxMenuManager::CURRENT_ENTER : KxMenuManager::CURRENT_SELECT, false,
            ROWS_BELOW_FOUND);
    return true;
}

int64_t KxMenuWnd::WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    if ((nMessage == KX_MESSAGE_KEY_DOWN || nMessage == KX_MESSAGE_ALT_KEY_DOWN) && wParam == KEY_MENU &&
        !GetManager().m_bShowMnemonics)
    {
        GetManager().m_bShowMnemonics = true;
        InvalidateRect(true, nullptr, false);
    }
    return KxDrawWnd::WindowProc(nMessage, wParam, lParam);
}

// The focus

int64_t KxMenuWnd::OnTimer(uint32_t nId)
{
    if (nId != TIMER_FOCUS)
        return KxDrawWnd::OnTimer(nId);
    if (IsVisible())
        CheckFocus({});
    return 0;
}

void KxMenuWnd::OnKillFocus(const KxWndPtr& /*next*/)
{
    CheckFocus({});
}

int64_t KxMenuWnd::OnEvent62(int nState, const KxWndPtr& window)
{
    const int64_t nResult = Default();
    if (nState == 0)
        CheckFocus(window);
    return nResult;
}

int64_t KxMenuWnd::OnClose()
{
    GetManager().EndMenu(false);
    return 0;
}

void KxMenuWnd::CheckFocus(KxWndPtr window)
{
    if (GetState() != KxWndState::Created || !IsVisible() || m_bPlacing)
        return;
    KxMenuManager& manager = GetManager();
    if (manager.m_bInCallback || manager.m_bDeletingMenus || manager.IsChildWindowBusy())
        return;
    const KxWndPtr focus = window.IsValid() ? window : ::GetFocusWindow();
    if (!focus.IsValid() || (focus.IsWindow() && !IsFocusKept(focus)))
        manager.EndMenu(true);
}

// Whether the menu stays open while a window of this program has the focus.
bool KxMenuWnd::IsFocusKept(const KxWndPtr& focus)
{
    KxMenuManager& manager = GetManager();
    if (m_bHoverKeepsOpen)
    {
        const KxPoint cursor = GetCursorScreenPos();
        if (GetWindowRect().Contains(cursor) || GetWndRect(manager.m_wndOwner).Contains(cursor))
            return true;
    }
    if (focus->IsKindOf("KxTooltipWnd"))
        return true;
    for (KxWndPtr around = focus; around.IsValid(); around = around->IsTopLevel() ? KxWndPtr() : around->GetParent())
        if (around->IsMenu())
        {
            // A menu that was opened from this one leaves it open.
            const KxMenuManager& other = static_cast<KxMenuWnd*>(around.Get())->GetManager();
            return &other == &manager || other.m_nLevel >= manager.m_nLevel;
        }
    return m_pMenu->m_bKeepOpen && KxWndTools::IsChildWindow(focus, manager.m_wndOwner, false);
}

// Tooltips of items

KxTooltipItem KxMenuWnd::GetTooltipItem(const KxPoint& point)
{
    KxTooltipItem item;
    item.m_nId = reinterpret_cast<intptr_t>(ItemFromPoint(point));
    return item;
}

bool KxMenuWnd::GetTooltipText(const KxTooltipItem& item, KxString& text, KxOwnedPtr<IKxImage>& /*custom*/,
                               bool& /*bUseThread*/)
{
    const auto* pItem = reinterpret_cast<const KxMenuItem*>(item.m_nId);
    if (!pItem || pItem->m_strTooltip.IsEmpty())
        return false;
    text = pItem->m_strTooltip;
    return true;
}

KxRect KxMenuWnd::GetTooltipExcludeRect(const KxTooltipItem& item, const KxPoint& point)
{
    const auto* pItem = reinterpret_cast<const KxMenuItem*>(item.m_nId);
    return pItem && pItem->m_pMenu == m_pMenu ? GetItemScreenRect(pItem)
                                              : ITooltipGetInfo::GetTooltipExcludeRect(item, point);
}
