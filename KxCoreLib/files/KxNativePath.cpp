#include "KxCoreLib/files/KxNativePath.h"

#include "KxCoreLib/text/KxEncoding.h"

#include <cstring>

// The character that stands for one byte which is no UTF-8.
static constexpr wchar_t ESCAPED_BYTES = 0xDC00;

static bool IsEscapedByte(wchar_t ch)
{
    return ch >= ESCAPED_BYTES + 0x80 && ch <= ESCAPED_BYTES + 0xFF;
}

KxNativePath::KxNativePath(const KxString& path)
{
    const wchar_t* const pEnd = path.GetText() + path.GetLength();
    for (const wchar_t* pText = path; pText < pEnd;)
    {
        const wchar_t* pRunEnd = pText;
        while (pRunEnd < pEnd && !IsEscapedByte(*pRunEnd))
            pRunEnd++;
        if (const int nRun = int(pRunEnd - pText))
        {
            const size_t nBefore = m_bytes.size();
            m_bytes.resize(nBefore + size_t(WideToUTF8Length(pText, false, nRun)));
            WideToUTF8(pText, &m_bytes[nBefore], false, nRun);
        }
        for (pText = pRunEnd; pText < pEnd && IsEscapedByte(*pText); pText++)
            m_bytes += char(*pText - ESCAPED_BYTES);
    }
    // The system would stop at a 0 and act on another file.
    if (m_bytes.find('\0') != std::string::npos)
        m_bytes.clear();
}

// Reads one character strictly: no surrogates and no longer form than needed, since each would have a second spelling.
static int ReadCharacter(const uint8_t* pBytes, wchar_t& ch)
{
    static constexpr wchar_t aSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const uint8_t nLead = pBytes[0];
    const int nLength = nLead < 0xC0 ? 0 : nLead < 0xE0 ? 2 : nLead < 0xF0 ? 3 : nLead < 0xF8 ? 4 : 0;
    ch = nLead & (0x7F >> nLength);
    for (int n = 1; n < nLength; n++)
    {
        if ((pBytes[n] & 0xC0) != 0x80)
            return 0;
        ch = ch << 6 | (pBytes[n] & 0x3F);
    }
    const bool bSurrogate = ch >= 0xD800 && ch < 0xE000;
    return ch < aSmallest[nLength] || ch > 0x10FFFF || bSurrogate ? 0 : nLength;
}

KxString KxNativePath::ToText(const char* pBytes)
{
    KxString text;
    const size_t nBytes = strlen(pBytes);
    wchar_t* const pOut = text.GetNewBuffer(int(nBytes));
    int nLength = 0;
    for (const uint8_t* p = reinterpret_cast<const uint8_t*>(pBytes); *p; nLength++)
    {
        wchar_t ch = *p;
        const int nSequence = *p < 0x80 ? 1 : ReadCharacter(p, ch);
        pOut[nLength] = nSequence > 0 ? ch : ESCAPED_BYTES + *p;
        p += nSequence > 0 ? nSequence : 1;
    }
    text.ReleaseBuffer(nLength);
    return text;
}
