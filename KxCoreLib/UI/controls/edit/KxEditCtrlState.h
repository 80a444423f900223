#pragma once

#include "KxCoreLib/UI/controls/edit/KxEditCtrlPosition.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrlToken.h"

// What an edit control held at one moment, for undo and redo.
class KxEditCtrlState
{
public:
    explicit KxEditCtrlState(KxEditCtrlData* pOwner);

    KxEditCtrlData* m_pOwner;
    KxOwnedPtrArray<KxEditCtrlToken> m_tokens;
    KxEditCtrlSelection m_selection;
};
