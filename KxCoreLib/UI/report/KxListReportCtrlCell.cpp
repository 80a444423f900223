#include "KxCoreLib/UI/report/KxListReportCtrlCell.h"
#include "KxCoreLib/UI/report/KxListReportCtrl.h"

int KxListReportCtrl::OnGetCursor(const KxPoint& point)
{
    return KxColumnReportCtrl::OnGetCursor(point);
}

bool KxListReportCtrl::OnItemHover(KxReportCtrlItem* pItem, int nColumn, const KxPoint& point)
{
    return KxColumnReportCtrl::OnItemHover(pItem, nColumn, point);
}

bool KxListReportCtrl::CanStartLasso(const KxPoint& point)
{
    return KxColumnReportCtrl::CanStartLasso(point);
}

int KxListReportCtrl::MeasureCell(int nColumn, KxReportCtrlItem* pItem, IKxFont* pFont)
{
    return KxColumnReportCtrl::MeasureCell(nColumn, pItem, pFont);
}

KxRect KxListReportCtrl::GetCellTextRect(KxReportCtrlItem* /*pItem*/, int /*nColumn*/, bool* /*pTruncated*/)
{
    return {};
}

KxListReportCtrl::CCell::CCell(KxListReportCtrl* pCtrl, int nRow, int nColumn) : m_pCtrl(pCtrl), m_nColumn(nColumn)
{
    m_nRow = nRow;
}

void KxListReportCtrl::CCell::Reset(int /*nRow*/, int /*nColumn*/) {}

void KxListReportCtrl::CCell::GetText(KxString& /*text*/) {}

KxFontDescriptor* KxListReportCtrl::CCell::GetFont(bool /*bCreate*/)
{
    return nullptr;
}

void KxListReportCtrl::CCell::SetStateImage(IKxImage* /*pStrip*/, int /*nIndex*/, int /*nAlpha*/, int /*nAlignment*/,
                                            bool /*bClickable*/, int /*nFrames*/)
{
}

KxSize KxListReportCtrl::CCell::GetStateImageSize(bool /*bWithGap*/)
{
    return {};
}

int KxListReportCtrl::CCell::GetValueAtPoint(int /*nSteps*/, int /*nMin*/, int /*nMax*/, int /*nMargin*/,
                                             int /*nFallback*/, int /*nNotHot*/)
{
    return 0;
}

bool KxListReportCtrl::CCell::HitTestParts(bool /*bState*/, bool /*bImage*/, bool /*bIcons*/, int* /*pIconIndex*/)
{
    return false;
}

KxRect KxListReportCtrl::CCell::GetTextRect(IKxFont* /*pFont*/, bool* /*pTruncated*/)
{
    return {};
}

bool KxListReportCtrl::CCell::IsPointOverText()
{
    return false;
}

bool KxListReportCtrl::CCell::MakeLink()
{
    return false;
}

KxListReportCtrl::CCell::Parts KxListReportCtrl::CCell::LayOut()
{
    return {};
}
