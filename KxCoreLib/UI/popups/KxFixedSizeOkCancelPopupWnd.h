#pragma once

#include "KxCoreLib/UI/controls/KxScrollbar.h"
#include "KxCoreLib/UI/popups/KxOkCancelPopupWnd.h"

class KxControlsWndFixedSizeLayout;

// A dialog that stacks its controls in a column of fixed width and is as high as they need. On a screen that is too low
// for that they scroll above the buttons.
class KxFixedSizeOkCancelPopupWnd : public KxOkCancelPopupWnd
{
public:
    KxFixedSizeOkCancelPopupWnd();
    ~KxFixedSizeOkCancelPopupWnd() override;

    void OnSize(CLayoutHelper* pLayout) override;
    int64_t OnMouseWheel(int16_t nDelta, const KxPoint& point) override;
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    void OnInitialize() override;

    virtual void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) = 0;   // makes and places the controls
    virtual int GetFixedWidth();

private:
    void MakeScrollable(int nButtons);
    void OnScrolled();
    void ScrollToFocus();

    KxTypedWndPtr<KxScrollbar> m_scrollbar;   // these two only where the screen is too low
    KxWndPtr m_ground;                        // of the buttons; the controls below it in the stack scroll
    int m_nScrolled = 0;                      // how far they are now
};
