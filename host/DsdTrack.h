#pragma once

#include "host/Track.h"
#include "output/dsd/CDSDFile.h"

#include <string>

// A DSD file or one track of a disc image ("disc.iso;2"), opened by the reader that the plug-in's sources offer to
// players.
class DsdTrack : public PcmTrack
{
public:
    // The modes are those of CDSDFile. Throws std::runtime_error with a text for the person.
    DsdTrack(const std::string& name, unsigned nMode);

    static bool IsDsdFile(const std::string& name);

private:
    int64_t ReadFrames(void* pBuffer, int64_t nFrames) override;

    CDSDFile m_file;
    std::vector<uint8_t> m_block;   // what the file gave and nobody has taken yet
    size_t m_nTaken = 0;
};
