/*
 * Splits XML text into nodes, one for each call of ScanNode, without building a tree. ScanNode
 * looks at the first character and hands over to ScanMarkup or ScanText, which choose the type and
 * find the end; names and faults go into the CScannedNode on the way. A null end travels back up
 * to ScanNode, which makes an error node of the rest. The scanner's m_nNext carries the progress
 * from one call to the next.
 */
#include "KxCoreLib/formats/KxXMLDocument.h"

#include <cwchar>
#include <string_view>

namespace
{

using CScannedNode = KxXMLDocument::CScannedNode;
using Text = const wchar_t*;

bool IsSpace(wchar_t ch)
{
    return ch == ' ' || ch == '\t' || ch == '\n' || ch == '\r';
}

bool IsNameStart(wchar_t ch)
{
    // Everything from 'a' upwards passes, which takes in letters beyond ASCII; digits, '-' and '.'
    // do not.
    return (ch >= 'A' && ch <= 'Z') || ch == '_' || ch == ':' || ch >= 'a';
}

Text FindChar(Text pText, Text pEnd, wchar_t ch)
{
    return pText < pEnd ? wmemchr(pText, ch, size_t(pEnd - pText)) : nullptr;
}

// The searches for the end of a node give the place behind it, or null when the text ends first.

// Past the first '>' that the mark stands before.
Text FindEndMark(Text pText, Text pEnd, std::wstring_view mark)
{
    while ((pText = FindChar(pText, pEnd, '>')))
    {
        // Looks back from the '>', even to before the place where the search began, which is why
        // "<!-->" counts as complete. An empty mark fits the first '>'.
        if (std::wstring_view(pText - mark.size(), mark.size()) == mark)
            return pText + 1;
        pText++;
    }
    return nullptr;
}

Text FindTagEnd(Text pText, Text pEnd)
{
    for (; pText < pEnd; pText++)
    {
        if (*pText == '>')
            return pText + 1;
        if (*pText != '"' && *pText != '\'')
            continue;
        // Jumps to the matching quote, so the '>' inside <a b="x>y"> does not end the tag. The
        // loop then steps past the quote.
        pText = FindChar(pText + 1, pEnd, *pText);
        if (!pText)
            return nullptr;
    }
    return nullptr;
}

Text FindDoctypeEnd(Text pText, Text pEnd)
{
    // Declarations inside the doctype have a '>' of their own and are skipped whole: in <!DOCTYPE
    // a [<!ENTITY b "c">]> only the last '>' ends it. An unfinished one sets pText to null, which
    // ends the loop.
    while (pText && pText < pEnd)
    {
        if (*pText == '>')
            return pText + 1;
        if (*pText != '<')
            pText++;
        else if (pText[1] == '?')
            pText = FindEndMark(pText + 2, pEnd, L"?");
        else if (pText[1] == '!' && pText[2] == '-' && pText[3] == '-')
            pText = FindEndMark(pText + 4, pEnd, L"--");
        else if (pText[1] == '!' && (pText[2] == 'E' || pText[2] == 'A' || pText[2] == 'N'))
            pText = FindTagEnd(pText, pEnd);
        else
            pText++;
    }
    return nullptr;
}

Text FindFaultEnd(Text pText, Text pEnd)
{
    // Starts behind the faulty '<', which would otherwise end the node at length 0 and stop all
    // progress. The next '<' is left for the following node.
    for (pText++; pText < pEnd; pText++)
    {
        if (*pText == '<')
            return pText;
        if (*pText == '>')
            return pText + 1;
    }
    return nullptr;
}

Text ReadName(Text pName, Text pEnd, int nStart, CScannedNode& node)
{
    Text pText = pName;
    while (pText < pEnd && !IsSpace(*pText) && *pText != '/' && *pText != '>')
        pText++;
    // nStart is the offset of pName in the scanner's text, so the name can be found again without
    // the pointer.
    node.m_nNameStart = nStart;
    node.m_nNameLength = int(pText - pName);
    return pText;
}

// What kind of markup begins with the '<' at pText, and where it ends. The kind's name is for the messages.
struct Markup
{
    int nType;
    Text pNext;
    const wchar_t* pKind;
};

Markup ScanDeclaration(Text pText, Text pEnd, CScannedNode& node)
{
    if (pText[2] == '-' && pText[3] == '-')
        return {KxXMLDocument::COMMENT, FindEndMark(pText + 4, pEnd, L"--"), L"Comment"};
    if (pText[2] == '[' && pText[3] == 'C')
        return {KxXMLDocument::CDATA, FindEndMark(pText + 4, pEnd, L"]]"), L"CDATA Section"};
    if (pText[2] == 'D')
        return {KxXMLDocument::DOCTYPE, FindDoctypeEnd(pText + 3, pEnd), L"Doctype"};
    // The wording follows what the markup resembles: "<!-x>" is reported as a comment tag, "<![x>"
    // as a tag, "<!x>" as a ! tag.
    node.m_pFault = pText[2] == '-' ? L"comment tag" : pText[2] == '[' ? L"tag" : L"! tag";
    return {KxXMLDocument::ERROR_NODE, FindFaultEnd(pText, pEnd), L"tag"};
}

Markup ScanMarkup(Text pText, Text pEnd, CScannedNode& node)
{
    const int nStart = node.m_nStart;
    if (IsNameStart(pText[1]))
    {
        const Text pNext = FindTagEnd(ReadName(pText + 1, pEnd, nStart + 1, node), pEnd);
        // pNext stands behind the '>', so the character before the '>' is at -2.
        node.m_bEmptyTag = pNext && pNext[-2] == '/';
        return {KxXMLDocument::ELEMENT, pNext, L"Element tag"};
    }
    if (pText[1] == '/')
        return {KxXMLDocument::END_TAG, FindEndMark(ReadName(pText + 2, pEnd, nStart + 2, node), pEnd, L""),
                L"Element end tag"};
    if (pText[1] == '?')
    {
        ReadName(pText + 2, pEnd, nStart + 2, node);
        return {KxXMLDocument::PROCESSING_INSTRUCTION, FindEndMark(pText + 2, pEnd, L"?"), L"Processing instruction"};
    }
    if (pText[1] == '!')
        return ScanDeclaration(pText, pEnd, node);
    node.m_pFault = L"tag name character";
    return {KxXMLDocument::ERROR_NODE, FindFaultEnd(pText, pEnd), L"tag"};
}

Markup ScanText(Text pText, Text pEnd)
{
    while (pText < pEnd && IsSpace(*pText))
        pText++;
    // White space before other text belongs to that text, since ScanNode measures from where the
    // node began.
    const int nType = pText == pEnd || *pText == '<' ? KxXMLDocument::WHITE_SPACE : KxXMLDocument::TEXT;
    const Text pMarkup = FindChar(pText, pEnd, '<');
    return {nType, pMarkup ? pMarkup : pEnd, nullptr};
}

}   // namespace

