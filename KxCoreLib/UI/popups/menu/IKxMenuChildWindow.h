#pragma once

#include "interfaces/KxWndPtr.h"

class KxMenuManager;

// A window that a menu shows as one of its items.
class IKxMenuChildWindow
{
public:
    virtual ~IKxMenuChildWindow() = default;
    virtual KxSize GetSize() = 0;
    virtual KxWndPtr Create(const KxWndPtr& parent) = 0;   // an empty reference on failure
    virtual bool SetRect(const KxRect& rect) = 0;          // places and shows the window
    virtual bool Destroy() = 0;
    virtual bool IsBusy() { return false; }                     // while true the menu leaves its current item alone
    virtual void SetMenuManager(KxMenuManager* pManager) = 0;   // of the menu that holds the window
    // Runs the window as a menu of its own, beside an anchor on the screen. The key is sent to it, -1 for none. False,
    // and *pCancelled, when the owner went meanwhile.
    virtual bool TrackPopup(const KxWndPtr& owner, int nStartKey, const KxRect& anchor, int nClickThroughMs,
                            bool* pCancelled, bool bHoverKeepsOpen) = 0;
    virtual bool ClosePopup() = 0;

    // 10. For the class that brings the window
    virtual KxWndPtr CreateChildWindow(const KxWndPtr& parent) = 0;
    virtual KxSize GetPreferredSize(const KxSizeQuery& query) = 0;
    virtual void OnFirstPlaced() = 0;
    virtual void ApplySelection() = 0;
    virtual void DestroyChildWindow() = 0;
};
