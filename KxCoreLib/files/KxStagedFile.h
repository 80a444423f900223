#pragma once

#include <string>

class KxFilename;

// New content for a file. It is written in a new folder beside the target and takes the target's name when it is whole,
// so that the name never shows half a file; otherwise nothing of it stays.
class KxStagedFile
{
public:
    // A move replaces a link. Other content goes to what the link shows and takes over the owner, the permissions and
    // the labels there.
    explicit KxStagedFile(const std::string& target, bool bMove = false);
    ~KxStagedFile();
    KxStagedFile(const KxStagedFile&) = delete;
    KxStagedFile& operator=(const KxStagedFile&) = delete;

    bool IsValid() const { return m_bValid; }   // false for a folder, a device and where nothing can be written
    const std::string& GetPath() const { return m_path; }
    KxFilename GetFilename() const;
    // False when the disk refused the content or, without bReplace, when the name is taken.
    bool TakeTargetName(bool bReplace = true);

private:
    std::string m_target;
    std::string m_folder;
    std::string m_path;
    bool m_bMove;
    bool m_bValid = false;
    bool m_bReplaces = false;   // a file with content of its own
};

// Gives a file a new name in one step. Without bReplace it fails when the name is taken, also by another process that
// was faster.
bool RenameFile(const char* pFrom, const char* pTo, bool bReplace);

// False when the disk refused data that was written before. What cannot be opened or synchronised counts as written.
bool SyncToDisk(const char* pPath);

// Owner, permissions and labels such as ratings, as far as the target's file system has them.
void CopyAttributes(const char* pFrom, const char* pTo, bool bTimes);
