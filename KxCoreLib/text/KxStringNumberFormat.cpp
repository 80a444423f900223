#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/text/KxDigits.h"

#include <algorithm>
#include <cmath>
#include <cwchar>

namespace
{

constexpr int MIN_FREE = 8;   // room for sign, prefix and a first digit; nothing starts without it
constexpr int MAX_DIGITS = 64;

// The digits of the value, last one first.
int GetDigitValues(uint64_t nValue, unsigned nBase, uint8_t* pDigits)
{
    int nCount = 0;
    if (nBase == 10)   // division by a constant is many times faster
    {
        for (; nValue >= 10; nValue /= 10)
            pDigits[nCount++] = uint8_t(nValue % 10);
    }
    else
    {
        for (; nValue >= nBase; nValue /= nBase)
            pDigits[nCount++] = uint8_t(nValue % nBase);
    }
    pDigits[nCount++] = uint8_t(nValue);
    return nCount;
}

wchar_t GetGroupSeparator()
{
    return GetLocaleDecimalPoint() == '.' ? L',' : L'.';
}

const wchar_t* GetOrdinalSuffix(int nLastDigit, int nDigitBefore)
{
    if (nDigitBefore == 1)
        return L"th";
    return nLastDigit == 1 ? L"st" : nLastDigit == 2 ? L"nd" : nLastDigit == 3 ? L"rd" : L"th";
}

// Writes padding and digits; '?' in the last slot marks a number that does not fit.
void WriteDigits(wchar_t* pBuffer, int nSize, int* pPosition, uint64_t nValue, int nMinDigits, int nBase,
                 unsigned nFlags)
{
    if (nBase == 16 && (nFlags & KxString::HEX_PREFIX))
    {
        pBuffer[(*pPosition)++] = '0';
        pBuffer[(*pPosition)++] = 'x';
    }
    uint8_t aDigits[MAX_DIGITS];
    const int nDigits = GetDigitValues(nValue, unsigned(nBase), aDigits);
    const int nTotal = std::max(nDigits, nMinDigits);
    const wchar_t chGroup = (nFlags & KxString::GROUP_DIGITS) && nTotal >= 4 ? GetGroupSeparator() : wchar_t(0);
    const wchar_t chPadding = nFlags & KxString::BLANKS_FOR_ZEROS ? L' ' : L'0';
    const int nLetter = (nFlags & KxString::LOWER_CASE_DIGITS ? 'a' : 'A') - 10;

    for (int nLeft = nTotal; nLeft > 0; nLeft--)
    {
        if (*pPosition >= nSize - 1)
        {
            pBuffer[nSize - 1] = '?';
            *pPosition = nSize;
            return;
        }
        if (chGroup && nLeft != nTotal && nLeft % 3 == 0)
            pBuffer[(*pPosition)++] = chGroup;
        const int nDigit = nLeft <= nDigits ? aDigits[nLeft - 1] : -1;
        pBuffer[(*pPosition)++] = nDigit < 0 ? chPadding : wchar_t(nDigit + (nDigit < 10 ? '0' : nLetter));
    }
    if ((nFlags & KxString::ORDINAL_SUFFIX) && *pPosition <= nSize - 2)
    {
        wmemcpy(pBuffer + *pPosition, GetOrdinalSuffix(aDigits[0], nDigits > 1 ? aDigits[1] : 0), 2);
        *pPosition += 2;
    }
}

bool HasRoom(const wchar_t* pBuffer, int nSize, int nPosition)
{
    return pBuffer && nPosition >= 0 && nSize - nPosition >= MIN_FREE;
}

// The decimals of a number: nDigits written with nCount places.
struct Fraction
{
    uint64_t nDigits = 0;
    int nCount = 0;
};

// The shortest decimals that are exactly dFraction (0 up to 1), or as many as allowed, rounded half up.
Fraction GetFraction(double dFraction, int nMaxDecimals)
{
    double dScale = 1.0;
    for (int n = 0; n <= nMaxDecimals; n++, dScale *= 10.0)
    {
        const double dShifted = dFraction * dScale;
        if (dShifted == std::floor(dShifted))
            return {uint64_t(dShifted), n};
    }
    return {(uint64_t(dFraction * dScale) + 5) / 10, nMaxDecimals};
}

uint64_t PowerOfTen(int nExponent)
{
    uint64_t nPower = 1;
    while (nExponent-- > 0)
        nPower *= 10;
    return nPower;
}

}   // namespace

void KxString::FormatIntegerToBuffer(wchar_t* pBuffer, int nSize, int* pPosition, int64_t nValue, int nMinDigits,
                                     int nBase, unsigned nFlags)
{
    if (!HasRoom(pBuffer, nSize, *pPosition) || nBase < 2 || nBase > 36)
        return;
    if (nValue < 0)
        pBuffer[(*pPosition)++] = '-';
    else if ((nFlags & PLUS_SIGN) && nValue > 0)
        pBuffer[(*pPosition)++] = '+';
    const uint64_t nMagnitude = nValue < 0 ? 0 - uint64_t(nValue) : uint64_t(nValue);
    WriteDigits(pBuffer, nSize, pPosition, nMagnitude, nMinDigits, nBase, nFlags);
}

