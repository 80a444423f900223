/*
 * Copies or moves a folder in phases that share one flat list of items. The constructor fills the
 * list, with a folder ahead of what it holds. Run then makes the folders, copies the files and
 * finishes the new folders; a move goes on to sync the target and delete the sources from the back
 * of the list. Before all that, a move tries a plain rename, which makes the other phases
 * unnecessary. The phases talk through the flags of the items, above all m_bDone: first it means
 * that the copy exists, after the deletion also that a source file is gone.
 */
#include "KxCoreLib/files/KxMoveCopyDirectory.h"

#include "KxCoreLib/files/KxCopyFile.h"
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
    std::unique_ptr<CItem> pFolder(new CItem{FOLDER_ITEM, source, destination});
    pFolder->m_source.EnsureTrailingChar(L'/');
    pFolder->m_destination.EnsureTrailingChar(L'/');
    KxString path = pFolder->m_source;
    path.TrimRightChar(L'/');   // which would follow a link
    // For "/" nothing is left after trimming, so the slash is kept there.
    pFolder->m_name = KxNativePath(path.IsEmpty() ? pFolder->m_source : path).GetBytes();
    struct stat status;
    pFolder->m_bLink = lstat(pFolder->m_name.c_str(), &status) == 0 && S_ISLNK(status.st_mode);
    AddFolder(std::move(pFolder), AT_FDCWD, bRecursive, nullptr);
}

static bool IsFolder(int nParent, const KxFolderReader::CEntry& entry)
{
    struct stat status;
    return entry.IsFolder() || (entry.m_nType == DT_LNK && fstatat(nParent, entry.m_name.c_str(), &status, 0) == 0 &&
                                S_ISDIR(status.st_mode));
}

// False for a folder that is open above already.
bool KxMoveCopyDirectory::AddFolder(std::unique_ptr<CItem> pNew, int nParent, bool bRecursive,
                                    const KxFolderChain* pParent)
{
    KxFolderReader folder(nParent, pNew->m_name.c_str(), pNew->m_bLink);
    // Has to come right after the constructor, before another call changes errno. When the folder
    // did open, this value means nothing and is replaced below.
    bool bRead = errno == ENOENT && !pNew->m_bLink;   // a missing folder holds nothing
    std::vector<KxFolderReader::CEntry> entries;
    if (folder.IsOpen())
    {
        pNew->m_status = folder.GetStatus();
        // Nothing is in the list yet, so a folder that leads back gets no item. The caller then
        // marks the folder around it as partly listed.
        if (KxFolderChain::Contains(pParent, pNew->m_status))
            return false;
        bRead = folder.ReadVisible(entries, &pNew->m_bPartly);
        // The same folder under a descriptor that outlives the reader. OpenSource starts from it,
        // so a later change of the source's path does not matter.
        if (!pParent)
            m_source = KxDescriptor(openat(folder.GetDescriptor(), ".", O_PATH | O_DIRECTORY | O_CLOEXEC));
    }
    CItem* const pFolder = pNew.release();
    // The list owns the item from here on. The plain pointer stays in use as m_pFolder of
    // everything inside.
    m_items.Add(pFolder);
    m_bAllRead = m_bAllRead && bRead;
    bool bWhole = bRead && !pFolder->m_bPartly;

    const KxFolderChain chain(pParent, pFolder->m_status);
    std::vector<std::unique_ptr<CItem>> files;
    for (const KxFolderReader::CEntry& entry : entries)
    {
        const KxString name = KxNativePath::ToText(entry.m_name.c_str());
        std::unique_ptr<CItem> pItem(new CItem{FILE_ITEM, pFolder->m_source + name, pFolder->m_destination + name});
        pItem->m_name = entry.m_name;
        pItem->m_pFolder = pFolder;
        // A rename would move the link itself, while a copy takes what it shows. So a single link,
        // to a file or to a folder, rules the rename out.
        m_bWhole = m_bWhole && entry.m_nType != DT_LNK;
        if (!IsFolder(folder.GetDescriptor(), entry))
        {
            files.push_back(std::move(pItem));
            continue;
        }
        pItem->m_nType = FOLDER_ITEM;
        pItem->m_source.AppendChar(L'/');
        pItem->m_destination.AppendChar(L'/');
        pItem->m_bLink = !entry.IsFolder();
        // AddFolder stands before bWhole, since otherwise one incomplete subfolder would keep the
        // ones after it from being listed. Without bRecursive the subfolder is left out and this
        // folder counts as partly listed.
        bWhole = bRecursive && AddFolder(std::move(pItem), folder.GetDescriptor(), true, &chain) && bWhole;
    }
    for (auto& pFile : files)
        m_items.Add(pFile.release());
    pFolder->m_bPartly = !bWhole;
    m_bWhole = m_bWhole && bWhole && !pFolder->m_bLink;
    // Subfolders come before the folder's own files. A folder with a subfolder s that holds x, and
    // with a file a, gives folder 0, s 1, x 2, a 3; m_nEnd is 3 for s and 4 for the folder.
    pFolder->m_nEnd = m_items.GetCount();
    return true;
}

