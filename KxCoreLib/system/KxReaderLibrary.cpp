/*
 * Makes readers and a few other objects by calling functions that the reader library exports. Each
 * function here names its export and passes its own parameters to Create, which has the library
 * loaded, looks the export up and calls it. Nothing is kept here: load request and lookup run
 * again for each object, and the library itself is held by the KxLibraryLoader singleton. A null
 * result can come from the load, from the lookup or from the export.
 */
#include "KxCoreLib/system/KxReaderLibrary.h"

#include "KxCoreLib/system/KxLibraryLoader.h"

// Both parts of the signature in the cast come from the caller: OBJECT is given or defaults to
// IKxReader, and ARGS are the types of the arguments as they stand. The cast is unchecked, so a
// parameter changed from intptr_t to int would call the export with a signature that it does not
// have.
template <class OBJECT = IKxReader, class... ARGS>
static OBJECT* Create(const char* pFactory, ARGS... args)
{
    KxLibraryLoader& loader = KxLibraryLoader::GetInstance();
    // Has to come before the lookup, which needs the loaded library.
    if (!loader.LoadReader(KxString()))
        return nullptr;
    auto* pCreate = reinterpret_cast<OBJECT* (*)(ARGS...)>(loader.GetReaderLibrary().GetProcAddressA(pFactory));
    return pCreate ? pCreate(args...) : nullptr;
}

IKxReader* CreateLocalReader(void* pSource)
{
    return Create("CreateLocalReaderDLL", pSource);
}

IKxReader* CreateInternetReader(const KxString& name)
{
    // The export gets the bare text pointer instead of a KxString. The caller's string outlives
    // this call, but nothing here keeps it alive for the reader afterwards.
    return Create("CreateInternetReaderDLL", name.GetText());
}

IKxReader* CreateGenericReader(const wchar_t* pName)
{
    return Create("CreateGenericReaderDLL", pName);
}

IKxReader* CreateFromMemoryReader(void* pSource)
{
    return Create("CreateFromMemoryReaderDLL", pSource);
}

IKxReader* CreateMemoryReader(void* pData, intptr_t nSize, bool bFlag)
{
    // Here the export is called as IKxReader* (*)(void*, intptr_t, bool).
    return Create("CreateMemoryReaderDLL", pData, nSize, bFlag);
}

IKxReader* CreateStringReader(void* pText, bool bFlag, int nValue)
{
    return Create("CreateStringReaderDLL", pText, bFlag, nValue);
}

IKxReader* CreateMergingReader()
{
    return Create("CreateMergingReaderDLL");
}

IKxReader* CreateTruncatingReader(void* pFirst, void* pSecond)
{
    return Create("CreateTruncatingReaderDLL", pFirst, pSecond);
}

IKxReader* CreateBufferedReader(void* pSource)
{
    return Create("CreateBufferedReaderDLL", pSource);
}

IKxReader* CreateSharedBufferingReader(void* pSource, bool bFlag, int nThird, int nFourth, intptr_t nFifth,
                                       intptr_t nSixth)
{
    return Create("CreateSharedBufferingReaderDLL", pSource, bFlag, nThird, nFourth, nFifth, nSixth);
}

IKxReader* CreateCirclingReader(void* pSource)
{
    return Create("CreateCirclingReaderDLL", pSource);
}

IKxReader* CreateSocketReader(const wchar_t* pUser, bool bFlag)
{
    return Create("CreateSocketReaderDLL", pUser, bFlag);
}

IKxReader* CreateTLSSocketReader(void* pFirst, void* pSecond, intptr_t nThird)
{
    return Create("CreateTLSSocketReaderDLL", pFirst, pSecond, nThird);
}

IKxReader* CreateSplitterReader(void* pFirst, void* pSecond, int nThird)
{
    return Create("CreateSplitterReaderDLL", pFirst, pSecond, nThird);
}

IKxReader* CreateSplitterLocalBufferReader(void* pFirst, void* pSecond)
{
    return Create("CreateSplitterLocalBufferReaderDLL", pFirst, pSecond);
}

IKxReader* CreateDVDReader(void* pSource, bool bFlag)
{
    return Create("CreateDVDReaderDLL", pSource, bFlag);
}

IKxReader* CreateBufferedInternetReader(const KxString& name, void* pSecond, int nThird)
{
    return Create("CreateBufferedInternetReaderDLL", name.GetText(), pSecond, nThird);
}

IKxReader* CreateBufferedInternetReaderWithCaching(const KxString& name, void* pSecond, int nThird)
{
    return Create("CreateBufferedInternetReaderWithCachingDLL", name.GetText(), pSecond, nThird);
}

IKxReader* CreateRTMPReader(const KxString& name)
{
    return Create("CreateRTMPReaderDLL", name.GetText());
}

IKxReader* CreateBufferedHLSReader(const KxString& name, void* pSecond, int nThird)
{
    return Create("CreateBufferedHLSReaderDLL", name.GetText(), pSecond, nThird);
}

IKxReader* CreateLocalIndexedHLSReader(const KxString& name)
{
    return Create("CreateLocalIndexedHLSReaderDLL", name.GetText());
}

IKxReader* CreateLibServerIndexedHLSReader(const KxString& name)
{
    return Create("CreateLibServerIndexedHLSReaderDLL", name.GetText());
}

IKxReader* CreateBufferedRTSPReader(const KxString& name, void* pSecond, int nThird)
{
    return Create("CreateBufferedRTSPReaderDLL", name.GetText(), pSecond, nThird);
}

IKxReader* CreateTranscodingReader(void* pFirst, void* pSecond)
{
    return Create("CreateTranscodingReaderDLL", pFirst, pSecond);
}

void* CreateWakeOnLan()
{
    // The result is not treated as an IKxReader, so OBJECT is given as void. The caller has to
    // cast the pointer to its real type before using or deleting the object.
    return Create<void>("CreateWakeOnLanDLL");
}

void* CreateFTPTransfer()
{
    return Create<void>("CreateFTPTransferDLL");
}

IKxReader* CreateXTVDataFileReader(void* pSource, int nSecond, int nThird, int nFourth, intptr_t nFifth, int nSixth,
                                   bool bSeventh)
{
    // The order is that of the export. The second to fourth arguments are all int, so two of them
    // swapped would still compile.
    return Create("CreateXTVDataFileReaderDLL", pSource, nSecond, nThird, nFourth, nFifth, nSixth, bSeventh);
}

IKxReader* CreateTVFormatFileReader(void* pSource)
{
    return Create("CreateTVFormatFileReaderDLL", pSource);
}

IKxReader* CreateKxTransportStreamXTVReader(void* pSource)
{
    return Create("CreateKxTransportStreamXTVReaderDLL", pSource);
}

IKxReader* CreateNetworkStreamingReader(void* pSource)
{
    return Create("CreateNetworkStreamingReaderDLL", pSource);
}

void* CreateSSLCertificateManager()
{
    return Create<void>("CreateSSLCertificateManagerDLL");
}
