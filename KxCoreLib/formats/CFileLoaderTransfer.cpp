#include "KxCoreLib/formats/CFileLoaderTransfer.h"

#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/formats/CContentDecoder.h"
#include "KxCoreLib/formats/KxDateText.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxReaderLibrary.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxEncoding.h"
#include "KxCoreLib/text/KxFormat.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>
#include <sys/xattr.h>

namespace
{
constexpr int URL_CHUNK = 65536;
constexpr int LOCAL_CHUNK = 1048576;
constexpr int64_t TRUSTED_LENGTH = 1 << 30;   // a server that tells more gets memory as the bytes come
constexpr int64_t NO_LIMIT = std::numeric_limits<int64_t>::max();
constexpr const char* VERSION_LABEL = "user.velmora-version";

bool IsLater(KxDate date, KxDate than)   // by a second at least; no date is never later
{
    return DateToTimeT(date, 0, false) > DateToTimeT(than, 0, false);
}

// Empty for a file without one, and on disks that keep no labels.
KxString ReadVersion(const KxFilename& name)
{
    char szVersion[1024] = "";
    getxattr(KxNativePath(name.GetLocalPath()), VERSION_LABEL, szVersion, sizeof(szVersion) - 1);
    KxString version;
    version.SetUTF8(szVersion);
    return version;
}
}   // namespace

CFileLoader::CTransfer::CTransfer(CFileLoader& loader, const KxFilename& name, KxBuffer* pBuffer, CTarget& target,
                                  bool bCreate, IKxWaitMessage* pMessage)
    : m_loader(loader),
      m_name(name),
      m_pBuffer(pBuffer),
      m_target(target),
      m_bCreate(bCreate),
      m_pMessage(pMessage),
      m_bURL(name.GetIsURL())
{
}

bool CFileLoader::CTransfer::Run()
{
    if (m_bURL && !m_loader.m_bAllowInternet)
        return false;
    const bool bReceived = OpenSource() && !IsStoredCopyCurrent() &&
                           (m_bTargetWhole || (PrepareTarget() && PrepareDecoding() && SetLimit() && ReadAll()));
    const bool bDecode = m_bCompressed && m_nReceived > 0;
    const bool bDone = bReceived && !m_loader.IsCancelled() && (!bDecode || DecodeContent());
    IKxReader* const pWriter = m_target.m_pWriter;
    // Damaged content would pass for the beginning of the resource at the next attempt.
    if (!bDone && bDecode && pWriter && pWriter->Seek(0, 0) == 0)
        pWriter->Truncate();
    if (pWriter)
        pWriter->Close();
    if (pWriter && m_nReceived > 0)
        KeepVersion();
    return bDone;
}

// What is complete and what broke off are both compared with the server's date later on, or with the name that it gives
// to this version when one of the dates is missing.
void CFileLoader::CTransfer::KeepVersion()
{
    const KxString version = m_loader.GetResponseHeader(L"ETag");
    if (version != ReadVersion(m_target.m_name))   // also where an earlier version had a name and this one has none
    {
        const KxStringUTF8 label(version);
        setxattr(KxNativePath(m_target.m_name.GetLocalPath()), VERSION_LABEL, label, strlen(label), 0);
    }
    const KxDate modified = GetLastModified();
    if (modified != 0.0)
        SetFileModifiedDate(m_target.m_name, modified);
}

// Asks for the rest of what the target holds already, and for everything when the answer does not continue it.
bool CFileLoader::CTransfer::OpenSource()
{
    m_nResumeAt = m_target.m_pWriter && !m_bCreate ? m_loader.GetItem(L"RANGE_START").ToInt64() : 0;
    bool bOpen = OpenReader();
    if (!m_pReader || !m_bURL || m_nResumeAt < 1 || IsRestOfTarget())
        return bOpen;
    if (IsEndOfTarget())   // most servers tell only with the last byte which version they have
    {
        KxString last;
        last.SetNumberInt64(m_nResumeAt - 1);
        m_loader.SetItem(L"RANGE_START", last);
        bOpen = OpenReader();
        m_bTargetWhole = !bOpen || !IsTargetOutdated();   // complete as far as anybody can tell
    }
    if (m_bTargetWhole)
        return true;
    m_bStartsOver = true;
    const KxString& status = m_loader.m_statusCode;
    if (!(status == L"206" || status == L"416"))
        return bOpen;   // everything, or a failure
    m_loader.m_items.RemoveAt(m_loader.FindItem(L"RANGE_START"), 2);
    return OpenReader();
}

