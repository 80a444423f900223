#pragma once

#include "KxCoreLib/files/KxFilename.h"

#include <sys/stat.h>

// One entry of the file system: its name and what the system tells of it, links followed. A folder's name ends in '/'.
// Invalid, with an empty name, when the system told nothing. Names keep the spelling they have on the disk.
class KxFileInfo
{
public:
    KxFileInfo() = default;
    explicit KxFileInfo(const KxFilename& name, const struct stat* pStatus = nullptr) { Set(name, pStatus); }

    void Clear();
    // Asks the system unless the status is given.
    bool Set(const KxFilename& name, const struct stat* pStatus = nullptr);

    bool IsValid() const { return m_bValid; }
    bool IsFolder() const { return S_ISDIR(m_status.st_mode); }
    const KxFilename& GetFilename() const { return m_name; }
    const struct stat& GetStatus() const { return m_status; }
    KxString GetName() const;   // without its folder
    KxString GetPath() const;   // without a '/' at the end
    int64_t GetSize() const { return m_bValid ? m_status.st_size : -1; }
    // Local date values, 0.0 for none (KxFileInfoDates.cpp)
    double GetAccessDate() const;
    double GetModifiedDate() const;
    double GetChangeDate() const;

private:
    bool m_bValid = false;
    KxFilename m_name;
    struct stat m_status = {};
};

bool IsSameFile(const struct stat& a, const struct stat& b);

// Whether a file still is what it was when its status was read. A relative path starts at the open folder nFolder.
bool IsFileUnchanged(int nFolder, const char* pPath, const struct stat& before);

double GetFileModifiedDate(const KxFilename& name);
bool SetFileModifiedDate(const KxFilename& name, double dDate);   // and the access date

// The default is the answer for names that are no local file, and for missing ones.
bool CanOpenFileForReading(const KxFilename& name, bool bDefault);
bool CanOpenFileForWriting(const KxFilename& name, bool bDefault, bool* pReadOnly = nullptr);
