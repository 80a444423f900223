#pragma once

#include "KxCoreLib/UI/report/KxListReportCtrl.h"

class KxComboBoxListController;

// The list that a combo box drops down: closes on a click or a key that decides.
class KxComboBoxList : public KxListReportCtrl
{
public:
    explicit KxComboBoxList(KxComboBoxListController* pController);

    void UpdateHoverFromPoint(const KxPoint& point) override;
    bool ProcessKey(uint32_t nKey, bool bFromChar) override;
    bool ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point) override;
    bool CanSelectOnFocus() override { return false; }

private:
    KxComboBoxListController* m_pController;
};
