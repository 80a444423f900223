#pragma once

#include "interfaces/KxGeometry.h"

class KxReportCtrl;

// What one paint tells each row. Rows are drawn in three passes, 0 to 2; most draw in pass 1.
struct KxReportCtrlDrawInfo
{
    KxReportCtrl* m_pCtrl = nullptr;
    int m_nPass = 0;
    KxPoint m_pointerOnScreen{};
    KxPoint m_pointerInControl{};
    bool m_bPointerOver = false;
    bool m_bDisabled = false;
};
