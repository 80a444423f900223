#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/text/KxDllString.h"
#include "tests/UI/Screen.h"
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
    for (int nThread = 0; nThread < 4; ++nThread)
        threads.emplace_back(
            [&, nThread]
            {
                KxString strText;
                KxDllString text(strText);
                for (int i = nThread; !bStop; ++i)
                {
                    output.GetInformation(i % 16, &text);
                    output.DoCommand(i % 5, i / 5 % 2);
                    output.SetInformation(i % 2 ? KX_AUDIO_OUTPUT_INFO_ZONE : KX_AUDIO_OUTPUT_INFO_FLAG, L"0");
                    if (i % 16 == 0)
                        output.SetInformation(KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST, L"0");
                }
            });

    for (int nRound = 0; nRound < 6; ++nRound)
    {
        KxAudioFormat format = refused;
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

TEST_F(AlsaThreadsTest, PlaysOnWhileItsSettingsAreOpen)
{
    const TestScreen screen;
    const KxApp app;   // dialogs belong to a program that has one
    auto pOutput = std::make_unique<CALSAPlugin>();
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    KxAudioFormat format = stream;
    ASSERT_EQ(pOutput->Open(&format, &stream), 0);

    const std::vector<uint8_t> noise = MakeNoise(40000);
    std::atomic<bool> bOpen{true};
    size_t nPlayed = 0;
    std::thread player(
        [&]
        {
            for (; bOpen; ++nPlayed)
            {
                for (PieceSource source(noise, {9999}); !source.IsAtEnd();)
                    pOutput->Write(&source);
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            }
        });
    std::thread listener(
        []
        {
            const std::string dialog =
                TestScreen::Run("timeout 60 xdotool search --sync --onlyvisible --classname 'Velmora Popup Class'");
            const std::string at = "xdotool mousemove --window " + dialog + ' ';
            TestScreen::Run(at + "30 86 click 1");
            TestScreen::Run(at + "140 120 click 1 key Return");
        });
    EXPECT_EQ(pOutput->DoCommand(KX_AUDIO_OUTPUT_COMMAND_CONFIGURE, 0), 0);
    bOpen = false;
    listener.join();
    player.join();
    pOutput.reset();

    const std::vector<uint8_t> captured = GetCaptured();
    ASSERT_EQ(captured.size(), nPlayed * noise.size());
    for (size_t n = 0; n < nPlayed; ++n)
        ASSERT_EQ(std::memcmp(&captured[n * noise.size()], noise.data(), noise.size()), 0) << n;
}
