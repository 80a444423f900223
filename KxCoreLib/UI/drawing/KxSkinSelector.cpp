#include "KxCoreLib/UI/drawing/KxSkinSelector.h"

#include "KxCoreLib/files/KxFileFind.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/formats/KxXMLDocument.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxProductInfo.h"

#include <cmath>

static constexpr const wchar_t* BUILT_IN_NAME = L"Slim";
static constexpr const wchar_t* BUILT_IN_FOLDER = L"skin:\\\\Slim\\";
static constexpr int OPTION_BUILT_IN_SKIN = 8;

static void EndAsFolder(KxString& folder)
{
    if (!folder.IsEmpty() && !(folder == BUILT_IN_FOLDER))
        folder.EnsureTrailingChar(L'/');
}

KxString KxSkinSelector::GetSkinValueName(int nView)
{
    if (nView == STANDARD_VIEW)
        return KxTools::GetProductSetting(L"/*/General/MegaSkinKey", L"Standard View Skin 3");
    return nView == MINI_VIEW ? KxTools::GetProductSetting(L"/*/General/MiniSkinKey", L"Mini View Skin") : KxString();
}

KxString KxSkinSelector::GetSkinTag(int nView)
{
    if (nView == STANDARD_VIEW)
        return L"PWMS";
    return nView == MINI_VIEW ? L"PWS" : L"";
}

KxString KxSkinSelector::GetSkinsFolder(int nView)
{
    if (nView == STANDARD_VIEW)
        return KxFileSystem::GetDirectoryStandardViewSkins();
    return nView == MINI_VIEW ? KxFileSystem::GetDirectoryMiniViewSkins() : KxString();
}

KxString KxSkinSelector::GetDefaultSkinFolder(int nView)
{
    if (nView != STANDARD_VIEW && nView != MINI_VIEW)
        return {};
    const wchar_t* pSetting = nView == MINI_VIEW ? L"/*/General/MiniSkin" : L"/*/General/MegaSkin";
    const KxString name = KxTools::GetProductSetting(pSetting, L"");
    if (nView == MINI_VIEW && TextEqualsNoCase(name, BUILT_IN_NAME))
        return BUILT_IN_FOLDER;
    KxString folder = GetSkinsFolder(nView) + name;
    EndAsFolder(folder);
    return folder;
}

void KxSkinSelector::SaveSkinFolder(int nView, KxString& folder)
{
    EndAsFolder(folder);
    KxRegistryKey(L"Properties", true).SetString(GetSkinValueName(nView), folder);
}

// Goes to the skin's own element in its description.
static bool LoadSkin(KxXMLDocument& document, int nView, KxString folder)
{
    EndAsFolder(folder);
    return !folder.IsEmpty() && document.LoadFile(folder + L"main.xml") &&
           document.FindElement(KxSkinSelector::GetSkinTag(nView));
}

// The mini view has no skins but its built-in one.
bool KxSkinSelector::IsSkinFolderValid(int nView, const KxString& folder)
{
    KxXMLDocument document;
    if (nView != STANDARD_VIEW || !LoadSkin(document, nView, folder))
        return false;
    KxStringArray styles;
    styles.Split(KxTools::GetProductSetting(L"/*/General/MegaSkinStyles", L""), L";");
    const KxString style = document.GetAttribute(document.GetCurrent(), L"style");
    const double fVersion = document.GetAttribute(document.GetCurrent(), L"version").ToDouble();
    return std::abs(fVersion - 3.0) < 0.01 && (styles.IsEmpty() ? style.IsEmpty() : styles.Contains(style)) &&
           document.FindChildElement(L"MAINFRAME");
}

KxString KxSkinSelector::GetSkinName(int nView, const KxString& folder)
{
    if (folder == BUILT_IN_FOLDER)
        return BUILT_IN_NAME;
    if (folder.IsEmpty())
        return L"Unknown";
    KxXMLDocument document;
    if (LoadSkin(document, nView, folder))
        return document.FindChildElement(L"Skin") ? document.GetAttribute(document.GetChild(), L"Name")
                                                  : KxString(L"Unknown");
    KxString path = folder;
    while (path.EndsWithChar(L'/', false))
        path.DeleteRight(1);
    path.DeleteBefore(path.ReverseFindChar(L'/'), true);
    return path;
}

KxString KxSkinSelector::GetCurrentSkinFolder(int nView, bool bIgnoreStored, bool bUseDefault)
{
    KxString folder;
    if (!bIgnoreStored)
        folder = KxRegistryKey(L"Properties").GetString(GetSkinValueName(nView));
    EndAsFolder(folder);
    if (IsSkinFolderValid(nView, folder))
        return folder;
    if (!bUseDefault)
        return {};
    folder = GetDefaultSkinFolder(nView);
    SaveSkinFolder(nView, folder);
    return folder;
}

bool KxSkinSelector::EnumerateSkins(int nView, KxStringArray& names, KxStringMap<KxString, false>& folders,
                                    KxString& currentName)
{
    names.RemoveAll();
    folders.RemoveAll();
    currentName = GetSkinName(nView, GetCurrentSkinFolder(nView));
    KxFileFind find(GetSkinsFolder(nView));
    KxFileInfo info;
    while (find.FindNextFile(info))
    {
        const KxString path = info.GetPath();
        if (!info.IsFolder() || !IsSkinFolderValid(nView, path))
            continue;
        const KxString name = GetSkinName(nView, path);
        names.Add(name);
        folders.SetAt(name, path);
    }
    names.Sort(1);
    IKxProductInfo* pProduct = KxTools::GetProductInfo();
    if (nView == MINI_VIEW && pProduct && pProduct->GetOption(OPTION_BUILT_IN_SKIN))
    {
        names.InsertAt(0, BUILT_IN_NAME);
        folders.SetAt(BUILT_IN_NAME, BUILT_IN_FOLDER);
    }
    return true;
}
