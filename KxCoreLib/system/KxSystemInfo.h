#pragma once

#include "KxCoreLib/text/KxString.h"

#include <cstdint>

int GetProcessorCount();        // at least 1
uint32_t GetCpuFeatures();      // SIMD_ON_ARM, and bit 0 always
uint32_t DetectCpuFeatures();   // the same without bit 0, asked anew each time
constexpr uint32_t SIMD_ON_ARM = 0x1000000;
bool QueryPlatformFlag();

// The operating system that the library was built for.
struct KxOSInfo
{
    uint32_t m_nId = 0;
    KxString m_name;
};
const KxOSInfo* GetOSInfo();

struct KxVersionNumber
{
    int m_nMajor = 0;
    int m_nMinor = 0;

    void SetFromText(const KxString& text);   // "12.5"; zeros for anything else
};
