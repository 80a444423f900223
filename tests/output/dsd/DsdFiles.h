#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Small recordings of every container. DSD bytes are interleaved by channel, the earliest bit highest.

using Bytes = std::vector<uint8_t>;

Bytes operator+(Bytes a, const Bytes& b);
Bytes ToBytes(const std::string& text);
Bytes BigEndian(uint64_t nValue, int nBytes);
Bytes LittleEndian(uint64_t nValue, int nBytes);
Bytes ReverseBits(Bytes bytes);

// A sigma-delta modulated tone, another one on each channel.
Bytes MakeDsd(int nChannels, int nChannelBytes);

// A DSDIFF chunk with its pad byte.
Bytes MakeChunk(const std::string& id, const Bytes& data);
Bytes MakeDsdiff(int nChannels, int nRate, const std::string& compression, const Bytes& sound);
// The sound chunk's data of a compressed file.
Bytes MakeDstSound(const std::vector<Bytes>& frames);

struct DsfOptions
{
    int nBlockSize = 4096;
    int nBits = 1;
    int64_t nSamples = -1;   // of each channel, as the header tells; -1: as many as there are
    Bytes tag;
};
Bytes MakeDsf(int nChannels, int nRate, const Bytes& sound, const DsfOptions& options = {});

// A disc whose areas hold tracks of so many frames of 1/75 s. A track begins in a sector of its own.
struct DiscArea
{
    int nChannels;
    std::vector<std::vector<Bytes>> tracks;   // frames; coded ones when bCompressed is set
    bool bCompressed = false;
};
Bytes MakeDisc(int nSectorSize, const std::vector<DiscArea>& areas);
