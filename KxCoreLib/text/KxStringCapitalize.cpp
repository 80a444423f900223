#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/system/KxResourcePath.h"
#include "KxCoreLib/text/KxStringArray.h"

#include <algorithm>

namespace
{

// The words that users may edit, one a line: those that stay in lower case inside titles, and those that are always
// written in capitals. Read once.
struct CWordLists
{
    CWordLists()
    {
        Load(m_exclusions, L"CapitalizationExclusion.txt");
        Load(m_allCaps, L"CapitalizationAllCaps.txt");
    }

    static void Load(KxStringArray& words, const wchar_t* pName)
    {
        KxString text;
        text.LoadFromFile(GetResourceFilePath(pName, RESOURCE), 0);
        words.Split(text, L"\r\n");
    }

    KxStringArray m_exclusions;
    KxStringArray m_allCaps;
};

}   // namespace

static const CWordLists& GetWordLists()
{
    static const CWordLists lists;
    return lists;
}

// Words and what separates them by turns; a text that starts with a separator has no word before it.
static void SplitAtSeparators(const KxString& text, KxStringArray& pieces)
{
    const KxString separators(L". \\-&()_[];/!\x2026");
    for (int nStart = 0; nStart < text.GetLength();)
    {
        const bool bSeparator = separators.FindChar(text[nStart]) >= 0;
        int nEnd = nStart + 1;
        while (nEnd < text.GetLength() && (separators.FindChar(text[nEnd]) >= 0) == bSeparator)
            nEnd++;
        pieces.Add(text.MidRange(nStart, nEnd));
        nStart = nEnd;
    }
}

static void CapitalizeTitleWord(KxString& word, const KxStringArray& pieces, int nIndex)
{
    word.MakeLower();
    const bool bInside = nIndex > 0 && nIndex < pieces.GetCount() - 1 && pieces[nIndex - 1] == L" ";
    if (!bInside || !GetWordLists().m_exclusions.Contains(word))
        word.CapitalizeFirstLetter();
}

// Modes: 0 title, 1 every word, 2 the first word, 3 capitals, 4 lower case throughout, 5 every word but the rest of it
// stays.
void KxString::Capitalize(int nMode)
{
    KxStringArray pieces;
    SplitAtSeparators(*this, pieces);
    KxString result;
    for (int n = 0; n < pieces.GetCount(); n++)
    {
        KxString piece(pieces[n]);
        if (nMode == 0)
            CapitalizeTitleWord(piece, pieces, n);
        else if (nMode == 3)
            piece.MakeUpper();
        else if (nMode != 5)
            piece.MakeLower();
        if (nMode == 1 || nMode == 5 || (nMode == 2 && n == 0))
            piece.CapitalizeFirstLetter();
        if (nMode != 4 && GetWordLists().m_allCaps.Contains(piece))
            piece.MakeUpper();
        result += piece;
    }
    *this = std::move(result);
}

static void CapitalizeLines(KxString& text, int nMode)
{
    KxStringArray lines;
    lines.Split(text, L"\n");
    text.Empty();
    for (KxString& line : lines)
    {
        if (line.IsEmpty())
            continue;
        line.Capitalize(nMode);
        if (!text.IsEmpty())
            text.AppendChar(L'\n');
        text += line;
    }
}

// A capitalize mode of -1 leaves the case. Word moves: 1 "The Band" -> "Band, The", 2 the way back.
void KxString::TidyTitle(bool bTidyDashes, int nCapitalizeMode, bool bUnderscoresToBlanks, bool bTrimDashes,
                         int nWordMove, bool bEllipsis, bool bPlainQuotes)
{
    if (bUnderscoresToBlanks)
        UnderscoresToBlanks();
    if (bTidyDashes)
        TidyDashesAndBlanks();
    if (bTrimDashes)
        TrimChars(L" -");
    if (bEllipsis)
    {
        Replace(L"...", L"\x2026");
        Replace(L". . .", L"\x2026");
    }
    if (nCapitalizeMode != -1)
        CapitalizeLines(*this, nCapitalizeMode);
    if (nWordMove == 1)
        MoveLeadingWordToEnd();
    else if (nWordMove == 2)
        MoveTrailingWordToFront();
    if (!bPlainQuotes)
        return;
    for (const wchar_t ch : {L'\x201C', L'\x201D'})
        ReplaceChar(ch, L'"');
    for (const wchar_t ch : {L'\x2018', L'\x2019'})
        ReplaceChar(ch, L'\'');
}

// "Mr." behind a blank, "U.S."
static bool EndsAbbreviation(const wchar_t* pText, int nDot)
{
    int nBlank = nDot - 1;
    while (nBlank >= std::max(nDot - 3, 0) && pText[nBlank] != L' ')
        nBlank--;
    if (nBlank >= std::max(nDot - 3, 0) && KxStringGlobals::IsUpper(pText[nBlank + 1]))
        return true;
    return nDot >= 2 && pText[nDot - 2] == L'.' && pText[nDot - 1] != L'.';
}

static bool EndsSentence(const KxString& text, int nMark)
{
    return nMark < text.GetLength() - 2 && text[nMark + 1] == L' ' &&
           KxStringGlobals::IsClass(text[nMark + 2], KxStringGlobals::UPPER | KxStringGlobals::PUNCTUATION) &&
           !EndsAbbreviation(text, nMark);
}

// Each sentence keeps the blanks behind it, so that the pieces joined give the text.
bool KxString::SplitIntoSentences(KxStringArray& sentences) const
{
    const KxString held(*this);   // it may be one of the sentences that go
    sentences.RemoveAll();
    int nStart = 0;
    int nMark = held.FindOneOf(L".?!");
    while (nMark >= 0)
    {
        int nNext = nMark + 1;
        if (EndsSentence(held, nMark))
        {
            while (KxStringGlobals::IsSpace(held[nNext]))
                nNext++;
            sentences.Add(held.MidRange(nStart, nNext));
            nStart = nNext++;
        }
        nMark = held.FindOneOf(L".?!", nNext);
    }
    if (nStart < held.GetLength())
        sentences.Add(held.MidToEnd(nStart));
    return true;
}

void KxString::InsertBetweenSentences(int nEvery, const KxString& insert)
{
    if (nEvery < 1)
        return;
    KxStringArray sentences;
    SplitIntoSentences(sentences);
    for (int64_t n = nEvery; n < sentences.GetCount() - 1; n += int64_t(nEvery) + 1)
        sentences.InsertAt(int(n), insert);
    *this = sentences.Join(L"");
}
