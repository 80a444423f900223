#pragma once

#include <cstdint>
#include <memory>

// Decoding of DST frames, the lossless coding of DSD of ISO/IEC 14496-3. Every frame stands alone and holds 1/75 s of
// all channels.

constexpr int DST_MAX_CHANNELS = 6;
constexpr int DST_MAX_FS44 = 256;   // DSD rate / 44100
constexpr int DST_MAX_TABLES = 2 * DST_MAX_CHANNELS;
constexpr int DST_MAX_SEGMENTS = 8;
constexpr int DST_MAX_FILTER_ORDER = 128;
constexpr int DST_MAX_PTABLE_LENGTH = 64;

// Which filters, or which probability tables, a frame uses where.
struct DstSegmentation
{
    int nSegments[DST_MAX_CHANNELS];
    int nLength[DST_MAX_CHANNELS][DST_MAX_SEGMENTS];   // bytes of one channel
    int nTable[DST_MAX_CHANNELS][DST_MAX_SEGMENTS];
    int nTables;
};

struct DstCoefficients
{
    int nCount;
    int16_t nValue[DST_MAX_FILTER_ORDER];
};

// One 16-bit sum for each bit of a byte, the earliest first; the compiler adds all eight at once.
using DstByteSums [[gnu::vector_size(16)]] = uint16_t;

// A filter's share of the sums that predict the eight bits of one byte, so that whole bytes of history are looked up
// once a byte.
struct DstFilterSums
{
    // [g][e]: what the byte e adds that lies g whole bytes back.
    DstByteSums past[DST_MAX_FILTER_ORDER / 8][256];
    // What the bits of the byte itself add; the index is those decoded so far below a leading 1.
    int16_t nOwn[256];
};

// The state of one decoder. One thread at a time may use it; separate states share nothing.
struct DstFrameState
{
    int nChannels;
    int nChannelBytes;   // bytes of one channel in a frame
    unsigned nFrameNumber;
    DstSegmentation filterSegments;
    DstSegmentation ptableSegments;
    bool bHalfProbability[DST_MAX_CHANNELS];
    DstCoefficients filter[DST_MAX_TABLES];
    DstCoefficients ptable[DST_MAX_TABLES];
    std::unique_ptr<DstFilterSums[]> pFilterSums;   // one for each filter
    std::unique_ptr<uint8_t[]> pFilterMap;          // the filter's number at every byte of every channel
    std::unique_ptr<uint8_t[]> pPtableMap;
};

// These return 0 or a code that DSTErrorText explains.
int DSTDecoderInit(DstFrameState& state, int nChannels, int nFs44);
int DSTDecoderClose(DstFrameState& state);

// Writes channels x bytes per channel, byte-interleaved with the earliest bit highest; after an error all of them are
// 0x55.
int DSTDecodeFrame(DstFrameState& state, const unsigned char* pFrame, unsigned char* pOutput, unsigned nFrameNumber,
                   int nFrameSize);

const char* DSTErrorText(int nError);
