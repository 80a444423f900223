#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"

bool KxOptionsReportCtrl::ProcessClick(KxReportCtrlItem* pRow, const KxPoint& point)
{
    return KxReportCtrlEx::ProcessClick(pRow, point);
}

bool KxOptionsReportCtrl::ProcessKey(uint32_t nKey, bool bFromChar)
{
    return KxReportCtrlEx::ProcessKey(nKey, bFromChar);
}

KxString KxOptionsReportCtrl::GetEditValue(KxReportCtrlItem* pItem, int nColumn)
{
    return KxReportCtrlEx::GetEditValue(pItem, nColumn);
}

CUniversalEditCtrl* KxOptionsReportCtrl::CreateEditor(const KxPointerArray<KxReportCtrlItem>& items, int nColumn)
{
    return KxReportCtrlEx::CreateEditor(items, nColumn);
}

bool KxOptionsReportCtrl::ApplyEditValue(const KxPointerArray<KxReportCtrlItem>& items, int nColumn,
                                         const KxString& value)
{
    return KxReportCtrlEx::ApplyEditValue(items, nColumn, value);
}

bool KxOptionsReportCtrl::OnMenuOpening(KxMenuInfoEx& /*info*/)
{
    return true;
}

bool KxOptionsReportCtrl::OnKeepOpenItem(KxMenuItem* /*pItem*/)
{
    return true;
}

bool KxOptionsReportCtrl::NotifyParent(int /*nCode*/, const KxString& /*text*/)
{
    return false;
}

void KxOptionsReportCtrl::RunOptionMenu(KxReportCtrlItem* /*pRow*/, const KxString& /*key*/, COption* /*pOption*/) {}

void KxOptionsReportCtrl::ChooseFolder(const KxString& /*key*/, COption* /*pOption*/) {}

void KxOptionsReportCtrl::ValidateEditText(const KxString& /*key*/, KxString& /*text*/, bool /*bCheckEdit*/) {}
