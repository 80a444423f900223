#include "KxCoreLib/text/KxString.h"

#include <cstring>

static KxString Join(const wchar_t* pLeft, int nLeft, const wchar_t* pRight, int nRight)
{
    KxString joined;
    joined.Append4(pLeft, nLeft, pRight, nRight, nullptr, 0, nullptr, 0, -1);
    return joined;
}

KxString operator+(const KxString& a, const KxString& b)
{
    return Join(a, a.GetLength(), b, b.GetLength());
}

KxString operator+(const KxString& a, const wchar_t* pText)
{
    return pText && *pText ? Join(a, a.GetLength(), pText, int(wcslen(pText))) : a;
}

KxString operator+(const KxString& a, wchar_t ch)
{
    return ch ? Join(a, a.GetLength(), &ch, 1) : a;
}

KxString operator+(wchar_t ch, const KxString& a)
{
    return Join(&ch, 1, a, a.GetLength());
}
