#include "host/DeviceReport.h"

#include "interfaces/KxAudioFormat.h"

#include <alsa/asoundlib.h>
#include <memory>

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
    snprintf(szRate, sizeof szRate, "%.6g %s", fHertz / (bMega ? 1e6 : 1e3), bMega ? "MHz" : "kHz");
    return szRate;
}

std::string DescribeSamples(const KxAudioFormat& format)
{
    if (format.IsNativeDSD())   // eight bits a byte
        return "DSD, " + DescribeRate(format.m_nRate * 8.0);
    if (IsDoP(format))
        return "DSD over PCM, " + DescribeRate(format.m_nRate * 16.0);
    const int nBits = format.m_nValidBits != 0 ? format.m_nValidBits : format.m_nBitsPerSample;
    return std::to_string(nBits) + (format.IsFloat() ? " bits float, " : " bits, ") + DescribeRate(format.m_nRate);
}

using Pcm = std::unique_ptr<snd_pcm_t, int (*)(snd_pcm_t*)>;

// Does not wait for a device that plays for somebody else.
int TryDevice(const std::string& device, Pcm& pPcm)
{
    snd_pcm_t* pOpened = nullptr;
    const int nError = snd_pcm_open(&pOpened, device.c_str(), SND_PCM_STREAM_PLAYBACK, SND_PCM_NONBLOCK);
    pPcm.reset(nError < 0 ? nullptr : pOpened);
    return nError;
}

// The name under which ALSA converts for the same hardware; empty when there is none.
std::string FindConverter(snd_pcm_t* pPcm)
{
    snd_pcm_info_t* pInfo;
    snd_pcm_info_alloca(&pInfo);
    if (snd_pcm_info(pPcm, pInfo) < 0 || snd_pcm_info_get_card(pInfo) < 0)
        return "";
    return "plughw:" + std::to_string(snd_pcm_info_get_card(pInfo)) + "," +
           std::to_string(snd_pcm_info_get_device(pInfo));
}

}   // namespace

std::string DescribeFormat(const KxAudioFormat& format)
{
    const int nChannels = format.m_nChannels;
    return DescribeSamples(format) + ", " +
           (nChannels == 1   ? "mono"
            : nChannels == 2 ? "stereo"
                             : std::to_string(nChannels) + " channels");
}

std::string GetOpenedDevice(const std::string& device)
{
    return device.empty() || device == "hw:0,0" ? "default" : device;
}

std::string ExplainRefusal(const std::string& device, const KxAudioFormat& format, const std::string& command)
{
    const std::string others = " --devices lists the others.";
    Pcm pPcm(nullptr, snd_pcm_close);
    const int nError = TryDevice(device, pPcm);
    if (nError == -EBUSY || nError == -EAGAIN)
        return "The device " + device + " is busy: another program plays on it." + others;
    if (nError < 0)
        return "The device " + device + " does not open: " + snd_strerror(nError) + "." + others;

    const std::string refusal = "The device " + device + " does not play " + DescribeFormat(format) + ".";
    const std::string converter = FindConverter(pPcm.get());
    pPcm.reset();
    if (converter.empty() || converter == device || TryDevice(converter, pPcm) < 0)
        return refusal + others;
    const bool bDSD = format.IsNativeDSD() || IsDoP(format);   // which no converter leaves whole
    return refusal + " This converts it:\n  " + command + " --device " + converter + (bDSD ? " --dsd pcm" : "");
}
