#include "KxCoreLib/files/KxMoveCopyDirectory.h"

#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFolderReader.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/text/KxStringMap.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <map>
#include <set>
#include <unistd.h>

KxMoveCopyDirectory::KxMoveCopyDirectory(const KxString& source, const KxString& destination, bool bRecursive)
{
    AddFolder(source, destination, bRecursive, false, nullptr);
}

static bool IsLink(KxString folder)
{
    folder.TrimRightChar(L'/');
    struct stat status;
    return lstat(KxNativePath(folder), &status) == 0 && S_ISLNK(status.st_mode);
}

// False for a folder that is open above already.
bool KxMoveCopyDirectory::AddFolder(KxString source, KxString destination, bool bRecursive, bool bBehindLink,
                                    const KxFolderChain* pParent)
{
    source.EnsureTrailingChar(L'/');
    destination.EnsureTrailingChar(L'/');
    const bool bLink = IsLink(source);
    std::vector<KxFolderReader::CEntry> entries;
    KxFolderChain chain;
    struct stat status = {};
    bool bPartly = false;
    bool bRead = true;
    {
        KxFolderReader folder(AT_FDCWD, KxNativePath(source), true);
        if (!folder.IsOpen())
            bRead = errno == ENOENT && !bLink;   // a missing folder holds nothing
        else if (KxFolderChain::Contains(pParent, folder.GetStatus()))
            return false;
        else
        {
            status = folder.GetStatus();
            chain = KxFolderChain(pParent, status);
            bRead = folder.ReadVisible(entries, &bPartly);
        }
    }
    m_bAllRead = m_bAllRead && bRead;
    bPartly = bPartly || !bRead;
    CItem* pFolder = new CItem{FOLDER_ITEM, source, destination};
    pFolder->m_bLink = bLink;
    pFolder->m_bBehindLink = bBehindLink;
    pFolder->m_status = status;
    m_items.Add(pFolder);
    bBehindLink = bBehindLink || bLink;

    KxStringArray files;
    for (const KxFolderReader::CEntry& entry : entries)
    {
        const KxString name = KxNativePath::ToText(entry.m_name.c_str());
        const bool bFolder = entry.IsFolder() || (entry.m_nType == DT_LNK && KxFileSystem::IsDirectory(source + name));
        const int nItem = m_items.GetCount();
        if (!bFolder)
            files.Add(name);
        else if (!bRecursive || !AddFolder(source + name, destination + name, true, bBehindLink, &chain))
            bPartly = true;
        else
            m_items[nItem]->m_pFolder = pFolder;
    }
    for (const KxString& name : files)
    {
        CItem* pFile = new CItem{FILE_ITEM, source + name, destination + name, pFolder};
        pFile->m_bBehindLink = bBehindLink;
        m_items.Add(pFile);
    }
    pFolder->m_bPartly = bPartly;
    m_bWhole = m_bWhole && !bPartly && !bLink &&
               std::none_of(entries.begin(), entries.end(), [](const auto& entry) { return entry.m_nType == DT_LNK; });
    pFolder->m_nEnd = m_items.GetCount();
    return true;
}

static const char* GetLastName(const char* pPath)
{
    const char* const pSeparator = strrchr(pPath, '/');
    return pSeparator ? pSeparator + 1 : pPath;
}

// Folders of ours are entered without following links: others may have put some in their place.
KxDescriptor KxMoveCopyDirectory::OpenDestination(const CItem& folder)
{
    if (!folder.m_bDone)
        return KxDescriptor();
    if (!folder.m_bOurs)
        return KxDescriptor(open(KxNativePath(folder.m_destination), O_PATH | O_DIRECTORY | O_CLOEXEC));
    constexpr int FLAGS = O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC;
    const KxNativePath path(folder.m_destination.Left(folder.m_destination.GetLength() - 1));
    if (!folder.m_pFolder || !folder.m_pFolder->m_bOurs)
        return KxDescriptor(open(path, FLAGS));
    return KxDescriptor(openat(OpenDestination(*folder.m_pFolder), GetLastName(path), FLAGS));
}

