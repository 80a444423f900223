/*
 * Answers questions about folders and files without throwing on file system errors, which count as
 * "no".
 */
#include "platform/tools/DirectoryService.h"

#include "platform/text/Utf8.h"

#include <filesystem>

bool DirectoryService::MayCreateFolder(const wchar_t* pFolder, int)
{
    return pFolder && *pFolder;
}

// Tests the part up to the last slash: "/a/b.txt" asks for "/a/", and a path without a slash gives
// false.
bool DirectoryService::FolderExists(const wchar_t* pPath, int)
{
    const std::string path = pPath ? ToPath(pPath) : "";
    const size_t nSeparator = path.rfind('/');
    std::error_code ignored;
    return nSeparator != std::string::npos && std::filesystem::is_directory(path.substr(0, nSeparator + 1), ignored);
}

bool DirectoryService::FileExists(const wchar_t* pPath, int)
{
    std::error_code ignored;
    const std::filesystem::file_status status = std::filesystem::status(pPath ? ToPath(pPath) : "", ignored);
    return std::filesystem::exists(status) && !std::filesystem::is_directory(status);
}
