#include "KxCoreLib/formats/KxXMLDocument.h"

#include <cwchar>
#include <iterator>

static constexpr wchar_t LINE_END[] = L"\r\n";

// Whether the parser reads the whole text as one node of this type.
bool KxXMLDocument::IsSingleNode(const KxString& text, int nType)
{
    CTokenScanner scanner{text, 0, text.GetLength()};
    CScannedNode node;
    return ScanNode(scanner, node) == nType && node.m_nLength == text.GetLength();
}

KxString KxXMLDocument::EscapeText(const wchar_t* pText, unsigned nFlags)
{
    constexpr unsigned TEXT_ENTITIES = 50;
    constexpr unsigned ATTRIBUTE_ENTITIES = 62;
    KxString text(pText);
    text.EncodeEntities(nFlags & ESCAPE_QUOTES ? ATTRIBUTE_ENTITIES : TEXT_ENTITIES);
    return text;
}

// An end mark within the text is spread over two sections.
KxString KxXMLDocument::BuildCDATA(const wchar_t* pText)
{
    KxString text(pText);
    text.Replace(L"]]>", L"]]]]><![CDATA[>", true);
    return L"<![CDATA[" + text + L"]]>";
}

// False when the text would not stay inside the node.
bool KxXMLDocument::BuildNodeMarkup(KxString& markup, int nType, const wchar_t* pText)
{
    const KxString text(pText);
    switch (nType)
    {
    case TEXT:
    case WHITE_SPACE:
        markup = EscapeText(text, 0);
        return true;
    case ELEMENT:
        markup = L"<" + text + L"/>";
        break;
    case CDATA:
        markup = L"<![CDATA[" + text + L"]]>";
        break;
    case PROCESSING_INSTRUCTION:
        markup = L"<?" + text + L"?>";
        break;
    case COMMENT:
        markup = L"<!--" + text + L"-->";
        break;
    case DOCTYPE:
        markup = text;
        break;
    default:
        return false;
    }
    return IsSingleNode(markup, nType);
}

// The markup of an element and the lengths of its tags. False for what the parser would read in another way.
bool KxXMLDocument::BuildElementMarkup(KxString& markup, CElementRecord& record, const wchar_t* pName,
                                       const wchar_t* pData, unsigned nFlags)
{
    const KxString name(pName);
    if (!IsSingleNode(L"<" + name + L">", ELEMENT) || name.FindChar('>') >= 0 || name.EndsWithChar('/', false))
        return false;
    const bool bData = pData && *pData;
    if (bData && nFlags & START_TAG_ONLY)
        return false;
    if (bData)
    {
        record.m_nEndTagLength = name.GetLength() + 3;
        const KxString data = nFlags & AS_CDATA ? BuildCDATA(pData) : EscapeText(pData, nFlags);
        markup = L"<" + name + L">" + data + L"</" + name + L">";
    }
    else if (nFlags & START_TAG_ONLY)
    {
        record.m_nFlags = CElementRecord::NOT_ENDED;
        markup = L"<" + name + L">";
    }
    else
        markup = L"<" + name + (nFlags & BLANK_BEFORE_SLASH ? L" />" : L"/>");
    record.m_nLength = markup.GetLength();
    record.m_nStartTagLength = bData ? name.GetLength() + 2 : record.m_nLength;
    return true;
}

bool KxXMLDocument::AddElement(const wchar_t* pName, const wchar_t* pData, unsigned nFlags)
{
    const bool bAsChild = (nFlags & ADD_AS_CHILD) != 0;
    const int nParent = bAsChild ? m_nCurrent : m_nParent;
    int nPrevious = bAsChild ? m_nChild : m_nCurrent;
    if (bAsChild && !nParent)
        return false;
    CElementRecord record{};
    CInsertContext context{m_node.m_nOffset, bAsChild ? 0 : m_node.m_nLength, nFlags, KxString()};
    if (!BuildElementMarkup(context.m_markup, record, pName, pData, nFlags))
        return false;
    // The parent's end tag would end a child of the same name that has none.
    if (nFlags & START_TAG_ONLY && nParent && MatchElement(nParent, pName))
        return false;

    const int nElement = TakeRecord();
    InsertMarkup(nParent, nPrevious, context);
    record.m_nStart = context.m_nOffset;
    Record(nElement) = record;
    LinkElement(nParent, nPrevious, nElement);
    SelectAdded(nParent, nElement, bAsChild);
    return true;
}

