#include "KxCoreLib/formats/CFileLoader.h"
#include "KxCoreLib/formats/CParseJSON.h"
#include "KxCoreLib/formats/CPostData.h"
#include "KxCoreLib/formats/KxQueryMap.h"
#include "KxCoreLib/text/KxEncoding.h"

#include <climits>

namespace
{
constexpr const wchar_t* HEADERS = L"Content-Type: %s\r\nAccept-Encoding: gzip\r\nContent-length: %d";

KxString MakeHeaders(const KxString& contentType, int64_t nSize)
{
    return FormatString(HEADERS, contentType, nSize);
}

int LimitSize(int64_t nSize)
{
    return nSize <= INT_MAX ? int(nSize) : 0;
}
}   // namespace

bool CFileLoader::SetRequestFromMap(const KxQueryMap& items)
{
    KxStringArray list;
    for (int n = 0; n < items.GetCount(); n++)
    {
        list.Add(items.GetKeyAt(n));
        list.Add(items.GetValueAt(n));
    }
    return SetRequest(&list, nullptr, 0, false);
}

bool CFileLoader::SetPostRequest(const void* pData, int nSize, const KxString& method, const KxString& contentType,
                                 bool bCopy)
{
    KxStringArray items;
    items.Add(L"INFO_HEADERS");
    items.Add(MakeHeaders(contentType + L"; charset=UTF-8", nSize));
    items.Add(L"HTTPREQUEST_TYPE");
    items.Add(method);
    return SetRequest(&items, pData, nSize, bCopy);
}

bool CFileLoader::SetEncodedBody(const KxString& text, const wchar_t* pContentType, const wchar_t* pMethod)
{
    const KxStringUTF8 bytes(text);
    const int nSize = LimitSize(WideToUTF8Length(text, false, text.GetLength()));
    return SetPostRequest(bytes, nSize, pMethod, pContentType, true);
}

bool CFileLoader::SetPostText(const KxString& text, const KxString& method)
{
    return SetEncodedBody(text, L"text/xml", method);
}

bool CFileLoader::SetPostJSONValue(const CParseJSON& document, const KxString& method)
{
    return SetPostText(document.GetValue(L""), method);
}

bool CFileLoader::SetPutRequest(const void* pData, int nSize)
{
    KxStringArray items;
    items.Add(L"HTTPREQUEST_TYPE");
    items.Add(L"PUT");
    return SetRequest(&items, pData, nSize, false);
}

bool CFileLoader::SetPutRequest(const KxBuffer& body)
{
    return SetPutRequest(body.IsEmpty() ? nullptr : body.GetData(), LimitSize(body.GetSize()));
}

bool CFileLoader::SetPutXML(const KxString& text)
{
    return SetEncodedBody(text, L"text/xml", L"PUT");
}

bool CFileLoader::SetPostXML(const KxString& text)
{
    return SetEncodedBody(text, L"text/xml", L"POST");
}

bool CFileLoader::SetPostJSON(const KxString& text)
{
    return SetEncodedBody(text, L"application/json", L"POST");
}

bool CFileLoader::SetPostData(CPostData& body, bool /*bFlag*/, bool bCopy)
{
    if (body.IsMultipart())
        body.AppendDelimiter(true);
    const KxBuffer& bytes = body.GetBuffer();
    const int nSize = LimitSize(bytes.GetSize());
    KxStringArray items;
    items.Add(L"INFO_HEADERS");
    items.Add(MakeHeaders(body.IsMultipart() ? L"multipart/form-data; boundary=" + body.GetBoundary()
                                             : KxString(L"application/x-www-form-urlencoded"),
                          nSize));
    return SetRequest(&items, bytes.IsEmpty() ? nullptr : bytes.GetData(), nSize, bCopy);
}

bool CFileLoader::SetPostForm(const KxQueryMap& fields)
{
    CPostData body(false);
    for (int n = 0; n < fields.GetCount(); n++)
        body.AddField(fields.GetKeyAt(n), fields.GetValueAt(n));
    return SetPostData(body, false, true);
}
