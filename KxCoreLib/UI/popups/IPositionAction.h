#pragma once

class CAnimatedPosition;

// Changes one part of an animated position, step by step. The position owns it.
class IPositionAction
{
public:
    enum Sequence : int
    {
        NORMAL,
        ALWAYS,
        EXCLUSIVE,   // later actions wait while it is there
    };

    IPositionAction(int nKind, int nSequence) : m_nKind(nKind), m_nSequence(nSequence) {}
    virtual ~IPositionAction() = default;
    virtual bool PreStep(CAnimatedPosition& /*position*/, float /*fMilliseconds*/) { return true; }
    virtual bool Step(CAnimatedPosition& position, float fMilliseconds) = 0;
    virtual bool PostStep(CAnimatedPosition& /*position*/, float /*fMilliseconds*/) { return true; }
    virtual bool IsDone() = 0;
    virtual IPositionAction* Clone() = 0;   // with its progress back at the start

    int m_nKind;
    int m_nSequence;
};
