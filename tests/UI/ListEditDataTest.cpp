/*
 * Drives the data behind a list editor without a window: a list comes from stored text, from typed
 * text or from several merged lists, and is then written out or applied to a list of texts. After
 * a merge a check of 1 means that the text is in all lists and 2 that it is in some; 0 stands for
 * unchecked. The stored form is also read by a Python script, so that two independent readers have
 * to agree on it.
 */
#include "KxCoreLib/UI/report/listedit/KxListEditData.h"
#include "KxCoreLib/UI/report/listedit/KxListEditDataMerger.h"
#include "KxCoreLib/system/KxTools.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <fstream>
#include <random>
#include <sstream>

namespace
{
class ListEditData : public testing::Test
{
protected:
    ListEditData() { KxTools::LoadToolsLibrary(); }

    // "a1 b0": the values with their checks.
    static std::wstring Show(const KxListEditData& data)
    {
        std::wstring text = data.m_bOrdered ? L"" : L"unordered";
        for (const KxListEditDataValue& value : data.m_arrValues)
            text += (text.empty() ? L"" : L" ") + std::wstring(value.m_strText) + std::to_wstring(value.m_nCheck);
        return text;
    }
    static KxStringArray MakeList(const wchar_t* pTexts)
    {
        KxStringArray list;
        list.Split(pTexts, L" ", true);
        return list;
    }

