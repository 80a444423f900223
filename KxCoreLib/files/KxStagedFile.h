#pragma once

#include <string>
#include <sys/stat.h>

class KxFilename;

// New content for a file. It is written into an empty file beside the target and takes the target's name when it is
// whole, so that the name never shows half a file; otherwise nothing of it stays. Only where no new file can take the
// name, as in a folder of somebody else or where the file itself is mounted, the old one is written over at the end.
class KxStagedFile
{
public:
    enum Purpose
    {
        SAVE,   // goes to what a link shows, keeps the owner, mode and labels there and needs the right to write there
        COPY,   // the same without that right
        MOVE,   // replaces links and brings its own attributes
    };
    // The mode is that of a file that was not there.
    explicit KxStagedFile(const std::string& target, Purpose nPurpose = SAVE, mode_t nMode = 0666);
    ~KxStagedFile();
    KxStagedFile(const KxStagedFile&) = delete;
    KxStagedFile& operator=(const KxStagedFile&) = delete;

    bool IsValid() const { return !m_path.empty(); }   // false for a folder, a device and where nothing can be written
    const std::string& GetPath() const { return m_path; }
    KxFilename GetFilename() const;
    int GetDescriptor() const { return m_nFile; }   // open for writing until the file takes its name
    // False when the disk refused the content or, without bReplace, when the name is taken.
    bool TakeTargetName(bool bReplace = true);

private:
    bool Create(const std::string& folder, mode_t nMode);
    bool CloseFile();
    bool WriteOverTarget() const;

    std::string m_target;
    std::string m_path;   // empty while there is no such file
    int m_nFile = -1;
    Purpose m_nPurpose;
    bool m_bReplaces = false;    // a file with content of its own
    bool m_bElsewhere = false;   // not beside the target
};

// Gives a file a new name in one step. Without bReplace it fails when the name is taken, also by another process that
// was faster.
bool RenameFile(const char* pFrom, const char* pTo, bool bReplace);

// False when the disk refused data that was written before. What cannot be opened or synchronised counts as written.
bool SyncToDisk(const char* pPath);
