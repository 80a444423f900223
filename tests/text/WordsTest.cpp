/*
 * Covers the ways of taking a text apart: pieces by kind of character, simple masks, scan patterns
 * with typed targets, and regular expressions with a cache. Small helpers pack several results
 * into one string, so that one comparison checks them all. The last tests of the parser and of the
 * regular expressions use very long texts, where the number of steps or the depth of the stack
 * matters.
 */
#include "KxCoreLib/text/KxRegexCache.h"
#include "KxCoreLib/text/KxStringParser.h"
#include "KxCoreLib/text/KxWords.h"
#include "tests/text/PrintKxString.h"

#include <pthread.h>

TEST(Words, SplitsIntoPiecesOfOneKind)
{
    // Writes the kind in front of each piece: 1 for blanks, 2 for words, 3 for numbers, 4 for
    // other signs. "342|2x|" is thus the number 42 followed by the word x.
    const auto Split = [](const wchar_t* pText, bool bWordCharacters)
    {
        KxStringArray pieces;
        KxNumberArray<int> kinds;
        KxString(pText).SplitIntoWords(pieces, kinds, false, bWordCharacters);
        KxString result;
        for (int n = 0; n < pieces.GetCount(); n++)
            result += KxString(kinds[n], 1, 10, 0) + pieces[n] + L"|";
        return result;
    };
    // With true, an apostrophe or hyphen between letters stays in the word; with false it becomes
    // a piece of its own.
    EXPECT_EQ(Split(L"don't stop-me 42x!", true), L"2don't|1 |2stop-me|1 |342|2x|4!|");
    EXPECT_EQ(Split(L"don't -me", false), L"2don|4'|2t|1 |4-|2me|");
    // A hyphen may also begin a word, but an apostrophe may not, and a hyphen at the end is split
    // off.
    EXPECT_EQ(Split(L"'a -me-", true), L"4'|2a|1 |2-me|4-|");
}

TEST(Words, FindsTheWordUnderAnIndex)
{
    const auto GetWord = [](const wchar_t* pText, int nIndex)
    {
        int nKind;
        int nStart;
        const KxString word = KxString(pText).GetWordAt(nIndex, &nKind, &nStart, true);
        return KxString(nKind, 1, 10, 0) + L"@" + KxString(nStart, 1, 10, 0) + L" " + word;
    };
    EXPECT_EQ(GetWord(L"don't", 0), L"2@0 don't");
    // Index 4 is the t behind the apostrophe and gives just "t", though index 0 gives the whole
    // word. A hyphen is crossed backwards: index 8 in "well-known" leads to the start at 2.
    EXPECT_EQ(GetWord(L"don't", 4), L"2@4 t");
    EXPECT_EQ(GetWord(L"a well-known", 8), L"2@2 well-known");
    EXPECT_EQ(GetWord(L"a 1234", 4), L"3@2 1234");
    // A blank or an index past the end gives kind 0, an empty word and the index itself as start.
    EXPECT_EQ(GetWord(L"a 1234", 1), L"0@1 ");
    EXPECT_EQ(GetWord(L"a", 9), L"0@9 ");
}

TEST(Words, MatchesMasksAndTokens)
{
    // The mask must cover the whole text: "a9-x" is too long for it and "a9" too short.
    EXPECT_TRUE(KxString(L"A9-").MatchesPattern(L"\\h\\h-", false));
    EXPECT_FALSE(KxString(L"g9-").MatchesPattern(L"\\h\\h-", false));
    EXPECT_FALSE(KxString(L"a9-x").MatchesPattern(L"\\h\\h-", false));
    EXPECT_FALSE(KxString(L"a9").MatchesPattern(L"\\h\\h-", false));
    EXPECT_TRUE(KxString(L"x-").MatchesPattern(L"\\?\\?", false));
    EXPECT_FALSE(KxString(L"x").MatchesPattern(L"X", true));

    int nPos = 0;
    const KxString text(L"a,,b,,");
    EXPECT_EQ(text.Tokenize(L",", nPos), L"a");
    // Empty tokens are skipped, so the second call gives b. When none is left the result is empty
    // and the position becomes -1.
    EXPECT_EQ(text.Tokenize(L",", nPos), L"b");
    EXPECT_EQ(text.Tokenize(L",", nPos), L"");
    EXPECT_EQ(nPos, -1);

    // Several common sequences have length 4, such as BCBA and BDAB, so only the length is fixed.
    // Its capitals show that the characters come from this string and not from the argument.
    const KxString common = KxString(L"ABCBDAB").LongestCommonSubsequence(L"bdcaba");
    EXPECT_EQ(common.GetLength(), 4);
    EXPECT_FALSE(common.ContainsLowerCase(-1));
}

