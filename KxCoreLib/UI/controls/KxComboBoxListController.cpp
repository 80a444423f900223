#include "KxCoreLib/UI/controls/KxComboBoxListController.h"

KxComboBoxListController::KxComboBoxListController(KxComboBox* pOwner, bool bMultipleSelection)
    : KxComboBoxPopupMenuController(pOwner), m_bMultipleSelection(bMultipleSelection)
{
}

KxComboBoxListController::~KxComboBoxListController() = default;

void KxComboBoxListController::GetSelectedTexts(KxStringArray& texts)
{
    KxComboBoxController::GetSelectedTexts(texts);
}

void KxComboBoxListController::GetAllTexts(KxStringArray& texts)
{
    KxComboBoxController::GetAllTexts(texts);
}

void KxComboBoxListController::GetAllValues(KxStringArray& values)
{
    KxComboBoxController::GetAllValues(values);
}

bool KxComboBoxListController::SetSelection(const KxStringArray* pSelected, const KxStringArray* pTexts,
                                            const KxStringArray* pValues)
{
    return KxComboBoxController::SetSelection(pSelected, pTexts, pValues);
}

bool KxComboBoxListController::AddChoice(const KxString& text, const KxString& value)
{
    return KxComboBoxController::AddChoice(text, value);
}

KxSize KxComboBoxListController::GetComboBoxSize(const KxSizeQuery& query)
{
    return KxComboBoxController::GetComboBoxSize(query);
}

bool KxComboBoxListController::OnMouseWheel(int nDelta)
{
    return KxComboBoxController::OnMouseWheel(nDelta);
}

KxWndPtr KxComboBoxListController::CreateChildWindow(const KxWndPtr& /*parent*/)
{
    return {};
}

KxSize KxComboBoxListController::GetPreferredSize(const KxSizeQuery& /*query*/)
{
    return {};
}

void KxComboBoxListController::OnFirstPlaced() {}

void KxComboBoxListController::ApplySelection() {}

void KxComboBoxListController::DestroyChildWindow() {}
