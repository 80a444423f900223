#include "KxCoreLib/formats/KxXMLDocument.h"

int KxXMLDocument::DecodeUTF16Char(const wchar_t*& pText)
{
    const int nFirst = *pText++;
    if (nFirst < 0xD800 || nFirst > 0xDFFF)
        return nFirst;
    if (!*pText)
        return -1;
    const int nSecond = *pText++;
    return ((nFirst & 0x3FF) << 10 | (nSecond & 0x3FF)) + 0x10000;
}

void KxXMLDocument::EncodeUTF16Char(int nChar, wchar_t* pBuffer, int& nCount)
{
    const bool bPair = nChar > 0xFFFF;
    if (pBuffer && bPair)
    {
        pBuffer[nCount] = 0xD800 | ((nChar - 0x10000) >> 10 & 0x3FF);
        pBuffer[nCount + 1] = 0xDC00 | (nChar & 0x3FF);
    }
    else if (pBuffer)
        pBuffer[nCount] = nChar;
    nCount += bPair ? 2 : 1;
}

static int GetUTF8Length(int nChar)
{
    return nChar < 0x80 ? 1 : nChar < 0x800 ? 2 : nChar < 0x10000 ? 3 : 4;
}

void KxXMLDocument::EncodeUTF8Char(int nChar, char* pBuffer, int& nCount)
{
    constexpr int LEAD_MARKS[] = {0, 0, 0xC0, 0xE0, 0xF0};
    const int nLength = GetUTF8Length(nChar);
    for (int n = nLength - 1; pBuffer && n > 0; n--, nChar >>= 6)
        pBuffer[nCount + n] = char(0x80 | (nChar & 0x3F));
    if (pBuffer)
        pBuffer[nCount] = char(LEAD_MARKS[nLength] | nChar);
    nCount += nLength;
}

// Bytes of the sequence that this one begins; 0 when it begins none.
static int GetSequenceLength(unsigned char nLead)
{
    return nLead < 0x80 ? 1 : nLead < 0xC0 ? 0 : nLead < 0xE0 ? 2 : nLead < 0xF0 ? 3 : nLead < 0xF8 ? 4 : 0;
}

int KxXMLDocument::DecodeUTF8Char(const char*& pText)
{
    const unsigned char nLead = static_cast<unsigned char>(*pText++);
    const int nLength = GetSequenceLength(nLead);
    if (nLength < 2)
        return nLength == 1 ? nLead : -1;
    int nChar = nLead & (0x7F >> nLength);
    for (int n = 1; n < nLength; n++)
    {
        if (!(*pText & 0x80))
            return -1;
        nChar = nChar << 6 | (*pText++ & 0x3F);
    }
    return nChar;
}

// Gives the bytes written or needed. A terminator follows when there is room.
int KxXMLDocument::EncodeUTF8(const wchar_t* pText, char* pBuffer, int nSize)
{
    int nCount = 0;
    while (*pText)
    {
        const int nChar = DecodeUTF16Char(pText);
        const int nValid = nChar < 0 ? '?' : nChar;
        if (pBuffer && nCount + GetUTF8Length(nValid) > nSize)
            return nCount;
        EncodeUTF8Char(nValid, pBuffer, nCount);
    }
    if (pBuffer && nCount < nSize)
        pBuffer[nCount] = 0;
    return nCount;
}

// Gives the bytes read, or without a buffer the units needed. A terminator ends the text and is written too.
int KxXMLDocument::DecodeUTF8(const char* pText, int nLength, wchar_t* pBuffer)
{
    const char* const pStart = pText;
    const char* const pEnd = pText + nLength;
    int nCount = 0;
    while (pText < pEnd && pText + GetSequenceLength(static_cast<unsigned char>(*pText)) <= pEnd)
    {
        if (!*pText)
        {
            if (pBuffer)
                pBuffer[nCount] = 0;
            break;
        }
        const int nChar = DecodeUTF8Char(pText);
        EncodeUTF16Char(nChar < 0 ? '?' : nChar, pBuffer, nCount);
    }
    return pBuffer ? int(pText - pStart) : nCount;
}
