#pragma once

#include "KxCoreLib/UI/controls/KxComboBoxController.h"
#include "KxCoreLib/UI/popups/menu/KxMenuPopupWindow.h"

// Shows the drop-down as a menu whose only content is a window.
class KxComboBoxPopupMenuController : public KxComboBoxController, public KxMenuPopupWindow
{
public:
    explicit KxComboBoxPopupMenuController(KxComboBox* pOwner);
    ~KxComboBoxPopupMenuController() override;

    bool ShowDropDown(int nKey, const KxRect& anchor, bool& bOwnerGone, bool bFlag) override;
    bool CloseDropDown() override;
    bool IsFocusInDropDown() override;
};
