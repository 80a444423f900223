#include "KxCoreLib/UI/report/listedit/KxListEditWnd.h"

KxListEditWnd::KxListEditWnd() = default;

KxListEditWnd::~KxListEditWnd() = default;

bool KxListEditWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

void KxListEditWnd::OnSize(CLayoutHelper* pLayout)
{
    KxControlWnd::OnSize(pLayout);
}

void KxListEditWnd::OnInitialize()
{
    KxControlWnd::OnInitialize();
}

KxSize KxListEditWnd::GetPreferredSize(const KxSizeQuery& query)
{
    return KxControlWnd::GetPreferredSize(query);
}

void KxListEditWnd::SetFocus()
{
    KxControlWnd::SetFocus();
}

void KxListEditWnd::OnComboCommit() {}

void KxListEditWnd::OnComboCancel() {}

void KxListEditWnd::OnFocusLeft() {}

void KxListEditWnd::OnListCheckChanged() {}

void KxListEditWnd::SetDataString(const KxString& /*text*/, const KxStringArray* /*pChoices*/) {}

void KxListEditWnd::FillList(int /*nSelectValue*/, bool /*bScroll*/) {}

void KxListEditWnd::AddTexts(const KxString& /*text*/, bool /*bScroll*/) {}

void KxListEditWnd::MoveValue(int /*nTo*/, int /*nFrom*/) {}

bool KxListEditWnd::IsEditing()
{
    return false;
}

bool KxListEditWnd::IsSuggestionShown()
{
    return false;
}

void KxListEditWnd::SetReserveScrollbar(bool /*bReserve*/) {}
