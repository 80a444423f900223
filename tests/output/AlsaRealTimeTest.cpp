/*
 * Plays through a private PulseAudio server and compares what a recorder on the sink's monitor
 * wrote with what the source handed out. One class runs child processes; another starts the server
 * with it and points the environment at its socket, and parec writes a raw file that the tests
 * read back. The first test plays numbered frames, so that loss, repetition and added silence can
 * be told apart. The second plays a constant value per channel, so that a wrong speaker order
 * shows. Server, recorder and output have to start in this order, as each needs the one before.
 */
#include "tests/output/AlsaFixture.h"

#include <chrono>
#include <cmath>
#include <csignal>
#include <fcntl.h>
#include <optional>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <utility>

using namespace std::chrono;

namespace
{

constexpr int RATE = 48000;

// A program that ends with the test.
class Program
{
public:
    // The strings are taken by value because argv needs writable characters, and they have to live
    // only until posix_spawnp returns. The file actions take effect in the child, so the test
    // keeps its own standard output.
    Program(std::vector<std::string> arguments, const std::filesystem::path& output)
    {
        std::vector<char*> argv;
        for (std::string& argument : arguments)
            argv.push_back(argument.data());
        argv.push_back(nullptr);
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, output.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
        // After a failed spawn the process number is unspecified. Setting it to -1 makes IsRunning
        // false and keeps the destructor from signalling a foreign process.
        if (posix_spawnp(&m_nProcess, argv[0], &actions, nullptr, argv.data(), environ) != 0)
            m_nProcess = -1;
        posix_spawn_file_actions_destroy(&actions);
    }
    ~Program()
    {
        if (!IsRunning())
            return;
        kill(m_nProcess, SIGTERM);
        // Waiting leaves no zombie and lets the caller go on only when the program has ended,
        // which ~SoundServer needs before it removes the socket.
        waitpid(m_nProcess, nullptr, 0);
    }
    // Tells whether the spawn succeeded. It does not ask the system, so a program that has ended
    // by itself still counts.
    bool IsRunning() const { return m_nProcess > 0; }

private:
    pid_t m_nProcess = -1;
};

// Polls every 20 ms and gives up after 20 s. The condition may do work of its own:
// EachChannelPlaysFromItsSpeaker writes sound from within it.
bool WaitFor(auto condition)
{
    for (const auto tEnd = steady_clock::now() + seconds(20); steady_clock::now() < tEnd;)
    {
        if (condition())
            return true;
        std::this_thread::sleep_for(milliseconds(20));
    }
    return false;
}

// A sound server of the test's own, with sinks that play into nothing. The environment tells the device "pulse" of it.
class SoundServer
{
public:
    SoundServer(const std::filesystem::path& folder, const std::vector<std::string>& sinks)
        : m_socket(folder / "pulse.sock")
    {
        // Set before the spawn, as a child gets the environment of that moment. The recorder that
        // starts later finds the server by it too.
        setenv("PULSE_SERVER", ("unix:" + m_socket.string()).c_str(), 1);
        setenv("PULSE_RUNTIME_PATH", folder.c_str(), 1);
        // With shared memory PulseAudio 16 aborts now and then when a client leaves (an assertion in its memblock.c).
        std::vector<std::string> arguments = {"pulseaudio",
                                              "--daemonize=no",
                                              "-n",
                                              "--exit-idle-time=-1",
                                              "--use-pid-file=no",
                                              "--disable-shm=yes",
                                              "--load=module-native-protocol-unix auth-anonymous=1 socket=" +
                                                  m_socket.string()};
        // Rate and sample format equal those of the streams and of the recorder, so the server has
        // no reason to resample or convert and frames can be compared by value.
        for (const std::string& sink : sinks)
            arguments.push_back("--load=module-null-sink format=s16le rate=48000 " + sink);
        m_program.emplace(std::move(arguments), "/dev/null");
    }
    ~SoundServer()
    {
        // The server ends first, then its socket goes. A socket left behind would make IsReady
        // true too early for the next server in the same folder.
        m_program.reset();
        std::filesystem::remove(m_socket);
    }
    bool IsInstalled() const { return m_program->IsRunning(); }
    bool IsReady() const
    {
        return WaitFor([&] { return std::filesystem::exists(m_socket); });
    }

private:
    const std::filesystem::path m_socket;
    std::optional<Program> m_program;
};

// Stereo frames that count from 1, so that each one is found again and none is silence.
class CountingSource : public IKxAudioSource
{
public:
    // One 32-bit count fills a stereo frame of two 16-bit samples. Frame 65538 is 0x00010002, so
    // on a little-endian machine the left sample is 2 and the right one 1.
    int Read(void* pBuffer, int nBytes, uint32_t, int) override
    {
        for (int i = 0; i < nBytes / 4; i++)
            static_cast<uint32_t*>(pBuffer)[i] = ++m_nFrames;
        return nBytes;
    }
    // The number of the last frame handed out; 0 means that no sound has been asked for yet.
    uint32_t m_nFrames = 0;
};

// The same frame for ever: each channel has its number, times 1000.
class NumberedChannels : public IKxAudioSource
{
public:
    explicit NumberedChannels(int nChannels) : m_nChannels(nChannels) {}
    int Read(void* pBuffer, int nBytes, uint32_t, int) override
    {
        // Rounds down to whole frames, so that the next call starts with the first channel again.
        // With 6 channels, 100 bytes hold 50 samples, of which 48 are filled and 96 bytes
        // returned.
        const int nSamples = nBytes / 2 / m_nChannels * m_nChannels;
        for (int i = 0; i < nSamples; i++)
            static_cast<int16_t*>(pBuffer)[i] = int16_t((i % m_nChannels + 1) * 1000);
        return nSamples * 2;
    }

private:
    const int m_nChannels;
};

}   // namespace

