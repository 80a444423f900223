#pragma once

#include "KxCoreLib/UI/controls/edit/KxEditCtrlPosition.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrlToken.h"

// What an edit control held at one moment, for undo and redo.
class KxEditCtrlState
{
public:
    explicit KxEditCtrlState(KxEditCtrlData* pOwner);

    // Of a long text only the difference to the neighbouring state is kept, which must be whole itself. So one state,
    // the current one, is whole, and the others lead to it step by step.
    void Pack(const KxEditCtrlState& neighbour);
    void Unpack(const KxEditCtrlState& neighbour);

    KxEditCtrlData* m_pOwner;
    KxOwnedPtrArray<KxEditCtrlToken> m_tokens;
    KxEditCtrlSelection m_selection;

private:
    bool m_bPacked = false;
    int m_nStart = 0;             // where the texts differ
    int m_nNeighbourLength = 0;   // of the different part there
    KxString m_difference;        // what stands here instead
};
