#pragma once

#include <cstdint>

// DSD over PCM: the samples are interleaved, a marker mode of 0 alternates 0x05 and 0xFA, 1 keeps 0xAA, and an even
// frame counter stands for 0x05. Containers of other than 24, 32 or 64 bits are left alone.

// Writes silence and returns the end of it. Mode 0 raises the counter by the frames.
void* FillDoPIdle(void* pDestination, int64_t nFrames, int nChannels, uint32_t nMarkerMode, uint64_t* pFrameCounter,
                  uint32_t nContainerFormat);
// Sets the markers of samples that hold DSD bytes already. The caller raises the counter.
void StampDoPMarkers(void* pBuffer, int64_t nFrames, uint32_t nContainerFormat, int nChannels, uint32_t nMarkerMode,
                     uint64_t nFrameCounter);
void StampDoPMarkersChannel(void* pFirstSample, int64_t nFrames, uint32_t nContainerFormat, int nChannels,
                            uint32_t nMarkerMode, uint64_t nFrameCounter);