// Through the folders that were listed: others may have put links in their place.
KxDescriptor KxMoveCopyDirectory::OpenSource(const CItem& folder) const
{
    constexpr int FLAGS = O_PATH | O_DIRECTORY | O_CLOEXEC;
    if (!folder.m_pFolder)
        return KxDescriptor(openat(m_source, ".", FLAGS));
    const int nFlags = folder.m_bLink ? FLAGS : FLAGS | O_NOFOLLOW;
    // Goes up to the first folder by recursion and then opens one name at a time on the way down.
    // Only where the listing found a link may a link be followed.
    return KxDescriptor(openat(OpenSource(*folder.m_pFolder), folder.m_name.c_str(), nFlags));
}

// Folders of ours are entered without following links: others may have put some in their place.
KxDescriptor KxMoveCopyDirectory::OpenDestination(const CItem& folder)
{
    if (!folder.m_bDone)
        return KxDescriptor();
    if (!folder.IsOurs())
        return KxDescriptor(open(KxNativePath(folder.m_destination), O_PATH | O_DIRECTORY | O_CLOEXEC));
    constexpr int FLAGS = O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC;
    if (folder.m_pFolder && folder.m_pFolder->IsOurs())
        return KxDescriptor(openat(OpenDestination(*folder.m_pFolder), folder.m_name.c_str(), FLAGS));
    // The slash at the end is cut off because with it the system would follow a link in the last
    // place in spite of O_NOFOLLOW.
    return KxDescriptor(open(KxNativePath(folder.m_destination.Left(folder.m_destination.GetLength() - 1)), FLAGS));
}

// What is new is closed to others until it is finished.
void KxMoveCopyDirectory::MakeFolder(CItem& item)
{
    if (item.m_pFolder && item.m_pFolder->IsOurs())
    {
        // When the target takes two names for one, the second folder is done but not new. So
        // FinishFolders sets the attributes once, from the first of them.
        item.m_bNew = mkdirat(OpenDestination(*item.m_pFolder), item.m_name.c_str(), S_IRWXU) == 0;
        item.m_bDone = item.m_bNew || errno == EEXIST;   // where two names are one
        return;
    }
    KxString folder = item.m_destination;
    const bool bNew = !KxFileSystem::IsDirectory(folder);
    item.m_bDone = KxFileSystem::MakeDirectoryTree(folder, false);
    // A source folder that could not be opened has a status of zeros. Its target does not count as
    // new, so that no mode or times are taken from that status.
    item.m_bNew = bNew && item.m_bDone && S_ISDIR(item.m_status.st_mode);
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
            CopyOwnerAndLabels(OpenSource(item), folder);
        SetPermissions(folder, item.m_status);
        SetTimes(folder, item.m_status);
    }
}

using CFileId = std::pair<dev_t, ino_t>;

static CFileId GetId(const struct stat& file)
{
    return {file.st_dev, file.st_ino};
}

// At the target. A folder that was made for the copy has none.
bool KxMoveCopyDirectory::HasTakenNames() const
{
    struct stat file;
    for (const CItem* pItem : m_items)
        if (pItem->m_nType == FILE_ITEM && !pItem->m_pFolder->m_bNew &&
            lstat(KxNativePath(pItem->m_destination), &file) == 0)
            return true;
    return false;
}

