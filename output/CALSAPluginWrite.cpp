#include "output/CALSAPlugin.h"
#include "KxCoreLib/system/KxLog.h"
#include "output/dsd/DoPMarkers.h"
#include "output/dsd/DsdBits.h"

#include <algorithm>
#include <climits>
#include <cstring>
#include <utility>

namespace
{

// A device frame of DSD holds four bytes of the first channel, then four of the second, and so on.
void RegroupDSD(uint8_t* pData, int64_t nFrames, size_t nChannels, const CChannelMap& channels, bool bReverse)
{
    uint8_t frame[4 * CALSAPlugin::MAX_CHANNELS];
    for (; nFrames > 0; --nFrames)
    {
        memcpy(frame, pData, 4 * nChannels);
        for (size_t nChannel = 0; nChannel < nChannels; nChannel++)
            for (size_t i = 0; i < 4; i++)
            {
                const uint8_t nByte = frame[i * nChannels + channels.GetSource(nChannel)];
                *pData++ = bReverse ? DSD_REVERSED_BITS[nByte] : nByte;
            }
    }
}

}   // namespace

int CALSAPlugin::Write(IKxAudioSource* pSource)
{
    const int64_t nFree = GetFreeFrames();
    if (nFree < 1)
        return 0;
    if (m_next.IsEmpty())
    {
        if (m_bPaused)
            PrepareSilence(m_bNativeDSD ? nFree / 4 : nFree);
        else
        {
            m_next.Fetch(pSource, nFree, m_nContainerFormat);
            ConvertForDevice(m_next.GetData(), m_next.GetFrames());
        }
    }
    return int(m_afOutput.FramesToBytes(WriteSoundData(std::min(m_next.GetFrames(), nFree))));
}

int64_t CALSAPlugin::GetFreeFrames()
{
    if (!m_pPcm)
        return 0;
    // A device that went to sleep with a full buffer has no room, and no write would ever tell that it must be woken.
    const bool bSuspended = snd_pcm_state(m_pPcm) == SND_PCM_STATE_SUSPENDED;
    // The position of some devices, ALSA's "pulse" among them, moves only when it is asked for in this way.
    int nError = bSuspended ? -ESTRPIPE : int(std::min<snd_pcm_sframes_t>(0, snd_pcm_avail_update(m_pPcm)));
    if (nError < 0)
        nError = xrun_recovery(nError);
    if (nError >= 0)
        nError = snd_pcm_status(m_pPcm, m_pStatus.get());
    if (nError < 0)
    {
        if (IsNews(nError))
        {
            KxLogScope log(LOG_CATEGORY, L"CALSAPlugin::Write", false);
            log.LogFormatA("The device does not answer: %s", snd_strerror(nError));
        }
        return 0;
    }
    // After an underrun a device may report more room than it has. The host counts bytes in an int.
    const int64_t nFree = int64_t(std::min(snd_pcm_status_get_avail(m_pStatus.get()), m_nBufferSize));
    return std::min(nFree, INT_MAX / GetBytes(1));
}

// Each new error is logged once, however often the host tries again.
bool CALSAPlugin::IsNews(int nError)
{
    return std::exchange(m_nDeviceError, nError) != nError;
}

void CALSAPlugin::PrepareSilence(int64_t nFrames)
{
    m_next.MakeRoomForSilence(nFrames);
    const int64_t nBytes = GetBytes(m_next.GetFrames());
    FillSilence(m_next.GetData(), nBytes);
    m_DoP.ApplyMarkers(m_next.GetData(), nBytes, m_afOutput);
}

void CALSAPlugin::ConvertForDevice(uint8_t* pData, int64_t nFrames)
{
    if (m_bNativeDSD)
        return RegroupDSD(pData, nFrames, m_afOutput.m_nChannels, m_channels,
                          m_afOutput.IsExtensible(KX_SUBFORMAT_DSD_LSB));
    m_channels.Reorder(pData, nFrames, m_afOutput.m_nBitsPerSample / 8);
    m_DoP.ApplyMarkers(pData, GetBytes(nFrames), m_afOutput);
}

