#pragma once

#include <string>
#include <string_view>

std::string ToUTF8(std::wstring_view text);

// Bytes that are no UTF-8 become the characters of the same value.
std::wstring ToWide(std::string_view text);

// The same for paths, in which U+DC80 to U+DCFF stand for bytes that are no UTF-8, as in names from before it.
std::string ToPath(std::wstring_view text);
std::wstring PathToWide(std::string_view path);
