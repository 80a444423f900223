#include "KxCoreLib/UI/drawing/VHoverTimer.h"

void VHoverTimer::Set(const KxRect& rect, float fDelay, float fInterval)
{
    m_rect = rect;
    m_fDelay = fDelay;
    m_fInterval = fInterval;
}

bool VHoverTimer::Update(KxPoint /*point*/, bool /*bForcedOut*/, float /*fElapsed*/)
{
    return false;
}

float VHoverTimer::GetInsideProgress(float /*fDuration*/) const
{
    return 0;
}
