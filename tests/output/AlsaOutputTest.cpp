/*
 * Plays known bytes through CALSAPlugin and compares them with what the capture file of the device
 * received. The usual path is to choose device and settings, call Open, which changes the given
 * format to the one it will ask the source for, write until the source is at its end, and destroy
 * the output so that the device is drained before the file is read. Faults are queued in
 * g_alsaFaults just before the call that should meet them. Other tests check the device list, the
 * commands, the separate settings of zones and, under the address sanitizer, that playing
 * allocates no memory.
 */
#include "tests/output/AlsaFixture.h"

#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/text/KxDllString.h"

namespace
{

// Several of these sizes end inside a sample. A 16-bit stereo frame has 4 bytes, so the first read
// of 1 byte leaves a fragment that the output must keep and complete from the next read.
const std::vector<int> AWKWARD_PIECES = {1, 7, 4096, 3, 10001, 64, 333};

// The bytes of the source with its channels in ALSA's order.
std::vector<uint8_t> Reorder(const std::vector<uint8_t>& source, int nChannels, int nSampleSize)
{
    // The entry at a place of the device is the number of the source's channel that is heard
    // there. With six channels the device's third place takes channel 4, and the centre, channel
    // 2, moves to the fifth place. One and two channels keep their order. The source must hold
    // whole frames.
    std::vector<int> order = {0, 1, 2, 3, 4, 5, 6, 7};
    if (nChannels == 5)
        order = {0, 1, 3, 4, 2};
    if (nChannels == 6 || nChannels == 8)
        order = {0, 1, 4, 5, 2, 3, 6, 7};
    std::vector<uint8_t> device;
    for (auto frame = source.begin(); frame < source.end(); frame += nChannels * nSampleSize)
        for (size_t nChannel = 0; nChannel < size_t(nChannels); nChannel++)
        {
            const auto sample = frame + order[nChannel] * nSampleSize;
            device.insert(device.end(), sample, sample + nSampleSize);
        }
    return device;
}

// Turns each byte end for end: 0x01 becomes 0x80 and 0x69 becomes 0x96. The lowest bit is taken
// first and shifted up by those that follow.
std::vector<uint8_t> ReverseBits(std::vector<uint8_t> bytes)
{
    for (uint8_t& nByte : bytes)
    {
        uint8_t nReversed = 0;
        for (int nBit = 0; nBit < 8; nBit++)
            nReversed = uint8_t(nReversed << 1 | (nByte >> nBit & 1));
        nByte = nReversed;
    }
    return bytes;
}

}   // namespace

TEST_F(AlsaTest, EachFormatReachesTheDeviceBitForBit)
{
    struct Case
    {
        // The stored value of the setting. On a device that takes every format, 0 leads to the
        // same container as 1.
        int nSetting;
        uint32_t nContainer;
        int nSampleSize;
    };
    for (const Case& test : {Case{0, KX_CONTAINER_S32, 4},
                             {1, KX_CONTAINER_S32, 4},
                             {2, KX_CONTAINER_S24_PACKED, 3},
                             {3, KX_CONTAINER_S24_LOW, 4},
                             {4, KX_CONTAINER_S16, 2},
                             {5, KX_CONTAINER_FLOAT, 4},
                             {6, KX_CONTAINER_DOUBLE, 8}})
        for (const int nChannels : {1, 2, 5, 6, 8})
        {
            SCOPED_TRACE(testing::Message() << "setting " << test.nSetting << ", channels " << nChannels);
            Set(L"ALSA Output Format", test.nSetting);
            std::filesystem::remove(m_folder / "cap.raw");
            const std::vector<uint8_t> noise = MakeNoise(size_t(30000 * nChannels * test.nSampleSize));
            PieceSource source(noise, AWKWARD_PIECES);

            // The stream is described as 16 bits in every case, while the noise is already in the
            // container that the setting leads to. Open must put that container into the format,
            // since the source delivers its bytes as they are.
            KxAudioFormat format = MakeFormat(KX_CONTAINER_S16, 44100, nChannels);
            const KxAudioFormat stream = format;
            auto pOutput = std::make_unique<CALSAPlugin>();
            ASSERT_EQ(pOutput->Open(&format, &stream), 0);
            EXPECT_EQ(format.GetContainerFormat(), test.nContainer);
            // The output reorders the channels itself, so the source is still told the stream's
            // own positions.
            EXPECT_EQ(memcmp(format.m_aPositions, stream.m_aPositions, sizeof stream.m_aPositions), 0);
            PlayAll(std::move(pOutput), source);
            EXPECT_EQ(source.m_nContainerFormat, test.nContainer);
            EXPECT_TRUE(GetCaptured() == Reorder(noise, nChannels, test.nSampleSize));
        }
}

