#include "KxCoreLib/UI/drawing/VHoverTimer.h"

#include <algorithm>

void VHoverTimer::Set(const KxRect& rect, float fDelay, float fInterval)
{
    m_rect = rect;
    m_fDelay = fDelay;
    m_fInterval = fInterval;
}

bool VHoverTimer::Update(KxPoint point, bool bForcedOut, float fElapsed)
{
    const float fNow = m_fNow;
    m_fNow += fElapsed;
    if (bForcedOut || !m_rect.Contains(point))
    {
        const bool bReported = m_bInside && m_nEvents > 0;
        m_bInside = false;
        m_nEvents = 0;
        return bReported;   // leaving ends what the events began
    }

    if (!m_bInside)
    {
        m_bInside = true;
        m_fEntered = fNow;
    }
    const bool bDue =
        m_nEvents == 0 ? m_fEntered + m_fDelay < fNow : m_fInterval > 0 && m_fLastEvent + m_fInterval < fNow;
    if (bDue)
    {
        m_nEvents++;
        m_fLastEvent = fNow;
    }
    return bDue;
}

float VHoverTimer::GetInsideProgress(float fDuration) const
{
    return std::clamp(GetInsideTime() / std::max(fDuration, 1.0F), 0.0F, 1.0F);
}
