/*
 * Changes and tests the case of texts, reverses them, and compares or removes their beginnings and
 * ends. The tests for a prefix or suffix pass through the comparing methods down to one character
 * loop, and the removing methods ask those tests first. Methods that write do so in the text's own
 * buffer and then release it with the length.
 */
#include "KxCoreLib/text/KxString.h"

#include <algorithm>

// A text that the mapping leaves as it is keeps its block, shared or not.
template <class Map>
static void MapCharacters(KxString& text, Map MapChar)
{
    const int nLength = text.GetLength();
    // Looks for the first character that changes before asking for a buffer: for "abC" in lower
    // case n stops at 2, and the mapping starts there.
    int n = 0;
    while (n < nLength && MapChar(text[n]) == text[n])
        n++;
    if (n == nLength)
        return;
    wchar_t* pBuffer = text.GetBuffer();
    std::transform(pBuffer + n, pBuffer + nLength, pBuffer + n, MapChar);
    text.ReleaseBuffer(nLength);
}

void KxString::MakeUpper()
{
    MapCharacters(*this, KxStringGlobals::ToUpper);
}

void KxString::MakeLower()
{
    MapCharacters(*this, KxStringGlobals::ToLower);
}

bool KxString::ContainsUpperCase(int nCount) const
{
    // A negative count means the whole text, and a count beyond the end is cut to the length.
    const wchar_t* pEnd = m_pText + (nCount < 0 ? GetLength() : std::min(nCount, GetLength()));
    // A character counts as upper case when lowering changes it, so digits and signs do not.
    return std::any_of<const wchar_t*>(m_pText, pEnd, [](wchar_t ch) { return KxStringGlobals::ToLower(ch) != ch; });
}

bool KxString::ContainsLowerCase(int nCount) const
{
    const wchar_t* pEnd = m_pText + (nCount < 0 ? GetLength() : std::min(nCount, GetLength()));
    return std::any_of<const wchar_t*>(m_pText, pEnd, [](wchar_t ch) { return KxStringGlobals::ToUpper(ch) != ch; });
}

void KxString::Reverse()
{
    const int nLength = GetLength();
    // Nothing to swap, so no buffer is asked for.
    if (nLength < 2)
        return;
    wchar_t* pBuffer = GetBuffer();
    std::reverse(pBuffer, pBuffer + nLength);
    ReleaseBuffer(nLength);
}

// The difference of the first pair of characters that differ, within nCount characters; both texts are terminated.
static int CompareChars(const wchar_t* pText1, const wchar_t* pText2, int nCount, bool bCaseSensitive)
{
    for (int n = 0; n < nCount; n++)
    {
        const wchar_t ch1 = bCaseSensitive ? pText1[n] : KxStringGlobals::ToLower(pText1[n]);
        const wchar_t ch2 = bCaseSensitive ? pText2[n] : KxStringGlobals::ToLower(pText2[n]);
        if (ch1 != ch2)
            return ch1 < ch2 ? -1 : 1;
    }
    return 0;
}

int KxString::ComparePrefix(const wchar_t* pText, bool bCaseSensitive) const
{
    // A text shorter than pText is no danger to the loop: its terminator differs from the
    // character there and ends it, as "ab" against "abc" gives -1.
    return CompareChars(m_pText, pText, LengthOf(pText), bCaseSensitive);
}

int KxString::CompareSuffix(const wchar_t* pText, bool bCaseSensitive) const
{
    const int nCount = LengthOf(pText);
    // A longer pText is ruled out first, since the start of the comparison would lie before the
    // text.
    return nCount > GetLength() ? -1 : CompareChars(m_pText + GetLength() - nCount, pText, nCount, bCaseSensitive);
}

int KxString::ComparePrefixOr(const wchar_t* pText, bool bCaseSensitive, int nDefault) const
{
    // An empty pText would equal the beginning of every text, so the caller says what null and
    // empty mean.
    return pText && *pText ? ComparePrefix(pText, bCaseSensitive) : nDefault;
}

int KxString::CompareSuffixOr(const wchar_t* pText, bool bCaseSensitive, int nDefault) const
{
    return pText && *pText ? CompareSuffix(pText, bCaseSensitive) : nDefault;
}

bool KxString::StartsWith(const wchar_t* pText, bool bIgnoreCase) const
{
    // The default of 1 makes a null or empty pText no match.
    return ComparePrefixOr(pText, !bIgnoreCase, 1) == 0;
}

bool KxString::EndsWith(const wchar_t* pText, bool bIgnoreCase) const
{
    return CompareSuffixOr(pText, !bIgnoreCase, 1) == 0;
}

bool KxString::StartsWithChar(wchar_t ch, bool bIgnoreCase) const
{
    return EqualChars(m_pText, &ch, 1, !bIgnoreCase);
}

bool KxString::EndsWithChar(wchar_t ch, bool bIgnoreCase) const
{
    // For an empty text this looks at the terminator instead of the place before the text.
    return EqualChars(m_pText + std::max(GetLength() - 1, 0), &ch, 1, !bIgnoreCase);
}

bool KxString::RemovePrefix(const wchar_t* pText, bool bCaseSensitive)
{
    // The two flags have opposite senses, hence the negation. A null or empty pText ends here with
    // false.
    if (!StartsWith(pText, !bCaseSensitive))
        return false;
    DeleteLeft(LengthOf(pText));
    return true;
}

bool KxString::RemoveSuffix(const wchar_t* pText, bool bCaseSensitive)
{
    if (!EndsWith(pText, !bCaseSensitive))
        return false;
    DeleteRight(LengthOf(pText));
    return true;
}
