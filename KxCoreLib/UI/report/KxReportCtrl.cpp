#include "KxCoreLib/UI/report/KxReportCtrl.h"

#include "KxCoreLib/system/KxTools.h"

KxReportCtrl::KxReportCtrl() : m_scrollbars(KxTools::GetSkin()) {}

KxReportCtrl::~KxReportCtrl() = default;

int64_t KxReportCtrl::OnShowWindow(bool bShown, int nStatus)
{
    return KxReportCtrlDraw::OnShowWindow(bShown, nStatus);
}

int64_t KxReportCtrl::OnTimer(uint32_t nId)
{
    return KxReportCtrlDraw::OnTimer(nId);
}

void KxReportCtrl::OnSize(CLayoutHelper* pLayout)
{
    KxReportCtrlDraw::OnSize(pLayout);
}

bool KxReportCtrl::IsKindOf(const char* pClassName)
{
    return KxReportCtrlDraw::IsKindOf(pClassName);
}

void KxReportCtrl::OnInitialize()
{
    KxReportCtrlDraw::OnInitialize();
}

void KxReportCtrl::OnUninitialize()
{
    KxReportCtrlDraw::OnUninitialize();
}

int64_t KxReportCtrl::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    return KxReportCtrlDraw::OnMouseWheel(nDelta, point);
}

int64_t KxReportCtrl::OnMouseHWheel(int16_t nDelta, const KxPoint& point)
{
    return KxReportCtrlDraw::OnMouseHWheel(nDelta, point);
}

int KxReportCtrl::OnGetCursor(const KxPoint& point)
{
    return KxReportCtrlDraw::OnGetCursor(point);
}

IKxFont* KxReportCtrl::OnEvent65()
{
    return KxReportCtrlDraw::OnEvent65();
}

int64_t KxReportCtrl::OnAppMessage(uint64_t wParam, uint64_t lParam)
{
    return KxReportCtrlDraw::OnAppMessage(wParam, lParam);
}

void KxReportCtrl::OnEvent80(int nDelta)
{
    KxReportCtrlDraw::OnEvent80(nDelta);
}

bool KxReportCtrl::IsScrollable()
{
    return KxReportCtrlDraw::IsScrollable();
}

KxSize KxReportCtrl::GetPreferredSize(const KxSizeQuery& query)
{
    return KxReportCtrlDraw::GetPreferredSize(query);
}

bool KxReportCtrl::GetWantsSpecialKey(uint32_t nKeysym)
{
    return KxReportCtrlDraw::GetWantsSpecialKey(nKeysym);
}

bool KxReportCtrl::OnEndLayout()
{
    return KxReportCtrlDraw::OnEndLayout();
}

bool KxReportCtrl::Create(const KxWndPtr& /*parent*/, const KxRect& /*rect*/)
{
    return false;
}

bool KxReportCtrl::RefreshContents()
{
    return false;
}

bool KxReportCtrl::WantsSpaceKey()
{
    return false;
}

KxPoint KxReportCtrl::GetItemScreenPoint(KxReportCtrlItem* /*pItem*/)
{
    return {};
}

void KxReportCtrl::Scroll(int /*nX*/, int /*nY*/) {}

void KxReportCtrl::OnVScrollbarChanged() {}

void KxReportCtrl::OnHScrollbarChanged() {}

void KxReportCtrl::OnFocusLeft() {}

bool KxReportCtrl::OnReportCommand(int /*nId*/, int64_t /*nParameter*/)
{
    return false;
}

bool KxReportCtrl::SaveViewState(bool /*bDeleteItems*/)
{
    return false;
}

bool KxReportCtrl::FillItems()
{
    return true;
}

bool KxReportCtrl::RestoreViewState()
{
    return false;
}

bool KxReportCtrl::OnViewDataRestored()
{
    return false;
}

bool KxReportCtrl::OnItemMiddleClick(KxReportCtrlItem* /*pItem*/, const KxPoint& /*point*/)
{
    return false;
}

bool KxReportCtrl::OnItemActivate(KxReportCtrlItem* /*pItem*/, const KxPoint& /*point*/, bool /*bFromKeyboard*/)
{
    return false;
}

bool KxReportCtrl::OnContextMenuRequest()
{
    return false;
}

