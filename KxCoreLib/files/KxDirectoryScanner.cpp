/*
 * Lists folders on demand: most setters only note what is wanted and clear m_bScanned, and the
 * next query scans through EnsureScanned. ScanFolder calls itself for sub-folders and hands down a
 * chain of the folders above, which ends loops made by links. Results go to m_pResults, the
 * scanner's own array or the caller's. Sizes are added later by AddMissingSizes, which must finish
 * with one array before another takes its place.
 */
#include "KxCoreLib/files/KxDirectoryScanner.h"

#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxFolderReader.h"
#include "KxCoreLib/files/KxNativePath.h"

#include <algorithm>
#include <fcntl.h>

using CEntry = KxFolderReader::CEntry;

KxDirectoryScanner::KxDirectoryScanner(const KxString& folder, const KxString& extension, bool bRecursive)
    : m_bRecursive(bRecursive)
{
    AddExtension(extension);
    Open(folder, true);
}

KxDirectoryScanner::KxDirectoryScanner(const KxString& folder, const KxStringArray& extensions, bool bRecursive)
    : m_bRecursive(bRecursive)
{
    AddExtensions(extensions);
    Open(folder, true);
}

void KxDirectoryScanner::Open(const KxString& folder, bool bClear)
{
    m_folder = folder;
    // ScanFolder joins folder and name directly, so the path has to end with a slash.
    m_folder.EnsureTrailingChar(L'/');
    m_bScanned = false;
    if (!bClear)
        return;
    // This also empties an array that the caller gave to SetResultArray. Without bClear the next
    // scan adds to the old results and the total goes on.
    m_pResults->RemoveAll();
    m_nTotalSize = 0;
    m_nUnsized = 0;
}

void KxDirectoryScanner::AddExtension(const KxString& extension)
{
    // An empty extension adds no filter, so callers can pass one to get all files.
    if (!extension.IsEmpty())
        m_extensions.Add(extension);
    m_bScanned = false;
}

void KxDirectoryScanner::AddExtensions(const KxStringArray& extensions)
{
    for (const KxString& extension : extensions)
        AddExtension(extension);
}

void KxDirectoryScanner::SetResultArray(KxStringArray* pResults)
{
    AddMissingSizes();
    m_pResults = pResults ? pResults : &m_ownResults;
    // What the new array already holds is left out of the total: with 5 entries there, counting
    // starts at the sixth.
    m_nUnsized = m_pResults->GetCount();
    m_bScanned = false;
}

void KxDirectoryScanner::SetSkipModeMask(uint32_t nMask)
{
    m_nSkipMask = nMask;
    m_bScanned = false;
}

void KxDirectoryScanner::SetRecursive(bool bRecursive)
{
    m_bRecursive = bRecursive;
    m_bScanned = false;
}

void KxDirectoryScanner::SetIncludeFiles(bool bInclude)
{
    m_bIncludeFiles = bInclude;
    m_bScanned = false;
}

void KxDirectoryScanner::SetIncludeFolders(bool bInclude)
{
    m_bIncludeFolders = bInclude;
    m_bScanned = false;
}

void KxDirectoryScanner::SetFolder(const KxString& folder)
{
    Open(folder, true);
    EnsureScanned();
}

void KxDirectoryScanner::SetFolder(const KxString& folder, bool bRecursive)
{
    // Set before the call below, which scans at once.
    m_bRecursive = bRecursive;
    SetFolder(folder);
}

void KxDirectoryScanner::SetFolder(const KxString& folder, const KxString& extension)
{
    // Replaces the extensions given so far, where AddExtension alone would add to them.
    m_extensions.RemoveAll();
    AddExtension(extension);
    SetFolder(folder);
}

void KxDirectoryScanner::SetFolder(const KxString& folder, const KxString& extension, bool bRecursive)
{
    m_bRecursive = bRecursive;
    SetFolder(folder, extension);
}

void KxDirectoryScanner::EnsureScanned()
{
    if (m_bScanned)
        return;
    // Set before the scan, whose result is not looked at: after a stop, the next query returns
    // what was found so far and does not start again.
    m_bScanned = true;
    AddMissingSizes();
    ScanFolder(KxNativePath(KxFilename::FromPath(m_folder).GetLocalPath()).GetBytes(), nullptr);
}

bool KxDirectoryScanner::PassesFilter(const std::string& name) const
{
    if (m_extensions.IsEmpty())
        return true;
    // Only the last dot counts: "a.tar.gz" is looked up as "gz", and "README" as itself.
    const size_t nDot = name.rfind('.');   // a name without a dot is its own extension
    return m_extensions.Contains(KxNativePath::ToText(name.c_str() + (nDot == std::string::npos ? 0 : nDot + 1)));
}

