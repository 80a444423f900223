#include "KxCoreLib/system/KxSharedMemory.h"

#include "KxCoreLib/text/KxEncoding.h"

#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{
// Whether another module of this process has the segment open.
bool IsMappedHere(const char* pName)
{
    FILE* pFile = fopen("/proc/self/maps", "re");
    if (!pFile)
        return false;
    char szLine[4096];
    bool bFound = false;
    while (!bFound && fgets(szLine, sizeof(szLine), pFile))
    {
        szLine[strcspn(szLine, "\n")] = 0;
        const char* pPath = strstr(szLine, "/dev/shm");
        bFound = pPath && strcmp(pPath + strlen("/dev/shm"), pName) == 0;
    }
    fclose(pFile);
    return bFound;
}

// A segment that is left from an earlier process of the same id, or from the program that this one replaced, is not
// believed, nor one that somebody else may write to.
bool IsTrusted(int nDescriptor, const char* pName, int nSize)
{
    struct stat status;
    return fstat(nDescriptor, &status) == 0 && status.st_uid == geteuid() && !(status.st_mode & (S_IWGRP | S_IWOTH)) &&
           status.st_size >= nSize && IsMappedHere(pName);
}
}   // namespace

int KxSharedMemory::Create(const char* pName)
{
    const int nDescriptor = shm_open(pName, O_RDWR | O_CREAT | O_EXCL, 0600);
    if (nDescriptor >= 0)
        m_nCreator = getpid();
    return nDescriptor;
}

bool KxSharedMemory::Open(const wchar_t* pName, int nSize, void* pPlace)
{
    Close();
    if (!pName || !*pName || nSize < 1)
        return false;
    const uint32_t nPage = uint32_t(getpagesize());
    const uint32_t nMappedSize = (uint32_t(nSize) + nPage - 1) / nPage * nPage;
    if (pPlace && nMappedSize != uint32_t(nSize))
        return false;
    if (*pName != L'/')
        m_name = L"/";
    m_name += pName;

    const KxStringUTF8 name(m_name);
    int nDescriptor = shm_open(name, O_RDWR, 0);
    if (nDescriptor >= 0 && !IsTrusted(nDescriptor, name, nSize))
    {
        close(nDescriptor);
        nDescriptor = -1;
        shm_unlink(name);
    }
    if (nDescriptor < 0)
        nDescriptor = Create(name);
    // A full disk would end the process when it touches the memory.
    if (nDescriptor >= 0 && posix_fallocate(nDescriptor, 0, off_t(nMappedSize)) == 0)
    {
        void* pAddress =
            mmap(pPlace, nMappedSize, PROT_READ | PROT_WRITE, MAP_SHARED | (pPlace ? MAP_FIXED : 0), nDescriptor, 0);
        m_pAddress = pAddress == MAP_FAILED ? nullptr : pAddress;
    }
    if (nDescriptor >= 0)
        close(nDescriptor);
    if (!m_pAddress)
    {
        Close();
        return false;
    }
    m_nMappedSize = nMappedSize;
    m_bPlaced = pPlace != nullptr;
    return true;
}

void KxSharedMemory::RemoveName()
{
    if (m_nCreator && m_nCreator == getpid())
        shm_unlink(KxStringUTF8(m_name));
    m_nCreator = 0;
    m_name.Empty();
}

void KxSharedMemory::Close()
{
    if (m_bPlaced)
        mmap(m_pAddress, m_nMappedSize, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_FIXED, -1, 0);
    else if (m_pAddress)
        munmap(m_pAddress, m_nMappedSize);
    RemoveName();
    m_nMappedSize = 0;
    m_pAddress = nullptr;
    m_bPlaced = false;
}
