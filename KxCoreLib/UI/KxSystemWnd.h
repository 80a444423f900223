#pragma once

#include "KxCoreLib/UI/KxMessageWnd.h"

struct _XDisplay;

// A top-level window that makes its X window and ends it. A window that is deleted without DestroyWindow ends its X
// window too; an attached one leaves it alone.
class KxSystemWnd : public KxMessageWnd
{
public:
    ~KxSystemWnd() override;

    bool OnCreate() override;
    int64_t OnDestroy() override;
    XdndState* GetDropCallbacks() override;
    int64_t OnChangeCbChain(const KxWndPtr& removed, const KxWndPtr& next) override;
    const char* GetClassName() override { return "KxSystemWnd"; }
    bool IsKindOf(const char* pClassName) override;
    bool DestroyWindow() override;
    bool SetWindowPos(KxRect rect, uint32_t nFlags, const KxWndPtr& insertAfter) override;
    bool OnSetCursor(const KxWndPtr& window, int nHitTest, uint32_t nMessage) override;

    // 237
    virtual void OnAfterDestroy() {}
    virtual int64_t OnReserved238() { return 0; }

    // False when there is a window already, no display, or another thread has windows. bUnmanaged keeps the window
    // manager off.
    bool CreateEx(uint32_t nExStyle, const KxString& className, const KxString& title, uint32_t nStyle,
                  const KxRect& rect, const KxWndPtr& parent, bool bUnmanaged = false);
    bool CreateChild(const KxWndPtr& parent, const KxString& className);
    bool CreateChildEx(const KxWndPtr& parent, const KxString& className, bool bVisible);
    int OnInitializeNative() { return 0; }

    static void SetNoInputWindows();   // windows made from now on hear neither keys nor the pointer

private:
    bool Uninitialize();
    void SetProperties(_XDisplay* pDisplay, const KxString& className, const KxString& title, uint32_t nExStyle,
                       uint32_t nStyle, unsigned long nParent, bool bUnmanaged);

    KxWndPtr m_nextClipboardViewer;
};
