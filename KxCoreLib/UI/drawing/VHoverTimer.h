#pragma once

#include "interfaces/KxGeometry.h"

// Reports that a point has rested in a rectangle for a while, and then again at an interval. Times are in the unit of
// the steps that Update gets.
class VHoverTimer
{
public:
    void Set(const KxRect& rect, float fDelay, float fInterval);
    // bForcedOut counts the point as outside.
    bool Update(KxPoint point, bool bForcedOut, float fElapsed);

    bool IsInside() const { return m_bInside; }
    float GetInsideTime() const { return m_bInside ? m_fNow - m_fEntered : 0; }
    float GetInsideProgress(float fDuration) const;

private:
    KxRect m_rect{};
    float m_fDelay = 0;
    float m_fInterval = -1;   // no repeat
    float m_fNow = 0;
    bool m_bInside = false;
    float m_fEntered = 0;
    float m_fLastEvent = 0;
    int m_nEvents = 0;   // since the point entered
};
