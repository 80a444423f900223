// Plays counted frames through the plug-in on a real driver, in the ways in which a listener's machine treats them:
// with a pause, with a stall longer than the buffer, and with an end inside a period.
//
//     card_player libKxOutput.so RATE [dop]

#include "interfaces/IKxAudioOutput.h"
#include "interfaces/KxAudioFormat.h"
#include "interfaces/KxOutputPlugin.h"

#include <cstring>
#include <dlfcn.h>
#include <iostream>
#include <memory>
#include <unistd.h>

namespace
{

// Frame n has the lower half of n in its left sample and the upper one in its right.
class CountingSource : public IKxAudioSource
{
public:
    explicit CountingSource(bool bDoP) : m_bDoP(bDoP) {}

    int Read(void* pBuffer, int nBytes, uint32_t nContainerFormat, int) override
    {
        const int nSampleSize = int(nContainerFormat & KX_CONTAINER_BITS) / 8;
        const int nShift = 8 * (nSampleSize - 2) - (m_bDoP ? 8 : 0);   // below the marker
        uint8_t* pSample = static_cast<uint8_t*>(pBuffer);
        for (; nBytes >= 2 * nSampleSize && m_nFrames < m_nEnd; nBytes -= 2 * nSampleSize)
        {
            m_nFrames++;
            for (const uint32_t nHalf : {m_nFrames & 0xFFFF, m_nFrames >> 16})
            {
                const uint32_t nValue = nHalf << nShift;
                memcpy(pSample, &nValue, size_t(nSampleSize));
                pSample += nSampleSize;
            }
        }
        return int(pSample - static_cast<uint8_t*>(pBuffer));
    }

    void GoOnUntil(uint32_t nEnd) { m_nEnd = nEnd; }
    bool IsAtEnd() const { return m_nFrames == m_nEnd; }

private:
    const bool m_bDoP;
    uint32_t m_nFrames = 0;
    uint32_t m_nEnd = 0;
};

void Play(IKxAudioOutput& output, CountingSource& source, uint32_t nEnd)
{
    source.GoOnUntil(nEnd);
    while (!source.IsAtEnd())
    {
        output.Write(&source);
        usleep(useconds_t(output.GetSleepTiming()) * 1000);
    }
}

void Pause(IKxAudioOutput& output, CountingSource& source)
{
    output.DoCommand(KX_AUDIO_OUTPUT_COMMAND_PAUSE, 1);
    for (int i = 0; i < 10; i++)
    {
        output.Write(&source);
        usleep(30000);
    }
    output.DoCommand(KX_AUDIO_OUTPUT_COMMAND_PAUSE, 0);
}

}   // namespace

int main(int nArguments, char** ppArguments)
{
    void* hPlugin = dlopen(ppArguments[1], RTLD_NOW);
    if (!hPlugin || !reinterpret_cast<decltype(&Attach)>(dlsym(hPlugin, "Attach"))(nullptr))
        return 1;
    IKxAudioOutput* pOutput;
    reinterpret_cast<decltype(&GetOutputPlugin)>(dlsym(hPlugin, "GetOutputPlugin"))(KX_ALSA_OUTPUT, &pOutput);
    std::unique_ptr<IKxAudioOutput> output(pOutput);

    const uint32_t nRate = uint32_t(atoi(ppArguments[2]));
    const bool bDoP = nArguments > 3;
    KxAudioFormat format{};
    if (bDoP)
        format.Set(KX_CONTAINER_S32, nRate, 2, 0, true, KX_SUBFORMAT_DOP, true);
    else
        format.Set(KX_CONTAINER_S16, nRate, 2, 0, false, KX_SUBFORMAT_PCM, true);
    const KxAudioFormat stream = format;
    if (output->Open(&format, &stream) != 0)
        return 1;

    uint32_t nEnd = nRate;
    CountingSource source(bDoP);
    Play(*output, source, nEnd);
    if (!bDoP)   // the driver's silence has no markers
    {
        Pause(*output, source);
        Play(*output, source, nEnd += nRate);
        sleep(1);
    }
    nEnd += 1234;   // just after the start of a period
    Play(*output, source, nEnd);
    output.reset();
    reinterpret_cast<decltype(&Detach)>(dlsym(hPlugin, "Detach"))();
    std::cout << nEnd << std::endl;
    return 0;
}
