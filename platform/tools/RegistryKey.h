#pragma once

#include "interfaces/IKxRegistryKey.h"

#include <string>

// A key of the settings store by its path. It holds nothing open: each call reads or writes the store at once.
class RegistryKey final : public IKxRegistryKey
{
public:
    explicit RegistryKey(const wchar_t* pPath);

    KxLibraryText GetString(const wchar_t* pName, const wchar_t* pDefault, int nZone, const wchar_t* pExtra,
                            int nExtra) override;
    int GetInt(const wchar_t* pName, int nDefault, int nZone, int nExtra) override;
    bool GetBinary(const wchar_t* pName, IKxDllBuffer* pBuffer, int nZone, int nExtra) override;
    bool SetString(const wchar_t* pName, const wchar_t* pValue, int nZone, const wchar_t* pExtra, int nExtra) override;
    bool SetInt(const wchar_t* pName, int nValue, int nZone, int nExtra) override;
    bool SetBinary(const wchar_t* pName, const void* pData, int nSize, int nZone, int nExtra) override;
    KxLibraryText GetSubKeyNames(const wchar_t* pSeparator) override;
    KxLibraryText GetValueNames(const wchar_t* pSeparator) override;
    bool DeleteValue(const wchar_t* pName) override;
    bool DeleteAllValues() override;
    bool DeleteSubKey(const wchar_t* pName, bool bFlag) override;
    int CallSlot13() override { return 0; }
    KxLibraryText CallSlot14() override { return {nullptr}; }
    bool Exists() override;
    KxLibraryText GetZoneValueName(const wchar_t* pName, int nZone) override;
    int CallSlot17(void*) override { return -1; }
    bool CallSlot18(const wchar_t*) override { return false; }
    bool CallSlot19(const wchar_t*) override { return false; }
    bool CallSlot20(void*, const wchar_t*, bool, bool) override { return false; }
    bool CopyValuesTo(IKxRegistryKey* pTarget, bool bFirst, bool bSecond) override;

private:
    const std::string m_path;
    bool m_bAllListed = true;   // else its subkeys were not all known to who copies the key and then deletes it
};

// Names joined by single backslashes, without one at either end.
std::string CleanKeyPath(const wchar_t* pPath);
