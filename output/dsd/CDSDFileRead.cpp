/*
 * Turns the bytes of the recording into samples of the output format. Read limits the request,
 * lets Fetch fill m_buffer and m_nChannelBytes, and passes them to the packing method that suits
 * m_output. The packing methods find a channel through GetChannelBytes, so they need not know
 * whether channels lie in blocks or alternate byte by byte. The buffer outlives the call, which is
 * what lets bReuse convert the same bytes again.
 */
#include "output/dsd/CDSDFile.h"
#include "output/dsd/CDstStream.h"
#include "output/dsd/ConvertToPCM.h"
#include "output/dsd/DsdBits.h"

#include <algorithm>

uint32_t CDSDFile::Read(void* pOutput, uint32_t nFrames, bool bReuse)
{
    if (!m_pReader || !m_pReader->IsOpen())
        return 0;
    const bool bDoP = m_output.IsExtensible(KX_SUBFORMAT_DOP) || m_output.IsExtensible(KX_SUBFORMAT_DOP_FIXED_MARKER);
    const int nChannels = m_input.m_nChannels;
    const int64_t nAllowed = std::min(nFrames, UINT32_MAX / m_output.m_nBlockAlign);   // the result is a 32-bit count
    // A frame takes one byte a channel, or two with DoP.
    int64_t nBytes = nAllowed * nChannels * (bDoP ? 2 : 1);
    // Blocks come one group at a time. Stereo blocks of 4096 need a request of 4096 frames, or of
    // 2048 with DoP.
    if (m_sound.nBlockSize > 1)
        nBytes = nBytes >= GetBlockGroupSize() ? GetBlockGroupSize() : 0;
    // Disc images and DST streams are left out, because the reader's position does not count bytes
    // of plain sound there. At the end of play the difference is 0 and the read ends below.
    if (!m_pDisc && !m_pDstStream && !bReuse)
        nBytes = std::min(nBytes, m_nPlayedEnd - m_pReader->GetPosition());
    if (bDoP)
        nBytes -= nBytes % (2 * nChannels);
    if (nBytes < 1 || (!bReuse && !Fetch(nBytes)))
        return 0;

    // The last block may hold less sound than was asked for, so the smaller number counts.
    const int64_t nLength = std::min(m_nChannelBytes, nBytes / nChannels);
    if (bDoP)
        PackDoP(static_cast<double*>(pOutput), nLength / 2);
    else if (m_output.IsNativeDSD())
        PackNative(static_cast<uint8_t*>(pOutput), nLength);
    else
        PackPCM(static_cast<double*>(pOutput), nLength);
    return uint32_t((bDoP ? nLength / 2 : nLength) * m_output.m_nBlockAlign);
}

bool CDSDFile::Fetch(int64_t nBytes)
{
    // Taken before the read moves it: CountBlockBytes needs to know where the group began.
    const int64_t nPosition = m_pReader->GetPosition();
    if (m_pDisc)
        m_pDisc->Read(m_pReader, nBytes, m_buffer);
    else if (m_pDstStream)
        m_pDstStream->Read(m_pReader, nBytes, m_buffer, m_input.m_nChannels, int(m_input.m_nRate));
    else
        m_buffer.ReadFromReader(m_pReader, nBytes);
    m_nChannelBytes = m_sound.nBlockSize > 1 ? CountBlockBytes(nPosition) : m_buffer.GetSize() / m_input.m_nChannels;
    return !m_buffer.IsEmpty();
}

int64_t CDSDFile::GetBlockGroupSize() const
{
    return int64_t(m_sound.nBlockSize) * m_sound.nChannels;
}

// How much of each channel's block is sound, for the group of blocks that lay at this position.
int64_t CDSDFile::CountBlockBytes(int64_t nPosition) const
{
    // In a short group the blocks of the later channels are cut or absent, so none of it is
    // played.
    if (m_buffer.GetSize() != GetBlockGroupSize())
        return 0;
    int64_t nBytes = m_sound.nBlockSize;
    // With 10000 bytes a channel in stereo, the third group starts 16384 bytes in, which is 8192 a
    // channel, and 1808 are left.
    if (m_sound.nChannelBytes > 0)
        nBytes = std::min(nBytes, m_sound.nChannelBytes - (nPosition - m_sound.nStart) / m_sound.nChannels);
    if (nPosition + GetBlockGroupSize() < m_nPlayedEnd)
        return nBytes;

    // Some writers count the fill of the last block as sound.
    const auto isFill = [this](int64_t nByte)
    {
        // A byte is fill only when it is zero in every channel, so one channel that still plays
        // keeps the others.
        for (int c = 0; c < m_input.m_nChannels; c++)
        {
            if (GetChannelBytes(c).pFirst[nByte] != 0)
                return false;
        }
        return true;
    };
    while (nBytes > 0 && isFill(nBytes - 1))
        nBytes--;
    return nBytes;
}

