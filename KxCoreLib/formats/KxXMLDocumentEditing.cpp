#include "KxCoreLib/formats/KxXMLDocument.h"

#include <algorithm>
#include <cwchar>

bool KxXMLDocument::SetAttribute(int nPosition, const wchar_t* pName, const wchar_t* pValue)
{
    CTokenScanner scanner;
    if (!pName || !*pName || !GetAttributeScanner(nPosition, scanner))
        return false;
    const KxString value = L"\"" + EscapeText(pValue, ESCAPE_QUOTES) + L"\"";
    if (!FindAttribute(scanner, pName, 0))
        return ReplaceInTag(nPosition, scanner.m_nNext, 0, L" " + KxString(pName) + L"=" + value);
    if (scanner.m_nTokenStart == scanner.m_nAttributeStart)   // the name alone
        return ReplaceInTag(nPosition, scanner.m_nNext, 0, L"=" + value);
    const int nValue = scanner.m_nTokenStart - scanner.m_bQuoted;
    return ReplaceInTag(nPosition, nValue, scanner.m_nNext - nValue, value);
}

bool KxXMLDocument::SetAttribute(int nPosition, const wchar_t* pName, int nValue)
{
    KxString value;
    value.SetNumberInt(nValue);
    return SetAttribute(nPosition, pName, value);
}

bool KxXMLDocument::RemoveAttribute(int nPosition, const wchar_t* pName)
{
    CTokenScanner scanner;
    if (!pName || !GetAttributeScanner(nPosition, scanner) || !FindAttribute(scanner, pName, 0))
        return false;
    // The blank in front stays when there is none behind, or the next attribute would become part of the name.
    const bool bBlankBehind = wcschr(L" \t\n\r/>?", m_text.GetChar(scanner.m_nNext)) != nullptr;
    const int nOffset = bBlankBehind ? scanner.m_nAttributeGap : scanner.m_nAttributeStart;
    return ReplaceInTag(nPosition, nOffset, scanner.m_nNext - nOffset, KxString());
}

// False when the tag would become another one: through a quote without a partner, or a mark in a name.
bool KxXMLDocument::ReplaceInTag(int nPosition, int nOffset, int nRemove, const KxString& text)
{
    const bool bNode = IsNodeAt(nPosition);
    const int nStart = bNode ? m_node.m_nOffset : GetRecord(nPosition).m_nStart;
    const int nLength = bNode ? m_node.m_nLength : GetRecord(nPosition).m_nStartTagLength;
    KxString tag = m_text.Mid(nStart, nLength);
    const bool bEmptyTag = tag.EndsWith(L"/>", false);
    tag.ReplaceAt(nOffset - nStart, text, nRemove);
    if (!IsSingleNode(tag, bNode ? PROCESSING_INSTRUCTION : ELEMENT) || tag.EndsWith(L"/>", false) != bEmptyTag)
        return false;
    if (!bNode && GetNameLength(tag) != GetNameLength(m_text.GetPiece(nStart, nStart + nLength) + nStart))
        return false;

    ReplaceText(bNode ? m_nParent : nPosition, nOffset, nRemove, text);
    (bNode ? m_node.m_nLength : Record(nPosition).m_nStartTagLength) += text.GetLength() - nRemove;
    return true;
}

bool KxXMLDocument::SetElementData(int nPosition, const wchar_t* pText, unsigned nFlags)
{
    if (IsNodeAt(nPosition))
    {
        KxString markup;
        if (!BuildNodeMarkup(markup, m_node.m_nType, pText))
            return false;
        ReplaceText(m_nParent, m_node.m_nOffset, m_node.m_nLength, markup);
        m_node.m_nLength = markup.GetLength();
        return true;
    }
    if (!nPosition || GetRecord(nPosition).m_nFirstChild)
        return false;
    CInsertContext context{0, 0, NO_LINE_ENDS, nFlags & AS_CDATA ? BuildCDATA(pText) : EscapeText(pText, nFlags), true};
    int nPrevious = 0;
    InsertMarkup(nPosition, nPrevious, context);
    Record(nPosition).m_nFlags &= ~CElementRecord::ERROR_INSIDE;
    return true;
}

