#include "KxCoreLib/formats/KxBigNum.h"

#include <algorithm>
#include <bit>
#include <cstdio>
#include <cstring>
#include <cwchar>

namespace
{

constexpr uint32_t MAX_WORDS = BigNum::MAX_WORDS;
constexpr uint64_t WORD_BASE = uint64_t(1) << 32;

[[noreturn]] void Fail(BigNumError::Code nCode)
{
    throw BigNumError{nCode};
}

// Takes over a computed number: drops zero words at the top and refuses what is too long.
void SetWords(BigNum& n, const uint32_t* pWords, uint32_t nCount)
{
    while (nCount > 0 && pWords[nCount - 1] == 0)
        nCount--;
    if (nCount > MAX_WORDS)
        Fail(BigNumError::TOO_LARGE);
    memmove(n.m_aWords, pWords, nCount * sizeof(uint32_t));
    n.m_nCount = nCount;
}

// Copies words moved up by less than a word's bits; the target has one word more.
void ShiftWordsUp(const uint32_t* pWords, uint32_t nCount, int nShift, uint32_t* pOut)
{
    uint64_t nCarry = 0;
    for (uint32_t n = 0; n < nCount; n++)
    {
        nCarry |= uint64_t(pWords[n]) << nShift;
        pOut[n] = uint32_t(nCarry);
        nCarry >>= 32;
    }
    pOut[nCount] = uint32_t(nCarry);
}

// Takes nFactor times the divisor away from the words; true when that went below zero.
bool SubtractProduct(uint32_t* pWords, const BigNum& divisor, uint32_t nFactor)
{
    uint64_t nCarry = 0;
    for (uint32_t n = 0; n < divisor.m_nCount; n++)
    {
        nCarry += uint64_t(divisor.m_aWords[n]) * nFactor;
        const uint32_t nTaken = uint32_t(nCarry);
        nCarry = (nCarry >> 32) + (pWords[n] < nTaken);
        pWords[n] -= nTaken;
    }
    const bool bBelowZero = pWords[divisor.m_nCount] < nCarry;
    pWords[divisor.m_nCount] -= uint32_t(nCarry);
    return bBelowZero;
}

void AddBack(uint32_t* pWords, const BigNum& divisor)
{
    uint64_t nCarry = 0;
    for (uint32_t n = 0; n < divisor.m_nCount; n++)
    {
        nCarry += uint64_t(pWords[n]) + divisor.m_aWords[n];
        pWords[n] = uint32_t(nCarry);
        nCarry >>= 32;
    }
    pWords[divisor.m_nCount] += uint32_t(nCarry);
}

// Long division by a divisor whose top bit is set. The words, one more than nCount, become the remainder.
void Divide(uint32_t* pWords, uint32_t nCount, const BigNum& divisor, uint32_t* pQuotient)
{
    const uint32_t nLength = divisor.m_nCount;
    const uint64_t nTop = divisor.m_aWords[nLength - 1];
    const uint64_t nSecond = nLength > 1 ? divisor.m_aWords[nLength - 2] : 0;
    for (uint32_t n = nCount - nLength + 1; n-- > 0;)
    {
        uint32_t* const pPart = pWords + n;
        const uint64_t nUpper = uint64_t(pPart[nLength]) << 32 | pPart[nLength - 1];
        const uint64_t nNext = nLength > 1 ? pPart[nLength - 2] : 0;
        uint64_t nEstimate = nUpper / nTop;
        uint64_t nRest = nUpper % nTop;
        // Two leading words of the divisor leave an estimate that is too high by one at most.
        while (nRest < WORD_BASE && (nEstimate >= WORD_BASE || nEstimate * nSecond > (nRest << 32 | nNext)))
        {
            nEstimate--;
            nRest += nTop;
        }
        if (SubtractProduct(pPart, divisor, uint32_t(nEstimate)))
        {
            AddBack(pPart, divisor);
            nEstimate--;
        }
        if (pQuotient)
            pQuotient[n] = uint32_t(nEstimate);
    }
}

// Divides by a number given with its top bit moved up by nShift.
void DivideShifted(const BigNum& a, const BigNum& shifted, int nShift, uint32_t* pQuotient, BigNum& remainder)
{
    uint32_t aWords[MAX_WORDS + 2];
    ShiftWordsUp(a.m_aWords, a.m_nCount, nShift, aWords);
    aWords[a.m_nCount + 1] = 0;
    Divide(aWords, a.m_nCount + 1, shifted, pQuotient);
    SetWords(remainder, aWords, shifted.m_nCount);
    BigNumShiftRight(remainder, uint32_t(nShift));
}

void ShiftToTop(const BigNum& n, BigNum& shifted, int& nShift)
{
    nShift = 32 - BigNumTopWordBits(n);
    shifted = n;
    BigNumShiftLeft(shifted, uint32_t(nShift));
}

template <class CHAR>
int ReadText(BigNum& n, const char* pAlphabet, const CHAR* pText)
{
    const uint32_t nRadix = uint32_t(strlen(pAlphabet));
    n.m_nCount = 0;
    if (nRadix == 0)
        return BigNumError::NOT_A_DIGIT;
    for (; *pText; pText++)
    {
        const char* pDigit = std::make_unsigned_t<CHAR>(*pText) < 256 ? strchr(pAlphabet, int(*pText)) : nullptr;
        if (!pDigit)
            return BigNumError::NOT_A_DIGIT;
        uint64_t nCarry = uint64_t(pDigit - pAlphabet);
        for (uint32_t nWord = 0; nWord < n.m_nCount; nWord++)
        {
            nCarry += uint64_t(n.m_aWords[nWord]) * nRadix;
            n.m_aWords[nWord] = uint32_t(nCarry);
            nCarry >>= 32;
        }
        if (nCarry == 0)
            continue;
        if (n.m_nCount == MAX_WORDS)
            return BigNumError::TOO_LARGE;
        n.m_aWords[n.m_nCount++] = uint32_t(nCarry);
    }
    return 0;
}

// Divides in place and returns the remainder.
uint32_t DivideByWord(BigNum& n, uint32_t nDivisor)
{
    uint64_t nRest = 0;
    for (uint32_t nWord = n.m_nCount; nWord-- > 0;)
    {
        nRest = nRest << 32 | n.m_aWords[nWord];
        n.m_aWords[nWord] = uint32_t(nRest / nDivisor);
        nRest %= nDivisor;
    }
    SetWords(n, n.m_aWords, n.m_nCount);
    return uint32_t(nRest);
}

}   // namespace

