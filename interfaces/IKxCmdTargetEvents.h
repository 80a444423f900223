#pragma once

#include <cstdint>

// Receives the timers that were set for it. The timer service knows receivers by this pointer: derived classes convert
// with static_cast, never through void*.
class IKxCmdTargetEvents
{
public:
    virtual void OnCmdTargetTimer(uint32_t nId) = 0;

protected:
    ~IKxCmdTargetEvents() = default;
};
