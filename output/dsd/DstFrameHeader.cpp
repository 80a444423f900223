/*
 * Turns the bits ahead of a frame's arithmetic-coded data into the segment lists, table numbers,
 * half-probability flags and coefficients of DstFrameState. ReadDstFrameHeader hands one
 * DstBitReader to ReadFields, whose helpers take their bits from it in stream order, so no read
 * can be moved, added or left out without shifting those that follow. Counts read early set the
 * widths and loop limits of later fields. The first helper to fail ends the reading with its code
 * and leaves the state partly overwritten.
 */
#include "output/dsd/DstFrameHeader.h"

#include <algorithm>
#include <bit>

namespace
{

// How filters and probability tables differ in the frame.
struct CoefficientCoding
{
    int nCountBits;
    int nMinimum;
    int nMaximum;
    // One row for each method, the nearest earlier value first, in eighths and with the sign
    // turned: {-16, 8} stands for twice the last value less the one before it.
    int nPredictor[3][3];
    DstError badMethod;
    DstError badValue;
};

constexpr CoefficientCoding FILTER_CODING = {
    7, -256, 255, {{-8, 0, 0}, {-16, 8, 0}, {-9, -5, 6}}, DST_BAD_FILTER_METHOD, DST_BAD_COEFFICIENT};
constexpr CoefficientCoding PTABLE_CODING = {
    6, 1, 128, {{-8, 0, 0}, {-16, 8, 0}, {-24, 24, -8}}, DST_BAD_PTABLE_METHOD, DST_BAD_PTABLE_ENTRY};

// The width that holds nValue also holds some larger numbers, up to 7 for 4, so callers check the
// range after reading. Zero takes no bits at all.
int BitsFor(int nValue)
{
    return nValue > 0 ? int(std::bit_width(unsigned(nValue))) : 0;
}

// One channel's list of lengths. The resolution is read once for all channels; it is 0 until then.
int ReadSegmentLengths(DstBitReader& reader, int nChannelBytes, int nMinimumBytes, int nMaxSegments, int& nResolution,
                       int& nSegments, int* pLengths)
{
    // The minimum is held back for the last segment. With 4704 bytes and a minimum of 128, nRoom
    // starts at 4576 and the resolution takes 13 bits. If that is 16, a length takes 9 bits, as
    // 4576 / 16 = 286, and a value of 100 makes a segment of 1600 bytes.
    int nRoom = nChannelBytes - nMinimumBytes;
    int nLast = nChannelBytes;
    nSegments = 1;
    while (!reader.Read(1))
    {
        if (nSegments == nMaxSegments)
            return DST_TOO_MANY_SEGMENTS;
        if (nResolution == 0)
        {
            nResolution = int(reader.Read(BitsFor(nRoom)));
            if (nResolution == 0 || nResolution > nRoom)
                return DST_BAD_RESOLUTION;
        }
        const int64_t nLength = int64_t(reader.Read(BitsFor(nRoom / nResolution))) * nResolution;
        if (nLength < nMinimumBytes || nLength > nRoom)
            return DST_BAD_SEGMENT_LENGTH;
        pLengths[nSegments - 1] = int(nLength);
        nSegments++;
        nRoom -= int(nLength);
        nLast -= int(nLength);
    }
    // The last segment has no length in the frame: it takes what is left, which the check against
    // nRoom keeps at or above the minimum.
    pLengths[nSegments - 1] = nLast;
    return DST_OK;
}

int ReadSegments(const DstFrameState& state, DstBitReader& reader, int nMinimumBits, int nMaxSegments,
                 DstSegmentation& segments)
{
    const bool bSame = reader.Read(1);
    int nResolution = 0;
    for (int c = 0; c < state.nChannels; c++)
    {
        if (bSame && c > 0)
        {
            segments.nSegments[c] = segments.nSegments[0];
            std::copy_n(segments.nLength[0], DST_MAX_SEGMENTS, segments.nLength[c]);
            continue;
        }
        if (int nError = ReadSegmentLengths(reader, state.nChannelBytes, nMinimumBits / 8, nMaxSegments, nResolution,
                                            segments.nSegments[c], segments.nLength[c]))
            return nError;
    }
    return DST_OK;
}

// The first segment of all uses table 0 without saying so; each later one names a known table or the next new one.
int ReadTableNumber(DstBitReader& reader, int nMaxTables, int& nTables, int& nTable)
{
    // With two known tables two bits are read: 0 and 1 reuse a table, 2 opens a new one and 3 is
    // an error. With none known no bits are read, and the number 0 opens table 0.
    nTable = int(reader.Read(BitsFor(nTables)));
    if (nTable > nTables)
        return DST_BAD_TABLE_NUMBER;
    if (nTable == nTables && ++nTables > nMaxTables)
        return DST_TOO_MANY_TABLES;
    return DST_OK;
}

int ReadMapping(const DstFrameState& state, DstBitReader& reader, DstSegmentation& segments)
{
    const bool bSame = reader.Read(1);
    segments.nTables = 0;
    for (int c = 0; c < state.nChannels; c++)
    {
        if (bSame && c > 0)
        {
            if (segments.nSegments[c] != segments.nSegments[0])
                return DST_MAPPING_DIFFERS;
            std::copy_n(segments.nTable[0], DST_MAX_SEGMENTS, segments.nTable[c]);
            continue;
        }
        for (int s = 0; s < segments.nSegments[c]; s++)
        {
            if (int nError = ReadTableNumber(reader, 2 * state.nChannels, segments.nTables, segments.nTable[c][s]))
                return nError;
        }
    }
    return DST_OK;
}

// ReadMapping must have filled the filters' numbers first. Only the segment counts have to agree;
// the lengths may differ.
int CopyMapping(const DstFrameState& state, DstSegmentation& segments)
{
    const DstSegmentation& filters = state.filterSegments;
    if (!std::equal(filters.nSegments, filters.nSegments + state.nChannels, segments.nSegments))
        return DST_SEGMENTS_DIFFER;
    std::copy_n(&filters.nTable[0][0], DST_MAX_CHANNELS * DST_MAX_SEGMENTS, &segments.nTable[0][0]);
    segments.nTables = filters.nTables;
    return DST_OK;
}

// The sign of nMinimum tells filters from probability tables. Nine signed bits span -256 to 255
// and seven bits plus one span 1 to 128, so plain values need no range check.
int ReadPlainValue(DstBitReader& reader, const CoefficientCoding& coding)
{
    return coding.nMinimum < 0 ? reader.ReadSigned(9) : int(reader.Read(7)) + 1;
}

// Works backwards from pNext, so nPredictors values must stand before it. The turned sign is
// undone here and the eighths are rounded with halves going down: a sum of 12 gives -2, a sum of
// -12 gives 1.
int PredictValue(const int* pPredictor, int nPredictors, const int16_t* pNext)
{
    int nSum = 0;
    for (int i = 0; i < nPredictors; i++)
        nSum += pPredictor[i] * pNext[-1 - i];
    return nSum >= 0 ? -((nSum + 4) / 8) : (-nSum + 3) / 8;
}

int ReadCoefficients(DstBitReader& reader, const CoefficientCoding& coding, DstCoefficients& coefficients)
{
    coefficients.nCount = int(reader.Read(coding.nCountBits)) + 1;
    if (!reader.Read(1))
    {
        for (int k = 0; k < coefficients.nCount; k++)
            coefficients.nValue[k] = int16_t(ReadPlainValue(reader, coding));
        return DST_OK;
    }

    const int nMethod = int(reader.Read(2));
    if (nMethod == 3)
        return coding.badMethod;
    // All plain values are in the frame, also those that a shorter filter or table has no use for.
    for (int k = 0; k <= nMethod; k++)
        coefficients.nValue[k] = int16_t(ReadPlainValue(reader, coding));
    const int nParameter = int(reader.Read(3));
    for (int k = nMethod + 1; k < coefficients.nCount; k++)
    {
        const int nPredicted = PredictValue(coding.nPredictor[nMethod], nMethod + 1, coefficients.nValue + k);
        // A long run of zeros can make the Rice value far larger than 16 bits, so the sum is
        // checked in 64 bits before it is narrowed.
        const int64_t nValue = reader.ReadRice(nParameter) + nPredicted;
        if (nValue < coding.nMinimum || nValue > coding.nMaximum)
            return coding.badValue;
        coefficients.nValue[k] = int16_t(nValue);
    }
    return DST_OK;
}

int ReadFields(DstFrameState& state, DstBitReader& reader)
{
    const bool bSameSegments = reader.Read(1);
    if (int nError = ReadSegments(state, reader, 1024, 4, state.filterSegments))
        return nError;
    if (bSameSegments)
        state.ptableSegments = state.filterSegments;
    else if (int nError = ReadSegments(state, reader, 32, DST_MAX_SEGMENTS, state.ptableSegments))
        return nError;

    const bool bSameMapping = reader.Read(1);
    if (int nError = ReadMapping(state, reader, state.filterSegments))
        return nError;
    if (int nError =
            bSameMapping ? CopyMapping(state, state.ptableSegments) : ReadMapping(state, reader, state.ptableSegments))
        return nError;

    for (int c = 0; c < state.nChannels; c++)
        state.bHalfProbability[c] = reader.Read(1);
    for (int i = 0; i < state.filterSegments.nTables; i++)
    {
        if (int nError = ReadCoefficients(reader, FILTER_CODING, state.filter[i]))
            return nError;
    }
    for (int i = 0; i < state.ptableSegments.nTables; i++)
    {
        if (int nError = ReadCoefficients(reader, PTABLE_CODING, state.ptable[i]))
            return nError;
    }
    return DST_OK;
}

}   // namespace

