#pragma once

#include <cstddef>
#include <cstdint>

class IKxDialogService;
class IKxDirectoryService;
class IKxDisplayService;
class IKxFileTypeService;
class IKxGzipService;
class IKxIconService;
class IKxLanguage;
class IKxLogManager;
class IKxMainThreadMessageManager;
class IKxProductInfo;
class IKxRegistryKey;
class IKxSkinService;
class IKxTextService;
class IKxTimeZone;
class ISpellChecker;
class KxString;
class KxWindowList;

// The services of the tools library, as "GetKxToolsDLL" hands them out for VERSION. The library owns the services, and
// any thread may ask for them; they answer null when there is none. Returned texts are freed with Free.
class IKxTools
{
public:
    static constexpr int VERSION = 200048;

    virtual void Initialize(bool bFlag, void* hInstance) = 0;
    virtual void Uninitialize(bool bFlag, void* hInstance) = 0;
    virtual void Reserved2() {}
    virtual void OnUnloadAll(void* hInstance) = 0;   // every sibling library is about to be closed
    virtual void OnStarted(int nValue) = 0;          // the product information is loaded

    virtual IKxTextService* GetTextService(bool bCreate) = 0;
    virtual void* GetServiceSlot6(bool bCreate) = 0;
    virtual IKxLanguage* GetLanguage(bool bCreate) = 0;
    virtual IKxSkinService* GetSkin(bool bCreate) = 0;
    virtual IKxProductInfo* GetProductInfo(bool bCreate) = 0;
    virtual IKxLogManager* GetLogManager(bool bCreate) = 0;
    virtual IKxDialogService* GetDialogService(bool bCreate) = 0;
    virtual IKxIconService* GetIconService(bool bCreate) = 0;
    virtual void* GetServiceSlot13(bool bCreate) = 0;
    virtual IKxFileTypeService* GetFileTypeService(bool bCreate) = 0;
    virtual IKxMainThreadMessageManager* GetMainThreadMessageManager(bool bCreate) = 0;
    virtual IKxTimeZone* GetTimeZone(bool bCreate) = 0;
    virtual void* GetServiceSlot17(bool bCreate) = 0;
    virtual IKxDirectoryService* GetDirectoryService(bool bCreate) = 0;
    virtual IKxDisplayService* GetDisplayService(bool bCreate) = 0;
    virtual void* GetServiceSlot20(bool bCreate) = 0;

    virtual void Reserved21() {}
    virtual void Reserved22() {}
    virtual void Reserved23() {}
    virtual void* CallSlot24() = 0;

    // A key of the settings store, owned by the caller. The path joins names by one backslash; an empty one is the
    // root.
    virtual IKxRegistryKey* CreateRegistryKey(const wchar_t* pPath, bool bCreate, uint32_t nAccess) = 0;
    virtual IKxRegistryKey* CreateRegistryKeyFrom(void* pSource, intptr_t nValue) = 0;

    virtual void* CallSlot27() = 0;
    virtual void* CallSlot28() = 0;
    virtual void* CallSlot29() = 0;
    virtual IKxGzipService* CreateGzipDecoder() = 0;   // owned by the caller
    virtual void* CallSlot31() = 0;
    virtual intptr_t CallSlot32(void* pArgument) = 0;
    virtual intptr_t CallSlot33(void* pArgument, bool bFlag, int nFirst, int nSecond) = 0;
    virtual ISpellChecker* CreateSpellChecker() = 0;   // owned by the caller
    virtual void OnInstallPathChanged() = 0;

    virtual bool ExchangeSettingsFolder(bool bExport, const wchar_t* pFolder) = 0;
    // Writes a key and what lies below it to an .ini file, or reads it back. Given names limit what is written
    // to those subkeys, an empty one to the key's own values. A file that was there stays until the new one is whole.
    virtual bool ExchangeSettingsFile(bool bExport, const wchar_t* pFile, const wchar_t* pKeyPath,
                                      const wchar_t* const* ppSubKeys, int nSubKeys, bool bFlag) = 0;
    virtual bool CallSlot38(int nValue) = 0;

    // The allocator of all memory that one library hands to another to free.
    virtual void* Alloc(size_t nSize) = 0;
    virtual void Free(void* pBlock) = 0;

    virtual void Reserved41() {}
    virtual KxWindowList* GetWindowList() = 0;
    virtual void AddWindow(unsigned long nWindow) = 0;
    virtual void Reserved44() {}
    virtual void SetClipboardTargets(const KxString& targets) = 0;   // one to a line, "TARGETS" first

protected:
    ~IKxTools() = default;
};
