#include "KxCoreLib/UI/popups/KxFixedSizeOkCancelPopupWnd.h"

KxFixedSizeOkCancelPopupWnd::KxFixedSizeOkCancelPopupWnd() = default;

KxFixedSizeOkCancelPopupWnd::~KxFixedSizeOkCancelPopupWnd() = default;

void KxFixedSizeOkCancelPopupWnd::OnInitialize()
{
    KxCompositeWnd::OnInitialize();
}

int KxFixedSizeOkCancelPopupWnd::GetFixedWidth()
{
    return 0;
}
