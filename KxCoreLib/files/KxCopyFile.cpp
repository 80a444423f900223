/*
 * Copies files by way of a staged file, which takes the target's name only when its content is
 * complete. CopyWholeFile checks source and target, copies the data with its holes and then, where
 * the staged file asks for it, the attributes. A move also needs the copy synced and the source
 * unchanged, and KxCopiedSources then deletes the source if its status still fits. Attributes are
 * copied as far as possible, and a failure there does not fail the copy.
 */
#include "KxCoreLib/files/KxCopyFile.h"

#include "KxCoreLib/files/KxDescriptor.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxLog.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <vector>

bool WriteAll(int nTarget, const void* pData, int64_t nBytes)
{
    const char* pBytes = static_cast<const char*>(pData);
    while (nBytes > 0)
    {
        const ssize_t nWritten = write(nTarget, pBytes, size_t(nBytes));
        if (nWritten < 0 && errno == EINTR)
            continue;
        // A write of nothing counts as a failure, as the loop might otherwise never end.
        if (nWritten <= 0)
            return false;
        pBytes += nWritten;
        nBytes -= nWritten;
    }
    return true;
}

bool CopyContent(int nSource, int nTarget, int64_t nMaximum)
{
    // Stops early between some file systems, and for files whose size the system does not know.
    constexpr int64_t STEP = 1 << 30;
    ssize_t nCopied;
    // Both calls use and advance the files' own positions, so the loop below goes on exactly where
    // this one stopped. An error here is no failure yet, since plain reading may still work.
    while ((nCopied = copy_file_range(nSource, nullptr, nTarget, nullptr, size_t(std::min(nMaximum, STEP)), 0)) > 0)
        nMaximum -= nCopied;
    char aBlock[65536];
    ssize_t nRead;
    // With 100000 bytes wanted, full reads bring 65536 and 34464; the next asks for 0 bytes, gets
    // 0 and ends the loop.
    while ((nRead = read(nSource, aBlock, size_t(std::min<int64_t>(nMaximum, sizeof(aBlock))))) != 0)
    {
        if (nRead < 0 ? errno != EINTR : !WriteAll(nTarget, aBlock, nRead))
            return false;
        // An interrupted read returns -1, which must not raise the count that is left.
        nMaximum -= std::max<ssize_t>(nRead, 0);
    }
    return true;
}

bool CopySparseContent(int nSource, int nTarget)
{
    constexpr int64_t BLOCK = 512;   // the unit of st_blocks
    struct stat source;
    // A file that takes up at least its own size on disk is copied in one go: 2000 blocks are
    // 1024000 bytes, enough for a size of 1000000.
    if (fstat(nSource, &source) != 0 || source.st_blocks * BLOCK >= source.st_size)
        return CopyContent(nSource, nTarget);
    off_t nDone = 0;
    off_t nData;
    while ((nData = lseek(nSource, nDone, SEEK_DATA)) >= 0)
    {
        // The end of the file counts as a hole too, so the last piece of data also has an end.
        // Both searches move the source's position, which is why it is set back to the data before
        // copying.
        nDone = lseek(nSource, nData, SEEK_HOLE);
        if (nDone < 0 || lseek(nSource, nData, SEEK_SET) < 0 || lseek(nTarget, nData, SEEK_SET) < 0 ||
            !CopyContent(nSource, nTarget, nDone - nData))
            return false;
    }
    if (errno == ENXIO)   // only a hole is left
        nDone = source.st_size;
    // Any other error leaves nDone after the last piece copied, and the rest is copied plainly.
    // ftruncate gives the target a hole at its end, which no write would make. For 4096 bytes of
    // data in a file of 1 MB, nDone goes from 4096 to the full size, and the last copy finds only
    // what was added meanwhile.
    return ftruncate(nTarget, nDone) == 0 && lseek(nSource, nDone, SEEK_SET) >= 0 &&
           lseek(nTarget, nDone, SEEK_SET) >= 0 && CopyContent(nSource, nTarget);
}

void CopyOwnerAndLabels(int nFrom, int nTo)
{
    struct stat status;
    if (fstat(nFrom, &status) != 0)
        return;
    // One by one: the members of a group may pass on the group, but not the owner.
    [[maybe_unused]] int nIgnored = fchown(nTo, uid_t(-1), status.st_gid);
    nIgnored = fchown(nTo, status.st_uid, gid_t(-1));

    const std::string from = GetDescriptorPath(nFrom);   // it may be open without the right to read
    const ssize_t nNeeded = listxattr(from.c_str(), nullptr, 0);
    if (nNeeded <= 0)
        return;
    std::vector<char> names(size_t(nNeeded) + 1);
    std::vector<char> value(65536);
    // If the list has grown since its size was asked, this fails and no labels are copied.
    const ssize_t nNames = listxattr(from.c_str(), names.data(), size_t(nNeeded));
    // Names follow each other, each with a null at its end: "user.a" and "user.bc" start at 0 and
    // 7, and the loop ends at 15.
    for (ssize_t n = 0; n < nNames; n += ssize_t(strlen(&names[size_t(n)])) + 1)
    {
        const char* pName = &names[size_t(n)];
        const ssize_t nValue = getxattr(from.c_str(), pName, value.data(), value.size());
        if (nValue >= 0)
            fsetxattr(nTo, pName, value.data(), size_t(nValue), 0);
    }
}

