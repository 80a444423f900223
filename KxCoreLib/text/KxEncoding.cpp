/*
 * Converts between the wide characters of KxString, one for each code point, and Latin-1, UTF-8
 * and UTF-16, on plain arrays as well as in the string's own methods. UTF-8 is read by
 * ReadCharacter and written by WriteCharacter, with a shortcut for runs of eight ASCII units;
 * UTF-16 is read by JoinCharacter, with a shortcut for runs of four units without surrogates.
 * Broken input does not fail: a wrong byte becomes the character of its value, and a lone half of
 * a pair is kept. Buffers are mostly measured first and filled afterwards, so measuring and
 * writing must agree on each character.
 */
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

// The character at pText, which moves past it. A byte that begins no whole sequence is the character of its value.
inline wchar_t ReadCharacter(const uint8_t*& pText, const uint8_t* pEnd)
{
    // Each call takes at least one byte and gives one character, so a text never has more
    // characters than bytes. The buffer sizes below rest on that.
    const wchar_t nLead = *pText++;
    if (nLead < 0xC0 || pText == pEnd || !IsContinuation(pText[0]))
        return nLead;
    if (nLead < 0xE0)
        return (nLead & 0x1F) << 6 | (*pText++ & 0x3F);
    // Only the lead byte has been taken when a later byte does not fit, so the bytes after it are
    // read again on their own.
    if (pEnd - pText < 2 || !IsContinuation(pText[1]))
        return nLead;
    const wchar_t nMiddle = (pText[0] & 0x3F) << 6 | (pText[1] & 0x3F);
    // For E2 82 AC the middle part is 0xAC and the lead adds 0x2000, which gives 0x20AC.
    if (nLead < 0xF0)
    {
        pText += 2;
        return (nLead & 0x0F) << 12 | nMiddle;
    }
    if (nLead >= 0xF8 || pEnd - pText < 3 || !IsContinuation(pText[2]))
        return nLead;
    pText += 3;
    return (nLead & 0x07) << 18 | nMiddle << 6 | (pText[-1] & 0x3F);
}

constexpr int RUN = 8;   // units looked at together, because most texts are plain for the greater part

bool IsAsciiRun(const uint8_t* pText)
{
    uint64_t nBytes;
    memcpy(&nBytes, pText, RUN);
    return (nBytes & 0x8080808080808080) == 0;
}

int64_t CountCharacters(const char* pBytes, int64_t nBytes)
{
    const uint8_t* pText = reinterpret_cast<const uint8_t*>(pBytes);
    const uint8_t* const pEnd = pText + nBytes;
    int64_t nCount = 0;
    for (; pText < pEnd; nCount++)
        ReadCharacter(pText, pEnd);
    return nCount;
}

// The characters of a valid text; an invalid one may have more.
int64_t EstimateCharacters(const char* pBytes, int64_t nBytes)
{
    int64_t nContinuations = 0;
    int64_t n = 0;
    for (; n + RUN <= nBytes; n += RUN)
    {
        uint64_t nRun;
        memcpy(&nRun, pBytes + n, RUN);
        // Bit 0 of each byte becomes 1 where bit 7 is set and bit 6 is clear, as in a continuation
        // byte. The multiplication adds the eight bits up in the top byte, which the shift brings
        // down.
        nContinuations += int64_t((nRun >> 7 & ~nRun >> 6 & 0x0101010101010101) * 0x0101010101010101 >> 56);
    }
    for (; n < nBytes; n++)
        nContinuations += IsContinuation(uint8_t(pBytes[n]));
    return nBytes - nContinuations;
}

// Decodes until the text or the room ends, moves the text there and returns the count of characters.
int64_t Decode(const uint8_t*& pText, const uint8_t* pEnd, wchar_t* pOut, int64_t nRoom)
{
    constexpr int LONGEST = 4;   // bytes of one character
    int64_t nOut = 0;
    // Eight characters can take up to 32 bytes. With that many left, each read gets a window of
    // four bytes and needs no look at the real end.
    while (pEnd - pText >= RUN * LONGEST && nRoom - nOut >= RUN)
    {
        if (IsAsciiRun(pText))
        {
            for (int n = 0; n < RUN; n++)
                pOut[nOut + n] = pText[n];
            pText += RUN;
        }
        else
        {
            // Mixed texts gain a third from this.
#pragma GCC unroll 8
            for (int n = 0; n < RUN; n++)
                pOut[nOut + n] = ReadCharacter(pText, pText + LONGEST);
        }
        nOut += RUN;
    }
    // Near the end the real limit applies. If the room runs out first, pText stays at the first
    // byte not yet decoded, where SetUTF8WithLength goes on.
    while (pText < pEnd && nOut < nRoom)
        pOut[nOut++] = ReadCharacter(pText, pEnd);
    return nOut;
}

