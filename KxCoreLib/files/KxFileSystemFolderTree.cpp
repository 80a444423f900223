#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFile.h"
#include "KxCoreLib/files/KxFolderReader.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDirectoryService.h"

#include <cerrno>
#include <fcntl.h>
#include <strings.h>
#include <unistd.h>

using CEntry = KxFolderReader::CEntry;

bool KxFileSystem::GetDirectoryExists(KxString& folder)
{
    folder.EnsureTrailingChar(L'/');
    IKxDirectoryService* pService = KxTools::GetDirectoryService(true);
    // The tools library of an older installation does not know names from before UTF-8.
    return pService && (pService->FolderExists(folder, 0) || IsDirectory(folder));
}

bool KxFileSystem::CreateDirectory(const KxString& path)
{
    return mkdir(KxNativePath(path), 0777) == 0;
}

static void CreateMissingLevels(const KxString& path)
{
    for (int nEnd = path.FindChar(L'/', 1); nEnd > 0; nEnd = path.FindChar(L'/', nEnd + 1))
    {
        const KxString level = path.Left(nEnd);
        if (!KxFileSystem::IsDirectory(level))
            KxFileSystem::CreateDirectory(level);
    }
}

bool KxFileSystem::MakeDirectoryTree(KxString& path, bool bTestWrite)
{
    IKxDirectoryService* pService = KxTools::GetDirectoryService(true);
    if (path.IsEmpty() || !pService)
        return false;
    path.EnsureTrailingChar(L'/');
    if (path.StartsWith(L"~/", false))
        path = GetDirectoryHome() + path.MidToEnd(2);
    if (!IsAbsolutePath(path))
        return !bTestWrite;
    if (!GetDirectoryExists(path) && pService->MayCreateFolder(path, 0))
        CreateMissingLevels(path);
    if (GetDirectoryExists(path) && (!bTestWrite || CanWriteToDirectory(path)))
        return true;
    LogFormat(1, L"KxFileSystem::MakeDirectoryTree", L"Failed! Path=%s", path);
    return false;
}

bool KxFileSystem::CanWriteToDirectory(const KxString& folder)
{
    if (folder.IsEmpty())
        return false;
    const KxString probe = FormatString(L"%sDirectory Write Test (%d).tmp", folder, GetCurrentThreadId());
    KxFile file(KxFilename::FromPath(probe), KxFile::READ | KxFile::WRITE, KxFile::SHARE_READ | KxFile::SHARE_WRITE,
                KxFile::OPEN_ALWAYS);
    const bool bWritable = file.Open();
    file.Close();
    DeleteFile(probe);
    return bWritable;
}

// Left behind by another system when it showed the folder's pictures.
static bool IsThumbnailCache(const CEntry& entry)
{
    return !entry.IsFolder() && strcasecmp(entry.m_name.c_str(), "Thumbs.db") == 0;
}

enum Emptiness
{
    EMPTY,
    NOT_EMPTY,
    UNREADABLE
};

static Emptiness GetEmptiness(int nParent, const char* pPath, bool bFollowLink, bool bRecurse, bool bSubfolderCounts)
{
    KxFolderReader folder(nParent, pPath, bFollowLink);
    std::vector<CEntry> entries;
    if (!folder.IsOpen() || !folder.Read(entries))
        return UNREADABLE;
    for (const CEntry& entry : entries)
    {
        if (IsThumbnailCache(entry) || (entry.IsFolder() && !bRecurse && !bSubfolderCounts))
            continue;
        if (!entry.IsFolder() || !bRecurse ||
            GetEmptiness(folder.GetDescriptor(), entry.m_name.c_str(), false, bRecurse, bSubfolderCounts) != EMPTY)
            return NOT_EMPTY;
    }
    return EMPTY;
}

bool KxFileSystem::IsDirectoryEmpty(const KxString& path, bool bResultIfUnreadable, bool bRecurse,
                                    bool bSubfolderCounts)
{
    const Emptiness nEmptiness = GetEmptiness(AT_FDCWD, KxNativePath(path), true, bRecurse, bSubfolderCounts);
    return nEmptiness == UNREADABLE ? bResultIfUnreadable : nEmptiness == EMPTY;
}

// Deletes a folder that was found empty. Anything that was put into it since stays, and the folder with it.
static bool RemoveEmptyFolder(int nParent, const char* pPath)
{
    {
        KxFolderReader folder(nParent, pPath, false);
        std::vector<CEntry> entries;
        if (!folder.IsOpen() || !folder.Read(entries))
            return false;
        for (const CEntry& entry : entries)
            if (entry.IsFolder())
                RemoveEmptyFolder(folder.GetDescriptor(), entry.m_name.c_str());
            else if (IsThumbnailCache(entry))
                unlinkat(folder.GetDescriptor(), entry.m_name.c_str(), 0);
    }
    return unlinkat(nParent, pPath, AT_REMOVEDIR) == 0;
}

