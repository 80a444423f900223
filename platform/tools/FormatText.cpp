#include "platform/tools/FormatText.h"

#include "interfaces/KxFormatArg.h"
#include "interfaces/KxStringText.h"
#include "platform/text/UserLocale.h"
#include "platform/text/Utf8.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <cstdio>
#include <cwchar>
#include <langinfo.h>

namespace
{

// Characters that an integer and the whole part of a double may take; a '?' ends what is longer.
constexpr int INTEGER_ROOM = 32;
constexpr int DOUBLE_ROOM = 256;

struct Specification
{
    bool m_bBlanks = false;
    int m_nWidth = -1;
    int m_nPrecision = -1;

    int GetMinimumDigits() const { return m_nWidth >= 0 ? m_nWidth : m_nPrecision; }
};

// What stands behind the point: m_nDigits written with m_nCount places.
struct Decimals
{
    uint64_t m_nDigits = 0;
    int m_nCount = 0;
    bool m_bCarry = false;   // rounding has made one more of the whole part
};

// The fewest that are exactly the fraction, or as many as allowed, rounded half up.
Decimals GetDecimals(double fraction, int nMaximum)
{
    double scale = 1;
    int count = 0;
    while (count <= nMaximum && fraction * scale != std::floor(fraction * scale))
    {
        scale *= 10;
        ++count;
    }
    const auto digits = static_cast<uint64_t>(fraction * scale);
    if (count <= nMaximum)
        return {digits, count};
    const uint64_t rounded = (digits + 5) / 10;
    const bool carry = std::to_string(rounded).size() > size_t(std::max(nMaximum, 0)) && rounded > 0;
    return {carry ? 0 : rounded, nMaximum, carry};
}

void AppendDigits(std::wstring& text, const char* pFormat, uint64_t nValue, int nMinimum, wchar_t padding, int nRoom)
{
    char digits[32];
    const int length = std::snprintf(digits, sizeof(digits), pFormat, nValue);
    text.append(size_t(std::clamp(nMinimum - length, 0, nRoom)), padding);
    text.append(digits, digits + length);
    if (text.size() >= size_t(nRoom))
        text.replace(size_t(nRoom) - 1, text.npos, L"?");
}

class Formatter
{
public:
    Formatter(std::wstring_view format, const KxFormatArg* const* ppArgs, int nArgs)
        : m_rest(format), m_ppArgs(ppArgs), m_nArgs(nArgs)
    {
    }

    std::wstring Run()
    {
        while (!m_rest.empty())
        {
            const size_t percent = std::min(m_rest.find(L'%'), m_rest.size());
            m_result += m_rest.substr(0, percent);
            m_rest.remove_prefix(percent);
            if (!m_rest.empty())
                WriteConversion();
        }
        return m_result;
    }

private:
    wchar_t Take()
    {
        if (m_rest.empty())
            return 0;
        const wchar_t c = m_rest[0];
        m_rest.remove_prefix(1);
        return c;
    }

    bool TakeIf(std::wstring_view text)
    {
        if (!m_rest.starts_with(text))
            return false;
        m_rest.remove_prefix(text.size());
        return true;
    }

    int TakeNumber(int nWithout)
    {
        int number = nWithout;
        while (!m_rest.empty() && m_rest[0] >= L'0' && m_rest[0] <= L'9')
            number = static_cast<int>(std::min<int64_t>(std::max(number, 0) * 10LL + (Take() - L'0'), INT_MAX));
        return number;
    }

    const KxFormatArg* NextArg(uint32_t nKind)
    {
        const KxFormatArg* arg = m_nNext < m_nArgs ? m_ppArgs[m_nNext] : nullptr;
        ++m_nNext;
        return arg && arg->m_nKind == nKind ? arg : nullptr;
    }

    int64_t NextInteger()
    {
        const KxFormatArg* arg = NextArg(KxFormatArg::INTEGER);
        return arg ? arg->m_nInteger : 0;
    }

    void WriteConversion()
    {
        Take();
        Specification specification;
        specification.m_bBlanks = TakeIf(L" ");
        specification.m_nWidth = TakeNumber(-1);
        if (TakeIf(L"."))
            specification.m_nPrecision = TakeNumber(0);
        if (TakeIf(L"I64d"))
            return WriteNumber(specification, L'd');
        if (TakeIf(L"I64u"))
            return WriteNumber(specification, L'u');
        if (!TakeIf(L"l"))
            return WriteConversion(specification, Take());
        const wchar_t type = Take();
        if (type != 0 && std::wcschr(L"dusx", type))
            return WriteConversion(specification, type);
        m_result += L'l';
        if (type != 0)
            m_result += type;
    }

