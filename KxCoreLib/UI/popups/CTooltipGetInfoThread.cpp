/*
 * Gathers the text of a tooltip on a thread of its own and hands it to the tooltip by a message to
 * the main thread.
 */
#include "KxCoreLib/UI/popups/CTooltipGetInfoThread.h"

#include "KxCoreLib/UI/popups/KxTooltipWnd.h"

static constexpr uint32_t MESSAGE_GATHERED = 1;

CTooltipGetInfoThread::CTooltipGetInfoThread(KxTooltipWnd* pTooltip, ITooltipGetInfo* pInfo, const KxTooltipItem& item)
    : m_pTooltip(pTooltip), m_pInfo(pInfo), m_item(item)
{
    SetFlushMessagesOnStop(false);
    Start(-2);
}

CTooltipGetInfoThread::~CTooltipGetInfoThread()
{
    Stop(-1);
}

bool CTooltipGetInfoThread::Run()
{
    const bool bOk = m_pInfo->GetTooltipTextInThread(m_item, m_text, m_custom);
    // Posted only after m_text and m_custom are filled, so OnMessage finds them complete.
    PostMainThreadMessage(MESSAGE_GATHERED, bOk);
    return bOk;
}

int CTooltipGetInfoThread::OnMessage(uint32_t nMessage, int64_t nParameter)
{
    if (nMessage == MESSAGE_GATHERED && !IsStopRequested())
        m_pTooltip->OnGathered(nParameter != 0, m_text, m_custom);   // which may delete this
    return 0;
}
