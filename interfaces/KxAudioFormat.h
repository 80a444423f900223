#pragma once

#include "interfaces/GUID.h"

#include <cstddef>
#include <cstdint>

// The container format word: one sample container in a number. The low 16 bits are its size in bits.
enum KxContainerFormat : uint32_t
{
    KX_CONTAINER_BITS = 0xFFFF,
    KX_CONTAINER_INTEGER = 0x10000,     // a 32-bit container is float without it
    KX_CONTAINER_HOST_FLAG = 0x20000,   // means something to the host only
    KX_CONTAINER_4_BITS_UNUSED = 0x40000,
    KX_CONTAINER_8_BITS_UNUSED = 0x80000,
    KX_CONTAINER_12_BITS_UNUSED = 0x100000,
    KX_CONTAINER_14_BITS_UNUSED = 0x200000,
    KX_CONTAINER_16_BITS_UNUSED = 0x400000,
    KX_CONTAINER_LOW_ALIGNED = 0x800000,   // the valid bits sit at the low end of the container
    KX_CONTAINER_SUBFORMAT_7 = 0x1000000,

    KX_CONTAINER_S16 = 16,
    KX_CONTAINER_S24_PACKED = 24,
    KX_CONTAINER_FLOAT = 32,
    KX_CONTAINER_DOUBLE = 64,
    KX_CONTAINER_S32 = KX_CONTAINER_INTEGER | 32,
    KX_CONTAINER_S24_LOW = KX_CONTAINER_LOW_ALIGNED | KX_CONTAINER_8_BITS_UNUSED | KX_CONTAINER_INTEGER | 32,
    KX_CONTAINER_ANY = 0xFFFFFFFF,   // asks a source for whatever form it has
};

enum KxFormatTag : uint16_t
{
    KX_FORMAT_PCM = 1,
    KX_FORMAT_FLOAT = 3,
    KX_FORMAT_7 = 7,
    KX_FORMAT_50 = 0x50,
    KX_FORMAT_SPDIF = 0x92,
    KX_FORMAT_EXTENSIBLE = 0xFFFE,
};

// The wave family has the format tag as its first group.
constexpr GUID KxWaveSubFormat(uint32_t nTag)
{
    return {nTag, 0x0000, 0x0010, {0x80, 0x00, 0x00, 0xAA, 0x00, 0x38, 0x9B, 0x71}};
}
inline constexpr GUID KX_SUBFORMAT_NONE{};
inline constexpr GUID KX_SUBFORMAT_PCM = KxWaveSubFormat(KX_FORMAT_PCM);
inline constexpr GUID KX_SUBFORMAT_FLOAT = KxWaveSubFormat(KX_FORMAT_FLOAT);
inline constexpr GUID KX_SUBFORMAT_7 = KxWaveSubFormat(KX_FORMAT_7);
inline constexpr GUID KX_SUBFORMAT_50 = KxWaveSubFormat(KX_FORMAT_50);
inline constexpr GUID KX_SUBFORMAT_SPDIF = KxWaveSubFormat(KX_FORMAT_SPDIF);

// Native DSD: a byte holds eight DSD bits of one channel, the earliest in its lowest (LSB) or highest (MSB) bit.
// It is a sample of 8 bits, at an eighth of the DSD rate.
inline constexpr GUID KX_SUBFORMAT_DSD_LSB{
    0x34CF0AEF, 0x4A1B, 0x4927, {0x97, 0x9D, 0xDE, 0x4D, 0x41, 0x71, 0xA6, 0xB1}};
inline constexpr GUID KX_SUBFORMAT_DSD_MSB{
    0xB3B3761C, 0x48C9, 0x46AE, {0xB8, 0x63, 0x67, 0x6D, 0xF6, 0x06, 0x1D, 0xB5}};
