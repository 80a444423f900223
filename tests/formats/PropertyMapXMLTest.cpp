/*
 * Checks how property maps and file names are written as XML and read back. The first test
 * compares exact texts and the conditions on the root element. The others send the XML through
 * Python's ElementTree, so that escaping is judged by an independent parser as well.
 */
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/formats/KxXMLDocument.h"
#include "KxCoreLib/text/KxEncoding.h"
#include "tests/text/PrintKxString.h"

#include <cstdio>

TEST(PropertyMapXML, WritesAndChecksTheRoot)
{
    KxPropertyMap map;
    // For an empty map the second argument decides between no text at all and a root without
    // items.
    EXPECT_EQ(map.ToXMLText(L"XMLPH", true, 1.0), L"");
    EXPECT_EQ(map.ToXMLText(L"XMLPH", false, 1.0), L"<XMLPH version=\"1.0\">\r\n</XMLPH>");
    map.SetString(L"a\"b", L"a<b&\"c\"");
    // The version is written with one decimal, so 1.25 becomes 1.3. Quotes are escaped in the
    // attribute but not in the text.
    EXPECT_EQ(map.ToXMLText(L"Font", true, 1.25),
              L"<Font version=\"1.3\">\r\n<Item Name=\"a&quot;b\">a&lt;b&amp;\"c\"</Item>\r\n</Font>");

    // The unknown element is skipped. K and k are one name, so the later value wins under the
    // first spelling.
    const KxString text = L"<?xml?><xmlph version=\"1\"><x/><item name=\"K\">v</item><item name='k'>w</item></xmlph>";
    EXPECT_TRUE(map.FromXMLText(text, L"XMLPH", 1.0));
    EXPECT_EQ(map.GetDebugText(L"", L""), L"K: w");
    // Version 1 is below the 2 asked for, and the failed read leaves the map empty.
    EXPECT_FALSE(map.FromXMLText(text, L"XMLPH", 2.0));
    EXPECT_EQ(map.GetCount(), 0);
    EXPECT_FALSE(map.FromXMLText(text, L"Font", 1.0));
    EXPECT_TRUE(map.FromXMLText(L"<Font/>", L"Font", 0.0));
    EXPECT_TRUE(map.FromXMLText(L"", L"Font", 1.0));
}

// The same XML, read and written by ElementTree.
static KxString Rewrite(const KxString& xml)
{
    const KxString command = L"python3 '" KX_TEST_DATA "/rewrite_xml.py' " + xml.ShellQuote();
    FILE* pPython = popen(KxStringUTF8(command), "r");
    char aRewritten[65536];
    // Ends the text after the bytes that were read, or at once if Python could not be started.
    aRewritten[pPython ? fread(aRewritten, 1, sizeof(aRewritten) - 1, pPython) : 0] = 0;
    EXPECT_TRUE(pPython && pclose(pPython) == 0);
    KxString rewritten;
    rewritten.SetUTF8(aRewritten);
    return rewritten;
}

TEST(PropertyMapXML, SurvivesAnotherParser)
{
    KxPropertyMap map;
    map.SetString(L"Empty", L"");
    map.SetString(L"<&'\"> \x1F600", L"]]> <b>&amp;</b>\n\t 'x' \"y\" \xE9\x4E2D ");
    map.SetDouble(L"Gain", -0.25);
    for (int n = 0; n < 100; n++)
        map.SetInt(FormatString(L"Key %d", n), n * n);
    KxPropertyMap copy;
    EXPECT_TRUE(copy.FromXMLText(Rewrite(map.ToXMLText(L"XMLPH", false, 1.0)), L"XMLPH", 1.0));
    EXPECT_TRUE(copy.IsEqual(map));
}

TEST(PropertyMapXML, FileNamesSurviveAnotherParser)
{
    KxFilename name(L"/music/<a> & \"b\" 'c'\n\x1F600.mp3");
    name.SetProperty(L"FileType", L"mp3");
    name.SetProperty(L"Key \"&<>", L"https://x/?a=1&b=<2>");
    const KxFilename copy(Rewrite(name.GetXMLFN(false)));
    EXPECT_EQ(copy.GetXMLFN(false), name.GetXMLFN(false));
}
