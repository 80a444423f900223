#include "KxCoreLib/files/KxStagedFile.h"

#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxNativePath.h"

#include <cerrno>
#include <climits>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>
#include <vector>

static std::string GetFolderOf(const std::string& path)
{
    const size_t nSeparator = path.rfind('/');
    return nSeparator == std::string::npos ? "./" : path.substr(0, nSeparator + 1);
}

KxStagedFile::KxStagedFile(const std::string& target, bool bMove) : m_target(target), m_bMove(bMove)
{
    struct stat status;
    if (stat(target.c_str(), &status) == 0)
    {
        if (!S_ISREG(status.st_mode))
            return;
        m_bReplaces = true;
    }
    if (!bMove && lstat(target.c_str(), &status) == 0)
    {
        char aResolved[PATH_MAX];
        if (!realpath(target.c_str(), aResolved))
            return;
        m_target = aResolved;
    }
    m_folder = GetFolderOf(m_target) + ".velmora-XXXXXX";
    m_bValid = mkdtemp(m_folder.data()) != nullptr;
    m_path = m_folder + "/file";
}

KxStagedFile::~KxStagedFile()
{
    if (!m_bValid)
        return;
    unlink(m_path.c_str());
    rmdir(m_folder.c_str());
}

KxFilename KxStagedFile::GetFilename() const
{
    return KxFilename::FromPath(KxNativePath::ToText(m_path.c_str()));
}

bool KxStagedFile::TakeTargetName(bool bReplace)
{
    if (!m_bMove && m_bReplaces)
        CopyAttributes(m_target.c_str(), m_path.c_str(), false);
    // Old content, or the source of a move, goes only when the new content is on the disk.
    const bool bSync = m_bMove || m_bReplaces;
    return (!bSync || SyncToDisk(m_path.c_str())) && RenameFile(m_path.c_str(), m_target.c_str(), bReplace) &&
           (!bSync || SyncToDisk(GetFolderOf(m_target).c_str()));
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

void CopyAttributes(const char* pFrom, const char* pTo, bool bTimes)
{
    struct stat status;
    if (stat(pFrom, &status) != 0)
        return;
    [[maybe_unused]] const int nIgnored = chown(pTo, status.st_uid, status.st_gid);
    chmod(pTo, status.st_mode & 07777);

    std::vector<char> names(65536);
    const ssize_t nNames = listxattr(pFrom, names.data(), names.size());
    std::vector<char> value(65536);
    for (ssize_t n = 0; n < nNames; n += ssize_t(strlen(&names[size_t(n)])) + 1)
    {
        const char* pName = &names[size_t(n)];
        const ssize_t nValue = getxattr(pFrom, pName, value.data(), value.size());
        if (nValue >= 0)
            setxattr(pTo, pName, value.data(), size_t(nValue), 0);
    }
    const timespec aTimes[2] = {status.st_atim, status.st_mtim};
    if (bTimes)
        utimensat(AT_FDCWD, pTo, aTimes, 0);
}
