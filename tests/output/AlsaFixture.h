#pragma once

#include "KxCoreLib/system/KxLog.h"
#include "interfaces/KxAudioFormat.h"
#include "output/CALSAPlugin.h"

#include <cstdint>
#include <deque>
#include <filesystem>
#include <gtest/gtest.h>
#include <string>
#include <vector>

// What libasound answers in place of the device. Functions are named without "snd_pcm_".
struct AlsaFaults
{
    std::string refused;             // this function fails with -EINVAL
    std::deque<long> writeResults;   // for the next calls of writei: an error, or the most frames to take
    std::deque<int> resumeResults;
    bool bAsleep = false;                // suspended with a full buffer, until it is prepared
    std::deque<int> parameterResults;    // of hw_params
    std::vector<unsigned> periodTimes;   // that were asked for
    const char* pSpeakers = nullptr;     // the names of the device's channels, as in "FL FR"
};
extern AlsaFaults g_alsaFaults;

// Hands out its bytes in pieces of given sizes, which repeat, and notes what it was asked for.
class PieceSource : public IKxAudioSource
{
public:
    PieceSource(std::vector<uint8_t> data, std::vector<int> pieces)
        : m_data(std::move(data)), m_pieces(std::move(pieces))
    {
    }
    int Read(void* pBuffer, int nBytes, uint32_t nContainerFormat, int nReserved) override;
    bool IsAtEnd() const { return m_nRead == m_data.size(); }

    uint32_t m_nContainerFormat = 0;
    int m_nAsked = 0;

private:
    std::vector<uint8_t> m_data;
    std::vector<int> m_pieces;
    size_t m_nRead = 0;
    size_t m_nPiece = 0;
};

// The ALSA output on devices that libasound itself provides: "cap" takes every format and writes it to a file;
// "only24", "only16", "float" and "r48" take one format or rate, "powers" only periods of a power of two. The settings
// are those of zone 0 and start with their defaults.
class AlsaTest : public testing::Test
{
protected:
    AlsaTest();
    ~AlsaTest() override;

    void Set(const wchar_t* pName, int nValue);
    void SetDevice(const wchar_t* pName);
    // Writes the source to its end and deletes the output, which drains the device.
    void PlayAll(std::unique_ptr<CALSAPlugin> pOutput, PieceSource& source);
    std::vector<uint8_t> GetCaptured(const char* pFile = "cap.raw") const;
    int CountLogged(const wchar_t* pText) const;
    bool HasLogged(const wchar_t* pText) const { return CountLogged(pText) > 0; }

    std::filesystem::path m_folder;
    CLogToStringItem m_log{64};
};

KxAudioFormat MakeFormat(uint32_t nContainer, uint32_t nRate, int nChannels, const GUID& guid = KX_SUBFORMAT_NONE,
                         uint32_t nMask = 0);
// Bytes that repeat late and differ from their neighbours.
std::vector<uint8_t> MakeNoise(size_t nBytes);
