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
    KxString strFolder = KxFileSystem::GetDirectoryData(true);
    strFolder.AppendPath(pName);
    return strFolder;
}

static KxString GetCustomFolder(const wchar_t* pName)
{
    KxString strFolder = KxFileSystem::GetDirectoryUserData();
    strFolder.AppendPath(L"Data");
    strFolder.AppendPath(pName);
    return strFolder;
}

// Pages lie in a folder for each language; English is always there.
static KxString GetPageFolder(const KxString& strPages)
{
    const KxString strLanguage = GetLanguageName(true);
    KxString strFolder = strPages;
    strFolder.AppendPath(strLanguage);
    if (!strLanguage.IsEmpty() && KxFileSystem::GetDirectoryExists(strFolder))
        return strFolder;
    strFolder = strPages;
    strFolder.AppendPath(L"English");
    return strFolder;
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

static KxString FindInFolder(const KxString& strFolder, const KxString& strName, const KxString& strLanguage)
{
    const KxString strFile = strFolder + strName;
    for (const wchar_t* pExtension : {L".png", L".jpg", L".gif", L".bmp", L".tif", L""})
    {
        const KxString strTranslated = strFile + L" - " + strLanguage + pExtension;
        if (*pExtension && !strLanguage.IsEmpty() && KxFileSystem::GetFileExists(strTranslated, true))
            return strTranslated;
        if (KxFileSystem::GetFileExists(strFile + pExtension, true))
            return strFile + pExtension;
    }
    return KxString();
}

KxString GetResourceFilePath(const KxString& strName, int nKind)
{
    if (nKind == WEBPAGE)
    {
        const KxString strCustom = GetResourceFilePath(strName, CUSTOM_WEBPAGE);
        return strCustom.IsEmpty() ? GetResourceFilePath(strName, DEFAULT_WEBPAGE) : strCustom;
    }
    KxStringArray folders;
    GetFolders(nKind, folders);
    KxString strPlainName = strName;
    strPlainName.RemovePrefix(L"image:", true);
    const KxString strLanguage = GetLanguageName(false);
    for (const KxString& strFolder : folders)
    {
        const KxString strFile = FindInFolder(strFolder, strPlainName, strLanguage);
        if (!strFile.IsEmpty())
            return strFile;
    }
    return KxString();
}
