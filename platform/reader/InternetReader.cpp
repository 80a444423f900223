/*
 * Presents an HTTP resource as a stream with a position, renewing the transfer behind it when
 * needed. Seek only records m_nPosition; the next Read lets MoveStream bring m_nStreamPosition
 * there by stepping back in the buffer, reading over bytes or calling RequestPart. ReadStream
 * delivers the bytes and asks for the rest when an answer ends early. The transfers share m_multi
 * one after another, and m_mutex is held during network waits, so Close and Abort raise
 * m_interruption before or without taking it. Open has to succeed before Read or Seek can.
 */
#include "platform/reader/InternetReader.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>

namespace
{

// Reading over this much is quicker than asking the server for another part.
constexpr int64_t NEAR = 256 * 1024;

std::vector<std::string> SplitLines(const std::string& text)
{
    std::vector<std::string> lines;
    // Empty lines vanish: "A: 1\r\n\r\nB: 2" gives two entries. A last line without a line end
    // runs to the end of the text.
    for (size_t nStart = 0; (nStart = text.find_first_not_of("\r\n", nStart)) != text.npos;)
    {
        const size_t nEnd = std::min(text.find_first_of("\r\n", nStart), text.size());
        lines.push_back(text.substr(nStart, nEnd - nStart));
        nStart = nEnd;
    }
    return lines;
}

// Some servers tell no date.
std::string GetVersion(const HttpResponse& response)
{
    const std::string date = response.GetHeader("Last-Modified");
    return date.empty() ? response.GetHeader("ETag") : date;
}

}   // namespace

bool InternetReader::Open()
{
    const std::lock_guard lock(m_mutex);
    // The old transfer goes first, so a failed Open leaves the reader closed.
    m_pTransfer.reset();
    return Guard(false, [this] { return SendRequest(); });
}

bool InternetReader::SendRequest()
{
    const HttpRequest request = MakeRequest();
    auto transfer = std::make_unique<HttpTransfer>(m_multi.get(), m_interruption, request);
    const bool bAnswered = transfer->Start();
    // Kept even when the request fails, so that GetInfo can tell the status and headers of a
    // refusal.
    m_response = transfer->GetResponse();
    if (!bAnswered || !IsWanted(m_response.m_nStatus))
        return false;
    const bool bPart = m_response.m_nStatus == 206;
    // Repeating another method could repeat its effect on the server, so only a GET is sent again.
    m_bCanStartOver = request.m_method == "GET";
    m_bCanStartAnywhere = m_bCanStartOver && (bPart || m_response.GetHeader("Accept-Ranges") == "bytes");
    // Positions count from here. With RANGE_START 500 and an answer of 206 from there, position 0
    // is byte 500; if the server sends everything instead, it is byte 0.
    m_nStart = m_response.m_nStart;
    m_nPosition = m_nStreamPosition = 0;
    m_pTransfer = std::move(transfer);
    return true;
}

// Built afresh for each request, so items and time-out changed after Open apply to the parts
// requested later.
HttpRequest InternetReader::MakeRequest() const
{
    HttpRequest request;
    request.m_url = m_name.m_name;
    if (const std::string method = GetItem(L"HTTPREQUEST_TYPE"); !method.empty())
        request.m_method = method;
    request.m_userAgent = GetItem(L"UserAgent");
    request.m_headers = SplitLines(GetItem(L"INFO_HEADERS"));
    request.m_pBody = m_pPostData;
    request.m_nBodySize = m_nPostSize;
    request.m_nStart = std::atoll(GetItem(L"RANGE_START").c_str());
    request.m_timeout = m_timeout;
    return request;
}

// The items set on the reader come before those that the name carries.
std::string InternetReader::GetItem(const wchar_t* pName) const
{
    for (const ItemMap* pItems : {&m_items, &m_name.m_properties})
    {
        // An item set with an empty value counts as found and hides the one in the name.
        if (const auto found = pItems->find(pName); found != pItems->end())
            return ToUTF8(found->second);
    }
    return {};
}

bool InternetReader::IsWanted(int nStatus) const
{
    // A redirect status that is left over at the end is never accepted, not even with
    // SUCCEED_ON_ERROR.
    return (nStatus >= 200 && nStatus < 300) || (nStatus >= 400 && GetItem(L"SUCCEED_ON_ERROR") == "1");
}

void InternetReader::Close()
{
    // Raised before the lock is taken: a Read in another thread may hold the lock while it waits
    // for the network, and it gives up when it sees this.
    m_interruption.BeginClose();
    curl_multi_wakeup(m_multi.get());
    {
        const std::lock_guard lock(m_mutex);
        m_pTransfer.reset();
    }
    m_interruption.EndClose();
}

