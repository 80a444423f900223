/*
 * Carries out the actions that change a position's place, rotation, scale and opacity over time.
 * Step and PostStep get the elapsed milliseconds and change the position directly or through its
 * velocity action, which acceleration, drag, bounds and the rotator share. The CAnimatedPosition
 * methods at the end find an action by its kind and read, retarget, replace or remove it, or
 * insert a new one. They hold the position's lock meanwhile, except GetVelocityAction, which the
 * steps themselves call.
 */
#include "KxCoreLib/UI/popups/CPositionActions.h"

#include "KxCoreLib/system/KxCriticalSection.h"
#include "KxCoreLib/system/KxNumeric.h"

#include <algorithm>
#include <cmath>

static constexpr int AT_END = 0x7fffffff;
static constexpr float NEAR = 0.0001f;
static constexpr float NEAR_NUMBER = 0.001f;   // of scales and opacities

static KxVector operator+(const KxVector& a, const KxVector& b)
{
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}

static KxVector operator-(const KxVector& a, const KxVector& b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}

static KxVector operator*(const KxVector& v, float f)
{
    return {v.x * f, v.y * f, v.z * f};
}

static float GetLength(const KxVector& v)
{
    return std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z);
}

// Compares axis by axis, so it needs no square root; a difference of more than 0.0001 on one axis
// is enough to fail.
static bool IsNear(const KxVector& a, const KxVector& b)
{
    return std::fabs(a.x - b.x) <= NEAR && std::fabs(a.y - b.y) <= NEAR && std::fabs(a.z - b.z) <= NEAR;
}

// Lets one piece of code serve place and rotation. Writing through the reference changes the
// position itself.
static KxVector& GetVector(CAnimatedPosition& position, bool bRotation)
{
    return bRotation ? position.m_vRotation : position.m_vPosition;
}

// Velocity, bounds and drag

bool CPositionActionVelocity::Step(CAnimatedPosition& position, float fMilliseconds)
{
    const float fSpeed = GetLength(m_velocity);
    // The cap shortens the stored velocity, not just this step, and keeps its direction: a speed
    // of 10 with a maximum of 4 scales each axis by 0.4. The division is sound because fSpeed is
    // above a maximum of at least 0. Rotation has no cap.
    if (m_fMaxSpeed >= 0 && fSpeed > m_fMaxSpeed)
        m_velocity = m_velocity * (m_fMaxSpeed / fSpeed);
    position.m_vPosition = position.m_vPosition + m_velocity * (fMilliseconds / 1000);
    position.m_vRotation = position.m_vRotation + m_rotation * (fMilliseconds / 1000);
    return true;
}

bool CPositionActionBounds::SetBounds(KxVector minimum, KxVector maximum, float fBounce)
{
    m_minimum = minimum;
    m_maximum = maximum;
    m_fBounce = fBounce;
    return true;
}

bool CPositionActionBounds::PostStep(CAnimatedPosition& position, float /*fMilliseconds*/)
{
    // Asks without creating, so a position that has no velocity is merely held inside the box and
    // pVelocity is null.
    CPositionActionVelocity* pVelocity = position.GetVelocityAction(false);
    for (float KxVector::*pAxis : {&KxVector::x, &KxVector::y, &KxVector::z})
    {
        float& fPosition = position.m_vPosition.*pAxis;
        const bool bAbove = fPosition > m_maximum.*pAxis;
        if (!bAbove && fPosition >= m_minimum.*pAxis)
            continue;
        // The position goes back onto the wall and an outward speed is reversed. With a maximum of
        // 10 and a bounce of 0.5, a position of 12 moving at 4 ends at 10 moving at -2. Other axes
        // keep their speed.
        fPosition = bAbove ? m_maximum.*pAxis : m_minimum.*pAxis;
        // What moves back inside already is left alone.
        if (float* pSpeed = pVelocity ? &(pVelocity->m_velocity.*pAxis) : nullptr;
            pSpeed && (bAbove ? *pSpeed > 0 : *pSpeed < 0))
            *pSpeed *= -m_fBounce;
    }
    return true;
}

void CPositionActionDrag::SetFactors(float fDrag, float fRotationDrag)
{
    m_fDrag = fDrag;
    m_fRotationDrag = fRotationDrag;
}

void CPositionActionDrag::ScaleFactors(float fDrag, float fRotationDrag)
{
    m_fDrag *= fDrag;
    m_fRotationDrag *= fRotationDrag;
}

