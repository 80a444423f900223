/*
 * Keeps one record of process-wide facts in memory found by process id, so that the modules that
 * open it see the same folders, program name, main thread and window. GetInstance makes the
 * module's instance under a lock; the constructor opens the memory and fills the record if nobody
 * has yet. Getters and setters then work straight on the record, without that lock. After a fork,
 * the next GetInstance moves the child from its parent's memory to a copy, so a child must call it
 * before it writes anything.
 */
#include "KxCoreLib/system/CProcessInfo.h"

#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/system/KxCriticalSection.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxCopyWideString.h"

#include <atomic>
#include <cstring>
#include <cwchar>
#include <memory>
#include <new>

static CProcessInfo* s_pInstance = nullptr;   // GetLock()

// Stands in the library's own memory, as the instance does: nothing is left when the library goes.
static KxCriticalSection& GetLock()
{
    alignas(KxCriticalSection) static char aLock[sizeof(KxCriticalSection)];
    static KxCriticalSection& lock = *new (aLock) KxCriticalSection;
    return lock;
}

CProcessInfo::CProcessInfo() : m_nProcess(GetCurrentProcessId())
{
    KxString name;
    name.SetUTF8(KxProcessRecord::GetSegmentName(m_nProcess).c_str());
    m_memory.Open(name, sizeof(m_aRecord), m_aRecord);
    // Zero means that nobody has filled the record yet. The module's own pages start as zeros too,
    // so the same test serves without shared memory.
    if (GetRecord()->m_nVersion == 0)
        m_bInitialisedHere = InitializeRecord();
}

// A forked process goes on with a copy for itself. A segment of its own would stay behind when it ends by _exit.
void CProcessInfo::LeaveParent()
{
    // Closing takes the shared contents away, so the record waits on the heap and is then put into
    // the module's own pages.
    const auto pCopy = std::make_unique<KxProcessRecord>(*GetRecord());
    m_memory.Close();
    *GetRecord() = *pCopy;
    // Fork carries over just the calling thread, under a new id, so the parent's entry would name
    // no thread of this process.
    GetRecord()->m_nMainThreadId = GetCurrentThreadId();
    m_nProcess = GetCurrentProcessId();
}

CProcessInfo* CProcessInfo::GetInstance(bool bCreate, bool bInitialise)
{
    alignas(CProcessInfo) static char aInstance[sizeof(CProcessInfo)];
    KxCriticalSectionLock lock(&GetLock());
    if (!s_pInstance && bCreate)
        s_pInstance = new (aInstance) CProcessInfo;
    // Must come before the filling below: that clears the record, which in a forked child would
    // still be the parent's.
    if (s_pInstance && s_pInstance->m_nProcess != GetCurrentProcessId())
        s_pInstance->LeaveParent();
    // A module that joined a record filled by another has the flag false and fills it anew.
    // Testing bCreate first also keeps a null instance out of here.
    if (bCreate && bInitialise && !s_pInstance->m_bInitialisedHere)
        s_pInstance->m_bInitialisedHere = s_pInstance->InitializeRecord();
    return s_pInstance;
}

void CProcessInfo::Leave()
{
    KxCriticalSectionLock lock(&GetLock());
    if (s_pInstance)
        s_pInstance->m_memory.RemoveName();
}

bool CProcessInfo::InitializeRecord()
{
    KxProcessRecord* pRecord = GetRecord();
    // What is not set below, such as the application data path and the program's name, ends up
    // empty.
    memset(static_cast<void*>(pRecord), 0, sizeof(KxProcessRecord));
    pRecord->m_nVersion = 1;
    KxString install = KxFileSystem::GetDirectoryProgramDefault();
    // Fills the data path and library folder as well. m_bInitialisedHere may still be false at
    // this point, so the call relies on bOnlyIfInitialisedHere being false by default.
    SetInstallPath(install);
    // Whoever fills the record runs on the main thread.
    pRecord->m_nMainThreadId = GetCurrentThreadId();
    pRecord->m_nHostNumber = -1;
    // NextLoadCount adds before it answers, so the first number given out is 100.
    std::atomic_ref(pRecord->m_nLoadCount) = 99;
    return true;
}

KxString CProcessInfo::GetPath(const wchar_t (KxProcessRecord::*pSlot)[4097]) const
{
    KxString path;
    // Another module may have written the path, so its end is not taken for granted.
    path.SetChars(GetRecord()->*pSlot, int(wcsnlen(GetRecord()->*pSlot, KxProcessRecord::PATH_CHARS)));
    return path;
}

// Ends the caller's own string with a slash before copying it: "/opt/x" is stored, and handed
// back, as "/opt/x/".
void CProcessInfo::SetPath(wchar_t (KxProcessRecord::*pSlot)[4097], KxString& path)
{
    path.EnsureTrailingChar(L'/');
    CopyWideString(GetRecord()->*pSlot, path, KxProcessRecord::PATH_CHARS - 1);
}

