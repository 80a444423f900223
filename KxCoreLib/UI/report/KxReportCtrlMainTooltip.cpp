#include "KxCoreLib/UI/report/KxReportCtrlMainTooltip.h"

#include "KxCoreLib/UI/report/KxTooltipReportCtrl.h"

KxReportCtrlMainTooltip::~KxReportCtrlMainTooltip()
{
    Destroy();   // with its thread, which calls this class
}

bool KxReportCtrlMainTooltip::GetTooltipText(const KxTooltipItem& item, KxString& text, KxOwnedPtr<IKxImage>& custom,
                                             bool& bUseThread)
{
    int nColumn = 0;
    KxReportCtrlItem* pItem = m_pCtrl->GetKeyItem(item, &nColumn);
    bool bMultiLine = false;
    KxRect place{};
    const bool bTruncated = m_pCtrl->GetCellTextRect(pItem, nColumn, &bMultiLine, &place);
    if (bTruncated && m_pCtrl->GetItemText(pItem, nColumn).FindChar(L'\n') >= 0)
        return false;
    return m_pCtrl->GetCellTooltip(item, text, custom, bUseThread);
}

bool KxReportCtrlMainTooltip::GetTooltipTextInThread(const KxTooltipItem& item, KxString& text,
                                                     KxOwnedPtr<IKxImage>& custom)
{
    return m_pCtrl->GetCellTooltipLate(item, text, custom);
}
