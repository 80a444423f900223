#include "KxCoreLib/UI/report/KxListManageList.h"

void KxListManageList::OnInitialize()
{
    KxListReportCtrl::OnInitialize();
}

bool KxListManageList::ProcessKey(uint32_t nKey, bool bFromChar)
{
    return KxListReportCtrl::ProcessKey(nKey, bFromChar);
}

bool KxListManageList::ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point)
{
    return KxListReportCtrl::ProcessClick(pItem, point);
}

bool KxListManageList::OnSelectionChanged()
{
    return KxListReportCtrl::OnSelectionChanged();
}

bool KxListManageList::GetCellTooltip(const KxTooltipItem& key, KxString& text, KxOwnedPtr<IKxImage>& custom,
                                      bool& bUseThread)
{
    return KxListReportCtrl::GetCellTooltip(key, text, custom, bUseThread);
}

bool KxListManageList::BeginDrag(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& point)
{
    return KxListReportCtrl::BeginDrag(items, point);
}

bool KxListManageList::ShowItemMenu(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& screen)
{
    return KxListReportCtrl::ShowItemMenu(items, screen);
}

bool KxListManageList::SetItemCheckState(KxReportCtrlItem* pItem, int nState)
{
    return KxListReportCtrl::SetItemCheckState(pItem, nState);
}

bool KxListManageList::MoveItems(const KxPointerArray<KxReportCtrlItem>& /*items*/, bool /*bUp*/)
{
    return false;
}
