/*
 * Puts audio formats and failures of ALSA devices into words for the user, where possible with an
 * option that helps. The explanations open the device again through TryDevice, which first clears
 * t_alsaReason; NoteAlsaMessage, which has the form of an ALSA error handler, fills it, and
 * DescribeFailure reads it on the same thread. If a device opens but refuses a format, its single
 * abilities are tested to choose the advice. An open device is held in a Pcm and has to be
 * released before the hardware beneath it is opened.
 */
#include "host/DeviceReport.h"

#include "interfaces/KxAudioFormat.h"

#include <alsa/asoundlib.h>
#include <filesystem>
#include <memory>
#include <unistd.h>

namespace
{

bool IsDoP(const KxAudioFormat& format)
{
    return format.IsExtensible(KX_SUBFORMAT_DOP) || format.IsExtensible(KX_SUBFORMAT_DOP_FIXED_MARKER);
}

std::string DescribeRate(double fHertz)
{
    char szRate[32];
    const bool bMega = fHertz >= 1e6;
    // Six significant digits without trailing zeros: 44100 gives "44.1 kHz" and 2822400 gives
    // "2.8224 MHz".
    snprintf(szRate, sizeof szRate, "%.6g %s", fHertz / (bMega ? 1e6 : 1e3), bMega ? "MHz" : "kHz");
    return szRate;
}

std::string DescribeSamples(const KxAudioFormat& format)
{
    if (format.IsNativeDSD())   // eight bits a byte
        return "DSD, " + DescribeRate(format.m_nRate * 8.0);
    // A frame carries 16 bits of DSD for each channel, so 176,400 frames a second are 2.8224 MHz.
    if (IsDoP(format))
        return "DSD over PCM, " + DescribeRate(format.m_nRate * 16.0);
    // Samples of 24 bits in a container of 32 are described as 24; without a number of valid bits
    // the size of the container counts.
    const int nBits = format.m_nValidBits != 0 ? format.m_nValidBits : format.m_nBitsPerSample;
    return std::to_string(nBits) + (format.IsFloat() ? " bits float, " : " bits, ") + DescribeRate(format.m_nRate);
}

thread_local std::string t_alsaReason;   // for the last device that was tried

// As it comes, ALSA's default device is that of the first card.
bool IsDefaultUntouched()
{
    snd_config_t *pDefault, *pCard;
    const char* pName;
    long nCard;
    // The update loads the configuration that the searches read, so it comes first. A default
    // device defined in any other way, such as by a block of its own, fails one of these steps and
    // counts as changed.
    return snd_config_update() >= 0 && snd_config_search(snd_config, "pcm.default", &pDefault) == 0 &&
           snd_config_get_string(pDefault, &pName) == 0 && strcmp(pName, "cards.pcm.default") == 0 &&
           snd_config_search(snd_config, "defaults.pcm.card", &pCard) == 0 &&
           snd_config_get_integer(pCard, &nCard) == 0 && nCard == 0;
}

// Why ALSA's default device finds nothing to play on where there is something. ALSA itself passes it over.
std::string FindHiddenSound()
{
    if (getenv("PULSE_SERVER"))
        return "ALSA does not reach the sound server that PULSE_SERVER names";
    // With an error code, a missing directory gives an empty loop instead of an exception.
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator("/dev/snd", error))
        if (entry.path().filename().string().starts_with("controlC") && access(entry.path().c_str(), R_OK | W_OK) != 0)
            return "this user may not open " + entry.path().string();
    return "";
}

using Pcm = std::unique_ptr<snd_pcm_t, int (*)(snd_pcm_t*)>;

// For these names ALSA may convert; others are opened without conversion, so that tests show what
// the device itself takes.
bool IsConverter(const std::string& device)
{
    return device.starts_with("plughw:") || device.starts_with("dmix:");
}

// Opens it as the output does, but does not wait for a device that plays for somebody else.
int TryDevice(const std::string& device, Pcm& pPcm)
{
    const int nMode =
        IsConverter(device) ? 0 : SND_PCM_NO_AUTO_RESAMPLE | SND_PCM_NO_AUTO_CHANNELS | SND_PCM_NO_AUTO_FORMAT;
    snd_pcm_t* pOpened = nullptr;
    // Cleared before opening, so that a message from an earlier device is not taken for the cause.
    t_alsaReason.clear();
    const int nError = snd_pcm_open(&pOpened, device.c_str(), SND_PCM_STREAM_PLAYBACK, nMode | SND_PCM_NONBLOCK);
    // Closes what pPcm held before. After a failure it is empty, so callers have to look at the
    // result before they use it.
    pPcm.reset(nError < 0 ? nullptr : pOpened);
    return nError;
}