// What is new is closed to others until it is finished.
void KxMoveCopyDirectory::MakeFolder(CItem& item)
{
    KxString folder = item.m_destination;
    if (item.m_pFolder && item.m_pFolder->m_bOurs)
    {
        const KxNativePath path(folder.Left(folder.GetLength() - 1));
        item.m_bOurs = true;
        item.m_bNew = mkdirat(OpenDestination(*item.m_pFolder), GetLastName(path), S_IRWXU) == 0;
        item.m_bDone = item.m_bNew || errno == EEXIST;   // where two names are one
        return;
    }
    const bool bNew = !KxFileSystem::IsDirectory(folder);
    item.m_bDone = KxFileSystem::MakeDirectoryTree(folder, false);
    item.m_bNew = item.m_bOurs = bNew && item.m_bDone && S_ISDIR(item.m_status.st_mode);
    struct stat closed = item.m_status;
    closed.st_mode = S_IRWXU;
    if (item.m_bNew)
        SetPermissions(OpenDestination(item), closed);
}

// Backwards, since a folder may end up closed to changes.
void KxMoveCopyDirectory::FinishFolders(bool bMove)
{
    for (int n = m_items.GetCount() - 1; n >= 0; n--)
    {
        const CItem& item = *m_items[n];
        if (!item.m_bNew)
            continue;
        const KxDescriptor folder = OpenDestination(item);
        if (bMove)
            CopyOwnerAndLabels(KxDescriptor(open(KxNativePath(item.m_source), O_PATH | O_CLOEXEC)), folder);
        SetPermissions(folder, item.m_status);
        SetTimes(folder, item.m_status);
    }
}

using CFileId = std::pair<dev_t, ino_t>;

static CFileId GetId(const struct stat& file)
{
    return {file.st_dev, file.st_ino};
}

// False when all names are free at the target.
bool KxMoveCopyDirectory::FindTakenNames()
{
    struct stat file;
    bool bAnyTaken = false;
    for (CItem* pItem : m_items)
    {
        if (pItem->m_nType != FILE_ITEM || pItem->m_pFolder->m_bNew)
            continue;
        pItem->m_bTaken = lstat(KxNativePath(pItem->m_destination), &file) == 0;
        bAnyTaken = bAnyTaken || pItem->m_bTaken;
    }
    return bAnyTaken;
}

void KxMoveCopyDirectory::CopyFiles(bool bMove)
{
    const bool bAnyTaken = FindTakenNames();
    struct stat file;
    // What no copy may replace: sources whose turn has not come, which stand in the way when a folder goes into the one
    // above it, and other copies, where the target's file system takes two names for one.
    std::multiset<CFileId> kept;
    for (CItem* pItem : m_items)
    {
        pItem->m_bWaiting = pItem->m_nType == FILE_ITEM;
        if (bAnyTaken && pItem->m_bWaiting && stat(KxNativePath(pItem->m_source), &file) == 0)
            kept.insert(GetId(file));
    }

    const auto nPurpose = bMove ? KxStagedFile::COPY_ALL : KxStagedFile::COPY;
    const CItem* pFolder = nullptr;
    KxDescriptor folder;
    for (bool bProgress = true; bProgress;)
    {
        bProgress = false;
        for (CItem* pItem : m_items)
        {
            const KxNativePath destination(pItem->m_destination);
            if (!pItem->m_bWaiting || (pItem->m_bTaken && stat(destination, &file) == 0 && kept.count(GetId(file)) > 0))
                continue;
            pItem->m_bWaiting = false;
            if (std::exchange(pFolder, pItem->m_pFolder) != pItem->m_pFolder)
                folder = OpenDestination(*pFolder);
            const KxNativePath source(pItem->m_source);
            pItem->m_bDone =
                stat(source, &pItem->m_status) == 0 &&
                CopyWholeFile(AT_FDCWD, source, folder, GetLastName(destination), nPurpose, pItem->m_bTaken);
            if (!pItem->m_bDone)
                continue;
            bProgress = true;
            kept.extract(GetId(pItem->m_status));
            if (bAnyTaken && stat(destination, &file) == 0)
                kept.insert(GetId(file));
        }
    }
}

