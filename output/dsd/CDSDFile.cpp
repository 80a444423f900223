/*
 * Opens a DSD recording, finds where its sound lies, chooses the form in which an output gets it,
 * seeks in it and handles the ID3 tag of a DSF file. Open fills m_sound from the headers first,
 * because the formats, the end of play and the converter are all derived from it. A set m_pDisc
 * means a disc image, a set m_pDstStream a compressed file, and neither means plain DSD bytes. The
 * position of the reader is also the position of play, so whatever moves it for another purpose
 * has to put it back.
 */
#include "output/dsd/CDSDFile.h"

#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/system/KxReaderLibrary.h"
#include "output/dsd/CDstStream.h"
#include "output/dsd/ConvertToPCM.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace
{

constexpr unsigned DSD64 = 2822400;
constexpr uint32_t FLAG_FROM_DSD = 0x40;   // in the flags of a PCM record

// The rate as a multiple of DSD64; 0 when a device has no such mode.
int GetMultiple(unsigned nRate)
{
    // 5644800 gives 2. A rate based on 48000 Hz, such as 3072000, matches none, and neither does
    // 0.
    for (int nMultiple : {1, 2, 4, 8})
    {
        if (nRate == unsigned(nMultiple) * DSD64)
            return nMultiple;
    }
    return 0;
}

// The tag is read and written while the sound plays.
class KeepPosition
{
public:
    // The destructor seeks back, so the early returns of the tag methods restore the position too.
    explicit KeepPosition(IKxReader* pReader) : m_pReader(pReader), m_nPosition(pReader->GetPosition()) {}
    ~KeepPosition() { m_pReader->Seek(m_nPosition, 0); }
    KeepPosition(const KeepPosition&) = delete;
    KeepPosition& operator=(const KeepPosition&) = delete;

private:
    IKxReader* m_pReader;
    int64_t m_nPosition;
};

// Write takes an int, so large data goes out in pieces of at most 1 GiB. A short write is carried
// on from where it stopped; one that writes nothing ends in failure. No bytes at all count as
// success, which is how an empty tag passes.
bool WriteAll(IKxReader* pReader, const uint8_t* pData, int64_t nBytes)
{
    while (nBytes > 0)
    {
        const int nWritten = pReader->Write(pData, int(std::min<int64_t>(nBytes, 0x40000000)));
        if (nWritten < 1)
            return false;
        pData += nWritten;
        nBytes -= nWritten;
    }
    return true;
}

}   // namespace

CDSDFile::CDSDFile()
{
    m_input.Set(KX_CONTAINER_S16, 44100, 2, 0, false, KX_SUBFORMAT_NONE, true);
    m_output = m_input;
}

CDSDFile::~CDSDFile()
{
    Close();
}

bool CDSDFile::OpenFile(const KxFilename& name, unsigned nMode, unsigned nHighestRate, int* pMultiple)
{
    IKxReader* pReader = CreateGenericReader(name.GetXMLFN());
    if (pReader)
        pReader->Open();
    return Open(pReader, true, nMode, nHighestRate, name, pMultiple);
}

bool CDSDFile::Open(IKxReader* pReader, bool bOwned, unsigned nMode, unsigned nHighestRate, const KxFilename& name,
                    int* pMultiple)
{
    Close();
    // Taken over before any check, so that an owned reader is also released when opening fails.
    m_pReader.Set(pReader, bOwned ? KxOwnedPtr<IKxReader>::OWNED : 0);
    m_sound = DsdSound();
    m_dsfHeader = DsfHeader();
    // Close leaves the disc of the previous recording in place, so it goes here.
    m_pDisc.Reset();
    // A device has no use for more channels than a format record can place, nor a rate that leaves no PCM.
    if (!pReader || !pReader->IsOpen() || !ReadHeaders(name) || m_sound.nChannels < 1 ||
        m_sound.nChannels > KxAudioFormat::MAX_POSITIONS || m_sound.nRate < 16)
    {
        m_sound.nSize = 0;
        m_pDisc.Reset();
        return false;
    }

    // Has to come before ChooseOutput, since SetOutput takes the channel mask from it.
    m_input.Set(1, m_sound.nRate, uint16_t(m_sound.nChannels), m_sound.nChannelMask, false, KX_SUBFORMAT_PCM, true);
    SetPlayedEnd();
    if (m_sound.bCompressed)
        m_pDstStream.Own(new CDstStream(m_sound.nStart, m_sound.nSize, m_sound.nFrames));
    ChooseOutput(nMode, nHighestRate, pMultiple);
    pReader->Seek(m_sound.nStart, 0);
    return true;
}

bool CDSDFile::Close()
{
    m_pReader.Reset();
    // The exchange clears the pointer, so that a second Close does not give the same converter
    // back twice.
    if (m_pContext)
        CConvertToPCMContextPool::GetInstance().Release(std::exchange(m_pContext, nullptr));
    m_buffer = KxBuffer();
    m_nChannelBytes = 0;
    m_sound.nStart = m_sound.nSize = m_nPlayedEnd = 0;
    m_pDstStream.Reset();
    return true;
}

