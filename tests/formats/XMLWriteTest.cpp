/*
 * Edits documents through KxXMLDocument and compares the text that comes out with the expected
 * one. After the edits most tests parse that text anew and compare a dump of both indexes, so the
 * offsets, lengths, flags and links kept up during editing must equal those of a fresh parse.
 * Fixed cases for adding, refusing, saving and removing come first. At the end a random editor
 * with a fixed seed works on one document, and a Python script receives each text together with a
 * description of its tree; its exit status counts as a result too.
 */
#include "KxCoreLib/formats/KxXMLDocument.h"
#include "KxCoreLib/text/KxEncoding.h"
#include "KxCoreLib/text/KxFormat.h"
#include "tests/files/FileFixture.h"

#include <cstdio>
#include <iterator>
#include <random>

using CElementRecord = KxXMLDocument::CElementRecord;

// Every element in the order of the text, with all that the index says of it.
static KxString DescribeIndex(const KxXMLDocument& document)
{
    // Record numbers are left out of the dump, so two documents agree even if they number their
    // elements differently.
    KxString text;
    text.AppendFormat(L"%d characters\n", document.GetRecord(0).m_nLength);
    // FindPathPosition goes on from the element passed in and returns 0 after the last one. The
    // condition does the stepping.
    for (int n = 0; (n = document.FindPathPosition(0, n, L"//")) != 0;)
    {
        const CElementRecord& record = document.GetRecord(n);
        // The m_nPrevious of a first child has to lead to the last child. For an only child that
        // means to itself. The remark at the end of the line appears only where this does not
        // hold.
        const CElementRecord& first = document.GetRecord(document.GetRecord(record.m_nParent).m_nFirstChild);
        const bool bLast = !record.m_nNext;
        text.AppendFormat20(L"%s at %d, %d = %d + %d, flags %d, parent at %d%s\n", document.GetElementName(n),
                            record.m_nStart, record.m_nLength, record.m_nStartTagLength, record.m_nEndTagLength,
                            record.m_nFlags, document.GetRecord(record.m_nParent).m_nStart,
                            !bLast || first.m_nPrevious == n ? L"" : L", not known as the last child");
    }
    return text;
}

static void ExpectIndexOfFreshParse(const KxXMLDocument& document)
{
    EXPECT_EQ(DescribeIndex(document), DescribeIndex(KxXMLDocument(document.GetText())));
}

TEST(XMLWriting, AddsElementsAndNodes)
{
    KxXMLDocument document;
    document.AddElement(L"Item", L"one");
    document.AddElement(L"Item", 2);
    EXPECT_EQ(document.GetText(), L"<Item>one</Item>\r\n<Item>2</Item>\r\n");
    // The element added last is the current one, so ADD_BEFORE puts this one between the two
    // Items.
    document.AddElement(L"first", nullptr, KxXMLDocument::ADD_BEFORE | KxXMLDocument::BLANK_BEFORE_SLASH);
    EXPECT_EQ(document.GetText(), L"<Item>one</Item>\r\n<first />\r\n<Item>2</Item>\r\n");
    ExpectIndexOfFreshParse(document);

    // An empty tag, a pair of tags and a start tag without an end must all become the same pair of
    // tags once a child goes in.
    for (const wchar_t* pParent : {L"<p/>", L"<p></p>", L"<p>"})
    {
        document.SetDocument(pParent);
        document.FindElement(L"p");
        EXPECT_TRUE(document.AddElement(L"c", nullptr, KxXMLDocument::ADD_AS_CHILD));
        EXPECT_EQ(document.GetText(), L"<p>\r\n<c/>\r\n</p>");
        // p stays current and c is its current child, so d goes behind c. Quotes stay as they are,
        // since ESCAPE_QUOTES is not given.
        EXPECT_TRUE(document.AddElement(L"d", L"a<b & \"c\"", KxXMLDocument::ADD_AS_CHILD));
        EXPECT_EQ(document.GetText(), L"<p>\r\n<c/>\r\n<d>a&lt;b &amp; \"c\"</d>\r\n</p>");
        ExpectIndexOfFreshParse(document);
    }
    // Makes d the current element. What is added from here on goes behind it, inside p.
    EXPECT_TRUE(document.EnterElement());
    // "]]>" would end the CDATA section too early, so it is spread over two: the first ends after
    // "x]]", the second begins with ">y". Reading the data joins them again.
    EXPECT_TRUE(document.AddElement(L"e", L"x]]>y", KxXMLDocument::AS_CDATA | KxXMLDocument::NO_LINE_ENDS));
    EXPECT_EQ(document.GetElementData(document.GetCurrent()), L"x]]>y");
    EXPECT_TRUE(document.AddNode(KxXMLDocument::COMMENT, L" note "));
    EXPECT_TRUE(document.AddNode(KxXMLDocument::TEXT, L"a<b"));
    EXPECT_EQ(document.GetNodeType(), KxXMLDocument::TEXT);
    // The text node is current here, so the new data replace "a<b" and leave the sections of e
    // alone.
    EXPECT_TRUE(document.SetElementData(document.GetCurrent(), L"&"));
    EXPECT_EQ(document.GetText().Right(66), L"</d><e><![CDATA[x]]]]><![CDATA[>y]]></e>\r\n<!-- note -->&amp;\r\n</p>");
    ExpectIndexOfFreshParse(document);
}

