#include "KxCoreLib/UI/KxBasicWnd.h"

#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/KxDrawTarget.h"

#include <algorithm>
#include <cstdio>
#include <utility>

namespace
{
constexpr uint32_t MESSAGE_APPLICATION = 0x83E8;
constexpr uint32_t MESSAGE_COMMAND = 0x111;

// What SendMessage hands over on this thread right now.
thread_local uint64_t t_nSentParameter = 0;
}   // namespace

static Display* GetDisplay()
{
    IKxDisplayService* pDisplayService = KxTools::GetDisplayService();
    return pDisplayService ? pDisplayService->GetDisplay(0) : nullptr;
}

static KxRect RectToPixels(const KxRect& rect)
{
    return KxTools::GetDpiScaler()->RectToPixels(rect, 0);
}

static void SetEventMask(unsigned long nWindow, long nMask)
{
    if (Display* pDisplay = GetDisplay())
        XSelectInput(pDisplay, nWindow, nMask);
}

void KxBasicWnd::OnSizeMessage(uint32_t nType, int nWidth, int nHeight)
{
    ForgetSize();
    const KxSize size{nWidth, nHeight};
    if (size == m_lastSize && nType == 0)
        return;
    m_lastSize = size;
    OnEvent20(nType, nWidth, nHeight);
    if (IsWindow())
        RecalcLayout(false);
}

KxWindowEventMasks KxBasicWnd::GetWindowAttributes(unsigned long nWindow)
{
    Display* pDisplay = GetDisplay();
    XWindowAttributes attributes{};
    if (!pDisplay || !XGetWindowAttributes(pDisplay, nWindow, &attributes))
        return {};
    SetEventMask(nWindow, attributes.your_event_mask & ~ExposureMask);
    return {attributes.all_event_masks, attributes.your_event_mask};
}

void KxBasicWnd::SetWindowEventMask(unsigned long nWindow, const KxWindowEventMasks& masks)
{
    // Other programs may have selected events that only one client can have, so only our own come back.
    SetEventMask(nWindow, masks.nOwn);
}

int64_t KxBasicWnd::OnUserMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    int64_t nResult = 0;
    if (nMessage != MESSAGE_APPLICATION && nMessage != MESSAGE_COMMAND)
        nResult = OnMessage(nMessage, wParam, lParam);   // asks the callbacks itself
    else if (HandleMessageCallbacks(nMessage, wParam, lParam, &nResult))
        return nResult;
    else if (nMessage == MESSAGE_APPLICATION)
        return OnAppMessage(wParam, lParam);
    else
    {
        OnCommand(uint32_t(wParam), uint32_t(lParam));
        return 1;
    }

    if (nResult == 0)
        fprintf(stderr,
                "KxBasicWnd::OnUserMessage - Unhandled User Message! message = %d, wParam = %ld, lParam = %ld\n",
                int(nMessage), long(wParam), long(lParam));
    return nResult;
}

int64_t KxBasicWnd::SendMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    const uint64_t nOuter = std::exchange(t_nSentParameter, wParam);
    const int64_t nResult = GetEventTarget()->OnUserMessage(nMessage, wParam, lParam);
    t_nSentParameter = nOuter;
    return nResult;
}

bool KxBasicWnd::IsSentPointer(uint64_t wParam)
{
    return wParam != 0 && wParam == t_nSentParameter;
}

bool KxBasicWnd::PostMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    Display* pDisplay = GetDisplay();
    const unsigned long nWindow = GetHandle();
    if (!pDisplay || nWindow == 0)   // to X, 0 is whatever window lies under the pointer
        return false;
    XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.send_event = 1;
    event.xclient.window = nWindow;
    event.xclient.message_type = XInternAtom(pDisplay, "Velmora User Message", 0);
    event.xclient.format = 32;   // an item carries 32 bits, whatever the size of a long
    event.xclient.data.l[0] = long(nMessage);
    event.xclient.data.l[1] = long(wParam & 0xFFFFFFFF);
    event.xclient.data.l[2] = long(wParam >> 32);
    event.xclient.data.l[3] = long(lParam & 0xFFFFFFFF);
    event.xclient.data.l[4] = long(lParam >> 32);
    XSendEvent(pDisplay, nWindow, 0, 0, &event);
    XFlush(pDisplay);   // the thread that waits for events does not see what another one left in the queue
    return true;
}

