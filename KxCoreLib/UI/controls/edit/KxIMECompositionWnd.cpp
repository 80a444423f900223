#include "KxCoreLib/UI/controls/edit/KxIMECompositionWnd.h"

KxIMECompositionWnd::KxIMECompositionWnd() = default;

KxIMECompositionWnd::~KxIMECompositionWnd() = default;

bool KxIMECompositionWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxWndEvents::OnDraw(pBuffer, rect, pointer);
}

const char* KxIMECompositionWnd::GetClassName()
{
    return KxDrawWnd::GetClassName();
}

bool KxIMECompositionWnd::IsKindOf(const char* pClassName)
{
    return KxDrawWnd::IsKindOf(pClassName);
}
