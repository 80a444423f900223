#include "KxCoreLib/system/CProcessInfo.h"

#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/text/KxCopyWideString.h"
#include "KxCoreLib/system/KxGlobalInstance.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/KxProcessRecord.h"

#include <atomic>
#include <cstring>
#include <cwchar>

extern KxGlobalInstance<CProcessInfo> g_processInfo;

CProcessInfo::CProcessInfo() : m_pMemory(new KxSharedMemory, KxOwnedPtr<KxSharedMemory>::OWNED)
{
    KxString strName;
    strName.Format(L"Velmora Process v%d (%d)", KxProcessRecord::VERSION, GetCurrentProcessId());
    m_pMemory->Open(strName, sizeof(KxProcessRecord));
    const KxProcessRecord* pRecord = GetRecord();
    if (pRecord && pRecord->m_nVersion == 0)
        m_bInitialisedHere = InitializeRecord();
}

CProcessInfo* CProcessInfo::GetInstance(bool bCreate, bool bInitialise)
{
    KxCriticalSectionLock lock(&g_processInfo.m_lock);
    CProcessInfo* pInfo = bCreate ? g_processInfo.Get([] { return new CProcessInfo; }) : g_processInfo.Get();
    if (bCreate && bInitialise && !pInfo->m_bInitialisedHere)
        pInfo->m_bInitialisedHere = pInfo->InitializeRecord();
    return pInfo;
}

KxProcessRecord* CProcessInfo::GetRecord() const
{
    return static_cast<KxProcessRecord*>(m_pMemory->GetAddress());
}

bool CProcessInfo::InitializeRecord()
{
    KxProcessRecord* pRecord = GetRecord();
    if (!pRecord)
        return false;
    memset(static_cast<void*>(pRecord), 0, sizeof(KxProcessRecord));
    pRecord->m_nVersion = 1;
    KxString strInstall = KxFileSystem::GetDirectoryProgramDefault();
    SetInstallPath(strInstall, true, false);
    // Whoever fills the record runs on the main thread.
    pRecord->m_nMainThreadId = GetCurrentThreadId();
    pRecord->m_nHostNumber = -1;
    std::atomic_ref(pRecord->m_nLoadCount) = 99;
    return true;
}

KxString CProcessInfo::GetPath(const wchar_t (KxProcessRecord::*pSlot)[4097]) const
{
    KxString strPath;
    // Another module may have written the path, so its end is not taken for granted.
    if (const KxProcessRecord* pRecord = GetRecord())
        strPath.SetChars(pRecord->*pSlot, int(wcsnlen(pRecord->*pSlot, KxProcessRecord::PATH_CHARS)));
    return strPath;
}

