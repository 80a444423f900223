#pragma once

// Tests of local files and folders.
class IKxDirectoryService
{
public:
    virtual bool MayCreateFolder(const wchar_t* pFolder, int nMode) = 0;
    virtual bool FolderExists(const wchar_t* pPath, int nMode) = 0;   // of the text up to its last "/": also for "/a/*"
    virtual bool FileExists(const wchar_t* pPath, int nMode) = 0;     // and is no folder

protected:
    ~IKxDirectoryService() = default;
};
