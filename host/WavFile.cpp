#include "host/WavFile.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <sys/stat.h>

WavFile::WavFile(const std::string& name) : m_pFile(fopen(name.c_str(), "rbe"))
{
    if (!m_pFile)
        throw std::runtime_error("Cannot open " + name + ": " + strerror(errno));
    if (!ReadHeader())
        throw std::runtime_error(name + " is no wave file that kxplay can play.\n"
                                        "It plays uncompressed wave files and DSD recordings (dsf, dff, iso).");
}

bool WavFile::ReadHeader()
{
    char header[12];
    if (fread(header, 1, 12, m_pFile.get()) != 12 || memcmp(header + 8, "WAVE", 4) != 0 ||
        (memcmp(header, "RIFF", 4) != 0 && memcmp(header, "RF64", 4) != 0))
        return false;

    bool bHasFormat = false;
    uint64_t nLongDataSize = UINT32_MAX;
    for (;;)
    {
        char id[4];
        uint32_t nSize;
        if (fread(id, 1, 4, m_pFile.get()) != 4 || fread(&nSize, 1, 4, m_pFile.get()) != 4)
            return false;
        if (memcmp(id, "data", 4) == 0)
        {
            if (bHasFormat)
                SetDataSize(nSize == UINT32_MAX ? nLongDataSize : nSize);
            return bHasFormat;
        }
        char chunk[40] = {};
        const size_t nHead = std::min<size_t>(nSize, sizeof chunk);
        if (fread(chunk, 1, nHead, m_pFile.get()) != nHead)
            return false;
        if (memcmp(id, "fmt ", 4) == 0)
            bHasFormat = SetFormat(chunk, int(nHead));
        else if (memcmp(id, "ds64", 4) == 0 && nHead >= 16)
            memcpy(&nLongDataSize, chunk + 8, 8);
        // Chunks are padded to an even size.
        if (!Skip(int64_t(nSize - nHead) + nSize % 2))
            return false;
    }
}

// By reading, as a pipe cannot seek.
bool WavFile::Skip(int64_t nBytes)
{
    while (nBytes > 0 && fgetc(m_pFile.get()) != EOF)
        --nBytes;
    return nBytes == 0;
}

// A writer that could not go back, or is still at work, leaves the size open or 0. Then, and while a file grows, the
// track ends where the file does when it gets there; until then it is as long as what the file holds.
void WavFile::SetDataSize(uint64_t nBytes)
{
    const bool bOpen = nBytes == UINT32_MAX || nBytes == 0;
    const unsigned nFrameSize = GetFormat().m_nBlockAlign;
    m_nFramesLeft = bOpen ? INT64_MAX : int64_t(nBytes / nFrameSize);
    struct stat info;
    const int64_t nPosition = ftello(m_pFile.get());
    if (nPosition >= 0 && fstat(fileno(m_pFile.get()), &info) == 0)
        m_nFrames = std::min(m_nFramesLeft, std::max<int64_t>(0, info.st_size - nPosition) / int64_t(nFrameSize));
}

int64_t WavFile::ReadFrames(void* pBuffer, int64_t nFrames)
{
    const size_t nWanted = size_t(std::min(nFrames, m_nFramesLeft));   // other chunks may follow
    const size_t nRead = fread(pBuffer, GetFormat().m_nBlockAlign, nWanted, m_pFile.get());
    m_nFramesLeft -= int64_t(nRead);
    return int64_t(nRead);
}
