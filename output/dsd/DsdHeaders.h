#pragma once

#include <cstdint>

class IKxReader;

// Where the sound of a DSD recording lies and how it is stored.
struct DsdSound
{
    unsigned nRate = 2822400;   // Hz
    unsigned nChannels = 2;
    unsigned nChannelMask = 0;
    int64_t nStart = 0;
    int64_t nSize = 0;
    int nBlockSize = 1;                    // bytes of one channel in a row
    int64_t nChannelBytes = 0;             // to be played of each channel; 0: all. Only of a DSF file
    bool bLeastSignificantFirst = false;   // the earliest bit of a byte is its lowest
    bool bCompressed = false;              // frame chunks of DST
    uint32_t nFrames = 0;                  // of DST
};

// The usual speakers of so many channels, as wave channel-mask bits.
unsigned GetDsdChannelMask(unsigned nChannels);

// Both start at the beginning of the file and fail when there is no sound that can be read.
bool ReadDsdiffHeader(IKxReader* pReader, DsdSound& sound);

// The first chunk of a DSF file as it stands there.
struct DsfHeader
{
    uint8_t bytes[28] = {};

    bool IsValid() const;
    uint64_t GetMetadataOffset() const;   // 0: none
    void SetMetadataOffset(uint64_t nOffset);
    void SetFileSize(uint64_t nSize);
};
bool ReadDsfHeader(IKxReader* pReader, DsfHeader& header, DsdSound& sound);
