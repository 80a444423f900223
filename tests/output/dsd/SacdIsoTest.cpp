/*
 * Builds small SACD images in memory and checks that CSacdIso and, on top of it, CDSDFile find the
 * tracks and give back the sound that was put in. MakeDisc lays out the areas, a MemoryReader
 * serves the image, and the disc is opened, a track selected and then read piece by piece. Some
 * tests overwrite single numbers in the image to move the bounds of an area or a track.
 */
#include "KxCoreLib/files/KxFilename.h"
#include "output/dsd/CDSDFile.h"
#include "tests/output/dsd/DsdFiles.h"
#include "tests/output/dsd/DstEncoder.h"
#include "tests/output/dsd/MemoryReader.h"

#include <gtest/gtest.h>

namespace
{

constexpr int FRAME = 4704;   // bytes of one channel

// The sound has to be a whole number of frames, or the iterator would step over the end and never
// equal it.
std::vector<Bytes> CutFrames(const Bytes& sound, int nChannels)
{
    std::vector<Bytes> frames;
    for (auto p = sound.begin(); p != sound.end(); p += FRAME * nChannels)
        frames.emplace_back(p, p + FRAME * nChannels);
    return frames;
}

// Uncoded frames are as good as any here, and quick.
std::vector<Bytes> Compress(std::vector<Bytes> frames)
{
    // The zero byte in front marks a DST frame as uncoded, so the samples can follow as they are.
    for (Bytes& frame : frames)
        frame.insert(frame.begin(), uint8_t(0));
    return frames;
}

// A track must be selected before. Read goes on from where it stopped and returns false at the
// end, and a piece is added with the size it really has, which need not be nPiece.
Bytes ReadTrack(CSacdIso& disc, IKxReader* pReader, int64_t nPiece)
{
    Bytes result;
    KxBuffer piece;
    while (disc.Read(pReader, nPiece, piece))
        result.insert(result.end(), piece.GetData(), piece.GetData() + piece.GetSize());
    return result;
}

}   // namespace

TEST(SacdIso, GivesTheSameBytesFromBothKindsOfImage)
{
    const Bytes stereo = MakeDsd(2, 20 * FRAME);
    const Bytes surround = MakeDsd(6, 5 * FRAME);
    // Placed before and behind the long track, this one would show up in the result if a track
    // began too early or ended too late.
    const Bytes other = MakeDsd(2, 3 * FRAME);
    for (bool bCompressed : {false, true})
    {
        SCOPED_TRACE(bCompressed);
        auto frames = [bCompressed](const Bytes& sound, int nChannels)
        { return bCompressed ? Compress(CutFrames(sound, nChannels)) : CutFrames(sound, nChannels); };
        const std::vector<DiscArea> areas = {{2, {frames(other, 2), frames(stereo, 2), frames(other, 2)}, bCompressed},
                                             {6, {frames(surround, 6)}, bCompressed}};
        // Lives across both sector sizes: the plain image fills it, and the one with 16 more bytes
        // in each sector must seek to the same place.
        Bytes afterSeek;
        for (int nSectorSize : {2048, 2064})
        {
            SCOPED_TRACE(nSectorSize);
            MemoryReader reader(MakeDisc(nSectorSize, areas));
            CSacdIso disc;
            ASSERT_TRUE(disc.Open(&reader));
            EXPECT_EQ(disc.GetSectorSize(), nSectorSize);
            EXPECT_TRUE(disc.GetArtist() == L"An artist" && disc.GetTitle() == L"A disc \u00e9");
            // Tracks of all areas are counted in one row from 0: three of stereo and then the
            // surround one, number 3.
            ASSERT_EQ(disc.GetTracks().GetCount(), 4);
            EXPECT_TRUE(disc.GetTracks()[1].m_title == L"Track 2");
            EXPECT_NEAR(disc.GetTracks()[1].m_duration, 20 / 75.0, 1e-9);

            ASSERT_TRUE(disc.SelectTrack(&reader, 1));
            // 10007 fits neither sectors nor frames, so pieces end in the middle of both. The
            // 500000 used for the surround track is more than its 141120 bytes and asks for
            // everything at once.
            EXPECT_EQ(ReadTrack(disc, &reader, 10007), stereo);
            ASSERT_TRUE(disc.SelectTrack(&reader, 3));
            EXPECT_EQ(ReadTrack(disc, &reader, 500000), surround);
            EXPECT_FALSE(disc.SelectTrack(&reader, 4));

            ASSERT_TRUE(disc.SelectTrack(&reader, 1));
            EXPECT_TRUE(disc.Seek(&reader, 0));
            EXPECT_EQ(ReadTrack(disc, &reader, 4000), stereo) << "from the first sector on";
            // The position is in milliseconds. The track lasts 20 / 75 s = 266.7 ms, so 53 percent
            // is left after 125. A seek lands on a frame near the position, hence the tolerance of
            // one and a half stereo frames; what follows must still be the exact end of the track.
            EXPECT_TRUE(disc.Seek(&reader, 125));
            const Bytes rest = ReadTrack(disc, &reader, 4000);
            EXPECT_NEAR(double(rest.size()), double(stereo.size()) * 0.53, FRAME * 3);
            EXPECT_TRUE(std::equal(rest.rbegin(), rest.rend(), stereo.rbegin()));
            if (nSectorSize == 2048)
                afterSeek = rest;
            EXPECT_EQ(rest, afterSeek);
        }
    }
}