// What a scan for one text and one number leaves: "before<first|second>after", or "no".
static KxString ScanTwo(const wchar_t* pText, const wchar_t* pPattern)
{
    KxString before;
    KxString after;
    KxString first;
    KxString second;
    // A failed scan must leave all four texts empty; "left something" equals none of the expected
    // results and so makes the test fail.
    if (!KxString(pText).ScanWithRest(pPattern, before, after, true, &first, &second))
        return before.IsEmpty() && after.IsEmpty() && first.IsEmpty() && second.IsEmpty() ? L"no" : L"left something";
    return before + L"<" + first + L"|" + second + L">" + after;
}

TEST(StringParser, NarrowsTheElementsDown)
{
    // A plain %s takes as much as it can, so the last dot separates: "a.b" and "c". With ? it
    // takes as little as possible, and with * it may also be empty.
    EXPECT_EQ(ScanTwo(L"a.b.c", L"%s.%s"), L"<a.b|c>");
    EXPECT_EQ(ScanTwo(L"abc", L"%?s%s"), L"<a|bc>");
    EXPECT_EQ(ScanTwo(L"-- key = value", L"%[a-z]s = %s"), L"-- <key|value>");
    EXPECT_EQ(ScanTwo(L"a1 \t2b", L"%[0-9]s%ws"), L"no");
    EXPECT_EQ(ScanTwo(L"x=1;y", L"%s=%[!;]s"), L"<x|1>;y");
    // The backslash makes the percent sign an ordinary character; in the next case $ is one too,
    // as it does not end the pattern.
    EXPECT_EQ(ScanTwo(L"a%b", L"^a\\%b$"), L"<|>");
    EXPECT_EQ(ScanTwo(L"xa$by", L"a$b"), L"x<|>y");
    EXPECT_EQ(ScanTwo(L"aXb", L"^%*sX%*s$"), L"<a|b>");
    EXPECT_EQ(ScanTwo(L"X", L"^%*sX%*s$"), L"<|>");
    EXPECT_EQ(ScanTwo(L"abc", L""), L"<|>");
    // Broken syntax fails, and so do elements that do not suit the targets: %d for a text, or
    // three elements for two targets.
    for (const wchar_t* pInvalid : {L"%", L"a\\", L"%q", L"%[a-]s", L"%[as", L"%d", L"%s%s%s", L"%+"})
        EXPECT_EQ(ScanTwo(L"a1", pInvalid), L"no") << testing::PrintToString(std::wstring(pInvalid));
}

TEST(StringParser, ReadsNumbers)
{
    int nMajor = 0;
    int nMinor = 0;
    KxString before;
    KxString after;
    EXPECT_TRUE(KxString(L"1.2.3").ScanWithRest(L"%d.%d", before, after, true, &nMajor, &nMinor));
    EXPECT_EQ(std::pair(nMajor, nMinor), std::pair(1, 2));
    EXPECT_EQ(after, L".3");
    EXPECT_TRUE(KxString(L"v-5x1aF").Scan(L"%dx%x", true, &nMajor, &nMinor));
    // The minus sign belongs to the number, and %x accepts small and capital digits alike.
    EXPECT_EQ(std::pair(nMajor, nMinor), std::pair(-5, 0x1AF));
    int64_t nLong = 0;
    EXPECT_TRUE(KxString(L"ab9876543210cd").Scan(L"%l", true, &nLong));
    EXPECT_EQ(nLong, 9876543210);
    // The set limits the digits, so reading stops before the 4.
    EXPECT_TRUE(KxString(L"1234").Scan(L"%[0-3]d", true, &nMajor));
    EXPECT_EQ(nMajor, 123);
    EXPECT_FALSE(KxString(L"12x").Scan(L"^%d$", true, &nMajor));
}

