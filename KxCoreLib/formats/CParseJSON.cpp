#include "KxCoreLib/formats/CParseJSON.h"

#include "KxCoreLib/text/KxDigits.h"
#include "KxCoreLib/text/KxStringMap.h"

#include <cwchar>
#include <iterator>
#include <memory>
#include <vector>

// The children of a node by their names, for callers that ask for one after the other.
struct CParseJSON::CNode::CIndex
{
    explicit CIndex(const CNode& node);

    const int m_nChildren;   // that it knows
    KxStringMap<KxString, false, CNode*, CNode*> m_names;
};

CParseJSON::CNode::CIndex::CIndex(const CNode& node) : m_nChildren(node.GetChildCount()), m_names(m_nChildren)
{
    for (int n = 0; n < m_nChildren; n++)
    {
        CNode* pChild = node.GetChild(n);
        const auto* pEntry = m_names.Lookup(pChild->m_strName);
        if (!pEntry || (pEntry->m_value->m_bEscapedName && !pChild->m_bEscapedName))
            m_names.SetAt(pChild->m_strName, pChild);
    }
}

CParseJSON::CNode::CNode() = default;
CParseJSON::CNode::~CNode() = default;

void CParseJSON::CNode::RemoveChild(int nIndex)
{
    m_pIndex.reset();
    KxOwnedChildren::RemoveChild(nIndex);
}

// Reads along a text and builds the nodes. Anything unexpected is passed over or becomes part of a value.
class CParseJSON::CReader
{
public:
    CReader(const wchar_t* pText, const wchar_t* pEnd) : m_pText(pText), m_pEnd(pEnd) {}

    void ParseObject(CNode& node);

private:
    static constexpr int DEEPEST_LEVEL = 512;   // what lies deeper is skipped

    void ParseArray(CNode& node);
    void ParseValue(CNode& node);
    CNode* AddNode(const KxString& name);
    void TakeNodes(size_t nFirst, CNode& node);
    KxString ReadValue();
    KxString ReadQuotedValue();
    KxString ReadPlainValue();
    KxString MakeDecodedText(const wchar_t* pText, const wchar_t* pEnd);
    const wchar_t* FindClosingQuote(bool& bEscapes) const;
    void SkipWhiteSpace();
    bool SkipTo(wchar_t ch);
    void SkipContainer();
    bool IsAtEndOr(wchar_t ch) const { return m_pText == m_pEnd || *m_pText == ch; }
    const KxString& GetIndexName(int nIndex);
    KxString MakeText(const wchar_t* pText, const wchar_t* pEnd);

    const wchar_t* m_pText;   // what comes next
    const wchar_t* const m_pEnd;
    int m_nDepth = 0;
    std::vector<std::unique_ptr<CNode>> m_nodes;   // of the containers that are open
    // Most texts come again and again: names, true, false. The nodes share them.
    KxStringArray m_indexNames;
    KxString m_aRecent[256];
};

void CParseJSON::CReader::SkipWhiteSpace()
{
    while (m_pText < m_pEnd && (*m_pText <= ' ' || *m_pText > '~') && KxStringGlobals::IsSpace(*m_pText))
        m_pText++;
}

// To the end when the character is missing: no name can follow then.
bool CParseJSON::CReader::SkipTo(wchar_t ch)
{
    const wchar_t* const pFound = wmemchr(m_pText, ch, size_t(m_pEnd - m_pText));
    m_pText = pFound ? pFound : m_pEnd;
    return pFound != nullptr;
}

// The text stands on the '{'.
void CParseJSON::CReader::ParseObject(CNode& node)
{
    const size_t nFirst = m_nodes.size();
    m_pText++;
    for (;;)
    {
        SkipWhiteSpace();
        if (IsAtEndOr('}') || !SkipTo('"'))
            break;
        m_pText++;
        const wchar_t* const pName = m_pText;
        bool bEscapes;
        m_pText = FindClosingQuote(bEscapes);
        if (m_pText == m_pEnd)
            break;
        CNode* pChild = AddNode(bEscapes ? MakeDecodedText(pName, m_pText) : MakeText(pName, m_pText));
        pChild->m_bEscapedName = bEscapes;
        if (SkipTo(':'))
            m_pText++;
        ParseValue(*pChild);
    }
    m_pText += m_pText < m_pEnd;
    TakeNodes(nFirst, node);
}

// The text stands on the '['.
void CParseJSON::CReader::ParseArray(CNode& node)
{
    const size_t nFirst = m_nodes.size();
    node.m_bArray = true;
    m_pText++;
    for (int nIndex = 0;; nIndex++)
    {
        SkipWhiteSpace();
        if (IsAtEndOr(']'))
            break;
        ParseValue(*AddNode(GetIndexName(nIndex)));
    }
    m_pText += m_pText < m_pEnd;
    TakeNodes(nFirst, node);
}

CParseJSON::CNode* CParseJSON::CReader::AddNode(const KxString& name)
{
    m_nodes.push_back(std::make_unique<CNode>());
    m_nodes.back()->m_strName = name;
    return m_nodes.back().get();
}

