/*
 * Checks how KxXMLDocument parses, searches and reads XML. A document with faults is still
 * indexed, so the tests check both the message for the first fault and that elements can be found
 * around it. Navigation works with a current position, a child position and named saved positions,
 * which most calls move, so the steps of those tests depend on their order. The last test makes
 * sure that very deep or very broken documents are still handled in reasonable time.
 */
#include "KxCoreLib/formats/KxXMLDocument.h"
#include "tests/text/PrintKxString.h"

#include <chrono>
#include <string>

TEST(XMLReading, ReportsTheFirstFaultAndGoesOn)
{
    const struct
    {
        const wchar_t* pText;
        // Offsets count from 0. For a mismatch the end tag is given by its slash and the start tag
        // by its bracket, which makes 7 and 3 in <a><b></a>.
        const wchar_t* pResult;
        // An element that is never closed is taken as empty, and what follows it moves up a level.
        // In <a><b><c/></a> the c is therefore found as /a/c.
        const wchar_t* pFindable;   // an element that is there all the same
    } aCases[] = {
        {L"", L"Empty document", nullptr},
        {L"text", L"No root element", nullptr},
        {L"<1a/>", L"No root element", nullptr},
        {L"<a/><b/>", L"Root element has sibling", L"/b"},
        {L"<a><b></a>", L"End tag 'a' at offset 7 does not match start tag 'b' at offset 3", L"/a/b"},
        {L"<a><b><c/></a>", L"End tag 'a' at offset 11 does not match start tag 'b' at offset 3", L"/a/c"},
        {L"<a></b></a>", L"No start tag for end tag 'b' at offset 3", L"/a"},
        {L"<a>", L"Element 'a' at offset 0 not ended", L"/a"},
        {L"<r><b><c></r>", L"End tag 'r' at offset 10 does not match start tag 'c' at offset 6", L"/r/c"},
        {L"<r><!-- x", L"Comment at offset 3 unterminated", L"/r"},
        {L"<r><![CDATA[x]></r>", L"CDATA Section at offset 3 unterminated", L"/r"},
        {L"<r><b x='></r>", L"Element tag at offset 3 unterminated", L"/r"},
        {L"<r><![x]]></r>", L"Incorrect tag at offset 3", L"/r"},
        {L"<r><!-x></r>", L"Incorrect comment tag at offset 3", L"/r"},
        {L"<r><!x></r>", L"Incorrect ! tag at offset 3", L"/r"},
        {L"<r><5 <b/></r>", L"Incorrect tag name character at offset 3", L"/r/b"},
        {L"<r><", L"tag at offset 3 unterminated", L"/r"},
    };
    for (const auto& test : aCases)
    {
        KxXMLDocument document(test.pText);
        EXPECT_EQ(document.GetResult(), test.pResult) << KxString(test.pText).ToUTF8ByteString().GetText();
        EXPECT_FALSE(document.IsWellFormed());
        // A null path in the table means that there is nothing to find, and the search has to
        // return false.
        EXPECT_EQ(document.FindElement(test.pFindable), test.pFindable != nullptr);
    }
}

TEST(XMLReading, AcceptsWhatStandsAroundElements)
{
    const wchar_t* const aTexts[] = {
        L"\xFEFF<?xml version='1.0'?>\n<!-- a > b --><r/>\n",
        L"<!DOCTYPE r [<!ENTITY x 'a>b'><!-- ]> --><?p >?>]><r a='>' b=\">'\">x</r>",
        L"<Item a=1>x</item >",
        L"<r><![CDATA[<b>]]></r>",
        L"<\x4E2D\x6587/>",
    };
    for (const wchar_t* pText : aTexts)
    {
        KxXMLDocument document;
        EXPECT_TRUE(document.SetDocument(pText));
        EXPECT_EQ(document.GetResult(), L"");
    }
    KxXMLDocument document;
    // By default an end tag may differ from its start tag in case, as <Item> and </item > do
    // above. Without flags the same is a fault.
    document.SetFlags(0);
    EXPECT_FALSE(document.SetDocument(L"<Item>x</item>"));
}

