#include "KxCoreLib/UI/report/KxColumnReportCtrl.h"

KxColumnReportCtrl::KxColumnReportCtrl() = default;

KxColumnReportCtrl::~KxColumnReportCtrl() = default;

KxSize KxColumnReportCtrl::GetPreferredSize(const KxSizeQuery& query)
{
    return KxReportCtrlEx::GetPreferredSize(query);
}

void KxColumnReportCtrl::AdjustItemInvalidateRect(KxRect& rect, int nColumn)
{
    KxReportCtrlEx::AdjustItemInvalidateRect(rect, nColumn);
}

void KxColumnReportCtrl::SetDataFlags(uint32_t nFlags)
{
    KxReportCtrlEx::SetDataFlags(nFlags);
}

bool KxColumnReportCtrl::AdjustReportRect(CLayoutHelper& layout)
{
    return KxReportCtrlEx::AdjustReportRect(layout);
}

int KxColumnReportCtrl::GetColumnPosition(int nColumn)
{
    return KxReportCtrlEx::GetColumnPosition(nColumn);
}

int KxColumnReportCtrl::GetColumnAtPosition(int nPosition)
{
    return KxReportCtrlEx::GetColumnAtPosition(nPosition);
}

int KxColumnReportCtrl::GetColumnCount()
{
    return KxReportCtrlEx::GetColumnCount();
}

bool KxColumnReportCtrl::CanEditCell(const KxPointerArray<KxReportCtrlItem>& items, int nColumn)
{
    return KxReportCtrlEx::CanEditCell(items, nColumn);
}

KxRect KxColumnReportCtrl::GetEditRect(const KxPointerArray<KxReportCtrlItem>& items, int nColumn)
{
    return KxReportCtrlEx::GetEditRect(items, nColumn);
}

void KxColumnReportCtrl::GetColumnClipLeft(int nColumn, int& nLeft)
{
    KxReportCtrlEx::GetColumnClipLeft(nColumn, nLeft);
}

bool KxColumnReportCtrl::GetColumnSortState(int /*nColumn*/, int* /*pRank*/, bool* /*pAscending*/)
{
    return true;
}

bool KxColumnReportCtrl::IsColumnSizable(int /*nColumn*/)
{
    return true;
}

KxReportCtrlItem* KxColumnReportCtrl::HitTestItem(const KxPoint& point, int* pColumn, bool bSearchAll)
{
    return KxReportCtrlEx::HitTestItem(point, pColumn, bSearchAll);
}

void KxColumnReportCtrl::OnColumnMoved(int /*nColumn*/, int /*nCount*/) {}

void KxColumnReportCtrl::OnColumnClick(int /*nColumn*/) {}

void KxColumnReportCtrl::OnColumnRightClick(int /*nColumn*/) {}

bool KxColumnReportCtrl::HasColumns()
{
    return true;
}

bool KxColumnReportCtrl::OnColumnsSized()
{
    return true;
}

bool KxColumnReportCtrl::CanSizeColumn(int /*nColumn*/)
{
    return true;
}

int KxColumnReportCtrl::MeasureCell(int /*nColumn*/, KxReportCtrlItem* /*pItem*/, IKxFont* /*pFont*/)
{
    return 0;
}

int KxColumnReportCtrl::GetFixedColumnWidth(int /*nColumn*/)
{
    return 0;
}

int KxColumnReportCtrl::GetColumnExtraWidth(int /*nColumn*/)
{
    return 0;
}

bool KxColumnReportCtrl::IsColumnWidthLocked(int /*nColumn*/)
{
    return false;
}

bool KxColumnReportCtrl::UsePercentileWidth()
{
    return true;
}

int KxColumnReportCtrl::GetMeasureSampleRows()
{
    return 50;
}

int KxColumnReportCtrl::GetCellMeasureWeight()
{
    return 400;
}

int KxColumnReportCtrl::GetAutoSizeMode()
{
    return -1;
}

bool KxColumnReportCtrl::SizeColumnsCustom(int /*nWidth*/)
{
    return false;
}

int KxColumnReportCtrl::GetMinItemWidth()
{
    return KxReportCtrlEx::GetMinItemWidth();
}

KxReportCtrlHeader* KxColumnReportCtrl::GetHeader(bool /*bCreate*/)
{
    return nullptr;
}

int KxColumnReportCtrl::InsertColumn(int /*nPosition*/, const wchar_t* /*pText*/, int /*nAlignment*/, int /*nWidth*/)
{
    return 0;
}

void KxColumnReportCtrl::AddColumn(const KxString& /*text*/, int /*nAlignment*/, int /*nWidth*/) {}

bool KxColumnReportCtrl::DeleteColumn(int /*nColumn*/)
{
    return false;
}

bool KxColumnReportCtrl::DeleteAllColumns()
{
    return false;
}

KxString KxColumnReportCtrl::GetColumnText(int /*nColumn*/)
{
    return {};
}

bool KxColumnReportCtrl::SetColumnText(int /*nColumn*/, const KxString& /*text*/)
{
    return false;
}

bool KxColumnReportCtrl::SetColumnWidth(int /*nColumn*/, int /*nWidth*/)
{
    return false;
}

KxRect KxColumnReportCtrl::GetColumnRect(int /*nColumn*/, bool /*bScrolled*/, bool /*bInView*/)
{
    return {};
}

int KxColumnReportCtrl::GetColumnWidth(int /*nColumn*/)
{
    return 0;
}

bool KxColumnReportCtrl::GetColumnOrder(KxNumberArray<int>& /*columns*/)
{
    return false;
}

bool KxColumnReportCtrl::MoveColumn(int /*nColumn*/, int /*nPosition*/, bool /*bNotify*/, bool /*bRemember*/)
{
    return false;
}

bool KxColumnReportCtrl::RestoreColumnPosition(int /*nColumn*/)
{
    return false;
}

KxRect KxColumnReportCtrl::GetCellRect(KxReportCtrlItem* /*pItem*/, int /*nColumn*/)
{
    return {};
}

bool KxColumnReportCtrl::GetItemCellRects(KxReportCtrlItem* /*pItem*/, KxArray<KxRect>& /*rects*/)
{
    return false;
}

bool KxColumnReportCtrl::DrawColumnLines(IKxImage* /*pImage*/, const KxPoint& /*topLeft*/,
                                         const KxPoint& /*bottomRight*/)
{
    return false;
}

bool KxColumnReportCtrl::AddItems(const KxStringArray& /*texts*/, int /*nSelectIndex*/,
                                  const KxNumberArray<int>* /*pImages*/, const KxNumberArray<int>* /*pChecks*/,
                                  const KxNumberArray<int>* /*pGrayed*/)
{
    return false;
}

int KxColumnReportCtrl::GetColumnTexts(KxStringArray& /*texts*/, int /*nColumn*/, bool /*bSkipEmpty*/,
                                       bool /*bSelectedOnly*/)
{
    return 0;
}