bool CFileLoader::CTransfer::IsRestOfTarget() const
{
    KxString range;
    range.Format(L"bytes %d-", m_nResumeAt);
    return m_loader.m_statusCode == L"206" && !m_bCompressed && !IsTargetOutdated() &&
           m_loader.GetResponseHeader(L"Content-Range").StartsWith(range, true);
}

// A server has nothing to send from the end on, and says where that is.
bool CFileLoader::CTransfer::IsEndOfTarget() const
{
    KxString range;
    range.Format(L"bytes */%d", m_nResumeAt);
    return m_loader.m_statusCode == L"416" && TextEqualsNoCase(m_loader.GetResponseHeader(L"Content-Range"), range);
}

// A transfer that ended, even too early, has given its file the server's date. Where the file still has the date of its
// last write, the program was gone before; a resource that is newer than that, or has another name, is another one.
bool CFileLoader::CTransfer::IsTargetOutdated() const
{
    const KxFileInfo stored(m_target.m_name);
    const KxDate date = stored.GetModifiedDate(), modified = GetLastModified();
    const KxString version = m_loader.GetResponseHeader(L"ETag"), storedVersion = ReadVersion(m_target.m_name);
    if (modified == 0.0)
        return version != storedVersion;
    if (date == 0.0)
        return false;
    const bool bServerDate = date != stored.GetChangeDate();
    const bool bRenamed = !version.IsEmpty() && !storedVersion.IsEmpty() && version != storedVersion;
    return IsLater(modified, date) || (bServerDate ? IsLater(date, modified) : bRenamed);
}

// 0.0 when the server did not tell.
KxDate CFileLoader::CTransfer::GetLastModified() const
{
    KxDate modified;
    DateFromText(modified, m_loader.GetResponseHeader(L"Last-Modified"), false);
    return modified;
}

bool CFileLoader::CTransfer::OpenReader()
{
    {
        // From here on a cancel finds the reader; one that came before is seen here.
        KxCriticalSectionLock lock(&m_loader.m_lock);
        m_pReader = m_loader.IsCancelled() ? nullptr : CreateGenericReader(m_name.GetXMLFN());
        m_loader.m_reader.Own(m_pReader);
    }
    if (!m_pReader)
        return false;
    if (m_bURL)
        SendRequest();
    const bool bOpen = m_pReader->Open();
    m_loader.m_finalLocation = TakeInfo(L"Location");
    m_loader.m_allHeaders = TakeInfo(L"AllHeaders");
    m_loader.m_statusCode = TakeInfo(L"StatusCode");
    m_bCompressed = TakeInfo(L"ContentEncoding").FindNoCase(L"gzip") >= 0;
    return bOpen;
}

void CFileLoader::CTransfer::SendRequest()
{
    m_pReader->SetTimeout(int(m_loader.m_nTimeoutMs));
    m_pReader->SetPostData(m_loader.m_pBody, m_loader.m_nBodySize);
    const bool bCheck = m_loader.m_pContentCheck || !m_loader.m_checkMarker.IsEmpty();
    if (bCheck || m_loader.m_nMaximumSize > 0 || m_loader.m_nStartOffset > 0)
        m_loader.AskForPlainBytes();
    const KxStringArray& items = m_loader.m_items;
    // In the text of all items a "|" ends one, so a value that holds it goes by itself.
    KxStringArray joined;
    for (int n = 0; n + 1 < items.GetCount(); n += 2)
        if (items[n].FindChar(L'|') < 0 && items[n + 1].FindChar(L'|') < 0)
        {
            joined.Add(items[n]);
            joined.Add(items[n + 1]);
        }
    if (!joined.IsEmpty())
        m_pReader->SetRequestItems(joined.Join(L"|"));
    for (int n = 0; n + 1 < items.GetCount(); n += 2)
        if (items[n].FindChar(L'|') >= 0 || items[n + 1].FindChar(L'|') >= 0)
            m_pReader->SetRequestItem(items[n], items[n + 1]);
}

KxString CFileLoader::CTransfer::TakeInfo(const wchar_t* pName)
{
    return TakeDllText(m_pReader->GetInfo(pName));
}

// Some servers send the resource whatever date they are told.
bool CFileLoader::CTransfer::IsStoredCopyCurrent()
{
    if (m_target.m_date == 0.0)
        return false;
    const KxDate modified = GetLastModified();
    if (modified == 0.0 || IsLater(modified, m_target.m_date) ||
        m_pReader->GetLength() != m_target.m_storedCopy.GetFileSize(false))
        return false;
    m_loader.m_statusCode = L"304";
    return true;
}

