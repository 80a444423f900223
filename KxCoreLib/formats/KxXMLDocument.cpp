#include "KxCoreLib/formats/KxXMLDocument.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <cwchar>
#include <new>

KxXMLDocument::KxXMLDocument(const wchar_t* pText)
{
    SetDocument(pText);
}

KxXMLDocument::~KxXMLDocument()
{
    for (CElementRecord* pBlock : m_blocks)
        free(pBlock);
}

void KxXMLDocument::Copy(const KxXMLDocument& other)
{
    if (this == &other)
        return;
    EnsureCapacity(other.m_nUsed);
    for (int n = 0; n < other.m_nUsed; n += RECORDS_PER_BLOCK)
        memcpy(&Record(n), &other.GetStoredRecord(n),
               size_t(std::min(other.m_nUsed - n, RECORDS_PER_BLOCK)) * sizeof(CElementRecord));
    m_nUsed = other.m_nUsed;
    m_nFreeHead = other.m_nFreeHead;
    m_nFirstFromEnd = other.m_nFirstFromEnd;
    m_text.Set(other.GetText());
    m_result = other.m_result;
    m_nParent = other.m_nParent;
    m_nCurrent = other.m_nCurrent;
    m_nChild = other.m_nChild;
    m_node = other.m_node;
    m_nFlags = other.m_nFlags;
    FreeNamedPositions();
    if (!other.m_pNamedPositions)
        return;
    m_pNamedPositions = std::make_unique<CNamedPositions>();
    for (const auto& saved : *other.m_pNamedPositions)
        m_pNamedPositions->SetAt(saved.m_key, saved.m_value);
}

bool KxXMLDocument::SetDocument(const wchar_t* pText)
{
    m_text.Set(KxString(pText));
    return ParseDocument();
}

bool KxXMLDocument::SetDocument(const KxString& text)
{
    // Nothing behind a terminator could be found again.
    const wchar_t* const pTerminator = wmemchr(text, 0, size_t(text.GetLength()));
    m_text.Set(pTerminator ? text.Left(int(pTerminator - text)) : text);
    return ParseDocument();
}

bool KxXMLDocument::ParseDocument()
{
    m_nParent = m_nCurrent = m_nChild = 0;
    m_node = CNode();
    FreeNamedPositions();
    m_nUsed = 1;
    m_nFreeHead = 0;
    m_nFirstFromEnd = 0;
    EnsureCapacity(m_text.GetLength() / 64 + 8);
    Record(0) = CElementRecord();
    Record(0).m_nLength = m_text.GetLength();
    CTokenScanner scanner{GetText(), 0, m_text.GetLength(), m_nFlags};
    const int nRoot = ParseElements(0, scanner);
    if (m_text.GetLength() == 0)
        m_result = L"Empty document";
    else if (!nRoot)
        m_result = L"No root element";
    else if (GetRecord(nRoot).m_nNext)
        m_result = L"Root element has sibling";
    return IsWellFormed();
}

bool KxXMLDocument::IsWellFormed() const
{
    const CElementRecord& document = GetRecord(0);
    return !(document.m_nFlags & CElementRecord::NOT_WELL_FORMED) && document.m_nFirstChild &&
           !GetRecord(document.m_nFirstChild).m_nNext;
}

void KxXMLDocument::EnsureCapacity(int nRecords)
{
    while (m_nCapacity < nRecords)
    {
        if (m_nCapacity == m_blocks.GetCount() * RECORDS_PER_BLOCK)
            m_blocks.Add(nullptr);
        const int nBlock = m_blocks.GetCount() - 1;
        const int nSize = std::min(nRecords - nBlock * RECORDS_PER_BLOCK, RECORDS_PER_BLOCK);
        void* pBlock = realloc(m_blocks[nBlock], size_t(nSize) * sizeof(CElementRecord));
        if (!pBlock)
            throw std::bad_alloc();
        m_blocks[nBlock] = static_cast<CElementRecord*>(pBlock);
        m_nCapacity = nBlock * RECORDS_PER_BLOCK + nSize;
    }
}

int KxXMLDocument::TakeRecord()
{
    int nPosition = m_nFreeHead;
    if (nPosition)
        m_nFreeHead = GetRecord(nPosition).m_nNext;
    else
    {
        if (m_nUsed == m_nCapacity)
            EnsureCapacity(m_nUsed + m_nUsed / 2);
        nPosition = m_nUsed++;
    }
    Record(nPosition) = CElementRecord();
    return nPosition;
}

// These give the next sibling of what they freed.
int KxXMLDocument::FreeRecord(int nPosition)
{
    CElementRecord& record = Record(nPosition);
    const int nNext = record.m_nNext;
    record.m_nFlags = CElementRecord::FREE;
    record.m_nNext = m_nFreeHead;
    m_nFreeHead = nPosition;
    return nNext;
}

int KxXMLDocument::FreeSubtree(int nPosition)
{
    for (int n = nPosition;;)
    {
        while (GetRecord(n).m_nFirstChild)
            n = GetRecord(n).m_nFirstChild;
        const int nParent = GetRecord(n).m_nParent;
        const int nNext = FreeRecord(n);
        if (n == nPosition)
            return nNext;
        Record(nParent).m_nFirstChild = nNext;
        n = nParent;
    }
}
