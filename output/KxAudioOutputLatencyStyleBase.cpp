/*
 * Estimates the played position from three things: the frames written, those still under way, and
 * the time since the clock was last restarted.
 */
#include "output/KxAudioOutputLatencyStyleBase.h"

#include <algorithm>

KxAudioOutputLatencyStyleBase::KxAudioOutputLatencyStyleBase()
{
    m_format.Set(KX_CONTAINER_S16, 44100, 2, 0, false, KX_SUBFORMAT_NONE, true);
}

bool KxAudioOutputLatencyStyleBase::Prepare(const KxAudioFormat& format, uint32_t nFixedDelay, uint32_t nLatency)
{
    m_format = format;
    m_nFixedDelay = nFixedDelay;
    m_nLatency = nLatency;
    m_bOpened = true;
    ResetCounters();
    return true;
}

void KxAudioOutputLatencyStyleBase::ResetCounters()
{
    m_nFramesReported = 0;
    m_nFramesWritten = 0;
}

int KxAudioOutputLatencyStyleBase::GetPlayed()
{
    // Example: 10000 frames written, fixed delay 1000, queue 500, latency 4000 of which 441 have
    // passed. Then 5059 are in flight and 4941 are reported. The next call subtracts these, so
    // each call returns just the bytes that are new; if more is in flight than before, it returns
    // 0 and never takes anything back.
    const int64_t nLatencyLeft = std::max<int64_t>(0, m_nLatency - GetElapsedFrames(m_format, m_clock.GetElapsedNs()));
    const int64_t nInFlight = std::max<int64_t>(0, m_nFixedDelay + GetQueuedFrames() + nLatencyLeft);
    const int64_t nPlayed = std::max<int64_t>(0, m_nFramesWritten - nInFlight - m_nFramesReported);
    m_nFramesReported += nPlayed;
    return int(m_format.FramesToBytes(nPlayed));
}

int KxAudioOutputLatencyStyleBase::GetInformation(int nInfo, IKxDllString* pText)
{
    switch (nInfo)
    {
    case KX_AUDIO_OUTPUT_INFO_LATENCY:
        return int(m_nLatency);
    case 16:
        return m_nInformation16;
    case 17:
        return m_nInformation17;
    default:
        return KxAudioOutputBase::GetInformation(nInfo, pText);
    }
}