KxString CProcessInfo::GetProgramFile() const
{
    return GetPath(&KxProcessRecord::m_szProgramFile);
}

KxString CProcessInfo::GetProgramFolder() const
{
    return KxFilename::GetPathOf(GetProgramFile());
}

KxString CProcessInfo::GetInstallPath() const
{
    return GetPath(&KxProcessRecord::m_szInstallPath);
}

KxString CProcessInfo::GetDataPath() const
{
    return GetPath(&KxProcessRecord::m_szDataPath);
}

KxString CProcessInfo::GetLibraryFolder() const
{
    return GetPath(&KxProcessRecord::m_szLibraryFolder);
}

KxString CProcessInfo::GetApplicationDataPath() const
{
    return GetPath(&KxProcessRecord::m_szApplicationDataPath);
}

void CProcessInfo::SetInstallPath(KxString& path, bool bAlsoDerived, bool bOnlyIfInitialisedHere)
{
    if (bOnlyIfInitialisedHere && !m_bInitialisedHere)
        return;
    SetPath(&KxProcessRecord::m_szInstallPath, path);
    if (bAlsoDerived)
    {
        SetDataPath(path);
        SetLibraryFolder(path);
    }
    // Told last, when the record already holds the new folders.
    KxTools::OnInstallPathChanged();
}

void CProcessInfo::SetDataPath(KxString& path)
{
    SetPath(&KxProcessRecord::m_szDataPath, path);
}

void CProcessInfo::SetLibraryFolder(KxString& path)
{
    SetPath(&KxProcessRecord::m_szLibraryFolder, path);
}

void CProcessInfo::SetApplicationDataPath(KxString& path)
{
    SetPath(&KxProcessRecord::m_szApplicationDataPath, path);
}

void CProcessInfo::UpdateApplicationDataPath()
{
    if (!GetInstallDriveFlag())
        return;
    KxString folder = KxFileSystem::GetDirectoryProgram();
    folder.AppendPath(L"Application Data");
    SetApplicationDataPath(folder);
}

void CProcessInfo::SetInstallPathFromProductName(const KxString& /*product*/, bool /*bFirst*/, bool /*bSecond*/)
{
    ReportNotImplemented(L"CProcessInfo::SetInstallPathFromProductName");
}

void CProcessInfo::SetInstallPathFromProductName(bool bFirst, bool bSecond)
{
    SetInstallPathFromProductName(KxString(), bFirst, bSecond);
}

uint64_t CProcessInfo::GetMainThreadId() const
{
    return GetRecord()->m_nMainThreadId;
}

uint64_t CProcessInfo::GetMainWindow() const
{
    return GetRecord()->m_nMainWindow;
}

void CProcessInfo::SetMainWindow(uint64_t nWindow)
{
    GetRecord()->m_nMainWindow = nWindow;
}

int64_t CProcessInfo::GetHostNumber() const
{
    return GetRecord()->m_nHostNumber;
}

void CProcessInfo::SetHostNumber(int64_t nNumber)
{
    GetRecord()->m_nHostNumber = nNumber;
}

bool CProcessInfo::GetInstallDriveFlag() const
{
    return GetRecord()->m_bInstallDrive;
}

void CProcessInfo::SetInstallDriveFlag(bool bFlag)
{
    GetRecord()->m_bInstallDrive = bFlag;
}

bool CProcessInfo::GetReservedFlag() const
{
    return GetRecord()->m_bReserved;
}

void CProcessInfo::SetReservedFlag(bool bFlag)
{
    GetRecord()->m_bReserved = bFlag;
}

void CProcessInfo::SetReservedValue(uint64_t nValue)
{
    GetRecord()->m_nReserved = nValue;
}

uint32_t CProcessInfo::NextLoadCount()
{
    // Modules and threads may count at the same time; the atomic step gives each caller a number
    // of its own.
    return ++std::atomic_ref(GetRecord()->m_nLoadCount);
}

void CProcessInfo::SetProgramName(const wchar_t* pName)
{
    KxProcessRecord* pRecord = GetRecord();
    CopyWideString(pRecord->m_szProgramName, pName, KxProcessRecord::NAME_CHARS);
    // Made with the process id, so a record carried over by a fork no longer answers to the name
    // in IsProcess until it is set again.
    pRecord->m_nProgramNameCheck = KxProcessRecord::GetNameCheck(pRecord->m_szProgramName, GetCurrentProcessId());
}

bool CProcessInfo::IsProcess(const KxString& name) const
{
    const KxProcessRecord* pRecord = GetRecord();
    return wcsncmp(pRecord->m_szProgramName, name, KxProcessRecord::NAME_CHARS) == 0 &&
           pRecord->m_nProgramNameCheck == KxProcessRecord::GetNameCheck(name, GetCurrentProcessId());
}

bool CProcessInfo::IsMediaPlayerProcess() const
{
    // Ignores case and does not look at the check, so unlike IsProcess it still holds after a
    // fork.
    return TextEqualsNoCase(GetRecord()->m_szProgramName, L"Velmora Media Player");
}
