/*
 * Tests how suggestions are searched for in the background: which matches win, when an earlier
 * answer is used again, and that neither typing nor destruction goes wrong while a search runs. A
 * ListSuggestion owns no window on a display and offers a single ListCategory, which searches a
 * fixed list, counts its searches and can be made slow. The fixture starts a search, keeps
 * delivering the messages for the main thread until the category is no longer searching, and then
 * compares the best results as one text.
 */
#include "KxCoreLib/UI/controls/suggestions/KxSuggestion.h"
#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxMainThreadMessageManager.h"
#include "tests/TemporaryHome.h"
#include "tests/UI/Screen.h"

#include <gtest/gtest.h>

namespace
{
// Finds the texts that it was given. A stubborn one goes on for a while after nobody wants its results any more.
class ListCategory : public KxSuggestionCategory
{
public:
    ListCategory(KxSuggestion* pOwner, std::vector<const wchar_t*> texts, std::chrono::milliseconds stubbornness)
        : KxSuggestionCategory(pOwner, L"List"), m_texts(std::move(texts)), m_stubbornness(stubbornness)
    {
    }
    // Stops the search here and does not leave that to the base class: Search reads m_texts, which
    // is destroyed before the base destructor runs.
    ~ListCategory() override { Stop(-1); }

    bool Search() override
    {
        // Counted before the sleep, so a test can tell that a search has begun while it is still
        // busy. The sleep ignores requests to stop; the loop below looks for them before each
        // text.
        m_nSearches++;
        std::this_thread::sleep_for(m_stubbornness);
        KxUniqueList<int64_t, int64_t> seen;
        for (int n = 0; n < int(m_texts.size()) && !IsStopRequested(); n++)
            AddResult(m_texts[size_t(n)], false, seen, n);
        return !IsStopRequested();
    }
    bool Apply(KxSuggestionResult* /*pResult*/) override { return true; }

    // "Wagner 3.00", the best first; "..." while the search goes on.
    std::string GetTopTexts()
    {
        bool bSearching = false;
        const CResults results = LockResults(bSearching);
        int indexes[3];
        results->GetTopResults(indexes);
        UnlockResults();
        std::string all = bSearching ? "..." : "";
        // An index below 0 marks an unused place among the three. Results found while the search
        // goes on follow the dots, as in "..., abba 0.75", so the start of the text tells whether
        // it has ended.
        for (const int n : indexes)
            if (n >= 0)
            {
                KxOwnedPtr<char> text;
                (*results)[n]->m_text.ToUTF8(text);
                char score[16];
                snprintf(score, sizeof(score), " %.2f", double((*results)[n]->m_fScore));
                all += (all.empty() ? "" : ", ") + std::string(text) + score;
            }
        return all;
    }
    int GetSearchCount() const { return m_nSearches; }

private:
    const std::vector<const wchar_t*> m_texts;
    const std::chrono::milliseconds m_stubbornness;
    std::atomic<int> m_nSearches{0};
};

class SuggestionThreads : public testing::Test
{
protected:
    // There is no display, so the popup has no window.
    SuggestionThreads() { KxTools::GetTools(true); }
    // Runs before m_home is destroyed, so the libraries are unloaded while the temporary home
    // still exists.
    ~SuggestionThreads() override { KxLibraryLoader::GetInstance().UnloadAll(true); }

    static std::string Search(KxSuggestion& suggestion, ListCategory& category, const wchar_t* pText)
    {
        suggestion.Search(pText, {});
        EXPECT_TRUE(WaitForResults(category));
        return category.GetTopTexts();
    }
    static bool WaitForResults(ListCategory& category)
    {
        return WaitFor(
            [&]
            {
                // No message loop runs here, so each poll delivers what is queued for the main
                // thread.
                KxTools::GetMainThreadMessageManager()->Flush(nullptr);
                return !category.GetTopTexts().starts_with("...");
            });
    }

    const TemporaryHome m_home;
};

class ListSuggestion : public KxSuggestion
{
public:
    ListSuggestion(std::vector<const wchar_t*> texts, std::chrono::milliseconds stubbornness = {})
        : m_pList(new ListCategory(this, std::move(texts), stubbornness))
    {
    }
    void CreateCategories() override { m_categories.Add(m_pList); }

