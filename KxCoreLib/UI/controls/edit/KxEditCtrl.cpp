#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

KxEditCtrl::KxEditCtrl() : m_scrollbars(nullptr) {}

KxEditCtrl::~KxEditCtrl() = default;

void KxEditCtrl::UpdateColors() {}

void KxEditCtrl::RefreshColors() {}

bool KxEditCtrl::IsSuggestionShown(bool /*bRowSelected*/)
{
    return false;
}

bool KxEditCtrl::SuggestionContainsFocus()
{
    return false;
}

const char* KxEditCtrl::GetClassName()
{
    return KxControlWnd::GetClassName();
}

bool KxEditCtrl::IsKindOf(const char* pClassName)
{
    return KxControlWnd::IsKindOf(pClassName);
}

void KxEditCtrl::OnInitialize()
{
    KxCompositeWnd::OnInitialize();
}

KxString KxEditCtrl::GetWindowText()
{
    return KxCoreWnd::GetWindowText();
}

void KxEditCtrl::SetWindowText(const KxString& text)
{
    KxWnd::SetWindowText(text);
}

KxSize KxEditCtrl::GetPreferredSize(const KxSizeQuery& query)
{
    return KxLayoutWnd::GetPreferredSize(query);
}

bool KxEditCtrl::GetWantsSpecialKey(uint32_t nKeysym)
{
    return KxWnd::GetWantsSpecialKey(nKeysym);
}

int64_t KxEditCtrl::OnKeyUp(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    return KxCompositeWnd::OnKeyUp(nKey, nRepeat, nFlags);
}

int64_t KxEditCtrl::OnLButtonUp(const KxPoint& point)
{
    return KxCompositeWnd::OnLButtonUp(point);
}

int64_t KxEditCtrl::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    return KxCompositeWnd::OnMouseWheel(nDelta, point);
}

void KxEditCtrl::OnMouseEnter()
{
    KxWndEvents::OnMouseEnter();
}

void KxEditCtrl::SetTooltipText(const KxString& text)
{
    KxControlWnd::SetTooltipText(text);
}

void KxEditCtrlData::SetColors(int /*nText*/, int /*nBackground*/) {}

void KxEditCtrlData::SetSearchMenuButtonShown(bool /*bShown*/) {}
