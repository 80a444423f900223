#pragma once

#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/formats/KxDate.h"
#include "KxCoreLib/system/KxCriticalSection.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "interfaces/IKxDialogService.h"
#include "interfaces/IKxReader.h"

#include <atomic>

class CHTMLTree;
class CParseJSON;
class CPostData;
class KxQueryMap;
class KxXMLDocument;

class ICancelHelperCallback
{
public:
    virtual bool SetCancel(bool bCancel) = 0;

protected:
    ~ICancelHelperCallback() = default;
};

class ILoadProgressCallback
{
public:
    virtual bool IsCancelRequested() = 0;
    virtual void SetProgress(float fFraction) = 0;

protected:
    ~ILoadProgressCallback() = default;
};

class IContentCheckCallback
{
public:
    virtual bool CheckContent(KxBuffer& received, uint32_t nParameter) = 0;   // false stops the load

protected:
    ~IContentCheckCallback() = default;
};

// Loads a file or an internet resource into memory, a document or another file. The request (items and body) is that of
// the next load and spent by it. One load at a time runs on the thread that calls it; only SetCancel and OnCancel may
// come from other threads. Failures are told by the result alone; after a transfer the status code and the headers
// tell more.
class CFileLoader : public IKxWaitMessageCallback, public ICancelHelperCallback
{
public:
    // Through a shared flag a caller cancels whatever load uses it. A load is refused while it is raised.
    struct CCancelFlag
    {
        std::atomic<int> m_nCancelled{0};
        std::atomic<ICancelHelperCallback*> m_pCallback{nullptr};   // the loader at work
    };

    CFileLoader();
    void OnCancel() override { SetCancel(true); }
    virtual ~CFileLoader() = default;
    bool SetCancel(bool bCancel) override;
    CFileLoader(const CFileLoader&) = delete;
    CFileLoader& operator=(const CFileLoader&) = delete;

    bool SetCancelFlag(CCancelFlag* pFlag);   // null: the loader's own
    bool SetProgressCallback(ILoadProgressCallback* pCallback);
    bool SetMaximumSize(int64_t nBytes, bool bFailIfLarger);   // below 1: none
    bool SetContentCheck(int nCheckSize, bool bCheckAtEnd, const KxString& marker, IContentCheckCallback* pCallback,
                         uint32_t nParameter);
    bool SetWaitMessage(bool bShow, uint32_t nDelayMs, bool bFlag, const KxString& resourceText,
                        bool bResourceTextIsWhole, const KxString& messageText);
    bool SetAllowInternet(bool bAllow);
    bool SetAlwaysUseReader(bool bAlways);   // false: files are read directly
    bool SetTimeout(uint32_t nMilliseconds);
    bool SetStartOffset(int64_t nOffset);   // bytes left out at the start; stays for later loads

    // The request: names and values in turn (see IKxReader), and the body.
    bool SetBody(const void* pData, int64_t nSize, bool bCopy);
    bool SetItem(const KxString& name, const KxString& value);
    KxString GetItem(const KxString& name) const;
    bool SetHeaders(const KxStringArray& lines, bool bAcceptGzip);
    bool AddHeader(const KxString& name, const KxString& value);
    bool SetRequest(const KxStringArray* pItems, const void* pData, int64_t nSize, bool bCopy);

    // Whole requests (CFileLoaderRequests.cpp). Texts are sent as UTF-8.
    bool SetRequestFromMap(const KxQueryMap& items);
    bool SetPostRequest(const void* pData, int64_t nSize, const KxString& method, const KxString& contentType,
                        bool bCopy);
    bool SetPostText(const KxString& text, const KxString& method);
    bool SetPostJSONValue(const CParseJSON& document, const KxString& method);
    bool SetPutRequest(const void* pData, int64_t nSize);   // borrowed until the load has ended
    bool SetPutRequest(const KxBuffer& body);
    bool SetPutXML(const KxString& text);
    bool SetPostXML(const KxString& text);
    bool SetPostJSON(const KxString& text);
    bool SetPostData(CPostData& body, bool bFlag = false, bool bCopy = true);
    bool SetPostForm(const KxQueryMap& fields);