TEST_F(AlsaTest, DevicesNameTheSpeakersOfTheirChannels)
{
    struct Case
    {
        const char* pSpeakers;   // of the device, if it names them
        uint32_t nMask;          // of the stream; 0: the usual channels
        std::string heard;       // the numbers of the stream's channels, in the order of the device
    };
    // Take the row "FL FR RL RR FC LFE" with mask 0x60F. The mask names front left, front right,
    // centre, LFE, side left and side right as channels 0 to 5. The device has no side speakers,
    // so its rear ones take channels 4 and 5, and "014523" is heard. Without names, mask 0x37 has
    // the centre as channel 2 and the rear pair as 3 and 4; ALSA's usual order puts the rear
    // first, which gives "01342".
    for (const Case& test : {
             Case{"FL FR FC LFE RL RR", 0, "012345"},   // USB
             {"FL FR FC LFE SL SR", 0x3F, "012345"},
             {"FL FR RL RR FC LFE", 0x60F, "014523"},
             {"FL FR LFE FC RL RR", 0, "013245"},   // HDMI
             {"UNKNOWN UNKNOWN UNKNOWN UNKNOWN UNKNOWN UNKNOWN", 0, "014523"},
             {"UNKNOWN UNKNOWN UNKNOWN UNKNOWN UNKNOWN UNKNOWN UNKNOWN", 0x70F, "0123564"},   // PipeWire
             {"FL FR FC LFE RL RR SL SR", 0x63F, "01234567"},
             {"FL FR FC LFE SL SR RL RR", 0, "01236745"},
             {"FL FR FC LFE RL RR FLC FRC", 0xFF, "01234567"},
             {"FL FR SL SR FC LFE RC", 0x70F, "0156234"},
             {"FL FR RL RR LFE", 0x3B, "01342"},
             {"FL FR RC FC", 0x107, "0132"},
             {"FR FL", 0, "10"},
             {nullptr, 0x3, "01"},
             {nullptr, 0x7, "012"},
             {nullptr, 0x33, "0123"},
             {nullptr, 0x37, "01342"},
             {nullptr, 0x70F, "0156234"},
             {nullptr, 0x63F, "01452367"},
         })
    {
        SCOPED_TRACE(testing::Message() << (test.pSpeakers ? test.pSpeakers : "unnamed") << ", mask " << test.nMask);
        g_alsaFaults.pSpeakers = test.pSpeakers;
        std::filesystem::remove(m_folder / "cap.raw");
        const size_t nChannels = test.heard.size();
        std::vector<uint8_t> samples(4 * nChannels);
        // One frame of 32-bit samples, each with its channel's digit in the lowest byte and zeros
        // above it. The bytes of the capture that are not zero thus spell the order in which the
        // device got the channels.
        for (size_t i = 0; i < nChannels; i++)
            samples[4 * i] = uint8_t('0' + i);
        PieceSource source(samples, {1000});
        KxAudioFormat format = MakeFormat(KX_CONTAINER_S32, 48000, int(nChannels), KX_SUBFORMAT_NONE, test.nMask);
        const KxAudioFormat stream = format;
        auto pOutput = std::make_unique<CALSAPlugin>();
        ASSERT_EQ(pOutput->Open(&format, &stream), 0);
        PlayAll(std::move(pOutput), source);
        std::string heard;
        for (const uint8_t nByte : GetCaptured())
            if (nByte != 0)
                heard += char(nByte);
        EXPECT_EQ(heard, test.heard);
    }
}

