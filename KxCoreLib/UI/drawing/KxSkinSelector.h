#pragma once

#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "KxCoreLib/text/KxStringMap.h"

// Chooses and checks the skin folder of each of the host's two views. Folders end with '/'; the mini view's built-in
// skin has the pseudo folder "skin:\\Slim\" instead.
class KxSkinSelector
{
public:
    enum View
    {
        STANDARD_VIEW = 0,
        MINI_VIEW = 1
    };

    KxString GetSkinValueName(int nView);
    KxString GetSkinTag(int nView);
    KxString GetSkinsFolder(int nView);
    KxString GetDefaultSkinFolder(int nView);
    void SaveSkinFolder(int nView, KxString& strFolder);
    bool IsSkinFolderValid(int nView, const KxString& strFolder);
    KxString GetSkinName(int nView, const KxString& strFolder);
    KxString GetCurrentSkinFolder(int nView, bool bIgnoreStored, bool bUseDefault);
    bool EnumerateSkins(int nView, KxStringArray& names, KxStringMap<KxString, false>& folders, KxString& strCurrent);
};
