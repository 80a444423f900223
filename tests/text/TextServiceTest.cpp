/*
 * Tests the string functions that need the tools library: search without regard to case, moving of
 * articles, capitalization by word lists and splitting into sentences. The fixture gives every
 * test a temporary home, loads the tools before the body and unloads the libraries afterwards.
 * Most tests pass their edit to Edited and compare the text it returns.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxStringParser.h"
#include "tests/TemporaryHome.h"
#include "tests/text/PrintKxString.h"

#include <climits>
#include <functional>

// What strings do with the help of the tools library, which lies beside the test program.
class TextService : public testing::Test
{
protected:
    // A fatal failure here keeps the test body from running without the tools.
    void SetUp() override { ASSERT_TRUE(KxTools::GetTools(true)); }
    void TearDown() override { KxLibraryLoader::GetInstance().UnloadAll(true); }

    static KxString Edited(const wchar_t* pText, const std::function<void(KxString&)>& edit)
    {
        KxString text(pText);
        edit(text);
        return text;
    }

private:
    // As a member it is built before SetUp and destroyed after TearDown, so the libraries are
    // loaded and unloaded while the home still exists.
    const TemporaryHome m_home;
};

TEST_F(TextService, FindsWithoutRegardToCase)
{
    // The match at 1 lies before the start index 2, so the next one, at 3, is found.
    EXPECT_EQ(KxString(L"xABab").FindNoCase(L"ab", 2), 3);
    // With true the last match counts, 3 instead of 1.
    EXPECT_EQ(KxString(L"xABab").FindNoCase(L"ab", 0, true), 3);
    EXPECT_EQ(KxString(L"ABabAb").FindNth(L"ab", 3, false), 4);
    EXPECT_EQ(Edited(L"BanAna", [](KxString& s) { EXPECT_EQ(s.ReplaceNoCase(L"an", L"-", 1), 1); }), L"B-Ana");
    EXPECT_EQ(Edited(L"BanAna", [](KxString& s) { EXPECT_EQ(s.RemoveText(L"an", false), 2); }), L"Ba");
    // The found "=B" goes together with the text before it, which leaves "=c".
    EXPECT_EQ(Edited(L"a=B=c", [](KxString& s) { s.DeleteBeforeText(L"=b", true, false); }), L"=c");
    EXPECT_EQ(Edited(L"<a><B>x</B>", [](KxString& s) { EXPECT_EQ(s.RemoveTags(), 3); }), L"x");
    EXPECT_EQ(KxString(L"x(BEGIN)in(End)y").GetBetween(L"(begin)", L"(end)", false), L"in");
    const wchar_t* pAn = L"AN";
    // Without a list of replacements each match keeps its own spelling and is put between the two
    // marks, hence "[an]" and not "[AN]".
    EXPECT_EQ(
        Edited(L"banana", [&](KxString& s) { s.ReplaceMany(&pAn, nullptr, 1, false, INT_MAX, true, L"[", L"]"); }),
        L"b[an][an]a");
    int nMajor = 0;
    int nMinor = 0;
    EXPECT_TRUE(KxString(L"Version 4.12").Scan(L"VERSION %d.%d", false, &nMajor, &nMinor));
    EXPECT_EQ(std::pair(nMajor, nMinor), std::pair(4, 12));
}

TEST_F(TextService, MovesArticles)
{
    EXPECT_EQ(Edited(L"The Band", [](KxString& s) { s.MoveLeadingWordToEnd(); }), L"Band, The");
    EXPECT_EQ(Edited(L"Band, The", [](KxString& s) { s.MoveTrailingWordToFront(); }), L"The Band");
    EXPECT_EQ(Edited(L"The Band, The", [](KxString& s) { s.RemoveLeadingAndTrailingWord(); }), L"Band");
    // The result is -1 for the front, 1 for the end and 0 for neither.
    EXPECT_EQ(KxString(L"The Band").WhichEndHasWord(), -1);
    EXPECT_EQ(KxString(L"Band, The").WhichEndHasWord(), 1);
    EXPECT_EQ(KxString(L"Band").WhichEndHasWord(), 0);
}

TEST_F(TextService, CapitalizesTitlesByTheWordLists)
{
    // The word lists go into the temporary home and must be there before the first Capitalize call
    // below.
    KxString folder = KxFileSystem::GetDirectoryUserData();
    folder.AppendPath(L"Data");
    folder.AppendPath(L"Custom Resources");
    ASSERT_TRUE(KxFileSystem::MakeDirectoryTree(folder, false));
    ASSERT_TRUE(KxString(L"of\r\nthe\r\n").SaveToFile(folder + L"CapitalizationExclusion.txt", 1));
    ASSERT_TRUE(KxString(L"usa").SaveToFile(folder + L"CapitalizationAllCaps.txt", 1));

    const auto Capitalized = [](const wchar_t* pText, int nMode)
    { return Edited(pText, [=](KxString& s) { s.Capitalize(nMode); }); };
    // In mode 0 a word of the exclusion list stays small, but not as the first word nor, as the
    // next case shows, behind a hyphen.
    EXPECT_EQ(Capitalized(L"the lord of the rings", 0), L"The Lord of the Rings");
    EXPECT_EQ(Capitalized(L"war of-the worlds", 0), L"War of-The Worlds");
    EXPECT_EQ(Capitalized(L"of mice", 0), L"Of Mice");
    EXPECT_EQ(Capitalized(L"made in usa", 1), L"Made In USA");
    // Mode 2 raises just the first letter of the whole text; "bye" stays small although a sentence
    // ends before it.
    EXPECT_EQ(Capitalized(L"HELLO WORLD. BYE", 2), L"Hello world. bye");
    EXPECT_EQ(Capitalized(L"USA", 4), L"usa");
    EXPECT_EQ(Capitalized(L"hELLO wORLD", 5), L"HELLO WORLD");
    // The article moves behind the last line, not behind its own: "the" leaves "the_band" and ends
    // up after the ellipsis. On the way the outer dashes go, the two line breaks become one and
    // the curly quotes straight.
    EXPECT_EQ(Edited(L"- the_band\n\n\x201Cof\x201D... -",
                     [](KxString& s) { s.TidyTitle(true, 1, true, true, 1, true, true); }),
              L"Band\n\"Of\"\x2026, The");
}

TEST_F(TextService, SplitsIntoSentences)
{
    const auto Split = [](const wchar_t* pText)
    {
        KxStringArray sentences;
        KxString(pText).SplitIntoSentences(sentences);
        return sentences.Join(L"|");
    };
    // Each piece keeps its trailing blank, so joining the pieces without a separator would give
    // the text back.
    EXPECT_EQ(Split(L"I met Mr. Smith. He left! Yes"), L"I met Mr. Smith. |He left! |Yes");
    EXPECT_EQ(Split(L"In the U.S. Army"), L"In the U.S. Army");
    EXPECT_EQ(Split(L"Mr. Smith left. Yes"), L"Mr. |Smith left. |Yes");
    // Of the three gaps the first two get the text and the last does not; with 0 the text stays as
    // it is.
    EXPECT_EQ(Edited(L"One. Two. Three. Four.", [](KxString& s) { s.InsertBetweenSentences(1, L"- "); }),
              L"One. - Two. - Three. Four.");
    EXPECT_EQ(Edited(L"One. Two.", [](KxString& s) { s.InsertBetweenSentences(0, L"- "); }), L"One. Two.");
}
