#include "KxCoreLib/UI/report/KxReportCtrlDrawWorker.h"

void KxReportCtrlDrawWorker::Process(int /*nIndex*/, int /*nThread*/) {}
