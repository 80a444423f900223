#pragma once

#include "KxCoreLib/system/CThreadParallelizer.h"

class CGDIBuffer;
class KxReportCtrlDraw;

// Draws the rows of one pass, each on whichever thread is free.
class KxReportCtrlDrawWorker : public IThreadParallelizerWorker
{
public:
    KxReportCtrlDrawWorker(KxReportCtrlDraw* pCtrl, CGDIBuffer* pBuffer) : m_pCtrl(pCtrl), m_pBuffer(pBuffer) {}

    void Process(int nIndex, int nThread) override;

private:
    KxReportCtrlDraw* m_pCtrl;
    CGDIBuffer* m_pBuffer;
};
