#include "KxCoreLib/files/KxMoveCopyDirectory.h"

#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFolderReader.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/text/KxStringMap.h"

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
    std::vector<KxFolderReader::CEntry> entries;
    KxFolderChain chain;
    bool bPartly = false;
    {
        KxFolderReader folder(AT_FDCWD, KxNativePath(source), true);
        if (folder.IsOpen())
        {
            if (KxFolderChain::Contains(pParent, folder.GetStatus()))
                return false;
            chain = KxFolderChain(pParent, folder.GetStatus());
            entries = folder.ReadVisible(&bPartly);
        }
    }
    CItem* pFolder = new CItem{FOLDER_ITEM, source, destination};
    pFolder->m_bLink = IsLink(source);
    pFolder->m_bBehindLink = bBehindLink;
    m_items.Add(pFolder);
    bBehindLink = bBehindLink || pFolder->m_bLink;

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

bool KxMoveCopyDirectory::CopyItems(bool bMove)
{
    bool bAllDone = true;
    for (CItem* pItem : m_items)
        if (pItem->m_nType == FOLDER_ITEM)
        {
            KxString folder = pItem->m_destination;
            pItem->m_bDone = KxFileSystem::MakeDirectoryTree(folder, false);
            bAllDone = bAllDone && pItem->m_bDone;
        }

    // Where the target's file system takes two names for one, the second file would replace the first.
    std::set<std::pair<dev_t, ino_t>> written;
    for (CItem* pItem : m_items)
    {
        if (pItem->m_nType != FILE_ITEM)
            continue;
        const KxNativePath destination(pItem->m_destination);
        struct stat target;
        const bool bTaken = stat(destination, &target) == 0 && written.count({target.st_dev, target.st_ino}) > 0;
        pItem->m_bDone = !bTaken && stat(KxNativePath(pItem->m_source), &pItem->m_status) == 0 &&
                         (bMove ? KxFileSystem::CopyFileWithAttributes(pItem->m_source, pItem->m_destination)
                                : KxFileSystem::CopyFile(pItem->m_source, pItem->m_destination, false));
        if (pItem->m_bDone && stat(destination, &target) == 0)
            written.emplace(target.st_dev, target.st_ino);
        bAllDone = bAllDone && pItem->m_bDone;
    }
    return bAllDone;
}

bool KxMoveCopyDirectory::Run(bool bMove)
{
    if (m_bRan)
        return false;
    m_bRan = true;
    const bool bAllDone = CopyItems(bMove);
    if (bMove)
        DeleteSources();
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
