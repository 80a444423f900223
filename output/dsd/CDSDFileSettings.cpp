/*
 * Reads and writes the DSD settings as whole numbers in one registry key. Nothing is cached, so
 * each getter sees the value stored last.
 */
#include "output/dsd/CDSDFile.h"
#include "KxCoreLib/system/KxRegistryKey.h"

namespace
{

int GetSetting(const wchar_t* pName)
{
    // SetSetting has to name the same key, or stored values would not be found.
    return KxRegistryKey(L"Plugins\\Input\\DSD").GetInt(pName, 0);
}

void SetSetting(const wchar_t* pName, int nValue)
{
    KxRegistryKey(L"Plugins\\Input\\DSD").SetInt(pName, nValue);
}

}   // namespace

int CDSDFile::GetLowPassMode()
{
    return GetSetting(L"Low-pass mode");
}

void CDSDFile::SetLowPassMode(int nMode)
{
    SetSetting(L"Low-pass mode", nMode);
}

int CDSDFile::GetDSTDecodingThreads()
{
    return GetSetting(L"DST Decoding Threads");
}

void CDSDFile::SetDSTDecodingThreads(int nThreads)
{
    SetSetting(L"DST Decoding Threads", nThreads);
}

int CDSDFile::GetAdd6dB()
{
    return GetSetting(L"Add 6dB");
}

void CDSDFile::SetAdd6dB(int nAdd)
{
    SetSetting(L"Add 6dB", nAdd);
}
