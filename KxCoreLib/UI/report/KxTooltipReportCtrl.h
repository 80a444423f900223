#pragma once

#include "KxCoreLib/UI/report/KxReportCtrl.h"
#include "KxCoreLib/UI/report/KxReportCtrlMainTooltip.h"
#include "KxCoreLib/UI/report/KxReportCtrlTruncationTooltip.h"

#include <memory>

// A report control with tooltips for its cells.
class KxTooltipReportCtrl : public KxReportCtrl
{
public:
    // (KxTooltipReportCtrl.cpp)
    KxTooltipReportCtrl();
    ~KxTooltipReportCtrl() override;
    void OnMouseOver(const KxPoint& point) override;
    int64_t OnLButtonDown(const KxPoint& point) override;
    void OnInitialize() override;
    void OnUninitialize() override;
    void HideTooltip() override;
    void SetDataFlags(uint32_t nFlags) override;

    // 294. Whether the cell cuts its text off, where the text stands on the screen, and whether ';' separates lines.
    virtual bool GetCellTextRect(KxReportCtrlItem* pItem, int nColumn, bool* pMultiLine, KxRect* pTextRect);
    virtual bool GetCellTooltip(const KxTooltipItem& key, KxString& text, KxOwnedPtr<IKxImage>& custom,
                                bool& bUseThread);
    // What takes time to find out. Runs on a thread of its own, while rows may go: it can use the key to tell cells
    // apart and what GetCellTooltip kept for it, nothing else.
    virtual bool GetCellTooltipLate(const KxTooltipItem& key, KxString& text, KxOwnedPtr<IKxImage>& custom);
    virtual int GetCellTooltipDelay(const KxTooltipItem& key);   // -1: the usual one

    void EnableMainTooltip(bool bEnable);
    KxReportCtrlItem* GetKeyItem(const KxTooltipItem& key, int* pColumn);   // null when the row is gone

protected:
    std::unique_ptr<KxReportCtrlMainTooltip> m_pMainTooltip;
    std::unique_ptr<KxReportCtrlTruncationTooltip> m_pTruncationTooltip;
};
