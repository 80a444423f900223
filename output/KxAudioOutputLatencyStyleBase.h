#pragma once

#include "KxCoreLib/system/KxTimer.h"
#include "interfaces/KxAudioFormat.h"
#include "output/KxAudioOutputBase.h"

// For outputs that cannot ask their device for its position: what was written counts as played once the latency has
// passed on the clock.
class KxAudioOutputLatencyStyleBase : public KxAudioOutputBase
{
public:
    KxAudioOutputLatencyStyleBase();

    int GetPlayed() override;
    int GetInformation(int nInfo, IKxDllString* pText) override;

    // Both in frames: nFixedDelay always counts as in flight, nLatency is used up by the time that passes.
    bool Prepare(const KxAudioFormat& format, uint32_t nFixedDelay, uint32_t nLatency);
    void ResetCounters();
    void AddWrittenFrames(int64_t nFrames) { m_nFramesWritten += nFrames; }
    void RestartClock() { m_clock.Start(); }

protected:
    virtual int64_t GetQueuedFrames() = 0;   // that the output itself still holds

    bool m_bOpened = false;
    KxAudioFormat m_format{};

private:
    uint32_t m_nFixedDelay = 0;
    uint32_t m_nLatency = 0;
    int64_t m_nFramesReported = 0;
    int64_t m_nFramesWritten = 0;
    KxTimer m_clock;
};
