/*
 * Checks the DST frame decoder from several sides: frames written by the plain encoder must decode
 * to the samples they came from, files of another encoder must give known digests, uncoded frames
 * must pass through, and spoiled frames must yield the right error text and a filled output. The
 * Make functions supply samples and tables, and Decode runs one frame through a decoder state of
 * its own, so nothing carries over between frames. Frame sizes follow from channels * (nFs44 * 588
 * / 8): stereo at 64 has 2 * 4704 = 9408 bytes.
 */
#include "output/dsd/DstFrame.h"
#include "tests/output/dsd/DstEncoder.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <openssl/sha.h>

#include <fstream>
#include <iterator>
#include <random>

namespace
{

using Bytes = std::vector<uint8_t>;

// A sigma-delta modulated tone on each channel: predictable enough that the coder works both ways from its prediction.
Bytes MakeSamples(int nChannels, int nFs44, unsigned nSeed)
{
    const int nChannelBytes = nFs44 * 588 / 8;
    // The standard lays down the output of mt19937 but not that of its distributions, so a fixed
    // seed and a plain modulo give the same random part with every library.
    std::mt19937 random(nSeed);
    Bytes samples(size_t(nChannels * nChannelBytes));
    for (int c = 0; c < nChannels; c++)
    {
        double error = 0;
        for (int i = 0; i < 8 * nChannelBytes; i++)
        {
            // error is what the bits so far still owe to the tone. The dither between -0.25 and
            // +0.25 breaks up repeating patterns, and taking off the 1 or -1 just put out keeps
            // the sum near zero.
            error += 0.5 * std::sin(i * 0.001 * (c + 1)) + double(random() % 1000) / 2000 - 0.25;
            const bool bOne = error > 0;
            error -= bOne ? 1 : -1;
            // For two channels, bit 9 of channel 1 goes to byte 9 / 8 * 2 + 1 = 3, under the mask
            // 1 << 6. The bytes must start as zero, since bits are only ever set.
            samples[size_t(i / 8 * nChannels + c)] |= uint8_t(bOne << (7 - i % 8));
        }
    }
    return samples;
}

// Without pError the frame has to decode without an error; with it the caller gets the number and
// judges for itself. Of the source only the channel count and the rate are used here.
Bytes Decode(const DstFrameSource& source, const Bytes& frame, int* pError = nullptr)
{
    DstFrameState state;
    EXPECT_EQ(DSTDecoderInit(state, source.nChannels, source.nFs44), 0);
    Bytes output(size_t(source.nChannels * (source.nFs44 * 588 / 8)));
    const int nError = DSTDecodeFrame(state, frame.data(), output.data(), 0, int(frame.size()));
    if (pError)
        *pError = nError;
    else
        EXPECT_STREQ(DSTErrorText(nError), "");
    return output;
}

// The coefficients swing and die away: -201 for k = 0, then 129 for k = 3. Both signs and large as
// well as small values thus reach the coding method under test.
DstTable MakeFilter(int nOrder, int nMethod, int nRice)
{
    DstTable filter{{}, nMethod, nRice};
    for (int k = 0; k < nOrder; k++)
        filter.values.push_back(int(std::lround(-200 * std::cos(k * 0.9) * std::exp(-k / 9.0))) - 1);
    return filter;
}

// Integer division gives 128, 64, 43, 32 and so on, and the 1 added in front keeps long tables
// from falling to zero.
DstTable MakePtable(int nLength, int nMethod, int nRice)
{
    DstTable ptable{{}, nMethod, nRice};
    for (int k = 0; k < nLength; k++)
        ptable.values.push_back(1 + 127 / (k + 1));
    return ptable;
}

// One segment without a written length covers the whole frame, and filter 0 serves both channels.
// The empty second plan lets the probability tables follow the filters; only the second channel
// has its half-probability flag set.
DstFrameSource MakeStereo()
{
    return {2, 64, {{{{}, {0}}}, true}, {}, {MakeFilter(20, 1, 3)}, {MakePtable(16, 0, 2)}, {false, true}};
}

}   // namespace