TEST(StringParser, EndsQuicklyOnLongTexts)
{
    KxString text;
    text.PrependChars(L'7', 200000);
    KxString first;
    KxString second;
    KxString third;
    EXPECT_TRUE(text.Scan(L"%s%[7]s%s", true, &first, &second, &third));
    // How the sevens are divided among the three is left open; only their sum is checked.
    EXPECT_EQ(first.GetLength() + second.GetLength() + third.GetLength(), 200000);
    // No 8 exists, so the scan must fail. Trying every place for the 7 with every start would take
    // about 200000 * 200000 / 2 = 20 billion steps.
    EXPECT_FALSE(text.Scan(L"%s7%s8", true, &first, &second));
}

TEST(RegexCache, SearchesAndKeepsTheNewest)
{
    KxRegexCache cache(2);
    KxStringArray groups;
    int nPosition = -1;
    int nAfter = -1;
    EXPECT_TRUE(KxString(L"Hello World!").RegexSearch(L"(x)?(w)orld", groups, false, &cache, &nPosition, &nAfter));
    // The optional group that matched nothing still has its place as an empty entry, so the
    // numbering of the groups holds.
    EXPECT_EQ(groups.Join(L"|"), L"|W");
    // The match starts at 6, and the second number counts the characters behind it, here just "!".
    EXPECT_EQ(std::pair(nPosition, nAfter), std::pair(6, 1));
    // An empty match in a text that is not empty counts as not found, whereas the empty text below
    // may match "a*".
    EXPECT_FALSE(KxRegexCache::Search(L"abc", L"$", groups, true, nullptr, nullptr, nullptr));
    EXPECT_TRUE(KxRegexCache::Search(L"", L"a*", groups, true, nullptr, nullptr, nullptr));
    EXPECT_FALSE(KxRegexCache::Search(L"abc", L"(a", groups, true, &cache, nullptr, nullptr));
    EXPECT_TRUE(KxRegexCache::SearchAll(L"a1b22", L"([0-9]+)", groups, true, &cache));
    EXPECT_EQ(groups.Join(L"|"), L"1|22");

    const std::wregex* pFirst = cache.GetRegex(L"one", 0);
    const std::wregex* pSecond = cache.GetRegex(L"two", 0);
    // Asking again gives the same object but does not make it newer: "three" still displaces
    // "one", and "two" stays.
    EXPECT_EQ(cache.GetRegex(L"one", 0), pFirst);
    cache.GetRegex(L"three", 0);   // takes the place of the oldest
    EXPECT_EQ(cache.GetRegex(L"two", 0), pSecond);
}

// Players call from threads with little stack, and the engine recurses for every character.
// Not for ThreadSanitizer, which does not know that the engine changes to a stack of its own.
TEST(RegexCache, SearchesLongTextsOnSmallStacks)
{
    // It captures nothing and so converts to the plain function pointer that pthread_create takes.
    const auto search = [](void*) -> void*
    {
        KxStringArray groups;
        for (const int nLength : {2000, 50000})
        {
            KxString text;
            text.PrependChars(L'a', nLength);
            EXPECT_TRUE(text.RegexSearch(L"^(x?y?z?(a|b))*$", groups, true, nullptr, nullptr, nullptr));
            EXPECT_TRUE(text.RegexSearch(L"^(a)\\1*$", groups, true, nullptr, nullptr, nullptr));
        }
        return nullptr;
    };
    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    // 256 << 10 is 262144 bytes; std::thread offers no way to set this, hence the pthread calls.
    pthread_attr_setstacksize(&attributes, 256 << 10);
    pthread_t thread;
    // Must be fatal, as joining a thread that was never created is undefined.
    ASSERT_EQ(pthread_create(&thread, &attributes, search, nullptr), 0);
    pthread_join(thread, nullptr);
    pthread_attr_destroy(&attributes);
}
