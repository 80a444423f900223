#include "KxCoreLib/files/KxMoveCopyDirectory.h"

#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFolderReader.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/text/KxStringMap.h"

#include <cerrno>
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
        if (!bFolder)
            files.Add(name);
        else if (!bRecursive || !AddFolder(source + name, destination + name, true, bBehindLink, &chain))
            bPartly = true;
    }
    for (const KxString& name : files)
    {
        CItem* pFile = new CItem{FILE_ITEM, source + name, destination + name};
        pFile->m_bBehindLink = bBehindLink;
        m_items.Add(pFile);
    }
    pFolder->m_bPartly = bPartly;
    pFolder->m_nEnd = m_items.GetCount();
    return true;
}

void KxMoveCopyDirectory::MakeFolders()
{
    for (CItem* pItem : m_items)
        if (pItem->m_nType == FOLDER_ITEM)
        {
            KxString folder = pItem->m_destination;
            const bool bNew = !KxFileSystem::IsDirectory(folder);
            pItem->m_bDone = KxFileSystem::MakeDirectoryTree(folder, false);
            pItem->m_bNew = bNew && pItem->m_bDone && S_ISDIR(pItem->m_status.st_mode);
            if (!pItem->m_bNew)
                continue;
            struct stat closed = pItem->m_status;
            closed.st_mode = S_IRWXU;   // to others until it is finished
            SetPermissions(KxNativePath(folder), closed);
        }
}

// Backwards, since a folder may end up closed to changes.
void KxMoveCopyDirectory::FinishFolders(bool bMove)
{
    for (int n = m_items.GetCount() - 1; n >= 0; n--)
    {
        const CItem& item = *m_items[n];
        if (!item.m_bNew)
            continue;
        const KxNativePath folder(item.m_destination);
        if (bMove)
            CopyOwnerAndLabels(KxNativePath(item.m_source), folder);
        SetPermissions(folder, item.m_status);
        SetTimes(folder, item.m_status);
    }
}

using CFileId = std::pair<dev_t, ino_t>;

static CFileId GetId(const struct stat& file)
{
    return {file.st_dev, file.st_ino};
}

void KxMoveCopyDirectory::CopyFiles(bool bMove)
{
    // What no copy may replace: sources whose turn has not come, which stand in the way when a folder goes into the one
    // above it, and other copies, where the target's file system takes two names for one.
    std::multiset<CFileId> kept;
    const auto copy = bMove ? KxFileSystem::CopyFileWithAttributes : KxFileSystem::CopyFile;
    struct stat file;
    for (CItem* pItem : m_items)
    {
        pItem->m_bWaiting = pItem->m_nType == FILE_ITEM;
        if (!pItem->m_bWaiting)
            continue;
        pItem->m_bTaken = lstat(KxNativePath(pItem->m_destination), &file) == 0;
        if (stat(KxNativePath(pItem->m_source), &file) == 0)
            kept.insert(GetId(file));
    }
    for (bool bProgress = true; bProgress;)
    {
        bProgress = false;
        for (CItem* pItem : m_items)
        {
            if (!pItem->m_bWaiting ||
                (stat(KxNativePath(pItem->m_destination), &file) == 0 && kept.count(GetId(file)) > 0))
                continue;
            pItem->m_bWaiting = false;
            pItem->m_bDone = stat(KxNativePath(pItem->m_source), &pItem->m_status) == 0 &&
                             copy(pItem->m_source, pItem->m_destination, !pItem->m_bTaken);
            if (!pItem->m_bDone)
                continue;
            bProgress = true;
            kept.extract(GetId(pItem->m_status));
            if (stat(KxNativePath(pItem->m_destination), &file) == 0)
                kept.insert(GetId(file));
        }
    }
}

bool KxMoveCopyDirectory::Run(bool bMove)
{
    if (m_bRan)
        return false;
    m_bRan = true;
    MakeFolders();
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
    const int nDescriptor = open(KxNativePath(folder), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (nDescriptor == -1)
        return false;
    const bool bSynced = syncfs(nDescriptor) == 0;
    close(nDescriptor);
    return bSynced;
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
    if (!bShowsDeleted && !IsFileUnchanged(path, copied))
        return false;
    const int nFile = open(path, O_PATH | O_CLOEXEC);
    const bool bDeleted = KxFileSystem::DeleteFile(source);
    if (fstat(nFile, &status) == 0)
        deleted[GetId(copied)] = status.st_ctim;
    close(nFile);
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
            item.m_bDone = bDestination ? !IsFileUnchanged(KxNativePath(item.m_source), item.m_status)
                                        : DeleteCopied(item.m_source, item.m_status, deleted);
        else if (bDestination)
            continue;
        else if (!item.m_bLink)
            KxFileSystem::DeleteEmptyDirectories(item.m_source, false, true);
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
