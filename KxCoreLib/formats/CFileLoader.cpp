#include "KxCoreLib/formats/CFileLoader.h"

#include "KxCoreLib/files/KxFile.h"
#include "KxCoreLib/formats/CFileLoaderTransfer.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>
#include <memory>

CFileLoader::CFileLoader()
{
    SetRequest(nullptr, nullptr, 0, false);
}

bool CFileLoader::SetCancelFlag(CCancelFlag* pFlag)
{
    m_pCancelFlag = pFlag ? pFlag : &m_ownCancelFlag;
    return true;
}

bool CFileLoader::SetProgressCallback(ILoadProgressCallback* pCallback)
{
    m_pProgress = pCallback;
    return true;
}

bool CFileLoader::SetMaximumSize(int64_t nBytes, bool bFailIfLarger)
{
    m_nMaximumSize = nBytes;
    m_bFailIfLarger = bFailIfLarger;
    return true;
}

bool CFileLoader::SetContentCheck(int nCheckSize, bool bCheckAtEnd, const KxString& marker,
                                  IContentCheckCallback* pCallback, uint32_t nParameter)
{
    m_nCheckSize = nCheckSize;
    m_bCheckAtEnd = bCheckAtEnd;
    m_checkMarker = marker;
    m_pContentCheck = pCallback;
    m_nCheckParameter = nParameter;
    return true;
}

bool CFileLoader::SetWaitMessage(bool bShow, uint32_t nDelayMs, bool bFlag, const KxString& resourceText,
                                 bool bResourceTextIsWhole, const KxString& messageText)
{
    m_bShowWaitMessage = bShow;
    m_nWaitDelayMs = nDelayMs;
    m_bWaitFlag = bFlag;
    m_resourceText = resourceText;
    m_bResourceTextIsWhole = bResourceTextIsWhole;
    m_waitText = messageText;
    return true;
}

bool CFileLoader::SetAllowInternet(bool bAllow)
{
    m_bAllowInternet = bAllow;
    return true;
}

bool CFileLoader::SetAlwaysUseReader(bool bAlways)
{
    m_bAlwaysUseReader = bAlways;
    return true;
}

bool CFileLoader::SetTimeout(uint32_t nMilliseconds)
{
    m_nTimeoutMs = nMilliseconds;
    return true;
}

bool CFileLoader::SetStartOffset(int64_t nOffset)
{
    m_nStartOffset = std::max<int64_t>(nOffset, 0);
    return true;
}

bool CFileLoader::SetBody(const void* pData, int64_t nSize, bool bCopy)
{
    if (bCopy)
    {
        m_bodyCopy.Set(pData, nSize);
        m_pBody = m_bodyCopy.IsEmpty() ? nullptr : m_bodyCopy.GetData();
        m_nBodySize = m_bodyCopy.GetSize();
        return true;
    }
    m_bodyCopy = KxBuffer();
    m_pBody = pData;
    m_nBodySize = nSize;
    return true;
}

// Items are looked for among names and values alike.
int CFileLoader::FindItem(const KxString& name) const
{
    return m_items.Find(name);
}

bool CFileLoader::SetItem(const KxString& name, const KxString& value)
{
    if (name.IsEmpty() || value.IsEmpty())
        return false;
    const int nIndex = FindItem(name);
    if (nIndex < 0)
    {
        m_items.Add(name);
        m_items.Add(value);
    }
    else if (nIndex + 1 < m_items.GetCount())
        m_items.SetAt(nIndex + 1, value);
    return true;
}

KxString CFileLoader::GetItem(const KxString& name) const
{
    const int nIndex = FindItem(name);
    return nIndex >= 0 && nIndex + 1 < m_items.GetCount() ? m_items[nIndex + 1] : KxString();
}

bool CFileLoader::SetHeaders(const KxStringArray& lines, bool bAcceptGzip)
{
    KxStringArray all(lines);
    if (bAcceptGzip)
        all.Add(L"Accept-Encoding: gzip");
    all.RemoveEmpty();
    all.RemoveDuplicates();
    SetItem(L"INFO_HEADERS", all.Join(L"\n"));
    return true;
}

bool CFileLoader::AddHeader(const KxString& name, const KxString& value)
{
    // A line end in either would add a header of its own.
    KxString line = name + L": " + value;
    line.RemoveChars(L"\r\n");
    const KxString headers = GetItem(L"INFO_HEADERS");
    return SetItem(L"INFO_HEADERS", headers.IsEmpty() ? line : headers + L"\n" + line);
}

// For whoever wants only a part: the pieces of a compressed resource cannot be decoded.
void CFileLoader::AskForPlainBytes()
{
    KxString headers = GetItem(L"INFO_HEADERS");
    headers.ReplaceNoCase(L"Accept-Encoding: gzip", L"Accept-Encoding: identity", 1);
    SetItem(L"INFO_HEADERS", headers);
}

bool CFileLoader::SetRequest(const KxStringArray* pItems, const void* pData, int64_t nSize, bool bCopy)
{
    m_items = pItems ? *pItems : KxStringArray();
    const bool bBody = pData && nSize > 0;
    if (bBody && FindItem(L"HTTPREQUEST_TYPE") < 0)
    {
        m_items.Add(L"HTTPREQUEST_TYPE");
        m_items.Add(L"POST");
    }
    if (FindItem(L"INFO_HEADERS") < 0)
    {
        KxStringArray lines;
        if (bBody)
            lines.Add(L"Content-Type: text/xml");
        SetHeaders(lines, true);
    }
    return SetBody(pData, nSize, bCopy);
}