TEST(DstFrame, DecodesWhatAnEncoderWrites)
{
    // Over a history of 128 zero bits, each counting as -1, the sum is 128 * 256 = 32768, one more
    // than a signed 16-bit number holds. The opposite sum, -32768, would still fit.
    const DstTable allLow{std::vector<int>(128, -256), -1, 0};
    struct Case
    {
        const char* pName;
        DstFrameSource source;
    };
    // Lengths are bytes of one channel, and the last segment takes the rest: with {1000}, {3, 4},
    // filter 3 covers 1000 bytes and filter 4 the other 3704. At the fourfold rate a channel has
    // 18816 bytes, so 3732 remain after 128 + 256 + 14700. With a resolution of 4 the written
    // lengths are multiples of 4.
    const Case CASES[] = {
        {"mono, plain values", {1, 64, {{{{}, {0}}}}, {}, {MakeFilter(1, -1, 0)}, {MakePtable(1, -1, 0)}, {false}}},
        {"one filter for all, half probability", MakeStereo()},
        {"six channels with filters and tables of their own",
         {6,
          64,
          {{{{}, {0}}, {{}, {1}}, {{}, {2}}, {{1000}, {3, 4}}, {{}, {0}}, {{}, {5}}}},
          {{{{4, 8, 100, 4, 4, 4, 4}, {0, 1, 2, 3, 0, 1, 2, 3}}}, true, 4},
          {MakeFilter(128, 0, 5), MakeFilter(127, 1, 4), MakeFilter(9, 2, 3), MakeFilter(8, 2, 0), MakeFilter(2, 2, 7),
           MakeFilter(64, -1, 0)},
          {MakePtable(64, 0, 0), MakePtable(63, 1, 1), MakePtable(30, 2, 2), MakePtable(2, 2, 3)},
          {true, false, true, true, false, false}}},
        {"four segments at the fourfold rate",
         {2,
          256,
          {{{{128, 256, 14700}, {0, 1, 2, 1}}, {{}, {3}}}, false, 4},
          {},
          {MakeFilter(16, 0, 2), MakeFilter(32, 1, 2), MakeFilter(48, 2, 2), MakeFilter(5, -1, 0)},
          {MakePtable(8, -1, 0), MakePtable(9, -1, 0), MakePtable(10, -1, 0), MakePtable(11, -1, 0)},
          {true, true}}},
        {"the one sum that does not fit 16 bits",
         {1, 64, {{{{}, {0}}}}, {}, {allLow}, {MakePtable(64, 2, 2)}, {false}}},
    };
    for (const Case& test : CASES)
    {
        SCOPED_TRACE(test.pName);
        Bytes samples = MakeSamples(test.source.nChannels, test.source.nFs44, 7);
        // Only the last case has this filter. The long run of zeros brings about the extreme sum,
        // while the 100 bytes left at both ends lead into it and out again.
        if (test.source.filters[0].values == allLow.values)
            std::fill(samples.begin() + 100, samples.end() - 100, uint8_t(0));
        EXPECT_EQ(Decode(test.source, EncodeDstFrame(test.source, samples)), samples);
    }
}

TEST(DstFrame, DecodesFilesOfAnotherEncoder)
{
    struct Case
    {
        const char* pFile;
        int nFs44;
        const char* pDigest;   // SHA-1 of all decoded bytes
    };
    for (const Case& test : {Case{"stereo-plain.dff", 64, "5f6b40b6eeafc7a11c4a499314a86edbb93ac4d2"},
                             Case{"stereo-dsd128.dff", 128, "791844ea081c42a6b55ea44be728f18bf0b353b4"}})
    {
        SCOPED_TRACE(test.pFile);
        std::ifstream file(std::string(KX_TEST_DATA "/dsd/") + test.pFile, std::ios::binary);
        const Bytes data{std::istreambuf_iterator<char>(file), {}};
        const DstFrameSource source{2, test.nFs44, {}, {}, {}, {}, {}};
        Bytes decoded;
        const std::string ID = "DSTF";
        auto p = std::search(data.begin(), data.end(), ID.begin(), ID.end());
        // A chunk is a 4-byte ID, an 8-byte size with the highest byte first, and the data. The
        // two lowest size bytes are enough for these frames. An odd size is followed by a pad
        // byte, so 4001 moves p on by 12 + 4001 + 1. The search runs once, so the frames have to
        // lie back to back up to the end. If it finds nothing, p is at the end and the digest of
        // no bytes fails the test.
        while (data.end() - p > 12)
        {
            const int nSize = p[10] << 8 | p[11];
            const Bytes frame = Decode(source, Bytes(p + 12, p + 12 + nSize));
            decoded.insert(decoded.end(), frame.begin(), frame.end());
            p += 12 + nSize + nSize % 2;
        }
        uint8_t digest[SHA_DIGEST_LENGTH];
        SHA1(decoded.data(), decoded.size(), digest);
        std::string hex;
        for (uint8_t nByte : digest)
            hex += "0123456789abcdef"[nByte >> 4], hex += "0123456789abcdef"[nByte & 15];
        EXPECT_EQ(hex, test.pDigest);
    }
}

TEST(DstFrame, TakesUncodedFrames)
{
    const DstFrameSource source = MakeStereo();
    const Bytes samples = MakeSamples(2, 64, 3);
    // A highest bit of 0 marks an uncoded frame, whose samples follow as they are after this one
    // byte. The bit below it may be set or not.
    for (uint8_t nFirst : {uint8_t(0), uint8_t(0x40)})
    {
        Bytes frame{nFirst};
        frame.insert(frame.end(), samples.begin(), samples.end());
        EXPECT_EQ(Decode(source, frame), samples);
    }
}

