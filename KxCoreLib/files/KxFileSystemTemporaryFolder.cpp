#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxRegistryKey.h"

static const wchar_t* const SETTINGS_KEY = L"Properties";
static const wchar_t* const SETTING = L"File Location - Temp Location";

// The configured folder, which exists; empty without one.
static KxString GetConfiguredFolder(bool bAddSubfolder)
{
    KxRegistryKey key(SETTINGS_KEY, true);
    KxString folder = key.GetString(SETTING);
    const bool bDrivePath = folder.GetLength() > 2 && folder[1] == L':' && folder[2] == L'\\';
    if (folder.IsEmpty() || bDrivePath)   // written by another system
        return KxString();
    if (bAddSubfolder)
        folder.AppendPath(L".velmora");
    if (KxFileSystem::MakeDirectoryTree(folder, false))
        return folder;
    key.DeleteValue(SETTING);
    return KxString();
}

KxString KxFileSystem::GetDirectoryTemp(bool bUseSetting, bool bAddSubfolder)
{
    KxString folder = bUseSetting ? GetConfiguredFolder(bAddSubfolder) : KxString();
    if (folder.IsEmpty())
    {
        folder = GetDirectoryUserData();
        folder.AppendPath(L"Temp");
        MakeDirectoryTree(folder, false);
    }
    NormalizeDirectory(folder);
    return folder;
}

void KxFileSystem::SetDirectoryTemp(KxString& folder)
{
    NormalizeDirectory(folder);
    KxRegistryKey key(SETTINGS_KEY, true);
    if (folder == GetDirectoryTemp(false))
        key.DeleteValue(SETTING);
    else
        key.SetString(SETTING, folder);
}

KxString KxFileSystem::GetTemporaryFilename(const KxString& title, const KxString& extension, bool bAddThreadId,
                                            bool bMakeUnique, const KxString& folder)
{
    KxString name = folder.IsEmpty() ? GetDirectoryTemp() : folder;
    NormalizeDirectory(name);
    name += title;
    if (bAddThreadId)
        name.AppendFormat(L" - %d", GetCurrentThreadId());
    if (!extension.IsEmpty())
        name += L"." + extension;
    if (bMakeUnique)
        MakeFilenameUnique(name);
    return name;
}

KxString KxFileSystem::MakeTemporaryDirectory(const KxString& name, bool bAddThreadId, bool bClean)
{
    KxString folder = GetDirectoryTemp() + name;
    NormalizeDirectory(folder);
    if (bAddThreadId)
        folder.AppendFormat(L"%d/", GetCurrentThreadId());
    if (bClean)
    {
        KxString path = folder;
        DeleteDirectoryTree(path);
        MakeDirectoryTree(path, false);
    }
    return folder;
}
