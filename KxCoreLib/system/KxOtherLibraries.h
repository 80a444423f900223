#pragma once

#include <cstdint>

class IKxPlayer;
class IKxTelevision;

// The player, television, disc and factory libraries. Each opens on first use; what it cannot give is null or 0.
namespace KxPlayer
{
IKxPlayer* GetPlayer(bool bLoad);
void* CallSlot2(intptr_t nFirst, intptr_t nSecond);
void* CallSlot3(intptr_t nFirst, intptr_t nSecond, intptr_t nThird, intptr_t nFourth, intptr_t nFifth);
void* CallSlot4(int nFirst, intptr_t nSecond);
void* CallSlot5(int nFirst, intptr_t nSecond);
intptr_t CallSlot6();
void* CallSlot7(void* pFirst, int nSecond);
intptr_t CallSlot8(intptr_t n1, intptr_t n2, intptr_t n3, intptr_t n4, intptr_t n5, intptr_t n6, intptr_t n7, int n8,
                   bool b9, bool b10, bool b11, bool b12, double f13, double f14);
intptr_t CallSlot9();
intptr_t CallSlot10();
intptr_t CallSlot11();
intptr_t CallSlot12();
intptr_t CallSlot13();
}   // namespace KxPlayer

namespace KxTelevision
{
IKxTelevision* GetTelevision(bool bLoad);
void* CallSlot2(intptr_t nFirst, intptr_t nSecond);
}   // namespace KxTelevision

namespace KxDisc
{
void* GetDiscManager(bool bFlag);
void* CreateDiscWriter(intptr_t nFirst, intptr_t nSecond);
void* CreateCDRipper(intptr_t nFirst);
void* CreateCDManager();
}   // namespace KxDisc

namespace KxWMFactory
{
void* Create();
}
