#include "KxCoreLib/UI/report/KxTooltipReportCtrl.h"

KxTooltipReportCtrl::KxTooltipReportCtrl() = default;

KxTooltipReportCtrl::~KxTooltipReportCtrl() = default;

void KxTooltipReportCtrl::OnInitialize()
{
    KxReportCtrl::OnInitialize();
    EnableMainTooltip(true);
}

void KxTooltipReportCtrl::OnUninitialize()
{
    if (m_pMainTooltip)
        m_pMainTooltip->Destroy();
    KxReportCtrl::OnUninitialize();
}

void KxTooltipReportCtrl::EnableMainTooltip(bool bEnable)
{
    if (!bEnable)
        m_pMainTooltip.reset();
    else if (!m_pMainTooltip)
        m_pMainTooltip = std::make_unique<KxReportCtrlMainTooltip>(this);
}

void KxTooltipReportCtrl::OnMouseOver(const KxPoint& point)
{
    const bool bDragging = IsLassoActive() || GetCaptureControl();   // or a scroll bar or column is dragged
    if (HasActiveEditor(true) || m_bDeleted || OnBeforeContextMenu(nullptr) || m_bMenuOpen || bDragging)
        HideTooltip();
    else
    {
        if (m_pMainTooltip)
            m_pMainTooltip->Track();
        if (m_pTruncationTooltip)
            m_pTruncationTooltip->Track();
    }
    KxReportCtrl::OnMouseOver(point);
}

int64_t KxTooltipReportCtrl::OnLButtonDown(const KxPoint& point)
{
    if (m_pMainTooltip)
        m_pMainTooltip->Hide();
    return KxReportCtrl::OnLButtonDown(point);
}

void KxTooltipReportCtrl::HideTooltip()
{
    if (m_pMainTooltip)
        m_pMainTooltip->Hide();
    if (m_pTruncationTooltip)
        m_pTruncationTooltip->Hide();
    KxReportCtrl::HideTooltip();
}

void KxTooltipReportCtrl::SetDataFlags(uint32_t nFlags)
{
    if ((nFlags & (KXRD_SCROLLX | KXRD_SCROLLY)) && m_pMainTooltip)
        m_pMainTooltip->HideAndReset();
    KxReportCtrl::SetDataFlags(nFlags);
}

KxReportCtrlItem* KxTooltipReportCtrl::GetKeyItem(const KxTooltipItem& key, int* pColumn)
{
    KxReportCtrlItem* pItem = reinterpret_cast<KxReportCtrlItem*>(key.m_nId);
    ValidateItem(pItem);
    if (pColumn)
        *pColumn = pItem ? key.m_nIndex : 0;
    return pItem;
}

// What cells have to say, for derived controls

bool KxTooltipReportCtrl::GetCellTextRect(KxReportCtrlItem* /*pItem*/, int /*nColumn*/, bool* /*pMultiLine*/,
                                          KxRect* /*pTextRect*/)
{
    return false;
}

bool KxTooltipReportCtrl::GetCellTooltip(const KxTooltipItem& /*key*/, KxString& /*text*/,
                                         KxOwnedPtr<IKxImage>& /*custom*/, bool& /*bUseThread*/)
{
    return false;
}

bool KxTooltipReportCtrl::GetCellTooltipLate(const KxTooltipItem& /*key*/, KxString& /*text*/,
                                             KxOwnedPtr<IKxImage>& /*custom*/)
{
    return false;
}

int KxTooltipReportCtrl::GetCellTooltipDelay(const KxTooltipItem& /*key*/)
{
    return -1;
}
