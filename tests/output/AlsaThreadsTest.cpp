/*
 * Four threads query and command one CALSAPlugin while the main thread opens it and plays through
 * it, which must neither crash nor hang.
 */
#include "KxCoreLib/text/KxDllString.h"
#include "tests/output/AlsaFixture.h"

#include <thread>

class AlsaThreadsTest : public AlsaTest
{
};

TEST_F(AlsaThreadsTest, PlaysAndOpensWhileOthersAskAndCommand)
{
    CALSAPlugin output;
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, 44100, 2),
                        refused = MakeFormat(16, 44100, 2, KX_SUBFORMAT_7);
    std::atomic<bool> bStop{false};
    std::vector<std::thread> threads;
    for (int nThread = 0; nThread < 4; nThread++)
        threads.emplace_back(
            [&, nThread]
            {
                KxString text;
                KxDllString answer(text);
                // The thread number shifts the start, so the threads make different calls. Each
                // command comes with both values: i = 3 gives command 3 with 0, i = 8 gives it
                // with 1.
                for (int i = nThread; !bStop; i++)
                {
                    output.GetInformation(i % 16, &answer);
                    output.DoCommand(i % 5, i / 5 % 2);
                    output.SetInformation(i % 2 ? KX_AUDIO_OUTPUT_INFO_ZONE : KX_AUDIO_OUTPUT_INFO_FLAG, L"0");
                    if (i % 16 == 0)
                        output.SetInformation(KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST, L"0");
                }
            });

    for (int nRound = 0; nRound < 6; nRound++)
    {
        KxAudioFormat format = refused;
        // A refused format must leave the object fit for the next Open. ASSERT would return here
        // and destroy joinable threads, which ends the process.
        EXPECT_EQ(output.Open(&format, &stream), -1);
        format = stream;
        EXPECT_EQ(output.Open(&format, &stream), 0);
        PieceSource source(MakeNoise(400000), {9999});
        while (!source.IsAtEnd())
        {
            output.Write(&source);
            output.GetPlayed();
            output.GetSleepTiming();
        }
    }
    bStop = true;
    for (std::thread& thread : threads)
        thread.join();
}