bool CPositionActionDrag::PostStep(CAnimatedPosition& position, float fMilliseconds)
{
    CPositionActionVelocity* pVelocity = position.GetVelocityAction(true);
    // Takes off a part in proportion to the time: a drag of 2 over 100 ms leaves 0.8 of the
    // velocity. GetVelocityAction has created the action if there was none, so the pointer needs
    // no test.
    pVelocity->m_velocity = pVelocity->m_velocity * (1 - fMilliseconds * m_fDrag / 1000);
    pVelocity->m_rotation = pVelocity->m_rotation * (1 - fMilliseconds * m_fRotationDrag / 1000);
    return true;
}

// Ways to a point

bool CPositionActionAccelerateToPoint::Step(CAnimatedPosition& position, float fMilliseconds)
{
    KxVector change = m_target - GetVector(position, m_bRotation);
    // Gives the change a length that depends on time and acceleration, not on the distance: 100 ms
    // at 20 add 2 towards the target from near or far. At the target itself the tiny difference is
    // used as it is, which avoids dividing by zero.
    if (const float fDistance = GetLength(change); fDistance > NEAR)
        change = change * (fMilliseconds * m_fAcceleration / 1000 / fDistance);
    CPositionActionVelocity* pVelocity = position.GetVelocityAction(true);
    KxVector& velocity = m_bRotation ? pVelocity->m_rotation : pVelocity->m_velocity;
    velocity = velocity + change;
    return true;
}

bool CPositionActionAccelerateToPoint::PostStep(CAnimatedPosition& /*position*/, float fMilliseconds)
{
    m_fAcceleration *= 1 - fMilliseconds * m_fDecay / 1000;
    return true;
}

bool CPositionActionAccelerateToPoint::IsDone()
{
    // Ends when the pull has died away, not when the target is reached. Without decay PostStep
    // leaves the acceleration as it is, so a pull goes on.
    return std::fabs(m_fAcceleration) <= NEAR;
}

IPositionAction* CPositionActionAccelerateToPoint::Clone()
{
    // Passes on the acceleration as it is now, already reduced by decay, not the one this action
    // began with.
    return new CPositionActionAccelerateToPoint(m_target, true, m_bRotation, m_fAcceleration, m_fDecay);
}

CPositionActionMoveToPoint::CPositionActionMoveToPoint(KxVector target, bool bRotation, bool bExclusive,
                                                       float fMilliseconds)
    : IPositionAction(bRotation ? ROTATION_KIND : KIND, bExclusive ? EXCLUSIVE : NORMAL),
      m_target(target),
      m_fRemaining(fMilliseconds),
      m_bRotation(bRotation)
{
}

CPositionActionMoveToPoint* CPositionActionMoveToPoint::CreateWithSpeed(KxVector start, bool bRotation, bool bExclusive,
                                                                        float fSpeed)
{
    // The target is the origin, so the length of the start vector is the whole way.
    return new CPositionActionMoveToPoint({}, bRotation, bExclusive, fSpeed > 0 ? GetLength(start) / fSpeed : 0);
}

bool CPositionActionMoveToPoint::Step(CAnimatedPosition& position, float fMilliseconds)
{
    // Also keeps the division below away from a remaining time of zero.
    if (IsDone())
        return true;
    KxVector& current = GetVector(position, m_bRotation);
    // A share of the time left, taken of the way left, makes an even speed. From 0 to 100 in 100
    // ms, a step of 25 ms covers 25/100 of 100, the next 25/75 of 75, so both move by 25. The last
    // step lands on the target even if something else moved the position meanwhile.
    const float fShare = fMilliseconds / m_fRemaining;
    current = fShare >= 1 ? m_target : current + (m_target - current) * fShare;
    m_fRemaining -= fMilliseconds;
    return true;
}

bool CPositionActionPoleMovement::SetPole(int nPole)
{
    m_nPole = nPole;
    return true;
}

bool CPositionActionPoleMovement::Step(CAnimatedPosition& position, float fMilliseconds)
{
    const KxVector pole = m_nPole < 1 ? m_poleA : m_poleB;
    const KxVector way = pole - position.m_vPosition;
    const float fDistance = GetLength(way);
    // There is no direction to go in at the pole, and dividing by the distance would fail.
    if (fDistance <= NEAR)
        return true;
    // A speed of 200 over 50 ms makes a step of 10. A pole only 4 away is then taken exactly
    // instead of being passed.
    const float fStep = fMilliseconds * m_fSpeed / 1000;
    position.m_vPosition = fStep >= fDistance ? pole : position.m_vPosition + way * (fStep / fDistance);
    return true;
}

// Rubber bands

