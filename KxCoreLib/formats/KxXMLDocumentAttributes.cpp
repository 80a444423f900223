#include "KxCoreLib/formats/KxXMLDocument.h"

#include <cwchar>

namespace
{

using CTokenScanner = KxXMLDocument::CTokenScanner;

// A single character that stands for itself between the names and values of a tag.
bool IsMark(wchar_t ch)
{
    return ch && wcschr(L"= \t\n\r>/?", ch);
}

bool IsToken(const CTokenScanner& scanner, const wchar_t* pMarks)
{
    return !scanner.m_bQuoted && wcschr(pMarks, scanner.m_pText[scanner.m_nTokenStart]);
}

// Reads what follows a '='.
void ScanValue(CTokenScanner& scanner)
{
    const wchar_t* const pText = scanner.m_pText;
    int nEnd = scanner.m_nNext;
    KxXMLDocument::SkipWhiteSpace(pText, nEnd);
    if (nEnd < scanner.m_nEnd && (pText[nEnd] == '"' || pText[nEnd] == '\''))
    {
        KxXMLDocument::ScanToken(scanner);
        return;
    }
    scanner.m_nTokenStart = nEnd;
    while (nEnd < scanner.m_nEnd && !wcschr(L" \t\n\r>", pText[nEnd]))
        nEnd++;
    scanner.m_bQuoted = false;
    scanner.m_nTokenEnd = scanner.m_nNext = nEnd;
}

}   // namespace

bool KxXMLDocument::ScanToken(CTokenScanner& scanner)
{
    const wchar_t* const pText = scanner.m_pText;
    int nEnd = scanner.m_nNext;
    SkipWhiteSpace(pText, nEnd);
    if (nEnd >= scanner.m_nEnd)
        return false;
    const wchar_t ch = pText[nEnd];
    scanner.m_bQuoted = ch == '"' || ch == '\'';
    nEnd += scanner.m_bQuoted;
    scanner.m_nTokenStart = nEnd;
    while (nEnd < scanner.m_nEnd && !(scanner.m_bQuoted ? pText[nEnd] == ch : IsMark(pText[nEnd])))
        nEnd++;
    const bool bSkipOne = scanner.m_bQuoted ? nEnd < scanner.m_nEnd : nEnd == scanner.m_nTokenStart;
    scanner.m_nNext = nEnd + bSkipOne;
    scanner.m_nTokenEnd = scanner.m_bQuoted ? nEnd : scanner.m_nNext;
    return true;
}

KxString KxXMLDocument::GetTokenText(const CTokenScanner& scanner)
{
    KxString text;
    text.SetChars(scanner.m_pText + scanner.m_nTokenStart, scanner.m_nTokenEnd - scanner.m_nTokenStart);
    return text;
}

// A given name may stand in a tag or a path and go on with what ends a name there.
bool KxXMLDocument::MatchesName(const wchar_t* pToken, int nLength, const wchar_t* pGiven, unsigned nFlags)
{
    const bool bIgnoreCase = (nFlags & IGNORE_CASE) != 0;
    for (int n = 0; n < nLength; n++)
        if (pToken[n] != pGiven[n] &&
            !(bIgnoreCase && KxStringGlobals::ToLower(pToken[n]) == KxStringGlobals::ToLower(pGiven[n])))
            return false;
    return wcschr(L" \t\n\r=/>[]", pGiven[nLength]) != nullptr;   // finds the terminator too
}

// The scanner stands on the name of a tag or instruction. With a name, its token becomes that attribute's value, or the
// name itself when there is none; without, it becomes the name with that index. When nothing is found, the scanner
// stops where another attribute would go.
bool KxXMLDocument::FindAttribute(CTokenScanner& scanner, const wchar_t* pName, int nIndex)
{
    ScanToken(scanner);
    for (;;)
    {
        const int nGap = scanner.m_nNext;
        if (!ScanToken(scanner) || IsToken(scanner, L"/>?"))
        {
            scanner.m_nNext = nGap;
            return false;
        }
        if (IsToken(scanner, L"="))
        {
            ScanValue(scanner);
            continue;
        }
        const int nLength = scanner.m_nTokenEnd - scanner.m_nTokenStart;
        if (scanner.m_bQuoted ||
            (pName ? !MatchesName(scanner.m_pText + scanner.m_nTokenStart, nLength, pName, scanner.m_nFlags)
                   : nIndex-- > 0))
            continue;
        scanner.m_nAttributeGap = nGap;
        scanner.m_nAttributeStart = scanner.m_nTokenStart;
        break;
    }
    if (!pName)
        return true;
    CTokenScanner next = scanner;
    if (ScanToken(next) && IsToken(next, L"="))
    {
        ScanValue(next);
        scanner = next;
    }
    return true;
}

// Puts the scanner on the start tag of the element, or on the instruction that is current at this position.
bool KxXMLDocument::GetAttributeScanner(int nPosition, CTokenScanner& scanner) const
{
    const bool bInstruction = IsNodeAt(nPosition);
    if (bInstruction ? m_node.m_nType != PROCESSING_INSTRUCTION : !nPosition)
        return false;
    const int nStart = bInstruction ? m_node.m_nOffset : GetRecord(nPosition).m_nStart;
    int nEnd = bInstruction ? nStart + m_node.m_nLength : GetRecord(nPosition).GetContentStart();
    // Without the marks that end the tag, which else would belong to a value without quotes.
    const wchar_t* const pText = m_text.GetPiece(nStart, nEnd);
    nEnd -= pText[nEnd - 2] == (bInstruction ? '?' : '/') ? 2 : 1;
    scanner = {pText, nStart + (bInstruction ? 2 : 1), nEnd, m_nFlags};
    return true;
}

KxString KxXMLDocument::GetAttribute(int nPosition, const wchar_t* pName) const
{
    CTokenScanner scanner;
    if (!pName || !GetAttributeScanner(nPosition, scanner) || !FindAttribute(scanner, pName, 0))
        return KxString();
    return UnescapeText(scanner.m_pText + scanner.m_nTokenStart, scanner.m_nTokenEnd - scanner.m_nTokenStart);
}

KxString KxXMLDocument::GetAttributeName(int nIndex) const
{
    CTokenScanner scanner;
    return GetAttributeScanner(m_nCurrent, scanner) && FindAttribute(scanner, nullptr, nIndex) ? GetTokenText(scanner)
                                                                                               : KxString();
}

KxString KxXMLDocument::GetChildAttribute(const wchar_t* pPath, const wchar_t* pName)
{
    m_nChild = 0;
    return FindChildElement(pPath) ? GetAttribute(m_nChild, pName) : KxString();
}

bool KxXMLDocument::GetAttributeSpan(const wchar_t* pName, int& nStart, int& nLength, int& nValueStart,
                                     int& nValueLength) const
{
    CTokenScanner scanner;
    if (!pName || !GetAttributeScanner(m_nCurrent, scanner) || !FindAttribute(scanner, pName, 0))
        return false;
    nStart = scanner.m_nAttributeStart;
    nLength = scanner.m_nNext - nStart;
    nValueStart = scanner.m_nTokenStart;
    nValueLength = scanner.m_nTokenEnd - nValueStart;
    return true;
}
