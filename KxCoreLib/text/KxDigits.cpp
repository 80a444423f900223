#include "KxCoreLib/text/KxDigits.h"

#include <atomic>
#include <cwchar>
#include <iterator>

unsigned DecimalDigitValue(unsigned ch)
{
    // The digits 0 of scripts whose ten digits follow each other, ascending.
    static constexpr unsigned ZEROS[] = {0x30,  0x660, 0x6F0, 0x966, 0x9E6, 0xA66,  0xAE6,  0xB66,  0xC66,
                                         0xCE6, 0xD66, 0xE50, 0xED0, 0xF20, 0x1040, 0x17E0, 0x1810, 0xFF10};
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
    static std::atomic<wchar_t> s_chPoint{0};
    if (const wchar_t chKnown = s_chPoint.load(std::memory_order_relaxed))
        return chKnown;
    wchar_t aText[15];
    swprintf(aText, std::size(aText), L"%.1f", 1.1);
    const wchar_t chPoint = aText[1] == ',' ? L',' : L'.';
    s_chPoint.store(chPoint, std::memory_order_relaxed);
    return chPoint;
}
