/*
 * Passes links to the user's own browser command if that file exists, otherwise to the desktop,
 * and answers the cookie calls with false.
 */
#include "KxCoreLib/formats/KxBrowser.h"

#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxRunProgram.h"
#include "KxCoreLib/text/KxStringArray.h"

bool OpenURLInBrowser(KxString url)
{
    // The separator counts wherever it stands in the text, not just after a scheme at the start.
    if (url.Find(L"://") < 0)
        url = L"http://" + url;
    const KxString command = KxFileSystem::GetDirectoryUserData() + L".browsercmd";
    if (!KxFileSystem::GetFileExists(command, true))
        return OpenDocument({}, url);
    KxStringArray arguments;
    arguments.Add(url);
    return RunProgram(command, &arguments, false);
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