void BigNumClear(BigNum& n)
{
    n.m_nCount = 0;
}

void BigNumCopy(const BigNum& source, BigNum& target)
{
    target = source;
}

void BigNumSetSmall(BigNum& n, uint16_t nValue)
{
    BigNumSetU64(n, nValue);
}

void BigNumSetWord16(BigNum& n, uint16_t nValue)
{
    BigNumSetU64(n, nValue);
}

void BigNumSetU64(BigNum& n, uint64_t nValue)
{
    const uint32_t aWords[] = {uint32_t(nValue), uint32_t(nValue >> 32)};
    SetWords(n, aWords, 2);
}

uint32_t BigNumToU32(const BigNum& n)
{
    if (n.m_nCount > 1)
        Fail(BigNumError::NOT_CONVERTIBLE);
    return n.m_nCount > 0 ? n.m_aWords[0] : 0;
}

uint64_t BigNumToU64(const BigNum& n)
{
    if (n.m_nCount > 2)
        Fail(BigNumError::NOT_CONVERTIBLE);
    return (n.m_nCount > 1 ? uint64_t(n.m_aWords[1]) << 32 : 0) | (n.m_nCount > 0 ? n.m_aWords[0] : 0);
}

int BigNumBitLength(const BigNum& n)
{
    return n.m_nCount == 0 ? 0 : int(n.m_nCount - 1) * 32 + BigNumTopWordBits(n);
}

int BigNumTopWordBits(const BigNum& n)
{
    return n.m_nCount == 0 ? 0 : int(std::bit_width(n.m_aWords[n.m_nCount - 1]));
}

