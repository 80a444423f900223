/*
 * Finds the sound in DSDIFF and DSF files and describes it in a DsdSound. ReadDsdiffHeader walks
 * big-endian chunks until it meets the sound, and needs the properties before it, because they
 * name the compression and so the ID of the sound chunk. ReadDsfHeader expects three little-endian
 * chunks in fixed order. In both, SetSound records the place last reached by the reader and cuts
 * the size to what the file still holds, so a truncated recording keeps its beginning.
 */
#include "output/dsd/DsdHeaders.h"

#include "KxCoreLib/text/KxBuffer.h"
#include "interfaces/IKxReader.h"
#include "output/dsd/ByteOrder.h"

#include <algorithm>
#include <cstring>

namespace
{

// Real files have a dozen chunks and a hundred bytes of properties.
constexpr int MAX_CHUNKS = 1000;
constexpr int64_t MAX_PROPERTIES = 0x100000;
// Four bytes of ID and eight of size.
constexpr int CHUNK_HEADER = 12;

struct Chunk
{
    uint8_t id[4];
    int64_t nSize;
};

bool IsId(const uint8_t* p, const char* pId)
{
    return memcmp(p, pId, 4) == 0;
}

bool ReadExactly(IKxReader* pReader, void* pData, int nBytes)
{
    return pReader->Read(pData, nBytes) == nBytes;
}

int64_t GetRemaining(IKxReader* pReader)
{
    return pReader->GetLength() - pReader->GetPosition();
}

int64_t ToSize(uint64_t nStored)
{
    // A stored size with its top bit set would turn negative; it counts as 0.
    return std::max<int64_t>(int64_t(nStored), 0);
}

bool SkipBytes(IKxReader* pReader, int64_t nBytes)
{
    // Refuses to go beyond the end of the file, which a seek alone might allow. The 1 means from
    // the current position.
    return nBytes >= 0 && nBytes <= GetRemaining(pReader) && pReader->Seek(nBytes, 1) >= 0;
}

// An odd chunk is followed by a pad byte of 0, which some writers forget. No ID begins with 0.
bool ReadChunkHeader(IKxReader* pReader, bool bAfterOddSize, Chunk& chunk)
{
    uint8_t header[CHUNK_HEADER];
    if (!ReadExactly(pReader, header, CHUNK_HEADER))
        return false;
    if (bAfterOddSize && header[0] == 0)
    {
        // The twelve bytes began one too early: the pad is shifted out and the missing last byte
        // of the size is read.
        memmove(header, header + 1, CHUNK_HEADER - 1);
        if (!ReadExactly(pReader, header + CHUNK_HEADER - 1, 1))
            return false;
    }
    memcpy(chunk.id, header, 4);
    chunk.nSize = ToSize(GetBigEndian64(header + 4));
    return true;
}

// One chunk inside the properties; nSize bytes of its data are there.
void TakeProperty(const uint8_t* pId, const uint8_t* pData, int64_t nSize, DsdSound& sound, bool& bAccepted)
{
    if (IsId(pId, "FS  "))
        sound.nRate = nSize >= 4 ? GetBigEndian32(pData) : 0;
    else if (IsId(pId, "CHNL"))
    {
        sound.nChannels = nSize >= 2 ? GetBigEndian16(pData) : 0;
        sound.nChannelMask = GetDsdChannelMask(sound.nChannels);
    }
    else if (IsId(pId, "CMPR") && nSize >= 4)
    {
        // bAccepted becomes true nowhere else, so properties without a CMPR chunk, or with an
        // unknown compression, make the file fail at its sound chunk.
        sound.bCompressed = IsId(pData, "DST ");
        bAccepted = sound.bCompressed || IsId(pData, "DSD ");
    }
}

void TakeProperties(const KxBuffer& properties, DsdSound& sound, bool& bAccepted)
{
    const uint8_t* pData = properties.GetData();
    const int64_t nEnd = properties.GetSize();
    if (nEnd < 4 || !IsId(pData, "SND "))
        return;
    // The nested chunks begin behind the four bytes of "SND ".
    for (int64_t nChunk = 4; nChunk + CHUNK_HEADER <= nEnd;)
    {
        const int64_t nSize = ToSize(GetBigEndian64(pData + nChunk + 4));
        const int64_t nRest = nEnd - nChunk - CHUNK_HEADER;
        TakeProperty(pData + nChunk, pData + nChunk + CHUNK_HEADER, std::min(nSize, nRest), sound, bAccepted);
        // Besides ending the walk at a chunk that is cut off, this keeps a huge size from
        // overflowing nChunk and guarantees that the pad byte tested below lies inside the buffer.
        if (nSize >= nRest)
            return;
        nChunk += CHUNK_HEADER + nSize;
        if (nSize % 2 == 1 && pData[nChunk] == 0)
            nChunk++;
    }
}

bool SetSound(IKxReader* pReader, int64_t nSize, DsdSound& sound)
{
    sound.nStart = pReader->GetPosition();
    sound.nSize = std::min(nSize, GetRemaining(pReader));
    // A size that is 0, or negative after a header was taken off, fails here.
    return sound.nSize > 0;
}

bool ReadDstSound(IKxReader* pReader, int64_t nSize, DsdSound& sound)
{
    uint8_t frameInfo[18];   // the number of frames and their rate, which is always 75
    // The frame information is a chunk itself, twelve bytes of header and six of data, at the
    // front of the DST chunk. The sound starts behind it and is 18 bytes shorter.
    if (!ReadExactly(pReader, frameInfo, sizeof(frameInfo)) || !IsId(frameInfo, "FRTE") ||
        GetBigEndian64(frameInfo + 4) != 6)
        return false;
    sound.nFrames = GetBigEndian32(frameInfo + 12);
    return SetSound(pReader, nSize - int64_t(sizeof(frameInfo)), sound);
}

}   // namespace