// The device plays whole periods, and the driver's silence is none to a DSD receiver.
void CALSAPlugin::FinishPeriod()
{
    if ((!m_bNativeDSD && !m_DoP.IsActive()) || !m_next.IsEmpty() || m_nPeriodSize == 0)
        return;
    const int64_t nPeriod = int64_t(m_nPeriodSize);
    if (const int64_t nStarted = m_nFramesSinceStart % nPeriod; nStarted > 0)
    {
        PrepareSilence(nPeriod - nStarted);
        WriteSoundData(m_next.GetFrames());
    }
}

// Sends device frames of what comes next and returns the record frames that the device took. After an error that is 0,
// but the position counts them all the same.
int64_t CALSAPlugin::WriteSoundData(int64_t nFrames)
{
    constexpr int MAX_FAILURES = 10;   // in a row: a device may recover each time and still take nothing
    int64_t nWritten = 0;
    for (int nFailures = 0; nWritten < nFrames;)
    {
        const snd_pcm_sframes_t nResult =
            snd_pcm_writei(m_pPcm, m_next.GetData(), snd_pcm_uframes_t(nFrames - nWritten));
        if (nResult > 0)
        {
            m_nFramesPending += m_next.IsSilence() ? 0 : GetRecordFrames(nResult);
            m_next.RemoveFrames(nResult);
            m_nFramesSinceStart += nResult;
            nWritten += nResult;
            nFailures = 0;
            m_nDeviceError = 0;
            continue;
        }
        const bool bBusy = nResult == -EAGAIN;
        if (!bBusy && (nResult == 0 || xrun_recovery(int(nResult)) >= 0) && ++nFailures < MAX_FAILURES)
            continue;
        if (!IsNews(int(nResult)))
            return 0;
        KxLogScope log(LOG_CATEGORY, L"CALSAPlugin::WriteSoundData", true);
        log.LogA(bBusy ? "Write Error: EAGAIN" : "Write Error: Recovery");
        log.SetResult(int(nResult));
        return 0;
    }
    return GetRecordFrames(nWritten);
}

int CALSAPlugin::xrun_recovery(int nError)
{
    const uint32_t nLogCategory = m_nDeviceError == 0 ? LOG_CATEGORY : 0;   // an error that was told may stay for hours
    if (nError == -EPIPE)
    {
        KxLogScope log(nLogCategory, L"CALSAPlugin::xrun_recovery EPIPE underrun", true);
        m_nFramesSinceStart = 0;
        return snd_pcm_prepare(m_pPcm);
    }
    if (nError == -ESTRPIPE)
    {
        constexpr int MAX_TRIES = 50;   // of 100 ms; then the device starts afresh
        KxLogScope log(nLogCategory, L"CALSAPlugin::xrun_recovery ESTRPIPE", true);
        int nResult = snd_pcm_resume(m_pPcm);
        for (int nTry = 1; nResult == -EAGAIN && nTry < MAX_TRIES; nTry++)
        {
            Sleep(100);
            nResult = snd_pcm_resume(m_pPcm);
        }
        // ALSA's external devices answer 0 even when they cannot resume.
        if (nResult >= 0 && snd_pcm_state(m_pPcm) != SND_PCM_STATE_SUSPENDED)
            return 0;
        m_nFramesSinceStart = 0;
        return snd_pcm_prepare(m_pPcm);
    }
    return nError;
}

void CALSAPlugin::FillSilence(uint8_t* pBuffer, int64_t nBytes)
{
    if (m_bNativeDSD || !m_DoP.IsActive())
    {
        std::fill_n(pBuffer, nBytes, m_bNativeDSD ? DSD_IDLE : 0);
        return;
    }
    uint64_t nFrameCounter = 0;   // the stream's own markers go over these
    FillDoPIdle(pBuffer, m_afOutput.BytesToFrames(nBytes), m_afOutput.m_nChannels, m_DoP.GetMarkerMode(),
                &nFrameCounter, m_nContainerFormat);
}

int CALSAPlugin::GetPlayed()
{
    int64_t nPlayed = m_nFramesPending;
    snd_pcm_sframes_t nDelay = 0;
    if (m_pPcm && snd_pcm_delay(m_pPcm, &nDelay) >= 0)
        nPlayed = std::clamp<int64_t>(nPlayed - GetRecordFrames(nDelay), 0, m_nFramesPending);
    m_nFramesPending -= nPlayed;
    return int(m_afOutput.FramesToBytes(nPlayed));
}
