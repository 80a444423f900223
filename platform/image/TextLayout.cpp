/*
 * Lays a text out with pango and draws it, from the second time on as a mask where it can. The
 * constructor cleans the text, has its tags read and lets pango break the lines, but stacks them
 * by the font's own line heights and baselines. GetMask is to be asked before Draw: once it has
 * made a mask, the layout and its lines are gone and the mask stands for them, underlines
 * included. Positions count from the text's upper left corner, in pixels.
 */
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

// False for zero, surrogates (0xD800 to 0xDFFF) and anything above 0x10FFFF; Clean replaces each
// of them by one U+FFFD, so the length stays.
bool IsCharacter(wchar_t ch)
{
    const auto nCode = uint32_t(ch);
    return nCode != 0 && nCode < 0x110000 && (nCode & 0xFFFFF800) != 0xD800;
}

bool EndsLine(wchar_t ch)
{
    return (ch >= L'\n' && ch <= L'\r') || ch == L'\x85' || ch == L'\x2028' || ch == L'\x2029';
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
    int nLength = 0;
    for (const wchar_t ch : text)
    {
        // The first blank with 1000 characters before it becomes the line end; without one, a line
        // end goes in after 2000 and the next character stays.
        const bool bEnd = nLength >= 2 * LONG_PARAGRAPH || (nLength >= LONG_PARAGRAPH && ch == L' ');
        if (bEnd)
            result += L'\n';
        if (!bEnd || ch != L' ')
            result += ch;
        nLength = bEnd || ch == L'\n' ? 0 : nLength + 1;
    }
    return result;
}

// A line may end between a blank and a mark above it, which are one letter. Where there is no room for that letter,
// pango 1.50 looks for an end between letters instead, finds none and ends the process.
void KeepLettersWhole(PangoLayout* pLayout)
{
    PangoAttrList* pAttributes = nullptr;
    int nCount = 0;
    const PangoLogAttr* pPlaces = pango_layout_get_log_attrs_readonly(pLayout, &nCount);
    const char* const pText = pango_layout_get_text(pLayout);
    const char* pCharacter = pText;
    for (int n = 1; n < nCount - 1; n++)
    {
        // pCharacter moves on to character n while pBefore stays on the one before it; the
        // attribute below covers both.
        const char* const pBefore = std::exchange(pCharacter, g_utf8_next_char(pCharacter));
        if (!pPlaces[n].is_line_break || pPlaces[n].is_char_break)
            continue;
        if (!pAttributes)
        {
            // The layout owns its list, so a copy is changed. It is set only after the loop, as
            // pPlaces lasts only while the layout stays unchanged.
            PangoAttrList* const pFormer = pango_layout_get_attributes(pLayout);
            pAttributes = pFormer ? pango_attr_list_copy(pFormer) : pango_attr_list_new();
        }
        PangoAttribute* const pWhole = pango_attr_allow_breaks_new(FALSE);
        pWhole->start_index = guint(pBefore - pText);
        pWhole->end_index = guint(g_utf8_next_char(pCharacter) - pText);
        pango_attr_list_insert(pAttributes, pWhole);
    }
    if (!pAttributes)
        return;
    pango_layout_set_attributes(pLayout, pAttributes);
    pango_attr_list_unref(pAttributes);
}

PangoAlignment GetAlignment(uint32_t nFormat)
{
    if (nFormat & KX_TEXT_CENTER)
        return PANGO_ALIGN_CENTER;
    return nFormat & KX_TEXT_RIGHT ? PANGO_ALIGN_RIGHT : PANGO_ALIGN_LEFT;
}

// The largest letters of a line that has several sizes.
double GetLargestSize(const PangoLayoutLine* pLine, double fFontSize)
{
    double fResult = 0;
    for (const GSList* pRun = pLine->runs; pRun; pRun = pRun->next)
    {
        PangoFont* pFont = static_cast<const PangoLayoutRun*>(pRun->data)->item->analysis.font;
        PangoFontDescription* pDescription = pango_font_describe_with_absolute_size(pFont);
        fResult = std::max(fResult, double(pango_font_description_get_size(pDescription)) / PANGO_SCALE);
        pango_font_description_free(pDescription);
    }
    return fResult > 0 ? fResult : fFontSize;
}

}   // namespace

