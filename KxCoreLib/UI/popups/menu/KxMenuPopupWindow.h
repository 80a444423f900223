#pragma once

#include "KxCoreLib/UI/popups/menu/IKxMenuChildWindow.h"

#include <memory>

// Drops any window down as a menu whose only item it is, so that it closes, takes the focus and finds its place as
// menus do. Derived classes bring the window and take its selection over when it closes.
class KxMenuPopupWindow : public IKxMenuChildWindow
{
public:
    KxMenuPopupWindow();
    ~KxMenuPopupWindow() override;

    KxSize GetSize() override;
    KxWndPtr Create(const KxWndPtr& parent) override;
    bool SetRect(const KxRect& rect) override;
    bool Destroy() override;
    void SetMenuManager(KxMenuManager* pManager) override { m_pMenuManager = pManager; }
    bool TrackPopup(const KxWndPtr& owner, int nStartKey, const KxRect& anchor, int nClickThroughMs, bool* pCancelled,
                    bool bHoverKeepsOpen) override;
    bool ClosePopup() override;

protected:
    KxMenuManager* m_pMenuManager = nullptr;        // of the menu that holds the window
    std::unique_ptr<KxMenuManager> m_pOwnManager;   // while TrackPopup runs
    KxRect m_rcWindow{};
    int m_nStartKey = -1;
    bool m_bApplyOnClose = true;   // cleared to leave the selection as it was
    KxWndPtr m_wndChild;
};
