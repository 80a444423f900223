/*
 * Reaches the services of a separately loaded tools library through the one IKxTools pointer that
 * KxLibraryLoader holds. Lookups of shared services go through Ask, which takes the library as it
 * finds it; calls that create objects or handle memory go through LoadAndAsk, which first tries to
 * open it. Both turn a missing library into an empty result, so callers have to test pointers
 * before use. Texts that the library hands out pass through TakeDllText, which copies them and
 * returns the block to KxTools::Free.
 */
#include "KxCoreLib/system/KxTools.h"

#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/text/KxDllString.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxLanguage.h"
#include "interfaces/IKxProductInfo.h"
#include "interfaces/IKxSkinService.h"

#include <cwchar>
#include <utility>

namespace
{
// Calls an operation of a library that is loaded, or answers with the empty result.
template <class RESULT, class... PARAMETERS, class... ARGS>
RESULT Ask(RESULT (IKxTools::*pOperation)(PARAMETERS...), ARGS&&... args)
{
    // The parameter types of the operation and those of the arguments are deduced apart, so that
    // an argument may convert on the call. RESULT() is null, 0 or false, and is also valid for
    // void.
    IKxTools* pTools = KxTools::GetTools(false);
    return pTools ? (pTools->*pOperation)(std::forward<ARGS>(args)...) : RESULT();
}

template <class RESULT, class... PARAMETERS, class... ARGS>
RESULT LoadAndAsk(RESULT (IKxTools::*pOperation)(PARAMETERS...), ARGS&&... args)
{
    // Differs from Ask only in passing true, so a missing library costs a load attempt on each
    // call.
    IKxTools* pTools = KxTools::GetTools(true);
    return pTools ? (pTools->*pOperation)(std::forward<ARGS>(args)...) : RESULT();
}
}   // namespace

IKxTools* KxTools::GetTools(bool bLoad)
{
    KxLibraryLoader& loader = KxLibraryLoader::GetInstance();
    // Tested first so that a loaded library is not opened again. After a failed attempt the second
    // GetTools still gives null, and the next call with bLoad tries again.
    if (bLoad && !loader.GetTools())
        loader.LoadTools(KxString());
    return loader.GetTools();
}

IKxTextService* KxTools::GetTextService(bool bCreate)
{
    return Ask(&IKxTools::GetTextService, bCreate);
}

void* KxTools::GetServiceSlot6(bool bCreate)
{
    return Ask(&IKxTools::GetServiceSlot6, bCreate);
}

IKxLanguage* KxTools::GetLanguage(bool bCreate)
{
    return Ask(&IKxTools::GetLanguage, bCreate);
}

IKxSkinService* KxTools::GetSkin(bool bCreate)
{
    return Ask(&IKxTools::GetSkin, bCreate);
}

IKxSkinElement* KxTools::GetSkinPart(const wchar_t* pSection, const wchar_t* pItem)
{
    return GetSkinPart(GetSkin(), pSection, pItem);
}

IKxSkinElement* KxTools::GetSkinPart(IKxSkinService* pSkin, const wchar_t* pSection, const wchar_t* pItem)
{
    IKxSkinElement* pPart = pSkin ? pSkin->GetElement(pSection, pItem, 1) : nullptr;
    return pPart && pPart->Exists() ? pPart : nullptr;
}

IKxProductInfo* KxTools::GetProductInfo(bool bCreate)
{
    return Ask(&IKxTools::GetProductInfo, bCreate);
}

IKxLogManager* KxTools::GetLogManager(bool bCreate)
{
    return Ask(&IKxTools::GetLogManager, bCreate);
}

IKxDialogService* KxTools::GetDialogService(bool bCreate)
{
    return Ask(&IKxTools::GetDialogService, bCreate);
}

IKxIconService* KxTools::GetIconService(bool bCreate)
{
    return Ask(&IKxTools::GetIconService, bCreate);
}

void* KxTools::GetServiceSlot13(bool bCreate)
{
    return Ask(&IKxTools::GetServiceSlot13, bCreate);
}

IKxFileTypeService* KxTools::GetFileTypeService(bool bCreate)
{
    return Ask(&IKxTools::GetFileTypeService, bCreate);
}

IKxMainThreadMessageManager* KxTools::GetMainThreadMessageManager(bool bCreate)
{
    return Ask(&IKxTools::GetMainThreadMessageManager, bCreate);
}

