#include "KxCoreLib/UI/report/KxReportCtrlDraw.h"

void KxReportCtrlDraw::EnableDrawItemCache(bool /*bEnable*/) {}

bool KxReportCtrlDraw::SetDrawItemFactory(KxReportCtrlDrawItemFactory* /*pFactory*/, bool /*bOwned*/)
{
    return false;
}

void KxReportCtrlDraw::ClearDrawItemCache() {}

void KxReportCtrlDraw::ResetDrawItems() {}

KxReportCtrlDrawItem* KxReportCtrlDraw::GetCachedDrawItem(KxReportCtrlItem* /*pItem*/)
{
    return nullptr;
}

void KxReportCtrlDraw::UpdateDrawItemCache() {}

void KxReportCtrlDraw::AnimateDrawItems() {}

KxReportCtrlDrawItem* KxReportCtrlDraw::GetDrawItemAt(const KxPoint& /*point*/)
{
    return nullptr;
}
