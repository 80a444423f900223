/*
 * Searches, cuts, replaces and trims the text of a string. Positions count from 0, and -1 means
 * not found. Searches that respect case compare characters in memory, while FindNoCase asks the
 * text service; FindText chooses between the two. Removing and replacing texts takes two steps:
 * hits are gathered while the string is unchanged, then the new text is made in one go. CReplacer
 * does this for ReplaceMany and needs SetTexts, FindHits and Write called in that order. The trim
 * methods differ only in the ends and the test that they hand to TrimEnds.
 */
#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxDigits.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "interfaces/IKxTextService.h"

#include <algorithm>
#include <climits>
#include <cstring>

// wcschr counts the terminator as part of the set, so without the test for 0 a zero character
// would be found in every set.
static bool IsInSet(const wchar_t* pSet, wchar_t ch)
{
    return ch && wcschr(pSet, ch);
}

// Reads nCount characters from both texts without looking for a terminator, so the caller must
// know that both are long enough.
bool KxString::EqualChars(const wchar_t* pText1, const wchar_t* pText2, int nCount, bool bCaseSensitive)
{
    if (bCaseSensitive)
        return wmemcmp(pText1, pText2, size_t(nCount)) == 0;
    return std::equal(pText1, pText1 + nCount, pText2,
                      [](wchar_t a, wchar_t b) { return KxStringGlobals::ToLower(a) == KxStringGlobals::ToLower(b); });
}

// The length test comes first and keeps EqualChars from reading past the end. In a string of 5
// characters, a text of 3 can match at 2 but not at 3. A negative index is not caught here.
bool KxString::MatchesAt(int nIndex, const wchar_t* pText, int nCount, bool bCaseSensitive) const
{
    return nCount <= GetLength() - nIndex && EqualChars(m_pText + nIndex, pText, nCount, bCaseSensitive);
}

int KxString::FindChar(wchar_t ch, int nStart) const
{
    if (nStart < 0 || nStart >= GetLength() || ch == 0)
        return -1;
    const wchar_t* pFound = wmemchr(m_pText + nStart, ch, size_t(GetLength() - nStart));
    return pFound ? int(pFound - m_pText) : -1;
}

int KxString::Find(const wchar_t* pText, int nStart) const
{
    return FindChars(pText, LengthOf(pText), nStart);
}

// Jumps with wmemchr to the next place where the first character fits and compares the whole text
// only there. An empty text is found at nStart itself, so callers that step on by the length of
// the text must turn it away or they would never end.
int KxString::FindChars(const wchar_t* pText, int nCount, int nStart) const
{
    if (nStart < 0 || nStart >= GetLength())
        return -1;
    if (nCount == 0)
        return nStart;
    // With 10 characters and a text of 3, pEnd is at 8, so 7 is the last start tried. If the text
    // is longer than the rest, pEnd is not beyond the start and the loop does not run.
    const wchar_t* pEnd = m_pText + GetLength() - nCount + 1;   // no match starts here or later
    for (const wchar_t* p = m_pText + nStart; p < pEnd; p++)
    {
        p = wmemchr(p, *pText, size_t(pEnd - p));
        if (!p)
            return -1;
        if (wmemcmp(p, pText, size_t(nCount)) == 0)
            return int(p - m_pText);
    }
    return -1;
}

// A negative start counts as 0 here, whereas FindChars answers it with -1. Without a text service
// nothing is found. For "cd" in "abcDEF" the result is 2, or 4 with bReturnEnd.
int KxString::FindNoCase(const wchar_t* pText, int nStart, bool bReturnEnd) const
{
    nStart = std::max(nStart, 0);
    IKxTextService* pService = nStart < GetLength() ? KxTools::GetTextService() : nullptr;
    if (!pService)
        return -1;
    const int nFound = pService->Find(m_pText + nStart, pText ? pText : L"", 3);
    const int nCount = LengthOf(pText);
    // Callers take a hit to be as long as the text they searched for, so one that would then run
    // past the end is refused. The sum is made in 64 bits so that it cannot overflow.
    if (nFound < 0 || int64_t(nStart) + nFound + nCount > GetLength())
        return -1;
    return nStart + nFound + (bReturnEnd ? nCount : 0);
}

int KxString::FindText(const wchar_t* pText, int nStart, bool bCaseSensitive) const
{
    return bCaseSensitive ? Find(pText, nStart) : FindNoCase(pText, nStart);
}

int KxString::FindOneOf(const wchar_t* pSet, int nStart) const
{
    if (!pSet)
        return -1;
    for (int n = std::max(nStart, 0); n < GetLength(); n++)
        if (IsInSet(pSet, m_pText[n]))
            return n;
    return -1;
}