bool CFileLoader::SetCancel(bool bCancel)
{
    KxCriticalSectionLock lock(&m_lock);
    m_pCancelFlag->m_nCancelled = bCancel;
    if (bCancel && m_reader && !m_reader->Abort())
        m_reader->Close();
    return true;
}

// False when the load is refused, which changes nothing.
bool CFileLoader::Begin()
{
    KxCriticalSectionLock lock(&m_lock);
    if (m_bLoading || (m_pCancelFlag != &m_ownCancelFlag && IsCancelled()))
        return false;
    m_bLoading = true;
    m_reader.Reset();
    m_ownCancelFlag.m_nCancelled = 0;
    m_pCancelFlag->m_pCallback = this;
    return true;
}

void CFileLoader::End()
{
    SetRequest(nullptr, nullptr, 0, false);
    KxCriticalSectionLock lock(&m_lock);
    m_reader.Reset();
    m_pCancelFlag->m_pCallback = nullptr;
    m_bLoading = false;
}

IKxWaitMessage* CFileLoader::MakeWaitMessage(bool bURL)
{
    if (!m_bShowWaitMessage)
        return nullptr;
    if (m_resourceText.IsEmpty())
        m_resourceText = Translate(bURL ? L"Internet resource" : L"Local resource");
    IKxDialogService* pService = KxTools::GetDialogService();
    return pService ? pService->CreateWaitMessage(m_waitText, int(m_nWaitDelayMs), 0, m_bWaitFlag, 0, 0, this, 1, 0)
                    : nullptr;
}

bool CFileLoader::Load(const KxFilename& name, KxBuffer* pBuffer, IKxReader* pTarget, const KxFilename& targetName,
                       bool* pCreated, const KxDate* pDate)
{
    CTarget target;
    target.m_pWriter = pTarget;
    target.m_name = target.m_storedCopy = targetName;
    target.m_bCreate = pCreated && *pCreated;
    target.m_date = pDate ? *pDate : 0.0;
    const bool bLoaded = LoadInto(name, pBuffer, target);
    if (pCreated)
        *pCreated = target.m_bCreate;
    return bLoaded;
}

bool CFileLoader::LoadInto(const KxFilename& name, KxBuffer* pBuffer, CTarget& target)
{
    const bool bCreate = std::exchange(target.m_bCreate, false);
    if (!Begin())
        return false;
    if (pBuffer)
        *pBuffer = KxBuffer();
    bool bLoaded = false;
    try
    {
        const std::unique_ptr<IKxWaitMessage> pMessage(MakeWaitMessage(name.GetIsURL()));
        if (pBuffer && !target.m_pWriter && !m_bAlwaysUseReader)
            bLoaded = ReadLocalFile(name, *pBuffer);
        else
            bLoaded = CTransfer(*this, name, pBuffer, target, bCreate, pMessage.get()).Run();
    }
    catch (const std::exception&)   // no memory
    {
    }
    if (!bLoaded && pBuffer)
        *pBuffer = KxBuffer();
    End();
    return bLoaded;
}

bool CFileLoader::ReadLocalFile(const KxFilename& name, KxBuffer& buffer)
{
    KxFile file(name, KxFile::READ, KxFile::SHARE_READ | KxFile::SHARE_WRITE, KxFile::OPEN_EXISTING);
    if (!file.Open())
        return false;
    int64_t nLeft = std::max<int64_t>(file.GetLength() - m_nStartOffset, 0);
    if (m_nMaximumSize > 0 && m_nMaximumSize < nLeft)
    {
        if (m_bFailIfLarger)
            return false;
        nLeft = m_nMaximumSize;
    }
    if (m_nStartOffset > 0 && file.Seek(m_nStartOffset, 0) < 0)
        return false;
    uint8_t* pNext = buffer.Extend(nLeft);
    if (!pNext && nLeft > 0)
        return false;
    while (nLeft > 0)
    {
        uint32_t nRead = 0;
        if (!file.Read(pNext, uint32_t(std::min<int64_t>(nLeft, 1 << 30)), nRead) || nRead == 0)
            return false;
        pNext += nRead;
        nLeft -= nRead;
    }
    return true;
}

bool CFileLoader::LoadToBuffer(const KxFilename& name, KxBuffer& buffer)
{
    return Load(name, &buffer, nullptr, KxFilename(), nullptr, nullptr);
}

bool CFileLoader::LoadToString(const KxFilename& name, KxString& out, unsigned nEncoding, bool bDropZeros)
{
    out.Empty();
    KxBuffer buffer;
    return LoadToBuffer(name, buffer) && out.SetFromBuffer(buffer, nEncoding, bDropZeros);
}

KxString CFileLoader::GetResponseHeader(const KxString& name) const
{
    // Without the line feed in front, "Length" would find the value of "Content-Length".
    const KxString headers = L"\n" + m_allHeaders;
    return headers.GetBetween(L"\n" + name + L":", L"\n", false, 0, false, true).Trim();
}