// DSD over PCM: 16 DSD bits, the earliest in the highest, under an 8-bit marker, which alternates (0x05, 0xFA) or stays
// 0xAA. The output writes the markers.
inline constexpr GUID KX_SUBFORMAT_DOP{0x759FB349, 0xE701, 0x4AFB, {0x92, 0x76, 0xA2, 0xDD, 0xD8, 0x75, 0x35, 0xD5}};
inline constexpr GUID KX_SUBFORMAT_DOP_FIXED_MARKER{
    0x274485C3, 0x69F6, 0x4912, {0x84, 0x93, 0x89, 0x53, 0xE7, 0x0E, 0x1E, 0x74}};

// Where one channel of a stream plays.
struct KxChannelPosition
{
    uint32_t m_nPosition;   // 0 for a channel past the 32nd
    uint8_t m_bPresent;
    uint8_t m_reserved1[3];
    float m_fLowFrequency;   // 10 on the low-frequency channel of the common layouts, else 0
    uint8_t m_reserved2[32];
};

// The format of an audio stream as the host and its outputs pass it to each other: an extensible wave format, followed
// by the positions of the channels.
struct KxAudioFormat
{
    static constexpr int MAX_POSITIONS = 64;
    static constexpr uint32_t FLAG_INTEGER = 4;
    static constexpr uint32_t FLAG_HOST = 8;           // KX_CONTAINER_HOST_FLAG
    static constexpr uint32_t FLAG_LOW_ALIGNED = 16;   // KX_CONTAINER_LOW_ALIGNED

    uint16_t m_nFormatTag;
    uint16_t m_nChannels;
    uint32_t m_nRate;   // frames per second
    uint32_t m_nAverageBytesPerSecond;
    uint16_t m_nBlockAlign;      // bytes per frame, 0 for 1-bit DSD
    uint16_t m_nBitsPerSample;   // of the container
    uint16_t m_nExtensionSize;
    uint16_t m_nValidBits;   // 0: all
    uint32_t m_nChannelMask;
    GUID m_guidSubFormat;
    KxChannelPosition m_aPositions[MAX_POSITIONS];
    uint32_t m_nFlags;

    // Describes a stream of these containers and returns the format tag. KX_SUBFORMAT_NONE stands for PCM or float,
    // whichever the container is. Without bFillLayout the channel mask and the positions stay as they are.
    uint16_t Set(uint32_t nContainerFormat, uint32_t nRate, uint16_t nChannels, uint32_t nChannelMask, bool bExtensible,
                 const GUID& guidSubFormat, bool bFillLayout);
    uint32_t GetContainerFormat() const;

    bool IsExtensible(const GUID& guidSubFormat) const;
    GUID GetSubFormat() const;   // of a plain record too, which says the same with its tag
    bool IsPCM() const;
    bool IsFloat() const;
    bool IsSPDIF() const;
    bool IsSubFormat7() const;
    bool IsNativeDSD() const;

    // Both truncate, and pass the count on when the record has no frame size.
    int64_t FramesToBytes(int64_t nFrames) const;
    int64_t BytesToFrames(int64_t nBytes) const;
};

static_assert(sizeof(KxChannelPosition) == 44 && offsetof(KxChannelPosition, m_bPresent) == 4 &&
              offsetof(KxChannelPosition, m_fLowFrequency) == 8);
static_assert(sizeof(KxAudioFormat) == 2860 && offsetof(KxAudioFormat, m_nRate) == 4 &&
              offsetof(KxAudioFormat, m_nAverageBytesPerSecond) == 8 && offsetof(KxAudioFormat, m_nBlockAlign) == 12 &&
              offsetof(KxAudioFormat, m_nBitsPerSample) == 14 && offsetof(KxAudioFormat, m_nExtensionSize) == 16 &&
              offsetof(KxAudioFormat, m_nValidBits) == 18 && offsetof(KxAudioFormat, m_nChannelMask) == 20 &&
              offsetof(KxAudioFormat, m_guidSubFormat) == 24 && offsetof(KxAudioFormat, m_aPositions) == 40 &&
              offsetof(KxAudioFormat, m_nFlags) == 2856);
