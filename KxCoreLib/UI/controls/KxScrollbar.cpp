#include "KxCoreLib/UI/controls/KxScrollbar.h"

KxScrollbar::KxScrollbar(IKxSkinService* pSkin) : m_pSkin(pSkin) {}

KxScrollbar::~KxScrollbar() = default;

bool KxScrollbar::Create(const KxWndPtr& /*parent*/, const KxWndPtr& /*target*/, bool /*bHorizontal*/)
{
    return false;
}

bool KxScrollbar::SetMode(int /*nMode*/)
{
    return false;
}

int KxScrollbar::GetThickness()
{
    return 0;
}

bool KxScrollbar::IsNeeded(const KxRect* /*pRect*/, bool /*bIgnoreMode*/)
{
    return false;
}

bool KxScrollbar::SetScrollInfo(const KxScrollInfo& /*info*/)
{
    return false;
}

void KxScrollbar::SetScrollInfoAndShow(const KxScrollInfo& /*info*/, bool /*bAllowShow*/) {}

bool KxScrollbar::SetPos(int /*nPosition*/, bool /*bRedraw*/)
{
    return false;
}

bool KxScrollbar::OnWheel(int /*nDelta*/)
{
    return false;
}

int64_t KxScrollbar::OnTimer(uint32_t nId)
{
    return KxCompositeWnd::OnTimer(nId);
}

bool KxScrollbar::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

void KxScrollbar::OnMouseOver(const KxPoint& point)
{
    KxControlWnd::OnMouseOver(point);
}

void KxScrollbar::OnMouseLeave()
{
    KxControlWnd::OnMouseLeave();
}

int64_t KxScrollbar::OnLButtonDown(const KxPoint& point)
{
    return KxCompositeWnd::OnLButtonDown(point);
}

int64_t KxScrollbar::OnLButtonUp(const KxPoint& point)
{
    return KxCompositeWnd::OnLButtonUp(point);
}

int64_t KxScrollbar::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    return KxCompositeWnd::OnMouseWheel(nDelta, point);
}

int KxScrollbar::OnGetCursor(const KxPoint& point)
{
    return KxCompositeWnd::OnGetCursor(point);
}
