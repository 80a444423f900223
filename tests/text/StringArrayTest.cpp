/*
 * Checks splitting, joining, searching, sorting and removal in string arrays, then the map and the
 * two unique collections. MakeArray and MakeNumbers fill an array, and GetTexts turns one into a
 * vector of std::wstring, so that gtest compares and prints whole contents. Several tests pass an
 * array one of its own elements, which works only if that text outlives the change to the array.
 * Case sensitivity is a template argument for the map and the list, and a constructor argument for
 * the unique array.
 */
#include "KxCoreLib/text/KxStringArray.h"
#include "KxCoreLib/text/KxStringMap.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace
{

using Texts = std::vector<std::wstring>;

KxStringArray MakeArray(const Texts& texts)
{
    KxStringArray array;
    for (const std::wstring& text : texts)
        array.Add(text.c_str());
    return array;
}

Texts GetTexts(const KxStringArray& array)
{
    Texts texts;
    for (const KxString& element : array)
        texts.push_back(element.GetText());
    return texts;
}

KxStringArray MakeNumbers(int nCount)
{
    KxStringArray array;
    for (int n = 0; n < nCount; n++)
        array.Add(std::to_wstring(n).c_str());
    return array;
}

}   // namespace

TEST(StringArray, Splits)
{
    // A final separator starts no further piece, but empty pieces in front and in the middle stay.
    // Trimming works around the separators, so the blank before the first a survives. A longer
    // separator counts only as a whole, and an empty or null one leaves the text in one piece.
    const struct
    {
        const wchar_t *pText, *pSeparator;
        bool bTrim;
        Texts pieces;
    } cases[] = {
        {L"a,b,c", L",", false, {L"a", L"b", L"c"}},
        {L",a,,b,", L",", false, {L"", L"a", L"", L"b"}},
        {L" a , b ,c , ", L",", true, {L" a", L"b", L"c"}},
        {L"a<>b><c", L"<>", false, {L"a", L"b><c"}},
        {L"a b", L"", false, {L"a b"}},
        {L"a b", nullptr, false, {L"a b"}},
        {L"", L",", false, {}},
        {nullptr, L",", false, {}},
    };
    for (const auto& c : cases)
    {
        // The ten old elements show that Split replaces the contents, while SplitAppend adds to
        // them and so doubles the count.
        KxStringArray array = MakeNumbers(10);
        array.Split(c.pText, c.pSeparator, c.bTrim);
        EXPECT_EQ(GetTexts(array), c.pieces);
        array.SplitAppend(c.pText, c.pSeparator, c.bTrim);
        EXPECT_EQ(array.GetCount(), 2 * int(c.pieces.size()));
    }
    KxStringArray array;
    // With the last argument false, an empty text gives one empty piece instead of none.
    array.Split(L"", L",", false, false);
    EXPECT_EQ(GetTexts(array), Texts{L""});
    array.SplitByChar(L"a;;", L';');
    EXPECT_EQ(GetTexts(array), Texts{L"a"});
}

TEST(StringArray, SplitsItsOwnElement)
{
    KxStringArray array = MakeArray({L"one two three", L" ", L"x"});
    // The text and the separator are both elements of the array being refilled, so they must stay
    // alive until the last piece is cut.
    array.Split(array[0], array[1]);
    EXPECT_EQ(GetTexts(array), (Texts{L"one", L"two", L"three"}));
    array = MakeArray({L"a/b"});
    array.SplitFirstElement(L"/", false, true);
    EXPECT_EQ(GetTexts(array), (Texts{L"a", L"b"}));
}

TEST(StringArray, Joins)
{
    const KxStringArray array = MakeArray({L"a", L"bc", L"", L"d", L"e"});
    // Starts as true so that the first Join has to write false itself.
    bool bTruncated = true;
    EXPECT_EQ(array.Join(L", ", false, -1, &bTruncated), L"a, bc, , d, e");
    EXPECT_FALSE(bTruncated);
    // The limit picks the first two elements and only then is their order reversed, which gives
    // bc-a and not e-d.
    EXPECT_EQ(array.Join(L"-", true, 2, &bTruncated), L"bc-a");
    EXPECT_TRUE(bTruncated);
    EXPECT_EQ(array.Join(L"-", false, 0, &bTruncated), L"");
    EXPECT_TRUE(bTruncated);
    EXPECT_EQ(array.Join(nullptr, true), L"edbca");
    // The ending comes after one more separator and only if something was left out; a limit equal
    // to the count adds nothing.
    EXPECT_EQ(array.JoinLimited(2, L"...", L";"), L"a;bc;...");
    EXPECT_EQ(array.JoinLimited(5, L"...", L";"), L"a;bc;;d;e");
}

