/*
 * Reads the tables of contents of a Super Audio CD image. Open lets ReadMasterToc find the sector
 * size at sector 510, ReadTexts take the album's title and artist, and ParseArea append the tracks
 * of the stereo area and then those of the multichannel area to m_tracks. The order matters: the
 * sector size has to be settled before the other tables are read, and the master table says where
 * the areas lie. Inside an area, sectors are told apart by their eight-byte IDs, and each kind
 * fills other fields of the same tracks.
 */
#include "output/dsd/CSacdIso.h"
#include "interfaces/IKxReader.h"
#include "output/dsd/ByteOrder.h"

#include <algorithm>
#include <cstring>

namespace
{

constexpr int MASTER_TOC = 510;
constexpr int FIRST_TEXT = 511;
constexpr int TEXTS = 8;
constexpr int MANUFACTURER = 519;

bool HasId(const KxBuffer& buffer, int64_t nOffset, const char* pId)
{
    // The size is tested first, so a table that ends early counts as having no ID instead of being
    // read past its end.
    return buffer.GetSize() >= nOffset + 8 && memcmp(buffer.GetData() + nOffset, pId, 8) == 0;
}

// The last item of type 1 in the track's block. Nothing past the end of the table is read.
void ReadTrackTitle(const KxBuffer& table, int64_t nBlock, KxString& title)
{
    constexpr uint8_t TITLE = 1;
    const uint8_t* pData = table.GetData();
    const int nItems = nBlock < table.GetSize() ? pData[nBlock] : 0;
    int64_t nItem = nBlock + 4;
    for (int i = 0; i < nItems && nItem + 2 < table.GetSize(); i++)
    {
        // An item is a type byte, one byte that is passed over and a text that ends with 0. With
        // an item at 100 and five letters, the text is at 102 to 106, the 0 at 107 and the next
        // item at 108. Without a closing 0 the walk stops.
        const void* pEnd = memchr(pData + nItem + 2, 0, size_t(table.GetSize() - nItem - 2));
        if (!pEnd)
            return;
        if (pData[nItem] == TITLE)
            title = table.ToString(nItem + 2, -1, true);
        nItem = static_cast<const uint8_t*>(pEnd) - pData + 1;
    }
}

void ReadTrackTitles(const KxBuffer& table, int64_t nSector, KxArray<CSacdIso::CTrack>& tracks)
{
    for (int t = 0; t < tracks.GetCount(); t++)
    {
        // The offset counts from the start of this sector; 0 means no block, and the title stays
        // empty.
        if (const int nBlock = GetBigEndian16(table.GetData() + nSector + 8 + 2 * t))
            ReadTrackTitle(table, nSector + nBlock, tracks[t].m_title);
    }
}

// The pause before a track belongs to the one before it, except for the last track's.
void ReadTrackSectors(const uint8_t* pSector, const SACD_AREA_TOC& area, KxArray<CSacdIso::CTrack>& tracks)
{
    const int nLast = tracks.GetCount() - 1;
    for (int t = 0; t <= nLast; t++)
    {
        CSacdIso::CTrack& track = tracks[t];
        track.m_nFirstSector = GetBigEndian32(pSector + 8 + 4 * t);
        // Starts and lengths are two lists in one sector. The track count comes from a single
        // byte, so at most 255 entries are read and the last one ends at byte 2047.
        track.m_nEndSector = track.m_nFirstSector + GetBigEndian32(pSector + 1028 + 4 * t);
        track.m_nChannels = area.nChannels;
        // With three tracks, the first at 1000 with length 500 and the second at 1600, the first
        // ends at 1600 instead of 1500. The maximum keeps a track that overlaps the next from
        // being shortened.
        if (t > 0 && t < nLast)
            tracks[t - 1].m_nEndSector = std::max(tracks[t - 1].m_nEndSector, track.m_nFirstSector);
    }
    tracks[0].m_nFirstSector = area.nFirstSector;
    tracks[nLast].m_nEndSector = area.nLastSector;
}

void ReadTrackTimes(const uint8_t* pSector, KxArray<CSacdIso::CTrack>& tracks)
{
    for (int t = 0; t < tracks.GetCount(); t++)
    {
        const uint8_t* pTime = pSector + 1028 + 4 * t;
        // Minutes, seconds and 75ths of a second: 3, 25 and 30 give 205.4 seconds.
        tracks[t].m_duration = pTime[0] * 60 + pTime[1] + pTime[2] / 75.0;
    }
}

}   // namespace