TEST(XMLWriting, RefusesWhatWouldNotReadBack)
{
    KxXMLDocument document(L"<p><c/></p>");
    document.FindElement(L"p/c");
    // Compared once after all refused calls: a call that returns false must not have touched the
    // text.
    const KxString before = document.GetText();
    // A slash at either end would make another kind of tag of it, and "!--" would open a comment.
    for (const wchar_t* pName : {L"", L"a>b", L"1", L"a/", L"/a", L"!--"})
        EXPECT_FALSE(document.AddElement(pName));
    EXPECT_FALSE(document.AddElement(L"P", nullptr, KxXMLDocument::START_TAG_ONLY));
    // Data need an end tag behind them, which START_TAG_ONLY leaves out.
    EXPECT_FALSE(document.AddElement(L"q", L"data", KxXMLDocument::START_TAG_ONLY));
    // The end mark inside the text would close the node early: of "a-->b" the b would stand
    // outside the comment.
    EXPECT_FALSE(document.AddNode(KxXMLDocument::COMMENT, L"a-->b"));
    EXPECT_FALSE(document.AddNode(KxXMLDocument::COMMENT, L">"));
    EXPECT_FALSE(document.AddNode(KxXMLDocument::CDATA, L"]]>"));
    EXPECT_FALSE(document.AddNode(KxXMLDocument::PROCESSING_INSTRUCTION, L"p ?>"));
    EXPECT_FALSE(document.AddNode(KxXMLDocument::DOCTYPE, L"<b/>"));
    // Inside p this end tag would close p instead of being a stray one.
    EXPECT_FALSE(document.AddNode(KxXMLDocument::STRAY_END_TAG, L"p"));
    EXPECT_FALSE(document.SetAttribute(document.GetCurrent(), L"a>b", L""));
    // These would change what lies around the piece: they close the parent, leave an element,
    // comment or tag open, or, like the last, bring no element at all.
    for (const wchar_t* pFault : {L"</p><x/>", L"<x/><p>", L"<x/><!--", L"<x", L"<x/></p><p>", L"no element"})
        EXPECT_FALSE(document.AddSubDocument(pFault));
    for (const wchar_t* pFault : {L"</c></p>", L"<x"})
        EXPECT_FALSE(document.SetElementXML(pFault));
    EXPECT_EQ(document.GetText(), before);
    // An empty document has no current element that could take a child.
    EXPECT_FALSE(KxXMLDocument().AddElement(L"a", nullptr, KxXMLDocument::ADD_AS_CHILD));
    ExpectIndexOfFreshParse(document);
}

TEST(XMLWriting, TakesInPiecesOfXML)
{
    KxXMLDocument document(L"<r/>");
    document.FindElement(L"r");
    // The declaration and the blanks around the element are dropped; only a goes in, with its
    // attribute quoted as before.
    EXPECT_TRUE(document.AddSubDocument(L"<?xml?> <a x='1'><b/></a> ", KxXMLDocument::ADD_AS_CHILD));
    EXPECT_EQ(document.GetText(), L"<r>\r\n<a x='1'><b/></a>\r\n</r>");
    document.EnterElement();
    EXPECT_TRUE(document.AddSubDocument(L"<c/><d/>", KxXMLDocument::ADD_BEFORE));
    EXPECT_EQ(document.GetText(), L"<r>\r\n<c/><d/>\r\n<a x='1'><b/></a>\r\n</r>");
    ExpectIndexOfFreshParse(document);
    // Of the two elements in the piece the first is now current, and the next call fills it.
    EXPECT_EQ(document.GetNodeName(), L"c");
    EXPECT_TRUE(document.SetElementXML(L"x<y><z/></y>"));
    // A fault that stays inside the piece goes in with it.
    EXPECT_FALSE(document.AddSubDocument(L"<e><f></e></g>"));
    EXPECT_EQ(document.GetText(), L"<r>\r\n<c>x<y><z/></y></c><e><f></e></g><d/>\r\n<a x='1'><b/></a>\r\n</r>");
    ExpectIndexOfFreshParse(document);
}

