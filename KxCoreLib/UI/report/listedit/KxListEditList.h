#pragma once

#include "KxCoreLib/UI/report/KxListReportCtrl.h"

class KxListEditWnd;

// The list in a list editor: a row with a check box for each value. Rows can be dragged where the order is the user's.
class KxListEditList : public KxListReportCtrl
{
public:
    // (KxListEditList.cpp)
    explicit KxListEditList(KxListEditWnd* pOwner) : m_pOwner(pOwner) {}
    void OnInitialize() override;
    bool ProcessKey(uint32_t nKey, bool bFromChar) override;
    bool CanShowContextMenu(KxReportCtrlItem* pItem) override;
    bool CanShowEmptyContextMenu() override;
    bool GetCellTooltip(const KxTooltipItem& key, KxString& text, KxOwnedPtr<IKxImage>& custom,
                        bool& bUseThread) override;
    CUniversalEditCtrl* CreateEditor(const KxPointerArray<KxReportCtrlItem>& items, int nColumn) override;
    bool ApplyEditValue(const KxPointerArray<KxReportCtrlItem>& items, int nColumn, const KxString& value) override;
    bool BeginDrag(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& point) override;

    // 344
    bool ShowItemMenu(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& screen) override;
    bool SetItemCheckState(KxReportCtrlItem* pItem, int nState) override;

    // The index of the value that a row shows: a value without a text has no row.
    int GetValueIndex(KxReportCtrlItem* pItem);

    void RunContextMenu(const KxPoint& screen);   // (KxListEditListMenu.cpp) (0, 0): for the selected row

private:
    // (KxListEditListMenu.cpp)
    void RunCommand(int nCommand, int nData, const KxString& text);
    void MoveSelectedValue(int nStep);
    void ReplaceValues(const KxString& text);
    void EditAsText();

    KxListEditWnd* m_pOwner;   // which made this
};
