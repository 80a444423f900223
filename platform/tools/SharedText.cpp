/*
 * Copies a text into a malloc block with a closing zero; a UTF-8 text is widened first and then
 * takes the same path.
 */
#include "platform/tools/SharedText.h"

#include "platform/text/Utf8.h"

#include <cstdlib>

wchar_t* CreateSharedText(std::wstring_view text)
{
    auto* pResult = static_cast<wchar_t*>(std::malloc((text.size() + 1) * sizeof(wchar_t)));
    if (!pResult)
        return nullptr;
    text.copy(pResult, text.size());
    pResult[text.size()] = 0;
    return pResult;
}

wchar_t* CreateSharedText(std::string_view text)
{
    return CreateSharedText(std::wstring_view(ToWide(text)));
}
