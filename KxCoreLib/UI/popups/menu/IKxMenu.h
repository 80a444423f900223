#pragma once

#include "interfaces/KxGeometry.h"

#include <cstdint>

class IKxMenuChildWindow;

enum KxMenuItemFlags : uint32_t
{
    KXMI_DISABLED = 0x1,
    KXMI_CHECKED = 0x8,
    KXMI_SEPARATOR = 0x800,
    KXMI_SCROLL_SPACER = 0x10000,   // stands for the bands with arrows in a menu that scrolls
    KXMI_COMMAND = 0x20000,         // opens a submenu and can be chosen too
    KXMI_CHILD_WINDOW = 0x80000,
    KXMI_KEEP_OPEN = 0x100000,         // choosing it goes to the callback and leaves the menu open
    KXMI_CHILD_NOT_OWNED = 0x200000,   // with a child window: the menu does not delete it
    KXMI_TITLE = 0x400000,
    KXMI_LONG_TEXT = 0x800000,   // over several lines
    KXMI_MARKUP = 0x1000000,     // the text holds mark-up of the image library; all others may come from data
    KXMI_NOT_SELECTABLE = KXMI_DISABLED | KXMI_SEPARATOR | KXMI_SCROLL_SPACER | KXMI_CHILD_WINDOW | KXMI_TITLE,
};

// One level of a popup menu, as its users fill it. Texts may be null, mark their mnemonic with '&' and have their
// shortcut after a tab. The menu manager owns all levels.
class IKxMenu
{
public:
    virtual void AppendItem(int nId, const wchar_t* pText, uint32_t nFlags = 0, int64_t nData = 0,
                            const wchar_t* pData = nullptr) = 0;
    // Makes the submenus that a path with '\\' names. What is there already stays as it is.
    virtual void AppendItemByPath(int nId, const wchar_t* pPath, uint32_t nFlags, int64_t nData, const wchar_t* pData,
                                  bool bCommandSubMenus) = 0;
    virtual void AppendSeparator() = 0;
    virtual void AppendTitle(const wchar_t* pText) = 0;
    virtual IKxMenu* AppendSubMenu(const wchar_t* pText, int nId, bool bCommand, int64_t nData,
                                   const wchar_t* pData) = 0;
    virtual void Sort(bool bRecursive) = 0;
    virtual int GetMaxHeight() = 0;   // in pixels; below 1: no limit
    virtual void SetMaxHeight(int nMaxHeight) = 0;
    virtual bool IsPointInWindow(const KxPoint& screen) = 0;
    virtual void AppendChildWindow(IKxMenuChildWindow* pChild, bool bOwned) = 0;
    virtual void InsertItem(int nIndex, int nId, const wchar_t* pText, uint32_t nFlags, int64_t nData,
                            const wchar_t* pData, const wchar_t* pTooltip) = 0;
    virtual void SetKeepOpen() = 0;   // the focus may go to a window outside the menus

protected:
    ~IKxMenu() = default;
};