// On its own disk a folder needs only a new name. False when it has to be copied.
bool KxMoveCopyDirectory::Rename() const
{
    const KxString source = m_items[0]->m_source.Left(m_items[0]->m_source.GetLength() - 1);
    const KxString destination = m_items[0]->m_destination.Left(m_items[0]->m_destination.GetLength() - 1);
    KxString parent = destination.Left(destination.ReverseFindChar(L'/') + 1);
    if (!m_bWhole || TextEqualsNoCase(source, destination) || !KxFileSystem::MakeDirectoryTree(parent, false) ||
        !RenameFile(AT_FDCWD, KxNativePath(source), KxNativePath(destination), false))
        return false;
    KxFileSystem::DeleteEmptyDirectories(source.Left(source.ReverseFindChar(L'/')));
    return true;
}

bool KxMoveCopyDirectory::Run(bool bMove)
{
    if (m_bRan)
        return false;
    m_bRan = true;
    if (bMove && Rename())
        return true;
    for (CItem* pItem : m_items)
        if (pItem->m_nType == FOLDER_ITEM)
            MakeFolder(*pItem);
    CopyFiles(bMove);
    FinishFolders(bMove);
    bool bAllDone = (!bMove || DeleteSources()) && m_bAllRead;
    for (const CItem* pItem : m_items)
        bAllDone = bAllDone && pItem->m_bDone;
    return bAllDone;
}

// Whether the copies are on their disk.
static bool SyncFileSystem(const KxString& folder)
{
    return syncfs(KxDescriptor(open(KxNativePath(folder), O_RDONLY | O_DIRECTORY | O_CLOEXEC))) == 0;
}

bool KxMoveCopyDirectory::IsFolderDone(int nFolder) const
{
    for (int n = nFolder; n < m_items[nFolder]->m_nEnd; n++)
        if (!m_items[n]->m_bDone || m_items[n]->m_bPartly)
            return false;
    return true;
}

// When the status of deleted files changed last. Deleting one name of a file shows in the status of its other names.
using CDeletedFiles = std::map<CFileId, timespec>;

// False when the source stays: somebody wrote to it after it was copied, or it cannot be deleted.
static bool DeleteCopied(const KxString& source, struct stat copied, CDeletedFiles& deleted)
{
    const KxNativePath path(source);
    const auto known = deleted.find(GetId(copied));
    if (known != deleted.end())
        copied.st_ctim = known->second;
    struct stat status;
    const bool bShowsDeleted = known != deleted.end() && stat(path, &status) != 0;   // a link
    if (!bShowsDeleted && !IsFileUnchanged(AT_FDCWD, path, copied))
        return false;
    const KxDescriptor file(open(path, O_PATH | O_CLOEXEC));
    const bool bDeleted = KxFileSystem::DeleteFile(source);
    if (fstat(file, &status) == 0)
        deleted[GetId(copied)] = status.st_ctim;
    return bDeleted;
}

// Backwards, so that a folder's files go before the folder. Files that stay are not done.
bool KxMoveCopyDirectory::DeleteSources()
{
    if (!SyncFileSystem(m_items[0]->m_destination))
        return false;
    KxStringUniqueList<KxString, false> destinations;
    for (const CItem* pItem : m_items)
        destinations.Add(pItem->m_destination);
    CDeletedFiles deleted;
    for (int n = m_items.GetCount() - 1; n >= 0; n--)
    {
        CItem& item = *m_items[n];
        if (!item.m_bDone || item.m_bBehindLink)
            continue;
        const bool bDestination = destinations.Contains(item.m_source);
        if (item.m_nType == FILE_ITEM)
            // Under the name of a destination the source is gone already, or a copy differs from it only in case.
            item.m_bDone = bDestination ? !IsFileUnchanged(AT_FDCWD, KxNativePath(item.m_source), item.m_status)
                                        : DeleteCopied(item.m_source, item.m_status, deleted);
        else if (bDestination)
            continue;
        else if (!item.m_bLink)
            KxFileSystem::DeleteEmptyDirectories(item.m_source);
        else if (IsFolderDone(n))
            KxFileSystem::DeleteFile(item.m_source.Left(item.m_source.GetLength() - 1));
    }
    return true;
}

bool KxFileSystem::MoveDirectory(const KxString& from, const KxString& to, bool bRecursive)
{
    return KxMoveCopyDirectory(from, to, bRecursive).Run(true);
}

bool KxFileSystem::CopyDirectory(const KxString& from, const KxString& to, bool bRecursive)
{
    return KxMoveCopyDirectory(from, to, bRecursive).Run(false);
}
