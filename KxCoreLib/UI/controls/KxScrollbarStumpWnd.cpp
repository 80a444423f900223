#include "KxCoreLib/UI/controls/KxScrollbarStumpWnd.h"

KxScrollbarStumpWnd::KxScrollbarStumpWnd(IKxSkinService* pSkin) : m_pSkin(pSkin) {}

KxScrollbarStumpWnd::~KxScrollbarStumpWnd() = default;

bool KxScrollbarStumpWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

bool KxScrollbarStumpWnd::Create(const KxWndPtr& parent)
{
    return KxControlWnd::Create(parent);
}
