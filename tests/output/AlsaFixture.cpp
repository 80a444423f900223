/*
 * Gives each test an ALSA of its own: the constructor writes a configuration whose devices end in
 * files, points ALSA at it, and resets the faults and the settings of zone 0. A test then plays a
 * PieceSource through the output and reads back what the device's file received. The home folder
 * is shared by the whole process, so the destructor removes the captures before another test could
 * read them.
 */
#include "tests/output/AlsaFixture.h"

#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/system/KxTools.h"
#include "tests/TemporaryHome.h"

#include <algorithm>
#include <fstream>
#include <random>

namespace
{

// Without the system's own files, which ALSA reads last: PipeWire's name another default device.
constexpr const char* CONFIGURATION = R"(</usr/share/alsa/alsa.conf>
!@hooks []
pcm.!default { type plug slave.pcm "cap" }
pcm.cap { type file slave.pcm { type null } file "FOLDER/cap.raw" format "raw" hint { show on description "S/PDIF
\\File" } }
pcm.pulse { type pulse }
pcm.only24 { type plug slave { pcm "cap" format S24_LE } }
pcm.only16 { type plug slave { pcm "cap" format S16_LE } }
pcm.float { type plug slave { pcm "cap" format FLOAT_LE } }
pcm.r48 { type plug slave { pcm "cap" rate 48000 channels 2 } }
pcm.digital {
    @args [ CARD AES0 AES1 AES2 AES3 ]
    @args.CARD { type string }
    @args.AES0 { type integer default 0 }
    @args.AES1 { type integer default 0 }
    @args.AES2 { type integer default 0 }
    @args.AES3 { type integer default 0 }
    type file
    slave.pcm { type null }
    file { @func concat strings [ "FOLDER/aes-" $AES0 "-" $AES1 "-" $AES2 "-" $AES3 ".raw" ] }
    format "raw"
}
)";

// The tools library stays loaded, so all tests of a process share their settings.
const std::filesystem::path& GetHome()
{
    static const TemporaryHome home;
    KxTools::GetTools(true);
    return home.GetFolder();
}

}   // namespace

int PieceSource::Read(void* pBuffer, int nBytes, uint32_t nContainerFormat, int)
{
    m_nContainerFormat = nContainerFormat;
    m_nAsked = nBytes;
    // The list must not be empty. A piece that is cut short is not continued: with pieces {1, 7}
    // and 4 bytes asked for each time, the reads give 1, 4, 1, 4. At the end of the data they give
    // 0.
    const int nPiece = m_pieces[m_nPiece++ % m_pieces.size()];
    const size_t nRead = std::min({size_t(nBytes), size_t(nPiece), m_data.size() - m_nRead});
    memcpy(pBuffer, m_data.data() + m_nRead, nRead);
    m_nRead += nRead;
    return int(nRead);
}

AlsaTest::AlsaTest() : m_folder(GetHome())
{
    std::string configuration = CONFIGURATION;
    // Each turn removes one placeholder, 6 characters long. The loop ends because the folder's own
    // path does not contain that word.
    for (size_t n; (n = configuration.find("FOLDER")) != std::string::npos;)
        configuration.replace(n, 6, m_folder);
    std::ofstream(m_folder / "asound.conf") << configuration;
    setenv("ALSA_CONFIG_PATH", (m_folder / "asound.conf").c_str(), 1);

    g_alsaFaults = {};
    KxRegistryKey(L"Zones\\0\\ALSA", false, 0).DeleteAllValues();
    // Has to follow the deletion, which would take the device away again.
    SetDevice(L"cap");
}

AlsaTest::~AlsaTest()
{
    for (const auto& entry : std::filesystem::directory_iterator(m_folder))
        if (entry.path().extension() == ".raw")
            std::filesystem::remove(entry.path());
}

void AlsaTest::Set(const wchar_t* pName, int nValue)
{
    ASSERT_TRUE(KxRegistryKey(L"Zones\\0\\ALSA", false, 0).SetInt(pName, nValue));
}

void AlsaTest::SetDevice(const wchar_t* pName)
{
    ASSERT_TRUE(KxRegistryKey(L"Zones\\0\\ALSA", false, 0).SetString(L"Output Descriptor", pName));
}

// Goes round until the source is used up, so the output must have been opened: a closed one reads
// nothing.
void AlsaTest::PlayAll(std::unique_ptr<CALSAPlugin> pOutput, PieceSource& source)
{
    while (!source.IsAtEnd())
        pOutput->Write(&source);
}

// A file that was not written gives an empty vector, not a failure.
std::vector<uint8_t> AlsaTest::GetCaptured(const char* pFile) const
{
    std::ifstream file(m_folder / pFile, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

int AlsaTest::CountLogged(const wchar_t* pText) const
{
    int nLines = 0;
    for (int i = 0; i < m_log.GetLines().GetCount(); i++)
        nLines += wcsstr(m_log.GetLines()[i], pText) != nullptr;
    return nLines;
}

KxAudioFormat MakeFormat(uint32_t nContainer, uint32_t nRate, int nChannels, const GUID& guid, uint32_t nMask)
{
    KxAudioFormat format{};
    format.Set(nContainer, nRate, uint16_t(nChannels), nMask, guid != KX_SUBFORMAT_NONE, guid, true);
    return format;
}

// The seed is fixed, so each call yields the same bytes and a shorter request is the beginning of
// a longer one.
std::vector<uint8_t> MakeNoise(size_t nBytes)
{
    std::mt19937 random(1);
    std::vector<uint8_t> noise(nBytes);
    std::generate(noise.begin(), noise.end(), [&] { return uint8_t(random()); });
    return noise;
}
