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

    // Of the setting that keeps the view's folder.
    static KxString GetSkinValueName(int nView);
    static KxString GetSkinTag(int nView);
    static KxString GetSkinsFolder(int nView);
    static KxString GetDefaultSkinFolder(int nView);
    static void SaveSkinFolder(int nView, KxString& folder);
    static bool IsSkinFolderValid(int nView, const KxString& folder);
    static KxString GetSkinName(int nView, const KxString& folder);
    static KxString GetCurrentSkinFolder(int nView, bool bIgnoreStored = false, bool bUseDefault = true);
    static bool EnumerateSkins(int nView, KxStringArray& names, KxStringMap<KxString, false>& folders,
                               KxString& currentName);
};
