#pragma once

#include "KxCoreLib/UI/popups/KxOkCancelPopupWnd.h"

class KxControlsWndFixedSizeLayout;

// A dialog that stacks its controls in a column of fixed width and is as high as they need.
class KxFixedSizeOkCancelPopupWnd : public KxOkCancelPopupWnd
{
public:
    KxFixedSizeOkCancelPopupWnd();
    ~KxFixedSizeOkCancelPopupWnd() override;

    void OnInitialize() override;

    virtual void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) = 0;   // makes and places the controls
    virtual int GetFixedWidth();
};