// Plays in real time through the sound server of many desktops, with pauses, and records what arrives. The environment
// variable KX_SOAK_SECONDS makes it longer; the figures it prints are for people, as a busy machine may delay anything.
TEST_F(AlsaTest, SoundServerGetsEveryFrame)
{
    // Locals go in reverse order, so the recorder ends before the server to which it is connected.
    const SoundServer server(m_folder, {"sink_name=quiet channels=2"});
    if (!server.IsInstalled())
        GTEST_SKIP() << "pulseaudio is not installed";
    ASSERT_TRUE(server.IsReady());
    const std::filesystem::path record = m_folder / "record.raw";
    // The recorder's latency also sets how far the sink works ahead.
    const Program recorder(
        {"parec", "--device=quiet.monitor", "--format=s16le", "--rate=48000", "--channels=2", "--latency-msec=20"},
        record);
    // Data in the file proves that the recorder is connected. If the output began sooner, its
    // first frames could be missing from the record.
    ASSERT_TRUE(WaitFor([&] { return std::filesystem::file_size(record) > 0; }));

    SetDevice(L"pulse");
    Set(L"ALSA Output Format", 4);
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, RATE, 2);
    KxAudioFormat format = stream;
    auto pOutput = std::make_unique<CALSAPlugin>();
    ASSERT_EQ(pOutput->Open(&format, &stream), 0);

    const char* pSeconds = getenv("KX_SOAK_SECONDS");
    // The default of 3 s has just the pause at the start. From 5 s on there are pauses between
    // numbered frames too.
    const double fDuration = pSeconds ? atof(pSeconds) : 3;
    CountingSource source;
    int64_t nPlayed = 0, nSilence = 0, nSilenceBetween = 0;
    double fLeastLag = 1e9, fMostLag = -1e9, fLast = 0, fLongestWait = 0;
    const auto tStart = steady_clock::now();
    for (double fNow = 0; fNow < fDuration; fNow = duration<double>(steady_clock::now() - tStart).count())
    {
        // Stores the time of this round and subtracts that of the round before, so the figure
        // includes the sleep.
        fLongestWait = std::max(fLongestWait, fNow - std::exchange(fLast, fNow));
        // Silence comes first: what begins together with the sink is not all recorded.
        const double fPhase = std::fmod(fNow, 5);
        const bool bPaused = fPhase < 0.5;
        pOutput->DoCommand(KX_AUDIO_OUTPUT_COMMAND_PAUSE, bPaused);
        const int nWritten = pOutput->Write(&source) / 4;
        // What Write returns during a pause counts as silence. The part written after the first
        // numbered frame is also kept apart, because only that part can lie between numbered
        // frames in the record.
        nSilence += bPaused ? nWritten : 0;
        nSilenceBetween += bPaused && source.m_nFrames > 0 ? nWritten : 0;
        // The results are added up, so each is taken as the bytes played since the call before.
        nPlayed += pOutput->GetPlayed() / 4;
        // The position stands still around a pause and then catches up.
        const double fLag = duration<double>(steady_clock::now() - tStart).count() - double(nPlayed + nSilence) / RATE;
        // Only the last three seconds of each five count, when the position has caught up. After 3
        // s with 24000 silent and 115200 played frames, 2.9 s are accounted for and the lag is 0.1
        // s.
        if (fPhase > 2)
        {
            fLeastLag = std::min(fLeastLag, fLag);
            fMostLag = std::max(fMostLag, fLag);
        }
        std::this_thread::sleep_for(milliseconds(pOutput->GetSleepTiming()));
    }
    pOutput.reset();
    const auto nRecorded = std::filesystem::file_size(record);
    // Waits for 384000 more bytes, two seconds of sound, so that what the server still held when
    // the output closed has reached the file too.
    ASSERT_TRUE(WaitFor([&] { return std::filesystem::file_size(record) > nRecorded + 2 * RATE * 4; }));

    const std::vector<uint8_t> captured = GetCaptured("record.raw");
    uint32_t nLast = 0;
    int nGaps = 0;
    int64_t nMissing = 0, nZeros = 0, nZerosBetween = 0;
    // The recorder is still writing, so the file may end within a frame; such a rest is left out.
    for (size_t i = 0; i + 4 <= captured.size(); i += 4)
    {
        uint32_t nFrame;
        memcpy(&nFrame, &captured[i], 4);
        if (nFrame == 0)
        {
            ++nZeros;
            continue;
        }
        ASSERT_GT(nFrame, nLast) << "a frame came twice";
        nGaps += nFrame != nLast + 1;
        nMissing += nFrame - nLast - 1;
        // Zeros count only once a numbered frame follows, and not before the first one. The record
        // 1, 2, 0, 0, 5 gives one gap, two missing frames and two zeros between.
        nZerosBetween += nLast > 0 ? nZeros : 0;
        nZeros = 0;
        nLast = nFrame;
    }
    // Closing the output must not cut off the end: the last frame handed out has to be the last
    // one recorded.
    EXPECT_EQ(nLast, source.m_nFrames);
    const int nUnderruns = CountLogged(L"EPIPE underrun: Start");
    const int64_t nInterruption = nZerosBetween - nSilenceBetween;
    // A busy machine may interrupt the server, which then drops what comes late.
    EXPECT_TRUE(nGaps == 0 || nUnderruns > 0 || nInterruption > 0) << nGaps << " gaps";
    std::cout << "position behind the clock: " << fLeastLag * 1000 << " to " << fMostLag * 1000
              << " ms; longest time between two writes: " << fLongestWait * 1000 << " ms; underruns: " << nUnderruns
              << "; silence that nobody wrote: " << nInterruption << " frames; frames that never arrived: " << nMissing
              << "\n";
}

