/*
 * Reads version numbers of files through CVersionInfo, as text or as a 64-bit number. The number
 * variants build on one another, and a version that cannot be read becomes 0.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/formats/CVersionInfo.h"

// Empty where version resources cannot be read.
KxString KxFileSystem::GetFileVersion(const KxString& name, bool bFourParts)
{
    const CVersionInfo info(name);
    KxString version;
    if (info.IsAvailable())
        info.GetFileVersion(version, bFourParts);
    return version;
}

void KxFileSystem::GetFileVersionNumber(const KxString& name, uint64_t& nVersion)
{
    // A result other than 0 means failure; nVersion is then reset so that the caller does not keep
    // an old value.
    if (CVersionInfo(name).GetFileVersionNumber(nVersion) != 0)
        nVersion = 0;
}

uint64_t KxFileSystem::GetFileVersionNumber(const KxString& name)
{
    uint64_t nVersion = 0;
    GetFileVersionNumber(name, nVersion);
    return nVersion;
}

uint32_t KxFileSystem::GetFileVersionRecord(const wchar_t* pName, KxFileVersionRecord* pRecord)
{
    constexpr uint32_t INVALID_ARGUMENT = 0x80070057;
    if (!pName || !pRecord)
        return INVALID_ARGUMENT;
    // An unreadable version still returns 0 as the result, with m_nVersion 0; only null arguments
    // give an error.
    pRecord->m_nVersion = GetFileVersionNumber(pName);
    return 0;
}
