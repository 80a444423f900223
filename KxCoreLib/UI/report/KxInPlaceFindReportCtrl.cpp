#include "KxCoreLib/UI/report/KxInPlaceFindReportCtrl.h"

KxInPlaceFindReportCtrl::KxInPlaceFindReportCtrl() = default;

KxInPlaceFindReportCtrl::~KxInPlaceFindReportCtrl() = default;

void KxInPlaceFindReportCtrl::OnUninitialize()
{
    KxTooltipReportCtrl::OnUninitialize();
}

bool KxInPlaceFindReportCtrl::AdjustReportRect(CLayoutHelper& layout)
{
    return KxTooltipReportCtrl::AdjustReportRect(layout);
}

bool KxInPlaceFindReportCtrl::GetFindWords(const KxString& /*text*/, KxStringArray& /*words*/)
{
    return true;
}

bool KxInPlaceFindReportCtrl::ItemMatchesFindText(KxReportCtrlItem* /*pItem*/, const KxString& /*text*/)
{
    return false;
}

bool KxInPlaceFindReportCtrl::OnFindDone()
{
    return true;
}

bool KxInPlaceFindReportCtrl::ShowFindBar(bool /*bShow*/)
{
    return false;
}

int KxInPlaceFindReportCtrl::Find(KxFindDirection /*direction*/)
{
    return 0;
}

KxReportCtrlItem* KxInPlaceFindReportCtrl::GetNextFindItem(KxReportCtrlItem* /*pItem*/, KxFindDirection /*direction*/,
                                                           bool& /*bWrapped*/)
{
    return nullptr;
}
