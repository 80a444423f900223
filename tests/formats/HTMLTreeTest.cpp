/*
 * Checks the tree that is built from a page's blocks: divs, tables, forms, scripts, styles and
 * comments, with everything else kept as text. The tests compare its structure, find elements by
 * id or class, hide empty ones, and feed in very deep or unclosed pages. Throughout, the tree must
 * give back the page as it was read until something is hidden.
 */
#include "KxCoreLib/formats/CHTMLTree.h"
#include "tests/text/PrintKxString.h"

// Items as "type:text", children in brackets.
static KxString Describe(const CHTMLTree::CItem& item)
{
    // Goes down by recursion, so it suits only the shallow trees of the table below. A closing tag
    // is an item of its own that follows the block's brackets.
    KxString text;
    for (int n = 0; n < item.GetChildCount(); n++)
    {
        const CHTMLTree::CItem& child = *item.GetChild(n);
        text.AppendFormat(L"%d:%s ", child.m_nType, child.m_text);
        if (child.GetChildCount() > 0)
            text += L"[" + Describe(child) + L"] ";
    }
    return text;
}

TEST(HTMLTree, TellsBlocksApart)
{
    // Tags without a partner stay plain text (type 1), as in "x</div>y" or the outer div of
    // "<div>x<div>y</div>". A block ends at the first > even inside quotes, and <track> pairs with
    // </tr> because only the start of the name is compared.
    const std::pair<const wchar_t*, const wchar_t*> aCases[] = {
        {L"", L""},
        {L"a<p>b</p>", L"1:a<p>b</p> "},
        {L"<DIV a>x</Div>y", L"2:<DIV a> [1:x ] 2:</Div> 1:y "},
        {L"<div><div>x</div></div>", L"2:<div> [2:<div> [1:x ] 2:</div> ] 2:</div> "},
        {L"<div>x<div>y</div>", L"1:<div>x 2:<div> [1:y ] 2:</div> "},
        {L"x</div>y", L"1:x</div>y "},
        {L"<!--<div>--><!-->x</div>-->", L"7:<!--<div>--> 7:<!-->x</div>--> "},
        {L"<script><td></script><style></style><object/></object>",
         L"4:<script><td></script> 5:<style></style> 3:<object/></object> "},
        {L"<table><tr><td>1</td></tr></table>", L"1:<table> 8:<tr> [9:<td> [1:1 ] 9:</td> ] 8:</tr> 1:</table> "},
        {L"<track>x</tr>", L"8:<track> [1:x ] 8:</tr> "},
        {L"<form><div></form></div>", L"6:<form> [1:<div> ] 6:</form> 1:</div> "},
        {L"<div a='>'>x</div>", L"2:<div a='> [1:'>x ] 2:</div> "},
        {L"<div</div>", L"2:<div</div> 2: "},
    };
    CHTMLTree tree;
    // One tree reads all the cases, so each Parse has to drop what the last one left.
    for (const auto& [pText, pExpected] : aCases)
    {
        EXPECT_TRUE(tree.Parse(pText));
        EXPECT_EQ(Describe(*tree.GetRoot()), pExpected);
        EXPECT_EQ(tree.GetText(), pText);
    }
}

TEST(HTMLTree, FindsAndHidesElements)
{
    CHTMLTree tree;
    tree.Parse(L"<div id=\"a\"><div class=\"x main\">1</div><div><script></script></div> </div>"
               L"<div data-id=\"b\" id=\"c\"><!-- --></div><td class=\"x\">2</td>");
    KxPointerArray<CHTMLTree::CItem> items;
    // A class has to match as a whole word, in any case: "MAIN" finds "x main", while "mai" needs
    // the last argument for parts of words.
    EXPECT_TRUE(tree.FindElements(CHTMLTree::DIV, L"MAIN", items, false));
    EXPECT_EQ(items[0]->GetText(true, true, true), L"<div class=\"x main\">1</div>");
    EXPECT_FALSE(tree.FindElements(CHTMLTree::DIV, L"mai", items, false));
    EXPECT_TRUE(tree.FindElements(CHTMLTree::DIV, L"mai", items, true));
    EXPECT_TRUE(tree.FindElements(CHTMLTree::DIV, L"", items, false));
    // An empty name finds all four divs in page order, and the finds before it have left nothing
    // in the array. The indexes used below rest on this order.
    EXPECT_EQ(items.GetCount(), 4);
    KxStringArray names;
    tree.GetIdsAndClasses(items[1], CHTMLTree::DIV, names, true);
    // The element's own classes come first, then the id of the div around it.
    EXPECT_EQ(names.Join(L" "), L"x main a");
    EXPECT_EQ(tree.GetDivContent(L"b"), L"<!-- -->");
    EXPECT_EQ(tree.GetDivContent(L"c"), L"");

    // A div that holds only a script or a comment counts as empty. The blank between the divs is
    // text and stays.
    tree.HideEmptyDivs();
    EXPECT_EQ(tree.GetText(), L"<div id=\"a\"><div class=\"x main\">1</div> </div><td class=\"x\">2</td>");
    // Hiding keeps the items, so the pointer is still good. Only the div itself is shown again,
    // and its comment stays hidden.
    tree.SetVisible(items[3], true, false);
    EXPECT_TRUE(tree.GetText().Find(L"<div data-id=\"b\" id=\"c\"></div>") >= 0);
}

TEST(HTMLTree, SurvivesDeepNestingAndOpenTags)
{
    const auto Repeat = [](const wchar_t* pText)
    {
        KxString text;
        for (int n = 0; n < 100000; n++)
            text.Append(pText, int(wcslen(pText)));
        return text;
    };
    CHTMLTree tree;
    // The pages are nested 100000 deep or full of tags that never close. A recursion for each
    // level could use up the stack, and a search to the end for each open tag would take very
    // long.
    for (const KxString& page : {Repeat(L"<div>") + Repeat(L"</div>"), Repeat(L"<div>"), Repeat(L"<!--"),
                                 Repeat(L"<div") + Repeat(L"</div>"), Repeat(L"<tr><td>") + Repeat(L"</tr></td>")})
    {
        tree.Parse(page);
        EXPECT_EQ(tree.GetText(), page);
        tree.HideEmptyDivs();
    }
}