std::string DescribeFailure(const std::string& device, int nError)
{
    const std::string failure = "The device " + device + " does not open: ";
    // Looks for hidden sound only if the unchanged default device was not found; any other error
    // is told in ALSA's words.
    if (nError == -ENOENT && device == "default" && IsDefaultUntouched())
        if (const std::string hidden = FindHiddenSound(); !hidden.empty())
            return failure + hidden + ".";
    const std::string reason = t_alsaReason.empty() ? "" : "\nALSA tells: " + t_alsaReason + ".";
    return failure + snd_strerror(nError) + "." + reason;
}

// Starts from all that the device can do and tests one property. Each call begins anew, so two
// successes do not prove that both values work together.
template <class Test, class... Values>
bool Takes(snd_pcm_t* pPcm, Test test, Values... values)
{
    snd_pcm_hw_params_t* pParameters;
    snd_pcm_hw_params_alloca(&pParameters);
    return snd_pcm_hw_params_any(pPcm, pParameters) >= 0 && test(pPcm, pParameters, values...) == 0;
}

// kxplay makes one frame of PCM from eight bits of DSD.
bool TakesAsPCM(snd_pcm_t* pPcm, const KxAudioFormat& dsd)
{
    // Native DSD counts bytes, so its rate is already that of the PCM. A frame of DoP holds two
    // bytes for each channel: 176,400 become 352,800. The 0 asks for exactly this rate.
    return Takes(pPcm, snd_pcm_hw_params_test_rate, IsDoP(dsd) ? 2 * dsd.m_nRate : dsd.m_nRate, 0);
}

// The output chooses no float by itself.
bool NeedsFloat(snd_pcm_t* pPcm, const KxAudioFormat& format)
{
    // A single integer format that the device takes is enough to rule out float as the remedy.
    for (const snd_pcm_format_t nFormat :
         {SND_PCM_FORMAT_S32_LE, SND_PCM_FORMAT_S24_3LE, SND_PCM_FORMAT_S24_LE, SND_PCM_FORMAT_S16_LE})
        if (Takes(pPcm, snd_pcm_hw_params_test_format, nFormat))
            return false;
    return Takes(pPcm, snd_pcm_hw_params_test_format, SND_PCM_FORMAT_FLOAT_LE) &&
           Takes(pPcm, snd_pcm_hw_params_test_rate, format.m_nRate, 0) &&
           Takes(pPcm, snd_pcm_hw_params_test_channels, format.m_nChannels);
}

// Card and device, as in "hw:0,0"; empty when the device has no hardware of its own.
std::string FindHardware(snd_pcm_t* pPcm)
{
    snd_pcm_info_t* pInfo;
    snd_pcm_info_alloca(&pInfo);
    // A card number below zero means that no card belongs to the device.
    if (snd_pcm_info(pPcm, pInfo) < 0 || snd_pcm_info_get_card(pInfo) < 0)
        return "";
    return std::to_string(snd_pcm_info_get_card(pInfo)) + "," + std::to_string(snd_pcm_info_get_device(pInfo));
}

// ALSA's conversion mixes nothing: channels that the hardware does not have are lost.
bool HasChannels(const std::string& hardware, unsigned nChannels)
{
    Pcm pPcm(nullptr, snd_pcm_close);
    // Up to two channels it is enough that the device opens; more are tested. A device still held
    // open by the caller could be busy here.
    return TryDevice("hw:" + hardware, pPcm) == 0 &&
           (nChannels <= 2 || Takes(pPcm.get(), snd_pcm_hw_params_test_channels, nChannels));
}

}   // namespace

void NoteAlsaMessage(const char*, int, const char*, int, const char* pFormat, ...)
{
    char szText[1000];
    va_list arguments;
    va_start(arguments, pFormat);
    // Cuts a longer message to 999 characters and still ends it with a zero.
    vsnprintf(szText, sizeof szText, pFormat, arguments);
    va_end(arguments);
    // The cause comes first; but for a mistake in a configuration file, the name of that file comes later.
    if (t_alsaReason.empty() || (!strchr(t_alsaReason.c_str(), '/') && strchr(szText, '/')))
        t_alsaReason.assign(szText, strcspn(szText, "\n"));
}

