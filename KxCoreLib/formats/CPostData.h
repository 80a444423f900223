#pragma once

#include "KxCoreLib/text/KxBuffer.h"

// The body of a POST request, built in memory: parts of a form with a boundary between them, or "name=value&...".
class CPostData
{
public:
    explicit CPostData(bool bMultipart) : m_bMultipart(bMultipart) {}

    bool IsMultipart() const { return m_bMultipart; }
    const KxString& GetBoundary() const { return m_strBoundary; }
    const KxBuffer& GetBuffer() const { return m_buffer; }

    void SetBoundary(const KxString& boundary) { m_strBoundary = boundary; }
    void AppendDelimiter(bool bFinal);
    void AppendLineBreak();
    void AddPart(const KxString& parameters, const KxString& value);
    void AddField(const KxString& name, const KxString& value);
    void AddFilePart(const KxBuffer& data, const KxString& parameters, const KxString& contentType);
    bool AddFile(const KxString& name, const KxString& path);   // a file or a URL

    // Sends the body and returns the answer, which is empty when the transfer failed.
    KxString PostAndRead(const KxString& url, int nTimeoutMs, bool bSucceedOnError);

private:
    void AppendText(const KxString& text);

    KxBuffer m_buffer;
    bool m_bMultipart;
    KxString m_strBoundary{L"--------ieoau._._+2_8_GoodLuck8.3-ds0d0J0S0Kl234324jfLdsjfdAuaoei-----"};
};
