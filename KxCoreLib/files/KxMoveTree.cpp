/*
 * Moves a single entry to another disk by copying it and then deleting the source. MoveToOtherDisk
 * chooses the way by type: a folder is copied as a tree under a staged name beside the target,
 * synced and renamed into place before the source is emptied; files and links go through
 * CopyWholeFile; other kinds are made anew. The tree copy records each entry with the status it
 * had, and the deletion follows that record, so entries that appeared later are not touched.
 */
#include "KxCoreLib/files/KxMoveTree.h"

#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFolderReader.h"
#include "KxCoreLib/files/KxNativePath.h"

#include <cerrno>
#include <climits>
#include <filesystem>
#include <map>
#include <utility>

namespace
{

// Where something lies: an open folder, so that nobody who may change the names above it leads us elsewhere.
struct CPlace
{
    explicit CPlace(const char* pPath) : m_name(pPath)
    {
        m_name.resize(m_name.find_last_not_of('/') + 1);
        const std::filesystem::path name = std::filesystem::path(m_name).filename();
        std::error_code error;
        // When canonical fails it gives an empty path. The name is then empty too, and the calls
        // that use it fail.
        if (name == "." || name == "..")   // by which nothing can be deleted
            m_name = std::filesystem::canonical(m_name, error).string();
        // "/m/a/" has become "/m/a" by now, which gives the folder "/m/." and the name "a". For a
        // bare "a" rfind finds nothing, adding 1 gives 0, and the folder is ".".
        const std::string parent = m_name.substr(0, m_name.rfind('/') + 1) + ".";
        m_folder = KxDescriptor(open(parent.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC));
        m_name.erase(0, m_name.rfind('/') + 1);
    }
    KxDescriptor m_folder;
    std::string m_name;
};

struct CCopied
{
    std::string m_name;
    struct stat m_status = {};        // of the source
    std::vector<CCopied> m_entries;   // of a folder
};

KxDescriptor OpenFolder(int nParent, const std::string& name)
{
    return KxDescriptor(openat(nParent, name.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC));
}

// A link, a pipe or a device.
bool Remake(int nFrom, const std::string& name, int nTo, const std::string& copy, const struct stat& status)
{
    // readlinkat writes no zero at the end. The array starts out as zeros and its last byte is
    // never offered, so the text is always terminated.
    char aLink[PATH_MAX] = {};
    const char* const pCopy = copy.c_str();
    const bool bMade = S_ISLNK(status.st_mode) ? readlinkat(nFrom, name.c_str(), aLink, sizeof(aLink) - 1) > 0 &&
                                                     symlinkat(aLink, nTo, pCopy) == 0
                                               : mknodat(nTo, pCopy, status.st_mode, status.st_rdev) == 0;
    const timespec aTimes[2] = {status.st_atim, status.st_mtim};
    // Giving a file to another owner usually takes special rights, so a refusal does not make the
    // copy fail.
    [[maybe_unused]] const int nIgnored = fchownat(nTo, pCopy, status.st_uid, status.st_gid, AT_SYMLINK_NOFOLLOW);
    utimensat(nTo, pCopy, aTimes, AT_SYMLINK_NOFOLLOW);
    return bMade;
}

// Links stay links, and several names of one file stay that.
class CTreeCopy
{
public:
    explicit CTreeCopy(int nRoot) : m_nRoot(nRoot) {}

    // What one open folder holds, into another one. The path leads there from the root.
    bool CopyEntries(KxFolderReader& from, int nTo, const std::string& path, std::vector<CCopied>& copied)
    {
        std::vector<KxFolderReader::CEntry> entries;
        if (!from.IsOpen() || !from.Read(entries))
            return false;
        for (const KxFolderReader::CEntry& entry : entries)
        {
            // Recorded before it is copied, so that the clean-up after a failure also covers an
            // entry that was only half made.
            CCopied& copy = copied.emplace_back();
            copy.m_name = entry.m_name;
            if (!Copy(from.GetDescriptor(), nTo, path + entry.m_name, copy))
                return false;
        }
        // Comes last, since new entries change the folder's times and a mode without write
        // permission would keep them out.
        CopyAttributes(from.GetDescriptor(), nTo);
        return true;
    }

private:
    bool Copy(int nFrom, int nTo, const std::string& path, CCopied& copied)
    {
        const char* const pName = copied.m_name.c_str();
        struct stat& status = copied.m_status;
        if (fstatat(nFrom, pName, &status, AT_SYMLINK_NOFOLLOW) != 0)
            return false;
        if (S_ISDIR(status.st_mode))
        {
            KxFolderReader folder(nFrom, pName, false);
            // The descriptor from OpenFolder is a temporary that lives until the whole expression
            // is done, and so through the copy of everything inside.
            return mkdirat(nTo, pName, S_IRWXU) == 0 &&
                   CopyEntries(folder, OpenFolder(nTo, copied.m_name), path + "/", copied.m_entries);
        }
        if (status.st_nlink > 1)
        {
            // If b/c and a are one file and b/c comes first, it is copied and noted as "b/c". For
            // a the emplace finds that path, and a becomes a link to the copy, looked up from the
            // root of the new tree. Folders, which often have a link count above 1, were dealt
            // with before.
            const auto [known, bFirst] = m_names.emplace(std::pair(status.st_dev, status.st_ino), path);
            if (!bFirst)
                return linkat(m_nRoot, known->second.c_str(), nTo, pName, 0) == 0;
        }
        return S_ISREG(status.st_mode) ? CopyFile(nFrom, nTo, pName)
                                       : Remake(nFrom, copied.m_name, nTo, copied.m_name, status);
    }