void KxMoveCopyDirectory::CopyFiles(bool bMove)
{
    // When no name is taken, kept stays empty and bTaken stays false, which saves the checks for
    // each file.
    const bool bAnyTaken = HasTakenNames();
    // What no copy may replace: sources whose turn has not come, which stand in the way when a folder goes into the one
    // above it, and other copies, where the target's file system takes two names for one.
    std::multiset<CFileId> kept;
    std::vector<CItem*> waiting;
    struct stat file;
    for (CItem* pItem : m_items)
    {
        if (pItem->m_nType != FILE_ITEM)
            continue;
        waiting.push_back(pItem);
        // A file with several names is inserted once for each of them, so it stays protected until
        // the last of them has been copied. stat follows links, since their content is what will
        // be copied.
        if (bAnyTaken && stat(KxNativePath(pItem->m_source), &file) == 0)
            kept.insert(GetId(file));
    }

    const auto nPurpose = bMove ? KxStagedFile::COPY_ALL : KxStagedFile::COPY;
    const CItem* pFolder = nullptr;
    KxDescriptor from;
    KxDescriptor to;
    // Each round retries what the last one had to put off, and a round that only puts off ends the
    // loop. Take /a/b going into /a: /a/b/b/x would replace /a/b/x, which is itself still to be
    // copied, so it is blocked. Then /a/b/x goes to /a/x and leaves kept, and the second round can
    // replace it.
    for (bool bProgress = true; bProgress;)
    {
        std::vector<CItem*> blocked;
        for (CItem* pItem : waiting)
        {
            // The files of one folder follow each other in the list, so the two folders are opened
            // again only when the folder changes.
            if (std::exchange(pFolder, pItem->m_pFolder) != pItem->m_pFolder)
            {
                from = OpenSource(*pFolder);
                to = OpenDestination(*pFolder);
            }
            const char* const pName = pItem->m_name.c_str();
            const bool bTaken = bAnyTaken && fstatat(to, pName, &file, AT_SYMLINK_NOFOLLOW) == 0;
            // The first call sees the name itself, this one what it shows. A link that leads
            // nowhere is therefore taken but blocks nothing.
            if (bTaken && fstatat(to, pName, &file, 0) == 0 && kept.count(GetId(file)) > 0)
            {
                blocked.push_back(pItem);
                continue;
            }
            pItem->m_bDone = fstatat(from, pName, &pItem->m_status, 0) == 0 &&
                             CopyWholeFile(from, pName, to, pName, nPurpose, bTaken);
            // A failed copy is not tried again. Its source remains in kept, so no other copy can
            // replace the only one there is.
            if (!pItem->m_bDone)
                continue;
            // extract takes out a single entry, where erase by key would drop the other names of
            // the same file too.
            kept.extract(GetId(pItem->m_status));
            if (bAnyTaken && fstatat(to, pName, &file, 0) == 0)
                kept.insert(GetId(file));
        }
        bProgress = blocked.size() < waiting.size();
        waiting.swap(blocked);
    }
}

static void DeleteEmptyFoldersAbove(KxString folder)
{
    // "/a/b/" becomes "/a/b", and what is cut off at its last slash, "/a", is where the deletion
    // starts.
    folder.TrimRightChar(L'/');
    KxFileSystem::DeleteEmptyDirectories(folder.Left(folder.ReverseFindChar(L'/')));
}

// On its own disk a folder needs only a new name. False when it has to be copied.
bool KxMoveCopyDirectory::Rename() const
{
    const KxString source = m_items[0]->m_source.Left(m_items[0]->m_source.GetLength() - 1);
    const KxString destination = m_items[0]->m_destination.Left(m_items[0]->m_destination.GetLength() - 1);
    // Where case does not matter, the target may be the source itself under its new name.
    if (source != destination && TextEqualsNoCase(source, destination) &&
        IsFileUnchanged(AT_FDCWD, KxNativePath(destination), m_items[0]->m_status))
        return RenameFile(AT_FDCWD, KxNativePath(source), KxNativePath(destination), true);
    KxString parent = destination.Left(destination.ReverseFindChar(L'/') + 1);
    // When the rename fails, a parent made here stays, and the copy that follows makes use of it.
    if (!m_bWhole || TextEqualsNoCase(source, destination) || !KxFileSystem::MakeDirectoryTree(parent, false) ||
        !RenameFile(AT_FDCWD, KxNativePath(source), KxNativePath(destination), false))
        return false;
    DeleteEmptyFoldersAbove(source);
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
    // Only after the files, since every entry that is added to a folder changes its modification
    // time.
    FinishFolders(bMove);
    // DeleteSources stands first so that it runs even when the listing was incomplete. It also has
    // to come before the loop, because it clears m_bDone of files that stay.
    bool bAllDone = (!bMove || DeleteSources()) && m_bAllRead;
    for (const CItem* pItem : m_items)
        bAllDone = bAllDone && pItem->m_bDone;
    return bAllDone;
}

