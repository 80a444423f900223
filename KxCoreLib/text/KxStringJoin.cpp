/*
 * Makes strings of a known length and rearranges strings from their parts. OfLength supplies a
 * block that Join fills, and the other changes are put together from Left and MidToEnd. The last
 * two methods only show the text.
 */
#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/system/KxMessageBox.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>

#include <cstring>

// Only the terminator is written; the caller must fill all characters before the text is read.
KxString KxString::OfLength(int64_t nLength)
{
    KxString text;
    text.m_pText = KxStringGlobals::GetInstance()->Allocate(CheckLength(nLength), true)->GetText();
    text.m_pText[nLength] = 0;
    return text;
}

KxString KxString::Join(const wchar_t* pLeft, int nLeft, const wchar_t* pRight, int nRight)
{
    KxString joined = OfLength(int64_t(nLeft) + nRight);
    memcpy(joined.m_pText, pLeft, size_t(nLeft) * sizeof(wchar_t));
    memcpy(joined.m_pText + nLeft, pRight, size_t(nRight) * sizeof(wchar_t));
    return joined;
}

// The end is added in 64 bits and capped at the length, so a huge nCount deletes everything from
// nIndex on.
int KxString::DeleteSpan(int nIndex, int nCount)
{
    *this = Left(nIndex) + MidToEnd(int(std::min<int64_t>(int64_t(nIndex) + nCount, GetLength())));
    return GetLength();
}

// "one two three" breaks at the blank at 7, the nearest to the middle at 6.
KxString KxString::SplitIntoTwoLines() const
{
    const int nBlank = FindNearestMiddle(L" ");
    return nBlank < 0 ? *this : Left(nBlank) + L"\r\n" + MidToEnd(nBlank + 1);
}

// "The Band" -> "Band, The"
void KxString::MoveGivenWordToEnd(const wchar_t* pWord)
{
    const int nWord = LengthOf(pWord);
    if (StartsWith(pWord, true) && m_pText[nWord] == L' ')
        *this = MidToEnd(nWord + 1) + L", " + Left(nWord);
}

// "Band, The" -> "The Band"
void KxString::MoveGivenWordToFront(const wchar_t* pWord)
{
    // For "Band, The" this is 9 - 3 - 2 = 4, the place of the comma. Requiring at least 1 also
    // keeps the indexes valid.
    const int nRest = GetLength() - LengthOf(pWord) - 2;
    if (nRest >= 1 && EndsWith(pWord, true) && m_pText[nRest] == L',' && m_pText[nRest + 1] == L' ')
        *this = MidToEnd(nRest + 2) + L" " + Left(nRest);
}

bool KxString::DebugOutput(bool bAppendNewline) const
{
    OutputDebugString(bAppendNewline ? *this + L"\r\n" : *this);
    return true;
}

bool KxString::ShowInMessageBox() const
{
    KxMessageBox(m_pText, Translate(L"Information"));
    return true;
}
