#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxTools.h"

static constexpr wchar_t SHARED_FILE[] = L"TV Shared Settings.ini";

bool KxTools::ExchangeSettingsFolder(bool bExport, const KxString& strFolder)
{
    IKxTools* pTools = GetTools(true);
    const bool bExchanged = pTools && pTools->ExchangeSettingsFolder(bExport, strFolder);

    // One file of the user's settings lies outside the store.
    KxString strUser = KxFileSystem::GetDirectoryUserData();
    strUser.AppendPath(L"Settings");
    if (!bExport)
        KxFileSystem::MakeDirectoryTree(strUser, false);
    const KxString strSource = (bExport ? strUser : strFolder) + SHARED_FILE;
    if (KxFileSystem::GetFileExists(strSource, true))
        KxFileSystem::CopyFile(strSource, (bExport ? strFolder : strUser) + SHARED_FILE, false);
    return bExchanged;
}
