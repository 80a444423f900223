/*
 * Puts integers together byte by byte, so that neither the processor's byte order nor the
 * alignment of the pointer matters. The 64-bit readers join two 32-bit halves.
 */
#pragma once

#include <cstdint>

// Numbers as files and discs store them. The bytes must be there.

inline uint16_t GetBigEndian16(const uint8_t* p)
{
    return uint16_t(p[0] << 8 | p[1]);
}

inline uint32_t GetBigEndian32(const uint8_t* p)
{
    return uint32_t(GetBigEndian16(p)) << 16 | GetBigEndian16(p + 2);
}

inline uint64_t GetBigEndian64(const uint8_t* p)
{
    return uint64_t(GetBigEndian32(p)) << 32 | GetBigEndian32(p + 4);
}

inline uint32_t GetLittleEndian32(const uint8_t* p)
{
    // Widened before the shift: a top byte of 0x80 moved up by 24 would not fit an int.
    return p[0] | uint32_t(p[1]) << 8 | uint32_t(p[2]) << 16 | uint32_t(p[3]) << 24;
}

inline uint64_t GetLittleEndian64(const uint8_t* p)
{
    return GetLittleEndian32(p) | uint64_t(GetLittleEndian32(p + 4)) << 32;
}

inline void SetLittleEndian64(uint8_t* p, uint64_t nValue)
{
    for (int i = 0; i < 8; i++)
        p[i] = uint8_t(nValue >> 8 * i);
}
