/*
 * Forwards calls to the interface of the image library, which the library loader owns. Nearly all
 * go through LoadAndAsk, which fetches the interface anew for each call, loading the library if
 * need be, so no pointer is kept here that could outlive an unload.
 */
#include "KxCoreLib/system/KxImageApp.h"

#include "KxCoreLib/system/KxLibraryLoader.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxImageApp.h"

// ARGS is deduced from the operation and from the arguments alike, so both must agree exactly in
// type.
template <class RESULT, class... ARGS>
static RESULT LoadAndAsk(RESULT (IKxImageApp::*pOperation)(ARGS...), ARGS... args)
{
    IKxImageApp* pImageApp = KxImageApp::GetImageApp(true);
    return pImageApp ? (pImageApp->*pOperation)(args...) : RESULT{};
}

IKxImageApp* KxImageApp::GetImageApp(bool bLoad)
{
    KxLibraryLoader& loader = KxLibraryLoader::GetInstance();
    // Two threads may both get here; the loader looks again under its lock and opens the library
    // once.
    if (bLoad && !loader.GetImageApp())
        loader.LoadImage(KxString());
    return loader.GetImageApp();
}

IKxImage* KxImageApp::CreateImage()
{
    return LoadAndAsk(&IKxImageApp::CreateImage);
}

IKxImage* KxImageApp::LoadImageFile(const wchar_t* pFileName)
{
    IKxImage* pImage = pFileName && *pFileName ? CreateImage() : nullptr;
    // Returns a loaded image, or null when none could be made. An image whose file fails to load
    // is deleted below, so the caller never gets an empty one.
    if (!pImage || pImage->Load(pFileName, nullptr, 0, -1, 1, nullptr, 0, false, false))
        return pImage;
    delete pImage;
    return nullptr;
}

IKxFontManager* KxImageApp::GetFontManager()
{
    return LoadAndAsk(&IKxImageApp::GetFontManager);
}

IKxImagePool* KxImageApp::GetImagePool()
{
    return LoadAndAsk(&IKxImageApp::GetImagePool);
}

void* KxImageApp::CallSlot3()
{
    return LoadAndAsk(&IKxImageApp::CallSlot3);
}

void* KxImageApp::CallSlot4()
{
    return LoadAndAsk(&IKxImageApp::CallSlot4);
}

void* KxImageApp::CallSlot5()
{
    return LoadAndAsk(&IKxImageApp::CallSlot5);
}

void* KxImageApp::CallSlot6()
{
    return LoadAndAsk(&IKxImageApp::CallSlot6);
}

bool KxImageApp::CallSlot9(void* pArgument)
{
    return LoadAndAsk(&IKxImageApp::CallSlot9, pArgument);
}

KxSize KxImageApp::CallSlot10(void* pArgument)
{
    return LoadAndAsk(&IKxImageApp::CallSlot10, pArgument);
}

bool KxImageApp::CallSlot11(void* pArgument, int nValue)
{
    return LoadAndAsk(&IKxImageApp::CallSlot11, pArgument, nValue);
}

bool KxImageApp::CallSlot12(void* pArgument, int nValue)
{
    return LoadAndAsk(&IKxImageApp::CallSlot12, pArgument, nValue);
}
