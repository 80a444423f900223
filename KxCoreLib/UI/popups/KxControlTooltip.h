#pragma once

#include "KxCoreLib/text/KxString.h"
#include "interfaces/KxGeometry.h"

class IKxImage;
class KxTooltipWnd;
class KxWnd;

// The tooltip of one control: keeps the text while nothing is shown, and the tooltip window while the pointer is over
// the control.
class KxControlTooltip
{
public:
    KxControlTooltip() = default;
    ~KxControlTooltip();
    KxControlTooltip(const KxControlTooltip&) = delete;
    KxControlTooltip& operator=(const KxControlTooltip&) = delete;

    void Show(KxWnd* pOwner);   // does nothing without a text or custom content
    // bCheckSetting: the user's setting may keep the tooltip from showing. The custom content stays the caller's.
    void SetText(const KxString& text, IKxImage* pCustom, bool bCheckSetting);
    void Hide();
    void HideOnMouseLeave() { Hide(); }

    KxString m_strText;
    IKxImage* m_pCustom = nullptr;
    int m_nDelayMs = 750;
    KxPoint m_ptPos{-1, -1};   // on the screen; (-1, -1): beside the pointer

private:
    void SetContent();

    KxTooltipWnd* m_pTooltip = nullptr;   // owned
};
