/*
 * Checks the smaller services of the tools library, from text search, dates and file types to
 * translation, spelling and the list of windows. Each test asks m_pTools for one service and
 * compares its answers with fixed values or with what the C library says. Texts that the library
 * returns go through Take. Variable changes the environment and puts it back, and CreateEmptyText
 * needs s_pTools to be set first.
 */
#include "interfaces/IKxDialogService.h"
#include "interfaces/IKxDirectoryService.h"
#include "interfaces/IKxDllString.h"
#include "interfaces/IKxFileTypeService.h"
#include "interfaces/IKxLanguage.h"
#include "interfaces/IKxProductInfo.h"
#include "interfaces/IKxTextService.h"
#include "interfaces/IKxTimeZone.h"
#include "interfaces/ISpellChecker.h"
#include "interfaces/KxWindowList.h"
#include "tests/platform/tools/ToolsTest.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <cwctype>
#include <fstream>
#include <random>
#include <string_view>

namespace
{

using ToolsServicesTest = ToolsTest;

// The least that a translation needs. GetBuffer hands out the text as it is and ignores the wanted
// length, so there is room only for as many characters as the text already has.
struct Text final : IKxDllString
{
    explicit Text(const wchar_t* pText) : m_text(pText) {}
    const wchar_t* GetText() override { return m_text.c_str(); }
    void SetText(const wchar_t* pText, int) override { m_text = pText; }
    void Empty() override { m_text.clear(); }
    wchar_t* GetBuffer(int, bool) override { return m_text.data(); }
    int ReleaseBuffer(int) override { return 0; }

    std::wstring m_text;
};

// A variable of the environment for the length of a test.
class Variable
{
public:
    // The old value is copied before setenv, because the pointer from getenv may not outlive the
    // change. The name is kept as a pointer only, so it has to live as long as the object, as a
    // literal does.
    Variable(const char* pName, const char* pValue) : m_pName(pName)
    {
        const char* before = std::getenv(pName);
        m_bSet = before != nullptr;
        m_before = before ? before : "";
        setenv(pName, pValue, 1);
    }
    // A variable that was not set before is removed again, which differs from leaving it empty.
    ~Variable() { m_bSet ? setenv(m_pName, m_before.c_str(), 1) : unsetenv(m_pName); }
    Variable(const Variable&) = delete;
    Variable& operator=(const Variable&) = delete;

private:
    const char* m_pName;
    bool m_bSet;
    std::string m_before;
};

// Each test that calls CreateEmptyText sets this first, as the function has no other way to the
// allocator.
IKxTools* s_pTools;

// The text comes from the allocator of the library, since it is passed in by address and the
// library may put another text in its place.
wchar_t* CreateEmptyText()
{
    auto* text = static_cast<wchar_t*>(s_pTools->Alloc(sizeof(wchar_t)));
    *text = 0;
    return text;
}

}   // namespace

TEST_F(ToolsServicesTest, ExportsItsEntryPointsOnly)
{
    EXPECT_EQ(Find<IKxTools*(int)>("GetKxToolsDLL")(1), nullptr);
    // In the shell that popen starts, PPID is this test process, so the path leads to the folder
    // of the test program, where the library lies.
    FILE* names = popen("nm -D --defined-only \"$(dirname \"$(readlink /proc/$PPID/exe)\")/libKxTools.so\"", "r");
    ASSERT_NE(names, nullptr);
    std::string found;
    char type, name[1000];
    // The address is skipped and not counted, so a full line gives 2. The width of 999 leaves room
    // for the terminating zero in name.
    while (std::fscanf(names, "%*s %c %999s", &type, name) == 2)
        found += std::string(name) + " ";
    pclose(names);
    // The order is fixed, because nm sorts by name unless told otherwise.
    EXPECT_EQ(found, "Attach Detach GetKxToolsDLL ");
}

