/*
 * Translates between the one-number container format word and a wave format record, and converts
 * counts of frames and bytes for such a record. Set splits the word into sizes, flags and a
 * sub-format, and GetContainerFormat builds a word from those fields again; both rely on one table
 * of unused bits. The channel layout follows from the channel count and, for a few counts, from
 * the mask. GetSubFormat turns a plain tag into a GUID, so that plain and extensible records can
 * be compared alike.
 */
#include "interfaces/KxAudioFormat.h"

#include <bit>
#include <cstring>
#include <span>

namespace
{

enum Position : uint8_t
{
    MONO = 1,
    FRONT_LEFT,
    FRONT_RIGHT,
    FRONT_CENTRE,
    LOW_FREQUENCY,
    SURROUND_LEFT,
    SURROUND_RIGHT,
    REAR_LEFT,
    REAR_RIGHT,
    REAR_CENTRE,
    FIRST_FURTHER = 13,
};

constexpr int MAX_NAMED_CHANNELS = 32;   // channels after these have no position

struct UnusedBits
{
    uint32_t nFlag;
    // In a smaller container the flag is ignored, so that at least one valid bit remains: 8 unused
    // bits need a container of 9 or more.
    int nMinContainer;
    int nBits;
};
constexpr UnusedBits UNUSED_BITS[] = {
    {KX_CONTAINER_4_BITS_UNUSED, 8, 4},    {KX_CONTAINER_8_BITS_UNUSED, 9, 8},    {KX_CONTAINER_12_BITS_UNUSED, 16, 12},
    {KX_CONTAINER_14_BITS_UNUSED, 16, 14}, {KX_CONTAINER_16_BITS_UNUSED, 17, 16},
};

// With several flags set, the first table entry that fits the container wins. KX_CONTAINER_S24_LOW
// gives 8, which leaves 24 of 32 bits valid.
int GetUnusedBits(uint32_t nContainerFormat)
{
    const int nBits = int(nContainerFormat & KX_CONTAINER_BITS);
    for (const UnusedBits& unused : UNUSED_BITS)
        if ((nContainerFormat & unused.nFlag) && nBits >= unused.nMinContainer)
            return unused.nBits;
    return 0;
}

bool HoldsFloat(uint32_t nContainerFormat, const GUID& guidSubFormat)
{
    const uint32_t nBits = nContainerFormat & KX_CONTAINER_BITS;
    return (nBits == 32 || nBits == 64) && !(nContainerFormat & KX_CONTAINER_INTEGER) &&
           guidSubFormat != KX_SUBFORMAT_PCM;
}

// A sub-format that has no tag in this list, such as native DSD, falls back to the PCM tag.
uint16_t GetPlainTag(const GUID& guidSubFormat)
{
    for (uint16_t nTag : {KX_FORMAT_FLOAT, KX_FORMAT_SPDIF, KX_FORMAT_7, KX_FORMAT_50})
        if (guidSubFormat == KxWaveSubFormat(nTag))
            return nTag;
    return KX_FORMAT_PCM;
}

// The mask matters only for 3, 4 and 7 channels. Above 8 the first eight channels get the common
// layout and FillLayout numbers the rest.
std::span<const uint8_t> GetPositions(int nChannels, uint32_t nMask)
{
    static constexpr uint8_t EIGHT[] = {FRONT_LEFT, FRONT_RIGHT, FRONT_CENTRE,  LOW_FREQUENCY,
                                        REAR_LEFT,  REAR_RIGHT,  SURROUND_LEFT, SURROUND_RIGHT};
    static constexpr uint8_t SEVEN[] = {FRONT_LEFT,    FRONT_RIGHT,    FRONT_CENTRE, LOW_FREQUENCY,
                                        SURROUND_LEFT, SURROUND_RIGHT, REAR_CENTRE};
    static constexpr uint8_t SEVEN_REAR_FIRST[] = {FRONT_LEFT,  FRONT_RIGHT,   FRONT_CENTRE,  LOW_FREQUENCY,
                                                   REAR_CENTRE, SURROUND_LEFT, SURROUND_RIGHT};
    static constexpr uint8_t FIVE[] = {FRONT_LEFT, FRONT_RIGHT, FRONT_CENTRE, SURROUND_LEFT, SURROUND_RIGHT};
    static constexpr uint8_t QUAD[] = {FRONT_LEFT, FRONT_RIGHT, SURROUND_LEFT, SURROUND_RIGHT};
    static constexpr uint8_t TWO_AND_LOW[] = {FRONT_LEFT, FRONT_RIGHT, LOW_FREQUENCY};
    static constexpr uint8_t ONE[] = {MONO};

    switch (nChannels)
    {
    case 0:
        return {};
    case 1:
        return ONE;
    case 2:
        return std::span(EIGHT).first(2);
    case 3:
        return nMask == 0x7 ? std::span(EIGHT).first(3) : std::span(TWO_AND_LOW);
    case 4:
        return nMask == 0xF ? std::span(EIGHT).first(4) : std::span(QUAD);
    case 5:
        return FIVE;
    case 6:
        return std::span(SEVEN).first(6);
    case 7:
        return (nMask & 0x700) == 0x700 ? SEVEN_REAR_FIRST : SEVEN;
    default:
        return EIGHT;
    }
}

void FillLayout(KxAudioFormat& format)
{
    // Wipes entries of an earlier layout with more channels, as the loop writes only those in use.
    memset(format.m_aPositions, 0, sizeof format.m_aPositions);
    const std::span<const uint8_t> named = GetPositions(format.m_nChannels, format.m_nChannelMask);
    for (unsigned i = 0; i < format.m_nChannels && i < KxAudioFormat::MAX_POSITIONS; i++)
    {
        KxChannelPosition& position = format.m_aPositions[i];
        position.m_bPresent = 1;
        // Of 10 channels, the first eight take named positions and the last two get 13 and 14.
        if (i < named.size())
            position.m_nPosition = named[i];
        else if (i < MAX_NAMED_CHANNELS)
            position.m_nPosition = FIRST_FURTHER + i - unsigned(named.size());
        if (position.m_nPosition == LOW_FREQUENCY && format.m_nChannels != 3)
            position.m_fLowFrequency = 10;
    }
}

int64_t GetFrameBits(const KxAudioFormat& format)
{
    // Without a block size the frame may be smaller than a byte: 2 bits for 1-bit stereo. The cast
    // keeps the product of two 16-bit values from overflowing an int.
    return format.m_nBlockAlign != 0 ? format.m_nBlockAlign * 8 : int64_t(format.m_nBitsPerSample) * format.m_nChannels;
}

}   // namespace

