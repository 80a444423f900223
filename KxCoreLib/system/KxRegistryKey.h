#pragma once

#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxString.h"
#include "interfaces/IKxRegistryKey.h"

class KxBuffer;
class KxStringArray;

// An open key of the settings store, which the tools library keeps. Paths join names by one backslash; the empty one is
// the root. Made for one piece of work on one thread. When it is not open, readers answer their default and writers
// false, so callers read their defaults where there is no store.
class KxRegistryKey
{
public:
    explicit KxRegistryKey(const wchar_t* pPath, bool bCreate = false, uint32_t nAccess = 0);
    KxRegistryKey(void* pSource, intptr_t nValue);

    void Close() { m_pKey.Reset(); }
    bool IsOpen() const { return m_pKey.Get() != nullptr; }

    KxString GetString(const wchar_t* pName, const KxString& fallback = KxString(), int nZone = 0,
                       const KxString& extra = KxString(), int nExtra = 0) const;
    int GetInt(const wchar_t* pName, int nDefault, int nZone = 0, int nExtra = 0) const;
    bool GetBinary(const wchar_t* pName, KxBuffer& buffer, int nZone = 0, int nExtra = 0) const;
    // *pSize holds the room at pDestination and becomes the size of the value. False, with nothing changed, when there
    // is no value or no room for it.
    bool GetBinaryData(const wchar_t* pName, void* pDestination, int* pSize, int nZone = 0, int nExtra = 0) const;
    bool GetGUID(const wchar_t* pName, GUID& guid, int nZone = 0) const;

    bool SetString(const wchar_t* pName, const wchar_t* pValue, int nZone = 0, const wchar_t* pExtra = L"",
                   int nExtra = 0);
    bool SetInt(const wchar_t* pName, int nValue, int nZone = 0, int nExtra = 0);
    bool SetBinary(const wchar_t* pName, const void* pData, int nSize, int nZone = 0, int nExtra = 0);
    void SetGUID(const wchar_t* pName, const GUID* pGuid, int nZone = 0);   // null: a new random one

    // Names are appended, after the list was emptied when bClear is set.
    bool GetSubKeyNames(KxStringArray& names, bool bClear = true) const;
    bool GetValueNames(KxStringArray& names, bool bClear = true) const;
    bool DeleteValue(const wchar_t* pName);
    bool DeleteAllValues();
    bool DeleteSubKey(const KxString& name, bool bFlag = false);   // with everything below it
    bool CopyValuesTo(const KxRegistryKey& target, bool bFirst = true, bool bSecond = true) const;
    // Moves a key with everything below it. What could not be copied stays where it was, and the answer is false.
    static bool MoveTree(const KxString& source, const KxString& target);

    KxString GetZoneValueName(const wchar_t* pName, int nZone) const;
    int CallSlot13();
    KxString CallSlot14();
    bool Exists() const;
    int CallSlot17(void* pArgument);
    bool CallSlot18(const KxString& text);
    bool CallSlot19(const KxString& text);
    bool CallSlot20(void* pArgument, const KxString& text, bool bFirst, bool bSecond);

    // True once so many days after the last time, which is kept under that name; bFirstTime when there was none.
    bool IsPeriodicTaskDue(const wchar_t* pName, bool bFirstTime, double fDays);

private:
    bool GetNames(KxLibraryText (IKxRegistryKey::*pList)(const wchar_t*), KxStringArray& names, bool bClear) const;

    KxOwnedPtr<IKxRegistryKey> m_pKey;   // null: not open
};
