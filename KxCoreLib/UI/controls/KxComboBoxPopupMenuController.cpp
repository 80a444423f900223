#include "KxCoreLib/UI/controls/KxComboBoxPopupMenuController.h"

KxComboBoxPopupMenuController::KxComboBoxPopupMenuController(KxComboBox* pOwner) : KxComboBoxController(pOwner) {}

KxComboBoxPopupMenuController::~KxComboBoxPopupMenuController() = default;

bool KxComboBoxPopupMenuController::ShowDropDown(int nKey, const KxRect& anchor, bool& bOwnerGone, bool bFlag)
{
    return KxComboBoxController::ShowDropDown(nKey, anchor, bOwnerGone, bFlag);
}

bool KxComboBoxPopupMenuController::CloseDropDown()
{
    return KxComboBoxController::CloseDropDown();
}

bool KxComboBoxPopupMenuController::IsFocusInDropDown()
{
    return KxComboBoxController::IsFocusInDropDown();
}
