/*
 * Imitates a device by counting frames against a clock. Write tops up an imagined buffer of 100 ms
 * and adds what it took to m_nQueued; GetPlayed subtracts what the elapsed time would have played.
 * The sound itself is read into m_buffer and goes nowhere.
 */
#include "output/CNullOutputPlugin.h"

#include <algorithm>

CNullOutputPlugin::CNullOutputPlugin()
{
    // Gives the frame calculations a valid format before Open is called.
    m_format.Set(KX_CONTAINER_S16, 44100, 2, 0, false, KX_SUBFORMAT_NONE, true);
}

int CNullOutputPlugin::Open(KxAudioFormat* pPlay, const KxAudioFormat*)
{
    if (!pPlay)
        return -1;
    m_format = *pPlay;
    return 0;
}

int CNullOutputPlugin::Write(IKxAudioSource* pSource)
{
    constexpr int64_t BUFFER_TIME = 100'000'000;   // nanoseconds
    // At 44100 Hz the buffer holds 4410 frames; with 3000 still queued, 1410 are asked for.
    const int64_t nFrames = GetElapsedFrames(m_format, BUFFER_TIME) - m_nQueued;
    // This value differs from 0, which means that the source was asked and gave nothing.
    if (m_bPaused || nFrames < 1 || !pSource)
        return NOTHING_ASKED;

    const int nBytes = int(m_format.FramesToBytes(nFrames));
    m_buffer.Empty();
    uint8_t* pData = m_buffer.Extend(nBytes, false, 16384);
    if (!pData)
        return NOTHING_ASKED;
    const int nRead = std::clamp(pSource->Read(pData, nBytes, KX_CONTAINER_ANY, 1), 0, nBytes);
    m_nQueued += m_format.BytesToFrames(nRead);
    return nRead;
}

int CNullOutputPlugin::GetPlayed()
{
    // Each call rounds to whole frames. A host that asks without a rest would hear of too many of them, or of none.
    constexpr int64_t LEAST_TIME = 1'000'000;   // nanoseconds
    if (m_bPaused || m_clock.GetElapsedNs() < LEAST_TIME)
        return 0;
    int64_t nQueued = m_nQueued;
    // No more can have played than was queued, so a source that falls behind does not push the
    // count below zero.
    const int64_t nPlayed = std::min(GetElapsedFrames(m_format, m_clock.GetElapsedNs(true)), nQueued);
    m_nQueued.compare_exchange_strong(nQueued, nQueued - nPlayed);   // after a flush meanwhile nothing is queued
    return int(m_format.FramesToBytes(nPlayed));
}

void CNullOutputPlugin::Flush()
{
    m_nQueued = 0;
    m_clock.Start();
}

int CNullOutputPlugin::SetPaused(bool bPaused)
{
    // Only a real change restarts the clock. The time spent paused then does not count as played,
    // and a repeated command loses no playing time.
    if (m_bPaused != bPaused)
        m_clock.Start();
    m_bPaused = bPaused;
    return 0;
}

int CNullOutputPlugin::DoCommand(int nCommand, intptr_t nArgument)
{
    switch (nCommand)
    {
    case KX_AUDIO_OUTPUT_COMMAND_PAUSE:
        return SetPaused(nArgument != 0);
    case KX_AUDIO_OUTPUT_COMMAND_FLUSH:
        Flush();
        return 0;
    case 2:
    case 3:
        return 0;
    default:
        return -1;
    }
}

int CNullOutputPlugin::GetInformation(int nInfo, IKxDllString* pText)
{
    switch (nInfo)
    {
    case KX_AUDIO_OUTPUT_INFO_NAME:
        SetText(pText, L"Null Output");
        return 0;
    case 1:
        return 1;
    case 2:
    case 3:
    case 8:
        return 0;
    case KX_AUDIO_OUTPUT_INFO_IDENTITY:
        return GetIdentity(pText);
    default:
        return -1;
    }
}
