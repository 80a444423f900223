/*
 * Moves the caret, the anchor or both and scrolls to the place reached. SetFromPoint, MoveToStart
 * and MoveToEnd work on a separate position and store it with SetPosition, while Step changes the
 * selection in place.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

#include <cstdlib>

bool KxEditCtrlSelection::Step(int nDelta, int nWhich, bool bScroll, unsigned nFlags)
{
    KxEditCtrlPosition& moved = nWhich & CARET ? m_caret : m_anchor;
    if (!moved.Step(nDelta, nFlags))
        return false;
    // BOTH contains CARET, so the caret was moved and the anchor now joins it.
    if (nWhich == BOTH)
        m_anchor = m_caret;
    if (bScroll)
        m_pOwner->ScrollToPosition(moved);
    return true;
}

bool KxEditCtrlSelection::StepBy(int nCount, int nWhich, unsigned nFlags)
{
    bool bMoved = nCount != 0;
    // Only the last step scrolls, so a count of 3 scrolls once. A count of 0 gives false.
    for (int n = std::abs(nCount); n > 0 && bMoved; n--)
        bMoved = Step(nCount > 0 ? 1 : -1, nWhich, n == 1, nFlags);
    return bMoved;
}

void KxEditCtrlSelection::SetPosition(const KxEditCtrlPosition& position, int nWhich)
{
    const KxEditCtrlPosition moved = position;   // which may be one of the two
    if (nWhich & CARET)
        m_caret = moved;
    if (nWhich & ANCHOR)
        m_anchor = moved;
    m_pOwner->ScrollToPosition(moved);
}

bool KxEditCtrlSelection::SetFromPoint(KxPoint point, bool bAddScroll, int nWhich, bool bAllPieces)
{
    KxEditCtrlPosition position(m_pOwner);
    const bool bFound = position.SetFromPoint(point, bAddScroll, true, bAllPieces);
    // Stored even after a miss. The position is then the reset one, which Validate turns into the
    // start of the text.
    SetPosition(position, nWhich);
    return bFound;
}

void KxEditCtrlSelection::MoveToStart(int nUnit, int nWhich)
{
    KxEditCtrlPosition position = nWhich & CARET ? m_caret : m_anchor;
    position.MoveToStart(nUnit);
    SetPosition(position, nWhich);
}

void KxEditCtrlSelection::MoveToEnd(int nUnit, int nWhich)
{
    KxEditCtrlPosition position = nWhich & CARET ? m_caret : m_anchor;
    position.MoveToEnd(nUnit);
    SetPosition(position, nWhich);
}