TEST(XMLReading, DecodesEntities)
{
    // Each entity is decoded once, so &amp;lt; gives &lt; and not a bracket. 1114111 is 0x10FFFF,
    // the last Unicode character. The number after it, 0, unknown names and references without a
    // semicolon stay as they are.
    const std::pair<const wchar_t*, const wchar_t*> aCases[] = {
        {L"&lt;&amp;lt;&#65;&#x42;", L"<&lt;AB"},
        {L"&gt;&quot;&apos;&#x1F600;", L">\"'\U0001F600"},
        {L"&#X43;&#0;&unknown;&#;&#xFFFFFFF;&LT;&lt", L"&#X43;&#0;&unknown;&#;&#xFFFFFFF;&LT;&lt"},
        {L"&#65abc;&#1114111;&#1114112;&", L"A\U0010FFFF&#1114112;&"},
        {L"&#00000065;&#000000065;", L"&#00000065;&#000000065;"},
    };
    for (const auto& [pText, pDecoded] : aCases)
        EXPECT_EQ(KxXMLDocument::UnescapeText(pText), pDecoded);
    // The length of 4 cuts off the semicolon, so the reference is incomplete and stays.
    EXPECT_EQ(KxXMLDocument::UnescapeText(L"a&lt;b", 4), L"a&lt");
    EXPECT_EQ(KxXMLDocument::GetDeclaredEncoding(L"<?xml version='1.0' encoding='utf-8'?><a"), L"utf-8");
    // Only a declaration at the very start counts, not an attribute of the root or a declaration
    // further on.
    EXPECT_EQ(KxXMLDocument::GetDeclaredEncoding(L"<?xml version='1.0'?><a encoding='x'/>"), L"");
    EXPECT_EQ(KxXMLDocument::GetDeclaredEncoding(L"<a/><?xml encoding='x'?>"), L"");
}

TEST(XMLNavigation, FindsByPath)
{
    KxXMLDocument document(L"<root><a/><a id='1'><b>x</b><B>y</B></a><c><a/><b z=''/><b/></c></root>");
    // The second column is the path that the document itself gives for the element found. It
    // leaves out the index 1 and counts names without regard to case, so B is the second b.
    const std::pair<const wchar_t*, const wchar_t*> aCases[] = {
        {L"/root/a[2]", L"/root/a[2]"},
        {L"/ROOT/A[2]/b[2]", L"/root/a[2]/B[2]"},
        {L"/root/*", L"/root/a"},
        {L"/*/*[3]", L"/root/c"},
        {L"/root/a[b]", L"/root/a[2]"},
        {L"/root/a[@id]/b", L"/root/a[2]/b"},
        {L"//b", L"/root/a[2]/b"},
        {L"//b[@z]", L"/root/c/b"},
        {L"//*[@id=x]", L"/root/a[2]"},
        {L"/root/c/b[2]", L"/root/c/b[2]"},
        {L"/root/a[3]", L""},
        {L"//a/b", L""},
        {L"/root/a[@", L""},
        {L"/root/a[*", L"/root/a[2]"},
        {L"", L"/root"},
        {L"/", L"/root"},
    };
    // No match gives an empty path. That includes //a/b, since the first a has no b and the search
    // does not go on to the next a.
    for (const auto& [pPath, pFound] : aCases)
        EXPECT_EQ(document.GetElementPath(document.FindPathPosition(0, 0, pPath)), pFound);
}

TEST(XMLNavigation, WalksThroughALevel)
{
    KxXMLDocument document(L"<!--c--><r><a n='1'/><b/>text<a n='2'/><?p x='3'?></r>");
    ASSERT_TRUE(document.FindElement(L"r"));
    ASSERT_TRUE(document.EnterElement());
    EXPECT_TRUE(document.FindElement(L"a"));
    EXPECT_TRUE(document.FindElement(L"a"));
    // A failed search leaves the position on the last match, so the attribute below is still that
    // of the second a.
    EXPECT_FALSE(document.FindElement(L"a"));
    EXPECT_EQ(document.GetAttribute(document.GetCurrent(), L"n"), L"2");
    EXPECT_TRUE(document.SavePosition(L"second"));
    // 0 accepts any kind of node, and as a result it means that the level has ended.
    EXPECT_EQ(document.FindNode(0), KxXMLDocument::PROCESSING_INSTRUCTION);
    EXPECT_EQ(document.GetNodeName(), L"p");
    EXPECT_EQ(document.GetAttribute(document.GetCurrent(), L"x"), L"3");
    EXPECT_EQ(document.FindNode(0), 0);
    EXPECT_TRUE(document.FindPrevElement(L"b"));
    EXPECT_EQ(document.FindNode(KxXMLDocument::TEXT | KxXMLDocument::COMMENT), KxXMLDocument::TEXT);
    EXPECT_EQ(document.GetElementData(document.GetCurrent()), L"text");

    EXPECT_TRUE(document.LeaveElement());
    EXPECT_EQ(document.GetNodeName(), L"r");
    EXPECT_TRUE(document.FindChildElement(L"b", true));
    EXPECT_TRUE(document.FindPrevChildElement(nullptr));
    EXPECT_EQ(document.GetAttribute(document.GetChild(), L"n"), L"1");
    EXPECT_EQ(document.GetChildAttribute(L"a[2]", L"n"), L"2");
    // The root is on the top level, so there is nothing to leave.
    EXPECT_FALSE(document.LeaveElement());
    // A saved position leads back into the level that was left. Its name has to match in case.
    EXPECT_TRUE(document.RestorePosition(L"second"));
    EXPECT_EQ(document.GetElementPath(document.GetCurrent()), L"/r/a[2]");
    EXPECT_FALSE(document.RestorePosition(L"Second"));
}