TEST_F(AlsaTest, NativeDSDArrivesAsFourBytesOfEachChannel)
{
    Set(L"Output DSD", 1);
    for (const GUID& guid : {KX_SUBFORMAT_DSD_MSB, KX_SUBFORMAT_DSD_LSB})
        for (const int nChannels : {2, 6})
        {
            std::filesystem::remove(m_folder / "cap.raw");
            const std::vector<uint8_t> noise = MakeNoise(size_t(40000 * nChannels));
            PieceSource source(noise, AWKWARD_PIECES);
            // A container of 8 bits at 352800 is 352800 bytes a second for each channel. Four of
            // them make one sample for the device, hence the rate of 88200 in the log.
            KxAudioFormat format = MakeFormat(8, 352800, nChannels, guid);
            const KxAudioFormat stream = format;
            auto pOutput = std::make_unique<CALSAPlugin>();
            ASSERT_EQ(pOutput->Open(&format, &stream), 0);
            EXPECT_TRUE(HasLogged(L"Set sample rate 88200"));
            PlayAll(std::move(pOutput), source);

            std::vector<uint8_t> expected;
            // The source alternates the channels byte by byte, the device wants four bytes of one
            // channel together. In stereo, bytes 0 to 7 of the source are expected as 0, 2, 4, 6,
            // 1, 3, 5, 7.
            for (auto frame = noise.begin(); frame < noise.end(); frame += 4 * nChannels)
                for (int nChannel = 0; nChannel < nChannels; nChannel++)
                    for (int i = 0; i < 4; i++)
                        expected.push_back(frame[i * nChannels + nChannel]);
            // The device gets the first bit in time as the highest one, so a stream with the
            // lowest bit first arrives reversed. This must come before the padding below, because
            // the silence is 0x69 for both kinds and would turn into 0x96.
            if (guid == KX_SUBFORMAT_DSD_LSB)
                expected = ReverseBits(expected);
            // A period of 100 ms is 8820 samples of 4 bytes for each channel. In stereo that is
            // 70560 bytes; the 80000 bytes of noise fill one period and part of a second, so
            // 141120 are expected.
            const size_t nPeriodSize = 8820 * 4 * size_t(nChannels);
            expected.resize((expected.size() / nPeriodSize + 1) * nPeriodSize, 0x69);
            EXPECT_TRUE(GetCaptured() == expected) << "its own silence fills the last period";
        }
}

// A receiver falls silent, or plays noise, as soon as one marker is missing.
TEST_F(AlsaTest, DoPMarkersNeverBreak)
{
    SetDevice(L"only24");
    std::vector<uint8_t> samples(4 * 2 * 30000);   // 24 bits at the low end of 32, as the source gives them
    // Numbers the samples from 1 to 60000, which fits into 16 bits without wrapping, so a lost,
    // repeated or swapped sample shows. The third byte stays zero and is the place of the marker
    // that the output sets.
    uint16_t nNext = 1;
    for (size_t i = 0; i < samples.size(); i += 4, ++nNext)
        memcpy(&samples[i], &nNext, 2);
    PieceSource source(samples, AWKWARD_PIECES);

    KxAudioFormat format = MakeFormat(KX_CONTAINER_S24_PACKED, 176400, 2, KX_SUBFORMAT_DOP);
    const KxAudioFormat stream = format;
    auto pOutput = std::make_unique<CALSAPlugin>();
    ASSERT_EQ(pOutput->Open(&format, &stream), 0);
    EXPECT_TRUE(format.IsExtensible(KX_SUBFORMAT_DOP));
    EXPECT_EQ(format.GetContainerFormat(), uint32_t(KX_CONTAINER_S24_LOW));
    for (int i = 0; !source.IsAtEnd(); i++)
    {
        // Renewed for each Write, so short writes and errors fall into the middle of the data. The
        // odd counts matter: after 5 frames or 1 frame the next marker is the other one, and an
        // output that began each attempt with the same marker would fail here.
        g_alsaFaults.writeResults = {5, 1, -EPIPE, 1001, -EAGAIN};
        // Pauses on turns 4, 9, 14 and so on, which puts idle frames between the data. Their
        // markers have to continue the same alternation.
        pOutput->DoCommand(KX_AUDIO_OUTPUT_COMMAND_PAUSE, i % 5 == 4);
        pOutput->Write(&source);
    }
    // Emptied first, so that closing the device meets no leftover faults.
    g_alsaFaults = {};
    pOutput.reset();

    const std::vector<uint8_t> captured = GetCaptured();
    nNext = 1;
    int nIdle = 0;
    for (size_t i = 0; i < captured.size(); i += 4)
    {
        const uint16_t nData = uint16_t(captured[i] | captured[i + 1] << 8);
        // A stereo frame takes 8 bytes and both of its samples carry the same marker. Byte 0 is in
        // frame 0 and wants 0x05, byte 12 is in frame 1 and wants 0xFA.
        ASSERT_EQ(captured[i + 2], i / 8 % 2 == 0 ? 0x05 : 0xFA) << "sample " << i / 4;
        // A sample of the stream may look like silence.
        if (nData == nNext)
        {
            ++nNext;
            continue;
        }
        // The idle pattern 0x6969 is 26985, a number that the samples reach too. Should silence
        // come just before that sample, the two trade places in this count, and the total is still
        // right.
        ASSERT_EQ(nData, 0x6969) << "sample " << i / 4;
        ++nIdle;
    }
    // Every one of the 60000 samples was found once and in order, so the next would be 60001.
    EXPECT_EQ(nNext, uint16_t(samples.size() / 4 + 1));
    EXPECT_GT(nIdle, 0);
}

