/*
 * Runs the built players as child processes and judges them from outside, by exit status, printed
 * text and captured samples. The tests make most of their input themselves: wave files with
 * awkward chunks, a disc image cut short, mistaken ALSA configurations. Test and player share the
 * environment and the stored settings, so a test can choose the device beforehand and see
 * afterwards which one the player has kept.
 */
#include "tests/output/AlsaFixture.h"
#include "tests/output/dsd/DsdFiles.h"

#include <algorithm>
#include <csignal>
#include <fstream>
#include <sys/stat.h>
#include <unistd.h>

namespace
{

// Appends the bytes as they lie in memory, which is the order of wave files on a little-endian
// machine. The type of the argument sets the width of the field: a plain int takes four bytes, so
// 16-bit fields need a cast.
template <class T>
void Put(std::string& file, T value)
{
    file.append(reinterpret_cast<const char*>(&value), sizeof value);
}

// With odd chunks around the samples, as editors leave them, or without an end, as a recorder that broke off.
std::string MakeWaveFile(uint16_t nTag, int nChannels, uint32_t nRate, int nBits, const std::vector<uint8_t>& samples,
                         bool bBrokenOff)
{
    // Dashes stand where the size of the whole file belongs, so a reader has to go by the chunks.
    std::string file = "RIFF----WAVEnote";
    Put(file, 3);
    file += "odd";
    // A chunk of odd length is followed by a byte that its size does not count. A reader that
    // forgets it looks for the next chunk one byte too early.
    file += '\0';
    file += "fmt ";
    Put(file, 16);
    Put(file, nTag);
    Put(file, uint16_t(nChannels));
    Put(file, nRate);
    const uint32_t nFrameSize = uint32_t(nChannels) * uint32_t(nBits) / 8;
    Put(file, nRate * nFrameSize);
    Put(file, uint16_t(nFrameSize));
    Put(file, uint16_t(nBits));
    file += "data";
    // A size of 0 stands for a recording that was never finished; its samples run to the end of
    // the file.
    Put(file, bBrokenOff ? 0 : uint32_t(samples.size()));
    file.append(samples.begin(), samples.end());
    // The chunk behind the samples must not be played as sound.
    return bBrokenOff ? file : file + "LIST----noise";
}

// Integer samples at the top of 32 bits, where the device gets them.
std::vector<uint8_t> Widen(const std::vector<uint8_t>& samples, int nSampleSize)
{
    std::vector<uint8_t> wide;
    // Puts zeros below each sample: the 16-bit bytes 34 12 become 00 00 34 12, which is
    // 0x12340000. The input has to hold whole samples.
    for (auto sample = samples.begin(); sample < samples.end(); sample += nSampleSize)
    {
        wide.insert(wide.end(), size_t(4 - nSampleSize), 0);
        wide.insert(wide.end(), sample, sample + nSampleSize);
        if (nSampleSize == 1)
            wide.back() ^= 0x80;   // 8-bit files count from 0 to 255
    }
    return wide;
}

}   // namespace

TEST_F(AlsaTest, KxplayPlaysWaveFilesBitForBit)
{
    struct Case
    {
        const char* pFormat;
        uint16_t nTag;
        int nChannels;
        uint32_t nRate;
        int nBits;
    };
    // The programs to be tested lie beside the test's own binary, so the working directory does
    // not matter.
    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    for (const Case& test : {Case{"auto", 1, 1, 8000, 8},
                             {"auto", 1, 2, 44100, 16},
                             {"auto", 1, 3, 768000, 24},
                             {"auto", 1, 2, 48000, 20},
                             {"S32_LE", 1, 4, 192000, 32},
                             {"FLOAT_LE", 3, 2, 96000, 32},
                             {"FLOAT64_LE", 3, 1, 48000, 64}})
    {
        SCOPED_TRACE(testing::Message() << test.pFormat << ", " << test.nBits << " bits");
        // Rounds up to whole bytes, so 20 bits take 3.
        const int nSampleSize = (test.nBits + 7) / 8;
        std::vector<uint8_t> samples = MakeNoise(size_t(nSampleSize * test.nChannels * 5000));
        // The last byte of a little-endian float has the sign and the upper bits of the exponent.
        // With 0x3E there, a 32-bit sample lies between 0.125 and 0.5.
        for (size_t i = size_t(nSampleSize) - 1; test.nTag == 3 && i < samples.size(); i += size_t(nSampleSize))
            samples[i] = 0x3E;   // below 1, and no special value
        // Without this, a player that captured nothing would be judged by the samples of the case
        // before.
        std::filesystem::remove(m_folder / "cap.raw");
        // The temporary stream closes at the end of the statement, so the file is complete before
        // the player starts.
        std::ofstream(m_folder / "test.wav")
            << MakeWaveFile(test.nTag, test.nChannels, test.nRate, test.nBits, samples, test.nBits == 20);

        // Like a file that is still being written, a pipe ends where the player finds its end.
        const std::string file = m_folder / "test.wav", pipe = "/dev/stdin";
        // Only the 20-bit case reads the pipe, the others ignore it. The status is that of the
        // last command in the pipeline, the player.
        const std::string command = "cat " + file + " | '" + (folder / "kxplay").string() + "' --device cap --format " +
                                    test.pFormat + " " + (test.nBits == 20 ? pipe : file) + " >/dev/null";
        ASSERT_EQ(system(command.c_str()), 0);
        // Float samples have to arrive unchanged, integers widened to 32 bits.
        EXPECT_TRUE(GetCaptured() == (test.nTag == 3 ? samples : Widen(samples, nSampleSize)));
    }
}

