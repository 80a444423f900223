#include "KxCoreLib/UI/popups/KxOkCancelPopupWnd.h"

KxOkCancelPopupWnd::KxOkCancelPopupWnd() = default;

KxOkCancelPopupWnd::~KxOkCancelPopupWnd() = default;

void KxOkCancelPopupWnd::SetButtonCaption(int /*nId*/, const KxString& /*text*/) {}

void KxOkCancelPopupWnd::UpdateButtonCaptions() {}

void KxOkCancelPopupWnd::TriggerOK(bool /*bPost*/) {}

void KxOkCancelPopupWnd::TriggerCancel(bool /*bPost*/) {}

void KxOkCancelPopupWnd::SetBottomButtonsWnd(const KxTypedWndPtr<KxPopupBottomButtonsWnd>& /*window*/,
                                             bool /*bRelayout*/)
{
}

int64_t KxOkCancelPopupWnd::OnClose()
{
    return KxMessageWnd::OnClose();
}

bool KxOkCancelPopupWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlsWnd::OnDraw(pBuffer, rect, pointer);
}

void KxOkCancelPopupWnd::OnSize(CLayoutHelper* pLayout)
{
    KxCompositeWnd::OnSize(pLayout);
}

const char* KxOkCancelPopupWnd::GetClassName()
{
    return KxControlsWnd::GetClassName();
}

bool KxOkCancelPopupWnd::IsKindOf(const char* pClassName)
{
    return KxControlsWnd::IsKindOf(pClassName);
}

void KxOkCancelPopupWnd::OnInitialize()
{
    KxCompositeWnd::OnInitialize();
}

KxSize KxOkCancelPopupWnd::CalcWindowSize(KxSize& size, bool bAddMargin, bool bScaleInput)
{
    return KxLayoutWnd::CalcWindowSize(size, bAddMargin, bScaleInput);
}

int64_t KxOkCancelPopupWnd::WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    return KxDrawWnd::WindowProc(nMessage, wParam, lParam);
}

void KxOkCancelPopupWnd::OnOK()
{
    KxPopupWnd::OnOK();
}

void KxOkCancelPopupWnd::OnCancel()
{
    KxPopupWnd::OnCancel();
}

void KxOkCancelPopupWnd::LayoutButtons(CLayoutHelper* /*pRow*/, KxSize /*buttonSize*/) {}
