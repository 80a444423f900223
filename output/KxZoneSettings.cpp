/*
 * Layers two registry keys: the zone's own, and an optional one whose values stand in until the
 * zone has its own. Readers ask the default key with the prefixed name and the zone number, and
 * let the zone's key override the answer; writers remove the default first and then store in the
 * zone's key. The global zone goes to the default key as zone 0.
 */
#include "output/KxZoneSettings.h"

#include "KxCoreLib/text/KxStringArray.h"

// Zone 3 with the section "X" gives "Zones\3\X"; the global zone has a name instead of its number.
static KxString GetKeyPath(int nZone, const KxString& section)
{
    KxString path;
    if (nZone == KxZoneSettings::GLOBAL_ZONE)
        path.Format(L"%s\\Global", L"Zones");
    else
        path.Format(L"%s\\%d", L"Zones", nZone);
    if (!section.IsEmpty())
        path += L"\\" + section;
    return path;
}

KxZoneSettings::KxZoneSettings(int nZone, const KxString& section, const KxString& defaultKey, const KxString& prefix)
    : m_nZone(nZone), m_zoneKey(GetKeyPath(nZone, section), false, 0), m_prefix(prefix)
{
    if (!defaultKey.IsEmpty())
        m_pDefaultKey.Own(new KxRegistryKey(defaultKey, false, 0));
}

int KxZoneSettings::GetInt(const wchar_t* pName, int nDefault) const
{
    // The default key's answer becomes the fallback for the zone's key. With 5 from the caller, 7
    // in the default key and 9 in the zone's, the result is 9; without the 9 it is 7.
    if (m_pDefaultKey)
        nDefault = m_pDefaultKey->GetInt(m_prefix + pName, nDefault, GetZoneArgument(), 0);
    return m_zoneKey.GetInt(pName, nDefault, 0, 0);
}

KxString KxZoneSettings::GetString(const wchar_t* pName, const KxString& fallback) const
{
    KxString value = fallback;
    if (m_pDefaultKey)
        value = m_pDefaultKey->GetString(m_prefix + pName, fallback, GetZoneArgument(), L"", 0);
    return m_zoneKey.GetString(pName, value, 0, L"", 0);
}

bool KxZoneSettings::GetBinaryData(const wchar_t* pName, void* pBuffer, int& nSize) const
{
    if (m_zoneKey.GetBinaryData(pName, pBuffer, &nSize, 0, 0))
        return true;
    return m_pDefaultKey && m_pDefaultKey->GetBinaryData(m_prefix + pName, pBuffer, &nSize, GetZoneArgument(), 0);
}

bool KxZoneSettings::GetBinary(const wchar_t* pName, KxBuffer& buffer) const
{
    return m_zoneKey.GetBinary(pName, buffer, 0, 0);
}

bool KxZoneSettings::GetGUID(const wchar_t* pName, GUID& guid) const
{
    const KxString text = GetString(pName, L"");
    // A value that comes back empty zeroes the caller's GUID, so it never keeps old contents when
    // the result is false.
    guid = text.IsEmpty() ? GUID{} : text.ToGUID();
    return !text.IsEmpty();
}

void KxZoneSettings::DeleteDefault(const wchar_t* pName)
{
    if (m_pDefaultKey)
        m_pDefaultKey->DeleteValue(m_pDefaultKey->GetZoneValueName(m_prefix + pName, GetZoneArgument()));
}

bool KxZoneSettings::SetInt(const wchar_t* pName, int nValue)
{
    DeleteDefault(pName);
    return m_zoneKey.SetInt(pName, nValue, 0, 0);
}

bool KxZoneSettings::SetString(const wchar_t* pName, const KxString& value)
{
    DeleteDefault(pName);
    return m_zoneKey.SetString(pName, value, 0, L"", 0);
}

bool KxZoneSettings::SetBinary(const wchar_t* pName, const void* pData, int nSize)
{
    DeleteDefault(pName);
    return m_zoneKey.SetBinary(pName, pData, nSize, 0, 0);
}

bool KxZoneSettings::SetGUID(const wchar_t* pName, const GUID& guid)
{
    KxString text;
    text.SetGUID(&guid);
    // Stored as text because GetGUID reads text; SetString also removes the default.
    return SetString(pName, text);
}

bool KxZoneSettings::DeleteValue(const wchar_t* pName)
{
    // Without this the default would show through again after the deletion. The result tells about
    // the zone's own value alone.
    DeleteDefault(pName);
    return m_zoneKey.DeleteValue(pName);
}

bool KxZoneSettings::GetValueNames(KxStringArray& names, bool bClear) const
{
    m_zoneKey.GetValueNames(names, bClear);
    if (m_pDefaultKey)
    {
        // Must not clear, or the zone's own names just collected would be lost.
        m_pDefaultKey->GetValueNames(names, false);
        names.RemoveDuplicates();
    }
    return true;
}
