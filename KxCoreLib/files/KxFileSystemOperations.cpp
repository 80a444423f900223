#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxFolderReader.h"
#include "KxCoreLib/files/KxMoveTree.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxLog.h"

#include <algorithm>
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

// Where case does not matter, a name is taken by the file itself under another spelling. Only the folder tells.
static bool IsOtherSpelling(const KxString& from, const KxString& to)
{
    if (from == to || !TextEqualsNoCase(from, to))
        return false;
    const int nName = to.ReverseFindChar(L'/') + 1;
    const std::string name = KxNativePath(to.MidToEnd(nName)).GetBytes();
    KxFolderReader folder(AT_FDCWD, KxNativePath(to.Left(nName) + L"."), true);
    std::vector<KxFolderReader::CEntry> entries;
    return folder.IsOpen() && folder.Read(entries) &&
           std::none_of(entries.begin(), entries.end(), [&](const auto& entry) { return entry.m_name == name; });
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
        if (bReplace && bTaken && !SyncToDisk(KxDescriptor(open(source, O_RDONLY | O_NONBLOCK | O_CLOEXEC))))
            return false;
        if (RenameFile(AT_FDCWD, source, target, bReplace || (bTaken && IsOtherSpelling(from, to))))
            return true;
        if (errno != EXDEV)
            return false;
    }
    return MoveToOtherDisk(source, target, bReplace);
}

bool KxFileSystem::GetFileExists(const KxString& name, bool bUseService)
{
    return KxFilename::Find(name).GetFileExists(bUseService, false);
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
    return KxFilename::Find(name).GetFileSize(bAllowURL);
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
    return CopyWholeFile(AT_FDCWD, KxNativePath(from), AT_FDCWD, KxNativePath(to), KxStagedFile::COPY, !bFailIfExists);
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
        // Through a descriptor, since others may put a link in its place.
        const KxDescriptor file(open(newPath, O_PATH | O_NOFOLLOW | O_CLOEXEC));
        if (bTouchFiles && bOldExists)
            chmod(GetDescriptorPath(file).c_str(), oldStatus.st_mode & 07777);
        bReplaced = MoveFile(newFile, oldFile);
        if (!bReplaced && bOldExists)
            LogFormat(1, L"KxFileSystem::SafeReplaceFile", L"Error moving new file into place of original name");
    }
    if (!bReplaced && bDeleteNewOnFailure)
        DeleteFile(newFile);
    return bReplaced;
}

// A number may make a name longer than the system takes: what stands before it gives way.
static void ShortenNumberedName(KxString& name, int nNumberEnd)
{
    const int nName = name.ReverseFindChar(L'/') + 1;
    int nNumber = name.Left(nNumberEnd).ReverseFindChar(L'(');
    if (nNumber > nName && name[nNumber - 1] == L' ')
        nNumber--;
    for (; nNumber > nName && KxNativePath(name.MidToEnd(nName)).GetBytes().size() > NAME_MAX; nNumber--)
        name = name.Left(nNumber - 1) + name.MidToEnd(nNumber);
}

void KxFileSystem::MakeFilenameUnique(KxString& name)
{
    while (!name.IsEmpty() && Exists(KxNativePath(KxFilename::FromPath(name).GetLocalPath())))
    {
        KxFilename::IncrementFileTitleNumber(name, false);
        const KxFilename filename(name);
        ShortenNumberedName(name, filename.GetPath().GetLength() + filename.GetTitle().GetLength());
    }
}

void KxFileSystem::MakeDirectoryNameUnique(KxString& folder)
{
    KxString path = folder;
    path.TrimRightChars(L"/\\");
    if (path.IsEmpty())
        return;
    while (path.FindChar(L'/') >= 0 && Exists(KxNativePath(path)))
    {
        path.IncrementNumberSuffix(false);
        ShortenNumberedName(path, path.GetLength());
    }
    path.EnsureTrailingChar(L'/');
    folder = path;
}