// The search runs backwards and includes nStart. A start outside the string, such as -1, means the
// last character. In an empty string n begins at -1, which is already the answer.
int KxString::ReverseFindChar(wchar_t ch, int nStart) const
{
    int n = nStart >= 0 && nStart < GetLength() ? nStart : GetLength() - 1;
    while (n >= 0 && m_pText[n] != ch)
        n--;
    return n;
}

int KxString::ReverseFindOneOf(const wchar_t* pSet, int nStart) const
{
    if (!pSet)
        return -1;
    int n = nStart >= 0 && nStart < GetLength() ? nStart : GetLength() - 1;
    while (n >= 0 && !IsInSet(pSet, m_pText[n]))
        n--;
    return n;
}

// An empty text is turned away here because ReverseFindText would match it at once and return the
// length of the string.
int KxString::ReverseFind(const wchar_t* pText, bool bCaseSensitive) const
{
    return pText && *pText ? ReverseFindText(pText, bCaseSensitive) : -1;
}

int KxString::ReverseFindText(const wchar_t* pText, bool bCaseSensitive) const
{
    const int nCount = LengthOf(pText);
    // The last place where the text still fits: 7 for 10 characters and a text of 3. A text longer
    // than the string makes this negative, perhaps below -1, hence the std::max at the end.
    int n = GetLength() - nCount;
    while (n >= 0 && !EqualChars(m_pText + n, pText, nCount, bCaseSensitive))
        n--;
    return std::max(n, -1);
}

// Tries places outwards from the middle, ignoring case, the left one first, so the left wins when
// two are equally near. With 6 characters the order is 3, 2, 4, 1, 5, 0. The tests against the
// length keep out the place just behind the text and the only place in an empty string.
int KxString::FindNearestMiddle(const wchar_t* pText) const
{
    const int nCount = LengthOf(pText);
    const int nMiddle = GetLength() / 2;
    for (int nDistance = 0; nDistance <= nMiddle; nDistance++)
    {
        if (nMiddle - nDistance < GetLength() && MatchesAt(nMiddle - nDistance, pText, nCount, false))
            return nMiddle - nDistance;
        if (nMiddle + nDistance < GetLength() && MatchesAt(nMiddle + nDistance, pText, nCount, false))
            return nMiddle + nDistance;
    }
    return -1;
}

// Counts from 1, and hits do not overlap, as each search goes on behind the last hit. In "aaaa"
// the second "aa" is at 2 and there is no third.
int KxString::FindNth(const wchar_t* pText, int n, bool bCaseSensitive) const
{
    const int nCount = LengthOf(pText);
    if (nCount == 0 || n < 1)
        return -1;
    int nFound = FindText(pText, 0, bCaseSensitive);
    while (nFound >= 0 && --n > 0)
        nFound = FindText(pText, nFound + nCount, bCaseSensitive);
    return nFound;
}

// Counts hits that do not overlap: "aa" occurs twice in "aaaa". An empty text gives 0, since
// stepping on by no characters would find the same place for ever.
int KxString::CountText(const wchar_t* pText, bool bCaseSensitive) const
{
    const int nCount = LengthOf(pText);
    if (nCount == 0)
        return 0;
    int nHits = 0;
    for (int n = FindText(pText, 0, bCaseSensitive); n >= 0; n = FindText(pText, n + nCount, bCaseSensitive))
        nHits++;
    return nHits;
}

// In the pattern 0 stands for any character and 1 for a hexadecimal digit.
bool KxString::MatchesPatternBefore(const wchar_t* pText, int nEnd, const unsigned* pPattern, int nCount)
{
    for (int n = 0; n < nCount; n++)
    {
        // The pattern is laid so that it ends just before nEnd: with nEnd 10 and nCount 4 it
        // covers 6 to 9. The caller must see to it that nEnd is at least nCount.
        const wchar_t ch = pText[nEnd - nCount + n];
        if (pPattern[n] == 1 ? AsciiHexDigitValue(ch) > 15 : pPattern[n] != 0 && pPattern[n] != unsigned(ch))
            return false;
    }
    return true;
}

bool KxString::DeleteBeforeChar(wchar_t ch, bool bIncluding)
{
    return DeleteBefore(FindChar(ch), bIncluding);
}

bool KxString::DeleteAfterChar(wchar_t ch, bool bIncluding, int nStart)
{
    const int nFound = FindChar(ch, nStart);
    if (nFound < 0)
        return false;
    DeleteAfter(nFound, bIncluding);
    return true;
}

