/*
 * Builds DSDIFF, DSF and disc images byte by byte in memory, so that tests know exactly what a
 * reader should find. Small helpers turn numbers and text into Bytes, and operator+ strings these
 * together into chunks and headers, with sizes taken from the finished contents. MakeDsd supplies
 * the sound, which the DSDIFF chunks hold as it is and MakeDsf rearranges into blocks. MakeDisc
 * works differently: it places pieces at fixed sectors of one growing image through Put and
 * PutTrack.
 */
#include "tests/output/dsd/DsdFiles.h"

#include <algorithm>
#include <cmath>

Bytes operator+(Bytes a, const Bytes& b)
{
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

Bytes ToBytes(const std::string& text)
{
    return Bytes(text.begin(), text.end());
}

// Takes the highest byte first: 75 in two bytes is 0x00 0x4B. A value that does not fit loses its
// upper bytes, and nBytes may be 8 at most.
Bytes BigEndian(uint64_t nValue, int nBytes)
{
    Bytes bytes;
    while (nBytes-- > 0)
        bytes.push_back(uint8_t(nValue >> 8 * nBytes));
    return bytes;
}

Bytes LittleEndian(uint64_t nValue, int nBytes)
{
    Bytes bytes = BigEndian(nValue, nBytes);
    std::reverse(bytes.begin(), bytes.end());
    return bytes;
}

// The lowest bit becomes the highest: 0x69 turns into 0x96. Doing it twice restores the bytes.
Bytes ReverseBits(Bytes bytes)
{
    for (uint8_t& nByte : bytes)
    {
        uint8_t nReversed = 0;
        for (int i = 0; i < 8; i++)
            nReversed |= uint8_t((nByte >> i & 1) << (7 - i));
        nByte = nReversed;
    }
    return bytes;
}

// A second-order modulator: the bit follows the sign of the second sum, and its value of 1 or -1
// is then taken off both sums. The tone has an amplitude of 0.5 and lies near 898 Hz for channel 0
// at 2822400 Hz, at twice that for channel 1.
Bytes MakeDsd(int nChannels, int nChannelBytes)
{
    Bytes bytes(size_t(nChannels * nChannelBytes));
    for (int c = 0; c < nChannels; c++)
    {
        double first = 0, second = 0;
        for (int i = 0; i < 8 * nChannelBytes; i++)
        {
            const bool bOne = second > 0;
            first += 0.5 * std::sin(i * 0.002 * (c + 1)) - (bOne ? 1 : -1);
            second += first - (bOne ? 1 : -1);
            // Sample 0 goes to bit 7 of the channel's first byte, sample 8 to the byte nChannels
            // further on.
            bytes[size_t(i / 8 * nChannels + c)] |= uint8_t(bOne << (7 - i % 8));
        }
    }
    return bytes;
}

Bytes MakeChunk(const std::string& id, const Bytes& data)
{
    // The size leaves out the pad byte: three bytes of data give a size of 3 but 16 bytes in
    // total.
    return ToBytes(id) + BigEndian(data.size(), 8) + data + Bytes(data.size() % 2);
}

Bytes MakeDsdiff(int nChannels, int nRate, const std::string& compression, const Bytes& sound)
{
    Bytes names;
    for (int c = 0; c < nChannels; c++)
        names = names + ToBytes("C") + BigEndian(uint64_t(c) % 1000, 3);
    // The compression's name is preceded by its length, 4.
    const Bytes properties = ToBytes("SND ") + MakeChunk("FS  ", BigEndian(uint64_t(nRate), 4)) +
                             MakeChunk("CHNL", BigEndian(uint64_t(nChannels), 2) + names) +
                             MakeChunk("CMPR", ToBytes(compression) + BigEndian(4, 1) + ToBytes("test"));
    // The sound chunk has the compression as its id, so an unknown compression also leaves the
    // file without a known sound chunk.
    const Bytes chunks = ToBytes("DSD ") + MakeChunk("FVER", BigEndian(0x01050000, 4)) + MakeChunk("PROP", properties) +
                         MakeChunk(compression, sound);
    // The outer size counts everything behind itself, the form type included.
    return ToBytes("FRM8") + BigEndian(chunks.size(), 8) + chunks;
}

Bytes MakeDstSound(const std::vector<Bytes>& frames)
{
    // The first chunk tells the number of frames and how many there are in a second, 75.
    Bytes sound = MakeChunk("FRTE", BigEndian(frames.size(), 4) + BigEndian(75, 2));
    for (const Bytes& frame : frames)
        sound = sound + MakeChunk("DSTF", frame) + MakeChunk("DSTC", BigEndian(0, 4));
    return sound;
}

Bytes MakeDsf(int nChannels, int nRate, const Bytes& sound, const DsfOptions& options)
{
    const int nChannelBytes = int(sound.size()) / nChannels;
    // Rounded up: 10000 bytes in blocks of 4096 make 3. The rest of the last blocks stays zero.
    const int nGroups = (nChannelBytes + options.nBlockSize - 1) / options.nBlockSize;
    const Bytes bytes = options.nBits == 1 ? ReverseBits(sound) : sound;
    Bytes blocks(size_t(nGroups * options.nBlockSize * nChannels));
    for (int c = 0; c < nChannels; c++)
    {
        // Whole blocks of the channels take turns. Byte 5000 of channel 1 in stereo is byte 904 of
        // block 1 * 2 + 1, so it goes to 3 * 4096 + 904 = 13192.
        for (int i = 0; i < nChannelBytes; i++)
            blocks[size_t((i / options.nBlockSize * nChannels + c) * options.nBlockSize + i % options.nBlockSize)] =
                bytes[size_t(i * nChannels + c)];
    }
    const int64_t nSamples = options.nSamples >= 0 ? options.nSamples : 8 * nChannelBytes;
    const Bytes format = LittleEndian(1, 4) + LittleEndian(0, 4) + LittleEndian(2, 4) +
                         LittleEndian(uint64_t(nChannels), 4) + LittleEndian(uint64_t(nRate), 4) +
                         LittleEndian(uint64_t(options.nBits), 4) + LittleEndian(uint64_t(nSamples), 8) +
                         LittleEndian(uint64_t(options.nBlockSize), 4) + LittleEndian(0, 4);
    const Bytes chunks =
        ToBytes("fmt ") + LittleEndian(52, 8) + format + ToBytes("data") + LittleEndian(12 + blocks.size(), 8) + blocks;
    // The tag follows the sound directly: 28 bytes of header plus both chunks. Without a tag the
    // offset is 0.
    const size_t nTag = 28 + chunks.size();
    return ToBytes("DSD ") + LittleEndian(28, 8) + LittleEndian(nTag + options.tag.size(), 8) +
           LittleEndian(options.tag.empty() ? 0 : nTag, 8) + chunks + options.tag;
}

namespace
{

constexpr size_t SECTOR = 2048;
// The tables of area a begin at sector 520 + 5 * a, and the tracks follow behind the tables of the
// last area: at 530 for two areas.
constexpr size_t FIRST_AREA = 520;
constexpr size_t AREA_SECTORS = 5;

// Grows the image to hold nSector but does not shrink it. The bytes have to end inside that sector
// unless the image is already longer.
void Put(Bytes& image, size_t nSector, size_t nOffset, const Bytes& bytes)
{
    const size_t nStart = nSector * SECTOR + nOffset;
    image.resize(std::max(image.size(), (nSector + 1) * SECTOR));
    std::copy(bytes.begin(), bytes.end(), image.begin() + int64_t(nStart));
}

// Cuts the frames into packets of a sector; other data lies between them. The frame after the last one ends the track.
void PutTrack(Bytes& image, size_t nSector, const std::vector<Bytes>& frames, bool bCompressed)
{
    constexpr uint8_t SUPPLEMENTARY = 3 << 3;
    // Both go on from sector to sector, as a frame of 9408 bytes does not fit into one.
    size_t nFrame = 0, nDone = 0;
    for (; nFrame < frames.size(); nSector++)
    {
        Bytes packets, data, infos;
        int nPackets = 0;
        auto add = [&](uint8_t nKind, const Bytes& bytes)
        {
            // Two bytes for a packet: the top bit marks the start of a frame, the next bits the
            // kind, and the low 11 bits hold the size.
            packets = packets + Bytes{uint8_t(nKind | bytes.size() >> 8), uint8_t(bytes.size())};
            data = data + bytes;
            nPackets++;
        };
        add(SUPPLEMENTARY, Bytes(5, 0xEE));
        // The header has three bits for the number of packets, so 7 is the limit. At most 2000
        // bytes of data leave 48 for the header, the packet entries and the frame infos, which
        // need up to 39.
        while (nPackets < 7 && nFrame < frames.size() && data.size() < 1990)
        {
            const Bytes& frame = frames[nFrame];
            const size_t nSize = std::min(frame.size() - nDone, 2000 - data.size());
            add(uint8_t((nDone == 0) << 7 | 2 << 3),
                Bytes(frame.begin() + int64_t(nDone), frame.begin() + int64_t(nDone + nSize)));
            if (nDone == 0)
                infos = infos + Bytes(bCompressed ? 4 : 3, 0xEE);
            nDone += nSize;
            if (nDone == frame.size())
                nFrame++, nDone = 0;
        }
        const size_t nInfos = infos.size() / (bCompressed ? 4 : 3);
        // Three packets of which one starts a frame, uncoded, give 3 << 5 | 1 << 2 = 0x64.
        Put(image, nSector, 0, Bytes{uint8_t(nPackets << 5 | int(nInfos) << 2 | bCompressed)} + packets + infos + data);
    }
}

}   // namespace

Bytes MakeDisc(int nSectorSize, const std::vector<DiscArea>& areas)
{
    Bytes image(FIRST_AREA * SECTOR);
    Put(image, 510, 0, ToBytes("SACDMTOC") + Bytes{1, 20});
    for (size_t i = 511; i <= 518; i++)
        Put(image, i, 0, ToBytes("SACDText"));
    // Offsets of the title and the artist within this sector.
    Put(image, 511, 32, BigEndian(60, 2) + BigEndian(48, 2));
    Put(image, 511, 48, ToBytes("An artist"));
    Put(image, 511, 60, ToBytes("A disc \xC3\xA9"));
    Put(image, 519, 0, ToBytes("SACD_Man"));

    size_t nSector = FIRST_AREA + areas.size() * AREA_SECTORS;
    for (size_t a = 0; a < areas.size(); a++)
    {
        const DiscArea& area = areas[a];
        const size_t nToc = FIRST_AREA + a * AREA_SECTORS;
        // There are places for two areas, the first one for stereo. A third would overwrite the
        // second.
        Put(image, 510, a == 0 ? 64 : 72, BigEndian(nToc, 4));
        Put(image, 510, a == 0 ? 84 : 86, BigEndian(AREA_SECTORS, 2));
        Put(image, nToc, 0, ToBytes(a == 0 ? "TWOCHTOC" : "MULCHTOC"));
        Put(image, nToc, 32, {uint8_t(area.nChannels)});
        Put(image, nToc, 69, {uint8_t(area.tracks.size())});
        Put(image, nToc, 72, BigEndian(nSector, 4));
        Put(image, nToc + 1, 0, ToBytes("SACDTTxt"));
        Put(image, nToc + 2, 0, ToBytes("SACDTRL1"));
        Put(image, nToc + 3, 0, ToBytes("SACDTRL2"));
        for (size_t t = 0; t < area.tracks.size(); t++)
        {
            const std::vector<Bytes>& frames = area.tracks[t];
            PutTrack(image, nSector, frames, area.bCompressed);
            // The track lies at the end of the image, so the image's size tells where the next one
            // begins.
            const size_t nEnd = image.size() / SECTOR;
            Put(image, nToc + 1, 8 + 2 * t, BigEndian(600 + 20 * t, 2));
            Put(image, nToc + 1, 600 + 20 * t,
                Bytes{2, 0, 0, 0, 5, 0, 'x', 0, 1, 0} + ToBytes("Track " + std::to_string(t + 1)));
            // Start sectors from byte 8 and lengths from byte 1028, which leaves room for 255
            // tracks.
            Put(image, nToc + 2, 8 + 4 * t, BigEndian(nSector, 4));
            Put(image, nToc + 2, 1028 + 4 * t, BigEndian(nEnd - nSector, 4));
            // The time as minutes, seconds and frames: 160 frames are 0, 2 and 10.
            const size_t nSeconds = frames.size() / 75;
            Put(image, nToc + 3, 1028 + 4 * t,
                {uint8_t(nSeconds / 60), uint8_t(nSeconds % 60), uint8_t(frames.size() % 75), 0});
            nSector = nEnd;
        }
        Put(image, nToc, 76, BigEndian(nSector, 4));
    }
    if (nSectorSize == int(SECTOR))
        return image;

    // Any other size gives sectors of 2064 bytes, with 12 bytes before the data and 4 behind.
    Bytes raw;
    for (auto p = image.begin(); p != image.end(); p += SECTOR)
        raw = std::move(raw) + Bytes(12, 0xCC) + Bytes(p, p + SECTOR) + Bytes(4, 0xDD);
    return raw;
}
