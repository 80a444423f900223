#pragma once

#include "KxCoreLib/UI/KxCmdTarget.h"
#include "KxCoreLib/UI/popups/menu/KxMenu.h"
#include "KxCoreLib/UI/popups/menu/KxMenuInfoEx.h"
#include "KxCoreLib/system/KxTimer.h"
#include "interfaces/IKxImage.h"

#include <memory>

class IKxFont;
class IKxMenuCallback;

// What menu windows look like.
struct KxMenuLook
{
    uint32_t m_nText = 0;   // 0x00BBGGRR
    uint32_t m_nBackground = 0;
    uint32_t m_nSelection = 0;
    uint32_t m_nSelectedText = 0;
    uint32_t m_nDisabledText = 0;
    uint32_t m_nBorder = 0;
    uint32_t m_nSeparator = 0;

    bool m_bSeparators = true;
    bool m_bSubMenuArrows = true;
    bool m_bScrollArrows = true;
    bool m_bTextChecks = false;   // "[X] " before a checked text in place of a mark

    int m_nAlpha = 255;   // of the skin's images
    std::unique_ptr<IKxImage> m_pBackgroundImage;
    std::unique_ptr<IKxImage> m_pItemImage;
    std::unique_ptr<IKxImage> m_pSelectedImage;
    int m_nItemState = 0;
    int m_nSelectedState = 0;

    IKxFont* m_pFont = nullptr;   // not owned
    IKxFont* GetTitleFont();      // the same in bold; made on first use
    int m_nMinTextHeight = 0;
    int m_nItemPadding = 0;
    KxRect m_textPadding{};   // left and right, top, extra right, bottom

    struct CReleaseFont
    {
        void operator()(IKxFont* pFont) const;
    };
    std::unique_ptr<IKxFont, CReleaseFont> m_pTitleFont;
};

// Runs one popup menu: stands on the stack, has its first level filled, shows it and answers what was chosen. Menus may
// be open within menus; each manager belongs to the thread that made it.
class KxMenuManager : public KxCmdTarget
{
public:
    // Running a menu (KxMenuManager.cpp)
    KxMenuManager();
    ~KxMenuManager() override;
    IKxMenu* CreateRootMenu(const KxWndPtr& owner, IKxMenuCallback* pCallback);
    KxMenu* CreateMenu(KxMenuItem* pParentItem);
    // Beside an anchor on the screen; returns when the menu is closed. *pCancelled: it did not end normally, and the
    // manager may be gone.
    KxMenuInfoEx TrackPopupMenu(const KxPoint& topLeft, const KxPoint& bottomRight, bool* pCancelled = nullptr,
                                bool bHoverKeepsOpen = false);
    void EndMenu(bool bFromFocusCheck);
    void ExecuteItem(KxMenuItem* pItem);
    bool IsMenuWindow(const KxWndPtr& window);
    void SortMenu(KxMenu* pMenu, bool bRecursive);

    // Look (KxMenuManagerLook.cpp). Without a change it is the skin's.
    static constexpr uint32_t DEFAULT_COLOR = uint32_t(-1);
    void LoadSkin();
    void SetColors(uint32_t nText, uint32_t nBackground, uint32_t nSelection, uint32_t nSelectedText,
                   uint32_t nDisabledText, uint32_t nBorder, uint32_t nSeparator, bool bSeparators, bool bSubMenuArrows,
                   bool bScrollArrows, bool bTextChecks);
    void SetBackgroundImage(IKxImage* pImage);                                                      // keeps a copy
    void SetItemImages(IKxImage* pItem, IKxImage* pSelected, int nItemState, int nSelectedState);   // keeps copies
    void SetFont(IKxFont* pFont);   // null: the default font
    void SetMaxWidthChars(int nChars) { m_nMaxWidthChars = nChars; }
    KxMenuLook& GetLook() { return m_look; }

    // The current item (KxMenuManagerNavigation.cpp)
    enum CurrentMode
    {
        CURRENT_SELECT = 0,
        CURRENT_OPEN = 1,   // or choose, when there is no submenu
        CURRENT_ENTER = 2   // and go to the first item of the submenu
    };
    void SetCurrentItem(KxMenuItem* pItem, int nMode, bool bStartSubMenuTimer, int nLookAhead);
    void OpenSubMenu(KxMenuItem* pItem, bool bEnter);   // bEnter: its first item becomes the current one
    void OnTimer(uint32_t nId) override;
    void OnKeyDown(uint32_t nKeysym);
    void HideClosedMenus(KxMenu* pSkip);
    bool IsMenuOnOpenPath(KxMenu* pMenu);
    bool IsItemOnCurrentPath(KxMenuItem* pItem);
    bool IsChildWindowBusy();
    static bool IsSelectable(uint32_t nFlags) { return (nFlags & KXMI_NOT_SELECTABLE) == 0; }
    KxMenuItem* GetCurrentItem() const { return m_pCurrentItem; }

    int m_nLevel = 0;   // 1 for a menu that was not opened from another one
    bool m_bAllowFocusEnd = true;
    int m_nMaxWidthChars = -1;   // in widths of a W
    bool m_bShowMnemonics = false;
    bool m_bNoMargins = false;
    bool m_bNoScroll = false;
    int m_nClickThroughMs = -1;   // so long a press in the owner does not end the menu
    bool m_bHoverKeepsOpen = false;
    KxWndPtr m_wndOwner;      // top-level
    int m_nGroupValue = -1;   // for new items
    // The letter that opened the menu by being held, or 0. Another one that chooses nothing ends the menu and is then
    // found here.
    wchar_t m_chHeld = 0;
    uint32_t m_nOwnerKey = 0;   // the same for a key that such a menu leaves to its owner
    bool m_bInCallback = false;
    bool m_bDeletingMenus = false;

private:
    friend class KxMenu;

    enum TimerId : uint32_t
    {
        TIMER_CLOSE = 1,
        TIMER_OPEN = 2,
        TIMER_SCROLL = 3
    };

    bool RunLoop(const bool& bDestroyed, bool bForControl);
    void OnButtonPress(unsigned long nWindow, int nElapsedMs);
    void Finish();
    void DeleteMenus();
    void KillTimers();
    bool FocusMenuOf(const KxMenuItem* pItem);
    void MoveCurrentItem(KxMenu* pMenu, int nStep);
    void OnRightKey(KxMenuItem* pItem);
    void LeaveSubMenu();

    KxOwnedPtrArray<KxMenu> m_aryMenus;   // the first level first
    bool* m_pLoopFlag = nullptr;          // set when the manager goes while its loop runs
    KxWndPtr m_control;                   // the menu ends with it
    bool m_bEnding = false;
    bool m_bLeftProgram = false;   // the menu ended because another program got the focus
    KxMenuItem* m_pCurrentItem = nullptr;
    KxMenuItem* m_pPendingItem = nullptr;   // whose submenu opens soon
    KxMenuItem* m_pScrollItem = nullptr;
    KxMenuInfoEx m_result;
    KxTimer m_timer;
    IKxMenuCallback* m_pCallback = nullptr;
    KxMenuLook m_look;
};
