#include "KxCoreLib/UI/KxMessageWnd.h"

#include <string_view>

KxMessageWnd::~KxMessageWnd() {}

int64_t KxMessageWnd::OnMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    return KxBasicWnd::OnMessage(nMessage, wParam, lParam);
}

int64_t KxMessageWnd::OnClose()
{
    return KxBasicWnd::OnClose();
}

bool KxMessageWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxMessageWnd") || KxBasicWnd::IsKindOf(pClassName);
}

void KxMessageWnd::SetHandle(unsigned long nWindow)
{
    KxBasicWnd::SetHandle(nWindow);
}

bool KxMessageWnd::AttachHandle(unsigned long /*nWindow*/)
{
    return false;
}

int64_t KxMessageWnd::WindowProc(uint32_t /*nMessage*/, uint64_t /*wParam*/, uint64_t /*lParam*/)
{
    return 0;
}

bool KxMessageWnd::OnSetCursor(const KxWndPtr& /*window*/, int /*nHitTest*/, uint32_t /*nMessage*/)
{
    return false;
}

KxPoint KxMessageWnd::PointFromLParam(uint64_t /*lParam*/)
{
    return {};
}
