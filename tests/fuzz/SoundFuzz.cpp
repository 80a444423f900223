// Feeds damaged recordings to the readers of DSD and wave files and damaged frames to the DST decoder.
//
//     cmake --preset fuzz && cmake --build --preset fuzz --target fuzz_sound
//     build/fuzz/bin/fuzz_sound -max_total_time=600
//
// An input changes a sound file in places: the first byte picks the file and the output, the next two cut it, and then
// come groups of an offset (two bytes) and a value.

#include "KxCoreLib/files/KxFilename.h"
#include "host/WavFile.h"
#include "output/dsd/CDSDFile.h"
#include "output/dsd/DstFrame.h"
#include "tests/output/dsd/DsdFiles.h"
#include "tests/output/dsd/DstEncoder.h"
#include "tests/output/dsd/MemoryReader.h"

#include <stdexcept>
#include <sys/mman.h>
#include <unistd.h>

namespace
{

constexpr int FS44 = 4;   // short frames: the header matters here
// Bytes of one frame for two channels: 2 * 4 * 588 bits / 8 = 588.
constexpr int FRAME = 2 * FS44 * 588 / 8;

struct Recording
{
    const wchar_t* pName;   // null: one frame
    Bytes bytes;
    // An offset has two bytes, so changes reach at most 65535 bytes past this point. For the discs
    // it skips the first 510 sectors.
    size_t nFirst;   // where the changes begin
};

Bytes MakeFrame()
{
    const DstTable filter{{-90, -40, -20, -10, -5}, 2, 3};
    const DstTable ptable{{100, 50, 20, 5}, 0, 3};
    const DstFrameSource source{2,
                                FS44,
                                {{{{130}, {0, 1}}, {{}, {1}}}},
                                {{{{8, 100}, {0, 1, 0}}}, true},
                                {filter, filter},
                                {ptable, ptable},
                                {true, false}};
    return EncodeDstFrame(source, MakeDsd(2, FRAME / 2));
}

Bytes MakeWave()
{
    // The numbers fit together: 2 channels of 24 bits make blocks of 6 bytes, and 48000 * 6 =
    // 288000 bytes a second. The 600 bytes of data are 100 blocks.
    const Bytes format = LittleEndian(1, 2) + LittleEndian(2, 2) + LittleEndian(48000, 4) + LittleEndian(288000, 4) +
                         LittleEndian(6, 2) + LittleEndian(24, 2);
    return ToBytes("RIFF----WAVEds64") + LittleEndian(16, 4) + Bytes(16) + ToBytes("fmt ") + LittleEndian(16, 4) +
           format + ToBytes("data") + LittleEndian(600, 4) + Bytes(600, 0x11);
}

std::vector<Recording> MakeRecordings()
{
    const Bytes frame = MakeFrame();
    // 4704 bytes a channel make a frame of 9408 bytes, so the loop below cuts the sound into three
    // frames.
    const Bytes sound = MakeDsd(2, 3 * 4704);
    std::vector<Bytes> frames;
    for (auto p = sound.begin(); p != sound.end(); p += 9408)
        frames.emplace_back(p, p + 9408);
    const std::vector<DiscArea> areas = {{2, {frames, frames}}, {2, {frames}}};
    // The order matters: TURNS picks by index, and the wave file must stay last, because the fuzz
    // target knows it by its place.
    return {
        {nullptr, frame, 0},
        {L"/a.dff", MakeDsdiff(2, 44100 * 64, "DSD ", MakeDsd(2, 600)), 0},
        {L"/a.dff", MakeDsdiff(2, 44100 * FS44, "DST ", MakeDstSound({frame, frame, frame})), 0},
        {L"/a.dsf", MakeDsf(2, 44100 * 64, MakeDsd(2, 600), {256, 1, -1, ToBytes("ID3")}), 0},
        {L"/a.iso", MakeDisc(2048, areas), 510 * 2048},
        {L"/a.iso", MakeDisc(2064, areas), 510 * 2064},
        {L"/a.wav", MakeWave(), 0},
    };
}

void DecodeFrame(const Bytes& frame)
{
    DstFrameState state;
    DSTDecoderInit(state, 2, FS44);
    // Has room for exactly one frame of the channels and rate that the decoder was set up with.
    uint8_t output[FRAME];
    DSTDecodeFrame(state, frame.data(), output, 0, int(frame.size()));
    DSTDecoderClose(state);
}

void PlayFile(const wchar_t* pName, Bytes bytes, unsigned nMode)
{
    constexpr uint32_t FRAMES = 300;
    CDSDFile file;
    if (!file.Open(new MemoryReader(std::move(bytes)), true, nMode, 0, pName, nullptr))
        return;
    // The size of a block is known only once the file is open.
    Bytes output(FRAMES * file.GetOutputFormat().m_nBlockAlign);
    // Plays from the middle first and then goes back to the start, so that seeking is tried both
    // ways.
    for (double milliseconds : {file.GetDurationMs() / 2, 0.0})
    {
        file.Seek(milliseconds);
        for (int i = 0; i < 10 && file.Read(output.data(), FRAMES); i++)
            file.Read(output.data(), FRAMES / 2, true);
    }
    KxBuffer tag;
    file.ReadID3Tag(tag);
    file.WriteID3Tag(tag);
}

void PlayWave(const Bytes& bytes)
{
    const int nFile = memfd_create("a.wav", 0);
    if (write(nFile, bytes.data(), bytes.size()) == ssize_t(bytes.size()))
    {
        try
        {
            // WavFile wants a path, and this one leads to the file in memory. Opening it starts at
            // offset 0, so nothing has to be rewound after the write. The descriptor must stay
            // open until then.
            WavFile file("/proc/self/fd/" + std::to_string(nFile));
            Bytes output(4000);
            for (const uint32_t nContainer :
                 {KX_CONTAINER_ANY, KX_CONTAINER_S16, KX_CONTAINER_S24_LOW, KX_CONTAINER_FLOAT})
                file.Read(output.data(), int(output.size()) / 8, nContainer, 1);
        }
        catch (const std::runtime_error&)   // no wave file
        {
        }
    }
    close(nFile);
}

}   // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* pData, size_t nSize)
{
    // Built once for all inputs; each input changes a copy.
    static const std::vector<Recording> recordings = MakeRecordings();
    if (nSize < 3)
        return 0;
    // Frames are quick; threads that decode them are not.
    constexpr uint8_t TURNS[16] = {0, 0, 0, 0, 6, 6, 1, 1, 3, 3, 3, 4, 4, 5, 5, 2};
    // The low four bits pick the recording and the top three the output: 0x69 gives TURNS[9] = 3,
    // the DSF file, with mode 3.
    const Recording& recording = recordings[TURNS[pData[0] % 16]];
    Bytes bytes = recording.bytes;
    // Zero leaves the file whole. Other values count from nFirst, and the minimum keeps the file
    // from growing.
    if (const size_t nCut = size_t(pData[1] << 8 | pData[2]))
        bytes.resize(std::min(bytes.size(), recording.nFirst + nCut));
    // An incomplete group at the end is ignored, as are offsets behind the cut.
    for (size_t i = 3; i + 3 <= nSize; i += 3)
    {
        const size_t nOffset = recording.nFirst + size_t(pData[i] << 8 | pData[i + 1]);
        if (nOffset < bytes.size())
            bytes[nOffset] = pData[i + 2];
    }
    // The wave file has a name too, so it must be sorted out before the test of pName.
    if (&recording == &recordings.back())
        PlayWave(bytes);
    else if (recording.pName)
        PlayFile(recording.pName, std::move(bytes), pData[0] >> 5);
    else
        DecodeFrame(bytes);
    return 0;
}
