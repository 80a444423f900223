/*
 * Checks the members of KxString that change a text in place: inserting, cutting, replacing and
 * trimming, and also the similarity measures. Most cases are rows of a start text, an edit and the
 * expected text, and ExpectEdits runs each row twice, on an unshared string and on a shared one.
 * Some edits hold expectations of their own for the returned count, length or position. One group
 * of rows takes its source from the very text being changed.
 */
#include "KxCoreLib/text/KxStringArray.h"
#include "tests/text/PrintKxString.h"

#include <climits>
#include <functional>

using Edit = std::function<void(KxString&)>;

struct EditCase
{
    const wchar_t* m_pText;
    Edit m_edit;
    const wchar_t* m_pExpected;
};

// Every edit runs on a text of its own and on one whose block another string shares.
static void ExpectEdits(std::initializer_list<EditCase> cases)
{
    int nCase = 0;
    for (const auto& [pText, edit, pExpected] : cases)
    {
        // The edits are lambdas and cannot be printed, so the index tells which row failed.
        SCOPED_TRACE(nCase++);
        KxString own(pText);
        edit(own);
        EXPECT_EQ(own, pExpected);
        // The stored length must agree with the closing zero; an edit that moves the characters
        // but forgets the length fails here.
        EXPECT_EQ(own.GetLength(), int(wcslen(pExpected)));

        // Both strings now point to one block, so the edit has to detach its own copy first, and
        // other must not see the change.
        const KxString other(pText);
        KxString shared(other);
        edit(shared);
        EXPECT_EQ(shared, pExpected);
        EXPECT_EQ(other, pText);
    }
}

TEST(StringEdit, InsertsAndCuts)
{
    // Positions and counts beyond the text are clipped or ignored. SetAt cannot write at the
    // length, but InsertChar can append there and returns the new length. A zero written by SetAt
    // ends the text. The INT_MAX rows would overflow if a count were added to a position or to the
    // other count before clipping.
    ExpectEdits({
        {L"abcdef", [](KxString& s) { s.SetAt(2, 0); }, L"ab"},
        {L"abcdef", [](KxString& s) { s.SetAt(6, L'x'); }, L"abcdef"},
        {L"abcdef", [](KxString& s) { EXPECT_EQ(s.InsertChar(6, L'x'), 7); }, L"abcdefx"},
        {L"abcdef", [](KxString& s) { EXPECT_EQ(s.InsertChar(7, L'x'), 6); }, L"abcdef"},
        {L"abcdef", [](KxString& s) { s.ReplaceAt(4, L"XYZ", 99); }, L"abcdXYZ"},
        {L"abcde", [](KxString& s) { s.DeleteEnds(2, 3); }, L""},
        {L"abcde", [](KxString& s) { s.DeleteEnds(1, INT_MAX); }, L""},
        {L"abcde", [](KxString& s) { s.DeleteEnds(1, 1); }, L"bcd"},
        {L"abcdef", [](KxString& s) { s.DeleteAfter(2, true); }, L"ab"},
        {L"abcdef", [](KxString& s) { s.DeleteAfter(2, false); }, L"abc"},
        {L"abcdef", [](KxString& s) { s.DeleteAfter(INT_MAX, false); }, L"abcdef"},
        {L"abcdef", [](KxString& s) { s.DeleteBefore(2, true); }, L"def"},
        {L"abcdef", [](KxString& s) { s.Delete(2, INT_MAX); }, L"ab"},
        {L"abcdef", [](KxString& s) { s.Delete(4, -3); }, L"abcdef"},
        {L"a/b/c", [](KxString& s) { s.TruncateAtLastChar(L'/', false, -1); }, L"a/b/"},
        {L"a/b/c", [](KxString& s) { s.TruncateAtLastChar(L'/', true, 2); }, L"a/b"},
        {L"a-And-b", [](KxString& s) { s.TruncateAtLastText(L"and", false, false); }, L"a-And"},
        {L"ab", [](KxString& s) { s.PrependChars(L'-', 40); }, L"----------------------------------------ab"},
        {L"ab", [](KxString& s) { s.AppendNarrow("\xE9", -1); }, L"ab\xE9"},
    });

    // Pairs of a start and an end that is not included: 1 to 3, 2 to 5 and 6 to 99. The first two
    // overlap at index 2 and the last runs past the end, so only a and f remain.
    const int aRanges[] = {1, 3, 2, 5, 6, 99};
    KxString text(L"abcdefgh");
    text.RemoveRanges(aRanges, 3);
    EXPECT_EQ(text, L"af");
}

