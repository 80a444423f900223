/*
 * Checks the format record and the DoP conversion without a sound device. The first two tests fill
 * a KxAudioFormat from a container word, a channel count and a mask, then compare the derived
 * fields. The other two fill buffers with idle DSD or given samples, have the markers stamped and
 * decode the result as a device would.
 */
#include "interfaces/KxAudioFormat.h"
#include "output/KxDoPConverter.h"
#include "output/dsd/DoPMarkers.h"

#include <gtest/gtest.h>

#include <cstring>
#include <vector>

namespace
{

KxAudioFormat MakeFormat(uint32_t nContainer, uint32_t nRate, int nChannels, uint32_t nMask = 0,
                         const GUID& guid = KX_SUBFORMAT_NONE)
{
    KxAudioFormat format{};
    // The last argument is true here. With false, as in PlacesChannelsByCountAndMask, the channel
    // layout set before stays.
    format.Set(nContainer, nRate, uint16_t(nChannels), nMask, guid != KX_SUBFORMAT_NONE, guid, true);
    return format;
}

std::vector<uint32_t> GetCodes(const KxAudioFormat& format)
{
    std::vector<uint32_t> codes;
    // Entries that are not present are skipped, so the length of the result is the number of
    // channels that got a position.
    for (const KxChannelPosition& position : format.m_aPositions)
        if (position.m_bPresent)
            codes.push_back(position.m_nPosition);
    return codes;
}

}   // namespace

TEST(AudioFormat, RecordAndContainerWordAgree)
{
    struct Case
    {
        uint32_t nContainer;
        GUID guid;
        int nTag, nBits, nValid, nBlockAlign;
        uint32_t nBytesPerSecond, nWordAgain;
        bool bInteger;
    };
    // nWordAgain may differ from the word put in: 20 bits are stored in 24, so 2 channels take 6
    // bytes a frame and 264600 bytes a second. With 1 bit, two channels do not fill a byte, so the
    // block size is 0 while the rate is still 2 * 44100 / 8 = 11025.
    const Case CASES[] = {
        {16, KX_SUBFORMAT_NONE, 1, 16, 16, 4, 176400, 16, true},
        {32, KX_SUBFORMAT_NONE, 3, 32, 32, 8, 352800, 32, false},
        {32, KX_SUBFORMAT_PCM, 0xFFFE, 32, 32, 8, 352800, KX_CONTAINER_S32, true},
        {KX_CONTAINER_S32, KX_SUBFORMAT_FLOAT, 0xFFFE, 32, 32, 8, 352800, KX_CONTAINER_S32, true},
        {0x890020, KX_SUBFORMAT_NONE, 1, 32, 24, 8, 352800, 0x890020, true},
        {20, KX_SUBFORMAT_NONE, 1, 24, 20, 6, 264600, 24 | KX_CONTAINER_4_BITS_UNUSED, true},
        {1, KX_SUBFORMAT_NONE, 1, 1, 1, 0, 11025, 1, true},
        {64, KX_SUBFORMAT_PCM, 0xFFFE, 64, 64, 16, 705600, 64, true},
        {16, KX_SUBFORMAT_SPDIF, 0xFFFE, 16, 16, 4, 176400, 16, true},
    };
    for (const Case& test : CASES)
    {
        SCOPED_TRACE(test.nContainer);
        const KxAudioFormat format = MakeFormat(test.nContainer, 44100, 2, 0, test.guid);
        EXPECT_EQ(format.m_nFormatTag, test.nTag);
        EXPECT_EQ(format.m_nBitsPerSample, test.nBits);
        EXPECT_EQ(format.m_nValidBits, test.nValid);
        EXPECT_EQ(format.m_nBlockAlign, test.nBlockAlign);
        EXPECT_EQ(format.m_nAverageBytesPerSecond, test.nBytesPerSecond);
        // The flag 4 stands for integer samples, and 16 follows bit 0x800000 of the container
        // word; 0x890020 has both and gives 20.
        EXPECT_EQ(format.m_nFlags, (test.bInteger ? 4u : 0u) | (test.nContainer & 0x800000 ? 16u : 0u));
        EXPECT_EQ(format.GetContainerFormat(), test.nWordAgain);
    }
}

TEST(AudioFormat, PlacesChannelsByCountAndMask)
{
    using Codes = std::vector<uint32_t>;
    EXPECT_EQ(GetCodes(MakeFormat(16, 48000, 3)), (Codes{2, 3, 5}));
    EXPECT_EQ(GetCodes(MakeFormat(16, 48000, 3, 0x7)), (Codes{2, 3, 4}));
    EXPECT_EQ(GetCodes(MakeFormat(16, 48000, 4, 0x7)), (Codes{2, 3, 6, 7})) << "a mask of another count is dropped";
    // The mask has seven bits for seven channels, and the codes follow them from the lowest up:
    // bit 8 gives 10, which therefore stands before the 6 and 7 of bits 9 and 10.
    EXPECT_EQ(GetCodes(MakeFormat(16, 48000, 7, 0x70F)), (Codes{2, 3, 4, 5, 10, 6, 7}));
    EXPECT_EQ(GetCodes(MakeFormat(16, 48000, 10)), (Codes{2, 3, 4, 5, 8, 9, 6, 7, 13, 14}));
    // Channels beyond the 64th get no position.
    EXPECT_EQ(GetCodes(MakeFormat(16, 48000, 200)).size(), 64u);

    KxAudioFormat format = MakeFormat(16, 48000, 6, 0x3F);
    EXPECT_EQ(format.m_aPositions[3].m_fLowFrequency, 10);
    const KxAudioFormat before = format;
    // Changes the container only: although the mask passed is 0, the mask and the positions from
    // before must survive.
    format.Set(KX_CONTAINER_S32, 48000, 6, 0, false, KX_SUBFORMAT_NONE, false);
    EXPECT_EQ(format.m_nChannelMask, 0x3Fu);
    EXPECT_EQ(memcmp(format.m_aPositions, before.m_aPositions, sizeof before.m_aPositions), 0);
}

