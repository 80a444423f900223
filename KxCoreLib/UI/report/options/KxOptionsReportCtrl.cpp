#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"

KxOptionsReportCtrl::KxOptionsReportCtrl() = default;

KxOptionsReportCtrl::~KxOptionsReportCtrl() = default;

KxReportCtrlItem* KxOptionsReportCtrl::CreateItem(KxReportCtrlItem* pParent)
{
    return KxReportCtrlEx::CreateItem(pParent);
}

bool KxOptionsReportCtrl::OnItemDeleted(KxReportCtrlItem* pItem)
{
    return KxReportCtrlEx::OnItemDeleted(pItem);
}

KxOptionsReportCtrl::COption* KxOptionsReportCtrl::GetOption(KxString& /*key*/)
{
    return nullptr;
}

bool KxOptionsReportCtrl::HasOption(const KxString& /*key*/) const
{
    return false;
}

KxString KxOptionsReportCtrl::GetRowKey(KxReportCtrlItem* /*pRow*/) const
{
    return {};
}

KxReportCtrlItem* KxOptionsReportCtrl::FindRowByKey(const KxString& /*key*/)
{
    return nullptr;
}

bool KxOptionsReportCtrl::FinishOptions(const KxStringArray* /*pExpand*/, const KxStringArray* /*pCollapse*/,
                                        bool /*bSort*/)
{
    return false;
}

bool KxOptionsReportCtrl::FilterRows(const KxString& /*search*/)
{
    return false;
}

bool KxOptionsReportCtrl::SaveToStore()
{
    return false;
}

void KxOptionsReportCtrl::DeleteOptionRows(const KxString& /*key*/) {}

bool KxOptionsReportCtrl::DeleteEmptyTopRows()
{
    return false;
}

void KxOptionsReportCtrl::Clear(bool /*bSave*/) {}
