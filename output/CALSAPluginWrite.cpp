#include "KxCoreLib/system/KxLog.h"
#include "output/CALSAPlugin.h"
#include "output/dsd/DoPMarkers.h"
#include "output/dsd/DsdBits.h"

#include <algorithm>
#include <climits>
#include <cstring>

namespace
{

constexpr int64_t BUFFER_GROWTH = 16384;

uint8_t* Resize(KxBuffer& buffer, int64_t nBytes)
{
    buffer.Empty();
    return buffer.Extend(nBytes, false, BUFFER_GROWTH, true);
}

// A device frame of DSD holds four bytes of the first channel, then four of the second, and so on.
void RegroupDSD(const uint8_t* pIn, uint8_t* pOut, int64_t nFrames, int nChannels, bool bReverse)
{
    for (; nFrames > 0; --nFrames, pIn += 4 * nChannels)
        for (int nChannel = 0; nChannel < nChannels; ++nChannel)
            for (int i = 0; i < 4; ++i)
            {
                const uint8_t nByte = pIn[i * nChannels + nChannel];
                *pOut++ = bReverse ? DSD_REVERSED_BITS[nByte] : nByte;
            }
}

template <size_t PAIR_SIZE>
void SwapPairs(uint8_t* pFirst, int64_t nFrames, int nFrameSize)
{
    for (; nFrames > 0; --nFrames, pFirst += nFrameSize)
    {
        uint8_t pair[PAIR_SIZE];
        memcpy(pair, pFirst, PAIR_SIZE);
        memcpy(pFirst, pFirst + PAIR_SIZE, PAIR_SIZE);
        memcpy(pFirst + PAIR_SIZE, pair, PAIR_SIZE);
    }
}

// ALSA has the rear channels before centre and low frequency, the host after them.
void SwapCentreAndRear(uint8_t* pData, int64_t nFrames, int nFrameSize, int nSampleSize)
{
    uint8_t* pCentre = pData + 2 * nSampleSize;
    switch (nSampleSize)
    {
    case 2:
        return SwapPairs<4>(pCentre, nFrames, nFrameSize);
    case 3:
        return SwapPairs<6>(pCentre, nFrames, nFrameSize);
    case 4:
        return SwapPairs<8>(pCentre, nFrames, nFrameSize);
    case 8:
        return SwapPairs<16>(pCentre, nFrames, nFrameSize);
    }
}

}   // namespace

int CALSAPlugin::Write(IKxAudioSource* pSource)
{
    const int64_t nFree = GetFreeFrames();
    if (nFree < 1)
        return 0;
    if (m_nNextFrames == 0)
    {
        if (m_bPaused)
            PrepareSilence(m_bNativeDSD ? nFree / 4 : nFree);
        else
            PrepareFromSource(pSource, nFree);
    }
    return int(m_afOutput.FramesToBytes(WriteSoundData(std::min(m_nNextFrames, nFree))));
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
        nError = xrun_recovery(m_pPcm, nError);
    if (nError >= 0)
        nError = snd_pcm_status(m_pPcm, m_pStatus.get());
    if (nError < 0 && nError != m_nDeviceError)
    {
        KxLogScope log(LOG_CATEGORY, L"CALSAPlugin::Write", false);
        log.LogFormatA("The device does not answer: %s", snd_strerror(nError));
    }
    m_nDeviceError = nError;
    if (nError < 0)
        return 0;
    // After an underrun a device may report more room than it has. The host counts bytes in an int.
    const int64_t nFree = int64_t(std::min(snd_pcm_status_get_avail(m_pStatus.get()), m_nBufferSize));
    return std::min(nFree, INT_MAX / GetBytes(1));
}

void CALSAPlugin::PrepareSilence(int64_t nFrames)
{
    const int64_t nBytes = GetBytes(nFrames);
    uint8_t* pData = nBytes > 0 ? Resize(m_conversionBuffer, nBytes) : nullptr;
    if (!pData)
        return;
    FillSilence(pData, nBytes);
    m_DoP.ApplyMarkers(pData, nBytes, m_afOutput);
    m_pNext = pData;
    m_nNextFrames = nFrames;
    m_bNextIsSilence = true;
}