void KxString::FormatUnsignedToBuffer(wchar_t* pBuffer, int nSize, int* pPosition, uint64_t nValue, int nMinDigits,
                                      int nBase, unsigned nFlags)
{
    if (!HasRoom(pBuffer, nSize, *pPosition) || nBase < 2 || nBase > 16)
        return;
    if (nFlags & PLUS_SIGN)
        pBuffer[(*pPosition)++] = '+';
    WriteDigits(pBuffer, nSize, pPosition, nValue, nMinDigits, nBase, nFlags & ~(GROUP_DIGITS | ORDINAL_SUFFIX));
}

void KxString::SetNumber(int64_t nValue, int nMinDigits, int nBase, unsigned nFlags)
{
    int nPosition = 0;
    FormatIntegerToBuffer(GetNewBuffer(31), 31, &nPosition, nValue, nMinDigits, nBase, nFlags);
    ReleaseBuffer(nPosition);
}

void KxString::SetNumberInt(int nValue, int nMinDigits, int nBase, unsigned nFlags)
{
    SetNumber(nValue, nMinDigits, nBase, nFlags);
}

void KxString::SetNumberInt64(int64_t nValue, int nMinDigits, int nBase, unsigned nFlags)
{
    SetNumber(nValue, nMinDigits, nBase, nFlags);
}

void KxString::SetNumberUInt(unsigned nValue, int nMinDigits, int nBase, unsigned nFlags)
{
    SetNumber(nValue, nMinDigits, nBase, nFlags);
}

void KxString::SetNumberUInt64(uint64_t nValue, int nMinDigits, int nBase, unsigned nFlags)
{
    int nPosition = 0;
    FormatUnsignedToBuffer(GetNewBuffer(32), 32, &nPosition, nValue, nMinDigits, nBase, nFlags);
    ReleaseBuffer(nPosition);
}

int KxString::FormatDoubleToBuffer(wchar_t (&aText)[DOUBLE_SIZE], unsigned nDecimals, bool bFixed,
                                   int nMinIntegerDigits, unsigned nFlags, double dValue)
{
    constexpr int SIZE = 256;
    constexpr int MAX_BEFORE_FRACTION = 192;
    int nPosition = 0;
    if (!std::isfinite(dValue))
    {
        aText[nPosition++] = '?';
        return nPosition;
    }
    if (dValue < 0)
        aText[nPosition++] = '-';
    else if (nFlags & 2)
        aText[nPosition++] = '+';

    const double dMagnitude = std::fabs(dValue);
    const double dInteger = std::floor(dMagnitude);
    Fraction fraction;
    if (dMagnitude != dInteger || (bFixed && nDecimals != unsigned(-1)))
    {
        const int nMaxDecimals = int(std::min(nDecimals, 16u));
        fraction = GetFraction(dMagnitude - dInteger, nMaxDecimals);
        for (; bFixed && fraction.nCount < nMaxDecimals; fraction.nCount++)
            fraction.nDigits *= 10;
    }
    const bool bCarry = fraction.nDigits >= PowerOfTen(fraction.nCount);
    if (bCarry)
        fraction.nDigits = 0;
    for (; !bFixed && fraction.nCount > 0 && fraction.nDigits % 10 == 0; fraction.nCount--)
        fraction.nDigits /= 10;

    if (dInteger >= 0x1p63)
        nPosition += swprintf(aText + nPosition, size_t(DOUBLE_SIZE - nPosition), L"%.0f", dInteger);
    else if (!(nFlags & 4) || dInteger + bCarry > 0 || fraction.nCount == 0)
        FormatIntegerToBuffer(aText, SIZE, &nPosition, int64_t(dInteger) + bCarry, nMinIntegerDigits, 10, 0);

    if (fraction.nCount > 0 && nPosition < MAX_BEFORE_FRACTION)
    {
        aText[nPosition++] = nFlags & 1 ? L'.' : GetLocaleDecimalPoint();
        FormatIntegerToBuffer(aText, SIZE, &nPosition, int64_t(fraction.nDigits), fraction.nCount, 10, 0);
    }
    return nPosition;
}

void KxString::SetDouble(unsigned nDecimals, bool bFixed, int nMinIntegerDigits, unsigned nFlags, double dValue)
{
    wchar_t aText[DOUBLE_SIZE];
    const int nLength = FormatDoubleToBuffer(aText, nDecimals, bFixed, nMinIntegerDigits, nFlags, dValue);
    SetChars(aText, nLength);
}

void KxString::SetBool(bool bValue)
{
    Set(bValue ? L"1" : L"0", 1);
}

bool KxString::IsInteger() const
{
    KxString text;
    text.SetNumberInt(ToInt());
    return text == *this;
}
