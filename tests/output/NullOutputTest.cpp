/*
 * Checks how outputs report progress when no device does it for them. CNullOutputPlugin takes data
 * from a source and counts it as played by the clock, which the first test compares with a timer.
 * LatencyOutput has a queue length that the test sets by hand, so the played bytes worked out by
 * its base class can be checked exactly. The last test covers the sleep time and the flag factor.
 */
#include "KxCoreLib/text/KxDllString.h"
#include "output/CNullOutputPlugin.h"
#include "output/KxAudioOutputLatencyStyleBase.h"
#include "tests/output/AlsaFixture.h"

namespace
{

class LatencyOutput : public KxAudioOutputLatencyStyleBase
{
public:
    int Open(KxAudioFormat*, const KxAudioFormat*) override { return 0; }
    int Write(IKxAudioSource*) override { return 0; }
    int DoCommand(int, intptr_t) override { return 0; }
    int64_t GetQueuedFrames() override { return m_nQueued; }

    int64_t m_nQueued = 0;
};

}   // namespace

TEST(NullOutput, TakesAHundredMillisecondsAheadOfTheClock)
{
    KxAudioFormat format = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    CNullOutputPlugin output;
    ASSERT_EQ(output.Open(&format, &format), 0);
    PieceSource source(MakeNoise(100000), {10000, 100000, 100000, 100000});
    EXPECT_EQ(output.Write(&source), 10000);
    // A tenth of a second is 4410 frames of 4 bytes, 17640 in all. The first piece ends at 10000,
    // which leaves 7640 for the next call.
    EXPECT_EQ(source.m_nAsked, 17640);
    EXPECT_EQ(source.m_nContainerFormat, uint32_t(KX_CONTAINER_ANY));
    EXPECT_EQ(output.Write(&source), 7640) << "the rest of the hundred milliseconds";
    EXPECT_EQ(output.Write(&source), -1000);

    output.DoCommand(KX_AUDIO_OUTPUT_COMMAND_PAUSE, 1);
    EXPECT_EQ(output.GetPlayed(), 0);
    EXPECT_EQ(output.Write(&source), -1000);
    // Started before the pause ends, so the measured time cannot come out shorter than the playing
    // time.
    KxTimer clock;
    output.DoCommand(KX_AUDIO_OUTPUT_COMMAND_PAUSE, 0);

    int nPlayed = 0;
    // GetPlayed answers with what was added since the last call. Asked this often the amounts are
    // tiny, and their sum must still be exact.
    while (nPlayed < 17640)
        nPlayed += output.GetPlayed();   // without a rest, as some hosts ask
    EXPECT_EQ(nPlayed, 17640) << "never more than was taken";
    EXPECT_GT(clock.GetElapsedMs(), 99) << "nor sooner than it lasts";
    EXPECT_EQ(output.Write(&source), 17640);
    output.DoCommand(KX_AUDIO_OUTPUT_COMMAND_FLUSH, 0);
    EXPECT_EQ(output.GetPlayed(), 0);
    EXPECT_EQ(output.Write(&source), 17640);
}

TEST(NullOutput, CountsAsPlayedWhatIsNoLongerInFlight)
{
    const KxAudioFormat format = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    LatencyOutput output;
    output.Prepare(format, 100, 0);
    output.m_nQueued = 50;
    output.AddWrittenFrames(1000);
    // 1000 written less 50 queued and 100 of latency leaves 850 frames of 4 bytes. With the queue
    // empty it is 900, hence 50 more at the end.
    EXPECT_EQ(output.GetPlayed(), 850 * 4);
    EXPECT_EQ(output.GetPlayed(), 0);
    output.m_nQueued = 2000;
    EXPECT_EQ(output.GetPlayed(), 0) << "the position never goes back";
    output.m_nQueued = 0;
    EXPECT_EQ(output.GetPlayed(), 50 * 4);

    output.Prepare(format, 0, 1u << 31);   // half a day
    output.AddWrittenFrames(1000);
    // Taken as a negative number, this latency would raise the position instead of holding it at
    // 0.
    EXPECT_EQ(output.GetPlayed(), 0);
    EXPECT_EQ(output.GetInformation(KX_AUDIO_OUTPUT_INFO_LATENCY, nullptr), int(1u << 31));
}

TEST(NullOutput, LetsTheHostWriteFourTimesABuffer)
{
    // Buffer duration and expected sleep: 100 gives 24 and 20 gives 4, one less than a quarter,
    // while 3 still gives 1 and 1000 gives 100.
    const double CASES[][2] = {{100, 24}, {20, 4}, {5, 1}, {3, 1}, {1000, 100}};
    CNullOutputPlugin output;
    EXPECT_EQ(output.GetSleepTiming(), 10);
    for (const auto& [fBuffer, fSleep] : CASES)
    {
        output.SetSleepTimingFromBufferDuration(fBuffer);
        EXPECT_EQ(output.GetSleepTiming(), fSleep);
    }
    EXPECT_EQ(output.GetFlagFactor(), 4.0);
    EXPECT_EQ(output.SetInformation(KX_AUDIO_OUTPUT_INFO_FLAG, L"-3"), 0);
    EXPECT_EQ(output.GetFlagFactor(), 2.0);
}
