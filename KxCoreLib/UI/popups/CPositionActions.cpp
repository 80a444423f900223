#include "KxCoreLib/UI/popups/CAnimatedPosition.h"

CPositionActionVelocity* CAnimatedPosition::GetVelocityAction(bool /*bCreate*/)
{
    return nullptr;
}

void CAnimatedPosition::AddRubberBand(bool /*bStopAtTarget*/, bool /*bRotation*/, float /*x*/, float /*y*/, float /*z*/,
                                      float /*fRate*/, float /*fTolerance*/)
{
}

void CAnimatedPosition::ScaleTo(float /*fTarget*/, float /*fRate*/) {}

void CAnimatedPosition::AlphaTo(float /*fTarget*/, float /*fRate*/) {}

void CAnimatedPosition::MoveTo(float /*x*/, float /*y*/, float /*z*/) {}

void CAnimatedPosition::FadeTo(float /*fTarget*/, float /*fMilliseconds*/) {}

bool CAnimatedPosition::GetZoomDirection() const
{
    return false;
}

void CAnimatedPosition::SetZoomDirection(bool /*bForward*/) {}
