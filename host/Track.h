#pragma once

#include "interfaces/IKxAudioOutput.h"
#include "interfaces/KxAudioFormat.h"

#include <cstdint>
#include <vector>

// Something to play. The output reads it on the playing thread.
class Track : public IKxAudioSource
{
public:
    virtual ~Track() = default;
    virtual const KxAudioFormat& GetFormat() const = 0;
    virtual double GetSeconds() const = 0;
    virtual bool IsAtEnd() const = 0;
};

// A track of PCM samples, which it turns into the containers that the output asks for. A sample that fits into the
// container arrives unchanged.
class PcmTrack : public Track
{
public:
    int Read(void* pBuffer, int nBytes, uint32_t nContainerFormat, int nReserved) override;
    const KxAudioFormat& GetFormat() const override { return m_format; }
    double GetSeconds() const override { return double(m_nFrames) / m_format.m_nRate; }
    bool IsAtEnd() const override { return m_bAtEnd; }

protected:
    // Takes the start of a wave file's format chunk, with which the record begins. False: nothing that kxplay plays.
    bool SetFormat(const void* pChunk, int nBytes);
    void SetFormat(const KxAudioFormat& format) { m_format = format; }
    // Reads whole frames as the format has them; fewer than asked for end the track.
    virtual int64_t ReadFrames(void* pBuffer, int64_t nFrames) = 0;

    int64_t m_nFrames = 0;   // as it was announced; the track ends where ReadFrames does

private:
    KxAudioFormat m_format{};
    int64_t m_nNextFrame = 0;
    bool m_bAtEnd = false;
    std::vector<uint8_t> m_buffer;
};