bool KxBasicWnd::SetTimer(uint32_t nId, uint32_t nMilliseconds)
{
    IKxTimerService* pTimers = KxTools::GetTimerService();
    return pTimers && pTimers->SetTimer(static_cast<IKxCmdTargetEvents*>(this), nId, nMilliseconds, true);
}

bool KxBasicWnd::KillTimer(uint32_t nId)
{
    IKxTimerService* pTimers = IsWindow() ? KxTools::GetTimerService() : nullptr;
    return pTimers && pTimers->KillTimer(static_cast<IKxCmdTargetEvents*>(this), nId);
}

void KxBasicWnd::OnCmdTargetTimer(uint32_t nId)
{
    GetEventTarget()->OnTimer(nId);
}

void KxBasicWnd::InvalidateRect(bool bUpdate, const KxRect* pRect, bool bNow)
{
    if (IsWindow())
        InvalidateWorker(bUpdate, pRect, bNow);
}

void KxBasicWnd::InvalidateWorker(bool bUpdate, const KxRect* pRect, bool bNow)
{
    const KxRect client = GetClientRect();
    const bool bAll = !pRect || pRect->IsEmpty() || pRect->GetUnion(client) == *pRect;
    const KxRect rect = bAll ? client : *pRect;
    if (bNow)
    {
        if (!IsSyncPaint())
            PaintNow(rect);
        return;
    }
    if (!bUpdate)
    {
        SendExpose(rect);
        return;
    }
    // No GetUnion: while nothing else waits, the area reaches back to the corner of the window.
    m_pendingRect = {std::min(m_pendingRect.left, rect.left), std::min(m_pendingRect.top, rect.top),
                     std::max(m_pendingRect.right, rect.right), std::max(m_pendingRect.bottom, rect.bottom)};
    if (!IsSyncPaint())
        PaintNow(m_pendingRect);
}

// Has the rectangle painted when the event queue gets to it, together with others that wait.
void KxBasicWnd::SendExpose(const KxRect& rect)
{
    Display* pDisplay = GetDisplay();
    if (!pDisplay || m_bPainting || rect.IsEmpty())
        return;
    const KxRect pixels = RectToPixels(rect);
    XEvent event{};
    event.xexpose.type = Expose;
    event.xexpose.send_event = 1;
    event.xexpose.display = pDisplay;
    event.xexpose.window = GetHandle();
    event.xexpose.x = pixels.left;
    event.xexpose.y = pixels.top;
    event.xexpose.width = pixels.GetWidth();
    event.xexpose.height = pixels.GetHeight();
    if (IsCurrentThread())   // which finds it without the X server
    {
        XPutBackEvent(pDisplay, &event);
        return;
    }
    XSendEvent(pDisplay, GetHandle(), 0, 0, &event);
    XFlush(pDisplay);
}

void KxBasicWnd::PaintNow(const KxRect& rect)
{
    IKxDisplayService* pDisplayService = KxTools::GetDisplayService();
    Display* pDisplay = GetDisplay();
    KxWnd* pWindow = pDisplay ? pDisplayService->GetWindowRegistry(true)->Find(GetHandle(), true) : nullptr;
    if (!pWindow || !pWindow->IsKindOf("KxDrawWnd") || m_bPainting)
        return;
    KillTimer(TIMER_UPDATE);
    const KxDrawTarget target{pDisplay, GetHandle(), DefaultGC(pDisplay, DefaultScreen(pDisplay))};
    const KxHandlerScope scope;   // programs ask for this between two events too
    m_bPainting = true;
    pWindow->OnPaint(&target, RectToPixels(rect));
    m_bPainting = false;
    m_pendingRect = {};
}

void KxBasicWnd::UpdateWindow()
{
    if (IsWindow() && !m_pendingRect.IsEmpty() && !IsSyncPaint())
        PaintNow(m_pendingRect);
}

void KxBasicWnd::SetRedraw(bool bRedraw)
{
    if (bRedraw)
        SendExpose(GetClientRect());
}
