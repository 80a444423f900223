/*
 * Passes the link to the browser and, if that fails, shows the link in a message box.
 */
#include "KxCoreLib/UI/controls/KxOpenLink.h"

#include "KxCoreLib/formats/KxBrowser.h"
#include "KxCoreLib/system/KxMessageBox.h"
#include "KxCoreLib/system/KxTools.h"

bool OpenLink(const KxString& url)
{
    if (OpenURLInBrowser(url))
        return true;
    KxMessageBox(Translate(L"Can't open link:\r\n\r\n") + url, Translate(L"Information"));
    return false;
}
