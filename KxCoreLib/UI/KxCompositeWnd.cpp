#include "KxCoreLib/UI/KxCompositeWnd.h"

#include <string_view>

bool KxCompositeWnd::PreTranslateMessage(KxNativeEvent* pEvent)
{
    return KxLayoutWnd::PreTranslateMessage(pEvent);
}

void KxCompositeWnd::UpdateHoverFromPoint(const KxPoint& point)
{
    KxLayoutWnd::UpdateHoverFromPoint(point);
}

void KxCompositeWnd::OnEvent16()
{
    KxLayoutWnd::OnEvent16();
}

void KxCompositeWnd::OnSize(CLayoutHelper* pLayout)
{
    KxLayoutWnd::OnSize(pLayout);
}

void KxCompositeWnd::OnEvent18()
{
    KxLayoutWnd::OnEvent18();
}

int64_t KxCompositeWnd::OnMouseMove(const KxPoint& point)
{
    return KxLayoutWnd::OnMouseMove(point);
}

int64_t KxCompositeWnd::OnLButtonDown(const KxPoint& point)
{
    return KxLayoutWnd::OnLButtonDown(point);
}

int64_t KxCompositeWnd::OnLButtonUp(const KxPoint& point)
{
    return KxLayoutWnd::OnLButtonUp(point);
}

int64_t KxCompositeWnd::OnMButtonDown(const KxPoint& point)
{
    return KxLayoutWnd::OnMButtonDown(point);
}

int64_t KxCompositeWnd::OnMButtonUp(const KxPoint& point)
{
    return KxLayoutWnd::OnMButtonUp(point);
}

int64_t KxCompositeWnd::OnRButtonDown(const KxPoint& point)
{
    return KxLayoutWnd::OnRButtonDown(point);
}

int64_t KxCompositeWnd::OnRButtonUp(const KxPoint& point)
{
    return KxLayoutWnd::OnRButtonUp(point);
}

int64_t KxCompositeWnd::OnXButtonDown(const KxPoint& point, int nButton)
{
    return KxLayoutWnd::OnXButtonDown(point, nButton);
}

int64_t KxCompositeWnd::OnXButtonUp(const KxPoint& point, int nButton)
{
    return KxLayoutWnd::OnXButtonUp(point, nButton);
}

void KxCompositeWnd::OnClickBegin(const KxPoint& point, int nButton)
{
    KxLayoutWnd::OnClickBegin(point, nButton);
}

int64_t KxCompositeWnd::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    return KxLayoutWnd::OnMouseWheel(nDelta, point);
}

int64_t KxCompositeWnd::OnMouseHWheel(int16_t nDelta, const KxPoint& point)
{
    return KxLayoutWnd::OnMouseHWheel(nDelta, point);
}

int64_t KxCompositeWnd::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    return KxLayoutWnd::OnKeyDown(nKey, nRepeat, nFlags);
}

int64_t KxCompositeWnd::OnKeyUp(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    return KxLayoutWnd::OnKeyUp(nKey, nRepeat, nFlags);
}

int64_t KxCompositeWnd::OnChar(uint32_t nCharacter, uint32_t nRepeat, uint32_t nFlags)
{
    return KxLayoutWnd::OnChar(nCharacter, nRepeat, nFlags);
}

bool KxCompositeWnd::OnContextMenu(const KxWndPtr& source, const KxPoint& screen)
{
    return KxLayoutWnd::OnContextMenu(source, screen);
}

int KxCompositeWnd::OnGetCursor(const KxPoint& point)
{
    return KxLayoutWnd::OnGetCursor(point);
}

bool KxCompositeWnd::OnFocusCommand1(uint64_t nFirst, uint64_t nSecond)
{
    return KxLayoutWnd::OnFocusCommand1(nFirst, nSecond);
}

bool KxCompositeWnd::OnFocusCommand2(uint64_t nFirst, uint64_t nSecond)
{
    return KxLayoutWnd::OnFocusCommand2(nFirst, nSecond);
}

bool KxCompositeWnd::OnFocusCommand3(uint64_t nFirst, uint64_t nSecond)
{
    return KxLayoutWnd::OnFocusCommand3(nFirst, nSecond);
}

bool KxCompositeWnd::OnFocusCommand4(uint64_t nFirst, uint64_t nSecond)
{
    return KxLayoutWnd::OnFocusCommand4(nFirst, nSecond);
}

bool KxCompositeWnd::OnFocusCommand5(uint64_t nFirst, uint64_t nSecond)
{
    return KxLayoutWnd::OnFocusCommand5(nFirst, nSecond);
}

bool KxCompositeWnd::OnFocusCommand6(uint64_t nFirst, uint64_t nSecond)
{
    return KxLayoutWnd::OnFocusCommand6(nFirst, nSecond);
}

bool KxCompositeWnd::OnFocusCommand7(uint64_t nFirst, uint64_t nSecond)
{
    return KxLayoutWnd::OnFocusCommand7(nFirst, nSecond);
}

bool KxCompositeWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxCompositeWnd") || KxLayoutWnd::IsKindOf(pClassName);
}

void KxCompositeWnd::OnInitialize()
{
    KxLayoutWnd::OnInitialize();
}

void KxCompositeWnd::OnUninitialize()
{
    KxLayoutWnd::OnUninitialize();
}

bool KxCompositeWnd::IsLayoutPending()
{
    return KxLayoutWnd::IsLayoutPending();
}

bool KxCompositeWnd::IsParentOf(const KxWndPtr& /*window*/)
{
    return false;
}

bool KxCompositeWnd::AddControl(const KxWndPtr& control, bool bOwned)
{
    return KxLayoutWnd::AddControl(control, bOwned);
}

bool KxCompositeWnd::ReparentControl(const KxWndPtr& control, KxWnd* pNewParent)
{
    return KxLayoutWnd::ReparentControl(control, pNewParent);
}

void KxCompositeWnd::SetCaptureControl(KxWnd* pControl)
{
    KxLayoutWnd::SetCaptureControl(pControl);
}

void KxCompositeWnd::DrawControls(CGDIBuffer* /*pBuffer*/, const KxRect& /*updateRect*/, KxPoint /*point*/) {}

int64_t KxCompositeWnd::ForwardMouseWheel(int16_t /*nDelta*/, KxPoint /*point*/)
{
    return 0;
}

KxWndPtr KxCompositeWnd::GetControl(int /*nIndex*/) const
{
    return {};
}

int KxCompositeWnd::FindControl(const KxWndPtr& /*control*/) const
{
    return 0;
}

bool KxCompositeWnd::RemoveControl(int /*nIndex*/, bool /*bDestroy*/)
{
    return false;
}

bool KxCompositeWnd::RemoveControl(const KxWndPtr& /*control*/, bool /*bDestroy*/)
{
    return false;
}

bool KxCompositeWnd::RemoveAndReleaseControl(KxWndPtr& /*control*/, bool /*bDestroy*/)
{
    return false;
}

void KxCompositeWnd::RemoveAllControls() {}

KxWnd* KxCompositeWnd::ControlFromPoint(KxPoint /*point*/, int /*nHitFlags*/, bool /*bUseCapture*/, bool /*bDescend*/)
{
    return nullptr;
}

KxWndPtr KxCompositeWnd::GetFocusWindow()
{
    return {};
}

void KxCompositeWnd::HideAllControls() {}

void KxCompositeWnd::EnableControls(bool /*bEnable*/, bool /*bSkipActive*/) {}

void KxCompositeWnd::ResetParentTree(KxWnd* /*pWindow*/) {}