TEST_F(AlsaTest, BitstreamOpensTheDeviceInDigitalMode)
{
    const std::vector<uint8_t> noise = MakeNoise(40000);
    // The first device takes arguments for the channel status and the second takes none. Both have
    // to end up with the same bytes.
    for (const wchar_t* pDevice : {L"digital:CARD=x", L"cap"})
    {
        SetDevice(pDevice);
        Set(L"ALSA Output Format", 4);
        PieceSource source(noise, AWKWARD_PIECES);
        KxAudioFormat format = MakeFormat(KX_CONTAINER_S16, 48000, 2, KX_SUBFORMAT_SPDIF);
        const KxAudioFormat stream = format;
        auto pOutput = std::make_unique<CALSAPlugin>();
        ASSERT_EQ(pOutput->Open(&format, &stream), 0);
        EXPECT_TRUE(format.IsSPDIF());
        PlayAll(std::move(pOutput), source);
    }
    // The device builds its file's name from the four AES arguments, so finding the data under
    // this name also shows which values the output passed when it opened the device.
    EXPECT_TRUE(GetCaptured("aes-6-130-0-2.raw") == noise);
    EXPECT_TRUE(GetCaptured() == noise) << "a device without channel status plays it under its plain name";
    EXPECT_TRUE(HasLogged(L"will try in normal mode"));
}

TEST_F(AlsaTest, RefusesWhatTheDeviceCannotPlayAndStaysUsable)
{
    struct Case
    {
        const wchar_t* pDevice;
        bool bOutputDSD;
        KxAudioFormat format;
        // A part of the message expected in the log. Open answers -1 in all these cases, so the
        // log has to tell the reason.
        const wchar_t* pLogged;
    };
    const KxAudioFormat pcm = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    const Case CASES[] = {
        {L"none", false, pcm, L"Opening audio device none failed"},
        {L"r48", false, pcm, L"Failed to set desired sample rate (44100), Invalid argument. Supported = 48000"},
        {L"r48", false, MakeFormat(KX_CONTAINER_S16, 48000, 6), L"Supported = 2"},
        {L"only16", false, MakeFormat(KX_CONTAINER_S24_PACKED, 176400, 2, KX_SUBFORMAT_DOP_FIXED_MARKER),
         L"Failed to set a supported bitdepth"},
        {L"only16", true, MakeFormat(8, 352800, 2, KX_SUBFORMAT_DSD_LSB), L"Failed to set DSD bitstreaming"},
        {L"cap", false, MakeFormat(8, 352800, 2, KX_SUBFORMAT_DSD_LSB), L"OR DoP format support!"},
        {L"cap", true, MakeFormat(KX_CONTAINER_S16, 352800, 2, KX_SUBFORMAT_DSD_LSB), L"Unsupported DSD input format"},
        {L"cap", false, MakeFormat(KX_CONTAINER_S16, 44100, 2, KX_SUBFORMAT_7), L"Unsupported input format"},
        {L"cap", false, MakeFormat(KX_CONTAINER_S16, 44100, 10000), L"Unsupported input format"},
        {L"cap", false, MakeFormat(0xC000, 44100, 65504), L"Unsupported input format"},
    };
    // One object goes through all the cases, so whatever a refused stream left behind would show
    // in the next ones.
    auto pOutput = std::make_unique<CALSAPlugin>();
    for (const Case& test : CASES)
    {
        SCOPED_TRACE(testing::PrintToString(test.pLogged));
        SetDevice(test.pDevice);
        Set(L"Output DSD", test.bOutputDSD);
        KxAudioFormat format = test.format;
        EXPECT_EQ(pOutput->Open(&format, &test.format), -1);
        EXPECT_FALSE(format.IsExtensible(KX_SUBFORMAT_DOP_FIXED_MARKER)) << "it is described as it would leave";
        EXPECT_TRUE(HasLogged(test.pLogged));
        PieceSource source(MakeNoise(100), {100});
        EXPECT_EQ(pOutput->Write(&source), 0);
        EXPECT_EQ(pOutput->GetPlayed(), 0);
    }

    // Nothing of the refused streams is left.
    Set(L"Output DSD", 1);
    SetDevice(L"cap");
    // A DSD stream is refused at its rate, and the same object then opens PCM. Any reordering or
    // bit reversal still set from the first attempt would change the noise, which has to arrive
    // untouched.
    KxAudioFormat dsd = MakeFormat(8, 352800, 2, KX_SUBFORMAT_DSD_LSB), format = pcm;
    g_alsaFaults.refused = "hw_params_set_rate";
    EXPECT_EQ(pOutput->Open(&dsd, &pcm), -1);
    g_alsaFaults = {};
    ASSERT_EQ(pOutput->Open(&format, &pcm), 0);
    // Whole frames, 1000 of 8 bytes, as the default setting plays this stream in 32 bits. A single
    // Write can therefore take everything and leave no fragment.
    const std::vector<uint8_t> noise = MakeNoise(8000);
    PieceSource source(noise, {8000});
    EXPECT_EQ(pOutput->Write(&source), 8000);
    EXPECT_EQ(pOutput->GetPlayed(), 8000);
    pOutput.reset();
    EXPECT_TRUE(GetCaptured() == noise);
}

