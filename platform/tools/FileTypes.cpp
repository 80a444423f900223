/*
 * Finds the MIME type of an extension and the usual extension of a MIME type in the database below
 * the XDG data folders. The first lookup runs Load, which fills both tables under m_lock.
 * GetMimeType answers from them alone, while GetExtension takes only the alias from them and then
 * reads the XML file of the type. Reset marks the tables as stale, and the next lookup fills them
 * anew.
 */
#include "platform/tools/FileTypes.h"

#include "platform/text/Utf8.h"
#include "platform/tools/SharedText.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <vector>

namespace
{

// Changes ASCII letters only, so the bytes of longer UTF-8 characters stay whole. Null gives an
// empty text.
std::string ToLower(const wchar_t* pText)
{
    std::string text = pText ? ToUTF8(pText) : "";
    std::transform(text.begin(), text.end(), text.begin(),
                   [](char ch) { return ch >= 'A' && ch <= 'Z' ? ch + 32 : ch; });
    return text;
}

// A variable that is set but empty counts as missing.
std::string GetVariable(const char* pName, const std::string& without)
{
    const char* pValue = std::getenv(pName);
    return pValue && *pValue ? pValue : without;
}

// The user's own folder first.
std::vector<std::filesystem::path> GetFolders()
{
    std::vector<std::filesystem::path> folders{
        GetVariable("XDG_DATA_HOME", GetVariable("HOME", "/") + "/.local/share") + "/mime"};
    std::istringstream system(GetVariable("XDG_DATA_DIRS", "/usr/local/share:/usr/share"));
    for (std::string folder; std::getline(system, folder, ':');)
        folders.push_back(folder + "/mime");
    return folders;
}

// Accepts "*.html" and "*.tar.gz", but not "makefile" or "*.[ch]", which are no plain extensions.
bool IsExtension(std::string_view glob)
{
    return glob.starts_with("*.") && glob.find_first_of("*?[", 2) == std::string_view::npos;
}

}   // namespace

void FileTypes::Load()
{
    m_types.clear();
    m_aliases.clear();
    for (const std::filesystem::path& folder : GetFolders())
    {
        std::ifstream globs(folder / "globs2");
        for (std::string line; std::getline(globs, line);)
        {
            // weight:type:glob[:flags]
            std::istringstream fields(line);
            std::string weight, type, glob;
            std::getline(std::getline(std::getline(fields, weight, ':'), type, ':'), glob, ':');
            int nNumber = 0;
            // Comment lines of the file start with '#', give no number and drop out here.
            if (std::from_chars(weight.data(), weight.data() + weight.size(), nNumber).ec != std::errc() ||
                !IsExtension(glob))
                continue;
            // Only a higher weight replaces an entry. At 50 against 50 the first one stays, so at
            // equal weights the user's folder goes before those of the system.
            const auto [known, bNew] = m_types.try_emplace(glob.substr(2), CType{nNumber, type});
            if (!bNew && known->second.m_nWeight < nNumber)
                known->second = {nNumber, type};
        }
        std::ifstream aliases(folder / "aliases");
        for (std::string alias, type; aliases >> alias >> type;)
            m_aliases.try_emplace(alias, type);
    }
    m_bLoaded = true;
}

wchar_t* FileTypes::GetMimeType(const wchar_t* pExtension, int, int)
{
    std::lock_guard lock(m_lock);
    if (!m_bLoaded)
        Load();
    const auto type = m_types.find(ToLower(pExtension));
    return CreateSharedText(std::string_view(type == m_types.end() ? "" : type->second.m_name));
}

wchar_t* FileTypes::GetExtension(const wchar_t* pMimeType)
{
    std::string name = ToLower(pMimeType);
    // Where nothing follows the type, find_first_of gives npos, on which erase would throw; the
    // size makes it erase nothing.
    name.erase(std::min(name.find_first_of("; "), name.size()));   // "text/html; charset=utf-8"
    {
        std::lock_guard lock(m_lock);
        if (!m_bLoaded)
            Load();
        if (const auto alias = m_aliases.find(name); alias != m_aliases.end())
            name = alias->second;
    }
    if (name.find("..") != std::string::npos)
        return CreateSharedText(std::wstring_view());
    // The file of a type lists its extensions with the usual one first.
    for (const std::filesystem::path& folder : GetFolders())
    {
        std::ifstream file(folder / (name + ".xml"));
        for (std::string line; std::getline(file, line);)
        {
            const size_t nStart = line.find("<glob pattern=\"");
            if (nStart == std::string::npos)
                continue;
            // 15 is the length of the text searched for. With nStart 2 the glob begins at 17, and
            // a closing quote at 23 leaves 23 - 2 - 15 = 6 characters, such as "*.html".
            const std::string glob = line.substr(nStart + 15, line.find('"', nStart + 15) - nStart - 15);
            if (IsExtension(glob))
                return CreateSharedText(std::string_view(glob).substr(2));
        }
    }
    return CreateSharedText(std::wstring_view());
}

void FileTypes::Reset()
{
    std::lock_guard lock(m_lock);
    m_bLoaded = false;
}
