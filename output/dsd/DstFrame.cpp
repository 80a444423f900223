/*
 * Decodes DST frames into DSD bytes interleaved by channel. DSTDecoderInit sizes the tables for
 * the channels and the rate and must succeed before DSTDecodeFrame is called. The first bit of a
 * frame chooses between a plain copy and the coded path, where the header supplies filters,
 * segments and probability tables. From these, FillMap and FillSums prepare lookups, and
 * DecodeSamples predicts each bit from its channel's history and corrects it with the arithmetic
 * decoder. After an error the whole output is filled with 0x55.
 */
#include "output/dsd/DstFrame.h"

#include "output/dsd/DstFrameHeader.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <cstring>
#include <iterator>
#include <new>

namespace
{

class ArithmeticDecoder
{
public:
    // Starts at the first bit of the data, which belongs to no decoded bit.
    ArithmeticDecoder(const unsigned char* pFrame, int nFrameSize, size_t nFirstBit)
        : m_pNext(pFrame + nFirstBit / 8), m_pEnd(pFrame + nFrameSize)
    {
        Fill();
        // A first bit of 21 starts at byte 2 and drops six bits: five of the header and the one
        // that is not decoded.
        Drop(int(nFirstBit % 8) + 1);
    }

    // nProbability / 256 is about the chance of a 0.
    unsigned Decode(unsigned nProbability)
    {
        // With range 4095 and probability 128, the 0 gets 15 * 128 = 1920 and the 1 gets 2175. A
        // register below 2175 means 1; otherwise 2175 is taken off it and the range becomes 1920.
        const unsigned nZeroRange = (m_nRange >> 8 | (m_nRange >> 7 & 1)) * nProbability;
        const unsigned nOneRange = m_nRange - nZeroRange;
        // Shifted by 52 to line up with the register in the top 12 bits, so the bits waiting below
        // cannot change the comparison.
        const uint64_t nLimit = uint64_t(nOneRange) << 52;
        const unsigned nOne = m_nCode < nLimit;
        // Both outcomes are worked out: a branch here would be mispredicted on every third bit.
        m_nCode -= nLimit & (uint64_t(nOne) - 1);
        // The mask is all ones for a 1 and zero for a 0, which selects the matching range.
        m_nRange = nZeroRange + ((nOneRange - nZeroRange) & (0 - nOne));
        // Brings the range back to 12 bits, 2048 to 4095. A range of 1920 is doubled to 3840, and
        // the register takes in one bit.
        const int nShift = std::countl_zero(m_nRange) - 20;
        m_nRange <<= nShift;
        Drop(nShift);
        return nOne;
    }

    // Bits taken in, the 12 of the register included, counted from the start of the first byte.
    int64_t GetConsumed() const { return m_nLoaded - m_nWaiting + 12; }

private:
    void Drop(int nBits)
    {
        m_nCode <<= nBits;
        m_nWaiting -= nBits;
        // The next comparison needs 12 valid bits in the register.
        if (m_nWaiting < 12)
            Fill();
    }

    // Past its end the data goes on with zeros, which an encoder may leave out.
    void Fill()
    {
        // A whole byte fits while 56 bits or fewer are waiting. Zeros added past the end count as
        // loaded too.
        for (; m_nWaiting <= 56; m_nWaiting += 8, m_nLoaded += 8)
            m_nCode |= uint64_t(m_pNext < m_pEnd ? *m_pNext++ : 0) << (56 - m_nWaiting);
    }

    const unsigned char* m_pNext;
    const unsigned char* m_pEnd;
    uint64_t m_nCode = 0;   // the 12-bit register on top, the bits to come below
    int m_nWaiting = 0;     // valid bits in m_nCode
    int64_t m_nLoaded = 0;
    unsigned m_nRange = 4095;
};

// The history of a channel and what predicts its next bits.
struct Channel
{
    uint8_t nHistory[DST_MAX_FILTER_ORDER / 8];   // whole bytes, the latest first
    const DstFilterSums* pSums = nullptr;
    const DstCoefficients* pPtable = nullptr;
    int nHalfBits = 0;   // so many first bits have an even chance
    DstByteSums ahead;   // sums over the history for the bits of the current byte
    unsigned nByte;      // the bits of the current byte below a leading 1