void CALSAPlugin::PrepareFromSource(IKxAudioSource* pSource, int64_t nFrames)
{
    m_sourceBuffer.RemoveHead(m_nSourceBytesUsed);
    m_nSourceBytesUsed = 0;
    const int64_t nWanted = GetBytes(nFrames) - m_sourceBuffer.GetSize();
    uint8_t* pNew = m_sourceBuffer.Extend(nWanted, false, BUFFER_GROWTH, false);
    if (!pSource || !pNew || (m_bNativeDSD && !Resize(m_conversionBuffer, GetBytes(nFrames))))
        return;

    const int64_t nRead = pSource->Read(pNew, int(nWanted), m_nContainerFormat, 1);
    m_sourceBuffer.Extend(std::clamp<int64_t>(nRead, 0, nWanted), false, 0, true);
    nFrames = m_sourceBuffer.GetSize() / GetBytes(1);
    m_nSourceBytesUsed = GetBytes(nFrames);
    ConvertForDevice(m_sourceBuffer.GetData(), nFrames);
}

void CALSAPlugin::ConvertForDevice(uint8_t* pData, int64_t nFrames)
{
    const int nChannels = m_afOutput.m_nChannels;
    m_pNext = pData;
    m_nNextFrames = nFrames;
    m_bNextIsSilence = false;
    if (m_bNativeDSD)
    {
        RegroupDSD(pData, m_conversionBuffer.GetData(), nFrames, nChannels,
                   m_afOutput.IsExtensible(KX_SUBFORMAT_DSD_LSB));
        m_pNext = m_conversionBuffer.GetData();
        return;
    }
    if (!m_DoP.IsActive() && (nChannels == 6 || nChannels == 8))
        SwapCentreAndRear(pData, nFrames, int(GetBytes(1)), int(GetBytes(1)) / nChannels);
    m_DoP.ApplyMarkers(pData, GetBytes(nFrames), m_afOutput);
}

// Sends device frames of what comes next and returns the record frames that the device took. After an error that is 0,
// but the position counts them all the same.
int64_t CALSAPlugin::WriteSoundData(int64_t nFrames)
{
    constexpr int MAX_FAILURES = 10;   // in a row: a device may recover each time and still take nothing
    int64_t nWritten = 0;
    for (int nFailures = 0; nWritten < nFrames;)
    {
        const snd_pcm_sframes_t nResult = snd_pcm_writei(m_pPcm, m_pNext, snd_pcm_uframes_t(nFrames - nWritten));
        if (nResult > 0)
        {
            m_pNext += GetBytes(nResult);
            m_nNextFrames -= nResult;
            m_nFramesPending += m_bNextIsSilence ? 0 : GetRecordFrames(nResult);
            nWritten += nResult;
            nFailures = 0;
            continue;
        }
        const bool bBusy = nResult == -EAGAIN;
        if (!bBusy && (nResult == 0 || xrun_recovery(m_pPcm, int(nResult)) >= 0) && ++nFailures < MAX_FAILURES)
            continue;
        KxLogScope log(LOG_CATEGORY, L"CALSAPlugin::WriteSoundData", true);
        log.LogA(bBusy ? "Write Error: EAGAIN" : "Write Error: Recovery");
        log.SetResult(int(nResult));
        return 0;
    }
    return GetRecordFrames(nWritten);
}

int CALSAPlugin::xrun_recovery(snd_pcm_t* pPcm, int nError)
{
    if (nError == -EPIPE)
    {
        KxLogScope log(LOG_CATEGORY, L"CALSAPlugin::xrun_recovery EPIPE underrun", true);
        return std::min(0, snd_pcm_recover(pPcm, nError, 1));
    }
    if (nError == -ESTRPIPE)
    {
        constexpr int MAX_TRIES = 50;   // of 100 ms; then the device starts afresh
        KxLogScope log(LOG_CATEGORY, L"CALSAPlugin::xrun_recovery ESTRPIPE", true);
        int nResult = snd_pcm_resume(pPcm);
        for (int nTry = 1; nResult == -EAGAIN && nTry < MAX_TRIES; ++nTry)
        {
            Sleep(100);
            nResult = snd_pcm_resume(pPcm);
        }
        // ALSA's external devices answer 0 even when they cannot resume.
        const bool bRunning = nResult >= 0 && snd_pcm_state(pPcm) != SND_PCM_STATE_SUSPENDED;
        return bRunning ? 0 : snd_pcm_prepare(pPcm);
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
