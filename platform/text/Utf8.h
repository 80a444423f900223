#pragma once

#include <string>
#include <string_view>

std::string ToUTF8(std::wstring_view text);

// Bytes that are no UTF-8 become the characters of the same value.
std::wstring ToWide(std::string_view text);
