/*
 * Checks the edits that turn raw names into tidy titles. Most cases are rows of input, edit and
 * expected result, which one helper runs on a fresh string each; the return values that matter are
 * checked inside the edit itself. Comparisons of the two ends of a text follow as plain
 * expectations.
 */
#include "KxCoreLib/text/KxStringArray.h"
#include "tests/text/PrintKxString.h"

#include <functional>

struct TitleCase
{
    const wchar_t* m_pText;
    // Edits in place; a row that needs a result of the call, such as that of TruncateWithEllipsis,
    // checks it within the lambda.
    std::function<void(KxString&)> m_edit;
    const wchar_t* m_pExpected;
};

static void ExpectTitles(std::initializer_list<TitleCase> cases)
{
    for (const auto& [pText, edit, pExpected] : cases)
    {
        KxString text(pText);
        edit(text);
        // A failure would show just the two results, so the input is added to tell which row it
        // was.
        EXPECT_EQ(text, pExpected) << testing::PrintToString(std::wstring(pText));
    }
}

TEST(StringTitle, SeparatesWordsAndCapitalizes)
{
    const auto Separate = [](KxString& s) { s.SeparateWords(); };
    const auto Capitalize = [](KxString& s) { s.CapitalizeFirstLetter(); };
    const auto Plural = [](KxString& s) { s.MakePlural(); };
    // Separate splits "HTMLParser" before the last capital of the run but leaves "McDonald",
    // "U.S.A." and numbers whole. Plural changes the last word that can take it, so "Song 2"
    // becomes "Songs 2", and leaves "Bus", "People" and a text ending in a backslash alone.
    ExpectTitles({
        {L"HelloWorld", Separate, L"Hello World"},
        {L"Track12", Separate, L"Track 12"},
        {L"Mr.Smith", Separate, L"Mr. Smith"},
        {L"HTMLParser", Separate, L"HTML Parser"},
        {L"McDonald U.S.A. 3.5 1,000", Separate, L"McDonald U.S.A. 3.5 1,000"},
        {L"", Separate, L""},
        {L"'hello", Capitalize, L"'Hello"},
        {L"2nd place", Capitalize, L"2nd place"},
        {L"i'm", Capitalize, L"I'm"},
        {L"o'neil", Capitalize, L"O'Neil"},
        {L"mcdonald", Capitalize, L"McDonald"},
        {L"o'", Capitalize, L"O'"},
        {L"Gallery", Plural, L"Galleries"},
        {L"Album (Live)", Plural, L"Album (Lives)"},
        {L"Song 2", Plural, L"Songs 2"},
        {L"Bus", Plural, L"Bus"},
        {L"folder\\", Plural, L"folder\\"},
        {L"People", Plural, L"People"},
    });
}

TEST(StringTitle, TidiesDashesLinesAndNumbers)
{
    // The limit of 5 includes the ellipsis: eight letters become four plus the sign, while exactly
    // five stay and give false. In ReplaceLineBreaks, true drops outer breaks and merges runs,
    // while false replaces each one, with "\r\n" counting as one break.
    ExpectTitles({
        {L"a -- b  ( c )", [](KxString& s) { s.TidyDashesAndBlanks(); }, L"a - b (c)"},
        {L"\r\na\r\n\r\nb\n", [](KxString& s) { s.ReplaceLineBreaks(true, L" / "); }, L"a / b"},
        {L"a\r\n\nb", [](KxString& s) { s.ReplaceLineBreaks(false, L"|"); }, L"a||b"},
        {L"a\r\n  a\r\nb", [](KxString& s) { s.RemoveRepeatedLines(); }, L"a\r\nb"},
        {L"abcdefgh", [](KxString& s) { EXPECT_TRUE(s.TruncateWithEllipsis(5, false)); }, L"abcd\x2026"},
        {L"abcde", [](KxString& s) { EXPECT_FALSE(s.TruncateWithEllipsis(5, false)); }, L"abcde"},
        {L"ab\ncd", [](KxString& s) { EXPECT_TRUE(s.TruncateWithEllipsis(5, true)); }, L"ab"},
        {L"01 - Title", [](KxString& s) { s.StripNumbering(true, false); }, L"Title"},
        {L"Title (Live)", [](KxString& s) { s.StripNumbering(false, true); }, L"Title (Live"},
        {L"123", [](KxString& s) { s.StripNumbering(true, true); }, L"123"},
        {L"Artist -  - Title ()", [](KxString& s) { s.CleanSeparators(); }, L"Artist - Title"},
        {L"- : Name", [](KxString& s) { s.CleanSeparators(); }, L"Name"},
        {L"x", [](KxString& s) { s.CleanSeparators(); }, L""},
        {L"The Band", [](KxString& s) { s.MoveGivenWordToEnd(L"the"); }, L"Band, The"},
        {L"Theory", [](KxString& s) { s.MoveGivenWordToEnd(L"the"); }, L"Theory"},
        {L"The ", [](KxString& s) { s.MoveGivenWordToEnd(L"the"); }, L", The"},
        {L"Band, The", [](KxString& s) { s.MoveGivenWordToFront(L"the"); }, L"The Band"},
        {L", The", [](KxString& s) { s.MoveGivenWordToFront(L"the"); }, L", The"},
        {L"aaaa bb cc", [](KxString& s) { s = s.SplitIntoTwoLines(); }, L"aaaa\r\nbb cc"},
    });
}

TEST(StringTitle, ComparesBothEnds)
{
    const KxString text(L"Hello");
    // The flag true ignores case here, whereas for RemoveSuffix below it is false that does so.
    EXPECT_TRUE(text.EndsWith(L"LO", true));
    EXPECT_FALSE(text.EndsWith(L"LO", false));
    EXPECT_FALSE(text.StartsWith(L"", true));
    EXPECT_FALSE(text.StartsWith(L"Hello World", true));
    EXPECT_FALSE(KxString().StartsWithChar(L'a', true));
    // The argument limits the check to the first two characters, so the C at index 2 is missed; -1
    // checks the whole text.
    EXPECT_FALSE(KxString(L"abC").ContainsUpperCase(2));
    EXPECT_TRUE(KxString(L"abC").ContainsUpperCase(-1));
    KxString name(L"song.mp3");
    EXPECT_TRUE(name.RemoveSuffix(L".MP3", false));
    EXPECT_EQ(name, L"song");
}
