#pragma once

#include "KxCoreLib/UI/popups/menu/IKxMenu.h"
#include "KxCoreLib/text/KxString.h"
#include "interfaces/KxWndPtr.h"

class KxMenu;

// One entry of a menu level, which owns it.
class KxMenuItem
{
public:
    bool HasFlag(uint32_t nFlag) const { return (m_nFlags & nFlag) != 0; }

    KxString m_strText;   // as it was added
    int m_nID = -1;
    uint32_t m_nFlags = 0;   // KxMenuItemFlags
    int64_t m_nData = 0;
    KxString m_strData;
    KxString m_strTooltip;
    KxMenuItem* m_pParentItem = nullptr;   // that opens the level of this one
    KxMenu* m_pMenu = nullptr;             // that holds it
    KxMenu* m_pSubMenu = nullptr;          // that it opens
    int m_nGroup = -1;
    IKxMenuChildWindow* m_pChildWindow = nullptr;   // of an item with KXMI_CHILD_WINDOW
    KxWndPtr m_wndChild;                            // the window it made
    KxString m_strDisplay;                          // what is drawn, with every mnemonic marked
    KxRect m_rcItem{};                              // both in the window's content coordinates
    KxRect m_rcText{};
};