bool KxReportCtrl::HasFocusForDrawing()
{
    return false;
}

bool KxReportCtrl::OnBeforeContextMenu(const KxPoint* /*pPoint*/)
{
    return false;
}

bool KxReportCtrl::HasActiveEditor(bool /*bIncludeEnding*/)
{
    return false;
}

bool KxReportCtrl::IsLassoActive()
{
    return false;
}

bool KxReportCtrl::CanShowContextMenu(KxReportCtrlItem* /*pItem*/)
{
    return false;
}

bool KxReportCtrl::CanShowEmptyContextMenu()
{
    return false;
}

bool KxReportCtrl::OnItemHover(KxReportCtrlItem* /*pItem*/, int /*nCode*/, const KxPoint& /*point*/)
{
    return false;
}

bool KxReportCtrl::IsExpandPress(KxReportCtrlItem* /*pItem*/)
{
    return false;
}

bool KxReportCtrl::OpensMenuOnClick(KxReportCtrlItem* /*pItem*/)
{
    return false;
}

bool KxReportCtrl::CanSelectOnFocus()
{
    return true;
}

void KxReportCtrl::OnZoomWheel(int /*nDelta*/) {}

bool KxReportCtrl::GetScrollbarThickness(int* pVertWidth, int* pHorzHeight)
{
    return KxReportCtrlDraw::GetScrollbarThickness(pVertWidth, pHorzHeight);
}

bool KxReportCtrl::IsVScrollbarNeeded(const KxRect& view)
{
    return KxReportCtrlDraw::IsVScrollbarNeeded(view);
}

bool KxReportCtrl::IsHScrollbarNeeded(const KxRect& view)
{
    return KxReportCtrlDraw::IsHScrollbarNeeded(view);
}

bool KxReportCtrl::UpdateScrollbars()
{
    return KxReportCtrlDraw::UpdateScrollbars();
}

bool KxReportCtrl::PlaceScrollbars(const KxRect& vert, const KxRect& horz, const KxRect& stump)
{
    return KxReportCtrlDraw::PlaceScrollbars(vert, horz, stump);
}

bool KxReportCtrl::CanScrollX()
{
    return KxReportCtrlDraw::CanScrollX();
}

bool KxReportCtrl::CanScrollY()
{
    return KxReportCtrlDraw::CanScrollY();
}

KxWnd* KxReportCtrl::GetWindow()
{
    return KxReportCtrlDraw::GetWindow();
}

bool KxReportCtrl::OnUpdate()
{
    return KxReportCtrlDraw::OnUpdate();
}

bool KxReportCtrl::OnFocusItemGone()
{
    return KxReportCtrlDraw::OnFocusItemGone();
}

bool KxReportCtrl::UpdateNow()
{
    return KxReportCtrlDraw::UpdateNow();
}

bool KxReportCtrl::OnSelectionChanged()
{
    return KxReportCtrlDraw::OnSelectionChanged();
}

bool KxReportCtrl::ChecksSelect()
{
    return KxReportCtrlDraw::ChecksSelect();
}

void KxReportCtrl::OnCheckChanged(KxReportCtrlItem* pItem)
{
    KxReportCtrlDraw::OnCheckChanged(pItem);
}

bool KxReportCtrl::OnItemDeleted(KxReportCtrlItem* pItem)
{
    return KxReportCtrlDraw::OnItemDeleted(pItem);
}

KxReportCtrlItem* KxReportCtrl::AddItem(const KxString& /*text*/, KxReportCtrlItem* /*pParent*/, int /*nImage*/,
                                        uint64_t /*nData*/, intptr_t /*nPosition*/)
{
    return nullptr;
}

bool KxReportCtrl::ScrollByWheel(int16_t /*nDelta*/, bool /*bHorizontal*/)
{
    return false;
}

KxReportCtrlItem* KxReportCtrl::GetContextItem(bool /*bUseFocus*/, bool /*bSelect*/)
{
    return nullptr;
}

bool KxReportCtrl::CollectMenuItems(KxPointerArray<KxReportCtrlItem>& /*items*/, bool /*bFocusAlone*/)
{
    return false;
}

bool KxReportCtrl::ResetItemChildren(KxReportCtrlItem* /*pItem*/, bool /*bSelect*/)
{
    return false;
}
