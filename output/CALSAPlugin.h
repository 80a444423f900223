#pragma once

#include "KxCoreLib/system/KxCriticalSection.h"
#include "interfaces/KxAudioFormat.h"
#include "output/CALSASettings.h"
#include "output/CChannelMap.h"
#include "output/CNextSound.h"
#include "output/KxAudioOutputBase.h"
#include "output/KxDoPConverter.h"

#include <alsa/asoundlib.h>
#include <memory>
#include <optional>

class KxLogScope;

// Plays through an ALSA PCM device: PCM, DSD over PCM, native DSD or an S/PDIF bitstream. One thread opens, writes and
// asks for the position; commands and information may come from any other.
//
// Three units meet here. A device frame is what ALSA counts. A record frame is a frame of the played format: the same,
// except that four of native DSD make one device frame. Bytes are those of record frames.
class CALSAPlugin final : public KxAudioOutputBase
{
public:
    // The record counts the bytes of a frame in 16 bits, and the device's samples may have 8 bytes.
    static constexpr int MAX_CHANNELS = UINT16_MAX / 8;

    CALSAPlugin();
    ~CALSAPlugin() override;

    int Open(KxAudioFormat* pPlay, const KxAudioFormat* pStream) override;
    int GetPlayed() override;
    int Write(IKxAudioSource* pSource) override;
    int GetInformation(int nInfo, IKxDllString* pText) override;
    int SetInformation(int nInfo, const wchar_t* pText) override;
    int DoCommand(int nCommand, intptr_t nArgument) override;

    // Whether the chosen device does not take the chosen format, so that nothing would ever be heard. A device that
    // plays already cannot be asked.
    static bool IsFormatRefused(const CALSASettings& settings);

private:
    struct CHardwareSetup;
    // A device that the host chose and that could not be stored.
    struct CChoice
    {
        int nZone;
        KxString stored;   // the zone's device then; once another one is stored, that one plays
        KxString device;   // empty for one that is not there: the default one plays
    };
    template <class T>
    using Owned = std::unique_ptr<T, void (*)(T*)>;

    // Opening (CALSAPluginOpen.cpp). Each step logs why it failed and leaves the closing to Open.
    bool OpenALSA();
    bool OpenDevice(const KxString& device, KxLogScope& log);
    bool SetHardwareParameters(const CALSASettings& settings, KxLogScope& log);
    bool SetSampleFormat(const CHardwareSetup& setup, const CALSASettings& settings);
    bool SetNativeDSD(const CHardwareSetup& setup, bool bOutputDSD);
    bool SetOutputFormat(const CHardwareSetup& setup, int nIndex);
    void AdoptContainer(uint32_t nContainerFormat);
    bool SetSoftwareParameters(KxLogScope& log);
    void CloseDevice();

    // Playing (CALSAPluginWrite.cpp)
    int64_t GetRecordFrames(int64_t nDeviceFrames) const { return m_bNativeDSD ? nDeviceFrames * 4 : nDeviceFrames; }
    int64_t GetBytes(int64_t nDeviceFrames) const { return m_afOutput.FramesToBytes(GetRecordFrames(nDeviceFrames)); }
    int64_t GetFreeFrames();
    void PrepareSilence(int64_t nFrames);
    void ConvertForDevice(uint8_t* pData, int64_t nFrames);
    int64_t WriteSoundData(int64_t nFrames);
    void FinishPeriod();
    int xrun_recovery(int nError);
    bool IsNews(int nError);
    void FillSilence(uint8_t* pBuffer, int64_t nBytes);

    int SetPaused(bool bPaused);
    static int Configure(int nZone, unsigned long nParent);
    int SelectDevice(int nIndex);
    CALSASettings LoadSettings();
    void SetChoice(const std::optional<CChoice>& choice);

    std::atomic<bool> m_bPaused{false};
    KxAudioFormat m_afOutput{};                    // what the device plays
    std::atomic<uint32_t> m_nContainerFormat{0};   // of m_afOutput, for other threads
    KxDoPConverter m_DoP;
    CChannelMap m_channels;
    bool m_bNativeDSD = false;

    snd_pcm_t* m_pPcm = nullptr;
    Owned<snd_pcm_status_t> m_pStatus{nullptr, snd_pcm_status_free};
    snd_pcm_uframes_t m_nBufferSize = 0;   // device frames
    snd_pcm_uframes_t m_nPeriodSize = 0;   // device frames
    unsigned m_nPeriodTime = 0;            // microseconds
    int m_nDeviceError = 0;                // the last one that was logged; 0 once the device takes sound again

    CNextSound m_next;
    int64_t m_nFramesPending = 0;      // record frames written and not yet reported played
    int64_t m_nFramesSinceStart = 0;   // device frames written since the device was prepared

    KxCriticalSection m_lock;
    std::optional<CChoice> m_choice;   // m_lock
};
