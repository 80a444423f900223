/*
 * Draws the row at one index of m_paintedItems, unless it is flagged KXRI_GONE.
 */
#include "KxCoreLib/UI/report/KxReportCtrlDrawWorker.h"

#include "KxCoreLib/UI/report/KxReportCtrlDraw.h"

void KxReportCtrlDrawWorker::Process(int nIndex, int /*nThread*/)
{
    KxReportCtrlItem* pItem = m_pCtrl->m_paintedItems[nIndex];
    if (!pItem->HasFlag(KXRI_GONE))
        m_pCtrl->DrawItem(m_pCtrl->m_drawInfo, pItem, m_pBuffer);
}
