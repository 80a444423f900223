#pragma once

#include "platform/text/UserLocale.h"

#include <cwctype>

// The form by which texts are compared when case does not matter. Turkish has another small letter for I, which no type
// of a file and no name of a header means.
inline wchar_t FoldCase(wchar_t ch)
{
    if (ch >= 0 && ch < 0x80)   // nearly always, and much faster
        return ch >= L'A' && ch <= L'Z' ? ch + (L'a' - L'A') : ch;
    return wchar_t(towlower_l(wint_t(ch), GetUserLocale()));
}
