#pragma once

#include <cstdint>
#include <pango/pango.h>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A text as it is shown: without the tags that were read, and what they and the format say about its parts.
struct ShownText
{
    ShownText() = default;
    ~ShownText() { pango_attr_list_unref(m_pAttributes); }
    ShownText(const ShownText&) = delete;
    ShownText& operator=(const ShownText&) = delete;

    // For the text from nStart on. What is added earlier wins over what begins at the same place.
    void Add(PangoAttribute* pAttribute, size_t nStart);

    std::string m_text;                              // UTF-8
    PangoAttrList* m_pAttributes = nullptr;          // null while there are none
    std::vector<std::pair<int, int>> m_underlined;   // from one byte up to another
    bool m_bHasColors = false;
    bool m_bHasSizes = false;
};

// Reads <font size="150%" color="#RRGGBB" bgcolor="#RRGGBB">...</font>, nested too, unless nFormat (KxTextFormat) says
// that the text is plain. Everything else stays as it is, also a tag without its partner.
void ReadShownText(std::wstring_view text, uint32_t nFormat, double fFontSize, ShownText& result);