void KxFileSystem::DeleteEmptyDirectories(const wchar_t* pPath, bool bRecurse, bool bClimb)
{
    constexpr int SHORTEST_PATH = 3;
    KxString path = pPath;
    if (path.EndsWithChar(L'/', false))
        path.DeleteRight(1);
    while (path.GetLength() >= SHORTEST_PATH && IsDirectoryEmpty(path, false, bRecurse, true) &&
           RemoveEmptyFolder(AT_FDCWD, KxNativePath(path)) && bClimb)
        path = path.Left(path.ReverseFindChar(L'/'));
}

// "/", "//", "/./" and "." name the root or the folder that the player happens to work in.
static bool HasOnlyDotParts(const KxString& path)
{
    for (int n = 0; n < path.GetLength(); n++)
        if (path[n] != L'/' && path[n] != L'.')
            return false;
    return true;
}

static bool IsRootFolder(const struct stat& folder)
{
    struct stat root;
    return stat("/", &root) == 0 && root.st_dev == folder.st_dev && root.st_ino == folder.st_ino;
}

// The folder is open to everybody, so a link or another user's file may wait under the name.
static void AppendToDebugFile(const std::string& line)
{
    const int nFlags = O_WRONLY | O_APPEND | O_CREAT | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC;
    const int nFile = open("/var/tmp/hxdebug", nFlags, 0600);
    if (nFile == -1)
        return;
    struct stat status;
    if (fstat(nFile, &status) == 0 && S_ISREG(status.st_mode) && status.st_uid == geteuid() && status.st_nlink == 1)
        [[maybe_unused]]
        const ssize_t nWritten = write(nFile, line.data(), line.size());
    close(nFile);
}

static bool Refuse(const KxString& path)
{
    LogFormat(1, L"KxFileSystem::DeleteDirectoryTree", L"REJECTING DELETE BECAUSE PATH=%s", path);
    AppendToDebugFile("REJECTING DELETE BECAUSE PATH=" + KxNativePath(path).GetBytes() + "\n");
    return false;
}

// Deletes an entry of an open folder, a folder with everything in it. Links are removed and never entered; what is
// mounted inside the tree is not part of it.
static void DeleteEntry(const KxFolderReader& parent, const std::string& parentPath, const CEntry& entry)
{
    const char* pName = entry.m_name.c_str();
    const std::string path = parentPath + entry.m_name;
    if (entry.IsFolder())
    {
        KxFolderReader folder(parent.GetDescriptor(), pName, false);
        std::vector<CEntry> entries;
        if (folder.IsOpen() && folder.IsMountedWith(parent) && folder.Read(entries))
            for (const CEntry& child : entries)
                DeleteEntry(folder, path + "/", child);
    }
    if (unlinkat(parent.GetDescriptor(), pName, entry.IsFolder() ? AT_REMOVEDIR : 0) != 0 && errno != ENOENT)
        LogFormat(1, L"KxFileSystem::DeleteFile", L"Error %d deleting existing file: %s", errno,
                  KxNativePath::ToText(path.c_str()));
}

bool KxFileSystem::DeleteDirectoryTree(KxString& path, const KxStringArray* pKeepExtensions, const CNameSet* pKeepNames)
{
    if (path.IsEmpty())
        return false;
    if (HasOnlyDotParts(path) || (L"/" + path + L"/").Find(L"/../") >= 0)
        return Refuse(path);
    path.EnsureTrailingChar(L'/');
    const std::string folderPath = KxNativePath(path).GetBytes();
    const std::string ownPath = folderPath.substr(0, folderPath.size() - 1);
    KxFolderReader folder(AT_FDCWD, ownPath.c_str(), false);
    if (!folder.IsOpen())
    {
        // A link to a folder elsewhere: the link alone goes.
        if (IsDirectory(path))
            DeleteFile(path.Left(path.GetLength() - 1));
        return true;
    }
    if (IsRootFolder(folder.GetStatus()))
        return Refuse(path);

    std::vector<CEntry> entries;
    folder.Read(entries);
    bool bKept = false;
    for (const CEntry& entry : entries)
    {
        const KxString name = KxNativePath::ToText(entry.m_name.c_str());
        const bool bKeep =
            !entry.IsFolder() &&
            ((pKeepExtensions && pKeepExtensions->Contains(KxFilename::FromPath(path + name).GetExtension())) ||
             (pKeepNames && pKeepNames->Contains(name)));
        if (bKeep)
            bKept = true;
        else
            DeleteEntry(folder, folderPath, entry);
    }
    if (!bKept)
        rmdir(ownPath.c_str());
    return true;
}

bool KxFileSystem::RemoveDirectoryRecursive(const KxString& path)
{
    KxString folder = path;
    return DeleteDirectoryTree(folder) && !IsDirectory(folder);
}
