/*
 * Compares string operations with answers from a Python script, then checks how letter case and
 * number text follow the locale. The script prints one case a line, its fields parted by the
 * character 0x1F: the name of an entry in OPERATIONS, a text, two arguments and the expected
 * answer. Operations return a KxString, numbers written out as text, so one comparison serves them
 * all. The character tables are shared by the whole process, so each change of locale is followed
 * by a rebuild.
 */
#include "KxCoreLib/text/KxRegexCache.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "tests/text/PrintKxString.h"

#include <clocale>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <unistd.h>

static KxString FromNumber(int64_t nValue)
{
    KxString text;
    text.SetNumberInt64(nValue);
    return text;
}

// Tokenize moves nPos along and makes it negative at the end. The loop ends on that and not on an
// empty token, which is merely skipped.
static KxString JoinTokens(const KxString& text, const KxString& separators)
{
    KxStringArray tokens;
    for (int nPos = 0; nPos >= 0;)
        if (const KxString token = text.Tokenize(separators, nPos); !token.IsEmpty())
            tokens.Add(token);
    return tokens.Join(L"|");
}

static KxString JoinGroups(const KxString& text, const KxString& pattern)
{
    // Static, so that one cache serves all cases and an answer must not depend on the patterns
    // searched before.
    static KxRegexCache cache(10);
    KxStringArray groups;
    KxRegexCache::SearchAll(text, pattern, groups, true, &cache);
    return groups.Join(L"|");
}

static KxString ReplaceEach(KxString text, const KxString& searches, const KxString& replacement)
{
    KxStringArray search;
    search.Split(searches, L"\t");
    KxStringArray replace;
    // ReplaceList pairs the lists by position, so the single replacement is repeated until there
    // is one for each search text.
    while (replace.GetCount() < search.GetCount())
        replace.Add(replacement);
    text.ReplaceList(search, replace, true);
    return text;
}

// What a member that changes its string makes of the text.
template <class... PARAMS, class RESULT, class... ARGS>
static KxString Changed(KxString text, RESULT (KxString::*pMember)(PARAMS...), ARGS&&... args)
{
    (text.*pMember)(args...);
    // The parameter came in by value, so the member changed a copy and the field of the case stays
    // as it was.
    return text;
}

using Operation = std::function<KxString(const KxString& text, const KxString& a, const KxString& b)>;

// The keys must match the names that the script prints. Numbers arrive as text and go through
// ToInt. The hash loses its top bit because FromNumber takes a signed value, so the expected
// answers need the same mask. The 1000 in slice and distance is a limit: longer texts would be
// cut, and larger distances would not be counted.
static const std::map<std::string, Operation> OPERATIONS = {
    {"find", [](auto& text, auto& a, auto& b) { return FromNumber(text.Find(a, b.ToInt())); }},
    {"rfind", [](auto& text, auto& a, auto&) { return FromNumber(text.ReverseFind(a, true)); }},
    {"count", [](auto& text, auto& a, auto&) { return FromNumber(text.CountText(a, true)); }},
    {"replace", [](auto& text, auto& a, auto& b) { return Changed(text, &KxString::Replace, a, b, true); }},
    {"replace_many", ReplaceEach},
    {"strip", [](auto& text, auto& a, auto&) { return Changed(text, &KxString::TrimChars, a); }},
    {"slice", [](auto& text, auto& a, auto& b) { return text.Slice(a.ToInt(), 1000, b.ToInt()); }},
    {"middle", [](auto& text, auto& a, auto& b) { return text.MidRange(a.ToInt(), b.ToInt()); }},
    {"remove",
     [](auto& text, auto& a, auto& b) { return Changed(text, &KxString::RemoveRange, a.ToInt(), b.ToInt()); }},
    {"insert", [](auto& text, auto& a, auto& b) { return Changed(text, &KxString::Insert, b.ToInt(), a); }},
    {"lower", [](auto& text, auto&, auto&) { return Changed(text, &KxString::MakeLower); }},
    {"distance", [](auto& text, auto& a, auto&) { return FromNumber(text.EditDistance(a, 1000)); }},
    {"common", [](auto& text, auto& a, auto&) { return FromNumber(text.LongestCommonSubsequence(a).GetLength()); }},
    {"hash", [](auto& text, auto&, auto&) { return FromNumber(int64_t(text.GetHash(true) & INT64_MAX)); }},
    {"tokens", [](auto& text, auto& a, auto&) { return JoinTokens(text, a); }},
    {"groups", [](auto& text, auto& a, auto&) { return JoinGroups(text, a); }},
};