bool KxXMLDocument::AddElement(const wchar_t* pName, int nData, unsigned nFlags)
{
    KxString data;
    data.SetNumberInt(nData);
    return AddElement(pName, data, nFlags);
}

bool KxXMLDocument::AddNode(int nType, const wchar_t* pText, unsigned nFlags)
{
    nFlags &= ADD_BEFORE | NO_LINE_ENDS;
    if (nType & (ELEMENT | TEXT | WHITE_SPACE | CDATA))
        nFlags |= NO_LINE_ENDS;
    if (nType == ELEMENT)
        return AddElement(pText, nullptr, nFlags);
    CInsertContext context{m_node.m_nOffset, m_node.m_nLength, nFlags, KxString()};
    if (!BuildNodeMarkup(context.m_markup, nType, pText))
        return false;
    InsertMarkup(m_nParent, m_nCurrent, context);
    m_nChild = 0;
    m_node = {nType, context.m_nOffset, context.m_nLength};
    return true;
}

void KxXMLDocument::SelectAdded(int nParent, int nPosition, bool bAsChild)
{
    m_node = CNode();
    m_nChild = bAsChild ? nPosition : 0;
    m_nCurrent = bAsChild ? nParent : nPosition;
}

// Puts the markup next to the reference, which is the current node when the context holds one, or at the end of the
// parent. The reference becomes the element after which a new one has to be linked.
void KxXMLDocument::InsertMarkup(int nParent, int& nReference, CInsertContext& context)
{
    const CElementRecord parent = GetRecord(nParent);
    const bool bLineEnds = !(context.m_nFlags & NO_LINE_ENDS);
    const bool bSingleTag = nParent && parent.IsSingleTag();
    int nOffset = FindInsertOffset(parent, nReference, context);
    if (bLineEnds && !bSingleTag)
        nOffset = SkipLineEnd(nOffset);
    if (!context.m_nLength)
    {
        if (!(context.m_nFlags & ADD_BEFORE))
            nReference = nReference ? nReference : GetLastChild(nParent);
        else if (nReference)
            nReference = GetPreviousSibling(nReference);
    }

    KxString& markup = context.m_markup;
    context.m_nOffset = nOffset;
    context.m_nLength = markup.GetLength();
    if (bLineEnds)
        markup += LINE_END;
    if (bLineEnds && nParent && parent.GetContentStart() == parent.GetContentEnd())
    {
        markup.Prepend(LINE_END);
        context.m_nOffset += int(std::size(LINE_END)) - 1;
    }
    if (bSingleTag)
        return SplitSingleTag(nParent, context);
    const int nRemove = context.m_bReplacesContent ? parent.GetContentEnd() - parent.GetContentStart() : 0;
    ReplaceText(nParent, nOffset, nRemove, markup);
}

int KxXMLDocument::FindInsertOffset(const CElementRecord& parent, int nReference, const CInsertContext& context) const
{
    const bool bBefore = (context.m_nFlags & ADD_BEFORE) != 0;
    if (context.m_nLength)
        return bBefore ? context.m_nOffset : context.m_nOffset + context.m_nLength;
    if (nReference)
        return bBefore ? GetRecord(nReference).m_nStart : GetRecord(nReference).GetEnd();
    return bBefore || context.m_bReplacesContent ? parent.GetContentStart() : parent.GetContentEnd();
}

