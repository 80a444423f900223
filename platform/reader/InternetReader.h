#pragma once

#include "platform/reader/HttpTransfer.h"
#include "platform/reader/ResourceName.h"

#include <mutex>

// A resource on an HTTP or HTTPS server, delivered as it arrives. Where the server gives out parts, it can be read from
// any position; elsewhere it comes once more to go back to one near its start.
class InternetReader final : public BasicReader
{
public:
    explicit InternetReader(ResourceName name) : m_name(std::move(name)) {}

    bool Open() override;
    void Close() override;
    int Read(void* pData, int nBytes) override;
    int64_t GetLength() override;
    int64_t GetPosition() override;
    int64_t Seek(int64_t nOffset, int nOrigin) override;
    bool IsOpen() override;
    wchar_t* GetInfo(const wchar_t* pName) override;
    void SetTimeout(int nMilliseconds) override;
    void SetPostData(const void* pData, int64_t nBytes) override;
    void SetRequestItems(const wchar_t* pItems) override;
    void SetRequestItem(const wchar_t* pName, const wchar_t* pValue) override;
    bool Abort() override;

private:
    bool SendRequest();
    HttpRequest MakeRequest() const;
    std::string GetItem(const wchar_t* pName) const;
    bool IsWanted(int nStatus) const;
    bool MoveStream();
    int ReadStream(char* pData, int nBytes);
    bool RequestPart(int64_t nPosition);
    bool ContinuesResource(const HttpResponse& part, int64_t nPosition) const;
    std::string FindInfo(std::wstring_view name) const;

    const ResourceName m_name;
    const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> m_multi{curl_multi_init(), curl_multi_cleanup};
    Interruption m_interruption;

    std::mutex m_mutex;   // guards all below
    std::chrono::milliseconds m_timeout{20000};
    const void* m_pPostData = nullptr;
    int64_t m_nPostSize = 0;
    ItemMap m_items;
    HttpResponse m_response;                     // to Open; it outlives the transfer
    std::unique_ptr<HttpTransfer> m_pTransfer;   // while open
    bool m_bCanStartOver = false;                // the request can be sent once more
    bool m_bCanStartAnywhere = false;            // and the server gives out parts
    int64_t m_nStart = 0;                        // of position 0 in the resource
    int64_t m_nPosition = 0;                     // of the next Read
    int64_t m_nStreamPosition = 0;               // of the next byte from the transfer
};
