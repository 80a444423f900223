#pragma once

#include "platform/reader/BasicReader.h"

#include <chrono>
#include <curl/curl.h>
#include <memory>
#include <string>
#include <vector>

struct HttpRequest
{
    std::string m_url;
    std::string m_method = "GET";
    std::string m_userAgent;
    std::vector<std::string> m_headers;
    const void* m_pBody = nullptr;   // borrowed
    int64_t m_nBodySize = 0;
    int64_t m_nStart = 0;   // offset of the first byte wanted
    std::chrono::milliseconds m_timeout{0};
};

struct HttpResponse
{
    std::string GetHeader(const std::string& name) const;

    int m_nStatus = 0;
    int64_t m_nStart = 0;     // of the body in the resource
    int64_t m_nLength = -1;   // from there to the end of the resource, of which a part (206) may be less; -1: not told
    std::string m_location;
    std::string m_headers;   // of the last response, a line feed after each line
};

// One request and the body that answers it. The body is taken from the network only as fast as it is read. The thread
// that reads does all the work; curl_multi_wakeup makes it look at the interruption.
class HttpTransfer
{
public:
    HttpTransfer(CURLM* pMulti, const Interruption& interruption, const HttpRequest& request);
    ~HttpTransfer();
    HttpTransfer(const HttpTransfer&) = delete;
    HttpTransfer& operator=(const HttpTransfer&) = delete;

    // Sends the request and waits for the first byte of the body or its end. False when no response came.
    bool Start();

    // Fewer bytes than asked for: the body ended, was cut off, stood still for the time-out, or was interrupted. Where
    // nothing is left, only the true end answers 0, everything else -1.
    int Read(char* pData, int nBytes);

    // Makes what was read last the next to be read. False when it is gone.
    bool StepBack(int64_t nBytes);

    const HttpResponse& GetResponse() const { return m_response; }

private:
    static size_t OnHeader(char* pData, size_t nSize, size_t nCount, void* pThis) noexcept;
    static size_t OnBody(char* pData, size_t nSize, size_t nCount, void* pThis) noexcept;
    static size_t OnUpload(char* pData, size_t nSize, size_t nCount, void* pThis) noexcept;
    static int OnRewind(void* pThis, curl_off_t nOffset, int nOrigin) noexcept;

    size_t TakeHeader(const std::string& line);
    void SetMethod();
    void SetHeaders();
    bool FillBuffer();
    void Advance();
    void TakeResponse();
    void TakeRange();

    CURLM* const m_pMulti;
    const Interruption& m_interruption;
    const HttpRequest m_request;
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> m_headers{nullptr, curl_slist_free_all};
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> m_curl{curl_easy_init(), curl_easy_cleanup};
    HttpResponse m_response;
    std::string m_buffer;   // received, not read yet from m_nTaken on
    size_t m_nTaken = 0;
    int64_t m_nUploaded = 0;   // of the body that the request carries
    int64_t m_nMoved = 0;      // bytes in both directions: a sign of life
    bool m_bHeadersComplete = false;
    bool m_bDone = false;
    bool m_bFailed = false;   // done, but not complete
};