bool InternetReader::Abort()
{
    // Takes no lock and so returns at once, while the running operation ends by itself.
    m_interruption.Abort();
    curl_multi_wakeup(m_multi.get());
    return true;
}

int InternetReader::Read(void* pData, int nBytes)
{
    const std::lock_guard lock(m_mutex);
    const auto read = [&]
    {
        if (!m_pTransfer)
            return -1;
        // An untold length is -1, which no position equals.
        if (m_nPosition == m_response.m_nLength)
            return 0;   // there is nothing to ask for
        if (!MoveStream())
            return -1;
        const int nDone = ReadStream(static_cast<char*>(pData), nBytes);
        // Both positions agree again after a read, also after a failed one that moved the stream
        // part of the way.
        m_nPosition = m_nStreamPosition;
        return nDone;
    };
    return Guard(-1, read);
}

// Brings the transfer to the position that Seek has promised.
bool InternetReader::MoveStream()
{
    // Negative means back. From 300 to 100, 200 bytes are stepped back if the buffer still has
    // them; otherwise a new request starts at 100, or at 0 with 100 bytes to skip. Going 300 KiB
    // ahead is worth a request where parts are given out, 100 KiB is read over.
    const int64_t nAhead = m_nPosition - m_nStreamPosition;
    if (nAhead < 0 && m_pTransfer->StepBack(-nAhead))
        m_nStreamPosition = m_nPosition;
    else if ((nAhead < 0 || (nAhead > NEAR && m_bCanStartAnywhere)) &&
             !RequestPart(m_bCanStartAnywhere ? m_nPosition : 0))
        return false;
    char skipped[16384];
    while (m_nStreamPosition < m_nPosition)
    {
        const auto nBytes = static_cast<int>(std::min<int64_t>(m_nPosition - m_nStreamPosition, sizeof(skipped)));
        if (ReadStream(skipped, nBytes) < nBytes)
            return false;
    }
    return true;
}

// As Read. The rest is requested where a server sends only a part of it, or closes the line during a long pause.
int InternetReader::ReadStream(char* pData, int nBytes)
{
    int nDone = 0;
    while (nDone < nBytes && m_nStreamPosition != m_response.m_nLength)
    {
        const int nPiece = m_pTransfer->Read(pData + nDone, nBytes - nDone);
        if (nPiece > 0)
        {
            nDone += nPiece;
            m_nStreamPosition += nPiece;
            continue;
        }
        const HttpResponse& answer = m_pTransfer->GetResponse();
        // A 206 may end before the resource does: after bytes 0-999 of 5000 the stream stands at
        // 1000, and the rest is requested from there.
        if (nPiece == 0 && answer.m_nStatus != 206)
            break;
        // The current answer has delivered nothing from its start on. Asking again could go on
        // forever, so this ends the loop.
        const bool bEmpty = answer.m_nStart == m_nStart + m_nStreamPosition;
        if (bEmpty || !m_bCanStartAnywhere || !RequestPart(m_nStreamPosition))
            return nDone > 0 ? nDone : -1;
    }
    return nDone;
}

// On failure the reader is closed.
bool InternetReader::RequestPart(int64_t nPosition)
{
    HttpRequest request = MakeRequest();
    // Replaces the RANGE_START that MakeRequest took from the items; with m_nStart 500, position
    // 1000 is byte 1500.
    request.m_nStart = m_nStart + nPosition;
    m_pTransfer.reset();   // first: the two would share one loop
    auto transfer = std::make_unique<HttpTransfer>(m_multi.get(), m_interruption, request);
    if (!transfer->Start() || !ContinuesResource(transfer->GetResponse(), nPosition))
        return false;
    // Nothing lies at this position, so it becomes the length. The loops then stop here and the
    // body of the error answer is not taken for data.
    if (transfer->GetResponse().m_nStatus == 416)
        m_response.m_nLength = nPosition;
    m_pTransfer = std::move(transfer);
    m_nStreamPosition = nPosition;
    return true;
}

