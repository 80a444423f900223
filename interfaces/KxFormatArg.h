#pragma once

#include <cstddef>
#include <cstdint>
#include <type_traits>

class KxString;

// One argument of a format: its kind and its value. Formats and log lines cross library boundaries as arrays of
// pointers to these records. Texts are borrowed for the length of the call.
struct KxFormatArg
{
    enum Kind : uint32_t
    {
        NONE = 0,
        UTF8 = 1,
        WIDE = 2,
        STRING = 3,    // a KxString, never null
        INTEGER = 4,   // sign-extended or zero-extended by its own type
        DOUBLE = 5
    };

    constexpr KxFormatArg() {}
    KxFormatArg(const char* pText) : m_nKind(UTF8), m_pUtf8(pText) {}
    KxFormatArg(const wchar_t* pText) : m_nKind(WIDE), m_pWide(pText) {}
    KxFormatArg(const KxString& str);   // its text
    KxFormatArg(const void* pAddress) : m_nKind(INTEGER), m_nInteger(reinterpret_cast<intptr_t>(pAddress)) {}
    KxFormatArg(double fValue) : m_nKind(DOUBLE), m_fDouble(fValue) {}

    template <typename T>
    requires(std::is_integral_v<T> || std::is_enum_v<T>) KxFormatArg(T nValue)
        : m_nKind(INTEGER), m_nInteger(static_cast<int64_t>(nValue))
    {
    }

    uint32_t m_nKind = NONE;
    union
    {
        int64_t m_nInteger = 0;
        double m_fDouble;
        const char* m_pUtf8;
        const wchar_t* m_pWide;
        const KxString* m_pString;
    };
};
static_assert(sizeof(KxFormatArg) == 16 && offsetof(KxFormatArg, m_nInteger) == 8);
static_assert(std::is_trivially_copyable_v<KxFormatArg>);