bool KxXMLDocument::SetElementData(int nPosition, int nValue)
{
    KxString data;
    data.SetNumberInt(nValue);
    return SetElementData(nPosition, data);
}

bool KxXMLDocument::SetDataByPath(const wchar_t* pPath, const wchar_t* pText, unsigned nFlags)
{
    return FindElement(pPath) && SetElementData(m_nCurrent, pText, nFlags);
}

bool KxXMLDocument::RemoveElement()
{
    if (GetNodeType() != ELEMENT)
        return false;
    m_nCurrent = RemoveElementAt(m_nCurrent);
    m_nChild = 0;
    return true;
}

bool KxXMLDocument::RemoveChildElement()
{
    if (!m_nChild)
        return false;
    m_nChild = RemoveElementAt(m_nChild);
    m_node = CNode();
    return true;
}

// With the line end behind it. Gives the previous sibling.
int KxXMLDocument::RemoveElementAt(int nPosition)
{
    if (!nPosition)
        return 0;
    const CElementRecord record = GetRecord(nPosition);
    ReplaceText(record.m_nParent, record.m_nStart, SkipLineEnd(record.GetEnd()) - record.m_nStart, KxString());
    return UnlinkElement(nPosition);
}

// Of an element whose text is gone already, so that it is the first one that counts from the end.
int KxXMLDocument::UnlinkElement(int nPosition)
{
    m_nFirstFromEnd = GetNextBehind(nPosition);
    const CElementRecord record = GetRecord(nPosition);
    const int nPrevious = GetPreviousSibling(nPosition);
    if (nPrevious)
    {
        Record(nPrevious).m_nNext = record.m_nNext;
        Record(record.m_nNext ? record.m_nNext : GetRecord(record.m_nParent).m_nFirstChild).m_nPrevious = nPrevious;
    }
    else
    {
        Record(record.m_nParent).m_nFirstChild = record.m_nNext;
        if (record.m_nNext)
        {
            Record(record.m_nNext).m_nPrevious = record.m_nPrevious;
            Record(record.m_nNext).m_nFlags |= CElementRecord::FIRST_CHILD;
        }
    }
    FreeSubtree(nPosition);
    CompactNamedPositions();
    return nPrevious;
}

bool KxXMLDocument::RemoveNode()
{
    if (!m_nCurrent && !m_node.m_nLength)
        return false;
    m_nCurrent = RemoveNodeAt(m_nParent, m_nCurrent, m_node);
    m_nChild = 0;
    return true;
}

// Removes the node, or the element when there is none. The node becomes the one before it; gives the element before it.
int KxXMLDocument::RemoveNodeAt(int nParent, int nCurrent, CNode& node)
{
    const CNode removed = node;
    const CElementRecord element = GetRecord(nCurrent);
    const int nOffset = removed.m_nLength ? removed.m_nOffset : element.m_nStart;
    const int nLength = removed.m_nLength ? removed.m_nLength : element.m_nLength;
    const int nPrevious = removed.m_nLength ? nCurrent : GetPreviousSibling(nCurrent);
    node = CNode();
    CNode next;
    for (int n = nPrevious; FindNextNode(nParent, n, next, 0) && next.m_nLength && next.m_nOffset < nOffset;)
        node = next;
    node.m_nLength = std::min(node.m_nLength, nOffset - node.m_nOffset);   // two texts in a row are found as one

    ReplaceText(nParent, nOffset, nLength, KxString());
    if (!removed.m_nLength)
        UnlinkElement(nCurrent);
    if (removed.m_nType == STRAY_END_TAG && !HasFaultyNode(nParent))
        Record(nParent).m_nFlags &= ~CElementRecord::ERROR_INSIDE;
    return nPrevious;
}

bool KxXMLDocument::HasFaultyNode(int nParent) const
{
    int nElement = 0;
    CNode node;
    return FindNextNode(nParent, nElement, node, STRAY_END_TAG | UNRECOGNISED) != 0;
}
