#include "KxCoreLib/text/KxEncoding.h"

#include "KxCoreLib/text/KxOwnedPtr.h"

#include <algorithm>
#include <climits>
#include <cstring>
#include <cwchar>
#include <memory>
#include <utility>

namespace
{

constexpr uint32_t OWNED_ARRAY = KxOwnedPtr<char>::OWNED | KxOwnedPtr<char>::ARRAY;

bool IsContinuation(uint8_t nByte)
{
    return (nByte & 0xC0) == 0x80;
}

// Length of the sequence at pText, of which nAvailable bytes may be read; 0 for one that is cut off or invalid.
int GetSequenceLength(const uint8_t* pText, int64_t nAvailable)
{
    const uint8_t nLead = pText[0];
    if (nLead < 0x80)
        return 1;
    const int nLength = (nLead & 0xE0) == 0xC0 ? 2 : (nLead & 0xF0) == 0xE0 ? 3 : (nLead & 0xF8) == 0xF0 ? 4 : 0;
    if (nLength > nAvailable)
        return 0;
    for (int n = 1; n < nLength; n++)
        if (!IsContinuation(pText[n]))
            return 0;
    return nLength;
}

// Whether eight bytes of plain ASCII follow, which most texts consist of.
bool IsAsciiRun(const uint8_t* pText, const uint8_t* pEnd)
{
    if (pEnd - pText < 8)
        return false;
    uint64_t nBytes;
    memcpy(&nBytes, pText, 8);
    return (nBytes & 0x8080808080808080) == 0;
}

int64_t CountCharacters(const char* pBytes, int64_t nBytes)
{
    const uint8_t* pText = reinterpret_cast<const uint8_t*>(pBytes);
    const uint8_t* const pEnd = pText + nBytes;
    int64_t nCount = 0;
    while (pText < pEnd)
    {
        const bool bRun = IsAsciiRun(pText, pEnd);
        pText += bRun ? 8 : std::max(GetSequenceLength(pText, pEnd - pText), 1);
        nCount += bRun ? 8 : 1;
    }
    return nCount;
}

// A byte that begins no valid sequence becomes the character of its value. Returns the end of what was written.
wchar_t* Decode(const char* pBytes, int64_t nBytes, wchar_t* pOut)
{
    const uint8_t* pText = reinterpret_cast<const uint8_t*>(pBytes);
    const uint8_t* const pEnd = pText + nBytes;
    while (pText < pEnd)
    {
        if (IsAsciiRun(pText, pEnd))
        {
            for (int n = 0; n < 8; n++)
                pOut[n] = pText[n];
            pText += 8;
            pOut += 8;
            continue;
        }
        const int nLength = GetSequenceLength(pText, pEnd - pText);
        switch (nLength)
        {
        case 2:
            *pOut++ = (pText[0] & 0x1F) << 6 | (pText[1] & 0x3F);
            break;
        case 3:
            *pOut++ = (pText[0] & 0x0F) << 12 | (pText[1] & 0x3F) << 6 | (pText[2] & 0x3F);
            break;
        case 4:
            *pOut++ = (pText[0] & 0x07) << 18 | (pText[1] & 0x3F) << 12 | (pText[2] & 0x3F) << 6 | (pText[3] & 0x3F);
            break;
        default:
            *pOut++ = pText[0];
        }
        pText += std::max(nLength, 1);
    }
    return pOut;
}

int64_t GetWideLength(const wchar_t* pText, int nLength)
{
    return nLength < 0 ? int64_t(wcslen(pText)) : nLength;
}

// Bytes up to the first 0 and no more than allowed.
int64_t GetByteLength(const char* pText, int64_t nBytes)
{
    return nBytes < 1 ? 0 : int64_t(strnlen(pText, size_t(nBytes)));
}

uint16_t SwapUnit(uint16_t nUnit)
{
    return __builtin_bswap16(nUnit);
}

uint32_t SwapUnit(wchar_t nUnit)
{
    return __builtin_bswap32(uint32_t(nUnit));
}

// Skips a byte order mark; a reversed one asks for swapping.
template <class UNIT>
void SkipByteOrderMark(const UNIT*& pText, bool& bSwapBytes)
{
    const uint32_t nMark = uint32_t(*pText);
    if (nMark != 0xFEFF && nMark != 0xFFFE)
        return;
    bSwapBytes |= nMark == 0xFFFE;
    pText++;
}

// Units up to the first 0 and no more than allowed; a limit of -1 is none.
template <class UNIT>
int GetUnitCount(const UNIT* pText, int nLimit)
{
    int nCount = 0;
    while (nCount != nLimit && nCount < INT_MAX - 1 && pText[nCount])
        nCount++;
    return nCount;
}

bool IsHighSurrogate(uint32_t ch)
{
    return (ch & 0xFFFFFC00) == 0xD800;
}

bool IsLowSurrogate(uint32_t ch)
{
    return (ch & 0xFFFFFC00) == 0xDC00;
}

}   // namespace

