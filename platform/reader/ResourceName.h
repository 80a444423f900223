#pragma once

#include "platform/reader/Text.h"

#include <map>

using ItemMap = std::map<std::wstring, std::wstring, LessNoCase>;

// What to read, as callers name it in one text: a path, a file:// or other URL, or an XMLFN document that carries
// properties beside the name.
struct ResourceName
{
    explicit ResourceName(const wchar_t* pText);

    std::string m_name;   // a file:// URL is turned into its path
    bool m_bURL = false;
    ItemMap m_properties;

private:
    std::wstring ParseXMLFN(std::wstring_view text);
    void SetName(std::wstring_view name);
};
