#include "platform/tools/Language.h"

#include "interfaces/IKxDllString.h"
#include "platform/text/UserLocale.h"
#include "platform/text/Utf8.h"
#include "platform/tools/Folders.h"
#include "platform/tools/SharedText.h"

#include <langinfo.h>
#include <libintl.h>
#include <locale.h>
#include <string_view>

namespace
{

constexpr const char* CATALOGUE = "velmora";

}   // namespace

void Language::Reset()
{
    bindtextdomain(CATALOGUE, (GetUserDataFolder() / "locale").c_str());
    bind_textdomain_codeset(CATALOGUE, "UTF-8");
}

void Language::Translate(IKxDllString* pText)
{
    const std::string text = ToUTF8(pText->GetText());
    if (text.empty())
        return;   // stands for the catalogue's own header
    const locale_t before = uselocale(GetUserLocale());
    const char* translation = dgettext(CATALOGUE, text.c_str());
    uselocale(before);
    if (translation != text.c_str())
        pText->SetText(ToWide(translation).c_str(), -1);
}

void Language::TranslateEx(IKxDllString* pText, intptr_t)
{
    Translate(pText);
}

wchar_t* Language::GetLanguageName()
{
    const locale_t user = newlocale(LC_ALL_MASK, "", nullptr);
    const std::string name = user ? nl_langinfo_l(_NL_IDENTIFICATION_LANGUAGE, user) : "";
    if (user)
        freelocale(user);
    // "American English" and its sisters are one language here, and the plain locales name none.
    const bool isEnglish = name.empty() || name.ends_with("English");
    return CreateSharedText(std::string_view(isEnglish ? "English" : name));
}
