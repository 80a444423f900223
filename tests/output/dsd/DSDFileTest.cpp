/*
 * Plays recordings built in memory through CDSDFile and compares the output with what follows from
 * the sound bytes that went in. MakeDsd gives bytes interleaved by channel, MakeDsdiff or MakeDsf
 * packs them into a file, OpenBytes opens it with the permitted output modes, and ReadAll drains
 * it until Read returns 0. After that the tests seek or open again to get more sound. The low-pass
 * mode is static in CDSDFile, so the test that changes it sets the old one again at its end.
 */
#include "KxCoreLib/files/KxFilename.h"
#include "output/dsd/CDSDFile.h"
#include "tests/output/dsd/DsdFiles.h"
#include "tests/output/dsd/DstEncoder.h"
#include "tests/output/dsd/MemoryReader.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <fstream>
#include <iterator>

namespace
{

// One-bit samples a second for each channel, 64 * 44100. Eight samples make a byte, so this is
// 352800 bytes a second for a channel.
constexpr int DSD64 = 2822400;

// The true goes with a reader made by new; the test that keeps its reader on the stack passes
// false instead. The extension of pName matters, as the same bytes are refused under another one.
bool OpenBytes(CDSDFile& file, const Bytes& bytes, const wchar_t* pName, unsigned nMode, unsigned nHighestRate = 0,
               int* pMultiple = nullptr)
{
    return file.Open(new MemoryReader(bytes), true, nMode, nHighestRate, pName, pMultiple);
}

// Everything up to the end, in reads of so many frames.
template <class T>
std::vector<T> ReadAll(CDSDFile& file, uint32_t nFrames)
{
    // A frame is one output sample of each channel: 2 bytes for native stereo, 16 for stereo in
    // doubles. The piece for 4096 frames of the latter holds 8192 doubles.
    const size_t nFrameSize = file.GetOutputFormat().m_nBlockAlign;
    std::vector<T> result, piece(nFrames * nFrameSize / sizeof(T));
    // Read returns bytes, not frames, and may give less than asked for, so just that part of the
    // piece is kept. 0 ends the loop.
    while (const uint32_t nBytes = file.Read(piece.data(), nFrames))
        result.insert(result.end(), piece.begin(), piece.begin() + nBytes / sizeof(T));
    return result;
}

}   // namespace

TEST(DSDFile, PlaysNativeDSDBitForBit)
{
    for (int nChannels : {1, 2, 5, 6})
    {
        SCOPED_TRACE(nChannels);
        const Bytes sound = MakeDsd(nChannels, 10000);
        Bytes expected;
        for (size_t i = 0; i < sound.size(); i += size_t(nChannels))
        {
            Bytes frame(sound.begin() + int64_t(i), sound.begin() + int64_t(i) + nChannels);
            // 0x69 has four ones in eight bits, so it averages to zero. Index 3 puts it behind the
            // first three channels.
            if (nChannels == 5)   // plays as 5.1 with a silent low-frequency channel
                frame.insert(frame.begin() + 3, 0x69);
            expected = std::move(expected) + frame;
        }
        CDSDFile file;
        ASSERT_TRUE(OpenBytes(file, MakeDsdiff(nChannels, DSD64, "DSD ", sound), L"/a.dff", CDSDFile::NATIVE_DSD));
        EXPECT_TRUE(file.GetOutputFormat().IsExtensible(KX_SUBFORMAT_DSD_MSB));
        EXPECT_EQ(file.GetOutputFormat().m_nRate, 352800u);
        // 777 does not divide 10000, so the last of the 13 reads is a short one of 676 frames.
        EXPECT_EQ(ReadAll<uint8_t>(file, 777), expected);

        // With 1 the file holds the earliest bit lowest, with 8 highest. The bytes should come out
        // as they are stored, and the format has to say which order that is.
        for (int nBits : {1, 8})
        {
            // 10000 bytes of a channel take three blocks of 4096. The 2288 bytes of fill behind
            // them must not be played.
            const Bytes dsf = MakeDsf(nChannels, DSD64, sound, {4096, nBits, -1, {}});
            ASSERT_TRUE(OpenBytes(file, dsf, L"/a.dsf", CDSDFile::NATIVE_DSD));
            EXPECT_TRUE(file.GetOutputFormat().IsExtensible(nBits == 1 ? KX_SUBFORMAT_DSD_LSB : KX_SUBFORMAT_DSD_MSB));
            Bytes played = ReadAll<uint8_t>(file, 5000);
            if (nBits == 1)
                played = ReverseBits(std::move(played));
            // ReverseBits has also turned the inserted 0x69 into 0x96, so that is put back before
            // comparing.
            if (nChannels == 5)   // silence is not reversed
                for (size_t i = 3; i < played.size(); i += 6)
                    played[i] = 0x69;
            EXPECT_EQ(played, expected);
        }
    }
}