    static bool CopyFile(int nFrom, int nTo, const char* pName)
    {
        // With O_NONBLOCK the call does not hang if a pipe has taken the name since the status was
        // read.
        const KxDescriptor source(openat(nFrom, pName, O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC));
        // O_EXCL refuses a name that exists, even a link, so nothing is written into a file that
        // was not made here.
        KxDescriptor copy(openat(nTo, pName, O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR));
        if (source == -1 || copy == -1 || !CopySparseContent(source, copy))
            return false;
        CopyAttributes(source, copy);
        // Some file systems report a failed write only on closing, so that result counts as well.
        return copy.Close();
    }

    int m_nRoot;
    std::map<std::pair<dev_t, ino_t>, std::string> m_names;   // the first copy of each file that has several names
};

}   // namespace

// Empties the source, of which only what was copied goes, or without pSources a copy that is of no use.
static bool DeleteEntries(int nFolder, const std::vector<CCopied>& copied, KxCopiedSources* pSources)
{
    // A copied folder may already have a mode that forbids deleting in it. The source's own mode
    // is left alone.
    if (!pSources)
        fchmod(nFolder, S_IRWXU);
    bool bAll = true;
    for (const CCopied& entry : copied)
    {
        const char* const pName = entry.m_name.c_str();
        const bool bFolder = S_ISDIR(entry.m_status.st_mode);
        // The result is not needed: whatever stays inside makes the removal of the folder itself
        // fail below.
        if (bFolder)
            DeleteEntries(OpenFolder(nFolder, entry.m_name), entry.m_entries, pSources);
        const bool bDeleted = pSources && !bFolder ? pSources->Delete(nFolder, pName, entry.m_status)
                                                   : unlinkat(nFolder, pName, bFolder ? AT_REMOVEDIR : 0) == 0;
        bAll = bAll && bDeleted;
    }
    return bAll;
}

static bool MoveFolder(const CPlace& source, const CPlace& target, bool bReplace)
{
    KxFolderReader from(source.m_folder, source.m_name.c_str(), false);
    // Staged in the target's own folder, so that the last step is a rename within one file system.
    const std::string staged = GetStagedName();
    if (!from.IsOpen() || mkdirat(target.m_folder, staged.c_str(), S_IRWXU) != 0)
        return false;
    std::vector<CCopied> copied;
    KxFolderReader copy(target.m_folder, staged.c_str(), false);
    std::vector<KxFolderReader::CEntry> others;
    if (copy.IsOpen() && copy.Read(others) && others.empty())   // else it is not the folder that was made
    {
        const int nCopy = copy.GetDescriptor();
        // The order matters: only a complete copy that has reached the disk gets the target's
        // name, and the source is untouched until then.
        if (CTreeCopy(nCopy).CopyEntries(from, nCopy, "", copied) && syncfs(nCopy) == 0 &&
            RenameFile(target.m_folder, staged.c_str(), target.m_name.c_str(), bReplace))
        {
            KxCopiedSources sources;
            // From here on the copy is in place and stays, even when part of the source cannot be
            // deleted. The result is false in that case.
            return DeleteEntries(from.GetDescriptor(), copied, &sources) &&
                   unlinkat(source.m_folder, source.m_name.c_str(), AT_REMOVEDIR) == 0;
        }
        DeleteEntries(nCopy, copied, nullptr);
    }
    unlinkat(target.m_folder, staged.c_str(), AT_REMOVEDIR);
    return false;
}

// Asks for the removal of the other kind, which the system refuses with a reason of its own only to those who may
// delete.
static bool MayDelete(const CPlace& place, bool bFolder)
{
    // unlink on a folder ends with EISDIR, and the removal of a folder on anything else with
    // ENOTDIR. Where the right to delete is missing, another error comes first, such as EACCES.
    return unlinkat(place.m_folder, place.m_name.c_str(), bFolder ? 0 : AT_REMOVEDIR) != 0 &&
           errno == (bFolder ? EISDIR : ENOTDIR);
}

// Without its source a copy is a move; with it, it is of no use.
bool MoveToOtherDisk(const char* pSource, const char* pTarget, bool bReplace)
{
    const CPlace source(pSource);
    const CPlace target(pTarget);
    const char* const pName = source.m_name.c_str();
    struct stat status;
    // Asked before the copy, which could take long and would be useless if the source had to stay.
    if (fstatat(source.m_folder, pName, &status, AT_SYMLINK_NOFOLLOW) != 0 ||
        !MayDelete(source, S_ISDIR(status.st_mode)))
        return false;
    if (S_ISDIR(status.st_mode))
        return KxFileSystem::IsDirectoryEmpty(KxNativePath::ToText(pTarget), true, false, true) &&
               MoveFolder(source, target, bReplace);
    if (S_ISREG(status.st_mode) || S_ISLNK(status.st_mode))
        return CopyWholeFile(source.m_folder, pName, AT_FDCWD, pTarget, KxStagedFile::MOVE, bReplace) &&
               unlinkat(source.m_folder, pName, 0) == 0;
    const std::string staged = GetStagedName();
    const bool bMoved = Remake(source.m_folder, source.m_name, target.m_folder, staged, status) &&
                        RenameFile(target.m_folder, staged.c_str(), target.m_name.c_str(), bReplace);
    // One call serves both outcomes: after success it removes the source, after a failure what was
    // staged. bMoved at the end keeps a successful clean-up from counting as a move.
    return unlinkat(bMoved ? source.m_folder : target.m_folder, bMoved ? pName : staged.c_str(), 0) == 0 && bMoved;
}