TEST_F(AlsaTest, KxplayTellsWhatTheDeviceGetsAndWhyItRefuses)
{
    const std::filesystem::path folder =
        m_folder / "Gr\u00F6\u00DFe-\xE9";   // as listeners name theirs, now and before UTF-8
    std::filesystem::create_directory(folder);
    // The player and its libraries run from a path with a byte that is not valid UTF-8.
    for (const char* pName : {"kxplay", "libKxOutput.so", "libKxTools.so", "libKxReader.so"})
        std::filesystem::copy_file(std::filesystem::read_symlink("/proc/self/exe").replace_filename(pName),
                                   folder / pName, std::filesystem::copy_options::overwrite_existing);
    const std::filesystem::path file = m_folder / "test.wav";
    const auto play = [&](const std::string& options, const std::filesystem::path& track)
    {
        // The track is not quoted here, so a name with a semicolon has to bring its own quotes.
        const std::string command =
            "'" + (folder / "kxplay").string() + "' " + options + " " + track.string() + " 2>&1";
        std::string output;
        FILE* pOutput = popen(command.c_str(), "r");
        for (int ch; (ch = fgetc(pOutput)) != EOF;)
            output += char(ch);
        // The output has been read to its end before pclose waits; otherwise a player with much to
        // say could block on a full pipe.
        return std::pair(WEXITSTATUS(pclose(pOutput)), output);
    };
    std::ofstream(file) << MakeWaveFile(1, 2, 44100, 16, MakeNoise(40000), false);
    struct Case
    {
        const char* pOptions;
        int nResult;
        const char* pTold;
    };
    // The order matters: the last row names no device and counts on only24 from the first one,
    // which the refusals in between must not replace.
    for (const Case& test : {Case{"--device only24", 0, "   only24: 24 bits, 44.1 kHz, stereo"},
                             {"--device nosuch", 1, "The device nosuch does not open: No such file or directory."},
                             {"--device r48", 1, "The device r48 does not play 16 bits, 44.1 kHz, stereo."},
                             {"--device float", 1, "stereo. With --format FLOAT_LE it does."},
                             {"--device only24 --format S16_LE", 1, "does not take S16_LE. With --format auto"},
                             {"", 0, "   only24: 24 bits"}})   // the last one that opened
    {
        const auto [nResult, output] = play(test.pOptions, file);
        EXPECT_EQ(nResult, test.nResult);
        EXPECT_TRUE(output.find(test.pTold) != std::string::npos) << output;
    }

    SetDevice(L"unplugged");
    EXPECT_EQ(play("", file).first, 1);   // and not in silence
    SetDevice(L"");
    // The hooks of alsa.conf load further configuration files. An empty list replaces them, so
    // that the lines added below decide.
    constexpr const char* SYSTEM = "</usr/share/alsa/alsa.conf>\n!@hooks []\n";
    // The first definition is well formed but names a card that is not there; the second lacks its
    // closing brace.
    for (const auto& [pDefault, pTold] : {std::pair("{ type hw card 31 }", "No such file or directory"),
                                          {"{ type hw", "mistaken.conf may be old or corrupted"}})
    {
        std::ofstream(m_folder / "mistaken.conf") << SYSTEM << "pcm.!default " << pDefault;
        setenv("ALSA_CONFIG_PATH", (m_folder / "mistaken.conf").c_str(), 1);
        const auto [nResult, output] = play("", file);
        EXPECT_EQ(nResult, 1);
        EXPECT_TRUE(output.find("The device default does not open: ") == 0 && output.find(pTold) != output.npos)
            << output;
    }
    std::ofstream(m_folder / "mistaken.conf") << SYSTEM << "cards.pcm.!default { type hw card 31 }";
    setenv("PULSE_SERVER", "unix:/nobody", 1);
    EXPECT_TRUE(play("", file).second.find("ALSA does not reach the sound server") != std::string::npos);
    unsetenv("PULSE_SERVER");

    // Each number fits its 16-bit field, but together they ask for frames of some 341 million
    // bytes.
    std::ofstream(file) << MakeWaveFile(1, 41634, 44100, 65535, MakeNoise(100), false);
    const std::filesystem::path oldName = m_folder / "from-before-utf8-\xE9.dff";
    std::filesystem::copy_file(std::filesystem::path(KX_TEST_DATA) / "dsd/stereo-plain.dff", oldName,
                               std::filesystem::copy_options::overwrite_existing);
    const std::vector<Bytes> track{MakeDsd(2, 4704)};
    const Bytes image = MakeDisc(2048, {{2, {track, track}}});
    // An image with one track is as long as the larger one up to the end of its first track. Cut
    // there, the disc still lists two tracks but holds one, so track 2 and track 3 fail for
    // different reasons.
    const size_t nFirstTrackEnd = MakeDisc(2048, {{2, {track}}}).size();   // where a download broke off
    std::ofstream(m_folder / "disc.iso").write(reinterpret_cast<const char*>(image.data()), int64_t(nFirstTrackEnd));
    for (const auto& [name, nExpected, pTold] :
         {std::tuple(file, 1, "is no wave file that kxplay can play"), std::tuple(m_folder, 1, "is a folder"),
          std::tuple(m_folder / "no.dff", 1, "no.dff: No such file"),
          std::tuple(m_folder / "'disc.iso;2'", 1, "disc.iso;2: the image ends before this track"),
          std::tuple(m_folder / "'disc.iso;3'", 1, "disc.iso;3: the last track is 2"),
          std::tuple(oldName, 0, "352.8 kHz, stereo")})
    {
        const auto [nResult, output] = play("--output null", name);
        EXPECT_EQ(nResult, nExpected);
        EXPECT_TRUE(output.find(pTold) != std::string::npos) << output;
    }
}

