/*
 * Opens a folder relative to another open one and lists its entries with their types, either in
 * full or as a user would see them. The constructor may end without a folder, so IsOpen has to be
 * asked before the descriptor is used or anything is read. The chain compares device and inode
 * numbers, by which a walk notices that it is about to enter a folder it is already in.
 */
#include "KxCoreLib/files/KxFolderReader.h"

#include "KxCoreLib/text/KxStringManager.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <unistd.h>

KxFolderReader::KxFolderReader(int nParent, const char* pPath, bool bFollowLink)
{
    const int nFlags = O_RDONLY | O_DIRECTORY | O_CLOEXEC | (bFollowLink ? 0 : O_NOFOLLOW);
    const int nDescriptor = openat(nParent, pPath, nFlags);
    if (nDescriptor == -1)
        return;
    m_pFolder = fdopendir(nDescriptor);
    // fdopendir takes over the descriptor only when it succeeds. After a failure it would stay
    // open if it were not closed here.
    if (!m_pFolder)
        close(nDescriptor);
}

KxFolderReader::~KxFolderReader()
{
    if (m_pFolder)
        closedir(m_pFolder);
}

struct stat KxFolderReader::GetStatus() const
{
    struct stat status = {};
    fstat(GetDescriptor(), &status);
    return status;
}

// 0 for all on systems that do not tell.
static uint64_t GetMount(int nFolder)
{
    struct statx status = {};
    statx(nFolder, "", AT_EMPTY_PATH, STATX_MNT_ID, &status);
    return status.stx_mnt_id;
}

bool KxFolderReader::IsMountedWith(const KxFolderReader& other) const
{
    return GetStatus().st_dev == other.GetStatus().st_dev &&
           GetMount(GetDescriptor()) == GetMount(other.GetDescriptor());
}

// Some file systems do not tell the type in their list.
static unsigned char GetEntryType(int nFolder, const dirent& entry)
{
    struct stat status;
    // When the status cannot be had either, the type stays DT_UNKNOWN and the entry counts neither
    // as a folder nor as a link.
    if (entry.d_type != DT_UNKNOWN || fstatat(nFolder, entry.d_name, &status, AT_SYMLINK_NOFOLLOW) != 0)
        return entry.d_type;
    return (unsigned char)(IFTODT(status.st_mode));
}

bool KxFolderReader::Read(std::vector<CEntry>& entries)
{
    errno = 0;
    while (const dirent* pEntry = readdir(m_pFolder))
    {
        if (strcmp(pEntry->d_name, ".") != 0 && strcmp(pEntry->d_name, "..") != 0)
            entries.push_back({pEntry->d_name, GetEntryType(GetDescriptor(), *pEntry)});
        // readdir returns null at the end as well as on an error, and only errno tells the two
        // apart. It is cleared again before each call, because the work on an entry may have set
        // it.
        errno = 0;
    }
    return errno == 0;
}

bool KxFolderReader::ReadVisible(std::vector<CEntry>& entries, bool* pHidden)
{
    const bool bComplete = Read(entries);
    const size_t nHidden = std::erase_if(entries, [](const CEntry& entry) { return entry.IsHidden(); });
    if (pHidden)
        *pHidden = nHidden > 0;
    std::sort(entries.begin(), entries.end(),
              [locale = KxStringGlobals::GetLocale()](const CEntry& a, const CEntry& b)
              { return strcoll_l(a.m_name.c_str(), b.m_name.c_str(), locale) < 0; });
    return bComplete;
}

bool KxFolderChain::Contains(const KxFolderChain* pInnermost, const struct stat& folder)
{
    for (; pInnermost; pInnermost = pInnermost->m_pParent)
        if (pInnermost->m_nDevice == folder.st_dev && pInnermost->m_nInode == folder.st_ino)
            return true;
    return false;
}
