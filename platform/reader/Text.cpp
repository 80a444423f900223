/*
 * Compares wide texts character by character through FoldCase, and makes text copies that can be
 * handed to a caller.
 */
#include "platform/reader/Text.h"

#include "interfaces/IKxTools.h"
#include "platform/LoadedTools.h"
#include "platform/text/FoldCase.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

bool EqualsNoCase(std::wstring_view a, std::wstring_view b)
{
    // Given both ends, std::equal is false for texts of different lengths.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](wchar_t x, wchar_t y) { return FoldCase(x) == FoldCase(y); });
}

bool StartsWithNoCase(std::wstring_view text, std::wstring_view start)
{
    // substr cuts at the end of a shorter text, which then compares as unequal.
    return EqualsNoCase(text.substr(0, start.size()), start);
}

bool LessNoCase::operator()(const std::wstring& a, const std::wstring& b) const
{
    // In a map ordered by this, keys that differ only in case are one key.
    return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(),
                                        [](wchar_t x, wchar_t y) { return FoldCase(x) < FoldCase(y); });
}

wchar_t* AllocateText(std::wstring_view text)
{
    const size_t nBytes = (text.size() + 1) * sizeof(wchar_t);
    IKxTools* pTools = GetLoadedTools();
    auto* pResult = static_cast<wchar_t*>(pTools ? pTools->Alloc(nBytes) : std::malloc(nBytes));
    if (!pResult)
        return nullptr;
    std::memcpy(pResult, text.data(), text.size() * sizeof(wchar_t));
    pResult[text.size()] = 0;
    return pResult;
}