TEST(StringArray, FindsAndRemoves)
{
    KxStringArray array = MakeArray({L"Song", L"song two", L"SONG", L"other"});
    // With case counted no element equals song. The later search with false as its third argument
    // also accepts a match inside an element.
    EXPECT_EQ(array.Find(L"song", true), -1);
    EXPECT_EQ(array.Find(L"song"), 0);
    EXPECT_EQ(array.Find(L"ong t", true, false), 1);
    EXPECT_EQ(array.FindPrefix(L"so", true), 1);
    EXPECT_EQ(array.FindPrefix(L"", true), 0);
    array.ReplaceElements(array[3], array[0], true);
    EXPECT_EQ(array[3], L"Song");
    // The argument is one of the elements that go: Song, SONG and the replaced fourth element all
    // match when case is ignored.
    array.RemoveMatching(array[2]);
    EXPECT_EQ(GetTexts(array), Texts{L"song two"});
}

TEST(StringArray, KeepsTheFirstOfEqualElements)
{
    for (int nCount : {2, 15, 40})   // few are compared with each other, many by their hashes
    {
        KxStringArray array = MakeNumbers(nCount);
        // For two numbers the array becomes 0, Ärger, 0, 1, ÄRGER. The later 0 and the capital
        // form must go, so folding has to cover letters beyond ASCII.
        array.InsertAt(1, L"Ärger");
        array.Add(L"ÄRGER");
        array.InsertAt(2, L"0");
        KxStringArray expected = MakeNumbers(nCount);
        expected.InsertAt(1, L"Ärger");
        array.RemoveDuplicates();
        EXPECT_EQ(GetTexts(array), GetTexts(expected));
    }
}

TEST(StringArray, MovesElementsAndFindsCharacters)
{
    KxStringArray array = MakeArray({L"abc", L"", L"de", L"f"});
    int nOffset = 0;
    // The texts count as one run of six characters: abc takes 0 to 2, the empty element takes
    // none, so 3 is the start of de. Position 6 is already past the end.
    EXPECT_EQ(array.GetIndexFromCharPosition(3, &nOffset), 2);
    EXPECT_EQ(nOffset, 0);
    EXPECT_EQ(array.GetIndexFromCharPosition(6, &nOffset), -1);
    EXPECT_EQ(nOffset, -1);
    // Targets out of range move to the nearest end: first abc goes last, then f goes first. A
    // source that does not exist changes nothing.
    array.MoveElement(0, 0x7FFFFFFF);
    array.MoveElement(2, -10);
    array.MoveElement(9, 1);
    EXPECT_EQ(GetTexts(array), (Texts{L"f", L"", L"de", L"abc"}));
}

TEST(StringArray, SortsWithoutTheToolsLibrary)
{
    KxStringArray array = MakeArray({L"b", L"C", L"a", L"", L"B1", L"ab"});
    EXPECT_FALSE(array.IsSorted(0, true));
    array.Sort(0);
    // By plain character codes B1 and C would come before a, so this order shows that case is
    // ignored.
    EXPECT_EQ(GetTexts(array), (Texts{L"", L"a", L"ab", L"b", L"B1", L"C"}));
    EXPECT_TRUE(array.IsSorted(0, false));
}

TEST(StringMap, CaseCountsOnlyWhenAsked)
{
    KxStringMap<KxString, false> map;
    map.SetAt(L"Title", L"1");
    // Replaces the value under the existing key, which keeps its first spelling, as the list of
    // keys at the end shows.
    map.SetAt(L"TITLE", L"2");
    map.SetAt(L"Größe", L"3");
    EXPECT_EQ(map.GetCount(), 2);
    EXPECT_EQ(map.Lookup(L"title")->m_value, L"2");
    EXPECT_TRUE(map.RemoveKey(L"GRößE"));

    KxStringUniqueList<KxString, true> set;
    EXPECT_TRUE(set.Add(L"Title"));
    EXPECT_TRUE(set.Add(L"title"));
    EXPECT_FALSE(set.Add(L"title"));
    KxStringArray keys;
    keys.AppendMapKeys(map, true);
    EXPECT_EQ(GetTexts(keys), Texts{L"Title"});
}

TEST(StringMap, UniqueArrayRefusesWhatItHolds)
{
    KxUniqueStringArray array(false);
    EXPECT_EQ(array.Add(L"word"), 0);
    EXPECT_EQ(array.Add(KxString(L"WORD")), -1);
    // Positions beyond either end are pulled to that end, and the result is the index really used.
    // A refused text gives -1.
    EXPECT_EQ(array.InsertAt(50, L"last"), 1);
    EXPECT_EQ(array.InsertAt(-2, L"first"), 0);
    EXPECT_EQ(GetTexts(array.GetStrings()), (Texts{L"first", L"word", L"last"}));
    // The lookup has to be emptied along with the strings, or the word would be refused when it is
    // added again.
    array.RemoveAll();
    EXPECT_FALSE(array.Contains(L"word"));
    EXPECT_EQ(array.Add(L"word"), 0);
}
