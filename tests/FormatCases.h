/*
 * Lists formats with their arguments and the exact text expected, so that separate implementations
 * can be held to the same results. Besides plain numbers and texts the cases cover extreme values,
 * excessive widths, arguments of the wrong type or absent, and unknown formats.
 */
#pragma once

#include "interfaces/KxFormatArg.h"

#include <string>
#include <vector>

// What formats give, whoever writes them: the core library its texts, the tools library the lines of the log.
struct FormatCase
{
    const wchar_t* pFormat;
    std::vector<KxFormatArg> args;
    std::wstring expected;

    // The pointers lead into args, so they hold only while this case lives and its args aren't
    // changed.
    std::vector<KxFormatArg*> GetArgs()
    {
        std::vector<KxFormatArg*> pointers;
        for (KxFormatArg& arg : args)
            pointers.push_back(&arg);
        return pointers;
    }
};

inline std::vector<FormatCase> GetFormatCases()
{
    // Stands for a number whose width is too large: 31 zeros and a question mark, 32 characters in
    // all.
    const std::wstring full = std::wstring(31, '0') + L"?";
    // Widths count digits without the sign, so -42 with %5d is -00042. A number given to %s leaves
    // nothing, and a text given to %d counts as 0.
    return {
        {L"%d %5d % 5d %.3d", {42, -42, 42, 7}, L"42 -00042    42 007"},
        {L"%u %d", {-1, INT64_MIN}, L"18446744073709551615 -9223372036854775808"},
        {L"%x %4X %X %16X", {255, 255, -2, -1}, L"ff 00FF FFFFFFFE FFFFFFFFFFFFFFFF"},
        {L"%h %p", {0x1F, 0x1F}, L"0x0000001F 000000000000001F"},
        {L"%65d|%99999999999d|%31h", {1, 2, 3}, full + L"|" + full + L"|0x" + full.substr(2)},
        {L"%f %.2f %.0f %5.2f %6.2f", {0.5, 0.125, 2.5, 3.14159, 1.5}, L"0.5 0.13 3 00003.14 000001.50"},
        {L"%f %f %f %f", {1.1, 1e-7, -0.0, 1e18}, L"1.1000000000000001 0.0000001 0 1000000000000000000"},
        {L"%.1f %.1f %.2f %.20f", {2.96, -0.04, 1.005, 0.5}, L"3.0 -0.0 1.00 0.5000000000000000"},
        {L"%.0f %f %.3f", {0x1p64, 0.0 / 0.0, -1 / 0.0}, L"18446744073709551616 ? ?"},
        {L"%s %3s %.3s %2s",
         {static_cast<const wchar_t*>(nullptr), L"abcdef", L"abc", "\u00e9x"},
         L"(null) abc abc \u00e9"},
        {L"%s%d%s and %s", {1, L"a", L"b"}, L"0b and "},
        {L"%c%c%c", {65, 0, 0x10000}, L"A"},
        {L"100%%", {1}, L"100%"},
        {L"%I64d %I32d %lf %lS %-5d %lld %l%d", {-5}, L"-5 I32d lf lS -5d lld l%d"},
        {L"a%5", {1}, L"a"},
    };
}
