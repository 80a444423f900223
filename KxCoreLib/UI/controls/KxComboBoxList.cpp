#include "KxCoreLib/UI/controls/KxComboBoxList.h"

KxComboBoxList::KxComboBoxList(KxComboBoxListController* pController) : m_pController(pController) {}

KxComboBoxList::~KxComboBoxList() = default;

void KxComboBoxList::UpdateHoverFromPoint(const KxPoint& point)
{
    KxReportCtrlDraw::UpdateHoverFromPoint(point);
}

bool KxComboBoxList::ProcessKey(uint32_t nKey, bool bFromChar)
{
    return KxInPlaceEditReportCtrl::ProcessKey(nKey, bFromChar);
}

bool KxComboBoxList::ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point)
{
    return KxInPlaceEditReportCtrl::ProcessClick(pItem, point);
}

bool KxComboBoxList::CanSelectOnFocus()
{
    return KxReportCtrl::CanSelectOnFocus();
}
