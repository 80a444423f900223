/*
 * Turns the parsed document back into strings: names, data, raw markup and offsets. Elements are
 * read through their index records, which hold offsets into m_text; other nodes are read from
 * m_node, whose length is 0 while none is selected. GetChildData and GetDataByPath search first,
 * then read through GetElementData, and change the selection on the way; the const methods leave
 * it alone.
 */
#include "KxCoreLib/formats/KxXMLDocument.h"

#include <algorithm>
#include <cwchar>

KxString KxXMLDocument::GetNodeName() const
{
    if (!m_node.m_nLength)
        return GetElementName(m_nCurrent);
    const int nEnd = m_node.m_nOffset + m_node.m_nLength;
    // The 2 characters passed over are "<?", "<!" or "</". The scanner counts in offsets of the
    // whole text, not of the piece.
    CTokenScanner scanner{m_text.GetPiece(m_node.m_nOffset, nEnd), m_node.m_nOffset + 2, nEnd, m_nFlags};
    switch (m_node.m_nType)
    {
    case TEXT:
    case WHITE_SPACE:
        return L"#text";
    case CDATA:
        return L"#cdata-section";
    case COMMENT:
        return L"#comment";
    case DOCTYPE:
        ScanToken(scanner);   // the keyword
        [[fallthrough]];
    case PROCESSING_INSTRUCTION:
    case STRAY_END_TAG:
        return ScanToken(scanner) ? GetTokenText(scanner) : KxString();
    }
    return KxString();
}

KxString KxXMLDocument::GetElementName(int nPosition) const
{
    if (!nPosition)
        return KxString();
    CTokenScanner scanner{GetStartTag(nPosition), 1, GetRecord(nPosition).m_nStartTagLength, m_nFlags};
    ScanToken(scanner);
    return GetTokenText(scanner);
}

KxString KxXMLDocument::GetElementData(int nPosition) const
{
    if (IsNodeAt(nPosition))
        return GetNodeData(m_node);
    const CElementRecord& record = GetRecord(nPosition);
    if (!nPosition || record.m_nFirstChild || record.IsSingleTag())
        return KxString();
    const int nStart = record.GetContentStart(), nLength = record.GetContentEnd() - nStart;
    const wchar_t* const pContent = m_text.GetPiece(nStart, nStart + nLength) + nStart;
    // Content without a '<' is a single run of text, so the scan for nodes can be spared.
    // Otherwise text and CDATA sections are joined, and comments or instructions between them drop
    // out.
    if (!wmemchr(pContent, '<', size_t(nLength)))
        return UnescapeText(pContent, nLength);
    KxString data;
    CNode node;
    for (int nElement = 0; FindNextNode(nPosition, nElement, node, TEXT | CDATA);)
        data += GetNodeData(node);
    return data;
}

KxString KxXMLDocument::GetNodeData(const CNode& node) const
{
    // The scanner accepts "<!-->" as a whole comment: 5 - 4 - 3 gives -2, which is raised to 0.
    const auto GetInside = [&](int nBefore, int nAfter)
    { return m_text.Mid(node.m_nOffset + nBefore, std::max(node.m_nLength - nBefore - nAfter, 0)); };
    switch (node.m_nType)
    {
    case TEXT:
        return UnescapeText(m_text.GetPiece(node.m_nOffset, node.m_nOffset + node.m_nLength) + node.m_nOffset,
                            node.m_nLength);
    case CDATA:
        return GetInside(9, 3);
    case PROCESSING_INSTRUCTION:
        return GetInside(2, 2);
    case COMMENT:
        return GetInside(4, 3);
    case STRAY_END_TAG:
        return GetInside(2, 1);
    }
    return GetInside(0, 0);
}

KxString KxXMLDocument::GetChildData(const wchar_t* pPath)
{
    if (!FindChildElement(pPath, true))
        return KxString();
    const int nFound = m_nChild;
    // The child is selected only for the search; one that was selected before the call is not
    // restored.
    m_nChild = 0;
    return GetElementData(nFound);
}

KxString KxXMLDocument::GetDataByPath(const wchar_t* pPath)
{
    // Clears the selection so that the search does not start behind the current element. m_nParent
    // stays, and the old position is not put back.
    m_nCurrent = m_nChild = 0;
    m_node = CNode();
    return FindElement(pPath) ? GetElementData(m_nCurrent) : KxString();
}

KxString KxXMLDocument::GetElementContent(int nPosition) const
{
    const CElementRecord& record = GetRecord(nPosition);
    return nPosition ? m_text.Mid(record.GetContentStart(), record.GetContentEnd() - record.GetContentStart())
                     : KxString();
}

KxString KxXMLDocument::GetElementOuterText(int nPosition) const
{
    // White space behind the element is included only if a tag or the end follows: "<a/> <b/>"
    // gives "<a/> ", but "<a/> x" gives "<a/>".
    const CElementRecord& record = GetRecord(nPosition);
    return nPosition ? m_text.Mid(record.m_nStart, SkipLineEnd(record.GetEnd()) - record.m_nStart) : KxString();
}

bool KxXMLDocument::GetElementOffsets(int& nStart, int& nLength, int& nContentStart, int& nContentLength) const
{
    // Without a current element the values are those of record 0, the top level, and the result is
    // false.
    const CElementRecord& record = GetRecord(m_nCurrent);
    nStart = record.m_nStart;
    nLength = record.m_nLength;
    nContentStart = record.GetContentStart();
    nContentLength = record.GetContentEnd() - nContentStart;
    return m_nCurrent != 0;
}

// Past the white space that separates a node from the next tag or the end of the text.
int KxXMLDocument::SkipLineEnd(int nOffset) const
{
    int nNext = nOffset;
    // The test for the terminator has to come first, since wcschr also finds a 0 and the loop
    // would run past the end.
    while (m_text.GetChar(nNext) && wcschr(L" \t\n\r", m_text.GetChar(nNext)))
        nNext++;
    return !m_text.GetChar(nNext) || m_text.GetChar(nNext) == '<' ? nNext : nOffset;
}

// The encoding that a leading declaration names; the text may go on with anything.
KxString KxXMLDocument::GetDeclaredEncoding(const wchar_t* pText)
{
    const wchar_t* const pStart = pText ? wcschr(pText, '<') : nullptr;
    const wchar_t* const pEnd = pStart && pStart[1] == '?' ? wcsstr(pStart, L"?>") : nullptr;
    if (!pEnd)
        return KxString();
    // Only the part up to and including "?>" is copied, so nothing behind it is parsed.
    KxString declaration;
    declaration.SetChars(pStart, int(pEnd + 2 - pStart));
    KxXMLDocument document;
    document.SetDocument(declaration);
    document.FindNode(0);
    return document.GetAttribute(document.GetCurrent(), L"encoding");
}
