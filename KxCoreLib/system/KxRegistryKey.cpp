#include "KxCoreLib/system/KxRegistryKey.h"

#include "KxCoreLib/formats/KxDateText.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxStringArray.h"

#include <cstring>

static constexpr wchar_t NAME_SEPARATOR[] = L"\x1";

KxRegistryKey::KxRegistryKey(const wchar_t* pPath, bool bCreate, uint32_t nAccess)
    : m_pKey(KxTools::CreateRegistryKey(pPath, bCreate, nAccess), KxOwnedPtr<IKxRegistryKey>::OWNED)
{
}

KxRegistryKey::KxRegistryKey(void* pSource, intptr_t nValue)
    : m_pKey(KxTools::CreateRegistryKeyFrom(pSource, nValue), KxOwnedPtr<IKxRegistryKey>::OWNED)
{
}

KxString KxRegistryKey::GetString(const wchar_t* pName, const KxString& fallback, int nZone, const KxString& extra,
                                  int nExtra) const
{
    return IsOpen() ? TakeDllText(m_pKey->GetString(pName, fallback, nZone, extra, nExtra).m_pText) : fallback;
}

int KxRegistryKey::GetInt(const wchar_t* pName, int nDefault, int nZone, int nExtra) const
{
    return IsOpen() ? m_pKey->GetInt(pName, nDefault, nZone, nExtra) : nDefault;
}

bool KxRegistryKey::GetBinary(const wchar_t* pName, KxBuffer& buffer, int nZone, int nExtra) const
{
    if (!IsOpen())
        return false;
    buffer.Empty();
    KxDllBuffer target(buffer);
    return m_pKey->GetBinary(pName, &target, nZone, nExtra);
}

bool KxRegistryKey::GetBinaryData(const wchar_t* pName, void* pDestination, int* pSize, int nZone, int nExtra) const
{
    KxBuffer value;
    if (!GetBinary(pName, value, nZone, nExtra) || value.GetSize() > *pSize)
        return false;
    *pSize = int(value.GetSize());
    if (*pSize > 0)
        memcpy(pDestination, value.GetData(), size_t(*pSize));
    return true;
}

bool KxRegistryKey::GetGUID(const wchar_t* pName, GUID& guid, int nZone) const
{
    const KxString value = GetString(pName, KxString(), nZone);
    guid = value.IsEmpty() ? GUID{} : value.ToGUID();
    return !value.IsEmpty();
}

bool KxRegistryKey::SetString(const wchar_t* pName, const wchar_t* pValue, int nZone, const wchar_t* pExtra, int nExtra)
{
    return IsOpen() && m_pKey->SetString(pName, pValue, nZone, pExtra, nExtra);
}

bool KxRegistryKey::SetInt(const wchar_t* pName, int nValue, int nZone, int nExtra)
{
    return IsOpen() && m_pKey->SetInt(pName, nValue, nZone, nExtra);
}

bool KxRegistryKey::SetBinary(const wchar_t* pName, const void* pData, int nSize, int nZone, int nExtra)
{
    return IsOpen() && m_pKey->SetBinary(pName, pData, nSize, nZone, nExtra);
}

void KxRegistryKey::SetGUID(const wchar_t* pName, const GUID* pGuid, int nZone)
{
    KxString guid;
    guid.SetGUID(pGuid);
    SetString(pName, guid, nZone);
}

bool KxRegistryKey::GetNames(KxLibraryText (IKxRegistryKey::*pList)(const wchar_t*), KxStringArray& names,
                             bool bClear) const
{
    if (bClear)
        names.RemoveAll();
    if (!IsOpen())
        return false;
    KxStringArray found;
    found.Split(TakeDllText((m_pKey.Get()->*pList)(NAME_SEPARATOR).m_pText), NAME_SEPARATOR);
    for (const KxString& name : found)
        names.Add(name);
    return true;
}

