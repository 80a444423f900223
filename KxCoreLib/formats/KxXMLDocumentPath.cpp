#include "KxCoreLib/formats/KxXMLDocument.h"

#include <algorithm>
#include <cwchar>

// A path begins at the next sibling, with "/" at the top level, with "//" at every element that follows. Each segment
// is a name or "*", with a predicate behind it if need be: [2], [@attribute] or [child].
int KxXMLDocument::FindPathPosition(int nParent, int nCurrent, const wchar_t* pPath) const
{
    if (!pPath)
        pPath = L"";
    const bool bAnywhere = pPath[0] == '/' && pPath[1] == '/';
    int nElement = nCurrent ? GetRecord(nCurrent).m_nNext : GetRecord(nParent).m_nFirstChild;
    if (bAnywhere)
    {
        nElement = GetNextInOrder(nCurrent);
        pPath += 2;
    }
    else if (*pPath == '/')
    {
        nElement = GetRecord(0).m_nFirstChild;
        pPath++;
    }
    while (nElement && *pPath)
    {
        const wchar_t* pRest = pPath;
        int nMatch = nElement;
        if (!MatchesSegment(nMatch, pRest))
        {
            nElement = bAnywhere ? GetNextInOrder(nElement) : GetRecord(nElement).m_nNext;
            continue;
        }
        if (!nMatch || *pRest != '/')
            return nMatch;
        if (bAnywhere)
            return 0;
        nElement = GetRecord(nMatch).m_nFirstChild;
        pPath = pRest + 1;
    }
    return nElement;
}

// Moves the path past its first segment. A number moves on to the sibling that it means, or to 0 when there is none.
bool KxXMLDocument::MatchesSegment(int& nElement, const wchar_t*& pPath) const
{
    const wchar_t* const pSegment = pPath;
    const int nLength = MatchElement(nElement, pSegment);
    pPath += nLength;
    if (!nLength || *pPath != '[')
        return nLength != 0;
    pPath++;
    return MatchesPredicate(nElement, pSegment, pPath);
}

bool KxXMLDocument::MatchesPredicate(int& nElement, const wchar_t* pSegment, const wchar_t*& pPath) const
{
    if (*pPath >= '1' && *pPath <= '9')
    {
        int nUsed = 0;
        int nNumber = KxString::TextToInt(pPath, &nUsed);
        pPath += nUsed;
        pPath += *pPath != 0;
        while (nElement && nNumber > 1)
        {
            nElement = GetRecord(nElement).m_nNext;
            nNumber -= nElement && MatchElement(nElement, pSegment);
        }
        return true;
    }
    if (*pPath == '@')
    {
        CTokenScanner scanner{GetStartTag(nElement), 1, GetRecord(nElement).m_nStartTagLength, m_nFlags};
        if (!FindAttribute(scanner, pPath + 1, 0))
            return false;
        const wchar_t* const pEnd = wcschr(pPath, ']');
        pPath = pEnd ? pEnd + 1 : pPath + wcslen(pPath);
        return true;
    }
    int nLength = 0;
    for (int nChild = GetRecord(nElement).m_nFirstChild; nChild && !nLength; nChild = GetRecord(nChild).m_nNext)
        nLength = MatchElement(nChild, pPath);
    pPath += nLength;
    pPath += *pPath != 0;
    return nLength != 0;
}

// How much of a given name or path the element's name takes up; 0 when it is another one.
int KxXMLDocument::MatchElement(int nPosition, const wchar_t* pGiven) const
{
    if (*pGiven == '*')
        return 1;
    const wchar_t* const pName = GetStartTag(nPosition) + 1;
    const int nLength = int(wcscspn(pName, L"= \t\n\r>/?"));
    return MatchesName(pName, nLength, pGiven, m_nFlags) ? nLength : 0;
}

KxString KxXMLDocument::GetElementPath(int nPosition) const
{
    KxNumberArray<int> elements;
    for (int n = nPosition; n; n = GetRecord(n).m_nParent)
        elements.Add(n);
    KxString path;
    for (int n = elements.GetCount() - 1; n >= 0; n--)
    {
        const KxString name = GetElementName(elements[n]);
        path += L"/" + name;
        int nNumber = 1;
        for (int nOther = GetPreviousSibling(elements[n]); nOther; nOther = GetPreviousSibling(nOther))
            nNumber += MatchElement(nOther, name) != 0;
        if (nNumber > 1)
            path.AppendFormat(L"[%d]", nNumber);
    }
    return path;
}