    // Channels are made anew for each frame, so no history passes from one frame to the next.
    Channel() { std::fill_n(nHistory, std::size(nHistory), uint8_t(0xAA)); }

    void StartByte(const DstFilterSums& sums, const DstCoefficients& ptable)
    {
        pSums = &sums;
        pPtable = &ptable;
        nByte = 1;
        // One lookup for each byte of history replaces eight additions, and each result covers all
        // eight bits of the coming byte.
        ahead = sums.past[0][nHistory[0]];
        for (size_t g = 1; g < std::size(nHistory); g++)
            ahead += sums.past[g][nHistory[g]];
    }

    uint8_t FinishByte()
    {
        std::memmove(nHistory + 1, nHistory, std::size(nHistory) - 1);
        // The cast removes the leading 1, which has reached bit 8 by now.
        return nHistory[0] = uint8_t(nByte);
    }
};

void FillMap(const DstFrameState& state, const DstSegmentation& segments, uint8_t* pMap)
{
    for (int c = 0; c < state.nChannels; c++)
    {
        // One table number for each byte, channel after channel. DecodeSamples looks them up at c
        // * nChannelBytes + i, which holds as long as the segments of each channel add up to
        // nChannelBytes.
        for (int s = 0; s < segments.nSegments[c]; s++)
            pMap = std::fill_n(pMap, segments.nLength[c][s], uint8_t(segments.nTable[c][s]));
    }
}

void FillSums(const DstCoefficients& filter, DstFilterSums& sums)
{
    // The seven extra zeros let eight coefficients be copied from the last starting place.
    int16_t nCoefficient[DST_MAX_FILTER_ORDER + 7] = {};
    std::copy_n(filter.nValue, filter.nCount, nCoefficient);
    for (int g = 0; g < DST_MAX_FILTER_ORDER / 8; g++)
    {
        DstByteSums share[8];   // of each bit of the byte when it is 1
        sums.past[g][0] = DstByteSums{};
        for (int nBit = 0; nBit < 8; nBit++)
        {
            // A history bit adds its coefficient when it is 1 and subtracts it when it is 0.
            // Element j serves bit j of the current byte: j newer bits then lie in between, so the
            // coefficient is j places further on.
            std::memcpy(&share[nBit], nCoefficient + 8 * g + nBit, sizeof(DstByteSums));
            sums.past[g][0] -= share[nBit];
        }
        // Built from the entry without its lowest 1 bit. Turning that bit from 0 to 1 changes
        // minus into plus, hence twice the share: entry 6 is entry 4 plus 2 * share[1].
        for (unsigned e = 1; e < 256; e++)
            sums.past[g][e] = sums.past[g][e & (e - 1)] + 2 * share[std::countr_zero(e)];
    }
    // The index is the unfinished byte with its leading 1, so 1 means no bits yet. Each round puts
    // an older bit in front of the known ones. After a 1 and then a 0 the index is 6, and its sum
    // is coefficient 1 minus coefficient 0.
    sums.nOwn[1] = 0;
    for (unsigned nOldest = 1; nOldest < 128; nOldest *= 2)
    {
        const int16_t nShare = nCoefficient[std::countr_zero(nOldest)];
        for (unsigned e = 0; e < nOldest; e++)
        {
            sums.nOwn[2 * nOldest + e] = int16_t(sums.nOwn[nOldest + e] - nShare);
            sums.nOwn[3 * nOldest + e] = int16_t(sums.nOwn[nOldest + e] + nShare);
        }
    }
}

unsigned FirstProbability(const DstFrameState& state)
{
    // Mirrors the lowest seven bits of the first coefficient and adds 1, for a result of 1 to 128.
    // A coefficient of 1 becomes 64 and gives 65.
    unsigned nReversed = 0;
    for (int i = 0; i < 7; i++)
        nReversed = nReversed << 1 | (state.filter[0].nValue[0] >> i & 1);
    return nReversed + 1;
}

void DecodeBit(ArithmeticDecoder& decoder, Channel& channel, int nByte, int nBit)
{
    const int nSum = int16_t(channel.ahead[nBit] + channel.pSums->nOwn[channel.nByte]);
    // Larger sums pick later entries, and those beyond the table share the last: a sum of -100
    // asks for entry 12, but gets 7 in a table of eight.
    const int nEntry = std::min(std::abs(nSum) / 8, channel.pPtable->nCount - 1);
    const int nProbability = 8 * nByte + nBit < channel.nHalfBits ? 128 : channel.pPtable->nValue[nEntry];
    // A negative sum inverts the decoded bit. The new bit enters at the bottom, where nOwn expects
    // the latest one.
    channel.nByte = channel.nByte << 1 | (decoder.Decode(unsigned(nProbability)) ^ unsigned(nSum < 0));
}

void DecodeSamples(const DstFrameState& state, ArithmeticDecoder& decoder, unsigned char* pOutput)
{
    Channel channels[DST_MAX_CHANNELS];
    for (int c = 0; c < state.nChannels; c++)
    {
        // For as many bits as the filter has coefficients, it still reaches back into the starting
        // pattern. The filter of the channel's first segment sets the length.
        if (state.bHalfProbability[c])
            channels[c].nHalfBits = state.filter[state.filterSegments.nTable[c][0]].nCount;
    }
    for (int i = 0; i < state.nChannelBytes; i++)
    {
        for (int c = 0; c < state.nChannels; c++)
        {
            const size_t nPlace = size_t(c * state.nChannelBytes + i);
            channels[c].StartByte(state.pFilterSums[state.pFilterMap[nPlace]], state.ptable[state.pPtableMap[nPlace]]);
        }
        // The code holds bit j of all channels before bit j + 1 of the first one. Swapping these
        // loops would give the decoder the wrong probabilities. Filters and tables change between
        // bytes, never inside one.
        for (int j = 0; j < 8; j++)
        {
            for (int c = 0; c < state.nChannels; c++)
                DecodeBit(decoder, channels[c], i, j);
        }
        for (int c = 0; c < state.nChannels; c++)
            *pOutput++ = channels[c].FinishByte();
    }
}

int DecodeCoded(DstFrameState& state, DstBitReader& reader, const unsigned char* pFrame, int nFrameSize,
                unsigned char* pOutput)
{
    if (int nError = ReadDstFrameHeader(state, reader))
        return nError;
    // Both are taken before the next bit is read, so they include it and match what the arithmetic
    // decoder starts from.
    const size_t nFirstBit = reader.GetPosition();
    const size_t nDataBits = reader.GetRemaining();
    if (nDataBits > 0 && reader.Read(1))
        return DST_BAD_FIRST_BIT;

    FillMap(state, state.filterSegments, state.pFilterMap.get());
    FillMap(state, state.ptableSegments, state.pPtableMap.get());
    for (int i = 0; i < state.filterSegments.nTables; i++)
        FillSums(state.filter[i], state.pFilterSums[size_t(i)]);

    ArithmeticDecoder decoder(pFrame, nFrameSize, nFirstBit);
    // The result is not used, but the step has to be made because it moves the register and range
    // on to the first real bit.
    decoder.Decode(FirstProbability(state));
    DecodeSamples(state, decoder, pOutput);
    const int64_t nConsumed = decoder.GetConsumed() - int64_t(nFirstBit % 8);
    // The decoder has to reach the last byte of the data. Of 1000 bits, 993 used are enough, since
    // up to seven may be padding, and 992 are an error. Using more is allowed, as the data goes on
    // with zeros.
    return nConsumed < int64_t(nDataBits) - 7 ? int(DST_ARITHMETIC_ERROR) : int(DST_OK);
}

int DecodePlain(DstBitReader& reader, const unsigned char* pFrame, size_t nOutputSize, unsigned char* pOutput)
{
    // With the mode bit read by the caller, this bit and the six that must be 0 fill the first
    // byte, so the samples start at the second.
    reader.Read(1);
    if (reader.Read(6) != 0)
        return DST_BAD_STUFFING;
    if (reader.GetRemaining() / 8 < nOutputSize)
        return DST_OUT_OF_BITS;
    std::memcpy(pOutput, pFrame + 1, nOutputSize);
    return DST_OK;
}

}   // namespace

