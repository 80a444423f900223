#include "KxCoreLib/UI/report/KxReportCtrlLayout.h"

void KxReportCtrlLayout::SetDataFlags(uint32_t nFlags)
{
    KxReportCtrlData::SetDataFlags(nFlags);
}

bool KxReportCtrlLayout::Relayout(bool bForce)
{
    return KxReportCtrlData::Relayout(bForce);
}

KxSize KxReportCtrlLayout::GetIdealSize(bool bWithFrame)
{
    return KxReportCtrlData::GetIdealSize(bWithFrame);
}

bool KxReportCtrlLayout::AdjustReportRect(CLayoutHelper& /*layout*/)
{
    return true;
}

bool KxReportCtrlLayout::OnBeginLayout()
{
    return true;
}

bool KxReportCtrlLayout::OnEndLayout()
{
    return true;
}

bool KxReportCtrlLayout::OnBeginItemLayout()
{
    return true;
}

void KxReportCtrlLayout::StartRedrawThread() {}

void KxReportCtrlLayout::StopRedrawThread() {}

bool KxReportCtrlLayout::GetScrollbarThickness(int* /*pVertWidth*/, int* /*pHorzHeight*/)
{
    return true;
}

bool KxReportCtrlLayout::IsVScrollbarNeeded(const KxRect& /*view*/)
{
    return false;
}

bool KxReportCtrlLayout::IsHScrollbarNeeded(const KxRect& /*view*/)
{
    return false;
}

bool KxReportCtrlLayout::UpdateScrollbars()
{
    return true;
}

bool KxReportCtrlLayout::PlaceScrollbars(const KxRect& /*vert*/, const KxRect& /*horz*/, const KxRect& /*stump*/)
{
    return true;
}

bool KxReportCtrlLayout::CanScrollX()
{
    return true;
}

bool KxReportCtrlLayout::CanScrollY()
{
    return true;
}

int KxReportCtrlLayout::GetMinItemWidth()
{
    return -1;
}

int KxReportCtrlLayout::GetItemChildIndent(KxReportCtrlItem* /*pItem*/)
{
    return -1;
}

KxRect KxReportCtrlLayout::GetOuterRect()
{
    return {};
}

KxRect KxReportCtrlLayout::GetInnerRect()
{
    return {};
}

KxRect KxReportCtrlLayout::GetReportRect()
{
    return {};
}

KxRect KxReportCtrlLayout::GetViewRect(bool /*bRelayout*/)
{
    return {};
}

void KxReportCtrlLayout::SetItemsPerRow(int /*nItems*/) {}

void KxReportCtrlLayout::SetLayoutDirty(bool /*bDirty*/, bool /*bRelayoutNow*/) {}

void KxReportCtrlLayout::SetHorizontalDirty(bool /*bDirty*/, bool /*bRelayoutNow*/) {}
