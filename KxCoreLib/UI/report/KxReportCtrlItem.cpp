#include "KxCoreLib/UI/report/KxReportCtrlItem.h"

KxReportCtrlItem::~KxReportCtrlItem() = default;

void KxReportCtrlItem::Release() {}

void KxReportCtrlItem::GetText(KxString& /*text*/, int /*nColumn*/) {}

void KxReportCtrlItem::SetText(const KxString& /*text*/, int /*nColumn*/) {}

int KxReportCtrlItem::GetPreferredWidth(bool /*bExact*/, bool /*bBare*/)
{
    return 0;
}

KxPointerArray<KxReportCtrlItem>* KxReportCtrlItem::GetChildArray(bool /*bCreate*/, int /*nCapacity*/)
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlItem::GetChild(int /*nIndex*/)
{
    return nullptr;
}

int KxReportCtrlItem::GetChildCount()
{
    return 0;
}

bool KxReportCtrlItem::RemoveChild(int /*nIndex*/)
{
    return false;
}

bool KxReportCtrlItem::DeleteChildren()
{
    return false;
}

bool KxReportCtrlItem::SharesRow()
{
    return false;
}

bool KxReportCtrlItem::HasOwnRow()
{
    return false;
}

int KxReportCtrlItem::GetHeight()
{
    return 0;
}

int KxReportCtrlItem::GetSpaceAboveChildren()
{
    return 0;
}

int KxReportCtrlItem::GetSpaceBelowChildren()
{
    return 0;
}

int KxReportCtrlItem::GetSpaceBelow()
{
    return 0;
}

int KxReportCtrlItem::GetRowGap()
{
    return 0;
}

int KxReportCtrlItem::GetChildIndent()
{
    return 0;
}

int KxReportCtrlItem::GetImageGap()
{
    return 0;
}

int KxReportCtrlItem::GetButtonGap()
{
    return 0;
}

bool KxReportCtrlItem::EnclosesChildren()
{
    return false;
}

bool KxReportCtrlItem::HitTest(const KxPoint& /*point*/)
{
    return false;
}
