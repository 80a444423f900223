/*
 * Checks words with hunspell and packs its suggestions into one text for the caller. The
 * constructor loads a dictionary first and then feeds it the user's own words; Check adds a word
 * on request, asks hunspell and writes the list. Words go to hunspell in the dictionary's
 * encoding, and suggestions are turned back into UTF-8.
 */
#include "platform/tools/SpellChecker.h"

#include "platform/text/Utf8.h"
#include "platform/tools/Folders.h"
#include "platform/tools/SharedText.h"

#include <cstdlib>
#include <fstream>
#include <hunspell/hunspell.hxx>
#include <iconv.h>
#include <vector>

namespace
{

constexpr const char* DICTIONARY_FOLDER = "/usr/share/hunspell/";

// "de_DE" of "de_DE.UTF-8".
std::string GetLanguage()
{
    // The first variable that is set and not empty decides. "de_DE@euro" is cut to "de_DE" too.
    for (const char* pName : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* pValue = std::getenv(pName); pValue && *pValue)
            return std::string(pValue).substr(0, std::string(pValue).find_first_of(".@"));
    return {};
}

// Dictionaries have encodings of their own. Empty when the text cannot be written in the other one.
std::string Convert(const std::string& text, const char* pFrom, const char* pTo)
{
    const iconv_t converter = iconv_open(pTo, pFrom);
    if (converter == reinterpret_cast<iconv_t>(-1))
        return {};
    // Four bytes of room per input byte. "für" has 4 bytes in UTF-8, so 20 are reserved; Latin-1
    // uses 3, 17 stay free, and the result shrinks to 20 - 17 = 3.
    std::string result(text.size() * 4 + 4, 0);
    char* pInput = const_cast<char*>(text.data());
    char* pOutput = result.data();
    size_t nInputLeft = text.size();
    size_t nOutputLeft = result.size();
    const bool bConverted = iconv(converter, &pInput, &nInputLeft, &pOutput, &nOutputLeft) != static_cast<size_t>(-1);
    iconv_close(converter);
    result.resize(bConverted ? result.size() - nOutputLeft : 0);
    return result;
}

std::string ToToken(const std::wstring& text)
{
    // The length counts wide letters, not bytes: "für" gives "(3:für)".
    return "(" + std::to_string(text.size()) + ":" + ToUTF8(text) + ")";
}

}   // namespace

SpellChecker::SpellChecker()
{
    for (const std::string& language : {GetLanguage(), std::string("en_US")})
    {
        const std::string name = DICTIONARY_FOLDER + language;
        if (!std::ifstream(name + ".dic"))
            continue;
        m_pHunspell = std::make_unique<Hunspell>((name + ".aff").c_str(), (name + ".dic").c_str());
        break;
    }
    std::ifstream words(GetUserDataFolder() / "Dictionary.txt");
    for (std::string word; std::getline(words, word);)
        Add(word);
}

// Stands here because the header only declares Hunspell, and unique_ptr needs the whole class to
// delete it.
SpellChecker::~SpellChecker() = default;

void SpellChecker::SetCallback(int, ISpellCheckerCallback* pCallback)
{
    // Not owned: it must stay valid until another one or null replaces it.
    m_pCallback = pCallback;
}

// Leaves the file alone, since the constructor calls it for each word read from there.
void SpellChecker::Add(const std::string& word)
{
    if (m_pHunspell)
        m_pHunspell->add(Convert(word, "UTF-8", m_pHunspell->get_dict_encoding().c_str()));
}

bool SpellChecker::Check(const wchar_t* pWord, wchar_t** ppSuggestions, bool bAdd, bool)
{
    const std::string word = pWord ? ToUTF8(pWord) : "";
    if (bAdd)
    {
        Add(word);
        std::error_code ignored;
        std::filesystem::create_directories(GetUserDataFolder(), ignored);
        std::ofstream(GetUserDataFolder() / "Dictionary.txt", std::ios::app) << word + "\n";
        if (m_pCallback)
            m_pCallback->OnSpellCheckerChanged();
    }
    std::vector<std::string> suggestions;
    bool bAccepted = true;
    if (m_pHunspell)
    {
        const std::string& encoding = m_pHunspell->get_dict_encoding();
        const std::string encoded = Convert(word, "UTF-8", encoding.c_str());
        // A word that the dictionary's encoding cannot express comes back empty and counts as
        // right.
        bAccepted = encoded.empty() || m_pHunspell->spell(encoded);
        if (!bAccepted && ppSuggestions)
            for (const std::string& suggestion : m_pHunspell->suggest(encoded))
                suggestions.push_back(Convert(suggestion, encoding.c_str(), "UTF-8"));
    }
    if (!ppSuggestions)
        return bAccepted;
    // The format's version, the count, then the texts.
    std::string list = ToToken(L"1") + ToToken(std::to_wstring(suggestions.size()));
    for (const std::string& suggestion : suggestions)
        list += ToToken(ToWide(suggestion));
    // The old block is freed, so the caller must pass in null or a block of the shared allocator.
    // An accepted word yields "(1:1)(1:0)".
    std::free(*ppSuggestions);
    *ppSuggestions = CreateSharedText(list);
    return bAccepted;
}
