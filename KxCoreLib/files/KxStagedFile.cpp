#include "KxCoreLib/files/KxStagedFile.h"

#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxLog.h"

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <sys/random.h>

static constexpr mode_t PRIVATE = 0600;   // until it has the mode of what it replaces or copies

// Empty for a name alone.
static std::string GetFolderOf(const std::string& path)
{
    return path.substr(0, path.rfind('/') + 1);
}

KxStagedFile::KxStagedFile(const std::string& target, Purpose nPurpose, mode_t nMode, int nFolder)
    : m_nFolder(nFolder), m_target(target), m_nPurpose(nPurpose)
{
    if (m_target.empty() || !FindTarget(nMode))
        return;
    const bool bReplaces = m_old != -1;
    const bool bWritable = bReplaces && euidaccess(GetDescriptorPath(m_old).c_str(), W_OK) == 0;
    if (bReplaces && !bWritable && nPurpose == SAVE)
        return;
    if (Create(GetFolderOf(m_target), bReplaces || BringsAttributes() ? PRIVATE : nMode))
        return;
    const bool bRefused = errno == EACCES || errno == EPERM || errno == EROFS;
    std::error_code ignored;
    m_bElsewhere = bRefused && bWritable && nPurpose != MOVE &&
                   Create(std::filesystem::temp_directory_path(ignored).string() + "/", PRIVATE);
}

KxStagedFile::~KxStagedFile()
{
    if (IsValid())
        unlinkat(m_nFolder, m_path.c_str(), 0);
}

// False when something has the name that no file can replace.
bool KxStagedFile::FindTarget(mode_t nMode)
{
    m_old = KxDescriptor(openat(m_nFolder, m_target.c_str(), O_PATH | O_NOFOLLOW | O_CLOEXEC));
    if (m_old == -1)
        return errno == ENOENT;
    struct stat status;
    if (fstat(m_old, &status) == 0 && S_ISLNK(status.st_mode))
        return m_nPurpose == MOVE || (FollowLink(nMode) && (fstat(m_old, &status) != 0 || S_ISREG(status.st_mode)));
    return S_ISREG(status.st_mode);
}

// Left to the system, which may forbid to follow what others put into folders such as /tmp. Where a link shows nothing
// yet, only a file that is made there tells the place.
bool KxStagedFile::FollowLink(mode_t nMode)
{
    const std::string link = m_target;
    while (true)
    {
        const KxDescriptor previous = std::move(m_old);
        m_old = KxDescriptor(openat(m_nFolder, link.c_str(), O_PATH | O_CLOEXEC));
        const bool bMissing = m_old == -1 && errno == ENOENT;
        if (bMissing)
            m_old = KxDescriptor(openat(m_nFolder, link.c_str(), O_WRONLY | O_CREAT | O_NONBLOCK | O_CLOEXEC, nMode));
        std::error_code error;
        m_target = std::filesystem::read_symlink(GetDescriptorPath(m_old), error).string();
        struct stat shown;
        struct stat found;
        if (error || fstat(m_old, &shown) != 0)
            return false;
        if (lstat(m_target.c_str(), &found) == 0 && IsSameFile(shown, found))
        {
            if (bMissing && unlink(m_target.c_str()) == 0)
                m_old.Close();
            return true;
        }
        // Another program has just replaced the file, whose name is the new one's now; or it has no name any more.
        if (fstat(previous, &found) != 0 || IsSameFile(shown, found))
            return false;
    }
}

std::string GetStagedName()
{
    uint64_t nRandom = 0;
    getrandom(&nRandom, sizeof(nRandom), 0);
    char szName[32];
    snprintf(szName, sizeof(szName), ".velmora-%016llx", static_cast<unsigned long long>(nRandom));
    return szName;
}

bool KxStagedFile::Create(const std::string& folder, mode_t nMode)
{
    do
    {
        m_path = folder + GetStagedName();
        m_file = KxDescriptor(openat(m_nFolder, m_path.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, nMode));
    } while (m_file == -1 && (errno == EEXIST || errno == EINTR));
    if (m_file == -1)
        m_path.clear();
    return m_file != -1;
}

