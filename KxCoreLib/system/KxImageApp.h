#pragma once

#include "interfaces/KxGeometry.h"

class IKxFontManager;
class IKxImage;
class IKxImageApp;
class IKxImagePool;

// The services of the image library, which opens on first use. Without it each answers null, false or zeros.
namespace KxImageApp
{
IKxImageApp* GetImageApp(bool bLoad);   // the only one that can ask without loading

// The caller deletes images it made or loaded.
IKxImage* CreateImage();
IKxImage* LoadImageFile(const wchar_t* pFileName);
IKxFontManager* GetFontManager();
IKxImagePool* GetImagePool();

void* CallSlot3();
void* CallSlot4();
void* CallSlot5();
void* CallSlot6();
bool CallSlot9(void* pArgument);
KxSize CallSlot10(void* pArgument);
bool CallSlot11(void* pArgument, int nValue);
bool CallSlot12(void* pArgument, int nValue);
}   // namespace KxImageApp
