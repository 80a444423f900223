#pragma once

#include "KxCoreLib/system/KxLoadLibrary.h"
#include "KxCoreLib/text/KxString.h"

#include <cstdint>
#include <memory>

// The version resource of a program file, read through three functions of the Windows version interface. Where these
// are missing, as on every platform of ours, no file opens, and only the static functions for version numbers are of
// use. A number holds four fields of 16 bits, the first one highest, so that numbers compare as versions do.
//
// Results are 0 or FAILED. One thread at a time.
class CVersionInfo
{
public:
    static constexpr uint32_t FAILED = 0x80004005;

    CVersionInfo() { Init(); }
    explicit CVersionInfo(const KxString& fileName);
    virtual ~CVersionInfo() = default;
    CVersionInfo(const CVersionInfo&) = delete;
    CVersionInfo& operator=(const CVersionInfo&) = delete;

    uint32_t Open(const KxString& fileName);
    void Close();
    bool IsAvailable() const { return m_pGetSize && m_pRead && m_pQuery; }

    uint32_t GetFileVersion(KxString& version, bool bFourParts) const;
    uint32_t GetFileVersionNumber(uint64_t& nVersion) const;
    uint32_t GetProductVersionNumber(uint64_t& nVersion) const;
    uint32_t GetFileDescription(KxString& text) const { return GetStringValue(L"FileDescription", text); }
    uint32_t GetLegalCopyright(KxString& text) const { return GetStringValue(L"LegalCopyright", text); }
    uint32_t GetProductVersion(KxString& text) const { return GetStringValue(L"ProductVersion", text); }
    uint32_t GetProductName(KxString& text) const { return GetStringValue(L"ProductName", text); }
    uint32_t GetCompanyName(KxString& text) const { return GetStringValue(L"CompanyName", text); }

    static KxString FormatVersion(const uint16_t (&aFields)[4]);   // the lowest field first; left out when 0
    static uint64_t MakeVersionNumber(uint16_t n1, uint16_t n2, uint16_t n3, uint16_t n4);
    static uint64_t ParseVersionNumber(KxString& text);   // commas become points when there is no point
    static int CompareVersions(const KxString& version1, const KxString& version2);

private:
    void Init();
    uint32_t GetStringValue(const wchar_t* pName, KxString& text) const;
    bool QueryStringValue(KxString& text, const wchar_t* pName) const;

    KxString m_fileName;
    std::unique_ptr<uint8_t[]> m_pData;   // the whole resource
    uint32_t m_nHandle = 0;
    KxLoadLibrary m_library;
    uint32_t (*m_pGetSize)(const wchar_t* pFileName, uint32_t* pHandle) = nullptr;
    bool (*m_pRead)(const wchar_t* pFileName, uint32_t nHandle, uint32_t nSize, void* pData) = nullptr;
    bool (*m_pQuery)(const void* pData, const wchar_t* pPath, void** ppValue, uint32_t* pLength) = nullptr;
};
