#pragma once

#include "output/dsd/DstFrame.h"

#include <cstddef>

enum DstError
{
    DST_OK = 0,
    DST_OUT_OF_BITS = 1,
    DST_TOO_MANY_SEGMENTS = 2,
    DST_BAD_RESOLUTION = 3,
    DST_BAD_SEGMENT_LENGTH = 4,
    DST_TOO_MANY_TABLES = 5,
    DST_BAD_TABLE_NUMBER = 6,
    DST_MAPPING_DIFFERS = 7,
    DST_SEGMENTS_DIFFER = 8,
    DST_BAD_FILTER_METHOD = 9,
    DST_BAD_COEFFICIENT = 10,
    DST_BAD_PTABLE_METHOD = 11,
    DST_BAD_PTABLE_ENTRY = 12,
    DST_BAD_STUFFING = 13,
    DST_BAD_FIRST_BIT = 14,
    DST_ARITHMETIC_ERROR = 15,
};

// Reads the fields of a frame, most significant bit first. Past the end every bit is 0 and IsOverrun answers true.
class DstBitReader
{
public:
    DstBitReader(const unsigned char* pData, int nSize) : m_pData(pData), m_nBits(size_t(nSize < 0 ? 0 : nSize) * 8) {}

    unsigned Read(int nBits);
    int ReadSigned(int nBits);
    int64_t ReadRice(int nParameter);

    size_t GetPosition() const { return m_nPosition; }
    size_t GetRemaining() const { return m_nPosition < m_nBits ? m_nBits - m_nPosition : 0; }
    bool IsOverrun() const { return m_nPosition > m_nBits; }

private:
    const unsigned char* m_pData;
    size_t m_nBits;
    size_t m_nPosition = 0;
};

// Reads everything between the coded flag and the arithmetic-coded data into the state.
int ReadDstFrameHeader(DstFrameState& state, DstBitReader& reader);