TEST(StringEdit, SurvivesSourcesInItsOwnText)
{
    // The source moves or is overwritten as the text grows, so each edit must work from the text
    // as it was. Insert at 1 takes bcdef from its own block and must give a, bcdef, bcdef. In
    // Append4 a null piece adds nothing, even with a length of 9.
    ExpectEdits({
        {L"abcdef", [](KxString& s) { s.Append(s.GetText() + 3, 3); }, L"abcdefdef"},
        {L"abcdef", [](KxString& s) { s += s; }, L"abcdefabcdef"},
        {L"abcdef", [](KxString& s) { s.Prepend(s); }, L"abcdefabcdef"},
        {L"abcdef", [](KxString& s) { s.Insert(1, s.GetText() + 1); }, L"abcdefbcdef"},
        {L"abcdef", [](KxString& s) { s.ReplaceAt(1, s, 5); }, L"aabcdef"},
        {L"abcdef", [](KxString& s) { s.SetChars(s.GetText() + 2, 4); }, L"cdef"},
        {L"abcdef", [](KxString& s) { s.Append4(s, 1, nullptr, 9, s.GetText() + 4, 2, L"-", 1, 16); }, L"abcdefaef-"},
        {L"abcdef", [](KxString& s) { s.Replace(L"cd", s); }, L"ababcdefef"},
        {L"abcdef", [](KxString& s) { s.ReplaceFirst(L"cd", s, 0); }, L"ababcdefef"},
        {L"abcdef", [](KxString& s) { s.RemoveChars(s); }, L""},
        {L"abcdef", [](KxString& s) { s = s + s + s.GetText(); }, L"abcdefabcdefabcdef"},
    });
}

TEST(StringEdit, StaysWholeWhenATextIsTooLong)
{
    KxString text(L"kept");
    // The room asked for cannot be had, and the exception has to come before the old block is
    // given up.
    EXPECT_THROW(text.GetBuffer(INT_MAX), std::bad_alloc);
    EXPECT_EQ(text, L"kept");
}

TEST(StringEdit, ReplacesAndTrims)
{
    // An empty search text matches nothing, or it would match everywhere. Replacing by the zero
    // character counts all three hits, yet the text ends at the first. ReplaceRange leaves out its
    // end index, and an end past the text refuses the whole edit instead of being clipped.
    ExpectEdits({
        {L"banana", [](KxString& s) { EXPECT_EQ(s.Replace(L"a", L""), 3); }, L"bnn"},
        {L"banana", [](KxString& s) { EXPECT_EQ(s.Replace(L"", L"x"), 0); }, L"banana"},
        {L"banana", [](KxString& s) { EXPECT_EQ(s.ReplaceChar(L'a', 0), 3); }, L"b"},
        {L"banana", [](KxString& s) { EXPECT_EQ(s.ReplaceFirst(L"na", L"NA", 3), 4); }, L"banaNA"},
        {L"\t  \n", [](KxString& s) { s.Trim(); }, L""},
        {L" \ta b\n", [](KxString& s) { s.Trim(); }, L"a b"},
        {L"- a -", [](KxString& s) { s.TrimChars(L" -"); }, L"a"},
        {L"xxaxx", [](KxString& s) { s.TrimRightChar(L'x'); }, L"xxa"},
        {L"a,b;c", [](KxString& s) { EXPECT_EQ(s.RemoveChars(L",;"), 2); }, L"abc"},
        {L"xabab", [](KxString& s) { EXPECT_EQ(s.RemoveText(L"ab", true), 2); }, L"x"},
        {L"abcdef", [](KxString& s) { s.ReplaceRange(1, 3, L"XYZ"); }, L"aXYZdef"},
        {L"abcdef", [](KxString& s) { s.ReplaceRange(2, 7, L"XYZ"); }, L"abcdef"},
    });

    // The nearest text is replaced; of two at one place, the earlier in the list.
    const wchar_t* apSearch[] = {L"b", L"ab", L"a"};
    // The null entry stands for an empty replacement, yet the closing point is still added for it.
    const wchar_t* apReplace[] = {L"1", L"2", nullptr};
    KxString text(L"xab-b-a");
    // At index 1 both ab and a match, and ab wins as the earlier entry. The b at index 2 starts
    // later and is swallowed with it.
    EXPECT_EQ(text.ReplaceMany(apSearch, apReplace, 3, true, INT_MAX, false, nullptr, L"."), 3);
    EXPECT_EQ(text, L"x2.-1.-.");
    const wchar_t* pAn = L"an";
    text = L"banana";
    // Without replacements the found text is kept and only wrapped, and the search goes on behind
    // the added brackets.
    EXPECT_EQ(text.ReplaceMany(&pAn, nullptr, 1, true, INT_MAX, true, L"[", L"]"), 2);
    EXPECT_EQ(text, L"b[an][an]a");
}

TEST(StringEdit, ComparesForSimilarity)
{
    // Case is ignored, so dropping the f and adding an n is enough. Once the distance exceeds the
    // limit, the answer is INT_MAX.
    EXPECT_EQ(KxString(L"Flaw").EditDistance(L"lawn", 10), 2);
    EXPECT_EQ(KxString(L"Flaw").EditDistance(L"lawn", 1), INT_MAX);
    EXPECT_EQ(KxString(L"abc").EditDistance(L"ABC", 0), 0);
    // One differing letter in six still counts as similar, one in three does not.
    EXPECT_TRUE(KxString(L"planet").IsSimilar(L"planes"));
    EXPECT_FALSE(KxString(L"abc").IsSimilar(L"abd"));
}
