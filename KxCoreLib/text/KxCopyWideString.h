#pragma once

#include <cwchar>

// Copies at most nCount - 1 characters; the rest becomes 0, so that the text always ends.
inline void CopyWideString(wchar_t* pDestination, const wchar_t* pSource, int nCount)
{
    if (nCount < 1)
        return;
    wcsncpy(pDestination, pSource, size_t(nCount));
    pDestination[nCount - 1] = 0;
}