void SetPermissions(int nFile, const struct stat& source)
{
    struct stat status;
    if (fstat(nFile, &status) != 0)
        return;
    mode_t nMode = source.st_mode & 07777;
    // Compares with the owner that the target really has, so the owner must be set before. Mode
    // 04755 becomes 0755 under another owner.
    if (status.st_uid != source.st_uid || status.st_gid != source.st_gid)
        nMode &= ~mode_t(S_ISUID | S_ISGID);
    if (S_ISDIR(status.st_mode))
        nMode |= status.st_mode & S_ISGID;   // what is made in a shared folder belongs to its group
    fchmod(nFile, nMode);
}

void SetTimes(int nFile, const struct stat& source)
{
    const timespec aTimes[2] = {source.st_atim, source.st_mtim};
    futimens(nFile, aTimes);
}

void CopyAttributes(int nFrom, int nTo)
{
    struct stat status;
    if (fstat(nFrom, &status) != 0)
        return;
    // The order matters: a change of owner can clear permission bits that were set before it.
    CopyOwnerAndLabels(nFrom, nTo);
    SetPermissions(nTo, status);
    SetTimes(nTo, status);
}

bool CopyWholeFile(int nFromFolder, const char* pFrom, int nToFolder, const char* pTo, KxStagedFile::Purpose nPurpose,
                   bool bReplace)
{
    struct stat source;
    if (fstatat(nFromFolder, pFrom, &source, 0) != 0 || !S_ISREG(source.st_mode))
        return false;
    struct stat target;
    // To replace, a link is followed to see whether it leads to the source. Otherwise the name
    // itself counts, so even a broken link is taken.
    const bool bTaken = fstatat(nToFolder, pTo, &target, bReplace ? 0 : AT_SYMLINK_NOFOLLOW) == 0;
    if (bTaken && (!bReplace || IsSameFile(source, target)))
        return false;
    // O_NONBLOCK keeps this from waiting for a writer if a pipe has taken the name since the
    // check.
    KxDescriptor file(openat(nFromFolder, pFrom, O_RDONLY | O_NONBLOCK | O_CLOEXEC));
    if (file == -1)
        return false;
    KxStagedFile staged(pTo, nPurpose, source.st_mode & 0777, nToFolder);
    if (!staged.IsValid() || !CopySparseContent(file, staged.GetDescriptor()))
        return false;
    if (staged.BringsAttributes())
        CopyAttributes(file, staged.GetDescriptor());
    // Somebody may still be writing to the source, which the copy then lacks.
    if (nPurpose == KxStagedFile::MOVE &&
        (!SyncToDisk(staged.GetDescriptor()) || !IsFileUnchanged(nFromFolder, pFrom, source)))
        return false;
    // On exFAT by its FUSE driver the target may be the source, spelled in another case, with a number of its own. To
    // replace a file that is open ends that driver.
    file.Close();
    return staged.TakeTargetName(bReplace);
}

bool KxCopiedSources::Delete(int nFolder, const char* pName, struct stat copied)
{
    const std::pair id(copied.st_dev, copied.st_ino);
    const auto known = m_deleted.find(id);
    // Deleting one name of a file changes its status time. If names a and b were copied at time 10
    // and deleting a made it 20, b is compared with 20 and not taken for changed.
    if (known != m_deleted.end())
        copied.st_ctim = known->second;
    struct stat status;
    const bool bShowsDeleted = known != m_deleted.end() && fstatat(nFolder, pName, &status, 0) != 0;   // a link
    if (!bShowsDeleted && !IsFileUnchanged(nFolder, pName, copied))
        return false;
    const int nFlags = O_PATH | O_CLOEXEC | (S_ISLNK(copied.st_mode) ? O_NOFOLLOW : 0);
    // Opened before the name goes, so that the status can still be read afterwards. O_PATH needs
    // no right to read the file.
    const KxDescriptor file(openat(nFolder, pName, nFlags));
    if (unlinkat(nFolder, pName, 0) != 0)
    {
        LogFormat(1, L"KxFileSystem::DeleteFile", L"Error %d deleting existing file: %s", errno,
                  KxNativePath::ToText(pName));
        return false;
    }
    if (fstat(file, &status) == 0)
        m_deleted[id] = status.st_ctim;
    return true;
}
