/*
 * Works out which channel of the stream belongs on each channel of the device and rearranges
 * frames in place accordingly. Find lists the speakers of both sides, from the channel mask or the
 * usual layout for the stream and from the device's own map or ALSA's customary order for the
 * device, and Match pairs them. The result stays in m_sources, which Reorder applies to the sound.
 * Find must have run for the current format, because the length of that table also gives Reorder
 * the size of a frame. An empty table means that nothing moves.
 */
#include "output/CChannelMap.h"

#include "interfaces/KxAudioFormat.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <memory>

namespace
{

using Positions = std::vector<unsigned>;   // as ALSA names them, in the order of the channels

// Goes from the lowest bit to the highest, which is the order of the channels in the stream. A
// mask of 0x3F gives FL, FR, FC, LFE, RL, RR; 0x60F ends in SL, SR instead.
Positions GetMaskPositions(uint32_t nMask)
{
    static constexpr unsigned BITS[] = {
        SND_CHMAP_FL,  SND_CHMAP_FR,  SND_CHMAP_FC,  SND_CHMAP_LFE, SND_CHMAP_RL,  SND_CHMAP_RR,
        SND_CHMAP_FLC, SND_CHMAP_FRC, SND_CHMAP_RC,  SND_CHMAP_SL,  SND_CHMAP_SR,  SND_CHMAP_TC,
        SND_CHMAP_TFL, SND_CHMAP_TFC, SND_CHMAP_TFR, SND_CHMAP_TRL, SND_CHMAP_TRC, SND_CHMAP_TRR,
    };
    Positions positions;
    for (; nMask != 0; nMask &= nMask - 1)
    {
        const size_t nBit = size_t(std::countr_zero(nMask));
        // A bit beyond the table still gets an entry, so that there are as many positions as bits
        // and later channels keep their index.
        positions.push_back(nBit < std::size(BITS) ? BITS[nBit] : unsigned(SND_CHMAP_UNKNOWN));
    }
    return positions;
}

// The mask tells more than the record's positions, which know no channels beside the centre and none at the top.
Positions GetStreamPositions(const KxAudioFormat& format)
{
    // The mask counts only if it names exactly as many speakers as there are channels; a mask of 0
    // falls through to the usual layout.
    if (std::popcount(format.m_nChannelMask) == format.m_nChannels)
        return GetMaskPositions(format.m_nChannelMask);

    // Indexed by the position codes of the record, so the order of the entries matters. A code
    // beyond the end leaves its channel unknown.
    static constexpr unsigned CODES[] = {SND_CHMAP_UNKNOWN, SND_CHMAP_MONO, SND_CHMAP_FL, SND_CHMAP_FR,
                                         SND_CHMAP_FC,      SND_CHMAP_LFE,  SND_CHMAP_SL, SND_CHMAP_SR,
                                         SND_CHMAP_RL,      SND_CHMAP_RR,   SND_CHMAP_RC};
    KxAudioFormat usual{};   // a host may leave the positions empty
    usual.Set(KX_CONTAINER_S16, format.m_nRate, format.m_nChannels, 0, false, KX_SUBFORMAT_PCM, true);
    Positions positions(format.m_nChannels, SND_CHMAP_UNKNOWN);
    for (size_t i = 0; i < std::min(positions.size(), std::size(usual.m_aPositions)); i++)
        if (const uint32_t nCode = usual.m_aPositions[i].m_nPosition; nCode < std::size(CODES))
            positions[i] = CODES[nCode];
    return positions;
}

// Empty when the device has no map.
Positions GetDevicePositions(snd_pcm_t* pPcm)
{
    // ALSA allocates the map and leaves it to the caller to free; a null pointer means that there
    // is none. The mask below strips the flags that ALSA keeps in the same number as the position.
    const std::unique_ptr<snd_pcm_chmap_t, decltype(&free)> pMap(snd_pcm_get_chmap(pPcm), free);
    Positions positions;
    for (unsigned i = 0; pMap && i < pMap->channels; i++)
        positions.push_back(pMap->pos[i] & SND_CHMAP_POSITION_MASK);
    return positions;
}

// A map that holds nothing but "unknown" and "not available" is worth no more than none. One named
// speaker is enough.
bool HasNames(const Positions& positions)
{
    return std::any_of(positions.begin(), positions.end(), [](unsigned nPosition) { return nPosition > SND_CHMAP_NA; });
}

// ALSA's surround devices and PulseAudio have the rear channels before the centre.
Positions GetUsualPositions(size_t nChannels, bool bHasMap)
{
    // An empty list never fits the stream's channel count, so Find then leaves the order alone.
    if (nChannels < 4 || nChannels > 8)
        return {};
    if (nChannels == 7 && bHasMap)   // PipeWire, which names the speakers of 4, 5, 6 and 8 channels
        return {SND_CHMAP_FL, SND_CHMAP_FR, SND_CHMAP_FC, SND_CHMAP_LFE, SND_CHMAP_SL, SND_CHMAP_SR, SND_CHMAP_RC};
    Positions positions = {SND_CHMAP_FL, SND_CHMAP_FR,  SND_CHMAP_RL, SND_CHMAP_RR,
                           SND_CHMAP_FC, SND_CHMAP_LFE, SND_CHMAP_SL, SND_CHMAP_SR};
    // The first channels of the full list serve the smaller layouts: 4 ends after RR, 5 after FC
    // and 6 after LFE. With 7 the last would be SL, a side speaker without its partner, so the
    // rear centre takes its place.
    positions.resize(nChannels);
    if (nChannels == 7)
        positions.back() = SND_CHMAP_RC;
    return positions;
}

// Few rooms have side and rear speakers, and their one pair goes by either name.
unsigned GetNeighbour(unsigned nPosition)
{
    switch (nPosition)
    {
    case SND_CHMAP_SL:
        return SND_CHMAP_RL;
    case SND_CHMAP_SR:
        return SND_CHMAP_RR;
    default:
        return nPosition;
    }
}

// Both lists must be equally long; the last pass then fills every gap, and each stream channel is
// used exactly once. A stream of FL, FR, FC, LFE, RL, RR on a device with FL, FR, RL, RR, FC, LFE
// gives 0, 1, 4, 5, 2, 3.
std::vector<uint16_t> Match(const Positions& stream, const Positions& device)
{
    constexpr uint16_t NONE = UINT16_MAX;
    std::vector<uint16_t> sources(stream.size(), NONE);
    std::vector<bool> placed(stream.size());
    const auto place = [&](const auto& fits)
    {
        for (size_t nTo = 0; nTo < device.size(); nTo++)
            for (size_t nFrom = 0; nFrom < stream.size() && sources[nTo] == NONE; nFrom++)
                if (!placed[nFrom] && fits(stream[nFrom], device[nTo]))
                {
                    sources[nTo] = uint16_t(nFrom);
                    placed[nFrom] = true;
                }
    };
    // Exact matches go first, so that a stream with both side and rear speakers keeps each pair in
    // its place. Unknown positions are equal to each other but say nothing, so they wait for the
    // last pass.
    place([](unsigned nFrom, unsigned nTo) { return nFrom == nTo && nFrom > SND_CHMAP_NA; });
    place([](unsigned nFrom, unsigned nTo)
          { return GetNeighbour(nFrom) == GetNeighbour(nTo) && nFrom > SND_CHMAP_NA; });
    // What is left fills the free places in the order of the stream.
    place([](unsigned, unsigned) { return true; });
    return sources;
}

template <size_t SAMPLE_SIZE>
void ReorderSamples(uint8_t* pData, int64_t nFrames, const std::vector<uint16_t>& sources)
{
    uint8_t frame[UINT16_MAX];   // the record counts the bytes of a frame in 16 bits
    const size_t nFrameSize = sources.size() * SAMPLE_SIZE;
    for (; nFrames > 0; --nFrames)
    {
        // The copy is needed because writing in place overwrites samples that later channels of
        // the same frame still have to read.
        memcpy(frame, pData, nFrameSize);
        for (const uint16_t nSource : sources)
        {
            memcpy(pData, frame + nSource * SAMPLE_SIZE, SAMPLE_SIZE);
            pData += SAMPLE_SIZE;
        }
    }
}

}   // namespace