// Whether this is the part from the position on, or the end of a resource of untold length. After a seek its date does
// not count: some servers tell the time of the request.
bool InternetReader::ContinuesResource(const HttpResponse& part, int64_t nPosition) const
{
    const int64_t nLength = m_response.m_nLength;
    // If the length is known, a refusal before the end contradicts it.
    if (part.m_nStatus == 416)
        return nLength < 0;
    const bool bWhole = part.m_nStatus == m_response.m_nStatus && m_nStart + nPosition == 0;   // no part was asked for
    // The part must start exactly where asked and reach the same end: at position 1000 of 5000,
    // its length has to be 4000 if told. The version is compared only where the stream is
    // continued without a jump.
    return (part.m_nStatus == 206 || bWhole) && part.m_nStart == m_nStart + nPosition &&
           (nLength < 0 || part.m_nLength < 0 || nPosition + part.m_nLength == nLength) &&
           (nPosition != m_nStreamPosition || GetVersion(part) == GetVersion(m_response));
}

int64_t InternetReader::Seek(int64_t nOffset, int nOrigin)
{
    const std::lock_guard lock(m_mutex);
    const int64_t nLength = m_response.m_nLength;
    // Seeking from the end needs a known length; -1 as the base is refused below.
    const int64_t nBase = nOrigin == 0 ? 0 : nOrigin == 1 ? m_nPosition : nLength;
    int64_t nTarget;
    if (!m_pTransfer || nBase < 0 || __builtin_add_overflow(nBase, nOffset, &nTarget) || nTarget < 0)
        return -1;
    // Forward always works by reading over. Back needs parts, or a repeatable request and a target
    // within the first 256 KiB, which are then read again. The end itself is a valid target, and a
    // refused one leaves m_nPosition as it was.
    const bool bReachable = nTarget >= m_nStreamPosition || m_bCanStartAnywhere || (m_bCanStartOver && nTarget <= NEAR);
    if (!bReachable || (nLength >= 0 && nTarget > nLength))
        return -1;
    return m_nPosition = nTarget;
}

int64_t InternetReader::GetLength()
{
    const std::lock_guard lock(m_mutex);
    return m_pTransfer ? m_response.m_nLength : -1;
}

int64_t InternetReader::GetPosition()
{
    const std::lock_guard lock(m_mutex);
    return m_nPosition;
}

bool InternetReader::IsOpen()
{
    const std::lock_guard lock(m_mutex);
    return m_pTransfer != nullptr;
}

wchar_t* InternetReader::GetInfo(const wchar_t* pName)
{
    const std::lock_guard lock(m_mutex);
    const auto copy = [&]
    {
        const std::string value = FindInfo(pName);
        // An unknown name and a missing value both give null.
        return value.empty() ? nullptr : AllocateText(ToWide(value));
    };
    return Guard<wchar_t*>(nullptr, copy);
}

std::string InternetReader::FindInfo(std::wstring_view name) const
{
    if (name == L"Location")
        return m_response.m_location;
    if (name == L"AllHeaders")
        return m_response.m_headers;
    if (name == L"StatusCode")
        return m_response.m_nStatus ? std::to_string(m_response.m_nStatus) : "";
    if (name == L"ContentEncoding")
        return m_response.GetHeader("Content-Encoding");
    if (name == L"ContentType")
        return m_response.GetHeader("Content-Type");
    // For a part this is the length up to the end of the resource, and it may become known only
    // while reading.
    if (name == L"ContentLength")
        return m_response.m_nLength >= 0 ? std::to_string(m_response.m_nLength) : "";
    return {};
}

void InternetReader::SetTimeout(int nMilliseconds)
{
    const std::lock_guard lock(m_mutex);
    // A running transfer keeps the value it was started with.
    m_timeout = std::chrono::milliseconds(nMilliseconds);
}

void InternetReader::SetPostData(const void* pData, int64_t nBytes)
{
    const std::lock_guard lock(m_mutex);
    // Only the pointer is kept, so the data must outlive the requests that send it.
    m_pPostData = pData;
    m_nPostSize = pData ? std::max<int64_t>(nBytes, 0) : 0;
}

void InternetReader::SetRequestItems(const wchar_t* pItems)
{
    const std::lock_guard lock(m_mutex);
    m_items.clear();
    const auto split = [&]
    {
        std::wstringstream items(pItems);
        // The text alternates names and values, "a|1|b|2". In "a|1|b" the second getline fails and
        // leaves value untouched; the clear keeps b from inheriting "1".
        for (std::wstring name, value; std::getline(items, name, L'|'); value.clear())
        {
            std::getline(items, value, L'|');
            m_items[name] = value;
        }
        return true;
    };
    Guard(false, split);
}

void InternetReader::SetRequestItem(const wchar_t* pName, const wchar_t* pValue)
{
    const std::lock_guard lock(m_mutex);
    Guard(false, [&] { return m_items[pName] = pValue, true; });
}
