/*
 * Runs one HTTP request through libcurl's multi interface and hands out the body piece by piece.
 * Start sets the options, adds the handle to the caller's loop and lets FillBuffer wait for the
 * first bytes or the end; Read then drains m_buffer and calls FillBuffer again once it is used up.
 * FillBuffer drives libcurl through Advance, and libcurl calls OnHeader, OnBody and OnUpload from
 * inside that call, on the same thread, so the members they share need no lock. Start has to come
 * before Read, because it attaches the handle and fills m_response.
 */
#include "platform/reader/HttpTransfer.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <strings.h>

namespace
{

constexpr size_t MAX_HEADERS = 1 << 20;

bool StartsWithNoCase(const std::string& text, const char* pStart)
{
    return strncasecmp(text.c_str(), pStart, std::strlen(pStart)) == 0;
}

// Names of resources may hold blanks and letters of any language.
std::string EscapeURL(const std::string& url)
{
    // The URL parser escapes what a URL must not contain: a path "/a b" becomes "/a%20b". Text
    // that it cannot parse goes on unchanged, and the request fails or succeeds with it.
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
    char* pEscaped = nullptr;
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(),
                     CURLU_URLENCODE | CURLU_ALLOW_SPACE | CURLU_NON_SUPPORT_SCHEME) ||
        curl_url_get(parts.get(), CURLUPART_URL, &pEscaped, 0))
        return url;
    const std::string result = pEscaped;
    curl_free(pEscaped);
    return result;
}

}   // namespace

std::string HttpResponse::GetHeader(const std::string& name) const
{
    // The first matching line wins. The colon is part of the comparison, so asking for "Content"
    // does not find "Content-Type".
    for (size_t nStart = 0, nEnd; (nEnd = m_headers.find('\n', nStart)) != m_headers.npos; nStart = nEnd + 1)
    {
        if (strncasecmp(&m_headers[nStart], (name + ":").c_str(), name.size() + 1) != 0)
            continue;
        // The line feed stops this search too, so a header without a value gives nValueStart ==
        // nEnd and an empty result.
        const size_t nValueStart = m_headers.find_first_not_of(" \t", nStart + name.size() + 1);
        return m_headers.substr(nValueStart, nEnd - nValueStart);
    }
    return {};
}

HttpTransfer::HttpTransfer(CURLM* pMulti, const Interruption& interruption, const HttpRequest& request)
    : m_pMulti(pMulti), m_interruption(interruption), m_request(request)
{
}

HttpTransfer::~HttpTransfer()
{
    // The handle must leave the loop before m_curl's own destructor frees it, and the loop lives
    // on for the next transfer.
    curl_multi_remove_handle(m_pMulti, m_curl.get());
}

