#include "KxCoreLib/formats/CVersionInfo.h"

#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxPlatform.h"

#include <cwchar>

CVersionInfo::CVersionInfo(const KxString& fileName)
{
    Init();
    Open(fileName);
}

void CVersionInfo::Init()
{
    Close();
    m_pGetSize = reinterpret_cast<decltype(m_pGetSize)>(m_library.GetProcAddress(L"GetFileVersionInfoSizeW"));
    m_pRead = reinterpret_cast<decltype(m_pRead)>(m_library.GetProcAddress(L"GetFileVersionInfoW"));
    m_pQuery = reinterpret_cast<decltype(m_pQuery)>(m_library.GetProcAddress(L"VerQueryValueW"));
}

void CVersionInfo::Close()
{
    m_fileName.Empty();
    m_nHandle = 0;
    m_pData.reset();
}

uint32_t CVersionInfo::Open(const KxString& fileName)
{
    const KxString name = fileName;
    Close();
    if (!IsAvailable() || !KxFileSystem::GetFileExists(name, true))
        return FAILED;
    const uint32_t nSize = m_pGetSize(name, &m_nHandle);
    std::unique_ptr<uint8_t[]> pData(nSize ? new uint8_t[nSize] : nullptr);
    if (!pData || !m_pRead(name, m_nHandle, nSize, pData.get()))
        return FAILED;
    m_fileName = name;
    m_pData = std::move(pData);
    return 0;
}

uint32_t CVersionInfo::GetFileVersion(KxString& version, bool bFourParts) const
{
    ReportNotImplemented(L"CVersionInfo::GetFileVersion");
    version = bFourParts ? L"0.0.0.0" : L"0.0.0";
    return 0;
}

uint32_t CVersionInfo::GetFileVersionNumber(uint64_t& nVersion) const
{
    KxString version;
    const uint32_t nResult = GetFileVersion(version, true);
    nVersion = ParseVersionNumber(version);
    return nResult;
}

uint32_t CVersionInfo::GetProductVersionNumber(uint64_t& nVersion) const
{
    KxString version;
    const uint32_t nResult = GetProductVersion(version);
    nVersion = ParseVersionNumber(version);
    return nResult;
}

uint32_t CVersionInfo::GetStringValue(const wchar_t* pName, KxString& text) const
{
    return QueryStringValue(text, pName) ? 0 : FAILED;
}

// In the first language that the file names.
bool CVersionInfo::QueryStringValue(KxString& text, const wchar_t* pName) const
{
    void* pValue = nullptr;
    uint32_t nLength = 0;
    if (!m_pData || !m_pQuery(m_pData.get(), L"\\VarFileInfo\\Translation", &pValue, &nLength))
        return false;
    const uint16_t* const pLanguage = static_cast<const uint16_t*>(pValue);
    KxString path;
    path.Format(L"\\StringFileInfo\\%04x%04x\\%s", pLanguage[0], pLanguage[1], pName);
    if (!m_pQuery(m_pData.get(), path, &pValue, &nLength))
        return false;
    text = static_cast<const wchar_t*>(pValue);
    return true;
}

KxString CVersionInfo::FormatVersion(const uint16_t (&aFields)[4])
{
    KxString text;
    text.Format(L"%d.%d.%d", aFields[3], aFields[2], aFields[1]);
    if (aFields[0])
        text.AppendFormat(L".%d", aFields[0]);
    return text;
}

uint64_t CVersionInfo::MakeVersionNumber(uint16_t n1, uint16_t n2, uint16_t n3, uint16_t n4)
{
    return uint64_t(n1) << 48 | uint64_t(n2) << 32 | uint64_t(n3) << 16 | n4;
}

uint64_t CVersionInfo::ParseVersionNumber(KxString& text)
{
    if (text.FindChar('.') < 0)
        text.ReplaceChar(',', '.');
    uint16_t aFields[4] = {};
    int nFields = 0;
    for (const wchar_t* pField = text; *pField && nFields < 4;)
    {
        const size_t nLength = wcscspn(pField, L".");
        if (nLength > 0)
            aFields[nFields++] = uint16_t(KxString::TextToInt(pField));
        pField += nLength > 0 ? nLength : 1;
    }
    return MakeVersionNumber(aFields[0], aFields[1], aFields[2], aFields[3]);
}

int CVersionInfo::CompareVersions(const KxString& version1, const KxString& version2)
{
    KxString text1 = version1;
    KxString text2 = version2;
    const uint64_t nVersion1 = ParseVersionNumber(text1);
    const uint64_t nVersion2 = ParseVersionNumber(text2);
    return nVersion1 < nVersion2 ? -1 : nVersion1 > nVersion2;
}
