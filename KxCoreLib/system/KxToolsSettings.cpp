#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/files/KxFileSystem.h"

static constexpr wchar_t SHARED_FILE[] = L"TV Shared Settings.ini";

bool KxTools::ExchangeSettingsFolder(bool bExport, const KxString& folder)
{
    IKxTools* pTools = GetTools(true);
    const bool bExchanged = pTools && pTools->ExchangeSettingsFolder(bExport, folder);

    // One file of the user's settings lies outside the store.
    KxString user = KxFileSystem::GetDirectoryUserData();
    user.AppendPath(L"Settings");
    if (!bExport)
        KxFileSystem::MakeDirectoryTree(user, false);
    const KxString source = (bExport ? user : folder) + SHARED_FILE;
    if (KxFileSystem::GetFileExists(source, true))
        KxFileSystem::CopyFile(source, (bExport ? folder : user) + SHARED_FILE, false);
    return bExchanged;
}