    ListCategory* const m_pList;
};
}   // namespace

TEST_F(SuggestionThreads, FindTheBestMatches)
{
    ListSuggestion suggestion({L"abba", L"The Abbey", L"ab", L"AB", L"Crab", L"zebra", L"Ab ovo"});
    const struct
    {
        const wchar_t* pText;
        const char* pTop;
    } CASES[] = {
        {L"ab", "ab 3.00, Ab ovo 1.00, abba 0.75"},   // a text that differs in its case alone counts once
        {L"z", "zebra 1.00"},                         // one letter: how a text begins
        {L"ovo a", "Ab ovo 2.50"},                    // every word must occur
        {L"   ", ""},                                 // no word at all
        {L"abx", ""},
    };
    // One suggestion object serves all cases in turn, so nothing found for one text may show up in
    // the answer to the next.
    for (const auto& testCase : CASES)
        EXPECT_EQ(Search(suggestion, *suggestion.m_pList, testCase.pText), testCase.pTop);
}

TEST_F(SuggestionThreads, SearchOnceForEachText)
{
    ListSuggestion suggestion({L"abba", L"crab"});
    ListCategory& list = *suggestion.m_pList;
    Search(suggestion, list, L"ab");
    Search(suggestion, list, L"abb");
    Search(suggestion, list, L"ab");
    EXPECT_EQ(list.GetSearchCount(), 2) << "known from before";
    EXPECT_EQ(Search(suggestion, list, L"abx"), "");
    // Nothing was found for "abx", so "abxy" is answered without a search and the count stays at
    // 3.
    EXPECT_EQ(Search(suggestion, list, L"abxy"), "");
    EXPECT_EQ(list.GetSearchCount(), 3) << "a longer text finds no more";
    suggestion.HidePopup();
    EXPECT_EQ(Search(suggestion, list, L"ab"), "abba 0.75, crab 0.25");
    EXPECT_EQ(list.GetSearchCount(), 4) << "forgotten with the popup";
}

TEST_F(SuggestionThreads, NeverKeepTheTypingWaiting)
{
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds SEARCH_TIME(300);
    ListSuggestion suggestion({L"abba", L"abbey", L"crab"}, SEARCH_TIME);
    ListCategory& list = *suggestion.m_pList;
    suggestion.Search(L"a", {});
    // Typing goes on only when the first search is under way, so that the next calls meet a busy
    // category.
    ASSERT_TRUE(WaitFor([&] { return list.GetSearchCount() == 1; }));

    const auto start = Clock::now();
    for (const wchar_t* pText : {L"ab", L"abb", L"", L"c", L"cr", L"", L"ab", L"abbe"})
        suggestion.Search(pText, {});
    EXPECT_LT(Clock::now() - start, SEARCH_TIME);
    EXPECT_EQ(list.GetTopTexts(), "...") << "nothing of what was typed before";
    EXPECT_TRUE(WaitForResults(list));
    EXPECT_EQ(list.GetTopTexts(), "abbey 1.20");
    // One search for "a" and one for "abbe": the texts typed in between were replaced before the
    // category was free to look for them.
    EXPECT_EQ(list.GetSearchCount(), 2);
}

TEST_F(SuggestionThreads, EndWithTheirOwnerWhereverTheyAre)
{
    const wchar_t* const TEXTS[] = {L"a", L"ab", L"abb", L"abba", L"abb", L"", L"x", L"xy"};
    for (int nRound = 0; nRound < 100; nRound++)
    {
        ListSuggestion suggestion(std::vector<const wchar_t*>(500, L"abba"));
        // Varies how many texts are typed and when messages are delivered, so that the owner ends
        // at many different moments. Round 21 types "a" and "ab" and flushes after the first
        // alone. Nothing is compared: the test passes if no round crashes or hangs.
        for (int n = 0; n <= nRound % 20; n++)
        {
            suggestion.Search(TEXTS[n % 8], {});
            if (n % 3 == nRound % 3)
                KxTools::GetMainThreadMessageManager()->Flush(nullptr);
        }
    }
}