bool KxRegistryKey::GetSubKeyNames(KxStringArray& names, bool bClear) const
{
    return GetNames(&IKxRegistryKey::GetSubKeyNames, names, bClear);
}

bool KxRegistryKey::GetValueNames(KxStringArray& names, bool bClear) const
{
    return GetNames(&IKxRegistryKey::GetValueNames, names, bClear);
}

bool KxRegistryKey::DeleteValue(const wchar_t* pName)
{
    return IsOpen() && m_pKey->DeleteValue(pName);
}

bool KxRegistryKey::DeleteAllValues()
{
    return IsOpen() && m_pKey->DeleteAllValues();
}

bool KxRegistryKey::DeleteSubKey(const KxString& name, bool bFlag)
{
    return IsOpen() && m_pKey->DeleteSubKey(name, bFlag);
}

bool KxRegistryKey::CopyValuesTo(const KxRegistryKey& target, bool bFirst, bool bSecond) const
{
    return IsOpen() && m_pKey->CopyValuesTo(target.m_pKey, bFirst, bSecond);
}

KxString KxRegistryKey::GetZoneValueName(const wchar_t* pName, int nZone) const
{
    return IsOpen() ? TakeDllText(m_pKey->GetZoneValueName(pName, nZone).m_pText) : KxString(pName);
}

int KxRegistryKey::CallSlot13()
{
    return IsOpen() ? m_pKey->CallSlot13() : 0;
}

KxString KxRegistryKey::CallSlot14()
{
    return IsOpen() ? TakeDllText(m_pKey->CallSlot14().m_pText) : KxString();
}

bool KxRegistryKey::Exists() const
{
    return IsOpen() && m_pKey->Exists();
}

int KxRegistryKey::CallSlot17(void* pArgument)
{
    return IsOpen() ? m_pKey->CallSlot17(pArgument) : -1;
}

bool KxRegistryKey::CallSlot18(const KxString& text)
{
    return IsOpen() && m_pKey->CallSlot18(text);
}

bool KxRegistryKey::CallSlot19(const KxString& text)
{
    return IsOpen() && m_pKey->CallSlot19(text);
}

bool KxRegistryKey::CallSlot20(void* pArgument, const KxString& text, bool bFirst, bool bSecond)
{
    return IsOpen() && m_pKey->CallSlot20(pArgument, text, bFirst, bSecond);
}

bool KxRegistryKey::MoveTree(const KxString& source, const KxString& target)
{
    const auto childOf = [](KxString path, const KxString& name)
    {
        path.EnsureTrailingBackslash();
        path += name;
        return path;
    };
    // A key moved into itself would be deleted together with its copy.
    if (childOf(target, KxString()).StartsWith(childOf(source, KxString()), true))
        return false;
    KxRegistryKey sourceKey(source);
    KxStringArray names;
    sourceKey.GetSubKeyNames(names);
    bool bMoved = true;
    for (const KxString& name : names)
        bMoved &= MoveTree(childOf(source, name), childOf(target, name));
    if (!sourceKey.CopyValuesTo(KxRegistryKey(target)) || !bMoved)
        return false;

    KxStringArray path;
    path.SplitByChar(source, L'\\');
    const int nLast = path.GetCount() - 1;
    if (nLast < 0 || path[nLast].IsEmpty())
        return false;
    const KxString name = path[nLast];
    path.RemoveAt(nLast);
    return KxRegistryKey(path.Join(L"\\")).DeleteSubKey(name, false);
}

bool KxRegistryKey::IsPeriodicTaskDue(const wchar_t* pName, bool bFirstTime, double fDays)
{
    const double fLast = GetString(pName).ToDouble();
    // Asked this way round, a time that is not a number is not due.
    if (fLast != 0 && !(GetDaysSinceDate(fLast) >= fDays))
        return false;
    SetString(pName, DateToNumberText(GetCurrentDate()));
    return fLast != 0 || bFirstTime;
}