TextLayout::TextLayout(PangoContext* pContext, const Font& font, std::wstring_view text, uint32_t nFormat, int nWidth)
    : m_pLayout(pango_layout_new(pContext))
{
    ShownText shown;
    const std::wstring clean = Clean(text, nFormat);
    const bool bWrap = nWidth >= 0 && !(nFormat & KX_TEXT_ONE_LINE);
    ReadShownText(bWrap ? BreakLongParagraphs(clean) : clean, nFormat, font.GetSize(), shown);
    if (nFormat & KX_TEXT_UNDERLINE)
        shown.m_underlined.assign(1, {0, int(shown.m_text.size())});
    if (font.GetProperties().m_bStrikeout)
        shown.Add(pango_attr_strikethrough_new(TRUE), 0);

    pango_layout_set_font_description(m_pLayout, font.GetDescription());
    pango_layout_set_alignment(m_pLayout, GetAlignment(nFormat));
    pango_layout_set_auto_dir(m_pLayout, TRUE);
    pango_layout_set_attributes(m_pLayout, shown.m_pAttributes);
    pango_layout_set_text(m_pLayout, shown.m_text.c_str(), int(shown.m_text.size()));
    // Before a width is set: asking for the breaks lays the text out, and with a width that alone
    // could meet the case that ends the process.
    if (bWrap)
        KeepLettersWhole(m_pLayout);
    if (nWidth >= 0)
    {
        // Pango counts in 1/1024 pixel, so 2097151 pixels are the most that fit an int.
        pango_layout_set_width(m_pLayout, std::min(nWidth, G_MAXINT / PANGO_SCALE) * PANGO_SCALE);
        pango_layout_set_wrap(m_pLayout, PANGO_WRAP_WORD_CHAR);
        pango_layout_set_ellipsize(m_pLayout, nFormat & KX_TEXT_ONE_LINE ? PANGO_ELLIPSIZE_END : PANGO_ELLIPSIZE_NONE);
    }

    // Even an empty text has one line, so m_lines is not empty after this loop, on which
    // RemoveFreeSpace and MakeMask rely.
    PangoLayoutIter* pPlace = pango_layout_get_iter(m_pLayout);
    do
        AddLine(pPlace, font,
                shown.m_bHasSizes ? GetLargestSize(pango_layout_iter_get_line_readonly(pPlace), font.GetSize())
                                  : font.GetSize());
    while (pango_layout_iter_next_line(pPlace));
    pango_layout_iter_free(pPlace);
    // After the lines, whose baselines it needs, and before RemoveFreeSpace, which shifts lines
    // and underlines together.
    AddUnderlines(shown.m_underlined, font.GetSize());
    if (pango_layout_is_ellipsized(m_pLayout))
        m_nWidth = nWidth;   // callers see by it that something is missing
    else
        RemoveFreeSpace();
    m_bOneLine = m_lines.size() == 1;
    // A mask holds coverage only and gets one colour when it is drawn, so texts with colours of
    // their own cannot become one.
    m_bMaskable = !shown.m_bHasColors && m_nWidth * int64_t(m_nHeight) <= LARGEST_MASK;
}

TextLayout::~TextLayout()
{
    if (m_pLayout)
        g_object_unref(m_pLayout);
}

void TextLayout::AddLine(PangoLayoutIter* pPlace, const Font& font, double fFontSize)
{
    PangoRectangle extent;
    pango_layout_iter_get_line_extents(pPlace, nullptr, &extent);
    const int nLeft = PANGO_PIXELS_FLOOR(extent.x);
    m_lines.push_back({pango_layout_iter_get_line_readonly(pPlace), nLeft, m_nHeight + font.GetBaseline(fFontSize)});
    m_nWidth = std::max(m_nWidth, PANGO_PIXELS_CEIL(extent.x + extent.width));
    m_nHeight += Font::GetLineHeight(fFontSize);
}

// Aligned lines stand within the layout's width; the caller places the text by its own.
void TextLayout::RemoveFreeSpace()
{
    const auto isFurtherLeft = [](const CLine& a, const CLine& b) { return a.m_nLeft < b.m_nLeft; };
    const int nLeft = std::min_element(m_lines.begin(), m_lines.end(), isFurtherLeft)->m_nLeft;
    for (CLine& line : m_lines)
        line.m_nLeft -= nLeft;
    for (cairo_rectangle_int_t& underline : m_underlines)
        underline.x -= nLeft;
    m_nWidth -= nLeft;
}

