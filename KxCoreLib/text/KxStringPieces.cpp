/*
 * Cuts, finds, removes and replaces pieces of a string by position, by character set or by a pair
 * of markers. The positional and set-based cuts end in Mid, which clamps its range, so a start or
 * count outside the text gives a shorter or empty piece. The marker methods rest on FindBetween,
 * which reports a start and an end behind the last character. Extracting callers hand both to
 * MidRange; removing ones first collect them as a flat list of pairs, so that the positions stay
 * valid until RemoveRanges changes the text.
 */
#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/text/KxStringArray.h"

#include <algorithm>

KxString KxString::Mid(int nFirst, int nCount) const
{
    // The start is clamped first because the room left for the count depends on it. A negative
    // start moves to 0 without shortening the count: Mid(-2, 3) of "abcdef" is "abc".
    nFirst = std::clamp(nFirst, 0, GetLength());
    nCount = std::clamp(nCount, 0, GetLength() - nFirst);
    return nCount == GetLength() ? *this : KxString(m_pText + nFirst, size_t(nCount));
}

KxString KxString::MidToEnd(int nFirst) const
{
    return Mid(nFirst, GetLength());
}

KxString KxString::MidRange(int nFirst, int nEnd) const
{
    // The difference is taken in 64 bits, as a large end minus a negative start can exceed an int,
    // and is cut to the length before it is narrowed.
    return nEnd > nFirst ? Mid(nFirst, int(std::min<int64_t>(int64_t(nEnd) - nFirst, GetLength()))) : KxString();
}

KxString KxString::Left(int n) const
{
    return Mid(0, n);
}

KxString KxString::Right(int n) const
{
    n = std::clamp(n, 0, GetLength());
    return Mid(GetLength() - n, n);
}

KxString KxString::Slice(int nStart, int nEnd, int nStep) const
{
    // An end of -1 asks for the single character at the start, whatever the step. A backward slice
    // that is to include index 0 therefore needs a lower end, such as -2.
    if (nEnd == -1)
        return Mid(nStart, 1);
    if (nStep == 0)
        return {};
    // Steps outside the text yield nothing: the first one inside is reached in one go.
    const int64_t nLast = GetLength() - 1;
    int64_t n = nStart;
    // Rounds the distance up to whole steps, which keeps the sequence in phase: start -5 with step
    // 3 adds 6 and goes on at 1, just as -5, -2, 1 would.
    if (nStep > 0 && n < 0)
        n += (-n + nStep - 1) / nStep * nStep;
    // The same from above: start 10, last index 5 and step -2 subtract 6 and go on at 4. The step
    // is widened before it is negated, since the lowest int has no positive counterpart.
    if (nStep < 0 && n > nLast)
        n -= (n - nLast + -int64_t(nStep) - 1) / -int64_t(nStep) * -int64_t(nStep);
    KxString result;
    for (; n >= 0 && n <= nLast && (nStep > 0 ? n < nEnd : n > nEnd); n += nStep)
        result.AppendChar(m_pText[n]);
    return result;
}

KxString KxString::LeftOfText(const wchar_t* pText, bool bIncludeText) const
{
    const int nFound = Find(pText);
    // Without a match nFound is negative, and Left turns that into an empty string.
    return Left(bIncludeText && nFound >= 0 ? nFound + LengthOf(pText) : nFound);
}

KxString KxString::AfterText(const wchar_t* pText, int nStart, bool bIgnoreCase, bool bIncludeText) const
{
    const int nFound = FindText(pText, nStart, !bIgnoreCase);
    if (nFound < 0)
        return {};
    return MidToEnd(bIncludeText ? nFound : nFound + LengthOf(pText));
}

KxString KxString::RightOfLastText(const wchar_t* pText, bool bIncludeText) const
{
    const int nFound = ReverseFind(pText, false);
    if (nFound < 0)
        return {};
    return MidToEnd(bIncludeText ? nFound : nFound + LengthOf(pText));
}

KxString KxString::LeftOfFirstOf(const KxString& set, bool bWholeIfNotFound, bool bIncludeFound, int nStart) const
{
    // The search and the cut must begin at the same place. When nothing is found, the whole string
    // is returned, including what lies before nStart.
    nStart = std::max(nStart, 0);
    const int nFound = FindOneOf(set, nStart);
    if (nFound < 0)
        return bWholeIfNotFound ? *this : KxString();
    return MidRange(nStart, nFound + bIncludeFound);
}