using XMLFileTest = FileFixture;

// Others read the file by what its declaration says.
TEST_F(XMLFileTest, DeclaresTheEncodingThatItIsWrittenIn)
{
    // Bytes before and after. E9 is one byte in ISO-8859-1 and becomes C3 A9 in UTF-8, so the
    // declaration has to change with it. One that names utf-8 already keeps its spelling and
    // quotes, and a file without a declaration gets none.
    const std::string aCases[][2] = {
        {"<?xml version='1.0' encoding='ISO-8859-1' standalone='yes'?>\n<r>\xE9</r>",
         "<?xml version='1.0' encoding=\"UTF-8\" standalone='yes'?>\n<r>\xC3\xA9</r>"},
        {"<?xml version='1.0' encoding='utf-8'?><r>\xC3\xA9</r>",
         "<?xml version='1.0' encoding='utf-8'?><r>\xC3\xA9</r>"},
        {"<r/>", "<r/>"},
    };
    for (const auto& [before, after] : aCases)
    {
        Write("x.xml", before);
        KxXMLDocument document;
        EXPECT_TRUE(document.LoadFile(GetText("x.xml")));
        EXPECT_TRUE(document.SaveFile(GetText("x.xml")));
        EXPECT_EQ(Read("x.xml"), after);
    }
}

// Texts next to each other are one text to the parser.
TEST(XMLEditing, RemovesOneOfTwoTexts)
{
    KxXMLDocument document(L"<r>one<e/></r>");
    document.FindElement(L"r");
    document.EnterElement();
    EXPECT_EQ(document.FindNode(0), KxXMLDocument::TEXT);
    // The text is now "one two", which a fresh parse takes for a single node. Removing the added
    // node must still leave a text that can be set afterwards.
    EXPECT_TRUE(document.AddNode(KxXMLDocument::TEXT, L" two"));
    EXPECT_TRUE(document.RemoveNode());
    EXPECT_TRUE(document.SetElementData(document.GetCurrent(), L"three"));
    EXPECT_EQ(document.GetText(), L"<r>three<e/></r>");
    ExpectIndexOfFreshParse(document);
}

TEST(XMLEditing, KeepsElementsBehindANodeWithoutEnd)
{
    KxXMLDocument document(L"<r/><!--open");
    document.FindElement(L"r");
    EXPECT_EQ(document.FindNode(0), KxXMLDocument::UNRECOGNISED);
    // The node without an end is current, so the element goes behind it and not into it.
    EXPECT_TRUE(document.AddElement(L"new", nullptr, KxXMLDocument::NO_LINE_ENDS));
    EXPECT_EQ(document.GetText(), L"<r/><!--open<new/>");
    document.FindPrevElement(L"r");
    // Coming from r, the node must end before <new/>. If it reached to the end of the text,
    // RemoveNode would take the new element along.
    EXPECT_EQ(document.FindNode(0), KxXMLDocument::UNRECOGNISED);
    EXPECT_TRUE(document.RemoveNode());
    EXPECT_EQ(document.GetText(), L"<r/><new/>");
    ExpectIndexOfFreshParse(document);
}