bool CFileLoader::CTransfer::PrepareTarget()
{
    IKxReader* pWriter = m_target.m_pWriter;
    if (m_bCreate)
    {
        m_target.m_bCreate = pWriter && pWriter->Create();
        return m_target.m_bCreate;
    }
    return !m_bStartsOver || (pWriter->Seek(0, 0) == 0 && pWriter->Truncate());
}

// What comes compressed for a target waits beside it until all of it is there.
bool CFileLoader::CTransfer::PrepareDecoding()
{
    if (!m_bCompressed || m_pBuffer || !m_target.m_pWriter)
        return true;
    m_pPacked = std::make_unique<KxStagedFile>(KxNativePath(m_target.m_name.GetLocalPath()).GetBytes());
    return m_pPacked->IsValid();
}

// Leaves out what is not wanted at the start. Internet resources begin at the resumed offset by themselves.
bool CFileLoader::CTransfer::SkipToStart()
{
    const int64_t nSkip = m_loader.m_nStartOffset + (m_bURL ? 0 : m_nResumeAt);
    if (nSkip == 0)
        return true;
    if (m_nLength >= 0)
    {
        const int64_t nStart = std::min(nSkip, m_nLength);
        m_nLength -= nStart;
        return m_nLength == 0 || m_pReader->Seek(nStart, 0) == nStart;
    }
    return m_pReader->Seek(nSkip, 0) == nSkip;
}

bool CFileLoader::CTransfer::SetLimit()
{
    m_nLength = m_pReader->GetLength();
    if (!SkipToStart())
        return false;
    const int64_t nMaximum = m_loader.m_nMaximumSize;
    m_nLimit = m_nLength < 0 ? NO_LIMIT : m_nLength;
    if (nMaximum > 0 && m_nLimit > nMaximum)
    {
        if (m_nLength >= 0 && m_loader.m_bFailIfLarger)
            return false;
        m_nLimit = nMaximum;
    }
    // Room for all of it at once: to move what is there takes longer than to receive it.
    const int64_t nExpected = m_bURL ? std::min(m_nLimit, TRUSTED_LENGTH) : m_nLimit;
    return !m_pBuffer || m_nLength <= 0 || m_pBuffer->Extend(nExpected, false, 0, false) || m_bURL;
}

int CFileLoader::CTransfer::GetChunkSize() const
{
    int64_t nBytes = std::min<int64_t>(m_nLimit - m_nReceived, m_bURL || m_nLength < 0 ? URL_CHUNK : LOCAL_CHUNK);
    if (m_pBuffer && !m_bContentChecked && m_loader.m_nCheckSize > 0)
        nBytes = std::min(nBytes, m_loader.m_nCheckSize - m_nReceived);
    return int(nBytes);
}

bool CFileLoader::CTransfer::ReadAll()
{
    if (m_target.m_pWriter)
        KeepVersion();   // the program may be gone before the end
    while (true)
    {
        const int nWanted = GetChunkSize();
        const int nGot = nWanted < 1 ? 0 : m_pBuffer ? ReadToBuffer(nWanted) : ReadToTarget(nWanted);
        if (nGot < 0)
            return false;
        m_nReceived += nGot;
        UpdateMessage();
        ReportProgress();
        const bool bComplete = m_nReceived >= m_nLimit || nGot < nWanted;
        if (m_pBuffer && !m_bContentChecked && !CheckContent(bComplete))
            return false;
        if (m_loader.IsCancelled())
            return false;
        if (m_nReceived >= m_nLimit)
            return m_nLength >= 0 || !m_loader.m_bFailIfLarger || IsAtEnd();
        if (nGot < nWanted)
            return m_nLength < 0 && m_nReceived > 0 && IsAtEnd();
    }
}

// Of a resource of untold length: a transfer that broke off answers with an error instead of the end.
bool CFileLoader::CTransfer::IsAtEnd()
{
    char chNext;
    return m_pReader->Read(&chNext, 1) == 0;
}

// Bytes received, or -1 without memory or after an error.
int CFileLoader::CTransfer::ReadToBuffer(int nBytes)
{
    uint8_t* pNext = m_pBuffer->Extend(nBytes, false, m_pBuffer->GetSize());
    if (!pNext)
        return -1;
    const int nGot = m_pReader->Read(pNext, nBytes);
    m_pBuffer->RemoveTail(nBytes - std::max(nGot, 0));
    return nGot;
}

