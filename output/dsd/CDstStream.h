#pragma once

#include "KxCoreLib/text/KxArray.h"
#include "output/dsd/CDSDFile.h"

// The frame chunks of a DST-compressed DSDIFF file, decoded. The reader stands between two chunks, so nothing else may
// move it while the stream is read.
class CDSDFile::CDstStream
{
public:
    CDstStream(int64_t nStart, int64_t nSize, uint32_t nFrames);
    ~CDstStream();
    CDstStream(const CDstStream&) = delete;
    CDstStream& operator=(const CDstStream&) = delete;

    double GetDurationMs(const KxAudioFormat& format) const;

    struct CChunkHeader
    {
        uint8_t id[4];
        int64_t nSize;
    };
    // Passes one chunk; pData takes a frame's bytes. False where the frames end.
    bool ReadFrameChunk(IKxReader* pReader, CChunkHeader& header, bool* pIsFrame, KxBuffer* pData);

    // DSD bytes, interleaved by channel; fewer than wanted at the end.
    bool Read(IKxReader* pReader, int64_t nWanted, KxBuffer& out, int nChannels, int nRate);
    bool Seek(IKxReader* pReader, const KxAudioFormat& format, double milliseconds);

private:
    static constexpr uint32_t MARK_FRAMES = 75;   // a second

    void DecodeAhead(IKxReader* pReader, int64_t nWanted, int nChannels, int nRate);

    const int64_t m_nStart;
    const int64_t m_nSize;
    const uint32_t m_nFrames;
    uint32_t m_nNextFrame = 0;            // where the reader stands
    KxArray<int64_t> m_marks;             // where the first frame of each second begins, as far as the file was read
    KxOwnedPtr<CDstDecoder> m_pDecoder;   // made for the first frame
    KxBuffer m_decoded;
};