TEST(DSDFile, PlaysDoP)
{
    const Bytes sound = MakeDsd(2, 9001);   // the odd last byte has no partner
    std::vector<double> expected;
    // A frame takes two bytes of each channel, four in stereo. 18002 bytes make 4500 frames, and
    // the last two bytes are dropped.
    for (size_t i = 0; i + 4 <= sound.size(); i += 4)
    {
        // The earlier byte goes above the later one, and both fill the low 16 bits of a 24-bit
        // sample: 0x69 twice is 26985 / 8388608. The marker is not part of the value.
        for (size_t c = 0; c < 2; c++)
            expected.push_back((sound[i + c] * 256 + sound[i + 2 + c]) / 8388608.0);
    }
    CDSDFile file;
    ASSERT_TRUE(OpenBytes(file, MakeDsdiff(2, DSD64, "DSD ", sound), L"/a.dff", CDSDFile::DOP));
    EXPECT_TRUE(file.GetOutputFormat().IsExtensible(KX_SUBFORMAT_DOP));
    // Two bytes of a channel go into a sample: 2822400 / 16.
    EXPECT_EQ(file.GetOutputFormat().m_nRate, 176400u);
    EXPECT_EQ(ReadAll<double>(file, 333), expected);
    ASSERT_TRUE(OpenBytes(file, MakeDsf(2, DSD64, sound), L"/a.dsf", CDSDFile::DOP_FIXED_MARKER));
    EXPECT_TRUE(file.GetOutputFormat().IsExtensible(KX_SUBFORMAT_DOP_FIXED_MARKER));
    // The same values are expected although this file stores its bits the other way round. 2048
    // frames take 4096 bytes of a channel, exactly one block.
    EXPECT_EQ(ReadAll<double>(file, 2048), expected);
}