TEST(XMLNavigation, ReadsAttributesAndData)
{
    KxXMLDocument document(L"<r checked a = '&lt;x&gt;' b=http://x/y/><s>x<!--c-->y<![CDATA[<&amp;>]]> <?p?> </s>");
    document.FindElement(nullptr);
    const int nElement = document.GetCurrent();
    // An attribute without a value gives its own name, while a missing one gives an empty text.
    EXPECT_EQ(document.GetAttribute(nElement, L"checked"), L"checked");
    EXPECT_EQ(document.GetAttribute(nElement, L"A"), L"<x>");
    // A value without quotes ends before the closing "/>", so the slash is not part of it. The
    // element r is therefore empty, and s stands beside it.
    EXPECT_EQ(document.GetAttribute(nElement, L"b"), L"http://x/y");
    EXPECT_EQ(document.GetAttribute(nElement, L"c"), L"");
    EXPECT_EQ(document.GetAttributeName(1), L"a");
    EXPECT_EQ(document.GetAttributeName(3), L"");
    int nStart, nLength, nValueStart, nValueLength;
    ASSERT_TRUE(document.GetAttributeSpan(L"a", nStart, nLength, nValueStart, nValueLength));
    // The first span runs from the name to the closing quote, the second covers the value in its
    // raw form, before entities are decoded.
    EXPECT_EQ(document.GetText().Mid(nStart, nLength), L"a = '&lt;x&gt;'");
    EXPECT_EQ(document.GetText().Mid(nValueStart, nValueLength), L"&lt;x&gt;");
    // Data joins text and CDATA across the comment, takes CDATA literally and leaves out the blank
    // pieces. The call also moves to s, which is why the next line reads its content.
    EXPECT_EQ(document.GetDataByPath(L"s"), L"xy<&amp;>");
    EXPECT_EQ(document.GetElementContent(document.GetCurrent()), L"x<!--c-->y<![CDATA[<&amp;>]]> <?p?> ");
}

// A text that is repeated so many times.
static KxString Repeat(const wchar_t* pText, int nCount)
{
    KxString text;
    for (int n = 0; n < nCount; n++)
        text.Append(pText, int(wcslen(pText)));
    return text;
}

TEST(XMLReading, SurvivesDeepNestingAndManyFaults)
{
    constexpr int COUNT = 100000;
    KxXMLDocument document;
    EXPECT_TRUE(document.SetDocument(Repeat(L"<a>", COUNT) + Repeat(L"</a>", COUNT)));
    // There is no b anywhere, so the first search has to go through all levels and fail before the
    // second one finds the root.
    EXPECT_TRUE(document.FindElement(L"//a[b]") || document.FindElement(L"/a"));
    EXPECT_TRUE(document.FindChildElement(L"a"));
    // The innermost element is number 100000, and each level adds the two characters "/a" to its
    // path.
    EXPECT_EQ(document.GetElementPath(COUNT).GetLength(), 2 * COUNT);
    EXPECT_TRUE(document.SetAttribute(COUNT, L"x", 1));
    // Removing the one child takes all 99999 elements below the root along, including the one that
    // has just got an attribute.
    EXPECT_TRUE(document.RemoveChildElement());
    EXPECT_EQ(document.GetText(), L"<a></a>");

    // Each of these would take hours if every fault searched everything that is open.
    EXPECT_FALSE(document.SetDocument(Repeat(L"<a>", COUNT)));
    EXPECT_FALSE(document.SetDocument(Repeat(L"<a=b>", COUNT) + Repeat(L"</b></a=c>", COUNT)));
    // Each end tag has to pass an open b before it meets its a, which makes 100000 mismatches.
    EXPECT_FALSE(document.SetDocument(Repeat(L"<a><b>", COUNT) + Repeat(L"</a>", COUNT)));
    EXPECT_FALSE(document.SetDocument(Repeat(L"<", COUNT)));
    EXPECT_FALSE(document.SetDocument(Repeat(L"<!", COUNT)));
    EXPECT_FALSE(document.SetDocument(Repeat(L"<a '", COUNT)));
}