TEST_F(AlsaTest, FailsCleanlyWhereverTheDeviceRefuses)
{
    // The same object is used throughout, so each refusal meets an output that is still open from
    // the turn before, and each successful Open follows a failed one.
    CALSAPlugin output;
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    for (const char* pFunction :
         {"hw_params_any", "hw_params_set_access", "hw_params_set_format", "hw_params_set_rate",
          "hw_params_set_channels", "hw_params", "hw_params_get_buffer_size", "sw_params", "prepare"})
    {
        SCOPED_TRACE(pFunction);
        KxAudioFormat format = stream;
        g_alsaFaults.refused = pFunction;
        EXPECT_EQ(output.Open(&format, &stream), -1);
        g_alsaFaults.refused.clear();
        // Gets the format as the failed attempt left it, so that attempt must not spoil it for
        // another try.
        EXPECT_EQ(output.Open(&format, &stream), 0);
    }
}

TEST_F(AlsaTest, HalvesThePeriodWhileTheDriverBreaksOff)
{
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    KxAudioFormat format = stream;
    CALSAPlugin output;
    // Two attempts fail and the third finds the queue empty and reaches the library. The periods
    // asked for, in microseconds, halve from 100000 to 50000 to 25000.
    g_alsaFaults.parameterResults = {-EPIPE, -EPIPE};
    EXPECT_EQ(output.Open(&format, &stream), 0);
    EXPECT_EQ(g_alsaFaults.periodTimes, (std::vector<unsigned>{100000, 50000, 25000}));
    EXPECT_EQ(output.GetSleepTiming(), 5);

    g_alsaFaults = {};
    // More errors than there are attempts, so the output has to give up by itself. Five requests
    // take the halving from 100000 down to 6250.
    g_alsaFaults.parameterResults.assign(100, -EPIPE);
    EXPECT_EQ(output.Open(&format, &stream), -1);
    EXPECT_EQ(g_alsaFaults.periodTimes.size(), 5u);

    g_alsaFaults = {};
    Set(L"Period Time", 0);
    EXPECT_EQ(output.Open(&format, &stream), 0);
    EXPECT_EQ(g_alsaFaults.periodTimes, (std::vector<unsigned>{100000})) << "a quarter of the buffer time";
}

TEST_F(AlsaTest, LosesAndRepeatsNothingWhenWritesFail)
{
    // The first resume is told to try again and the second that the driver cannot do it, which
    // leaves prepare as the way on. Later calls find the queue empty and succeed.
    g_alsaFaults.resumeResults = {-EAGAIN, -ENOSYS};
    const std::vector<uint8_t> noise = MakeNoise(400000);
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    // Positive numbers are short writes, 0 takes nothing and negative ones are errors. The last
    // list is long enough that a Write which retries without limit would get through all of it.
    for (const std::deque<long>& faults : {std::deque<long>{100, -EPIPE, 100, -EPIPE},
                                           {-ESTRPIPE, 7},
                                           {50, -EAGAIN},
                                           {0, 0, 13},
                                           {20, -ENODEV},
                                           std::deque<long>(50, -EPIPE)})
    {
        SCOPED_TRACE(faults.back());
        std::filesystem::remove(m_folder / "cap.raw");
        KxAudioFormat format = stream;
        Set(L"ALSA Output Format", 4);
        auto pOutput = std::make_unique<CALSAPlugin>();
        ASSERT_EQ(pOutput->Open(&format, &stream), 0);
        // With frames of 4 bytes, 9999 leaves 3 bytes over, so a fragment is waiting while the
        // errors are handled.
        PieceSource source(noise, {9999});
        int64_t nPlayed = 0;
        // Turns go in rounds of four: the first meets the faults, the other three do not. The loop
        // may stop only between rounds, so if the source ends during a faulty turn, three clean
        // writes remain to deliver what was held back.
        for (int i = 0; !source.IsAtEnd() || i % 4 != 0; i++)
        {
            if (i % 4 == 0)
                g_alsaFaults.writeResults = faults;
            pOutput->Write(&source);
            // Summed after each Write. Bytes counted twice after a retry, or forgotten after an
            // error, would make the total differ from the size of the noise.
            nPlayed += pOutput->GetPlayed();
            // Faults that this Write did not use must not spill into the clean turns.
            g_alsaFaults.writeResults.clear();
        }
        EXPECT_EQ(nPlayed, int64_t(noise.size()));
        pOutput.reset();
        EXPECT_TRUE(GetCaptured() == noise);
    }
    EXPECT_TRUE(HasLogged(L"xrun_recovery EPIPE underrun"));
    EXPECT_TRUE(HasLogged(L"xrun_recovery ESTRPIPE"));
    EXPECT_TRUE(HasLogged(L"Write Error: EAGAIN"));
    EXPECT_TRUE(HasLogged(L"Write Error: Recovery"));
}