int BigNumCompare(const BigNum& a, const BigNum& b)
{
    if (a.m_nCount != b.m_nCount)
        return a.m_nCount < b.m_nCount ? -1 : 1;
    for (uint32_t n = a.m_nCount; n-- > 0;)
        if (a.m_aWords[n] != b.m_aWords[n])
            return a.m_aWords[n] < b.m_aWords[n] ? -1 : 1;
    return 0;
}

int BigNumIsEqual(const BigNum& a, const BigNum& b)
{
    return BigNumCompare(a, b) == 0 ? -1 : 0;
}

int BigNumDiffers(const BigNum& a, const BigNum& b)
{
    return BigNumCompare(a, b) == 0 ? 0 : -1;
}

void BigNumShiftLeft(BigNum& n, uint32_t nBits)
{
    if (n.m_nCount == 0)
        return;
    if (uint64_t(BigNumBitLength(n)) + nBits > MAX_WORDS * 32)
        Fail(BigNumError::TOO_LARGE);
    uint32_t aWords[MAX_WORDS + 1] = {};
    ShiftWordsUp(n.m_aWords, n.m_nCount, int(nBits % 32), aWords + nBits / 32);
    SetWords(n, aWords, nBits / 32 + n.m_nCount + 1);
}

void BigNumShiftLeftIfSet(BigNum& n, uint32_t nBits)
{
    if (nBits > 0)
        BigNumShiftLeft(n, nBits);
}

void BigNumShiftRight(BigNum& n, uint32_t nBits)
{
    const uint32_t nWords = nBits / 32;
    if (nWords >= n.m_nCount)
        return BigNumClear(n);
    const uint32_t nCount = n.m_nCount - nWords;
    for (uint32_t nWord = 0; nWord < nCount; nWord++)
    {
        const uint64_t nUpper = nWord + 1 < nCount ? n.m_aWords[nWord + nWords + 1] : 0;
        n.m_aWords[nWord] = uint32_t((nUpper << 32 | n.m_aWords[nWord + nWords]) >> nBits % 32);
    }
    SetWords(n, n.m_aWords, nCount);
}

void BigNumAdd(const BigNum& a, const BigNum& b, BigNum& result)
{
    const BigNum& longer = a.m_nCount >= b.m_nCount ? a : b;
    const BigNum& shorter = a.m_nCount >= b.m_nCount ? b : a;
    uint32_t aWords[MAX_WORDS + 1];
    uint64_t nCarry = 0;
    for (uint32_t n = 0; n < longer.m_nCount; n++)
    {
        nCarry += uint64_t(longer.m_aWords[n]) + (n < shorter.m_nCount ? shorter.m_aWords[n] : 0);
        aWords[n] = uint32_t(nCarry);
        nCarry >>= 32;
    }
    aWords[longer.m_nCount] = uint32_t(nCarry);
    SetWords(result, aWords, longer.m_nCount + 1);
}

void BigNumAddTo(BigNum& a, const BigNum& b)
{
    BigNumAdd(a, b, a);
}

void BigNumSub(const BigNum& a, const BigNum& b, BigNum& result)
{
    if (BigNumCompare(a, b) < 0)
        Fail(BigNumError::BELOW_ZERO);
    uint32_t aWords[MAX_WORDS];
    bool bBorrow = false;
    for (uint32_t n = 0; n < a.m_nCount; n++)
    {
        const uint64_t nTaken = uint64_t(n < b.m_nCount ? b.m_aWords[n] : 0) + bBorrow;
        bBorrow = a.m_aWords[n] < nTaken;
        aWords[n] = uint32_t(a.m_aWords[n] - nTaken);
    }
    SetWords(result, aWords, a.m_nCount);
}

void BigNumSubFrom(BigNum& a, const BigNum& b)
{
    BigNumSub(a, b, a);
}

void BigNumMulWord(const BigNum& a, uint32_t nWord, BigNum& result)
{
    uint32_t aWords[MAX_WORDS + 1] = {};
    BigNumMulAddWord(a, nWord, aWords, 0);
    SetWords(result, aWords, a.m_nCount + 1);
}

