#include "KxCoreLib/UI/popups/KxTextPopupWnd.h"

KxTextPopupWnd::KxTextPopupWnd() = default;

KxTextPopupWnd::~KxTextPopupWnd() = default;

int KxTextPopupWnd::DoModal(const KxString& /*text*/, int /*nMode*/, const KxString& /*title*/, KxSize /*clientSize*/)
{
    return 0;
}

void KxTextPopupWnd::OnSize(CLayoutHelper* pLayout)
{
    KxOkCancelPopupWnd::OnSize(pLayout);
}

int64_t KxTextPopupWnd::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    return KxCompositeWnd::OnKeyDown(nKey, nRepeat, nFlags);
}

void KxTextPopupWnd::OnInitialize()
{
    KxOkCancelPopupWnd::OnInitialize();
}

void KxTextPopupWnd::OnOK()
{
    KxOkCancelPopupWnd::OnOK();
}