int KxXMLDocument::ScanNode(CTokenScanner& scanner, CScannedNode& node)
{
    const Text pStart = scanner.m_pText + scanner.m_nNext;
    const Text pEnd = scanner.m_pText + scanner.m_nEnd;
    node = CScannedNode();
    node.m_nStart = scanner.m_nNext;
    if (pStart >= pEnd)
        return END_OF_TEXT;
    Markup markup = *pStart == '<' ? ScanMarkup(pStart, pEnd, node) : ScanText(pStart, pEnd);
    if (!markup.pNext)
    {
        // Takes everything up to the end, so that the next call returns END_OF_TEXT. The kind of
        // markup replaces any fault noted before.
        markup = {ERROR_NODE, pEnd, markup.pKind};
        node.m_pFault = markup.pKind;
        node.m_bUnterminated = true;
    }
    node.m_nLength = int(markup.pNext - pStart);
    scanner.m_nNext = node.m_nStart + node.m_nLength;
    return markup.nType;
}

bool KxXMLDocument::SkipWhiteSpace(const wchar_t* pText, int& nOffset)
{
    // Needs a terminated text, as no end is passed; the 0 is no space and stops the loop.
    while (IsSpace(pText[nOffset]))
        nOffset++;
    return pText[nOffset] != 0;
}