    bool Load(const KxFilename& name, KxBuffer* pBuffer, IKxReader* pTarget, const KxFilename& targetName,
              bool* pCreated, const KxDate* pDate);
    bool LoadToBuffer(const KxFilename& name, KxBuffer& buffer);
    bool LoadToString(const KxFilename& name, KxString& out, unsigned nEncoding, bool bDropZeros);
    bool LoadToXML(const KxFilename& name, KxXMLDocument& document, unsigned nEncoding);
    bool LoadToJSON(const KxFilename& name, CParseJSON& document, unsigned nEncoding);
    bool LoadToHTML(const KxFilename& name, CHTMLTree& document, unsigned nEncoding);

    // Into a file (CFileLoaderDownload.cpp). On failure the target's name is empty.
    enum DownloadMode
    {
        DOWNLOAD_UNIQUE = 1,            // under a name that is free
        DOWNLOAD_RESUME = 2,            // goes on with a file that broke off
        DOWNLOAD_IF_NEWER = 3,          // a stored copy stays until a newer one is complete
        DOWNLOAD_RESUME_AND_KEEP = 4,   // a new file that breaks off stays too
    };
    bool LoadToFile(const KxFilename& source, KxFilename& target, int nMode);
    KxFilename DownloadToTemporaryFile(const KxFilename& source, const KxString& extension);

    // Of the last transfer
    KxString GetResponseHeader(const KxString& name) const;
    const KxString& GetFinalLocation() const { return m_finalLocation; }
    const KxString& GetAllHeaders() const { return m_allHeaders; }
    const KxString& GetStatusCode() const { return m_statusCode; }

private:
    class CTransfer;
    // What a transfer writes into instead of a buffer.
    struct CTarget
    {
        IKxReader* m_pWriter = nullptr;
        KxFilename m_name;
        bool m_bCreate = false;   // before the load: create the file; afterwards: it was created
        KxDate m_date = 0.0;      // of the stored copy, if there is one
        KxFilename m_storedCopy;
    };

    bool LoadInto(const KxFilename& name, KxBuffer* pBuffer, CTarget& target);
    bool Begin();
    void End();
    bool ReadLocalFile(const KxFilename& name, KxBuffer& buffer);
    IKxWaitMessage* MakeWaitMessage(bool bURL);
    bool IsCancelled() const { return m_pCancelFlag->m_nCancelled != 0; }
    int FindItem(const KxString& name) const;
    bool SetEncodedBody(const KxString& text, const wchar_t* pContentType, const wchar_t* pMethod);
    void AskForPlainBytes();
    void AskIfNewer(const KxFilename& stored, CTarget& target);
    bool Download(const KxFilename& source, CTarget& target);
    bool DownloadUnique(const KxFilename& source, KxFilename& target);
    bool Resume(const KxFilename& source, const KxFilename& stored, bool bKeep);
    bool Replace(const KxFilename& source, const KxFilename& stored, bool bIfNewer);

    CCancelFlag m_ownCancelFlag;
    CCancelFlag* m_pCancelFlag = &m_ownCancelFlag;
    ILoadProgressCallback* m_pProgress = nullptr;
    int64_t m_nMaximumSize = -1;
    bool m_bFailIfLarger = false;
    int64_t m_nStartOffset = 0;
    IContentCheckCallback* m_pContentCheck = nullptr;
    uint32_t m_nCheckParameter = 0;
    int m_nCheckSize = 0;
    bool m_bCheckAtEnd = true;
    KxString m_checkMarker;
    bool m_bShowWaitMessage = false;
    uint32_t m_nWaitDelayMs = 4000;
    bool m_bWaitFlag = true;
    bool m_bResourceTextIsWhole = false;
    KxString m_resourceText;
    KxString m_waitText{L"Working..."};
    bool m_bAllowInternet = true;
    bool m_bAlwaysUseReader = true;
    KxStringArray m_items;
    int64_t m_nBodySize = 0;
    const void* m_pBody = nullptr;   // borrowed, or in m_bodyCopy
    uint32_t m_nTimeoutMs = 20000;
    KxBuffer m_bodyCopy;
    KxString m_finalLocation;
    KxString m_allHeaders;
    KxString m_statusCode;
    KxCriticalSection m_lock;         // never held while the reader opens or reads
    KxOwnedPtr<IKxReader> m_reader;   // m_lock; exists during a transfer
    bool m_bLoading = false;          // m_lock
};
