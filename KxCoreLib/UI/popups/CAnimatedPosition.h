#pragma once

#include "KxCoreLib/UI/popups/IPositionAction.h"
#include "KxCoreLib/text/KxOwnedPtr.h"

class CPositionActionVelocity;
class KxCriticalSection;

// Three coordinates of an animation.
struct KxVector
{
    float x = 0;
    float y = 0;
    float z = 0;

    bool operator==(const KxVector& other) const = default;
};

// A position, a rotation, a scale and an opacity that actions change over time. The owner calls Step from a timer of
// its own. With a lock, which stays the caller's, several threads may share it.
class CAnimatedPosition
{
public:
    explicit CAnimatedPosition(KxCriticalSection* pLock = nullptr);
    CAnimatedPosition(const CAnimatedPosition& other);   // shares the lock, clones the actions
    CAnimatedPosition& operator=(const CAnimatedPosition& other);
    ~CAnimatedPosition();
    bool CopyFrom(const CAnimatedPosition& other);

    void SetPosition(float x, float y, float z) { m_vPosition = {x, y, z}; }
    void SetRotation(float x, float y, float z) { m_vRotation = {x, y, z}; }
    void SetScale(float fScale) { m_fScale = fScale; }
    void SetAlpha(float fAlpha) { m_fAlpha = fAlpha; }

    IPositionAction* FindAction(int nKind) const;
    int RemoveActions(int nKind);
    bool InsertAction(IPositionAction* pAction, int nIndex);   // takes the action
    void ReplaceAction(IPositionAction* pAction, int nIndex);
    bool RemoveAllActions();
    void Reset();
    bool Step(float fMilliseconds);
    bool IsAnimating() const { return !m_aryActions.IsEmpty(); }

    // Particular actions (CPositionActions.cpp)
    CPositionActionVelocity* GetVelocityAction(bool bCreate);
    void AddRubberBand(bool bStopAtTarget, bool bRotation, float x, float y, float z, float fRate, float fTolerance);
    void ScaleTo(float fTarget, float fRate);
    void AlphaTo(float fTarget, float fRate);
    void MoveTo(float x, float y, float z);
    void FadeTo(float fTarget, float fMilliseconds);
    bool GetZoomDirection() const;
    void SetZoomDirection(bool bForward);

    KxCriticalSection* m_pLock;
    KxVector m_vPosition;
    KxVector m_vRotation;
    float m_fScale = 1;
    float m_fAlpha = 1;
    KxOwnedPtrArray<IPositionAction> m_aryActions;   // m_pLock
};
