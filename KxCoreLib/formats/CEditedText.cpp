#include "KxCoreLib/formats/CEditedText.h"

#include <cwchar>
#include <limits>
#include <new>

void CEditedText::Set(const KxString& text)
{
    if (m_nGap)
        m_text.ReleaseBuffer(0);   // a locked string would copy the new one
    m_nGap = m_nGapStart = 0;
    m_text = text;
    m_nLength = text.GetLength();
}

const KxString& CEditedText::Get() const
{
    if (m_nGap)
    {
        MoveGap(m_nLength);
        m_text.ReleaseBuffer(m_nLength);
        m_nGap = m_nGapStart = 0;
    }
    return m_text;
}

void CEditedText::Replace(int nOffset, int nRemove, const KxString& text)
{
    const int nInsert = text.GetLength();
    if (nInsert >= m_nGap + nRemove)
        Widen(nInsert);
    if (nInsert == nRemove)   // the gap stays where the text grows
    {
        wmemcpy(const_cast<wchar_t*>(GetPiece(nOffset, nOffset + nRemove)) + nOffset, text, size_t(nInsert));
        return;
    }
    MoveGap(nOffset);
    wchar_t* const pBuffer = m_text.GetBuffer();
    wmemcpy(pBuffer + nOffset, text, size_t(nInsert));
    m_nGapStart += nInsert;
    m_nGap += nRemove - nInsert;
    m_nLength += nInsert - nRemove;
    pBuffer[m_nGapStart] = 0;
}

// Makes a gap for more than these characters. It grows with the text, so that few insertions need a new one.
void CEditedText::Widen(int nInsert)
{
    Get();
    const int64_t nGap = nInsert + m_nLength / 4 + 64, nSize = m_nLength + nGap;
    if (nSize >= std::numeric_limits<int>::max())
        throw std::bad_alloc();
    m_text.GetBuffer(int(nSize), true)[nSize] = 0;
    m_nGapStart = m_nLength;
    m_nGap = int(nGap);
}

void CEditedText::MoveGap(int nOffset) const
{
    wchar_t* const pBuffer = m_text.GetBuffer();
    if (nOffset < m_nGapStart)
        wmemmove(pBuffer + nOffset + m_nGap, pBuffer + nOffset, size_t(m_nGapStart - nOffset));
    else
        wmemmove(pBuffer + m_nGapStart, pBuffer + m_nGapStart + m_nGap, size_t(nOffset - m_nGapStart));
    m_nGapStart = nOffset;
    pBuffer[nOffset] = 0;
}

const wchar_t* CEditedText::GetPiece(int nStart, int nEnd) const
{
    if (nStart < m_nGapStart && m_nGapStart < nEnd)
        MoveGap(m_nGapStart - nStart < nEnd - m_nGapStart ? nStart : nEnd);
    return nStart < m_nGapStart ? m_text.GetText() : m_text.GetText() + m_nGap;
}

KxString CEditedText::Mid(int nOffset, int nCount) const
{
    KxString text;
    text.SetChars(GetPiece(nOffset, nOffset + nCount) + nOffset, nCount);
    return text;
}
