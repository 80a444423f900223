/*
 * Moves, turns, scales and fades an animated position through small actions, each a class with its
 * own rule for a step. Step and PostStep do the work for a span of time, IsDone tells whether the
 * action has finished, and Clone makes an independent action of the same sort. Several actions do
 * not touch the position but change the velocity action, which turns speed into movement. Some
 * clones copy the progress made so far, while others are built from the settings and begin anew.
 */
#pragma once

#include "KxCoreLib/UI/popups/CAnimatedPosition.h"

// What can happen to an animated position. Times are in milliseconds; speeds, rates, drags and decays count per second.

// Moves at a speed; other actions change it.
class CPositionActionVelocity : public IPositionAction
{
public:
    // No two classes here share a kind. CAnimatedPosition finds an action by this number and casts
    // it to the class unchecked, so a new action needs a number that is still free.
    static constexpr int KIND = 0;

    CPositionActionVelocity() : IPositionAction(KIND, NORMAL) {}
    void SetVelocity(float x, float y, float z) { m_velocity = {x, y, z}; }
    void SetRotationVelocity(float x, float y, float z) { m_rotation = {x, y, z}; }
    void SetMaxSpeed(float fSpeed) { m_fMaxSpeed = fSpeed; }   // negative: none

    bool Step(CAnimatedPosition& position, float fMilliseconds) override;
    // Stays even at a standstill, since other actions may set it moving again.
    bool IsDone() override { return false; }
    IPositionAction* Clone() override { return new CPositionActionVelocity(*this); }

    // Public because the other actions work on it: acceleration adds to it, drag shortens it and
    // bounds reverse it.
    KxVector m_velocity;
    KxVector m_rotation;
    float m_fMaxSpeed = -1;
};

// Keeps the position in a box, from whose walls it bounces.
class CPositionActionBounds : public IPositionAction
{
public:
    static constexpr int KIND = 1;

    CPositionActionBounds(KxVector minimum, KxVector maximum, float fBounce)
        : IPositionAction(KIND, ALWAYS), m_minimum(minimum), m_maximum(maximum), m_fBounce(fBounce)
    {
    }
    // The maximum is tested first when the position is held, so no minimum should lie above its
    // maximum.
    bool SetBounds(KxVector minimum, KxVector maximum, float fBounce);

    bool Step(CAnimatedPosition& /*position*/, float /*fMilliseconds*/) override { return true; }
    bool PostStep(CAnimatedPosition& position, float fMilliseconds) override;
    bool IsDone() override { return false; }
    IPositionAction* Clone() override { return new CPositionActionBounds(*this); }

private:
    KxVector m_minimum;
    KxVector m_maximum;
    // The share of the speed kept at a wall: 1 keeps it all, 0 stops the movement on that axis.
    float m_fBounce;
};

// Slows the velocity down.
class CPositionActionDrag : public IPositionAction
{
public:
    static constexpr int KIND = 2;

    CPositionActionDrag(float fDrag, float fRotationDrag)
        : IPositionAction(KIND, ALWAYS), m_fDrag(fDrag), m_fRotationDrag(fRotationDrag)
    {
    }
    void SetFactors(float fDrag, float fRotationDrag);
    // Multiplies the present factors, so calls add up: 0.5 twice leaves a quarter of the drag.
    void ScaleFactors(float fDrag, float fRotationDrag);

    bool Step(CAnimatedPosition& /*position*/, float /*fMilliseconds*/) override { return true; }
    bool PostStep(CAnimatedPosition& position, float fMilliseconds) override;
    bool IsDone() override { return false; }
    IPositionAction* Clone() override { return new CPositionActionDrag(*this); }

private:
    // The part of the velocity lost per second, taken step by step: 1 takes a tenth in 100 ms, 0
    // takes nothing.
    float m_fDrag;
    float m_fRotationDrag;
};

// Pulls the velocity towards a point, less and less.
class CPositionActionAccelerateToPoint : public IPositionAction
{
public:
    // Place and rotation share this kind, unlike in the moves and rubber bands, so a search by
    // kind does not tell them apart.
    static constexpr int KIND = 3;

    CPositionActionAccelerateToPoint(KxVector target, bool bExclusive, bool bRotation, float fAcceleration,
                                     float fDecay)
        : IPositionAction(KIND, bExclusive ? EXCLUSIVE : NORMAL),
          m_target(target),
          m_fAcceleration(fAcceleration),
          m_fDecay(fDecay),
          m_bRotation(bRotation)
    {
    }

    bool Step(CAnimatedPosition& position, float fMilliseconds) override;
    bool PostStep(CAnimatedPosition& position, float fMilliseconds) override;
    bool IsDone() override;
    IPositionAction* Clone() override;   // always an exclusive one

private:
    KxVector m_target;
    // Shrinks with each PostStep when there is decay, and ends the action when it comes near zero.
    float m_fAcceleration;
    float m_fDecay;
    bool m_bRotation;
};

// Arrives at a point in a given time.
class CPositionActionMoveToPoint : public IPositionAction
{
public:
    static constexpr int KIND = 4;
    // A kind of its own lets a search tell a turn from a move.
    static constexpr int ROTATION_KIND = 5;

