#include "KxCoreLib/UI/controls/CUniversalEditCtrl.h"

CUniversalEditCtrl::CUniversalEditCtrl(bool bReadOnly, bool bInPlace) : m_bReadOnly(bReadOnly), m_bInPlace(bInPlace) {}

CUniversalEditCtrl::~CUniversalEditCtrl() = default;

bool CUniversalEditCtrl::CreateEditor(int /*nKind*/, const KxWndPtr& /*parent*/)
{
    return false;
}

bool CUniversalEditCtrl::CreateEditCtrl(const KxWndPtr& /*parent*/, bool /*bMultiLine*/, KxEditCtrl* /*pExisting*/,
                                        bool /*bPassword*/, bool /*bValidate*/)
{
    return false;
}

bool CUniversalEditCtrl::CreateComboBox(const KxWndPtr& /*parent*/, bool /*bListStyle*/)
{
    return false;
}

bool CUniversalEditCtrl::CreateListComboBox(const KxWndPtr& /*parent*/, bool /*bMultipleSelection*/)
{
    return false;
}

bool CUniversalEditCtrl::CreateListEditor(const KxWndPtr& /*parent*/)
{
    return false;
}

bool CUniversalEditCtrl::CreateCheckBox(const KxWndPtr& /*parent*/)
{
    return false;
}

bool CUniversalEditCtrl::SetValue(const KxString& /*value*/, const KxStringArray* /*pChoices*/)
{
    return false;
}

bool CUniversalEditCtrl::SetValues(const KxStringArray& /*values*/, const KxStringArray* /*pChoices*/)
{
    return false;
}

KxString CUniversalEditCtrl::GetValue()
{
    return {};
}

bool CUniversalEditCtrl::GetValues(KxStringArray& /*values*/)
{
    return false;
}

bool CUniversalEditCtrl::ShowEditor(const KxRect& /*rect*/, bool /*bGrowToPreferred*/, bool /*bFocus*/)
{
    return false;
}

void CUniversalEditCtrl::SetSeparator(const KxString& /*separator*/) {}

void CUniversalEditCtrl::SetSelectedFirst(bool /*bSelectedFirst*/) {}

void CUniversalEditCtrl::AddDropDownCallback(KxCallbackWnd* /*pTarget*/, const KxCallbackHandler& /*handler*/) {}

bool CUniversalEditCtrl::PreTranslateMessage(KxNativeEvent* pEvent)
{
    return KxCompositeWnd::PreTranslateMessage(pEvent);
}

bool CUniversalEditCtrl::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlsWnd::OnDraw(pBuffer, rect, pointer);
}

void CUniversalEditCtrl::OnSize(CLayoutHelper* pLayout)
{
    KxCompositeWnd::OnSize(pLayout);
}

void CUniversalEditCtrl::OnSetFocus(const KxWndPtr& previous)
{
    KxWndEvents::OnSetFocus(previous);
}

void CUniversalEditCtrl::OnUninitialize()
{
    KxDrawWnd::OnUninitialize();
}

KxSize CUniversalEditCtrl::GetPreferredSize(const KxSizeQuery& query)
{
    return KxLayoutWnd::GetPreferredSize(query);
}

void CUniversalEditCtrl::SetFocus()
{
    KxCoreWnd::SetFocus();
}

void CUniversalEditCtrl::OnEditTextChanged() {}

void CUniversalEditCtrl::OnEditFocusLost() {}

void CUniversalEditCtrl::OnComboTextChanged() {}

void CUniversalEditCtrl::OnCheckClicked() {}

void CUniversalEditCtrl::OnDropDownOpened() {}

void CUniversalEditCtrl::OnAccept() {}

void CUniversalEditCtrl::OnCancel() {}

void CUniversalEditCtrl::OnControlFocusLost() {}

void CUniversalEditCtrl::OnListChanged() {}
