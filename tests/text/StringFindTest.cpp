/*
 * Checks searching, taking pieces by position or around a marker, and finding sections between two
 * markers. The searches return an index, or -1 if nothing is found, and the pieces are new strings
 * that leave the source as it is. Many cases use positions outside the text, to pin which of them
 * are clipped and which give an empty result.
 */
#include "KxCoreLib/text/KxStringArray.h"
#include "tests/text/PrintKxString.h"

TEST(StringFind, FindsForwardsAndBackwards)
{
    const KxString text(L"abcabxab");
    EXPECT_EQ(text.Find(L"ab", 1), 3);
    EXPECT_EQ(text.Find(L"abx"), 3);
    // The match at index 3 runs out of text after five characters and must not read on past the
    // end.
    EXPECT_EQ(text.Find(L"abxabc"), -1);
    EXPECT_EQ(text.Find(nullptr), 0);
    EXPECT_EQ(text.Find(L"b", 8), -1);
    // The closing zero is not part of the text and cannot be found.
    EXPECT_EQ(text.FindChar(0), -1);
    EXPECT_EQ(text.FindOneOf(L"xc"), 2);
    // The search starts at index 5 and goes down, so the a at 6 is not seen.
    EXPECT_EQ(text.ReverseFindChar(L'a', 5), 3);
    EXPECT_EQ(text.ReverseFindChar(L'a'), 6);
    EXPECT_EQ(text.ReverseFindOneOf(L"xc"), 5);
    EXPECT_EQ(text.ReverseFindText(L"BX", false), 4);
    EXPECT_EQ(text.ReverseFind(L"", true), -1);
    EXPECT_EQ(text.FindNth(L"ab", 3, true), 6);
    EXPECT_EQ(text.FindNth(L"ab", 4, true), -1);
    // Matches do not overlap; counted at every index there would be three.
    EXPECT_EQ(KxString(L"aaaa").CountText(L"aa", true), 2);
    EXPECT_EQ(KxString().Find(L""), -1);
}

TEST(StringFind, PrefersTheMiddle)
{
    EXPECT_EQ(KxString(L"aa bb cc dd").FindNearestMiddle(L" "), 5);
    EXPECT_EQ(KxString(L"aaaa bb cc").FindNearestMiddle(L" "), 4);
    // The text has 8 characters, so its middle is 4: the blank at 5 is one away, the one at 2 is
    // two away.
    EXPECT_EQ(KxString(L"ab cd ef").FindNearestMiddle(L" "), 5);
    EXPECT_EQ(KxString(L"a b c").FindNearestMiddle(L" "), 1);   // of two equally near the earlier
    EXPECT_EQ(KxString(L"abcd").FindNearestMiddle(L"cde"), -1);
}

TEST(StringFind, ZerosInsideDoNotEndTheText)
{
    KxString text;
    // The explicit length carries the zero into the text, so the searches must go by the stored
    // length and not stop at a zero.
    text.SetChars(L"ab\0cd", 5);
    EXPECT_EQ(text.Find(L"cd"), 3);
    EXPECT_EQ(text.FindChar(L'd'), 4);
    EXPECT_EQ(text.ReplaceChar(L'd', L'e'), 1);
    EXPECT_EQ(text.GetLength(), 5);
}

TEST(StringPieces, TakesPiecesByPosition)
{
    const KxString text(L"abcdef");
    // The start is clipped to 0 but the count stays 2; it is not shortened by the three places
    // before the text.
    EXPECT_EQ(text.Mid(-3, 2), L"ab");
    EXPECT_EQ(text.Mid(4, 10), L"ef");
    EXPECT_EQ(text.Mid(7, 1), L"");
    EXPECT_EQ(text.Mid(2, -1), L"");
    EXPECT_EQ(text.MidToEnd(2), L"cdef");
    // Compares the addresses: a piece that is the whole text shares the block instead of copying
    // it.
    EXPECT_EQ(text.Left(6).GetText(), text.GetText());
    EXPECT_EQ(text.Right(2), L"ef");
    EXPECT_EQ(text.Right(-1), L"");
    EXPECT_EQ(text.Slice(0, 6, 2), L"ace");
    // Takes the indexes 5, 3 and 1. The negative stop lies before the text here and is not counted
    // from its end as Python would do.
    EXPECT_EQ(text.Slice(5, -2, -2), L"fdb");
    EXPECT_EQ(text.Slice(-2, 3, 1), L"abc");
    EXPECT_EQ(text.Slice(4, -1, 1), L"e");
    // The bounds have to be clipped before the step is added, because sums near the limits of int
    // would overflow.
    EXPECT_EQ(text.Slice(-2147483647, 2147483647, 2147483647), L"a");
    EXPECT_EQ(text.Slice(2147483647, -2147483647, -2), L"fdb");
}

