#pragma once

#include <alsa/asoundlib.h>
#include <cstdint>
#include <vector>

struct KxAudioFormat;

// Tells for each channel of a device which channel of the host's stream plays there. Belongs to one output; only the
// playing thread calls it.
class CChannelMap
{
public:
    // Every channel stays where it is.
    void Reset() { m_sources.clear(); }
    // Finds each channel's speaker on the prepared device. One that names none has ALSA's usual order for PCM.
    void Find(snd_pcm_t* pPcm, const KxAudioFormat& format);

    size_t GetSource(size_t nDeviceChannel) const
    {
        return m_sources.empty() ? nDeviceChannel : m_sources[nDeviceChannel];
    }
    void Reorder(uint8_t* pData, int64_t nFrames, int nSampleSize) const;

private:
    std::vector<uint16_t> m_sources;   // empty: every channel stays where it is
};