TEST_F(AlsaTest, KxplayTriesADeviceWhileNoOtherPlayerOpensOne)
{
    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    const std::string player = "'" + (folder / "kxplay").string() + "'", file = m_folder / "test.wav";
    std::ofstream(file) << MakeWaveFile(1, 2, 44100, 16, MakeNoise(400), false);
    // One player fails in the background while the other plays. The wait lets both finish before
    // the settings are read, and the status kept is that of the one that plays.
    const std::string command = player + " --device nosuch " + file + " 2>/dev/null & " + player + " --device only24 " +
                                file + " >/dev/null; nResult=$?; wait; exit $nResult";
    for (int n = 0; n < 5; n++)
    {
        // Resets the choice, so that only24 cannot be left over from the round before.
        SetDevice(L"cap");
        EXPECT_EQ(system(command.c_str()), 0);
        EXPECT_EQ(CALSASettings::Load(0).m_device, L"only24");
    }
}

TEST_F(AlsaTest, KxplayChoosesNoDeviceThatHangs)
{
    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    const std::string pipe = m_folder / "pipe";   // opens when somebody reads it
    std::filesystem::remove(pipe);
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    SetDevice(L"cap");
    // The shell prints its process number and then becomes the player, which keeps that number, so
    // the signal below reaches the player itself.
    FILE* pPlayer = popen(("echo $$; exec '" + (folder / "kxplay").string() + "' --device file:" + pipe).c_str(), "r");
    int nProcess = 0;
    ASSERT_EQ(fscanf(pPlayer, "%d", &nProcess), 1);
    // Waits up to 10 s for the stored device to change, the sign that the player is trying the
    // pipe. Nobody reads the pipe, so opening it blocks.
    for (int n = 0; n < 1000 && CALSASettings::Load(0).m_device == L"cap"; n++)
        usleep(10'000);
    EXPECT_NE(CALSASettings::Load(0).m_device, L"cap") << "not tried";
    kill(nProcess, SIGINT);
    // The player has to catch the signal and exit with 130. If the signal killed it, WEXITSTATUS
    // would give 0.
    EXPECT_EQ(WEXITSTATUS(pclose(pPlayer)), 128 + SIGINT);
    // An interrupted attempt must put back the device that was chosen before.
    EXPECT_EQ(CALSASettings::Load(0).m_device, L"cap");
}

TEST_F(AlsaTest, TheReadmesPlayerPlays)
{
    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    ASSERT_EQ(
        system(
            ("'" + (folder / "readme_player").string() + "' '" + (folder / "libKxOutput.so").string() + "'").c_str()),
        0);
    const std::vector<uint8_t> captured = GetCaptured();
    // At 8 bytes a frame and 44100 frames a second this is two seconds, 705600 bytes. Zeros would
    // reach that size too, hence the search for a byte that is not 0.
    EXPECT_GE(captured.size(), 2u * 44100 * 8);
    EXPECT_TRUE(std::find(captured.begin(), captured.end(), 16) != captured.end()) << "silence";
}