KxFilename KxStagedFile::GetFilename() const
{
    return KxFilename::FromPath(KxNativePath::ToText(GetDescriptorPath(m_file).c_str()));
}

// The old content goes only when the disk has room for the new one.
bool KxStagedFile::WriteOverTarget(const KxDescriptor& content)
{
    KxDescriptor target(open(GetDescriptorPath(m_old).c_str(), O_WRONLY | O_CLOEXEC));
    struct stat status;
    if (target == -1 || fstat(content, &status) != 0 || lseek(content, 0, SEEK_SET) != 0 ||
        (fallocate(target, FALLOC_FL_KEEP_SIZE, 0, status.st_size) != 0 && (errno == ENOSPC || errno == EDQUOT)))
        return false;
    bool bWritten = CopyContent(content, target) && ftruncate(target, status.st_size) == 0;
    if (bWritten && BringsAttributes())
        CopyAttributes(content, target);
    bWritten = bWritten && SyncToDisk(target) && target.Close();
    if (bWritten)
        return true;
    // Some file systems cannot tell beforehand whether there is room.
    LogFormat(1, L"KxStagedFile::WriteOverTarget", L"Error %d writing %s. The whole new content is in %s", errno,
              KxNativePath::ToText(m_target.c_str()), KxNativePath::ToText(m_path.c_str()));
    m_path.clear();
    return false;
}

bool KxStagedFile::TakeTargetName(bool bReplace)
{
    if (!IsValid())
        return false;
    const bool bReplaces = m_old != -1;
    const bool bMayWriteOver = bReplaces && bReplace && m_nPurpose != MOVE;
    if (m_bElsewhere)
        return bMayWriteOver && SyncToDisk(m_file) && WriteOverTarget(m_file);
    struct stat old;
    if (bReplaces && !BringsAttributes() && fstat(m_old, &old) == 0)
    {
        CopyOwnerAndLabels(m_old, m_file);
        SetPermissions(m_file, old);
    }
    // Old content, or the source of a move, goes only when the new content is on the disk.
    const bool bSync = m_nPurpose == MOVE || bReplaces;
    struct stat written;
    if ((bSync && !SyncToDisk(m_file)) || fstat(m_file, &written) != 0 || !m_file.Close())
        return false;
    if (RenameFile(m_nFolder, m_path.c_str(), m_target.c_str(), bReplace))
    {
        const std::string folder = GetFolderOf(m_target) + ".";
        m_path.clear();
        return !bSync || SyncToDisk(KxDescriptor(openat(m_nFolder, folder.c_str(), O_RDONLY | O_CLOEXEC)));
    }
    // A file is mounted there, or it is another user's in a folder such as /tmp.
    if (!bMayWriteOver || (errno != EBUSY && errno != EPERM && errno != EACCES))
        return false;
    const KxDescriptor content(openat(m_nFolder, m_path.c_str(), O_RDONLY | O_NOFOLLOW | O_CLOEXEC));
    struct stat found;
    return fstat(content, &found) == 0 && IsSameFile(found, written) && WriteOverTarget(content);
}

bool RenameFile(int nFolder, const char* pFrom, const char* pTo, bool bReplace)
{
    if (bReplace)
        return renameat(nFolder, pFrom, nFolder, pTo) == 0;
    if (renameat2(nFolder, pFrom, nFolder, pTo, RENAME_NOREPLACE) == 0)
        return true;
    struct stat status;
    const bool bUnsupported = errno == EINVAL || errno == ENOSYS;
    return bUnsupported && fstatat(nFolder, pTo, &status, AT_SYMLINK_NOFOLLOW) != 0 &&
           renameat(nFolder, pFrom, nFolder, pTo) == 0;
}

bool SyncToDisk(int nFile)
{
    return fsync(nFile) == 0 || errno == EINVAL || errno == EOPNOTSUPP || errno == EROFS || errno == EBADF;
}
