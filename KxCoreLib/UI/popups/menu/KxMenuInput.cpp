#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"

int64_t KxMenuWnd::OnTimer(uint32_t nId)
{
    return KxDrawWnd::OnTimer(nId);
}

void KxMenuWnd::OnMouseOver(const KxPoint& point)
{
    KxDrawWnd::OnMouseOver(point);
}

void KxMenuWnd::OnLClick(const KxPoint& point)
{
    KxDrawWnd::OnLClick(point);
}

void KxMenuWnd::OnLDoubleClick(const KxPoint& point)
{
    KxDrawWnd::OnLDoubleClick(point);
}

void KxMenuWnd::OnRClick(const KxPoint& point)
{
    KxDrawWnd::OnRClick(point);
}

int64_t KxMenuWnd::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    return KxDrawWnd::OnMouseWheel(nDelta, point);
}

int64_t KxMenuWnd::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    return KxDrawWnd::OnKeyDown(nKey, nRepeat, nFlags);
}

void KxMenuWnd::OnKillFocus(const KxWndPtr& next)
{
    KxDrawWnd::OnKillFocus(next);
}

int64_t KxMenuWnd::OnEvent62(int nState, const KxWndPtr& window)
{
    return KxDrawWnd::OnEvent62(nState, window);
}

int KxMenuWnd::OnGetCursor(const KxPoint& point)
{
    return KxDrawWnd::OnGetCursor(point);
}

int64_t KxMenuWnd::WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    return KxDrawWnd::WindowProc(nMessage, wParam, lParam);
}

KxMenuItem* KxMenuWnd::ItemFromPoint(KxPoint /*screen*/)
{
    return nullptr;
}

void KxMenuWnd::OnItemClick(const KxPoint& /*point*/) {}

void KxMenuWnd::UpdateHover(bool /*bForce*/) {}

void KxMenuWnd::Scroll(int /*nDelta*/) {}

void KxMenuWnd::EnsureItemVisible(KxMenuItem* /*pItem*/, int /*nLookAhead*/) {}

void KxMenuWnd::CheckFocus(KxWndPtr /*window*/) {}

KxTooltipItem KxMenuWnd::GetTooltipItem(const KxPoint& point)
{
    return ITooltipGetInfo::GetTooltipItem(point);
}

bool KxMenuWnd::GetTooltipText(const KxTooltipItem& item, KxString& text, KxOwnedPtr<IKxImage>& custom,
                               bool& bUseThread)
{
    return ITooltipGetInfo::GetTooltipText(item, text, custom, bUseThread);
}

KxRect KxMenuWnd::GetTooltipExcludeRect(const KxTooltipItem& item, const KxPoint& point)
{
    return ITooltipGetInfo::GetTooltipExcludeRect(item, point);
}