TEST(StringPieces, TakesPiecesAroundCharacters)
{
    EXPECT_EQ(KxString(L"name.ext").LeftOfFirstChar(L'.'), L"name");
    // The search and the piece both begin at index 2, and the third argument keeps the point
    // itself.
    EXPECT_EQ(KxString(L"name.ext").LeftOfFirstChar(L'.', true, true, 2), L"me.");
    EXPECT_EQ(KxString(L"name").LeftOfFirstChar(L'.'), L"name");
    // The second argument decides what a text without the character gives: the whole text or
    // nothing.
    EXPECT_EQ(KxString(L"name").LeftOfFirstChar(L'.', false), L"");
    EXPECT_EQ(KxString(L"a/b/c").RightOfLastChar(L'/', false), L"c");
    EXPECT_EQ(KxString(L"a/b/c").RightOfLastChar(L'/', false, true), L"/c");
    EXPECT_EQ(KxString(L"  x").LeftWhileChar(L' ', false), L"  ");
    EXPECT_EQ(KxString(L"  x").LeftWhileChar(L' ', true), L"  x");
    EXPECT_EQ(KxString(L"song12").RightWhileIn(L"0123456789", false), L"12");
    EXPECT_EQ(KxString(L"a=b=c").LeftOfText(L"=", true), L"a=");
    EXPECT_EQ(KxString(L"a=b=c").AfterText(L"=", 2, false, false), L"c");
    EXPECT_EQ(KxString(L"aXbxc").RightOfLastText(L"x", true), L"xc");
}

TEST(StringPieces, FindsSectionsBetweenMarkers)
{
    const auto Find = [](const wchar_t* pText, bool bOuter, bool bNested, bool bToEnd)
    {
        // Left unset on purpose, since FindBetween has to write both, with -1 for each when there
        // is no section.
        int nStart;
        int nEnd;
        KxString(pText).FindBetween(nStart, nEnd, L"(", L")", true, 0, bOuter, bNested, bToEnd);
        return std::pair(nStart, nEnd);
    };
    // The end index is not included. Without nesting, the first closing mark at 5 ends the
    // section; with nesting the inner pair is skipped and the one at 7 does. The outer form takes
    // in both marks, 1 to 8.
    EXPECT_EQ(Find(L"a(b(c)d)e", false, false, false), std::pair(2, 5));
    EXPECT_EQ(Find(L"a(b(c)d)e", false, true, false), std::pair(2, 7));
    EXPECT_EQ(Find(L"a(b(c)d)e", true, true, false), std::pair(1, 8));
    EXPECT_EQ(Find(L"x(abc", false, false, false), std::pair(-1, -1));
    EXPECT_EQ(Find(L"x(abc", false, false, true), std::pair(2, 5));

    KxString text(L"a(b(c)d)e");
    EXPECT_EQ(text.RemoveAllBetween(L"(", L")", true, 0, false), 2);
    EXPECT_EQ(text, L"a()e");
    text = L"<a><b>x</b>";
    EXPECT_EQ(text.RemoveBetween(L"<", L">", true, 0, true, true, true), 3);
    EXPECT_EQ(text, L"x");
    text = L"a'b'";
    KxStringArray pieces;
    // An empty opening marker matches at every place, so the search has to move on after each
    // section or it would not finish.
    text.GetAllBetween(pieces, L"", L"'", true, 0, false, false, true);   // comes to an end
    EXPECT_EQ(pieces[0], L"a");
}