// Gives the last nodes to the container that is complete now.
void CParseJSON::CReader::TakeNodes(size_t nFirst, CNode& node)
{
    if (nFirst == m_nodes.size())
        return;
    node.ReserveChildren(int(m_nodes.size() - nFirst));
    for (size_t n = nFirst; n < m_nodes.size(); n++)
        node.AddChild(m_nodes[n].release());
    m_nodes.resize(nFirst);
}

// With the comma behind the value.
void CParseJSON::CReader::ParseValue(CNode& node)
{
    SkipWhiteSpace();
    m_nDepth++;
    const wchar_t ch = m_pText < m_pEnd ? *m_pText : L'\0';
    if (ch != '{' && ch != '[')
        node.m_strValue = ReadValue();
    else if (m_nDepth >= DEEPEST_LEVEL)
        SkipContainer();
    else if (ch == '{')
        ParseObject(node);
    else
        ParseArray(node);
    m_nDepth--;
    SkipWhiteSpace();
    if (m_pText < m_pEnd && *m_pText == ',')
        m_pText++;
}

KxString CParseJSON::CReader::ReadValue()
{
    return m_pText < m_pEnd && *m_pText == '"' ? ReadQuotedValue() : ReadPlainValue();
}

// Numbers, true, false, null, and whatever else there is up to a comma or a closing bracket.
KxString CParseJSON::CReader::ReadPlainValue()
{
    const wchar_t* const pStart = m_pText;
    // A bracket right here closes nothing; it is passed over, so that reading always goes on.
    while (m_pText < m_pEnd && *m_pText != ',' && (m_pText == pStart || (*m_pText != '}' && *m_pText != ']')))
        m_pText++;
    const wchar_t* pValueEnd = m_pText;
    while (pValueEnd > pStart && KxStringGlobals::IsSpace(pValueEnd[-1]))
        pValueEnd--;
    const KxString value = MakeText(pStart, pValueEnd);
    return TextEqualsNoCase(value, L"null") ? KxString() : value;
}

// The quote that ends the text, or the end of everything. An even run of backslashes escapes itself and not the quote.
const wchar_t* CParseJSON::CReader::FindClosingQuote(bool& bEscapes) const
{
    bEscapes = false;
    const wchar_t* pText = m_pText;
    for (; pText < m_pEnd && *pText != '"'; pText++)
    {
        if (*pText != '\\')
            continue;
        bEscapes = true;
        pText += pText + 1 < m_pEnd;
    }
    return pText;
}

// The character of "uXXXX", or -1.
static int ReadUnicodeEscape(const wchar_t* pText, const wchar_t* pEnd)
{
    if (pEnd - pText < 5 || (*pText | 0x20) != 'u')
        return -1;
    int nChar = 0;
    for (int n = 1; n <= 4; n++)
    {
        const unsigned nDigit = AsciiHexDigitValue(pText[n]);
        if (nDigit > 15)
            return -1;
        nChar = nChar << 4 | int(nDigit);
    }
    return nChar;
}

// What stands behind a backslash, and past it. Two halves of a character in a row are one.
static wchar_t ReadEscape(const wchar_t*& pText, const wchar_t* pEnd)
{
    const int nChar = ReadUnicodeEscape(pText, pEnd);
    if (nChar < 0)
    {
        const wchar_t ch = *pText++;
        return ch == 'n' ? '\n' : ch == 'r' ? '\r' : ch == 't' ? '\t' : ch == '0' ? L'\0' : ch;
    }
    pText += 5;
    if (nChar < 0xD800 || nChar > 0xDBFF || pText == pEnd || *pText != '\\')
        return nChar;
    const int nSecond = ReadUnicodeEscape(pText + 1, pEnd);
    if (nSecond < 0xDC00 || nSecond > 0xDFFF)
        return nChar;
    pText += 6;
    return 0x10000 + ((nChar & 0x3FF) << 10 | (nSecond & 0x3FF));
}

KxString CParseJSON::CReader::ReadQuotedValue()
{
    m_pText++;
    bool bEscapes;
    const wchar_t* pText = m_pText;
    const wchar_t* const pValueEnd = FindClosingQuote(bEscapes);
    m_pText = pValueEnd + (pValueEnd < m_pEnd);
    return bEscapes ? MakeDecodedText(pText, pValueEnd) : MakeText(pText, pValueEnd);
}

KxString CParseJSON::CReader::MakeDecodedText(const wchar_t* pText, const wchar_t* pEnd)
{
    KxString text;
    wchar_t* const pBuffer = text.GetNewBuffer(int(pEnd - pText));
    wchar_t* pOut = pBuffer;
    while (pText < pEnd)
    {
        const wchar_t ch = *pText++;
        *pOut++ = ch == '\\' && pText < pEnd ? ReadEscape(pText, pEnd) : ch;
    }
    text.ReleaseBuffer(int(pOut - pBuffer));
    return text;
}

