#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/text/KxDigits.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <limits>
#include <type_traits>

namespace
{

void SkipWhiteSpace(const wchar_t*& pText)
{
    while (KxStringGlobals::IsSpace(*pText))
        pText++;
}

// Moves past white space and a sign; false when no digit can follow.
bool SkipToDigits(const wchar_t*& pText, bool& bNegative)
{
    SkipWhiteSpace(pText);
    bNegative = *pText == '-';
    if (*pText == '-' || *pText == '+')
        pText++;
    return *pText >= '0';
}

// A whole number that stays at the type's largest value when it grows beyond. The text moves to where reading ended.
template <class T>
T ReadDecimal(const wchar_t*& pText)
{
    using Unsigned = std::make_unsigned_t<T>;
    constexpr Unsigned MAXIMUM = Unsigned(std::numeric_limits<T>::max());
    bool bNegative;
    if (!SkipToDigits(pText, bNegative))
        return 0;
    Unsigned nValue = 0;
    for (;; pText++)
    {
        unsigned nDigit = unsigned(*pText) - '0';
        if (nDigit > 9 && (*pText <= 'z' || (nDigit = DecimalDigitValue(unsigned(*pText))) > 9))
            break;
        if (nValue > MAXIMUM / 10 || (nValue == MAXIMUM / 10 && nDigit > MAXIMUM % 10))
        {
            nValue = MAXIMUM;
            break;
        }
        nValue = nValue * 10 + nDigit;
    }
    return T(bNegative ? 0 - nValue : nValue);
}

template <class T>
T ReadHex(const wchar_t* pText)
{
    if (pText[0] == '0' && pText[1] == 'x')
        pText += 2;
    bool bNegative;
    if (!SkipToDigits(pText, bNegative))
        return 0;
    T nValue = 0;
    for (unsigned nDigit; (nDigit = HexDigitValue(unsigned(*pText))) < 16; pText++)
    {
        if (nValue > std::numeric_limits<T>::max() / 16)
        {
            nValue = std::numeric_limits<T>::max();
            break;
        }
        nValue = nValue * 16 + nDigit;
    }
    return bNegative ? 0 - nValue : nValue;
}

int TruncateToInt(double dValue)
{
    return int(std::clamp(dValue, -2147483648.0, 2147483647.0));
}

// Digits collected exactly as long as they fit; the ones after that only count as places.
class DigitCollector
{
public:
    void Add(unsigned nDigit)
    {
        if (m_nValue < 1'000'000'000'000'000'000)
            m_nValue = m_nValue * 10 + nDigit;
        else
            m_nDropped++;
    }
    uint64_t GetValue() const { return m_nValue; }
    int GetDropped() const { return m_nDropped; }

private:
    uint64_t m_nValue = 0;
    int m_nDropped = 0;
};

bool IsMACSeparator(wchar_t ch)
{
    return ch == '-' || ch == ':' || ch == '.' || ch == '|';
}

// One piece of a hardware address: no digits are 0, what follows them is ignored.
bool ReadMACByte(const wchar_t* pText, uint8_t& nByte)
{
    SkipWhiteSpace(pText);
    if (*pText == '+')
        pText++;
    unsigned nValue = 0;
    for (unsigned nDigit; nValue < 256 && (nDigit = HexDigitValue(unsigned(*pText))) < 16; pText++)
        nValue = nValue * 16 + nDigit;
    nByte = uint8_t(nValue);
    return nValue < 256;
}

}   // namespace

int KxString::TextToInt(const wchar_t* pText, int* pUsed)
{
    const wchar_t* pEnd = pText;
    const int nValue = pText ? ReadDecimal<int>(pEnd) : 0;
    if (pUsed)
        *pUsed = int(pEnd - pText);
    return nValue;
}

int KxString::ToInt() const
{
    const wchar_t* pText = m_pText;
    return ReadDecimal<int>(pText);
}

unsigned KxString::ToUInt() const
{
    const wchar_t* pText = m_pText;
    return ReadDecimal<unsigned>(pText);
}

int KxString::ToIntSwapped() const
{
    return int(__builtin_bswap32(unsigned(ToInt())));
}

int64_t KxString::ToInt64() const
{
    const wchar_t* pText = m_pText;
    return ReadDecimal<int64_t>(pText);
}

uint64_t KxString::ToUInt64() const
{
    const wchar_t* pText = m_pText;
    return ReadDecimal<uint64_t>(pText);
}