bool CSacdIso::ReadMasterToc(IKxReader* pReader, KxBuffer& sector)
{
    for (int nSectorSize : {2048, 2064})
    {
        m_nSectorSize = nSectorSize;
        // The size that makes the ID appear stays in m_nSectorSize. Once the ID is found the other
        // size is not tried, even if the checks after it fail.
        if (ReadSector(pReader, sector, MASTER_TOC) && HasId(sector, 0, "SACDMTOC"))
            return sector.GetSize() >= 168 && sector.GetData()[8] <= 1 && sector.GetData()[9] <= 20;
    }
    return false;
}

bool CSacdIso::ReadTexts(IKxReader* pReader)
{
    KxBuffer sector;
    for (int i = 0; i < TEXTS; i++)
    {
        if (!ReadSector(pReader, sector, FIRST_TEXT + i) || sector.GetSize() < SECTOR_DATA ||
            !HasId(sector, 0, "SACDText"))
            return false;
        // The first text sector supplies the strings; the other seven just have to be there with
        // their ID.
        if (i > 0)
            continue;
        auto getText = [&sector](int nOffset)
        {
            const int nPosition = GetBigEndian16(sector.GetData() + nOffset);
            return nPosition >= 48 ? sector.ToString(nPosition, -1, true) : KxString();
        };
        m_title = getText(32);
        m_artist = getText(34);
    }
    return ReadSector(pReader, sector, MANUFACTURER) && HasId(sector, 0, "SACD_Man");
}

bool CSacdIso::ParseArea(const KxBuffer& table)
{
    if (table.GetSize() < SECTOR_DATA || (!HasId(table, 0, "TWOCHTOC") && !HasId(table, 0, "MULCHTOC")))
        return false;
    const uint8_t* pData = table.GetData();
    const SACD_AREA_TOC area = {pData[32], pData[69], GetBigEndian32(pData + 72), GetBigEndian32(pData + 76)};
    KxArray<CTrack> tracks;
    tracks.SetSize(area.nTracks);

    bool bTitles = false;
    int64_t nSectors = 1;
    // The step is taken after the body, so it uses the length that the block just seen has set: an
    // SACD_ACC at sector 5 leads on to sector 37. An unknown ID ends the walk, and what the tracks
    // have by then is kept.
    for (int64_t nOffset = SECTOR_DATA; !tracks.IsEmpty() && nOffset + SECTOR_DATA <= table.GetSize();
         nOffset += nSectors * SECTOR_DATA)
    {
        nSectors = 1;
        if (HasId(table, nOffset, "SACDTTxt"))
        {
            if (!bTitles)
                ReadTrackTitles(table, nOffset, tracks);
            bTitles = true;
        }
        else if (HasId(table, nOffset, "SACD_IGL"))
            nSectors = 2;
        else if (HasId(table, nOffset, "SACD_ACC"))
            nSectors = 32;
        else if (HasId(table, nOffset, "SACDTRL1"))
            ReadTrackSectors(pData + nOffset, area, tracks);
        else if (HasId(table, nOffset, "SACDTRL2"))
            ReadTrackTimes(pData + nOffset, tracks);
        else
            break;
    }
    for (const CTrack& track : tracks)
        m_tracks.Add(track);
    return true;
}

bool CSacdIso::Open(IKxReader* pReader)
{
    m_tracks.RemoveAll();
    // Drops the track chosen earlier, since the tables are addressed by their place in the whole
    // image.
    m_selection = CTrack();
    KxBuffer master, table;
    if (!pReader || !pReader->IsOpen() || !ReadMasterToc(pReader, master) || !ReadTexts(pReader))
        return false;

    const uint8_t* pData = master.GetData();
    if (const uint32_t nStereo = GetBigEndian32(pData + 64))
    {
        if (!ReadSectors(pReader, table, GetBigEndian16(pData + 84), nStereo) || !ParseArea(table))
            return false;
    }
    const uint32_t nMultichannel = GetBigEndian32(pData + 72);
    // A start of 0 means there is no such area. Unlike the stereo area, a multichannel area that
    // cannot be read is passed over; one that is read but has the wrong form makes Open fail.
    if (nMultichannel && ReadSectors(pReader, table, GetBigEndian16(pData + 86), nMultichannel) && !ParseArea(table))
        return false;
    return SelectAll(pReader);
}