    void WriteConversion(const Specification& specification, wchar_t type)
    {
        if (type == 0)
            return;
        if (std::wcschr(L"diuxXhp", type))
            return WriteNumber(specification, type);
        if (type == L's' || type == L'S')
            return WriteText(specification);
        if (type == L'f')
            return WriteDouble(specification);
        if (type != L'c')
        {
            m_result += type;
            return;
        }
        if (const int64_t code = NextInteger(); code > 0 && code <= 0xFFFF)
            m_result += static_cast<wchar_t>(code);
    }

    void WriteNumber(const Specification& specification, wchar_t type)
    {
        const int64_t value = NextInteger();
        const bool isSigned = type == L'd' || type == L'i';
        const int digits = specification.GetMinimumDigits();
        const int minimum =
            type == L'h' || type == L'p' ? std::max(specification.m_nWidth, type == L'h' ? 8 : 16) : digits;
        uint64_t magnitude = isSigned && value < 0 ? -static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
        // A negative 32-bit number stays one: FFFFFFFE.
        if (std::wcschr(L"xXh", type) && digits <= 8 && value < 0 && value >= -0x100000000)
            magnitude &= 0xFFFFFFFF;
        std::wstring number = type == L'h' ? L"0x" : isSigned && value < 0 ? L"-" : L"";
        const char* format = isSigned || type == L'u' ? "%lu" : type == L'x' ? "%lx" : "%lX";
        AppendDigits(number, format, magnitude, minimum, specification.m_bBlanks ? L' ' : L'0', INTEGER_ROOM);
        m_result += number;
    }

    void WriteDouble(const Specification& specification)
    {
        const KxFormatArg* arg = NextArg(KxFormatArg::DOUBLE);
        const double value = arg ? arg->m_fDouble : 0.0;
        const double whole = std::floor(std::fabs(value));
        if (!std::isfinite(value))
        {
            m_result += L'?';
            return;
        }
        constexpr int MOST_DECIMALS = 16;
        const bool isFixed = specification.m_nPrecision >= 0;
        const int most = isFixed ? std::min(specification.m_nPrecision, MOST_DECIMALS) : MOST_DECIMALS;
        Decimals decimals = GetDecimals(std::fabs(value) - whole, most);
        for (; isFixed && decimals.m_nCount < most; ++decimals.m_nCount)
            decimals.m_nDigits *= 10;
        for (; !isFixed && decimals.m_nCount > 0 && decimals.m_nDigits % 10 == 0; --decimals.m_nCount)
            decimals.m_nDigits /= 10;

        std::wstring number = value < 0 ? L"-" : L"";
        if (whole >= 0x1p63)
        {
            char digits[512];
            number.append(digits, digits + std::snprintf(digits, sizeof(digits), "%.0f", whole));
        }
        else
            AppendDigits(number, "%lu", static_cast<uint64_t>(whole) + decimals.m_bCarry, specification.m_nWidth, L'0',
                         DOUBLE_ROOM);
        if (decimals.m_nCount > 0 && number.size() < 192)
        {
            number += *nl_langinfo_l(RADIXCHAR, GetUserLocale()) == ',' ? L',' : L'.';
            AppendDigits(number, "%lu", decimals.m_nDigits, decimals.m_nCount, L'0', DOUBLE_ROOM);
        }
        m_result += number;
    }

    void WriteText(const Specification& specification)
    {
        const KxFormatArg* arg = m_nNext < m_nArgs ? m_ppArgs[m_nNext] : nullptr;
        ++m_nNext;
        if (!arg || arg->m_nKind < KxFormatArg::UTF8 || arg->m_nKind > KxFormatArg::STRING)
            return;
        if (!arg->m_pWide)
        {
            m_result += L"(null)";
            return;
        }
        const size_t limit = specification.m_nWidth >= 0 ? size_t(specification.m_nWidth) : std::wstring::npos;
        if (arg->m_nKind == KxFormatArg::UTF8)
            m_result += ToWide(std::string_view(arg->m_pUtf8).substr(0, limit));
        else if (arg->m_nKind == KxFormatArg::WIDE)
            m_result += std::wstring_view(arg->m_pWide).substr(0, limit);
        else
            m_result += std::wstring_view(GetKxStringText(*arg->m_pString)).substr(0, limit);
    }

    std::wstring m_result;
    std::wstring_view m_rest;
    const KxFormatArg* const* m_ppArgs;
    const int m_nArgs;
    int m_nNext = 0;
};

}   // namespace

std::wstring FormatText(std::wstring_view format, const KxFormatArg* const* ppArgs, int nArgs)
{
    return Formatter(format, ppArgs, nArgs).Run();
}
