// What the output costs on top of ALSA: its Write against a bare loop of snd_pcm_writei that sends the same samples to
// the same device, which drops them.

#include "output/CALSAPlugin.h"
#include "tests/TemporaryHome.h"

#include <benchmark/benchmark.h>
#include <cstring>
#include <fstream>
#include <vector>

namespace
{

// Settings and devices of a machine without sound.
void PrepareDevice()
{
    // ALSA_CONFIG_PATH takes the place of the standard configuration, so the file includes that
    // one first and then overrides its default device with the null type. This has to be done
    // before a device is opened, which is why both benchmarks call it first.
    static const TemporaryHome home;
    static const bool bWritten = []
    {
        const std::string file = home.GetFolder() / "asound.conf";
        std::ofstream(file) << "</usr/share/alsa/alsa.conf>\npcm.!default { type null }\n";
        return setenv("ALSA_CONFIG_PATH", file.c_str(), 1) == 0;
    }();
    benchmark::DoNotOptimize(bWritten);
}

// A source without an end: it fills each request completely. The data grows to the largest request
// seen, so after that a Read costs one memcpy, the same on both sides of the comparison.
class MemorySource : public IKxAudioSource
{
public:
    int Read(void* pBuffer, int nBytes, uint32_t, int) override
    {
        if (int(m_data.size()) < nBytes)
            m_data.resize(size_t(nBytes), 1);
        memcpy(pBuffer, m_data.data(), size_t(nBytes));
        return nBytes;
    }

private:
    std::vector<uint8_t> m_data;
};

KxAudioFormat GetFormat(const benchmark::State& state)
{
    const bool bDoP = state.range(1) != 0;
    KxAudioFormat format{};
    // DoP carries 16 bits of DSD in each sample of 24, so DSD at 2,822,400 bits a second needs a
    // rate of 176,400.
    format.Set(bDoP ? KX_CONTAINER_S24_PACKED : KX_CONTAINER_S16, bDoP ? 176400 : 44100, uint16_t(state.range(0)), 0,
               bDoP, bDoP ? KX_SUBFORMAT_DOP : KX_SUBFORMAT_NONE, true);
    return format;
}

void Output(benchmark::State& state)
{
    PrepareDevice();
    KxAudioFormat format = GetFormat(state);
    // Open can change the first format through its pointer; the copy keeps what was asked for.
    const KxAudioFormat stream = format;
    CALSAPlugin output;
    if (output.Open(&format, &stream) != 0)
        state.SkipWithError("the device does not open");
    MemorySource source;
    int64_t nBytes = 0;
    for (auto _ : state)
        nBytes += output.Write(&source);
    state.SetBytesProcessed(nBytes);
}

void BareLoop(benchmark::State& state)
{
    PrepareDevice();
    KxAudioFormat format = GetFormat(state);
    snd_pcm_t* pPcm = nullptr;
    snd_pcm_open(&pPcm, "default", SND_PCM_STREAM_PLAYBACK, 0);
    // No resampling by ALSA, and a latency of 400,000 microseconds. At 44,100 Hz that is 17,640
    // frames, or 141,120 bytes for two channels of 4 bytes.
    snd_pcm_set_params(pPcm, SND_PCM_FORMAT_S32_LE, SND_PCM_ACCESS_RW_INTERLEAVED, format.m_nChannels, format.m_nRate,
                       0, 400000);
    snd_pcm_uframes_t nBufferSize = 0, nPeriodSize = 0;
    snd_pcm_get_params(pPcm, &nBufferSize, &nPeriodSize);
    // Room for the whole device buffer, as all of it can be free at once.
    std::vector<uint8_t> buffer(nBufferSize * format.m_nChannels * 4);
    MemorySource source;
    int64_t nBytes = 0;
    for (auto _ : state)
    {
        const snd_pcm_sframes_t nFree = snd_pcm_avail(pPcm);
        const int nSize = int(nFree * format.m_nChannels * 4);
        source.Read(buffer.data(), nSize, 0, 0);
        // snd_pcm_writei counts in frames, so its result is turned into bytes for the rate.
        nBytes += snd_pcm_writei(pPcm, buffer.data(), snd_pcm_uframes_t(nFree)) * format.m_nChannels * 4;
    }
    state.SetBytesProcessed(nBytes);
    snd_pcm_close(pPcm);
}

void AddCases(benchmark::internal::Benchmark* pBenchmark)
{
    // The order matters: range(0) is read as the channels and range(1) as the switch for DoP. The
    // cases are stereo, eight channels, and stereo with DoP.
    pBenchmark->ArgNames({"channels", "dop"})->Args({2, 0})->Args({8, 0})->Args({2, 1});
}
BENCHMARK(Output)->Apply(AddCases);
BENCHMARK(BareLoop)->Apply(AddCases);

}   // namespace
