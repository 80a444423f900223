/*
 * Recognises a DoP stream by its subformat, tags the outgoing format and stamps markers while
 * counting frames across buffers.
 */
#include "output/KxDoPConverter.h"

#include "interfaces/KxAudioFormat.h"
#include "output/dsd/DoPMarkers.h"

void KxDoPConverter::Reset()
{
    *this = {};
}

bool KxDoPConverter::Detect(const KxAudioFormat& format)
{
    m_nActive = 0;
    if (format.IsExtensible(KX_SUBFORMAT_DOP))
        m_nMarkerMode = 0;
    else if (format.IsExtensible(KX_SUBFORMAT_DOP_FIXED_MARKER))
        m_nMarkerMode = 1;
    else
        return false;
    m_nActive = 1;
    return true;
}

void KxDoPConverter::PrepareFormat(KxAudioFormat& format) const
{
    if (IsActive())
        format.Set(format.GetContainerFormat(), format.m_nRate, format.m_nChannels, 0, true, KX_SUBFORMAT_DOP, true);
}

void KxDoPConverter::ApplyMarkers(void* pBuffer, int64_t nBytes, const KxAudioFormat& format)
{
    if (!IsActive() || !pBuffer || nBytes <= 0)
        return;
    const int64_t nFrames = format.BytesToFrames(nBytes);
    // The running count sets where the pattern goes on: after a first buffer of 441 frames the
    // count is odd, so the next one starts with 0xFA. Detect leaves the count alone; Reset clears
    // it.
    StampDoPMarkers(pBuffer, nFrames, format.GetContainerFormat(), format.m_nChannels, m_nMarkerMode, m_nFrames);
    m_nFrames += uint64_t(nFrames);
}
