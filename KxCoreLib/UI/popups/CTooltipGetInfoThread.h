#pragma once

#include "KxCoreLib/UI/popups/ITooltipGetInfo.h"
#include "KxCoreLib/system/KxThread.h"

class KxTooltipWnd;

// Gathers the text of a tooltip away from the window's thread, then hands it over there. It touches neither the window
// nor the screen.
class CTooltipGetInfoThread : public KxThread
{
public:
    CTooltipGetInfoThread(KxTooltipWnd* pTooltip, ITooltipGetInfo* pInfo,
                          const KxTooltipItem& item);   // starts at once
    ~CTooltipGetInfoThread() override;

protected:
    bool Run() override;
    int OnMessage(uint32_t nMessage, int64_t nParameter) override;

private:
    KxTooltipWnd* m_pTooltip;
    ITooltipGetInfo* m_pInfo;
    KxTooltipItem m_item;
    KxString m_text;   // the thread's until it has posted its message
    KxOwnedPtr<IKxImage> m_custom;
};
