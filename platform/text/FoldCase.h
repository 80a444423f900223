#pragma once

#include <cwctype>

// The form by which texts are compared when case does not matter. Turkish has another small letter for I, which no type
// of a file and no name of a header means.
inline wchar_t FoldCase(wchar_t ch)
{
    return ch == L'I' ? L'i' : wchar_t(std::towlower(wint_t(ch)));
}