uint16_t KxAudioFormat::Set(uint32_t nContainerFormat, uint32_t nRate, uint16_t nChannels, uint32_t nChannelMask,
                            bool bExtensible, const GUID& guidSubFormat, bool bFillLayout)
{
    const bool bFloat = HoldsFloat(nContainerFormat, guidSubFormat);
    // Other bits of m_nFlags survive, so the field must hold a defined value before the first
    // call.
    m_nFlags &= ~(FLAG_INTEGER | FLAG_HOST | FLAG_LOW_ALIGNED);
    m_nFlags |= (bFloat ? 0 : FLAG_INTEGER) | (nContainerFormat & KX_CONTAINER_HOST_FLAG ? FLAG_HOST : 0) |
                (nContainerFormat & KX_CONTAINER_LOW_ALIGNED ? FLAG_LOW_ALIGNED : 0);

    const uint32_t nBits = nContainerFormat & KX_CONTAINER_BITS;
    // The container is rounded up to whole bytes but the valid bits are not: a size of 20 gives a
    // 24-bit container with 20 valid bits.
    m_nBitsPerSample = uint16_t(nBits == 1 ? 1 : (nBits + 7) / 8 * 8);
    m_nValidBits = uint16_t(int(nBits) - GetUnusedBits(nContainerFormat));
    m_nExtensionSize = bExtensible ? 22 : 0;
    m_nRate = nRate;
    m_nChannels = nChannels;
    m_nBlockAlign = uint16_t(nBits == 1 ? 0 : nChannels * (m_nBitsPerSample / 8));
    // FramesToBytes reads the block size, sample size and channel count, so they must be set
    // first. Stereo 1-bit at 2822400 frames per second gives 705600.
    m_nAverageBytesPerSecond = uint32_t(FramesToBytes(nRate));

    if (bFillLayout)
    {
        // A mask that does not name exactly one speaker per channel is dropped. FillLayout reads
        // the stored mask, so this comes first.
        m_nChannelMask = std::popcount(nChannelMask) == nChannels ? nChannelMask : 0;
        FillLayout(*this);
    }

    // A request for PCM or float is settled by the container as well: float with 16-bit samples is
    // stored as PCM.
    const bool bDerive =
        guidSubFormat == KX_SUBFORMAT_NONE || guidSubFormat == KX_SUBFORMAT_PCM || guidSubFormat == KX_SUBFORMAT_FLOAT;
    m_guidSubFormat = !bDerive ? guidSubFormat : bFloat ? KX_SUBFORMAT_FLOAT : KX_SUBFORMAT_PCM;
    m_nFormatTag = bExtensible ? uint16_t(KX_FORMAT_EXTENSIBLE) : GetPlainTag(m_guidSubFormat);
    return m_nFormatTag;
}

