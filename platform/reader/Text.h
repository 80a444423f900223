#pragma once

#include "platform/text/Utf8.h"

#include <string>
#include <string_view>

bool EqualsNoCase(std::wstring_view a, std::wstring_view b);
bool StartsWithNoCase(std::wstring_view text, std::wstring_view start);

struct LessNoCase
{
    bool operator()(const std::wstring& a, const std::wstring& b) const;
};

// A copy that the receiver frees with the tools library's allocator, or with free() where that library is not loaded.
wchar_t* AllocateText(std::wstring_view text);