TEST(DSDFile, ChoosesWhatTheDeviceCanPlay)
{
    struct Case
    {
        int nRate;
        // The highest rate is a DSD rate. 0 sets no limit, as the second case shows.
        unsigned nMode, nHighestRate;
        GUID guid;
        unsigned nOutputRate;
        // Stays 0 unless the limit is what rules DSD out. Then it tells the limit in units of
        // DSD64: 1 for DSD64, 2 for twice that.
        int nMultiple;
    };
    // Native DSD counts bytes, so its rate is an eighth of the DSD rate; DoP needs a sixteenth,
    // and conversion to PCM gives an eighth. Thus 4 * DSD64 is 705600 as DoP but 1411200 as PCM.
    // 3072000 is 64 * 48000: it gets no DoP, and a limit of 3000000 yields no multiple.
    const Case CASES[] = {
        {DSD64, 0, 0, KX_SUBFORMAT_NONE, 352800, 0},
        {2 * DSD64, CDSDFile::NATIVE_DSD | CDSDFile::DOP, 0, KX_SUBFORMAT_DSD_MSB, 705600, 0},
        {2 * DSD64, CDSDFile::NATIVE_DSD, DSD64, KX_SUBFORMAT_NONE, 705600, 1},
        {4 * DSD64, CDSDFile::DOP, 2 * DSD64, KX_SUBFORMAT_NONE, 1411200, 2},
        {4 * DSD64, CDSDFile::DOP, 4 * DSD64, KX_SUBFORMAT_DOP, 705600, 0},
        {3072000, CDSDFile::DOP, 0, KX_SUBFORMAT_NONE, 384000, 0},
        {3072000, CDSDFile::NATIVE_DSD, 3000000, KX_SUBFORMAT_NONE, 384000, 0},
    };
    for (const Case& test : CASES)
    {
        SCOPED_TRACE(test.nOutputRate);
        CDSDFile file;
        int nMultiple = 0;
        const Bytes bytes = MakeDsdiff(2, test.nRate, "DSD ", Bytes(100));
        ASSERT_TRUE(OpenBytes(file, bytes, L"/a.dff", test.nMode, test.nHighestRate, &nMultiple));
        const KxAudioFormat& format = file.GetOutputFormat();
        EXPECT_EQ(format.m_nRate, test.nOutputRate);
        EXPECT_EQ(nMultiple, test.nMultiple);
        // Without a DSD format the output is PCM in 64-bit floats, which is why ReadAll<double>
        // fits it.
        if (test.guid == KX_SUBFORMAT_NONE)
            EXPECT_TRUE(format.m_nFormatTag == KX_FORMAT_FLOAT && format.m_nBitsPerSample == 64);
        else
            EXPECT_TRUE(format.IsExtensible(test.guid));
    }
}

// ffmpeg converts with the same filter in single precision.
TEST(DSDFile, PCMAgreesWithAnIndependentConverter)
{
    if (system("ffmpeg -version >/dev/null 2>&1") != 0)
        GTEST_SKIP() << "ffmpeg is not installed";
    // Kept because the mode outlives the file objects and would change what later tests in this
    // process hear.
    const int nOldMode = CDSDFile::GetLowPassMode();
    CDSDFile::SetLowPassMode(5);
    // Method 2 with Rice parameter 3: the first three coefficients are written plainly, the other
    // two as differences from a prediction.
    const DstTable filter{{-90, -40, -20, -10, -5}, 2, 3};
    // Two channels at 64 * 44100 Hz with one segment and one filter for both. The empty second
    // plan makes the probability tables share the filters' plan. The first channel starts with
    // even odds, the second does not, so both ways are decoded.
    const DstFrameSource dst{2, 64, {{{{}, {0}}}, true}, {}, {filter}, {{{100, 50, 20, 5}, 0, 3}}, {true, false}};
    std::vector<Bytes> frames;
    // Four frames of 1/75 s: 4704 bytes for each channel, 9408 for both.
    const Bytes sound = MakeDsd(2, 4 * 4704);
    for (auto p = sound.begin(); p != sound.end(); p += 9408)
        frames.push_back(EncodeDstFrame(dst, Bytes(p, p + 9408)));

    struct Case
    {
        std::wstring name;
        Bytes bytes;
    };
    const Case CASES[] = {
        {L"plain.dff", MakeDsdiff(2, DSD64, "DSD ", sound)},
        {L"low.dsf", MakeDsf(2, DSD64, sound)},
        {L"high.dsf", MakeDsf(2, DSD64, sound, {4096, 8, -1, {}})},
        {L"coded.dff", MakeDsdiff(2, DSD64, "DST ", MakeDstSound(frames))},
    };
    // mkdtemp writes the final name over the X's, so this has to be a writable array.
    char folder[] = "/tmp/dsd-XXXXXX";
    ASSERT_NE(mkdtemp(folder), nullptr);
    // One run converts all files. The inputs stand before the outputs, and the map option ties
    // output i to input i.
    std::string inputs, outputs;
    for (size_t i = 0; i < std::size(CASES); i++)
    {
        const std::string name = folder + ("/" + std::string(CASES[i].name.begin(), CASES[i].name.end()));
        // The temporary stream is closed at the end of the statement, so the file is complete
        // before ffmpeg reads it.
        std::ofstream(name, std::ios::binary)
            .write(reinterpret_cast<const char*>(CASES[i].bytes.data()), int64_t(CASES[i].bytes.size()));
        inputs += " -i " + name;
        outputs += " -map " + std::to_string(i) + " -f f64le " + name + ".raw";
    }
    ASSERT_EQ(system(("ffmpeg -v error" + inputs + outputs).c_str()), 0);

    for (const Case& test : CASES)
    {
        SCOPED_TRACE(testing::PrintToString(test.name));
        std::ifstream raw(folder + ("/" + std::string(test.name.begin(), test.name.end())) + ".raw", std::ios::binary);
        const std::string bytes{std::istreambuf_iterator<char>(raw), {}};
        std::vector<double> expected(bytes.size() / sizeof(double));
        memcpy(expected.data(), bytes.data(), bytes.size());

        CDSDFile file;
        ASSERT_TRUE(OpenBytes(file, test.bytes, (L"/" + test.name).c_str(), 0));
        const std::vector<double> samples = ReadAll<double>(file, 4096);
        // Eight DSD samples become one PCM sample, so there are as many doubles as there were
        // sound bytes.
        ASSERT_EQ(samples.size(), sound.size());
        // The other converter may give more, for instance for the fill of a DSF file: 18816 bytes
        // of a channel take five blocks, which is 20480.
        ASSERT_GE(expected.size(), samples.size());
        // The first 16 frames of two channels are left out of the comparison.
        for (size_t i = 2 * 16; i < samples.size(); i++)
            ASSERT_NEAR(samples[i], expected[i], 1e-6) << "sample " << i;
        file.Seek(0);
        file.SetRaisedBy6dB(true);
        // The factor is 10 to the power of 6/20. EXPECT_EQ allows no rounding difference, so the
        // gain has to amount to one multiplication of the finished double.
        EXPECT_EQ(ReadAll<double>(file, 4096)[5000], samples[5000] * 1.9952623149688795);
    }
    system(("rm -r " + std::string(folder)).c_str());
    CDSDFile::SetLowPassMode(nOldMode);
}

