#include "KxCoreLib/UI/controls/KxComboBox.h"

KxComboBox::KxComboBox() = default;

KxComboBox::~KxComboBox() = default;

bool KxComboBox::Create(const KxWndPtr& /*parent*/, bool /*bListStyle*/)
{
    return false;
}

void KxComboBox::SetController(KxComboBoxController* /*pController*/, uint32_t /*nOwnership*/) {}

void KxComboBox::AddChoice(const KxString& /*text*/, const KxString& /*value*/) {}

void KxComboBox::SetChoices(const KxStringArray& /*texts*/, const KxStringArray* /*pValues*/) {}

void KxComboBox::RemoveAllChoices() {}

void KxComboBox::GetAllTexts(KxStringArray& /*texts*/) {}

int KxComboBox::GetCount()
{
    return 0;
}

void KxComboBox::SelectByText(const KxString& /*text*/, const KxStringArray* /*pTexts*/,
                              const KxStringArray* /*pValues*/)
{
}

bool KxComboBox::SetCurSel(int /*nIndex*/)
{
    return false;
}

bool KxComboBox::SelectByValue(const KxString& /*value*/)
{
    return false;
}

bool KxComboBox::SelectByValues(const KxStringArray& /*values*/)
{
    return false;
}

void KxComboBox::GetSelectedTexts(KxStringArray& /*texts*/) {}

KxString KxComboBox::GetSelectionText()
{
    return {};
}

int KxComboBox::GetCurSel()
{
    return 0;
}

void KxComboBox::GetSelectedIndices(KxArray<int>& /*indices*/) {}

KxString KxComboBox::GetCurSelValue()
{
    return {};
}

void KxComboBox::GetSelectedValues(KxStringArray& /*values*/) {}

void KxComboBox::UpdateText() {}

bool KxComboBox::ShowDropDown(bool /*bShow*/, int /*nKey*/)
{
    return false;
}

void KxComboBox::SaveHistory(const KxString& /*keyPath*/) {}

void KxComboBox::LoadHistory(const KxString& /*keyPath*/, const KxString* /*pSelect*/) {}

void KxComboBox::UpdateHoverFromPoint(const KxPoint& point)
{
    KxCompositeWnd::UpdateHoverFromPoint(point);
}

void KxComboBox::OnClick(const KxPoint& point, int nButton, int nCount)
{
    KxCoreWnd::OnClick(point, nButton, nCount);
}

int64_t KxComboBox::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    return KxCompositeWnd::OnMouseWheel(nDelta, point);
}

void KxComboBox::OnSetFocus(const KxWndPtr& previous)
{
    KxWndEvents::OnSetFocus(previous);
}

const char* KxComboBox::GetClassName()
{
    return KxControlWnd::GetClassName();
}

bool KxComboBox::IsKindOf(const char* pClassName)
{
    return KxControlWnd::IsKindOf(pClassName);
}

void KxComboBox::OnUninitialize()
{
    KxCompositeWnd::OnUninitialize();
}

KxSize KxComboBox::GetPreferredSize(const KxSizeQuery& query)
{
    return KxLayoutWnd::GetPreferredSize(query);
}

bool KxComboBox::GetWantsSpecialKey(uint32_t nKeysym)
{
    return KxWnd::GetWantsSpecialKey(nKeysym);
}

void KxComboBox::OnTextChanged()
{
    KxEditCtrl::OnTextChanged();
}

bool KxComboBox::DrawFrame(CGDIBuffer* pBuffer, const KxRect& rect, KxPoint mouse)
{
    return KxEditCtrl::DrawFrame(pBuffer, rect, mouse);
}

bool KxComboBox::HasFocusOrDropDown(bool /*bIncludeDropDown*/)
{
    return false;
}

bool KxComboBox::ProcessKey(int nKey, bool bControl, bool bShift)
{
    return KxEditCtrlData::ProcessKey(nKey, bControl, bShift);
}

bool KxComboBox::ToggleDropDown()
{
    return false;
}

void KxComboBox::ShowContextMenu(KxPoint screen)
{
    KxEditCtrlData::ShowContextMenu(screen);
}

bool KxComboBox::GetAutoCompleteList(KxStringArray& candidates)
{
    return KxEditCtrlData::GetAutoCompleteList(candidates);
}
