#include "KxCoreLib/UI/controls/KxTabCtrl.h"

KxTabCtrl::KxTabCtrl(int nStyle) : m_nStyle(nStyle) {}

KxTabCtrl::~KxTabCtrl() = default;

bool KxTabCtrl::InsertTab(KxTabCtrlTab* /*pTab*/, int /*nIndex*/)
{
    return false;
}

bool KxTabCtrl::DeleteTab(int /*nIndex*/)
{
    return false;
}

bool KxTabCtrl::DeleteAllTabs()
{
    return false;
}

void KxTabCtrl::SetTabText(int /*nIndex*/, const KxString& /*text*/, int /*nFixedWidth*/) {}

bool KxTabCtrl::SetCurSel(int /*nIndex*/, bool /*bToggle*/, bool /*bNotify*/)
{
    return false;
}

void KxTabCtrl::SelectTabFromPoint(KxPoint /*point*/, bool /*bToggle*/) {}

int KxTabCtrl::TabFromPoint(KxPoint /*point*/)
{
    return 0;
}

KxRect KxTabCtrl::GetTabTextRect(int /*nIndex*/) const
{
    return {};
}

KxRect KxTabCtrl::GetPageMargins(bool /*bAddSpacing*/)
{
    return {};
}

KxRect KxTabCtrl::GetFreeStripRect(bool /*bExcludeBorderRow*/, int /*nExtra*/)
{
    return {};
}

void KxTabCtrl::SetStateImages(const KxString& /*section1*/, const KxString& /*item1*/, const KxString& /*section2*/,
                               const KxString& /*item2*/)
{
}

bool KxTabCtrl::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

void KxTabCtrl::OnSize(CLayoutHelper* pLayout)
{
    KxCompositeWnd::OnSize(pLayout);
}

void KxTabCtrl::OnMouseOver(const KxPoint& point)
{
    KxControlWnd::OnMouseOver(point);
}

void KxTabCtrl::OnMouseLeave()
{
    KxControlWnd::OnMouseLeave();
}

int64_t KxTabCtrl::OnLButtonDown(const KxPoint& point)
{
    return KxCompositeWnd::OnLButtonDown(point);
}

int64_t KxTabCtrl::OnMButtonUp(const KxPoint& point)
{
    return KxCompositeWnd::OnMButtonUp(point);
}

int64_t KxTabCtrl::OnRButtonUp(const KxPoint& point)
{
    return KxCompositeWnd::OnRButtonUp(point);
}

void KxTabCtrl::OnLClick(const KxPoint& point)
{
    KxWndEvents::OnLClick(point);
}

void KxTabCtrl::OnInitialize()
{
    KxCompositeWnd::OnInitialize();
}

bool KxTabCtrl::HitTestClient(const KxPoint& point, uint32_t nFlags)
{
    return KxCoreWnd::HitTestClient(point, nFlags);
}

KxSize KxTabCtrl::GetStripSize(int /*nExtra*/)
{
    return {};
}

void KxTabCtrl::OnCloseButtonClick(KxCallbackParams& /*params*/) {}

void KxTabCtrl::OnCloseButtonRightClick(KxCallbackParams& /*params*/) {}
