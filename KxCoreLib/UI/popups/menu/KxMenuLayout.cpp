#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"

KxSize KxMenuWnd::CalcSize(bool /*bTopArrow*/, int /*nMaxWidth*/, int /*nMinWidth*/)
{
    return {};
}

KxSize KxMenuWnd::MeasureText()
{
    return {};
}

void KxMenuWnd::LayoutItems(const KxSize& /*text*/, int /*nWidth*/, bool /*bTopArrow*/) {}

void KxMenuWnd::GetItemTexts(int /*nIndex*/, KxString& /*text*/, KxString& /*shortcut*/, bool /*bForceStrip*/) {}

void KxMenuWnd::StripMnemonics(KxString& /*text*/) {}

void KxMenuWnd::CreateItemControl(int /*nIndex*/) {}
