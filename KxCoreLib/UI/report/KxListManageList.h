/*
 * Declares the list that a KxListManageWnd creates for itself. Its overrides see keys, clicks,
 * checks, selection changes and drags first and pass on those that concern the entries, leaving
 * the rest to the base class.
 */
#pragma once

#include "KxCoreLib/UI/report/KxListManageWnd.h"
#include "KxCoreLib/UI/report/KxListReportCtrl.h"

// The list in a KxListManageWnd.
class KxListManageList : public KxListReportCtrl
{
public:
    // (KxListManageList.cpp)
    explicit KxListManageList(KxListManageWnd* pManager) : m_pManager(pManager) {}
    void OnInitialize() override;
    bool ProcessKey(uint32_t nKey, bool bFromChar) override;
    bool ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point) override;
    bool OnSelectionChanged() override;
    bool GetCellTooltip(const KxTooltipItem& key, KxString& text, KxOwnedPtr<IKxImage>& custom,
                        bool& bUseThread) override;
    // Returns true once the drag is taken up, even if the entry has not moved yet.
    bool BeginDrag(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& point) override;

    bool ShowItemMenu(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& screen) override;
    bool SetItemCheckState(KxReportCtrlItem* pItem, int nState) override;
    // Gives the owner's answer if rows moved, else the base result.
    virtual bool MoveItems(const KxPointerArray<KxReportCtrlItem>& items, bool bUp);

    KxRect GetRowScreenRect(int nRow);

private:
    KxListManageWnd* m_pManager;   // which made this
};
