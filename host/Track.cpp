/*
 * Converts the samples of a track into the container that an output asks for, by way of a double
 * in which full scale is 1. A format has to be set first, as Read takes the frame size and the
 * source container from it. Read looks both containers up in one table, has the derived class fill
 * a buffer through ReadFrames and then decodes and encodes sample by sample; equal containers skip
 * the buffer and the conversion.
 */
#include "host/Track.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace
{

// A double holds every integer sample of up to 32 bits exactly, so it can stand between any two containers.
struct Container
{
    uint32_t nFormat;
    int nBytes;
    double (*pDecode)(const uint8_t* pSample);
    void (*pEncode)(double value, uint8_t* pSample);
};

template <int BITS>
int32_t ToInteger(double value)
{
    // With 16 bits the scale is 32768. A value of 1.0 would give 32768, which does not fit, and is
    // held at 32767; -1.0 gives -32768.
    constexpr double SCALE = double(1LL << (BITS - 1));
    return int32_t(std::lrint(std::clamp(value * SCALE, -SCALE, SCALE - 1)));
}

template <class T>
double DecodeNumber(const uint8_t* pSample)
{
    T number;
    memcpy(&number, pSample, sizeof number);
    // An int16_t of 16384 is divided by 32768 and gives 0.5. Floating-point samples have this
    // scale already.
    return std::is_integral_v<T> ? number / std::ldexp(1.0, sizeof number * 8 - 1) : double(number);
}

template <class T>
void EncodeNumber(double value, uint8_t* pSample)
{
    T number;
    if constexpr (std::is_integral_v<T>)
        number = T(ToInteger<sizeof(T) * 8>(value));
    else
        number = T(value);
    memcpy(pSample, &number, sizeof number);
}

double DecodeUnsigned8(const uint8_t* pSample)
{
    // Samples of 8 bits are unsigned, with silence at 128.
    return (*pSample - 128) / 128.0;
}

void EncodeUnsigned8(double value, uint8_t* pSample)
{
    *pSample = uint8_t(ToInteger<8>(value) + 128);
}

double DecodePacked24(const uint8_t* pSample)
{
    // The three bytes go to the top of a 32-bit integer, so their sign bit becomes its sign bit:
    // 00 00 80 gives -1.0.
    return int32_t(uint32_t(pSample[0]) << 8 | uint32_t(pSample[1]) << 16 | uint32_t(pSample[2]) << 24) / 2147483648.0;
}

void EncodePacked24(double value, uint8_t* pSample)
{
    const int32_t number = ToInteger<24>(value);
    // On a little-endian machine these are the lower three bytes; the fourth holds just copies of
    // the sign.
    memcpy(pSample, &number, 3);
}

void EncodeLow24(double value, uint8_t* pSample)
{
    const int32_t number = ToInteger<24>(value);
    memcpy(pSample, &number, 4);
}

// The low-aligned container shares the decoder of the packed one, which reads the lower three
// bytes and ignores the fourth.
constexpr Container CONTAINERS[] = {
    {8, 1, DecodeUnsigned8, EncodeUnsigned8},
    {KX_CONTAINER_S16, 2, DecodeNumber<int16_t>, EncodeNumber<int16_t>},
    {KX_CONTAINER_S24_PACKED, 3, DecodePacked24, EncodePacked24},
    {KX_CONTAINER_S32, 4, DecodeNumber<int32_t>, EncodeNumber<int32_t>},
    {KX_CONTAINER_LOW_ALIGNED | KX_CONTAINER_S32, 4, DecodePacked24, EncodeLow24},
    {KX_CONTAINER_FLOAT, 4, DecodeNumber<float>, EncodeNumber<float>},
    {KX_CONTAINER_DOUBLE, 8, DecodeNumber<double>, EncodeNumber<double>},
};

const Container* FindContainer(uint32_t nContainerFormat)
{
    // Three containers have 32 bits, so there the integer and alignment flags must match too. For
    // other sizes the number of bits is enough, and the flags are ignored.
    uint32_t nRelevant = KX_CONTAINER_BITS;
    if ((nContainerFormat & KX_CONTAINER_BITS) == 32)
        nRelevant |= KX_CONTAINER_INTEGER | KX_CONTAINER_LOW_ALIGNED;
    for (const Container& container : CONTAINERS)
        if (container.nFormat == (nContainerFormat & nRelevant))
            return &container;
    return nullptr;
}

}   // namespace

