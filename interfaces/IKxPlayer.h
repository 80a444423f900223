/*
 * Declares a purely abstract call table, so callers and the library share nothing but the order
 * and signatures of its operations.
 */
#pragma once

#include <cstdint>

// The player library, as "GetKxPlayerDLL" hands it out. Nothing but the first two operations has a meaning on this
// side.
class IKxPlayer
{
public:
    virtual void Initialize(bool bFlag) = 0;
    virtual void Uninitialize(bool bFlag) = 0;
    // Slots count from 0 in declaration order: Initialize is 0, Uninitialize 1, this one 2. An
    // operation inserted above would shift all later calls.
    virtual void* CallSlot2(intptr_t nFirst, intptr_t nSecond) = 0;
    virtual void* CallSlot3(intptr_t nFirst, intptr_t nSecond, intptr_t nThird, intptr_t nFourth, intptr_t nFifth) = 0;
    virtual void* CallSlot4(int nFirst, intptr_t nSecond) = 0;
    virtual void* CallSlot5(int nFirst, intptr_t nSecond) = 0;
    virtual intptr_t CallSlot6() = 0;
    virtual void* CallSlot7(void* pFirst, int nSecond) = 0;
    virtual intptr_t CallSlot8(intptr_t n1, intptr_t n2, intptr_t n3, intptr_t n4, intptr_t n5, intptr_t n6,
                               intptr_t n7, int n8, bool b9, bool b10, bool b11, bool b12, double f13, double f14) = 0;
    virtual intptr_t CallSlot9() = 0;
    virtual intptr_t CallSlot10() = 0;
    virtual intptr_t CallSlot11() = 0;
    virtual intptr_t CallSlot12() = 0;
    virtual intptr_t CallSlot13() = 0;

protected:
    // Protected and not virtual: callers cannot delete the object through this interface, and the
    // destructor takes no slot.
    ~IKxPlayer() = default;
};
