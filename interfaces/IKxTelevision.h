#pragma once

#include <cstdint>

// The television library, as "GetKxTelevisionDLL" hands it out.
class IKxTelevision
{
public:
    virtual void Initialize(bool bFlag) = 0;
    virtual void Uninitialize(bool bFlag) = 0;
    virtual void* CallSlot2(intptr_t nFirst, intptr_t nSecond) = 0;

protected:
    ~IKxTelevision() = default;
};