bool KxString::DeleteBeforeText(const wchar_t* pText, bool bIncludingText, bool bCaseSensitive)
{
    const int nFound = FindText(pText, 0, bCaseSensitive);
    if (nFound < 0)
        return false;
    // For "=" in "key=value" the hit is at 3, so 4 characters go with the text included and 3
    // without it.
    DeleteLeft(bIncludingText ? nFound + LengthOf(pText) : nFound);
    return true;
}

bool KxString::DeleteAfterText(const wchar_t* pText, bool bIncludingText, bool bCaseSensitive, int nStart)
{
    const int nFound = LengthOf(pText) > 0 ? FindText(pText, nStart, bCaseSensitive) : -1;
    if (nFound < 0)
        return false;
    // DeleteAfter is told to include the position it gets, so keeping the text means starting
    // behind it. For "=" in "key=value" the cut starts at 3, or at 4 when the text stays.
    DeleteAfter(bIncludingText ? nFound : nFound + LengthOf(pText), true);
    return true;
}

int KxString::RemoveChars(const KxString& set)
{
    // Leaves before GetBuffer is called, so a string without such characters is not touched.
    if (FindOneOf(set) < 0)
        return 0;
    const KxString held(set);   // the set may be this string itself
    const int nLength = GetLength();
    wchar_t* pBuffer = GetBuffer();
    // Moves the characters that stay to the front in their old order; ReleaseBuffer then sets the
    // shorter length. Removing "-" from "a-b-c" leaves "abc" and returns 2.
    wchar_t* pEnd = std::remove_if(pBuffer, pBuffer + nLength, [&](wchar_t ch) { return IsInSet(held, ch); });
    ReleaseBuffer(int(pEnd - pBuffer));
    return nLength - GetLength();
}

int KxString::RemoveText(const KxString& text, bool bCaseSensitive)
{
    const int nCount = text.GetLength();
    if (nCount == 0)
        return 0;
    // Holds a begin and an end for each hit, in rising order and without overlap. Removing "x"
    // from "xaxbx" gives 0, 1, 2, 3, 4, 5, which are three ranges, so the count is halved below.
    KxNumberArray<int> ranges;
    for (int n = FindText(text, 0, bCaseSensitive); n >= 0; n = FindText(text, n + nCount, bCaseSensitive))
    {
        ranges.Add(n);
        ranges.Add(n + nCount);
    }
    return RemoveRanges(ranges.GetData(), ranges.GetCount() / 2);
}

// Replaces texts in one pass: all hits are found first, then the result is written at its exact size.
class KxString::CReplacer
{
public:
    // Without a text service FindNoCase finds nothing, so the search then respects case instead.
    // The text is held by reference and must stay unchanged until Write is done, because the hits
    // are positions in it.
    CReplacer(const KxString& text, bool bCaseSensitive)
        : m_text(text), m_bCaseSensitive(bCaseSensitive || !KxTools::GetTextService())
    {
    }

    // False when one of the texts to find is empty.
    bool SetTexts(const wchar_t* const* ppSearch, const wchar_t* const* ppReplace, int nCount)
    {
        if (nCount > 1)
            m_list.SetSize(nCount);
        m_pTexts = nCount > 1 ? m_list.GetData() : &m_only;
        m_nTexts = nCount;
        for (int n = 0; n < nCount; n++)
        {
            const wchar_t* pReplace = ppReplace ? ppReplace[n] : nullptr;
            // A missing replacement has length 0, so its hits are simply deleted.
            m_pTexts[n] = {ppSearch[n], LengthOf(ppSearch[n]), pReplace, LengthOf(pReplace), -1};
            if (m_pTexts[n].m_nSearch == 0)
                return false;
            FindNext(m_pTexts[n], 0);
        }
        return true;
    }

    // The nearest text comes first; of two at one place, the earlier in the list.
    int FindHits(int nMaximum)
    {
        // As unsigned, -1 becomes the largest value, so a text that no longer occurs loses to any
        // that does. std::min_element returns the first of equals, which gives the earlier text in
        // the list its precedence.
        const auto IsNearer = [](const CText& a, const CText& b) { return unsigned(a.m_nNext) < unsigned(b.m_nNext); };
        while (m_hits.GetCount() < nMaximum)
        {
            const CText* pNearest = std::min_element(m_pTexts, m_pTexts + m_nTexts, IsNearer);   // -1 is farthest
            if (pNearest->m_nNext < 0)
                break;
            m_hits.Add({int(pNearest - m_pTexts), pNearest->m_nNext});
            const int nEnd = pNearest->m_nNext + pNearest->m_nSearch;
            // Texts whose next place lies inside the hit are searched again from its end, or hits
            // would overlap. With "ab" and "bc" in "abcbc", the hit at 0 ends at 2, so "bc" moves
            // from 1 to 3. Places farther on stay valid and cost no new search.
            for (int n = 0; n < m_nTexts; n++)
                if (m_pTexts[n].m_nNext >= 0 && m_pTexts[n].m_nNext < nEnd)
                    FindNext(m_pTexts[n], nEnd);
        }
        return m_hits.GetCount();
    }

