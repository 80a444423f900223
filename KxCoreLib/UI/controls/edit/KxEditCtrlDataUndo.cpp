/*
 * Keeps the undo history as a list in which saving cuts off undone states, packs the previous
 * state against the new one and drops the oldest.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

void KxEditCtrlData::SaveState()
{
    if (m_bRestoring)
        return;
    m_states.RemoveAt(m_nCurrentState + 1, m_states.GetCount());   // what was undone cannot come back
    const int nBefore = m_nCurrentState;
    m_nCurrentState = m_states.Add(new KxEditCtrlState(this));
    if (nBefore >= 0)
        m_states[nBefore]->Pack(*m_states[m_nCurrentState]);
    // A negative limit keeps every state.
    while (m_nStateLimit >= 0 && m_states.GetCount() > m_nStateLimit)
    {
        m_states.RemoveAt(0);
        m_nCurrentState--;
    }
}

void KxEditCtrlData::ClearUndo()
{
    m_states.RemoveAll();
    m_nCurrentState = -1;
}
