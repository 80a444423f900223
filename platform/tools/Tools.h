/*
 * Gathers the services in one object and hands them out by pointer. Get leads to the single
 * instance. The service getters give out what that instance owns, which callers must not delete,
 * while CreateRegistryKey, CreateGzipDecoder and CreateSpellChecker make a new object per call.
 * Unloading and clipboard calls are passed on to the display service. Memory and the window list
 * are handled by the object itself.
 */
#pragma once

#include "interfaces/IKxTools.h"
#include "interfaces/KxWindowList.h"
#include "platform/tools/DialogService.h"
#include "platform/tools/DirectoryService.h"
#include "platform/tools/FileTypes.h"
#include "platform/tools/Language.h"
#include "platform/tools/LogManager.h"
#include "platform/tools/MainThreadMessages.h"
#include "platform/tools/ProductInfo.h"
#include "platform/tools/TextService.h"
#include "platform/tools/TimeZone.h"
#include "platform/tools/dialogs/Box.h"
#include "platform/tools/display/DisplayService.h"
#include "platform/tools/skin/IconService.h"
#include "platform/tools/skin/SkinService.h"

// The one object behind the library's interface. It is never destroyed, because other threads may still hold it when
// the library is given up; Reset puts it back to where it began.
class Tools final : public IKxTools
{
public:
    // Creates the object on the first call and returns it already reset.
    static Tools& Get();

    // Closes files and forgets what was read from them: the next use finds them where the environment says.
    void Reset();

    void Initialize(bool, void*) override {}
    // Neither this nor OnUnloadAll calls Reset, so the settings store stays open and the other
    // services keep what they have read.
    void Uninitialize(bool, void*) override { m_displayService.AllowWindows(); }
    void OnUnloadAll(void*) override { m_displayService.EndWindows(); }
    void OnStarted(int) override {}

    IKxTextService* GetTextService(bool) override { return &m_textService; }
    // Null says that there is no such service; the same holds for slots 13, 17 and 20.
    void* GetServiceSlot6(bool) override { return nullptr; }
    IKxLanguage* GetLanguage(bool) override { return &m_language; }
    IKxSkinService* GetSkin(bool) override { return &m_skin; }
    IKxProductInfo* GetProductInfo(bool) override { return &m_productInfo; }
    IKxLogManager* GetLogManager(bool) override { return &m_logManager; }
    IKxDialogService* GetDialogService(bool) override { return &m_dialogService; }
    IKxIconService* GetIconService(bool) override { return &m_icons; }
    void* GetServiceSlot13(bool) override { return nullptr; }
    IKxFileTypeService* GetFileTypeService(bool) override { return &m_fileTypes; }
    IKxMainThreadMessageManager* GetMainThreadMessageManager(bool) override { return &m_mainThreadMessages; }
    IKxTimeZone* GetTimeZone(bool) override { return &m_timeZone; }
    void* GetServiceSlot17(bool) override { return nullptr; }
    IKxDirectoryService* GetDirectoryService(bool) override { return &m_directoryService; }
    // Not the member's address as with the other services: Open decides what the caller gets.
    IKxDisplayService* GetDisplayService(bool) override { return m_displayService.Open(); }
    void* GetServiceSlot20(bool) override { return nullptr; }

    void* CallSlot24() override { return nullptr; }
    // Null when bCreate is set and the key cannot be created. nAccess has no effect.
    IKxRegistryKey* CreateRegistryKey(const wchar_t* pPath, bool bCreate, uint32_t nAccess) override;
    IKxRegistryKey* CreateRegistryKeyFrom(void*, intptr_t) override { return nullptr; }
    void* CallSlot27() override { return nullptr; }
    void* CallSlot28() override { return nullptr; }
    void* CallSlot29() override { return nullptr; }
    IKxGzipService* CreateGzipDecoder() override;
    void* CallSlot31() override { return nullptr; }
    intptr_t CallSlot32(void*) override { return 0; }
    intptr_t CallSlot33(void*, bool, int, int) override { return 0; }
    ISpellChecker* CreateSpellChecker() override;
    void OnInstallPathChanged() override {}

    bool ExchangeSettingsFolder(bool bExport, const wchar_t* pFolder) override;
    bool ExchangeSettingsFile(bool bExport, const wchar_t* pFile, const wchar_t* pKeyPath,
                              const wchar_t* const* ppSubKeys, int nSubKeys, bool bFlag) override;
    bool CallSlot38(int) override { return false; }

    void* Alloc(size_t nSize) override;
    void Free(void* pBlock) override;

    // The caller sees the live list. AddWindow may move its block and Reset empties it, so a
    // pointer into the block is good only until then.
    KxWindowList* GetWindowList() override { return &m_windows; }
    void AddWindow(unsigned long nWindow) override;
    // The targets are ignored; the call is only a signal to the display service.
    void SetClipboardTargets(const KxString&) override { m_displayService.OnCopying(); }

private:
    // Private, so that Get stays the only way to an instance.
    Tools() = default;

    TextService m_textService;
    Language m_language;
    ProductInfo m_productInfo;
    LogManager m_logManager;
    DialogService m_dialogService;
    FileTypes m_fileTypes;
    MainThreadMessages m_mainThreadMessages;
    // Takes m_mainThreadMessages in its constructor and so stands after it: members are built in
    // the order of their declaration.
    DisplayService m_displayService{m_mainThreadMessages, Box::Deliver};
    TimeZone m_timeZone;
    DirectoryService m_directoryService;
    SkinService m_skin;
    IconService m_icons;
    KxWindowList m_windows;
};
