#pragma once

#include "KxCoreLib/text/KxStringArray.h"

#include <cstdint>
#include <cstdio>

class IKxReader;
class KxFilename;
template <class K, class KARG, class V, class VARG, bool bHasValue>
class KxMap;

// What other code hands in to learn a file's version.
struct KxFileVersionRecord
{
    uint64_t m_aReserved[2];
    uint64_t m_nVersion;
};

// Folders, file operations, drives and texts about files. Only static functions without state; any thread may call
// them. Folder texts end in exactly one '/'. Failures are told by the result and, where a user should know, by a log
// line.
//
// A path given as text is taken as it is, whatever characters it holds. Where a name of a user or host is wanted, the
// parameter is a KxFilename.
class KxFileSystem
{
public:
    using CNameSet = KxMap<KxString, const wchar_t*, int, int, false>;

    KxFileSystem() = delete;

    // Where the program and its data are (KxFileSystemFolders.cpp)
    static KxString GetDirectoryProgram();
    static KxString GetDirectoryProgramDefault();
    static KxString GetModuleFilename();    // of the library that holds this code
    static KxString GetProgramFilename();   // of the running program
    static KxString GetDirectoryData(bool bUseDataPath);
    static KxString GetDirectoryApplicationData();
    static KxString GetDirectoryPlugins();
    static KxString GetDirectoryUserRoot();
    static KxString GetDirectoryUserData();
    static KxString GetDirectorySkins(bool bProgram);
    static KxString GetDirectoryMiniViewSkins();
    static KxString GetDirectoryStandardViewSkins();
    static KxString GetDirectoryLoungeViewSkins();
    static KxString GetDirectoryThemes();
    static KxString GetDirectoryVisualizations(bool bProgram);
    static KxString GetDirectoryTrackInfo(bool bProgram);
    static KxString GetDirectoryVisStudio(bool bProgram);

    // The user's folders and the environment (KxFileSystemUserFolders.cpp)
    static KxString GetDirectoryHome();
    static KxString GetDirectoryDesktop();
    static KxString GetDirectoryDocuments();
    static KxString GetDirectoryMusic();
    static KxString GetDirectoryPictures();
    static KxString GetDirectoryVideos();
    static KxString GetXDGUserDirectory(const wchar_t* pKey);
    static KxString GetDirectorySystemTemp();
    static KxString GetDirectorySystem();
    static KxString GetDirectoryWorking();
    static KxString GetDirectoryStartMenu();
    static KxString GetDirectorySystemFonts();
    static KxString GetDirectoryIE();
    static KxString GetDirectorySpecialFolder();
    static KxString GetDirectorySpecialFolderMedia();
    static KxString GetEnvironmentVariable(const KxString& name);
    static void SetEnvironmentVariable(const KxString& name, const KxString& value);
    static KxString GetCurrentDirectory();
    static bool SetCurrentDirectory(const KxString& path);   // to the folder part of the path
    static KxString GetComputerName();

    // Temporary files (KxFileSystemTemporaryFolder.cpp)
    static KxString GetDirectoryTemp(bool bUseSetting = true, bool bAddSubfolder = true);
    static void SetDirectoryTemp(KxString& folder);
    static KxString GetTemporaryFilename(const KxString& title, const KxString& extension, bool bAddThreadId = true,
                                         bool bMakeUnique = true, const KxString& folder = KxString());
    static KxString MakeTemporaryDirectory(const KxString& name, bool bAddThreadId, bool bClean);

    // Single files (KxFileSystemOperations.cpp). What a file held stays whole under its name until the new content is
    // whole.
    static bool GetFileExists(const KxString& name, bool bUseService);
    static bool IsFile(const KxString& path);
    static bool IsDirectory(const KxString& path);
    static int64_t GetFileSize(const KxString& name, bool bAllowURL);
    static bool DeleteFile(const KxString& name);
    static bool MoveFile(const KxString& from, const KxString& to);
    static bool CopyFile(const KxString& from, const KxString& to, bool bFailIfExists);
    static bool CopyFileToDirectory(const KxFilename& source, const KxString& folder, bool bFailIfExists,
                                    const KxString& newName);
    static bool MoveFileToDirectory(const KxFilename& source, const KxString& folder, const KxString& newName);
    static bool SafeReplaceFile(const KxString& oldFile, const KxString& newFile, uint32_t nMinimumSize,
                                bool bDeleteNewOnFailure, bool bTouchFiles);
    static void MakeFilenameUnique(KxString& name);
    static void MakeDirectoryNameUnique(KxString& folder);