void BigNumMul(const BigNum& a, const BigNum& b, BigNum& result)
{
    uint32_t aWords[2 * MAX_WORDS + 1];
    std::fill_n(aWords, a.m_nCount + b.m_nCount, 0);
    for (uint32_t n = 0; n < b.m_nCount; n++)
        BigNumMulAddWord(a, b.m_aWords[n], aWords, n);
    SetWords(result, aWords, a.m_nCount + b.m_nCount);
}

void BigNumMulAddWord(const BigNum& a, uint32_t nWord, uint32_t* pWords, uint32_t nOffset)
{
    pWords += nOffset;
    uint64_t nCarry = 0;
    for (uint32_t n = 0; n < a.m_nCount; n++)
    {
        nCarry += uint64_t(a.m_aWords[n]) * nWord + pWords[n];
        pWords[n] = uint32_t(nCarry);
        nCarry >>= 32;
    }
    for (pWords += a.m_nCount; nCarry != 0; nCarry >>= 32)
    {
        nCarry += *pWords;
        *pWords++ = uint32_t(nCarry);
    }
}

void BigNumDivMod(const BigNum& a, const BigNum& b, BigNum& quotient, BigNum& remainder)
{
    if (b.m_nCount == 0)
        Fail(BigNumError::DIVISION_BY_ZERO);
    if (BigNumCompare(a, b) < 0)
    {
        remainder = a;
        return BigNumClear(quotient);
    }
    BigNum shifted;
    int nShift;
    ShiftToTop(b, shifted, nShift);
    uint32_t aQuotient[MAX_WORDS + 1];
    const uint32_t nQuotientWords = a.m_nCount - b.m_nCount + 2;
    DivideShifted(a, shifted, nShift, aQuotient, remainder);
    SetWords(quotient, aQuotient, nQuotientWords);
}

void BigNumMod(const BigNum& a, const BigNum& b, BigNum& remainder)
{
    BigNum quotient;
    BigNumDivMod(a, b, quotient, remainder);
}

void BigNumComplement(uint32_t* pWords, uint32_t nCount)
{
    if (nCount > MAX_WORDS)
        Fail(BigNumError::TOO_LARGE);
    std::transform(pWords, pWords + nCount, pWords, [](uint32_t nWord) { return ~nWord; });
}

void BigNumPrint(const BigNum& n)
{
    printf("[%ld]", long(n.m_nCount));
    for (uint32_t nWord = n.m_nCount; nWord-- > 0;)
        printf("%lx ", static_cast<unsigned long>(n.m_aWords[nWord]));
}

int BigNumFromText(BigNum& n, const char* pAlphabet, const wchar_t* pText)
{
    return ReadText(n, pAlphabet, pText);
}

int BigNumFromTextA(BigNum& n, const char* pAlphabet, const char* pText)
{
    return ReadText(n, pAlphabet, pText);
}

int BigNumToText(const BigNum& n, const char* pAlphabet, char* pBuffer, int nSize)
{
    const uint32_t nRadix = uint32_t(strlen(pAlphabet));
    if (nRadix == 0)
        return BigNumError::DIVISION_BY_ZERO;
    if (nSize < 2)
        return BigNumError::SHORT_BUFFER;
    BigNum rest = n;
    int nLength = 0;
    do
    {
        if (nLength == nSize - 1)
            return BigNumError::SHORT_BUFFER;
        pBuffer[nLength++] = pAlphabet[DivideByWord(rest, nRadix)];
    } while (rest.m_nCount > 0);
    pBuffer[nLength] = 0;
    std::reverse(pBuffer, pBuffer + nLength);
    return 0;
}

void BigNumModContextInit(BigNumModContext& context, const BigNum& modulus)
{
    if (BigNumBitLength(modulus) < 64)
        Fail(BigNumError::SMALL_MODULUS);
    context.m_modulus = modulus;
    ShiftToTop(modulus, context.m_shifted, context.m_nShift);
}

void BigNumModMul(const BigNumModContext& context, const BigNum& a, const BigNum& b, BigNum& result)
{
    BigNumMul(a, b, result);
    if (BigNumCompare(result, context.m_modulus) >= 0)
        DivideShifted(result, context.m_shifted, context.m_nShift, nullptr, result);
}