CDSDFile::CChannelBytes CDSDFile::GetChannelBytes(int nChannel) const
{
    // In stereo the second channel starts at 4096 and runs on byte by byte when there are blocks
    // of that size. Otherwise it starts at 1 and takes every second byte.
    if (m_sound.nBlockSize > 1)
        return {m_buffer.GetData() + int64_t(nChannel) * m_sound.nBlockSize, 1};
    return {m_buffer.GetData() + nChannel, m_input.m_nChannels};
}

// -1 when the recording has nothing for that speaker.
int CDSDFile::FindInputChannel(int nOutputChannel) const
{
    // With equal counts the channels keep their order; positions are compared only when a channel
    // was added.
    if (m_output.m_nChannels == m_input.m_nChannels)
        return nOutputChannel;
    for (int c = 0; c < m_input.m_nChannels; c++)
    {
        if (m_input.m_aPositions[c].m_nPosition == m_output.m_aPositions[nOutputChannel].m_nPosition)
            return c;
    }
    return -1;
}

void CDSDFile::PackNative(uint8_t* pOutput, int64_t nFrames) const
{
    const int nChannels = m_output.m_nChannels;
    for (int c = 0; c < nChannels; c++)
    {
        const int nInput = FindInputChannel(c);
        // A stride of 0 repeats the one idle byte for a speaker without a source.
        const CChannelBytes source = nInput >= 0 ? GetChannelBytes(nInput) : CChannelBytes{&DSD_IDLE, 0};
        for (int64_t i = 0; i < nFrames; i++)
            pOutput[i * nChannels + c] = source.pFirst[i * source.nStride];
    }
}

// The markers come when the samples are in the device's format.
void CDSDFile::PackDoP(double* pOutput, int64_t nFrames) const
{
    const int nChannels = m_output.m_nChannels;
    for (int c = 0; c < nChannels; c++)
    {
        const CChannelBytes source = GetChannelBytes(c);
        const auto getByte = [&](int64_t i)
        {
            const uint8_t nByte = source.pFirst[i * source.nStride];
            return m_sound.bLeastSignificantFirst ? DSD_REVERSED_BITS[nByte] : nByte;
        };
        // Two bytes, the earlier one on top, fill the lower 16 bits of a 24-bit sample; the factor
        // is 2 to the power of -23. The upper 8 bits stay free for the marker.
        for (int64_t i = 0; i < nFrames; i++)
            pOutput[i * nChannels + c] = (getByte(2 * i) << 8 | getByte(2 * i + 1)) * 1.1920928955078125e-7;
    }
}

void CDSDFile::PackPCM(double* pOutput, int64_t nFrames)
{
    const int nChannels = m_output.m_nChannels;
    for (int c = 0; c < nChannels; c++)
    {
        const CChannelBytes source = GetChannelBytes(c);
        // Each byte holds eight DSD bits and gives one sample, which matches the output rate of an
        // eighth.
        dsd2pcm_run(m_pContext->m_converters[c], size_t(nFrames), source.pFirst, source.nStride,
                    m_sound.bLeastSignificantFirst, pOutput + c, nChannels);
        ApplyLowPass(unsigned(c), pOutput + c, size_t(nFrames), nChannels);
    }
    if (!m_bAdd6dB)
        return;
    // 6 dB is 10 to the power of 6/20, slightly less than double.
    for (int64_t i = 0; i < nFrames * nChannels; i++)
        pOutput[i] *= 1.9952623149688795;
}

void CDSDFile::ApplyLowPass(unsigned nChannel, double* pFirst, size_t nSamples, ptrdiff_t nStride)
{
    // Without a converter, a channel of that number or a filter for it, the samples stay as they
    // are.
    CIIRFilter* pFilter =
        m_pContext && nChannel < m_pContext->m_nChannels ? m_pContext->m_filters[int(nChannel)] : nullptr;
    if (pFilter)
        pFilter->ProcessBlock(pFirst, nSamples, nStride);
}