IKxTimeZone* KxTools::GetTimeZone(bool bCreate)
{
    return Ask(&IKxTools::GetTimeZone, bCreate);
}

void* KxTools::GetServiceSlot17(bool bCreate)
{
    return Ask(&IKxTools::GetServiceSlot17, bCreate);
}

IKxDirectoryService* KxTools::GetDirectoryService(bool bCreate)
{
    return Ask(&IKxTools::GetDirectoryService, bCreate);
}

IKxDisplayService* KxTools::GetDisplayService(bool bCreate)
{
    return Ask(&IKxTools::GetDisplayService, bCreate);
}

template <class SERVICE>
static SERVICE* AskDisplay(SERVICE* (IKxDisplayService::*pGet)(bool))
{
    // Null can come from either step, the lookup of the display service or its getter, so callers
    // must test the result in any case.
    IKxDisplayService* pService = KxTools::GetDisplayService();
    return pService ? (pService->*pGet)(true) : nullptr;
}

IKxFocusManager* KxTools::GetFocusManager()
{
    return AskDisplay(&IKxDisplayService::GetFocusManager);
}

IKxDpiScaler* KxTools::GetDpiScaler()
{
    return AskDisplay(&IKxDisplayService::GetDpiScaler);
}

IKxTimerService* KxTools::GetTimerService()
{
    return AskDisplay(&IKxDisplayService::GetTimerService);
}

IKxWindowRegistry* KxTools::GetWindowRegistry()
{
    return AskDisplay(&IKxDisplayService::GetWindowRegistry);
}

void* KxTools::GetServiceSlot20(bool bCreate)
{
    return Ask(&IKxTools::GetServiceSlot20, bCreate);
}

KxWindowList* KxTools::GetWindowList()
{
    return Ask(&IKxTools::GetWindowList);
}

void KxTools::AddWindow(unsigned long nWindow)
{
    Ask(&IKxTools::AddWindow, nWindow);
}

void KxTools::SetClipboardTargets(const KxString& targets)
{
    Ask(&IKxTools::SetClipboardTargets, targets);
}

void KxTools::OnInstallPathChanged()
{
    Ask(&IKxTools::OnInstallPathChanged);
}

uint32_t KxTools::GetColor(int nIndex, const wchar_t* pSection)
{
    IKxProductInfo* pProduct = GetProductInfo(false);
    // 0 is also black in 0x00BBGGRR, so a caller cannot tell missing product information from that
    // colour.
    return pProduct ? pProduct->GetColor(nIndex, pSection) : 0;
}

KxString KxTools::GetProductString(int nIndex, bool bFlag)
{
    IKxProductInfo* pProduct = GetProductInfo(false);
    // GetString hands out a block that must be freed; TakeDllText does so after copying, so the
    // raw pointer must not be kept.
    return pProduct ? TakeDllText(pProduct->GetString(nIndex, bFlag)) : KxString();
}

KxString KxTools::GetProductStringById(int nId)
{
    IKxProductInfo* pProduct = GetProductInfo(false);
    return pProduct ? TakeDllText(pProduct->GetStringById(nId)) : KxString();
}

KxString KxTools::GetProductStringFor(intptr_t nFirst, intptr_t nSecond, intptr_t nThird)
{
    IKxProductInfo* pProduct = GetProductInfo(false);
    return pProduct ? TakeDllText(pProduct->GetStringFor(nFirst, nSecond, nThird)) : KxString();
}

KxString KxTools::GetProductSetting(const wchar_t* pPath, const wchar_t* pDefault)
{
    IKxProductInfo* pProduct = GetProductInfo(false);
    // Without product information the caller's default is the answer, not an empty text as in the
    // functions above.
    return pProduct ? TakeDllText(pProduct->GetSetting(pPath, pDefault, 0, 0)) : KxString(pDefault);
}

IKxRegistryKey* KxTools::CreateRegistryKey(const wchar_t* pPath, bool bCreate, uint32_t nAccess)
{
    // Null means either that the library could not be opened or that the operation itself gave
    // null; the two look the same to the caller.
    return LoadAndAsk(&IKxTools::CreateRegistryKey, pPath, bCreate, nAccess);
}

