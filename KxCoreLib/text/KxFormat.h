#pragma once

#include "KxCoreLib/text/KxString.h"

// Appends the formatted text to the output. The one formatter behind every log line and most texts:
// '%' [' '] [width] ['.' precision] conversion.
void FormatArgsToString(const wchar_t* pFormat, const KxFormatArg* const* ppArgs, int nCount, KxString* pOutput);

// Up to 20 arguments as the formatter takes them; those that are not given have no kind.
class KxFormatArgs20
{
public:
    static constexpr int COUNT = 20;

    template <class... Args>
    explicit KxFormatArgs20(const Args&... args) : m_aArgs{KxFormatArg(args)...}
    {
        static_assert(sizeof...(Args) <= COUNT);
        for (int n = 0; n < COUNT; n++)
            m_apArgs[n] = &m_aArgs[n];
    }
    operator const KxFormatArg* const*() const { return m_apArgs; }

private:
    KxFormatArg m_aArgs[COUNT];
    const KxFormatArg* m_apArgs[COUNT];
};

template <class... Args>
void KxString::Format20(const wchar_t* pFormat, const Args&... args)
{
    FormatArgs(pFormat, KxFormatArgs20(args...), KxFormatArgs20::COUNT);
}

template <class... Args>
void KxString::AppendFormat20(const wchar_t* pFormat, const Args&... args)
{
    AppendFormatArgs(pFormat, KxFormatArgs20(args...), KxFormatArgs20::COUNT);
}

template <class... Args>
KxString FormatString20(const wchar_t* pFormat, const Args&... args)
{
    KxString result;
    FormatArgsToString(pFormat, KxFormatArgs20(args...), KxFormatArgs20::COUNT, &result);
    return result;
}
