#include "KxCoreLib/UI/KxToolkitState.h"

#include "KxCoreLib/system/KxGlobalInstance.h"

extern KxGlobalInstance<KxToolkitState> g_toolkitState;

KxToolkitState& KxToolkitState::GetInstance()
{
    return *g_toolkitState.Get([] { return new KxToolkitState; });
}
