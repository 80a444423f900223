#include "KxCoreLib/UI/controls/KxComboBoxList.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/controls/KxComboBoxListController.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"

KxComboBoxList::KxComboBoxList(KxComboBoxListController* pController) : m_pController(pController)
{
    m_bHeaderVisible = false;
}

void KxComboBoxList::UpdateHoverFromPoint(const KxPoint& point)
{
    m_bBorder = true;
    if (m_scrollbars.m_horizontal)
        m_scrollbars.m_horizontal->SetMode(KxScrollbar::NEVER);
    KxListReportCtrl::UpdateHoverFromPoint(point);
}

bool KxComboBoxList::ProcessKey(uint32_t nKey, bool bFromChar)
{
    const int nRow = GetSelectedIndex(true);
    switch (nKey)
    {
    case KEY_ESCAPE:
        m_pController->EndMenu(false);
        return true;
    case KEY_RETURN:
    case KEY_F4:
    case KEY_LEFT:
        m_pController->EndMenu(true);
        return true;
    case KEY_TAB:
        m_pController->EndMenu(true);
        m_pController->PressInOwner(KEY_TAB);   // and the focus moves on
        return true;
    case KEY_RIGHT:
        if (nRow >= 0 && m_pController->m_bMultipleSelection)
            SetCheck(nRow, GetCheck(nRow) ? 0 : 1);
        return true;
    case KEY_DELETE:
        m_pController->RemoveChoice(nRow);
        return true;
    default:
        return KxListReportCtrl::ProcessKey(nKey, bFromChar);
    }
}

bool KxComboBoxList::ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point)
{
    const bool bUsed = KxListReportCtrl::ProcessClick(pItem, point);
    if (IsWindow() && pItem && !m_pController->m_bMultipleSelection)
        m_pController->EndMenu(true);
    return bUsed;
}
