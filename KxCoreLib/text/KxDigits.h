#pragma once

#include <cstdint>

// The value of a decimal digit of any script that numbers are read in, else 0xFFFFFFFF.
unsigned DecimalDigitValue(unsigned ch);

// The value of a hexadecimal digit, else 0xFFFFFFFF. Decimal digits of other scripts count too.
unsigned HexDigitValue(unsigned ch);

inline unsigned AsciiHexDigitValue(wchar_t ch)
{
    return unsigned(ch) < 128 ? HexDigitValue(unsigned(ch)) : 0xFFFFFFFF;
}

// '.' or ',', as the locale has it at the first call; later changes of the locale do not matter.
wchar_t GetLocaleDecimalPoint();
