#include "KxCoreLib/UI/drawing/KxSkinSelector.h"

KxString KxSkinSelector::GetSkinValueName(int /*nView*/)
{
    return {};
}

KxString KxSkinSelector::GetSkinTag(int /*nView*/)
{
    return {};
}

KxString KxSkinSelector::GetSkinsFolder(int /*nView*/)
{
    return {};
}

KxString KxSkinSelector::GetDefaultSkinFolder(int /*nView*/)
{
    return {};
}

void KxSkinSelector::SaveSkinFolder(int /*nView*/, KxString& /*strFolder*/) {}

bool KxSkinSelector::IsSkinFolderValid(int /*nView*/, const KxString& /*strFolder*/)
{
    return false;
}

KxString KxSkinSelector::GetSkinName(int /*nView*/, const KxString& /*strFolder*/)
{
    return {};
}

KxString KxSkinSelector::GetCurrentSkinFolder(int /*nView*/, bool /*bIgnoreStored*/, bool /*bUseDefault*/)
{
    return {};
}

bool KxSkinSelector::EnumerateSkins(int /*nView*/, KxStringArray& /*names*/, KxStringMap<KxString, false>& /*folders*/,
                                    KxString& /*strCurrent*/)
{
    return true;
}
