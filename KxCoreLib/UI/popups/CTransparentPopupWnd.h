#pragma once

#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/popups/CAnimatedPosition.h"
#include "KxCoreLib/UI/popups/CTransparentWindowHelper.h"
#include "KxCoreLib/system/KxTimer.h"

// Shows a window's content above everything else and never takes the focus. Opaque on this platform.
class CTransparentPopupWnd : public KxControlsWnd
{
public:
    CTransparentPopupWnd();
    ~CTransparentPopupWnd() override;

    bool Create(const KxWndPtr& owner, const KxString& windowClass, bool bDisabled);
    using KxControlsWnd::Show;
    bool Show(const KxRect& rect, bool bShow);

    void OnPaint(const KxDrawTarget* pTarget, KxRect rect) override;
    void OnUninitialize() override;
    KxRect GetWindowRect() override;
    KxRect GetClientRect() override;

private:
    bool m_bTranslucent = true;
    int m_nPaintCount = 0;
    KxRect m_rcPopup{};   // on the screen; empty while it is not shown
    CTransparentWindowHelper m_helper;
    CAnimatedPosition m_pos;
    KxTimer m_timerStep;
};