    // Folders and trees (KxFileSystemFolderTree.cpp). Links are never followed out of a tree that is deleted. A folder
    // that is to be made wants an absolute path.
    static bool GetDirectoryExists(KxString& folder);
    static bool CreateDirectory(const KxString& path);
    static bool MakeDirectoryTree(KxString& path, bool bTestWrite);
    static bool CanWriteToDirectory(const KxString& folder);
    static bool IsDirectoryEmpty(const KxString& path, bool bResultIfUnreadable, bool bRecurse, bool bSubfolderCounts);
    static bool DeleteDirectoryTree(KxString& path, const KxStringArray* pKeepExtensions = nullptr,
                                    const CNameSet* pKeepNames = nullptr);
    static bool RemoveDirectoryRecursive(const KxString& path);
    static void DeleteEmptyDirectories(const wchar_t* pPath, bool bRecurse = false, bool bClimb = true);
    // The tools library must be loaded for both.
    static bool MoveDirectory(const KxString& from, const KxString& to, bool bRecursive);
    static bool CopyDirectory(const KxString& from, const KxString& to, bool bRecursive);
    // Keeps the newest files within both limits, of which negative ones are none, and deletes the others.
    static void PruneOldFilesFromDirectory(KxString folder, int nMaxFiles, int64_t nMaxBytes);

    // Drives and network hardware (KxFileSystemDrives.cpp)
    static KxString GetMountpointFromDevice(const KxString& device);
    static bool GetVolumeInformation(KxString& device, KxString& label, uint32_t& nIdentity);
    static KxString GetVolumeLabel(const KxString& device);
    static bool KxStatFS(const KxString& path, uint64_t& nTotal, uint64_t& nFree, uint64_t& nAvailable,
                         bool& bReadOnly);
    static bool GetDiskSpace(const KxString& path, uint64_t& nAvailable, uint64_t& nTotal, uint64_t& nFree,
                             bool& bReadOnly);
    static bool GetDiskFreeBytes(const KxString& path, uint64_t& nFree);
    static bool GetDiskTotalBytes(const KxString& path, uint64_t& nTotal);
    static bool IsCDDrivePresent();
    static int GetDriveType();
    static int GetAvailableDrives(KxStringArray& drives);
    static int GetCDDriveInfo();
    static bool GetMacAddresses(KxStringArray& addresses);
    static KxString GetFirstMacAddressUnconditionally();

    // Names and sizes as text (KxFileSystemTexts.cpp)
    static void CleanFilename(KxString& text, bool bIsPath, wchar_t chReplacement, bool bLimitLength,
                              bool bKeepDotBackslash);
    static void ReplaceInvalidFilenameCharacters(KxString& text, wchar_t chReplacement);
    static void MakeValidFilename(KxString& text, wchar_t chReplacement);
    static bool ShortenFilename(KxString& path, int nCount);
    static KxString FormatFileSize(int64_t nBytes);
    static int64_t ParseFileSize(const KxString& text);
    static bool IsAbsolutePath(const wchar_t* pPath);
    static void EnsureTrailingSlash(KxString& text);
    static void RemoveTrailingSlash(KxString& text);

    // Comparison, versions, the desktop (KxFileSystemComparison.cpp)
    static bool CompareFileContents(const KxString& a, const KxString& b, bool bResultIfUnreadable);
    static bool SaveReaderToFile(IKxReader* pSource, const KxFilename& target);
    static bool IsSameFile(KxString& a, KxString& b);
    static KxString GetLongFilename(const KxString& name, bool bForce);
    static FILE* OpenStdioFile(const KxString& name, const wchar_t* pMode);
    static bool OpenContainingFolder(const KxFilename& file);
    static KxString GetFileVersion(const KxString& name, bool bFourParts);
    static void GetFileVersionNumber(const KxString& name, uint64_t& nVersion);
    static uint64_t GetFileVersionNumber(const KxString& name);
    static uint32_t GetFileVersionRecord(const wchar_t* pName, KxFileVersionRecord* pRecord);   // 0: done

private:
    static void NormalizeDirectory(KxString& folder);
};

// These mean nothing on this platform: they report themselves and answer 0.
int UnmapFilename(const wchar_t* pName, bool bFlag);
int GetFileAttributes(const wchar_t* pName);
int SetFileAttributes(const wchar_t* pName, uint32_t nAttributes);
