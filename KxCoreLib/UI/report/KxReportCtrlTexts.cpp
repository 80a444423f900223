#include "KxCoreLib/UI/report/KxReportCtrlData.h"

KxString KxReportCtrlData::GetItemText(KxReportCtrlItem* /*pItem*/, int /*nColumn*/)
{
    return {};
}

KxString KxReportCtrlData::GetItemTextAt(int /*nIndex*/, int /*nColumn*/)
{
    return {};
}

void KxReportCtrlData::SetItemText(KxReportCtrlItem* /*pItem*/, int /*nColumn*/, const KxString& /*text*/) {}

void KxReportCtrlData::SetItemTextAt(int /*nIndex*/, int /*nColumn*/, const KxString& /*text*/) {}

KxString KxReportCtrlData::GetSelectedItemText(int /*nColumn*/)
{
    return {};
}

uint64_t KxReportCtrlData::GetItemData(KxReportCtrlItem* /*pItem*/) const
{
    return 0;
}

void KxReportCtrlData::SetItemData(KxReportCtrlItem* /*pItem*/, uint64_t /*nData*/) {}

int KxReportCtrlData::GetItemImage(KxReportCtrlItem* /*pItem*/) const
{
    return 0;
}

void KxReportCtrlData::SetItemImage(KxReportCtrlItem* /*pItem*/, int /*nImage*/) {}

void KxReportCtrlData::LookupItemText(const void* /*pHolder*/, KxString& /*text*/, int /*nColumn*/) const {}

void KxReportCtrlData::StoreItemText(void*& /*pHolder*/, const KxString& /*text*/, int /*nColumn*/) {}

void KxReportCtrlData::FreeItemText(void*& /*pHolder*/) {}
