#include "KxCoreLib/UI/controls/KxSliderModel.h"

KxSliderModel::KxSliderModel(IKxSkinService* pSkin) : m_pSkin(pSkin) {}

void KxSliderModel::SetSkin(const KxString& /*section1*/, const KxString& /*item1*/, const KxString& /*section2*/,
                            const KxString& /*item2*/, const KxString& /*section3*/, const KxString& /*item3*/)
{
}

void KxSliderModel::SetRect(const KxRect& /*rect*/) {}

void KxSliderModel::SetLimits(double /*fStart*/, double /*fEnd*/) {}

bool KxSliderModel::SetRange(double /*fMinimum*/, double /*fMaximum*/)
{
    return false;
}

double KxSliderModel::GetRangeSize() const
{
    return 0;
}

double KxSliderModel::GetValue(bool /*bDrag*/, double /*fExponent*/) const
{
    return 0;
}

bool KxSliderModel::SetValue(bool /*bDrag*/, double /*fValue*/, double /*fExponent*/)
{
    return false;
}

bool KxSliderModel::OffsetValue(bool /*bDrag*/, double /*fDelta*/)
{
    return false;
}

double KxSliderModel::GetFraction(bool /*bDrag*/) const
{
    return 0;
}

double KxSliderModel::FractionOf(double /*fValue*/) const
{
    return 0;
}

void KxSliderModel::SetFraction(bool /*bDrag*/, double /*fFraction*/) {}

int KxSliderModel::ValueToPixel(int /*nFirst*/, int /*nLast*/, double /*fValue*/, double /*fMinimum*/,
                                double /*fMaximum*/)
{
    return 0;
}

double KxSliderModel::PixelToValue(int /*nPixel*/, int /*nFirst*/, int /*nLast*/, double /*fMinimum*/,
                                   double /*fMaximum*/)
{
    return 0;
}

void KxSliderModel::SetDragging(bool /*bDragging*/, bool /*bStartAtValue*/) {}

bool KxSliderModel::EndDrag(bool /*bCommit*/)
{
    return false;
}

bool KxSliderModel::SetValueFromPoint(KxPoint /*point*/, bool /*bDrag*/)
{
    return false;
}

bool KxSliderModel::OnButtonDown(KxPoint /*point*/)
{
    return false;
}

bool KxSliderModel::OnButtonUp(KxPoint /*point*/)
{
    return false;
}

void KxSliderModel::UpdateHoverState(bool /*bDisabled*/, bool /*bAllowHot*/, KxPoint /*point*/, bool /*bFocused*/) {}

bool KxSliderModel::HitTestThumb(const KxRect& /*thumb*/, KxPoint /*point*/, int /*nState*/)
{
    return false;
}

int KxSliderModel::GetSkinHeight() const
{
    return 0;
}

KxSize KxSliderModel::GetThumbSize() const
{
    return {};
}

KxSliderModel::CLayoutRects KxSliderModel::GetLayoutRects() const
{
    return {};
}

bool KxSliderModel::Draw(IKxImage* /*pTarget*/, KxPoint /*origin*/, int /*nAlpha*/, const KxString* /*pRanges*/,
                         int /*nColor*/)
{
    return false;
}

IKxSkinElement* KxSliderModel::GetPart(const KxString& /*section*/, const KxString& /*item*/) const
{
    return nullptr;
}