// Into a buffer that is known to be large enough.
void DecodeAll(const char* pBytes, int64_t nBytes, wchar_t* pOut, bool bAppendTerminator)
{
    const uint8_t* pText = reinterpret_cast<const uint8_t*>(pBytes);
    // The byte count is an upper limit for the characters. Only as many are written as the text
    // holds, so a buffer sized by UTF8CharacterCount is enough, with one more for the terminator.
    const int64_t nCount = Decode(pText, pText + nBytes, pOut, nBytes);
    if (bAppendTerminator)
        pOut[nCount] = 0;
}

bool IsAsciiRun(const wchar_t* pText)
{
    wchar_t nBits = 0;
    for (int n = 0; n < RUN; n++)
        nBits |= pText[n];
    return (unsigned(nBits) & ~0x7Fu) == 0;
}

// Bytes that a character needs beyond the first.
inline int GetMoreBytes(wchar_t ch)
{
    // Must keep the same limits as WriteCharacter, because buffers are sized by this sum: 0x20AC
    // passes two of the tests and so takes three bytes.
    return (unsigned(ch) > 0x7F) + (unsigned(ch) > 0x7FF) + (unsigned(ch) > 0xFFFF);
}

inline char* WriteCharacter(char* pOut, wchar_t chWide)
{
    const uint32_t ch = uint32_t(chWide);
    if (ch <= 0x7F)
    {
        *pOut = char(ch);
        return pOut + 1;
    }
    if (ch <= 0x7FF)
    {
        pOut[0] = char(0xC0 | ch >> 6);
        pOut[1] = char(0x80 | (ch & 0x3F));
        return pOut + 2;
    }
    if (ch <= 0xFFFF)
    {
        pOut[0] = char(0xE0 | ch >> 12);
        pOut[1] = char(0x80 | (ch >> 6 & 0x3F));
        pOut[2] = char(0x80 | (ch & 0x3F));
        return pOut + 3;
    }
    // 0x1F600 becomes F0 9F 98 80. The mask keeps a value of more than 21 bits from spoiling the
    // marker in the lead byte.
    pOut[0] = char(0xF0 | (ch >> 18 & 0x07));
    pOut[1] = char(0x80 | (ch >> 12 & 0x3F));
    pOut[2] = char(0x80 | (ch >> 6 & 0x3F));
    pOut[3] = char(0x80 | (ch & 0x3F));
    return pOut + 4;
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

// Units up to the first 0 and no more than allowed; a negative limit is none.
int GetUnitCount(const uint16_t* pText, int nLimit)
{
    return int(std::find(pText, pText + (nLimit < 0 ? INT_MAX : nLimit), 0) - pText);
}

bool IsHighSurrogate(uint32_t ch)
{
    return (ch & 0xFFFFFC00) == 0xD800;
}

bool IsLowSurrogate(uint32_t ch)
{
    return (ch & 0xFFFFFC00) == 0xDC00;
}

uint32_t JoinPair(uint32_t nHigh, uint32_t nLow)
{
    // D83D DE00 gives 0x10000 + 0xF400 + 0x200 = 0x1F600.
    return 0x10000 + ((nHigh & 0x3FF) << 10) + (nLow & 0x3FF);
}

// The character at pText, which moves past it. A lone half of a pair stays as it is.
template <class UNIT>
wchar_t JoinCharacter(const UNIT*& pText, const UNIT* pEnd)
{
    const uint32_t ch = uint32_t(*pText++);
    if (!IsHighSurrogate(ch) || pText == pEnd || !IsLowSurrogate(uint32_t(*pText)))
        return wchar_t(ch);
    return wchar_t(JoinPair(ch, uint32_t(*pText++)));
}

constexpr int UTF16_RUN = 4;

bool HasSurrogate(const uint16_t* pText)
{
    uint64_t nUnits;
    memcpy(&nUnits, pText, sizeof(nUnits));
    // Halves of pairs become 0, and taking 1 from a 0 sets the top bit.
    nUnits = (nUnits & 0xF800F800F800F800) ^ 0xD800D800D800D800;
    // A letter such as 0x0041 has become 0xD800, whose top bit is set from the start; ~nUnits
    // keeps it from counting as a hit.
    return ((nUnits - 0x0001000100010001) & ~nUnits & 0x8000800080008000) != 0;
}

int DecodeUTF16(const uint16_t* pText, int nCount, wchar_t* const pStart)
{
    const uint16_t* const pEnd = pText + nCount;
    wchar_t* pOut = pStart;
    while (pEnd - pText >= UTF16_RUN)
    {
        // Only one character is read before the test is repeated, so a pair is joined wherever it
        // starts, and runs that are copied hold no halves at all.
        if (HasSurrogate(pText))
        {
            *pOut++ = JoinCharacter(pText, pEnd);
            continue;
        }
        for (int n = 0; n < UTF16_RUN; n++)
            pOut[n] = pText[n];
        pText += UTF16_RUN;
        pOut += UTF16_RUN;
    }
    while (pText < pEnd)
        *pOut++ = JoinCharacter(pText, pEnd);
    return int(pOut - pStart);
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
    // Without the cast to uint8_t, a byte such as 0xE9 could become a negative character.
    std::transform(pText, pText + nSize, pOut, [](char ch) { return wchar_t(uint8_t(ch)); });
    return pOut;
}

// The code page is ignored; the result is Latin-1 whatever is passed.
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
    const uint8_t* const pStart = reinterpret_cast<const uint8_t*>(pText);
    const uint8_t* pNext = pStart;
    ReadCharacter(pNext, pStart + 4);
    // A byte of 0x80 or more that was taken alone begins no whole sequence. The terminator itself
    // counts as one byte.
    return pNext == pStart + 1 && *pStart >= 0x80 ? nInvalid : int(pNext - pStart);
}