TEST(DSDFile, SeeksToWholeGroups)
{
    const Bytes sound = MakeDsd(2, 100000);
    std::vector<Bytes> frames;
    // The frames overlap in the sound but differ from one another, so a seek to the wrong one
    // shows. The leading 0 marks a frame as uncoded, and the even step of 1000 keeps the channels
    // in place.
    for (int i = 0; i < 160; i++)   // above a second
        frames.push_back(Bytes(1) + Bytes(sound.begin() + i * 1000, sound.begin() + i * 1000 + 9408));
    struct Case
    {
        const wchar_t* pName;
        Bytes bytes;
        int64_t nGroup;   // bytes that are read together
    };
    for (const Case& test :
         {Case{L"/a.dff", MakeDsdiff(2, DSD64, "DSD ", sound), 2}, Case{L"/a.dsf", MakeDsf(2, DSD64, sound), 8192},
          Case{L"/a.dff", MakeDsdiff(2, DSD64, "DST ", MakeDstSound(frames)), 9408}})
    {
        CDSDFile file;
        ASSERT_TRUE(OpenBytes(file, test.bytes, test.pName, CDSDFile::NATIVE_DSD));
        const Bytes whole = ReadAll<uint8_t>(file, 4096);
        // Besides plain times there are a negative one, one far beyond the end and one that is no
        // number. 1001 ms lies just behind frame 75 of the coded file.
        for (double milliseconds : {0.0, -1000.0, 100.0, 13.4, 1e30, double(NAN), 200.0, 1700.0, 1001.0})
        {
            SCOPED_TRACE(milliseconds);
            EXPECT_TRUE(file.Seek(milliseconds));
            // Stereo plays 705.6 bytes a millisecond. For 13.4 ms that is byte 9455, which goes
            // down to 9454, 8192 or 9408 depending on the group. NaN fails the comparison and so
            // becomes 0.
            const double wanted = milliseconds > 0 ? milliseconds * 705.6 + 0.5 : 0;
            // Compared as doubles first, since 1e30 does not fit into an int64_t. A time behind
            // the end leads to the end, where nothing is left to read.
            const int64_t nStart =
                wanted < double(whole.size()) ? int64_t(wanted) / test.nGroup * test.nGroup : int64_t(whole.size());
            EXPECT_EQ(ReadAll<uint8_t>(file, 4096), Bytes(whole.begin() + nStart, whole.end()));
        }
    }
}

