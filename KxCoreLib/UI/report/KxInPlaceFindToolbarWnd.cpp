#include "KxCoreLib/UI/report/KxInPlaceFindToolbarWnd.h"

KxInPlaceFindToolbarWnd::KxInPlaceFindToolbarWnd(KxInPlaceFindReportCtrl* pOwner) : m_pOwner(pOwner) {}

bool KxInPlaceFindToolbarWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

void KxInPlaceFindToolbarWnd::OnSize(CLayoutHelper* pLayout)
{
    KxControlWnd::OnSize(pLayout);
}

void KxInPlaceFindToolbarWnd::OnInitialize()
{
    KxControlWnd::OnInitialize();
}

KxSize KxInPlaceFindToolbarWnd::GetPreferredSize(const KxSizeQuery& query)
{
    return KxControlWnd::GetPreferredSize(query);
}

void KxInPlaceFindToolbarWnd::OnCloseClick() {}

void KxInPlaceFindToolbarWnd::OnFindNextClick() {}

void KxInPlaceFindToolbarWnd::OnFindPreviousClick() {}

void KxInPlaceFindToolbarWnd::OnFindAllClick() {}

void KxInPlaceFindToolbarWnd::OnFindTextChange() {}

void KxInPlaceFindToolbarWnd::SetStatusText(const KxString& /*text*/) {}

void KxInPlaceFindToolbarWnd::FocusFindEdit() {}
