#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"

int64_t KxEditCtrl::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    return KxCompositeWnd::OnKeyDown(nKey, nRepeat, nFlags);
}

int64_t KxEditCtrl::OnChar(uint32_t nCharacter, uint32_t nRepeat, uint32_t nFlags)
{
    return KxCompositeWnd::OnChar(nCharacter, nRepeat, nFlags);
}

int64_t KxEditCtrl::OnLButtonDown(const KxPoint& point)
{
    return KxCompositeWnd::OnLButtonDown(point);
}

void KxEditCtrl::OnLDoubleClick(const KxPoint& point)
{
    KxWndEvents::OnLDoubleClick(point);
}

void KxEditCtrl::OnLTripleClick(const KxPoint& point)
{
    KxWndEvents::OnLTripleClick(point);
}

void KxEditCtrl::OnSetFocus(const KxWndPtr& previous)
{
    KxWndEvents::OnSetFocus(previous);
}

void KxEditCtrl::OnKillFocus(const KxWndPtr& next)
{
    KxWndEvents::OnKillFocus(next);
}

int64_t KxEditCtrl::OnTimer(uint32_t nId)
{
    return KxCompositeWnd::OnTimer(nId);
}

int KxEditCtrl::OnGetCursor(const KxPoint& point)
{
    return KxCompositeWnd::OnGetCursor(point);
}

KxString KxEditCtrl::GetTooltipText(const KxPoint& point)
{
    return KxControlWnd::GetTooltipText(point);
}

bool KxEditCtrl::IsTabStop()
{
    return KxControlWnd::IsTabStop();
}

void KxEditCtrl::EnableWindow(bool bEnable)
{
    KxControlWnd::EnableWindow(bEnable);
}

void KxEditCtrl::OnUninitialize()
{
    KxCompositeWnd::OnUninitialize();
}

bool KxEditCtrl::OnContextMenu(const KxWndPtr& source, const KxPoint& screen)
{
    return KxCompositeWnd::OnContextMenu(source, screen);
}

void KxEditCtrl::OnVScroll() {}

void KxEditCtrl::OnTextChanged()
{
    KxEditCtrlData::OnTextChanged();
}

void KxEditCtrl::OnTextChangedDelayed()
{
    KxEditCtrlData::OnTextChangedDelayed();
}

void KxEditCtrl::OnFocusLost()
{
    KxEditCtrlData::OnFocusLost();
}

bool KxEditCtrl::CreateScrollbars(CLayoutHelper* pLayout)
{
    return KxEditCtrlData::CreateScrollbars(pLayout);
}

bool KxEditCtrl::LayoutScrollbars()
{
    return KxEditCtrlData::LayoutScrollbars();
}

KxSuggestion* KxEditCtrl::CreateSuggestion()
{
    return KxEditCtrlData::CreateSuggestion();
}

void KxEditCtrl::ReleaseMouseCapture()
{
    KxEditCtrlData::ReleaseMouseCapture();
}

bool KxEditCtrl::DrawFrame(CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/, KxPoint /*mouse*/)
{
    return false;
}

bool KxEditCtrl::DrawCueText(CGDIBuffer* /*pBuffer*/)
{
    return false;
}

bool KxEditCtrl::OnClickAtPosition(KxPoint /*point*/, const KxEditCtrlPosition& /*position*/)
{
    return false;
}

void KxEditCtrl::ShowMenuButtonMenu() {}

void KxEditCtrl::ClearAndFocus() {}

void KxEditCtrl::OnSearchGoButton() {}

void KxEditCtrl::OnDropDownButtonClick() {}

void KxEditCtrl::ShowAccentMenu(wchar_t /*character*/) {}