    // With bKeepFound the found texts stay, between the prefix and the suffix.
    KxString Write(bool bKeepFound, const wchar_t* pPrefix, const wchar_t* pSuffix) const
    {
        const int nPrefix = LengthOf(pPrefix);
        const int nSuffix = LengthOf(pSuffix);
        // Summed in 64 bits so that many hits cannot overflow before OfLength checks the result.
        // It must agree exactly with what is copied below, as Copy has no bounds check.
        int64_t nLength = m_text.GetLength() + int64_t(m_hits.GetCount()) * (int64_t(nPrefix) + nSuffix);
        for (const KxStringReplaceHit& hit : m_hits)
            nLength += bKeepFound ? 0 : m_pTexts[hit.m_nSearch].m_nReplace - m_pTexts[hit.m_nSearch].m_nSearch;

        KxString result = OfLength(nLength);
        wchar_t* pOut = result.m_pText;
        const auto Copy = [&](const wchar_t* pText, int nCount) { pOut = std::copy_n(pText, nCount, pOut); };
        int nRead = 0;
        for (const KxStringReplaceHit& hit : m_hits)
        {
            const CText& text = m_pTexts[hit.m_nSearch];
            // Copies the untouched text between the last hit and this one. It relies on the hits
            // being in rising order.
            Copy(m_text.m_pText + nRead, hit.m_nPosition - nRead);
            Copy(pPrefix, nPrefix);
            if (bKeepFound)
                Copy(m_text.m_pText + hit.m_nPosition, text.m_nSearch);
            else
                Copy(text.m_pReplace, text.m_nReplace);
            Copy(pSuffix, nSuffix);
            nRead = hit.m_nPosition + text.m_nSearch;
        }
        // The rest behind the last hit. OfLength has already set the terminator.
        Copy(m_text.m_pText + nRead, m_text.GetLength() - nRead);
        return result;
    }

private:
    struct CText
    {
        const wchar_t* m_pSearch;
        int m_nSearch;
        const wchar_t* m_pReplace;
        int m_nReplace;
        int m_nNext;   // where it occurs next, -1 when it does not
    };

    void FindNext(CText& text, int nStart) const
    {
        text.m_nNext = m_bCaseSensitive ? m_text.FindChars(text.m_pSearch, text.m_nSearch, nStart)
                                        : m_text.FindNoCase(text.m_pSearch, nStart);
    }

    const KxString& m_text;
    const bool m_bCaseSensitive;
    CText m_only;   // most calls have one text and need no list
    KxArray<CText> m_list;
    // Points to m_only or into m_list, so a copied object would still refer to the texts of the
    // first.
    CText* m_pTexts = nullptr;
    int m_nTexts = 0;
    KxArray<KxStringReplaceHit> m_hits;
};

// Returns the number of hits, and leaves the string alone when there are none or when one of the
// search texts is empty. The string is assigned only after Write has finished, so the texts passed
// in may point into this very string. With bKeepFound the replacements are not used.
int KxString::ReplaceMany(const wchar_t* const* ppSearch, const wchar_t* const* ppReplace, int nCount,
                          bool bCaseSensitive, int nMaxReplacements, bool bKeepFound, const wchar_t* pPrefix,
                          const wchar_t* pSuffix)
{
    if (nCount < 1 || nMaxReplacements < 1)
        return 0;
    CReplacer replacer(*this, bCaseSensitive);
    if (!replacer.SetTexts(ppSearch, ppReplace, nCount))
        return 0;
    const int nHits = replacer.FindHits(nMaxReplacements);
    if (nHits > 0)
        *this = replacer.Write(bKeepFound, pPrefix, pSuffix);
    return nHits;
}

int KxString::Replace(const wchar_t* pSearch, const wchar_t* pReplace, bool bCaseSensitive)
{
    return ReplaceMany(&pSearch, &pReplace, 1, bCaseSensitive, INT_MAX, false, nullptr, nullptr);
}

int KxString::ReplaceNoCase(const wchar_t* pSearch, const wchar_t* pReplace, int nMaxReplacements)
{
    return ReplaceMany(&pSearch, &pReplace, 1, false, nMaxReplacements, false, nullptr, nullptr);
}

