/*
 * Ties a window object to its X window and takes its messages. OnMessage keeps the current message
 * in m_current, hands it to WindowProc and, after a pointer move, settles the cursor through
 * OnSetCursor. SetHandle keeps the window registry in step with the handle; AttachHandle and the
 * destructor both go through it.
 */
#include "KxCoreLib/UI/KxMessageWnd.h"

#include "KxCoreLib/UI/desktop/KxCursors.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/KxNativeEvent.h"

#include <string_view>

static constexpr uint32_t MESSAGE_GET_WINDOW = 0x8898;
static constexpr int HIT_CLIENT = 1;

KxMessageWnd::~KxMessageWnd()
{
    KxMessageWnd::SetHandle(0);
}

bool KxMessageWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxMessageWnd") || KxBasicWnd::IsKindOf(pClassName);
}

int64_t KxMessageWnd::OnMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    // A handler can cause another message for the same window, so the outer message is put back
    // once the inner one is done.
    const CMessage saved = m_current;
    m_current = {nMessage, wParam, lParam};
    const int64_t nResult = WindowProc(nMessage, wParam, lParam);
    // IsWindow is asked twice because both the handler and OnSetCursor may end the window.
    if (nMessage == KX_MESSAGE_MOUSE_MOVE && IsWindow() && !OnSetCursor(this, HIT_CLIENT, nMessage) && IsWindow())
        SetWindowCursor(CURSOR_PARENT, this);   // else the cursor of the control that the pointer left would stay
    m_current = saved;
    return nResult;
}

int64_t KxMessageWnd::OnClose()
{
    DestroyWindow();
    return 0;
}

void KxMessageWnd::SetHandle(unsigned long nWindow)
{
    const unsigned long nOld = KxMessageWnd::GetHandle();
    if (nWindow == nOld)
        return;
    IKxWindowRegistry* pRegistry = KxTools::GetWindowRegistry();
    if (pRegistry && nOld)
    {
        if (KxTools::GetDisplayService()->GetFirstWindow() == nOld)
            FreeWindowCursors();   // after the last window the display may close, and take them with it
        pRegistry->Unregister(nOld);
    }
    KxBasicWnd::SetHandle(nWindow);
    if (pRegistry && nWindow)
        pRegistry->Register(nWindow, this);
}

bool KxMessageWnd::AttachHandle(unsigned long nWindow)
{
    SetHandle(nWindow);
    ReadState();
    // IsAttachable is false in this class, so only a class that overrides it gets to Attached.
    if (!IsAttachable())
        return false;
    m_state = KxWndState::Attached;
    return true;
}

int64_t KxMessageWnd::WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    int64_t nResult = 0;
    if (HandleMessageCallbacks(nMessage, wParam, lParam, &nResult))
        return nResult;
    return nMessage == MESSAGE_GET_WINDOW ? reinterpret_cast<int64_t>(static_cast<KxWnd*>(this)) : 0;
}

bool KxMessageWnd::OnSetCursor(const KxWndPtr& /*window*/, int /*nHitTest*/, uint32_t /*nMessage*/)
{
    return false;
}

KxPoint KxMessageWnd::PointFromLParam(uint64_t lParam)
{
    // The casts to 16 bits keep the sign: 0xFFFB000A gives x = 10 and y = -5.
    const KxPoint point{int16_t(lParam), int16_t(lParam >> 16)};
    IKxDpiScaler* pScaler = KxTools::GetDpiScaler();
    return pScaler ? pScaler->PointFromPixels(point, 0) : point;
}
