#pragma once

#include "KxCoreLib/text/KxStringArray.h"

// The PCM devices that can play, in ALSA's order. Both arrays have the same length; a description may be empty.
struct CALSADeviceList
{
    KxStringArray m_names;
    KxStringArray m_descriptions;

    CALSADeviceList();
    // 0 for a device that is not in the list.
    int GetSelectedDeviceIndex(const KxString& device) const;
    // The index of the device and all names, then all descriptions, as two length-prefixed tokens.
    KxString ToText(const KxString& selectedDevice) const;
};
