#include "KxCoreLib/UI/report/KxReportCtrlLayout.h"

bool KxReportCtrlLayout::EnsureVisible(KxReportCtrlItem* pItem, bool bWithChildren, int nMode, bool bFlag)
{
    return KxReportCtrlData::EnsureVisible(pItem, bWithChildren, nMode, bFlag);
}

int KxReportCtrlLayout::GetMaxScrollX()
{
    return 0;
}

int KxReportCtrlLayout::GetMaxScrollY()
{
    return 0;
}

bool KxReportCtrlLayout::GetViewState(KxStringArray& /*state*/, bool /*bFlag*/)
{
    return false;
}

bool KxReportCtrlLayout::SetViewState(const KxStringArray& /*state*/, bool /*bFlag*/, bool /*bRestoreData*/,
                                      bool /*bRestoreScroll*/)
{
    return false;
}

bool KxReportCtrlLayout::ScrollRectIntoView(const KxRect& /*rect*/, int /*nMode*/, int /*nMargin*/, bool /*bFlag*/)
{
    return false;
}

int KxReportCtrlLayout::GetScrollPosX() const
{
    return 0;
}

int KxReportCtrlLayout::GetScrollPosY() const
{
    return 0;
}

bool KxReportCtrlLayout::SetScrollPos(int /*x*/, int /*y*/)
{
    return false;
}

bool KxReportCtrlLayout::StepScrollAnimation()
{
    return false;
}