// Whole pixels high, which the font's own line would not be.
void TextLayout::AddUnderlines(const std::vector<std::pair<int, int>>& ranges, double fFontSize)
{
    const int nThickness = std::max(1, int(std::lround(fFontSize / 13)));
    for (const CLine& line : m_lines)
        for (const auto& [nStart, nEnd] : ranges)
        {
            // The part of the range that lies on this line, in bytes: 5 to 15 on a line from 0 to
            // 10 gives 5 to 10.
            const int nFirst = std::max(nStart, line.m_pLine->start_index);
            const int nLast = std::min(nEnd, line.m_pLine->start_index + line.m_pLine->length);
            if (nFirst >= nLast)
                continue;
            int* pPlaces = nullptr;
            int nCount = 0;
            // One range can be several pieces where writing directions mix. The places count from
            // the layout's left edge, as m_nLeft does.
            pango_layout_line_get_x_ranges(line.m_pLine, nFirst, nLast, &pPlaces, &nCount);
            for (int n = 0; n < nCount; n++)
            {
                const int nLeft = PANGO_PIXELS(pPlaces[2 * n]);
                const int nRight = PANGO_PIXELS(pPlaces[2 * n + 1]);
                m_underlines.push_back({nLeft, line.m_nBaseline + nThickness, nRight - nLeft, nThickness});
            }
            g_free(pPlaces);
        }
}

// The first call returns null and the second tries to make the mask. A failed try clears
// m_bMaskable, so it is not repeated; a successful one leaves no layout, so later calls return the
// mask at once.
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
    // Two lines with 40 pixels together get a margin of 40 / 2 / 4 = 5 around them.
    const int nMargin = m_nHeight / int(m_lines.size()) / OVERHANG;
    const int nWidth = m_nWidth + 2 * nMargin;
    const int nHeight = m_nHeight + 2 * nMargin;
    std::vector<uint32_t> pixels(size_t(nWidth) * size_t(nHeight));
    cairo_surface_t* pSurface =
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()), CAIRO_FORMAT_ARGB32,
                                            nWidth, nHeight, nWidth * int(sizeof(uint32_t)));
    cairo_t* pCairo = cairo_create(pSurface);
    cairo_set_source_rgb(pCairo, 1, 0, 0);
    Draw(pCairo, nMargin, nMargin);
    cairo_destroy(pCairo);
    cairo_surface_destroy(pSurface);

    // Starts inside out, so that a text without ink ends with an empty area and no coverage.
    KxRect ink{nWidth, nHeight, 0, 0};
    const uint32_t* pNext = pixels.data();
    for (int y = 0; y < nHeight; y++)
        for (int x = 0; x < nWidth; x++)
        {
            const uint32_t nPixel = *pNext++;
            if (nPixel == 0)
                continue;
            // Pixels are premultiplied: half covered red is 0x80800000, which is 0x80 * 0x1010000.
            // Anything else ends the try with layout and lines untouched.
            if (nPixel != (nPixel >> 24) * 0x1010000)
                return false;
            ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1), y + 1};
        }
    m_mask.m_coverage.reserve(size_t(::GetSize(ink).cx) * size_t(::GetSize(ink).cy));
    for (int y = ink.top; y < ink.bottom; y++)
        for (int x = ink.left; x < ink.right; x++)
            m_mask.m_coverage.push_back(uint8_t(pixels[size_t(y * nWidth + x)] >> 24));
    // Without the margin again, so left and top are negative where letters reach beyond the text.
    m_mask.m_area = Move(ink, {-nMargin, -nMargin});
    // The lines belong to the layout and must go with it.
    g_object_unref(std::exchange(m_pLayout, nullptr));
    m_lines.clear();
    return true;
}

void TextLayout::Draw(cairo_t* pCairo, int x, int y) const
{
    for (const CLine& line : m_lines)
    {
        cairo_move_to(pCairo, x + line.m_nLeft, y + line.m_nBaseline);
        pango_cairo_show_layout_line(pCairo, line.m_pLine);
    }
    // Collected into one path, which the fill below paints in the current source.
    for (const cairo_rectangle_int_t& line : m_underlines)
        cairo_rectangle(pCairo, x + line.x, y + line.y, line.width, line.height);
    cairo_fill(pCairo);
}