// The marker, then the first and the second DSD byte, as a device of that container sees them.
static uint32_t ReadDoPSample(const uint8_t* pSample, uint32_t nContainer)
{
    uint32_t nValue = 0;
    if (nContainer == 24)
    {
        memcpy(&nValue, pSample, 3);
        return nValue;
    }
    if (nContainer == KX_CONTAINER_FLOAT || nContainer == KX_CONTAINER_DOUBLE)
    {
        float fValue = 0;
        double value = 0;
        memcpy(&fValue, pSample, 4);
        if (nContainer == KX_CONTAINER_DOUBLE)
            memcpy(&value, pSample, 8);
        // Full scale is 2 to the power of 23. A marker of 0xFA makes the sample negative, and the
        // mask turns it back into 24 bits: -366231 becomes 0xFA6969.
        return int32_t((nContainer == KX_CONTAINER_FLOAT ? fValue : value) * 8388608.0) & 0xFFFFFF;
    }
    memcpy(&nValue, pSample, 4);
    // The low container has the sample in its lower three bytes, the other one in its upper three.
    return nContainer == KX_CONTAINER_S24_LOW ? nValue & 0xFFFFFF : nValue >> 8;
}

TEST(DoP, MarkersRunOnThroughBuffersOfAnySize)
{
    for (const uint32_t nContainer :
         {KX_CONTAINER_S24_PACKED, KX_CONTAINER_S32, KX_CONTAINER_S24_LOW, KX_CONTAINER_FLOAT, KX_CONTAINER_DOUBLE})
        for (const GUID& guid : {KX_SUBFORMAT_DOP, KX_SUBFORMAT_DOP_FIXED_MARKER})
        {
            SCOPED_TRACE(nContainer);
            KxAudioFormat format = MakeFormat(nContainer, 176400, 2, 0, guid);
            KxDoPConverter converter;
            ASSERT_TRUE(converter.Detect(format));
            converter.PrepareFormat(format);
            EXPECT_TRUE(format.IsExtensible(KX_SUBFORMAT_DOP));
            EXPECT_EQ(format.GetContainerFormat(), nContainer);

            const int nFrames = 24;
            std::vector<uint8_t> buffer(size_t(format.FramesToBytes(nFrames)), 0);
            uint64_t nIdleCounter = 1;   // starts with the wrong marker, which the converter replaces
            void* pEnd = FillDoPIdle(buffer.data(), nFrames, 2, 0, &nIdleCounter, nContainer);
            EXPECT_EQ(pEnd, buffer.data() + buffer.size());
            EXPECT_EQ(nIdleCounter, 25u);
            // The pieces have 1, 2, 3 and more frames and start at 0, 1, 3, 6, 10, 15 and 21; the
            // last is cut from 7 to 3. Some start at odd frames, so a converter that began anew
            // with each call would stamp the wrong marker.
            for (int nStart = 0, nPiece = 1; nStart < nFrames; nStart += nPiece++)
                converter.ApplyMarkers(buffer.data() + format.FramesToBytes(nStart),
                                       format.FramesToBytes(std::min(nPiece, nFrames - nStart)), format);

            for (int i = 0; i < nFrames * 2; i++)
            {
                // i / 2 is the frame, so both channels of a frame share a marker: 0x05 in even
                // frames and 0xFA in odd ones, unless the marker is fixed.
                const uint32_t nMarker = guid == KX_SUBFORMAT_DOP_FIXED_MARKER ? 0xAA : i / 2 % 2 == 0 ? 0x05 : 0xFA;
                ASSERT_EQ(ReadDoPSample(&buffer[size_t(i * format.m_nBlockAlign / 2)], nContainer),
                          nMarker << 16 | 0x6969u);
            }
        }
}

TEST(DoP, StampsWhatTheReaderDelivers)
{
    // The reader's samples carry the DSD bytes in the low 16 of 24 bits.
    float fSamples[] = {0x1234 / 8388608.0f, 0x1234 / 8388608.0f};
    StampDoPMarkers(fSamples, 2, KX_CONTAINER_FLOAT, 1, 0, 0);
    // The 24 bits 0x051234 at the top of 32 give the same number as 0x051234 / 8388608. A float
    // holds 24 bits exactly, so the comparison needs no tolerance. The second frame has the other
    // marker and is negative.
    EXPECT_EQ(fSamples[0], float(0x05123400) / 2147483648.0f);
    EXPECT_EQ(fSamples[1], float(int32_t(0xFA123400)) / 2147483648.0f);

    uint8_t narrow[4] = {1, 2, 3, 4};
    uint64_t nCounter = 7;
    // A 16-bit sample has no room for a marker and two DSD bytes. Both functions must leave the
    // buffer alone, and the returned start and the unchanged counter tell that nothing was filled.
    EXPECT_EQ(FillDoPIdle(narrow, 1, 2, 0, &nCounter, KX_CONTAINER_S16), narrow);
    StampDoPMarkers(narrow, 1, KX_CONTAINER_S16, 2, 0, 0);
    EXPECT_EQ(memcmp(narrow, "\1\2\3\4", 4), 0);
    EXPECT_EQ(nCounter, 7u);
}
