#pragma once

#include "host/Track.h"

// A few bars on a plucked string, to hear whether a device plays.
class Melody : public PcmTrack
{
public:
    Melody();

private:
    int64_t ReadFrames(void* pBuffer, int64_t nFrames) override;
    double GetSample(int64_t nFrame) const;

    int64_t m_nFrame = 0;
};
