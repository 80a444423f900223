/*
 * Turns calls on a registry-like key into calls on the settings store, where the key is no more
 * than a cleaned path. Names are converted to UTF-8 on the way in, and texts become shared texts
 * on the way out. Reads for a zone fall back to the value for all zones, while writes touch the
 * zone's own value only. Listing the subkeys also decides whether CopyValuesTo may run later.
 */
#include "platform/tools/RegistryKey.h"

#include "interfaces/IKxDllBuffer.h"
#include "platform/text/Utf8.h"
#include "platform/tools/SettingsStore.h"
#include "platform/tools/SharedText.h"

#include <algorithm>
#include <charconv>

namespace
{

std::string ToName(const wchar_t* pText)
{
    return pText ? ToUTF8(pText) : std::string();
}

// The values of one zone stand beside the others under names of their own: "Player Zone Name (3)".
std::string GetZoneName(const wchar_t* pName, int nZone)
{
    return nZone == 0 ? ToName(pName) : ToName(pName) + " (" + std::to_string(nZone) + ")";
}

// The zone's own value, else the one for all zones.
std::optional<SettingsValue> GetValue(const std::string& key, const wchar_t* pName, int nZone)
{
    std::optional<SettingsValue> value = GetSettingsStore().Get(key, GetZoneName(pName, nZone));
    // For zone 3 "Name (3)" is tried first, then "Name". Zone 0 has already asked for the plain
    // name.
    if (!value && nZone != 0)
        value = GetSettingsStore().Get(key, ToName(pName));
    return value;
}

int ParseInt(const std::string& text, int nDefault)
{
    int nResult = 0;
    const char* pEnd = text.data() + text.size();
    const auto [pStop, error] = std::from_chars(text.data(), pEnd, nResult);
    // The whole text must be a number that fits an int: "12" gives 12, but "12px", " 12", "+12"
    // and an empty text give the default.
    return error == std::errc() && pStop == pEnd ? nResult : nDefault;
}

KxLibraryText Join(const std::vector<std::string>& names, const wchar_t* pSeparator)
{
    std::string text;
    // The first name is known by its address, not by an empty result, so empty names keep their
    // separators: "a", "" and "b" joined with "," give "a,,b".
    for (const std::string& name : names)
        text += (&name == names.data() ? std::string() : ToName(pSeparator)) + name;
    return {CreateSharedText(text)};
}

}   // namespace

std::string CleanKeyPath(const wchar_t* pPath)
{
    std::string path;
    // A backslash is kept only after a different character, so "\A\\B\" becomes "A\B\" here and
    // loses the last one below. Backslashes alone leave an empty path.
    for (const char ch : ToName(pPath))
        if (ch != '\\' || (!path.empty() && path.back() != '\\'))
            path += ch;
    if (!path.empty() && path.back() == '\\')
        path.pop_back();
    return path;
}

RegistryKey::RegistryKey(const wchar_t* pPath) : m_path(CleanKeyPath(pPath)) {}

KxLibraryText RegistryKey::GetString(const wchar_t* pName, const wchar_t* pDefault, int nZone, const wchar_t*, int)
{
    const std::optional<SettingsValue> value = GetValue(m_path, pName, nZone);
    if (value && std::holds_alternative<std::string>(*value))
        return {CreateSharedText(std::get<std::string>(*value))};
    // A number is given out in decimal. Bytes have no text form and lead to the default, as a
    // missing value does.
    if (value && std::holds_alternative<int>(*value))
        return {CreateSharedText(std::to_string(std::get<int>(*value)))};
    return {CreateSharedText(std::wstring_view(pDefault ? pDefault : L""))};
}

int RegistryKey::GetInt(const wchar_t* pName, int nDefault, int nZone, int)
{
    const std::optional<SettingsValue> value = GetValue(m_path, pName, nZone);
    if (value && std::holds_alternative<int>(*value))
        return std::get<int>(*value);
    if (value && std::holds_alternative<std::string>(*value))
        return ParseInt(std::get<std::string>(*value), nDefault);
    return nDefault;
}

