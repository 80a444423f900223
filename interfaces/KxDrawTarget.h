#pragma once

#include <type_traits>

struct _XDisplay;
struct _XGC;

// Where a picture is painted in the end: an X window. All zero: off screen, it is painted nowhere.
struct KxDrawTarget
{
    _XDisplay* m_pDisplay = nullptr;
    unsigned long m_nWindow = 0;
    _XGC* m_pContext = nullptr;
};
static_assert(sizeof(KxDrawTarget) == 24 && std::is_trivially_copyable_v<KxDrawTarget>);
