#include "KxCoreLib/files/KxMoveTree.h"

#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFolderReader.h"
#include "KxCoreLib/files/KxNativePath.h"

#include <climits>
#include <filesystem>
#include <map>
#include <utility>

namespace
{

// Links stay links, and several names of one file stay that.
class CTreeCopy
{
public:
    explicit CTreeCopy(int nRoot) : m_nRoot(nRoot) {}

    // From one open folder to another. The path leads from the root to the copy.
    bool Copy(int nFrom, const char* pName, int nTo, const std::string& path)
    {
        struct stat status;
        if (fstatat(nFrom, pName, &status, AT_SYMLINK_NOFOLLOW) != 0)
            return false;
        const char* const pCopy = path.c_str() + path.rfind('/') + 1;
        if (S_ISDIR(status.st_mode))
            return CopyFolder(nFrom, pName, nTo, path);
        if (status.st_nlink > 1)
        {
            const auto [known, bFirst] = m_names.emplace(std::pair(status.st_dev, status.st_ino), path);
            if (!bFirst)
                return linkat(m_nRoot, known->second.c_str(), nTo, pCopy, 0) == 0;
        }
        return S_ISREG(status.st_mode) ? CopyFile(nFrom, pName, nTo, pCopy) : Remake(nFrom, pName, nTo, pCopy, status);
    }

private:
    bool CopyFolder(int nFrom, const char* pName, int nTo, const std::string& path)
    {
        const char* const pCopy = path.c_str() + path.rfind('/') + 1;
        KxFolderReader source(nFrom, pName, false);
        std::vector<KxFolderReader::CEntry> entries;
        if (!source.IsOpen() || !source.Read(entries) || mkdirat(nTo, pCopy, S_IRWXU) != 0)
            return false;
        const KxDescriptor folder(openat(nTo, pCopy, O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC));
        for (const KxFolderReader::CEntry& entry : entries)
            if (!Copy(source.GetDescriptor(), entry.m_name.c_str(), folder, path + "/" + entry.m_name))
                return false;
        CopyAttributes(source.GetDescriptor(), folder);
        return true;
    }

    static bool CopyFile(int nFrom, const char* pName, int nTo, const char* pCopy)
    {
        const KxDescriptor source(openat(nFrom, pName, O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC));
        KxDescriptor copy(openat(nTo, pCopy, O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR));
        if (source == -1 || copy == -1 || !CopySparseContent(source, copy))
            return false;
        CopyAttributes(source, copy);
        return copy.Close();
    }

    // A link, a pipe or a device.
    static bool Remake(int nFrom, const char* pName, int nTo, const char* pCopy, const struct stat& status)
    {
        char aLink[PATH_MAX] = {};
        const bool bMade = S_ISLNK(status.st_mode) ? readlinkat(nFrom, pName, aLink, sizeof(aLink) - 1) > 0 &&
                                                         symlinkat(aLink, nTo, pCopy) == 0
                                                   : mknodat(nTo, pCopy, status.st_mode, status.st_rdev) == 0;
        const timespec aTimes[2] = {status.st_atim, status.st_mtim};
        [[maybe_unused]] const int nIgnored = fchownat(nTo, pCopy, status.st_uid, status.st_gid, AT_SYMLINK_NOFOLLOW);
        utimensat(nTo, pCopy, aTimes, AT_SYMLINK_NOFOLLOW);
        return bMade;
    }

    int m_nRoot;
    std::map<std::pair<dev_t, ino_t>, std::string> m_names;   // the first copy of each file that has several names
};

}   // namespace

// By its real path, since others may be refused.
static bool RemoveFolder(const std::string& path)
{
    std::error_code error;
    return KxFileSystem::RemoveDirectoryRecursive(
        KxNativePath::ToText(std::filesystem::canonical(path, error).c_str()));
}

bool MoveTreeToOtherDisk(const char* pSource, const char* pTarget, bool bReplace)
{
    std::string name(pTarget);
    name.resize(name.find_last_not_of('/') + 1);
    const std::string parent = name.substr(0, name.rfind('/') + 1) + ".";
    name.erase(0, name.rfind('/') + 1);
    const KxDescriptor folder(open(parent.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (folder == -1 || !KxFileSystem::IsDirectoryEmpty(KxNativePath::ToText(pTarget), true, false, true))
        return false;
    const std::string staged = GetStagedName();
    if (CTreeCopy(folder).Copy(AT_FDCWD, pSource, folder, staged) && syncfs(folder) == 0 &&
        RenameFile(folder, staged.c_str(), name.c_str(), bReplace))
        return unlink(pSource) == 0 || RemoveFolder(pSource);
    if (unlinkat(folder, staged.c_str(), 0) != 0)
        RemoveFolder(parent + "/" + staged);
    return false;
}