TEST_F(AlsaTest, TellsOnceThatTheDeviceIsGone)
{
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    KxAudioFormat format = stream;
    CALSAPlugin output;
    ASSERT_EQ(output.Open(&format, &stream), 0);
    PieceSource source(MakeNoise(80000), {4000});
    for (int nTime = 1; nTime <= 2; nTime++)
    {
        // One error for each of the ten writes below. A Write that tried more than once would
        // empty the queue early, and a later one would then succeed where 0 is expected.
        g_alsaFaults.writeResults.assign(10, -ENODEV);
        for (int i = 0; i < 10; i++)
            EXPECT_EQ(output.Write(&source), 0);
        EXPECT_EQ(CountLogged(L"Write Error"), nTime);
        EXPECT_EQ(CountLogged(L"WriteSoundData"), 3 * nTime) << "with the start and the end of the message";
        // The queue is empty, so the device is back. This success also makes the next loss a new
        // one, which is reported again in the second round.
        EXPECT_GT(output.Write(&source), 0);
    }
}

TEST_F(AlsaTest, TheBufferIsNeitherTooShortNorTooLong)
{
    struct Case
    {
        int nBufferTime, nPeriodTime;   // as they are stored
        double fLeast, fMost;           // seconds
        const wchar_t* pDevice = L"cap";
    };
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    // Times are in microseconds. A buffer of 400 is raised to 20 ms, whatever the period. On
    // "powers", 100 ms of 16-bit stereo would be 17640 bytes, which lies between the possible
    // periods of 16384 and 32768, so the buffer can only come near the 400 ms asked for.
    for (const Case& test : {Case{400'000, 100'000, 0.399, 0.401},
                             {0, 100'000, 0.2, 0.51},   // the device chooses, but a pause must not come late
                             {-1, 100'000, 0.2, 0.51},
                             {0, 1, 0.0199, 0.51},
                             {400, 100'000, 0.0199, 0.0201},
                             {400, 1, 0.0199, 0.0201},
                             {400'000, 100'000, 0.35, 0.45, L"powers"},   // no period divides what the settings say
                             {50'000, 100'000, 0.04, 0.06, L"powers"}})
    {
        SCOPED_TRACE(testing::Message() << test.nBufferTime << ", " << test.nPeriodTime);
        SetDevice(test.pDevice);
        Set(L"Buffer Time", test.nBufferTime);
        Set(L"Period Time", test.nPeriodTime);
        KxAudioFormat format = stream;
        CALSAPlugin output;
        ASSERT_EQ(output.Open(&format, &stream), 0);
        PieceSource source(MakeNoise(100), {100});
        output.Write(&source);
        // The first Write finds the buffer empty and asks the source for as much as fits, even
        // though the source has just 100 bytes. In 32-bit stereo, 141120 bytes at 352800 a second
        // are 0.4 seconds.
        const double fBuffer = double(source.m_nAsked) / format.m_nAverageBytesPerSecond;
        EXPECT_GE(fBuffer, test.fLeast);
        EXPECT_LE(fBuffer, test.fMost);
    }
}

TEST_F(AlsaTest, GoesOnAfterASleepAndOddCalls)
{
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    KxAudioFormat format = stream;
    Set(L"ALSA Output Format", 4);
    auto pOutput = std::make_unique<CALSAPlugin>();
    ASSERT_EQ(pOutput->Open(&format, &stream), 0);
    const std::vector<uint8_t> noise = MakeNoise(8000);
    PieceSource source(noise, {4000});
    EXPECT_EQ(pOutput->Write(&source), 4000);
    EXPECT_EQ(pOutput->Write(nullptr), 0);
    // From here the state is suspended and no room is free until the output calls prepare. The
    // 4000 bytes below can be written only if it does so within this one call.
    g_alsaFaults.bAsleep = true;
    EXPECT_EQ(pOutput->Write(&source), 4000);

    EXPECT_EQ(pOutput->Open(nullptr, &stream), -1);
    // An open output would answer a Write during a pause with the silence it wrote, so 0 shows
    // that the pause does not hide a device that is still open.
    pOutput->DoCommand(KX_AUDIO_OUTPUT_COMMAND_PAUSE, 1);
    EXPECT_EQ(pOutput->Write(&source), 0) << "any failing Open leaves the output closed";
    EXPECT_TRUE(GetCaptured() == noise);
}

TEST_F(AlsaTest, PausePlaysSilenceAndAsksForNothing)
{
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    KxAudioFormat format = stream;
    auto pOutput = std::make_unique<CALSAPlugin>();
    ASSERT_EQ(pOutput->Open(&format, &stream), 0);
    const std::vector<uint8_t> noise = MakeNoise(4000);
    PieceSource source(noise, {4000});

    EXPECT_EQ(pOutput->DoCommand(KX_AUDIO_OUTPUT_COMMAND_PAUSE, 1), 0);
    // Write reports the bytes of silence it gave to the device, while GetPlayed stays at 0,
    // because it counts the bytes of the stream.
    const int nSilence = pOutput->Write(&source);
    EXPECT_GT(nSilence, 0);
    EXPECT_EQ(source.m_nAsked, 0);
    EXPECT_EQ(pOutput->GetPlayed(), 0);
    EXPECT_EQ(pOutput->DoCommand(KX_AUDIO_OUTPUT_COMMAND_PAUSE, 0), 0);
    EXPECT_EQ(pOutput->Write(&source), 4000);
    EXPECT_EQ(pOutput->GetPlayed(), 4000);

    pOutput.reset();
    // Nothing but that silence may stand before the noise, and for PCM it consists of zeros.
    std::vector<uint8_t> expected(size_t(nSilence), 0);
    expected.insert(expected.end(), noise.begin(), noise.end());
    EXPECT_TRUE(GetCaptured() == expected);
}

TEST_F(AlsaTest, OffersItsDevicesAndKeepsTheChosenOne)
{
    CALSAPlugin output;
    KxString text;
    KxDllString answer(text);
    // The first part of the answer is a list split at \1: the index of the chosen device, then the
    // names. Entry n is therefore the device with index n - 1, a shift that all the indices below
    // take into account.
    const auto getDevices = [&]
    {
        EXPECT_EQ(output.GetInformation(KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST, &answer), 0);
        KxStringArray names;
        names.Split(text.TakeLengthPrefixed(L"", true), L"\1", false, false);
        return names;
    };
    const KxStringArray before = getDevices();
    const int nCap = before.Find(L"cap", true);
    ASSERT_GT(nCap, 0);
    EXPECT_EQ(KxString::TextToInt(before[0]), nCap - 1) << "the chosen device's index comes first";
    EXPECT_EQ(before.Find(L"null", true), -1);
    // Looks in what is left of the answer after the names. The configured description holds a
    // slash, a line break and a backslash; they arrive as nothing, as ". " and as "/".
    EXPECT_GE(text.Find(L"SPDIF. /File"), 0) << testing::PrintToString(text.GetText());

    // Any device but the chosen one: entry 2 if "cap" is entry 1, otherwise entry 1.
    const int nOther = nCap == 1 ? 2 : 1;
    EXPECT_EQ(output.SetInformation(KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST, FormatString(L"%d", nOther - 1)), 0);
    EXPECT_EQ(CALSASettings::Load(0).m_device, before[nOther]);
    EXPECT_EQ(KxString::TextToInt(getDevices()[0]), nOther - 1);
    EXPECT_EQ(output.SetInformation(KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST, L"1000"), -1);
    EXPECT_EQ(CALSASettings::Load(0).m_device, before[nOther]) << "an unknown choice is not stored";
}

TEST_F(AlsaTest, AnswersInformationAndCommands)
{
    CALSAPlugin output;
    KxString text;
    KxDllString answer(text);
    EXPECT_EQ(output.GetInformation(KX_AUDIO_OUTPUT_INFO_NAME, &answer), 0);
    EXPECT_EQ(text, L"ALSA");
    // Pairs of the number asked for and the answer, which comes as the return value.
    const int EXPECTED[][2] = {{1, 1}, {2, 0}, {3, 1}, {4, -1}, {5, -1}, {8, 1}, {9, 16}, {12, -1}, {14, 2}, {99, -1}};
    for (const auto& [nInfo, nAnswer] : EXPECTED)
        EXPECT_EQ(output.GetInformation(nInfo, &answer), nAnswer) << nInfo;
    EXPECT_EQ(text, L"ALSA") << "the others write no text";
    const int COMMANDS[][2] = {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, -1}, {5, -1}};   // 4 has no display for its dialog
    for (const auto& [nCommand, nAnswer] : COMMANDS)
        EXPECT_EQ(output.DoCommand(nCommand, 0), nAnswer) << nCommand;
    EXPECT_EQ(output.SetInformation(6, L"1"), -1);
}

TEST_F(AlsaTest, FollowsItsZoneAndWhatIsChosenElsewhere)
{
    CALSAPlugin output;
    KxString name;
    KxDllString answer(name);
    EXPECT_EQ(output.GetInformation(KX_AUDIO_OUTPUT_INFO_NAME, &answer), 0);
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S16, 44100, 2);
    // Tells by its container which device was opened: 32 bits for "cap", S24_LOW for "only24" and
    // 16 bits for "only16". 0 means that Open failed.
    const auto open = [&]
    {
        KxAudioFormat format = stream;
        return output.Open(&format, &stream) == 0 ? format.GetContainerFormat() : 0;
    };
    EXPECT_EQ(open(), uint32_t(KX_CONTAINER_S32));

    EXPECT_EQ(output.SetInformation(KX_AUDIO_OUTPUT_INFO_ZONE, L"2"), 0);
    KxRegistryKey zone(L"Zones\\2\\ALSA", false, 0);
    // Written straight into the settings of zone 2, past the output. Each Open has to read them
    // again to notice.
    for (const auto& [pDevice, nFormat] : {std::pair(L"only24", KX_CONTAINER_S24_LOW), {L"only16", KX_CONTAINER_S16}})
    {
        EXPECT_TRUE(zone.SetString(L"Output Descriptor", pDevice));
        EXPECT_EQ(open(), uint32_t(nFormat));
    }
    EXPECT_EQ(output.SetInformation(KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST, L"999"), -1);
    EXPECT_EQ(open(), uint32_t(KX_CONTAINER_S32)) << "not the default device";
    EXPECT_EQ(CALSASettings::Load(2).m_device, L"only16");
    EXPECT_EQ(output.SetInformation(KX_AUDIO_OUTPUT_INFO_ZONE, L"3"), 0);
    EXPECT_TRUE(KxRegistryKey(L"Zones\\3\\ALSA", false, 0).SetString(L"Output Descriptor", L"only16"));
    EXPECT_EQ(open(), uint32_t(KX_CONTAINER_S16)) << "the choice for another room";
    EXPECT_EQ(output.SetInformation(KX_AUDIO_OUTPUT_INFO_ZONE, L"2"), 0);
    // The output has used this zone before with another device, and it must go by what is stored
    // now.
    EXPECT_TRUE(zone.SetString(L"Output Descriptor", L"only24"));
    EXPECT_EQ(open(), uint32_t(KX_CONTAINER_S24_LOW)) << "not what was chosen last";
    EXPECT_EQ(output.SetInformation(KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST, L"0"), 0);
    EXPECT_NE(CALSASettings::Load(2).m_device, L"only24");
    EXPECT_EQ(CALSASettings::Load(0).m_device, L"cap") << "the settings of another room";
}

#ifdef __SANITIZE_ADDRESS__

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*pOnMalloc)(const volatile void*, size_t),
                                                         void (*pOnFree)(const volatile void*));
