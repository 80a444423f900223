#pragma once

#include "KxCoreLib/text/KxStringArray.h"

#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

struct KxFolderChain;

// Lists a folder, optionally with its sub-folders: full paths, a folder's contents right after it, sorted by the user's
// language, hidden names left out. Configure it first; the first query scans. A later change of the configuration makes
// the next query scan again and append to what is there. Belongs to one thread; only the stop flag may come from
// others.
class KxDirectoryScanner
{
public:
    KxDirectoryScanner(const KxString& folder, const KxString& extension, bool bRecursive);
    KxDirectoryScanner(const KxString& folder, const KxStringArray& extensions, bool bRecursive);
    KxDirectoryScanner(const KxDirectoryScanner&) = delete;
    KxDirectoryScanner& operator=(const KxDirectoryScanner&) = delete;

    void Open(const KxString& folder, bool bClear);
    void AddExtension(const KxString& extension);   // without the dot; none at all lets every file pass
    void AddExtensions(const KxStringArray& extensions);
    void SetResultArray(KxStringArray* pResults);   // null: the scanner's own
    void SetSkipModeMask(uint32_t nMask);           // leaves out entries whose mode has one of these bits
    void SetSkipDotFolders(bool /*bSkip*/) { m_bScanned = false; }   // hidden names are left out anyway
    void SetRecursive(bool bRecursive);
    void SetIncludeFiles(bool bInclude);
    void SetIncludeFolders(bool bInclude);
    void SetStopFlag(const std::atomic<bool>* pStop) { m_pStop = pStop; }

    // These scan at once.
    void SetFolder(const KxString& folder);
    void SetFolder(const KxString& folder, bool bRecursive);
    void SetFolder(const KxString& folder, const KxString& extension);
    void SetFolder(const KxString& folder, const KxString& extension, bool bRecursive);

    int64_t GetTotalSize();   // of the listed files
    int GetCount();
    KxString GetFile(int nIndex);
    int GetFiles(KxStringArray& files);   // appends, and returns the new count

    static int ListFiles(const KxString& folder, KxStringArray& files, bool bRecursive, const KxString& extension);
    static int ListFiles(const KxString& folder, KxStringArray& files, bool bRecursive,
                         const KxStringArray& extensions);
    static int ListFolders(const KxString& folder, KxStringArray& folders, bool bRecursive);
    static int64_t GetFolderSize(const KxString& folder, bool bRecursive);

private:
    void EnsureScanned();
    bool ScanFolder(const std::string& path, const KxFolderChain* pParent);   // false: stopped
    bool PassesFilter(const std::string& name) const;
    void AddResult(const std::string& path);
    void AddMissingSizes();

    bool m_bScanned = false;
    KxString m_folder;
    KxStringArray m_extensions;
    uint32_t m_nSkipMask = 0;
    bool m_bRecursive;
    bool m_bIncludeFolders = false;
    bool m_bIncludeFiles = true;
    const std::atomic<bool>* m_pStop = nullptr;
    KxStringArray m_ownResults;
    KxStringArray* m_pResults = &m_ownResults;
    int64_t m_nTotalSize = 0;   // of the results before m_nUnsized: asking for each size takes longer than the scan
    int m_nUnsized = 0;
};
