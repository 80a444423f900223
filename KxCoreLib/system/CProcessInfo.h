#pragma once

#include "KxCoreLib/system/KxSharedMemory.h"
#include "interfaces/KxProcessRecord.h"

#include <cstdint>

// The facts that all modules of one process share: folders, the program's name, the main thread and window. This is
// the module's only view of them; any thread may ask. The record is shared without a lock: folders are written at
// start-up. Without shared memory the module has such a record for itself.
class CProcessInfo
{
public:
    CProcessInfo();

    // Null when it does not exist and bCreate is false. bInitialise fills the record anew, once, unless this module did
    // so already. It is never destroyed, since threads may ask until the process is gone.
    static CProcessInfo* GetInstance(bool bCreate = true, bool bInitialise = false);
    static void Leave();   // the library goes: its record is no longer to be found

    KxString GetProgramFile() const;
    KxString GetProgramFolder() const;
    KxString GetInstallPath() const;
    KxString GetDataPath() const;
    KxString GetLibraryFolder() const;
    KxString GetApplicationDataPath() const;

    // All of these give the caller's path a trailing '/'.
    void SetInstallPath(KxString& path, bool bAlsoDerived = true, bool bOnlyIfInitialisedHere = false);
    void SetDataPath(KxString& path);
    void SetLibraryFolder(KxString& path);
    void SetApplicationDataPath(KxString& path);
    // Moves the application data to the program's folder when that is on a drive of its own.
    void UpdateApplicationDataPath();
    void SetInstallPathFromProductName(const KxString& product, bool bFirst, bool bSecond);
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
    bool IsProcess(const KxString& name) const;   // false also for a name that was not set in this process
    bool IsMediaPlayerProcess() const;

    bool InitializeRecord();

private:
    void LeaveParent();
    KxProcessRecord* GetRecord() { return reinterpret_cast<KxProcessRecord*>(m_aRecord); }
    const KxProcessRecord* GetRecord() const { return reinterpret_cast<const KxProcessRecord*>(m_aRecord); }
    KxString GetPath(const wchar_t (KxProcessRecord::*pSlot)[4097]) const;
    void SetPath(wchar_t (KxProcessRecord::*pSlot)[4097], KxString& path);

    // The shared memory is laid over these pages: they are there without it, and go with the library.
    static constexpr size_t PAGE = 4096;
    alignas(PAGE) uint8_t m_aRecord[(sizeof(KxProcessRecord) + PAGE - 1) / PAGE * PAGE] = {};
    KxSharedMemory m_memory;
    int m_nProcess;   // that the record belongs to: after a fork it is another one
    bool m_bInitialisedHere = false;
};
