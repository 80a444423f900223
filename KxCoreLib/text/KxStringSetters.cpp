/*
 * Fills a string from characters, another string, joined parts or random characters, and checks or
 * searches its content. Direct fills request a buffer, write to it and then set the length with
 * ReleaseBuffer. A source may be the string itself, so it is held, or the result is built apart,
 * until copying is done.
 */
#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/text/KxRegexCache.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

void KxString::AssignChar(wchar_t c)
{
    SetChars(&c, c ? 1 : 0);
}

void KxString::SetChars(const wchar_t* pChars, int nCount)
{
    // Null and a count below 1 both empty the string.
    if (nCount < 1 || !pChars)
    {
        Empty();
        return;
    }
    // pChars may point into this string's own text; the held copy keeps that text alive when
    // GetNewBuffer replaces it.
    const KxString held = OwnsText(pChars) ? *this : KxString();
    wchar_t* pBuffer = GetNewBuffer(nCount);
    memmove(pBuffer, pChars, size_t(nCount) * sizeof(wchar_t));
    ReleaseBuffer(nCount);
}

void KxString::SetPrivateCopy(const KxString& source, bool bExact)
{
    const KxString held(source);   // the source may be this string itself
    if (held.IsEmpty())
    {
        Empty();
        return;
    }
    wchar_t* pBuffer = GetBuffer(held.GetLength(), bExact, false);
    memcpy(pBuffer, held.m_pText, size_t(held.GetLength()) * sizeof(wchar_t));
    ReleaseBuffer(held.GetLength());
}

void KxString::SetConcat(const KxString& part1, const KxString& part2)
{
    *this = part1 + part2;
}

void KxString::SetConcat(const KxString& part1, const KxString& part2, const KxString& part3)
{
    KxString joined;
    // The sum is formed in 64 bits so that CheckLength sees the true total instead of a wrapped
    // one.
    joined.GetNewBuffer(CheckLength(int64_t(part1.GetLength()) + part2.GetLength() + part3.GetLength()));
    // Sets the length back to 0 so that Append4 starts at the front of the reserved buffer.
    joined.ReleaseBuffer(0);
    joined.Append4(part1, part1.GetLength(), part2, part2.GetLength(), part3, part3.GetLength(), nullptr, 0, -1);
    *this = std::move(joined);
}

void KxString::SetRandom(int nLength, bool bLowerCase, bool bUpperCase, bool bDigits)
{
    KxString alphabet;
    if (bLowerCase)
        alphabet += L"abcdefghijklmnopqrstuvwxyz";
    if (bUpperCase)
        alphabet += L"ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    if (bDigits)
        alphabet += L"0123456789";
    // An empty alphabet must leave here, as the modulo below would divide by zero.
    if (nLength < 1 || alphabet.IsEmpty())
    {
        Empty();
        return;
    }
    wchar_t* pBuffer = GetNewBuffer(nLength);
    // The characters come from rand(), so equal srand seeds repeat the same text.
    std::generate_n(pBuffer, nLength, [&] { return alphabet[rand() % alphabet.GetLength()]; });
    ReleaseBuffer(nLength);
}

bool KxString::ContainsOnly(bool bLetters, bool bDigits, const KxString& extra, int nMinLength, int nMaxLength) const
{
    if (GetLength() < nMinLength || GetLength() > nMaxLength)
        return false;
    const unsigned nAllowed = (bLetters ? KxStringGlobals::LETTER : 0u) | (bDigits ? KxStringGlobals::DIGIT : 0u);
    // An empty text passes if nMinLength allows it. With both flags off, only the characters in
    // extra count.
    return std::all_of(m_pText, m_pText + GetLength(),
                       [&](wchar_t ch) { return KxStringGlobals::IsClass(ch, nAllowed) || extra.FindChar(ch) >= 0; });
}

bool KxString::IsNumeric(bool bAllowEmpty, bool bAllowSeparators) const
{
    if (IsEmpty())
        return bAllowEmpty;
    if (GetLength() > 32)
        return false;
    // The comparison adds 1 to skip one leading minus. Separators may stand anywhere and repeat,
    // so "1.2.3" passes when they are allowed.
    return std::all_of(m_pText + (m_pText[0] == L'-'), m_pText + GetLength(),
                       [&](wchar_t ch)
                       { return KxStringGlobals::IsDigit(ch) || (bAllowSeparators && (ch == L',' || ch == L'.')); });
}

bool KxString::RegexSearch(const KxString& pattern, KxStringArray& groups, bool bCaseSensitive, KxRegexCache* pCache,
                           int* pPosition, int* pCharsAfter) const
{
    return KxRegexCache::Search(*this, pattern, groups, bCaseSensitive, pCache, pPosition, pCharsAfter);
}