// The sinks have their speakers in the order of wave files, in which the source delivers them.
TEST_F(AlsaTest, EachChannelPlaysFromItsSpeaker)
{
    constexpr const char* SPEAKERS[] = {
        "front-left,front-right", "front-left,front-right,front-center,rear-left,rear-right",
        "front-left,front-right,front-center,lfe,rear-left,rear-right",
        "front-left,front-right,front-center,lfe,rear-left,rear-right,side-left,side-right"};
    for (const std::string speakers : SPEAKERS)
    {
        SCOPED_TRACE(speakers);
        // One more than the commas: the layouts have 2, 5, 6 and 8 channels.
        const int nChannels = int(std::count(speakers.begin(), speakers.end(), ',')) + 1;
        const std::string layout = "channels=" + std::to_string(nChannels) + " channel_map=" + speakers;
        // Sink and recorder get the same channel map, so the server has nothing to reorder between
        // them. The map belongs to the sink, hence a new server for each layout.
        const SoundServer server(m_folder, {"sink_name=speakers " + layout});
        if (!server.IsInstalled())
            GTEST_SKIP() << "pulseaudio is not installed";
        ASSERT_TRUE(server.IsReady());
        const std::filesystem::path record = m_folder / "record.raw";
        // Opening truncates the record, so frames of the previous layout cannot pass for those of
        // this one.
        const Program recorder({"parec", "--device=speakers.monitor", "--format=s16le", "--rate=48000",
                                "--channels=" + std::to_string(nChannels), "--channel-map=" + speakers,
                                "--latency-msec=20"},
                               record);

        SetDevice(L"pulse");
        Set(L"ALSA Output Format", 4);
        const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, RATE, nChannels);
        KxAudioFormat format = stream;
        CALSAPlugin output;
        ASSERT_EQ(output.Open(&format, &stream), 0);
        NumberedChannels source(nChannels);
        std::vector<int16_t> frame(size_t(nChannels), 0);
        // The waiting is also the playing: each poll writes once, then looks at the record, until
        // the first channel is no longer silent.
        const bool bHeard = WaitFor(
            [&]
            {
                output.Write(&source);
                // The last whole frame of what has been recorded.
                const std::vector<uint8_t> captured = GetCaptured("record.raw");
                // With 6 channels a frame has 12 bytes, so 100 recorded bytes hold 8 whole frames
                // and the last one starts at byte 84.
                const size_t nFrameSize = frame.size() * 2, nFrames = captured.size() / nFrameSize;
                if (nFrames > 0)
                    memcpy(frame.data(), &captured[(nFrames - 1) * nFrameSize], nFrameSize);
                return frame[0] != 0;
            });
        EXPECT_TRUE(bHeard);
        // The values have to arrive exactly. If the third and the fourth speaker were exchanged,
        // 4000 would stand where 3000 belongs.
        for (int i = 0; i < nChannels; i++)
            EXPECT_EQ(frame[size_t(i)], (i + 1) * 1000) << "speaker " << i;
    }
}
