#pragma once

#include "KxCoreLib/UI/report/KxListReportCtrl.h"

class KxComboBoxListController;

// The list in the drop-down of a combo box.
class KxComboBoxList : public KxListReportCtrl
{
public:
    explicit KxComboBoxList(KxComboBoxListController* pController);
    ~KxComboBoxList() override;

    void UpdateHoverFromPoint(const KxPoint& point) override;
    bool ProcessKey(uint32_t nKey, bool bFromChar) override;
    bool ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point) override;
    bool CanSelectOnFocus() override;

private:
    KxComboBoxListController* m_pController;
};
