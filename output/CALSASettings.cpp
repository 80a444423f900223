/*
 * Keeps a zone's ALSA choices in the zone settings and works out which sound card's mixer goes
 * with the chosen device. Load and Save use the same keys, so a key changed in one must change in
 * the other. SaveMixer is a separate step, because it has to open the device or fall back on its
 * name to learn the card. It takes the device from m_device and stores a card number, or -1 when
 * none is found.
 */
#include "output/CALSASettings.h"

#include "KxCoreLib/system/KxLog.h"
#include "output/KxZoneSettings.h"

#include <alsa/asoundlib.h>

namespace
{

constexpr uint32_t LOG_CATEGORY = 64;
constexpr const wchar_t* SECTION = L"ALSA";

// The card that a name like "hw:CARD=x,DEV=0" holds, without opening the device.
int GetCardFromName(KxString name)
{
    // A name without this part, such as "hw:0", gives -1 here.
    if (!name.DeleteBeforeText(L"CARD="))
        return -1;
    name.DeleteAfterChar(L',', true);
    KxOwnedPtr<char> pCard;
    name.ToNarrow(pCard, 0);
    const int nCard = snd_card_get_index(pCard);
    return nCard >= 0 ? nCard : -1;
}

int GetCardFromDevice(snd_pcm_t* pPcm, KxLogScope& log)
{
    snd_pcm_info_t* pInfo = nullptr;
    if (snd_pcm_info_malloc(&pInfo) < 0)
    {
        log.Log(L"Searching for associated PCM mixer, failed to allocate playback info structure");
        return -1;
    }
    log.Log(L"Searching for associated PCM mixer. allocated pcm info structure");
    // The card comes from the opened device itself, so this also works for names that mention no
    // card.
    const int nCard = snd_pcm_info(pPcm, pInfo) == 0 ? snd_pcm_info_get_card(pInfo) : -1;
    snd_pcm_info_free(pInfo);
    return nCard;
}

int FindMixerCard(KxString name, KxLogScope& log)
{
    if (name.IsEmpty())
        return -1;
    // "front:CARD=x,DEV=0" becomes "hw:CARD=x,DEV=0"; the card part stays intact for
    // GetCardFromName.
    name.Replace(L"front:", L"hw:");
    KxOwnedPtr<char> pName;
    name.ToNarrow(pName, 0);

    // A device that plays is busy for others; waiting for it would hang the caller.
    snd_pcm_t* pPcm = nullptr;
    const int nError = snd_pcm_open(&pPcm, pName, SND_PCM_STREAM_PLAYBACK, SND_PCM_NONBLOCK);
    int nCard = -1;
    if (nError < 0)
    {
        log.LogFormat(L"Searching for associated PCM mixer, failed to open audio pcm device %s", snd_strerror(nError));
        // A busy device does exist, so its name can still tell the card. After other errors the
        // result stays -1.
        if (nError == -EBUSY || nError == -EAGAIN)
            nCard = GetCardFromName(name);
    }
    else
    {
        log.LogFormat(L"Searching for associated PCM mixer, opened audio pcm device %s", name);
        nCard = GetCardFromDevice(pPcm, log);
        snd_pcm_close(pPcm);
    }
    if (nCard != -1)
        log.LogFormat(L"Using mixer device %d for audio pcm device %s", nCard, name);
    return nCard;
}

}   // namespace

// The log names the dialog in which people change these settings.

CALSASettings CALSASettings::Load(int nZone)
{
    KxLogScope log(LOG_CATEGORY, L"CConfigureALSADlg::CConfigureALSADlg", false);
    const KxZoneSettings stored(nZone, SECTION, L"", L"");
    CALSASettings settings;
    settings.m_device = stored.GetString(L"Output Descriptor", L"");
    // The defaults of the struct stand in for a value that is not stored: 400000 here and 100000
    // for the period.
    settings.m_nBufferTime = stored.GetInt(L"Buffer Time", settings.m_nBufferTime);
    settings.m_nPeriodTime = stored.GetInt(L"Period Time", settings.m_nPeriodTime);
    settings.m_bOutputDSD = stored.GetInt(L"Output DSD", 0) != 0;
    settings.m_nOutputFormat = stored.GetInt(L"ALSA Output Format", 0);
    settings.m_nZone = nZone;
    log.LogFormatA("Loaded ALSA zone %d", nZone);
    return settings;
}

bool CALSASettings::Save() const
{
    KxLogScope log(LOG_CATEGORY, L"CConfigureALSADlg::Save", false);
    KxZoneSettings stored(m_nZone, SECTION, L"", L"");
    // The first failure ends it: each value would wait anew for another program that holds the settings.
    const bool bStored = stored.SetString(L"Output Descriptor", m_device) &&
                         stored.SetInt(L"Buffer Time", m_nBufferTime) && stored.SetInt(L"Period Time", m_nPeriodTime) &&
                         stored.SetInt(L"Output DSD", m_bOutputDSD ? 1 : 0) &&
                         stored.SetInt(L"ALSA Output Format", m_nOutputFormat);
    if (!bStored)
        log.Log(L"The settings could not be stored");
    return bStored;
}

// A result of -1 is stored too, so that the card of an earlier device does not stay behind.
void CALSASettings::SaveMixer() const
{
    KxLogScope log(LOG_CATEGORY, L"CConfigureALSADlg::Save", false);
    const int nCard = FindMixerCard(m_device, log);
    KxZoneSettings(m_nZone, SECTION, L"", L"").SetInt(L"Mixer Device", nCard);
}
