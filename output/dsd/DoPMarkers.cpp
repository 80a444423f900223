/*
 * Puts DoP markers beside DSD bytes in interleaved PCM samples. FillDoPIdle writes whole samples
 * of silence, while the two stamping functions replace the marker and keep the DSD bytes. They all
 * go through WithContainer, which turns the format word into a container type once, so that the
 * loops are compiled for each sample layout. GetMarkers supplies the markers of the first and
 * second frame, which then alternate; the frame counter carries that alternation from one call to
 * the next.
 */
#include "output/dsd/DoPMarkers.h"

#include "interfaces/KxAudioFormat.h"

#include <cstring>
#include <type_traits>

namespace
{

constexpr uint8_t FIXED_MARKER = 0xAA;
constexpr uint32_t IDLE = 0x6969;

struct Markers
{
    uint8_t nFirst;
    uint8_t nSecond;
};

// Just the parity of the counter counts: at 7 the first frame gets 0xFA and the second 0x05.
Markers GetMarkers(uint32_t nMarkerMode, uint64_t nFrameCounter)
{
    if (nMarkerMode != 0)
        return {FIXED_MARKER, FIXED_MARKER};
    if (nFrameCounter % 2 == 0)
        return {0x05, 0xFA};
    return {0xFA, 0x05};
}

// Each container writes a sample from its marker and two DSD bytes, and stamps a marker over a sample that has the
// bytes.

struct Packed24
{
    static constexpr int SIZE = 3;
    static void Write(uint8_t* pSample, uint8_t nMarker, uint32_t nDSD)
    {
        // Lowest byte first, with the marker as the top byte: marker 0x05 and 0x6969 become 69 69
        // 05.
        pSample[0] = uint8_t(nDSD);
        pSample[1] = uint8_t(nDSD >> 8);
        pSample[2] = nMarker;
    }
    static void Stamp(uint8_t* pSample, uint8_t nMarker) { pSample[2] = nMarker; }
};

// Writes all four bytes, so that the compiler may take several samples at once.
template <int BYTE>
void ReplaceByte(uint8_t* pSample, uint8_t nByte)
{
    uint32_t nValue;
    // Copied with memcpy because a sample in a byte buffer need not be aligned for a 32-bit
    // access. BYTE counts from the lowest byte of the value, so 3 replaces the top one.
    memcpy(&nValue, pSample, sizeof nValue);
    nValue = (nValue & ~(0xFFu << BYTE * 8)) | uint32_t(nByte) << BYTE * 8;
    memcpy(pSample, &nValue, sizeof nValue);
}

struct Integer32
{
    static constexpr int SIZE = 4;
    static void Write(uint8_t* pSample, uint8_t nMarker, uint32_t nDSD)
    {
        // The lowest byte stays 0: marker 0x05 and 0x6969 give 0x05696900.
        const uint32_t nValue = uint32_t(nMarker) << 24 | nDSD << 8;
        memcpy(pSample, &nValue, SIZE);
    }
    static void Stamp(uint8_t* pSample, uint8_t nMarker) { ReplaceByte<3>(pSample, nMarker); }
};

// The device ignores the top byte, so the 24 bits sit below it.
struct LowAligned32
{
    static constexpr int SIZE = 4;
    static void Write(uint8_t* pSample, uint8_t nMarker, uint32_t nDSD)
    {
        // The same sample gives 0x00056969 here.
        const uint32_t nValue = uint32_t(nMarker) << 16 | nDSD;
        memcpy(pSample, &nValue, SIZE);
    }
    static void Stamp(uint8_t* pSample, uint8_t nMarker) { ReplaceByte<2>(pSample, nMarker); }
};

template <class T>
struct Float
{
    static constexpr int SIZE = sizeof(T);
    static void Write(uint8_t* pSample, uint8_t nMarker, uint32_t nDSD)
    {
        // The Integer32 pattern read as a signed number and divided by 2 to the 31st. A marker of
        // 0xFA makes it negative. The low eight bits are 0, so even a float holds the rest exactly
        // and Stamp can get the DSD bytes back.
        const T value = T(int32_t(uint32_t(nMarker) << 24 | nDSD << 8)) * T(1.0 / 2147483648.0);
        memcpy(pSample, &value, SIZE);
    }
    static void Stamp(uint8_t* pSample, uint8_t nMarker)
    {
        T value;
        memcpy(&value, pSample, SIZE);
        // A sample of the source is below 1; anything else is no DSD and must not overflow the conversion.
        const bool bInRange = value > T(-256) && value < T(256);
        // Scaling by 2 to the 23rd brings back the 24-bit number, 0x056969 for example, and the
        // mask strips its old marker to leave 0x6969. The limit of 256 keeps the product within 32
        // bits; NaN fails both comparisons and becomes 0.
        Write(pSample, nMarker, bInRange ? uint32_t(int32_t(value * T(8388608.0))) & 0xFFFF : 0);
    }
};

// A stereo frame as one sample, since both channels have the same marker.
template <class Container>
struct StereoFrame
{
    static constexpr int SIZE = 2 * Container::SIZE;
    static void Stamp(uint8_t* pFrame, uint8_t nMarker)
    {
        Container::Stamp(pFrame, nMarker);
        Container::Stamp(pFrame + Container::SIZE, nMarker);
    }
};

// A step that is known when compiling lets several samples be stamped at once.
template <class Container, class Step>
void StampEveryStep(uint8_t* pSample, int64_t nFrames, Step nStep, Markers markers)
{
#pragma GCC unroll 4
    for (int64_t nPairs = nFrames / 2; nPairs > 0; --nPairs, pSample += 2 * nStep)
    {
        Container::Stamp(pSample, markers.nFirst);
        Container::Stamp(pSample + nStep, markers.nSecond);
    }
    // An odd frame left over sits at an even index and takes the first marker: of five frames, two
    // pairs are done above and the fifth is stamped here.
    if (nFrames % 2 > 0)
        Container::Stamp(pSample, markers.nFirst);
}

// Calls the function with the container that the word describes; false when DoP does not fit into it.
template <class Function>
bool WithContainer(uint32_t nContainerFormat, Function function)
{
    switch (nContainerFormat & KX_CONTAINER_BITS)
    {
    case 24:
        function(Packed24());
        return true;
    case 32:
        // The low-aligned flag is tested first and wins when both flags are set. At 24 and 64 bits
        // neither flag matters.
        if (nContainerFormat & KX_CONTAINER_LOW_ALIGNED)
            function(LowAligned32());
        else if (nContainerFormat & KX_CONTAINER_INTEGER)
            function(Integer32());
        else
            function(Float<float>());
        return true;
    case 64:
        function(Float<double>());
        return true;
    default:
        return false;
    }
}

}   // namespace