CPositionActionRubberBand::CPositionActionRubberBand(const CAnimatedPosition* pReference, KxVector target,
                                                     bool bStopAtTarget, bool bRotation, float fRate, float fTolerance)
    : IPositionAction(bRotation ? ROTATION_KIND : KIND, NORMAL),
      m_pReference(pReference),
      m_target(target),
      m_fRate(fRate),
      m_fTolerance(fTolerance),
      m_bStopAtTarget(bStopAtTarget),
      m_bRotation(bRotation)
{
}

void CPositionActionRubberBand::SetTarget(KxVector target, float fRate)
{
    m_pReference = nullptr;
    m_target = target;
    m_fRate = fRate;
}

bool CPositionActionRubberBand::Step(CAnimatedPosition& position, float fMilliseconds)
{
    KxVector& current = GetVector(position, m_bRotation);
    // Worked out at each step, so the band follows a reference that moves. The reference must
    // therefore live as long as the band uses it.
    const KxVector goal = m_pReference ? m_target + m_pReference->m_vPosition : m_target;
    const KxVector way = goal - current;
    // A rate of 5 over 20 ms gives a share of 0.1: from 100 away the band moves 10, then 9 and so
    // on. Above 1 it would overshoot, so the goal is taken instead.
    const float fShare = fMilliseconds * m_fRate / 1000;
    // Only a positive tolerance lets the band snap to its goal, and only here can it become done.
    // Without the stop flag it snaps but stays, ready to follow the goal.
    if (m_fTolerance > 0 && GetLength(way) <= m_fTolerance)
    {
        m_bDone = m_bDone || m_bStopAtTarget;
        current = goal;
    }
    else
        current = fShare > 1 ? goal : current + way * fShare;
    return true;
}

IPositionAction* CPositionActionRubberBand::Clone()
{
    return new CPositionActionRubberBand(m_pReference, m_target, m_bStopAtTarget, m_bRotation, m_fRate, m_fTolerance);
}

// True at the target.
static bool StepNumber(float& fValue, float fTarget, float fRate, float fMilliseconds)
{
    const float fWay = fTarget - fValue;
    const bool bThere = std::fabs(fWay) <= NEAR_NUMBER;
    // The cap of 1 prevents overshooting after a long step. At a rate of 10, 50 ms take a value
    // from 0 to 0.5 on its way to 1. The result tells where the value was before the step, so a
    // landing by a full share is reported by the next step.
    fValue = bThere ? fTarget : fValue + fWay * std::min(fMilliseconds * fRate / 1000, 1.0f);
    return bThere;
}

bool CPositionActionRubberBandScale::Step(CAnimatedPosition& position, float fMilliseconds)
{
    // Set afresh rather than kept, so a step after a change of target can make it false again.
    m_bDone = StepNumber(position.m_fScale, m_fTarget, m_fRate, fMilliseconds);
    return true;
}

bool CPositionActionRubberBandAlpha::Step(CAnimatedPosition& position, float fMilliseconds)
{
    m_bDone = StepNumber(position.m_fAlpha, m_fTarget, m_fRate, fMilliseconds);
    return true;
}

// The smooth move

// Between the values of a table, which fProgress runs through from 0 to 1.
template <size_t nCount>
static float GetCurveValue(const float (&curve)[nCount], float fProgress)
{
    // Spreads the progress over the gaps between entries. With 8 entries a progress of 0.5 gives
    // 3.5, half way between entries 3 and 4. Clamping is needed because the progress can pass 1.
    const double x = std::clamp(double(fProgress), 0.0, 1.0) * (nCount - 1);
    // At a progress of 1 the index would be the last entry and n + 1 would lie outside the table;
    // stopping one earlier gives the last entry by a fraction of 1.
    const size_t n = std::min(size_t(x), nCount - 2);
    return float(curve[n] + (curve[n + 1] - curve[n]) * (x - double(n)));
}

bool CPositionActionSmoothMove::Step(CAnimatedPosition& position, float fMilliseconds)
{
    // Both tables hold shares of the way at even intervals of time. The first has covered only
    // 0.05 after one of its nine intervals; the second sets off with 0.37 in one of seven, so a
    // move under way does not seem to halt.
    static constexpr float EASE_IN[] = {0, 0.05f, 0.15f, 0.35f, 0.69f, 0.85f, 0.93f, 0.97f, 0.99f, 1};
    static constexpr float AT_ONCE[] = {0, 0.37f, 0.69f, 0.85f, 0.93f, 0.97f, 0.99f, 1};
    m_fElapsed += fMilliseconds;
    const float fProgress = GetProgress();
    m_bDone = fProgress >= 1;
    const float fShare = m_bEaseIn ? GetCurveValue(EASE_IN, fProgress) : GetCurveValue(AT_ONCE, fProgress);
    position.m_vPosition = m_bDone ? m_end : m_start + (m_end - m_start) * fShare;
    return true;
}