// Past the bracket that closes the one here.
void CParseJSON::CReader::SkipContainer()
{
    for (int nOpen = 0; m_pText < m_pEnd;)
    {
        const wchar_t ch = *m_pText++;
        nOpen += (ch == '{' || ch == '[') - (ch == '}' || ch == ']');
        if (nOpen == 0)
            return;
        if (ch != '"')
            continue;
        bool bEscapes;
        m_pText = FindClosingQuote(bEscapes);
        m_pText += m_pText < m_pEnd;
    }
}

const KxString& CParseJSON::CReader::GetIndexName(int nIndex)
{
    if (nIndex == m_indexNames.GetCount())
        m_indexNames.Add(KxString::FromInt(nIndex));
    return m_indexNames[nIndex];
}

KxString CParseJSON::CReader::MakeText(const wchar_t* pText, const wchar_t* pEnd)
{
    const size_t nLength = size_t(pEnd - pText);
    if (nLength == 0)
        return KxString();
    KxString& recent = m_aRecent[(nLength * 31 + unsigned(pText[0]) * 7 + unsigned(pEnd[-1])) % std::size(m_aRecent)];
    if (size_t(recent.GetLength()) != nLength || wmemcmp(recent, pText, nLength) != 0)
        recent.SetChars(pText, int(nLength));
    return recent;
}

void CParseJSON::Reset()
{
    m_pRoot.Own(new CNode);
}

bool CParseJSON::Parse(const KxString& text)
{
    const KxString source = text;   // it may be a value of the tree that goes
    Reset();
    const wchar_t* const pEnd = source.GetText() + source.GetLength();
    if (const wchar_t* pObject = wmemchr(source, '{', size_t(source.GetLength())))
        CReader(pObject, pEnd).ParseObject(*m_pRoot);
    return true;
}

CParseJSON::CNode* CParseJSON::CNode::FindChild(const wchar_t* pName) const
{
    if (m_bArray)
    {
        const int nIndex = KxString::TextToInt(pName);
        const bool bFound = nIndex >= 0 && nIndex < GetChildCount() && GetChild(nIndex)->m_strName == pName;
        return bFound ? GetChild(nIndex) : nullptr;
    }
    constexpr int MOST_WITHOUT_INDEX = 32;
    if (GetChildCount() <= MOST_WITHOUT_INDEX)
        return FindOneByOne(pName);
    if (!m_pIndex || m_pIndex->m_nChildren != GetChildCount())
        m_pIndex = std::make_unique<CIndex>(*this);
    const auto* pEntry = m_pIndex->m_names.Lookup(pName);
    return pEntry ? pEntry->m_value : nullptr;
}

CParseJSON::CNode* CParseJSON::CNode::FindOneByOne(const wchar_t* pName) const
{
    CNode* pEscaped = nullptr;
    for (int n = 0; n < GetChildCount(); n++)
    {
        CNode* pChild = GetChild(n);
        if (!TextEqualsNoCase(pChild->m_strName, pName))
            continue;
        if (!pChild->m_bEscapedName)
            return pChild;
        if (!pEscaped)
            pEscaped = pChild;
    }
    return pEscaped;
}

KxString CParseJSON::CNode::GetChildValue(const wchar_t* pName) const
{
    const CNode* pChild = FindChild(pName);
    return pChild ? pChild->m_strValue : KxString();
}

const CParseJSON::CNode* CParseJSON::CNode::FindNode(const wchar_t* pPath) const
{
    KxStringArray names;
    names.SplitByChar(pPath, '\\');
    const CNode* pNode = this;
    for (int n = 0; pNode && n < names.GetCount(); n++)
        pNode = pNode->FindChild(names[n]);
    return pNode;
}

// An empty path means the child without a name.
KxString CParseJSON::CNode::GetValue(const wchar_t* pPath) const
{
    const CNode* pNode = pPath && *pPath ? FindNode(pPath) : FindChild(L"");
    return pNode ? pNode->m_strValue : KxString();
}

bool CParseJSON::CNode::HasValue(const wchar_t* pPath, const wchar_t* pValue) const
{
    const CNode* pNode = FindNode(pPath);
    for (int n = 0; pNode && n < pNode->GetChildCount(); n++)
        if (TextEqualsNoCase(pNode->GetChild(n)->m_strValue, pValue))
            return true;
    return false;
}

bool CParseJSON::CNode::GetValues(const wchar_t* pPath, KxStringArray& values) const
{
    values.RemoveAll();
    const CNode* pNode = FindNode(pPath);
    for (int n = 0; pNode && n < pNode->GetChildCount(); n++)
        values.Add(pNode->GetChild(n)->m_strValue);
    return !values.IsEmpty();
}

KxString CParseJSON::GetValue(const wchar_t* pPath) const
{
    const CNode* pNode = FindNode(pPath);
    return pNode ? pNode->m_strValue : KxString();
}

KxString CParseJSON::Dump(const CNode& node, const KxString& indent)
{
    KxString text;
    for (int n = 0; n < node.GetChildCount(); n++)
    {
        const CNode& child = *node.GetChild(n);
        if (child.GetChildCount() > 0)
            text += L"----\r\n" + Dump(child, indent + L"    ") + L"----\r\n";
        text.AppendFormat(L"%s%s: %s\r\n", indent, child.m_strName, child.m_strValue);
    }
    return text;
}
