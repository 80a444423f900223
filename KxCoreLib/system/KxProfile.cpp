/*
 * Keeps times, texts and numbers as values of one settings key, which is opened anew for each
 * call.
 */
#include "KxCoreLib/system/KxProfile.h"

#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/text/KxCopyWideString.h"

#include <ctime>

static constexpr wchar_t PROPERTIES[] = L"Properties";

bool IsPeriodicTaskDue(const KxString& name, int nDays, bool bFirstTime)
{
    const int64_t nNow = time(nullptr);
    KxRegistryKey key(PROPERTIES);
    // Kept in 32 bits: read without a sign it lasts until 2106.
    const int64_t nLast = uint32_t(key.GetInt(name, 0));
    // Whole days, rounded down: with nDays = 7, 6 days and 23 hours are not enough.
    if (nLast != 0 && (nNow - nLast) / 86400 < nDays)
        return false;
    // Stored before the caller does the task, so a failed one also waits for the next term. The
    // very first call starts a term too, even when bFirstTime makes it answer false.
    key.SetInt(name, int(uint32_t(nNow)));
    return nLast != 0 || bFirstTime;
}

uint32_t GetProfileString(const wchar_t* /*pSection*/, const wchar_t* pName, const wchar_t* pDefault, wchar_t* pBuffer,
                          int nSize)
{
    const KxString value = KxRegistryKey(PROPERTIES).GetString(pName, pDefault);
    CopyWideString(pBuffer, value, nSize);
    return uint32_t(value.GetLength());
}

bool WriteProfileString(const wchar_t* /*pSection*/, const wchar_t* pName, const wchar_t* pValue)
{
    return KxRegistryKey(PROPERTIES).SetString(pName, pValue);
}

int GetProfileInt(const wchar_t* /*pSection*/, const wchar_t* pName, int nDefault)
{
    return KxRegistryKey(PROPERTIES).GetInt(pName, nDefault);
}