// One counter for each thread, so what other threads allocate is left out. It is global because
// the hook below is a plain function pointer and cannot capture a local variable.
static thread_local int g_nAllocations = 0;

// An allocation on the playing thread may wait for a lock that a thread of lower priority holds.
TEST_F(AlsaTest, SteadyPlaybackAllocatesNothing)
{
    const KxAudioFormat stream = MakeFormat(KX_CONTAINER_S24_PACKED, 176400, 2, KX_SUBFORMAT_DOP);
    KxAudioFormat format = stream;
    CALSAPlugin output;
    ASSERT_EQ(output.Open(&format, &stream), 0);
    PieceSource source(MakeNoise(10'000'000), AWKWARD_PIECES);
    // Pauses on every tenth turn, so the way into silence and back is measured as well as plain
    // playing.
    const auto play = [&]
    {
        for (int i = 0; i < 50; i++)
        {
            output.DoCommand(KX_AUDIO_OUTPUT_COMMAND_PAUSE, i % 10 == 0);
            output.Write(&source);
            output.GetPlayed();
        }
    };
    // A first run lets buffers grow to their final size. The second run repeats the same calls,
    // and it alone is counted.
    play();
    __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { ++g_nAllocations; },
                                              [](const volatile void*) {});
    // Set after the hooks are in place, so nothing that happened while installing them is counted.
    g_nAllocations = 0;
    play();
    EXPECT_EQ(g_nAllocations, 0);
}

#endif
