#include "output/KxZoneSettings.h"

#include "KxCoreLib/text/KxStringArray.h"

static KxString GetKeyPath(int nZone, const KxString& strSection)
{
    KxString strPath;
    if (nZone == KxZoneSettings::GLOBAL_ZONE)
        strPath.Format(L"%s\\Global", L"Zones");
    else
        strPath.Format(L"%s\\%d", L"Zones", nZone);
    if (!strSection.IsEmpty())
        strPath += L"\\" + strSection;
    return strPath;
}

KxZoneSettings::KxZoneSettings(int nZone, const KxString& strSection, const KxString& strDefaultKey,
                               const KxString& strPrefix)
    : m_nZone(nZone), m_zoneKey(GetKeyPath(nZone, strSection), false, 0), m_strPrefix(strPrefix)
{
    if (!strDefaultKey.IsEmpty())
        m_pDefaultKey.Own(new KxRegistryKey(strDefaultKey, false, 0));
}

int KxZoneSettings::GetInt(const wchar_t* pName, int nDefault) const
{
    if (m_pDefaultKey)
        nDefault = m_pDefaultKey->GetInt(m_strPrefix + pName, nDefault, GetZoneArgument(), 0);
    return m_zoneKey.GetInt(pName, nDefault, 0, 0);
}

KxString KxZoneSettings::GetString(const wchar_t* pName, const KxString& strDefault) const
{
    KxString strValue = strDefault;
    if (m_pDefaultKey)
        strValue = m_pDefaultKey->GetString(m_strPrefix + pName, strDefault, GetZoneArgument(), L"", 0);
    return m_zoneKey.GetString(pName, strValue, 0, L"", 0);
}

bool KxZoneSettings::GetBinaryData(const wchar_t* pName, void* pBuffer, int& nSize) const
{
    if (m_zoneKey.GetBinaryData(pName, pBuffer, &nSize, 0, 0))
        return true;
    return m_pDefaultKey && m_pDefaultKey->GetBinaryData(m_strPrefix + pName, pBuffer, &nSize, GetZoneArgument(), 0);
}

bool KxZoneSettings::GetBinary(const wchar_t* pName, KxBuffer& buffer) const
{
    return m_zoneKey.GetBinary(pName, buffer, 0, 0);
}

bool KxZoneSettings::GetGUID(const wchar_t* pName, GUID& guid) const
{
    const KxString strText = GetString(pName, L"");
    guid = strText.IsEmpty() ? GUID{} : strText.ToGUID();
    return !strText.IsEmpty();
}

void KxZoneSettings::DeleteDefault(const wchar_t* pName)
{
    if (m_pDefaultKey)
        m_pDefaultKey->DeleteValue(m_pDefaultKey->GetZoneValueName(m_strPrefix + pName, GetZoneArgument()));
}

bool KxZoneSettings::SetInt(const wchar_t* pName, int nValue)
{
    DeleteDefault(pName);
    return m_zoneKey.SetInt(pName, nValue, 0, 0);
}

bool KxZoneSettings::SetString(const wchar_t* pName, const KxString& strValue)
{
    DeleteDefault(pName);
    return m_zoneKey.SetString(pName, strValue, 0, L"", 0);
}

bool KxZoneSettings::SetBinary(const wchar_t* pName, const void* pData, int nSize)
{
    DeleteDefault(pName);
    return m_zoneKey.SetBinary(pName, pData, nSize, 0, 0);
}

bool KxZoneSettings::SetGUID(const wchar_t* pName, const GUID& guid)
{
    KxString strText;
    strText.SetGUID(&guid);
    return SetString(pName, strText);
}

bool KxZoneSettings::DeleteValue(const wchar_t* pName)
{
    DeleteDefault(pName);
    return m_zoneKey.DeleteValue(pName);
}

bool KxZoneSettings::GetValueNames(KxStringArray& names, bool bClear) const
{
    m_zoneKey.GetValueNames(names, bClear);
    if (m_pDefaultKey)
    {
        m_pDefaultKey->GetValueNames(names, false);
        names.RemoveDuplicates();
    }
    return true;
}