TEST_F(ToolsServicesTest, FindsTextsIgnoringCase)
{
    IKxTextService* texts = m_pTools->GetTextService(true);
    // The result is an index from 0: \"Content-\" takes the places 0 to 7, so the match begins at
    // 8.
    EXPECT_EQ(texts->Find(L"Content-TYPE: x", L"type", 3), 8);
    EXPECT_EQ(texts->Find(L"caf\u00c9s", L"F\u00e9S", 3), 2);
    // The first letter matches but the second does not, so the search has to start again at index
    // 1.
    EXPECT_EQ(texts->Find(L"aab", L"AB", 3), 1);
    EXPECT_EQ(texts->Find(L"ab", L"abc", 3), -1);
    // Only the beginning counts here: the same word further inside the text is no match.
    EXPECT_NE(texts->Matches(L"Hardware", L"hard"), 0);
    EXPECT_EQ(texts->Matches(L"My Hardware", L"hard"), 0);

    EXPECT_LT(texts->CompareForSort(L"apple", L"Banana", 4, 1, -1), 0);
    EXPECT_EQ(texts->CompareForSort(L"\u00e9t\u00c9", L"\u00c9T\u00e9", 4, 1, -1), 0);
    EXPECT_NE(texts->CompareForSort(L"a", L"A", 4, 0, -1), 0);
    // The length of 3 ends the comparison before X and y, which differ.
    EXPECT_EQ(texts->Compare(L"abcX", L"ABCy", 3, 1), 0);
}

TEST_F(ToolsServicesTest, OrdersTextsAsTheUsersLocaleDoes)
{
    IKxTextService* texts = m_pTools->GetTextService(true);
    // Letters are classed as in C.UTF-8, while the sorting order comes from the environment. So
    // lower case works even if the user's locale knows only ASCII.
    const locale_t locale = newlocale(LC_COLLATE_MASK, "", newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr));
    const std::wstring_view letters = L"aAbZz09 _-\u00e9\u00c9\u00df\u0416\u0436\U0001F3B5";
    // The fixed seed gives the same texts in each run, so a failure can be repeated.
    std::mt19937 random(1);
    const auto makeText = [&]
    {
        // Lengths run from 0 to 3, so empty and equal texts turn up as well.
        std::wstring text(random() % 4, L' ');
        std::generate(text.begin(), text.end(), [&] { return letters[random() % letters.size()]; });
        return text;
    };
    // Two comparisons may return different numbers for the same order, so only the sign is
    // compared.
    const auto getSign = [](int n) { return (n > 0) - (n < 0); };
    for (int n = 0; n < 10000; n++)
    {
        std::wstring lower[] = {makeText(), makeText()};
        // The library gets the texts in their mixed case. Only afterwards are they made lower case
        // in place, to work out the expected order.
        const int found = getSign(texts->CompareForSort(lower[0].c_str(), lower[1].c_str(), 1, 1, -1));
        for (std::wstring& text : lower)
            for (wchar_t& letter : text)
                letter = wchar_t(towlower_l(wint_t(letter), locale));
        ASSERT_EQ(found, getSign(wcscoll_l(lower[0].c_str(), lower[1].c_str(), locale)));
    }
    freelocale(locale);
}

TEST_F(ToolsServicesTest, KnowsArticles)
{
    IKxTextService* texts = m_pTools->GetTextService(true);
    // The length includes the space: \"the \" has 4 characters.
    EXPECT_EQ(texts->GetLeadingWordLength(L"the Song"), 4);
    EXPECT_EQ(texts->GetLeadingWordLength(L"An Example"), 3);
    EXPECT_EQ(texts->GetLeadingWordLength(L"Theory"), 0);
    // An article with nothing after it is the whole title, so it does not count.
    EXPECT_EQ(texts->GetLeadingWordLength(L"The "), 0);
    // The comma and the space belong to the ending: \", The\" has 5 characters. Without the comma,
    // as in the last check, it is no article.
    EXPECT_EQ(texts->GetTrailingWordLength(L"Song, The", -1), 5);
    EXPECT_EQ(texts->GetTrailingWordLength(L"Plan, A", -1), 3);
    EXPECT_EQ(texts->GetTrailingWordLength(L", The", -1), 0);
    EXPECT_EQ(texts->GetTrailingWordLength(L"Song The", -1), 0);
}

TEST_F(ToolsServicesTest, KnowsFileTypes)
{
    IKxFileTypeService* types = m_pTools->GetFileTypeService(true);
    EXPECT_EQ(Take(types->GetMimeType(L"FLAC", 0, 0)), L"audio/flac");
    EXPECT_EQ(Take(types->GetMimeType(L"html", 0, 0)), L"text/html");
    EXPECT_EQ(Take(types->GetMimeType(L"no such thing", 0, 0)), L"");
    EXPECT_EQ(Take(types->GetExtension(L"image/jpeg")), L"jpg");
    // Case and whatever follows the semicolon play no part in finding the type.
    EXPECT_EQ(Take(types->GetExtension(L"Text/HTML; charset=utf-8")), L"html");
    EXPECT_EQ(Take(types->GetExtension(L"audio/wav")), L"wav");   // an old name
    EXPECT_EQ(Take(types->GetExtension(L"../../etc/passwd")), L"");
}

