#include "KxCoreLib/UI/popups/CAnimatedPosition.h"

#include "KxCoreLib/system/KxCriticalSection.h"

#include <algorithm>

CAnimatedPosition::CAnimatedPosition(KxCriticalSection* pLock) : m_pLock(pLock) {}

CAnimatedPosition::CAnimatedPosition(const CAnimatedPosition& other) : m_pLock(other.m_pLock)
{
    CopyFrom(other);
}

CAnimatedPosition& CAnimatedPosition::operator=(const CAnimatedPosition& other)
{
    CopyFrom(other);
    return *this;
}

CAnimatedPosition::~CAnimatedPosition() = default;

bool CAnimatedPosition::CopyFrom(const CAnimatedPosition& other)
{
    if (&other == this)
        return true;
    m_vPosition = other.m_vPosition;
    m_vRotation = other.m_vRotation;
    m_fScale = other.m_fScale;
    m_fAlpha = other.m_fAlpha;
    const KxCriticalSectionLock lock(m_pLock);
    m_aryActions.RemoveAll();
    for (IPositionAction* pAction : other.m_aryActions)
        m_aryActions.Add(pAction->Clone());
    return true;
}

IPositionAction* CAnimatedPosition::FindAction(int nKind) const
{
    for (IPositionAction* pAction : m_aryActions)
        if (pAction->m_nKind == nKind)
            return pAction;
    return nullptr;
}

int CAnimatedPosition::RemoveActions(int nKind)
{
    const KxCriticalSectionLock lock(m_pLock);
    int nRemoved = 0;
    for (int n = m_aryActions.GetCount() - 1; n >= 0; n--)
    {
        if (m_aryActions[n]->m_nKind != nKind)
            continue;
        m_aryActions.RemoveAt(n);
        nRemoved++;
    }
    return nRemoved;
}

bool CAnimatedPosition::InsertAction(IPositionAction* pAction, int nIndex)
{
    const KxCriticalSectionLock lock(m_pLock);
    m_aryActions.InsertAt(nIndex, pAction);
    return true;
}

void CAnimatedPosition::ReplaceAction(IPositionAction* pAction, int nIndex)
{
    RemoveActions(pAction->m_nKind);
    InsertAction(pAction, nIndex);
}

bool CAnimatedPosition::RemoveAllActions()
{
    const KxCriticalSectionLock lock(m_pLock);
    m_aryActions.RemoveAll();
    return true;
}

void CAnimatedPosition::Reset()
{
    m_vPosition = {};
    m_vRotation = {};
    m_fScale = 1;
    m_fAlpha = 1;
    RemoveAllActions();
}

bool CAnimatedPosition::Step(float fMilliseconds)
{
    const KxCriticalSectionLock lock(m_pLock);
    // Only pointers to what runs now: actions may add others while they step.
    KxPointerArray<IPositionAction> active;
    bool bExclusive = false;
    for (IPositionAction* pAction : m_aryActions)
    {
        if (bExclusive && pAction->m_nSequence != IPositionAction::ALWAYS)
            continue;
        active.Add(pAction);
        bExclusive = bExclusive || pAction->m_nSequence == IPositionAction::EXCLUSIVE;
    }
    for (IPositionAction* pAction : active)
        pAction->PreStep(*this, fMilliseconds);
    for (IPositionAction* pAction : active)
        pAction->Step(*this, fMilliseconds);
    for (IPositionAction* pAction : active)
        pAction->PostStep(*this, fMilliseconds);
    for (int n = m_aryActions.GetCount() - 1; n >= 0; n--)
        if (std::find(active.begin(), active.end(), m_aryActions[n]) != active.end() && m_aryActions[n]->IsDone())
            m_aryActions.RemoveAt(n);
    return true;
}
