#include "platform/image/TextLayout.h"

#include "interfaces/IKxImage.h"
#include "platform/image/Font.h"
#include "platform/image/Markup.h"
#include "platform/image/Rects.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <pango/pangocairo.h>
#include <utility>

namespace
{

constexpr int LARGEST_MASK = 32 * 1024;   // pixels; some 1600 by 20
constexpr int LONG_PARAGRAPH = 1000;      // characters
constexpr int OVERHANG = 4;               // how far letters may reach beyond their line at most, in parts of its height

bool IsCharacter(wchar_t c)
{
    const auto code = uint32_t(c);
    return code != 0 && code < 0x110000 && (code & 0xFFFFF800) != 0xD800;
}

bool EndsLine(wchar_t c)
{
    return (c >= L'\n' && c <= L'\r') || c == L'\x85' || c == L'\x2028' || c == L'\x2029';
}

std::wstring Clean(std::wstring_view text, uint32_t nFormat)
{
    std::wstring result(text);
    std::replace_if(result.begin(), result.end(), std::not_fn(IsCharacter), L'\xFFFD');
    if (nFormat & KX_TEXT_ONE_LINE)
        std::replace_if(result.begin(), result.end(), EndsLine, L' ');
    return result;
}

// For each line that it wraps, pango places all letters up to the end of the paragraph again: with a hundred thousand
// of them a window would stand still for minutes.
std::wstring BreakLongParagraphs(const std::wstring& text)
{
    std::wstring result;
    int length = 0;
    for (const wchar_t c : text)
    {
        const bool end = length >= 2 * LONG_PARAGRAPH || (length >= LONG_PARAGRAPH && c == L' ');
        if (end)
            result += L'\n';
        if (!end || c != L' ')
            result += c;
        length = end || c == L'\n' ? 0 : length + 1;
    }
    return result;
}

// A line may end between a blank and a mark above it, which are one letter. Where there is no room for that letter,
// pango 1.50 looks for an end between letters instead, finds none and ends the process.
void KeepLettersWhole(PangoLayout* pLayout)
{
    PangoAttrList* attributes = nullptr;
    int count = 0;
    const PangoLogAttr* places = pango_layout_get_log_attrs_readonly(pLayout, &count);
    const char* const text = pango_layout_get_text(pLayout);
    const char* character = text;
    for (int n = 1; n < count - 1; n++)
    {
        const char* const before = std::exchange(character, g_utf8_next_char(character));
        if (!places[n].is_line_break || places[n].is_char_break)
            continue;
        if (!attributes)
        {
            PangoAttrList* const former = pango_layout_get_attributes(pLayout);
            attributes = former ? pango_attr_list_copy(former) : pango_attr_list_new();
        }
        PangoAttribute* const whole = pango_attr_allow_breaks_new(FALSE);
        whole->start_index = guint(before - text);
        whole->end_index = guint(g_utf8_next_char(character) - text);
        pango_attr_list_insert(attributes, whole);
    }
    if (!attributes)
        return;
    pango_layout_set_attributes(pLayout, attributes);
    pango_attr_list_unref(attributes);
}

PangoAlignment GetAlignment(uint32_t nFormat)
{
    if (nFormat & KX_TEXT_CENTER)
        return PANGO_ALIGN_CENTER;
    return nFormat & KX_TEXT_RIGHT ? PANGO_ALIGN_RIGHT : PANGO_ALIGN_LEFT;
}

// The largest letters of a line that has several sizes.
double GetLargestSize(const PangoLayoutLine* pLine, double nFontSize)
{
    double result = 0;
    for (const GSList* run = pLine->runs; run; run = run->next)
    {
        PangoFont* font = static_cast<const PangoLayoutRun*>(run->data)->item->analysis.font;
        PangoFontDescription* description = pango_font_describe_with_absolute_size(font);
        result = std::max(result, double(pango_font_description_get_size(description)) / PANGO_SCALE);
        pango_font_description_free(description);
    }
    return result > 0 ? result : nFontSize;
}

}   // namespace

TextLayout::TextLayout(PangoContext* pContext, const Font& font, std::wstring_view text, uint32_t nFormat, int nWidth)
    : m_pLayout(pango_layout_new(pContext))
{
    ShownText shown;
    const std::wstring clean = Clean(text, nFormat);
    const bool wrap = nWidth >= 0 && !(nFormat & KX_TEXT_ONE_LINE);
    ReadShownText(wrap ? BreakLongParagraphs(clean) : clean, nFormat, font.GetSize(), shown);
    if (nFormat & KX_TEXT_UNDERLINE)
        shown.m_underlined.assign(1, {0, int(shown.m_text.size())});
    if (font.GetProperties().m_bStrikeout)
        shown.Add(pango_attr_strikethrough_new(TRUE), 0);

    pango_layout_set_font_description(m_pLayout, font.GetDescription());
    pango_layout_set_alignment(m_pLayout, GetAlignment(nFormat));
    pango_layout_set_auto_dir(m_pLayout, TRUE);
    pango_layout_set_attributes(m_pLayout, shown.m_pAttributes);
    pango_layout_set_text(m_pLayout, shown.m_text.c_str(), int(shown.m_text.size()));
    if (wrap)
        KeepLettersWhole(m_pLayout);
    if (nWidth >= 0)
    {
        pango_layout_set_width(m_pLayout, std::min(nWidth, G_MAXINT / PANGO_SCALE) * PANGO_SCALE);
        pango_layout_set_wrap(m_pLayout, PANGO_WRAP_WORD_CHAR);
        pango_layout_set_ellipsize(m_pLayout, nFormat & KX_TEXT_ONE_LINE ? PANGO_ELLIPSIZE_END : PANGO_ELLIPSIZE_NONE);
    }

    PangoLayoutIter* place = pango_layout_get_iter(m_pLayout);
    do
        AddLine(place, font,
                shown.m_bHasSizes ? GetLargestSize(pango_layout_iter_get_line_readonly(place), font.GetSize())
                                  : font.GetSize());
    while (pango_layout_iter_next_line(place));
    pango_layout_iter_free(place);
    AddUnderlines(shown.m_underlined, font.GetSize());
    if (pango_layout_is_ellipsized(m_pLayout))
        m_nWidth = nWidth;   // callers see by it that something is missing
    else
        RemoveFreeSpace();
    m_bOneLine = m_lines.size() == 1;
    m_bMaskable = !shown.m_bHasColors && m_nWidth * int64_t(m_nHeight) <= LARGEST_MASK;
}

