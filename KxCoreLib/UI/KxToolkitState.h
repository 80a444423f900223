#pragma once

#include "KxCoreLib/system/KxCriticalSection.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "interfaces/KxGeometry.h"

#include <vector>

class KxTooltipWnd;

// What all windows of this copy of the toolkit share. Made on first use.
struct KxToolkitState
{
    static KxToolkitState& GetInstance();

    KxCriticalSection m_probeLock;           // guards the delete probes of every window
    KxCriticalSection m_cmdTargetLock;       // guards the probes of every command target
    KxPoint m_lastHoverPosition{-1, -1};     // on the screen; windows' thread
    int m_nMenuManagers = 0;                 // alive; windows' thread
    std::vector<KxTooltipWnd*> m_tooltips;   // alive; windows' thread
    KxStringArray m_recentChoices;           // of the list editors, the last one first; windows' thread
};
