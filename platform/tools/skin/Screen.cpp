/*
 * Answers what drawing needs to know of the screen: its scale and the height of a line of text.
 * The height comes from the default font of the image library, which is loaded on first use;
 * wherever a step yields null, a fixed value takes over.
 */
#include "platform/tools/skin/Screen.h"

#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImageApp.h"
#include "platform/tools/Tools.h"

#include <cmath>
#include <dlfcn.h>
#include <filesystem>

double GetScreenScale()
{
    IKxDisplayService* pDisplay = Tools::Get().GetDisplayService(true);
    IKxDpiScaler* pScaler = pDisplay ? pDisplay->GetDpiScaler(true) : nullptr;
    return pScaler ? pScaler->GetScale(0) : 1;
}

static IKxImageApp* LoadImageLibrary()
{
    Dl_info own;
    // Finds the file that contains this very function, so the library is sought in our own
    // directory and not in the current one.
    if (!dladdr(reinterpret_cast<void*>(&GetImageLibrary), &own))
        return nullptr;
    const auto file = std::filesystem::path(own.dli_fname).replace_filename("libKxImage.so");
    void* pLibrary =
        dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);   // never closed: fonts and pictures live as long as we do
    void* pExport = pLibrary ? dlsym(pLibrary, "GetKxImageAppDLL") : nullptr;
    IKxImageApp* pImageApp = pExport ? reinterpret_cast<IKxImageApp* (*)()>(pExport)() : nullptr;
    if (pImageApp)
        pImageApp->Initialize(false);
    return pImageApp;
}

IKxImageApp* GetImageLibrary()
{
    // Runs once, even with several threads. A failure is kept too, so a missing library isn't
    // sought again.
    static IKxImageApp* const s_pImageApp = LoadImageLibrary();
    return s_pImageApp;
}

int GetTextHeight()
{
    IKxImageApp* pImageApp = GetImageLibrary();
    IKxFontManager* pFonts = pImageApp ? pImageApp->GetFontManager() : nullptr;
    IKxFont* pFont = pFonts ? pFonts->GetDefaultFont() : nullptr;
    // At a scale of 1.5 the substitute is 30 pixels.
    return pFont ? pFont->GetLineHeight() : int(std::lround(20 * GetScreenScale()));
}
