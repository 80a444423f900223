#pragma once

#include "KxCoreLib/files/KxDescriptor.h"

#include <fcntl.h>
#include <string>
#include <sys/stat.h>

class KxFilename;

// New content for a file. It is written into an empty file beside the target and takes the target's name when it is
// whole, so that the name never shows half a file; otherwise nothing of it stays. Only where no new file can take the
// name, as in a folder of somebody else or where the file itself is mounted, the old one is written over at the end.
// Everything goes through the one descriptor, so that nobody else who may write to the folder can lead it elsewhere.
class KxStagedFile
{
public:
    enum Purpose
    {
        SAVE,   // goes to what a link shows, keeps the owner, mode and labels there and needs the right to write there
        COPY,   // the same without that right
        COPY_ALL,   // goes to what a link shows and brings its own attributes
        MOVE,       // brings them too, replaces links and never loses its source
    };
    // The mode is that of a file that was not there. A relative target starts at the open folder nFolder.
    explicit KxStagedFile(const std::string& target, Purpose nPurpose = SAVE, mode_t nMode = 0666,
                          int nFolder = AT_FDCWD);
    ~KxStagedFile();
    KxStagedFile(const KxStagedFile&) = delete;
    KxStagedFile& operator=(const KxStagedFile&) = delete;

    bool IsValid() const { return !m_path.empty(); }   // false for a folder, a device and where nothing can be written
    bool BringsAttributes() const { return m_nPurpose == COPY_ALL || m_nPurpose == MOVE; }
    int GetDescriptor() const { return m_file; }   // open for reading and writing until the file takes its name
    KxFilename GetFilename() const;                // for those who open by name; as long as the descriptor is open
    // False when the disk refused the content or, without bReplace, when the name is taken.
    bool TakeTargetName(bool bReplace = true);

private:
    bool FindTarget(mode_t nMode);
    bool FollowLink(mode_t nMode);
    bool Create(const std::string& folder, mode_t nMode);
    bool WriteOverTarget(const KxDescriptor& content);

    int m_nFolder;
    std::string m_target;
    std::string m_path;   // empty while there is no such file
    KxDescriptor m_file;
    KxDescriptor m_old;   // what has the target's name, without the right to read or write
    Purpose m_nPurpose;
    bool m_bElsewhere = false;   // not beside the target
};

// For what is not whole yet; nobody can guess it.
std::string GetStagedName();

// Gives a file a new name in one step; relative names start at the open folder nFolder. Without bReplace it fails when
// the name is taken, also by another process that was faster.
bool RenameFile(int nFolder, const char* pFrom, const char* pTo, bool bReplace);

// False when the disk refused data that was written before. What cannot be synchronised counts as written.
bool SyncToDisk(int nFile);
