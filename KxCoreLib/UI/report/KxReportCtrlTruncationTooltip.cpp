#include "KxCoreLib/UI/report/KxReportCtrlTruncationTooltip.h"

#include "KxCoreLib/UI/report/KxTooltipReportCtrl.h"

static constexpr int DELAY = 50;   // ms

KxReportCtrlTruncationTooltip::KxReportCtrlTruncationTooltip(KxTooltipReportCtrl* pCtrl) : KxReportCtrlTooltip(pCtrl)
{
    m_wndTooltip.m_bCheckSetting = false;
}

bool KxReportCtrlTruncationTooltip::GetTooltipText(const KxTooltipItem& item, KxString& text,
                                                   KxOwnedPtr<IKxImage>& /*custom*/, bool& /*bUseThread*/)
{
    int nColumn = 0;
    KxReportCtrlItem* pItem = m_pCtrl->GetKeyItem(item, &nColumn);
    bool bMultiLine = false;
    KxRect place{};
    if (!pItem || !m_pCtrl->GetCellTextRect(pItem, nColumn, &bMultiLine, &place) || !m_pCtrl->ValidateItem(pItem))
        return false;
    pItem->GetText(text, nColumn);
    if (!bMultiLine)
        return true;
    KxStringArray lines;
    lines.Split(text, L";", true);
    lines.RemoveEmpty();
    text = lines.Join(L"\r\n");
    return true;
}

int KxReportCtrlTruncationTooltip::GetTooltipDelay(const KxTooltipItem& /*item*/)
{
    return DELAY;
}

// The tooltip's text lies exactly on the cell's.
void KxReportCtrlTruncationTooltip::AdjustTooltipRect(const KxTooltipItem& item, KxRect& rect)
{
    int nColumn = 0;
    KxReportCtrlItem* pItem = m_pCtrl->GetKeyItem(item, &nColumn);
    bool bMultiLine = false;
    KxRect place{};
    if (!pItem || !m_pCtrl->GetCellTextRect(pItem, nColumn, &bMultiLine, &place) || place.IsEmpty())
        return;
    const KxSize margin = m_wndTooltip.GetTextMargin();
    rect = KxRect::At({place.left - margin.cx, place.top - margin.cy}, rect.GetSize());
}

bool KxReportCtrlTruncationTooltip::HasTooltipShadow()
{
    return false;
}