TEST(DstFrame, NamesTheFaultAndFillsTheFrame)
{
    const DstFrameSource source = MakeStereo();
    const Bytes good = EncodeDstFrame(source, MakeSamples(2, 64, 5));
    auto bits = [](std::initializer_list<std::pair<int, int>> fields)
    {
        BitWriter writer;
        for (auto [nValue, nBits] : fields)
            writer.Write(unsigned(nValue), nBits);
        Bytes frame = writer.GetBytes();
        // The zeros behind the fields keep a frame from failing for lack of data before the
        // decoder gets to the faulty field.
        frame.resize(500);
        return frame;
    };
    // One segment everywhere and one filter and table for all, up to the half-probability flags.
    constexpr std::pair<int, int> ONE_OF_ALL{0b1111'11'00, 8};
    Bytes longer = good;
    longer.resize(good.size() + 4);
    // The number is the error expected. 9408 zero bytes are one short of an uncoded frame, which
    // needs a leading byte and 9408 of samples. A filter segment of 127 bytes is too short, and
    // one of 4577 is refused as well, because it leaves 4704 - 4577 = 127 for the last. Case 14
    // sets the first bit behind the last table, and case 15 is a good frame with four zero bytes
    // too many.
    const std::pair<int, Bytes> CASES[] = {
        {1, {}},
        {1, Bytes(good.begin(), good.begin() + 5)},
        {1, Bytes(9408, 0)},
        {2, bits({{0b111, 3}, {0, 1}, {1, 13}, {128, 13}, {0, 1}, {128, 13}, {0, 1}, {128, 13}, {0, 1}})},
        {3, bits({{0b111, 3}, {0, 1}, {0, 13}})},
        {3, bits({{0b111, 3}, {0, 1}, {4577, 13}})},
        {4, bits({{0b111, 3}, {0, 1}, {1, 13}, {127, 13}})},
        {4, bits({{0b111, 3}, {0, 1}, {1, 13}, {4577, 13}})},
        {5, bits({{0b111, 3},
                  {0, 1},
                  {1, 13},
                  {128, 13},
                  {0, 1},
                  {128, 13},
                  {0, 1},
                  {128, 13},
                  {1, 1},
                  {1, 1},
                  {0, 1},
                  {1, 1},
                  {2, 2},
                  {3, 2},
                  {4, 3}})},
        {6, bits({{0b111, 3}, {0, 1}, {1, 13}, {128, 13}, {1, 1}, {1, 1}, {0, 1}, {1, 1}, {3, 2}})},
        {7, bits({{0b110, 3}, {1, 1}, {0, 1}, {1, 13}, {128, 13}, {1, 1}, {0b11, 2}})},
        {8, bits({{0b1011, 4}, {1, 1}, {0, 1}, {1, 13}, {128, 13}, {1, 1}, {0b11, 2}})},
        {9, bits({ONE_OF_ALL, {4, 7}, {1, 1}, {3, 2}})},
        {10, bits({ONE_OF_ALL, {4, 7}, {1, 1}, {0, 2}, {255, 9}, {0, 3}, {0b010, 3}})},
        {11, bits({ONE_OF_ALL, {0, 7}, {0, 1}, {9, 9}, {4, 6}, {1, 1}, {3, 2}})},
        {12, bits({ONE_OF_ALL, {0, 7}, {0, 1}, {9, 9}, {4, 6}, {1, 1}, {0, 2}, {127, 7}, {0, 3}, {0b010, 3}})},
        {13, bits({{0b00000010, 8}})},
        {14, bits({ONE_OF_ALL, {0, 7}, {0, 1}, {9, 9}, {0, 6}, {0, 1}, {9, 7}, {1, 1}})},
        {15, longer},
    };
    for (const auto& [nExpected, frame] : CASES)
    {
        int nError = 0;
        const Bytes output = Decode(source, frame, &nError);
        EXPECT_STREQ(DSTErrorText(nError), DSTErrorText(nExpected));
        // Whatever the fault, the whole frame is filled with 0x55, which has as many ones as zeros
        // and so plays as silence.
        EXPECT_EQ(output, Bytes(9408, 0x55)) << DSTErrorText(nExpected);
    }
    EXPECT_STREQ(DSTErrorText(16), "Unknown");
}

TEST(DstFrame, RefusesWhatItsTablesCannotHold)
{
    DstFrameState state;
    // Just outside the limits of 6 channels and rate 256, or below 1. The pair of negatives has a
    // positive product, so checking the product alone would let it through.
    for (auto [nChannels, nFs44] : {std::pair{0, 64}, {7, 64}, {2, 0}, {2, 257}, {-1, -1}})
        EXPECT_NE(DSTDecoderInit(state, nChannels, nFs44), 0);
    EXPECT_EQ(DSTDecoderInit(state, 6, 256), 0);
    EXPECT_EQ(DSTDecoderClose(state), 0);
}
