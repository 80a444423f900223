/*
 * Turns a printf-like format and typed arguments into text. Run copies plain text up to the next
 * '%', then WriteConversion reads the blank, the width, the precision and the type, and picks the
 * method that takes the next argument and appends it to m_result. Arguments are used strictly in
 * order and checked for their kind; a wrong or absent one counts as zero or writes nothing.
 */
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

// What stands between the '%' and the type; -1 means that a number was not given, which differs
// from a given 0.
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
Decimals GetDecimals(double fFraction, int nMaximum)
{
    // The loop moves the point right until nothing is left behind it or one place more than
    // allowed is reached; that extra digit decides the rounding. 0.125 with two places stops at
    // 125, and (125 + 5) / 10 gives 13.
    double fScale = 1;
    int nCount = 0;
    while (nCount <= nMaximum && fFraction * fScale != std::floor(fFraction * fScale))
    {
        fScale *= 10;
        ++nCount;
    }
    const auto nDigits = static_cast<uint64_t>(fFraction * fScale);
    if (nCount <= nMaximum)
        return {nDigits, nCount};
    const uint64_t nRounded = (nDigits + 5) / 10;
    // A result longer than the places allowed belongs to the whole part: 0.96875 with one place
    // gives 96, then 10, so the digits become 0 with a carry. With no places even "0" is longer,
    // hence the test for more than 0.
    const bool bCarry = std::to_string(nRounded).size() > size_t(std::max(nMaximum, 0)) && nRounded > 0;
    return {bCarry ? 0 : nRounded, nMaximum, bCarry};
}

// nMinimum counts digits only, as a sign or "0x" is already in the text: -5 with four digits
// becomes -0005. nRoom limits the whole text; with 32, one of 32 or more characters keeps 31 and
// ends in '?'.
void AppendDigits(std::wstring& text, const char* pFormat, uint64_t nValue, int nMinimum, wchar_t chPadding, int nRoom)
{
    char digits[32];
    const int nLength = std::snprintf(digits, sizeof(digits), pFormat, nValue);
    text.append(size_t(std::clamp(nMinimum - nLength, 0, nRoom)), chPadding);
    text.append(digits, digits + nLength);
    if (text.size() >= size_t(nRoom))
        text.replace(size_t(nRoom) - 1, text.npos, L"?");
}

