#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"

bool KxMenuWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxDrawWnd::OnDraw(pBuffer, rect, pointer);
}

void KxMenuWnd::DrawCheckMark(CGDIBuffer* /*pBuffer*/, const KxRect& /*box*/, uint32_t /*nColor*/) {}
