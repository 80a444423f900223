/*
 * Turns characters into digit values, with 0xFFFFFFFF for those that are none, and reads the
 * locale's decimal point.
 */
#include "KxCoreLib/text/KxDigits.h"

#include "KxCoreLib/text/KxStringManager.h"

#include <langinfo.h>

unsigned DecimalDigitValue(unsigned ch)
{
    // The digits 0 of scripts whose ten digits follow each other, ascending.
    static constexpr unsigned ZEROS[] = {0x30,  0x660, 0x6F0, 0x966, 0x9E6, 0xA66,  0xAE6,  0xB66,  0xC66,
                                         0xCE6, 0xD66, 0xE50, 0xED0, 0xF20, 0x1040, 0x17E0, 0x1810, 0xFF10};
    // As the list ascends, the first block that ends above ch decides: 0x665 is beyond the block
    // of 0x30 and gives 5 in that of 0x660.
    for (const unsigned nZero : ZEROS)
        if (ch < nZero + 10)
            return ch >= nZero ? ch - nZero : 0xFFFFFFFF;
    return 0xFFFFFFFF;
}

unsigned HexDigitValue(unsigned ch)
{
    if (ch - '0' < 10)
        return ch - '0';
    const unsigned nLetter = (ch | 0x20) - 'a';
    if (nLetter < 6)
        return nLetter + 10;
    return ch > 'z' ? DecimalDigitValue(ch) : 0xFFFFFFFF;
}

wchar_t GetLocaleDecimalPoint()
{
    return *nl_langinfo_l(RADIXCHAR, KxStringGlobals::GetLocale()) == ',' ? L',' : L'.';
}