TEST(DSDFile, TheSampleCountEndsADSFFile)
{
    const Bytes sound = MakeDsd(2, 10000);
    CDSDFile file;
    // Samples end inside the second of three blocks; then a count that takes the fill for sound; then none.
    for (auto [nSamples, nBytes] : {std::pair{8 * 5000 - 3, 5000}, {3 * 8 * 4096, 10000}, {0, 10000}, {1 << 30, 10000}})
    {
        // 39997 samples end inside byte 5000, which still plays whole. The second count covers
        // 12288 bytes, yet 10000 are expected, so it must not turn the zeros behind the sound into
        // output.
        const Bytes bytes = MakeDsf(2, DSD64, sound, {4096, 1, nSamples, {}});
        ASSERT_TRUE(OpenBytes(file, bytes, L"/a.dsf", CDSDFile::NATIVE_DSD));
        EXPECT_EQ(ReadAll<uint8_t>(file, 4096).size(), size_t(2 * nBytes));
    }
    std::vector<double> samples(2 * 4096);
    EXPECT_EQ(file.Seek(0), true);
    // A DSF file is read in whole blocks. A caller has to ask for at least 4096 frames here, or
    // gets 0 as at the end.
    EXPECT_EQ(file.Read(samples.data(), 4095), 0u) << "less than a block";
}

TEST(DSDFile, ConvertsTheSameBytesAgain)
{
    CDSDFile file;
    ASSERT_TRUE(OpenBytes(file, MakeDsdiff(2, DSD64, "DSD ", MakeDsd(2, 1000)), L"/a.dff", CDSDFile::NATIVE_DSD));
    Bytes first(200), again(200);
    EXPECT_EQ(file.Read(first.data(), 100), 200u);
    // With true the last read is given once more instead of the bytes that follow it.
    EXPECT_EQ(file.Read(again.data(), 100, true), 200u);
    EXPECT_EQ(again, first);
    EXPECT_EQ(file.Read(again.data(), 10, true), 20u) << "never more than asked for";
}