// Another locale for the length of a test.
class LocaleScope
{
public:
    // The name returned by setlocale may be overwritten by the next call, so it is copied into the
    // member before Set runs.
    explicit LocaleScope(const char* pLocale) : m_oldLocale(setlocale(LC_ALL, nullptr)) { Set(pLocale); }
    ~LocaleScope() { Set(m_oldLocale.c_str()); }

private:
    static void Set(const char* pLocale)
    {
        EXPECT_TRUE(setlocale(LC_ALL, pLocale)) << pLocale;
        // The tables hold what the previous locale said about letters, so they have to follow at
        // once, also when the destructor goes back.
        KxStringGlobals::GetInstance()->BuildCharacterTables(false);
    }

    const std::string m_oldLocale;
};

TEST(StringCases, AgreeWithPython)
{
    const LocaleScope locale("C.UTF-8");

    FILE* pCases = popen("python3 '" KX_TEST_DATA "/string_cases.py'", "r");
    ASSERT_TRUE(pCases);
    int nCases = 0;
    char* pLine = nullptr;
    size_t nSize = 0;
    while (getline(&pLine, &nSize, pCases) > 0)
    {
        KxString line;
        line.SetUTF8(pLine);
        // Takes off the line feed, so the script has to end its last line with one too.
        line.DeleteRight(1);
        KxStringArray fields;
        // The added separator ends the fifth field even if the expected answer is empty. Without
        // it that field would be dropped and the count would be 4.
        fields.Split(line + L"\x1F", L"\x1F", false, false);
        ASSERT_EQ(fields.GetCount(), 5) << pLine;
        // The name is cut from the raw bytes up to the first separator, and at() throws for a name
        // without an entry.
        const Operation& Answer = OPERATIONS.at(std::string(pLine, strcspn(pLine, "\x1F")));
        EXPECT_EQ(Answer(fields[1], fields[2], fields[3]), fields[4]) << pLine;
        nCases++;
    }
    free(pLine);
    // A script that breaks off midway may still have printed only matching cases; its exit status
    // and the number of cases give it away.
    EXPECT_EQ(pclose(pCases), 0);
    EXPECT_GT(nCases, 6000);
}

TEST(StringCases, ExpressionsFoldAllLetters)
{
    const LocaleScope locale("C.UTF-8");
    KxStringArray groups;
    // With false, case is ignored for Ä as well as for the range q-s, which has to accept R. The
    // group keeps the spelling of the searched text.
    EXPECT_TRUE(
        KxString(L"Das \x00C4RGERT").RegexSearch(L"(\x00E4[q-s]ger)", groups, false, nullptr, nullptr, nullptr));
    EXPECT_EQ(groups.Join(L"|"), L"\x00C4RGER");
    EXPECT_FALSE(KxString(L"\x00C4RGER").RegexSearch(L"\x00E4rger", groups, true, nullptr, nullptr, nullptr));
}

// The letters and numbers are those of the user's language, and the player's own stay as they are. Turkish has a small
// letter of its own for I, which no type of a file and no name of a setting means.
TEST(StringCases, FollowTheLanguageOfTheUserAndLeaveThePlayersAlone)
{
    // The process id keeps test runs at the same time out of each other's folder.
    const std::string folder = testing::TempDir() + "velmora-locales-" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    // The C library looks for compiled locales in this folder, so the test needs none installed on
    // the system.
    setenv("LOCPATH", folder.c_str(), 1);
    for (const std::string language : {"de_DE", "tr_TR"})
    {
        const std::string make = "localedef -i " + language + " -f UTF-8 '" + folder + "/" + language + ".UTF-8'";
        ASSERT_EQ(system(make.c_str()), 0);
        // Has to come before the rebuild: nothing here calls setlocale, so the tables can learn
        // the language only from the environment.
        setenv("LC_ALL", (language + ".UTF-8").c_str(), 1);
        KxStringGlobals::GetInstance()->BuildCharacterTables(true);

        EXPECT_TRUE(TextEqualsNoCase(L"DISC.ISO", L"disc.iso")) << language;
        // The letters are ä, ß, ş, dotless ı and ж. ß has no single capital in this mapping and
        // stays. The dotless ı becomes I, which goes back to a dotted i, so the round trip does
        // not restore the text, not even in Turkish.
        KxString text(L"Mix \u00E4\u00DF\u015F\u0131\u0436");
        text.MakeUpper();
        EXPECT_EQ(text, L"MIX \u00C4\u00DF\u015EI\u0416") << language;
        text.MakeLower();
        EXPECT_EQ(text, L"mix \u00E4\u00DF\u015Fi\u0436") << language;
        text.SetDouble(2, true, 0, 0, 0.5);
        EXPECT_EQ(text, L"0,50") << language;
        // The user's text has a decimal comma, but the C library must go on reading a point, or
        // numbers in stored data would change with the language.
        EXPECT_EQ(atof("0.5"), 0.5) << language;
    }
    // The variables go first and the tables are rebuilt after, or later tests would still run with
    // the Turkish ones.
    unsetenv("LC_ALL");
    unsetenv("LOCPATH");
    KxStringGlobals::GetInstance()->BuildCharacterTables(false);
    std::filesystem::remove_all(folder);
}
