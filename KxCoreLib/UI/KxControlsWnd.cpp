#include "KxCoreLib/UI/KxControlsWnd.h"

#include <string_view>

KxControlsWnd::KxControlsWnd() {}

KxControlsWnd::~KxControlsWnd() {}

bool KxControlsWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxDrawWnd::OnDraw(pBuffer, rect, pointer);
}

bool KxControlsWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxControlsWnd") || KxDrawWnd::IsKindOf(pClassName);
}

bool KxControlsWnd::Create(const KxWndPtr& /*parent*/, const KxString& /*title*/, const KxString& /*className*/,
                           uint32_t /*nStyle*/, KxPoint /*position*/, KxSize /*size*/)
{
    return false;
}
