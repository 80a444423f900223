#pragma once

#include "KxCoreLib/UI/controls/KxComboBoxController.h"
#include "KxCoreLib/UI/popups/menu/KxMenuPopupWindow.h"

// Shows the drop-down of a combo box as a popup menu with one window in it.
class KxComboBoxPopupMenuController : public KxComboBoxController, public KxMenuPopupWindow
{
public:
    using KxComboBoxController::KxComboBoxController;

    bool ShowDropDown(int nKey, const KxRect& anchor, bool& bOwnerGone, bool bFlag) override;
    bool CloseDropDown() override { return ClosePopup(); }
    bool IsFocusInDropDown() override;
};
