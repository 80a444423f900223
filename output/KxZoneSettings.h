#pragma once

#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxString.h"

// Reads and writes the settings of one zone for the length of a function. A second key may supply defaults: what it
// holds for the zone counts until the zone has a value of its own, and goes when that value is written.
class KxZoneSettings
{
public:
    static constexpr int GLOBAL_ZONE = -10000;

    // An empty section is the zone's own key, an empty default key none. The prefix belongs to the names in that key.
    KxZoneSettings(int nZone, const KxString& section, const KxString& defaultKey, const KxString& prefix);

    int GetInt(const wchar_t* pName, int nDefault) const;
    KxString GetString(const wchar_t* pName, const KxString& fallback) const;
    bool GetBinaryData(const wchar_t* pName, void* pBuffer, int& nSize) const;   // nSize: the capacity, then the length
    bool GetBinary(const wchar_t* pName, KxBuffer& buffer) const;                // without the defaults
    bool GetGUID(const wchar_t* pName, GUID& guid) const;

    // False: the value was not stored.
    bool SetInt(const wchar_t* pName, int nValue);
    bool SetString(const wchar_t* pName, const KxString& value);
    bool SetBinary(const wchar_t* pName, const void* pData, int nSize);
    bool SetGUID(const wchar_t* pName, const GUID& guid);
    bool DeleteValue(const wchar_t* pName);
    // The names that the default key holds come with their prefix.
    bool GetValueNames(KxStringArray& names, bool bClear) const;

private:
    int GetZoneArgument() const { return m_nZone == GLOBAL_ZONE ? 0 : m_nZone; }
    void DeleteDefault(const wchar_t* pName);

    int m_nZone;
    KxRegistryKey m_zoneKey;
    KxOwnedPtr<KxRegistryKey> m_pDefaultKey;
    KxString m_prefix;
};
