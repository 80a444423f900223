#include "KxCoreLib/UI/report/KxReportCtrlDrawWorker.h"

#include "KxCoreLib/UI/report/KxReportCtrlDraw.h"

void KxReportCtrlDrawWorker::Process(int nIndex, int /*nThread*/)
{
    m_pCtrl->DrawItem(m_pCtrl->m_drawInfo, m_pCtrl->m_aryPaint[nIndex], m_pBuffer);
}