std::string DescribeFormat(const KxAudioFormat& format)
{
    const int nChannels = format.m_nChannels;
    // Gives, for example, "24 bits, 96 kHz, stereo".
    return DescribeSamples(format) + ", " +
           (nChannels == 1   ? "mono"
            : nChannels == 2 ? "stereo"
                             : std::to_string(nChannels) + " channels");
}

std::string GetOpenedDevice(const std::string& device)
{
    // An empty name and "hw:0,0" both lead to the default device; other names pass unchanged.
    return device.empty() || device == "hw:0,0" ? "default" : device;
}

bool LeavesOutChannels(const std::string& device, const KxAudioFormat& format)
{
    Pcm pPcm(nullptr, snd_pcm_close);
    // The name and the channels are checked first, so that a device is opened only if the answer
    // depends on it.
    if (!IsConverter(device) || format.m_nChannels <= 2 || TryDevice(device, pPcm) < 0)
        return false;
    const std::string hardware = FindHardware(pPcm.get());
    // Released first, because HasChannels opens the same hardware, which may allow only one user
    // at a time.
    pPcm.reset();
    return !hardware.empty() && !HasChannels(hardware, format.m_nChannels);
}

bool HasSound()
{
    // -1 asks for the first card and stays when there is none.
    int nCard = -1;
    // Without a card there can still be sound: a changed default may lead elsewhere, and
    // FindHiddenSound knows of sound that ALSA does not reach.
    return (snd_card_next(&nCard) == 0 && nCard >= 0) || !IsDefaultUntouched() || !FindHiddenSound().empty();
}

std::string ExplainFailure(const std::string& device)
{
    Pcm pPcm(nullptr, snd_pcm_close);
    const int nError = TryDevice(device, pPcm);
    // An empty text means that the device opens now.
    return nError < 0 ? DescribeFailure(device, nError) : "";
}

std::string ExplainRefusal(const std::string& device, const KxAudioFormat& format, const std::string& sampleFormat,
                           const std::string& command)
{
    const std::string others = " --devices lists the others.";
    Pcm pPcm(nullptr, snd_pcm_close);
    const int nError = TryDevice(device, pPcm);
    // TryDevice does not wait, so a device in use shows up as one of these two errors.
    if (nError == -EBUSY || nError == -EAGAIN)
        return "The device " + device + " is busy: another program plays on it." + others;
    if (nError < 0)
        return DescribeFailure(device, nError) + others;
    // A sample format that the user chose is tested by itself; the advice further down is for
    // devices that pass this.
    if (!sampleFormat.empty() && !format.IsNativeDSD() &&
        !Takes(pPcm.get(), snd_pcm_hw_params_test_format, snd_pcm_format_value(sampleFormat.c_str())))
        return "The device " + device + " does not take " + sampleFormat +
               ". With --format auto it gets what it takes.";

    const std::string refusal = "The device " + device + " does not play " + DescribeFormat(format) + ".";
    const bool bDSD = format.IsNativeDSD() || IsDoP(format);   // which no converter leaves whole
    // PCM at the matching rate is tried before a converter is advised, as it needs no other
    // device.
    if (bDSD && TakesAsPCM(pPcm.get(), format))
        return refusal + " With --dsd pcm it plays as PCM.";
    if (!bDSD && NeedsFloat(pPcm.get(), format))
        return refusal + " With --format FLOAT_LE it does.";
    const std::string hardware = FindHardware(pPcm.get());
    // Closed before HasChannels opens the hardware; the number found above stays valid without it.
    pPcm.reset();
    // Advises no converter where there is no hardware to name, where one is already in use, or
    // where channels would be lost.
    if (hardware.empty() || IsConverter(device) || !HasChannels(hardware, format.m_nChannels))
        return refusal + others;
    // For hardware "0,0" and DSD the command ends in "--device plughw:0,0 --dsd pcm".
    return refusal + " This converts it:\n  " + command + " --device plughw:" + hardware + (bDSD ? " --dsd pcm" : "");
}