// Bytes received and written, or -1 after an error of either.
int CFileLoader::CTransfer::ReadToTarget(int nBytes)
{
    if (!m_target.m_pWriter)
        return 0;
    if (m_scratch.GetSize() < nBytes && !m_scratch.Extend(nBytes - m_scratch.GetSize()))
        return -1;
    const int nGot = m_pReader->Read(m_scratch.GetData(), nBytes);
    if (nGot <= 0)
        return nGot;
    const bool bWritten = m_pPacked ? WriteAll(m_pPacked->GetDescriptor(), m_scratch.GetData(), nGot)
                                    : m_target.m_pWriter->Write(m_scratch.GetData(), nGot) == nGot;
    return bWritten ? nGot : -1;
}

// Looks once at the first bytes, when enough of them are there. False stops the load.
bool CFileLoader::CTransfer::CheckContent(bool bComplete)
{
    if (m_nReceived < m_loader.m_nCheckSize && !(bComplete && m_loader.m_bCheckAtEnd))
        return true;
    m_bContentChecked = true;
    if (!HasMarker())
        return false;
    return !m_loader.m_pContentCheck || m_loader.m_pContentCheck->CheckContent(*m_pBuffer, m_loader.m_nCheckParameter);
}

bool CFileLoader::CTransfer::HasMarker() const
{
    const KxString& marker = m_loader.m_checkMarker;
    const KxStringNarrow narrow(marker, 0);
    const int64_t nLength = marker.GetLength();
    return nLength == 0 || m_pBuffer->Find(narrow, nLength, 0, 1) >= 0 ||
           m_pBuffer->Find(marker.GetText(), nLength * int64_t(sizeof(wchar_t)), 0, 1) >= 0;
}

void CFileLoader::CTransfer::UpdateMessage()
{
    if (!m_pMessage)
        return;
    const KxString& resource = m_loader.m_resourceText;
    const KxString size = KxFileSystem::FormatFileSize(m_nReceived);
    KxString text;
    if (m_loader.m_bResourceTextIsWhole && !resource.IsEmpty())
        text.Format(L"%s  (%s", resource, size);
    else
        text.Format(L"%s '%s'  (%s", Translate(m_bURL ? L"Downloading" : L"Reading"), resource, size);
    const bool bTotal = m_nLimit > 0 && m_nLimit != NO_LIMIT;
    if (bTotal)
        text += L" " + Translate(L"of") + L" " + KxFileSystem::FormatFileSize(m_nLimit);
    text += L")";
    m_pMessage->Update(text, L"", bTotal ? int(m_nReceived * 100 / m_nLimit) : 0);
}

void CFileLoader::CTransfer::ReportProgress()
{
    ILoadProgressCallback* pProgress = m_loader.m_pProgress;
    if (!pProgress)
        return;
    const float fFraction = m_nLimit > 0 ? float(double(m_nReceived) / double(m_nLimit)) : 0.0f;
    const int64_t nNow = GetSystemTimeNs();
    const bool bEnd = fFraction == 0.0f || fFraction == 1.0f;
    const bool bDue = std::fabs(fFraction - m_fReported) >= 0.005f && nNow - m_nReportedNs > 500'000'000;
    if (m_nReportedNs == 0 || (bEnd && fFraction != m_fReported) || bDue)
    {
        pProgress->SetProgress(fFraction);
        m_fReported = fFraction;
        m_nReportedNs = nNow;
    }
    if (pProgress->IsCancelRequested() && !m_loader.IsCancelled())
        m_loader.SetCancel(true);
}

bool CFileLoader::CTransfer::DecodeContent()
{
    CContentDecoder decoder;
    if (m_pPacked)
        return decoder.DecodeFileToWriter(m_pPacked->GetFilename().GetFilename(), *m_target.m_pWriter,
                                          &m_loader.m_pCancelFlag->m_nCancelled);
    // One byte more shows that there is more.
    const int64_t nMaximum =
        m_loader.m_nMaximumSize > 0 ? m_loader.m_nMaximumSize + m_loader.m_bFailIfLarger : NO_LIMIT;
    KxBuffer decoded;
    const int64_t nSize = m_pBuffer->GetSize();
    if (nSize > UINT32_MAX || !decoder.DecodeToBuffer(decoded, m_pBuffer->GetData(), uint32_t(nSize), nMaximum))
        return false;
    m_pBuffer->Swap(decoded);
    return !m_loader.m_bFailIfLarger || m_pBuffer->GetSize() < nMaximum;
}
