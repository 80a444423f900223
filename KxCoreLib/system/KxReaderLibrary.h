#pragma once

#include <cstdint>

class IKxReader;
class KxString;

// The factories of the reader library, which opens on first use. Each makes a new object that the caller deletes, or
// answers null: when the library, or that kind of reader in it, is missing.

// A file name, a URL, or the text of a name with request items.
IKxReader* CreateGenericReader(const wchar_t* pName);
IKxReader* CreateInternetReader(const KxString& name);
// For questions to the network; pUser says who asks.
IKxReader* CreateSocketReader(const wchar_t* pUser, bool bFlag);

IKxReader* CreateLocalReader(void* pSource);
IKxReader* CreateFromMemoryReader(void* pSource);
IKxReader* CreateMemoryReader(void* pData, intptr_t nSize, bool bFlag);
IKxReader* CreateStringReader(void* pText, bool bFlag, int nValue);
IKxReader* CreateMergingReader();
IKxReader* CreateTruncatingReader(void* pFirst, void* pSecond);
IKxReader* CreateBufferedReader(void* pSource);
IKxReader* CreateSharedBufferingReader(void* pSource, bool bFlag, int nThird, int nFourth, intptr_t nFifth,
                                       intptr_t nSixth);
IKxReader* CreateCirclingReader(void* pSource);
IKxReader* CreateTLSSocketReader(void* pFirst, void* pSecond, intptr_t nThird);
IKxReader* CreateSplitterReader(void* pFirst, void* pSecond, int nThird);
IKxReader* CreateSplitterLocalBufferReader(void* pFirst, void* pSecond);
IKxReader* CreateDVDReader(void* pSource, bool bFlag);
IKxReader* CreateBufferedInternetReader(const KxString& name, void* pSecond, int nThird);
IKxReader* CreateBufferedInternetReaderWithCaching(const KxString& name, void* pSecond, int nThird);
IKxReader* CreateRTMPReader(const KxString& name);
IKxReader* CreateBufferedHLSReader(const KxString& name, void* pSecond, int nThird);
IKxReader* CreateLocalIndexedHLSReader(const KxString& name);
IKxReader* CreateLibServerIndexedHLSReader(const KxString& name);
IKxReader* CreateBufferedRTSPReader(const KxString& name, void* pSecond, int nThird);
IKxReader* CreateTranscodingReader(void* pFirst, void* pSecond);
void* CreateWakeOnLan();
void* CreateFTPTransfer();
IKxReader* CreateXTVDataFileReader(void* pSource, int nSecond, int nThird, int nFourth, intptr_t nFifth, int nSixth,
                                   bool bSeventh);
IKxReader* CreateTVFormatFileReader(void* pSource);
IKxReader* CreateKxTransportStreamXTVReader(void* pSource);
IKxReader* CreateNetworkStreamingReader(void* pSource);
void* CreateSSLCertificateManager();
