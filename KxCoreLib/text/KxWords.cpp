/*
 * Cuts texts into words, digits, spaces and single characters, finds the word at an index, takes
 * tokens between separators, matches simple patterns and finds what two texts have in common. The
 * splitting and the word search share the same counting functions, which run from a pointer until
 * a test fails. These get no length, so the terminating zero has to fail the tests. The common
 * subsequence is found by halving the first text again and again, with two rows of numbers that
 * the steps share.
 */
#include "KxCoreLib/text/KxWords.h"

#include "KxCoreLib/text/KxStringArray.h"

static constexpr auto IsLetter = KxStringGlobals::IsLetter;
static constexpr auto IsDigit = KxStringGlobals::IsDigit;

static bool IsDash(wchar_t ch)
{
    return ch == L'-' || ch == L'\x2012';
}

bool KxStringLeadingAlphaCharacters::IsLeadingCharacter(const wchar_t* pChar, int /*nIndexInWord*/)
{
    return IsLetter(*pChar);
}

bool KxStringLeadingWordCharacters::IsLeadingCharacter(const wchar_t* pChar, int nIndexInWord)
{
    // The character behind has to be a letter: the apostrophe in "don't" belongs to the word, the
    // one in "dogs' " ends it. An apostrophe can't begin a word, but a dash can.
    if (IsDash(*pChar) || (*pChar == L'\'' && nIndexInWord > 0))
        return IsLetter(pChar[1]);
    return IsLetter(*pChar);
}

static int CountWordCharacters(const wchar_t* pText, bool bWordCharacters)
{
    KxStringLeadingAlphaCharacters alpha;
    KxStringLeadingWordCharacters word;
    KxStringGetLeadingCharacters& strategy = bWordCharacters ? static_cast<KxStringGetLeadingCharacters&>(word) : alpha;
    int n = 0;
    // The count so far is also the index in the word, which the apostrophe rule needs.
    while (strategy.IsLeadingCharacter(pText + n, n))
        n++;
    return n;
}

template <class Wanted>
static int CountWhile(const wchar_t* pText, Wanted IsWanted)
{
    int n = 0;
    while (IsWanted(pText + n))
        n++;
    return n;
}

// The piece at the start of a text that is not empty.
static int MeasurePiece(const wchar_t* pText, bool bWordCharacters, KxWordKind& kind)
{
    // The kind is set before each attempt, so it is right when a count other than 0 returns. "ab
    // 12!" gives WORD 2, SPACE 1, DIGITS 2 and OTHER 1 in successive calls.
    kind = KxWordKind::SPACE;
    if (const int n = CountWhile(pText, KxStringIsLeadingSpace()))
        return n;
    kind = KxWordKind::WORD;
    if (const int n = CountWordCharacters(pText, bWordCharacters))
        return n;
    kind = KxWordKind::DIGITS;
    if (const int n = CountWhile(pText, KxStringIsLeadingDigit()))
        return n;
    // At least one character is taken, or the loop in SplitIntoWords would never end.
    kind = KxWordKind::OTHER;
    return 1;
}

void KxString::SplitIntoWords(KxStringArray& pieces, KxNumberArray<int>& kinds, bool bSkipWhiteSpace,
                              bool bWordCharacters) const
{
    const KxString held(*this);   // it may be one of the pieces that go
    pieces.RemoveAll();
    kinds.RemoveAll();
    for (int n = 0; held.m_pText[n];)
    {
        KxWordKind kind;
        const int nCount = MeasurePiece(held.m_pText + n, bWordCharacters, kind);
        // A skipped space goes into neither array, so a piece and its kind keep the same index.
        if (kind != KxWordKind::SPACE || !bSkipWhiteSpace)
        {
            pieces.Add(held.Mid(n, nCount));
            kinds.Add(int(kind));
        }
        n += nCount;
    }
}

void KxString::SplitIntoWords(KxStringArray& pieces, bool bSkipWhiteSpace) const
{
    KxNumberArray<int> kinds;
    SplitIntoWords(pieces, kinds, bSkipWhiteSpace, false);
}

// Where the word goes on to the left of the index. An apostrophe ends it there.
static int FindWordStart(const wchar_t* pText, int nIndex, bool bWordCharacters)
{
    // A dash counts if a letter follows it. From the 'k' of "well-known", at 5, this goes back
    // over the dash to 0; without word characters it stays at 5.
    while (nIndex > 0 &&
           (IsLetter(pText[nIndex - 1]) || (bWordCharacters && IsDash(pText[nIndex - 1]) && IsLetter(pText[nIndex]))))
        nIndex--;
    return nIndex;
}

// Counts to the right of the index and then looks for the start to the left. In "ab123c" index 3
// finds two digits from there, goes back to 2 and gives "123". Outside the text, or on another
// character, the kind is NONE and the start is the index itself.
KxString KxString::GetWordAt(int nIndex, int* pKind, int* pStart, bool bWordCharacters) const
{
    KxWordKind kind = KxWordKind::NONE;
    int nStart = nIndex;
    int nEnd = nIndex;
    if (nIndex >= 0 && nIndex < GetLength())
    {
        if (const int nWord = CountWordCharacters(m_pText + nIndex, bWordCharacters))
        {
            kind = KxWordKind::WORD;
            nStart = FindWordStart(m_pText, nIndex, bWordCharacters);
            nEnd += nWord;
        }
        else if (const int nDigits = CountWhile(m_pText + nIndex, KxStringIsLeadingDigit()))
        {
            kind = KxWordKind::DIGITS;
            while (nStart > 0 && IsDigit(m_pText[nStart - 1]))
                nStart--;
            nEnd += nDigits;
        }
    }
    if (pKind)
        *pKind = int(kind);
    if (pStart)
        *pStart = nStart;
    return MidRange(nStart, nEnd);
}