char* WideToLatin1(const wchar_t* pText)
{
    const size_t nSize = wcslen(pText) + 1;
    char* pOut = new char[nSize];
    std::transform(pText, pText + nSize, pOut, [](wchar_t ch) { return unsigned(ch) < 256 ? char(ch) : '?'; });
    return pOut;
}

wchar_t* Latin1ToWide(const char* pText)
{
    const size_t nSize = strlen(pText) + 1;
    wchar_t* pOut = new wchar_t[nSize];
    std::transform(pText, pText + nSize, pOut, [](char ch) { return wchar_t(uint8_t(ch)); });
    return pOut;
}

char* WideToNarrow(const wchar_t* pText, unsigned)
{
    return pText ? WideToLatin1(pText) : nullptr;
}

wchar_t* NarrowToWide(const char* pText)
{
    return pText ? Latin1ToWide(pText) : nullptr;
}

int UTF8SequenceLength(const char* pText, int nInvalid)
{
    // The terminator ends every test, so four bytes may be looked at.
    const int nLength = GetSequenceLength(reinterpret_cast<const uint8_t*>(pText), 4);
    return nLength ? nLength : nInvalid;
}

int UTF8CharacterCount(const char* pText)
{
    return int(CountCharacters(pText, int64_t(strlen(pText))));
}

int UTF8ToWideLength(const char* pText, int nBytes)
{
    return nBytes == -1 ? UTF8CharacterCount(pText) : int(CountCharacters(pText, GetByteLength(pText, nBytes)));
}

int64_t WideToUTF8Length(const wchar_t* pText, bool bCountTerminator, int nLength)
{
    const int64_t nCount = GetWideLength(pText, nLength);
    int64_t nBytes = nCount + bCountTerminator;
    for (int64_t n = 0; n < nCount; n++)
    {
        const uint32_t ch = uint32_t(pText[n]);
        nBytes += (ch > 0x7F) + (ch > 0x7FF) + (ch > 0xFFFF);
    }
    return nBytes;
}

void WideToUTF8(const wchar_t* pText, char* pOut, bool bAppendTerminator, int nLength)
{
    const wchar_t* const pEnd = pText + GetWideLength(pText, nLength);
    for (; pText < pEnd; pText++)
    {
        const uint32_t ch = uint32_t(*pText);
        if (ch <= 0x7F)
        {
            *pOut++ = char(ch);
            continue;
        }
        if (ch <= 0x7FF)
            *pOut++ = char(0xC0 | ch >> 6);
        else
        {
            if (ch <= 0xFFFF)
                *pOut++ = char(0xE0 | ch >> 12);
            else
            {
                *pOut++ = char(0xF0 | (ch >> 18 & 0x07));
                *pOut++ = char(0x80 | (ch >> 12 & 0x3F));
            }
            *pOut++ = char(0x80 | (ch >> 6 & 0x3F));
        }
        *pOut++ = char(0x80 | (ch & 0x3F));
    }
    if (bAppendTerminator)
        *pOut = 0;
}

