/*
 * Feeds CDstDecoder uncoded frames that carry their own number, so lost or swapped frames show in
 * the output. Submit hands a frame over, Collect appends what is finished to the buffer, and with
 * true it waits for the rest. Damaged frames are mixed in and must keep their place.
 */
#include "output/dsd/CDstDecoder.h"

#include <gtest/gtest.h>

#include <cstring>

namespace
{

constexpr int FRAME_SIZE = 4704;   // one channel at 2822400 Hz

// An uncoded frame that holds its number; every tenth is damaged.
void FillFrame(KxBuffer& frame, int nNumber)
{
    frame.Empty();
    uint8_t* pData = frame.Extend(FRAME_SIZE + 1, true);
    memcpy(pData + 1, &nNumber, sizeof(nNumber));
    // A first byte of 0 marks an uncoded frame, and 2 makes it invalid.
    pData[0] = nNumber % 10 == 9 ? 2 : 0;
}

void ExpectFrames(const KxBuffer& out, int nFirst)
{
    ASSERT_EQ(out.GetSize() % FRAME_SIZE, 0);
    for (int i = 0; i < int(out.GetSize() / FRAME_SIZE); i++)
    {
        int nNumber;
        memcpy(&nNumber, out.GetData() + i * FRAME_SIZE, sizeof(nNumber));
        // A damaged frame comes back as 0x55 bytes, in its turn.
        ASSERT_EQ(nNumber, (nFirst + i) % 10 == 9 ? 0x55555555 : nFirst + i);
    }
}

}   // namespace

TEST(DstDecoderThreads, GivesFramesBackInOrder)
{
    constexpr int FRAMES = 500;
    CDstDecoder decoder(1, 2822400);
    KxBuffer frame, out;
    for (int i = 0; i < FRAMES; i++)
    {
        FillFrame(frame, i);
        EXPECT_TRUE(decoder.Submit(frame));
        EXPECT_TRUE(decoder.Collect(out, false));
    }
    EXPECT_TRUE(decoder.Collect(out, true));
    EXPECT_EQ(out.GetSize(), FRAMES * FRAME_SIZE);
    ExpectFrames(out, 0);
    unsigned nWaiting, nDecoding;
    decoder.CountFrames(nWaiting, nDecoding);
    EXPECT_EQ(nWaiting + nDecoding, 0u);
}

TEST(DstDecoderThreads, CanGoWithFramesInFlight)
{
    for (int nRound = 0; nRound < 20; nRound++)
    {
        CDstDecoder decoder(1, 2822400);
        KxBuffer frame;
        // From no frame up to 57, none of them collected before the decoder is destroyed.
        for (int i = 0; i < nRound * 3; i++)
        {
            FillFrame(frame, i);
            decoder.Submit(frame);
        }
    }
}

TEST(DstDecoderThreads, GivesNothingForAStreamThatCannotBe)
{
    // Too many channels, a rate that is no multiple of 44100, and a multiple that is too high.
    for (auto [nChannels, nRate] : {std::pair{7u, 2822400u}, {1u, 3072000u}, {1u, 44100u * 257}})
    {
        CDstDecoder decoder(nChannels, nRate);
        KxBuffer frame, out;
        FillFrame(frame, 0);
        decoder.Submit(frame);
        decoder.Collect(out, true);
        EXPECT_TRUE(out.IsEmpty());
    }
}
