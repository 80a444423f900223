/*
 * Reads the sound of a selected range of SACD sectors and returns it as DSD bytes. Read has
 * AssembleOutput fetch sectors, split them into packets and join the audio packets into m_frame;
 * HandFrameOn sends a whole frame to the decoder or straight to m_output. A track must be selected
 * before Read. m_nNextPacket and m_nSectorPosition walk through m_sector together, so they have to
 * advance in step. The caller supplies the reader, and its position decides which sector comes
 * next.
 */
#include "output/dsd/CSacdIso.h"

#include "KxCoreLib/system/KxReaderLibrary.h"
#include "interfaces/IKxReader.h"

#include <algorithm>
#include <cmath>
#include <memory>

namespace
{

constexpr unsigned DSD_RATE = 2822400;
constexpr int FRAME_BYTES = 4704;   // of one channel in 1/75 s
constexpr unsigned AUDIO = 2;
// Far above any frame: a disc that never starts a new one must not fill the memory.
constexpr int64_t MAX_FRAME_SIZE = 0x100000;

// Raw images keep the sector's header and error correction around the user data.
int GetHeaderSize(int nSectorSize)
{
    return nSectorSize == CSacdIso::SECTOR_DATA ? 0 : 12;
}

}   // namespace

CSacdIso::CSacdIso() = default;

CSacdIso::~CSacdIso() = default;

bool CSacdIso::OpenFile(const KxString& name)
{
    // The reader is destroyed on return, so nothing may hold on to it; later calls bring their
    // own.
    const std::unique_ptr<IKxReader> pReader(CreateGenericReader(name));
    return pReader && pReader->Open() && Open(pReader.get());
}

bool CSacdIso::SelectAll(IKxReader* pReader)
{
    const int nTracks = m_tracks.GetCount();
    if (nTracks == 0)
        return false;
    // Sets the sector range alone. The other fields, among them the channel count that Read
    // checks, keep the defaults of CTrack.
    m_selection = CTrack();
    DropPendingSound();
    m_selection.m_nFirstSector = m_tracks[0].m_nFirstSector;
    m_selection.m_nEndSector = m_tracks[nTracks - 1].m_nEndSector;
    return SeekSector(pReader, m_selection.m_nFirstSector);
}

bool CSacdIso::SelectTrack(IKxReader* pReader, int nIndex)
{
    if (nIndex < 0 || nIndex >= m_tracks.GetCount())
        return false;
    m_selection = m_tracks[nIndex];
    DropPendingSound();
    return SeekSector(pReader, m_selection.m_nFirstSector);
}

// Forgets the packets of the old sector, but not the frame begun from them. Callers that change
// the place also call DropPendingSound, or two unrelated parts would be joined.
bool CSacdIso::SeekSector(IKxReader* pReader, int64_t nSector)
{
    m_packets.RemoveAll(false);
    m_nNextPacket = 0;
    const int64_t nPosition = nSector * m_nSectorSize + GetHeaderSize(m_nSectorSize);
    return pReader->Seek(nPosition, 0) == nPosition;
}

int64_t CSacdIso::GetNextSector(IKxReader* pReader) const
{
    // Rounds up, so a sector read in part counts as passed. With sectors of 2064 bytes, 2048 of
    // them data, the reader stands at 12380 after sector 5: (12380 - 12 + 2063) / 2064 = 6.
    return (pReader->GetPosition() - GetHeaderSize(m_nSectorSize) + m_nSectorSize - 1) / m_nSectorSize;
}

bool CSacdIso::ReadSector(IKxReader* pReader, KxBuffer& out, int64_t nSector)
{
    if (nSector == -1)
        nSector = GetNextSector(pReader);
    out.Empty();
    // A selection from 0 to 0 means no limit. Otherwise the end sector is the first one outside.
    const bool bLimited = m_selection.m_nFirstSector != 0 || m_selection.m_nEndSector != 0;
    if (bLimited && (nSector < m_selection.m_nFirstSector || nSector >= m_selection.m_nEndSector))
        return false;
    return ReadSectorData(pReader, out, nSector);
}

