#include "KxCoreLib/formats/KxXMLDocument.h"

void KxXMLDocument::MoveTo(int nPosition)
{
    m_nParent = GetRecord(nPosition).m_nParent;
    m_nCurrent = nPosition;
    m_nChild = 0;
    m_node = CNode();
}

void KxXMLDocument::MoveToChild(int nPosition)
{
    MoveTo(GetRecord(nPosition).m_nParent);
    m_nChild = nPosition;
}

int KxXMLDocument::GetLastChild(int nPosition) const
{
    const int nFirst = GetRecord(nPosition).m_nFirstChild;
    return nFirst ? GetRecord(nFirst).m_nPrevious : 0;
}

int KxXMLDocument::GetPreviousSibling(int nPosition) const
{
    const CElementRecord& record = GetRecord(nPosition);
    return record.m_nFlags & CElementRecord::FIRST_CHILD ? 0 : record.m_nPrevious;
}

// The element whose start tag comes next in the text.
int KxXMLDocument::GetNextInOrder(int nPosition) const
{
    const int nFirstChild = GetRecord(nPosition).m_nFirstChild;
    return nFirstChild ? nFirstChild : GetNextBehind(nPosition);
}

// The element whose start tag comes next behind this one's end.
int KxXMLDocument::GetNextBehind(int nPosition) const
{
    while (nPosition && !GetRecord(nPosition).m_nNext)
        nPosition = GetRecord(nPosition).m_nParent;
    return nPosition ? GetRecord(nPosition).m_nNext : 0;
}

// For 0 the last element of the document.
int KxXMLDocument::GetPreviousInOrder(int nPosition) const
{
    int nPrevious = GetPreviousSibling(nPosition);
    if (nPosition && !nPrevious)
        return GetRecord(nPosition).m_nParent;
    while (const int nLast = GetLastChild(nPrevious))
        nPrevious = nLast;
    return nPrevious;
}

bool KxXMLDocument::FindElement(const wchar_t* pPath)
{
    const int nFound = FindPathPosition(m_nParent, m_nCurrent, pPath);
    if (nFound)
        MoveTo(nFound);
    return nFound != 0;
}

bool KxXMLDocument::FindChildElement(const wchar_t* pPath, bool bReset)
{
    if (bReset)
    {
        m_nChild = 0;
        m_node = CNode();
    }
    if (!m_nCurrent && !FindElement(nullptr))
        return false;
    const int nFound = FindPathPosition(m_nCurrent, m_nChild, pPath);
    if (nFound)
        MoveToChild(nFound);
    return nFound != 0;
}

bool KxXMLDocument::FindPrevElement(const wchar_t* pName)
{
    const int nFound = FindPrevPosition(m_nParent, m_nCurrent, pName);
    if (nFound)
        MoveTo(nFound);
    return nFound != 0;
}

bool KxXMLDocument::FindPrevChildElement(const wchar_t* pName)
{
    if (!m_nCurrent && !FindElement(nullptr))
        return false;
    const int nFound = FindPrevPosition(m_nCurrent, m_nChild, pName);
    if (nFound)
        MoveToChild(nFound);
    return nFound != 0;
}

int KxXMLDocument::FindPrevPosition(int nParent, int nCurrent, const wchar_t* pName) const
{
    int nFound = nCurrent ? GetPreviousSibling(nCurrent) : GetLastChild(nParent);
    while (nFound && pName && *pName && !MatchElement(nFound, pName))
        nFound = GetPreviousSibling(nFound);
    return nFound;
}

bool KxXMLDocument::EnterElement()
{
    if (GetNodeType() != ELEMENT)
        return false;
    m_nParent = m_nCurrent;
    m_nCurrent = m_nChild;
    m_nChild = 0;
    return true;
}

bool KxXMLDocument::LeaveElement()
{
    if (!m_nParent)
        return false;
    const int nChild = m_nCurrent;
    MoveTo(m_nParent);
    m_nChild = nChild;
    return true;
}

int KxXMLDocument::FindNode(int nTypes)
{
    int nElement = m_nCurrent;
    CNode node = m_node;
    const int nType = FindNextNode(m_nParent, nElement, node, nTypes);
    if (!nType)
        return 0;
    m_nCurrent = nElement;
    m_nChild = 0;
    m_node = node;
    return nType;
}

// From the node, or else the element, to the next node or element of these types below the parent.
int KxXMLDocument::FindNextNode(int nParent, int& nElement, CNode& node, int nTypes) const
{
    const CElementRecord& parent = GetRecord(nParent);
    const int nStart = node.m_nLength ? node.m_nOffset + node.m_nLength
                       : nElement     ? GetRecord(nElement).GetEnd()
                                      : parent.GetContentStart();
    CTokenScanner scanner{m_text.GetPiece(nStart, parent.GetContentEnd()), nStart, 0, m_nFlags};
    CScannedNode found;
    for (int nPassed = nElement;;)
    {
        // Only up to the next element: behind a node without an end, one may have been added.
        const int nNext = FindPathPosition(nParent, nPassed, nullptr);
        scanner.m_nEnd = nNext ? GetRecord(nNext).m_nStart : parent.GetContentEnd();
        int nType = ScanNode(scanner, found);
        if (nType == END_OF_TEXT && !nNext)
            return 0;
        if (nType == END_OF_TEXT)
        {
            nType = ELEMENT;
            nPassed = nNext;
            scanner.m_nNext = GetRecord(nNext).GetEnd();
        }
        else if (nType == END_TAG)
            nType = STRAY_END_TAG;
        else if (nType == ERROR_NODE || nType == ELEMENT)
            nType = UNRECOGNISED;
        if (nTypes && !(nTypes & nType))
            continue;
        nElement = nPassed;
        node = nType == ELEMENT ? CNode() : CNode{nType, found.m_nStart, found.m_nLength};
        return nType;
    }
}
