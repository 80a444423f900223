#include "KxCoreLib/UI/report/KxReportCtrlLayout.h"

bool KxReportCtrlLayout::GetVisibleRowStats(int* pCount, int* pFirstRow, int* pLastRow)
{
    return KxReportCtrlData::GetVisibleRowStats(pCount, pFirstRow, pLastRow);
}

KxReportCtrlItem* KxReportCtrlLayout::GetItemAt(int nIndex)
{
    return KxReportCtrlData::GetItemAt(nIndex);
}

int KxReportCtrlLayout::GetItemIndex(KxReportCtrlItem* pItem)
{
    return KxReportCtrlData::GetItemIndex(pItem);
}

KxReportCtrlItem* KxReportCtrlLayout::HitTestItem(const KxPoint& /*point*/, int* /*pCode*/, bool /*bSearchAll*/)
{
    return nullptr;
}

bool KxReportCtrlLayout::GetVisibleRange(int* /*pColumns*/, int* /*pRows*/, int* /*pFirst*/, int* /*pLast*/)
{
    return false;
}

int KxReportCtrlLayout::GetRowExtentPercentile(int /*nSamples*/, double /*dFraction*/)
{
    return 0;
}

void KxReportCtrlLayout::ContentToView(KxRect& /*rect*/, bool /*bSubtractScroll*/, bool /*bAddViewOrigin*/) {}

void KxReportCtrlLayout::ViewToContent(KxRect& /*rect*/, bool /*bAddScroll*/, bool /*bSubtractViewOrigin*/) {}

KxRect KxReportCtrlLayout::ContentToWindow(KxRect /*rect*/, bool /*bSubtractScroll*/)
{
    return {};
}

KxRect KxReportCtrlLayout::ContentToScreen(KxRect /*rect*/, bool /*bSubtractScroll*/)
{
    return {};
}

int KxReportCtrlLayout::ContentToViewY(int /*y*/, bool /*bSubtractScroll*/, bool /*bAddViewOrigin*/)
{
    return 0;
}

KxRect KxReportCtrlLayout::GetItemRect(KxReportCtrlItem* /*pItem*/, bool /*bSubtractScroll*/, bool /*bAddViewOrigin*/,
                                       bool /*bWithChildren*/)
{
    return {};
}

KxReportRectClass KxReportCtrlLayout::ClassifyRect(const KxRect& /*rect*/)
{
    return {};
}

bool KxReportCtrlLayout::IsRectVisible(const KxRect& /*rect*/, bool /*bNotAbove*/, bool /*bNotBelow*/)
{
    return false;
}

bool KxReportCtrlLayout::IsItemVisible(KxReportCtrlItem* /*pItem*/, bool /*bNotAbove*/, bool /*bNotBelow*/)
{
    return false;
}

KxReportCtrlItem* KxReportCtrlLayout::GetFirstVisibleItem()
{
    return nullptr;
}

KxReportCtrlItem* KxReportCtrlLayout::GetNextVisibleItem(KxReportCtrlItem* /*pItem*/)
{
    return nullptr;
}

int KxReportCtrlLayout::GetFirstVisibleIndex()
{
    return 0;
}

int KxReportCtrlLayout::GetPageRowCount()
{
    return 0;
}

void KxReportCtrlLayout::SelectItemsInRect(const KxPoint& /*a*/, const KxPoint& /*b*/, bool /*bAdd*/, int /*nMode*/) {}
