#pragma once

#include "KxCoreLib/system/KxSharedMemory.h"
#include "KxCoreLib/text/KxOwnedPtr.h"

#include <cstdint>

struct KxProcessRecord;

// The facts that all modules of one process share: folders, the program's name, the main thread and window. This is
// the module's only view of them; any thread may ask. The record is shared without a lock: folders are written at
// start-up. Without shared memory readers answer with empty texts, 0, false or -1 and writers do nothing.
class CProcessInfo
{
public:
    CProcessInfo();

    // Null when it does not exist and bCreate is false. bInitialise fills the record anew, once, unless this module did
    // so already.
    static CProcessInfo* GetInstance(bool bCreate, bool bInitialise);

    KxString GetProgramFile() const;
    KxString GetProgramFolder() const;
    KxString GetInstallPath() const;
    KxString GetDataPath() const;
    KxString GetLibraryFolder() const;
    KxString GetApplicationDataPath() const;

    // All of these give the caller's path a trailing '/'.
    void SetInstallPath(KxString& strPath, bool bAlsoDerived, bool bOnlyIfInitialisedHere);
    void SetDataPath(KxString& strPath);
    void SetLibraryFolder(KxString& strPath);
    void SetApplicationDataPath(KxString& strPath);
    // Moves the application data to the program's folder when that is on a drive of its own.
    void UpdateApplicationDataPath();
    void SetInstallPathFromProductName(const KxString& strProduct, bool bFirst, bool bSecond);
    void SetInstallPathFromProductName(bool bFirst, bool bSecond);

    uint64_t GetMainThreadId() const;
    uint64_t GetMainWindow() const;
    void SetMainWindow(uint64_t nWindow);
    int64_t GetHostNumber() const;
    void SetHostNumber(int64_t nNumber);
    bool GetInstallDriveFlag() const;
    void SetInstallDriveFlag(bool bFlag);
    bool GetReservedFlag() const;
    void SetReservedFlag(bool bFlag);
    void SetReservedValue(uint64_t nValue);
    uint32_t NextLoadCount();

    void SetProgramName(const wchar_t* pName);
    bool IsProcess(const KxString& strName) const;   // false also for a name that was not set in this process
    bool IsMediaPlayerProcess() const;

    bool InitializeRecord();

private:
    KxProcessRecord* GetRecord() const;
    KxString GetPath(const wchar_t (KxProcessRecord::*pSlot)[4097]) const;
    void SetPath(wchar_t (KxProcessRecord::*pSlot)[4097], KxString& strPath);

    KxOwnedPtr<KxSharedMemory> m_pMemory;
    bool m_bInitialisedHere = false;
};