// Takes the next text between separators; the position becomes -1 with the last one.
KxString KxString::Tokenize(const wchar_t* pSeparators, int& nPos) const
{
    if (nPos < 0)
        return {};
    int nFound = FindOneOf(pSeparators, nPos);
    // Separators in a row count as one: "a,,b" gives "a" and leaves the position at 2, and the
    // next call steps to 3 and gives "b".
    while (nFound == nPos)
        nFound = FindOneOf(pSeparators, ++nPos);
    const KxString token = nFound < 0 ? MidToEnd(nPos) : MidRange(nPos, nFound);
    nPos = nFound >= 0 && nFound + 1 < GetLength() ? nFound + 1 : -1;
    return token;
}

// The items behind a backslash: '#' a digit, 'a' a letter, '$' either, 'h' a hexadecimal digit; others any character.
static bool MatchesPatternClass(wchar_t ch, wchar_t chClass)
{
    switch (chClass)
    {
    case L'#':
        return IsDigit(ch);
    case L'a':
        return IsLetter(ch);
    case L'$':
        return IsDigit(ch) || IsLetter(ch);
    case L'h':
        return HexDigitValue(unsigned(ch)) < 16;
    case L'\\':
        return ch == L'\\';
    default:
        return true;
    }
}

// Each item of the pattern takes one character, and the text must end with the pattern: "\#\#-x"
// fits "12-x" but not "12-xy". A null pattern fits an empty text.
bool KxString::MatchesPattern(const wchar_t* pPattern, bool bCaseSensitive) const
{
    int n = 0;
    for (; pPattern && *pPattern; pPattern++, n++)
    {
        if (n >= GetLength())
            return false;
        // A backslash at the very end has no class behind it and stands for itself.
        const bool bClass = *pPattern == L'\\' && pPattern[1];
        if (bClass ? !MatchesPatternClass(m_pText[n], *++pPattern)
                   : !EqualChars(m_pText + n, pPattern, 1, bCaseSensitive))
            return false;
    }
    return n == GetLength();
}

// The length of the longest common subsequence of the first text with each beginning of the second. Both are read in
// the direction of the step.
static void MeasureCommon(KxNumberArray<int>& row, const wchar_t* pA, int nA, const wchar_t* pB, int nB, int nStep)
{
    // Down to nothing first, so that no numbers of an earlier call stay: the row has to start with
    // zeros.
    row.SetSize(0);
    row.SetSize(nB + 1);
    for (int a = 0; a < nA; a++)
    {
        const wchar_t ch = KxStringGlobals::ToLower(pA[a * nStep]);
        // One row does for the whole table, as this keeps the value up and to the left before it
        // is overwritten. "ab" against "xaby" ends with 0 0 1 2 2.
        int nDiagonal = 0;
        for (int b = 1; b <= nB; b++)
        {
            const int nUp = row[b];
            if (KxStringGlobals::ToLower(pB[(b - 1) * nStep]) == ch)
                row[b] = nDiagonal + 1;
            else if (row[b - 1] > nUp)
                row[b] = row[b - 1];
            nDiagonal = nUp;
        }
    }
}

void KxStringCommonSubsequence::Collect(const wchar_t* pA, int nAStart, int nAEnd, const wchar_t* pB, int nBStart,
                                        int nBEnd)
{
    const int nA = nAEnd - nAStart;
    const int nB = nBEnd - nBStart;
    if (nA < 1 || nB < 1)
        return;
    if (nA == 1)
    {
        MeasureCommon(m_forward, pA + nAStart, 1, pB + nBStart, nB, 1);
        if (m_forward[nB] > 0)
            m_result.AppendChar(pA[nAStart]);
        return;
    }
    // Where the two halves of the first text part the second one best.
    const int nAMiddle = nAStart + nA / 2;
    MeasureCommon(m_forward, pA + nAStart, nAMiddle - nAStart, pB + nBStart, nB, 1);
    MeasureCommon(m_backward, pA + nAEnd - 1, nAEnd - nAMiddle, pB + nBEnd - 1, nB, -1);
    // Splits the second text where both halves together have the most in common; of equal places
    // the first one wins. This must be settled before the calls below, which overwrite both rows.
    int nBest = 0;
    for (int n = 1; n <= nB; n++)
        if (m_forward[n] + m_backward[nB - n] > m_forward[nBest] + m_backward[nB - nBest])
            nBest = n;
    // The left half goes first, since the characters are appended in the order they are found.
    Collect(pA, nAStart, nAMiddle, pB, nBStart, nBStart + nBest);
    Collect(pA, nAMiddle, nAEnd, pB, nBStart + nBest, nBEnd);
}

// "KITTEN" and "sitting" give "ITTN", in the letters of this string. The time grows with the
// product of both lengths.
KxString KxString::LongestCommonSubsequence(const KxString& other) const
{
    KxStringCommonSubsequence common;
    common.Collect(m_pText, 0, GetLength(), other, 0, other.GetLength());
    return common.GetResult();
}