void KxDirectoryScanner::AddResult(const std::string& path)
{
    m_pResults->Add(KxNativePath::ToText(path.c_str()));
}

bool KxDirectoryScanner::ScanFolder(const std::string& path, const KxFolderChain* pParent)
{
    KxFolderChain chain;
    std::vector<CEntry> entries;
    {
        // The names are read completely within this block, so that a deep tree does not keep a
        // reader for each level.
        KxFolderReader folder(AT_FDCWD, path.empty() ? "." : path.c_str(), true);
        // A folder that does not open, or that is one of its own parents, is passed over. True
        // lets the scan go on with its neighbours.
        if (!folder.IsOpen() || KxFolderChain::Contains(pParent, folder.GetStatus()))
            return true;
        chain = KxFolderChain(pParent, folder.GetStatus());
        folder.ReadVisible(entries);
    }
    for (const CEntry& entry : entries)
    {
        if (m_pStop && m_pStop->load(std::memory_order_acquire))
            return false;
        std::string entryPath = path + entry.m_name;
        bool bFolder = entry.IsFolder();
        // The type that came with the name saves a stat for most scans. A mask needs the mode,
        // though, and a link needs its target; a broken link is left out.
        if (m_nSkipMask != 0 || entry.m_nType == DT_LNK)
        {
            struct stat status;
            if (stat(entryPath.c_str(), &status) != 0 || (status.st_mode & m_nSkipMask))
                continue;
            bFolder = S_ISDIR(status.st_mode);
        }
        if (!bFolder)
        {
            if (m_bIncludeFiles && PassesFilter(entry.m_name))
                AddResult(entryPath);
            continue;
        }
        // The slash marks a folder among the results, and AddMissingSizes skips paths that end
        // with one. Extensions are not applied to folders.
        entryPath += '/';
        if (m_bIncludeFolders)
            AddResult(entryPath);
        // The chain lives in this call and outlasts the deeper ones that point to it. A stop
        // passes up through all levels.
        if (m_bRecursive && !ScanFolder(entryPath, &chain))
            return false;
    }
    return true;
}

void KxDirectoryScanner::AddMissingSizes()
{
    for (; m_nUnsized < m_pResults->GetCount(); m_nUnsized++)
    {
        const KxString& path = (*m_pResults)[m_nUnsized];
        struct stat status;
        // A file that is gone by now adds nothing, but the position still moves past it, so it is
        // not asked for again.
        if (!path.EndsWithChar(L'/', false) && stat(KxNativePath(path), &status) == 0)
            m_nTotalSize += status.st_size;
    }
}

int64_t KxDirectoryScanner::GetTotalSize()
{
    EnsureScanned();
    // Needed even when nothing was scanned just now, since GetCount and GetFile scan without
    // adding sizes.
    AddMissingSizes();
    return m_nTotalSize;
}

int KxDirectoryScanner::GetCount()
{
    EnsureScanned();
    return m_pResults->GetCount();
}

KxString KxDirectoryScanner::GetFile(int nIndex)
{
    const int nLast = GetCount() - 1;
    // An index out of range gives the nearest file: of three files, 7 gives the last and -1 the
    // first. With no results the text is empty.
    return nLast < 0 ? KxString() : (*m_pResults)[std::clamp(nIndex, 0, nLast)];
}

int KxDirectoryScanner::GetFiles(KxStringArray& files)
{
    const int nCount = GetCount();
    // Added as 64-bit numbers, since the sum of two counts could exceed an int.
    files.EnsureCapacity(int64_t(files.GetCount()) + nCount);
    for (int n = 0; n < nCount; n++)
        files.Add((*m_pResults)[n]);
    return files.GetCount();
}

int KxDirectoryScanner::ListFiles(const KxString& folder, KxStringArray& files, bool bRecursive,
                                  const KxString& extension)
{
    return KxDirectoryScanner(folder, extension, bRecursive).GetFiles(files);
}

int KxDirectoryScanner::ListFiles(const KxString& folder, KxStringArray& files, bool bRecursive,
                                  const KxStringArray& extensions)
{
    return KxDirectoryScanner(folder, extensions, bRecursive).GetFiles(files);
}

int KxDirectoryScanner::ListFolders(const KxString& folder, KxStringArray& folders, bool bRecursive)
{
    KxDirectoryScanner scanner(folder, KxString(), bRecursive);
    // The constructor has not scanned yet, so these still shape the first scan.
    scanner.SetIncludeFolders(true);
    scanner.SetIncludeFiles(false);
    return scanner.GetFiles(folders);
}

int64_t KxDirectoryScanner::GetFolderSize(const KxString& folder, bool bRecursive)
{
    // Without bRecursive only the files directly in the folder count.
    return KxDirectoryScanner(folder, KxString(), bRecursive).GetTotalSize();
}