void CPositionActionSmoothMove::SetTarget(KxVector start, KxVector end, float fDuration)
{
    // A repeated call with the same end must not restart the curve, or the position would keep
    // easing in.
    if (IsNear(end, m_end))
        return;
    // Read before the times below are overwritten. A move that has hardly begun or is nearly over
    // may ease in again: 20 of 500 ms is 0.04 and eases in, 250 of 500 is 0.5 and does not.
    const float fProgress = GetProgress();
    m_bEaseIn = fProgress < 0.1f || fProgress > 0.9f;
    m_start = start;
    m_end = end;
    m_fDuration = fDuration;
    m_fElapsed = 0;
    m_bDone = false;
}

IPositionAction* CPositionActionSmoothMove::Clone()
{
    // The copy keeps the elapsed time and so goes on from the same point of the curve.
    auto* pClone = new CPositionActionSmoothMove(*this);
    pClone->m_bDone = false;
    return pClone;
}

// Ramps, pulse and rotation

void CPositionActionRamp::SetRange(float fFrom, float fTo)
{
    m_fFrom = fFrom;
    m_fTo = fTo;
}

void CPositionActionRamp::StepValue(float& fValue, float fMilliseconds)
{
    // The step carries the sign of the range: from 1 to 0 in 200 ms, 50 ms give -0.25, which going
    // back subtracts and so raises the value. Without a duration one step covers the whole range.
    const float fStep = m_fDuration > 0 ? (m_fTo - m_fFrom) / m_fDuration * fMilliseconds : m_fTo - m_fFrom;
    if (std::fabs(fStep) <= 1e-5f)
        return;
    // A range may run downwards, but std::clamp needs its lower limit first, hence the min and
    // max.
    fValue =
        std::clamp(m_bForward ? fValue + fStep : fValue - fStep, std::min(m_fFrom, m_fTo), std::max(m_fFrom, m_fTo));
    m_bDone = m_bStopAtEnd && std::fabs(fValue - GetEnd()) <= NEAR_NUMBER;
}

bool CPositionActionZoomer::Step(CAnimatedPosition& position, float fMilliseconds)
{
    StepValue(position.m_fScale, fMilliseconds);
    return true;
}

bool CPositionActionFader::Step(CAnimatedPosition& position, float fMilliseconds)
{
    StepValue(position.m_fAlpha, fMilliseconds);
    // The ramp is done within 0.001 of its end, but FadeTo compares opacities exactly, so the end
    // value itself is stored.
    if (m_bDone)
        position.m_fAlpha = GetEnd();
    return true;
}

bool CPositionActionPulse::Step(CAnimatedPosition& position, float fMilliseconds)
{
    m_fElapsed += fMilliseconds;
    const float fPeriods = m_fPeriod > 0 ? m_fElapsed / m_fPeriod : 0;
    const float fPhase = fPeriods - std::floor(fPeriods);
    // Rises from 0 to 1 in the first half of a period and falls back in the second. At a phase of
    // 0.25 the share is 0.5, so a start of 1 and a middle of 0.2 give an opacity of 0.6. Without a
    // period the phase stays 0 and the opacity at the start value.
    const float fShare = fPhase < 0.5f ? 2 * fPhase : 1 - 2 * (fPhase - 0.5f);
    if (m_nProperty == ALPHA)
        position.m_fAlpha = m_fStart - (m_fStart - m_fMiddle) * fShare;
    return true;
}

bool CPositionActionRotator::Step(CAnimatedPosition& position, float fMilliseconds)
{
    // Sets only the rotation velocity; the velocity action does the turning, and is created here
    // if need be.
    KxVector& rotation = position.GetVelocityAction(true)->m_rotation;
    if (std::exchange(m_bFirstStep, false))
        rotation = {GetRandomFloat(4, 8), GetRandomFloat(4, 8), GetRandomFloat(4, 8)};
    // Each axis loses a part in proportion to the time, 5 percent in 50 ms, but is never left
    // below 0.05, so the turning does not die out.
    for (float KxVector::*pAxis : {&KxVector::x, &KxVector::y, &KxVector::z})
        rotation.*pAxis = std::max(rotation.*pAxis * (1 - fMilliseconds / 1000), 0.05f);
    return true;
}

