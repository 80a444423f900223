#include "KxCoreLib/text/KxStringArray.h"

#include <algorithm>
#include <climits>
#include <cwchar>
#include <new>

// Walks a text piece by piece.
class KxStringSplitter
{
public:
    KxStringSplitter(const wchar_t* pText, const wchar_t* pSeparator, bool bTrim)
        : m_pPosition(pText ? pText : L""),
          m_pSeparator(pSeparator ? pSeparator : L""),
          m_nSeparator(wcslen(m_pSeparator)),
          m_bTrim(bTrim)
    {
    }

    // Writes the pieces over the elements from nIndex on and cuts the array after the last one.
    void SplitInto(KxStringArray& array, int nIndex, bool bEmptyTextGivesNone)
    {
        m_bDone = !*m_pPosition && bEmptyTextGivesNone;
        for (; !m_bDone; nIndex++)
        {
            if (nIndex == array.GetCount())
                array.Add(TakePiece());
            else
                array[nIndex] = TakePiece();
        }
        array.SetSize(nIndex);
    }

private:
    const wchar_t* FindSeparator() const
    {
        if (m_nSeparator == 0)
            return nullptr;
        return m_nSeparator == 1 ? wcschr(m_pPosition, *m_pSeparator) : wcsstr(m_pPosition, m_pSeparator);
    }

    KxString TakePiece()
    {
        const wchar_t* pStart = m_pPosition;
        const wchar_t* pEnd = FindSeparator();
        if (pEnd)
        {
            m_pPosition = pEnd + m_nSeparator;
            while (m_bTrim && KxStringGlobals::IsSpace(*m_pPosition))
                m_pPosition++;
        }
        else
            m_pPosition = pEnd = pStart + wcslen(pStart);
        m_bDone = !*m_pPosition;

        while (m_bTrim && pEnd > pStart && KxStringGlobals::IsSpace(pEnd[-1]))
            pEnd--;
        KxString piece;
        piece.SetChars(pStart, int(pEnd - pStart));
        return piece;
    }

    const wchar_t* m_pPosition;
    const wchar_t* m_pSeparator;
    size_t m_nSeparator;
    bool m_bTrim;
    bool m_bDone = false;
};

bool KxStringArray::operator==(const KxStringArray& other) const
{
    return std::equal(begin(), end(), other.begin(), other.end());
}

bool KxStringArray::Split(const wchar_t* pText, const wchar_t* pSeparator, bool bTrim, bool bEmptyTextGivesNone)
{
    if (IsEmpty())
    {
        KxStringSplitter(pText, pSeparator, bTrim).SplitInto(*this, 0, bEmptyTextGivesNone);
        return true;
    }
    // The text or the separator may be one of the elements that are overwritten meanwhile.
    const KxString text(pText);
    const KxString separator(pSeparator);
    KxStringSplitter(text, separator, bTrim).SplitInto(*this, 0, bEmptyTextGivesNone);
    return true;
}

bool KxStringArray::SplitAppend(const wchar_t* pText, const wchar_t* pSeparator, bool bTrim)
{
    KxStringSplitter(pText, pSeparator, bTrim).SplitInto(*this, m_nCount, true);
    return true;
}

bool KxStringArray::SplitByChar(const wchar_t* pText, wchar_t chSeparator)
{
    const wchar_t aSeparator[] = {chSeparator, 0};
    Split(pText, aSeparator);
    if (m_nCount > 0 && (*this)[m_nCount - 1].IsEmpty())
        RemoveAt(m_nCount - 1);
    return true;
}

bool KxStringArray::SplitFirstElement(const wchar_t* pSeparator, bool bTrim, bool bEmptyTextGivesNone)
{
    return Split(IsEmpty() ? nullptr : (*this)[0].GetText(), pSeparator, bTrim, bEmptyTextGivesNone);
}

KxString KxStringArray::Join(const wchar_t* pSeparator, bool bReverse, int nMaxCount, bool* pTruncated) const
{
    const bool bLimited = nMaxCount >= 0 && nMaxCount < m_nCount;
    if (pTruncated)
        *pTruncated = bLimited;
    const int nCount = bLimited ? nMaxCount : m_nCount;
    if (nCount <= 1)
        return nCount == 1 ? (*this)[0] : KxString();

    if (!pSeparator)
        pSeparator = L"";
    const size_t nSeparator = wcslen(pSeparator);
    size_t nTotal = size_t(nCount - 1) * nSeparator;
    for (int n = 0; n < nCount; n++)
        nTotal += size_t((*this)[n].GetLength());
    if (nTotal >= INT_MAX)
        throw std::bad_array_new_length();

    KxString result;
    wchar_t* pOut = result.GetNewBuffer(int(nTotal));
    for (int n = 0; n < nCount; n++)
    {
        if (n > 0)
            pOut = std::copy_n(pSeparator, nSeparator, pOut);
        const KxString& element = (*this)[bReverse ? nCount - 1 - n : n];
        pOut = std::copy_n(element.GetText(), element.GetLength(), pOut);
    }
    result.ReleaseBuffer(int(nTotal));
    return result;
}

KxString KxStringArray::JoinWithChar(wchar_t chSeparator, bool bReverse) const
{
    const wchar_t aSeparator[] = {chSeparator, 0};
    return Join(aSeparator, bReverse);
}

KxString KxStringArray::JoinLimited(int nMaxCount, const KxString& suffix, const KxString& separator) const
{
    bool bTruncated = false;
    KxString text = Join(separator, false, nMaxCount, &bTruncated);
    if (!bTruncated)
        return text;
    text += separator;
    text += suffix;
    return text;
}

void KxStringArray::MoveElement(int nIndex, int nOffset)
{
    if (nIndex < 0 || nIndex >= m_nCount)
        return;
    const int nTarget = int(std::clamp<int64_t>(int64_t(nIndex) + nOffset, 0, m_nCount - 1));
    const KxString element = (*this)[nIndex];
    RemoveAt(nIndex);
    InsertAt(nTarget, element);
}

int KxStringArray::GetIndexFromCharPosition(int nPosition, int* pOffset) const
{
    for (int n = 0; n < m_nCount && nPosition >= 0; n++)
    {
        const int nLength = (*this)[n].GetLength();
        if (nPosition < nLength)
        {
            if (pOffset)
                *pOffset = nPosition;
            return n;
        }
        nPosition -= nLength;
    }
    if (pOffset)
        *pOffset = -1;
    return -1;
}
