/*
 * Splits the text by which a caller names a source into a name in bytes and a map of properties.
 * The constructor sends an XMLFN document through ParseXMLFN, which fills the properties and
 * returns the name, while other text is the name itself. Both ways end in SetName, which tells
 * file URLs, other URLs and plain paths apart.
 */
#include "platform/reader/ResourceName.h"

#include <cstdlib>

namespace
{

constexpr std::wstring_view INSTALL_DRIVE = L"(Install Drive):";
// Keeps the search for ";" short after a bare "&". The longest code point, "&#x10FFFF;", needs 10.
constexpr size_t MAX_ENTITY = 12;   // characters, "&" and ";" included

// The character that the text between "&" and ";" stands for, or 0.
wchar_t DecodeEntity(const std::wstring& name)
{
    static const std::map<std::wstring, wchar_t> NAMED = {
        {L"amp", L'&'}, {L"lt", L'<'}, {L"gt", L'>'}, {L"quot", L'"'}, {L"apos", L'\''}};
    if (const auto found = NAMED.find(name); found != NAMED.end())
        return found->second;
    // Without digits wcstoul gives 0, so "&#x;" counts as no entity and stays in the text.
    if (name.starts_with(L"#x"))
        return static_cast<wchar_t>(std::wcstoul(name.c_str() + 2, nullptr, 16));
    return name.starts_with(L"#") ? static_cast<wchar_t>(std::wcstoul(name.c_str() + 1, nullptr, 10)) : 0;
}

std::wstring DecodeEntities(std::wstring_view text)
{
    std::wstring result;
    while (!text.empty())
    {
        const size_t nEnd = text[0] == L'&' ? text.substr(0, MAX_ENTITY).find(L';') : text.npos;
        const wchar_t chDecoded = nEnd != text.npos ? DecodeEntity(std::wstring(text.substr(1, nEnd - 1))) : 0;
        // For "&amp;" nEnd is 4, the name is "amp" and 5 characters are consumed. An unknown
        // entity loses nothing: its "&" is copied alone and the rest follows in later rounds.
        result += chDecoded ? chDecoded : text[0];
        text.remove_prefix(chDecoded ? nEnd + 1 : 1);
    }
    return result;
}

// Works on bytes, so that "%C3%A9" becomes the two bytes of one UTF-8 letter.
std::string DecodePercent(const std::string& text)
{
    std::string result;
    for (size_t n = 0; n < text.size(); n++)
    {
        const std::string digits = text[n] == '%' ? text.substr(n + 1, 2) : "";
        // "%00" stays as written, since a zero byte would end the path early for system calls. A
        // "%" without two hex digits stays too.
        const bool bEscaped =
            digits.size() == 2 && digits != "00" && digits.find_first_not_of("0123456789abcdefABCDEF") == digits.npos;
        result += bEscaped ? static_cast<char>(std::stoi(digits, nullptr, 16)) : text[n];
        n += bEscaped ? 2 : 0;
    }
    return result;
}

}   // namespace

ResourceName::ResourceName(const wchar_t* pText)
{
    const std::wstring_view text = pText ? pText : L"";
    SetName(StartsWithNoCase(text, L"<XMLFN version=") ? ParseXMLFN(text) : std::wstring(text));
}

// Reads the one form in which such names are written and returns the name; anything else gives an empty one.
std::wstring ResourceName::ParseXMLFN(std::wstring_view text)
{
    static constexpr std::wstring_view ROOT = L"<XMLFN version=\"1.0\">", ITEM = L"<Item Name=\"", END = L"</Item>";
    if (!StartsWithNoCase(text, ROOT))
        return {};
    text.remove_prefix(ROOT.size());
    std::wstring name;
    while (text.starts_with(ITEM))
    {
        const size_t nKeyEnd = text.find(L"\">", ITEM.size());
        const size_t nEnd = text.find(END);
        // A missing key end is npos, the largest value, so the second test catches it as well.
        // Properties from earlier items remain although the name is then empty.
        if (nEnd == text.npos || nKeyEnd > nEnd)
            return {};
        const std::wstring key(text.substr(ITEM.size(), nKeyEnd - ITEM.size()));
        std::wstring value = DecodeEntities(text.substr(nKeyEnd + 2, nEnd - nKeyEnd - 2));
        (EqualsNoCase(key, L"Filename") ? name : m_properties[key]) = std::move(value);
        text.remove_prefix(nEnd + END.size());
    }
    return name;
}

void ResourceName::SetName(std::wstring_view name)
{
    if (StartsWithNoCase(name, L"file://"))
    {
        name.remove_prefix(StartsWithNoCase(name, L"file://localhost/") ? 16 : 7);
        m_name = DecodePercent(ToPath(name));
        return;
    }
    m_bURL = name.find(L"://") != name.npos;
    // The token stands for a drive, and on this system a program's folder has none in front of its path.
    if (StartsWithNoCase(name, INSTALL_DRIVE))
        name.remove_prefix(INSTALL_DRIVE.size());
    m_name = ToPath(name);
}
