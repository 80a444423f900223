/*
 * Opens a DSD file or a track of a disc image through CDSDFile and hands its output on as frames.
 * The constructor tests whether the file can be read, opens it, and after a failure looks into it
 * as a disc image to give a more exact reason. ReadFrames then serves requests of whatever size
 * from m_block, which it refills once everything in it has been taken.
 */
#include "host/DsdTrack.h"

#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxNativePath.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <unistd.h>

static KxFilename MakeName(const std::string& name)
{
    return KxFilename::Find(KxNativePath::ToText(name.c_str()));
}

bool DsdTrack::IsDsdFile(const std::string& name)
{
    const KxString extension = MakeName(name).GetExtension();
    for (const wchar_t* pKnown : {L"dff", L"dsf", L"iso", L"sacd"})
        if (extension == pKnown)
            return true;
    return false;
}

DsdTrack::DsdTrack(const std::string& name, unsigned nMode)
{
    const KxString path = MakeName(name).GetLocalPath();
    // Tested on its own because errno still holds the system's reason here, such as a missing
    // file.
    if (access(KxNativePath(path), R_OK) != 0)
        throw std::runtime_error("Cannot open " + name + ": " + strerror(errno));
    if (!m_file.OpenFile(MakeName(name), nMode, 0, nullptr))
    {
        CSacdIso disc;
        if (disc.OpenFile(path))
        {
            // Without a number in the name it is track 1. A number within the disc's count is in
            // its list, so the data must be what is lacking; for others the person learns the last
            // valid number.
            const int nTrack = MakeName(name).GetPropertyInt(L"PostExtensionData", 1);
            const int nTracks = disc.GetTracks().GetCount();
            throw std::runtime_error("Cannot open " + name + ": " +
                                     (nTrack >= 1 && nTrack <= nTracks
                                          ? "the image ends before this track"
                                          : "the last track is " + std::to_string(nTracks)));
        }
        throw std::runtime_error(name + " is no DSD recording that kxplay can play.");
    }
    m_file.SetRaisedBy6dB(CDSDFile::GetAdd6dB() != 0);
    SetFormat(m_file.GetOutputFormat());
    m_nFrames = int64_t(m_file.GetDurationMs() / 1000 * GetFormat().m_nRate);
}

int64_t DsdTrack::ReadFrames(void* pBuffer, int64_t nFrames)
{
    constexpr uint32_t BLOCK_FRAMES = 65536;   // above any file's own blocks, which come whole
    const size_t nFrameSize = GetFormat().m_nBlockAlign;
    const size_t nWanted = size_t(nFrames) * nFrameSize;
    size_t nDone = 0;
    while (nDone < nWanted)
    {
        if (m_nTaken == m_block.size())
        {
            // Grown to full size for Read to write into, then cut to the bytes that it reports. A
            // block that stays empty is the end of the recording.
            m_block.resize(BLOCK_FRAMES * nFrameSize);
            m_block.resize(m_file.Read(m_block.data(), BLOCK_FRAMES));
            m_nTaken = 0;
            if (m_block.empty())
                break;
        }
        // What does not fit into this request stays in the block, and m_nTaken tells the next call
        // where to go on.
        const size_t nCopied = std::min(nWanted - nDone, m_block.size() - m_nTaken);
        memcpy(static_cast<uint8_t*>(pBuffer) + nDone, m_block.data() + m_nTaken, nCopied);
        m_nTaken += nCopied;
        nDone += nCopied;
    }
    return int64_t(nDone / nFrameSize);
}