bool CDSDFile::ReadHeaders(const KxFilename& name)
{
    // The extension alone decides how the file is read.
    const KxString extension = name.GetExtension();
    if (extension == L"dff")
        return ReadDsdiffHeader(m_pReader, m_sound);
    if (extension == L"dsf")
        return ReadDsfHeader(m_pReader, m_dsfHeader, m_sound);
    return (extension == L"sacd" || extension == L"iso") && OpenDisc(name);
}

bool CDSDFile::OpenDisc(const KxFilename& name)
{
    m_pDisc.Own(new CSacdIso);
    // Tracks count from 1 in the name and from 0 in SelectTrack. A name without a number means the
    // first track.
    const int nTrack = name.GetPropertyInt(L"PostExtensionData", 1);
    if (m_pReader->Seek(0, 0) != 0 || !m_pDisc->Open(m_pReader) || !m_pDisc->SelectTrack(m_pReader, nTrack - 1))
    {
        m_pDisc.Reset();
        return false;
    }
    const CSacdIso::CTrack& track = m_pDisc->GetSelection();
    const int nSectorSize = m_pDisc->GetSectorSize();
    m_sound.nChannels = unsigned(track.m_nChannels);
    m_sound.nChannelMask = GetDsdChannelMask(m_sound.nChannels);
    m_sound.nStart = track.m_nFirstSector * nSectorSize;
    // An image that was cut short ends the track early. Sectors 1000 to 1500 of 2048 bytes start
    // at 2048000 and take 1024000 bytes, but in a file of 3000000 bytes only 952000 are left. A
    // track that starts past the end gets a size below 1 and is refused.
    m_sound.nSize =
        std::min((track.m_nEndSector - track.m_nFirstSector) * nSectorSize, m_pReader->GetLength() - m_sound.nStart);
    return m_sound.nSize > 0;
}

void CDSDFile::SetPlayedEnd()
{
    int64_t nSize = m_sound.nSize;
    if (m_sound.nChannelBytes > 0)
    {
        // Rounds up to whole blocks: 10000 bytes a channel in blocks of 4096 make 3 groups, in
        // stereo 24576 bytes. When the header promises more groups than the data holds, the end of
        // the data stays the limit.
        const int64_t nGroups = (m_sound.nChannelBytes - 1) / m_sound.nBlockSize + 1;
        if (nGroups <= nSize / GetBlockGroupSize())
            nSize = nGroups * GetBlockGroupSize();
    }
    m_nPlayedEnd = m_sound.nStart + nSize;
}

// Tries native DSD, then DoP, then PCM, which always remains. At 2822400 Hz these run at 352800,
// 176400 and 352800 Hz. A rate above the limit goes straight to PCM, whatever the mode asks for.
void CDSDFile::ChooseOutput(unsigned nMode, unsigned nHighestRate, int* pMultiple)
{
    const unsigned nRate = m_sound.nRate;
    const unsigned nChannels = m_sound.nChannels;
    const bool bTooFast = nHighestRate != 0 && nHighestRate < nRate;
    m_output = {};
    if (!bTooFast && (nMode & NATIVE_DSD))
    {
        // Devices have no layout of five channels.
        SetOutput(8, nRate / 8, nChannels == 5 ? 6 : nChannels,
                  m_sound.bLeastSignificantFirst ? KX_SUBFORMAT_DSD_LSB : KX_SUBFORMAT_DSD_MSB);
        return;
    }
    // A DoP sample carries 16 DSD bits, hence a sixteenth of the rate. With both DoP flags set,
    // the fixed marker wins.
    if (!bTooFast && !(nMode & NATIVE_DSD) && (nMode & (DOP | DOP_FIXED_MARKER)) && GetMultiple(nRate) != 0)
    {
        SetOutput(KX_CONTAINER_DOUBLE, nRate / 16, nChannels,
                  nMode & DOP_FIXED_MARKER ? KX_SUBFORMAT_DOP_FIXED_MARKER : KX_SUBFORMAT_DOP);
        return;
    }
    // A limit of 5644800 Hz reports 2. In every other case the caller's value is left as it was.
    const int nMultiple = GetMultiple(nHighestRate);
    if (bTooFast && nMultiple != 0 && pMultiple)
        *pMultiple = nMultiple;
    SetOutput(KX_CONTAINER_DOUBLE, nRate / 8, nChannels, KX_SUBFORMAT_NONE);
    m_output.m_nFlags |= FLAG_FROM_DSD;
    // Only PCM needs a converter, so m_pContext stays null for the other two forms.
    m_pContext =
        CConvertToPCMContextPool::GetInstance().Acquire(nChannels, m_output.m_nRate, unsigned(GetLowPassMode()));
}

