#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/CProcessInfo.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxProductInfo.h"

#include <cinttypes>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <dlfcn.h>
#include <string>
#include <unistd.h>
#include <vector>

static KxString Join(KxString folder, const wchar_t* pName)
{
    folder.AppendPath(pName);
    return folder;
}

void KxFileSystem::NormalizeDirectory(KxString& folder)
{
    folder.EnsureTrailingChar(L'/');
}

KxString KxFileSystem::GetDirectoryProgramDefault()
{
    return L"/usr/lib/velmora/Halcyon Deck 32/";
}

KxString KxFileSystem::GetDirectoryProgram()
{
    const CProcessInfo* pInfo = CProcessInfo::GetInstance();
    KxString folder = pInfo ? pInfo->GetInstallPath() : KxString();
    if (folder.IsEmpty())
        folder = GetDirectoryProgramDefault();
    NormalizeDirectory(folder);
    return folder;
}

// The full path of the file that is mapped at an address; empty when the system does not tell.
static std::string GetMappedFile(const void* pAddress)
{
    std::string path;
    FILE* pMaps = fopen("/proc/self/maps", "re");
    if (!pMaps)
        return path;
    char* pLine = nullptr;
    size_t nCapacity = 0;
    while (path.empty() && getline(&pLine, &nCapacity, pMaps) > 0)
    {
        uintptr_t nBegin = 0;
        uintptr_t nEnd = 0;
        int nPath = 0;
        sscanf(pLine, "%" SCNxPTR "-%" SCNxPTR " %*s %*s %*s %*s %n", &nBegin, &nEnd, &nPath);
        if (uintptr_t(pAddress) >= nBegin && uintptr_t(pAddress) < nEnd)
            path.assign(pLine + nPath, strcspn(pLine + nPath, "\n"));
    }
    free(pLine);
    fclose(pMaps);
    return path;
}

KxString KxFileSystem::GetModuleFilename()
{
    Dl_info info;
    const void* pOwnFunction = reinterpret_cast<const void*>(&KxFileSystem::GetModuleFilename);
    if (!dladdr(pOwnFunction, &info) || !info.dli_fname)
        return KxString();
    // The linker knows the name as the host gave it, perhaps from a folder that it has left since.
    const std::string path = info.dli_fname[0] == '/' ? info.dli_fname : GetMappedFile(pOwnFunction);
    return KxNativePath::ToText(path.c_str());
}

KxString KxFileSystem::GetProgramFilename()
{
    std::vector<char> path(32767 + 1);
    const ssize_t nLength = readlink("/proc/self/exe", path.data(), path.size() - 1);
    return nLength > 0 ? KxNativePath::ToText(path.data()) : KxString();
}

KxString KxFileSystem::GetDirectoryData(bool bUseDataPath)
{
    const KxString dataPath = bUseDataPath ? GetDirectoryApplicationData() : KxString();
    return Join(dataPath.IsEmpty() ? GetDirectoryProgram() : dataPath, L"Data");
}

KxString KxFileSystem::GetDirectoryApplicationData()
{
    const CProcessInfo* pInfo = CProcessInfo::GetInstance();
    KxString folder = pInfo ? pInfo->GetDataPath() : KxString();
    NormalizeDirectory(folder);
    return folder;
}

KxString KxFileSystem::GetDirectoryPlugins()
{
    return Join(GetDirectoryProgram(), L"Plugins");
}

KxString KxFileSystem::GetDirectoryUserRoot()
{
    const CProcessInfo* pInfo = CProcessInfo::GetInstance();
    KxString folder = pInfo ? pInfo->GetApplicationDataPath() : KxString();
    // The record names a folder only for a program that runs from a drive of its own.
    if (folder.IsEmpty())
        folder = GetDirectoryHome();
    NormalizeDirectory(folder);
    return folder;
}

KxString KxFileSystem::GetDirectoryUserData()
{
    KxString folder;
    if (IKxProductInfo* pProduct = KxTools::GetProductInfo(true))
        folder = TakeDllText(pProduct->GetUserDataFolder());
    if (folder.IsEmpty())
        folder = Join(Join(GetDirectoryUserRoot(), L".velmora"), L"Generic");
    NormalizeDirectory(folder);
    return folder;
}

KxString KxFileSystem::GetDirectorySkins(bool bProgram)
{
    return Join(bProgram ? GetDirectoryProgram() : GetDirectoryUserData(), L"Skins");
}

KxString KxFileSystem::GetDirectoryMiniViewSkins()
{
    return Join(GetDirectorySkins(false), L"Mini View");
}

KxString KxFileSystem::GetDirectoryStandardViewSkins()
{
    return Join(GetDirectorySkins(false), L"Standard View");
}

KxString KxFileSystem::GetDirectoryLoungeViewSkins()
{
    return Join(GetDirectorySkins(false), L"Lounge View");
}

KxString KxFileSystem::GetDirectoryThemes()
{
    return Join(GetDirectoryLoungeViewSkins(), L"Themes");
}

KxString KxFileSystem::GetDirectoryVisualizations(bool bProgram)
{
    return Join(bProgram ? GetDirectoryProgram() : GetDirectoryUserData(), L"Visualizations");
}

KxString KxFileSystem::GetDirectoryTrackInfo(bool bProgram)
{
    return Join(GetDirectoryVisualizations(bProgram), L"Track Info");
}

KxString KxFileSystem::GetDirectoryVisStudio(bool bProgram)
{
    return Join(GetDirectoryVisualizations(bProgram), L"Vis Studio");
}
