/*
 * Copies, deletes and switches settings that belong to a zone, spread over its own key below
 * "Zones", the shared "Properties" key and the plug-ins' keys. Copying goes through a temporary
 * file and puts the target's identity back afterwards. The switch of a DSP plug-in is read from
 * the zone first and then from the plug-in's list.
 */
#include "output/ZoneMaintenance.h"

#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "output/KxZoneSettings.h"

namespace
{
constexpr const wchar_t* ZONE_GUID = L"Player Zone GUID";
constexpr const wchar_t* ZONE_NAME = L"Player Zone Name";

// The player keeps these under "Properties", with the zone behind each name.
constexpr const wchar_t* PROPERTIES[] = {
    L"Player Zone Associated DLNA Server ID (%s)",
    L"Player Zone Ignore DLNA Transport Events (%s)",
    L"Player Zone DLNA SetNextAVTransportURI Disabled (%s)",
    L"Player Zone GUID (%s)",
    L"Player Zone Hidden (%s)",
    L"Player Zone Name (%s)",
    L"Player Zone Named By User (%s)",
    L"Player Zone Timing (%s)",
    L"Player Zone Internal Volume Reference Level (%s)",
    L"Player Zone Loudness (%s)",
    L"Player Zone Startup Volume (%s)",
    L"Enable Volume When Bitstreaming (%s)",
    L"Player Zone - Shutdown Playback State (%s)",
    L"Player Zone - Shutdown Playback Mode (%s)",
    L"Player Zone - Shutdown Playback Mode Data (%s)",
    L"Playback - Continuous Play (%s)",
    L"Playback - Shuffle Play (%s)",
};
}   // namespace

static KxString GetZoneKey(int nZone)
{
    return FormatString(L"%s\\%d", L"Zones", nZone);
}

bool CopyZoneSettings(int nFromZone, int nToZone)
{
    if (nFromZone == KxZoneSettings::GLOBAL_ZONE || nToZone == KxZoneSettings::GLOBAL_ZONE)
        return false;
    const KxString file = KxFilename(KxFileSystem::GetTemporaryFilename(L"Zone Settings", L"ini")).GetLocalPath();
    bool bCopied = KxTools::ExchangeSettingsFile(true, file, GetZoneKey(nFromZone), nullptr, 0, false);
    if (bCopied)
    {
        // Has to be read before the import, which brings in the other zone's GUID and name. Both
        // may still lie in "Properties" instead of the zone's key, hence the default key.
        const KxZoneSettings before(nToZone, L"", L"Properties", L"");
        const KxString guid = before.GetString(ZONE_GUID, L"");
        const KxString name = before.GetString(ZONE_NAME, L"");
        bCopied = KxTools::ExchangeSettingsFile(false, file, GetZoneKey(nToZone), nullptr, 0, false);
        KxZoneSettings after(nToZone, L"", L"Properties", L"");
        // Done even when the import reports failure, since it may have replaced some values by
        // then. Writing also removes the copies in "Properties".
        after.SetString(ZONE_GUID, guid);
        after.SetString(ZONE_NAME, name);
    }
    KxFileSystem::DeleteFile(file);
    return bCopied;
}

bool DeleteZoneSettings(int nZone, bool bFlag)
{
    if (nZone == KxZoneSettings::GLOBAL_ZONE)
        return false;
    const KxString number = FormatString(L"%d", nZone);
    KxRegistryKey properties(L"Properties", true);
    for (const wchar_t* pName : PROPERTIES)
        properties.DeleteValue(FormatString(pName, number));
    // Read while the zone's key still exists; it goes at the end. A GUID "{AB}" has four
    // characters, so Mid(1, 2) leaves "AB" and the value deleted is "Player Zone - ID (uuid:AB)".
    const KxString guid = KxRegistryKey(GetZoneKey(nZone)).GetString(ZONE_GUID);   // in braces
    if (!guid.IsEmpty())
        properties.DeleteValue(FormatString(L"Player Zone - ID (%s)", L"uuid:" + guid.Mid(1, guid.GetLength() - 2)));
    return KxRegistryKey(L"Zones", true).DeleteSubKey(number, bFlag);
}

static KxString GetDSPKey(const KxString& name, int nZone)
{
    return GetZoneKey(nZone) + L"\\" + name;
}

bool IsZoneDSPEnabled(const KxString& name, int nIndex, int nZone)
{
    // -1 stands for "no switch of its own", so the zone's 0 still beats a 1 in the list.
    const int nEnabled = KxRegistryKey(GetDSPKey(name, nZone)).GetInt(L"Enabled", -1);
    if (nEnabled != -1)
        return nEnabled != 0;
    const KxString active = KxRegistryKey(L"Plugins\\DSP\\" + name).GetString(L"Active", L"", nZone);
    KxStringArray numbers;
    // Cuts at the semicolons: "1;0;1" gives three entries, and index 1 is off. Two semicolons in a
    // row still make an entry, so that later switches keep their index.
    for (int nStart = 0; nStart < active.GetLength();)
    {
        const int nFound = active.FindChar(';', nStart);
        const int nEnd = nFound < 0 ? active.GetLength() : nFound;
        numbers.Add(active.Mid(nStart, nEnd - nStart));
        nStart = nEnd + 1;
    }
    // An index outside the list counts as off. The number is cut to an integer, so "1.0" is on and
    // "0.5" is off.
    return nIndex >= 0 && nIndex < numbers.GetCount() && int(numbers[nIndex].ToDouble()) != 0;
}

void SetZoneDSPEnabled(bool bEnabled, const KxString& name, int nZone)
{
    // From here on the plug-in's list no longer counts for this zone, whichever value is stored.
    KxRegistryKey(GetDSPKey(name, nZone), true).SetInt(L"Enabled", bEnabled ? 1 : 0);
}