void CDSDFile::SetOutput(uint32_t nContainerFormat, unsigned nRate, unsigned nChannels, const GUID& guidSubFormat)
{
    // The recording's own layout is kept as long as the count is the same. Five channels raised to
    // six need a new mask.
    const unsigned nMask = nChannels == m_sound.nChannels ? m_input.m_nChannelMask : GetDsdChannelMask(nChannels);
    m_output.Set(nContainerFormat, nRate, uint16_t(nChannels), nMask, guidSubFormat != KX_SUBFORMAT_NONE, guidSubFormat,
                 true);
}

bool CDSDFile::IsDSF() const
{
    return m_pReader && m_pReader->IsOpen() && m_dsfHeader.IsValid();
}

int64_t CDSDFile::GetSampleFrames() const
{
    if (m_pDisc)
        return 0;
    // A DST frame lasts 1/75 of a second, which is 37632 samples at 2822400 Hz.
    if (m_pDstStream)
        return int64_t(m_sound.nFrames) * (m_sound.nRate / 75);
    return m_input.BytesToFrames(m_sound.nSize);
}

double CDSDFile::GetDurationMs() const
{
    if (m_pDisc)
        return m_pDisc->GetSelection().m_duration * 1000;
    if (m_pDstStream)
        return m_pDstStream->GetDurationMs(m_input);
    return m_input.m_nAverageBytesPerSecond == 0 ? 0 : double(m_sound.nSize) * 1000 / m_input.m_nAverageBytesPerSecond;
}

KxString CDSDFile::GetDataRangeText() const
{
    if (m_sound.nSize < 1)
        return KxString();
    return FormatString(L"%d-%d", m_sound.nStart, m_sound.nStart + m_sound.nSize);
}

bool CDSDFile::Seek(double milliseconds)
{
    if (!m_pReader || !m_pReader->IsOpen())
        return false;
    if (m_pDisc)
        m_pDisc->Seek(m_pReader, milliseconds);
    else if (m_pDstStream)
        m_pDstStream->Seek(m_pReader, m_input, milliseconds);
    else
    {
        const double wanted = m_input.m_nAverageBytesPerSecond * milliseconds / 1000 + 0.5;
        // The limits are applied while the value is still a double, so a huge or negative time
        // cannot overflow the integer.
        const int64_t nOffset = wanted > 0 ? int64_t(std::min(wanted, double(m_sound.nSize))) : 0;
        // Rounds down to a group of blocks, because a read has to begin with the first channel.
        // One second of stereo at 2822400 Hz is byte 705600, which becomes 704512 with blocks of
        // 4096.
        m_pReader->Seek(m_sound.nStart + nOffset - nOffset % GetBlockGroupSize(), 0);
    }
    m_buffer.Empty();
    if (m_pContext)
        m_pContext->Clear();
    return m_pReader->IsOpen();
}

bool CDSDFile::ReadID3Tag(KxBuffer& out)
{
    if (!IsDSF())
        return false;
    // An offset of 0 means that the file has no tag.
    const uint64_t nOffset = m_dsfHeader.GetMetadataOffset();
    if (nOffset == 0 || nOffset >= uint64_t(m_pReader->GetLength()))
        return false;
    const KeepPosition position(m_pReader);
    return m_pReader->Seek(int64_t(nOffset), 0) == int64_t(nOffset) && out.ReadFromReader(m_pReader, -1);
}

// Cuts off the old tag, if there is one, writes the new one at the end of the file and then brings
// the header up to date.
bool CDSDFile::WriteID3Tag(const KxBuffer& tag)
{
    if (!IsDSF())
        return false;
    const KeepPosition position(m_pReader);
    const uint64_t nOffset = m_dsfHeader.GetMetadataOffset();
    if (nOffset != 0 && nOffset < uint64_t(m_pReader->GetLength()))
    {
        // Nothing is cut off but a tag, and never the sound.
        char id[3];
        // Reading the three bytes moves the position on, so it is set again before the file is cut
        // there.
        if (int64_t(nOffset) < m_sound.nStart + m_sound.nSize ||
            m_pReader->Seek(int64_t(nOffset), 0) != int64_t(nOffset) || m_pReader->Read(id, sizeof(id)) != sizeof(id) ||
            memcmp(id, "ID3", sizeof(id)) != 0 || m_pReader->Seek(int64_t(nOffset), 0) != int64_t(nOffset) ||
            !m_pReader->Truncate())
            return false;
    }
    else
        m_pReader->Seek(0, 2);

    // The position is now the end of the file, where the tag will start. It has to be taken before
    // the write moves it.
    m_dsfHeader.SetMetadataOffset(tag.IsEmpty() ? 0 : uint64_t(m_pReader->GetPosition()));
    if (!WriteAll(m_pReader, tag.GetData(), tag.GetSize()))
        return false;
    // The length is known only once the tag is written, so the header goes last.
    m_dsfHeader.SetFileSize(uint64_t(m_pReader->GetLength()));
    return m_pReader->Seek(0, 0) == 0 && WriteAll(m_pReader, m_dsfHeader.bytes, sizeof(m_dsfHeader.bytes));
}
