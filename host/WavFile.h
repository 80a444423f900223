#pragma once

#include "host/Track.h"

#include <cstdio>
#include <memory>
#include <string>

// A wave file (RIFF or RF64) of integer or float samples.
class WavFile : public PcmTrack
{
public:
    // Throws std::runtime_error with a text for the person when the file cannot be played.
    explicit WavFile(const std::string& name);

private:
    int64_t ReadFrames(void* pBuffer, int64_t nFrames) override;
    bool ReadHeader();
    bool Skip(int64_t nBytes);
    void SetDataSize(uint64_t nBytes);

    struct CCloser
    {
        void operator()(FILE* pFile) const { fclose(pFile); }
    };
    std::unique_ptr<FILE, CCloser> m_pFile;
    int64_t m_nFramesLeft = 0;
};