// Good for one Run, since m_rest shrinks from the front and m_nNext moves on. It does not copy the
// format or the arguments, so both have to outlive it.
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
            const size_t nPercent = std::min(m_rest.find(L'%'), m_rest.size());
            m_result += m_rest.substr(0, nPercent);
            m_rest.remove_prefix(nPercent);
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
        const wchar_t ch = m_rest[0];
        m_rest.remove_prefix(1);
        return ch;
    }

    bool TakeIf(std::wstring_view text)
    {
        if (!m_rest.starts_with(text))
            return false;
        m_rest.remove_prefix(text.size());
        return true;
    }

    // Returns nWithout where no digit stands, so the -1 for "not given" survives; max turns it
    // into 0 before the first digit is added. Larger numbers stop at INT_MAX.
    int TakeNumber(int nWithout)
    {
        int nNumber = nWithout;
        while (!m_rest.empty() && m_rest[0] >= L'0' && m_rest[0] <= L'9')
            nNumber = static_cast<int>(std::min<int64_t>(std::max(nNumber, 0) * 10LL + (Take() - L'0'), INT_MAX));
        return nNumber;
    }

    // Uses up the argument even if its kind is wrong, which keeps later conversions on their own
    // arguments.
    const KxFormatArg* NextArg(uint32_t nKind)
    {
        const KxFormatArg* pArg = m_nNext < m_nArgs ? m_ppArgs[m_nNext] : nullptr;
        ++m_nNext;
        return pArg && pArg->m_nKind == nKind ? pArg : nullptr;
    }

    int64_t NextInteger()
    {
        const KxFormatArg* pArg = NextArg(KxFormatArg::INTEGER);
        return pArg ? pArg->m_nInteger : 0;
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
        const wchar_t chType = Take();
        // wcschr also finds the terminating 0, so the end of the format has to be ruled out first.
        // Other letters come out as text: "%lf" writes "lf" and takes no argument.
        if (chType != 0 && std::wcschr(L"dusx", chType))
            return WriteConversion(specification, chType);
        m_result += L'l';
        if (chType != 0)
            m_result += chType;
    }

    void WriteConversion(const Specification& specification, wchar_t chType)
    {
        if (chType == 0)
            return;
        if (std::wcschr(L"diuxXhp", chType))
            return WriteNumber(specification, chType);
        if (chType == L's' || chType == L'S')
            return WriteText(specification);
        if (chType == L'f')
            return WriteDouble(specification);
        // An unknown type is written without its '%', which also turns "%%" into "%".
        if (chType != L'c')
        {
            m_result += chType;
            return;
        }
        if (const int64_t nCode = NextInteger(); nCode > 0 && nCode <= 0xFFFF)
            m_result += static_cast<wchar_t>(nCode);
    }

    void WriteNumber(const Specification& specification, wchar_t chType)
    {
        const int64_t nValue = NextInteger();
        const bool bSigned = chType == L'd' || chType == L'i';
        const int nDigits = specification.GetMinimumDigits();
        // %h and %p have a least length of their own: 255 becomes 0x000000FF and 00000000000000FF.
        const int nMinimum =
            chType == L'h' || chType == L'p' ? std::max(specification.m_nWidth, chType == L'h' ? 8 : 16) : nDigits;
        // Negated as unsigned, because the smallest int64_t has no positive counterpart.
        uint64_t nMagnitude = bSigned && nValue < 0 ? -static_cast<uint64_t>(nValue) : static_cast<uint64_t>(nValue);
        // A negative 32-bit number stays one: FFFFFFFE.
        if (std::wcschr(L"xXh", chType) && nDigits <= 8 && nValue < 0 && nValue >= -0x100000000)
            nMagnitude &= 0xFFFFFFFF;
        std::wstring number = chType == L'h' ? L"0x" : bSigned && nValue < 0 ? L"-" : L"";
        const char* pFormat = bSigned || chType == L'u' ? "%lu" : chType == L'x' ? "%lx" : "%lX";
        AppendDigits(number, pFormat, nMagnitude, nMinimum, specification.m_bBlanks ? L' ' : L'0', INTEGER_ROOM);
        m_result += number;
    }

    void WriteDouble(const Specification& specification)
    {
        const KxFormatArg* pArg = NextArg(KxFormatArg::DOUBLE);
        const double fValue = pArg ? pArg->m_fDouble : 0.0;
        const double fWhole = std::floor(std::fabs(fValue));
        if (!std::isfinite(fValue))
        {
            m_result += L'?';
            return;
        }
        constexpr int MOST_DECIMALS = 16;
        const bool bFixed = specification.m_nPrecision >= 0;
        // Without a precision up to 16 places are written and zeros at the end dropped, so 1.5
        // stays 1.5; "%.3f" fills it up to 1.500.
        const int nMost = bFixed ? std::min(specification.m_nPrecision, MOST_DECIMALS) : MOST_DECIMALS;
        Decimals decimals = GetDecimals(std::fabs(fValue) - fWhole, nMost);
        for (; bFixed && decimals.m_nCount < nMost; ++decimals.m_nCount)
            decimals.m_nDigits *= 10;
        for (; !bFixed && decimals.m_nCount > 0 && decimals.m_nDigits % 10 == 0; --decimals.m_nCount)
            decimals.m_nDigits /= 10;

        std::wstring number = fValue < 0 ? L"-" : L"";
        if (fWhole >= 0x1p63)
        {
            char digits[512];
            number.append(digits, digits + std::snprintf(digits, sizeof(digits), "%.0f", fWhole));
        }
        else
            AppendDigits(number, "%lu", static_cast<uint64_t>(fWhole) + decimals.m_bCarry, specification.m_nWidth, L'0',
                         DOUBLE_ROOM);
        // DOUBLE_ROOM limits whole part and decimals together. At most 191 characters, a point and
        // 16 places make 208, so the decimals are not cut.
        if (decimals.m_nCount > 0 && number.size() < 192)
        {
            number += *nl_langinfo_l(RADIXCHAR, GetUserLocale()) == ',' ? L',' : L'.';
            // The count restores zeros in front: 5 with two places is "05".
            AppendDigits(number, "%lu", decimals.m_nDigits, decimals.m_nCount, L'0', DOUBLE_ROOM);
        }
        m_result += number;
    }

    void WriteText(const Specification& specification)
    {
        const KxFormatArg* pArg = m_nNext < m_nArgs ? m_ppArgs[m_nNext] : nullptr;
        ++m_nNext;
        if (!pArg || pArg->m_nKind < KxFormatArg::UTF8 || pArg->m_nKind > KxFormatArg::STRING)
            return;
        if (!pArg->m_pWide)
        {
            m_result += L"(null)";
            return;
        }
        // A width cuts a text instead of filling it: "%3s" writes "abcde" as "abc".
        const size_t nLimit = specification.m_nWidth >= 0 ? size_t(specification.m_nWidth) : std::wstring::npos;
        if (pArg->m_nKind == KxFormatArg::UTF8)
            m_result += ToWide(std::string_view(pArg->m_pUtf8).substr(0, nLimit));
        else if (pArg->m_nKind == KxFormatArg::WIDE)
            m_result += std::wstring_view(pArg->m_pWide).substr(0, nLimit);
        else
            m_result += std::wstring_view(GetKxStringText(*pArg->m_pString)).substr(0, nLimit);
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
