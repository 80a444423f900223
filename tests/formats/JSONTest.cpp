/*
 * Checks a lenient JSON reader whose values are fetched by paths, with names or list positions
 * parted by backslashes. Small tables fix what happens with faulty text, escapes, duplicate names
 * and missing ends; a Python script supplies a large number of further cases. The remaining tests
 * use lists and objects of 200000 entries and very deep nesting, where slow lookups or recursion
 * would show.
 */
#include "KxCoreLib/formats/CParseJSON.h"
#include "KxCoreLib/text/KxFormat.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "tests/text/PrintKxString.h"

#include <cstdio>
#include <cstring>
#include <string>

TEST(JSON, ReadsLenientTexts)
{
    const struct
    {
        const wchar_t* pText;
        const wchar_t* pPath;
        const wchar_t* pValue;
    } aCases[] = {
        {L"", L"a", L""},
        {L"[{\"a\":1},{\"b\":2}] {\"b\":3}", L"a", L"1"},
        {L"[{\"a\":1},{\"b\":2}] {\"b\":3}", L"b", L""},
        {L"{\"Name\":\"x\",\"name\":\"y\"}", L"NAME", L"x"},
        {L"{\"a\":NULL , \"b\":\"null\"}", L"a", L""},
        {L"{\"a\":NULL , \"b\":\"null\"}", L"b", L"null"},
        {L"{\"n\": 1.50e3 ,\"t\":true}", L"n", L"1.50e3"},
        {L"{\"n\": 1.50e3 ,\"t\":true}", L"t", L"true"},
        {L"{\"a\":\"C:\\\\\",\"b\":\"x\"}", L"a", L"C:\\"},
        {L"{\"a\":\"C:\\\\\",\"b\":\"x\"}", L"b", L"x"},
        {L"{\"a\":\"\\\\u0041\\u005cn\\u12g4\\ud83d\\uDE00\\bx\\/\"}", L"a", L"\\u0041\\nu12g4\U0001F600bx/"},
        {L"{\"a\":[ [1,2] , { } , [ ] ,3]}", L"a\\0\\1", L"2"},
        {L"{\"a\":[ [1,2] , { } , [ ] ,3]}", L"a\\3\\", L"3"},
        {L"{\"gr\\u00f6\\u00dfe\":1}", L"GR\u00F6\u00DFE", L"1"},
        {L"{\"\\u0061\":1,\"a\":2}", L"a", L"2"},
        {L"{\"a\":\"no end", L"a", L"no end"},
        {L"{\"a\"", L"a", L""},
    };
    CParseJSON json;
    for (const auto& test : aCases)
    {
        // Parse reports success even for empty or broken text, so callers can't use its result to
        // tell whether the JSON was well formed.
        EXPECT_TRUE(json.Parse(test.pText));
        EXPECT_EQ(json.GetValue(test.pPath), test.pValue);
    }
}

TEST(JSON, AnswersByPath)
{
    CParseJSON json;
    json.Parse(L"{\"list\":[1,\"two\",{\"x\":3}],\"a\":{\"b\":{\"c\":\"d\"}}}");
    EXPECT_EQ(json.GetValue(L"list\\2\\x"), L"3");
    EXPECT_EQ(json.GetValue(L""), L"");
    EXPECT_EQ(json.FindNode(L"list\\3"), nullptr);
    EXPECT_EQ(json.FindNode(L"A\\B")->GetChildCount(), 1);
    EXPECT_EQ(json.FindNode(L"a")->GetValue(L"b\\c"), L"d");
    EXPECT_TRUE(json.FindNode(L"")->HasValue(L"list", L"TWO"));
    // A missing list holds nothing, not even an empty value.
    EXPECT_FALSE(json.FindNode(L"")->HasValue(L"list\\5", L""));
    KxStringArray values;
    EXPECT_TRUE(json.FindNode(L"")->GetValues(L"list", values));
    // The object in the list has no text of its own and leaves an empty entry, hence the bar at
    // the end.
    EXPECT_EQ(values.Join(L"|"), L"1|two|");
    EXPECT_FALSE(json.FindNode(L"")->GetValues(L"a\\b\\c", values));
    json.Parse(L"{\"a\":1,\"b\":{\"c\":2}}");
    // Children are written before the line of their parent, indented and between dashes.
    EXPECT_EQ(json.GetDebugText(), L"a: 1\r\n----\r\n    c: 2\r\n----\r\nb: \r\n");
}

TEST(JSON, ReadsLongListsByPath)
{
    KxString text(L"{\"list\":[");
    for (int n = 0; n < 200000; n++)
        text.AppendFormat(L"{\"x\":%d},", n);
    CParseJSON json;
    json.Parse(text + L"]}");
    int nRight = 0;
    // Walking the list from its start for every path would take about 20 billion steps in all, so
    // positions have to be reached faster than that.
    for (int n = 0; n < 200000; n++)
        nRight += json.GetValue(FormatString(L"list\\%d\\x", n)).ToInt() == n;
    EXPECT_EQ(nRight, 200000);
    // A position must be written plainly and lie inside the list: no sign, no leading zero,
    // nothing after the digits.
    for (const wchar_t* pPath : {L"list\\200000", L"list\\-1", L"list\\01", L"list\\1x", L"list\\x"})
        EXPECT_EQ(json.FindNode(pPath), nullptr) << pPath;
}