IKxRegistryKey* KxTools::CreateRegistryKeyFrom(void* pSource, intptr_t nValue)
{
    return LoadAndAsk(&IKxTools::CreateRegistryKeyFrom, pSource, nValue);
}

IKxGzipService* KxTools::CreateGzipDecoder()
{
    return LoadAndAsk(&IKxTools::CreateGzipDecoder);
}

ISpellChecker* KxTools::CreateSpellChecker()
{
    return LoadAndAsk(&IKxTools::CreateSpellChecker);
}

bool KxTools::ExchangeSettingsFile(bool bExport, const wchar_t* pFile, const wchar_t* pKeyPath,
                                   const wchar_t* const* ppSubKeys, int nSubKeys, bool bFlag)
{
    return LoadAndAsk(&IKxTools::ExchangeSettingsFile, bExport, pFile, pKeyPath, ppSubKeys, nSubKeys, bFlag);
}

void* KxTools::CallSlot24()
{
    return LoadAndAsk(&IKxTools::CallSlot24);
}

void* KxTools::CallSlot27()
{
    return LoadAndAsk(&IKxTools::CallSlot27);
}

void* KxTools::CallSlot28()
{
    return LoadAndAsk(&IKxTools::CallSlot28);
}

void* KxTools::CallSlot29()
{
    return LoadAndAsk(&IKxTools::CallSlot29);
}

void* KxTools::CallSlot31()
{
    return LoadAndAsk(&IKxTools::CallSlot31);
}

intptr_t KxTools::CallSlot32(void* pArgument)
{
    return LoadAndAsk(&IKxTools::CallSlot32, pArgument);
}

intptr_t KxTools::CallSlot33(void* pArgument, bool bFlag, int nFirst, int nSecond)
{
    return LoadAndAsk(&IKxTools::CallSlot33, pArgument, bFlag, nFirst, nSecond);
}

bool KxTools::CallSlot38(int nValue)
{
    return LoadAndAsk(&IKxTools::CallSlot38, nValue);
}

void* KxTools::Alloc(size_t nSize)
{
    // Blocks from here go back through Free below, so that the same library both allocates and
    // releases them. Null when it cannot be opened.
    return LoadAndAsk(&IKxTools::Alloc, nSize);
}

void KxTools::Free(void* pBlock)
{
    // Without a block there is nothing to load the library for.
    if (pBlock)
        LoadAndAsk(&IKxTools::Free, pBlock);
}

wchar_t* DllStrDup(const wchar_t* pText)
{
    const size_t nLength = pText ? wcslen(pText) : 0;
    // A null text counts as length 0 and still gets a block for the terminator. For "abc" the size
    // is (3 + 1) * 4 = 16 bytes, as wchar_t has four bytes on Linux.
    auto* pCopy = static_cast<wchar_t*>(KxTools::Alloc((nLength + 1) * sizeof(wchar_t)));
    if (!pCopy)
        return nullptr;
    // wmemcpy must not be given a null pointer, even for a length of 0.
    if (nLength)
        wmemcpy(pCopy, pText, nLength);
    pCopy[nLength] = 0;
    return pCopy;
}

void DllFree(void* pBlock)
{
    KxTools::Free(pBlock);
}

KxString TakeDllText(wchar_t* pText)
{
    // The copy comes before the free, as the pointer is dead afterwards. Null passes through both:
    // it gives an empty text, and Free skips it.
    KxString text(pText);
    DllFree(pText);
    return text;
}

KxString Translate(const KxString& text)
{
    // Works on a copy, so the caller's text stays; without a language service that copy comes back
    // untranslated.
    KxString translated = text;
    TranslateString(translated);
    return translated;
}

void TranslateString(KxString& text)
{
    // An empty text ends here without a lookup of the language service.
    IKxLanguage* pLanguage = text.IsEmpty() ? nullptr : KxTools::GetLanguage();
    if (!pLanguage)
        return;
    KxDllString translated(text);
    pLanguage->Translate(&translated);
}

void TranslateStringEx(KxString& text, intptr_t nExtra)
{
    // Unlike TranslateString, this passes an empty text on to the service, along with nExtra.
    IKxLanguage* pLanguage = KxTools::GetLanguage();
    if (!pLanguage)
        return;
    KxDllString translated(text);
    pLanguage->TranslateEx(&translated, nExtra);
}
