#include "KxCoreLib/system/KxSharedMemory.h"

#include "KxCoreLib/text/KxEncoding.h"

#include <cmath>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{
double ReadClock(clockid_t clock)
{
    timespec now;
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

// Seconds since this process began; the kernel counts it in ticks. Endless when unknown.
double GetProcessAge()
{
    char szStat[1024];
    FILE* pFile = fopen("/proc/self/stat", "re");
    if (!pFile)
        return HUGE_VAL;
    const size_t nRead = fread(szStat, 1, sizeof(szStat) - 1, pFile);
    fclose(pFile);
    szStat[nRead] = 0;
    // The program's name stands in parentheses and may hold anything; the start time is the 20th field after it.
    const char* pFields = strrchr(szStat, ')');
    unsigned long long nStart;
    if (!pFields ||
        sscanf(pFields + 1, " %*s %*s %*s %*s %*s %*s %*s %*s %*s %*s %*s %*s %*s %*s %*s %*s %*s %*s %*s %llu",
               &nStart) != 1)
        return HUGE_VAL;
    return ReadClock(CLOCK_BOOTTIME) - double(nStart) / double(sysconf(_SC_CLK_TCK));
}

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

// A segment that is left from an earlier process of the same id, or that somebody else may write to, is not believed.
bool IsTrusted(int nDescriptor, const char* pName, int nSize)
{
    struct stat status;
    if (fstat(nDescriptor, &status) != 0 || status.st_uid != geteuid() || (status.st_mode & (S_IWGRP | S_IWOTH)) ||
        status.st_size < nSize)
        return false;
    // The wall clock may have been set since the segment was made, so its age is not asked while it is in use.
    constexpr double CLOCK_STEP = 0.1;   // both times are coarse
    const double fMade = double(status.st_ctim.tv_sec) + double(status.st_ctim.tv_nsec) / 1e9;
    return IsMappedHere(pName) || ReadClock(CLOCK_REALTIME) - fMade <= GetProcessAge() + CLOCK_STEP;
}
}   // namespace

int KxSharedMemory::Create(const char* pName)
{
    const int nDescriptor = shm_open(pName, O_RDWR | O_CREAT | O_EXCL, 0600);
    if (nDescriptor >= 0)
        m_nCreator = getpid();
    return nDescriptor;
}

bool KxSharedMemory::Open(const wchar_t* pName, int nSize)
{
    Close();
    if (!pName || !*pName || nSize < 1)
        return false;
    if (*pName != L'/')
        m_strName = L"/";
    m_strName += pName;
    const uint32_t nPage = uint32_t(getpagesize());
    m_nMappedSize = (uint32_t(nSize) + nPage - 1) / nPage * nPage;

    const KxStringUTF8 name(m_strName);
    m_nDescriptor = shm_open(name, O_RDWR, 0);
    if (m_nDescriptor >= 0 && !IsTrusted(m_nDescriptor, name, nSize))
    {
        close(m_nDescriptor);
        m_nDescriptor = -1;
        shm_unlink(name);
    }
    if (m_nDescriptor < 0)
        m_nDescriptor = Create(name);
    if (m_nDescriptor < 0 || (m_nCreator && ftruncate(m_nDescriptor, off_t(m_nMappedSize)) != 0))
    {
        Close();
        return false;
    }
    void* pAddress = mmap(nullptr, m_nMappedSize, PROT_READ | PROT_WRITE, MAP_SHARED, m_nDescriptor, 0);
    if (pAddress == MAP_FAILED)
    {
        Close();
        return false;
    }
    m_pAddress = pAddress;
    return true;
}

void KxSharedMemory::Close()
{
    if (m_pAddress)
        munmap(m_pAddress, m_nMappedSize);
    if (m_nDescriptor >= 0)
        close(m_nDescriptor);
    if (m_nCreator && m_nCreator == getpid())
        shm_unlink(KxStringUTF8(m_strName));
    m_strName.Empty();
    m_nDescriptor = -1;
    m_nMappedSize = 0;
    m_nCreator = 0;
    m_pAddress = nullptr;
}
