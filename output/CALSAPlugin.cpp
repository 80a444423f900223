/*
 * Answers the host's commands and questions about the ALSA output: pause, settings dialog, device
 * list and choice of device. Settings are loaded from the store whenever they are needed; what the
 * object itself remembers is a device that could not be stored. SelectDevice leaves it in m_choice
 * and LoadSettings lays it over the stored settings. Because callers come from several threads,
 * m_choice is touched only under m_lock.
 */
#include "output/CALSAPlugin.h"

#include "KxCoreLib/system/KxLog.h"
#include "output/CALSADeviceList.h"
#include "output/CBrokenPipeGuard.h"
#include "output/CSettingsTurn.h"
#include "output/dialogs/CConfigureALSADlg.h"

CALSAPlugin::CALSAPlugin()
{
    // Gives the question for the container format an answer before the first Open.
    m_afOutput.Set(KX_CONTAINER_S16, 44100, 2, 0, false, KX_SUBFORMAT_NONE, true);
    m_nContainerFormat = m_afOutput.GetContainerFormat();
}

CALSAPlugin::~CALSAPlugin()
{
    CloseDevice();
}

int CALSAPlugin::SetPaused(bool bPaused)
{
    m_bPaused = bPaused;
    return 0;
}

// Runs on the thread of the caller until the dialog is closed. Other threads go on playing meanwhile, and delete the
// output when they are at the end: nothing here may belong to it.
int CALSAPlugin::Configure(int nZone, unsigned long nParent)
{
    const CSettingsTurn turn;
    if (!turn.IsMine())
        return -1;
    const CBrokenPipeGuard guard;
    KxLogScope log(LOG_CATEGORY, L"CALSAPlugin::DoCommand", false);
    log.LogA("KX_AUDIO_OUTPUT_COMMAND_CONFIGURE");
    CConfigureALSADlg dialog(CALSASettings::Load(nZone));
    KxWndPtr parent;
    parent.AttachHandle(nParent, true);
    const int nResult = dialog.DoModal(parent, {});
    if (nResult == KxPopupWnd::RESULT_OK)
        dialog.GetSettings().SaveMixer();
    // Only OK saves the mixer, but every result other than RESULT_NONE counts as success for the
    // host.
    return nResult == KxPopupWnd::RESULT_NONE ? -1 : 0;
}

int CALSAPlugin::DoCommand(int nCommand, intptr_t nArgument)
{
    switch (nCommand)
    {
    case KX_AUDIO_OUTPUT_COMMAND_PAUSE:
        return SetPaused(nArgument != 0);
    case KX_AUDIO_OUTPUT_COMMAND_FLUSH:
    case 2:
    case 3:
        return 0;
    case KX_AUDIO_OUTPUT_COMMAND_CONFIGURE:
        return Configure(m_nZone, static_cast<unsigned long>(nArgument));
    default:
        return -1;
    }
}

int CALSAPlugin::GetInformation(int nInfo, IKxDllString* pText)
{
    KxLogScope log(LOG_CATEGORY, L"CALSAPlugin::GetInformation", false);
    switch (nInfo)
    {
    case KX_AUDIO_OUTPUT_INFO_NAME:
        SetText(pText, L"ALSA");
        return 0;
    case 2:
        return 0;
    case 1:
    case 3:
    case 8:
        return 1;
    case KX_AUDIO_OUTPUT_INFO_IDENTITY:
        return GetIdentity(pText);
    case KX_AUDIO_OUTPUT_INFO_CONTAINER_FORMAT:
        return int(m_nContainerFormat);
    case KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST:
        log.LogA("KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST");
        // LoadSettings rather than CALSASettings::Load, so that the index also follows a choice
        // that could not be stored.
        SetText(pText, CALSADeviceList().ToText(LoadSettings().m_device));
        return 0;
    case KX_AUDIO_OUTPUT_INFO_DSD_FORM:
        return CALSASettings::Load(m_nZone).m_bOutputDSD ? 1 : 2;
    default:
        return KxAudioOutputBase::GetInformation(nInfo, pText);
    }
}

int CALSAPlugin::SetInformation(int nInfo, const wchar_t* pText)
{
    if (nInfo != KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST)
        return KxAudioOutputBase::SetInformation(nInfo, pText);
    KxLogScope log(LOG_CATEGORY, L"CALSAPlugin::SetInformation", false);
    log.LogA("KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST");
    return SelectDevice(pText ? KxString::TextToInt(pText) : 0);
}

CALSASettings CALSAPlugin::LoadSettings()
{
    CALSASettings settings = CALSASettings::Load(m_nZone);
    KxCriticalSectionLock lock(&m_lock);
    // If "hw:1,0" was chosen while "hw:2,0" was stored, it plays as long as "hw:2,0" is still the
    // stored device. Once "hw:3,0" is stored the comparison fails and "hw:3,0" plays.
    if (m_choice && m_choice->nZone == settings.m_nZone && m_choice->stored == settings.m_device)
        settings.m_device = m_choice->device;
    return settings;
}

void CALSAPlugin::SetChoice(const std::optional<CChoice>& choice)
{
    KxCriticalSectionLock lock(&m_lock);
    m_choice = choice;
}

int CALSAPlugin::SelectDevice(int nIndex)
{
    const CALSADeviceList devices;
    const bool bFound = nIndex >= 0 && nIndex < devices.m_names.GetCount();
    CALSASettings settings = CALSASettings::Load(m_nZone);
    // Copied before the new device overwrites it, because LoadSettings later compares the store
    // with this value.
    const KxString stored = settings.m_device;
    settings.m_device = bFound ? devices.m_names[nIndex] : KxString();
    // An index outside the list is never saved: the empty device goes only into m_choice, and the
    // stored one stays as it was.
    if (!bFound || !settings.Save())
    {
        SetChoice(CChoice{settings.m_nZone, stored, settings.m_device});
        return -1;
    }
    // The store now holds the device, so an older choice must not cover it.
    SetChoice({});
    settings.SaveMixer();
    return 0;
}
