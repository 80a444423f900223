/*
 * Looks texts up with gettext and names the user's language. Reset has to come before the first
 * translation, as it tells gettext the folder and the encoding of the catalogue; the static
 * Translate does the lookup for the others.
 */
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

std::wstring Language::Translate(const std::wstring& text)
{
    if (text.empty())
        return text;   // stands for the catalogue's own header
    const std::string original = ToUTF8(text);
    // gettext follows the locale of the calling thread, which is switched for this lookup only.
    const locale_t before = uselocale(GetUserLocale());
    const char* pTranslation = dgettext(CATALOGUE, original.c_str());
    uselocale(before);
    // Without a translation gettext returns the very pointer it was given, so comparing addresses
    // is enough.
    return pTranslation == original.c_str() ? text : ToWide(pTranslation);
}

void Language::Translate(IKxDllString* pText)
{
    pText->SetText(Translate(std::wstring(pText->GetText())).c_str(), -1);
}

void Language::TranslateEx(IKxDllString* pText, intptr_t)
{
    Translate(pText);
}

wchar_t* Language::GetLanguageName()
{
    const locale_t user = newlocale(LC_ALL_MASK, "", nullptr);
    // Copied into a string, as the text belongs to the locale that is freed next.
    const std::string name = user ? nl_langinfo_l(_NL_IDENTIFICATION_LANGUAGE, user) : "";
    if (user)
        freelocale(user);
    // "American English" and its sisters are one language here, and the plain locales name none.
    const bool bEnglish = name.empty() || name.ends_with("English");
    return CreateSharedText(std::string_view(bEnglish ? "English" : name));
}