KxString KxString::RightOfLastOf(const KxString& set, bool bWholeIfNotFound, bool bIncludeFound) const
{
    const int nFound = ReverseFindOneOf(set);
    if (nFound < 0)
        return bWholeIfNotFound ? *this : KxString();
    return MidToEnd(nFound + !bIncludeFound);
}

KxString KxString::LeftWhileIn(const KxString& set, bool bIncludeStop) const
{
    int n = 0;
    while (n < GetLength() && set.FindChar(m_pText[n]) >= 0)
        n++;
    // The stop character is the first one outside the set. If the whole text is in the set, n + 1
    // exceeds the length and Left clamps it.
    return Left(n + bIncludeStop);
}

KxString KxString::RightWhileIn(const KxString& set, bool bIncludeStop) const
{
    int n = 0;
    while (n < GetLength() && set.FindChar(m_pText[GetLength() - n - 1]) >= 0)
        n++;
    return Right(n + bIncludeStop);
}

KxString KxString::LeftOfFirstChar(wchar_t ch, bool bWholeIfNotFound, bool bIncludeFound, int nStart) const
{
    // A null character becomes an empty set instead of a set that holds a terminator; the other
    // single-character variants do the same.
    return LeftOfFirstOf(KxString(&ch, size_t(ch != 0)), bWholeIfNotFound, bIncludeFound, nStart);
}

KxString KxString::RightOfLastChar(wchar_t ch, bool bWholeIfNotFound, bool bIncludeFound) const
{
    return RightOfLastOf(KxString(&ch, size_t(ch != 0)), bWholeIfNotFound, bIncludeFound);
}

KxString KxString::LeftWhileChar(wchar_t ch, bool bIncludeStop) const
{
    return LeftWhileIn(KxString(&ch, size_t(ch != 0)), bIncludeStop);
}

KxString KxString::RightWhileChar(wchar_t ch, bool bIncludeStop) const
{
    return RightWhileIn(KxString(&ch, size_t(ch != 0)), bIncludeStop);
}

// In "a(b(c)d)e" with round brackets, nesting gives 2 to 7, or 1 to 8 with bOuter; without nesting
// the first closing bracket ends the section and the result is 2 to 5. Both positions are -1 after
// a failure.
bool KxString::FindBetween(int& nStart, int& nEnd, const wchar_t* pOpen, const wchar_t* pClose, bool bCaseSensitive,
                           int nFrom, bool bOuter, bool bNested, bool bToEndIfUnclosed) const
{
    nStart = nEnd = -1;
    const int nOpen = LengthOf(pOpen);
    const int nClose = LengthOf(pClose);
    const int nFound = FindText(pOpen, nFrom, bCaseSensitive);
    if (nFound < 0)
        return false;

    int nDepth = 1;
    int n = nFound + nOpen;
    while (n < GetLength())
    {
        // The opening marker is tested before the closing one, so nesting needs two different
        // markers: equal ones would only raise the depth. An empty opening marker is left out, as
        // it would not advance n.
        if (bNested && nOpen > 0 && MatchesAt(n, pOpen, nOpen, bCaseSensitive))
        {
            nDepth++;
            n += nOpen;
        }
        else if (!MatchesAt(n, pClose, nClose, bCaseSensitive))
            n++;
        else if (--nDepth == 0)
            break;
        else
            n += std::max(nClose, 1);
    }
    // The loop breaks at a closing marker while n is still inside the text, so reaching the length
    // means that the section is unclosed. It then ends with the text, with or without bOuter.
    if (n >= GetLength() && !bToEndIfUnclosed)
        return false;
    nStart = bOuter ? nFound : nFound + nOpen;
    nEnd = n >= GetLength() ? GetLength() : bOuter ? n + nClose : n;
    return true;
}

KxString KxString::GetBetweenWithPositions(int& nStart, int& nEnd, const wchar_t* pOpen, const wchar_t* pClose,
                                           bool bCaseSensitive, int nFrom, bool bOuter) const
{
    // An empty result can also mean that nothing stands between the markers; the positions, -1
    // without a match, tell the two apart.
    if (!FindBetween(nStart, nEnd, pOpen, pClose, bCaseSensitive, nFrom, bOuter))
        return {};
    return MidRange(nStart, nEnd);
}