bool RegistryKey::GetBinary(const wchar_t* pName, IKxDllBuffer* pBuffer, int nZone, int)
{
    const std::optional<SettingsValue> value = GetValue(m_path, pName, nZone);
    // Numbers and texts are not converted to bytes; they fail like a missing value.
    if (!pBuffer || !value || !std::holds_alternative<std::vector<uint8_t>>(*value))
        return false;
    const auto& bytes = std::get<std::vector<uint8_t>>(*value);
    pBuffer->SetSize(static_cast<int64_t>(bytes.size()));
    // The size is read back because the copy would run past the end of a buffer that did not grow.
    if (pBuffer->GetSize() != static_cast<int64_t>(bytes.size()))
        return false;
    std::copy(bytes.begin(), bytes.end(), pBuffer->GetData());
    return true;
}

bool RegistryKey::SetString(const wchar_t* pName, const wchar_t* pValue, int nZone, const wchar_t*, int)
{
    // A null value is stored as an empty text; it does not delete the value.
    return GetSettingsStore().Set(m_path, GetZoneName(pName, nZone), ToName(pValue));
}

bool RegistryKey::SetInt(const wchar_t* pName, int nValue, int nZone, int)
{
    return GetSettingsStore().Set(m_path, GetZoneName(pName, nZone), nValue);
}

bool RegistryKey::SetBinary(const wchar_t* pName, const void* pData, int nSize, int nZone, int)
{
    // Size 0 may come with a null pointer and stores an empty value.
    if (nSize < 0 || (nSize > 0 && !pData))
        return false;
    const auto* pBytes = static_cast<const uint8_t*>(pData);
    return GetSettingsStore().Set(m_path, GetZoneName(pName, nZone), std::vector<uint8_t>(pBytes, pBytes + nSize));
}

KxLibraryText RegistryKey::GetSubKeyNames(const wchar_t* pSeparator)
{
    std::vector<std::string> names;
    // Each listing sets the flag anew. After one with a read error CopyValuesTo refuses, until a
    // later listing succeeds.
    m_bAllListed = GetSettingsStore().ReadAtOnce([&] { names = GetSettingsStore().GetSubKeys(m_path); });
    return Join(names, pSeparator);
}

KxLibraryText RegistryKey::GetValueNames(const wchar_t* pSeparator)
{
    return Join(GetSettingsStore().GetValueNames(m_path), pSeparator);
}

bool RegistryKey::DeleteValue(const wchar_t* pName)
{
    // There is no zone here: to delete a zone's value, pass the full name, as GetZoneValueName
    // builds it.
    return GetSettingsStore().DeleteValue(m_path, ToName(pName));
}

bool RegistryKey::DeleteAllValues()
{
    return GetSettingsStore().DeleteValues(m_path);
}

bool RegistryKey::DeleteSubKey(const wchar_t* pName, bool)
{
    // The name may lead down several levels; "A\B" deletes B and what is below it, but leaves A.
    const std::string name = CleanKeyPath(pName);
    // An empty name would delete this key itself.
    return !name.empty() && GetSettingsStore().DeleteKey(JoinKeyPath(m_path, name));
}

bool RegistryKey::Exists()
{
    return GetSettingsStore().KeyExists(m_path);
}

KxLibraryText RegistryKey::GetZoneValueName(const wchar_t* pName, int nZone)
{
    return {CreateSharedText(GetZoneName(pName, nZone))};
}

bool RegistryKey::CopyValuesTo(IKxRegistryKey* pTarget, bool, bool)
{
    // All keys come from this library.
    auto* pKey = static_cast<RegistryKey*>(pTarget);
    SettingsStore& store = GetSettingsStore();
    // Each early return below leaves the transaction without a commit, so unless an outer one is
    // open, the target gets all values or stays as it was.
    SettingsStore::CTransaction transaction(store);
    if (!pKey || !m_bAllListed || !transaction || !store.CreateKey(pKey->m_path))
        return false;
    // The names are a finished list before the first write. Values that only the target has are
    // kept; those of the same name are overwritten.
    for (const std::string& name : store.GetValueNames(m_path))
    {
        const std::optional<SettingsValue> value = store.Get(m_path, name);
        if (!value || !store.Set(pKey->m_path, name, *value))
            return false;
    }
    // This also fails after a read error since the start, so a list of names that ended early is
    // not taken for a full copy.
    return transaction.Commit();
}
