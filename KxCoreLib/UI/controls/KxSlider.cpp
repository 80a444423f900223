#include "KxCoreLib/UI/controls/KxSlider.h"

KxSlider::KxSlider(unsigned nKind, KxWnd* pKeyDelegate) : m_nKind(nKind), m_model(nullptr), m_pKeyDelegate(pKeyDelegate)
{
}

KxSlider::~KxSlider() = default;

double KxSlider::GetValue() const
{
    return 0;
}

void KxSlider::SetValue(bool /*bToDragValue*/, double /*fValue*/) {}

bool KxSlider::SetRange(double /*fMinimum*/, double /*fMaximum*/)
{
    return false;
}

bool KxSlider::SetRangeAndValue(bool /*bRedraw*/, double /*fMinimum*/, double /*fMaximum*/, double /*fValue*/)
{
    return false;
}

void KxSlider::Step(int /*nCount*/) {}

void KxSlider::StepValue(bool /*bCommit*/, double /*fDelta*/) {}

void KxSlider::SetSkin(const KxString& /*section1*/, const KxString& /*item1*/, const KxString& /*section2*/,
                       const KxString& /*item2*/, const KxString& /*section3*/, const KxString& /*item3*/)
{
}

void KxSlider::SetThumbVisible(bool /*bVisible*/) {}

bool KxSlider::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    return KxControlWnd::OnDraw(pBuffer, rect, pointer);
}

void KxSlider::OnSize(CLayoutHelper* pLayout)
{
    KxCompositeWnd::OnSize(pLayout);
}

void KxSlider::OnMouseOver(const KxPoint& point)
{
    KxControlWnd::OnMouseOver(point);
}

void KxSlider::OnMouseLeave()
{
    KxControlWnd::OnMouseLeave();
}

int64_t KxSlider::OnLButtonDown(const KxPoint& point)
{
    return KxCompositeWnd::OnLButtonDown(point);
}

int64_t KxSlider::OnLButtonUp(const KxPoint& point)
{
    return KxCompositeWnd::OnLButtonUp(point);
}

void KxSlider::OnLDoubleClick(const KxPoint& point)
{
    KxWndEvents::OnLDoubleClick(point);
}

int64_t KxSlider::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    return KxCompositeWnd::OnMouseWheel(nDelta, point);
}

int64_t KxSlider::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    return KxCompositeWnd::OnKeyDown(nKey, nRepeat, nFlags);
}

void KxSlider::OnSetFocus(const KxWndPtr& previous)
{
    KxWndEvents::OnSetFocus(previous);
}

void KxSlider::OnKillFocus(const KxWndPtr& next)
{
    KxWndEvents::OnKillFocus(next);
}

const char* KxSlider::GetClassName()
{
    return KxControlWnd::GetClassName();
}

bool KxSlider::IsKindOf(const char* pClassName)
{
    return KxControlWnd::IsKindOf(pClassName);
}

void KxSlider::OnInitialize()
{
    KxCompositeWnd::OnInitialize();
}

KxSize KxSlider::GetPreferredSize(const KxSizeQuery& query)
{
    return KxLayoutWnd::GetPreferredSize(query);
}

bool KxSlider::GetWantsSpecialKey(uint32_t nKeysym)
{
    return KxWnd::GetWantsSpecialKey(nKeysym);
}

bool KxSlider::Create(const KxWndPtr& parent)
{
    return KxControlWnd::Create(parent);
}

void KxSlider::OnValueChanged(bool /*bNotify*/) {}
