#include "KxCoreLib/files/KxStagedFile.h"

#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxNativePath.h"

#include <cerrno>
#include <climits>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <sys/random.h>
#include <unistd.h>

static std::string GetFolderOf(const std::string& path)
{
    const size_t nSeparator = path.rfind('/');
    return nSeparator == std::string::npos ? "./" : path.substr(0, nSeparator + 1);
}

// Where a link leads, also when nothing is there yet. Links in a circle stay links.
static std::string FollowLinks(std::string path)
{
    constexpr int MAX_LINKS = 40;   // as the system itself
    char aLink[PATH_MAX];
    for (int n = 0; n < MAX_LINKS; n++)
    {
        const ssize_t nLength = readlink(path.c_str(), aLink, sizeof(aLink));
        if (nLength <= 0)
            break;
        const std::string link(aLink, size_t(nLength));
        path = link[0] == '/' ? link : GetFolderOf(path) + link;
    }
    return path;
}

KxStagedFile::KxStagedFile(const std::string& target, Purpose nPurpose, mode_t nMode)
    : m_target(nPurpose == MOVE ? target : FollowLinks(target)), m_nPurpose(nPurpose)
{
    struct stat status;
    m_bReplaces = (nPurpose == MOVE ? stat(m_target.c_str(), &status) : lstat(m_target.c_str(), &status)) == 0;
    const bool bWritable = m_bReplaces && euidaccess(m_target.c_str(), W_OK) == 0;
    if (m_target.empty() || (m_bReplaces && !S_ISREG(status.st_mode)) ||
        (m_bReplaces && !bWritable && nPurpose == SAVE))
        return;
    constexpr mode_t PRIVATE = 0600;   // until it has the mode of what it replaces
    if (Create(GetFolderOf(m_target), m_bReplaces || nPurpose == MOVE ? PRIVATE : nMode))
        return;
    const bool bRefused = errno == EACCES || errno == EPERM || errno == EROFS;
    std::error_code ignored;
    m_bElsewhere = bRefused && bWritable && nPurpose != MOVE &&
                   Create(std::filesystem::temp_directory_path(ignored).string() + "/", PRIVATE);
}

KxStagedFile::~KxStagedFile()
{
    CloseFile();
    if (IsValid())
        unlink(m_path.c_str());
}

bool KxStagedFile::Create(const std::string& folder, mode_t nMode)
{
    do
    {
        uint64_t nRandom = 0;
        getrandom(&nRandom, sizeof(nRandom), 0);
        char szName[32];
        snprintf(szName, sizeof(szName), ".velmora-%016llx", static_cast<unsigned long long>(nRandom));
        m_path = folder + szName;
        m_nFile = open(m_path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, nMode);
    } while (m_nFile == -1 && (errno == EEXIST || errno == EINTR));
    if (m_nFile == -1)
        m_path.clear();
    return m_nFile != -1;
}

// Some file systems tell only here that the disk is full.
bool KxStagedFile::CloseFile()
{
    const bool bClosed = m_nFile == -1 || close(m_nFile) == 0 || errno == EINTR;
    m_nFile = -1;
    return bClosed;
}

KxFilename KxStagedFile::GetFilename() const
{
    return KxFilename::FromPath(KxNativePath::ToText(m_path.c_str()));
}

// The old content goes only when the disk has room for the new one.
bool KxStagedFile::WriteOverTarget() const
{
    const int nSource = open(m_path.c_str(), O_RDONLY | O_CLOEXEC);
    const int nTarget = open(m_target.c_str(), O_WRONLY | O_NOFOLLOW | O_CLOEXEC);
    struct stat status;
    const bool bWritten = nSource != -1 && nTarget != -1 && fstat(nSource, &status) == 0 &&
                          (fallocate(nTarget, FALLOC_FL_KEEP_SIZE, 0, status.st_size) == 0 || errno != ENOSPC) &&
                          CopyContent(nSource, nTarget) && ftruncate(nTarget, status.st_size) == 0;
    close(nSource);
    return close(nTarget) == 0 && bWritten && SyncToDisk(m_target.c_str());
}

bool KxStagedFile::TakeTargetName(bool bReplace)
{
    if (!IsValid() || !CloseFile())
        return false;
    if (m_bElsewhere)
        return bReplace && WriteOverTarget();
    struct stat status;
    if (m_nPurpose != MOVE && m_bReplaces && stat(m_target.c_str(), &status) == 0)
    {
        CopyOwnerAndLabels(m_target.c_str(), m_path.c_str());
        SetPermissions(m_path.c_str(), status);
    }
    // Old content, or the source of a move, goes only when the new content is on the disk.
    const bool bSync = m_nPurpose == MOVE || m_bReplaces;
    if (bSync && !SyncToDisk(m_path.c_str()))
        return false;
    if (RenameFile(m_path.c_str(), m_target.c_str(), bReplace))
    {
        m_path.clear();
        return !bSync || SyncToDisk(GetFolderOf(m_target).c_str());
    }
    // A file is mounted there, or it is another user's in a folder such as /tmp.
    const bool bStays = errno == EBUSY || errno == EPERM || errno == EACCES;
    return bStays && bReplace && m_bReplaces && m_nPurpose != MOVE && WriteOverTarget();
}

bool RenameFile(const char* pFrom, const char* pTo, bool bReplace)
{
    if (bReplace)
        return rename(pFrom, pTo) == 0;
    if (renameat2(AT_FDCWD, pFrom, AT_FDCWD, pTo, RENAME_NOREPLACE) == 0)
        return true;
    struct stat status;
    const bool bUnsupported = errno == EINVAL || errno == ENOSYS;
    return bUnsupported && lstat(pTo, &status) != 0 && rename(pFrom, pTo) == 0;
}

bool SyncToDisk(const char* pPath)
{
    const int nDescriptor = open(pPath, O_RDONLY | O_NONBLOCK | O_CLOEXEC);
    if (nDescriptor == -1)
        return true;
    const bool bRefused = fsync(nDescriptor) != 0 && errno != EINVAL && errno != EOPNOTSUPP && errno != EROFS;
    close(nDescriptor);
    return !bRefused;
}
