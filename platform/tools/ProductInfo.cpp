/*
 * Answers questions about the product mostly with constants; only the folder check, the user data
 * folder and the colors look something up. Texts go out through CreateSharedText, as an empty text
 * where there is nothing to tell. GetSetting reads no setting and hands back the caller's default.
 */
#include "platform/tools/ProductInfo.h"

#include "platform/text/Utf8.h"
#include "platform/tools/Folders.h"
#include "platform/tools/SharedText.h"
#include "platform/tools/skin/Colors.h"

#include <cstdlib>

bool ProductInfo::Load(const wchar_t* pFolder, wchar_t** ppError, bool, intptr_t)
{
    const std::wstring folder = pFolder ? pFolder : L"";
    std::error_code ignored;
    // A null or empty folder passes too. With the error code a failed lookup does not throw but
    // counts as a missing folder.
    if (folder.empty() || std::filesystem::is_directory(ToPath(folder), ignored))
        return true;
    if (ppError)
    {
        // The previous text is freed, so *ppError must be null or come from malloc.
        std::free(*ppError);
        *ppError = CreateSharedText(L"The program folder \"" + folder + L"\" is missing.");
    }
    return false;
}

wchar_t* ProductInfo::GetName(int nKind)
{
    return CreateSharedText(std::wstring_view(nKind == 3 ? L"Halcyon Deck" : L"Halcyon Deck 32"));
}

wchar_t* ProductInfo::GetNameSuffix()
{
    return CreateSharedText(std::wstring_view(L"32"));
}

wchar_t* ProductInfo::GetUserDataFolder()
{
    return CreateSharedText(PathToWide(::GetUserDataFolder().native()));
}

int ProductInfo::GetOption(int)
{
    return 0;
}

wchar_t* ProductInfo::GetString(int, bool)
{
    return CreateSharedText(std::wstring_view());
}

wchar_t* ProductInfo::GetStringById(int)
{
    return CreateSharedText(std::wstring_view());
}

wchar_t* ProductInfo::GetStringFor(intptr_t, intptr_t, intptr_t)
{
    return CreateSharedText(std::wstring_view());
}

uint32_t ProductInfo::GetColor(int nIndex, const wchar_t* pSection)
{
    return SwapColor(GetNumberedColor(nIndex, pSection));
}

wchar_t* ProductInfo::GetSetting(const wchar_t*, const wchar_t* pDefault, intptr_t, intptr_t)
{
    return CreateSharedText(std::wstring_view(pDefault ? pDefault : L""));
}
