#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"

void KxMenuManager::LoadSkin() {}

void KxMenuManager::SetColors(uint32_t /*nText*/, uint32_t /*nBackground*/, uint32_t /*nSelection*/,
                              uint32_t /*nSelectedText*/, uint32_t /*nDisabledText*/, uint32_t /*nBorder*/,
                              uint32_t /*nSeparator*/, bool /*bSeparators*/, bool /*bSubMenuArrows*/,
                              bool /*bScrollArrows*/, bool /*bTextChecks*/)
{
}

void KxMenuManager::SetBackgroundImage(IKxImage* /*pImage*/) {}

void KxMenuManager::SetItemImages(IKxImage* /*pItem*/, IKxImage* /*pSelected*/, int /*nItemState*/,
                                  int /*nSelectedState*/)
{
}

void KxMenuManager::SetFont(IKxFont* /*pFont*/) {}
