#include "KxCoreLib/UI/report/KxReportCtrlEx.h"

KxReportCtrlEx::KxReportCtrlEx() = default;

KxReportCtrlEx::~KxReportCtrlEx() = default;

int64_t KxReportCtrlEx::OnTimer(uint32_t nId)
{
    return KxInPlaceEditReportCtrl::OnTimer(nId);
}

void KxReportCtrlEx::OnMouseOver(const KxPoint& point)
{
    KxInPlaceEditReportCtrl::OnMouseOver(point);
}

int64_t KxReportCtrlEx::OnLButtonUp(const KxPoint& point)
{
    return KxInPlaceEditReportCtrl::OnLButtonUp(point);
}

int64_t KxReportCtrlEx::OnRButtonDown(const KxPoint& point)
{
    return KxInPlaceEditReportCtrl::OnRButtonDown(point);
}

int64_t KxReportCtrlEx::OnRButtonUp(const KxPoint& point)
{
    return KxInPlaceEditReportCtrl::OnRButtonUp(point);
}

int64_t KxReportCtrlEx::OnEvent76(IKxImage** ppImage)
{
    return KxInPlaceEditReportCtrl::OnEvent76(ppImage);
}

bool KxReportCtrlEx::DrawOverlay(CGDIBuffer* pBuffer, const KxRect& view, const KxRect& clip)
{
    return KxInPlaceEditReportCtrl::DrawOverlay(pBuffer, view, clip);
}

bool KxReportCtrlEx::IsLassoActive()
{
    return KxInPlaceEditReportCtrl::IsLassoActive();
}

bool KxReportCtrlEx::ItemMatchesText(const KxString& text, KxReportCtrlItem* pItem)
{
    return KxInPlaceEditReportCtrl::ItemMatchesText(text, pItem);
}

bool KxReportCtrlEx::BeginDrag(const KxPointerArray<KxReportCtrlItem>& /*items*/, const KxPoint& /*point*/)
{
    return false;
}

bool KxReportCtrlEx::CanStartLasso(const KxPoint& /*point*/)
{
    return false;
}

void KxReportCtrlEx::UpdateCurrentCellFromCursor() {}

bool KxReportCtrlEx::EndLasso()
{
    return false;
}

bool KxReportCtrlEx::CancelLasso()
{
    return false;
}

void KxReportCtrlEx::UpdateLasso(const KxPoint& /*point*/) {}

bool KxReportCtrlEx::ScrollToLasso(const KxPoint& /*content*/)
{
    return false;
}
