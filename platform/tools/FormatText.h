#pragma once

#include <string>
#include <string_view>

struct KxFormatArg;

// printf for typed arguments: %d %i %u %x %X %h %p %f %c %s %S and their "l" and "I64" forms. A width is the least
// number of digits, filled with zeros, or with blanks after "% "; for texts it is the most characters.
std::wstring FormatText(std::wstring_view format, const KxFormatArg* const* ppArgs, int nArgs);