unsigned GetDsdChannelMask(unsigned nChannels)
{
    // Five channels give 0x607: front left, right and centre and the two sides. Counts without a
    // usual layout, such as 3, get the lowest 18 bits all set.
    switch (nChannels)
    {
    case 1:
        return 0x4;
    case 2:
        return 0x3;
    case 4:
        return 0x33;
    case 5:
        return 0x607;
    case 6:
        return 0x60F;
    case 7:
        return 0x70F;
    case 8:
        return 0x63F;
    default:
        return 0x3FFFF;
    }
}

bool ReadDsdiffHeader(IKxReader* pReader, DsdSound& sound)
{
    uint8_t form[16];
    if (pReader->Seek(0, 0) != 0 || !ReadExactly(pReader, form, sizeof(form)) || !IsId(form, "FRM8") ||
        !IsId(form + 12, "DSD "))
        return false;

    bool bAccepted = false;
    Chunk chunk{};
    // The second argument is worked out before the call overwrites chunk, so it speaks of the
    // chunk just passed. The first one follows no chunk and has size 0.
    for (int i = 0; i < MAX_CHUNKS && ReadChunkHeader(pReader, chunk.nSize % 2 == 1, chunk); i++)
    {
        if (IsId(chunk.id, sound.bCompressed ? "DST " : "DSD "))
        {
            return bAccepted && (sound.bCompressed ? ReadDstSound(pReader, chunk.nSize, sound)
                                                   : SetSound(pReader, chunk.nSize, sound));
        }
        int64_t nToSkip = chunk.nSize;
        if (IsId(chunk.id, "PROP"))
        {
            KxBuffer properties;
            properties.ReadFromReader(pReader, std::min({chunk.nSize, GetRemaining(pReader), MAX_PROPERTIES}));
            TakeProperties(properties, sound, bAccepted);
            // What has been read is taken off the distance, so properties longer than the limit
            // are still passed to their end.
            nToSkip -= properties.GetSize();
        }
        if (!SkipBytes(pReader, nToSkip))
            return false;
    }
    return false;
}

bool DsfHeader::IsValid() const
{
    return IsId(bytes, "DSD ");
}

uint64_t DsfHeader::GetMetadataOffset() const
{
    // The 28 bytes are the ID, the chunk's own size at 4, the file size at 12 and this offset at
    // 20.
    return GetLittleEndian64(bytes + 20);
}

void DsfHeader::SetMetadataOffset(uint64_t nOffset)
{
    SetLittleEndian64(bytes + 20, nOffset);
}

void DsfHeader::SetFileSize(uint64_t nSize)
{
    SetLittleEndian64(bytes + 12, nSize);
}

bool ReadDsfHeader(IKxReader* pReader, DsfHeader& header, DsdSound& sound)
{
    uint8_t format[52];
    uint8_t data[CHUNK_HEADER];
    // The format chunk is skipped to the end it states for itself, in case it is longer than the
    // 52 bytes used here. A stated size below 52 wraps to a negative distance, which SkipBytes
    // refuses. The size of the data chunk includes its own header of 12.
    if (pReader->Seek(0, 0) != 0 || !ReadExactly(pReader, header.bytes, sizeof(header.bytes)) || !header.IsValid() ||
        !ReadExactly(pReader, format, sizeof(format)) || !IsId(format, "fmt ") ||
        !SkipBytes(pReader, int64_t(GetLittleEndian64(format + 4) - sizeof(format))) ||
        !ReadExactly(pReader, data, sizeof(data)) || !IsId(data, "data") ||
        !SetSound(pReader, ToSize(GetLittleEndian64(data + 4)) - CHUNK_HEADER, sound))
        return false;

    sound.nChannels = GetLittleEndian32(format + 24);
    sound.nRate = GetLittleEndian32(format + 28);
    // A block size of 0, or one too large for an int, becomes 1.
    sound.nBlockSize = std::max(int(GetLittleEndian32(format + 44)), 1);
    // A file says 1 for bytes that begin with their lowest bit and 8 for those that begin with the highest.
    const uint32_t nBits = GetLittleEndian32(format + 32);
    sound.bLeastSignificantFirst = nBits == 1;
    // The samples end inside the last block; what follows is fill.
    const uint64_t nSamples = GetLittleEndian64(format + 36);
    // Rounded up without adding 7 first, which could overflow: 17 samples need 3 bytes.
    sound.nChannelBytes = int64_t(nSamples / 8 + (nSamples % 8 != 0));
    return nBits == 1 || nBits == 8;
}