bool HttpTransfer::Start()
{
    CURL* pCurl = m_curl.get();
    // libcurl copies strings given as options, so temporaries will do here. A header list is not
    // copied, which is why m_headers is a member.
    curl_easy_setopt(pCurl, CURLOPT_URL, EscapeURL(m_request.m_url).c_str());
    // EscapeURL lets unknown schemes through; they are refused here, for the first URL and for
    // redirect targets alike.
    curl_easy_setopt(pCurl, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(pCurl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(pCurl, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(pCurl, CURLOPT_MAXREDIRS, 20L);
    curl_easy_setopt(pCurl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(pCurl, CURLOPT_QUICK_EXIT, 1L);   // closing does not wait for a name server
    curl_easy_setopt(pCurl, CURLOPT_HEADERFUNCTION, OnHeader);
    curl_easy_setopt(pCurl, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(pCurl, CURLOPT_WRITEFUNCTION, OnBody);
    curl_easy_setopt(pCurl, CURLOPT_WRITEDATA, this);
    if (!m_request.m_userAgent.empty())
        curl_easy_setopt(pCurl, CURLOPT_USERAGENT, m_request.m_userAgent.c_str());
    // A start of 500 asks for "500-", everything from byte 500 on. For 0 no range is sent, so the
    // usual answer is 200 rather than 206.
    if (m_request.m_nStart > 0)
        curl_easy_setopt(pCurl, CURLOPT_RANGE, (std::to_string(m_request.m_nStart) + "-").c_str());
    SetMethod();
    SetHeaders();
    curl_multi_add_handle(m_pMulti, pCurl);
    FillBuffer();
    TakeResponse();
    // An empty body counts as an answer if its headers are complete. A time-out or interruption
    // before the first byte does not.
    return m_bHeadersComplete && (m_bDone || !m_buffer.empty());
}

void HttpTransfer::SetMethod()
{
    CURL* pCurl = m_curl.get();
    const std::string& method = m_request.m_method;
    if (method == "GET")
        return;
    if (method == "HEAD")
    {
        curl_easy_setopt(pCurl, CURLOPT_NOBODY, 1L);
        return;
    }
    // Unlike a POST, an upload keeps its method when it is redirected.
    const bool bPost = method == "POST";
    // libcurl sends an upload as PUT; other methods replace that word by CURLOPT_CUSTOMREQUEST
    // below.
    curl_easy_setopt(pCurl, bPost ? CURLOPT_POST : CURLOPT_UPLOAD, 1L);
    curl_easy_setopt(pCurl, bPost ? CURLOPT_POSTFIELDSIZE_LARGE : CURLOPT_INFILESIZE_LARGE,
                     static_cast<curl_off_t>(m_request.m_nBodySize));
    curl_easy_setopt(pCurl, CURLOPT_READFUNCTION, OnUpload);
    curl_easy_setopt(pCurl, CURLOPT_READDATA, this);
    curl_easy_setopt(pCurl, CURLOPT_SEEKFUNCTION, OnRewind);
    curl_easy_setopt(pCurl, CURLOPT_SEEKDATA, this);
    if (!bPost && method != "PUT")
        curl_easy_setopt(pCurl, CURLOPT_CUSTOMREQUEST, method.c_str());
}

void HttpTransfer::SetHeaders()
{
    const auto append = [this](const char* pLine)
    {
        curl_slist* pList = curl_slist_append(m_headers.get(), pLine);
        // libcurl returns the head of the list, which stays the same when a line is added. Without
        // the release, reset would free the very list it is to keep.
        m_headers.release();
        m_headers.reset(pList);
    };
    append("Expect:");   // no waiting for leave to send the body
    for (const std::string& line : m_request.m_headers)
    {
        // The body's true length is sent anyway, and after a redirect to a GET a stale one would stall the server.
        if (!StartsWithNoCase(line, "Content-Length:"))
            append(line.c_str());
    }
    curl_easy_setopt(m_curl.get(), CURLOPT_HTTPHEADER, m_headers.get());
}

int HttpTransfer::Read(char* pData, int nBytes)
{
    int nDone = 0;
    while (nDone < nBytes && FillBuffer())
    {
        const size_t nPiece = std::min(size_t(nBytes - nDone), m_buffer.size() - m_nTaken);
        std::memcpy(pData + nDone, m_buffer.data() + m_nTaken, nPiece);
        m_nTaken += nPiece;
        nDone += static_cast<int>(nPiece);
    }
    const bool bComplete = m_bDone && !m_bFailed;
    // If 10 bytes are wanted and the line breaks after 4, this call returns 4 and the next one -1.
    return nDone > 0 || nBytes <= 0 || bComplete ? nDone : -1;
}

bool HttpTransfer::StepBack(int64_t nBytes)
{
    // Only bytes still in m_buffer can come back. FillBuffer drops them when it has to fetch more,
    // so the reach is at most what was taken since then.
    if (nBytes > int64_t(m_nTaken))
        return false;
    m_nTaken -= size_t(nBytes);
    return true;
}

// Waits until the buffer holds something to read. False when nothing more comes.
bool HttpTransfer::FillBuffer()
{
    using Clock = std::chrono::steady_clock;
    // Zero or less means a year. The time-out limits a standstill, not the whole transfer.
    const auto timeout = m_request.m_timeout.count() > 0 ? m_request.m_timeout : std::chrono::hours(24 * 365);
    auto deadline = Clock::now() + timeout;
    while (!m_interruption.IsRaised())
    {
        if (m_nTaken < m_buffer.size())
            return true;
        // Cleared no sooner than the next byte is needed, which keeps the last bytes for StepBack.
        m_buffer.clear();
        m_nTaken = 0;
        if (m_bDone)
            return false;

        const int64_t nMoved = m_nMoved;
        Advance();
        // Data that came together with the end is handed out in the next round, before m_bDone is
        // looked at.
        if (m_bDone || !m_buffer.empty())
            continue;
        const auto now = Clock::now();
        // Headers, body and upload all count as movement: with a time-out of 20 seconds, one byte
        // every 15 seconds keeps the transfer alive.
        if (m_nMoved != nMoved)
            deadline = now + timeout;
        if (now >= deadline)
            return false;
        // Rounded up, since a remainder of 0.4 ms would otherwise poll with 0 and spin. The cap of
        // a minute keeps the value within an int, which a year in milliseconds exceeds; the loop
        // simply polls again.
        const auto nLeft = std::chrono::ceil<std::chrono::milliseconds>(deadline - now).count();
        curl_multi_poll(m_pMulti, nullptr, 0, static_cast<int>(std::min<int64_t>(nLeft, 60000)), nullptr);
    }
    return false;
}

void HttpTransfer::Advance()
{
    int nRunning = 0, nLeft = 0;
    const CURLMcode result = curl_multi_perform(m_pMulti, &nRunning);
    m_bDone = result != CURLM_OK || nRunning == 0;
    // Whether the transfer went well is told only by its message, not by the count of running
    // handles.
    while (const CURLMsg* pMessage = curl_multi_info_read(m_pMulti, &nLeft))
        m_bFailed |= pMessage->msg == CURLMSG_DONE && pMessage->data.result != CURLE_OK;
}

void HttpTransfer::TakeResponse()
{
    long nStatus = 0;
    curl_off_t nLength = -1;
    const char* pURL = nullptr;
    curl_easy_getinfo(m_curl.get(), CURLINFO_RESPONSE_CODE, &nStatus);
    curl_easy_getinfo(m_curl.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &nLength);
    curl_easy_getinfo(m_curl.get(), CURLINFO_EFFECTIVE_URL, &pURL);
    m_response.m_nStatus = static_cast<int>(nStatus);
    m_response.m_nLength = nLength;
    // A server that ignores the range answers 200 with the whole resource, and m_nStart then stays
    // 0.
    if (nStatus == 206)
        TakeRange();
    m_response.m_location = pURL ? pURL : m_request.m_url;
    // A redirect to another scheme is not followed; the caller may know what to do with it.
    const std::string target = m_response.GetHeader("Location");
    if (nStatus >= 300 && nStatus < 400 && target.find("://") != target.npos)
        m_response.m_location = target;
}

// "bytes 500-999/1234", or "bytes 500-999/*"
void HttpTransfer::TakeRange()
{
    // Without a usable Content-Range the requested start is taken as granted, and the length stays
    // that of Content-Length.
    m_response.m_nStart = m_request.m_nStart;
    const std::string range = m_response.GetHeader("Content-Range");
    const size_t nFirst = range.find_first_of("0123456789"), nSlash = range.find('/');
    if (nFirst > nSlash || nSlash == range.npos)
        return;
    m_response.m_nStart = std::atoll(&range[nFirst]);
    // The length runs to the end of the resource, not of the part: "bytes 500-999/1234" gives 1234
    // - 500 = 734.
    m_response.m_nLength = std::max<int64_t>(std::atoll(&range[nSlash + 1]) - m_response.m_nStart, -1);
}

size_t HttpTransfer::OnHeader(char* pData, size_t nSize, size_t nCount, void* pThis) noexcept
{
    auto* pTransfer = static_cast<HttpTransfer*>(pThis);
    // An exception must not pass through libcurl's C code. Returning 0 instead makes it end the
    // transfer with an error.
    return Guard<size_t>(0, [&] { return pTransfer->TakeHeader(std::string(pData, nSize * nCount)); });
}

// Takes one line; another result than its length ends the transfer.
size_t HttpTransfer::TakeHeader(const std::string& line)
{
    m_nMoved += static_cast<int64_t>(line.size());
    std::string& headers = m_response.m_headers;
    if (line.starts_with("HTTP/"))
    {
        // A status line starts a new response, after a redirect for instance, so the headers of
        // the one before are dropped.
        headers.clear();
        m_bHeadersComplete = false;
        return line.size();
    }
    if (m_bHeadersComplete)   // a trailer behind the body
        return line.size();
    const std::string text = line.substr(0, line.find_first_of("\r\n"));
    // The empty line that closes the headers is noted here but not stored.
    m_bHeadersComplete = text.empty();
    if (!text.empty())
        headers += text + '\n';
    return headers.size() <= MAX_HEADERS ? line.size() : 0;
}

size_t HttpTransfer::OnBody(char* pData, size_t nSize, size_t nCount, void* pThis) noexcept
{
    auto* pTransfer = static_cast<HttpTransfer*>(pThis);
    pTransfer->m_nMoved += static_cast<int64_t>(nSize * nCount);
    const auto append = [&] { return pTransfer->m_buffer.append(pData, nSize * nCount), nSize * nCount; };
    return Guard<size_t>(0, append);
}

size_t HttpTransfer::OnUpload(char* pData, size_t nSize, size_t nCount, void* pThis) noexcept
{
    auto* pTransfer = static_cast<HttpTransfer*>(pThis);
    const int64_t nLeft = pTransfer->m_request.m_nBodySize - pTransfer->m_nUploaded;
    // Answering 0 tells libcurl that the body is complete. It also covers a request without a
    // body, whose pointer may be null.
    if (nLeft <= 0)
        return 0;
    const size_t nBytes = std::min(size_t(nLeft), nSize * nCount);
    std::memcpy(pData, static_cast<const char*>(pTransfer->m_request.m_pBody) + pTransfer->m_nUploaded, nBytes);
    pTransfer->m_nUploaded += int64_t(nBytes);
    pTransfer->m_nMoved += int64_t(nBytes);
    return nBytes;
}

// A redirect may ask for the body once more.
int HttpTransfer::OnRewind(void* pThis, curl_off_t nOffset, int nOrigin) noexcept
{
    auto* pTransfer = static_cast<HttpTransfer*>(pThis);
    // An offset equal to the size is valid and leaves nothing to send. m_nMoved is not set back,
    // as it measures activity and not a position.
    if (nOrigin != SEEK_SET || nOffset < 0 || nOffset > pTransfer->m_request.m_nBodySize)
        return CURL_SEEKFUNC_CANTSEEK;
    pTransfer->m_nUploaded = nOffset;
    return CURL_SEEKFUNC_OK;
}
