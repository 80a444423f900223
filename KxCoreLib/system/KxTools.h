#pragma once

#include "KxCoreLib/text/KxString.h"
#include "interfaces/IKxTools.h"

class IKxDpiScaler;
class IKxFocusManager;
class IKxSkinElement;
class IKxTimerService;
class IKxWindowRegistry;

// The services of the tools library. Any thread may call these; without the library each answers null, false, 0 or
// leaves its text as it was.
namespace KxTools
{
// The interface, or null; bLoad opens the library when it is not there yet.
IKxTools* GetTools(bool bLoad);

// Opens the library and its product information.
bool LoadToolsLibrary(const KxString& folder = KxString(), bool bShowError = false, bool bExitOnFailure = false,
                      bool bForce = false, intptr_t nContext = 0, int nStartupValue = 0);

// These only ask a library that is already loaded: no lock, no memory.
IKxTextService* GetTextService(bool bCreate = true);
void* GetServiceSlot6(bool bCreate = true);
IKxLanguage* GetLanguage(bool bCreate = true);
IKxSkinService* GetSkin(bool bCreate = true);
// Null also when the skin has no picture for it.
IKxSkinElement* GetSkinPart(const wchar_t* pSection, const wchar_t* pItem);
IKxSkinElement* GetSkinPart(IKxSkinService* pSkin, const wchar_t* pSection, const wchar_t* pItem);
IKxProductInfo* GetProductInfo(bool bCreate = false);
IKxLogManager* GetLogManager(bool bCreate = false);
IKxDialogService* GetDialogService(bool bCreate = true);
IKxIconService* GetIconService(bool bCreate = true);
void* GetServiceSlot13(bool bCreate = true);
IKxFileTypeService* GetFileTypeService(bool bCreate = true);
IKxMainThreadMessageManager* GetMainThreadMessageManager(bool bCreate = true);
IKxTimeZone* GetTimeZone(bool bCreate = true);
void* GetServiceSlot17(bool bCreate = true);
IKxDirectoryService* GetDirectoryService(bool bCreate = true);
IKxDisplayService* GetDisplayService(bool bCreate = true);
IKxFocusManager* GetFocusManager();
IKxDpiScaler* GetDpiScaler();
IKxTimerService* GetTimerService();
IKxWindowRegistry* GetWindowRegistry();
void* GetServiceSlot20(bool bCreate = true);
KxWindowList* GetWindowList();
void AddWindow(unsigned long nWindow);
void SetClipboardTargets(const KxString& targets);
void OnInstallPathChanged();
uint32_t GetColor(int nIndex, const wchar_t* pSection = nullptr);   // 0x00BBGGRR
KxString GetProductString(int nIndex, bool bFlag);
KxString GetProductStringById(int nId);
KxString GetProductStringFor(intptr_t nFirst, intptr_t nSecond, intptr_t nThird);
KxString GetProductSetting(const wchar_t* pPath, const wchar_t* pDefault);

// These open the library when it is not loaded; each call tries again and reports its failure, so none belongs in a
// loop. The caller owns the objects and ends them by deleting them.
IKxRegistryKey* CreateRegistryKey(const wchar_t* pPath, bool bCreate, uint32_t nAccess = 0);
IKxRegistryKey* CreateRegistryKeyFrom(void* pSource, intptr_t nValue);
IKxGzipService* CreateGzipDecoder();
ISpellChecker* CreateSpellChecker();
bool ExchangeSettingsFolder(bool bExport, const KxString& folder);   // which ends with '/'
bool ExchangeSettingsFile(bool bExport, const wchar_t* pFile, const wchar_t* pKeyPath, const wchar_t* const* ppSubKeys,
                          int nSubKeys, bool bFlag);
void* CallSlot24();
void* CallSlot27();
void* CallSlot28();
void* CallSlot29();
void* CallSlot31();
intptr_t CallSlot32(void* pArgument);
intptr_t CallSlot33(void* pArgument, bool bFlag, int nFirst, int nSecond);
bool CallSlot38(int nValue);

// Memory that another library may free, or that another library hands out.
void* Alloc(size_t nSize);
void Free(void* pBlock);
}   // namespace KxTools

// A copy of the text, empty for null, that another library may free. Null without the tools library.
wchar_t* DllStrDup(const wchar_t* pText);
void DllFree(void* pBlock);
// A text that another library handed out, which is freed; empty for null.
KxString TakeDllText(wchar_t* pText);

// What the user reads, in the user's language.
KxString Translate(const KxString& text);
void TranslateString(KxString& text);
void TranslateStringEx(KxString& text, intptr_t nExtra);
