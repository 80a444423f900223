#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

// Process-wide facts shared by every module that is loaded into one process. The record lies in a POSIX shared-memory
// segment. Texts are terminated; integers are in the machine's own order.
struct KxProcessRecord
{
    static constexpr int VERSION = 32;   // the number in the segment's name
    static constexpr int PATH_CHARS = 4097;
    static constexpr int NAME_CHARS = 256;

    uint8_t m_nVersion;   // 0 in a fresh segment, 1 once filled
    wchar_t m_szProgramFile[PATH_CHARS];
    wchar_t m_szInstallPath[PATH_CHARS];
    wchar_t m_szDataPath[PATH_CHARS];
    wchar_t m_szLibraryFolder[PATH_CHARS];
    wchar_t m_szApplicationDataPath[PATH_CHARS];
    bool m_bReserved;
    uint64_t m_nMainThreadId;   // pthread_self() of the thread that filled the record
    uint64_t m_nReserved;
    bool m_bInstallDrive;
    wchar_t m_szProgramName[NAME_CHARS];
    uint64_t m_nProgramNameCheck;
    uint64_t m_nMainWindow;   // an X window id, 0 = none
    int64_t m_nHostNumber;
    uint32_t m_nLoadCount;   // changed only atomically

    static std::string GetSegmentName(int nProcess)
    {
        return "/Velmora Process v" + std::to_string(VERSION) + " (" + std::to_string(nProcess) + ")";
    }

    // What m_nProgramNameCheck must hold for the name to be believed in that process.
    static uint64_t GetNameCheck(const wchar_t* pName, int64_t nProcess)
    {
        uint64_t nHash = 0xcbf29ce484222325;
        const auto fold = [&nHash](uint64_t nValue) { nHash = (nHash ^ nValue) * 0x100000001b3; };
        const auto foldBytes = [&fold](uint64_t nValue)
        {
            for (int nShift = 0; nShift < 64; nShift += 8)
                fold((nValue >> nShift) & 0xFF);
        };
        for (const char* pSeed = "Velmora process name"; *pSeed; pSeed++)
            fold(uint8_t(*pSeed));
        for (; *pName; pName++)
            fold(uint32_t(*pName));
        foldBytes(uint64_t(nProcess));
        foldBytes(uint64_t(nProcess) * 2654435761 + 97);
        foldBytes(uint64_t(nProcess) * 40503 + 4711);
        foldBytes(nHash);
        return nHash;
    }
};
static_assert(offsetof(KxProcessRecord, m_szProgramFile) == 4);
static_assert(offsetof(KxProcessRecord, m_szInstallPath) == 16392);
static_assert(offsetof(KxProcessRecord, m_szDataPath) == 32780);
static_assert(offsetof(KxProcessRecord, m_szLibraryFolder) == 49168);
static_assert(offsetof(KxProcessRecord, m_szApplicationDataPath) == 65556);
static_assert(offsetof(KxProcessRecord, m_bReserved) == 81944);
static_assert(offsetof(KxProcessRecord, m_nMainThreadId) == 81952);
static_assert(offsetof(KxProcessRecord, m_nReserved) == 81960);
static_assert(offsetof(KxProcessRecord, m_bInstallDrive) == 81968);
static_assert(offsetof(KxProcessRecord, m_szProgramName) == 81972);
static_assert(offsetof(KxProcessRecord, m_nProgramNameCheck) == 83000);
static_assert(offsetof(KxProcessRecord, m_nMainWindow) == 83008);
static_assert(offsetof(KxProcessRecord, m_nHostNumber) == 83016);
static_assert(offsetof(KxProcessRecord, m_nLoadCount) == 83024);
static_assert(sizeof(KxProcessRecord) == 83032);
