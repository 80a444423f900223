#pragma once

#include "KxCoreLib/text/KxArray.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "output/dsd/CDstDecoder.h"

class IKxReader;

// One packet of an audio sector.
struct SACD_AUDIO_PACKET_INFO
{
    uint32_t nFrameStart;   // 1: the first packet of a frame
    uint32_t nDataType;
    uint32_t nLength;
};

// What the first sector of an area's table of contents tells.
struct SACD_AREA_TOC
{
    int nChannels;
    int nTracks;
    uint32_t nFirstSector;
    uint32_t nLastSector;
};

// The image of a Super Audio CD: its tracks and the DSD bytes of the one that is selected. The reader stays the
// caller's; one thread at a time uses both.
class CSacdIso
{
public:
    static constexpr int SECTOR_DATA = 2048;   // user bytes, whatever the image keeps around them

    class CTrack
    {
    public:
        int64_t m_nFirstSector = 0;
        int64_t m_nEndSector = 0;   // one past the last
        double m_duration = 0;      // seconds
        KxString m_title;
        int m_nChannels = 0;
    };

    CSacdIso();
    ~CSacdIso();
    CSacdIso(const CSacdIso&) = delete;
    CSacdIso& operator=(const CSacdIso&) = delete;

    bool Open(IKxReader* pReader);
    bool OpenFile(const KxString& name);   // reads the tables and closes the file again

    int GetSectorSize() const { return m_nSectorSize; }
    const KxString& GetArtist() const { return m_artist; }
    const KxString& GetTitle() const { return m_title; }
    const KxArray<CTrack>& GetTracks() const { return m_tracks; }   // those of the stereo area first
    const CTrack& GetSelection() const { return m_selection; }

    bool SelectAll(IKxReader* pReader);   // for reading sectors; there is no audio format for all of them
    bool SelectTrack(IKxReader* pReader, int nIndex);

    bool SeekSector(IKxReader* pReader, int64_t nSector);
    // The 2048 user bytes; -1 stands for the next sector.
    bool ReadSector(IKxReader* pReader, KxBuffer& out, int64_t nSector = -1);
    bool ReadSectors(IKxReader* pReader, KxBuffer& out, int nCount, int64_t nFirstSector);

    // DSD bytes of the selected track, interleaved by channel, the earliest bit highest. Fewer than wanted at its end.
    bool Read(IKxReader* pReader, int64_t nWanted, KxBuffer& out);
    bool Seek(IKxReader* pReader, double milliseconds);

private:
    bool ReadMasterToc(IKxReader* pReader, KxBuffer& sector);
    bool ReadTexts(IKxReader* pReader);
    bool ParseArea(const KxBuffer& table);

    int64_t GetNextSector(IKxReader* pReader) const;
    bool ReadSectorData(IKxReader* pReader, KxBuffer& out, int64_t nSector) const;   // also outside the selection
    bool ReadAudioSector(IKxReader* pReader);
    bool ReadPackets();
    bool IsLastFrameComplete(IKxReader* pReader);
    void AssembleOutput(IKxReader* pReader, int64_t nWanted);
    void TakeAudioPacket(const SACD_AUDIO_PACKET_INFO& packet);
    void HandFrameOn();
    void DropPendingSound();

    int m_nSectorSize = 2048;
    KxString m_artist;
    KxString m_title;
    KxArray<CTrack> m_tracks;
    CTrack m_selection;   // both sectors 0: the whole image

    KxBuffer m_sector;   // the current audio sector
    int64_t m_nSectorPosition = 0;
    uint8_t m_nFrameHeader = 0;
    KxArray<SACD_AUDIO_PACKET_INFO> m_packets;
    int m_nNextPacket = 0;

    KxBuffer m_frame;   // the packets of the frame that is being put together
    bool m_bFrameStarted = false;
    KxBuffer m_output;
    KxOwnedPtr<CDstDecoder> m_pDecoder;   // made for the first compressed frame
};