// How a position gets particular actions. One that is there takes a new target.

CPositionActionVelocity* CAnimatedPosition::GetVelocityAction(bool bCreate)
{
    // The cast relies on the kind belonging to this class alone. With bCreate false the caller
    // must expect null.
    auto* pAction = static_cast<CPositionActionVelocity*>(FindAction(CPositionActionVelocity::KIND));
    if (pAction || !bCreate)
        return pAction;
    pAction = new CPositionActionVelocity;
    InsertAction(pAction, AT_END);
    return pAction;
}

void CAnimatedPosition::AddRubberBand(bool bStopAtTarget, bool bRotation, float x, float y, float z, float fRate,
                                      float fTolerance)
{
    const KxCriticalSectionLock lock(m_pLock);
    const int nKind = bRotation ? CPositionActionRubberBand::ROTATION_KIND : CPositionActionRubberBand::KIND;
    const KxVector target{x, y, z};
    // Already there: a band still running would only pull towards its old target, so it is
    // removed.
    if (IsNear(target, GetVector(*this, bRotation)))
        RemoveActions(nKind);
    else if (IPositionAction* pAction = FindAction(nKind))
        static_cast<CPositionActionRubberBand*>(pAction)->SetTarget(target, fRate);
    else
        InsertAction(new CPositionActionRubberBand(nullptr, target, bStopAtTarget, bRotation, fRate, fTolerance),
                     AT_END);
}

// Shared by scale and opacity. ACTION needs a KIND, public m_fTarget and m_fRate, and a
// constructor that takes both.
template <class ACTION>
static void AddNumberBand(CAnimatedPosition& position, float fCurrent, float fTarget, float fRate)
{
    const KxCriticalSectionLock lock(position.m_pLock);
    if (fCurrent == fTarget)
        position.RemoveActions(ACTION::KIND);
    else if (auto* pAction = static_cast<ACTION*>(position.FindAction(ACTION::KIND)))
    {
        pAction->m_fTarget = fTarget;
        pAction->m_fRate = fRate;
    }
    else
        position.InsertAction(new ACTION(fTarget, fRate), AT_END);
}

void CAnimatedPosition::ScaleTo(float fTarget, float fRate)
{
    AddNumberBand<CPositionActionRubberBandScale>(*this, m_fScale, fTarget, fRate);
}

void CAnimatedPosition::AlphaTo(float fTarget, float fRate)
{
    AddNumberBand<CPositionActionRubberBandAlpha>(*this, m_fAlpha, fTarget, fRate);
}

void CAnimatedPosition::MoveTo(float x, float y, float z)
{
    static constexpr float DURATION = 500;
    const KxCriticalSectionLock lock(m_pLock);
    const KxVector target{x, y, z};
    // A move that is running is sent on from the present place, so a new target causes no jump.
    if (IsNear(target, m_vPosition))
        RemoveActions(CPositionActionSmoothMove::KIND);
    else if (IPositionAction* pAction = FindAction(CPositionActionSmoothMove::KIND))
        static_cast<CPositionActionSmoothMove*>(pAction)->SetTarget(m_vPosition, target, DURATION);
    else
        InsertAction(new CPositionActionSmoothMove(m_vPosition, target, DURATION), AT_END);
}

void CAnimatedPosition::FadeTo(float fTarget, float fMilliseconds)
{
    const KxCriticalSectionLock lock(m_pLock);
    auto* pFader = static_cast<CPositionActionFader*>(FindAction(CPositionActionFader::KIND));
    if (m_fAlpha == fTarget)
        RemoveActions(CPositionActionFader::KIND);
    else if (!pFader || pFader->GetEnd() != fTarget)
        ReplaceAction(new CPositionActionFader(true, true, m_fAlpha, fTarget, fMilliseconds), AT_END);
}

bool CAnimatedPosition::GetZoomDirection() const
{
    const KxCriticalSectionLock lock(m_pLock);
    const auto* pZoomer = static_cast<const CPositionActionZoomer*>(FindAction(CPositionActionZoomer::KIND));
    // False means either that the zoomer runs backwards or that there is none.
    return pZoomer && pZoomer->IsForward();
}

void CAnimatedPosition::SetZoomDirection(bool bForward)
{
    const KxCriticalSectionLock lock(m_pLock);
    if (IPositionAction* pZoomer = FindAction(CPositionActionZoomer::KIND))
        static_cast<CPositionActionZoomer*>(pZoomer)->SetDirection(bForward);
}
