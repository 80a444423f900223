/*
 * Opens, locks, reads and writes one file through a descriptor that the object owns. Open turns
 * the stored modes into flags, and a failed Open leaves the object closed. The text writers
 * convert to bytes and end in WriteAll, which repeats WriteEx until nothing is left. The line
 * readers share ReadLineUnits, which reads ahead in blocks and then seeks back, so that the
 * position stands right behind the line and other calls can follow.
 */
#include "KxCoreLib/files/KxFile.h"

#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxEncoding.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

// Repeats a system call that a signal interrupted.
template <class CALL>
static auto Retry(CALL call)
{
    auto nResult = call();
    while (nResult == -1 && errno == EINTR)
        nResult = call();
    return nResult;
}

// Device files have no length to cut.
static bool TruncateToZero(int nDescriptor)
{
    struct stat status;
    if (fstat(nDescriptor, &status) != 0)
        return false;
    return !S_ISREG(status.st_mode) || status.st_size == 0 || Retry([&] { return ftruncate(nDescriptor, 0); }) == 0;
}

bool KxFile::Open()
{
    // Without this a second Open would overwrite the descriptor of the first and leak it, together
    // with its lock.
    Close();
    const bool bWrite = (m_nAccess & WRITE) != 0;
    const bool bTruncate = m_nCreation == CREATE_ALWAYS || m_nCreation == TRUNCATE_EXISTING;
    int nFlags = O_CLOEXEC | (!bWrite ? O_RDONLY : m_nAccess & READ ? O_RDWR : O_WRONLY);
    // Relies on the order of the enum: 0 to 2 may create the file, while OPEN_EXISTING (3) and
    // TRUNCATE_EXISTING (4) need one that is there.
    if (m_nCreation <= OPEN_ALWAYS)
        nFlags |= O_CREAT;
    if (m_nCreation == CREATE_NEW)
        nFlags |= O_EXCL;
    if (bTruncate && !bWrite)
        nFlags |= O_TRUNC;
    const KxNativePath path(m_name.GetLocalPath());
    m_nDescriptor = Retry([&] { return open(path, nFlags, 0644); });
    m_bOpen = m_nDescriptor != -1;
    if (!m_bOpen || !bWrite)
        return m_bOpen;

    // The old content goes only after the lock is ours: it may be another process's work.
    const bool bLocked = (m_nShare & SHARE_WRITE) || LockAgainstWriters();
    if (bLocked && (!bTruncate || TruncateToZero(m_nDescriptor)))
        return true;
    Close();
    return false;
}

// True also on file systems without locks. The lock belongs to the open file: another lock of the process would go as
// soon as anybody here closes the same file.
bool KxFile::LockAgainstWriters()
{
    // The zeros matter: a length of 0 covers the file to its end however far it grows, and this
    // kind of lock demands a process number of 0. F_OFD_SETLK does not wait, so a lock held
    // elsewhere fails at once.
    struct flock lock = {};
    lock.l_type = F_WRLCK;
    lock.l_whence = SEEK_SET;
    return fcntl(m_nDescriptor, F_OFD_SETLK, &lock) == 0 || errno == ENOLCK || errno == EOPNOTSUPP;
}

bool KxFile::OpenFile(const KxFilename& name, uint32_t nAccess, uint32_t nShare, uint32_t nCreation)
{
    m_name = name;
    m_nAccess = nAccess;
    m_nShare = nShare;
    m_nCreation = nCreation;
    return Open();
}

// A second call finds m_bOpen false and gives true, so the destructor may follow an explicit
// Close. An interrupted close is not repeated: Linux has freed the number by then, and another
// thread may already have got it.
bool KxFile::Close()
{
    const bool bClosed = !m_bOpen || close(m_nDescriptor) == 0;
    m_nDescriptor = -1;
    m_bOpen = false;
    return bClosed;
}

int64_t KxFile::GetPosition()
{
    return m_bOpen ? lseek(m_nDescriptor, 0, SEEK_CUR) : -1;
}

int64_t KxFile::Seek(int64_t nOffset, uint32_t nOrigin)
{
    const int nWhence = nOrigin == 1 ? SEEK_CUR : nOrigin == 2 ? SEEK_END : SEEK_SET;
    return m_bOpen ? lseek(m_nDescriptor, nOffset, nWhence) : -1;
}

// fallocate reserves disk space and lengthens a shorter file. Where it fails, as for a length of
// 0, ftruncate is the second way, but only for a file that is too short, since it would cut a
// longer one: at position 4096 a file of 10000 bytes stays as it is.
bool KxFile::SetLength()
{
    const int64_t nLength = GetPosition();
    if (nLength < 0)
        return false;
    if (Retry([&] { return fallocate(m_nDescriptor, 0, 0, nLength); }) == 0)
        return true;
    const int64_t nOldLength = GetLength();
    return nOldLength >= nLength || (nOldLength >= 0 && Retry([&] { return ftruncate(m_nDescriptor, nLength); }) == 0);
}

int64_t KxFile::GetLength() const
{
    struct stat status;
    const int nResult = m_bOpen ? fstat(m_nDescriptor, &status) : stat(KxNativePath(m_name.GetLocalPath()), &status);
    return nResult == 0 ? status.st_size : -1;
}

