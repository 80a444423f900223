/*
 * Moves or removes articles at the ends of a text and tidies its case, blanks, word breaks, lines
 * and tags. Articles are recognised by the text service; without one their length counts as 0 and
 * these methods treat the text as having none. The lengths include the separator characters, which
 * the moving methods subtract again. Methods that insert at many places, or drop lines, build a
 * new string while reading the old one and assign it at the end.
 */
#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxTextService.h"

#include <algorithm>

static constexpr auto IsUpper = KxStringGlobals::IsUpper;
static constexpr auto IsDigit = KxStringGlobals::IsDigit;

// The length of a leading article with the separator after it; 0 or less without one.
int KxString::GetLeadingWordLength(const wchar_t* pText)
{
    IKxTextService* pService = KxTools::GetTextService();
    return pService ? pService->GetLeadingWordLength(pText ? pText : L"") : 0;
}

// The length of a trailing article with the two characters before it; 0 or less without one.
static int GetTrailingWordLength(const wchar_t* pText)
{
    IKxTextService* pService = KxTools::GetTextService();
    return pService ? pService->GetTrailingWordLength(pText, -1) : 0;
}

void KxString::MoveLeadingWordToEnd()
{
    const int nWord = GetLeadingWordLength(m_pText);
    // For "The Wall" the length is 4, blank included: "Wall", the comma and "The" form "Wall,
    // The".
    if (nWord > 0)
        *this = MidToEnd(nWord) + L", " + Left(nWord - 1);
}

void KxString::MoveTrailingWordToFront()
{
    const int nWord = GetTrailingWordLength(m_pText);
    // The reverse: in "Wall, The" the length is 5, of which the last 3 are the article and the
    // first 4 characters of the text remain.
    if (nWord > 0)
        *this = Right(nWord - 2) + L" " + Left(GetLength() - nWord);
}

void KxString::RemoveLeadingWord()
{
    DeleteLeft(GetLeadingWordLength(m_pText));
}

void KxString::RemoveTrailingWord()
{
    DeleteRight(GetTrailingWordLength(m_pText));
}

void KxString::RemoveLeadingAndTrailingWord()
{
    RemoveLeadingWord();
    // The trailing article is measured on the text that is left after the first removal.
    RemoveTrailingWord();
}

bool KxString::HasLeadingWord() const
{
    return GetLeadingWordLength(m_pText) > 0;
}

bool KxString::HasTrailingWord() const
{
    return GetTrailingWordLength(m_pText) > 0;
}

int KxString::WhichEndHasWord() const
{
    // The trailing end wins if both have an article: 1 means trailing, -1 leading and 0 none.
    if (HasTrailingWord())
        return 1;
    return HasLeadingWord() ? -1 : 0;
}

static bool IsDigitOrHasCase(wchar_t ch)
{
    // A character has case if its two forms differ, which skips punctuation and blanks.
    return KxStringGlobals::IsDigit(ch) || KxStringGlobals::ToUpper(ch) != KxStringGlobals::ToLower(ch);
}

// "o'neil" -> "O'Neil", "mcdonald" -> "McDonald"; a text whose number comes first stays.
void KxString::CapitalizeFirstLetter()
{
    const wchar_t* pStop = std::find_if(m_pText, m_pText + GetLength(), IsDigitOrHasCase);
    if (pStop == m_pText + GetLength() || IsDigit(*pStop))
        return;
    // The position is kept as an index because GetBuffer may move the text and leave pStop
    // dangling.
    const ptrdiff_t nLetter = pStop - m_pText;
    const int nLength = GetLength();
    wchar_t* pLetter = GetBuffer() + nLetter;
    *pLetter = KxStringGlobals::ToUpper(*pLetter);
    const bool bName = (*pLetter != L'I' && pLetter[1] == L'\'') || (*pLetter == L'M' && pLetter[1] == L'c');
    if (bName)
        pLetter[2] = KxStringGlobals::ToUpper(pLetter[2]);
    ReleaseBuffer(nLength);
}

void KxString::UnderscoresToBlanks()
{
    ReplaceChar(L'_', L' ');
}

void KxString::CollapseBlanks()
{
    // One pass turns four blanks into two, so it is repeated until no pair is left.
    while (Replace(L"  ", L" ") > 0)
    {
    }
}

void KxString::TidyDashesAndBlanks()
{
    Replace(L"--", L"-");
    Replace(L"- -", L"-");
    int nChanges;
    // The replacements feed each other: "(" with four blanks behind it still has one after the
    // first pass, which the next pass removes.
    do
    {
        nChanges = Replace(L"  ", L" ");
        nChanges += Replace(L"( ", L"(");
        nChanges += Replace(L" )", L")");
    } while (nChanges > 0);
}

