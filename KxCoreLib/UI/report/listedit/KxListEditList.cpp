#include "KxCoreLib/UI/report/listedit/KxListEditList.h"

void KxListEditList::OnInitialize()
{
    KxListReportCtrl::OnInitialize();
}

bool KxListEditList::ProcessKey(uint32_t nKey, bool bFromChar)
{
    return KxListReportCtrl::ProcessKey(nKey, bFromChar);
}

bool KxListEditList::CanShowContextMenu(KxReportCtrlItem* pItem)
{
    return KxListReportCtrl::CanShowContextMenu(pItem);
}

bool KxListEditList::CanShowEmptyContextMenu()
{
    return KxListReportCtrl::CanShowEmptyContextMenu();
}

bool KxListEditList::GetCellTooltip(const KxTooltipItem& key, KxString& text, KxOwnedPtr<IKxImage>& custom,
                                    bool& bUseThread)
{
    return KxListReportCtrl::GetCellTooltip(key, text, custom, bUseThread);
}

CUniversalEditCtrl* KxListEditList::CreateEditor(const KxPointerArray<KxReportCtrlItem>& items, int nColumn)
{
    return KxListReportCtrl::CreateEditor(items, nColumn);
}

bool KxListEditList::ApplyEditValue(const KxPointerArray<KxReportCtrlItem>& items, int nColumn, const KxString& value)
{
    return KxListReportCtrl::ApplyEditValue(items, nColumn, value);
}

bool KxListEditList::BeginDrag(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& point)
{
    return KxListReportCtrl::BeginDrag(items, point);
}

bool KxListEditList::ShowItemMenu(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& screen)
{
    return KxListReportCtrl::ShowItemMenu(items, screen);
}

bool KxListEditList::SetItemCheckState(KxReportCtrlItem* pItem, int nState)
{
    return KxListReportCtrl::SetItemCheckState(pItem, nState);
}

int KxListEditList::GetValueIndex(KxReportCtrlItem* /*pItem*/)
{
    return 0;
}