int64_t KxString::ToInt64WithUnit() const
{
    const wchar_t* pText = m_pText;
    const int64_t nValue = ReadDecimal<int64_t>(pText);
    SkipWhiteSpace(pText);
    const wchar_t chUnit = *pText | 0x20;
    const int64_t nFactor = chUnit == 'k' ? 1024 : chUnit == 'm' ? 1024 * 1024 : 1;
    constexpr int64_t MAXIMUM = std::numeric_limits<int64_t>::max();
    int64_t nResult;
    if (__builtin_mul_overflow(nValue, nFactor, &nResult))
        return nValue < 0 ? -MAXIMUM : MAXIMUM;
    return nResult;
}

double KxString::ToDouble(const wchar_t* pText, int* pUsed, bool bEitherSeparator, int nMaxChars, bool bAllowExponent)
{
    if (!pText || !*pText || nMaxChars < 1)
        return 0.0;
    int n = 0;
    while (n < nMaxChars && (pText[n] == ' ' || pText[n] == '+'))
        n++;
    constexpr wchar_t FIGURE_DASH = 0x2012;
    const bool bNegative = n < nMaxChars && (pText[n] == '-' || pText[n] == FIGURE_DASH);
    n += bNegative;
    if (n >= nMaxChars)
        return 0.0;

    DigitCollector integer;
    DigitCollector fraction;
    double dDivisor = 1.0;
    bool bInFraction = false;
    bool bExponent = false;
    for (; n < nMaxChars && !bExponent; n++)
    {
        const wchar_t ch = pText[n];
        if (unsigned(ch - '0') < 10)
        {
            DigitCollector& digits = bInFraction ? fraction : integer;
            const int nDropped = digits.GetDropped();
            digits.Add(unsigned(ch - '0'));
            if (bInFraction && digits.GetDropped() == nDropped)
                dDivisor *= 10.0;
        }
        else if ((ch == ',' || ch == '.') && !bInFraction)
            bInFraction = bEitherSeparator || ch == GetLocaleDecimalPoint();
        else if (bAllowExponent && (ch | 0x20) == 'e')
            bExponent = true;
        else
            break;
    }

    long double dValue = integer.GetValue();
    if (integer.GetDropped() > 0)
        dValue *= powl(10.0L, std::min(integer.GetDropped(), 400));
    dValue = double(dValue) + double(fraction.GetValue()) / dDivisor;
    if (bExponent)
    {
        // long double holds any power that the limit lets through, so that 0 times a huge power stays 0.
        int nUsed = 0;
        const double dExponent = ToDouble(pText + n, &nUsed, true, nMaxChars - n, false);
        dValue *= powl(10.0L, std::clamp(std::trunc(dExponent), -400.0, 400.0));
        n += nUsed;
    }
    if (pUsed)
        *pUsed = n;
    return double(bNegative ? -dValue : dValue);
}

uint32_t KxString::HexToInt() const
{
    return ReadHex<uint32_t>(m_pText);
}

uint64_t KxString::HexToInt64() const
{
    return ReadHex<uint64_t>(m_pText);
}

bool KxString::ToBool() const
{
    if (!KxStringGlobals::IsDigit(*m_pText))
        return TextEqualsNoCase(m_pText, L"true") || TextEqualsNoCase(m_pText, L"yes");
    return GetLength() == 1 ? *m_pText != '0' : ToDouble() != 0.0;
}

uint32_t KxString::ToDottedQuad(bool bHighByteFirst) const
{
    uint32_t nAddress = 0;
    int nParts = 0;
    for (const wchar_t* pPart = m_pText; *pPart; nParts++)
    {
        if (nParts == 4)
            return 0;
        const wchar_t* pEnd = wcschrnul(pPart, '.');
        const uint32_t nValue = uint32_t(TruncateToInt(ToDouble(pPart, nullptr, true, int(pEnd - pPart), true)));
        nAddress |= nValue << 8 * (bHighByteFirst ? 3 - nParts : nParts);
        pPart = *pEnd ? pEnd + 1 : pEnd;
    }
    return nParts == 4 ? nAddress : 0;
}

bool KxString::ToMACAddress(uint8_t* pOut) const
{
    uint8_t aBytes[6];
    memset(pOut, 0, sizeof(aBytes));
    int nPieces = 0;
    for (const wchar_t* pPiece = m_pText; *pPiece; nPieces++)
    {
        if (nPieces == 6 || !ReadMACByte(pPiece, aBytes[nPieces]))
            return false;
        while (*pPiece && !IsMACSeparator(*pPiece))
            pPiece++;
        if (*pPiece)
            pPiece++;
    }
    if (nPieces != 6)
        return false;
    memcpy(pOut, aBytes, sizeof(aBytes));
    return true;
}
