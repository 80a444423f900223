#include "KxCoreLib/files/KxMoveCopyDirectory.h"

#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFolderReader.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/text/KxStringMap.h"

#include <cerrno>
#include <fcntl.h>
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
            chain = KxFolderChain(pParent, folder.GetStatus());
            bRead = folder.ReadVisible(entries, &bPartly);
        }
    }
    m_bAllRead = m_bAllRead && bRead;
    bPartly = bPartly || !bRead;
    CItem* pFolder = new CItem{FOLDER_ITEM, source, destination};
    pFolder->m_bLink = bLink;
    pFolder->m_bBehindLink = bBehindLink;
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
            pItem->m_bDone = KxFileSystem::MakeDirectoryTree(folder, false);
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
    struct stat file;
    for (CItem* pItem : m_items)
    {
        pItem->m_bWaiting = pItem->m_nType == FILE_ITEM;
        if (pItem->m_bWaiting && stat(KxNativePath(pItem->m_source), &file) == 0)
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
                             (bMove ? KxFileSystem::CopyFileWithAttributes(pItem->m_source, pItem->m_destination)
                                    : KxFileSystem::CopyFile(pItem->m_source, pItem->m_destination, false));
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
    if (bMove)
        DeleteSources();
    bool bAllDone = m_bAllRead;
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

// Backwards, so that a folder's files go before the folder.
void KxMoveCopyDirectory::DeleteSources()
{
    if (!SyncFileSystem(m_items[0]->m_destination))
        return;
    KxStringUniqueList<KxString, false> destinations;
    for (const CItem* pItem : m_items)
        destinations.Add(pItem->m_destination);
    for (int n = m_items.GetCount() - 1; n >= 0; n--)
    {
        const CItem& item = *m_items[n];
        if (!item.m_bDone || item.m_bBehindLink || destinations.Contains(item.m_source))
            continue;
        if (item.m_nType == FILE_ITEM && IsFileUnchanged(KxNativePath(item.m_source), item.m_status))
            KxFileSystem::DeleteFile(item.m_source);
        else if (item.m_bLink && IsFolderDone(n))
            KxFileSystem::DeleteFile(item.m_source.Left(item.m_source.GetLength() - 1));
        else if (item.m_nType == FOLDER_ITEM && !item.m_bLink)
            KxFileSystem::DeleteEmptyDirectories(item.m_source, false, true);
    }
}

bool KxFileSystem::MoveDirectory(const KxString& from, const KxString& to, bool bRecursive)
{
    return KxMoveCopyDirectory(from, to, bRecursive).Run(true);
}

bool KxFileSystem::CopyDirectory(const KxString& from, const KxString& to, bool bRecursive)
{
    return KxMoveCopyDirectory(from, to, bRecursive).Run(false);
}