// Makes a start tag of an element's only tag, and puts the markup and an end tag behind it.
void KxXMLDocument::SplitSingleTag(int nParent, CInsertContext& context)
{
    const CElementRecord parent = GetRecord(nParent);
    const int nTagEnd = parent.GetContentStart();
    const int nRemoved = parent.m_nFlags & CElementRecord::NOT_ENDED ? 1 : 2;   // ">" or "/>"
    // The slash of a value without quotes must not end the tag instead.
    const KxString newEnd = nRemoved == 2 && m_text.GetChar(nTagEnd - 3) == '/' ? L" >" : L">";
    const KxString endTag = L"</" + GetTagName(nParent) + L">";
    context.m_markup = newEnd + context.m_markup + endTag;
    ReplaceText(nParent, nTagEnd - nRemoved, nRemoved, context.m_markup);

    const int nDelta = newEnd.GetLength() - nRemoved;
    context.m_nOffset += nDelta;
    CElementRecord& record = Record(nParent);
    record.m_nFlags &= ~CElementRecord::NOT_ENDED;
    record.m_nStartTagLength += nDelta;
    record.m_nEndTagLength = endTag.GetLength();
}

// Changes the text of this element, 0 for the top level, and in the index what lies around and behind the change.
void KxXMLDocument::ReplaceText(int nElement, int nOffset, int nRemove, const KxString& text)
{
    const int nDelta = text.GetLength() - nRemove;
    if (nDelta != 0)   // else nothing moves, as when a count at the root follows a list that grows at its end
        CountFromEnd(nOffset);
    m_text.Replace(nOffset, nRemove, text);
    m_nFlags |= EDITED;
    for (int n = nElement; n; n = GetRecord(n).m_nParent)
        Record(n).m_nLength += nDelta;
    Record(0).m_nLength += nDelta;
}

// Makes the first element from this offset on the first one that counts from the end. Changes that follow each other
// in the text have few elements between them.
void KxXMLDocument::CountFromEnd(int nOffset)
{
    const int nLength = m_text.GetLength();
    for (int n = GetPreviousInOrder(m_nFirstFromEnd); n && GetRecord(n).m_nStart >= nOffset; n = GetPreviousInOrder(n))
    {
        Record(n).m_nStart -= nLength;
        m_nFirstFromEnd = n;
    }
    for (int& n = m_nFirstFromEnd; n && GetRecord(n).m_nStart < nOffset; n = GetNextInOrder(n))
        Record(n).m_nStart += nLength;
}

int KxXMLDocument::GetNameLength(const wchar_t* pStartTag)
{
    return int(wcscspn(pStartTag + 1, L" \t\n\r/>"));
}

const wchar_t* KxXMLDocument::GetStartTag(int nPosition) const
{
    const CElementRecord record = GetRecord(nPosition);
    return m_text.GetPiece(record.m_nStart, record.GetContentStart()) + record.m_nStart;
}

// The name as its end tag has to repeat it.
KxString KxXMLDocument::GetTagName(int nPosition) const
{
    const wchar_t* const pTag = GetStartTag(nPosition);
    KxString name;
    name.SetChars(pTag + 1, GetNameLength(pTag));
    return name;
}

void KxXMLDocument::LinkElement(int nParent, int nPrevious, int nPosition)
{
    CElementRecord& parent = Record(nParent);
    CElementRecord& record = Record(nPosition);
    const int nFirst = parent.m_nFirstChild;
    record.m_nParent = nParent;
    if (nPrevious)
    {
        record.m_nFlags &= ~CElementRecord::FIRST_CHILD;
        record.m_nPrevious = nPrevious;
        record.m_nNext = GetRecord(nPrevious).m_nNext;
        Record(nPrevious).m_nNext = nPosition;
        Record(record.m_nNext ? record.m_nNext : nFirst).m_nPrevious = nPosition;
        return;
    }
    record.m_nFlags |= CElementRecord::FIRST_CHILD;
    record.m_nPrevious = nFirst ? GetRecord(nFirst).m_nPrevious : nPosition;
    record.m_nNext = nFirst;
    parent.m_nFirstChild = nPosition;
    if (!nFirst)
        return;
    Record(nFirst).m_nPrevious = nPosition;
    Record(nFirst).m_nFlags &= ~CElementRecord::FIRST_CHILD;
}
