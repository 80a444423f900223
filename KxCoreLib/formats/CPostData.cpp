#include "KxCoreLib/formats/CPostData.h"

#include "KxCoreLib/formats/CFileLoader.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxEncoding.h"
#include "interfaces/IKxFileTypeService.h"

#include <cstring>

namespace
{
constexpr int GROWTH = 16384;

// A quote or a line end in a name would end it and add headers or parts, so they go as browsers send them.
KxString Quote(const KxString& name)
{
    KxString quoted = name;
    quoted.Replace(L"\"", L"%22");
    quoted.Replace(L"\r", L"%0D");
    quoted.Replace(L"\n", L"%0A");
    return quoted;
}

KxString GetMimeType(const KxString& extension)
{
    IKxFileTypeService* pService = KxTools::GetFileTypeService();
    return pService ? TakeDllText(pService->GetMimeType(extension, 0, 0)) : KxString();
}
}   // namespace

void CPostData::AppendText(const KxString& text)
{
    const int64_t nBytes = WideToUTF8Length(text, false, text.GetLength());
    if (uint8_t* pNext = m_buffer.Extend(nBytes, false, GROWTH))
        WideToUTF8(text, reinterpret_cast<char*>(pNext), false, text.GetLength());
}

void CPostData::AppendDelimiter(bool bFinal)
{
    AppendText(L"--" + m_strBoundary + (bFinal ? L"--\r\n" : L"\r\n"));
}

void CPostData::AppendLineBreak()
{
    AppendText(L"\r\n");
}

void CPostData::AddPart(const KxString& parameters, const KxString& value)
{
    AppendDelimiter(false);
    AppendText(FormatString(L"Content-Disposition: form-data; %s\r\n\r\n%s\r\n", parameters, value));
}

void CPostData::AddField(const KxString& name, const KxString& value)
{
    if (m_bMultipart)
    {
        AddPart(FormatString(L"name=\"%s\"", Quote(name)), value);
        return;
    }
    if (!m_buffer.IsEmpty())
        AppendText(L"&");
    AppendText(name.GetURLEncoded() + L"=" + value.GetURLEncoded());
}

void CPostData::AddFilePart(const KxBuffer& data, const KxString& parameters, const KxString& contentType)
{
    AppendDelimiter(false);
    AppendText(FormatString(L"Content-Disposition: form-data; %s\r\n", parameters));
    if (!contentType.IsEmpty())
        AppendText(FormatString(L"Content-Type: %s\r\n", contentType));
    AppendLineBreak();
    if (uint8_t* pNext = data.IsEmpty() ? nullptr : m_buffer.Extend(data.GetSize(), false, GROWTH))
        memcpy(pNext, data.GetData(), size_t(data.GetSize()));
    AppendLineBreak();
}

bool CPostData::AddFile(const KxString& name, const KxString& path)
{
    const KxFilename file = KxFilename::Find(path);
    KxBuffer data;
    if (!data.Load(file, -1, true))
        return false;
    const int64_t nBefore = m_buffer.GetSize();
    AddFilePart(data, FormatString(L"name=\"%s\"; filename=\"%s\"", Quote(name), Quote(file.GetName(true))),
                GetMimeType(file.GetExtension()));
    return m_buffer.GetSize() - nBefore > data.GetSize();   // else there was no memory for it
}

KxString CPostData::PostAndRead(const KxString& url, int nTimeoutMs, bool bSucceedOnError)
{
    CFileLoader loader;
    loader.SetTimeout(uint32_t(nTimeoutMs));
    loader.SetPostData(*this, true, false);
    if (bSucceedOnError)
        loader.SetItem(L"SUCCEED_ON_ERROR", L"1");
    KxString answer;
    loader.LoadToString(url, answer, 0, false);
    return answer;
}
