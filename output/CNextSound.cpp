/*
 * Holds the frames that wait for the device, from the source or as silence, behind one pointer and
 * count that RemoveFrames moves on. Silence has its own buffer, so it leaves the incomplete frame
 * that Fetch may have kept in m_source untouched.
 */
#include "output/CNextSound.h"

#include "interfaces/IKxAudioOutput.h"

#include <algorithm>

static constexpr int64_t BUFFER_GROWTH = 16384;

void CNextSound::Reset(int64_t nFrameBytes)
{
    m_nFrameBytes = nFrameBytes;
    m_source.Empty();
    m_nSourceUsed = 0;
    m_nFrames = 0;
}

void CNextSound::RemoveFrames(int64_t nFrames)
{
    m_pData += nFrames * m_nFrameBytes;
    m_nFrames -= nFrames;
}

void CNextSound::Fetch(IKxAudioSource* pSource, int64_t nFrames, uint32_t nContainerFormat)
{
    m_source.RemoveHead(m_nSourceUsed);
    m_nSourceUsed = 0;
    // Kept bytes count towards the request: 10 frames of 8 bytes with 3 bytes kept ask for 77.
    const int64_t nWanted = nFrames * m_nFrameBytes - m_source.GetSize();
    uint8_t* pNew = m_source.Extend(nWanted, false, BUFFER_GROWTH, false);
    if (!pSource || !pNew)
        return;

    const int64_t nRead = pSource->Read(pNew, int(nWanted), nContainerFormat, 1);
    m_source.Extend(std::clamp<int64_t>(nRead, 0, nWanted));
    m_pData = m_source.GetData();
    m_nFrames = m_source.GetSize() / m_nFrameBytes;
    m_nSourceUsed = m_nFrames * m_nFrameBytes;
    m_bSilence = false;
}

void CNextSound::MakeRoomForSilence(int64_t nFrames)
{
    m_silence.Empty();
    m_pData = m_silence.Extend(nFrames * m_nFrameBytes, false, BUFFER_GROWTH);
    m_nFrames = m_pData ? nFrames : 0;
    m_bSilence = true;
}