// Ignores the selection, which lets IsLastFrameComplete look at the sector behind the track.
bool CSacdIso::ReadSectorData(IKxReader* pReader, KxBuffer& out, int64_t nSector) const
{
    const int64_t nPosition = nSector * m_nSectorSize + GetHeaderSize(m_nSectorSize);
    return pReader->Seek(nPosition, 0) == nPosition && out.ReadFromReader(pReader, SECTOR_DATA);
}

bool CSacdIso::ReadSectors(IKxReader* pReader, KxBuffer& out, int nCount, int64_t nFirstSector)
{
    out.Empty();
    KxBuffer sector;
    for (int i = 0; i < nCount; i++)
    {
        if (!ReadSector(pReader, sector, nFirstSector + i))
            return false;
        uint8_t* pAdded = out.Extend(sector.GetSize(), false, out.GetSize());
        if (!pAdded)
            return false;
        sector.CopyTo(pAdded, sector.GetSize());
    }
    return true;
}

bool CSacdIso::ReadAudioSector(IKxReader* pReader)
{
    // ReadPackets adds to the list, so it has to be empty first.
    m_packets.RemoveAll(false);
    m_nNextPacket = 0;
    return ReadSector(pReader, m_sector) && ReadPackets();
}

bool CSacdIso::ReadPackets()
{
    const uint8_t* pData = m_sector.GetData();
    // The top three bits count the packets, the next three the frame infos, and the lowest marks
    // DST. 0x4D means 2 packets and 3 infos of 4 bytes, so the sound begins at 1 + 4 + 12 = 17.
    m_nFrameHeader = pData[0];
    const int nPackets = m_nFrameHeader >> 5;
    const int nFrameInfos = m_nFrameHeader >> 2 & 7;
    const int nFrameInfoSize = m_nFrameHeader & 1 ? 4 : 3;
    m_nSectorPosition = 1 + 2 * nPackets + nFrameInfoSize * nFrameInfos;
    int64_t nEnd = m_nSectorPosition;
    if (nEnd > m_sector.GetSize())
        return false;
    for (const uint8_t* p = pData + 1; p < pData + 1 + 2 * nPackets; p += 2)
    {
        // One bit for the start of a frame, three for the type and eleven for the length, with one
        // bit unused: 0x97 0xFC starts a frame with 2044 bytes of audio.
        const SACD_AUDIO_PACKET_INFO packet = {uint32_t(p[0] >> 7), uint32_t(p[0] >> 3 & 7),
                                               uint32_t((p[0] & 7) << 8 | p[1])};
        m_packets.Add(packet);
        nEnd += packet.nLength;
    }
    // Lengths that exceed the sector make all its packets doubtful. Dropping them keeps the
    // copying in TakeAudioPacket inside m_sector.
    if (nEnd > m_sector.GetSize())
        m_packets.RemoveAll(false);
    return !m_packets.IsEmpty();
}

void CSacdIso::HandFrameOn()
{
    if (m_frame.IsEmpty())
        return;
    if (m_nFrameHeader & 1)
    {
        if (!m_pDecoder)
            m_pDecoder.Own(new CDstDecoder(unsigned(m_selection.m_nChannels), DSD_RATE));
        m_pDecoder->Submit(m_frame);
    }
    else if (uint8_t* pAdded = m_output.Extend(m_frame.GetSize(), false, m_output.GetSize()))
        m_frame.CopyTo(pAdded, m_frame.GetSize());
    // Needed after Submit as well, which hands back a buffer with other bytes in it.
    m_frame.Empty();
}

void CSacdIso::TakeAudioPacket(const SACD_AUDIO_PACKET_INFO& packet)
{
    // Nothing in the data marks a frame's end, so the start of the next one sends the previous one
    // on.
    if (packet.nFrameStart)
    {
        HandFrameOn();
        m_bFrameStarted = true;
    }
    if (m_frame.GetSize() > MAX_FRAME_SIZE)
    {
        m_frame.Empty();
        m_bFrameStarted = false;
    }
    // After a seek the first packets may belong to a frame whose beginning was missed. They are
    // dropped until a new one starts.
    if (!m_bFrameStarted)
        return;
    if (uint8_t* pAdded = m_frame.Extend(packet.nLength, false, 16384))
        std::copy_n(m_sector.GetData() + m_nSectorPosition, packet.nLength, pAdded);
}

