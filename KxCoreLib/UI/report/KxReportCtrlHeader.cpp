#include "KxCoreLib/UI/report/KxReportCtrlHeader.h"

KxReportCtrlHeader::KxReportCtrlHeader(KxColumnReportCtrl* pOwner) : m_pOwner(pOwner) {}

void KxReportCtrlHeader::OnSize(CLayoutHelper* pLayout)
{
    KxControlWnd::OnSize(pLayout);
}

void KxReportCtrlHeader::OnInitialize()
{
    KxControlWnd::OnInitialize();
}

KxReportCtrlHeader::CColumn* KxReportCtrlHeader::GetColumn(int /*nIndex*/) const
{
    return nullptr;
}

void KxReportCtrlHeader::GetColumns(KxPointerArray<CColumn>& /*columns*/, bool /*bSorted*/) const {}

int KxReportCtrlHeader::GetColumnOrder(int /*nIndex*/) const
{
    return 0;
}

int KxReportCtrlHeader::FindColumnByOrder(int /*nOrder*/) const
{
    return 0;
}

KxRect KxReportCtrlHeader::GetColumnRect(int /*nIndex*/, bool /*bScrolled*/, bool /*bInView*/)
{
    return {};
}

int KxReportCtrlHeader::HitTestColumn(const KxPoint& /*point*/, int /*nMode*/)
{
    return 0;
}

void KxReportCtrlHeader::RelayoutColumns(bool /*bNotify*/) {}

int KxReportCtrlHeader::InsertColumn(CColumn* /*pColumn*/, int /*nPosition*/)
{
    return 0;
}

bool KxReportCtrlHeader::DeleteColumn(int /*nIndex*/)
{
    return false;
}

bool KxReportCtrlHeader::DeleteAllColumns()
{
    return false;
}

bool KxReportCtrlHeader::SetColumnText(int /*nIndex*/, const KxString& /*text*/)
{
    return false;
}

bool KxReportCtrlHeader::SetColumnWidth(int /*nIndex*/, int /*nWidth*/)
{
    return false;
}

bool KxReportCtrlHeader::MoveColumn(int /*nIndex*/, int /*nOrder*/, bool /*bNotify*/)
{
    return false;
}

bool KxReportCtrlHeader::IsTracking() const
{
    return false;
}

void KxReportCtrlHeader::TrackDivider(const KxPoint& /*point*/) {}