void CProcessInfo::SetPath(wchar_t (KxProcessRecord::*pSlot)[4097], KxString& strPath)
{
    KxProcessRecord* pRecord = GetRecord();
    if (!pRecord)
        return;
    strPath.EnsureTrailingChar(L'/');
    CopyWideString(pRecord->*pSlot, strPath, KxProcessRecord::PATH_CHARS - 1);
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

void CProcessInfo::SetInstallPath(KxString& strPath, bool bAlsoDerived, bool bOnlyIfInitialisedHere)
{
    if ((bOnlyIfInitialisedHere && !m_bInitialisedHere) || !GetRecord())
        return;
    SetPath(&KxProcessRecord::m_szInstallPath, strPath);
    if (bAlsoDerived)
    {
        SetDataPath(strPath);
        SetLibraryFolder(strPath);
    }
    KxTools::OnInstallPathChanged();
}

void CProcessInfo::SetDataPath(KxString& strPath)
{
    SetPath(&KxProcessRecord::m_szDataPath, strPath);
}

void CProcessInfo::SetLibraryFolder(KxString& strPath)
{
    SetPath(&KxProcessRecord::m_szLibraryFolder, strPath);
}

void CProcessInfo::SetApplicationDataPath(KxString& strPath)
{
    SetPath(&KxProcessRecord::m_szApplicationDataPath, strPath);
}

void CProcessInfo::UpdateApplicationDataPath()
{
    if (!GetInstallDriveFlag())
        return;
    KxString strFolder = KxFileSystem::GetDirectoryProgram();
    strFolder.AppendPath(L"Application Data");
    SetApplicationDataPath(strFolder);
}

void CProcessInfo::SetInstallPathFromProductName(const KxString& /*strProduct*/, bool /*bFirst*/, bool /*bSecond*/)
{
    ReportNotImplemented(L"CProcessInfo::SetInstallPathFromProductName");
}

void CProcessInfo::SetInstallPathFromProductName(bool bFirst, bool bSecond)
{
    SetInstallPathFromProductName(KxString(), bFirst, bSecond);
}

uint64_t CProcessInfo::GetMainThreadId() const
{
    const KxProcessRecord* pRecord = GetRecord();
    return pRecord ? pRecord->m_nMainThreadId : 0;
}

uint64_t CProcessInfo::GetMainWindow() const
{
    const KxProcessRecord* pRecord = GetRecord();
    return pRecord ? pRecord->m_nMainWindow : 0;
}

void CProcessInfo::SetMainWindow(uint64_t nWindow)
{
    if (KxProcessRecord* pRecord = GetRecord())
        pRecord->m_nMainWindow = nWindow;
}

int64_t CProcessInfo::GetHostNumber() const
{
    const KxProcessRecord* pRecord = GetRecord();
    return pRecord ? pRecord->m_nHostNumber : -1;
}

void CProcessInfo::SetHostNumber(int64_t nNumber)
{
    if (KxProcessRecord* pRecord = GetRecord())
        pRecord->m_nHostNumber = nNumber;
}

bool CProcessInfo::GetInstallDriveFlag() const
{
    const KxProcessRecord* pRecord = GetRecord();
    return pRecord && pRecord->m_bInstallDrive;
}

void CProcessInfo::SetInstallDriveFlag(bool bFlag)
{
    if (KxProcessRecord* pRecord = GetRecord())
        pRecord->m_bInstallDrive = bFlag;
}

bool CProcessInfo::GetReservedFlag() const
{
    const KxProcessRecord* pRecord = GetRecord();
    return pRecord && pRecord->m_bReserved;
}

void CProcessInfo::SetReservedFlag(bool bFlag)
{
    if (KxProcessRecord* pRecord = GetRecord())
        pRecord->m_bReserved = bFlag;
}

void CProcessInfo::SetReservedValue(uint64_t nValue)
{
    if (KxProcessRecord* pRecord = GetRecord())
        pRecord->m_nReserved = nValue;
}

uint32_t CProcessInfo::NextLoadCount()
{
    KxProcessRecord* pRecord = GetRecord();
    return pRecord ? ++std::atomic_ref(pRecord->m_nLoadCount) : 0;
}

void CProcessInfo::SetProgramName(const wchar_t* pName)
{
    KxProcessRecord* pRecord = GetRecord();
    if (!pRecord)
        return;
    CopyWideString(pRecord->m_szProgramName, pName, KxProcessRecord::NAME_CHARS);
    pRecord->m_nProgramNameCheck = KxProcessRecord::GetNameCheck(pRecord->m_szProgramName, GetCurrentProcessId());
}

bool CProcessInfo::IsProcess(const KxString& strName) const
{
    const KxProcessRecord* pRecord = GetRecord();
    return pRecord && wcsncmp(pRecord->m_szProgramName, strName, KxProcessRecord::NAME_CHARS) == 0 &&
           pRecord->m_nProgramNameCheck == KxProcessRecord::GetNameCheck(strName, GetCurrentProcessId());
}

bool CProcessInfo::IsMediaPlayerProcess() const
{
    const KxProcessRecord* pRecord = GetRecord();
    return pRecord && TextEqualsNoCase(pRecord->m_szProgramName, L"Velmora Media Player");
}
