#include "KxCoreLib/text/KxString.h"

KxString::KxString(int nValue, int nMinDigits, int nBase, int nFlags)
    : m_pText(KxStringGlobals::GetInstance()->Allocate(32, true)->GetText())
{
    int nPosition = 0;
    FormatIntegerToBuffer(m_pText, 32, &nPosition, nValue, nMinDigits, nBase, unsigned(nFlags));
    m_pText[nPosition] = 0;
    GetData()->m_nLength = nPosition;
}
