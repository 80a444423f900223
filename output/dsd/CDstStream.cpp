/*
 * Walks the DST frame chunks of a DSDIFF file, passes the frames to a CDstDecoder and hands out
 * the decoded bytes in the amounts asked for. Read calls DecodeAhead, which submits frames and
 * gathers finished ones in m_decoded; what a caller does not take stays there for the next call.
 * Seek throws both away and moves the reader by the marks that ReadFrameChunk collects.
 * m_nNextFrame must match the reader's position throughout.
 */
#include "output/dsd/CDstStream.h"

#include "output/dsd/ByteOrder.h"

#include <algorithm>
#include <cstring>

static constexpr int CHUNK_HEADER = 12;

// A frame is 1/75 s of eight bits a byte.
static int64_t GetFrameSize(const KxAudioFormat& format)
{
    // At 2822400 Hz and two channels: 2822400 / 600 = 4704 bytes a channel, 9408 in all.
    return int64_t(format.m_nRate / 600) * format.m_nChannels;
}

CDSDFile::CDstStream::CDstStream(int64_t nStart, int64_t nSize, uint32_t nFrames)
    : m_nStart(nStart), m_nSize(nSize), m_nFrames(nFrames)
{
}

CDSDFile::CDstStream::~CDstStream() = default;

double CDSDFile::CDstStream::GetDurationMs(const KxAudioFormat& format) const
{
    if (format.m_nAverageBytesPerSecond == 0)
        return 0;
    return double(GetFrameSize(format)) * m_nFrames * 1000 / format.m_nAverageBytesPerSecond;
}

bool CDSDFile::CDstStream::ReadFrameChunk(IKxReader* pReader, CChunkHeader& header, bool* pIsFrame, KxBuffer* pData)
{
    *pIsFrame = false;
    uint8_t bytes[CHUNK_HEADER];
    const int64_t nPosition = pReader->GetPosition();
    // What the area still holds after this chunk's header; negative when not even a header fits.
    const int64_t nRemaining = m_nStart + m_nSize - nPosition - CHUNK_HEADER;
    if (nRemaining < 0 || pReader->Read(bytes, CHUNK_HEADER) != CHUNK_HEADER)
        return false;
    memcpy(header.id, bytes, sizeof(header.id));
    header.nSize = std::max<int64_t>(int64_t(GetBigEndian64(bytes + 4)), 0);
    if (header.nSize > nRemaining)
        return false;

    *pIsFrame = memcmp(header.id, "DSTF", 4) == 0;
    if (!*pIsFrame && memcmp(header.id, "DSTC", 4) != 0)
        return false;
    // Frames passed again after a seek back add no second mark, since the number of marks has
    // already moved on.
    if (*pIsFrame && m_nNextFrame++ == uint32_t(m_marks.GetCount()) * MARK_FRAMES)
        m_marks.Add(nPosition);
    // Chunks start at even offsets, so one of 4703 bytes is followed by a pad byte.
    const int nPad = int(header.nSize % 2);
    if (!*pIsFrame || !pData)
        return pReader->Seek(header.nSize + nPad, 1) >= 0;
    const bool bRead = pData->ReadFromReader(pReader, header.nSize);
    if (nPad)
        pReader->Seek(nPad, 1);
    return bRead;
}

void CDSDFile::CDstStream::DecodeAhead(IKxReader* pReader, int64_t nWanted, int nChannels, int nRate)
{
    CChunkHeader header;
    bool bFrame;
    KxBuffer frame;
    // Finished frames lag behind submitted ones, so this usually reads further than nWanted
    // requires. Submit's waiting limits how far.
    while (m_decoded.GetSize() < nWanted && ReadFrameChunk(pReader, header, &bFrame, &frame))
    {
        if (bFrame)
        {
            if (!m_pDecoder)
                m_pDecoder.Own(new CDstDecoder(unsigned(nChannels), unsigned(nRate)));
            m_pDecoder->Submit(frame);
        }
        if (m_pDecoder)
            m_pDecoder->Collect(m_decoded, false);
    }
}

bool CDSDFile::CDstStream::Read(IKxReader* pReader, int64_t nWanted, KxBuffer& out, int nChannels, int nRate)
{
    if (nChannels < 1 || nRate < 1 || !pReader)
        return false;
    out.Empty();
    if (nWanted < 1)
        return true;
    DecodeAhead(pReader, nWanted, nChannels, nRate);
    // Too little here means that the chunks have ended, so the frames still being decoded are all
    // that can come.
    if (m_decoded.GetSize() < nWanted && m_pDecoder)
        m_pDecoder->Collect(m_decoded, true);
    const int64_t nTaken = std::min(nWanted, m_decoded.GetSize());
    if (!out.Set(m_decoded.GetData(), nTaken))
        return false;
    m_decoded.RemoveHead(nTaken);
    return true;
}

bool CDSDFile::CDstStream::Seek(IKxReader* pReader, const KxAudioFormat& format, double milliseconds)
{
    m_pDecoder.Reset();
    m_decoded.Empty();
    const double wanted = format.m_nAverageBytesPerSecond * milliseconds / 1000 / double(GetFrameSize(format));
    const uint32_t nToSkip = wanted > 0 ? uint32_t(std::min(wanted, double(UINT32_MAX))) : 0;
    // For 187 frames to skip, mark 2 leads to frame 150 and the loop below passes 37 more. If the
    // file was read less far, the last mark serves; without marks, the start of the area does.
    const int nMark = std::min(int(nToSkip / MARK_FRAMES), m_marks.GetCount() - 1);
    const int64_t nStart = nMark < 0 ? m_nStart : m_marks[nMark];
    m_nNextFrame = uint32_t(std::max(nMark, 0)) * MARK_FRAMES;
    if (pReader->Seek(nStart, 0) != nStart)
        return false;

    CChunkHeader header;
    bool bFrame;
    while (m_nNextFrame < nToSkip && ReadFrameChunk(pReader, header, &bFrame, nullptr))
    {
    }
    return m_nNextFrame == nToSkip;
}
