#include "KxCoreLib/UI/report/KxReportCtrl.h"

void KxReportCtrl::OnMouseOver(const KxPoint& point)
{
    KxReportCtrlDraw::OnMouseOver(point);
}

void KxReportCtrl::OnMouseLeave()
{
    KxReportCtrlDraw::OnMouseLeave();
}

int64_t KxReportCtrl::OnLButtonDown(const KxPoint& point)
{
    return KxReportCtrlDraw::OnLButtonDown(point);
}

int64_t KxReportCtrl::OnLButtonUp(const KxPoint& point)
{
    return KxReportCtrlDraw::OnLButtonUp(point);
}

int64_t KxReportCtrl::OnMButtonDown(const KxPoint& point)
{
    return KxReportCtrlDraw::OnMButtonDown(point);
}

int64_t KxReportCtrl::OnMButtonUp(const KxPoint& point)
{
    return KxReportCtrlDraw::OnMButtonUp(point);
}

int64_t KxReportCtrl::OnRButtonDown(const KxPoint& point)
{
    return KxReportCtrlDraw::OnRButtonDown(point);
}

int64_t KxReportCtrl::OnRButtonUp(const KxPoint& point)
{
    return KxReportCtrlDraw::OnRButtonUp(point);
}

void KxReportCtrl::OnClickBegin(const KxPoint& point, int nButton)
{
    KxReportCtrlDraw::OnClickBegin(point, nButton);
}

void KxReportCtrl::OnClickCancel()
{
    KxReportCtrlDraw::OnClickCancel();
}

void KxReportCtrl::OnClick(const KxPoint& point, int nButton, int nCount)
{
    KxReportCtrlDraw::OnClick(point, nButton, nCount);
}

void KxReportCtrl::OnLClick(const KxPoint& point)
{
    KxReportCtrlDraw::OnLClick(point);
}

void KxReportCtrl::OnLDoubleClick(const KxPoint& point)
{
    KxReportCtrlDraw::OnLDoubleClick(point);
}

void KxReportCtrl::OnMClick(const KxPoint& point)
{
    KxReportCtrlDraw::OnMClick(point);
}

int64_t KxReportCtrl::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    return KxReportCtrlDraw::OnKeyDown(nKey, nRepeat, nFlags);
}

int64_t KxReportCtrl::OnChar(uint32_t nCharacter, uint32_t nRepeat, uint32_t nFlags)
{
    return KxReportCtrlDraw::OnChar(nCharacter, nRepeat, nFlags);
}

bool KxReportCtrl::OnContextMenu(const KxWndPtr& source, const KxPoint& screen)
{
    return KxReportCtrlDraw::OnContextMenu(source, screen);
}

void KxReportCtrl::OnSetFocus(const KxWndPtr& previous)
{
    KxReportCtrlDraw::OnSetFocus(previous);
}

void KxReportCtrl::OnKillFocus(const KxWndPtr& next)
{
    KxReportCtrlDraw::OnKillFocus(next);
}

bool KxReportCtrl::IsDoubleClick(const KxPoint& point, int nButton, bool bCheckTime)
{
    return KxReportCtrlDraw::IsDoubleClick(point, nButton, bCheckTime);
}

bool KxReportCtrl::ProcessKey(uint32_t /*nKey*/, bool /*bFromChar*/)
{
    return false;
}

bool KxReportCtrl::ProcessClick(KxReportCtrlItem* /*pItem*/, const KxPoint& /*point*/)
{
    return false;
}

void KxReportCtrl::OnPress() {}

void KxReportCtrl::PostContextMenu(KxPoint /*screen*/) {}

void KxReportCtrl::RunContextMenu() {}

bool KxReportCtrl::TypeAhead(wchar_t /*ch*/)
{
    return false;
}

void KxReportCtrl::AgeTypeAhead() {}
