#include "platform/reader/LocalReader.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{

// How much is moved between two looks at whether another thread wants to close the file.
constexpr int STEP = 1 << 20;

// Calls move(offset, bytes), which is pread or pwrite, until all is moved, it fails, or the file is to be closed.
template <typename Move>
int MoveBytes(int nBytes, const Interruption& interruption, Move move)
{
    int nDone = 0;
    while (nDone < nBytes && !interruption.IsRaised())
    {
        const ssize_t nMoved = move(nDone, std::min(nBytes - nDone, STEP));
        if (nMoved < 0 && errno == EINTR)
            continue;
        if (nMoved <= 0)
            break;
        nDone += static_cast<int>(nMoved);
    }
    return nDone;
}

}   // namespace

bool LocalReader::Create()
{
    const std::lock_guard lock(m_mutex);
    return OpenFile(O_RDWR | O_CREAT | O_TRUNC);
}

bool LocalReader::Open()
{
    const std::lock_guard lock(m_mutex);
    return OpenFile(O_RDWR) || OpenFile(O_RDONLY);
}

// Folders, pipes and terminals are refused: they have no position. Opening without blocking keeps a pipe from waiting
// for its other end.
bool LocalReader::OpenFile(int nFlags)
{
    CloseFile();
    if (m_interruption.IsRaised())
        return false;
    m_nFile = open(m_path.c_str(), nFlags | O_CLOEXEC | O_NONBLOCK | O_NOCTTY, 0666);
    struct stat info;
    const bool bUsable = m_nFile >= 0 && fstat(m_nFile, &info) == 0 && !S_ISDIR(info.st_mode) && FindLength() >= 0;
    if (!bUsable)
        CloseFile();
    return bUsable;
}

void LocalReader::CloseFile()
{
    if (m_nFile >= 0)
        close(m_nFile);
    m_nFile = -1;
    m_nPosition = 0;
}

void LocalReader::Close()
{
    m_interruption.BeginClose();
    {
        const std::lock_guard lock(m_mutex);
        CloseFile();
    }
    m_interruption.EndClose();
}

bool LocalReader::Abort()
{
    m_interruption.Abort();
    return true;
}

int LocalReader::Read(void* pData, int nBytes)
{
    const std::lock_guard lock(m_mutex);
    const auto move = [&](int nOffset, int nPiece)
    { return pread(m_nFile, static_cast<char*>(pData) + nOffset, size_t(nPiece), m_nPosition + nOffset); };
    const int nDone = MoveBytes(nBytes, m_interruption, move);
    m_nPosition += nDone;
    return nDone;
}

int LocalReader::Write(const void* pData, int nBytes)
{
    const std::lock_guard lock(m_mutex);
    const auto move = [&](int nOffset, int nPiece)
    { return pwrite(m_nFile, static_cast<const char*>(pData) + nOffset, size_t(nPiece), m_nPosition + nOffset); };
    const int nDone = MoveBytes(nBytes, m_interruption, move);
    m_nPosition += nDone;
    return nDone;
}

int64_t LocalReader::FindLength() const
{
    return lseek(m_nFile, 0, SEEK_END);   // unlike the status of a file it is right for devices too
}

int64_t LocalReader::GetLength()
{
    const std::lock_guard lock(m_mutex);
    return FindLength();
}

int64_t LocalReader::GetPosition()
{
    const std::lock_guard lock(m_mutex);
    return m_nPosition;
}

int64_t LocalReader::Seek(int64_t nOffset, int nOrigin)
{
    const std::lock_guard lock(m_mutex);
    const int64_t nBase = nOrigin == 0 ? 0 : nOrigin == 1 ? m_nPosition : FindLength();
    int64_t nTarget;
    if (m_nFile < 0 || __builtin_add_overflow(nBase, nOffset, &nTarget) || nTarget < 0)
        return -1;
    return m_nPosition = nTarget;
}

bool LocalReader::Truncate()
{
    const std::lock_guard lock(m_mutex);
    return ftruncate(m_nFile, m_nPosition) == 0;
}

bool LocalReader::IsOpen()
{
    const std::lock_guard lock(m_mutex);
    return m_nFile >= 0;
}
