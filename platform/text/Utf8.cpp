/*
 * Converts between wide text, with one code point in each wchar_t, and UTF-8 bytes. Both
 * directions accept bad input: GetSequenceLength makes a stray byte a sequence of its own, which
 * ToWide turns into a character and PathToWide into an escape that ToPath can undo.
 */
#include "platform/text/Utf8.h"

#include <algorithm>
#include <cstdint>

namespace
{

// The byte 0xE9, if it is no UTF-8, becomes U+DCE9 in a path and returns as the same byte.
constexpr wchar_t ESCAPED_BYTES = 0xDC00;

// 1 also for a byte that begins no sequence.
size_t GetSequenceLength(std::string_view text)
{
    const auto nLead = static_cast<unsigned char>(text[0]);
    // 0xC0 and 0xC1 could only begin overlong forms, so they count as single bytes.
    const size_t nLength = nLead >= 0xF0 ? 4 : nLead >= 0xE0 ? 3 : nLead >= 0xC2 ? 2 : 1;
    if (nLead >= 0xF8 || nLength > text.size())
        return 1;
    const auto isContinuation = [](char ch) { return (ch & 0xC0) == 0x80; };
    return std::all_of(text.begin() + 1, text.begin() + nLength, isContinuation) ? nLength : 1;
}

}   // namespace

std::string ToUTF8(std::wstring_view text)
{
    static constexpr uint32_t LEADS[] = {0, 0xC0, 0xE0, 0xF0};
    std::string result;
    result.reserve(text.size());
    for (const wchar_t ch : text)
    {
        const auto nCode = static_cast<uint32_t>(ch);
        const int nFollowing = nCode < 0x80 ? 0 : nCode < 0x800 ? 1 : nCode < 0x10000 ? 2 : 3;
        // U+00E9 has one following byte: the lead is 0xC0 | 3, or 0xC3, and the loop adds 0x80 |
        // 0x29, or 0xA9.
        result += static_cast<char>(LEADS[nFollowing] | (nCode >> (6 * nFollowing)));
        for (int n = nFollowing - 1; n >= 0; --n)
            result += static_cast<char>(0x80 | ((nCode >> (6 * n)) & 0x3F));
    }
    return result;
}

std::wstring ToWide(std::string_view text)
{
    // Indexed by sequence length. The full mask at 1 lets a stray byte keep its value.
    static constexpr uint32_t LEAD_BITS[] = {0, 0xFF, 0x1F, 0x0F, 0x07};
    std::wstring result;
    result.reserve(text.size());
    while (!text.empty())
    {
        const size_t nLength = GetSequenceLength(text);
        uint32_t nCode = static_cast<unsigned char>(text[0]) & LEAD_BITS[nLength];
        for (size_t n = 1; n < nLength; n++)
            nCode = nCode << 6 | (text[n] & 0x3F);
        result += static_cast<wchar_t>(nCode);
        text.remove_prefix(nLength);
    }
    return result;
}

std::string ToPath(std::wstring_view text)
{
    std::string path;
    for (const wchar_t& ch : text)
        path += ch >= ESCAPED_BYTES + 0x80 && ch <= ESCAPED_BYTES + 0xFF
                    ? std::string(1, static_cast<char>(ch - ESCAPED_BYTES))
                    : ToUTF8({&ch, 1});
    return path;
}

std::wstring PathToWide(std::string_view path)
{
    std::wstring text;
    while (!path.empty())
    {
        // A length of 1 with a byte from 0x80 up can only mean a stray byte, as ASCII lies below.
        const size_t nLength = GetSequenceLength(path);
        const auto nByte = static_cast<unsigned char>(path[0]);
        text +=
            nLength == 1 && nByte >= 0x80 ? std::wstring(1, ESCAPED_BYTES + nByte) : ToWide(path.substr(0, nLength));
        path.remove_prefix(nLength);
    }
    return text;
}
