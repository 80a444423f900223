#include "platform/tools/FormatText.h"

#include "interfaces/KxFormatArg.h"
#include "interfaces/KxStringText.h"
#include "platform/text/Utf8.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <cwchar>

namespace
{

constexpr int MAX_DIGITS = 64;   // more than any number needs; a width from a damaged format must not take all memory

struct Specification
{
    bool m_bBlanks = false;
    int m_nWidth = -1;
    int m_nPrecision = -1;

    int GetMinimumDigits() const { return std::min(m_nWidth >= 0 ? m_nWidth : m_nPrecision, MAX_DIGITS); }
};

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
            m_strResult += m_rest.substr(0, percent);
            m_rest.remove_prefix(percent);
            if (!m_rest.empty())
                WriteConversion();
        }
        return m_strResult;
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
            number = std::min(std::max(number, 0) * 10 + (Take() - L'0'), 1'000'000);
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
        if (m_rest.size() > 1 && m_rest[0] == L'l' && std::wcschr(L"dusx", m_rest[1]))
            Take();
        WriteConversion(specification, Take());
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
            m_strResult += type;
            return;
        }
        if (const int64_t code = NextInteger(); code > 0 && code <= 0xFFFF)
            m_strResult += static_cast<wchar_t>(code);
    }

    void WriteNumber(const Specification& specification, wchar_t type)
    {
        const int64_t value = NextInteger();
        const bool isSigned = type == L'd' || type == L'i';
        int digits = std::max(specification.GetMinimumDigits(), type == L'h' ? 8 : type == L'p' ? 16 : 1);
        uint64_t magnitude = isSigned && value < 0 ? -static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
        // A negative 32-bit number stays one: FFFFFFFE.
        if (std::wcschr(L"xXh", type) && digits <= 8 && value < 0 && value >= -0x100000000)
            magnitude &= 0xFFFFFFFF;
        char text[32];
        const char* format = isSigned || type == L'u' ? "%lu" : type == L'x' ? "%lx" : "%lX";
        const int length = std::snprintf(text, sizeof(text), format, magnitude);
        if (type == L'h')
            m_strResult += L"0x";
        if (isSigned && value < 0)
            m_strResult += L'-';
        if (digits > length)
            m_strResult.append(size_t(digits - length), specification.m_bBlanks ? L' ' : L'0');
        m_strResult.append(text, text + length);
    }

    void WriteDouble(const Specification& specification)
    {
        const KxFormatArg* arg = NextArg(KxFormatArg::DOUBLE);
        const double value = arg ? arg->m_fDouble : 0.0;
        char text[512];
        const int precision = std::min(specification.m_nPrecision, 100);
        const int length = precision >= 0 ? std::snprintf(text, sizeof(text), "%.*f", precision, value)
                                          : std::snprintf(text, sizeof(text), "%.15g", value);
        m_strResult.append(text, text + length);
    }

    void WriteText(const Specification& specification)
    {
        const KxFormatArg* arg = m_nNext < m_nArgs ? m_ppArgs[m_nNext] : nullptr;
        ++m_nNext;
        if (!arg || arg->m_nKind < KxFormatArg::UTF8 || arg->m_nKind > KxFormatArg::STRING)
            return;
        if (!arg->m_pWide)
        {
            m_strResult += L"(null)";
            return;
        }
        const size_t limit = specification.m_nWidth >= 0 ? size_t(specification.m_nWidth) : std::wstring::npos;
        if (arg->m_nKind == KxFormatArg::UTF8)
            m_strResult += ToWide(std::string_view(arg->m_pUtf8).substr(0, limit));
        else if (arg->m_nKind == KxFormatArg::WIDE)
            m_strResult += std::wstring_view(arg->m_pWide).substr(0, limit);
        else
            m_strResult += std::wstring_view(GetKxStringText(*arg->m_pString)).substr(0, limit);
    }

    std::wstring m_strResult;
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
