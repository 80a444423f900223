#include "KxCoreLib/UI/KxBasicWnd.h"

void KxBasicWnd::OnSizeMessage(uint32_t nType, int nWidth, int nHeight)
{
    KxCallbackWnd::OnSizeMessage(nType, nWidth, nHeight);
}

KxWindowEventMasks KxBasicWnd::GetWindowAttributes(unsigned long nWindow)
{
    return KxCallbackWnd::GetWindowAttributes(nWindow);
}

void KxBasicWnd::SetWindowEventMask(unsigned long nWindow, const KxWindowEventMasks& masks)
{
    KxCallbackWnd::SetWindowEventMask(nWindow, masks);
}

int64_t KxBasicWnd::OnUserMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    return KxCallbackWnd::OnUserMessage(nMessage, wParam, lParam);
}

int64_t KxBasicWnd::SendMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    return KxCallbackWnd::SendMessage(nMessage, wParam, lParam);
}

bool KxBasicWnd::PostMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    return KxCallbackWnd::PostMessage(nMessage, wParam, lParam);
}

void KxBasicWnd::InvalidateRect(bool /*bUpdate*/, const KxRect* /*pRect*/, bool /*bNow*/) {}

void KxBasicWnd::UpdateWindow()
{
    KxCallbackWnd::UpdateWindow();
}

bool KxBasicWnd::SetTimer(uint32_t /*nId*/, uint32_t /*nMilliseconds*/)
{
    return false;
}

bool KxBasicWnd::KillTimer(uint32_t /*nId*/)
{
    return false;
}

void KxBasicWnd::OnCmdTargetTimer(uint32_t /*nId*/) {}

void KxBasicWnd::SetRedraw(bool /*bRedraw*/) {}

void KxBasicWnd::InvalidateWorker(bool /*bUpdate*/, const KxRect* /*pRect*/, bool /*bNow*/) {}