int UTF8CharacterCount(const char* pText)
{
    return int(CountCharacters(pText, int64_t(strlen(pText))));
}

int UTF8ToWideLength(const char* pText, int nBytes)
{
    // Only -1 means the whole text; GetByteLength turns other negative counts into 0.
    return nBytes == -1 ? UTF8CharacterCount(pText) : int(CountCharacters(pText, GetByteLength(pText, nBytes)));
}

int64_t WideToUTF8Length(const wchar_t* pText, bool bCountTerminator, int nLength)
{
    const int64_t nCount = GetWideLength(pText, nLength);
    const wchar_t* const pEnd = pText + nCount;
    int64_t nBytes = nCount + bCountTerminator;
    for (; pEnd - pText >= RUN; pText += RUN)
        if (!IsAsciiRun(pText))
            for (int n = 0; n < RUN; n++)
                nBytes += GetMoreBytes(pText[n]);
    for (; pText < pEnd; pText++)
        nBytes += GetMoreBytes(*pText);
    return nBytes;
}

// Does not check the room: pOut needs the bytes that WideToUTF8Length gives for the same length
// and terminator flag.
void WideToUTF8(const wchar_t* pText, char* pOut, bool bAppendTerminator, int nLength)
{
    const wchar_t* const pEnd = pText + GetWideLength(pText, nLength);
    for (; pEnd - pText >= RUN; pText += RUN)
    {
        if (IsAsciiRun(pText))
        {
            for (int n = 0; n < RUN; n++)
                pOut[n] = char(pText[n]);
            pOut += RUN;
        }
        else
            for (int n = 0; n < RUN; n++)
                pOut = WriteCharacter(pOut, pText[n]);
    }
    for (; pText < pEnd; pText++)
        pOut = WriteCharacter(pOut, *pText);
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
    // A null text passes through both steps as null.
    const std::unique_ptr<wchar_t[]> pWide(NarrowToWide(pText));
    return WideToUTF8Alloc(pWide.get(), -1);
}

void UTF8ToWide(const char* pText, wchar_t* pOut, bool bAppendTerminator)
{
    DecodeAll(pText, int64_t(strlen(pText)), pOut, bAppendTerminator);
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
    DecodeAll(pText, GetByteLength(pText, nBytes), pOut, bAppendTerminator);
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
        // 0x1F600 less 0x10000 is 0xF600, whose upper ten bits give D83D and whose lower ten give
        // DE00. Lone halves lie below 0x10000 and are copied as they are.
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
    const wchar_t* pNext = pText;
    const wchar_t* const pEnd = pText + nLength;
    wchar_t* pOut = pText;
    // Works in place because the writing position never overtakes the reading one: a character
    // takes one or two units and gives one.
    while (pNext < pEnd)
        *pOut++ = JoinCharacter(pNext, pEnd);
    return int(pOut - pText);
}

