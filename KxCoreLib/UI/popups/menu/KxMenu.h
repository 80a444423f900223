#pragma once

#include "KxCoreLib/UI/popups/menu/IKxMenu.h"
#include "KxCoreLib/UI/popups/menu/KxMenuItem.h"
#include "KxCoreLib/text/KxOwnedPtr.h"

#include <memory>

class KxMenuInfoEx;
class KxMenuManager;
class KxMenuWnd;

// One level of a popup menu: its items and, once it was shown, its window. The manager owns it.
class KxMenu final : public IKxMenu
{
public:
    // (KxMenu.cpp)
    KxMenu(KxMenuManager* pManager, KxMenuItem* pParentItem);
    ~KxMenu();
    KxMenu(const KxMenu&) = delete;
    KxMenu& operator=(const KxMenu&) = delete;

    void AppendItem(int nId, const wchar_t* pText, uint32_t nFlags, int64_t nData, const wchar_t* pData) override;
    void AppendItemByPath(int nId, const wchar_t* pPath, uint32_t nFlags, int64_t nData, const wchar_t* pData,
                          bool bCommandSubMenus) override;
    void AppendSeparator() override;
    void AppendTitle(const wchar_t* pText) override;
    IKxMenu* AppendSubMenu(const wchar_t* pText, int nId, bool bCommand, int64_t nData, const wchar_t* pData) override;
    void Sort(bool bRecursive) override;
    int GetMaxHeight() override { return m_nMaxHeight; }
    void SetMaxHeight(int nMaxHeight) override { m_nMaxHeight = nMaxHeight; }
    bool IsPointInWindow(const KxPoint& screen) override;
    void AppendChildWindow(IKxMenuChildWindow* pChild, bool bOwned) override;
    void InsertItem(int nIndex, int nId, const wchar_t* pText, uint32_t nFlags, int64_t nData, const wchar_t* pData,
                    const wchar_t* pTooltip) override;
    void SetKeepOpen() override { m_bKeepOpen = true; }

    void TrimSeparators();
    static int FindMnemonic(const KxString& text);   // the index of its '&', -1 for none
    void AssignMnemonics();

    // Showing (KxMenuManager.cpp). The anchor is on the screen.
    void Show(const KxPoint& topLeft, const KxPoint& bottomRight);
    void RequestFill();
    void GetItemInfo(KxMenuInfoEx& info, KxMenuItem* pItem);

    KxOwnedPtrArray<KxMenuItem> m_aryItems;
    KxMenuItem* m_pParentItem;   // that opens this level; null for the first
    KxMenuManager* m_pManager;
    std::unique_ptr<KxMenuWnd> m_pWnd;
    bool m_bFilled = false;   // the callback was asked
    int m_nDirection = 1;     // 1: opens to the right, -1: to the left
    int m_nMaxHeight = -1;
    bool m_bTransparent = true;
    bool m_bKeepOpen = false;

private:
    KxMenuItem* MakeItem(int nId, const wchar_t* pText, uint32_t nFlags, int64_t nData, const wchar_t* pData);
};