char* WideToUTF8Alloc(const wchar_t* pText, int nLength)
{
    if (!pText)
        return nullptr;
    char* pOut = new char[size_t(WideToUTF8Length(pText, true, nLength))];
    WideToUTF8(pText, pOut, true, nLength);
    return pOut;
}

char* NarrowToUTF8Alloc(const char* pText)
{
    const std::unique_ptr<wchar_t[]> pWide(NarrowToWide(pText));
    return WideToUTF8Alloc(pWide.get(), -1);
}

void UTF8ToWide(const char* pText, wchar_t* pOut, bool bAppendTerminator)
{
    pOut = Decode(pText, int64_t(strlen(pText)), pOut);
    if (bAppendTerminator)
        *pOut = 0;
}

wchar_t* UTF8ToWideAlloc(const char* pText)
{
    if (!pText)
        return nullptr;
    wchar_t* pOut = new wchar_t[size_t(UTF8CharacterCount(pText)) + 1];
    UTF8ToWide(pText, pOut, true);
    return pOut;
}

char* UTF8ToNarrowAlloc(const char* pText)
{
    const std::unique_ptr<wchar_t[]> pWide(UTF8ToWideAlloc(pText));
    return WideToNarrow(pWide.get(), 0);
}

void UTF8ToWideWithLength(const char* pText, int nBytes, wchar_t* pOut, bool bAppendTerminator)
{
    pOut = Decode(pText, GetByteLength(pText, nBytes), pOut);
    if (bAppendTerminator)
        *pOut = 0;
}

uint16_t* WideToUTF16Alloc(const wchar_t* pText, int nLength, int64_t* pUnits)
{
    const int64_t nCount = GetWideLength(pText, nLength);
    const auto needsPair = [](wchar_t ch) { return uint32_t(ch) > 0xFFFF; };
    const int64_t nUnits = nCount + std::count_if(pText, pText + nCount, needsPair);
    uint16_t* const pResult = new uint16_t[size_t(nUnits) + 1];
    uint16_t* pOut = pResult;
    for (int64_t n = 0; n < nCount; n++)
    {
        const uint32_t ch = uint32_t(pText[n]);
        if (ch <= 0xFFFF)
        {
            *pOut++ = uint16_t(ch);
            continue;
        }
        *pOut++ = uint16_t(0xD800 + ((ch - 0x10000) >> 10 & 0x3FF));
        *pOut++ = uint16_t(0xDC00 + (ch & 0x3FF));
    }
    *pOut = 0;
    if (pUnits)
        *pUnits = nUnits;
    return pResult;
}

int JoinSurrogates(wchar_t* pText, int nLength)
{
    int nOut = 0;
    for (int n = 0; n < nLength; n++)
    {
        uint32_t ch = uint32_t(pText[n]);
        if (IsHighSurrogate(ch) && n + 1 < nLength && IsLowSurrogate(uint32_t(pText[n + 1])))
            ch = 0x10000 + ((ch & 0x3FF) << 10) + (uint32_t(pText[++n]) & 0x3FF);
        pText[nOut++] = wchar_t(ch);
    }
    return nOut;
}

KxStringUTF16::KxStringUTF16(const KxString& text) : KxConvertedText(WideToUTF16Alloc(text, text.GetLength())) {}

void KxString::Set(const wchar_t* pText, int nLength, bool bDetectByteOrder, bool bSwapBytes)
{
    if (!pText || nLength == 0 || !*pText)
        return Empty();
    if (OwnsText(pText))
    {
        KxString copy;
        copy.Set(pText, nLength, bDetectByteOrder, bSwapBytes);
        *this = std::move(copy);
        return;
    }
    if (bDetectByteOrder)
        SkipByteOrderMark(pText, bSwapBytes);
    const int nCount = nLength < 0 ? int(wcslen(pText)) : int(wcsnlen(pText, size_t(nLength)));
    if (nCount == 0)
        return Empty();

    wchar_t* pOut = GetBuffer(nCount, true, false);
    if (bSwapBytes)
        std::transform(pText, pText + nCount, pOut, [](wchar_t ch) { return wchar_t(SwapUnit(ch)); });
    else
        wmemcpy(pOut, pText, size_t(nCount));
    ReleaseBuffer(nCount);
}

