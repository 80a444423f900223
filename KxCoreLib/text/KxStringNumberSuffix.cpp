#include "KxCoreLib/text/KxString.h"

// "(N)" and the end of the text: 1 to 4 digits, the first no 0.
static bool IsNumberSuffix(const wchar_t* pText)
{
    if (*pText != '(' || pText[1] == '0')
        return false;
    int nDigits = 0;
    while (KxStringGlobals::IsDigit(pText[nDigits + 1]))
        nDigits++;
    return nDigits >= 1 && nDigits <= 4 && pText[nDigits + 1] == ')' && pText[nDigits + 2] == 0;
}

void KxString::IncrementNumberSuffix(bool bRestartAboveOne)
{
    KxString name(*this);
    int nNumber = 1;
    bool bBlank = true;
    const int nOpen = ReverseFindChar('(');
    if (nOpen >= 0 && IsNumberSuffix(m_pText + nOpen))
    {
        const int nOld = TextToInt(m_pText + nOpen + 1);
        nNumber = bRestartAboveOne && nOld > 1 ? 1 : nOld + 1;
        bBlank = nOpen > 0 && m_pText[nOpen - 1] == ' ';
        name = Left(nOpen - bBlank);
    }
    name.AppendFormat(L"%s(%d)", bBlank ? L" " : L"", nNumber);
    *this = name;
}