uint32_t KxAudioFormat::GetContainerFormat() const
{
    uint32_t nFormat = m_nBitsPerSample;
    // The PCM test also catches integer records whose flag was not set.
    if (m_nBitsPerSample == 32 && ((m_nFlags & FLAG_INTEGER) || IsPCM()))
        nFormat |= KX_CONTAINER_INTEGER;
    // Zero valid bits means all of them; unchecked, a 16-bit record with 0 would match the entry
    // for 16 unused bits.
    for (const UnusedBits& unused : UNUSED_BITS)
        if (m_nValidBits != 0 && m_nValidBits == m_nBitsPerSample - unused.nBits)
            nFormat |= unused.nFlag;
    if (m_nFlags & FLAG_LOW_ALIGNED)
        nFormat |= KX_CONTAINER_LOW_ALIGNED;
    if (m_nFlags & FLAG_HOST)
        nFormat |= KX_CONTAINER_HOST_FLAG;
    if (IsSubFormat7())
        nFormat |= KX_CONTAINER_SUBFORMAT_7;
    return nFormat;
}

bool KxAudioFormat::IsExtensible(const GUID& guidSubFormat) const
{
    return m_nFormatTag == KX_FORMAT_EXTENSIBLE && m_guidSubFormat == guidSubFormat;
}

// In a plain record the tag alone decides, and m_guidSubFormat is ignored.
GUID KxAudioFormat::GetSubFormat() const
{
    return m_nFormatTag == KX_FORMAT_EXTENSIBLE ? m_guidSubFormat : KxWaveSubFormat(m_nFormatTag);
}

bool KxAudioFormat::IsPCM() const
{
    return GetSubFormat() == KX_SUBFORMAT_PCM;
}

bool KxAudioFormat::IsFloat() const
{
    return GetSubFormat() == KX_SUBFORMAT_FLOAT;
}

bool KxAudioFormat::IsSPDIF() const
{
    return GetSubFormat() == KX_SUBFORMAT_SPDIF;
}

bool KxAudioFormat::IsSubFormat7() const
{
    return GetSubFormat() == KX_SUBFORMAT_7;
}

// These GUIDs lie outside the wave family, so no plain tag can stand for them and the record must
// be extensible.
bool KxAudioFormat::IsNativeDSD() const
{
    return IsExtensible(KX_SUBFORMAT_DSD_LSB) || IsExtensible(KX_SUBFORMAT_DSD_MSB);
}

int64_t KxAudioFormat::FramesToBytes(int64_t nFrames) const
{
    const int64_t nFrameBits = GetFrameBits(*this);
    return nFrameBits == 0 ? nFrames : nFrames * nFrameBits / 8;
}

int64_t KxAudioFormat::BytesToFrames(int64_t nBytes) const
{
    const int64_t nFrameBits = GetFrameBits(*this);
    // Multiplies before dividing, so frames smaller than a byte work too. For 24-bit stereo, 10
    // bytes are 80 / 48, that is 1 whole frame.
    return nFrameBits == 0 ? nBytes : nBytes * 8 / nFrameBits;
}