void* FillDoPIdle(void* pDestination, int64_t nFrames, int nChannels, uint32_t nMarkerMode, uint64_t* pFrameCounter,
                  uint32_t nContainerFormat)
{
    uint8_t* pSample = static_cast<uint8_t*>(pDestination);
    if (nFrames < 1)
        return pDestination;
    const Markers markers = GetMarkers(nMarkerMode, *pFrameCounter);
    // The lambda moves pSample itself, so the function returns the end of what was written. For a
    // container that does not fit, nothing is written and the start comes back.
    const bool bFits =
        WithContainer(nContainerFormat,
                      [&]<class Container>(Container)
                      {
                          for (int64_t nFrame = 0; nFrame < nFrames; nFrame++)
                              for (int nChannel = 0; nChannel < nChannels; ++nChannel, pSample += Container::SIZE)
                                  Container::Write(pSample, nFrame % 2 == 0 ? markers.nFirst : markers.nSecond, IDLE);
                      });
    // Five frames from an even counter end with 0x05 and leave it odd, so the next call goes on
    // with 0xFA.
    if (bFits && nMarkerMode == 0)
        *pFrameCounter += uint64_t(nFrames);
    return pSample;
}

void StampDoPMarkers(void* pBuffer, int64_t nFrames, uint32_t nContainerFormat, int nChannels, uint32_t nMarkerMode,
                     uint64_t nFrameCounter)
{
    uint8_t* pSample = static_cast<uint8_t*>(pBuffer);
    if (nChannels == 2)
    {
        WithContainer(nContainerFormat,
                      [&]<class Container>(Container)
                      {
                          using Frame = StereoFrame<Container>;
                          // Both channels are stamped in one pass, with the frame size passed as a
                          // type so that the step is a constant.
                          StampEveryStep<Frame>(pSample, nFrames, std::integral_constant<int, Frame::SIZE>(),
                                                GetMarkers(nMarkerMode, nFrameCounter));
                      });
        return;
    }
    const int nSampleSize = int(nContainerFormat & KX_CONTAINER_BITS) / 8;
    // Each channel is a pass of its own from its first sample, with the same counter, so all
    // channels of a frame get the same marker.
    for (int nChannel = 0; nChannel < nChannels; ++nChannel, pSample += nSampleSize)
        StampDoPMarkersChannel(pSample, nFrames, nContainerFormat, nChannels, nMarkerMode, nFrameCounter);
}

void StampDoPMarkersChannel(void* pFirstSample, int64_t nFrames, uint32_t nContainerFormat, int nChannels,
                            uint32_t nMarkerMode, uint64_t nFrameCounter)
{
    WithContainer(nContainerFormat,
                  [&]<class Container>(Container)
                  {
                      // The step is a whole frame in bytes: six channels of 24 bits give 18.
                      StampEveryStep<Container>(static_cast<uint8_t*>(pFirstSample), nFrames,
                                                nChannels * Container::SIZE, GetMarkers(nMarkerMode, nFrameCounter));
                  });
}
