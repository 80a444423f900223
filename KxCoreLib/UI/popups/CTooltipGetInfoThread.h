#pragma once

#include "KxCoreLib/system/KxThread.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "interfaces/IKxImage.h"

class KxTooltipWnd;

// Gathers the text of a tooltip and draws its image away from the window's thread, then hands it over there.
class CTooltipGetInfoThread : public KxThread
{
public:
    explicit CTooltipGetInfoThread(KxTooltipWnd* pTooltip);
    ~CTooltipGetInfoThread() override;

protected:
    bool Run() override;
    int OnMessage(uint32_t nMessage, int64_t nParameter) override;

private:
    KxTooltipWnd* m_pTooltip;
    KxOwnedPtr<IKxImage> m_pImage{nullptr, KxOwnedPtr<IKxImage>::OWNED};
};