// Whether the copies are on their disk.
static bool SyncFileSystem(const KxString& folder)
{
    // syncfs refuses a descriptor opened with O_PATH, so the folder is opened for reading here.
    return syncfs(KxDescriptor(open(KxNativePath(folder), O_RDONLY | O_DIRECTORY | O_CLOEXEC))) == 0;
}

bool KxMoveCopyDirectory::IsFolderDone(int nFolder) const
{
    // Asked for links to folders. DeleteSources skips what lies behind a link, so m_bDone still
    // tells there whether the copy was made.
    for (int n = nFolder; n < m_items[nFolder]->m_nEnd; n++)
        if (!m_items[n]->m_bDone || m_items[n]->m_bPartly)
            return false;
    return true;
}

// False when it is empty and stays.
bool KxMoveCopyDirectory::RemoveSourceFolder(int nParent, const CItem& folder)
{
    // The system removes only empty folders this way, so hidden or uncopied entries keep theirs.
    // That is expected and no failure; only an empty folder that stays is one.
    if (unlinkat(nParent, folder.m_name.c_str(), AT_REMOVEDIR) != 0)
        return !KxFileSystem::IsDirectoryEmpty(folder.m_source, false, false, true);
    if (!folder.m_pFolder)
        DeleteEmptyFoldersAbove(folder.m_source);
    return true;
}

// Backwards, so that a folder's files go before the folder. Files that stay are not done. False when an empty folder
// stays.
bool KxMoveCopyDirectory::DeleteSources()
{
    // Until the copies have reached the disk, the sources may be the only lasting ones, so nothing
    // is deleted when the sync fails.
    if (!SyncFileSystem(m_items[0]->m_destination))
        return false;
    KxStringUniqueList<KxString, false> destinations;
    for (const CItem* pItem : m_items)
        destinations.Add(pItem->m_destination);
    KxCopiedSources sources;
    const CItem* pFolder = nullptr;
    KxDescriptor folder;
    bool bAllGone = true;
    for (int n = m_items.GetCount() - 1; n >= 0; n--)
    {
        CItem& item = *m_items[n];
        if (!item.m_bDone || item.IsBehindLink())
            continue;
        if (item.m_pFolder && std::exchange(pFolder, item.m_pFolder) != item.m_pFolder)
            folder = OpenSource(*pFolder);
        const int nFolder = item.m_pFolder ? int(folder) : AT_FDCWD;
        const char* const pName = item.m_name.c_str();
        // When a folder goes into the one above it, a source's name may hold a finished copy by
        // now, as /a/b/x does in the example at CopyFiles. Such a name must not be deleted.
        const bool bDestination = destinations.Contains(item.m_source);
        if (item.m_nType == FILE_ITEM)
            // Under the name of a destination the source is gone already, or a copy differs from it only in case.
            item.m_bDone = bDestination ? !IsFileUnchanged(nFolder, pName, item.m_status)
                                        : sources.Delete(nFolder, pName, item.m_status);
        else if (!bDestination && item.m_bLink && IsFolderDone(n))
            bAllGone = unlinkat(nFolder, pName, 0) == 0 && bAllGone;
        else if (!bDestination && !item.m_bLink)
            bAllGone = RemoveSourceFolder(nFolder, item) && bAllGone;
    }
    return bAllGone;
}

bool KxFileSystem::MoveDirectory(const KxString& from, const KxString& to, bool bRecursive)
{
    return KxMoveCopyDirectory(from, to, bRecursive).Run(true);
}

bool KxFileSystem::CopyDirectory(const KxString& from, const KxString& to, bool bRecursive)
{
    return KxMoveCopyDirectory(from, to, bRecursive).Run(false);
}
