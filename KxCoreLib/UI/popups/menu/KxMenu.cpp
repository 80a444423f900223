#include "KxCoreLib/UI/popups/menu/KxMenu.h"

#include "KxCoreLib/UI/popups/CTransparentWindowHelper.h"
#include "KxCoreLib/UI/popups/menu/IKxMenuChildWindow.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"
#include "KxCoreLib/text/KxMap.h"
#include "KxCoreLib/text/KxStringArray.h"

#include <climits>
#include <cwctype>

static constexpr int TRANSPARENCY_OFF = 2;

KxMenu::KxMenu(KxMenuManager* pManager, KxMenuItem* pParentItem)
    : m_pParentItem(pParentItem), m_pManager(pManager), m_bTransparent(GetPopupTransparencyMode() != TRANSPARENCY_OFF)
{
}

KxMenu::~KxMenu()
{
    if (m_pWnd)
        m_pWnd->DestroyWindow();   // while its items are still there
}

KxMenuItem* KxMenu::MakeItem(int nId, const wchar_t* pText, uint32_t nFlags, int64_t nData, const wchar_t* pData)
{
    auto* pItem = new KxMenuItem;
    pItem->m_strText = pText;
    pItem->m_nID = nId;
    pItem->m_nFlags = nFlags;
    pItem->m_nData = nData;
    pItem->m_strData = pData;
    pItem->m_pParentItem = m_pParentItem;
    pItem->m_pMenu = this;
    pItem->m_nGroup = m_pManager->m_nGroupValue;
    pItem->m_strDisplay = pItem->m_strText;
    return pItem;
}

void KxMenu::InsertItem(int nIndex, int nId, const wchar_t* pText, uint32_t nFlags, int64_t nData, const wchar_t* pData,
                        const wchar_t* pTooltip)
{
    KxMenuItem* pItem = MakeItem(nId, pText, nFlags, nData, pData);
    pItem->m_strTooltip = pTooltip;
    if (pItem->HasFlag(KXMI_CHECKED) && m_pManager->GetLook().m_bTextChecks)
        pItem->m_strDisplay = L"[X] " + pItem->m_strText;
    m_aryItems.InsertAt(nIndex, pItem);
}

void KxMenu::AppendItem(int nId, const wchar_t* pText, uint32_t nFlags, int64_t nData, const wchar_t* pData)
{
    InsertItem(INT_MAX, nId, pText, nFlags, nData, pData, nullptr);
}

void KxMenu::AppendItemByPath(int nId, const wchar_t* pPath, uint32_t nFlags, int64_t nData, const wchar_t* pData,
                              bool bCommandSubMenus)
{
    KxStringArray pieces;
    pieces.Split(pPath, L"\\");
    for (int n = pieces.GetCount() - 1; n >= 0; n--)
        if (pieces[n].IsEmpty())
            pieces.RemoveAt(n);
    if (pieces.IsEmpty())
        return;
    const KxString first = pieces[0];
    pieces.RemoveAt(0);

    const auto* ppFound = std::find_if(m_aryItems.begin(), m_aryItems.end(),
                                       [&first](const KxMenuItem* pItem) { return pItem->m_strText == first; });
    const bool bFound = ppFound != m_aryItems.end();
    if (pieces.IsEmpty())
    {
        if (!bFound)
            AppendItem(nId, first, nFlags, nData, pData);
        return;
    }
    IKxMenu* pSubMenu = bFound ? (*ppFound)->m_pSubMenu : AppendSubMenu(first, nId, bCommandSubMenus, 0, nullptr);
    if (pSubMenu)
        pSubMenu->AppendItemByPath(nId, pieces.Join(L"\\"), nFlags, nData, pData, bCommandSubMenus);
}

void KxMenu::AppendSeparator()
{
    if (m_aryItems.IsEmpty() || !m_aryItems[m_aryItems.GetCount() - 1]->HasFlag(KXMI_SEPARATOR))
        AppendItem(-1, nullptr, KXMI_SEPARATOR, 0, nullptr);
}

void KxMenu::AppendTitle(const wchar_t* pText)
{
    AppendItem(-1, pText, KXMI_TITLE, 0, nullptr);
}

IKxMenu* KxMenu::AppendSubMenu(const wchar_t* pText, int nId, bool bCommand, int64_t nData, const wchar_t* pData)
{
    KxMenuItem* pItem = MakeItem(nId, pText, bCommand ? KXMI_COMMAND : 0u, nData, pData);
    pItem->m_pSubMenu = m_pManager->CreateMenu(pItem);
    m_aryItems.Add(pItem);
    return pItem->m_pSubMenu;
}

void KxMenu::Sort(bool bRecursive)
{
    m_pManager->SortMenu(this, bRecursive);
}

bool KxMenu::IsPointInWindow(const KxPoint& screen)
{
    return m_pWnd && m_pWnd->GetWindowRect().Contains(screen);
}

void KxMenu::AppendChildWindow(IKxMenuChildWindow* pChild, bool bOwned)
{
    pChild->SetMenuManager(m_pManager);
    AppendItem(-1, nullptr, bOwned ? KXMI_CHILD_WINDOW : KXMI_CHILD_WINDOW | KXMI_CHILD_NOT_OWNED, 0, nullptr);
    m_aryItems[m_aryItems.GetCount() - 1]->m_pChildWindow = pChild;
}

void KxMenu::TrimSeparators()
{
    while (!m_aryItems.IsEmpty() && m_aryItems[0]->HasFlag(KXMI_SEPARATOR))
        m_aryItems.RemoveAt(0);
    while (!m_aryItems.IsEmpty() && m_aryItems[m_aryItems.GetCount() - 1]->HasFlag(KXMI_SEPARATOR))
        m_aryItems.RemoveAt(m_aryItems.GetCount() - 1);
}

int KxMenu::FindMnemonic(const KxString& text)
{
    int nFound = text.FindChar(L'&');
    while (nFound >= 0 && nFound + 1 < text.GetLength() && text[nFound + 1] == L' ')
        nFound = text.FindChar(L'&', nFound + 1);
    return nFound;
}

static bool HasMnemonic(const KxString& text)
{
    const int nFound = KxMenu::FindMnemonic(text);
    return nFound >= 0 && nFound < text.GetLength() - 1;
}

// Where in a text the first letter stands that no other item uses; it is used then. -1 for none.
static int TakeFreeLetter(const KxString& text, KxUniqueList<wchar_t>& used)
{
    for (int n = 0; n < text.GetLength() && text[n] != L'\t'; n++)
    {
        const wchar_t ch = text[n];
        const bool bUsable = ch != L' ' && ch != L'&' && (ch >= 128 || iswprint(wint_t(ch)));
        if (bUsable && used.Add(KxStringGlobals::ToLower(ch)))
            return n;
    }
    return -1;
}

void KxMenu::AssignMnemonics()
{
    KxUniqueList<wchar_t> used;
    for (const KxMenuItem* pItem : m_aryItems)
        if (HasMnemonic(pItem->m_strDisplay))
            used.Add(KxStringGlobals::ToLower(pItem->m_strDisplay[FindMnemonic(pItem->m_strDisplay) + 1]));
    for (KxMenuItem* pItem : m_aryItems)
        if (!HasMnemonic(pItem->m_strDisplay) && !pItem->HasFlag(KXMI_MARKUP))
            if (const int nLetter = TakeFreeLetter(pItem->m_strDisplay, used); nLetter >= 0)
                pItem->m_strDisplay.InsertChar(nLetter, L'&');
}
