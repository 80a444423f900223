#include "KxCoreLib/formats/CFileLoader.h"
#include "KxCoreLib/formats/CParseJSON.h"
#include "KxCoreLib/formats/CPostData.h"
#include "KxCoreLib/formats/KxQueryMap.h"
#include "KxCoreLib/text/KxEncoding.h"

namespace
{
constexpr const wchar_t* HEADERS = L"Content-Type: %s\r\nAccept-Encoding: gzip\r\nContent-length: %d";

KxString MakeHeaders(const KxString& contentType, int64_t nSize)
{
    return FormatString(HEADERS, contentType, nSize);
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

bool CFileLoader::SetPostRequest(const void* pData, int64_t nSize, const KxString& method, const KxString& contentType,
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
    return SetPostRequest(bytes, WideToUTF8Length(text, false, text.GetLength()), pMethod, pContentType, true);
}

bool CFileLoader::SetPostText(const KxString& text, const KxString& method)
{
    return SetEncodedBody(text, L"text/xml", method);
}

bool CFileLoader::SetPostJSONValue(const CParseJSON& document, const KxString& method)
{
    return SetPostText(document.GetValue(L""), method);
}

bool CFileLoader::SetPutRequest(const void* pData, int64_t nSize)
{
    KxStringArray items;
    items.Add(L"HTTPREQUEST_TYPE");
    items.Add(L"PUT");
    return SetRequest(&items, pData, nSize, false);
}

bool CFileLoader::SetPutRequest(const KxBuffer& body)
{
    return SetPutRequest(body.IsEmpty() ? nullptr : body.GetData(), body.GetSize());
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
    KxStringArray items;
    items.Add(L"INFO_HEADERS");
    items.Add(MakeHeaders(body.IsMultipart() ? L"multipart/form-data; boundary=" + body.GetBoundary()
                                             : KxString(L"application/x-www-form-urlencoded"),
                          bytes.GetSize()));
    return SetRequest(&items, bytes.IsEmpty() ? nullptr : bytes.GetData(), bytes.GetSize(), bCopy);
}

bool CFileLoader::SetPostForm(const KxQueryMap& fields)
{
    CPostData body(false);
    for (int n = 0; n < fields.GetCount(); n++)
        body.AddField(fields.GetKeyAt(n), fields.GetValueAt(n));
    return SetPostData(body);
}
