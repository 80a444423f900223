#pragma once

#include "KxCoreLib/UI/popups/CTransparentPopupWnd.h"

// A popup that borrows a window from its parent, and gives it back.
class CTransparentWindowHostWnd : public CTransparentPopupWnd
{
public:
    CTransparentWindowHostWnd();
    ~CTransparentWindowHostWnd() override;

    bool HostWindow(const KxWndPtr& window, const KxWndPtr& owner, const KxString& windowClass);
    bool UnhostWindow(const KxWndPtr& newParent);

    void OnSize(CLayoutHelper* pLayout) override;

private:
    KxWndPtr m_wndHosted;
};
