#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"

KxMenuWnd::KxMenuWnd(KxMenu* pMenu, bool bHoverKeepsOpen) : m_pMenu(pMenu), m_bHoverKeepsOpen(bHoverKeepsOpen) {}

KxMenuWnd::~KxMenuWnd() = default;

bool KxMenuWnd::IsKindOf(const char* pClassName)
{
    return KxDrawWnd::IsKindOf(pClassName);
}

void KxMenuWnd::OnInitialize()
{
    KxDrawWnd::OnInitialize();
}

void KxMenuWnd::OnUninitialize()
{
    KxDrawWnd::OnUninitialize();
}

bool KxMenuWnd::Create()
{
    return false;
}

void KxMenuWnd::ShowAt(KxPoint /*topLeft*/, KxPoint /*bottomRight*/, int& /*nDirection*/) {}

void KxMenuWnd::Hide()
{
    KxDrawWnd::Hide();
}

bool KxMenuWnd::HideUnlessOnOpenPath()
{
    return false;
}
