/*
 * Collects the PCM playback devices from ALSA's name hints and gives them out as text. The
 * constructor does the whole enumeration and fills two parallel arrays; the other methods only
 * read them. An object is therefore a snapshot, and a device that appears later is seen only by a
 * new one.
 */
#include "output/CALSADeviceList.h"

#include "KxCoreLib/system/KxLog.h"

#include <algorithm>
#include <alsa/asoundlib.h>
#include <memory>

namespace
{

// ALSA allocates each hint text with malloc and leaves it to the caller, so it must go back
// through free, not delete.
struct Free
{
    void operator()(char* pText) const { free(pText); }
};
using HintText = std::unique_ptr<char, Free>;

HintText GetHint(const void* pHint, const char* pId)
{
    return HintText(snd_device_name_get_hint(pHint, pId));
}

bool CanPlay(const char* pName, const char* pDirection)
{
    if (!pName || strcmp(pName, "null") == 0 || strncasecmp(pName, "dsnoop:", 7) == 0)
        return false;
    // Without a direction a device works both ways.
    return !pDirection || (strcasecmp(pDirection, "null") != 0 && strcasecmp(pDirection, "Input") != 0);
}

KxString CleanDescription(const char* pDescription)
{
    KxString description;
    if (!pDescription || strcasecmp(pDescription, "null") == 0)
        return description;
    description.SetNarrow(pDescription);
    description.Replace(L"\n", L". ");
    description.Replace(L"S/PDIF", L"SPDIF");
    description.Replace(L"\\", L"/");
    return description;
}

}   // namespace

CALSADeviceList::CALSADeviceList()
{
    KxLogScope log(64, L"CConfigureALSADlg::GetDeviceList", false);
    void** ppHints = nullptr;
    if (snd_device_name_hint(-1, "pcm", &ppHints) != 0)
    {
        log.Log(L"Failed to get device hints for pcm card types, check your permissions!");
        return;
    }
    for (void** ppHint = ppHints; *ppHint; ppHint++)
    {
        const HintText pName = GetHint(*ppHint, "NAME");
        // The temporary with the direction lives until the condition is evaluated, so its pointer
        // stays valid inside CanPlay.
        if (!CanPlay(pName.get(), GetHint(*ppHint, "IOID").get()))
            continue;
        KxString name;
        name.SetNarrow(pName.get());
        m_names.Add(name);
        // Added even when empty: a skipped description would shift all later ones against their
        // names.
        m_descriptions.Add(CleanDescription(GetHint(*ppHint, "DESC").get()));
    }
    snd_device_name_free_hint(ppHints);
    log.LogFormatA("Found %d ALSA devices", m_names.GetCount());
}

int CALSADeviceList::GetSelectedDeviceIndex(const KxString& device) const
{
    return std::max(0, m_names.Find(device));
}

KxString CALSADeviceList::ToText(const KxString& selectedDevice) const
{
    constexpr const wchar_t* SEPARATOR = L"\1";
    KxString names;
    names.SetNumberInt(GetSelectedDeviceIndex(selectedDevice));
    // With "default" and "hw:1,0" listed and the second selected, the first token is 1, default
    // and hw:1,0, joined by the separator. An empty list leaves just "0".
    if (m_names.GetCount() > 0)
        names += SEPARATOR + m_names.Join(SEPARATOR);
    KxString text;
    text.AppendLengthPrefixed(names);
    text.AppendLengthPrefixed(m_descriptions.Join(SEPARATOR));
    return text;
}