KxStringUTF16::KxStringUTF16(const KxString& text) : KxConvertedText(WideToUTF16Alloc(text, text.GetLength())) {}

void KxString::Set(const wchar_t* pText, int nLength, bool bDetectByteOrder, bool bSwapBytes)
{
    if (!pText || nLength == 0 || !*pText)
        return Empty();
    // A source within this string's own text could be lost once the new buffer is requested, so
    // the result is built in another string and moved in.
    if (OwnsText(pText))
    {
        KxString copy;
        copy.Set(pText, nLength, bDetectByteOrder, bSwapBytes);
        *this = std::move(copy);
        return;
    }
    if (bDetectByteOrder)
        SkipByteOrderMark(pText, bSwapBytes);
    // Even a given length ends at the first 0. Counting before the swap works because 0 is the
    // same in both byte orders.
    const int nCount = nLength < 0 ? int(wcslen(pText)) : int(wcsnlen(pText, size_t(nLength)));
    if (nCount == 0)
        return Empty();

    wchar_t* pOut = GetNewBuffer(nCount);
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
    // A negative length reads up to the terminator. A given one is taken whole, zeros included,
    // unless bStopAtNul is set.
    if (nLength < 0)
        nLength = int(strlen(pText));
    else if (bStopAtNul)
        nLength = int(strnlen(pText, size_t(nLength)));
    if (nLength == 0)
        return Empty();
    std::transform(pText, pText + nLength, GetNewBuffer(nLength), [](char ch) { return wchar_t(uint8_t(ch)); });
    ReleaseBuffer(nLength);
}

void KxString::SetUTF8(const char* pText)
{
    // INT_MAX stands for no limit, as a negative count would be read as an empty text.
    SetUTF8WithLength(pText, INT_MAX);
}

void KxString::SetUTF8WithLength(const char* pText, int nBytes)
{
    const int nCount = pText ? int(GetByteLength(pText, nBytes)) : 0;
    if (nCount == 0)
        return Empty();
    // Short texts are not worth counting first: there are never more characters than bytes.
    constexpr int SHORT_TEXT = 260;
    const int nRoom = nCount <= SHORT_TEXT ? nCount : int(EstimateCharacters(pText, nCount));
    const uint8_t* pNext = reinterpret_cast<const uint8_t*>(pText);
    const uint8_t* const pEnd = pNext + nCount;
    int nLength = int(Decode(pNext, pEnd, GetNewBuffer(nRoom), nRoom));
    ReleaseBuffer(nLength);
    if (pNext == pEnd)
        return;
    // Only broken text gets here, when the estimate was too low: 261 letters and 39 lone bytes
    // 0x80 are estimated at 261 characters, and the remaining 39 are now counted exactly.
    const int nMore = int(CountCharacters(reinterpret_cast<const char*>(pNext), pEnd - pNext));
    wchar_t* pOut = GetBuffer(nLength + nMore, true);
    nLength += int(Decode(pNext, pEnd, pOut + nLength, nMore));
    ReleaseBuffer(nLength);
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
    // Joining pairs can only shorten the text, so one character for each unit is room enough.
    wchar_t* pOut = GetNewBuffer(nCount);
    if (bSwapBytes)
    {
        // Halves of pairs can only be recognised in the right byte order, so joining waits until
        // the units are swapped.
        std::transform(pText, pText + nCount, pOut, [](uint16_t nUnit) { return wchar_t(SwapUnit(nUnit)); });
        ReleaseBuffer(JoinSurrogates(pOut, nCount));
    }
    else
        ReleaseBuffer(DecodeUTF16(pText, nCount, pOut));
}

// Reverses ToUTF8ByteString: each character holds one byte, so C3 and A9 become the one character
// 0xE9. Of larger characters only the low eight bits count.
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

// Each UTF-8 byte becomes a character of its own, at most 0xFF, so the length of the result is the
// count of bytes.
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
    // Counts up to the first 0, so whatever a longer text has behind it is dropped.
    const int nLength = int(wcslen(m_pText));
    wchar_t* pText = GetBuffer(nLength);
    // Tabs and line ends become '?' as well. The length stays the same, as one character replaces
    // another.
    std::replace_if(
        pText, pText + nLength, [](wchar_t ch) { return ch < ' ' || ch > '~'; }, L'?');
    ReleaseBuffer(nLength);
}
