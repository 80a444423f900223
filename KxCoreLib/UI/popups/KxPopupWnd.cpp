#include "KxCoreLib/UI/popups/KxPopupWnd.h"

KxPopupWnd::KxPopupWnd() = default;

KxPopupWnd::~KxPopupWnd() = default;

int KxPopupWnd::RunModal()
{
    return 0;
}

void KxPopupWnd::EndPopup(int /*nCode*/) {}

void KxPopupWnd::ClosePopup(int /*nCode*/, bool /*bPost*/) {}

void KxPopupWnd::RestoreOwnerAndFocus() {}

void KxPopupWnd::SavePlacement() {}

void KxPopupWnd::UpdateTitle() {}

KxRect KxPopupWnd::CalcCenteredRect(KxSize /*size*/, const KxWndPtr& /*fallback*/, const KxWndPtr& /*anchor*/,
                                    int /*nMonitor*/)
{
    return {};
}

bool KxPopupWnd::PreTranslateMessage(KxNativeEvent* pEvent)
{
    return KxCompositeWnd::PreTranslateMessage(pEvent);
}

int64_t KxPopupWnd::OnClose()
{
    return KxMessageWnd::OnClose();
}

int64_t KxPopupWnd::OnTimer(uint32_t nId)
{
    return KxDrawWnd::OnTimer(nId);
}

bool KxPopupWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlsWnd::OnDraw(pBuffer, rect, pointer);
}

int64_t KxPopupWnd::OnGetMinMaxInfo(KxMinMaxInfo* pInfo)
{
    return KxWndEvents::OnGetMinMaxInfo(pInfo);
}

void KxPopupWnd::OnInitialize()
{
    KxCompositeWnd::OnInitialize();
}

bool KxPopupWnd::CanLayout()
{
    return KxLayoutWnd::CanLayout();
}

bool KxPopupWnd::SetWindowPosInternal(const KxWndPtr& insertAfter, int x, int y, int cx, int cy, uint32_t nFlags)
{
    return KxBasicWnd::SetWindowPosInternal(insertAfter, x, y, cx, cy, nFlags);
}

int64_t KxPopupWnd::WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    return KxDrawWnd::WindowProc(nMessage, wParam, lParam);
}

bool KxPopupWnd::OnSetCursor(const KxWndPtr& window, int nHitTest, uint32_t nMessage)
{
    return KxSystemWnd::OnSetCursor(window, nHitTest, nMessage);
}

bool KxPopupWnd::CreatePopup(const KxWndPtr& /*owner*/, KxSize /*size*/, bool /*bStandalone*/, bool /*bPlaceNow*/)
{
    return false;
}

bool KxPopupWnd::LoadPlacement(KxSize& /*size*/)
{
    return false;
}

void KxPopupWnd::OnOK() {}

void KxPopupWnd::OnCancel() {}

KxWndPtr KxPopupWnd::FindOwnerWindow(const KxWndPtr& /*proposed*/, bool /*bDesktopFallback*/, bool /*bStandalone*/)
{
    return {};
}

void KxPopupWnd::CenterOnParent() {}

bool KxPopupWnd::EnsureOnScreen(KxSize /*size*/, const KxRect& /*rect*/)
{
    return false;
}

KxRect KxPopupWnd::FitRectToMonitors(const KxRect& /*rect*/)
{
    return {};
}
