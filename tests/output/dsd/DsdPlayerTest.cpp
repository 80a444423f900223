/*
 * Runs the kxplay program on recordings written to disk and looks at the bytes that reach the
 * capture device. Play does one such run and returns the captured bytes, which the tests compare
 * with the length or the exact layout expected for native DSD, DoP or PCM. The chosen DSD mode
 * stays in the settings between runs, so the order of the calls matters.
 */
#include "tests/output/AlsaFixture.h"
#include "tests/output/dsd/DsdFiles.h"

#include <fstream>

// From a file through kxplay and the plug-in to the device.
class DsdPlayer : public AlsaTest
{
protected:
    Bytes Play(const std::string& option, const std::string& name, const Bytes& file)
    {
        const std::filesystem::path path = m_folder / name;
        std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(file.data()), int64_t(file.size()));
        // Otherwise a run that captures nothing would return the sound of the one before.
        std::filesystem::remove(m_folder / "cap.raw");
        // The player is expected beside the test program itself, whatever the working directory
        // is.
        const std::filesystem::path player = std::filesystem::read_symlink("/proc/self/exe").replace_filename("kxplay");
        const std::string command =
            "'" + player.string() + "' --device cap " + option + " " + path.string() + " >/dev/null";
        EXPECT_EQ(system(command.c_str()), 0);
        std::filesystem::remove(path);
        return GetCaptured();
    }
};

TEST_F(DsdPlayer, PlaysUntilTheRecordingEnds)
{
    constexpr int AWKWARD = 20082;   // times its duration in seconds, the rate is less than its samples
    const Bytes file = MakeDsdiff(2, 2822400, "DSD ", MakeDsd(2, AWKWARD));
    // One PCM frame for every byte of a channel, with two samples of four bytes. Not even the last
    // frame may be missing.
    EXPECT_EQ(Play("--dsd pcm", "a.dff", file).size(), size_t(AWKWARD * 2 * 4));

    const std::vector<Bytes> frames(10, MakeDsd(2, 4704));
    Bytes image = MakeDisc(2048, {{2, {frames}}});
    // Sector 523 is the fourth of the first area and holds the track times. Byte 2 of the entry
    // counts frames, so the track claims 8 while its sectors hold 10.
    image[523 * 2048 + 1028 + 2] = 8;   // the time of a track leaves out the pause after it
    const Bytes played = Play("--dsd native", "a.iso", image);
    EXPECT_GE(played.size(), frames.size() * 9408);
}

TEST_F(DsdPlayer, SendsTheRecordingToTheDevice)
{
    const Bytes sound = MakeDsd(2, 20000);
    Bytes native, dop;
    for (size_t i = 0; i < sound.size(); i += 8)   // four bytes of the left channel, four of the right one
        for (size_t n : {0u, 2u, 4u, 6u, 1u, 3u, 5u, 7u})
            native.push_back(sound[i + n]);
    // A little-endian sample of 32 bits: an empty byte, the later DSD byte, the earlier one and
    // the marker on top, which changes from frame to frame.
    for (size_t i = 0; i < sound.size(); i += 4)
        for (size_t c : {0u, 1u})
            dop = std::move(dop) + Bytes{0, sound[i + c + 2], sound[i + c], uint8_t(i % 8 == 0 ? 0x05 : 0xFA)};

    const auto startsWith = [](const Bytes& played, const Bytes& expected)   // silence fills the last period
    { return played.size() >= expected.size() && std::equal(expected.begin(), expected.end(), played.begin()); };
    const std::pair<const char*, Bytes> FILES[] = {{"a.dff", MakeDsdiff(2, 2822400, "DSD ", sound)},
                                                   {"a.dsf", MakeDsf(2, 2822400, sound)}};
    for (const auto& [pName, file] : FILES)
    {
        EXPECT_TRUE(startsWith(Play("--dsd native", pName, file), native)) << pName;
        // No option is given, so this depends on the run just before it.
        EXPECT_TRUE(startsWith(Play("", pName, file), native)) << pName << ", as the settings say since then";
        EXPECT_EQ(Play("--dsd pcm", pName, file).size(), sound.size() * 4) << pName;
        EXPECT_EQ(Play("", pName, file).size(), sound.size() * 4) << pName << ", as the settings say again";
        EXPECT_TRUE(startsWith(Play("--dsd dop", pName, file), dop)) << pName;
    }
}
