/*
 * Forwards calls to libraries that are loaded on demand through the one KxLibraryLoader. There are
 * two routes: the player and the television are interface objects that the loader hands out, and
 * Ask calls a method on them; disc and factory objects come from exported functions, which
 * CallEntry looks up by name at each call. Both routes turn a missing object, library or export
 * into null or 0, so a caller cannot tell that from a null or 0 that the callee itself returned.
 */
#include "KxCoreLib/system/KxOtherLibraries.h"

#include "KxCoreLib/system/KxLibraryLoader.h"
#include "interfaces/IKxPlayer.h"
#include "interfaces/IKxTelevision.h"

namespace
{
// ARGS is deduced from the method and again from the arguments, and both must agree exactly: an
// int passed for an intptr_t does not compile.
template <class INTERFACE, class RESULT, class... ARGS>
RESULT Ask(INTERFACE* pInterface, RESULT (INTERFACE::*pOperation)(ARGS...), ARGS... args)
{
    return pInterface ? (pInterface->*pOperation)(args...) : RESULT();
}

// The types of the arguments make up the signature with which the export is called, and the
// compiler cannot compare it with the library. A parameter type changed in a caller therefore
// changes the call itself and has to match the export.
template <class... ARGS>
void* CallEntry(bool bLoaded, const KxLoadLibrary& library, const char* pName, ARGS... args)
{
    auto* pEntry = bLoaded ? reinterpret_cast<void* (*)(ARGS...)>(library.GetProcAddressA(pName)) : nullptr;
    return pEntry ? pEntry(args...) : nullptr;
}

template <class... ARGS>
void* CallDisc(const char* pName, ARGS... args)
{
    KxLibraryLoader& loader = KxLibraryLoader::GetInstance();
    return CallEntry(loader.LoadDisc(KxString()), loader.GetDiscLibrary(), pName, args...);
}
}   // namespace

IKxPlayer* KxPlayer::GetPlayer(bool bLoad)
{
    KxLibraryLoader& loader = KxLibraryLoader::GetInstance();
    // Tested at each call: as long as the loader has no player, every call with bLoad asks it to
    // load again. Without bLoad the caller only learns whether one is there.
    if (bLoad && !loader.GetPlayer())
        loader.LoadPlayer(KxString());
    return loader.GetPlayer();
}

void* KxPlayer::CallSlot2(intptr_t nFirst, intptr_t nSecond)
{
    return Ask(GetPlayer(true), &IKxPlayer::CallSlot2, nFirst, nSecond);
}

void* KxPlayer::CallSlot3(intptr_t nFirst, intptr_t nSecond, intptr_t nThird, intptr_t nFourth, intptr_t nFifth)
{
    return Ask(GetPlayer(true), &IKxPlayer::CallSlot3, nFirst, nSecond, nThird, nFourth, nFifth);
}

void* KxPlayer::CallSlot4(int nFirst, intptr_t nSecond)
{
    return Ask(GetPlayer(true), &IKxPlayer::CallSlot4, nFirst, nSecond);
}

void* KxPlayer::CallSlot5(int nFirst, intptr_t nSecond)
{
    return Ask(GetPlayer(true), &IKxPlayer::CallSlot5, nFirst, nSecond);
}

intptr_t KxPlayer::CallSlot6()
{
    return Ask(GetPlayer(true), &IKxPlayer::CallSlot6);
}

void* KxPlayer::CallSlot7(void* pFirst, int nSecond)
{
    return Ask(GetPlayer(true), &IKxPlayer::CallSlot7, pFirst, nSecond);
}

intptr_t KxPlayer::CallSlot8(intptr_t n1, intptr_t n2, intptr_t n3, intptr_t n4, intptr_t n5, intptr_t n6, intptr_t n7,
                             int n8, bool b9, bool b10, bool b11, bool b12, double f13, double f14)
{
    return Ask(GetPlayer(true), &IKxPlayer::CallSlot8, n1, n2, n3, n4, n5, n6, n7, n8, b9, b10, b11, b12, f13, f14);
}

intptr_t KxPlayer::CallSlot9()
{
    return Ask(GetPlayer(true), &IKxPlayer::CallSlot9);
}

intptr_t KxPlayer::CallSlot10()
{
    return Ask(GetPlayer(true), &IKxPlayer::CallSlot10);
}

intptr_t KxPlayer::CallSlot11()
{
    return Ask(GetPlayer(true), &IKxPlayer::CallSlot11);
}

intptr_t KxPlayer::CallSlot12()
{
    return Ask(GetPlayer(true), &IKxPlayer::CallSlot12);
}

intptr_t KxPlayer::CallSlot13()
{
    return Ask(GetPlayer(true), &IKxPlayer::CallSlot13);
}

IKxTelevision* KxTelevision::GetTelevision(bool bLoad)
{
    KxLibraryLoader& loader = KxLibraryLoader::GetInstance();
    if (bLoad && !loader.GetTelevision())
        loader.LoadTelevision(KxString());
    return loader.GetTelevision();
}

void* KxTelevision::CallSlot2(intptr_t nFirst, intptr_t nSecond)
{
    return Ask(GetTelevision(true), &IKxTelevision::CallSlot2, nFirst, nSecond);
}

void* KxDisc::GetDiscManager(bool bFlag)
{
    return CallDisc("GetDiscManagerDLL", bFlag);
}

void* KxDisc::CreateDiscWriter(intptr_t nFirst, intptr_t nSecond)
{
    return CallDisc("CreateDiscWriterDLL", nFirst, nSecond);
}

void* KxDisc::CreateCDRipper(intptr_t nFirst)
{
    return CallDisc("CreateCDRipperDLL", nFirst);
}

void* KxDisc::CreateCDManager()
{
    return CallDisc("CreateCDManagerDLL");
}

void* KxWMFactory::Create()
{
    KxLibraryLoader& loader = KxLibraryLoader::GetInstance();
    // The literal is passed by value and so becomes a const wchar_t*, the one parameter of this
    // export.
    return CallEntry(loader.LoadWMFactory(KxString()), loader.GetWMFactoryLibrary(), "CreateKxWMFactory",
                     L"{437F5B20-4362-4b39-A824-1C4F54E07430}");
}