// The size of a compressed frame tells nothing: it goes on when the sector after the track does not begin with another.
bool CSacdIso::IsLastFrameComplete(IKxReader* pReader)
{
    // Reading stopped before the end of the track, so a sector failed and the frame lacks its
    // rest. This relies on the reader not having moved since.
    const bool bDamagedSector = GetNextSector(pReader) < m_selection.m_nEndSector;
    if (m_frame.IsEmpty() || bDamagedSector)
        return false;
    const uint8_t nHeader = m_nFrameHeader;
    // Plain DSD frames have a fixed size: 9408 bytes for two channels.
    if (!(nHeader & 1))
        return m_frame.GetSize() == int64_t(FRAME_BYTES) * m_selection.m_nChannels;

    const auto isAudio = [](const SACD_AUDIO_PACKET_INFO& packet) { return packet.nDataType == AUDIO; };
    bool bGoesOn = false;
    if (ReadSectorData(pReader, m_sector, m_selection.m_nEndSector) && ReadPackets())
    {
        const auto pFirst = std::find_if(m_packets.begin(), m_packets.end(), isAudio);
        bGoesOn = pFirst != m_packets.end() && !pFirst->nFrameStart;
    }
    // The look ahead replaced both. The packets are not part of this track, and HandFrameOn needs
    // the old header to tell whether the frame is compressed.
    m_packets.RemoveAll(false);
    m_nFrameHeader = nHeader;
    return !bGoesOn;
}

void CSacdIso::AssembleOutput(IKxReader* pReader, int64_t nWanted)
{
    while (m_output.GetSize() < nWanted)
    {
        if (m_nNextPacket >= m_packets.GetCount() && !ReadAudioSector(pReader))
        {
            if (IsLastFrameComplete(pReader))
                HandFrameOn();
            return;
        }
        const SACD_AUDIO_PACKET_INFO& packet = m_packets[m_nNextPacket++];
        if (packet.nDataType == AUDIO)
            TakeAudioPacket(packet);
        // Packets of other types take up room in the sector too and must be stepped over.
        m_nSectorPosition += packet.nLength;
        if (m_pDecoder)
            m_pDecoder->Collect(m_output, false);
    }
}

bool CSacdIso::Read(IKxReader* pReader, int64_t nWanted, KxBuffer& out)
{
    if (m_selection.m_nChannels < 1)
        return false;
    out.Empty();
    if (nWanted < 1)
        return true;
    AssembleOutput(pReader, nWanted);
    // Still too little means that the sectors have ended, so the wait is for the last frames in
    // the decoder.
    if (m_output.GetSize() < nWanted && m_pDecoder)
        m_pDecoder->Collect(m_output, true);

    out.Swap(m_output);
    m_output.Empty();
    // Keeps the surplus for the next call. If there is no memory for it, the caller gets more than
    // it wanted and no sound is lost.
    if (const int64_t nRest = out.GetSize() - nWanted; nRest > 0 && m_output.Set(out.GetData() + nWanted, nRest))
        out.RemoveTail(nRest);
    return !out.IsEmpty();
}

bool CSacdIso::Seek(IKxReader* pReader, double milliseconds)
{
    if (!pReader || m_selection.m_duration <= 0)
        return false;
    const double sectors = double(m_selection.m_nEndSector - m_selection.m_nFirstSector);
    // Assumes that sectors are spread evenly over the duration, in seconds: with 7500 sectors in
    // 100 s, 2000 ms lead to sector 150 of the track. Compressed frames differ in size, so the
    // place is approximate there.
    const double target = milliseconds > 0 ? sectors / m_selection.m_duration / 1000 * milliseconds : 0;
    SeekSector(pReader, m_selection.m_nFirstSector + std::llround(std::clamp(target, 0.0, std::max(sectors, 0.0))));
    DropPendingSound();
    return true;
}

void CSacdIso::DropPendingSound()
{
    // Discards the frames still in it. The next compressed frame makes a new decoder, with the
    // channel count of the selection at that time.
    m_pDecoder.Reset();
    m_output.Empty();
    m_frame.Empty();
    m_bFrameStarted = false;
}