    CPositionActionMoveToPoint(KxVector target, bool bRotation, bool bExclusive, float fMilliseconds);
    // From a start to the origin at a speed.
    static CPositionActionMoveToPoint* CreateWithSpeed(KxVector start, bool bRotation, bool bExclusive, float fSpeed);

    bool Step(CAnimatedPosition& position, float fMilliseconds) override;
    // Less than a tenth of a millisecond counts as over. Step relies on this test before it
    // divides by the time left.
    bool IsDone() override { return m_fRemaining < 0.1f; }
    IPositionAction* Clone() override { return new CPositionActionMoveToPoint(*this); }

private:
    KxVector m_target;
    float m_fRemaining;
    bool m_bRotation;
};

// Moves at a speed towards one of two poles.
class CPositionActionPoleMovement : public IPositionAction
{
public:
    static constexpr int KIND = 6;

    CPositionActionPoleMovement(KxVector poleA, KxVector poleB, float fSpeed)
        : IPositionAction(KIND, NORMAL), m_poleA(poleA), m_poleB(poleB), m_fSpeed(fSpeed)
    {
    }
    bool SetPole(int nPole);   // below 1: the first

    bool Step(CAnimatedPosition& position, float fMilliseconds) override;
    // Arriving ends nothing, because SetPole may send the position to the other pole at any time.
    bool IsDone() override { return false; }
    // The copy heads for the first pole, whichever one is chosen here.
    IPositionAction* Clone() override { return new CPositionActionPoleMovement(m_poleA, m_poleB, m_fSpeed); }

private:
    KxVector m_poleA;
    KxVector m_poleB;
    float m_fSpeed;
    int m_nPole = 0;
};

// Covers a share of the way that is left with each step, so that it arrives gently.
class CPositionActionRubberBand : public IPositionAction
{
public:
    static constexpr int KIND = 8;
    static constexpr int ROTATION_KIND = 9;

    // The target counts from the reference, which stays the caller's; null for none.
    CPositionActionRubberBand(const CAnimatedPosition* pReference, KxVector target, bool bStopAtTarget, bool bRotation,
                              float fRate, float fTolerance);
    // The tolerance and the stop flag stay as they were constructed.
    void SetTarget(KxVector target, float fRate);   // without a reference from now on

    bool Step(CAnimatedPosition& position, float fMilliseconds) override;
    bool IsDone() override { return m_bDone; }
    IPositionAction* Clone() override;

private:
    const CAnimatedPosition* m_pReference;
    KxVector m_target;
    float m_fRate;
    // Within this distance Step jumps to the goal. Zero or less turns that off, and the band then
    // never becomes done.
    float m_fTolerance;
    bool m_bStopAtTarget;
    bool m_bDone = false;
    bool m_bRotation;
};

// Brings the scale to a target by a share of the remaining difference at each step, and is done
// when a step finds it within 0.001.
class CPositionActionRubberBandScale : public IPositionAction
{
public:
    static constexpr int KIND = 10;

    CPositionActionRubberBandScale(float fTarget, float fRate)
        : IPositionAction(KIND, NORMAL), m_fTarget(fTarget), m_fRate(fRate)
    {
    }

    bool Step(CAnimatedPosition& position, float fMilliseconds) override;
    bool IsDone() override { return m_bDone; }
    IPositionAction* Clone() override { return new CPositionActionRubberBandScale(m_fTarget, m_fRate); }

    // Public so that a new target can be given to a running band without replacing it.
    float m_fTarget;
    float m_fRate;

private:
    bool m_bDone = false;
};

// Does for the opacity what the band above does for the scale, by the same StepNumber.
class CPositionActionRubberBandAlpha : public IPositionAction
{
public:
    static constexpr int KIND = 11;

    CPositionActionRubberBandAlpha(float fTarget, float fRate)
        : IPositionAction(KIND, NORMAL), m_fTarget(fTarget), m_fRate(fRate)
    {
    }

    bool Step(CAnimatedPosition& position, float fMilliseconds) override;
    bool IsDone() override { return m_bDone; }
    // Built from target and rate alone, so the copy is not done even if this one is.
    IPositionAction* Clone() override { return new CPositionActionRubberBandAlpha(m_fTarget, m_fRate); }

    float m_fTarget;
    float m_fRate;

private:
    bool m_bDone = false;
};

// Moves along a curve that begins and ends gently.
class CPositionActionSmoothMove : public IPositionAction
{
public:
    static constexpr int KIND = 12;

    CPositionActionSmoothMove(KxVector start, KxVector end, float fDuration)
        : IPositionAction(KIND, NORMAL), m_start(start), m_end(end), m_fDuration(fDuration)
    {
    }
    // Does nothing when the end is the same as before; the new start and duration are then ignored
    // too.
    void SetTarget(KxVector start, KxVector end, float fDuration);

