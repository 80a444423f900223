#include "KxCoreLib/files/KxStagedFile.h"

#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxNativePath.h"

#include <cerrno>
#include <climits>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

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
        m_nOldMode = int(status.st_mode & 07777);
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
    if (!m_bMove && m_nOldMode != -1)
        chmod(m_path.c_str(), mode_t(m_nOldMode));
    // Old content, or the source of a move, goes only when the new content is on the disk.
    const bool bSync = m_bMove || m_nOldMode != -1;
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
