#include "KxCoreLib/UI/controls/edit/KxEditCtrlState.h"

#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

KxEditCtrlState::KxEditCtrlState(KxEditCtrlData* pOwner) : m_pOwner(pOwner), m_selection(pOwner->m_selection)
{
    for (KxEditCtrlToken* pToken : pOwner->m_tokens)
        m_tokens.Add(pToken->Clone());   // shares the text until one of them changes
}