TEST(DSDFile, KeepsTheTagOfADSFFile)
{
    const Bytes sound = MakeDsd(2, 5000);
    const Bytes tag = ToBytes("ID3 and more");
    auto read = [](CDSDFile& file)
    {
        KxBuffer out;
        // A file without a tag gives empty Bytes, so it can be compared like the others.
        return file.ReadID3Tag(out) ? Bytes(out.GetData(), out.GetData() + out.GetSize()) : Bytes();
    };
    KxBuffer longer, none;
    longer.Set("ID3 that is longer than before", 30);

    // Declared before the file, so it outlives it. m_data shows directly what was written.
    MemoryReader reader(MakeDsf(2, DSD64, sound, {4096, 1, -1, tag}));
    const Bytes plain = MakeDsf(2, DSD64, sound);
    CDSDFile file;
    ASSERT_TRUE(file.Open(&reader, false, CDSDFile::NATIVE_DSD, 0, L"/a.dsf", nullptr));
    EXPECT_EQ(read(file), tag);
    EXPECT_TRUE(file.WriteID3Tag(longer));
    // Equal to a file built with this tag from the start, so the total size and the tag's offset
    // in the header have to follow as well.
    EXPECT_EQ(reader.m_data, MakeDsf(2, DSD64, sound, {4096, 1, -1, ToBytes("ID3 that is longer than before")}));
    // An empty buffer removes the tag: the file shrinks and its offset goes back to 0.
    EXPECT_TRUE(file.WriteID3Tag(none));
    EXPECT_EQ(reader.m_data, plain);
    EXPECT_EQ(read(file), Bytes());
    EXPECT_TRUE(file.WriteID3Tag(longer));
    EXPECT_EQ(read(file).size(), 30u);
    EXPECT_EQ(ReadAll<uint8_t>(file, 4096).size(), sound.size()) << "goes on playing where it was";

    // An offset that leads into the sound, or to something that is no tag, cuts nothing.
    for (uint64_t nOffset : {uint64_t(100), uint64_t(plain.size())})
    {
        Bytes bytes = plain + ToBytes("RIFF");
        const Bytes offset = LittleEndian(nOffset, 8);
        // The tag's offset stands at byte 20, after the id (4 bytes), the header's size (8) and
        // the file's size (8).
        std::copy(offset.begin(), offset.end(), bytes.begin() + 20);
        // Byte 100 lies in the sound, which begins at 92. The letters alone must not make it a
        // tag.
        std::copy_n("ID3", 3, bytes.begin() + 100);
        reader.m_data = bytes;
        ASSERT_TRUE(file.Open(&reader, false, CDSDFile::NATIVE_DSD, 0, L"/a.dsf", nullptr));
        EXPECT_FALSE(file.WriteID3Tag(longer));
        EXPECT_EQ(reader.m_data, bytes);
    }
}

TEST(DSDFile, FindsTheSoundBehindOddChunks)
{
    const Bytes sound = MakeDsd(1, 1000);
    const Bytes file = MakeDsdiff(1, DSD64, "DSD ", sound);
    const Bytes odd = MakeChunk("COMT", ToBytes("odd"));
    for (size_t nPad : {0u, 1u})   // with the pad byte and, as some write it, without
    {
        // The new chunk goes behind the first 16 bytes: the outer id, its size and the form type.
        // The outer size is left as it was, so it falls short by the chunk's 16 or 15 bytes.
        const Bytes bytes = Bytes(file.begin(), file.begin() + 16) + Bytes(odd.begin(), odd.end() - int64_t(nPad)) +
                            Bytes(file.begin() + 16, file.end());
        CDSDFile reader;
        ASSERT_TRUE(OpenBytes(reader, bytes, L"/a.dff", CDSDFile::NATIVE_DSD));
        EXPECT_EQ(ReadAll<uint8_t>(reader, 100), sound);
    }
}

