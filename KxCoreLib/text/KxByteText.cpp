/*
 * Turns bytes into KxString text and back: as hexadecimal digits, as base64, or by decoding a
 * buffer whose encoding is given or detected. Base64 is decoded by a quick path for unbroken
 * groups of four digits and a slower one that copes with line ends, padding and a short end; both
 * move the same text and output pointers. SetFromBuffer appends zero bytes to the caller's buffer,
 * settles the encoding, lets Decode read up to the first zero unit and takes the zeros off again.
 * Detection and Decode both need those zeros behind the text.
 */
#include "KxCoreLib/text/KxByteText.h"

#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxDigits.h"
#include "KxCoreLib/text/KxEncoding.h"
#include "KxCoreLib/text/KxFitsInMemory.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cstring>
#include <cwchar>

namespace
{

constexpr char HEX_DIGITS[] = "0123456789ABCDEF";
constexpr char BASE64_DIGITS[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr int64_t BASE64_LINE = 48;   // bytes, which make 64 characters
constexpr unsigned NO_DIGIT = 64;     // counts as the digit 0

// A byte that is no base64 digit gets 64, whose bit 6 none of the values 0 to 63 has.
// DecodePlainGroups relies on that.
constexpr std::array<uint8_t, 256> MakeBase64Values()
{
    std::array<uint8_t, 256> aValues;
    aValues.fill(NO_DIGIT);
    for (uint8_t n = 0; n < 64; n++)
        aValues[uint8_t(BASE64_DIGITS[n])] = n;
    return aValues;
}
constexpr std::array<uint8_t, 256> BASE64_VALUES = MakeBase64Values();

unsigned GetBase64Value(wchar_t ch)
{
    return unsigned(ch) < 256 ? BASE64_VALUES[unsigned(ch)] : NO_DIGIT;
}

// Up to four characters of a base64 text and their 24 bits.
struct Base64Group
{
    unsigned nBits = 0;
    int nCharacters = 0;
    int nPadding = 0;   // bytes of the three that the characters do not stand for
};

// Line ends do not count; what the text lacks at its end counts as padding.
Base64Group ReadBase64Group(const wchar_t*& pText, const wchar_t* pEnd)
{
    Base64Group group;
    for (; pText < pEnd && group.nCharacters < 4; pText++)
    {
        if (*pText == '\r' || *pText == '\n')
            continue;
        group.nBits = group.nBits << 6 | (GetBase64Value(*pText) % NO_DIGIT);
        // A '=' also counts as a character and adds six zero bits, so a padded group is complete
        // after four characters too.
        group.nPadding += *pText == '=';
        group.nCharacters++;
    }
    const int nMissing = 4 - group.nCharacters;
    // Moves the bits up as if the group were whole: "QQ" gives 0x410, which becomes 0x410000, so
    // the first byte is 0x41 and the padding is 2.
    group.nBits <<= 6 * nMissing;
    group.nPadding = std::min(group.nPadding + nMissing, 3);
    return group;
}

void WriteThreeBytes(uint8_t*& pOut, unsigned nBits)
{
    *pOut++ = uint8_t(nBits >> 16);
    *pOut++ = uint8_t(nBits >> 8);
    *pOut++ = uint8_t(nBits);
}

// Decodes groups of four digits as long as nothing else comes between.
void DecodePlainGroups(const wchar_t*& pText, const wchar_t* pEnd, uint8_t*& pOut)
{
    for (; pEnd - pText >= 4; pText += 4)
    {
        const unsigned aValues[] = {GetBase64Value(pText[0]), GetBase64Value(pText[1]), GetBase64Value(pText[2]),
                                    GetBase64Value(pText[3])};
        // A single 64 sets bit 6 of the combined number. The text pointer then still stands at the
        // start of this group, where ReadBase64Group takes over.
        if ((aValues[0] | aValues[1] | aValues[2] | aValues[3]) >= NO_DIGIT)
            return;
        WriteThreeBytes(pOut, aValues[0] << 18 | aValues[1] << 12 | aValues[2] << 6 | aValues[3]);
    }
}

wchar_t* EncodeBase64(const uint8_t* pBytes, int64_t nCount, wchar_t* pOut)
{
    for (; nCount >= 3; nCount -= 3, pBytes += 3, pOut += 4)
    {
        pOut[0] = BASE64_DIGITS[pBytes[0] >> 2];
        pOut[1] = BASE64_DIGITS[(pBytes[0] & 3) << 4 | pBytes[1] >> 4];
        pOut[2] = BASE64_DIGITS[(pBytes[1] & 15) << 2 | pBytes[2] >> 6];
        pOut[3] = BASE64_DIGITS[pBytes[2] & 63];
    }
    if (nCount == 0)
        return pOut;
    // One or two bytes are left. The single byte 0x41 becomes "QQ==".
    const uint8_t nSecond = nCount > 1 ? pBytes[1] : 0;
    pOut[0] = BASE64_DIGITS[pBytes[0] >> 2];
    pOut[1] = BASE64_DIGITS[(pBytes[0] & 3) << 4 | nSecond >> 4];
    pOut[2] = nCount > 1 ? BASE64_DIGITS[(nSecond & 15) << 2] : '=';
    pOut[3] = '=';
    return pOut + 4;
}

// What bytes without a byte order mark most probably hold. Zero bytes follow the text.
TextEncoding DetectUnmarked(const uint8_t* pBytes, int64_t nBytes)
{
    // Has to be tested before the trailing zeros go, since they belong to the last unit: "AB" in
    // UTF-32 has 8 bytes, of which 5 remain.
    const bool bWholeUTF32 = nBytes % 4 == 0;
    while (nBytes > 0 && pBytes[nBytes - 1] == 0)
        nBytes--;
    TextEncoding nOtherwise = TEXT_LATIN1;
    bool bMultiByte = false;
    bool bInvalid = false;
    for (int64_t n = 0; n < nBytes;)
    {
        if (pBytes[n] == 0)
        {
            // Three zeros in a row, as in 41 00 00 00 42, point to UTF-32; a single one, as in 41
            // 00 42, points to UTF-16.
            nOtherwise = bWholeUTF32 && pBytes[n + 1] == 0 && pBytes[n + 2] == 0 ? TEXT_UTF32 : TEXT_UTF16;
            break;
        }
        const int nLength = UTF8SequenceLength(reinterpret_cast<const char*>(pBytes + n), -1);
        bMultiByte |= nLength > 1;
        bInvalid |= nLength < 0;
        n += std::max(nLength, 1);
    }
    // UTF-8 takes at least one sequence of several bytes and no invalid byte before the first
    // zero. Plain ASCII stays Latin-1, which gives the same characters.
    return bMultiByte && !bInvalid ? TEXT_UTF8 : nOtherwise;
}

bool HasUTF8Mark(const uint8_t* pBytes)
{
    return memcmp(pBytes, "\xEF\xBB\xBF", 3) == 0;
}

TextEncoding Detect(const uint8_t* pBytes, int64_t nBytes)
{
    // Either byte order gives TEXT_UTF16, because SetUTF16 looks at the mark again and swaps if
    // need be.
    if (memcmp(pBytes, "\xFF\xFE", 2) == 0 || memcmp(pBytes, "\xFE\xFF", 2) == 0)
        return TEXT_UTF16;
    return HasUTF8Mark(pBytes) ? TEXT_UTF8_MARK : DetectUnmarked(pBytes, nBytes);
}

template <class UNIT>
void RemoveZeroUnits(KxBuffer& data)
{
    UNIT* const pUnits = reinterpret_cast<UNIT*>(data.GetData());
    const int64_t nUnits = data.GetSize() / int64_t(sizeof(UNIT));
    const int64_t nLeft = std::remove(pUnits, pUnits + nUnits, UNIT(0)) - pUnits;
    // Also cuts off bytes that do not fill a unit: of 7 bytes with one zero among their three
    // 16-bit units, 2 units stay and 3 bytes go.
    data.RemoveTail(data.GetSize() - nLeft * int64_t(sizeof(UNIT)));
}

void RemoveZeros(KxBuffer& data, unsigned nEncoding)
{
    if (nEncoding == TEXT_UTF16)
        return RemoveZeroUnits<uint16_t>(data);
    if (nEncoding == TEXT_UTF32)
        return RemoveZeroUnits<wchar_t>(data);
    RemoveZeroUnits<uint8_t>(data);
}

// No length is passed on, so the bytes must end in a zero unit of the encoding's width.
void Decode(const uint8_t* pBytes, unsigned nEncoding, KxString& text)
{
    const char* pNarrow = reinterpret_cast<const char*>(pBytes);
    switch (nEncoding)
    {
    case TEXT_UTF8:
        return text.SetUTF8(pNarrow);
    case TEXT_UTF8_MARK:
        return text.SetUTF8(HasUTF8Mark(pBytes) ? pNarrow + 3 : pNarrow);
    case TEXT_UTF16:
        return text.SetUTF16(reinterpret_cast<const uint16_t*>(pBytes), -1, true);
    case TEXT_UTF32:
        return text.Set(reinterpret_cast<const wchar_t*>(pBytes), -1, true);
    default:
        return text.SetNarrow(pNarrow);
    }
}

}   // namespace

void KxString::SetHexFromBytes(const uint8_t* pBytes, unsigned nCount)
{
    if (nCount == 0 || nCount > INT_MAX / 2 - 1)
        return Empty();
    const int nLength = int(nCount) * 2;
    wchar_t* pOut = GetNewBuffer(nLength);
    for (const uint8_t* const pEnd = pBytes + nCount; pBytes < pEnd; pBytes++)
    {
        *pOut++ = HEX_DIGITS[*pBytes >> 4];
        *pOut++ = HEX_DIGITS[*pBytes & 15];
    }
    ReleaseBuffer(nLength);
}

void KxString::SetHexBytes(const uint8_t* pBytes, int nCount)
{
    SetHexFromBytes(pBytes, unsigned(std::max(nCount, 0)));
}

void KxString::SetHexFromBuffer(const KxBuffer& buffer)
{
    // A size above INT_MAX is clamped to a count that SetHexFromBytes refuses. A bare cast would
    // turn 4294967298 into 2.
    SetHexFromBytes(buffer.GetData(), unsigned(std::clamp<int64_t>(buffer.GetSize(), 0, INT_MAX)));
}

void KxString::HexToBuffer(KxBuffer& out) const
{
    out.Empty();
    const int nBytes = (GetLength() + 1) / 2;
    uint8_t* pOut = out.Extend(nBytes);
    if (!pOut)
        return;
    int nDone = 0;
    for (const wchar_t* pText = m_pText; nDone < nBytes; nDone++)
    {
        // With an odd number of digits the first byte has only a low one: "ABC" gives 0A BC.
        const unsigned nHigh = nDone == 0 && GetLength() % 2 != 0 ? 0 : AsciiHexDigitValue(*pText++);
        const unsigned nLow = AsciiHexDigitValue(*pText++);
        // The first pair with a wrong character ends the conversion, and the bytes before it are
        // kept.
        if (nHigh > 15 || nLow > 15)
            break;
        pOut[nDone] = uint8_t(nHigh << 4 | nLow);
    }
    out.RemoveTail(nBytes - nDone);
}

// Unlike HexToBuffer, this goes on past wrong characters: wcstol gives 1 for "1G" and 0 for "GG".
// An odd last digit is ignored. The caller frees the array with delete[].
uint8_t* KxString::ToHexBytes(int* pCount) const
{
    const int nCount = GetLength() / 2;
    const size_t nBytes = size_t(nCount);
    uint8_t* pBytes = new uint8_t[nBytes];
    for (int n = 0; n < nCount; n++)
    {
        const wchar_t aPair[] = {m_pText[2 * n], m_pText[2 * n + 1], 0};
        pBytes[n] = uint8_t(wcstol(aPair, nullptr, 16));
    }
    if (pCount)
        *pCount = nCount;
    return pBytes;
}

void KxString::SetBase64(const uint8_t* pBytes, int64_t nCount, bool bLineBreaks)
{
    const int64_t nLine = bLineBreaks ? BASE64_LINE : std::max<int64_t>(nCount, 1);
    // Line ends stand only between lines: 48 bytes give 60 + 4 + 0 = 64 characters, 49 bytes give
    // 64 + 4 + 1 = 69.
    const int64_t nLength = nCount < 1 ? 0 : (nCount - 1) / 3 * 4 + 4 + (nCount - 1) / nLine;
    if (nLength < 1 || nLength >= INT_MAX)
        return Empty();
    wchar_t* pOut = GetNewBuffer(int(nLength));
    // BASE64_LINE is a multiple of 3, so only the last line can need padding.
    for (int64_t n = 0; n < nCount; n += nLine)
    {
        if (n > 0)
            *pOut++ = '\n';
        pOut = EncodeBase64(pBytes + n, std::min(nLine, nCount - n), pOut);
    }
    ReleaseBuffer(int(nLength));
}

void KxString::SetBase64FromBuffer(const KxBuffer& buffer, bool bLineBreaks)
{
    SetBase64(buffer.GetData(), buffer.GetSize(), bLineBreaks);
}

bool KxString::Base64ToBuffer(KxBuffer& out) const
{
    out.Empty();
    // An incomplete last group also writes three bytes: 5 characters make 2 groups, which need 6
    // bytes.
    const int64_t nRoom = (int64_t(GetLength()) / 4 + 1) * 3;
    uint8_t* const pStart = out.Extend(nRoom);
    if (!pStart)
        return false;
    uint8_t* pOut = pStart;
    int nPadding = 0;
    const wchar_t* pText = m_pText;
    const wchar_t* const pEnd = pText + GetLength();
    while (pText < pEnd)
    {
        const uint8_t* const pBefore = pOut;
        DecodePlainGroups(pText, pEnd, pOut);
        if (pOut != pBefore)
            nPadding = 0;   // it only counts in the last group
        const Base64Group group = ReadBase64Group(pText, pEnd);
        if (group.nCharacters == 0)
            break;
        WriteThreeBytes(pOut, group.nBits);
        nPadding = group.nPadding;
    }
    // "QUI=" was written as 41 42 00 with a padding of 1, so the last byte is taken back.
    pOut -= nPadding;
    out.RemoveTail(nRoom - (pOut - pStart));
    return true;
}

bool KxString::Base64ToBytes(void* pOut, int nSize) const
{
    if (!pOut || nSize < 1)
        return false;
    memset(pOut, 0, size_t(nSize));
    KxBuffer bytes;
    Base64ToBuffer(bytes);
    return bytes.GetSize() <= nSize && bytes.CopyTo(pOut, nSize);
}

bool KxString::SetFromBuffer(KxBuffer& data, unsigned nEncoding, bool bDropZeros)
{
    constexpr int TERMINATOR = 8;   // ends text of every width, also behind a character that is cut off
    if (!data.Extend(TERMINATOR, true))
    {
        Empty();
        return false;
    }
    if (nEncoding == TEXT_DETECT)
        nEncoding = Detect(data.GetData(), data.GetSize() - TERMINATOR);
    const int64_t nUnit = nEncoding == TEXT_UTF16 ? 2 : nEncoding == TEXT_UTF32 ? 4 : 1;
    const auto Take = [&]
    {
        if (data.GetSize() / nUnit > INT_MAX)   // more than a text can hold
            return false;
        if (!bDropZeros)
        {
            Decode(data.GetData(), nEncoding, *this);
            return true;
        }
        // Decoding stops at the first zero, so zeros inside the text are taken out beforehand, and
        // in a copy, because the caller keeps its data.
        KxBuffer copy(data);
        if (copy.GetSize() != data.GetSize())
            return false;
        RemoveZeros(copy, nEncoding);
        // The appended zeros went too, so the nested call adds new ones. It gets the encoding
        // settled above, since detection relies on zeros that are now gone.
        return SetFromBuffer(copy, nEncoding, false);
    };
    const bool bTaken = FitsInMemory(Take);
    if (!bTaken)
        Empty();
    // Runs after success and failure alike, so that the caller's buffer has its old size again.
    data.RemoveTail(TERMINATOR);
    return bTaken;
}