TextLayout::~TextLayout()
{
    if (m_pLayout)
        g_object_unref(m_pLayout);
}

void TextLayout::AddLine(PangoLayoutIter* pPlace, const Font& font, double nFontSize)
{
    PangoRectangle extent;
    pango_layout_iter_get_line_extents(pPlace, nullptr, &extent);
    const int left = PANGO_PIXELS_FLOOR(extent.x);
    m_lines.push_back({pango_layout_iter_get_line_readonly(pPlace), left, m_nHeight + font.GetBaseline(nFontSize)});
    m_nWidth = std::max(m_nWidth, PANGO_PIXELS_CEIL(extent.x + extent.width));
    m_nHeight += Font::GetLineHeight(nFontSize);
}

// Aligned lines stand within the layout's width; the caller places the text by its own.
void TextLayout::RemoveFreeSpace()
{
    const auto isFurtherLeft = [](const Line& a, const Line& b) { return a.m_nLeft < b.m_nLeft; };
    const int left = std::min_element(m_lines.begin(), m_lines.end(), isFurtherLeft)->m_nLeft;
    for (Line& line : m_lines)
        line.m_nLeft -= left;
    for (cairo_rectangle_int_t& underline : m_underlines)
        underline.x -= left;
    m_nWidth -= left;
}

// Whole pixels high, which the font's own line would not be.
void TextLayout::AddUnderlines(const std::vector<std::pair<int, int>>& ranges, double nFontSize)
{
    const int thickness = std::max(1, int(std::lround(nFontSize / 13)));
    for (const Line& line : m_lines)
        for (const auto& [start, end] : ranges)
        {
            const int first = std::max(start, line.m_pLine->start_index);
            const int last = std::min(end, line.m_pLine->start_index + line.m_pLine->length);
            if (first >= last)
                continue;
            int* places = nullptr;
            int count = 0;
            pango_layout_line_get_x_ranges(line.m_pLine, first, last, &places, &count);
            for (int i = 0; i < count; i++)
            {
                const int left = PANGO_PIXELS(places[2 * i]);
                const int right = PANGO_PIXELS(places[2 * i + 1]);
                m_underlines.push_back({left, line.m_nBaseline + thickness, right - left, thickness});
            }
            g_free(places);
        }
}

const TextMask* TextLayout::GetMask()
{
    if (m_bMaskable && m_pLayout)
    {
        // A list that scrolls draws most texts once.
        if (!std::exchange(m_bDrawn, true))
            return nullptr;
        m_bMaskable = MakeMask();
    }
    return m_bMaskable ? &m_mask : nullptr;
}

// Drawn in pure red, only evenly smoothed letters come out as red as they are opaque: not the coloured ones of some
// fonts, and none where the desktop smooths by parts of a pixel.
bool TextLayout::MakeMask()
{
    const int margin = m_nHeight / int(m_lines.size()) / OVERHANG;
    const int width = m_nWidth + 2 * margin;
    const int height = m_nHeight + 2 * margin;
    std::vector<uint32_t> pixels(size_t(width) * size_t(height));
    cairo_surface_t* surface =
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()), CAIRO_FORMAT_ARGB32, width,
                                            height, width * int(sizeof(uint32_t)));
    cairo_t* cairo = cairo_create(surface);
    cairo_set_source_rgb(cairo, 1, 0, 0);
    Draw(cairo, margin, margin);
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);

    KxRect ink{width, height, 0, 0};
    const uint32_t* next = pixels.data();
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
        {
            const uint32_t pixel = *next++;
            if (pixel == 0)
                continue;
            if (pixel != (pixel >> 24) * 0x1010000)
                return false;
            ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1), y + 1};
        }
    m_mask.m_coverage.reserve(size_t(::GetSize(ink).cx) * size_t(::GetSize(ink).cy));
    for (int y = ink.top; y < ink.bottom; y++)
        for (int x = ink.left; x < ink.right; x++)
            m_mask.m_coverage.push_back(uint8_t(pixels[size_t(y * width + x)] >> 24));
    m_mask.m_area = Move(ink, {-margin, -margin});
    g_object_unref(std::exchange(m_pLayout, nullptr));
    m_lines.clear();
    return true;
}

void TextLayout::Draw(cairo_t* pCairo, int x, int y) const
{
    for (const Line& line : m_lines)
    {
        cairo_move_to(pCairo, x + line.m_nLeft, y + line.m_nBaseline);
        pango_cairo_show_layout_line(pCairo, line.m_pLine);
    }
    for (const cairo_rectangle_int_t& line : m_underlines)
        cairo_rectangle(pCairo, x + line.x, y + line.y, line.width, line.height);
    cairo_fill(pCairo);
}
