#pragma once

#include <array>
#include <cstdint>

// Every byte with its bits in reverse order: DSD is stored with the earliest bit lowest or highest.
inline constexpr std::array<uint8_t, 256> DSD_REVERSED_BITS = []
{
    std::array<uint8_t, 256> reversed{};
    for (unsigned i = 0; i < 256; i++)
    {
        for (unsigned nBit = 0; nBit < 8; nBit++)
            reversed[i] |= uint8_t((i >> nBit & 1) << (7 - nBit));
    }
    return reversed;
}();

// The byte of DSD silence.
inline constexpr uint8_t DSD_IDLE = 0x69;