bool PcmTrack::SetFormat(const void* pChunk, int nBytes)
{
    // The copy ends before m_aPositions, so a long chunk cannot write into the fields that follow
    // the wave format.
    constexpr size_t WAVE_FORMAT = offsetof(KxAudioFormat, m_aPositions);
    if (nBytes < 16)
        return false;
    // Fields that a short chunk does not reach stay zero.
    m_format = {};
    memcpy(&m_format, pChunk, std::min(size_t(nBytes), WAVE_FORMAT));
    const bool bExtensible = m_format.m_nFormatTag == KX_FORMAT_EXTENSIBLE;
    const GUID guid = bExtensible ? m_format.m_guidSubFormat : KxWaveSubFormat(m_format.m_nFormatTag);
    const bool bFloat = guid == KX_SUBFORMAT_FLOAT;
    if (!bFloat && guid != KX_SUBFORMAT_PCM && guid != KX_SUBFORMAT_SPDIF)
        return false;
    m_format.m_nFlags = bFloat ? 0 : KxAudioFormat::FLAG_INTEGER;

    // Samples of 12 or 20 bits lie in whole bytes. Some writers state sizes that do not fit the rest of the record.
    const int nBits = (m_format.m_nBitsPerSample + 7) / 8 * 8;
    // Stereo of 20 bits is rounded up to 24, which makes frames of 6 bytes and, at 48000 Hz,
    // 288000 bytes a second.
    const int64_t nFrameSize = int64_t(m_format.m_nChannels) * nBits / 8;
    const int64_t nBytesPerSecond = m_format.m_nRate * nFrameSize;
    // Zero means that the rate, the channels or the bits are missing, and these are divisors
    // later. A stated frame larger than the computed one has samples in wider containers than
    // their bits tell, so it is refused; a smaller one is replaced below.
    if (nBytesPerSecond == 0 || nBytesPerSecond > UINT32_MAX || nFrameSize > UINT16_MAX ||
        m_format.m_nBlockAlign > nFrameSize)
        return false;
    m_format.m_nBitsPerSample = uint16_t(nBits);
    m_format.m_nBlockAlign = uint16_t(nFrameSize);
    m_format.m_nAverageBytesPerSecond = uint32_t(nBytesPerSecond);
    return bFloat ? nBits == 32 || nBits == 64 : nBits <= 32 && FindContainer(m_format.GetContainerFormat());
}

int PcmTrack::Read(void* pBuffer, int nBytes, uint32_t nContainerFormat, int)
{
    const Container* pFrom = FindContainer(m_format.GetContainerFormat());
    const Container* pTo = nContainerFormat == KX_CONTAINER_ANY ? pFrom : FindContainer(nContainerFormat);
    if (!pTo || nBytes <= 0)
        return 0;

    // Whole frames only: 1000 bytes of packed 24-bit stereo take 166 frames, or 996 bytes.
    const int nFrames = nBytes / (pTo->nBytes * m_format.m_nChannels);
    const bool bCopies = pFrom == pTo;
    m_buffer.resize(bCopies ? 0 : size_t(nFrames) * m_format.m_nBlockAlign);
    const int nRead = int(ReadFrames(bCopies ? pBuffer : m_buffer.data(), nFrames));
    m_nNextFrame += nRead;
    // A short read is the end. From then on the length is what was really read; before, it is the
    // announced one, raised if the track runs past it.
    m_bAtEnd = nRead < nFrames;
    m_nFrames = m_bAtEnd ? m_nNextFrame : std::max(m_nFrames, m_nNextFrame);

    const int nSamples = nRead * m_format.m_nChannels;
    const uint8_t* pIn = m_buffer.data();
    uint8_t* pOut = static_cast<uint8_t*>(pBuffer);
    for (int i = 0; i < nSamples && !bCopies; ++i, pIn += pFrom->nBytes, pOut += pTo->nBytes)
        pTo->pEncode(pFrom->pDecode(pIn), pOut);
    return nSamples * pTo->nBytes;
}
