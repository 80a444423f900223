#pragma once

#include <cstdint>

struct KxAudioFormat;

// Keeps the markers of one DSD over PCM stream unbroken, whatever the sizes of its buffers.
class KxDoPConverter
{
public:
    void Reset();
    // Takes note whether the record is a DoP stream, and how its markers run.
    bool Detect(const KxAudioFormat& format);
    // Tags the record, whose container the device may have changed, as the DoP stream that leaves the output.
    void PrepareFormat(KxAudioFormat& format) const;
    void ApplyMarkers(void* pBuffer, int64_t nBytes, const KxAudioFormat& format);

    bool IsActive() const { return m_nActive != 0; }
    uint32_t GetMarkerMode() const { return m_nMarkerMode; }

private:
    uint32_t m_nActive = 0;
    uint32_t m_nMarkerMode = 0;   // 0: 0x05 and 0xFA in turn, 1: always 0xAA
    uint64_t m_nFrames = 0;       // stamped so far; an even count is followed by 0x05
};