bool KxFile::Read(void* pData, uint32_t nBytes, uint32_t& nRead)
{
    const ssize_t nResult = Retry([&] { return read(m_nDescriptor, pData, nBytes); });
    if (nResult < 0)
        return false;
    nRead = uint32_t(nResult);
    return true;
}

bool KxFile::WriteEx(const void* pData, uint32_t nBytes, uint32_t& nWritten)
{
    const ssize_t nResult = Retry([&] { return write(m_nDescriptor, pData, nBytes); });
    if (nResult < 0)
        return false;
    nWritten = uint32_t(nResult);
    return true;
}

// A write may take less than it was given, so the rest follows from where it stopped. Steps of 1
// GiB keep the count within 32 bits: 2.5 GiB go as 1, 1 and 0.5. The body runs even for 0 bytes,
// so a closed file is still told as a failure.
bool KxFile::WriteAll(const void* pData, int64_t nBytes)
{
    constexpr int64_t MAX_STEP = 1 << 30;
    const uint8_t* pBytes = static_cast<const uint8_t*>(pData);
    do
    {
        uint32_t nWritten = 0;
        if (!WriteEx(pBytes, uint32_t(std::min(nBytes, MAX_STEP)), nWritten) || (nWritten == 0 && nBytes > 0))
            return false;
        pBytes += nWritten;
        nBytes -= nWritten;
    } while (nBytes > 0);
    return true;
}

bool KxFile::Write(const void* pData, int64_t nBytes)
{
    return WriteAll(pData, nBytes);
}

int KxFile::Flush()
{
    return fdatasync(m_nDescriptor);
}

int KxFile::Control()
{
    ReportNotImplemented(L"KxFile::Control");
    return 0;
}

bool KxFile::WriteText(const KxString& text)
{
    return WriteAll(text.GetText(), int64_t(text.GetLength()) * int64_t(sizeof(wchar_t)));
}

bool KxFile::WriteTextUTF8(const KxString& text, KxBuffer& scratch)
{
    if (text.IsEmpty())
        return true;
    scratch.Empty();
    // Measured first, so that the block has the size WideToUTF8 fills; both calls must get the
    // same text, flag and length.
    const int64_t nBytes = WideToUTF8Length(text, false, text.GetLength());
    uint8_t* pBytes = scratch.Extend(nBytes);
    if (!pBytes)
        return false;
    WideToUTF8(text, reinterpret_cast<char*>(pBytes), false, text.GetLength());
    return WriteAll(pBytes, nBytes);
}

bool KxFile::WriteTextUTF8(const KxString& text)
{
    KxBuffer scratch;
    return WriteTextUTF8(text, scratch);
}

bool KxFile::WriteTextNarrow(const KxString& text)
{
    const KxStringNarrow bytes(text, 0);
    return text.IsEmpty() || WriteAll(bytes, int64_t(strlen(bytes)));
}

// Appends the units up to the end of the line, which is consumed. Units have 1 or 4 bytes; a 0 also ends those of 4.
void KxFile::ReadLineUnits(KxBuffer& line, uint32_t nUnit)
{
    constexpr uint32_t STEP = 16384;
    // What was read beyond the line is given back, which only files with a position can do.
    const uint32_t nStep = GetPosition() >= 0 ? STEP : nUnit;
    while (true)
    {
        uint32_t nRead = 0;
        uint8_t* pStep = line.Extend(nStep, false, std::max<int64_t>(STEP, line.GetSize()), false);
        if (!pStep || !Read(pStep, nStep, nRead))
            return;
        for (uint32_t n = 0; n + nUnit <= nRead; n += nUnit)
        {
            uint32_t nValue = 0;
            memcpy(&nValue, pStep + n, nUnit);
            if (nValue != L'\n' && (nValue != 0 || nUnit == 1))
                continue;
            line.Extend(n);
            // Back to just behind the line end: with units of 4, a feed at byte 40 of 16384 read
            // gives 40 + 4 - 16384 = -16340, and the next read starts at byte 44.
            Seek(int64_t(n) + nUnit - nRead, 1);
            return;
        }
        // Some file systems answer with less than was asked for, and in the middle of a unit.
        const uint32_t nWhole = nRead / nUnit * nUnit;
        line.Extend(nWhole);
        if (nWhole == 0)
            return;
        if (nWhole < nRead)
            Seek(int64_t(nWhole) - nRead, 1);
    }
}

KxString KxFile::ReadLine()
{
    KxBuffer line;
    ReadLineUnits(line, sizeof(wchar_t));
    KxString text;
    text.SetChars(reinterpret_cast<const wchar_t*>(line.GetData()), int(line.GetSize() / int64_t(sizeof(wchar_t))));
    return text;
}

bool KxFile::ReadString(KxString& out)
{
    out = ReadLine();
    // An empty line with more behind it still counts as a line; an empty result at the end does
    // not.
    return !out.IsEmpty() || GetPosition() < GetLength();
}

KxString KxFile::ReadLineUTF8()
{
    KxBuffer line;
    // Single bytes can be searched, since the byte of a line feed never occurs inside a longer
    // UTF-8 character.
    ReadLineUnits(line, 1);
    KxString text;
    text.SetUTF8WithLength(reinterpret_cast<const char*>(line.GetData()), int(line.GetSize()));
    return text;
}