TEST(JSON, ReadsLargeObjectsByName)
{
    // The escapes spell the names "7" and "x". A name written plainly goes before an escaped one,
    // so "7" finds "first", while "X" has only the escaped entry to find.
    KxString text(L"{\"list\":{\"\\u0037\":\"escaped\",\"\\u0078\":\"only\",");
    for (int n = 0; n < 200000; n++)
        text.AppendFormat(L"\"Name %d\":%d,", n, n);
    CParseJSON json;
    json.Parse(text + L"\"7\":\"first\",\"7\":\"second\"}}");
    int nRight = 0;
    for (int n = 0; n < 200000; n++)
        nRight += json.GetValue(FormatString(L"list\\nAME %d", n)).ToInt() == n;
    EXPECT_EQ(nRight, 200000);
    EXPECT_EQ(json.GetValue(L"list\\7"), L"first");
    EXPECT_EQ(json.GetValue(L"list\\X"), L"only");
    EXPECT_EQ(json.FindNode(L"list\\Name 200000"), nullptr);

    CParseJSON::CNode* const pList = json.FindNode(L"")->FindChild(L"list");
    // The two escaped names are children 0 and 1, so this removes "Name 0". The lookups above have
    // already used this object, and whatever they remembered must not outlast the change.
    pList->RemoveChild(2);
    pList->AddChild(new CParseJSON::CNode)->m_strName = L"new";
    EXPECT_EQ(json.FindNode(L"list\\Name 0"), nullptr);
    EXPECT_EQ(json.FindNode(L"list\\new"), pList->GetChild(pList->GetChildCount() - 1));
}

// Turns pairs of hexadecimal digits into bytes and reads these as UTF-8: "4a4b" gives "JK". It
// stops at the end of the line, where sscanf finds no more digits.
static KxString DecodeHex(const char* pText)
{
    std::string bytes;
    for (int nByte; sscanf(pText, "%2x", &nByte) == 1; pText += 2)
        bytes += char(nByte);
    KxString text;
    text.SetUTF8(bytes.c_str());
    return text;
}

TEST(JSON, ReadsWhatPythonWrites)
{
    // The script writes each case as a line with the JSON text in hexadecimal, then lines of path,
    // bar and expected value, then an empty line. The path is plain UTF-8.
    FILE* pCases = popen("python3 '" KX_TEST_DATA "/json_cases.py'", "r");
    ASSERT_TRUE(pCases);
    CParseJSON json;
    int nLeaves = 0;
    bool bText = true;   // this line is a text, not one of its leaves
    char* pLine = nullptr;
    size_t nSize = 0;
    while (getline(&pLine, &nSize, pCases) > 0)
    {
        // The line is cut in two at the bar, in place, so the path ends there and the value starts
        // one character later.
        char* pSeparator = strchr(pLine, '|');
        if (pSeparator)
        {
            *pSeparator = 0;
            KxString path;
            path.SetUTF8(pLine);
            EXPECT_EQ(json.GetValue(path), DecodeHex(pSeparator + 1)) << pLine;
            nLeaves++;
        }
        else if (bText)
            json.Parse(DecodeHex(pLine));
        // An empty line ends the case and makes the next line a new text; after any other line
        // only leaves can follow.
        bText = *pLine == '\n';
    }
    // getline keeps using one buffer and enlarges it when needed, so it is freed once, after the
    // loop.
    free(pLine);
    EXPECT_EQ(pclose(pCases), 0);
    // Without this a script that printed nothing would pass.
    EXPECT_GT(nLeaves, 4000);
}

TEST(JSON, SurvivesDeepNestingAndFaults)
{
    const auto Repeat = [](const wchar_t* pText)
    {
        KxString text;
        for (int n = 0; n < 100000; n++)
            text.Append(pText, int(wcslen(pText)));
        return text;
    };
    CParseJSON json;
    json.Parse(Repeat(L"{\"a\":") + L"1" + Repeat(L"}"));
    // The node exists but is an object, so its own value is empty.
    EXPECT_EQ(json.GetValue(L"a\\a\\a"), L"");
    EXPECT_TRUE(json.FindNode(L"a\\a\\a"));
    json.Parse(L"{\"a\":" + Repeat(L"[") + Repeat(L"]") + L",\"b\":2}");
    EXPECT_EQ(json.GetValue(L"b"), L"2");
    // None of these beginnings is ever closed properly. There is no result to compare; the reader
    // only has to come back, and the next Parse has to clear away the deep tree.
    for (const wchar_t* pText : {L"[{", L"{\"\\", L"{\"a\"", L"[{\"", L"[", L"]", L"1"})
        json.Parse(L"{\"a\":[" + Repeat(pText));
}