TEST(XMLEditing, ChangesAttributes)
{
    // New values are written in double quotes, with quotes inside them escaped. Names are found
    // without regard to case and keep their spelling, as name finds Name. Removing takes the blank
    // in front along, but one must stay between the tag name and the next attribute.
    const struct
    {
        const wchar_t* pText;
        const wchar_t* pName;
        const wchar_t* pValue;   // null: remove
        const wchar_t* pExpected;
    } aCases[] = {
        {L"<i>v</i>", L"Name", L"a\"b", L"<i Name=\"a&quot;b\">v</i>"},
        {L"<i Name='x'>v</i>", L"name", L"k", L"<i Name=\"k\">v</i>"},
        {L"<a x='1' />", L"x", L"2", L"<a x=\"2\" />"},
        {L"<a x='1' />", L"y", L"2", L"<a x='1' y=\"2\" />"},
        {L"<a x=1/>", L"x", L"2", L"<a x=\"2\"/>"},
        {L"<a x y/>", L"x", L"2", L"<a x=\"2\" y/>"},
        {L"<a x=\"1\" y=\"2\"/>", L"x", nullptr, L"<a y=\"2\"/>"},
        {L"<a x=\"1\" y/>", L"y", nullptr, L"<a x=\"1\"/>"},
        {L"<a x='1'y='2'/>", L"x", nullptr, L"<a y='2'/>"},
        {L"<a y=b/ x>", L"x", nullptr, L"<a y=b/ x>"},
        {L"<a x=b\"c>d\">", L"x", L"1", L"<a x=b\"c>d\">"},
        {L"<a?b>v</a?b>", L"x", L"1", L"<a?b>v</a?b>"},
    };
    for (const auto& test : aCases)
    {
        KxXMLDocument document(test.pText);
        document.FindElement(nullptr);
        const bool bChanged = test.pValue ? document.SetAttribute(document.GetCurrent(), test.pName, test.pValue)
                                          : document.RemoveAttribute(document.GetCurrent(), test.pName);
        // Where the expected text is the text itself, as in the last three rows, the call must
        // return false.
        EXPECT_EQ(bChanged, !KxString(test.pText).StartsWith(test.pExpected, false));
        EXPECT_EQ(document.GetText(), test.pExpected);
        ExpectIndexOfFreshParse(document);
    }
}

TEST(XMLEditing, RemovesAndGoesBack)
{
    KxXMLDocument document(L"<r><a/>\r\n<b>x</b>\r\n<!--c--><d/></s><e/></r>");
    document.FindElement(L"r/b");
    document.SavePosition(L"b");
    // One of the two line ends around b goes with it, and a, the element in front, becomes
    // current. The position saved for b can't be restored any more.
    EXPECT_TRUE(document.RemoveElement());
    EXPECT_FALSE(document.RestorePosition(L"b"));
    EXPECT_EQ(document.GetNodeName(), L"a");
    EXPECT_TRUE(document.FindNode(KxXMLDocument::COMMENT));
    EXPECT_TRUE(document.RemoveNode());
    // After a node is removed, the node in front of it is current.
    EXPECT_EQ(document.GetNodeType(), KxXMLDocument::WHITE_SPACE);
    EXPECT_TRUE(document.FindNode(KxXMLDocument::STRAY_END_TAG));
    EXPECT_TRUE(document.RemoveNode());
    EXPECT_EQ(document.GetText(), L"<r><a/>\r\n<d/><e/></r>");
    ExpectIndexOfFreshParse(document);
    document.FindElement(L"/r/a");
    EXPECT_TRUE(document.RemoveElement());
    // No element stands in front of a, so none is current and a second removal fails. The place
    // inside r is kept, which is why the plain name d is found next.
    EXPECT_EQ(document.GetCurrent(), 0);
    EXPECT_FALSE(document.RemoveElement());
    EXPECT_TRUE(document.FindElement(L"d"));
    EXPECT_TRUE(document.LeaveElement());
    // r is current again and holds d and e; setting its text is refused instead of replacing them.
    EXPECT_FALSE(document.SetElementData(document.GetCurrent(), L"x"));
    EXPECT_TRUE(document.RemoveChildElement());
    EXPECT_TRUE(document.SetDataByPath(L"/r/e", L"x"));
    EXPECT_EQ(document.GetText(), L"<r><e>x</e></r>");
    ExpectIndexOfFreshParse(document);
}

// This would take minutes if the text moved between the count and the end of the list.
TEST(XMLEditing, ListsGrowWhileTheirCountIsKept)
{
    constexpr int COUNT = 100000;
    KxXMLDocument document(L"<list count='0'><total/></list>");
    document.FindElement(L"list");
    for (int n = 1; n <= COUNT; n++)
    {
        document.AddElement(L"item", n, KxXMLDocument::ADD_AS_CHILD);
        document.SetAttribute(document.GetCurrent(), L"count", n);
        // The first child is total in each round, because items are added behind it. So every
        // round changes the text twice near its start and once at its end.
        document.SetElementData(document.GetRecord(document.GetCurrent()).m_nFirstChild, n);
    }
    EXPECT_TRUE(
        document.GetText().StartsWith(L"<list count=\"100000\"><total>100000</total><item>1</item>\r\n", false));
    EXPECT_TRUE(document.GetText().EndsWith(L"<item>100000</item>\r\n</list>", false));
    ExpectIndexOfFreshParse(document);
}

