#include "KxCoreLib/system/KxResourcePath.h"

#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxLanguage.h"

static KxString GetLanguageName(bool bCreate)
{
    IKxLanguage* pLanguage = KxTools::GetLanguage(bCreate);
    return pLanguage ? TakeDllText(pLanguage->GetLanguageName()) : KxString();
}

static KxString GetDefaultFolder(const wchar_t* pName)
{
    KxString folder = KxFileSystem::GetDirectoryData(true);
    folder.AppendPath(pName);
    return folder;
}

static KxString GetCustomFolder(const wchar_t* pName)
{
    KxString folder = KxFileSystem::GetDirectoryUserData();
    folder.AppendPath(L"Data");
    folder.AppendPath(pName);
    return folder;
}

// Pages lie in a folder for each language; English is always there.
static KxString GetPageFolder(const KxString& pages)
{
    const KxString language = GetLanguageName(true);
    KxString folder = pages;
    folder.AppendPath(language);
    if (!language.IsEmpty() && KxFileSystem::GetDirectoryExists(folder))
        return folder;
    folder = pages;
    folder.AppendPath(L"English");
    return folder;
}

static void GetFolders(int nKind, KxStringArray& folders)
{
    if (nKind == RESOURCE || nKind == CUSTOM_RESOURCE)
        folders.Add(GetCustomFolder(L"Custom Resources"));
    if (nKind == RESOURCE || nKind == DEFAULT_RESOURCE)
        folders.Add(GetDefaultFolder(L"Default Resources"));
    if (nKind == ART || nKind == CUSTOM_ART)
        folders.Add(GetCustomFolder(L"Custom Art"));
    if (nKind == ART || nKind == DEFAULT_ART)
        folders.Add(GetDefaultFolder(L"Default Art"));
    if (nKind == CUSTOM_WEBPAGE)
        folders.Add(GetPageFolder(GetCustomFolder(L"Custom Webpages")));
    if (nKind == DEFAULT_WEBPAGE)
        folders.Add(GetPageFolder(GetDefaultFolder(L"Default Webpages")));
}

static KxString FindInFolder(const KxString& folder, const KxString& name, const KxString& language)
{
    const KxString file = folder + name;
    for (const wchar_t* pExtension : {L".png", L".jpg", L".gif", L".bmp", L".tif", L""})
    {
        const KxString translated = file + L" - " + language + pExtension;
        if (*pExtension && !language.IsEmpty() && KxFileSystem::GetFileExists(translated, true))
            return translated;
        if (KxFileSystem::GetFileExists(file + pExtension, true))
            return file + pExtension;
    }
    return KxString();
}

KxString GetResourceFilePath(const KxString& name, int nKind)
{
    if (nKind == WEBPAGE)
    {
        const KxString custom = GetResourceFilePath(name, CUSTOM_WEBPAGE);
        return custom.IsEmpty() ? GetResourceFilePath(name, DEFAULT_WEBPAGE) : custom;
    }
    KxStringArray folders;
    GetFolders(nKind, folders);
    KxString plainName = name;
    plainName.RemovePrefix(L"image:", true);
    const KxString language = GetLanguageName(false);
    for (const KxString& folder : folders)
    {
        const KxString file = FindInFolder(folder, plainName, language);
        if (!file.IsEmpty())
            return file;
    }
    return KxString();
}
