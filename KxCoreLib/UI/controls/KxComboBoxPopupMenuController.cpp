/*
 * Hands a combo box's drop-down requests to the popup menu code; focus counts as inside the
 * drop-down only while its child window exists.
 */
#include "KxCoreLib/UI/controls/KxComboBoxPopupMenuController.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/controls/KxComboBox.h"

bool KxComboBoxPopupMenuController::ShowDropDown(int nKey, const KxRect& anchor, bool& bOwnerGone, bool bFlag)
{
    return TrackPopup(m_pOwner, nKey, anchor, -1, &bOwnerGone, bFlag);
}

bool KxComboBoxPopupMenuController::IsFocusInDropDown()
{
    return m_wndChild && KxWndTools::IsChildWindow(GetFocusWindow(true), m_wndChild, false);
}
