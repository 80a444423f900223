#pragma once

#include <string_view>

// A copy in the shared allocator, which the caller of the library frees through IKxTools::Free. Null without memory.
wchar_t* CreateSharedText(std::wstring_view text);
wchar_t* CreateSharedText(std::string_view text);