    bool Step(CAnimatedPosition& position, float fMilliseconds) override;
    bool IsDone() override { return m_bDone; }
    IPositionAction* Clone() override;

private:
    // A duration of 1 or less is not divided by; the move is then over after a millisecond. The
    // result may pass 1, which Step takes as the end.
    float GetProgress() const { return m_fDuration > 1 ? m_fElapsed / m_fDuration : m_fElapsed; }

    KxVector m_start;
    KxVector m_end;
    float m_fDuration;
    float m_fElapsed = 0;
    bool m_bEaseIn = true;   // not after a change of the target half way
    bool m_bDone = false;
};

// Changes one number between two values at an even speed, there or back.
class CPositionActionRamp : public IPositionAction
{
public:
    // The next step goes the other way from the value reached so far, and GetEnd names the
    // opposite end.
    void SetDirection(bool bForward) { m_bForward = bForward; }
    // A value outside the new range is brought to its nearest limit when StepValue next changes
    // it.
    void SetRange(float fFrom, float fTo);
    bool IsForward() const { return m_bForward; }
    float GetEnd() const { return m_bForward ? m_fTo : m_fFrom; }
    bool IsDone() override { return m_bDone; }

protected:
    // Protected because the ramp does not know which number it changes; a derived class supplies
    // the kind and passes its number to StepValue.
    CPositionActionRamp(int nKind, bool bForward, bool bStopAtEnd, float fFrom, float fTo, float fDuration)
        : IPositionAction(nKind, NORMAL),
          m_fFrom(fFrom),
          m_fTo(fTo),
          m_fDuration(fDuration),
          m_bForward(bForward),
          m_bStopAtEnd(bStopAtEnd)
    {
    }
    void StepValue(float& fValue, float fMilliseconds);

    float m_fFrom;
    float m_fTo;
    // The time for the whole range, not for the way left: starting half way, a ramp of 400 ms
    // arrives after 200.
    float m_fDuration;
    bool m_bForward;
    // Without it the ramp stays at its end, never done, and can be sent back by SetDirection.
    bool m_bStopAtEnd;
    bool m_bDone = false;
};

// Applies the ramp to the scale.
class CPositionActionZoomer : public CPositionActionRamp
{
public:
    static constexpr int KIND = 13;

    CPositionActionZoomer(bool bForward, bool bStopAtEnd, float fFrom, float fTo, float fDuration)
        : CPositionActionRamp(KIND, bForward, bStopAtEnd, fFrom, fTo, fDuration)
    {
    }

    bool Step(CAnimatedPosition& position, float fMilliseconds) override;
    IPositionAction* Clone() override
    {
        // Takes the present direction and range but not m_bDone, so the copy can run again.
        return new CPositionActionZoomer(m_bForward, m_bStopAtEnd, m_fFrom, m_fTo, m_fDuration);
    }
};

// Applies the ramp to the opacity and finishes on the exact end value.
class CPositionActionFader : public CPositionActionRamp
{
public:
    static constexpr int KIND = 14;

    CPositionActionFader(bool bForward, bool bStopAtEnd, float fFrom, float fTo, float fDuration)
        : CPositionActionRamp(KIND, bForward, bStopAtEnd, fFrom, fTo, fDuration)
    {
    }

    bool Step(CAnimatedPosition& position, float fMilliseconds) override;
    IPositionAction* Clone() override
    {
        return new CPositionActionFader(m_bForward, m_bStopAtEnd, m_fFrom, m_fTo, m_fDuration);
    }
};

// Swings between two values for ever.
class CPositionActionPulse : public IPositionAction
{
public:
    static constexpr int KIND = 15;
    static constexpr int ALPHA = 0;   // the one property that can pulse

    // The middle comes before the start in the parameters, though the swing sets out from the
    // start and reaches the middle after half a period.
    CPositionActionPulse(int nProperty, float fPeriod, float fMiddle, float fStart)
        : IPositionAction(KIND, NORMAL),
          m_nProperty(nProperty),
          m_fPeriod(fPeriod),
          m_fMiddle(fMiddle),
          m_fStart(fStart)
    {
    }

    bool Step(CAnimatedPosition& position, float fMilliseconds) override;
    bool IsDone() override { return false; }
    // The copy starts a period of its own, as the elapsed time is not passed on.
    IPositionAction* Clone() override { return new CPositionActionPulse(m_nProperty, m_fPeriod, m_fMiddle, m_fStart); }

private:
    // With a value other than ALPHA, Step only counts the time.
    int m_nProperty;
    float m_fPeriod;
    float m_fElapsed = 0;
    float m_fMiddle;
    float m_fStart;
};

// Turns fast in any direction, then slower.
class CPositionActionRotator : public IPositionAction
{
public:
    static constexpr int KIND = 17;

    CPositionActionRotator() : IPositionAction(KIND, NORMAL) {}
    // Makes the next step draw new speeds for the three axes instead of slowing the old ones
    // further.
    void Restart() { m_bFirstStep = true; }

    bool Step(CAnimatedPosition& position, float fMilliseconds) override;
    bool IsDone() override { return false; }
    // The copy draws its own speeds at its first step.
    IPositionAction* Clone() override { return new CPositionActionRotator; }

private:
    bool m_bFirstStep = true;
};
