#pragma once

#include "interfaces/KxGeometry.h"

#include <cairo.h>
#include <cstdint>
#include <pango/pango.h>
#include <string_view>
#include <utility>
#include <vector>

class Font;

// How much a text covers of each pixel, line by line. The area counts from the text's upper left corner.
struct TextMask
{
    KxRect m_area;
    std::vector<uint8_t> m_coverage;
};

// A text broken into lines whose letters have their places. Widths and heights are pixels.
class TextLayout
{
public:
    // nWidth limits it: lines end with "..." or are wrapped there, as nFormat (KxTextFormat) says. -1: no limit.
    TextLayout(PangoContext* pContext, const Font& font, std::wstring_view text, uint32_t nFormat, int nWidth);
    TextLayout(const TextLayout&) = delete;
    ~TextLayout();
    TextLayout& operator=(const TextLayout&) = delete;

    int GetWidth() const { return m_nWidth; }
    int GetHeight() const { return m_nHeight; }
    bool IsOneLine() const { return m_bOneLine; }

    // What to draw faster with than with Draw; null at first, and for a text that has colours of its own or is large.
    const TextMask* GetMask();
    // In the source of the drawing; (x, y) is the upper left corner.
    void Draw(cairo_t* pCairo, int x, int y) const;

private:
    struct CLine
    {
        PangoLayoutLine* m_pLine;   // the layout's
        int m_nLeft;
        int m_nBaseline;
    };
    void AddLine(PangoLayoutIter* pPlace, const Font& font, double fFontSize);
    void RemoveFreeSpace();
    void AddUnderlines(const std::vector<std::pair<int, int>>& ranges, double fFontSize);
    bool MakeMask();

    PangoLayout* m_pLayout;   // null once there is a mask
    std::vector<CLine> m_lines;
    std::vector<cairo_rectangle_int_t> m_underlines;
    int m_nWidth = 0;
    int m_nHeight = 0;
    bool m_bOneLine = true;
    bool m_bMaskable;
    bool m_bDrawn = false;
    TextMask m_mask{};
};
