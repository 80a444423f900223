#include "KxCoreLib/formats/KxXMLDocument.h"

#include <iterator>

// Whether the piece leaves the elements around it and behind it as they are, although it has a fault. An open quote or
// comment does not, nor does an end tag that fits one of its parents.
bool KxXMLDocument::EndsWithin(int nParent, const KxString& xml) const
{
    constexpr wchar_t NEXT_ELEMENT[] = L"<next/>";
    KxStringArray names;
    for (int n = nParent; n; n = GetRecord(n).m_nParent)
        names.Add(GetTagName(n));
    KxString text;
    for (int n = names.GetCount() - 1; n >= 0; n--)
        text += L"<" + names[n] + L">";
    text += xml + NEXT_ELEMENT;
    const int nPieceEnd = text.GetLength();
    for (const KxString& name : names)
        text += L"</" + name + L">";

    KxXMLDocument document;
    document.m_nFlags = m_nFlags;
    document.SetDocument(text);
    int nEnd = text.GetLength();
    for (int n = 1; n <= names.GetCount(); n++)
    {
        const CElementRecord record = document.GetRecord(n);
        if (record.GetEnd() != nEnd || !record.m_nEndTagLength)
            return false;
        nEnd -= record.m_nEndTagLength;
    }
    // An open tag would take the next element into itself.
    const CElementRecord next = document.GetRecord(document.m_nUsed - 1);
    return next.GetEnd() == nPieceEnd && next.m_nLength == int(std::size(NEXT_ELEMENT)) - 1;
}

// Moves all elements of a parsed piece, whose text now begins nDelta characters later, behind a child of the parent.
void KxXMLDocument::AdoptElements(int nRoot, int nParent, int nPrevious, int nDelta)
{
    for (int n = GetNextInOrder(nRoot); n; n = GetNextInOrder(n))
        Record(n).m_nStart += nDelta;
    Record(nParent).m_nFlags |= GetRecord(nRoot).m_nFlags & CElementRecord::ERROR_INSIDE;
    Record(0).m_nFlags |= GetRecord(nRoot).m_nFlags & CElementRecord::NOT_WELL_FORMED;
    for (int n = GetRecord(nRoot).m_nFirstChild; n;)
    {
        const int nNext = GetRecord(n).m_nNext;
        LinkElement(nParent, nPrevious, n);
        nPrevious = n;
        n = nNext;
    }
    FreeRecord(nRoot);
}

bool KxXMLDocument::AddSubDocument(const wchar_t* pXML, unsigned nFlags)
{
    const bool bAsChild = (nFlags & ADD_AS_CHILD) != 0;
    const int nParent = bAsChild ? m_nCurrent : m_nParent;
    int nPrevious = bAsChild ? m_nChild : m_nCurrent;
    if (bAsChild && !nParent)
        return false;
    const KxString xml(pXML);
    const int nRoot = TakeRecord();
    CTokenScanner scanner{xml, 0, xml.GetLength(), m_nFlags};
    const int nFirst = ParseElements(nRoot, scanner);
    const int nLast = GetLastChild(nRoot);
    const bool bFaulty = (GetRecord(nRoot).m_nFlags & CElementRecord::NOT_WELL_FORMED) != 0;
    if (!nFirst || (bFaulty && !EndsWithin(nParent, xml)))
    {
        FreeSubtree(nRoot);
        return false;
    }

    // Of a sound piece only the elements go in, of a faulty one the whole text.
    const int nStart = bFaulty ? 0 : GetRecord(nFirst).m_nStart;
    const int nEnd = bFaulty ? xml.GetLength() : GetRecord(nLast).GetEnd();
    CInsertContext context{m_node.m_nOffset, bAsChild ? 0 : m_node.m_nLength, nFlags, xml.Mid(nStart, nEnd - nStart)};
    if (bFaulty)
        context.m_nFlags |= NO_LINE_ENDS;
    InsertMarkup(nParent, nPrevious, context);
    AdoptElements(nRoot, nParent, nPrevious, context.m_nOffset - nStart);
    SelectAdded(nParent, nFirst, bAsChild);
    return !bFaulty;
}

bool KxXMLDocument::SetElementXML(const wchar_t* pXML)
{
    if (GetNodeType() != ELEMENT)
        return false;
    const KxString xml(pXML);
    const int nRoot = TakeRecord();
    CTokenScanner scanner{xml, 0, xml.GetLength(), m_nFlags};
    ParseElements(nRoot, scanner);
    const bool bFaulty = (GetRecord(nRoot).m_nFlags & CElementRecord::NOT_WELL_FORMED) != 0;
    if (bFaulty && !EndsWithin(m_nCurrent, xml))
    {
        FreeSubtree(nRoot);
        return false;
    }

    CountFromEnd(GetRecord(m_nCurrent).GetEnd());   // also when the new text is as long as the old one
    CInsertContext context{0, 0, NO_LINE_ENDS, xml, true};
    int nPrevious = 0;
    InsertMarkup(m_nCurrent, nPrevious, context);
    m_nFirstFromEnd = GetNextBehind(m_nCurrent);
    for (int nChild = GetRecord(m_nCurrent).m_nFirstChild; nChild;)
        nChild = FreeSubtree(nChild);
    Record(m_nCurrent).m_nFirstChild = 0;
    CompactNamedPositions();
    Record(m_nCurrent).m_nFlags &= ~CElementRecord::ERROR_INSIDE;
    AdoptElements(nRoot, m_nCurrent, 0, context.m_nOffset);
    m_nChild = 0;
    return !bFaulty;
}
