#include "KxCoreLib/formats/KxXMLDocument.h"

#include <optional>
#include <unordered_map>

// Builds the records of the elements in a text below a given record: 0 for a whole document, else one that collects the
// elements of a piece. The elements that wait for their end tag are the parents from the innermost one up to it.
class KxXMLDocument::CElementParser
{
public:
    CElementParser(KxXMLDocument& document, int nRoot, const wchar_t* pText)
        : m_document(document), m_pText(pText), m_nRoot(nRoot), m_nParent(nRoot)
    {
    }
    void Parse(CTokenScanner& scanner);

private:
    void AddStartTag(const CScannedNode& tag);
    void MatchEndTag(const CScannedNode& tag);
    void ReportFault(const CScannedNode& node);
    void CloseUnended(int nUntil);
    int FindOpenElement(const CScannedNode& endTag);
    bool MatchesOpenElement(int nElement, const CScannedNode& endTag) const;

    template <class F>
    void ForEachName(const wchar_t* pName, F function) const;
    void CountOpenNames();
    void CountNames(int nElement, int nChange);

    void Report(const KxString& message);
    KxString GetName(int nStart) const;

    KxXMLDocument& m_document;
    const wchar_t* m_pText;
    const int m_nRoot;
    int m_nParent;   // the innermost open element
    // How many open elements an end tag of a name could end. Made when the first end tag is out of order; it keeps many
    // that match nothing from searching many open elements again and again.
    std::optional<std::unordered_map<uint64_t, int>> m_openNames;
};

static bool EndsTagName(wchar_t ch)
{
    return !ch || ch == ' ' || ch == '\t' || ch == '\n' || ch == '\r' || ch == '/' || ch == '>';
}

static bool EndsPartOfName(wchar_t ch)
{
    return ch == '=' || ch == '[' || ch == ']';
}

void KxXMLDocument::CElementParser::Parse(CTokenScanner& scanner)
{
    CScannedNode node;
    for (;;)
    {
        switch (ScanNode(scanner, node))
        {
        case ELEMENT:
            AddStartTag(node);
            break;
        case END_TAG:
            MatchEndTag(node);
            break;
        case ERROR_NODE:
            ReportFault(node);
            break;
        case END_OF_TEXT:
            if (m_nParent != m_nRoot)
                CloseUnended(m_nRoot);
            return;
        }
    }
}

void KxXMLDocument::CElementParser::AddStartTag(const CScannedNode& tag)
{
    const int nElement = m_document.TakeRecord();
    CElementRecord& record = m_document.Record(nElement);
    record.m_nStart = tag.m_nStart;
    record.m_nLength = record.m_nStartTagLength = tag.m_nLength;
    m_document.LinkElement(m_nParent, m_document.GetLastChild(m_nParent), nElement);
    if (tag.m_bEmptyTag)
        return;
    m_nParent = nElement;
    if (m_openNames)
        CountNames(nElement, 1);
}

void KxXMLDocument::CElementParser::MatchEndTag(const CScannedNode& tag)
{
    const int nElement = FindOpenElement(tag);
    if (nElement == m_nRoot)
    {
        m_document.Record(m_nRoot).m_nFlags |= CElementRecord::NOT_WELL_FORMED;
        m_document.Record(m_nParent).m_nFlags |= CElementRecord::ERROR_INSIDE;
        Report(FormatString(L"No start tag for end tag '%s' at offset %d", GetName(tag.m_nNameStart), tag.m_nStart));
        return;
    }
    if (nElement != m_nParent)
    {
        const int nStart = m_document.GetRecord(m_nParent).m_nStart;
        Report(FormatString(L"End tag '%s' at offset %d does not match start tag '%s' at offset %d",
                            GetName(tag.m_nNameStart), tag.m_nStart + 1, GetName(nStart + 1), nStart));
        CloseUnended(nElement);
    }
    CElementRecord& record = m_document.Record(nElement);
    record.m_nLength = tag.m_nStart + tag.m_nLength - record.m_nStart;
    record.m_nEndTagLength = tag.m_nLength;
    m_nParent = record.m_nParent;
    if (m_openNames)
        CountNames(nElement, -1);
}

void KxXMLDocument::CElementParser::ReportFault(const CScannedNode& node)
{
    m_document.Record(m_nRoot).m_nFlags |= CElementRecord::NOT_WELL_FORMED;
    m_document.Record(m_nParent).m_nFlags |= CElementRecord::ERROR_INSIDE;
    Report(FormatString(node.m_bUnterminated ? L"%s at offset %d unterminated" : L"Incorrect %s at offset %d",
                        node.m_pFault, node.m_nStart));
}