int DSTDecoderInit(DstFrameState& state, int nChannels, int nFs44)
{
    state = {};
    if (nChannels < 1 || nChannels > DST_MAX_CHANNELS || nFs44 < 1 || nFs44 > DST_MAX_FS44)
        return DST_OUT_OF_BITS;
    state.nChannels = nChannels;
    // A frame lasts 1/75 second, which is 588 samples at 44100 Hz. A factor of 64 gives 4704 bytes
    // for each channel.
    state.nChannelBytes = nFs44 * 588 / 8;
    const size_t nMapSize = size_t(nChannels) * size_t(state.nChannelBytes);
    // The allocations return null instead of throwing. If one of them fails, the others are freed
    // and the state is left empty.
    state.pFilterSums.reset(new (std::nothrow) DstFilterSums[size_t(2 * nChannels)]);
    state.pFilterMap.reset(new (std::nothrow) uint8_t[nMapSize]);
    state.pPtableMap.reset(new (std::nothrow) uint8_t[nMapSize]);
    if (state.pFilterSums && state.pFilterMap && state.pPtableMap)
        return DST_OK;
    DSTDecoderClose(state);
    return DST_OUT_OF_BITS;
}

int DSTDecoderClose(DstFrameState& state)
{
    state = {};
    return DST_OK;
}

