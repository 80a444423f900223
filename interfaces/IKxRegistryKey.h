#pragma once

#include "interfaces/KxLibraryText.h"

class IKxDllBuffer;

// An open key of the settings store. The caller owns it and deletes it; one thread uses it at a time. A key that does
// not exist yet comes into being with the first value written through it. nZone is 0 outside the zone settings.
class IKxRegistryKey
{
public:
    virtual ~IKxRegistryKey() = default;
    virtual KxLibraryText GetString(const wchar_t* pName, const wchar_t* pDefault, int nZone, const wchar_t* pExtra,
                                    int nExtra) = 0;
    virtual int GetInt(const wchar_t* pName, int nDefault, int nZone, int nExtra) = 0;
    virtual bool GetBinary(const wchar_t* pName, IKxDllBuffer* pBuffer, int nZone, int nExtra) = 0;
    virtual bool SetString(const wchar_t* pName, const wchar_t* pValue, int nZone, const wchar_t* pExtra,
                           int nExtra) = 0;
    virtual bool SetInt(const wchar_t* pName, int nValue, int nZone, int nExtra) = 0;
    virtual bool SetBinary(const wchar_t* pName, const void* pData, int nSize, int nZone, int nExtra) = 0;
    virtual KxLibraryText GetSubKeyNames(const wchar_t* pSeparator) = 0;
    virtual KxLibraryText GetValueNames(const wchar_t* pSeparator) = 0;
    virtual bool DeleteValue(const wchar_t* pName) = 0;
    virtual bool DeleteAllValues() = 0;
    virtual bool DeleteSubKey(const wchar_t* pName, bool bFlag) = 0;   // with everything below it
    virtual int CallSlot13() = 0;
    virtual KxLibraryText CallSlot14() = 0;
    virtual bool Exists() = 0;
    // The name under which that zone's value is stored.
    virtual KxLibraryText GetZoneValueName(const wchar_t* pName, int nZone) = 0;
    virtual int CallSlot17(void* pArgument) = 0;
    virtual bool CallSlot18(const wchar_t* pText) = 0;
    virtual bool CallSlot19(const wchar_t* pText) = 0;
    virtual bool CallSlot20(void* pArgument, const wchar_t* pText, bool bFirst, bool bSecond) = 0;
    virtual bool CopyValuesTo(IKxRegistryKey* pTarget, bool bFirst, bool bSecond) = 0;   // a null target: false
};
