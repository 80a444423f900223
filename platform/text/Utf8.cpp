#include "platform/text/Utf8.h"

#include <algorithm>
#include <cstdint>

namespace
{

// 1 also for a byte that begins no sequence.
size_t GetSequenceLength(std::string_view text)
{
    const auto lead = static_cast<unsigned char>(text[0]);
    const size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : lead >= 0xC2 ? 2 : 1;
    if (lead >= 0xF8 || length > text.size())
        return 1;
    const auto isContinuation = [](char c) { return (c & 0xC0) == 0x80; };
    return std::all_of(text.begin() + 1, text.begin() + length, isContinuation) ? length : 1;
}

}   // namespace

std::string ToUTF8(std::wstring_view text)
{
    static constexpr uint32_t LEADS[] = {0, 0xC0, 0xE0, 0xF0};
    std::string result;
    result.reserve(text.size());
    for (const wchar_t c : text)
    {
        const auto code = static_cast<uint32_t>(c);
        const int following = code < 0x80 ? 0 : code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        result += static_cast<char>(LEADS[following] | (code >> (6 * following)));
        for (int i = following - 1; i >= 0; --i)
            result += static_cast<char>(0x80 | ((code >> (6 * i)) & 0x3F));
    }
    return result;
}

std::wstring ToWide(std::string_view text)
{
    static constexpr uint32_t LEAD_BITS[] = {0, 0xFF, 0x1F, 0x0F, 0x07};
    std::wstring result;
    result.reserve(text.size());
    while (!text.empty())
    {
        const size_t length = GetSequenceLength(text);
        uint32_t code = static_cast<unsigned char>(text[0]) & LEAD_BITS[length];
        for (size_t i = 1; i < length; i++)
            code = code << 6 | (text[i] & 0x3F);
        result += static_cast<wchar_t>(code);
        text.remove_prefix(length);
    }
    return result;
}
