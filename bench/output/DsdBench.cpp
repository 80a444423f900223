// How many times faster than real time DSD is read and DST decoded. ffmpeg, when installed, does the same files on one
// thread beside it.

#include "KxCoreLib/files/KxFilename.h"
#include "output/dsd/CDSDFile.h"
#include "output/dsd/DstFrame.h"
#include "tests/output/dsd/DsdFiles.h"
#include "tests/output/dsd/MemoryReader.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iterator>

namespace
{

constexpr int SECONDS = 60;
// Bits a second for one channel, 64 times 44,100.
constexpr int DSD64 = 2822400;

// The frames of a small file that another encoder made.
const std::vector<Bytes>& GetFrames()
{
    static const std::vector<Bytes> frames = []
    {
        std::ifstream file(KX_TEST_DATA "/stereo-plain.dff", std::ios::binary);
        const Bytes data{std::istreambuf_iterator<char>(file), {}};
        const Bytes id = ToBytes("DSTF");
        std::vector<Bytes> found;
        auto p = std::search(data.begin(), data.end(), id.begin(), id.end());
        while (data.end() - p > 12)
        {
            // A chunk starts with four letters and a size of eight bytes, highest first. The last
            // two are enough for frames below 65,536 bytes.
            const int nSize = p[10] << 8 | p[11];
            found.emplace_back(p + 12, p + 12 + nSize);
            // Chunks are padded to an even length: a frame of 1,001 bytes takes 12 + 1,001 + 1 =
            // 1,014.
            p += 12 + nSize + nSize % 2;
        }
        return found;
    }();
    return frames;
}

const Bytes& GetPlainFile()
{
    static const Bytes file = []
    {
        // One second is made and then repeated; DSD64 / 8 is 352,800 bytes.
        const Bytes second = MakeDsd(2, DSD64 / 8);
        Bytes sound;
        for (int i = 0; i < SECONDS; i++)
            sound.insert(sound.end(), second.begin(), second.end());
        return MakeDsdiff(2, DSD64, "DSD ", sound);
    }();
    return file;
}

const Bytes& GetCompressedFile()
{
    static const Bytes file = []
    {
        // The header chunk states the number of frames, 75 * 60 = 4,500, in four bytes and their
        // rate, 75 a second, in two. The few frames from GetFrames are then repeated in turn until
        // that number is reached.
        Bytes sound = MakeChunk("FRTE", BigEndian(75 * SECONDS, 4) + BigEndian(75, 2));
        for (int i = 0; i < 75 * SECONDS; i++)
        {
            const Bytes chunk = MakeChunk("DSTF", GetFrames()[size_t(i) % GetFrames().size()]);
            sound.insert(sound.end(), chunk.begin(), chunk.end());
        }
        return MakeDsdiff(2, DSD64, "DST ", sound);
    }();
    return file;
}

// Benchmark divides a rate counter by the time taken: 10 passes over 60 seconds of sound in 5
// seconds give 120.
void SetRatio(benchmark::State& state, double seconds)
{
    state.counters["times_real_time"] =
        benchmark::Counter(seconds * double(state.iterations()), benchmark::Counter::kIsRate);
}

void PlayFile(benchmark::State& state, const Bytes& bytes, unsigned nMode)
{
    std::vector<double> samples(2 * 35280);
    MemoryReader reader(bytes);
    for (auto _ : state)
    {
        // Opened anew in each pass, so reading the headers and closing count as well. The buffer
        // holds 35,280 values for each of two channels, and a Read that returns 0 ends the file.
        CDSDFile file;
        file.Open(&reader, false, nMode, 0, L"/a.dff", nullptr);
        while (file.Read(samples.data(), 35280))
            benchmark::DoNotOptimize(samples.data());
    }
    SetRatio(state, SECONDS);
}

void RunFfmpeg(benchmark::State& state, const Bytes& bytes)
{
    if (system("ffmpeg -version >/dev/null 2>&1") != 0)
        return state.SkipWithError("ffmpeg is not installed");
    char name[] = "/tmp/bench-XXXXXX.dff";
    // mkstemps fills in the X's in place, so the name is an array; the 4 is the length of ".dff",
    // which stays. The open file is not needed, just its name.
    close(mkstemps(name, 4));
    std::ofstream(name, std::ios::binary).write(reinterpret_cast<const char*>(bytes.data()), int64_t(bytes.size()));
    const std::string command = "ffmpeg -v error -threads 1 -i " + std::string(name) + " -f null -";
    // Each pass starts a shell and ffmpeg, which belongs to the time; writing the input does not.
    for (auto _ : state)
    {
        if (system(command.c_str()) != 0)
            state.SkipWithError("ffmpeg failed");
    }
    unlink(name);
    SetRatio(state, SECONDS);
}

void DsdToPCM(benchmark::State& state)
{
    // The mode is shared by all CDSDFile objects, so it is set before PlayFile opens one and put
    // back for the benchmarks that follow. The threads in DstThreads are handled the same way.
    const int nOldMode = CDSDFile::GetLowPassMode();
    CDSDFile::SetLowPassMode(int(state.range(0)));
    PlayFile(state, GetPlainFile(), 0);
    CDSDFile::SetLowPassMode(nOldMode);
}

void DsdToPCMByFfmpeg(benchmark::State& state)
{
    RunFfmpeg(state, GetPlainFile());
}

void DstCore(benchmark::State& state)
{
    DstFrameState core;
    DSTDecoderInit(core, 2, 64);
    // One frame for two channels: 2,822,400 / 75 / 8 = 4,704 bytes for each.
    Bytes output(9408);
    for (auto _ : state)
    {
        for (const Bytes& frame : GetFrames())
            DSTDecodeFrame(core, frame.data(), output.data(), 0, int(frame.size()));
    }
    // A pass decodes each frame once, and 75 of them make a second of sound.
    SetRatio(state, double(GetFrames().size()) / 75);
}

void DstByFfmpeg(benchmark::State& state)
{
    RunFfmpeg(state, GetCompressedFile());
}

void DstThreads(benchmark::State& state)
{
    const int nOldThreads = CDSDFile::GetDSTDecodingThreads();
    CDSDFile::SetDSTDecodingThreads(int(state.range(0)));
    PlayFile(state, GetCompressedFile(), CDSDFile::NATIVE_DSD);
    CDSDFile::SetDSTDecodingThreads(nOldThreads);
}

}   // namespace

BENCHMARK(DsdToPCM)->ArgName("low_pass_mode")->Arg(5)->Arg(0)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(DsdToPCMByFfmpeg)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(DstCore)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(DstByFfmpeg)->Unit(benchmark::kMillisecond)->UseRealTime();
// Runs with 1, 2, 4 and 8 threads. Real time is what counts here, since the processor time of the
// calling thread would leave out the work of the others.
BENCHMARK(DstThreads)
    ->ArgName("threads")
    ->RangeMultiplier(2)
    ->Range(1, 8)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
