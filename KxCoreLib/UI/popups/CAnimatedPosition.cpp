#include "KxCoreLib/UI/popups/CAnimatedPosition.h"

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

bool CAnimatedPosition::CopyFrom(const CAnimatedPosition& /*other*/)
{
    return false;
}

IPositionAction* CAnimatedPosition::FindAction(int /*nKind*/) const
{
    return nullptr;
}

int CAnimatedPosition::RemoveActions(int /*nKind*/)
{
    return 0;
}

bool CAnimatedPosition::InsertAction(IPositionAction* /*pAction*/, int /*nIndex*/)
{
    return false;
}

void CAnimatedPosition::ReplaceAction(IPositionAction* /*pAction*/, int /*nIndex*/) {}

bool CAnimatedPosition::RemoveAllActions()
{
    return false;
}

void CAnimatedPosition::Reset() {}

bool CAnimatedPosition::Step(float /*fMilliseconds*/)
{
    return false;
}
