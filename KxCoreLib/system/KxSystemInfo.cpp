#include "KxCoreLib/system/KxSystemInfo.h"

#include "KxCoreLib/system/KxGlobalInstance.h"
#include "KxCoreLib/text/KxStringParser.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <sys/auxv.h>
#include <unistd.h>

extern KxGlobalInstance<KxOSInfo> g_osInfo;

int GetProcessorCount()
{
    static const int nCount = int(std::max(sysconf(_SC_NPROCESSORS_ONLN), 1L));
    return nCount;
}

uint32_t GetCpuFeatures()
{
    static const uint32_t nFeatures = DetectCpuFeatures() | 1;
    return nFeatures;
}

#if defined(__aarch64__)
static bool HasSimdInCpuInfo()
{
    FILE* pFile = fopen("/proc/cpuinfo", "re");
    if (!pFile)
        return false;
    char szLine[200];
    bool bFound = false;
    while (!bFound && fgets(szLine, sizeof(szLine), pFile))
        bFound = strncmp(szLine, "Features", 8) == 0;
    fclose(pFile);
    return bFound && (strstr(szLine, " neon ") || strstr(szLine, " asimd "));
}

uint32_t DetectCpuFeatures()
{
    constexpr unsigned long ADVANCED_SIMD = 2;
    if (const unsigned long nCapabilities = getauxval(AT_HWCAP))
        return nCapabilities & ADVANCED_SIMD ? SIMD_ON_ARM : 0;
    printf("hwcap failed %X\n", 0);
    return HasSimdInCpuInfo() ? SIMD_ON_ARM : 0;
}
#else
uint32_t DetectCpuFeatures()
{
    return 0;
}
#endif

bool QueryPlatformFlag()
{
    return false;
}

const KxOSInfo* GetOSInfo()
{
#if defined(__aarch64__)
    return g_osInfo.Get([] { return new KxOSInfo{3003, L"Linux - ARM64"}; });
#elif defined(__x86_64__)
    return g_osInfo.Get([] { return new KxOSInfo{3001, L"Linux - 64 bit"}; });
#elif defined(__i386__)
    return g_osInfo.Get([] { return new KxOSInfo{3000, L"Linux - i386"}; });
#else
    return g_osInfo.Get([] { return new KxOSInfo{0, L"Unknown OS"}; });
#endif
}

void KxVersionNumber::SetFromText(const KxString& text)
{
    m_nMajor = m_nMinor = 0;
    text.Scan(L"%d.%d", false, &m_nMajor, &m_nMinor);
}