void KxString::SetNarrow(const char* pText, int nLength, bool bStopAtNul)
{
    if (!pText)
        return Empty();
    if (nLength < 0)
        nLength = int(strlen(pText));
    else if (bStopAtNul)
        nLength = int(strnlen(pText, size_t(nLength)));
    if (nLength == 0)
        return Empty();
    std::transform(pText, pText + nLength, GetBuffer(nLength, true, false),
                   [](char ch) { return wchar_t(uint8_t(ch)); });
    ReleaseBuffer(nLength);
}

void KxString::SetUTF8(const char* pText)
{
    SetUTF8WithLength(pText, INT_MAX);
}

void KxString::SetUTF8WithLength(const char* pText, int nBytes)
{
    const int nCount = pText ? int(GetByteLength(pText, nBytes)) : 0;
    if (nCount == 0)
        return Empty();
    // Short texts are not worth counting first: there are never more characters than bytes.
    constexpr int SHORT_TEXT = 260;
    const int nRoom = nCount <= SHORT_TEXT ? nCount : int(CountCharacters(pText, nCount));
    wchar_t* pOut = GetBuffer(nRoom, true, false);
    ReleaseBuffer(int(Decode(pText, nCount, pOut) - pOut));
}

void KxString::SetUTF16(const uint16_t* pText, int nLength, bool bDetectByteOrder, bool bSwapBytes)
{
    if (!pText || nLength == 0 || !*pText)
        return Empty();
    if (bDetectByteOrder)
        SkipByteOrderMark(pText, bSwapBytes);
    const int nCount = GetUnitCount(pText, nLength);
    if (nCount == 0)
        return Empty();
    wchar_t* pOut = GetBuffer(nCount, true, false);
    if (bSwapBytes)
        std::transform(pText, pText + nCount, pOut, [](uint16_t nUnit) { return wchar_t(SwapUnit(nUnit)); });
    else
        std::copy(pText, pText + nCount, pOut);
    ReleaseBuffer(JoinSurrogates(pOut, nCount));
}

void KxString::SetUTF8FromByteString(const KxString& bytes)
{
    const size_t nSize = size_t(bytes.GetLength()) + 1;
    const std::unique_ptr<char[]> pBytes(new char[nSize]);
    std::transform(bytes.GetText(), bytes.GetText() + nSize, pBytes.get(), [](wchar_t ch) { return char(ch); });
    SetUTF8(pBytes.get());
}

KxString& KxString::AssignDeepCopy(const KxString& src)
{
    Set(src);
    return *this;
}

void KxString::ToNarrow(KxOwnedPtr<char>& out, unsigned nCodePage) const
{
    out.Set(WideToNarrow(m_pText, nCodePage), OWNED_ARRAY);
}

void KxString::ToUTF8(KxOwnedPtr<char>& out) const
{
    out.Set(WideToUTF8Alloc(m_pText, -1), OWNED_ARRAY);
}

void KxString::ToUTF16(KxOwnedPtr<uint16_t>& out) const
{
    out.Set(WideToUTF16Alloc(m_pText, GetLength()), OWNED_ARRAY);
}

void KxString::ToWideCopy(KxOwnedPtr<wchar_t>& out) const
{
    out.Set(CopyToNewArray(), OWNED_ARRAY);
}

KxString KxString::ToUTF8ByteString() const
{
    const std::unique_ptr<char[]> pBytes(WideToUTF8Alloc(m_pText, -1));
    KxString result;
    result.SetNarrow(pBytes.get());
    return result;
}

char* KxString::CopyToNarrow() const
{
    return WideToNarrow(m_pText, 0);
}

void KxString::MakePrintableASCII()
{
    const int nLength = int(wcslen(m_pText));
    wchar_t* pText = GetBuffer(nLength, false, true);
    std::replace_if(
        pText, pText + nLength, [](wchar_t ch) { return ch < ' ' || ch > '~'; }, L'?');
    ReleaseBuffer(nLength);
}
