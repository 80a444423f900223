/*
 * Writes and reads texts as "(length:text)", so that a text may hold brackets, colons or whole
 * lists without escaping. The Read methods walk a list by a position that the caller keeps, and
 * insist on the closing bracket. The Take methods look at the front of the string, cut the token
 * off if asked, and make do with a shortened one.
 */
#include "KxCoreLib/text/KxString.h"

#include <algorithm>
#include <climits>
#include <iterator>

void KxString::AppendLengthPrefixed(const wchar_t* pText)
{
    const int nLength = LengthOf(pText);
    // Room for the bracket, ten digits and the colon: "abc" becomes "(3:abc)".
    wchar_t aStart[16] = {'('};
    int nStart = 1;
    FormatIntegerToBuffer(aStart, int(std::size(aStart)), &nStart, nLength, 0, 10, 0);
    aStart[nStart++] = ':';
    Append4(aStart, nStart, pText, nLength, L")", 1, nullptr, 0, -1);
}

void KxString::AppendLengthPrefixedInt(int nValue)
{
    AppendLengthPrefixed(KxString::FromInt(nValue));
}

void KxString::AppendLengthPrefixedDouble(double dValue)
{
    KxString text;
    text.SetDouble(unsigned(-1), false, 0, 0, dValue);
    AppendLengthPrefixed(text);
}

bool KxString::IsLengthPrefixed(const wchar_t* pText)
{
    return pText && *pText == '(' && HasLengthPrefixDigits(pText + 1);
}

bool KxString::HasLengthPrefixDigits(const wchar_t* pText)
{
    const wchar_t* pEnd = pText;
    while (KxStringGlobals::IsDigit(*pEnd))
        pEnd++;
    return pEnd > pText && *pEnd == ':';
}

// Reads "(len:" of a list and moves past it; -1 when something else stands there, with the position on it.
static int64_t ReadTokenStart(const KxString& list, int& nPos)
{
    if (nPos < 0 || nPos >= list.GetLength() || list[nPos] != '(')
        return -1;
    int64_t nTextLength = list[++nPos] == ':' ? -1 : 0;
    for (; list[nPos] != ':'; nPos++)
    {
        if (list[nPos] < '0' || list[nPos] > '9')
            return -1;
        // Held at INT_MAX, so a long run of digits can't overflow; the caller then finds the
        // length too big.
        nTextLength = std::min<int64_t>(nTextLength * 10 + (list[nPos] - '0'), INT_MAX);
    }
    nPos++;
    return nTextLength;
}

bool KxString::ReadLengthPrefixed(int& nPos, KxString& out, const wchar_t* pDefault) const
{
    // Reading into the string itself would overwrite the list, so it counts as a failure.
    const int64_t nTextLength = &out == this ? -1 : ReadTokenStart(*this, nPos);
    // In "(3:abc)" the position is now 3, four characters are left, and the one at 6 must be the
    // bracket. After a failure the position may have moved.
    if (nTextLength < 0 || nTextLength >= GetLength() - nPos || m_pText[nPos + nTextLength] != ')')
    {
        out.Set(pDefault);
        return false;
    }
    out.SetChars(m_pText + nPos, int(nTextLength));
    nPos += int(nTextLength) + 1;
    return true;
}

int KxString::ReadLengthPrefixedInt(int& nPos, int nDefault) const
{
    KxString text;
    ReadLengthPrefixed(nPos, text, L"");
    // An empty token, "(0:)", gives the default too.
    return text.IsEmpty() ? nDefault : text.ToInt();
}

KxString KxString::TakeLengthPrefixed(const wchar_t* pDefault, bool bRemove)
{
    if (!IsLengthPrefixed(m_pText))
        return pDefault;
    const int nTextLength = TextToInt(m_pText + 1);
    const int nStart = FindChar(':') + 1;
    // "(5:abc" has three characters behind the colon, so the text is those three.
    const int nCount = std::min(nTextLength, GetLength() - nStart);
    const KxString text = Mid(nStart, nCount);
    if (bRemove)
        DeleteLeft(std::min(nStart + nCount + 1, GetLength()));
    return text;
}

int KxString::TakeLengthPrefixedInt(int nDefault, bool bRemove)
{
    const KxString text = TakeLengthPrefixed(L"", bRemove);
    return text.IsEmpty() ? nDefault : text.ToInt();
}

double KxString::TakeLengthPrefixedDouble(double dDefault, bool bRemove)
{
    const KxString text = TakeLengthPrefixed(L"", bRemove);
    return text.IsEmpty() ? dDefault : text.ToDouble();
}
