#pragma once

#include <dirent.h>
#include <string>
#include <sys/stat.h>
#include <vector>

// An open folder, addressed by its descriptor: what happens to the names above it meanwhile cannot lead to another one.
class KxFolderReader
{
public:
    // An entry under its own name, as the system spells it. A link is a link, whatever it shows.
    struct CEntry
    {
        std::string m_name;
        unsigned char m_nType;   // DT_DIR, DT_REG, DT_LNK, ...

        bool IsFolder() const { return m_nType == DT_DIR; }
        bool IsHidden() const { return m_name[0] == '.'; }
    };

    // Relative paths start at nParent. With bFollowLink a link to a folder opens that folder.
    KxFolderReader(int nParent, const char* pPath, bool bFollowLink);
    ~KxFolderReader();
    KxFolderReader(const KxFolderReader&) = delete;
    KxFolderReader& operator=(const KxFolderReader&) = delete;

    bool IsOpen() const { return m_pFolder != nullptr; }
    int GetDescriptor() const { return dirfd(m_pFolder); }
    struct stat GetStatus() const;
    // False for what is mounted inside the other folder, even when it shows the same disk.
    bool IsMountedWith(const KxFolderReader& other) const;

    // Everything but "." and ".."; false when reading failed on the way. Read first, change afterwards: a folder that
    // changes may skip entries.
    bool Read(std::vector<CEntry>& entries);
    // The same, sorted by the user's language and without the hidden ones; pHidden tells whether there are any.
    bool ReadVisible(std::vector<CEntry>& entries, bool* pHidden = nullptr);

private:
    DIR* m_pFolder = nullptr;
};

// The folders that a walk has entered one inside the other. A link that leads back to one of them would never end.
struct KxFolderChain
{
    const KxFolderChain* m_pParent = nullptr;
    dev_t m_nDevice = 0;
    ino_t m_nInode = 0;

    KxFolderChain() = default;
    KxFolderChain(const KxFolderChain* pParent, const struct stat& folder)
        : m_pParent(pParent), m_nDevice(folder.st_dev), m_nInode(folder.st_ino)
    {
    }
    static bool Contains(const KxFolderChain* pInnermost, const struct stat& folder);
};