namespace
{

// Edits a document at random and keeps an eye on one element whose position was saved.
class RandomEditor
{
public:
    explicit RandomEditor(KxXMLDocument& document) : m_document(document) {}

    // The check comes before the edit, so a saved position that an edit breaks shows in the next
    // call. A failed ASSERT leaves only the helper it stands in; the loop of the test stops by
    // HasFailure.
    void Edit()
    {
        MoveAnywhere();
        CheckSavedPosition();
        // From some size on more goes than comes.
        if (m_document.GetRecord(0).m_nLength > 700 && Below(3) != 0)
            Remove();
        else
            AddOrChange();
    }

private:
    static constexpr const wchar_t* NAMES[] = {L"a", L"item", L"Item2", L"x-y", L"\xE9t\xE9", L"_1"};
    // The texts hold what must be escaped or split, an entity that has to come back as plain
    // characters, and a character above 0xFFFF, which takes a wchar_t of 32 bits.
    static constexpr const wchar_t* TEXTS[] = {L"",         L"plain",      L"a<b & \"c\" 'd'", L"x]]>y",
                                               L"\x1F600 ", L" \t blanks", L"<i>&amp;</i>",    L"one\ntwo"};
    // The end tag inside the CDATA section of the last piece must not close its i.
    static constexpr const wchar_t* PIECES[] = {L"<a/>", L"<?p?><item k='1'>t<b/><c>&lt;</c></item>",
                                                L"<a/>x<a><a/></a>", L"<i><![CDATA[</i>]]></i>"};

    // Gives 0 to nLimit - 1; nLimit must be above 0. With the fixed seed each run draws the same
    // numbers.
    int Below(int nLimit) { return int(m_random() % unsigned(nLimit)); }
    template <size_t SIZE>
    const wchar_t* Any(const wchar_t* const (&aTexts)[SIZE])
    {
        return aTexts[Below(SIZE)];
    }

    void MoveAnywhere()
    {
        // The list is never empty, since the root element is never removed; Below(0) would divide
        // by zero.
        KxNumberArray<int> elements;
        for (int n = 0; (n = m_document.FindPathPosition(0, n, L"//")) != 0;)
            elements.Add(n);
        const int nElement = elements[Below(elements.GetCount())];
        // Path and search check each other: the path made for an element must lead back to that
        // very element.
        ASSERT_TRUE(m_document.FindElement(m_document.GetElementPath(nElement)));
        ASSERT_EQ(m_document.GetCurrent(), nElement);
    }

    void CheckSavedPosition()
    {
        const int nCurrent = m_document.GetCurrent();
        m_document.SavePosition(L"here");
        const bool bMarked = m_document.RestorePosition(L"marked");
        // The mark tells whether the position still means the same element. NAMES and PIECES do
        // not contain "mark", so no random edit can set or remove it.
        ASSERT_EQ(m_document.GetAttribute(m_document.GetCurrent(), L"mark"), bMarked ? m_mark : KxString());
        m_document.RestorePosition(L"here");
        ASSERT_EQ(m_document.GetCurrent(), nCurrent);
        if (Below(50) != 0)
            return;
        // The old mark goes first, so that no more than one element bears it. If the marked
        // element is gone, there is nothing to remove.
        m_document.RestorePosition(L"marked");
        m_document.RemoveAttribute(m_document.GetCurrent(), L"mark");
        m_document.RestorePosition(L"here");
        m_mark.SetNumberInt(Below(1000));
        m_document.SetAttribute(nCurrent, L"mark", m_mark);
        m_document.SavePosition(L"marked");
    }

    bool IsRoot() const { return m_document.GetParent() == 0; }