// Texts without a partner in the other list are ignored: of 3 to find and 2 replacements, only the
// first 2 count.
int KxString::ReplaceList(const KxStringArray& search, const KxStringArray& replace, bool bCaseSensitive)
{
    // A string is one pointer to its text, so an array of strings is an array of texts.
    return ReplaceMany(reinterpret_cast<const wchar_t* const*>(search.GetData()),
                       reinterpret_cast<const wchar_t* const*>(replace.GetData()),
                       std::min(search.GetCount(), replace.GetCount()), bCaseSensitive, INT_MAX, false, nullptr,
                       nullptr);
}

int KxString::ReplaceChar(wchar_t chOld, wchar_t chNew)
{
    const int nFirst = chOld == chNew ? -1 : FindChar(chOld);
    if (nFirst < 0)
        return 0;
    const int nLength = GetLength();
    wchar_t* pBuffer = GetBuffer();
    const int nCount = int(std::count(pBuffer + nFirst, pBuffer + nLength, chOld));
    std::replace(pBuffer + nFirst, pBuffer + nLength, chOld, chNew);
    // A zero as the new character ends the string at the first place replaced: "a;b;c" becomes
    // "a", while the count returned is still 2.
    ReleaseBuffer(chNew ? nLength : nFirst);
    return nCount;
}

int KxString::ReplaceFirst(const wchar_t* pSearch, const wchar_t* pReplace, int nStart)
{
    const int nFound = Find(pSearch, nStart);
    if (nFound >= 0)
        Splice(nFound, LengthOf(pSearch), pReplace, LengthOf(pReplace));
    return nFound;
}

namespace
{
// Bits that TrimEnds tests one by one; BOTH_ENDS is the other two together.
enum TextEnd : unsigned
{
    LEFT_END = 1,
    RIGHT_END = 2,
    BOTH_ENDS = 3
};
}   // namespace

// Measures both ends first and then cuts them with one call, because the pointers into the text
// may not hold once it changes. For blanks on both ends of "  ab " it asks DeleteEnds for 2 and 1.
template <class Unwanted>
static KxString& TrimEnds(KxString& text, unsigned nEnds, Unwanted IsUnwanted)
{
    const wchar_t* pBegin = text;
    const wchar_t* pEnd = pBegin + text.GetLength();
    const wchar_t* pFirst = nEnds & LEFT_END ? std::find_if_not(pBegin, pEnd, IsUnwanted) : pBegin;
    const wchar_t* pLast = pEnd;
    // Stopping at pFirst keeps characters from being counted twice: three blanks give 3 on the
    // left and 0 on the right.
    while (nEnds & RIGHT_END && pLast > pFirst && IsUnwanted(pLast[-1]))
        pLast--;
    text.DeleteEnds(int(pFirst - pBegin), int(pEnd - pLast));
    return text;
}

// What counts as a space is decided by the library's own locale, not by that of the process. Like
// the other trims it changes this string and returns it, so calls can be chained.
KxString& KxString::TrimLeft()
{
    return TrimEnds(*this, LEFT_END, KxStringGlobals::IsSpace);
}

KxString& KxString::TrimRight()
{
    return TrimEnds(*this, RIGHT_END, KxStringGlobals::IsSpace);
}

KxString& KxString::Trim()
{
    return TrimEnds(*this, BOTH_ENDS, KxStringGlobals::IsSpace);
}

KxString& KxString::TrimLeftChar(wchar_t ch)
{
    return TrimEnds(*this, LEFT_END, [ch](wchar_t c) { return c == ch; });
}

KxString& KxString::TrimRightChar(wchar_t ch)
{
    return TrimEnds(*this, RIGHT_END, [ch](wchar_t c) { return c == ch; });
}

KxString& KxString::TrimChar(wchar_t ch)
{
    return TrimEnds(*this, BOTH_ENDS, [ch](wchar_t c) { return c == ch; });
}

// A null set trims nothing, here and in the two methods below.
KxString& KxString::TrimLeftChars(const wchar_t* pSet)
{
    return TrimEnds(*this, LEFT_END, [pSet](wchar_t ch) { return pSet && IsInSet(pSet, ch); });
}

KxString& KxString::TrimRightChars(const wchar_t* pSet)
{
    return TrimEnds(*this, RIGHT_END, [pSet](wchar_t ch) { return pSet && IsInSet(pSet, ch); });
}

KxString& KxString::TrimChars(const wchar_t* pSet)
{
    return TrimEnds(*this, BOTH_ENDS, [pSet](wchar_t ch) { return pSet && IsInSet(pSet, ch); });
}