// Ends the open elements below this one after their start tags. Their children become the siblings that follow them,
// so that all of them end up in this one, in the order of the text.
void KxXMLDocument::CElementParser::CloseUnended(int nUntil)
{
    const int nInnermost = m_document.GetRecord(m_nParent).m_nStart;
    m_document.Record(m_nRoot).m_nFlags |= CElementRecord::NOT_WELL_FORMED;
    Report(FormatString(L"Element '%s' at offset %d not ended", GetName(nInnermost + 1), nInnermost));

    uint32_t nErrorInside = 0;
    int nOutermost = 0;
    while (m_nParent != nUntil)
    {
        nOutermost = m_nParent;
        CElementRecord& record = m_document.Record(nOutermost);
        m_nParent = record.m_nParent;
        if (m_openNames)
            CountNames(nOutermost, -1);
        nErrorInside |= record.m_nFlags & CElementRecord::ERROR_INSIDE;
        record.m_nFlags = (record.m_nFlags & ~CElementRecord::ERROR_INSIDE) | CElementRecord::NOT_ENDED;
        if (!record.m_nFirstChild)
            continue;
        CElementRecord& child = m_document.Record(record.m_nFirstChild);
        record.m_nNext = record.m_nFirstChild;
        record.m_nFirstChild = 0;
        m_document.Record(m_document.GetRecord(m_nParent).m_nFirstChild).m_nPrevious = child.m_nPrevious;
        child.m_nPrevious = nOutermost;
        child.m_nFlags &= ~CElementRecord::FIRST_CHILD;
    }
    m_document.Record(nUntil).m_nFlags |= nErrorInside;
    for (int n = m_document.GetRecord(nOutermost).m_nNext; n; n = m_document.GetRecord(n).m_nNext)
        m_document.Record(n).m_nParent = nUntil;
}

int KxXMLDocument::CElementParser::FindOpenElement(const CScannedNode& endTag)
{
    if (m_nParent == m_nRoot || MatchesOpenElement(m_nParent, endTag))
        return m_nParent;
    if (!m_openNames)
        CountOpenNames();
    uint64_t nWholeName = 0;
    ForEachName(m_pText + endTag.m_nNameStart, [&](uint64_t nHash) { nWholeName = nHash; });
    const auto count = m_openNames->find(nWholeName);
    if (count == m_openNames->end() || count->second == 0)
        return m_nRoot;
    int nElement = m_nParent;
    while (nElement != m_nRoot && !MatchesOpenElement(nElement, endTag))
        nElement = m_document.GetRecord(nElement).m_nParent;
    return nElement;
}

bool KxXMLDocument::CElementParser::MatchesOpenElement(int nElement, const CScannedNode& endTag) const
{
    return MatchesName(m_pText + endTag.m_nNameStart, endTag.m_nNameLength,
                       m_pText + m_document.GetRecord(nElement).m_nStart + 1, m_document.m_nFlags);
}

// Calls the function with the hash of each name by which an end tag can end the element: the whole one comes last.
template <class F>
void KxXMLDocument::CElementParser::ForEachName(const wchar_t* pName, F function) const
{
    uint64_t nHash = 0;
    for (; !EndsTagName(*pName); pName++)
    {
        if (EndsPartOfName(*pName))
            function(nHash);
        nHash = nHash * 65599 + unsigned(m_document.m_nFlags & IGNORE_CASE ? KxStringGlobals::ToLower(*pName) : *pName);
    }
    function(nHash);
}

void KxXMLDocument::CElementParser::CountOpenNames()
{
    m_openNames.emplace();
    for (int n = m_nParent; n != m_nRoot; n = m_document.GetRecord(n).m_nParent)
        CountNames(n, 1);
}

void KxXMLDocument::CElementParser::CountNames(int nElement, int nChange)
{
    ForEachName(m_pText + m_document.GetRecord(nElement).m_nStart + 1,
                [&](uint64_t nHash) { (*m_openNames)[nHash] += nChange; });
}

void KxXMLDocument::CElementParser::Report(const KxString& message)
{
    if (m_document.m_result.IsEmpty())
        m_document.m_result = message;
}

KxString KxXMLDocument::CElementParser::GetName(int nStart) const
{
    int nEnd = nStart;
    while (!EndsTagName(m_pText[nEnd]))
        nEnd++;
    KxString name;
    name.SetChars(m_pText + nStart, nEnd - nStart);
    return name;
}

// Gives the first element; the result text holds the first error.
int KxXMLDocument::ParseElements(int nRoot, CTokenScanner& scanner)
{
    m_result.Empty();
    CElementParser(*this, nRoot, scanner.m_pText).Parse(scanner);
    return GetRecord(nRoot).m_nFirstChild;
}
