/*
 * Declares the checks for folders and files behind IKxDirectoryService; each takes a wide path and
 * a mode.
 */
#pragma once

#include "interfaces/IKxDirectoryService.h"

class DirectoryService final : public IKxDirectoryService
{
public:
    bool MayCreateFolder(const wchar_t* pFolder, int nMode) override;
    bool FolderExists(const wchar_t* pPath, int nMode) override;
    bool FileExists(const wchar_t* pPath, int nMode) override;
};