TEST_F(ToolsServicesTest, ReadsDatesAsLocalTime)
{
    const Variable zone("TZ", "CET-1");   // with daylight saving the offset would be that of today
    // Makes the C library read TZ again. In this notation CET-1 lies one hour ahead of UTC.
    tzset();
    IKxTimeZone* dates = m_pTools->GetTimeZone(true);
    const double day = 34644;   // 1994-11-06
    const double second = 1.0 / 86400;
    // 08:49:37 GMT is 09:49:37 local time, and 9 * 3600 + 49 * 60 + 37 = 35377 seconds. Half a
    // second of tolerance absorbs the rounding of fractions of a day.
    EXPECT_NEAR(dates->ParseDate(L"Sun, 06 Nov 1994 08:49:37 GMT", false), day + 35377 * second, second / 2);
    EXPECT_NEAR(dates->ParseDate(L"Sunday, 06-Nov-94 08:49:37 GMT", false), day + 35377 * second, second / 2);
    EXPECT_NEAR(dates->ParseDate(L"Sun Nov  6 08:49:37 1994", false), day + 35377 * second, second / 2);
    // 23:30 GMT is 00:30 on the next local day, so the date moves on to 7 July and 1800 seconds
    // remain.
    EXPECT_NEAR(dates->ParseDate(L"Wed, 06 Jul 1994 23:30:00 GMT", false), 34522 + 1800 * second, second / 2);
    // A date without a time is not shifted by the zone.
    EXPECT_EQ(dates->ParseDate(L"1994-11-06", false), day);
    EXPECT_EQ(dates->ParseDate(L"soon", false), 0.0);
    EXPECT_EQ(dates->ParseDate(L"", false), 0.0);
    EXPECT_DOUBLE_EQ(dates->GetOffset(), 1.0 / 24);

    EXPECT_EQ(Take(dates->GetShortDayName(1, false)), L"Sun");
    EXPECT_EQ(Take(dates->GetMonthName(12, false)), L"December");
    EXPECT_EQ(Take(dates->GetDayName(-1, false)), L"");
    EXPECT_EQ(Take(dates->GetAmPm(12, false)), L"PM");
    EXPECT_EQ(dates->GetMonthFromName(L"may"), 5);
    // A longer word that merely begins with the name of a month is refused.
    EXPECT_EQ(dates->GetMonthFromName(L"maybe"), 0);
    int places[3] = {-1, -1, -1};
    dates->GetDateOrder(&places[0], &places[1], &places[2]);
    // The places 0, 1 and 2 add up to 3 in whatever order the locale has them, while untouched
    // places would give -3.
    EXPECT_EQ(places[0] + places[1] + places[2], 3);
}

TEST_F(ToolsServicesTest, TellsFilesFromFolders)
{
    IKxDirectoryService* folders = m_pTools->GetDirectoryService(true);
    const std::wstring home = m_home.GetFolder().wstring();
    // The stream is a temporary, so the file is written and closed at the end of this statement.
    std::ofstream(m_home.GetFolder() / "file") << "x";
    EXPECT_TRUE(folders->FileExists((home + L"/file").c_str(), 0));
    EXPECT_FALSE(folders->FileExists(home.c_str(), 0));
    EXPECT_FALSE(folders->FileExists(L"", 0));
    EXPECT_TRUE(folders->FolderExists((home + L"/").c_str(), 0));
    // A search pattern for everything in a folder is taken as the folder itself.
    EXPECT_TRUE(folders->FolderExists((home + L"/*").c_str(), 0));
    EXPECT_FALSE(folders->FolderExists((home + L"/none/").c_str(), 0));
    EXPECT_FALSE(folders->FolderExists((home + L"/file/").c_str(), 0));
}

