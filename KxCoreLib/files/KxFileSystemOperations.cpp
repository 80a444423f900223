#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/files/KxStagedFile.h"
#include "KxCoreLib/files/KxSystemProgram.h"
#include "KxCoreLib/system/KxLog.h"

#include <cerrno>
#include <climits>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

static bool Exists(const char* pPath)
{
    struct stat status;
    return lstat(pPath, &status) == 0;   // a link without a target takes the name as well
}

static bool IsSameFile(const struct stat& a, const struct stat& b)
{
    return a.st_dev == b.st_dev && a.st_ino == b.st_ino;
}

static void TakeAttributes(const char* pFrom, const char* pTo)
{
    struct stat status;
    if (stat(pFrom, &status) != 0)
        return;
    CopyOwnerAndLabels(pFrom, pTo);
    SetPermissions(pTo, status);
    SetTimes(pTo, status);
}

static bool CopyWhole(const std::string& from, const std::string& to, bool bReplace, bool bMove)
{
    struct stat source;
    struct stat target;
    if (stat(from.c_str(), &source) != 0 || !S_ISREG(source.st_mode) || (!bReplace && Exists(to.c_str())) ||
        (stat(to.c_str(), &target) == 0 && IsSameFile(source, target)))
        return false;
    const int nSource = open(from.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
    if (nSource == -1)
        return false;
    KxStagedFile staged(to, bMove ? KxStagedFile::MOVE : KxStagedFile::COPY, source.st_mode & 0777);
    const bool bCopied = staged.IsValid() && CopyContent(nSource, staged.GetDescriptor());
    close(nSource);
    if (!bCopied)
        return false;
    if (bMove)
    {
        // Somebody may still be writing to the source, which the copy then lacks.
        if (!SyncToDisk(staged.GetPath().c_str()) || !IsFileUnchanged(from.c_str(), source))
            return false;
        TakeAttributes(from.c_str(), staged.GetPath().c_str());
    }
    return staged.TakeTargetName(bReplace);
}

static bool Move(const KxString& from, const KxString& to, bool bReplace)
{
    const KxNativePath source(from);
    const KxNativePath target(to);
    struct stat status;
    struct stat old;
    if (lstat(source, &status) != 0)
        return false;
    // A link in the place of a file could show that place itself, or nothing: what it shows goes there instead.
    const bool bTaken = lstat(target, &old) == 0;
    // For two names of one file the system does nothing and says that it did.
    if (bTaken && IsSameFile(status, old) && !S_ISDIR(status.st_mode) && status.st_nlink > 1)
        return false;
    if (!bTaken || !S_ISLNK(status.st_mode))
    {
        if (bReplace && bTaken && !SyncToDisk(source))
            return false;
        if (RenameFile(source, target, bReplace))
            return true;
        if (errno != EXDEV)
            return false;
    }
    if (!S_ISREG(status.st_mode) && !S_ISLNK(status.st_mode))
    {
        if (bTaken && !bReplace)
            return false;
        RunSystemProgram({"mv", "-f", "-T", "--", source.GetBytes(), target.GetBytes()});
        return !Exists(source);   // goes last; the program's status may have been taken by the host
    }
    if (!CopyWhole(source.GetBytes(), target.GetBytes(), bReplace, true))
        return false;
    unlink(source);
    return true;
}

bool KxFileSystem::GetFileExists(const KxString& name, bool bUseService)
{
    return KxFilename(name).GetFileExists(bUseService, false);
}

bool KxFileSystem::IsFile(const KxString& path)
{
    struct stat status;
    return stat(KxNativePath(path), &status) == 0 && !S_ISDIR(status.st_mode);
}

bool KxFileSystem::IsDirectory(const KxString& path)
{
    struct stat status;
    return stat(KxNativePath(path), &status) == 0 && S_ISDIR(status.st_mode);
}

int64_t KxFileSystem::GetFileSize(const KxString& name, bool bAllowURL)
{
    return KxFilename(name).GetFileSize(bAllowURL);
}

bool KxFileSystem::DeleteFile(const KxString& name)
{
    if (name.IsEmpty())
        return false;
    if (unlink(KxNativePath(name)) == 0)
        return true;
    const int nError = errno;
    if (IsFile(name))
        LogFormat(1, L"KxFileSystem::DeleteFile", L"Error %d deleting existing file: %s", nError, name);
    return false;
}

bool KxFileSystem::MoveFile(const KxString& from, const KxString& to)
{
    return Move(from, to, true);
}

bool KxFileSystem::CopyFile(const KxString& from, const KxString& to, bool bFailIfExists)
{
    return CopyWhole(KxNativePath(from).GetBytes(), KxNativePath(to).GetBytes(), !bFailIfExists, false);
}

// Under the new name or, when that is empty, the source's own one; empty without a source or a folder.
static KxString GetTargetInFolder(const KxString& source, const KxString& folder, const KxString& newName)
{
    if (source.IsEmpty() || folder.IsEmpty())
        return KxString();
    KxString target = folder;
    target.EnsureTrailingChar(L'/');
    return target + (newName.IsEmpty() ? source.MidToEnd(source.ReverseFindChar(L'/') + 1) : newName);
}

bool KxFileSystem::CopyFileWithAttributes(const KxString& from, const KxString& to, bool bFailIfExists)
{
    if (!CopyFile(from, to, bFailIfExists))
        return false;
    TakeAttributes(KxNativePath(from), KxNativePath(to));
    return true;
}

bool KxFileSystem::CopyFileToDirectory(const KxFilename& source, const KxString& folder, bool bFailIfExists,
                                       const KxString& newName)
{
    const KxString path = source.GetLocalPath();
    const KxString target = GetTargetInFolder(path, folder, newName);
    return !target.IsEmpty() && CopyFile(path, target, bFailIfExists);
}

bool KxFileSystem::MoveFileToDirectory(const KxFilename& source, const KxString& folder, const KxString& newName)
{
    const KxString path = source.GetLocalPath();
    const KxString target = GetTargetInFolder(path, folder, newName);
    KxString createdFolder = folder;
    return !target.IsEmpty() && MakeDirectoryTree(createdFolder, false) && Move(path, target, false);
}

// The old file keeps its name and content until the new one takes its place in one step.
bool KxFileSystem::SafeReplaceFile(const KxString& oldFile, const KxString& newFile, uint32_t nMinimumSize,
                                   bool bDeleteNewOnFailure, bool bTouchFiles)
{
    struct stat oldStatus;
    struct stat newStatus;
    const KxNativePath newPath(newFile);
    const bool bOldExists = stat(KxNativePath(oldFile), &oldStatus) == 0;
    const bool bNewExists = stat(newPath, &newStatus) == 0;
    const bool bLargeEnough = bNewExists && newStatus.st_size >= int64_t(nMinimumSize);
    if (bOldExists && bNewExists && ::IsSameFile(oldStatus, newStatus))
        return bLargeEnough;   // the new file is in its place and no failure may delete it
    bool bReplaced = false;
    if (bLargeEnough)
    {
        if (bTouchFiles && bOldExists)
            chmod(newPath, oldStatus.st_mode & 07777);
        bReplaced = MoveFile(newFile, oldFile);
        if (!bReplaced && bOldExists)
            LogFormat(1, L"KxFileSystem::SafeReplaceFile", L"Error moving new file into place of original name");
    }
    if (!bReplaced && bDeleteNewOnFailure)
        DeleteFile(newFile);
    return bReplaced;
}

// A number may make a name longer than the system takes: what stands before it gives way.
static void ShortenNumberedName(KxString& name)
{
    const KxFilename filename(name);
    const KxString title = filename.GetTitle();
    const int nName = filename.GetPath().GetLength();
    int nNumber = title.ReverseFindChar(L'(');
    if (nNumber > 0 && title[nNumber - 1] == L' ')
        nNumber--;
    for (; nNumber > 0 && KxNativePath(name.MidToEnd(nName)).GetBytes().size() > NAME_MAX; nNumber--)
        name = name.Left(nName + nNumber - 1) + name.MidToEnd(nName + nNumber);
}

void KxFileSystem::MakeFilenameUnique(KxString& name)
{
    while (!name.IsEmpty() && Exists(KxNativePath(KxFilename::FromPath(name).GetLocalPath())))
    {
        KxFilename::IncrementFileTitleNumber(name, false);
        ShortenNumberedName(name);
    }
}

void KxFileSystem::MakeDirectoryNameUnique(KxString& folder)
{
    KxString path = folder;
    path.TrimRightChars(L"/\\");
    if (path.IsEmpty())
        return;
    while (path.FindChar(L'/') >= 0 && Exists(KxNativePath(path)))
        path.IncrementNumberSuffix(false);
    path.EnsureTrailingChar(L'/');
    folder = path;
}