// Whether a blank is missing before the character, which follows another; both lie in a terminated text.
static bool StartsWord(const wchar_t* pChar, bool bAfterM)
{
    const wchar_t chBefore = pChar[-1];
    if (IsDigit(*pChar))
        return !IsDigit(chBefore) && !wcschr(L",. ", chBefore);
    // With bAfterM the "D" of "McDonald" stays attached.
    if (!IsUpper(*pChar) || wcschr(L" '-_(\"", chBefore) || (bAfterM && chBefore == L'c'))
        return false;
    // "U.S." is not split, while "End.Next" is. The test for 0 comes before pChar[2] so that
    // nothing behind the terminator is read.
    if (chBefore == L'.')   // abbreviations stay together
        return pChar[1] != L'.' && (pChar[1] == 0 || pChar[2] != L'.');
    // In a run of capitals the last one starts a word if a small letter follows: "ABCWord" becomes
    // "ABC Word".
    if (IsUpper(chBefore))
        return pChar[1] && !wcschr(L"-_", pChar[1]) && !IsUpper(pChar[1]);
    return true;
}

void KxString::SeparateWords()
{
    KxString result = Left(1);
    // Starts at 1 because StartsWord looks at the character before; the first one is copied above.
    for (int n = 1; n < GetLength(); n++)
    {
        if (StartsWord(m_pText + n, n > 1 && m_pText[n - 2] == L'M'))
            result.AppendChar(L' ');
        result.AppendChar(m_pText[n]);
    }
    *this = std::move(result);
}

void KxString::MakePlural()
{
    if (TextEqualsNoCase(m_pText, L"people"))
        return;
    if (TextEqualsNoCase(m_pText, L"gallery") || TextEqualsNoCase(m_pText, L"city"))
    {
        ReplaceAt(GetLength() - 1, L"ies", 1);
        return;
    }
    // Goes back to the last letter, so "Photo (1)" becomes "Photos (1)". A backslash stops the
    // search and prevents the ending, as does a final "s".
    int n = GetLength() - 1;
    while (n >= 0 && !KxStringGlobals::IsLetter(m_pText[n]) && m_pText[n] != L'\\')
        n--;
    if (n >= 0 && !wcschr(L"sS\\", m_pText[n]))
        InsertChar(n + 1, L's');
}

int KxString::CountLeadingSymbols(const wchar_t* pText)
{
    return pText ? int(wcsspn(pText, L"!\"#$'()*?[]_")) : 0;
}

void KxString::ReplaceLineBreaks(bool bTrim, const KxString& separator)
{
    const KxString held(separator);   // it may be this string itself
    if (bTrim)
        TrimChars(L"\r\n");
    if (FindOneOf(L"\r\n") < 0)
        return;
    KxString result;
    bool bAfterBreak = false;
    for (int n = 0; n < GetLength(); n++)
    {
        const bool bBreak = m_pText[n] == L'\r' || m_pText[n] == L'\n';
        // With bTrim a run of breaks gives one separator, otherwise each break gives one:
        // "a\r\n\r\nb" becomes "a, b" or "a, , b" with a comma and blank.
        if (!bBreak)
            result.AppendChar(m_pText[n]);
        else if (!bTrim || !bAfterBreak)
            result += held;
        // A "\r\n" pair counts as one break. At the last character the look ahead reads the
        // terminator.
        if (m_pText[n] == L'\r' && m_pText[n + 1] == L'\n')
            n++;
        bAfterBreak = bBreak;
    }
    *this = std::move(result);
}

void KxString::RemoveRepeatedLines()
{
    KxString result;
    KxString previous;
    for (int nStart = 0; nStart < GetLength();)
    {
        const int nBreak = Find(L"\r\n", nStart);
        const int nEnd = nBreak < 0 ? GetLength() : nBreak + 2;
        // Lines are compared and stored without their indentation but with their break, and only
        // against the line kept last, so repeats further apart survive.
        const KxString line = MidRange(nStart, nEnd).TrimLeft();
        if (nStart == 0 || line != previous)
        {
            result += line;
            previous = line;
        }
        nStart = nEnd;
    }
    *this = std::move(result);
}

int KxString::RemoveTags()
{
    // Nesting is on, so "<a <b> c>" goes as one tag.
    return RemoveBetween(L"<", L">", false, 0, true, true, true);
}

bool KxString::TruncateWithEllipsis(int nMax, bool bFirstLineOnly)
{
    bool bCut = false;
    if (bFirstLineOnly)
    {
        bCut = DeleteAfterChar(L'\r', true);
        // The non-short-circuit form makes sure that the cut at "\n" runs even after one at "\r".
        bCut |= DeleteAfterChar(L'\n', true);
    }
    // A cut to the first line alone gives true but adds no ellipsis.
    if (GetLength() <= nMax)
        return bCut;
    // Leaves room for the ellipsis within the limit: "abcdefg" with a limit of 5 keeps "abcd". A
    // limit below 1 leaves the ellipsis alone.
    DeleteAfter(std::max(nMax, 1) - 1, true);
    AppendChar(L'\x2026');
    return true;
}
