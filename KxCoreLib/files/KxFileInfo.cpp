/*
 * Pairs a name with the status that the system gives for it, so that later questions need no
 * further call. A failed Set clears the record, so no old status is left behind. The free
 * functions compare statuses or try a real open, which the temporary KxFile closes again at once.
 */
#include "KxCoreLib/files/KxFileInfo.h"

#include "KxCoreLib/files/KxFile.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxNativePath.h"

#include <fcntl.h>

void KxFileInfo::Clear()
{
    m_bValid = false;
    m_name.Empty();
    m_status = {};
}

bool KxFileInfo::Set(const KxFilename& name, const struct stat* pStatus)
{
    struct stat status = {};
    if (pStatus)
        status = *pStatus;
    else if (stat(KxNativePath(name.GetLocalPath()), &status) != 0)
    {
        Clear();
        m_name.SetLowerCaseExtension(false);
        return false;
    }
    m_bValid = true;
    m_name = name;
    m_name.SetLowerCaseExtension(false);
    m_status = status;
    // IsFolder answers from m_status, so this has to come after the assignment.
    if (IsFolder())
        m_name.EnsureTrailingSeparator();
    return true;
}

KxString KxFileInfo::GetPath() const
{
    KxString path = m_name.GetFilename();
    if (IsFolder())
        path.TrimRightChars(L"\\/");
    return path;
}

// Not by the split of names, for which '\' separates as well.
KxString KxFileInfo::GetName() const
{
    KxString path = m_name.GetLocalPath();
    path.TrimRightChar(L'/');
    return path.MidToEnd(path.ReverseFindChar(L'/') + 1);
}

bool IsSameFile(const struct stat& a, const struct stat& b)
{
    return a.st_dev == b.st_dev && a.st_ino == b.st_ino;
}

static bool IsSameTime(const timespec& a, const timespec& b)
{
    return a.tv_sec == b.tv_sec && a.tv_nsec == b.tv_nsec;
}

bool IsFileUnchanged(int nFolder, const char* pPath, const struct stat& before)
{
    struct stat now;
    if (fstatat(nFolder, pPath, &now, S_ISLNK(before.st_mode) ? AT_SYMLINK_NOFOLLOW : 0) != 0 ||
        now.st_size != before.st_size || !IsSameTime(now.st_mtim, before.st_mtim))
        return false;
    // Some programs that write tags set the modification time back. Memory sticks keep neither numbers nor the time of
    // the last change: when the system has forgotten a file meanwhile, both are new.
    const bool bForgotten = now.st_ino != before.st_ino && IsSameTime(now.st_ctim, now.st_mtim);
    // If tags were written and the time set back, st_ino stays and st_ctim is newer: changed. If
    // st_ino went from 10 to 57 and st_ctim equals st_mtim, the matching size and modification
    // time decide: unchanged.
    return bForgotten || IsSameTime(now.st_ctim, before.st_ctim);
}

bool CanOpenFileForReading(const KxFilename& name, bool bDefault)
{
    if (!name.IsLocalFilename() || !KxFileInfo(name).IsValid())
        return bDefault;
    return KxFile(name, KxFile::READ, KxFile::SHARE_READ, KxFile::OPEN_EXISTING).Open();
}

bool CanOpenFileForWriting(const KxFilename& name, bool bDefault, bool* pReadOnly)
{
    bool bReadOnly = false;
    const KxFileInfo info(name);
    bool bResult = bDefault;
    if (name.IsLocalFilename() && info.IsValid())
    {
        bReadOnly = !(info.GetStatus().st_mode & S_IWUSR);
        // Share mode 0 makes Open take the lock, so a file that another such writer holds is
        // refused as well. OPEN_EXISTING leaves the content alone.
        bResult = !bReadOnly && KxFile(name, KxFile::WRITE, 0, KxFile::OPEN_EXISTING).Open();
        uint64_t nIgnored;
        // The file's own bits allow writing, yet the open failed; a disk mounted read-only may be
        // the reason.
        if (!bResult && !bReadOnly)
            KxFileSystem::KxStatFS(name.GetLocalPath(), nIgnored, nIgnored, nIgnored, bReadOnly);
    }
    if (pReadOnly)
        *pReadOnly = bReadOnly;
    return bResult;
}
