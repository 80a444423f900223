#include "KxCoreLib/UI/controls/edit/KxEditCtrlState.h"

KxEditCtrlState::KxEditCtrlState(KxEditCtrlData* pOwner)
    : m_pOwner(pOwner), m_selection(pOwner)   // takes copies of content and selection
{
}
