#include "KxCoreLib/UI/report/KxReportCtrlDraw.h"

KxReportCtrlDraw::KxReportCtrlDraw() = default;

KxReportCtrlDraw::~KxReportCtrlDraw() = default;

int64_t KxReportCtrlDraw::OnTimer(uint32_t nId)
{
    return KxControlWnd::OnTimer(nId);
}

bool KxReportCtrlDraw::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

void KxReportCtrlDraw::UpdateHoverFromPoint(const KxPoint& point)
{
    KxControlWnd::UpdateHoverFromPoint(point);
}

void KxReportCtrlDraw::OnMouseOver(const KxPoint& point)
{
    KxControlWnd::OnMouseOver(point);
}

int KxReportCtrlDraw::OnGetCursor(const KxPoint& point)
{
    return KxControlWnd::OnGetCursor(point);
}

void KxReportCtrlDraw::OnInitialize()
{
    KxControlWnd::OnInitialize();
}

void KxReportCtrlDraw::OnUninitialize()
{
    KxControlWnd::OnUninitialize();
}

void KxReportCtrlDraw::AdjustInvalidateRect(KxRect& rect)
{
    KxControlWnd::AdjustInvalidateRect(rect);
}

IKxFont* KxReportCtrlDraw::GetItemFont()
{
    return KxReportCtrlLayout::GetItemFont();
}

int KxReportCtrlDraw::GetItemFontMetric1()
{
    return KxReportCtrlLayout::GetItemFontMetric1();
}

int KxReportCtrlDraw::GetItemFontMetric2()
{
    return KxReportCtrlLayout::GetItemFontMetric2();
}

bool KxReportCtrlDraw::DeleteAllItems()
{
    return KxReportCtrlLayout::DeleteAllItems();
}

int KxReportCtrlDraw::GetDrawThreadCount()
{
    return 1;
}

void KxReportCtrlDraw::ApplySkin() {}

void KxReportCtrlDraw::OnScrollChanged(bool /*bFlag*/) {}

void KxReportCtrlDraw::AdjustItemInvalidateRect(KxRect& /*rect*/, int /*nColumn*/) {}

bool KxReportCtrlDraw::OnEndLayout()
{
    return KxReportCtrlLayout::OnEndLayout();
}

void KxReportCtrlDraw::StartRedrawThread()
{
    KxReportCtrlLayout::StartRedrawThread();
}

void KxReportCtrlDraw::StopRedrawThread()
{
    KxReportCtrlLayout::StopRedrawThread();
}

void KxReportCtrlDraw::SetDataFlags(uint32_t nFlags)
{
    KxReportCtrlLayout::SetDataFlags(nFlags);
}

bool KxReportCtrlDraw::DrawBackground(CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/, const KxRect& /*clip*/,
                                      bool /*bDisabled*/)
{
    return false;
}

bool KxReportCtrlDraw::DrawOverlay(CGDIBuffer* /*pBuffer*/, const KxRect& /*view*/, const KxRect& /*clip*/)
{
    return true;
}

void KxReportCtrlDraw::DrawCheckBox(int /*nState*/, CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/) {}

void KxReportCtrlDraw::DrawImage(int /*nIndex*/, CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/) {}

bool KxReportCtrlDraw::DrawItem(const KxReportCtrlDrawInfo& /*info*/, KxReportCtrlItem* /*pItem*/,
                                CGDIBuffer* /*pBuffer*/)
{
    return false;
}

void KxReportCtrlDraw::InvalidateItem(KxReportCtrlItem* /*pItem*/, bool /*bUpdateNow*/, int /*nColumn*/) {}

void KxReportCtrlDraw::InvalidateSelectedItems(bool /*bUpdateNow*/) {}

bool KxReportCtrlDraw::IsItemShownSelected(KxReportCtrlItem* /*pItem*/)
{
    return false;
}

void KxReportCtrlDraw::SetImageList(IKxImage* /*pList*/, bool /*bAdopt*/) {}

void KxReportCtrlDraw::ApplyFont(IKxFont* /*pFont*/, bool /*bReleaseGiven*/) {}

void KxReportCtrlDraw::DrawItems(CGDIBuffer* /*pBuffer*/, const KxRect& /*clip*/) {}

void KxReportCtrlDraw::DrawFrame(CGDIBuffer* /*pBuffer*/) {}

void KxReportCtrlDraw::FillDrawInfo() {}
