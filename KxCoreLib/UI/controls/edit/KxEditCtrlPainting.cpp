#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrlLayout.h"

void KxEditCtrl::OnSize(CLayoutHelper* pLayout)
{
    KxCompositeWnd::OnSize(pLayout);
}

bool KxEditCtrl::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

void KxEditCtrl::OnMouseOver(const KxPoint& point)
{
    KxControlWnd::OnMouseOver(point);
}

void KxEditCtrl::OnMouseLeave()
{
    KxControlWnd::OnMouseLeave();
}

void KxEditCtrl::SetFont(IKxFont* pFont, bool bRedraw, bool bOwned)
{
    KxControlWnd::SetFont(pFont, bRedraw, bOwned);
}

void KxEditCtrlLayout::Draw(CGDIBuffer* /*pBuffer*/, KxPoint /*mouse*/) {}

void KxEditCtrlLayout::DrawPiece(KxEditCtrlTextDrawPiece* /*pPiece*/, KxEditCtrlData* /*pData*/,
                                 CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/, bool /*bHot*/)
{
}

void KxEditCtrlLayout::LayoutToken(KxEditCtrlToken* /*pToken*/, const KxRect& /*rect*/, int& /*nX*/, int& /*nRight*/,
                                   int& /*nCounter*/)
{
}

void KxEditCtrlLayout::BreakLines(int /*nFirstPiece*/, const KxRect& /*rect*/, int& /*nX*/, int& /*nRight*/) {}

void KxEditCtrlLayout::FlushWord(int /*nFirstPiece*/, int /*nEnd*/, const KxRect& /*rect*/, int& /*nX*/,
                                 int& /*nRight*/)
{
}

void KxEditCtrlLayout::NewLine(const KxRect& /*rect*/, int& /*nX*/, int& /*nRight*/) {}
