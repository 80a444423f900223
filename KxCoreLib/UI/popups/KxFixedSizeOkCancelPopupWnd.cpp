#include "KxCoreLib/UI/popups/KxFixedSizeOkCancelPopupWnd.h"

#include "KxCoreLib/UI/KxControlsWndLayout.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"

KxFixedSizeOkCancelPopupWnd::KxFixedSizeOkCancelPopupWnd() = default;

KxFixedSizeOkCancelPopupWnd::~KxFixedSizeOkCancelPopupWnd() = default;

int KxFixedSizeOkCancelPopupWnd::GetFixedWidth()
{
    return ScaleForDPI(400);
}

void KxFixedSizeOkCancelPopupWnd::OnInitialize()
{
    KxOkCancelPopupWnd::OnInitialize();
    KxControlsWndFixedSizeLayout layout(this, GetFixedWidth(), false);
    OnInitializeFixedSize(layout);
}