TEST(DSDFile, RefusesDamagedFilesQuickly)
{
    const Bytes sound = MakeDsd(2, 500);
    const Bytes dff = MakeDsdiff(2, DSD64, "DSD ", sound);
    // The zeros make these uncoded frames: a 0 and then 9408 bytes of sound.
    const Bytes dst = MakeDsdiff(2, DSD64, "DST ", MakeDstSound({Bytes(9409), Bytes(9409)}));
    const Bytes dsf = MakeDsf(2, DSD64, sound, {64, 1, -1, ToBytes("ID3")});
    std::vector<double> samples(2 * 4096);
    CDSDFile file;
    for (const auto& [bytes, pName] : {std::pair{dff, L"/a.dff"}, {dst, L"/a.dff"}, {dsf, L"/a.dsf"}})
    {
        // Cuts byte by byte through the headers at the front, then in long steps through the
        // sound.
        for (size_t nCut = 0; nCut < bytes.size(); nCut += nCut < 250 ? 1 : 1997)
        {
            // What opens can be read, sought and closed.
            if (!OpenBytes(file, Bytes(bytes.begin(), bytes.begin() + int64_t(nCut)), pName, 0))
                continue;
            // A DSF file has 28 + 52 + 12 = 92 bytes before its sound, so nothing shorter may
            // open.
            EXPECT_GT(nCut, 92u);
            file.Read(samples.data(), 4096);
            file.Seek(1);
        }
        // Every 64-bit size becomes larger than any file, and negative.
        for (uint8_t nTop : {uint8_t(0x7F), uint8_t(0x80)})
        {
            for (size_t i = 4; i + 8 < std::min<size_t>(bytes.size(), 250); i++)
            {
                Bytes damaged = bytes;
                std::fill_n(damaged.begin() + int64_t(i), 8, uint8_t(0xFF));
                // Both ends get the same byte, so the number is huge or negative in either byte
                // order, as DSDIFF stores the highest byte first and DSF last.
                damaged[i] = damaged[i + 7] = nTop;
                // The result does not matter here, since some of these bytes are no size at all.
                // The call just has to come back.
                OpenBytes(file, damaged, pName, CDSDFile::NATIVE_DSD);
            }
        }
    }
    EXPECT_FALSE(OpenBytes(file, MakeDsdiff(0, DSD64, "DSD ", sound), L"/a.dff", 0));
    EXPECT_FALSE(OpenBytes(file, MakeDsdiff(65, DSD64, "DSD ", sound), L"/a.dff", 0));
    EXPECT_FALSE(OpenBytes(file, MakeDsdiff(2, 0, "DSD ", sound), L"/a.dff", 0));
    EXPECT_FALSE(OpenBytes(file, MakeDsdiff(2, DSD64, "XYZ ", sound), L"/a.dff", 0));
    EXPECT_FALSE(OpenBytes(file, dff, L"/a.dsf", 0));
    EXPECT_FALSE(OpenBytes(file, dff, L"/a.wav", 0));
    // A refused file leaves the object closed, and reading it gives nothing.
    EXPECT_EQ(file.Read(samples.data(), 100), 0u);

    // A million empty chunks before the real ones. The file has to be given up rather than
    // searched to its end.
    Bytes many(dff.begin(), dff.begin() + 16);
    for (int i = 0; i < 1000000; i++)
        many.insert(many.end(), {'J', 'U', 'N', 'K', 0, 0, 0, 0, 0, 0, 0, 0});
    many.insert(many.end(), dff.begin() + 16, dff.end());
    EXPECT_FALSE(OpenBytes(file, many, L"/a.dff", 0));
}

TEST(DSDFile, ADamagedFrameKeepsTheTime)
{
    Bytes damaged(9409, 0x11);
    damaged[0] = 2;
    const Bytes sound = MakeDstSound({Bytes(9409, 0x22), damaged, Bytes(9409, 0x33)});
    Bytes bytes = MakeDsdiff(2, DSD64, "DST ", sound);
    CDSDFile file;
    // Puts the 0 in place of the first byte of the 0x22 and 0x33 frames, then jumps over the rest
    // of that frame. The damaged one is passed by, as it holds neither value.
    for (size_t i = 0; i + 9409 < bytes.size(); i++)   // uncoded frames begin with 0
    {
        if (bytes[i] != 0x22 && bytes[i] != 0x33)
            continue;
        bytes[i] = 0;
        i += 9408;
    }
    ASSERT_TRUE(OpenBytes(file, bytes, L"/a.dff", CDSDFile::NATIVE_DSD));
    // Three frames of 1/75 s. The damaged one counts like the others.
    EXPECT_NEAR(file.GetDurationMs(), 40, 1e-9);
    EXPECT_EQ(file.GetSampleFrames(), 3 * 37632);
    // 0x55 alternates ones and zeros, which is silence, and takes exactly the time of the lost
    // frame.
    EXPECT_EQ(ReadAll<uint8_t>(file, 1000), Bytes(9408, 0x22) + Bytes(9408, 0x55) + Bytes(9408, 0x33));
}
