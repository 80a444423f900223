#pragma once

class KxString;

// What happens to whole zones of the settings store. The global zone is left alone: false.

// Everything but the target's identity and name becomes that of the other zone.
bool CopyZoneSettings(int nFromZone, int nToZone);
bool DeleteZoneSettings(int nZone, bool bFlag);   // the flag goes to the store

// Without a switch of the zone's own, the plug-in's list of switches counts, at that index.
bool IsZoneDSPEnabled(const KxString& name, int nIndex, int nZone);
void SetZoneDSPEnabled(bool bEnabled, const KxString& name, int nZone);
