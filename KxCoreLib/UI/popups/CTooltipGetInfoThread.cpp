#include "KxCoreLib/UI/popups/CTooltipGetInfoThread.h"

CTooltipGetInfoThread::CTooltipGetInfoThread(KxTooltipWnd* pTooltip) : m_pTooltip(pTooltip)   // starts at once
{
}

CTooltipGetInfoThread::~CTooltipGetInfoThread() = default;

bool CTooltipGetInfoThread::Run()
{
    return false;
}

int CTooltipGetInfoThread::OnMessage(uint32_t /*nMessage*/, int64_t /*nParameter*/)
{
    return 0;
}
