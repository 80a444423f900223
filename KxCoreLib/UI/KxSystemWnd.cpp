#include "KxCoreLib/UI/KxSystemWnd.h"

#include <string_view>

KxSystemWnd::~KxSystemWnd() {}

bool KxSystemWnd::OnCreate()
{
    return KxMessageWnd::OnCreate();
}

int64_t KxSystemWnd::OnDestroy()
{
    return KxMessageWnd::OnDestroy();
}

XdndState* KxSystemWnd::GetDropCallbacks()
{
    return KxMessageWnd::GetDropCallbacks();
}

int64_t KxSystemWnd::OnChangeCbChain(const KxWndPtr& removed, const KxWndPtr& next)
{
    return KxMessageWnd::OnChangeCbChain(removed, next);
}

bool KxSystemWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxSystemWnd") || KxMessageWnd::IsKindOf(pClassName);
}

bool KxSystemWnd::DestroyWindow()
{
    return KxMessageWnd::DestroyWindow();
}

bool KxSystemWnd::SetWindowPos(KxRect rect, uint32_t nFlags, const KxWndPtr& insertAfter)
{
    return KxMessageWnd::SetWindowPos(rect, nFlags, insertAfter);
}

bool KxSystemWnd::OnSetCursor(const KxWndPtr& window, int nHitTest, uint32_t nMessage)
{
    return KxMessageWnd::OnSetCursor(window, nHitTest, nMessage);
}

bool KxSystemWnd::CreateEx(uint32_t /*nExStyle*/, const KxString& /*className*/, const KxString& /*title*/,
                           uint32_t /*nStyle*/, const KxRect& /*rect*/, KxWndPtr& /*parent*/, bool /*bUnmanaged*/)
{
    return false;
}

bool KxSystemWnd::CreateChild(KxWndPtr& /*parent*/, const KxString& /*className*/)
{
    return false;
}

bool KxSystemWnd::CreateChildEx(KxWndPtr& /*parent*/, const KxString& /*className*/, bool /*bVisible*/)
{
    return false;
}

void KxSystemWnd::SetNoInputWindows() {}
