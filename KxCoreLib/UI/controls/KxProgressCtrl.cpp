#include "KxCoreLib/UI/controls/KxProgressCtrl.h"

KxProgressCtrl::KxProgressCtrl() = default;

KxProgressCtrl::~KxProgressCtrl() = default;

void KxProgressCtrl::SetRange(int /*nMinimum*/, int /*nMaximum*/) {}

void KxProgressCtrl::SetPos(int /*nPosition*/) {}

double KxProgressCtrl::GetFraction() const
{
    return 0;
}

KxProgressCtrl::CBarRects KxProgressCtrl::GetBarRects(const KxRect& /*rect*/) const
{
    return {};
}

bool KxProgressCtrl::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

KxSize KxProgressCtrl::GetPreferredSize(const KxSizeQuery& query)
{
    return KxLayoutWnd::GetPreferredSize(query);
}