TEST_F(ToolsServicesTest, TranslatesThroughCatalogues)
{
    std::filesystem::create_directories(m_home.GetFolder() / "locale/de/LC_MESSAGES");
    // The entry with the empty msgid is the header of the catalogue, and its charset tells how the
    // translated texts are encoded.
    const std::string make = "printf 'msgid \"\"\\nmsgstr \"Content-Type: text/plain; charset=UTF-8\\\\n\"\\n"
                             "msgid \"Cancel\"\\nmsgstr \"\u00dcberspringen\"\\n' | msgfmt -o '" +
                             (m_home.GetFolder() / "locale/de/LC_MESSAGES/velmora.mo").string() + "' -";
    ASSERT_EQ(std::system(make.c_str()), 0);
    // Translated is only where the user has a language, and newer systems take C.UTF-8 for none.
    const std::string user = m_home.GetFolder() / "en_US.UTF-8";
    std::system(("localedef -i en_US -f UTF-8 '" + user + "'").c_str());   // answers with its warnings
    // The C library looks here for the locale that localedef has just compiled, so none has to be
    // installed.
    const Variable locales("LOCPATH", m_home.GetFolder().c_str());
    const Variable chosen("LC_ALL", "en_US.UTF-8");
    // For messages LANGUAGE goes before LC_ALL, so the texts are German while the language name
    // below is still English.
    const Variable language("LANGUAGE", "de");
    IKxLanguage* translation = m_pTools->GetLanguage(true);
    Text known(L"Cancel"), unknown(L"Open"), empty(L"");
    for (Text* text : {&known, &unknown, &empty})
        translation->Translate(text);
    EXPECT_EQ(known.m_text, L"\u00dcberspringen");
    EXPECT_EQ(unknown.m_text, L"Open");
    EXPECT_EQ(empty.m_text, L"");
    EXPECT_EQ(Take(m_pTools->GetDialogService(true)->GetButtonText(2)), L"\u00dcberspringen");
    EXPECT_EQ(Take(translation->GetLanguageName()), L"English");
}

TEST_F(ToolsServicesTest, ChecksSpelling)
{
    {
        // The inner block destroys this checker before the next one is made, so what the second
        // one knows cannot come from the first object.
        const std::unique_ptr<ISpellChecker> checker(m_pTools->CreateSpellChecker());
        EXPECT_TRUE(checker->Check(L"music"));
        EXPECT_FALSE(checker->Check(L"velmora"));
        s_pTools = m_pTools;
        wchar_t* suggestions = CreateEmptyText();
        EXPECT_FALSE(checker->Check(L"musik", &suggestions, false, true));
        const std::wstring list = Take(suggestions);
        EXPECT_TRUE(list.starts_with(L"(1:1)("));
        // A suggestion has its length in front of it: music has 5 letters.
        EXPECT_NE(list.find(L"(5:music)"), std::wstring::npos);
        // The word was refused above. This call accepts and keeps it, and a new checker knows it
        // afterwards.
        EXPECT_TRUE(checker->Check(L"velmora", nullptr, true, true));
    }
    const std::unique_ptr<ISpellChecker> next(m_pTools->CreateSpellChecker());
    EXPECT_TRUE(next->Check(L"velmora"));
}

TEST_F(ToolsServicesTest, RefusesAMissingProgramFolder)
{
    s_pTools = m_pTools;
    IKxProductInfo* product = m_pTools->GetProductInfo(false);
    wchar_t* error = CreateEmptyText();
    EXPECT_TRUE(product->Load(L"", &error, false, 0));
    EXPECT_FALSE(product->Load(L"/nowhere", &error, false, 0));
    EXPECT_NE(Take(error).find(L"/nowhere"), std::wstring::npos);
    EXPECT_EQ(Take(product->GetUserDataFolder()), m_home.GetFolder().wstring());
    // A lone byte E9 is not valid UTF-8. It comes back as the code DC00 + E9 = DCE9, so that the
    // name is not lost. The folder is read from the environment at the call, not once at the
    // start.
    setenv("VELMORA_HOME", "/\xE9", 1);
    EXPECT_EQ(Take(product->GetUserDataFolder()), L"/\xDCE9") << "a name from before UTF-8";
}

TEST_F(ToolsServicesTest, KeepsTheListOfWindows)
{
    for (unsigned long window = 1; window <= 20; window++)
        m_pTools->AddWindow(window);
    KxWindowList* windows = m_pTools->GetWindowList();
    EXPECT_EQ(windows->GetNewest(), 20u);
    windows->Remove(20);
    windows->Remove(3);
    // Window 99 was never added, so this changes nothing and the count is 20 - 2 = 18.
    windows->Remove(99);
    EXPECT_EQ(windows->GetNewest(), 19u);
    EXPECT_EQ(windows->m_nCount, 18);
    // With window 3 gone, 4 moves up to index 2, so the list keeps its order without gaps.
    EXPECT_EQ(windows->m_pWindows[2], 4u);
}
