#include "KxCoreLib/formats/KxBrowser.h"

#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxRunProgram.h"
#include "KxCoreLib/text/KxStringArray.h"

bool OpenURLInBrowser(KxString url)
{
    if (url.Find(L"://") < 0)
        url = L"http://" + url;
    const KxString command = KxFileSystem::GetDirectoryUserData() + L".browsercmd";
    KxStringArray arguments;
    arguments.Add(url);
    RunProgram(KxFileSystem::GetFileExists(command, true) ? command : L"xdg-open", &arguments, false);
    return true;
}

bool GetInternetCookie(const KxString& /*url*/, KxString& cookie)
{
    cookie.Empty();
    return false;
}

bool SetInternetCookie(const KxString& /*url*/, const KxString& /*name*/, const KxString& /*cookie*/, int /*nDays*/)
{
    return false;
}
