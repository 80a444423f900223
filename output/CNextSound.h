#pragma once

#include "KxCoreLib/text/KxBuffer.h"

class IKxAudioSource;

// What the device gets next. Nothing new is fetched before it has taken all of it. Belongs to one output; only the
// playing thread calls it.
class CNextSound
{
public:
    // Forgets everything. A frame is one of the device.
    void Reset(int64_t nFrameBytes);

    bool IsEmpty() const { return m_nFrames == 0; }
    int64_t GetFrames() const { return m_nFrames; }
    uint8_t* GetData() const { return m_pData; }
    bool IsSilence() const { return m_bSilence; }
    void RemoveFrames(int64_t nFrames);

    // Takes up to so many whole frames from the source. The start of another one is kept for the next call.
    void Fetch(IKxAudioSource* pSource, int64_t nFrames, uint32_t nContainerFormat);
    // The caller writes the silence. No frames when memory runs out.
    void MakeRoomForSilence(int64_t nFrames);

private:
    int64_t m_nFrameBytes = 1;
    KxBuffer m_source;
    int64_t m_nSourceUsed = 0;   // bytes of whole frames; the start of another one may follow
    KxBuffer m_silence;

    uint8_t* m_pData = nullptr;   // in one of the buffers
    int64_t m_nFrames = 0;
    bool m_bSilence = false;
};