    void AddOrChange()
    {
        // Keeps only the listed bits of a random number. ADD_AS_CHILD is decided apart, below.
        const unsigned nFlags = unsigned(m_random()) & (KxXMLDocument::AS_CDATA | KxXMLDocument::NO_LINE_ENDS |
                                                        KxXMLDocument::BLANK_BEFORE_SLASH |
                                                        KxXMLDocument::ESCAPE_QUOTES | KxXMLDocument::ADD_BEFORE);
        // Taken before FindNode may move to a node that is no element, so that data and attributes
        // still go to the element.
        const int nCurrent = m_document.GetCurrent();
        if (Below(4) == 0)
            m_document.FindChildElement(nullptr);
        if (!IsRoot() && Below(3) == 0)
            m_document.FindNode(0);
        // XML allows one root element only, so beside the root nothing but comments may be added;
        // elements go into it.
        const unsigned nWhere = IsRoot() || Below(2) ? unsigned(KxXMLDocument::ADD_AS_CHILD) : 0;
        switch (Below(8))
        {
        case 0:
        case 1:
            m_document.AddElement(Any(NAMES), Any(TEXTS), nFlags | nWhere);
            break;
        case 2:
            m_document.AddSubDocument(Any(PIECES), nFlags | nWhere);
            break;
        case 3:
            m_document.SetElementData(nCurrent, Any(TEXTS), nFlags);
            break;
        case 4:
            m_document.SetAttribute(nCurrent, Any(NAMES), Any(TEXTS));
            break;
        case 5:
            m_document.AddNode(KxXMLDocument::COMMENT, L" a > b ", nFlags);
            break;
        case 6:
            if (!IsRoot())
                m_document.AddNode(Below(2) ? KxXMLDocument::TEXT : KxXMLDocument::CDATA, Any(TEXTS), nFlags);
            break;
        case 7:
            // Replaces all that the element holds, so it happens in just one of 80 rounds.
            if (Below(10) == 0)
                m_document.SetElementXML(Any(PIECES));
            break;
        }
    }

    void Remove()
    {
        // The root may lose children, but the test for it comes before the branches that remove
        // the element itself.
        if (m_document.FindChildElement(nullptr) && Below(2))
            m_document.RemoveChildElement();
        else if (IsRoot())
            return;
        else if (Below(3) == 0)
            m_document.RemoveAttribute(m_document.GetCurrent(), Any(NAMES));
        else if (Below(2) && m_document.FindNode(0))
            m_document.RemoveNode();
        else
            m_document.RemoveElement();
    }

    KxXMLDocument& m_document;
    std::mt19937 m_random{1};
    KxString m_mark;
};

// For each element its depth, name and attributes, then its text if it has no child elements; without white space.
KxString DescribeTree(const KxXMLDocument& source)
{
    // Searching moves the current position, which the constant source does not allow; hence the
    // copy.
    KxXMLDocument document;
    document.Copy(source);
    KxString text;
    // "/" finds the root element, and "//" then goes on to the next element in the order of the
    // text.
    for (bool bFound = document.FindElement(L"/"); bFound; bFound = document.FindElement(L"//"))
    {
        const int nElement = document.GetCurrent();
        int nDepth = 0;
        for (int n = document.GetParent(); n; n = document.GetRecord(n).m_nParent)
            nDepth++;
        text.AppendFormat(L"%d|%s|", nDepth, document.GetNodeName());
        KxString name;
        // Ends at the first empty name. Two attributes give "a=1,b=2".
        for (int n = 0; !(name = document.GetAttributeName(n)).IsEmpty(); n++)
            text.AppendFormat(L"%s%s=%s", n ? L"," : L"", name, document.GetAttribute(nElement, name));
        text.AppendFormat(L"|%s|", document.GetElementData(nElement));
    }
    // An XML parser reads \r\n as \n and turns line ends in attribute values into blanks, so white
    // space could differ between equal trees.
    for (wchar_t ch : {L' ', L'\t', L'\r', L'\n'})
        text.Remove(ch);
    return text;
}

}   // namespace

TEST(XMLEditing, IndexFollowsRandomEdits)
{
    FILE* pPython = popen("python3 '" KX_TEST_DATA "/compare_xml.py'", "w");
    ASSERT_TRUE(pPython);
    // The ">" inside the entity value must not be taken for the end of the DOCTYPE.
    KxXMLDocument document(L"<?xml version='1.0'?><!DOCTYPE r [<!ENTITY x '>'>]>\n<r a='1'>\n<b/><c>x</c>\n</r>\n");
    RandomEditor editor(document);
    for (int n = 0; n < 5000 && !HasFailure(); n++)
    {
        // One to four edits go between two looks at the text; for n = 6 there are three.
        for (int nEdit = n % 4; nEdit >= 0; nEdit--)   // the text is put together when it is asked for
            editor.Edit();
        ExpectIndexOfFreshParse(document);
        // A zero byte ends each string, because the texts contain line ends themselves.
        for (const KxString& text : {document.GetText(), DescribeTree(document)})
            fprintf(pPython, "%s%c", KxStringUTF8(text).GetText(), 0);
    }
    // Waits for the script to finish; any status but 0 fails the test.
    EXPECT_EQ(pclose(pPython), 0);
}
