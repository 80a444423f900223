#include "platform/tools/ProductInfo.h"

#include "platform/text/Utf8.h"
#include "platform/tools/Folders.h"
#include "platform/tools/SharedText.h"

#include <cstdlib>

namespace
{

constexpr uint32_t TEXT = 0x000000;
constexpr uint32_t DIMMED_TEXT = 0x808080;
constexpr uint32_t LINE = 0xA0A0A0;
constexpr uint32_t SURFACE = 0xF0F0F0;
constexpr uint32_t FIELD = 0xFFFFFF;
constexpr uint32_t HOT_FIELD = 0xFBF3E5;
constexpr uint32_t SELECTION = 0xD77800;
constexpr uint32_t SELECTED_TEXT = 0xFFFFFF;
constexpr uint32_t LINK = 0xCC6600;

}   // namespace

bool ProductInfo::Load(const wchar_t* pFolder, wchar_t** ppError, bool, intptr_t)
{
    const std::wstring folder = pFolder ? pFolder : L"";
    std::error_code ignored;
    if (folder.empty() || std::filesystem::is_directory(ToUTF8(folder), ignored))
        return true;
    if (ppError)
    {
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
    return CreateSharedText(std::string_view(::GetUserDataFolder().native()));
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

uint32_t ProductInfo::GetColor(int nIndex, const wchar_t*)
{
    switch (nIndex)
    {
    case 1:    // windows
    case 4:    // dialogs
    case 10:   // disabled rows
    case 32:   // disabled fields
    case 44:
        return SURFACE;
    case 2:    // the light edge of a frame
    case 5:    // lists
    case 31:   // fields
    case 43:
    case 62:
    case 69:   // menus
    case 83:
        return FIELD;
    case 3:    // the dark edge of a frame
    case 26:   // expand boxes
    case 72:   // menu borders
    case 73:   // menu separators
        return LINE;
    case 7:   // selected rows
    case 34:
    case 70:
    case 84:
        return SELECTION;
    case 9:   // hot rows
        return HOT_FIELD;
    case 28:   // disabled texts
    case 36:
    case 40:
    case 71:
    case 30:   // cue texts
        return DIMMED_TEXT;
    case 29:
    case 68:
    case 82:
        return SELECTED_TEXT;
    case 37:
    case 41:
        return LINK;
    default:
        return TEXT;
    }
}

wchar_t* ProductInfo::GetSetting(const wchar_t*, const wchar_t* pDefault, intptr_t, intptr_t)
{
    return CreateSharedText(std::wstring_view(pDefault ? pDefault : L""));
}