int DSTDecodeFrame(DstFrameState& state, const unsigned char* pFrame, unsigned char* pOutput, unsigned nFrameNumber,
                   int nFrameSize)
{
    state.nFrameNumber = nFrameNumber;
    const size_t nOutputSize = size_t(state.nChannels) * size_t(state.nChannelBytes);
    DstBitReader reader(pFrame, nFrameSize);
    const int nError = reader.Read(1) ? DecodeCoded(state, reader, pFrame, nFrameSize, pOutput)
                                      : DecodePlain(reader, pFrame, nOutputSize, pOutput);
    // Replaces what was decoded before the error too. pOutput must have room for nOutputSize
    // bytes, 9408 for stereo at a factor of 64.
    if (nError != DST_OK)
        std::memset(pOutput, 0x55, nOutputSize);
    return nError;
}

const char* DSTErrorText(int nError)
{
    // The error code is the index, so the order of the texts has to follow the codes.
    static constexpr const char* TEXTS[] = {
        "",
        "A negative number of bits allocated",
        "Too many segments for this channel",
        "Invalid segment resolution",
        "Invalid segment length",
        "Too many tables for this frame",
        "Invalid table number for segment",
        "Mapping can't be the same for all channels",
        "Not same number of segments for filters and Ptables",
        "Invalid coefficient coding method",
        "Filter coefficient out of range",
        "Invalid Ptable coding method",
        "Ptable entry out of range",
        "Illegal stuffing pattern",
        "Illegal arithmetic code",
        "Arithmetic decoding error",
    };
    return nError >= 0 && nError < int(std::size(TEXTS)) ? TEXTS[nError] : "Unknown";
}