unsigned DstBitReader::Read(int nBits)
{
    unsigned nValue = 0;
    for (; nBits > 0; nBits--, m_nPosition++)
    {
        // The position moves on even past the end, which is how IsOverrun comes to know of it.
        const unsigned nByte = m_nPosition < m_nBits ? m_pData[m_nPosition / 8] : 0;
        nValue = nValue << 1 | (nByte >> (7 - m_nPosition % 8) & 1);
    }
    return nValue;
}

int DstBitReader::ReadSigned(int nBits)
{
    const int nValue = int(Read(nBits));
    return nValue >= 1 << (nBits - 1) ? nValue - (1 << nBits) : nValue;
}

// The zeros before a 1 count the high part, nParameter bits give the low part, and a sign bit
// follows unless the magnitude is 0. With nParameter 2 the bits 001 01 1 give 2 * 4 + 1 = 9, then
// -9.
int64_t DstBitReader::ReadRice(int nParameter)
{
    int64_t nZeros = 0;
    while (!Read(1))
    {
        // Past the end no 1 ever comes, so the loop would not stop without this.
        // ReadDstFrameHeader then reports DST_OUT_OF_BITS whatever the 0 leads to.
        if (IsOverrun())
            return 0;
        nZeros++;
    }
    const int64_t nMagnitude = (nZeros << nParameter) + Read(nParameter);
    return nMagnitude != 0 && Read(1) ? -nMagnitude : nMagnitude;
}

int ReadDstFrameHeader(DstFrameState& state, DstBitReader& reader)
{
    const int nError = ReadFields(state, reader);
    // A frame that is too short ends in made-up zeros: whatever they led to, the missing bits are the fault.
    return reader.IsOverrun() ? int(DST_OUT_OF_BITS) : nError;
}