TEST(SacdIso, LeavesOutAFrameThatGoesOnBehindTheTrack)
{
    const Bytes sound = MakeDsd(2, 4 * FRAME);
    for (bool bCompressed : {false, true})
    {
        const std::vector<Bytes> frames = CutFrames(sound, 2);
        Bytes image = MakeDisc(2048, {{2, {bCompressed ? Compress(frames) : frames}, bCompressed}});
        // The area now ends at the number of the image's last sector, which no longer belongs to
        // it. The final frame reaches beyond that end and must be dropped whole: 2 * 4704 bytes
        // less, not just one sector less.
        const Bytes end = BigEndian(image.size() / 2048 - 1, 4);
        std::copy(end.begin(), end.end(), image.begin() + 520 * 2048 + 76);
        MemoryReader reader(image);
        CSacdIso disc;
        ASSERT_TRUE(disc.Open(&reader) && disc.SelectTrack(&reader, 0));
        EXPECT_EQ(ReadTrack(disc, &reader, 4000), Bytes(sound.begin(), sound.end() - 2 * FRAME)) << bCompressed;
    }
}

TEST(SacdIso, PausesBelongToTheTrackBefore)
{
    // Three tracks of which the table says where they begin and how long they are, in an area from 900 to 10999.
    Bytes image = MakeDisc(2048, {{2, {{Bytes(9408)}, {Bytes(9408)}, {Bytes(9408)}}}});
    auto put = [&image](size_t nSector, size_t nOffset, uint32_t nValue)
    {
        const Bytes bytes = BigEndian(nValue, 4);
        std::copy(bytes.begin(), bytes.end(), image.begin() + int64_t(nSector * 2048 + nOffset));
    };
    put(520, 72, 900);
    put(520, 76, 10999);
    // The first track ends at 1000 + 3500 = 4500 by its length, but keeps the 500 sectors up to
    // the next start; it also begins with the area at 900. The second ends at 5000 + 3900 = 8900,
    // and the 100 sectors up to 9000 go to neither neighbour. The third would reach 11000 and is
    // cut at the end of the area.
    const uint32_t STARTS[] = {1000, 5000, 9000}, LENGTHS[] = {3500, 3900, 2000};
    for (size_t t = 0; t < 3; t++)
    {
        put(522, 8 + 4 * t, STARTS[t]);
        put(522, 1028 + 4 * t, LENGTHS[t]);
    }
    MemoryReader reader(image);
    CSacdIso disc;
    ASSERT_TRUE(disc.Open(&reader));
    const int64_t SPANS[][2] = {{900, 5000}, {5000, 8900}, {9000, 10999}};
    for (int t = 0; t < 3; t++)
    {
        EXPECT_EQ(disc.GetTracks()[t].m_nFirstSector, SPANS[t][0]);
        EXPECT_EQ(disc.GetTracks()[t].m_nEndSector, SPANS[t][1]);
    }
}

TEST(SacdIso, PlaysThroughTheFileReader)
{
    const Bytes sound = MakeDsd(2, 10 * FRAME);
    const Bytes image = MakeDisc(2064, {{2, {CutFrames(MakeDsd(2, FRAME), 2), CutFrames(sound, 2)}}});
    KxFilename name(L"/disc.iso");
    CDSDFile file;
    ASSERT_TRUE(file.Open(new MemoryReader(image), true, CDSDFile::NATIVE_DSD, 0, name, nullptr));
    EXPECT_NEAR(file.GetDurationMs(), 1000 / 75.0, 1e-9) << "the first track unless the name says another";
    // The property counts tracks from 1, so this is the second one, with ten frames.
    name.SetProperty(L"PostExtensionData", L"2");
    ASSERT_TRUE(file.Open(new MemoryReader(image), true, CDSDFile::NATIVE_DSD, 0, name, nullptr));
    Bytes played(sound.size());
    // The count asked for is in bytes of one channel, while the result counts the bytes of both.
    EXPECT_EQ(file.Read(played.data(), uint32_t(played.size() / 2)), sound.size());
    EXPECT_EQ(played, sound);
    // With two tracks these are just below, just above and negative. After a refused open nothing
    // may be read, although the same object had a track open before.
    for (const wchar_t* pTrack : {L"0", L"3", L"-1"})
    {
        name.SetProperty(L"PostExtensionData", pTrack);
        EXPECT_FALSE(file.Open(new MemoryReader(image), true, CDSDFile::NATIVE_DSD, 0, name, nullptr));
        EXPECT_EQ(file.Read(played.data(), 100), 0u);
    }
}
