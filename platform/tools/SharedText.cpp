#include "platform/tools/SharedText.h"

#include "platform/text/Utf8.h"

#include <cstdlib>

wchar_t* CreateSharedText(std::wstring_view text)
{
    auto* result = static_cast<wchar_t*>(std::malloc((text.size() + 1) * sizeof(wchar_t)));
    if (!result)
        return nullptr;
    text.copy(result, text.size());
    result[text.size()] = 0;
    return result;
}

wchar_t* CreateSharedText(std::string_view text)
{
    return CreateSharedText(std::wstring_view(ToWide(text)));
}
