#pragma once

#include "KxCoreLib/text/KxString.h"
#include "interfaces/IKxAudioOutput.h"

#include <atomic>

// What all outputs share. The host's threads may call the information operations at any time.
class KxAudioOutputBase : public IKxAudioOutput
{
public:
    int GetSleepTiming() override { return int(m_nSleepTiming); }
    int GetInformation(int nInfo, IKxDllString* pText) override;
    int SetInformation(int nInfo, const wchar_t* pText) override;

    // Lets the host write about four times in the duration of the buffer.
    void SetSleepTimingFromBufferDuration(double fMilliseconds);
    double GetFlagFactor() const { return m_bFlag ? 2.0 : 4.0; }

protected:
    static constexpr uint32_t LOG_CATEGORY = 64;

    static void SetText(IKxDllString* pText, const wchar_t* pValue);
    // The answer to KX_AUDIO_OUTPUT_INFO_IDENTITY, which only the maker's own player gets.
    static int GetIdentity(IKxDllString* pText);

    uint32_t m_nSleepTiming = 10;   // milliseconds
    std::atomic<int> m_nZone{0};
    std::atomic<bool> m_bFlag{false};
    KxString m_lastError;
    int m_nInformation16 = 0;
    int m_nInformation17 = -1;
};

struct KxAudioFormat;

// Frames that a stream of this format plays in the time; none when the clock was set back.
int64_t GetElapsedFrames(const KxAudioFormat& format, int64_t nNanoseconds);
