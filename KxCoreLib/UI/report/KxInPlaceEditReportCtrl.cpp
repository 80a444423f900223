#include "KxCoreLib/UI/report/KxInPlaceEditReportCtrl.h"

KxInPlaceEditReportCtrl::KxInPlaceEditReportCtrl() = default;

KxInPlaceEditReportCtrl::~KxInPlaceEditReportCtrl() = default;

int64_t KxInPlaceEditReportCtrl::OnTimer(uint32_t nId)
{
    return KxInPlaceFindReportCtrl::OnTimer(nId);
}

void KxInPlaceEditReportCtrl::OnMouseOver(const KxPoint& point)
{
    KxInPlaceFindReportCtrl::OnMouseOver(point);
}

void KxInPlaceEditReportCtrl::OnLDoubleClick(const KxPoint& point)
{
    KxInPlaceFindReportCtrl::OnLDoubleClick(point);
}

void KxInPlaceEditReportCtrl::OnUninitialize()
{
    KxInPlaceFindReportCtrl::OnUninitialize();
}

void KxInPlaceEditReportCtrl::SetDataFlags(uint32_t nFlags)
{
    KxInPlaceFindReportCtrl::SetDataFlags(nFlags);
}

bool KxInPlaceEditReportCtrl::ProcessKey(uint32_t nKey, bool bFromChar)
{
    return KxInPlaceFindReportCtrl::ProcessKey(nKey, bFromChar);
}

void KxInPlaceEditReportCtrl::OnFocusLeft()
{
    KxInPlaceFindReportCtrl::OnFocusLeft();
}

bool KxInPlaceEditReportCtrl::ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point)
{
    return KxInPlaceFindReportCtrl::ProcessClick(pItem, point);
}

bool KxInPlaceEditReportCtrl::OnContextMenuRequest()
{
    return KxInPlaceFindReportCtrl::OnContextMenuRequest();
}

bool KxInPlaceEditReportCtrl::HasActiveEditor(bool bIncludeEnding)
{
    return KxInPlaceFindReportCtrl::HasActiveEditor(bIncludeEnding);
}

bool KxInPlaceEditReportCtrl::OnDeletingAll()
{
    return KxInPlaceFindReportCtrl::OnDeletingAll();
}

int KxInPlaceEditReportCtrl::GetColumnPosition(int /*nColumn*/)
{
    return 0;
}

int KxInPlaceEditReportCtrl::GetColumnAtPosition(int /*nPosition*/)
{
    return 0;
}

int KxInPlaceEditReportCtrl::GetColumnCount()
{
    return 1;
}

bool KxInPlaceEditReportCtrl::OnEditNotification(CUniversalEditCtrl* /*pEditor*/, int /*nCode*/, int /*nParameter*/)
{
    return false;
}

bool KxInPlaceEditReportCtrl::CanEditCell(const KxPointerArray<KxReportCtrlItem>& /*items*/, int /*nColumn*/)
{
    return false;
}

bool KxInPlaceEditReportCtrl::AcceptUnchangedValue(const KxString& /*value*/)
{
    return false;
}

KxString KxInPlaceEditReportCtrl::GetEditValue(KxReportCtrlItem* /*pItem*/, int /*nColumn*/)
{
    return {};
}

KxRect KxInPlaceEditReportCtrl::GetEditRect(const KxPointerArray<KxReportCtrlItem>& /*items*/, int /*nColumn*/)
{
    return {};
}

CUniversalEditCtrl* KxInPlaceEditReportCtrl::CreateEditor(const KxPointerArray<KxReportCtrlItem>& /*items*/,
                                                          int /*nColumn*/)
{
    return nullptr;
}

bool KxInPlaceEditReportCtrl::MoveEdit(uint32_t /*nKey*/)
{
    return false;
}

bool KxInPlaceEditReportCtrl::ApplyEditValue(const KxPointerArray<KxReportCtrlItem>& /*items*/, int /*nColumn*/,
                                             const KxString& /*value*/)
{
    return false;
}

bool KxInPlaceEditReportCtrl::BeginEdit(const KxPointerArray<KxReportCtrlItem>& /*items*/, int /*nColumn*/,
                                        bool /*bTestOnly*/)
{
    return false;
}

bool KxInPlaceEditReportCtrl::BeginEditItem(KxReportCtrlItem* /*pItem*/, int /*nColumn*/, bool /*bTestOnly*/)
{
    return false;
}

void KxInPlaceEditReportCtrl::EndEdit(int /*nReason*/) {}

bool KxInPlaceEditReportCtrl::CanEditAt(KxReportCtrlItem* /*pItem*/, int /*nColumn*/)
{
    return false;
}

void KxInPlaceEditReportCtrl::RememberClick(KxPoint /*point*/, bool /*bClientCoordinates*/) {}

bool KxInPlaceEditReportCtrl::MoveEditToCell(int /*nStep*/)
{
    return false;
}