void CChannelMap::Find(snd_pcm_t* pPcm, const KxAudioFormat& format)
{
    // Each early return below thus leaves the channels where they are, not in the order of an
    // earlier format.
    Reset();
    if (format.IsSPDIF())   // which has no channels of its own, however many carry it
        return;
    const Positions stream = GetStreamPositions(format);
    Positions device = GetDevicePositions(pPcm);
    // Without a named map only PCM and float get a customary order; other formats get an empty
    // list and stay unchanged.
    if (!HasNames(device))
        device = format.IsPCM() || format.IsFloat() ? GetUsualPositions(stream.size(), !device.empty()) : Positions();
    if (device.size() != stream.size())
        return;
    m_sources = Match(stream, device);
    // Each source occurs once, so a sorted table moves nothing and can be dropped, which spares
    // Reorder the copying.
    if (std::is_sorted(m_sources.begin(), m_sources.end()))
        Reset();
}

void CChannelMap::Reorder(uint8_t* pData, int64_t nFrames, int nSampleSize) const
{
    if (m_sources.empty())
        return;
    switch (nSampleSize)
    {
    case 2:
        return ReorderSamples<2>(pData, nFrames, m_sources);
    case 3:
        return ReorderSamples<3>(pData, nFrames, m_sources);
    case 4:
        return ReorderSamples<4>(pData, nFrames, m_sources);
    case 8:
        return ReorderSamples<8>(pData, nFrames, m_sources);
    }
}