KxString KxString::GetBetween(const wchar_t* pOpen, const wchar_t* pClose, bool bCaseSensitive, int nFrom, bool bOuter,
                              bool bToEndIfUnclosed, bool bNested) const
{
    int nStart;
    int nEnd;
    if (!FindBetween(nStart, nEnd, pOpen, pClose, bCaseSensitive, nFrom, bOuter, bNested, bToEndIfUnclosed))
        return {};
    return MidRange(nStart, nEnd);
}

// Mode 0 ends a section at the first closing marker, the others count nesting. For "(a(b)c)" with
// bOuter, mode 1 adds 0, 7 and 2, 5, while mode 2 continues behind the end and adds 0, 7 alone.
// The result is true even if nothing was found.
bool KxString::FindAllBetween(KxNumberArray<int>& positions, const wchar_t* pOpen, const wchar_t* pClose,
                              bool bCaseSensitive, int nFrom, bool bOuter, int nNestMode, bool bClear) const
{
    if (bClear)
        positions.RemoveAll();
    int nStart;
    int nEnd;
    while (FindBetween(nStart, nEnd, pOpen, pClose, bCaseSensitive, nFrom, bOuter, nNestMode != 0))
    {
        positions.Add(nStart);
        positions.Add(nEnd);
        nFrom = nNestMode == 2 ? std::max(nStart + 1, nEnd) : nStart + 1;
    }
    return true;
}

bool KxString::GetAllBetween(KxStringArray& pieces, const wchar_t* pOpen, const wchar_t* pClose, bool bCaseSensitive,
                             int nFrom, bool bOuter, bool bNested, bool bClear) const
{
    if (bClear)
        pieces.RemoveAll();
    int nStart;
    int nEnd;
    while (FindBetween(nStart, nEnd, pOpen, pClose, bCaseSensitive, nFrom, bOuter, bNested))
    {
        pieces.Add(MidRange(nStart, nEnd));
        nFrom = std::max(nEnd, nFrom + 1);   // an empty opening marker must not hold the search
    }
    return true;
}

int KxString::RemoveBetween(const wchar_t* pOpen, const wchar_t* pClose, bool bCaseSensitive, int nFrom, bool bOuter,
                            bool bAll, bool bNested)
{
    KxNumberArray<int> ranges;
    int nStart;
    int nEnd;
    // Without bAll the loop ends once one pair is stored. Each search resumes at or behind the
    // previous end, so the pairs ascend and do not overlap.
    while ((bAll || ranges.IsEmpty()) &&
           FindBetween(nStart, nEnd, pOpen, pClose, bCaseSensitive, nFrom, bOuter, bNested))
    {
        ranges.Add(nStart);
        ranges.Add(nEnd);
        nFrom = std::max(nEnd, nFrom + 1);
    }
    return RemoveRanges(ranges.GetData(), ranges.GetCount() / 2);
}

int KxString::RemoveAllBetween(const wchar_t* pOpen, const wchar_t* pClose, bool bCaseSensitive, int nFrom, bool bOuter)
{
    KxNumberArray<int> ranges;
    // Mode 1 also reports sections inside others, so here, unlike in RemoveBetween, the ranges can
    // lie within one another.
    FindAllBetween(ranges, pOpen, pClose, bCaseSensitive, nFrom, bOuter, 1, false);
    return RemoveRanges(ranges.GetData(), ranges.GetCount() / 2);
}

void KxString::ReplaceRange(int nStart, int nEnd, const KxString& replacement)
{
    // Unlike Mid, this does not clamp: a range that is empty, reversed or partly outside leaves
    // the text alone. ReplaceBetween therefore changes nothing between "(" and ")" in "()" unless
    // bOuter is set.
    if (nStart >= 0 && nStart < nEnd && nEnd <= GetLength())
        Splice(nStart, nEnd - nStart, replacement, replacement.GetLength());
}

void KxString::ReplaceBetween(const wchar_t* pOpen, const wchar_t* pClose, const KxString& replacement,
                              bool bCaseSensitive, int nFrom, bool bOuter)
{
    int nStart;
    int nEnd;
    if (FindBetween(nStart, nEnd, pOpen, pClose, bCaseSensitive, nFrom, bOuter))
        ReplaceRange(nStart, nEnd, replacement);
}