    KxListEditData m_data;
};

TEST_F(ListEditData, StoredTextsAreReadByAnotherReader)
{
    // The fixed seed gives the same 500 texts in each run. They may be empty, and they contain the
    // brackets, colons and digits of the stored form itself, so a reader has to go by the lengths.
    std::mt19937 random(5);
    const std::wstring letters = L"():;,0123456789 ab\\|ä€😀\x10ffff\n";
    std::ostringstream expected;
    for (int n = 0; n < 500; n++)
    {
        KxString text;
        for (size_t nLength = random() % 12; nLength > 0; nLength--)
            text.AppendChar(letters[random() % letters.size()]);
        m_data.m_arrValues.Add({text, int(random() % 3)});
        const auto* pBytes = reinterpret_cast<const unsigned char*>(text.GetText());
        // Hex digits of the bytes, four bytes to a character, keep line breaks within a text from
        // upsetting the comparison line by line.
        for (int nByte = 0; nByte < text.GetLength() * 4; nByte++)
            expected << "0123456789abcdef"[pBytes[nByte] >> 4] << "0123456789abcdef"[pBytes[nByte] & 15];
        expected << ' ' << m_data.m_arrValues[n].m_nCheck << '\n';
    }
    const KxString stored = m_data.ToString();
    KxListEditData read;
    EXPECT_TRUE(read.FromString(stored));
    EXPECT_EQ(Show(read), Show(m_data));

    const std::string file = testing::TempDir() + "list_edit_" + std::to_string(getpid());
    std::ofstream(file).write(reinterpret_cast<const char*>(stored.GetText()), stored.GetLength() * 4);
    std::string output;
    FILE* pReader = popen(("python3 '" KX_TEST_DATA "/list_edit_reader.py' < '" + file + "'").c_str(), "re");
    ASSERT_TRUE(pReader);
    for (int c; (c = getc(pReader)) != EOF;)
        output += char(c);
    EXPECT_EQ(pclose(pReader), 0);
    EXPECT_EQ(output, expected.str());
    std::remove(file.c_str());
}

TEST_F(ListEditData, DamagedTextsEndTheListQuietly)
{
    // After the name, the version and the order flag come pairs of text and check. A wrong name or
    // version refuses the text, while later damage keeps the pairs read so far: x is no number and
    // gives b0, then the length 99999999999 ends the list.
    const struct
    {
        const wchar_t* m_pText;
        bool m_bRead;
        const wchar_t* m_pValues;
    } aCases[] = {
        {L"", false, L""},
        {L"(4:kxld)(1:1)(1:1)(1:a)(1:1)", false, L""},
        {L"(4:KXLD)(1:2)(1:1)(1:a)(1:1)", false, L""},
        {L"(4:KXLD)(1:1)", true, L""},
        {L"(4:KXLD)(1:1)(1:0)(1:a)(1:1)(1:b)", true, L"unordered a1"},
        {L"(4:KXLD)(1:1)(1:1)(1:a)(1:7)(1:b)(1:x)(99999999999:c)(1:1)", true, L"a7 b0"},
        {L"(4:KXLD)(1:1)(1:1)(1:a)(1:1)b)(1:1)(1:c)(1:1)", true, L"a1"},
    };
    for (const auto& test : aCases)
    {
        EXPECT_EQ(m_data.FromString(test.m_pText), test.m_bRead) << test.m_pText;
        EXPECT_EQ(Show(m_data), test.m_pValues) << test.m_pText;
    }
}

TEST_F(ListEditData, TextForPeopleHoldsWhatIsChecked)
{
    m_data.FromText(L"x\r\ny;;z ;");
    EXPECT_EQ(Show(m_data), L"x1 y1 z1");
    // The second a repeats A in another case, the empty text and the unchecked B are dropped, and
    // C counts as checked with its 2.
    m_data.FromString(L"(4:KXLD)(1:1)(1:1)(1:A)(1:1)(1:a)(1:1)(0:)(1:1)(1:B)(1:0)(1:C)(1:2)");
    EXPECT_STREQ(m_data.ToText(true), L"A\r\nC");
    EXPECT_STREQ(m_data.ToText(false), L"A;C");
}

TEST_F(ListEditData, ListsOfSeveralObjectsAreMergedAndWrittenBack)
{
    const auto merge = [this](std::initializer_list<const wchar_t*> lists)
    {
        KxListEditDataMerger merger(&m_data);
        merger.Reset();
        for (const wchar_t* pList : lists)
            merger.AddList(MakeList(pList));
        merger.Finish();
        return Show(m_data);
    };
    EXPECT_EQ(merge({L"b a", L"b a"}), L"b1 a1");
    EXPECT_EQ(merge({L"a a", L"b"}), L"unordered a2 b2");
    EXPECT_EQ(merge({L"a b", L"b c"}), L"unordered a2 b1 c2");

    m_data.m_arrValues[0].m_nCheck = 0;   // the user takes a away from all
    KxStringArray list = MakeList(L"a c");
    // a with 0 is removed, b with 1 is added, and c with 2 stays as it was.
    m_data.ApplyTo(list);
    EXPECT_STREQ(list.Join(L" "), L"b c");

    m_data.FromString(L"(4:KXLD)(1:1)(1:1)(1:c)(1:1)(1:b)(1:2)(1:a)(1:2)(1:d)(1:0)");
    list = MakeList(L"a d");
    // c is added, b with 2 stays absent, a is kept and d goes. As the data is ordered, c comes
    // before a.
    m_data.ApplyTo(list);
    EXPECT_STREQ(list.Join(L" "), L"c a");
}

TEST_F(ListEditData, RemembersTheLastTenChoices)
{
    KxStringArray all;
    for (const wchar_t* pText : {L"1", L"2", L"3", L"4", L"5", L"6", L"7", L"8", L"9", L"Rock", L"rock", L"3"})
    {
        KxListEditData::AddRecentChoice(pText);
        all.Add(pText);
    }
    // Eleven different texts were chosen, Rock and rock apart, so 1 has dropped out, and the
    // repeated 3 has moved to the front.
    KxStringArray recent;
    m_data.GetRecentChoices(recent, all, false);
    EXPECT_STREQ(recent.Join(L" "), L"3 rock Rock 9 8 7 6 5 4 2");
    m_data.FromText(L"ROCK");
    // rock is left out because the data holds ROCK. The order is that of the choices, not of the
    // given list.
    m_data.GetRecentChoices(recent, MakeList(L"2 rock 4"), true);
    EXPECT_STREQ(recent.Join(L" "), L"4 2");
}
}   // namespace
